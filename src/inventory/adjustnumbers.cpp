// Serial numbers, lots and expiry dates on the rows of an adjustment, and the buttons that reset all rows.

#include <algorithm>
#include <set>
#include <string>

#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/numberquestions.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/waitcursor.h"
#include "src/framework/resultreporting.h"
#include "src/framework/serialnumbers.h"
#include "src/framework/usageevents.h"
#include "src/inventory/itemupd.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/addmultipleserialdlg.h"
#include "src/inventorytools/numbertexts.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"

namespace {

using Picker = SerialOrLotNumberComboBox;

// A row without a stored line has no earlier numbers, and the checks get an empty text.
Util::TString OldNumbersOf(const CInventoryAdjustTableData& row) {
    return row.line ? row.line->GetOldSerialNumber() : Util::TString();
}

}  // namespace

// --- The pickers ---

Picker* CInventoryAdjustForm::ComboOf(int16_t column) {
    // Each column's picker is made when first asked for and then kept in m_combos. The form owns
    // it; callers must not delete the pointer.
    std::unique_ptr<Picker>& combo = m_combos[column];
    if (!combo)
        combo =
            std::make_unique<Picker>(column == kColRemove ? Picker::eForAdjustment : Picker::eForPurchase);
    return combo.get();
}

// Closes all the number columns first and then opens those that fit the row, so every early way
// out leaves them closed. A null row is allowed and has just that effect.
void CInventoryAdjustForm::SetSerialOrLotNumberComboBox(Row* row) {
    TevraTableTag* table = Table();
    const AdjustmentHeader header = Header();
    // With several sites the numbers depend on the site, so nothing opens until one is chosen.
    const bool hasNumbers = row && NumberPrefs().GetSerialNumberTracking(row->item) &&
                            (!header.hasSites || header.site.IsValid());
    for (int16_t column : {kColNumbers, kColRemove, kColAdd, kColNewCount, kColCountAdjustment, kColExpiry})
        EnableColumn(table, column, false);
    if (!hasNumbers) return;
    const bool isAboutLots = header.type == kAdjustLots,
               hasStock = IsNonZero(row->GetOnHandForNumbers(header));
    const BalType& quantity = isAboutLots ? row->countAdjustment : row->qtyDifference;
    // Outside lot adjustments there is nothing to number while the quantity stays the same: a
    // difference of 0 keeps the column closed, and 3 or -3 opens it.
    EnableColumn(table, kColNumbers, isAboutLots || IsNonZero(quantity));
    // Adding and removing exclude each other within a row: once numbers to remove are entered the
    // other column closes, and the reverse. Clearing the cell opens it again.
    EnableColumn(table, kColAdd, hasStock && row->numbersToRemove.IsEmpty());
    EnableColumn(table, kColRemove, hasStock && row->numbersToAdd.IsEmpty());
    // A count is that of one lot and means nothing until the lot is named.
    for (int16_t column : {kColNewCount, kColCountAdjustment})
        EnableColumn(table, column, !row->numbers.IsEmpty());
    EnableColumn(table, kColExpiry,
                 !row->numbers.IsEmpty() && NumberPrefs().GetExpirationDateTracking(row->item));
    // A positive difference brings units in and uses the purchase type; a negative one, or a lot
    // adjustment, deals with units that are there. The type is set before the list is filled
    // below.
    ComboOf(kColNumbers)
        ->SetComboBoxType(
            isAboutLots || quantity.IsNegative() ? Picker::eForAdjustment : Picker::eForPurchase, nullptr);
    for (const auto& [column, combo] : m_combos) {
        if (TableColumnIsVisible(table, column))
            combo->PopulateDropdown(row->GetSerialOrLotText(header), row->item, GetTransaction(),
                                    UnitsIn(quantity), &row->bin);
    }
}

// --- What the cells take ---

HRESULT CInventoryAdjustForm::ValidateNumbers(const Row&, const Util::TString& numbers) const {
    // With lot tracking a row stands for a single lot, so two in one cell are refused; several
    // serial numbers are fine as long as they fit.
    if (NumberPrefs().GetLotNumberTracking() && SplitNumbers(numbers).size() > 1) return kErrSeveralLots;
    return DoNumbersFit(0, {numbers}) ? kOk : kErrNumbersTooLong;
}

// Refuses a lot that another row already has for the same item and bin; the same lot in two bins
// passes, and so do empty cells. The row is told from the others by its address, so it must be the
// table's own and not a copy.
HRESULT CInventoryAdjustForm::VerifyNoDupLotNumber(const Row& row, const Util::TString& lot,
                                                   const CItem& item, const CSite& bin) const {
    auto hasIt = [&](const auto& other) {
        return other.get() != &row && other->item == item && other->bin == bin && other->numbers == lot;
    };
    const bool isTwice =
        m_adjustmentType == kAdjustLots && !lot.IsEmpty() && std::ranges::any_of(m_tableRows, hasIt);
    return isTwice ? kErrLotOnOtherRow : kOk;
}

HRESULT CInventoryAdjustForm::ValidateSerialOrLotNumber(const Row& row, const Util::TString& numbers) {
    const HRESULT result = VerifyNoDupLotNumber(row, numbers, row.item, row.bin);
    return FAILED(result) ? result : ValidateNumbers(row, numbers);
}

// An empty cell is accepted, as nothing is removed then. Otherwise the quantity to check is the
// count of the numbers themselves: three numbers stand for three units.
HRESULT CInventoryAdjustForm::ValidateRemoveSerialNumbers(const Row& row, const Util::TString& numbers) {
    const HRESULT result = ValidateNumbers(row, numbers);
    if (FAILED(result) || numbers.IsEmpty()) return result;
    const bool isMandatory = IsSerialLotMandatoryCheckApplicable(row.item, GetTransaction());
    auto areThere = [&] {
        return OutgoingSerialOrLotNumberValidation(
                   numbers, OldNumbersOf(row), row.item, Adjustment().GetSite(), row.bin,
                   SplitNumbers(numbers).size(), IsStoredAsIs(row), false, isMandatory, 1, nullptr) != 0;
    };
    if (PassesUnlessTold(areThere)) return kOk;
    NumbersWereTold(Adjustment(), row.item, numbers);
    return kErrTold;
}

// Turns the change into the resulting count, so both cells obey one rule: with 5 in the lot, -5
// gives 0 and passes, while -7 gives -2 and is refused.
HRESULT CInventoryAdjustForm::ValidateCountAdjustment(const Row& row, const BalType& change) const {
    return ValidateNewCount(row, row.lotCount + change);
}
HRESULT CInventoryAdjustForm::ValidateNewCount(const Row&, const BalType& count) const {
    return count.IsNegative() ? kErrLotBelowZero : kOk;
}

// --- Leaving a row ---

// Its stored line is of the same item at the same site, so that the numbers there are its own.
bool CInventoryAdjustForm::IsStoredAsIs(const Row& row) const {
    // A row that has no stored line, or whose item or site has changed since, gives false, and the
    // checks then do not treat the old numbers as its own.
    const TargType* stored = row.line ? Adjustment().FindStored(*row.line) : nullptr;
    return stored && stored->GetItem() == row.item && stored->GetSite() == Adjustment().GetSite();
}

bool CInventoryAdjustForm::IsSerialOrLotCheckDue(const Row& row) const {
    const bool isMandatory =
        Adjustment().IsSerialLotMandatoryFeatureOn() && row.item.IsSerialLotNumberMandatory();
    // Where numbers are mandatory the check is due at every attempt. Otherwise it depends on the
    // flag, which CheckNumbers clears. With several sites it waits for a valid one.
    return (isMandatory || row.areNumbersUnchecked) && (!m_isMultiSite || Adjustment().GetSite().IsValid());
}

// What is only warned of is told once: the next attempt passes.
bool CInventoryAdjustForm::OnTableValidateRow(TevraTableTag*, PopValidateRowInfo* info, int32_t) {
    Row* row = RowAt(info->row);
    // Rows that are not left by the user, and items without tracking, pass unchecked.
    if (!row || !info->interactive || !NumberPrefs().GetSerialNumberTracking(row->item)) return true;
    // The expiry date is looked at only when the numbers have passed, so the user deals with one
    // matter at a time.
    return PassesUnlessTold([&] { return CheckNumbers(*row); }) &&
           PassesUnlessTold([&] { return CheckExpiry(*row); });
}

bool CInventoryAdjustForm::CheckNumbers(Row& row) {
    if (!IsSerialOrLotCheckDue(row)) return true;
    // Must be cleared before the check and not after it, because SerialOrLotNumberCheck may set it
    // again to have the row refused once more.
    row.areNumbersUnchecked = false;
    const bool passes = m_adjustmentType == kAdjustSerialNumbers ? CheckSerialAdjustment(row)
                        : m_adjustmentType == kAdjustLots        ? CheckLotAdjustment(row)
                                                                 : SerialOrLotNumberCheck(row);
    for (const Util::TString* numbers : {&row.numbers, &row.numbersToAdd})
        if (!passes) NumbersWereTold(Adjustment(), row.item, *numbers);
    return passes;
}

bool CInventoryAdjustForm::CheckSerialAdjustment(Row& row) {
    constexpr int32_t kNumbersNeeded = 19664;
    const AdjustmentHeader header = Header();
    const bool isMandatory = IsSerialLotMandatoryCheckApplicable(row.item, GetTransaction());
    // Mandatory numbers are missing if there is stock and the row names none. With nothing on hand
    // an empty row passes.
    if (isMandatory && row.GetSerialOrLotText(header).IsEmpty() &&
        IsGTZero(row.GetOnHandForNumbers(header))) {
        KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kNumbersNeeded, nullptr, false);
        return false;
    }
    // Numbers to remove were checked when they were entered, so only added ones are left to look
    // at.
    return row.numbersToAdd.IsEmpty() || InSerialNumberValidation(row, isMandatory);
}

// Those that are added must be new, and there must be units without a number for them.
bool CInventoryAdjustForm::InSerialNumberValidation(const Row& row, bool isMandatory) {
    constexpr int32_t kHaveToMatch = 19657, kMoreThanUnits = 2786;
    const AdjustmentHeader header = Header();
    const bool areNew =
        DuplicateSerialNumberValidation(row.numbersToAdd, row.item, isMandatory, 1, nullptr) &&
        IncomingSerialOrLotNumberValidation(row.numbersToAdd, OldNumbersOf(row), row.item, header.site,
                                            row.bin, IsStoredAsIs(row), isMandatory, 1, nullptr);
    // Counts the numbers known for the item at the site as of the date of the adjustment.
    const BalType known = SerialNumberQueries::GetSerialNumberCountAsOfDate(
        std::to_string(row.item.GetRecNum()).c_str(), std::to_string(header.site.GetRecNum()).c_str(),
        header.date);
    // The numbers this row has already stored are allowed for, so that saving an unchanged row
    // again does not count them twice. If item or site has changed, they no longer help.
    const size_t own = IsStoredAsIs(row) ? SplitNumbers(OldNumbersOf(row)).size() : 0;
    // With 10 on hand and 8 numbers known, adding 2 gives 10 <= 10 and fits; adding 3 gives 11 and
    // fails. If 2 of 10 known numbers are the row's own, entering 2 again compares 12 with 12 and
    // fits.
    if (known + QntyCreate(kBalPositive, SplitNumbers(row.numbersToAdd).size(), 0, 0) <=
        row.GetOnHandForNumbers(header) + QntyCreate(kBalPositive, own, 0, 0))
        return areNew;
    // Both cases refuse the row now. The message differs because a mandatory check is due again at
    // the next attempt, and the other is not.
    if (isMandatory) KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kHaveToMatch, nullptr, false);
    if (!isMandatory) KXWarnMsgO3(0, KX_HERE, kMoreThanUnits);
    return false;
}

bool CInventoryAdjustForm::CheckLotAdjustment(Row& row) {
    constexpr int32_t kMoreThanOnHand = 2785;
    const bool isMandatory = IsSerialLotMandatoryCheckApplicable(row.item, GetTransaction());
    // Runs before the count is compared, so its own messages come even if the count is then
    // refused.
    const bool passes =
        GeneralSerialOrLotNumberValidation(TVIEW_ITEMADJ, row.numbers, UnitsIn(row.countAdjustment), row.item,
                                           Adjustment().GetSite(), isMandatory, 1, nullptr);
    // One lot cannot hold more than there is of the item: with 10 on hand a new count of 10 passes
    // and 12 does not.
    if (row.newCount <= row.GetOnHandForNumbers(Header())) return passes;
    KXWarnMsgO3(0, KX_HERE, kMoreThanOnHand);
    return false;
}

bool CInventoryAdjustForm::SerialOrLotNumberCheck(Row& row) {
    // Nothing is checked if numbers are switched off for adjustments or the row has no quantity to
    // save.
    if (!NumberPrefs().GetSerialNumberInvAdjust() || IsZero(row.GetQuantityToSave(Header()))) return true;
    const CSite& site = Adjustment().GetSite();
    const uint64_t units = UnitsIn(row.qtyDifference);
    const bool isMandatory = IsSerialLotMandatoryCheckApplicable(row.item, GetTransaction());
    bool passes = GeneralSerialOrLotNumberValidation(TVIEW_ITEMADJ, row.numbers, units, row.item, site,
                                                     isMandatory, 1, nullptr);
    // The sign decides the direction: units that leave must have numbers that are there, while
    // units that come in must have new ones, without duplicates.
    if (row.qtyDifference.IsNegative()) {
        // CheckNumbers has just cleared this flag. Setting it again keeps the row refused even
        // where numbers are not mandatory.
        row.areNumbersUnchecked = IsMeantForOneLot(row);  // as often as he tries
        if (row.areNumbersUnchecked) return false;
        // The earlier result is joined last, so that this check runs even if the first has failed.
        // The checks for incoming units below follow the same rule.
        return OutgoingSerialOrLotNumberValidation(row.numbers, OldNumbersOf(row), row.item, site, row.bin,
                                                   units, IsStoredAsIs(row), false, isMandatory, 1,
                                                   nullptr) &&
               passes;
    }
    passes &= IncomingSerialOrLotNumberValidation(row.numbers, OldNumbersOf(row), row.item, site, row.bin,
                                                  IsStoredAsIs(row), isMandatory, 1, nullptr) != 0;
    return DuplicateSerialNumberValidation(row.numbers, row.item, isMandatory, 1, nullptr) && passes;
}

// A new quantity is that of all lots. Where it takes more out of one than there is, it was meant for that
// one: the user hears how to say so.
bool CInventoryAdjustForm::IsMeantForOneLot(const Row& row) const {
    constexpr int16_t kTexts = 6450, kCountsAllLots = 6;
    if (!NumberPrefs().GetLotNumberTracking() || !row.isNewQuantityEntered || row.numbers.IsEmpty())
        return false;
    // Say 100 are on hand, 30 of them in this lot, and the user enters 25. The difference is -75,
    // and 30 - 75 is below zero, so 25 was meant for the lot. The lot's own difference is 25 - 30
    // = -5, and the quantity to enter is 25 + 75 - 5 = 95.
    const BalType ofLot = row.CountLot(Header()), difference = row.newQuantity - ofLot;
    // A lot without stock, or one that can bear the whole difference, gives no hint of a mistake,
    // and the ordinary checks go on.
    if (!IsGTZero(ofLot) || !(ofLot + row.qtyDifference).IsNegative()) return false;
    KXWarnMsgO(
        0, KX_HERE,
        FilledText(kTexts, kCountsAllLots, row.item.GetName(), row.numbers, Money2Str(ofLot),
                   Money2Str(row.newQuantity), Money2Str(row.newQuantity - row.qtyDifference + difference),
                   Money2Str(difference)));
    return true;
}

// --- Expiry dates ---

bool CInventoryAdjustForm::CheckExpiry(Row& row) {
    // Dates are checked here for lots alone, and not when only the value is adjusted.
    const bool isDue = NumberPrefs().GetLotNumberTracking() && m_adjustmentType != kAdjustValue &&
                       !row.numbers.IsEmpty() && row.isExpiryUnchecked;
    if (!isDue) return true;
    // A mandatory date leaves the flag set and is checked at every attempt; otherwise the check is
    // done once for the entry and the next attempt passes.
    row.isExpiryUnchecked = IsExpDateMandatoryCheckApplicable(row.item, GetTransaction());
    return GeneralExpDateValidation(TVIEW_ITEMADJ, row.expiry, row.item, Adjustment().GetSite(),
                                    row.isExpiryUnchecked, 1, nullptr);
}

// So that the date can be reached while its lot is still being typed.
void CInventoryAdjustForm::OnKeyUp() {
    const FormObjTag* cell = TableGetObjHandle(Table(), kColNumbers);
    const Row* row = RowAt(Table()->currentRow);
    if (!cell || !cell->isTyping || !row) return;
    // Looks at the text in the cell and not at the row, which does not have it while the user is
    // still typing.
    EnableColumn(Table(), kColExpiry,
                 !cell->typed.IsEmpty() && NumberPrefs().GetExpirationDateTracking(row->item));
}

// A lot brings its date along; those of serial numbers are entered in the quick view.
void CInventoryAdjustForm::SetExpDate(Row& row, int16_t column) {
    if (!NumberPrefs().GetExpirationDateTracking(row.item) || !NumberPrefs().GetExpirationDateInvAdjust())
        return;
    if (NumberPrefs().GetLotNumberTracking()) {
        // The date stored for the lot comes first. If there is none, the first row with the same
        // item and lot that has a date supplies it, so a date just entered elsewhere in the table
        // is found before it is saved.
        row.expiry = GetExpirationDateOf(row.item.GetRecNum(), row.numbers);
        for (const auto& other : m_tableRows) {
            const bool isSameLot = other->item == row.item && other->numbers == row.numbers;
            if (row.expiry.IsZero() && isSameLot) row.expiry = other->expiry;
        }
        return;
    }
    // A reference, because the text that comes back below replaces the one in the cell the user
    // has worked in.
    Util::TString& numbers = column == kColRemove ? row.numbersToRemove
                             : column == kColAdd  ? row.numbersToAdd
                                                  : row.numbers;
    if (numbers.IsEmpty()) return;
    Picker& picker = *ComboOf(column);
    // Goes in with what the picker knows and may come back changed. New dates alone do not alter a
    // cell, so the adjustment has to be marked as modified for them.
    bool areDatesEntered = picker.AreDatesEntered();
    numbers = UpdateSNExpDateMap(row.item, numbers, Adjustment().GetSite().GetQualifiedName(),
                                 picker.GetComboString(), picker.GetExpDateMarks(), &areDatesEntered,
                                 column != kColRemove);
    if (areDatesEntered) Adjustment().SetUserHasModified(true);
}

// Settles a date that differs from the earlier one. If there was an earlier date the user chooses,
// and only the choice of the new one goes on to store it; if there was none, no question is asked.
void CInventoryAdjustForm::SettleExpiry(Row& row) {
    if (row.numbers.IsEmpty() || row.previousExpiry == row.expiry) return;
    if (!row.previousExpiry.IsZero()) {
        const DateChoice choice = AskWhichExpirationDate(
            row.item.GetName(), NumberPrefs().GetLotNumberTracking() ? "lot number" : "serial number",
            row.numbers);
        if (choice == DateChoice::kKeepStored) row.expiry = row.previousExpiry;
        if (choice != DateChoice::kUseNew) return;
        SetExpirationDateOf(row.item.GetRecNum(), row.numbers, row.expiry);
    }
    // The date belongs to the number and not to the row, so other rows with the same item and
    // number must show the same one.
    for (const auto& other : m_tableRows) {
        if (other->item == row.item && other->numbers == row.numbers) other->expiry = row.expiry;
    }
}

// --- Resetting all rows ---

bool CInventoryAdjustForm::IsNegativeInventoryEnabledInSORVEL() {
    Util::TString isOn;
    FileSystem::SORVEL::GetValue2("ResetNegativeInventory", "EnableFeature", isOn);
    // The text starts out empty, so the feature is on unless the setting says "0".
    return !(isOn == "0");
}

void CInventoryAdjustForm::HideUnhideResetButton() {
    FormWinTag* window = GetHFormWin();
    const bool isOffered = IsNegativeInventoryEnabledInSORVEL();
    // The two buttons depend on the type of adjustment, so this has to be called again when that
    // changes.
    FormWinSetObjShown(window, kResetQuantities, isOffered && m_adjustmentType == kAdjustQuantity);
    FormWinSetObjShown(window, kResetNumbers, isOffered && Header().IsAboutNumbers());
    FormWinSetObjTitle(window, kResetNumbers,
                       m_adjustmentType == kAdjustLots ? "Remove lot numbers" : "Remove serial numbers");
}

void CInventoryAdjustForm::EnableResetButton() {
    // Without rows there is nothing to reset. This has to follow each change in whether the table
    // has any.
    for (int16_t button : {kResetQuantities, kResetNumbers})
        FormWinSetObjEnabled(GetHFormWin(), button, !m_tableRows.empty());
}

void CInventoryAdjustForm::DisableResetButton() {
    for (int16_t button : {kResetQuantities, kResetNumbers})
        FormWinSetObjEnabled(GetHFormWin(), button, false);
}

void CInventoryAdjustForm::OnResetClicked() {
    struct Question {
        const char *tracking, *adjustment;
        int32_t title;  // its text is the next entry
    };
    // The type of adjustment decides first, and tracking matters for the remaining cases, with
    // serial numbers before lots. A quantity adjustment with lot tracking gives 376 as the title
    // and 377 as the text.
    const Question question =
        m_adjustmentType == kAdjustSerialNumbers  ? Question{"SerialNumber", "SerialNumber", 378}
        : m_adjustmentType == kAdjustLots         ? Question{"LotNumber", "LotNumber", 380}
        : NumberPrefs().GetSerialNumberTracking() ? Question{"SerialNumber", "Quantity", 374}
        : NumberPrefs().GetLotNumberTracking()    ? Question{"LotNumber", "Quantity", 376}
                                                  : Question{"NoInventoryTracking", "Quantity", 372};
    Util::TString usage;
    usage.Format("QOHResetButtonClicked InventoryTrackingType = %s AdjumentType = %s", question.tracking,
                 question.adjustment);
    // Recorded before the question is asked, so a click that is then cancelled counts too.
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(kUsageOfWindows, usage, 0);
    });
    constexpr int kGoOn = 0, kCancel = 1;
    if (MessageContextContainer(__FILE__, __LINE__, __func__)
            .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOkCancel, kTextsQuestions,
                            question.title, question.title + 1, {}, kCancel) != kGoOn)
        return;
    const WaitCursor waiting;
    // The rows are changed or replaced in memory, and ShowRows afterwards brings the table on the
    // screen into line.
    m_adjustmentType == kAdjustLots ? ResetLotNumber() : ResetQtyOrSN();
    ShowRows();
}

Util::TString CInventoryAdjustForm::GetAvailableSerialOrLotNumbersForThisItem(const CItem& item) const {
    std::vector<Util::TString> numbers;
    for (const SNForSale& each : FindNumbersOnHand(item, Adjustment().GetSite(), CSite(), "%")) {
        // Numbers with nothing left, or with less than nothing, are passed over, so an empty
        // result means that no numbered stock is there to remove.
        if (IsGTZero(each.quantity)) numbers.push_back(each.number);
    }
    return JoinNumbers(0, numbers);
}

// An item that has numbers in stock keeps its quantity until they are removed.
void CInventoryAdjustForm::ResetQtyOrSN() {
    const AdjustmentHeader header = Header();
    for (const auto& row : m_tableRows) {
        if (row->item.IsNotValid()) continue;
        const Util::TString available = GetAvailableSerialOrLotNumbersForThisItem(row->item);
        if (header.type == kAdjustSerialNumbers) {
            // A row may not both add and remove, so what was to be added is dropped before
            // everything available is entered for removal.
            row->numbersToAdd.Empty();
            row->numbersToRemove = available;
            continue;
        }
        // The flag tells which of the two zeros counts. Without numbers the new quantity is 0 and
        // the stock goes; with numbers the difference is 0 and the stock stays. Both must be set
        // before FollowQuantity works out the rest.
        row->isNewQuantityEntered = available.IsEmpty();
        row->newQuantity = row->qtyDifference = BalType(kBalQuantity, 0);
        row->FollowQuantity(header);
    }
}

// A row for each lot of each item, with a count of zero.
void CInventoryAdjustForm::ResetLotNumber() {
    std::set<int32_t> seen;
    // The table is emptied first and the loop runs over the old rows, which live until it ends.
    // Creating rows meanwhile therefore cannot disturb it.
    for (const auto& old : std::exchange(m_tableRows, {})) {
        // An item that had a row for each of three lots comes up three times but is handled once,
        // since its lots are all fetched together. Rows without a valid item are not made again.
        if (old->item.IsNotValid() || !seen.insert(old->item.GetRecNum()).second) continue;
        const Util::TString lots = GetAvailableSerialOrLotNumbersForThisItem(old->item);
        // An item without lots in stock keeps one plain row, so it does not vanish from the
        // adjustment.
        if (lots.IsEmpty()) CreateTableRowItem(old->item);
        for (const Util::TString& lot : SplitNumbers(lots)) {
            Row& row = CreateTableRowItem(old->item);
            row.numbers = lot;
            row.newCount = BalType(kBalQuantity, 0);
            SetRSBDropDown(row, true);
            // Comes after the lot and its count are set, because it works on both.
            row.UpdateLotNumberCount(Header());
        }
    }
}
