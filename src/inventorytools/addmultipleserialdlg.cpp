/*
 * Lists the numbers of an item that are on hand and lets the user tick those to take. DoModal sets
 * item and place before the window opens; its creation runs the first search, and later searches,
 * sorts and ticks change the same rows and renew the buttons. The ticks live in those rows, so
 * BuildString and GetBin can read them after the window has closed. A new tick stands only if the
 * ticked rows share one bin and their numbers fit into the text being filled.
 */
#include "src/inventorytools/addmultipleserialdlg.h"

#include <algorithm>
#include <string>

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/framework/serialnumbers.h"
#include "src/inventorytools/numbertexts.h"

namespace {

constexpr int16_t kLayout = 32111, kTable = 1, kMatchMode = 3, kSearched = 5, kSearch = 6, kSelectAll = 7,
                  kClearAll = 8, kResetSearch = 9, kSite = 10, kSiteLabel = 11;
constexpr int16_t kNumberColumn = 1, kBinColumn = 2, kExpiryColumn = 3;

std::vector<Util::TString> NumbersOf(const std::vector<const AddMultipleSerialTableData*>& rows) {
    std::vector<Util::TString> numbers;
    for (const AddMultipleSerialTableData* row : rows) numbers.push_back(row->number);
    return numbers;
}

bool IsSiteGiven(const CSite& site, bool tells) {
    constexpr int32_t kNoSite = 1242;
    if (site.IsNotValid() && tells) KXWarnMsgO(0, KX_HERE, kNoSite);
    return site.IsValid();
}

}  // namespace

// Narrows only as far as the preferences and arguments allow: a bin counts only if bins are in use
// and a site is given, and without several sites both are ignored.
std::vector<SNForSale> FindNumbersOnHand(const CItem& item, const CSite& site, const CSite& bin,
                                         const char* pattern) {
    const std::string itemId = std::to_string(item.GetRecNum()), siteId = std::to_string(site.GetRecNum()),
                      binId = std::to_string(bin.GetRecNum());
    std::vector<SNForSale> found;
    if (!StockPrefs().GetMultiSite() || site.IsNotValid()) {
        SerialNumberQueries::GetAvailableSNList(itemId.c_str(), pattern, found);
    } else if (StockPrefs().GetRSB() && bin.IsValid()) {
        SerialNumberQueries::GetAvailableSNList(itemId.c_str(), siteId.c_str(), binId.c_str(), pattern,
                                                found);
    } else {
        SerialNumberQueries::GetAvailableSNList(itemId.c_str(), siteId.c_str(), pattern, found);
    }
    return found;
}

int16_t AddMultipleSerialDlg::DoModal(int32_t item, int32_t site, int32_t bin) {
    m_item = CItem(item);
    // One field holds either the bin or the site; Search tells them apart by whether the place has
    // a parent.
    m_place = CSite(StockPrefs().GetRSB() && bin ? bin : site);
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &FormProc, nullptr, nullptr, this, 1, &button,
                  {{kMatchMode, kFieldLayoutChoice, &m_matchMode},
                   {kSearched, kFieldString, &m_searched},
                   {kSite, kFieldElement, &m_place},
                   {kTable, FieldEntry::Table(0, &RowsProcedure)}});
    return button;
}

Util::TString AddMultipleSerialDlg::BuildString() const {
    return JoinNumbers(m_currentLength, NumbersOf(GetTicked()));
}
CSite AddMultipleSerialDlg::GetBin() const {
    // The ticked rows share a bin, so the last one speaks for all. With none ticked the bin is
    // empty.
    const std::vector<const Row*> ticked = GetTicked();
    return ticked.empty() ? CSite() : ticked.back()->bin;
}

// --- The window ---

int64_t AddMultipleSerialDlg::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object,
                                       int16_t objId, int64_t d1, int64_t d2) {
    auto& dialog = *static_cast<AddMultipleSerialDlg*>(FormWinGetRefCon(window));
    // Set on each event, because the first ones arrive while FormWinCreate is still running in
    // DoModal.
    dialog.m_window = window;
    if (event == kFormCreate) dialog.OnCreate();
    if (event == kFormHeaderClick) dialog.Sort();
    if (event == kFormObjClick && dialog.OnObjClick(objId)) return kClickHandled;
    // A missing site answers 1, which refuses the field. The upper part of d1 decides whether the
    // user is also told.
    if (event == kFormValidateField && objId == kSite)
        return !IsSiteGiven(*reinterpret_cast<const CSite*>(d2), d1 >> 16);
    if (event == kFormDataChanged && objId == kSite) {
        // Ticked rows go too, since they lie at the earlier site; Search alone would keep them.
        dialog.m_rows.clear();
        dialog.Search();
    }
    if (event == kFormDataChanged && objId == kSearched) dialog.EnableSearch(!dialog.m_searched.IsEmpty());
    // While the user types, m_searched still has the earlier text, so the buttons follow the text
    // in the field.
    if (event == kFormKeyUp && object && objId == kSearched && object->isTyping)
        dialog.EnableSearch(!object->typed.IsEmpty());
    return event == kFormHeaderClick;
}

void AddMultipleSerialDlg::OnCreate() {
    TevraTableTag* table = FormWinGetObjRefHandle(m_window, kTable);
    for (int16_t object : {kSiteLabel, kSite})
        FormWinSetObjShown(m_window, object, StockPrefs().GetMultiSite());
    if (!StockPrefs().GetRSB()) TableHideColumn(table, kBinColumn, 0);
    if (!NumberPrefs().GetExpirationDateTracking(m_item)) TableHideColumn(table, kExpiryColumn, 0);
    // There are no rows yet, so this switches off Reset as well as Search.
    EnableSearch(false);
    Search();
}

bool AddMultipleSerialDlg::OnObjClick(int16_t objId) {
    // Empties the text and then falls through to the search below, which finds everything with the
    // pattern %%.
    if (objId == kResetSearch) {
        m_matchMode = kContain;
        m_searched.Empty();
        for (int16_t object : {kMatchMode, kSearched}) FormWinRefreshObj(m_window, object);
        EnableSearch(false);
    }
    if (objId == kSearch || objId == kResetSearch) Search();
    if (objId == kSelectAll || objId == kClearAll) TickAll(objId == kSelectAll);
    // Relies on the four buttons being numbered without a gap, 6 to 9. A new one outside that
    // range would not count as handled.
    return objId >= kSearch && objId <= kResetSearch;
}

// Reset stays at hand while the rows are those of an earlier text.
void AddMultipleSerialDlg::EnableSearch(bool hasText) {
    FormWinSetObjEnabled(m_window, kSearch, hasText);
    // With the text emptied but rows still listed and the cursor in the field, Reset is left as it
    // was.
    if (hasText || m_rows.empty() || FormWinGetCurObj(m_window) != kSearched)
        FormWinSetObjEnabled(m_window, kResetSearch, hasText);
}

// The ticked ones stay, before those that are found.
void AddMultipleSerialDlg::Search() {
    // The % stands for any text: 12 becomes %12% for containing, 12% for starting and %12 for
    // ending.
    const Util::TString pattern = Util::TString(m_matchMode == kStartWith ? "" : "%") + m_searched +
                                  (m_matchMode == kEndWith ? "" : "%");
    const CSite bin = m_place.HasAParent() ? m_place : CSite();
    std::erase_if(m_rows, [](const Row& row) { return !row.isUsed; });
    // A copy, because the loop adds to m_rows while it counts the ticked ones.
    const std::vector<Row> ticked = m_rows;
    for (const SNForSale& found : FindNumbersOnHand(m_item, GetSite(), bin, pattern)) {
        const CSite where = bin.IsValid() || !StockPrefs().GetRSB() ? bin : CSite(found.bin);
        if (!IsGTZero(found.quantity)) continue;
        // Each unit has its own row, so a lot can appear several times. This counts the units of
        // it that are already ticked.
        const uint64_t there = uint64_t(std::ranges::count_if(ticked, [&](const Row& row) {
            return row.number == found.number && row.bin == where && row.expiry == found.expiry;
        }));
        // A lot of 5 with 2 ticked gets 3 more rows. If only 1 is left while 2 are ticked, units
        // becomes 2 and none are added; without the maximum the unsigned difference would wrap to
        // a huge count.
        const uint64_t units = std::max(UnitsIn(found.quantity), there);
        m_rows.insert(m_rows.end(), units - there, {0, found.number, where, found.expiry});
    }
    ShowRows();
}

void AddMultipleSerialDlg::Sort() {
    const SortMark mark = GetSortMark(FormWinGetObjRefHandle(m_window, kTable));
    auto isBefore = [column = mark.column](const Row& a, const Row& b) {
        if (column == kBinColumn) return Util::TString(a.bin.GetName()) < Util::TString(b.bin.GetName());
        if (column == kExpiryColumn) return ExpiresEarlier(a.expiry, b.expiry);
        // A sort by the tick column finds all rows equal, and the stable sort then leaves them in
        // place.
        return column == kNumberColumn && a.number < b.number;
    };
    FormWinValidateCurObj(m_window);
    std::ranges::stable_sort(m_rows, [&](const Row& a, const Row& b) {
        // Descending swaps the two rows rather than negating the answer, so equal rows stay equal
        // and keep their order.
        return mark.isDescending ? isBefore(b, a) : isBefore(a, b);
    });
    ShowRows();
}

void AddMultipleSerialDlg::ShowRows() {
    TableReinit(FormWinGetObjRefHandle(m_window, kTable), 1);
    EnableButtons();
}

void AddMultipleSerialDlg::EnableButtons() {
    const size_t ticked = GetTicked().size();
    for (int16_t object : {kClearAll, kObjOk}) FormWinSetObjEnabled(m_window, object, ticked > 0);
    // Off when all are ticked, and also when there are no rows.
    FormWinSetObjEnabled(m_window, kSelectAll, ticked < m_rows.size());
}

// --- Ticks ---

std::vector<const AddMultipleSerialTableData*> AddMultipleSerialDlg::GetTicked() const {
    // The pointers lead into m_rows and hold only until rows are added, removed or sorted.
    std::vector<const Row*> ticked;
    for (const Row& row : m_rows) {
        if (row.isUsed) ticked.push_back(&row);
    }
    return ticked;
}

bool AddMultipleSerialDlg::MayTake(const std::vector<const Row*>& rows) const {
    // The bins are checked first, and a failure there skips the length, so the user gets one
    // message at most.
    return ValidateSameRSB(rows) && ValidateStringLength(rows);
}

bool AddMultipleSerialDlg::ValidateSameRSB(const std::vector<const Row*>& rows) {
    constexpr int32_t kSeveralBins = 2796;
    const bool areTogether =
        std::ranges::all_of(rows, [&](const Row* row) { return row->bin == rows.front()->bin; });
    if (!areTogether) KXWarnMsgO3(0, KX_HERE, kSeveralBins);
    return areTogether;
}

bool AddMultipleSerialDlg::ValidateStringLength(const std::vector<const Row*>& rows) const {
    const bool doFit = DoNumbersFit(m_currentLength, NumbersOf(rows));
    if (!doFit) TellTooManyNumbers();
    return doFit;
}

void AddMultipleSerialDlg::TickAll(bool isTicked) {
    std::vector<const Row*> all;
    for (const Row& row : m_rows) all.push_back(&row);
    // All rows are checked before any is ticked, so a refusal leaves the ticks as they were.
    // Clearing needs no check.
    if (isTicked && !MayTake(all)) return;
    for (Row& row : m_rows) row.isUsed = isTicked;
    ShowRows();
}

std::vector<TableField> AddMultipleSerialDlg::Columns() {
    // The tick column comes first as column 0, which makes the others 1 to 3 as in the constants
    // above.
    return {{kFieldCheckColumn, &CellAt<&Row::isUsed>},
            {kFieldTextShown, &CellAt<&Row::number>},
            {kFieldElementShown, &CellAt<&Row::bin>},
            {kFieldDateShown, &CellAt<&Row::expiry>}};
}

int64_t AddMultipleSerialDlg::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t) {
    constexpr int64_t kTakenBack = -1;
    if (message == kTableIsEditable) return size_t(w) >= m_rows.size();
    if (message != kTableCheckClicked) return 0;
    Row& row = m_rows[size_t(table->currentRow)];
    // The new tick goes into the row first, so that GetTicked includes it in the check. If it is
    // refused it is taken out again; removing a tick is never refused.
    row.isUsed = static_cast<const Row*>(table->rowBuffer)->isUsed;
    if (row.isUsed && !MayTake(GetTicked())) {
        row.isUsed = false;
        return kTakenBack;
    }
    EnableButtons();
    return 0;
}
