// Before a row of items is left: its serial or lot numbers must fit what comes in, on a credit what goes
// back, and its lot needs a date.

#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/screenengine/messagecount.h"
#include "src/payables/payableform.h"

// Checks the serial or lot numbers and the expiration date of item lines, both when a row is left
// and, through HasRequiredNumbers, over the whole table. Leaving a row leads to the outgoing check
// on a credit and to the incoming one otherwise; other tables and items that are neither inventory
// nor assembly pass at once. The line's dirty flag ties the paths together: numbers are looked at
// only while it is set, and the two number checks clear it once the row needs no further look.
bool CPayableForm::OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) {
    CItemTarget* line = KindOfTable(table) == kItemTable ? ItemLine(info->row) : nullptr;
    if (!line || !line->GetItem().IsInventoryOrAssembly()) return true;
    const uint8_t tells = info->interactive != 0;
    auto areNumbersValid = [&] {
        if (!ChecksNumbersOf(*line)) return true;
        return GetCredit() ? ValidateOutgoingNumbers(*line, tells)
                           : ValidateIncomingNumbers(table, *line, info->row, tells);
    };
    auto isDateValid = [&] {
        // A line without a number passes even when lots and dates are tracked, because there is
        // nothing that the date could belong to.
        const bool needsDate = NumberPrefs().GetLotNumberTracking() &&
                               NumberPrefs().GetExpirationDateTracking() && line->IsExpDateFieldsDirty() &&
                               !line->GetSerialNumber().IsEmpty();
        return !needsDate || GeneralExpDateValidation(line, tells, nullptr);
    };
    // Either way the date is looked at only after the numbers have passed.
    if (!tells) return areNumbersValid() && isDateValid();
    return PassesUnlessTold(areNumbersValid) && PassesUnlessTold(isDateValid);
}

// Rows that came from an order may never have been entered, and so never left.
bool CPayableForm::HasRequiredNumbers() {
    for (int32_t row = 0; CItemTarget* line = ItemLine(row); ++row) {
        const bool isDue = line->IsSerialOrLotNumberFieldsDirty() &&
                           IsSerialLotMandatoryCheckApplicable(line->GetItem(), GetTransaction());
        if (isDue && !ValidateIncomingNumbers(ItemTable(), *line, row, true)) {
            // For a row that isn't strict the check clears the flag even when it fails. Without
            // setting it again, the next call would skip this row and answer true.
            line->SetSerialOrLotNumberFieldsDirty(true);
            return false;
        }
    }
    return true;
}

// With enhanced receiving a bill brings nothing in.
bool CPayableForm::ChecksNumbersOf(CItemTarget& line) {
    const bool hasNumbers =
        NumberPrefs().GetSerialNumberTracking(line.GetItem()) || NumberPrefs().GetLotNumberTracking();
    return NumberPrefs().GetSerialNumberPurchases() && hasNumbers && line.IsSerialOrLotNumberFieldsDirty() &&
           !IsEnhanced(TVIEW_BILL);
}

TargType* CPayableForm::StoredLineOf(const CItemTarget& line) const {
    return const_cast<TargType*>(GetTransaction()->FindStored(line));
}

namespace {

// Numbers with dates of their own can't be let through after a warning: the row is checked until they fit.
bool IsStrict(const CItem& item, bool forLotsToo) {
    const bool areLotsDated =
        forLotsToo && NumberPrefs().GetLotNumberTracking() && NumberPrefs().GetExpirationDatePurchases();
    const bool areSerialsUnique =
        NumberPrefs().GetSerialNumberTracking() && NumberPrefs().DontAllowDuplicatesForSerialNumber(item);
    // The feature switch governs both reasons: with it off, even unique serial numbers leave the
    // row lenient.
    return NumberPrefs().IsExpirationDateFeatureEnabled() && (areLotsDated || areSerialsUnique);
}

}  // namespace

bool CPayableForm::ValidateIncomingNumbers(TevraTableTag* table, CItemTarget& line, int64_t row,
                                           uint8_t tells) {
    const bool isStrict = IsStrict(line.GetItem(), true);
    UserActionOnDuplicateLotOrSNPopup action = kNothingChosen;
    // Only a strict row passes on the address of action. For others it stays kNothingChosen, so
    // the branch below is never taken.
    const bool areCounted =
        GeneralSerialOrLotNumberValidation(&line, tells, nullptr, isStrict ? &action : nullptr);
    if (action != kNothingChosen) {
        // A refusal needs no response. Both ways return before the flag is cleared below.
        if (action != kNumbersRefused) DuplicateLotNumErrorResponse(table, &line, row, action);
        return areCounted;
    }
    // A strict row without serial tracking skips the stock check and counts as new.
    const bool asksStock = !isStrict || NumberPrefs().GetSerialNumberTracking();
    const bool areNew =
        !asksStock || IncomingSerialOrLotNumberValidation(&line, StoredLineOf(line), tells, nullptr);
    // A lenient row is warned about once: the flag goes although the answer is false, so leaving
    // it again passes.
    if (areNew || !isStrict) line.SetSerialOrLotNumberFieldsDirty(false);
    return areCounted && areNew;
}

bool CPayableForm::ValidateOutgoingNumbers(CItemTarget& line, uint8_t tells) {
    // Lots never make a credit strict, only unique serial numbers do, and only with dates on
    // purchases.
    const bool isStrict = NumberPrefs().GetExpirationDatePurchases() && IsStrict(line.GetItem(), false);
    UserActionOnDuplicateLotOrSNPopup action = kNothingChosen;
    const bool areCounted =
        GeneralSerialOrLotNumberValidation(&line, tells, nullptr, isStrict ? &action : nullptr);
    // Unlike for incoming numbers, any choice but a refusal still goes on to the stock check.
    if (action == kNumbersRefused) return areCounted;
    const bool areThere = OutgoingSerialOrLotNumberValidation(&line, StoredLineOf(line), tells, nullptr);
    if (areThere || !isStrict) line.SetSerialOrLotNumberFieldsDirty(false);
    return areCounted && areThere;
}
