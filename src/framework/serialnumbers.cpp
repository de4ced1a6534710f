// Serial and lot numbers of a line as such: as many as there are units, and none of them twice. Whether they
// are in stock, stockchecks.cpp finds out.

#include "src/framework/serialnumbers.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/numberfaults.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/numberquestions.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/numbersonlines.h"
#include "src/framework/transactionform.h"

NumberSet FindUsedTwice(std::vector<Util::TString>& numbers) {
    // Sorting puts equal numbers side by side, so comparing neighbours is enough. B2, A1, B2, B2
    // becomes A1, B2, B2, B2; the match is found twice, but the set holds B2 once.
    std::stable_sort(numbers.begin(), numbers.end());
    NumberSet twice;
    for (size_t n = 1; n < numbers.size(); ++n) {
        if (numbers[n] == numbers[n - 1]) twice.insert(numbers[n - 1]);
    }
    return twice;
}

Util::TString WithNumbers(Util::TString text, const NumberSet& numbers) {
    constexpr size_t kMostShown = 10;
    constexpr int32_t kAndMore = 2792;
    size_t shown = 0;
    for (const Util::TString& number : numbers) {
        // The count is compared before it grows: ten numbers are added, and at the eleventh it
        // stands at 10 and the loop ends.
        if (shown++ == kMostShown) break;
        text += "\n";
        text += number;
    }
    // Exactly ten numbers get no such ending; with twelve, ten are listed and this text stands for
    // the other two.
    if (numbers.size() > kMostShown) text += HostText(kTextsWarnings, kAndMore);
    return text;
}

uint64_t UnitsIn(const BalType& quantity) {
    uint64_t units = 0;
    uint32_t fraction = 0;
    // The fraction is read and dropped: a quantity of 2.5 counts as 2 units, because a serial
    // number belongs to a whole one.
    quantity.GetQty(units, fraction);
    return units;
}

// --- Which lines are checked ---

bool CTransactionForm::IsSLNValidationApplicableOnTransactionType(TViewType view) {
    return RequiresNumbers(view);
}

bool CTransactionForm::IsSerialLotMandatoryCheckApplicable(const CItem& item, CTransaction* transaction) {
    // The order matters: the transaction is tested before it is used, and the item must be valid
    // before it is asked about its numbers.
    return transaction && transaction->IsSerialLotMandatoryFeatureOn() && item.IsValid() &&
           item.IsSerialLotNumberMandatory() &&
           IsSLNValidationApplicableOnTransactionType(transaction->GetTViewType());
}

bool CTransactionForm::ShouldDoSerialLotNumberValidationForLineItem(CItemTarget* line) {
    const CTransaction* transaction = GetTransaction();
    if (!transaction || !line) return false;
    // Two separate reasons: the item must have numbers, or somebody has touched the number fields
    // of this line. The kind of transaction plays no part here, unlike in
    // IsSerialLotMandatoryCheckApplicable.
    return (transaction->IsSerialLotMandatoryFeatureOn() && line->GetItem().IsSerialLotNumberMandatory()) ||
           line->IsSerialOrLotNumberFieldsDirty();
}

// --- As many as there are units ---

namespace {

// The messages of one fault: a warning, or what a user hears whose line has to have its numbers.
struct CountFault {
    // The refusals are used when numbers are mandatory, with a separate one for inventory
    // adjustments; the warning is used otherwise. With isAlwaysTold the warning does not depend on
    // the preferences.
    int16_t refusal, refusalOfAdjustment;
    int32_t warning;
    bool isAlwaysTold;
};
constexpr CountFault kNoLot{19660, 19660, 2766, false};
constexpr CountFault kNoSerialNumber{19656, 19665, 2760, false};
constexpr CountFault kTooFew{19657, 19666, 2760, false};
constexpr CountFault kTooMany{19657, 19667, 2765, true};

const CountFault* FindCountFault(size_t numbers, uint64_t units) {
    // Without serial numbers only a missing lot is a fault: no lot for 3 units is one, but one lot
    // for 50 units is fine, and so is no lot for 0 units.
    if (!NumberPrefs().GetSerialNumberTracking())  // a lot holds any number of units
        return NumberPrefs().GetLotNumberTracking() && numbers == 0 && units > 0 ? &kNoLot : nullptr;
    // Serial numbers have to match the units. For 3 units, 3 numbers pass, 4 are too many, 2 are
    // too few, and none at all is a fault with its own refusal. No numbers for 0 units pass.
    if (numbers == units) return nullptr;
    if (numbers > units) return &kTooMany;
    return numbers == 0 ? &kNoSerialNumber : &kTooFew;
}

bool IsTold(const CountFault& fault, const CItem& item) {
    // An item that must have its numbers is also warned about where expiration dates are in use,
    // even if the preference for blank numbers is off.
    return fault.isAlwaysTold || NumberPrefs().ShowSerialNumberBlankWarn(item) ||
           (NumberPrefs().IsExpirationDateFeatureEnabled() && item.IsSerialLotNumberMandatory());
}

}  // namespace

// Checks the count alone and answers 1 when it passes. A fault gives 0 even if no message is due,
// so 0 does not mean that the user has heard anything.
uint8_t CTransactionForm::GeneralSerialOrLotNumberValidation(TViewType view, const Util::TString& numbers,
                                                             const uint64_t& units, const CItem& item,
                                                             const CSite& site, uint8_t mandatory,
                                                             uint8_t tells, Util::TString* warning) {
    // Where there are several sites, a line without one is not checked yet and passes.
    if (StockPrefs().GetMultiSite() && site.IsNotValid()) return 1;
    const CountFault* fault = FindCountFault(SplitNumbers(numbers).size(), units);
    if (!fault) return 1;
    // Any value but 1 makes this a silent check: the caller gets the 0, but neither a message nor
    // the warning text.
    if (tells != 1) return 0;
    // A mandatory number brings up the refusal; otherwise the preferences decide whether there is
    // a warning. Only the warning is also handed back as a text.
    if (mandatory) {
        const int16_t refusal = view == TVIEW_ITEMADJ ? fault->refusalOfAdjustment : fault->refusal;
        KXActionMessageO(0, KX_HERE, GetKXWinInstance(), refusal, nullptr, false);
    } else if (IsTold(*fault, item)) {
        if (warning) *warning = HostText(kTextsWarnings, fault->warning);
        KXWarnMsgO3(0, KX_HERE, fault->warning);
    }
    return 0;
}

// --- None of them twice ---

namespace {

bool AreDuplicatesSought(const CItem& item, uint8_t mandatory) {
    // Looking for duplicates pays only if something follows from them: a refusal or a warning.
    return mandatory || NumberPrefs().ShowSerialNumberDuplicateWarn(item) ||
           NumberPrefs().DontAllowDuplicatesForSerialNumber(item);
}

uint8_t TellUsedTwice(const NumberSet& numbers, const CItem& item, uint8_t mandatory, uint8_t tells,
                      Util::TString* warning, CTransactionForm::UserActionOnDuplicateLotOrSNPopup* action) {
    constexpr int32_t kUsedTwice = 2762;
    constexpr int16_t kUsedTwiceRefused = 19658;
    if (numbers.empty()) return 1;
    const Util::TString text = WithNumbers(HostText(kTextsWarnings, kUsedTwice), numbers);
    if (mandatory || NumberPrefs().DontAllowDuplicatesForSerialNumber(item)) {
        // A silent check leaves before the action is set, so the caller's action stays as it was.
        if (tells != 1) return 0;
        CTransactionForm::ShowSLNMandatoryErrorMessage(text, kUsedTwiceRefused);
        if (action) *action = CTransactionForm::kNumbersRefused;
    } else if (NumberPrefs().ShowSerialNumberDuplicateWarn(item)) {
        // The text is handed back even in a silent check, so that the caller can show it in its
        // own way; only the message box depends on tells.
        if (warning) *warning = text;
        if (tells == 1) KXWarnMsgO(0, KX_HERE, text);
    }
    return 0;
}

// Two lines that receive the same lot would be one.
bool MustLotsDiffer(TViewType view) {
    constexpr TViewType kViews[] = {TVIEW_BILL, TVIEW_ITEMRECEIPT, TVIEW_CCARD, TVIEW_CHECK};
    return NumberPrefs().IsExpirationDateFeatureEnabled() && NumberPrefs().GetExpirationDatePurchases() &&
           NumberPrefs().GetLotNumberTracking() && std::ranges::find(kViews, view) != std::end(kViews);
}

}  // namespace

uint8_t CTransactionForm::GeneralSerialOrLotNumberValidation(CItemTarget* line, uint8_t tells,
                                                             Util::TString* warning,
                                                             UserActionOnDuplicateLotOrSNPopup* action) {
    CTransaction* transaction = line ? line->GetTransaction() : nullptr;
    if (!transaction) return 1;
    const CItem& item = line->GetItem();
    const CSite& site = line->GetSite();
    const TViewType view = transaction->GetTViewType();
    const uint8_t mandatory = IsSerialLotMandatoryCheckApplicable(item, transaction);
    const uint64_t units = UnitsIn(line->GetQuantityHeuristic());
    // The count comes first, and its fault ends the check: a line with two numbers for 3 units is
    // told about the count and not about duplicates as well.
    if (!GeneralSerialOrLotNumberValidation(view, line->GetSerialNumber(), units, item, site, mandatory,
                                            tells, warning))
        return 0;
    // The count check passes a line without a site, so the site has to be tested again here before
    // duplicates are sought by item and site.
    if (StockPrefs().GetMultiSite() && site.IsNotValid()) return 1;
    if (NumberPrefs().GetSerialNumberTracking()) {
        if (!AreDuplicatesSought(item, mandatory)) return 1;
        // The search covers the lines of the transaction and not just this one, so a number
        // entered once here still fails if another line has it for the same item and site.
        const NumberSet& twice = NumbersOnLines::Of(*transaction).UsedTwice(item, site);
        const uint8_t passes = TellUsedTwice(twice, item, mandatory, tells, warning, action);
        if (!passes && tells) NumbersWereTold(*transaction, item, line->GetSerialNumber());
        return passes;
    }
    // Reached only when serial numbers are not tracked. A lot may hold many units, so the same lot
    // on another line is a fault only for the views in MustLotsDiffer.
    if (!MustLotsDiffer(view) || !NumbersOnLines::Of(*transaction).IsLotOnAnotherLine(*line)) return 1;
    ShowDuplicateLotNumError(item, action);
    return 0;
}

uint8_t CTransactionForm::DuplicateSerialNumberValidation(const Util::TString& numbers, const CItem& item,
                                                          uint8_t mandatory, uint8_t tells,
                                                          Util::TString* warning) {
    if (!mandatory && !NumberPrefs().ShowSerialNumberDuplicateWarn(item)) return 1;
    // A copy of its own, because the helper sorts what it is given.
    std::vector<Util::TString> split = SplitNumbers(numbers);
    return DuplicateSerialNumberValidationHelper(split, item, mandatory, tells, warning, nullptr);
}

uint8_t CTransactionForm::DuplicateSerialNumberValidationHelper(std::vector<Util::TString>& numbers,
                                                                const CItem& item, uint8_t mandatory,
                                                                uint8_t tells, Util::TString* warning,
                                                                UserActionOnDuplicateLotOrSNPopup* action) {
    // Compares the given numbers only with each other; other lines are left to the check that
    // takes a line.
    if (!AreDuplicatesSought(item, mandatory)) return 1;
    return TellUsedTwice(FindUsedTwice(numbers), item, mandatory, tells, warning, action);
}

// --- Messages ---

void CTransactionForm::ShowDuplicateLotNumError(const CItem& item,
                                                UserActionOnDuplicateLotOrSNPopup* action) {
    constexpr int32_t kLotIsThere = 2790;
    constexpr int16_t kSameLotTwice = 19668;
    constexpr int32_t kChosenQuantity = 75, kChosenLot = 76;
    constexpr const char* kName = "CTransactionForm::ShowDuplicateLotNumError";
    KX_LOG(0, 6)("INV_ENHANCEMENTS::Entering %s", kName);
    // The message asks the user to choose, and the choice goes back through action. Without it the
    // question would have no use, so none is shown.
    if (!action) {
        KX_LOG(4, 5)("INV_ENHANCEMENTS:: IsDuplicateLotOrSNPresent is NULL inside %s method", kName);
        return;
    }
    Util::TString text;
    text.Format(HostText(kTextsWarnings, kLotIsThere), item.GetName());
    ActMsgText texts;
    Util::CopyText(texts.main, text);
    const int32_t chosen = KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kSameLotTwice, &texts, false);
    // Any other answer leaves the action as the caller set it, so the caller should give it a
    // defined value beforehand.
    if (chosen == kChosenQuantity) *action = kChangeQuantity;
    if (chosen == kChosenLot) *action = kChangeLotNumber;
    const char* option = *action == kChangeQuantity ? "Change quantity" : "Change Lot Num";
    KX_LOG(0, 6)("INV_ENHANCEMENTS::Exiting %s method with %s option", kName, option);
}

void CTransactionForm::ShowSLNMandatoryErrorMessage(Util::TString text, int16_t message) {
    constexpr size_t kLongest = 1024;  // with its NUL; the numbers of a line may be many more
    ActMsgText texts;
    // The length is passed so that a longer text is cut to the buffer instead of running past it.
    // WithNumbers lists at most ten numbers, but a single number can still be long.
    Util::CopyText(texts.main, kLongest, text);
    KXActionMessageO(0, KX_HERE, GetKXWinInstance(), message, &texts, false);
}
