/*
 * Shows the numbers of a line, or the stock of an item, in a modal window whose table is backed by
 * m_rows. DoModal fills the rows first, from the given text or from queries; FormProc then hands
 * the window's events to the dialog, and AnswerTable lets the table ask about, check and change
 * rows. A typed value is validated before it is written to the rows. OK and Cancel both pass
 * through the checks for missing dates, which can keep the window open. Dates and marks belong to
 * the caller and are changed in place during editing, and a null m_dates means a view without
 * dates.
 */
#include "src/inventorytools/serialnumbersquickview.h"

#include <algorithm>
#include <set>
#include <string>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/colours.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/inventorytools/numbertexts.h"

namespace {

constexpr int16_t kLayout = 32120, kWideLayout = 32122, kItemName = 103, kSiteLabel = 104, kSiteName = 105,
                  kCount = 108;
constexpr int32_t kMenuOfRows = 5565, kInsertLine = 20030, kDeleteLine = 20031;

}  // namespace

SerialNumbersQuickViewDlg::SerialNumbersQuickViewDlg(const Util::TString& site, const Util::TString& item,
                                                     const Util::TString& numbers, IsTableEditable editable)
    : m_siteName(site), m_itemName(item), m_text(numbers), m_isEditable(editable == kEditableTable) {}

SerialNumbersQuickViewDlg::SerialNumbersQuickViewDlg(const Util::TString& site, const Util::TString& item,
                                                     const Util::TString& numbers, IsTableEditable editable,
                                                     int32_t itemRecNum, Dates& dates, Marks& marks,
                                                     bool* areDatesEntered)
    : SerialNumbersQuickViewDlg(site, item, numbers, editable) {
    // The maps and the flag are kept by pointer and have to outlive the dialog. m_datesBefore is a
    // copy, because RowOf and the edits write to the caller's map while the window is open.
    m_item = CItem(itemRecNum);
    m_dates = &dates;
    m_datesBefore = dates;
    m_marks = &marks;
    m_areDatesEntered = areDatesEntered;
}

void SerialNumbersQuickViewDlg::PleasePopulateTableFromDatabase(bool fromDatabase, int32_t item,
                                                                int32_t site) {
    // To be called before DoModal, which fills the rows as its first step and reads these three
    // there.
    m_isFromDatabase = fromDatabase;
    m_item = CItem(item);
    m_site = CSite(site);
}

int16_t SerialNumbersQuickViewDlg::DoModal() {
    // The rows must exist before the window does, since OnCreate already counts them.
    PopulateTable();
    // Stands for a window that goes away without any button having been reported.
    int16_t button = kCancelled;
    FormWinCreate(GetTabrixInstance(), m_format == eFiveColumns ? kWideLayout : kLayout, &FormProc, nullptr,
                  nullptr, this, 1, &button,
                  {{kItemName, kFieldTextShown, &m_itemName},
                   {kSiteName, kFieldTextShown, &m_siteName},
                   {kTable, FieldEntry::Table(0, &TableProc)},
                   {kCount, kFieldTextShown, &m_count}});
    return button;
}

// --- Its rows ---

void SerialNumbersQuickViewDlg::PopulateTable() {
    // Emptied first, so that a second DoModal doesn't list everything twice. Rows from the
    // database take the place of m_text and are not added to it.
    m_rows.clear();
    if (m_isFromDatabase) return PopulateTableFromDatabase();
    for (const Util::TString& number : SplitNumbers(m_text)) m_rows.push_back(RowOf(number));
}

void SerialNumbersQuickViewDlg::PopulateTableFromDatabase() {
    // Three cases: without multi-site one query with an empty site; with a given site that one;
    // else one query for each site in the list that isn't a sub-site.
    if (!StockPrefs().GetMultiSite()) return AddSNsToTable(CSite());
    if (m_site.IsValid()) return AddSNsToTable(m_site);
    for (int32_t site : GetSiteListPtr()->Order()) {
        if (!CSite(site).GetIsSubSite()) AddSNsToTable(CSite(site));
    }
}

void SerialNumbersQuickViewDlg::AddSNsToTable(const CSite& site) {
    std::vector<SNForSale> onHand;
    SerialNumberQueries::GetLotListForAdjustment(std::to_string(m_item.GetRecNum()).c_str(),
                                                 std::to_string(site.GetRecNum()).c_str(), "0", onHand);
    // The site shown is the one that was asked for, while the bin comes with the row and is itself
    // looked up as a site to get its name.
    for (const SNForSale& each : onHand)
        m_rows.push_back(
            {each.number, each.expiry, site.GetName(), CSite(each.bin).GetName(), each.quantity});
}

SerialNumbersQuickViewDlg::Row SerialNumbersQuickViewDlg::RowOf(const Util::TString& number) {
    if (!IsDated() || number.IsEmpty()) return {number, {}};
    // The stored date is fetched when a number is first met and then kept in the map, so a date
    // entered in this window wins over the stored one. If A1 gets a date, is deleted and typed
    // again, that date comes back. Empty numbers are answered above and add no entry here.
    if (!m_dates->contains(number)) (*m_dates)[number] = GetExpirationDateOf(m_item.GetRecNum(), number);
    return {number, m_dates->at(number)};
}

// Empty rows stay in the result, so that an index is also a row number; MayEnterNumber relies on
// this.
std::vector<Util::TString> SerialNumbersQuickViewDlg::GetNumbers() const {
    std::vector<Util::TString> numbers;
    for (const Row& row : m_rows) numbers.push_back(row.number);
    return numbers;
}
Util::TString SerialNumbersQuickViewDlg::BuildString() const {
    return JoinNumbers(0, GetNumbers());
}
SerialNumbersQuickViewDlg::Dates SerialNumbersQuickViewDlg::GetSNExpDateMap() const {
    Dates dates;
    // Built from the rows and not from m_dates, which also remembers numbers that were typed and
    // removed again. Numbers without a date are included with an empty one.
    for (const Row& row : m_rows) {
        if (!row.number.IsEmpty()) dates[row.number] = row.expiry;
    }
    return dates;
}

// --- The window ---

static void EnableMenuOfRows(const SetMenuStateTag& state) {
    // The event may concern another menu, whose items are to be left alone.
    if (state.menuOffset != kMenuOfRows) return;
    for (const int32_t item : {kInsertLine, kDeleteLine}) GlueEnableMenuItem(state.menu, item);
}

int64_t SerialNumbersQuickViewDlg::FormProc(FormWinTag* window, FormEventType event, FormObjTag*,
                                            int16_t objId, int64_t d1, int64_t) {
    auto& dialog = *static_cast<SerialNumbersQuickViewDlg*>(FormWinGetRefCon(window));
    // Set on each event, because the first ones arrive while FormWinCreate is still running, and
    // Table() and the handlers already need the window.
    dialog.m_window = window;
    if (event == kFormCreate) dialog.OnCreate();
    if (event == kFormHeaderClick) dialog.OnHeaderClick();
    if (event == kFormBarcode) dialog.OnBarcodeReceived(reinterpret_cast<const char*>(d1));
    // Calling the click handled keeps the window open when OK is refused; the next line does the
    // same for Cancel.
    if (event == kFormObjClick && objId == kAccepted && !dialog.MayAccept()) return kClickHandled;
    if (event == kFormObjClick && objId == kCancelled && !dialog.ValidateForm()) return kClickHandled;
    if (event == kFormKeyUp) dialog.OnKeyUp();
    if (event == kFormContextMenu) return reinterpret_cast<int64_t>(dialog.OnGetContextMenu(objId));
    if (event == kFormMenuState) EnableMenuOfRows(*reinterpret_cast<SetMenuStateTag*>(d1));
    if (event == kFormMenuCommand && d1 == kInsertLine) Input::InsertRow(dialog.Table());
    if (event == kFormMenuCommand && d1 == kDeleteLine) Input::DeleteRow(dialog.Table());
    return event == kFormBarcode || event == kFormHeaderClick;
}

// An editable view has OK and Cancel and takes barcodes; one that is just for looking has a close
// button and keeps the title of its layout. The site is shown under multi-site, and in a read-only
// view just when a name was given.
void SerialNumbersQuickViewDlg::OnCreate() {
    constexpr int16_t kTexts = 14539, kSerialNumber = 3, kLotNumber = 4, kCaptions = 14575, kTitle = 7;
    if (m_isEditable) FormWinSetTitle(m_window, Util::TString(GetTabrixInstance(), kCaptions, kTitle));
    HideUnusedColumns();
    for (int16_t object : {kSiteLabel, kSiteName})
        FormWinSetObjShown(m_window, object,
                           StockPrefs().GetMultiSite() && (m_isEditable || !m_siteName.IsEmpty()));
    for (int16_t object : {kAccepted, kCancelled}) FormWinSetObjShown(m_window, object, m_isEditable);
    FormWinSetObjShown(m_window, kObjClose, !m_isEditable);
    const int16_t title = NumberPrefs().GetSerialNumberTracking() ? kSerialNumber : kLotNumber;
    TableSetColumnTitle(Table(), kNumberColumn, Util::TString(GetTabrixInstance(), kTexts, title), 0);
    ShowCount();
    if (m_isEditable) FormWinAcceptBarcodes(m_window);
}

void SerialNumbersQuickViewDlg::HideUnusedColumns() {
    // For stock the item's own setting decides. For given numbers a read-only view keeps the date
    // column, while an editable one needs the caller's dates, since without m_dates there is
    // nowhere to write an entry.
    const bool hasDates =
        m_isFromDatabase ? NumberPrefs().GetExpirationDateTracking(m_item) : !m_isEditable || IsDated();
    if (!hasDates) TableHideColumn(Table(), kExpiryColumn, 0);
    // The columns below exist in the wide layout only.
    if (m_format != eFiveColumns) return;
    // When the rows come from a single site its column would tell nothing.
    if (m_isFromDatabase && (!StockPrefs().GetMultiSite() || m_site.IsValid()))
        TableHideColumn(Table(), kSiteColumn, 0);
    if (!m_isFromDatabase || !StockPrefs().GetRSB()) TableHideColumn(Table(), kBinColumn, 0);
}

// So that the date can be reached while its number is still being typed.
void SerialNumbersQuickViewDlg::OnKeyUp() {
    const FormObjTag* cell = TableGetObjHandle(Table(), kNumberColumn);
    // A number still being typed isn't in m_rows yet, so the cell itself is asked. Once it is
    // committed, EnableExpiry decides from the row.
    if (!cell->isTyping) return;
    cell->typed.IsEmpty() ? TableDisableColumn(Table(), kExpiryColumn, 0)
                          : TableEnableColumn(Table(), kExpiryColumn);
}

MenuInfo* SerialNumbersQuickViewDlg::OnGetContextMenu(int16_t objId) const {
    // A cursor behind the last row, as in an empty table, gets no menu, because there is no row to
    // insert before or delete.
    const bool isOnRow = objId == kTable && m_isEditable && size_t(Table()->currentRow) < m_rows.size();
    return isOnRow ? new MenuInfo(kMenuOfRows, GetKXWinInstance(), false, true) : nullptr;
}

void SerialNumbersQuickViewDlg::ShowCount() {
    auto hasNumber = [](const Row& row) { return !row.number.IsEmpty(); };
    // Counts filled rows, so a number that stands twice counts twice. The text has to be a member,
    // as the window's count field points at it.
    m_count = std::to_string(std::ranges::count_if(m_rows, hasNumber)).c_str();
    FormWinRefreshObj(m_window, kCount);
}

void SerialNumbersQuickViewDlg::ShowRows() {
    TevraTableTag* table = Table();
    // The table works on a copy of the current row. Whoever changes m_rows behind its back must
    // renew that copy, or the cursor row would go on showing the old values.
    if (size_t(table->currentRow) < m_rows.size())
        *static_cast<Row*>(table->rowBuffer) = m_rows[size_t(table->currentRow)];
    TableRefreshInPlace(m_window, kTable);
    ShowCount();
}

void SerialNumbersQuickViewDlg::OnHeaderClick() {
    // A value still in the cell has to be settled while its row is where the user typed it; after
    // sorting, the same index is another row.
    if (!FormWinValidateCurObj(m_window)) return;
    const SortMark mark = GetSortMark(Table());
    auto isBefore = [&](const Row& a, const Row& b) {
        if (mark.column == kSiteColumn) return a.site < b.site;
        if (mark.column == kBinColumn) return a.bin < b.bin;
        if (mark.column == kQuantityColumn) return a.quantity < b.quantity;
        // Numbers are compared for the number column and also when the mark names none of the
        // columns above.
        return mark.column == kExpiryColumn ? ExpiresEarlier(a.expiry, b.expiry) : a.number < b.number;
    };
    // Empty rows would otherwise be sorted in among the numbers.
    std::erase_if(m_rows, [](const Row& row) { return row.number.IsEmpty(); });
    std::ranges::stable_sort(m_rows, [&](const Row& a, const Row& b) {
        // Descending swaps the arguments instead of reversing the result, so equal rows keep their
        // order. Quantities A 2, B 2, C 1 give A, B, C; a reversed ascending sort would give B, A,
        // C. Negating isBefore would put equal rows before each other, which a sort doesn't allow.
        return mark.isDescending ? isBefore(b, a) : isBefore(a, b);
    });
    ShowRows();
}

// --- Leaving it ---

bool SerialNumbersQuickViewDlg::MayAccept() {
    // Brings the cell being edited to an end first, so that the checks below see its value in
    // m_rows.
    if (!FormWinValidateCurObj(m_window)) return false;
    for (size_t row = 0; row < m_rows.size(); ++row) {
        // Typed numbers were tested on entry, but pasted ones get in with separators. The cursor
        // goes to the first such row.
        if (ValidateSerialNumberOptionalPopup(m_rows[row].number, true)) continue;
        TableSelectRow(Table(), int64_t(row), 0, 0, 1);
        return false;
    }
    // Dates come last, because asking about them may mark numbers as told, which should not happen
    // while something else still holds up the OK.
    return MultiSerialNumbersStringLengthVerification(GetNumbers(), true) && CheckExpDates(m_rows);
}

// Who cancels keeps the numbers that he came with, and their dates.
bool SerialNumbersQuickViewDlg::ValidateForm() {
    if (!IsDated()) return true;
    std::vector<Row> rows;
    // Judges the text and dates from before the window opened, not m_rows, since that is what the
    // line goes back to.
    for (const Util::TString& number : SplitNumbers(m_text)) {
        if (FindSeparator(number)) continue;
        const auto known = m_datesBefore.find(number);
        // An empty date handed in by the caller counts as known and stays empty; the stored date
        // is asked for just when the caller had no entry.
        rows.push_back({number, known == m_datesBefore.end() ? GetExpirationDateOf(m_item.GetRecNum(), number)
                                                             : known->second});
    }
    return CheckExpDates(rows);
}

bool SerialNumbersQuickViewDlg::IsExpDirty(const Util::TString& number) {
    // Tells whether a missing date still has to be brought up. A number not met before is entered
    // as true; a known one keeps its mark, false once the user has been warned.
    return m_marks->try_emplace(number, true).first->second;
}

bool SerialNumbersQuickViewDlg::CheckExpDates(const std::vector<Row>& rows) {
    constexpr int32_t kDatesEmpty = 19673, kDatesNeeded = 19674, kEmptyText = 3026, kNeededText = 3027;
    if (!IsDated() || m_item.IsNotValid()) return true;
    const bool isMandatory = NumberPrefs().IsExpirationDateMandatory(m_item);
    // With dates neither required nor warned about, nothing is marked.
    if (!isMandatory && !NumberPrefs().ShowExpirationDateBlankWarn(m_item)) return true;
    std::set<Util::TString> seen;
    std::vector<Util::TString> undated;
    for (const Row& row : rows) {
        const bool lacksDate = !row.number.IsEmpty() && row.expiry.IsZero();
        // The order matters: a number in several rows is taken once, and IsExpDirty, which adds a
        // mark, is reached just for numbers that lack a date.
        if (lacksDate && seen.insert(row.number).second && IsExpDirty(row.number))
            undated.push_back(row.number);
    }
    if (undated.empty()) return true;
    TellExpirationDatesMissing(isMandatory ? kDatesNeeded : kDatesEmpty,
                               isMandatory ? kNeededText : kEmptyText, JoinNumbers(0, undated));
    // A required date keeps its mark and is refused again at each try. A mere warning comes once:
    // with A1 undated the first OK tells and returns false, the second finds A1 marked false and
    // passes.
    for (const Util::TString& number : undated) (*m_marks)[number] = isMandatory;
    return false;
}

bool SerialNumbersQuickViewDlg::CheckExpDate(const Row& row) {
    constexpr int32_t kDateNeeded = 19670, kDateEmpty = 19671;
    // The same rule for a single row, when the cursor leaves it. Both checks share m_marks, so a
    // number warned about here isn't brought up again on OK.
    if (!IsDated() || row.number.IsEmpty() || !row.expiry.IsZero() || !IsExpDirty(row.number)) return true;
    const bool isMandatory = NumberPrefs().IsExpirationDateMandatory(m_item);
    if (!isMandatory && !NumberPrefs().ShowExpirationDateBlankWarn(m_item)) return true;
    KXActionMessageO(0, KX_HERE, GetKXWinInstance(), isMandatory ? kDateNeeded : kDateEmpty, nullptr, false);
    (*m_marks)[row.number] = isMandatory;
    return false;
}

// --- The table ---

std::vector<TableField> SerialNumbersQuickViewDlg::Columns() {
    return {{kFieldString, &CellAt<&Row::number>}, {kFieldDate, &CellAt<&Row::expiry>}};
}

int64_t SerialNumbersQuickViewDlg::TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    constexpr int16_t kFiveColumns = 32123;
    // Just the description of the wide table differs; the other messages take the common way.
    if (message != kTableDescribe || table->columnResource != kFiveColumns)
        return RowsProcedure(table, message, w, l);
    // The fields must stand in the order of the columns in the layout. Number and expiry are the
    // first and last entry of Columns(), so a field added there at either end would shift them.
    return TableSetOffsets(table, {{kFieldTextShown, &CellAt<&Row::site>},
                                   {kFieldTextShown, &CellAt<&Row::bin>},
                                   Columns().front(),
                                   {kFieldQuantityShown, &CellAt<&Row::quantity>},
                                   Columns().back()});
}

void SerialNumbersQuickViewDlg::EnableExpiry(size_t row) {
    // Dates are kept by number, so a row without a number has nothing to hang a date on.
    const bool hasNumber = row < m_rows.size() && !m_rows[row].number.IsEmpty();
    hasNumber ? TableEnableColumn(Table(), kExpiryColumn) : TableDisableColumn(Table(), kExpiryColumn, 0);
}

// What `w` and `l` hold depends on the message: a row, a count, a column or a pointer.
int64_t SerialNumbersQuickViewDlg::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w,
                                               int64_t l) {
    constexpr int32_t kMayBeEmpty = 1;
    const auto current = size_t(table->currentRow);
    switch (message) {
        case kTableIsEditable:
            // The answer runs against the message's name: it is nonzero for a read-only table.
            return !m_isEditable;
        case kTableCellFormat:
            return l == kExpiryColumn ? kMayBeEmpty : 0;
        case kTableEnterRow:
            EnableExpiry(size_t(w));
            return 0;
        case kTableAddRow:
        case kTableInsertRows:
            // Adds `l` empty rows before row `w`, to keep m_rows in step with the table. The count
            // stays the same, unlike after a deletion.
            if (m_isEditable) m_rows.insert(m_rows.begin() + w, size_t(l), Row());
            return m_isEditable;
        case kTableDeleteRows:
            if (m_isEditable) m_rows.erase(m_rows.begin() + w, m_rows.begin() + w + l);
            ShowCount();
            return m_isEditable;
        // Nonzero refuses the value, hence the negations. Nothing is stored yet; that follows with
        // kTableCellChanged.
        case kTableValidateCell: {
            const auto& info = *reinterpret_cast<const PopValidateInfo*>(w);
            if (info.column == kExpiryColumn)
                return !UpdateExpDate(m_rows[current], *reinterpret_cast<const DateType32*>(l));
            return !MayEnterNumber(current, *reinterpret_cast<const Util::TString*>(l), info.mayShowMessages);
        }
        case kTableCellChanged:
            OnTableDataChanged(size_t(w), int16_t(l));
            return 0;
        case kTableValidateRow:
            // A check that isn't interactive passes without a question, and so does a cursor
            // behind the last row.
            return reinterpret_cast<const PopValidateRowInfo*>(w)->interactive && current < m_rows.size() &&
                   !CheckExpDate(m_rows[current]);
        case kTablePaste:
            // Pasting into another column, or into a read-only table, is left to the table.
            return m_isEditable && w == kNumberColumn && OnTableFieldOverridePaste(size_t(l));
        case kTableHasRowColours:
            return 1;
        case kTableRowColours: {
            auto& style = *reinterpret_cast<TableRowStyleTag*>(l);
            const auto row = size_t(style.row);
            // Marks the numbers that MayAccept would refuse, so that they can be found after a
            // paste.
            if (row < m_rows.size() && FindSeparator(m_rows[row].number))
                style.textColour = kColourHighlightedText;
            return 1;
        }
        default:
            return 0;
    }
}
