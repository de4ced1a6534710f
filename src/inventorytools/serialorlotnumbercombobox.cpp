/*
 * Lists the serial or lot numbers that a document line can take and turns the chosen row into the
 * text of its cell. PopulateDropdown notes text, item, transaction, quantity and place and then
 * adds rows; OnSelListElementChosen later works from that same state, so it has to fit the line
 * when a row is chosen. It takes the cell's text into m_text, runs the command or takes the
 * number, and writes m_text back. Rows are told apart by id: commands and headers come below
 * kFirstNumber, and from there on an id is an index into m_numbers.
 */
#include "src/inventorytools/serialorlotnumbercombobox.h"

#include <algorithm>
#include <set>
#include <string>

#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/inventorytransfer.h"
#include "host/screen/screenengine/formobject.h"
#include "src/framework/module.h"
#include "src/framework/serialnumbers.h"
#include "src/inventorytools/addmultipleserialdlg.h"
#include "src/inventorytools/numbertexts.h"
#include "src/inventorytools/serialnumbersquickview.h"

namespace {

std::string IdOf(const CAbstractEdListElement& element) {
    return std::to_string(element.GetRecNum());
}

std::vector<SNForSale> SortedByExpiry(std::vector<SNForSale> numbers) {
    // Stable, so numbers with the same date stay in the order of the query. AutoFill takes them in
    // this order, the earliest to expire first.
    std::ranges::stable_sort(numbers, &ExpiresEarlier, &SNForSale::expiry);
    return numbers;
}

}  // namespace

SerialOrLotNumberComboBox::~SerialOrLotNumberComboBox() {
    HoldLine(nullptr);
}

void SerialOrLotNumberComboBox::HoldLine(CItemTarget* line) {
    // Taken before the old line is released, because both may be the same. With one reference the
    // count goes 1, 2, 1; the other way round it would touch 0 and the line could be gone.
    if (line) line->AddRef();
    if (m_line) m_line->Release();
    m_line = line;
}

void SerialOrLotNumberComboBox::SetComboBoxType(EComboBoxType kind, FormObjTag* cell) {
    m_kind = kind;
    // The kind has to be set by now, as IsButtonEnabled reads it. Without a cell just the kind
    // changes.
    if (cell) IsButtonEnabled() ? UserFieldSelListCreateButton(cell, 1) : DestroyFieldButton(cell, 1);
}

bool SerialOrLotNumberComboBox::IsButtonEnabled() {
    // For a purchase ListLots has nothing to offer, so with lots there is no button.
    return m_kind != eForPurchase || NumberPrefs().GetSerialNumberTracking();
}

// --- Filling the list ---

void SerialOrLotNumberComboBox::PopulateDropdown(CItemTarget* pItemTarget) {
    if (!KX_VERIFY(pItemTarget)) return;
    // Before the list is filled, because FindPlace reads site and bin from m_line.
    HoldLine(pItemTarget);
    // No bin is passed, as FindPlace takes it from the line; an item adjustment is the exception
    // and needs the overload below, with its bin.
    PopulateDropdown(pItemTarget->GetSerialNumber(), pItemTarget->GetItem(), pItemTarget->GetTransaction(),
                     UnitsIn(pItemTarget->GetQuantityHeuristic()), nullptr);
}

void SerialOrLotNumberComboBox::PopulateDropdown(const Util::TString& text, const CItem& item,
                                                 CTransaction* transaction, uint64_t wanted,
                                                 const CSite* bin) {
    if (!NumberPrefs().GetSerialNumberTracking() && !NumberPrefs().GetLotNumberTracking()) return;
    Clear();
    // Must be emptied along with the list, since row ids are indexes into it.
    m_numbers.clear();
    m_text = text;
    m_transaction = transaction;
    m_wanted = wanted;
    m_item = item;
    if (!transaction || item.IsNotValid()) return;
    // If no place is found, the one of the line before must not stay behind and fill the list with
    // its numbers.
    if (!FindPlace(bin)) m_site = m_bin = CSite();
    NumberPrefs().GetSerialNumberTracking() ? ListSerialNumbers() : ListLots();
}

bool SerialOrLotNumberComboBox::FindPlace(const CSite* mutableRSB) {
    // Where the place comes from depends on the document: a transfer has the site itself and the
    // bin in its line, an adjustment has the site itself and gets the bin from the caller, and
    // otherwise both are the line's. PutPlace writes back by the same cases.
    if (const auto* transfer = dynamic_cast<CInventoryTransfer*>(m_transaction)) {
        const auto* invTransferTarget = dynamic_cast<CInventoryTransferItemTarget*>(m_line);
        if (!KX_VERIFY(invTransferTarget)) return false;
        m_site = transfer->GetTransferFromSite();
        m_bin = invTransferTarget->GetFromRSBSite();
    } else if (m_transaction->GetTViewType() == TVIEW_ITEMADJ) {
        if (!KX_VERIFY(mutableRSB)) return false;
        m_site = m_transaction->GetSite();
        m_bin = *mutableRSB;
    } else {
        if (!KX_VERIFY_AS(m_line, "m_pItemTarget")) return false;
        m_site = m_line->GetSite();
        m_bin = m_line->GetRSBSite();
    }
    return true;
}

void SerialOrLotNumberComboBox::PopulateDropdownForPurchase(CTransaction* transaction) {
    if (!NumberPrefs().GetSerialNumberTracking()) return;
    Clear();
    // ListSerialNumbers passes null, and then the transaction noted before stays.
    if (transaction) m_transaction = transaction;
    if (transaction && transaction->GetTViewType() == TVIEW_BUILDASSEMBLY) {
        // When an assembly is built, the numbers belong to the item being built, so text, item and
        // site are read from the document's first target and not from a line.
        const TargType& assembly = *transaction->GetTEditHandle()->t->GetTarget(0);
        m_text = assembly.GetSerialNumbers();
        m_item = assembly.GetItem();
        m_site = assembly.GetSite();
    }
    // Numbers being bought aren't in stock yet, so there is nothing to choose from, just the
    // window to enter them.
    AddRows({kQuickView});
}

void SerialOrLotNumberComboBox::PopulateDropdownForReport(const CItem& item) {
    // Set before the checks, because the query and HasDates both read it.
    m_item = item;
    Clear();
    m_numbers.clear();
    if (m_kind != eForReport || item.IsNotValid()) return;
    std::vector<SNForSale> numbers;
    SerialNumberQueries::GetAggSNList(IdOf(item).c_str(), numbers);
    if (NumberPrefs().GetLotNumberTracking()) AddRows({kLotHeader, kSeparator});
    // A serial number without dates has a single column and needs no header, while a lot also
    // shows its quantity.
    if (NumberPrefs().GetSerialNumberTracking() && HasDates() && !numbers.empty())
        AddRows({kSerialHeader, kSeparator});
    for (const SNForSale& number : SortedByExpiry(numbers)) AddNumber(number);
}

void SerialOrLotNumberComboBox::ListSerialNumbers() {
    if (m_kind == eForPurchase) return PopulateDropdownForPurchase(nullptr);
    if (m_kind == eForReport) return;
    const bool isRecall = m_kind == eForRecall;
    if (!isRecall) AddRows({kAddMultiple});
    if (m_kind == eForSale) AddRows({kAutoFill});
    AddRows({kQuickView, kSeparator});
    std::vector<SNForSale> numbers = isRecall ? GetSNListForRecall() : GetSNList();
    // A recall also wants numbers that are no longer on hand, so it isn't filtered by quantity.
    if (!isRecall) std::erase_if(numbers, [](const SNForSale& each) { return !IsGTZero(each.quantity); });
    if (HasDates() && !numbers.empty()) AddRows({kSerialHeader, kSeparator});
    for (const SNForSale& number : numbers) {
        BalType left = isRecall ? BalType_ONE_QUANTITY : number.quantity;
        // Gives a row for each unit: quantity 3 puts the number in the list three times, and 2.5
        // does too, as a rest above zero still counts. CountOffered builds on this. A recall gets
        // one row a number.
        for (; IsGTZero(left); left = left - BalType_ONE_QUANTITY) AddNumber(number);
    }
}

void SerialOrLotNumberComboBox::ListLots() {
    if (m_kind == eForPurchase || m_kind == eForReport) return;
    AddRows({kLotHeader});
    // A lot has one row, whatever its quantity, which shows in a column of its own. For a sale the
    // lots come sorted by expiry, otherwise as the query returns them.
    for (const SNForSale& lot : m_kind == eForSale     ? GetSNList()
                                : m_kind == eForRecall ? GetSNListForRecall()
                                                       : GetLotListForAdjustment())
        AddNumber(lot);
}

void SerialOrLotNumberComboBox::AddRows(std::initializer_list<RowId> rows) {
    // The text stays empty, because OnGetNthItemDisplayText loads the caption by the row's id.
    for (RowId row : rows) AddItem(row, row == kSeparator ? "-" : "");
}
void SerialOrLotNumberComboBox::AddNumber(const SNForSale& number) {
    // The id is taken before the number is appended, so the first one gets kFirstNumber and index
    // 0. Swapping the two lines would shift every id by one.
    AddItem(kFirstNumber + int32_t(m_numbers.size()), number.number);
    m_numbers.push_back(number);
}
bool SerialOrLotNumberComboBox::HasDates() const {
    return m_item.IsValid() && NumberPrefs().GetExpirationDateTracking(m_item);
}

std::vector<SNForSale> SerialOrLotNumberComboBox::GetSNList() const {
    // Under multi-site a line without a site offers nothing until one is chosen.
    if (StockPrefs().GetMultiSite() && m_site.IsNotValid()) return {};
    return SortedByExpiry(FindNumbersOnHand(m_item, m_site, m_bin, "%"));
}
std::vector<SNForSale> SerialOrLotNumberComboBox::GetSNListForRecall() const {
    std::vector<SNForSale> numbers;
    SerialNumberQueries::GetAllSNList(IdOf(m_item).c_str(), numbers);
    return numbers;
}
std::vector<SNForSale> SerialOrLotNumberComboBox::GetLotListForAdjustment() const {
    std::vector<SNForSale> lots;
    SerialNumberQueries::GetLotListForAdjustment(IdOf(m_item).c_str(), IdOf(m_site).c_str(),
                                                 IdOf(m_bin).c_str(), lots);
    return lots;
}

// --- What the form engine asks ---

void SerialOrLotNumberComboBox::OnGetNthItemDisplayText(int32_t index, Util::TString& text) {
    constexpr int16_t kCaptions = 14575, kLotHeaderWithDates = 6;
    const int32_t id = GetNthItemID(index);
    if (id >= kAddMultiple && id < kSeparator) {
        const bool hasThirdColumn = id == kLotHeader && HasDates();
        // The captions lie in the order of the ids, each at id + 1, so a new command or header
        // needs its text at the matching place. The lot header has a second text for when dates
        // are shown.
        text.LoadStringA(GetTabrixInstance(), kCaptions,
                         hasThirdColumn ? kLotHeaderWithDates : int16_t(id + 1));
        return;
    }
    OnGetNthItemText(index, text);
    if (id < kFirstNumber) return;
    const SNForSale& number = m_numbers[size_t(id - kFirstNumber)];
    // Tabs part the columns: a lot of 5 reads as number, 5 and then its date, if it has a valid
    // one. Serial numbers skip the quantity, as there is a row for each unit.
    if (NumberPrefs().GetLotNumberTracking()) text += Util::TString("\t") + Money2Str(number.quantity);
    if (HasDates() && number.expiry.ValidDate()) text += Util::TString("\t") + DateToString(number.expiry);
}

Util::TString SerialOrLotNumberComboBox::OnHandleText(Util::TString text, int32_t flag) {
    m_text = text;
    // Text that is too long is reported but still passed on and kept in m_text. Lots aren't
    // measured here.
    if (size_t(text.GetLength()) > LN_MULTI_SERIAL_OR_LOT_NUMBER_STRING &&
        NumberPrefs().GetSerialNumberTracking())
        TellTooManyNumbers();
    return ComboBox::OnHandleText(text, flag);
}

void SerialOrLotNumberComboBox::CopyTextToFormObj(FormObjTag* cell) {
    cell->typed = m_text;
    // From now on the text counts as typed, so the next choice reads it from `typed` and not from
    // `shown`.
    cell->isTyping = true;
}

// --- Choosing a row ---

bool SerialOrLotNumberComboBox::OnSelListElementChosen(int32_t index, FormObjTag* cell) {
    const int32_t id = GetNthItemID(index);
    const Util::TString before = m_text;
    m_text = cell->isTyping ? cell->typed : cell->shown;
    // Compared before a command changes m_text: text that the list itself wrote into the cell
    // equals m_text and isn't taken for typing.
    const bool isJustTyped = cell->isTyping && !(m_text == before);
    bool holdsText = true;
    if (id == kAddMultiple) AddMultiple();
    if (id == kAutoFill) AutoFill();
    if (id == kQuickView) ShowQuickView();
    if (id >= kFirstNumber) {
        // A copy, because taking the number can set the line's bin, and if the form then fills the
        // list anew, m_numbers is replaced.
        const Util::TString number = m_numbers[size_t(id - kFirstNumber)].number;
        if (isJustTyped) DropTyped(number);
        // False says that the number took the place of the text; serial numbers and commands leave
        // true.
        holdsText = TakeNumber(number);
    }
    CopyTextToFormObj(cell);
    return holdsText;
}

int64_t SerialOrLotNumberComboBox::CountOffered(const Util::TString& number) const {
    // As each unit has its row, this is how many times a serial number may stand in the line.
    return std::ranges::count(m_numbers, number, &SNForSale::number);
}

// Whoever types a number, or begins one, which the cell then completes, and chooses another from the list
// means that one, unless the line lacks both.
void SerialOrLotNumberComboBox::DropTyped(const Util::TString& number) {
    std::vector<Util::TString> there = SplitNumbers(m_text);
    if (there.empty()) return;
    // The last number counts as begun if the list doesn't offer it and the chosen one starts with
    // it. With A100 and A2 in the cell, choosing A205 drops A2 and leaves A100, to which
    // TakeNumber then adds.
    const bool isBegun = !CountOffered(there.back()) &&
                         Util::FindString(number, there.back(), 0, Util::kIgnoreCase) == number.c_str();
    // A complete number goes just when the line is full: with X9 typed as the second of 3 wanted
    // it stays, as the second of 2 it makes room.
    if (!isBegun && there.size() < m_wanted) return;
    there.pop_back();
    m_text.Empty();
    AppendNumbers(m_text, there);
}

bool SerialOrLotNumberComboBox::TakeNumber(const Util::TString& number) {
    const bool isAdded = m_kind != eForReport && NumberPrefs().GetSerialNumberTracking();
    // A lot, or a number for a report, stands alone and replaces the text; serial numbers are
    // added to it.
    if (!isAdded) m_text.Empty();
    // A number offered twice can be taken twice; a third choice changes nothing and gives no
    // message.
    const bool areAllThere = std::ranges::count(SplitNumbers(m_text), number) >= CountOffered(number);
    if (!areAllThere && !AppendNumbers(m_text, {number})) TellTooManyNumbers();
    if (m_kind == eForReport || !StockPrefs().GetRSB() || m_bin.IsValid()) return isAdded;
    BinMap bins;
    SerialNumberQueries::GetRSBList(m_item, m_site, number, bins);
    // The bin is filled in just when the number lies in a single one. With several the choice
    // stays with the user.
    if (bins.size() == 1) PutBin(CSite(bins.begin()->first));
    return isAdded;
}

void SerialOrLotNumberComboBox::AddMultiple() {
    // The dialog is told how long the text already is.
    AddMultipleSerialDlg dialog(size_t(m_text.GetLength()));
    if (dialog.DoModal(m_item.GetRecNum(), m_site.GetRecNum(), m_bin.GetRecNum()) != kObjOk) return;
    const Util::TString before = m_text;  // another site has the form fill this list anew
    PutPlace(dialog.GetSite(), dialog.GetBin());
    m_text = before;
    std::vector<Util::TString> added = SplitNumbers(dialog.BuildString());
    for (const Util::TString& number : SplitNumbers(m_text)) {
        // Takes away one match for each number already there, so repeated numbers survive: with A
        // and B in the cell and A, A, C from the dialog, A and C are added.
        if (const auto same = std::ranges::find(added, number); same != added.end()) added.erase(same);
    }
    AppendNumbers(m_text, added);
}

void SerialOrLotNumberComboBox::PutPlace(const CSite& site, const CSite& bin) {
    m_site = site;
    if (auto* transfer = dynamic_cast<CInventoryTransfer*>(m_transaction)) {
        transfer->SetTransferFromSite(site);
    } else if (m_transaction->GetTViewType() == TVIEW_ITEMADJ) {
        m_transaction->SetSite(site);
    } else if (KX_VERIFY_AS(m_line, "m_pItemTarget")) {
        m_line->SetSite(site);
    }
    PutBin(bin);
}

void SerialOrLotNumberComboBox::PutBin(const CSite& bin) {
    if (!m_line) return;
    m_bin = bin;
    auto* moved = dynamic_cast<CInventoryTransferItemTarget*>(m_line);
    // For a transfer this is the bin that the goods leave, which the line keeps apart from its
    // usual one.
    moved ? moved->SetFromRSBSite(bin) : m_line->SetRSBSite(bin);
}

// As many as the line lacks, and of those as many as fit.
void SerialOrLotNumberComboBox::AutoFill() {
    const std::vector<Util::TString> there = SplitNumbers(m_text);
    const std::set<Util::TString> taken(there.begin(), there.end());
    std::vector<Util::TString> added;
    for (const SNForSale& each : GetSNList()) {
        // A number that already stands in the text is passed over with all its units.
        uint64_t units = taken.contains(each.number) || !IsGTZero(each.quantity) ? 0 : UnitsIn(each.quantity);
        // With 5 wanted, 2 there and quantities of 2 and 4 on hand, this takes both units of the
        // first number and one of the second.
        for (; units && there.size() + added.size() < m_wanted; --units) added.push_back(each.number);
    }
    if (AppendNumbers(m_text, added)) return;
    // A number needs at least one character and a separator, so hardly more than half the limit
    // can fit; 100 characters leave 50 numbers. This spares the loop below, which drops one number
    // a try, most of a long list.
    added.resize(std::min(added.size(), LN_MULTI_SERIAL_OR_LOT_NUMBER_STRING / 2));
    while (!added.empty() && !AppendNumbers(m_text, added)) added.pop_back();
    TellTooManyNumbers();
}

bool SerialOrLotNumberComboBox::RecordsDates() const {
    constexpr TViewType kPurchases[] = {TVIEW_CCARD, TVIEW_CHECK, TVIEW_BILL, TVIEW_ITEMRECEIPT};
    // Needs a transaction, which ShowQuickView makes sure of before it asks.
    const TViewType view = m_transaction->GetTViewType();
    if (!HasDates()) return false;
    // Adjustments and purchases have a setting each; other documents record no dates, and their
    // quick view opens without them.
    if (view == TVIEW_ITEMADJ) return NumberPrefs().GetExpirationDateInvAdjust();
    return std::ranges::find(kPurchases, view) != std::end(kPurchases) &&
           NumberPrefs().GetExpirationDatePurchases();
}

void SerialOrLotNumberComboBox::ShowQuickView() {
    if (!m_transaction) return;
    const int32_t item = m_item.GetRecNum();
    const Util::TString site = StockPrefs().GetMultiSite() ? m_site.GetQualifiedName() : Util::TString();
    const bool isDated = RecordsDates();
    CTransaction::ExpirationDates dates = *m_transaction->GetSNExpDateMap(item);  // Cancel changes nothing
    // The dialog writes into `dates` through a pointer, so the map has to be declared before it.
    // m_dateMarks outlives the window, and a number the user was warned about isn't brought up
    // again at the next opening.
    const auto dialog = isDated ? std::make_unique<SerialNumbersQuickViewDlg>(
                                      site, m_item.GetQualifiedName(), m_text, kEditableTable, item, dates,
                                      m_dateMarks, &m_areDatesEntered)
                                : std::make_unique<SerialNumbersQuickViewDlg>(site, m_item.GetQualifiedName(),
                                                                              m_text, kEditableTable);
    if (dialog->DoModal() != SerialNumbersQuickViewDlg::kAccepted) return;
    // BuildString gives the whole list and not just what was added, so it replaces the text.
    m_confirmedText = m_text = dialog->BuildString();
    if (!isDated) return;
    // Laid over the map and not put in its place, so dates of the same item's numbers that aren't
    // in this window are kept.
    for (const auto& [number, date] : dialog->GetSNExpDateMap()) dates[number] = date;
    m_transaction->SetSNExpDateMap(dates, item);
}
