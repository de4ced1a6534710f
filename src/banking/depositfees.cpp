// What stands below the table of a deposit. As a rule it is the cash back. A company with a merchant service
// gets, for card payments, a calculator of the fees that the bank has kept, or for the service's own batches
// the offer to fetch them after saving.

#include <span>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/cardbatches.h"
#include "src/banking/deposit.h"
#include "src/banking/depositobjects.h"
#include "src/banking/paymentstodeposit.h"

using namespace DepositObjects;

namespace {

constexpr char kShowFeesAfterSave[] = "Corvane:KXMS:Recon:Fees/ShowFeesAfterSave";
constexpr int kWithTextSelected = 2;

void ShowArea(FormWinTag* window, std::span<const int16_t> area, bool isShown) {
    for (int16_t object : area) FormWinSetObjShown(window, object, isShown);
}

}  // namespace

// --- Which of the three ---

void CDepositForm::SetUpGetFirstObjState(bool isJustLoaded) {
    // Has to run first: for a deposit just loaded it fills the shared card selection, which the
    // next line and InitConditionalFormElements read.
    const bool isCardDeposit = CountsAsCardDeposit(isJustLoaded);
    SetShowFeesAndAdjustmentsOnSave(PaymentsToDeposit().cards.bankCardBrandSelection && GetStickyShowFees());
    FormWinRefreshObj(GetHFormWin(), kShowFees);
    InitConditionalFormElements(isCardDeposit);
    SetupMultiCurrencyFields();
}

// A recorded one is judged by its lines, and stays what it is while the chosen payments are of the same kind.
bool CDepositForm::CountsAsCardDeposit(bool isJustLoaded) {
    CardSelection& cards = PaymentsToDeposit().cards;
    // The selection is shared with the window where payments are chosen, so what an earlier
    // deposit left there is cleared. A new deposit starts without cards; for a recorded one, both
    // the selection and the kind of deposit are taken from its lines.
    if (isJustLoaded) {
        cards = {};
        if (IsNew()) return false;
        cards.creditCardSelection = cards.creditCardDeposit = GetTransaction()->AllPaymentMethodsCreditCard();
        // A deposit with cash back does not count as a bank card deposit, even if all its payments
        // would qualify.
        cards.bankCardBrandSelection = cards.bankCardDeposit = CardBatches::HasOnlineService() &&
                                                               GetTransaction()->IsAllBankCardDeposit() &&
                                                               IsZero(GetTransaction()->GetCashBackAmount());
    }
    if (IsNew())
        return cards.creditCardSelection || cards.bankCardBrandSelection || cards.feeCandidateSelection;
    // InitConditionalFormElements prefers fetching fees to calculating them. Dropping the brand
    // selection here keeps a recorded credit card deposit with its calculator when the newly
    // chosen cards would also qualify for fetching.
    if (cards.creditCardSelection && !cards.bankCardDeposit) cards.bankCardBrandSelection = false;
    return (cards.creditCardDeposit && cards.creditCardSelection) ||
           (cards.bankCardDeposit && cards.bankCardBrandSelection);
}

void CDepositForm::InitConditionalFormElements(bool isCardDeposit) {
    FormWinTag* window = GetHFormWin();
    const CardSelection& cards = PaymentsToDeposit().cards;
    const bool isOnline = CardBatches::HasOnlineService();
    const bool hasFees = isCardDeposit && CardBatches::HasMerchantService();
    // Fetching excludes calculating, so at most one of the two areas is shown. If there are fees
    // but neither applies, all three areas are hidden and kFeesHelp is shown.
    const bool fetchesFees = hasFees && isOnline && cards.bankCardBrandSelection;
    const bool calculatesFees = hasFees && !fetchesFees && cards.creditCardSelection;

    // Cash back does not turn into fees, nor the other way round.
    const bool changesMeaning = calculatesFees != m_feesCalculatorShown || (hasFees && !calculatesFees);
    // A deposit without changes keeps its amounts, so merely opening a recorded one does not clear
    // them.
    if (changesMeaning && GetTransaction()->HasChanged()) GetTransaction()->ClearCashBack();
    m_feesCalculatorShown = calculatesFees;

    ShowArea(window, kCashBackArea, !hasFees);
    ShowArea(window, kCalculatorArea, calculatesFees);
    ShowArea(window, kFeesAfterSaveArea, fetchesFees);
    FormWinSetObjShown(window, kCalculatorHelp, calculatesFees);
    FormWinSetObjShown(window, kFeesAfterSaveHelp, fetchesFees);
    FormWinSetObjShown(window, kFeesHelp, hasFees && !fetchesFees && !calculatesFees);
    FormWinSetObjShown(window, kPointOfSaleHelp, !hasFees && CardBatches::UserHasPOSMS());
    // Comes after the possible ClearCashBack, because the enabled state depends on the amounts
    // that are left.
    EnableCalculator();

    const bool discovers = isCardDeposit && !isOnline;
    for (int16_t object : {kDiscoveryText, kDiscoveryLink}) FormWinSetObjShown(window, object, discovers);
    // Filled by SetXSellLink but not used further; here it only matters whether there is a link to
    // offer.
    LinkMsgTag offer;
    FormWinSetObjShown(window, kOffer, !discovers && !cards.bankCardBrandSelection && SetXSellLink(offer));
}

// --- Cash back ---

void CDepositForm::OnCashBackEntered() {
    CDeposit& deposit = *GetTransaction();
    // An account that is already valid is kept; the preferred one is filled in only when there is
    // an amount and no account for it.
    if (IsZero(deposit.GetCashBackAmount()) || deposit.GetCashBackAccount().IsValid()) return;
    deposit.SetCashBackAccount(BankingPrefs().GetDepositLCBAccnt());
}

// --- The calculator ---

void CDepositForm::EnableCalculator() {
    // The fees are kept in the cash back of the deposit, so their account and memo open up once
    // that amount has a figure. Calculating needs the amount the bank paid in.
    const CDeposit& deposit = *GetTransaction();
    FormWinSetObjEnabled(GetHFormWin(), kCalculate, deposit.GetBankDepositAmount().HasFigure());
    for (int16_t object : {kFeesAccount, kFeesMemo}) {
        FormWinSetObjEnabled(GetHFormWin(), object, deposit.GetCashBackAmount().HasFigure());
    }
}

void CDepositForm::OnBankAmountEntered() {
    CDeposit& deposit = *GetTransaction();
    // A new bank amount makes fees worked out earlier obsolete, so they are emptied until
    // Calculate is clicked. Removing the amount clears the cash back altogether.
    deposit.GetBankDepositAmount().HasFigure() ? deposit.SetCalculatedFees(refBalEmptyDollar())
                                               : deposit.ClearCashBack();
    EnableCalculator();
}

void CDepositForm::OnCalculateButtonClick() {
    CDeposit& deposit = *GetTransaction();
    if (FormWinIsEditable(GetHFormWin()))
        deposit.SetCalculatedFees(deposit.GetSubtotal() - deposit.GetBankDepositAmount());
    EnableCalculator();
}

FormQueryCloseActionType CDepositForm::WarnIfFeesCalculationIsIncomplete() {
    constexpr int32_t kFeesDoNotMatch = 15115, kDropFees = 3;
    CDeposit& deposit = *GetTransaction();
    const BalType received = deposit.GetBankDepositAmount();
    // There is nothing to ask if the calculator is hidden, no amount above zero was entered, the
    // deposit already equals it, or the deposit is void. With 485.00 received and a deposit still
    // at 500.00, the question appears.
    if (!m_feesCalculatorShown || !IsGTZero(received) || deposit.GetAmount() == received || deposit.IsVoid())
        return kGoAhead;
    if (KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kFeesDoNotMatch, nullptr, false) == kDropFees) {
        deposit.ClearCashBack();
        return kGoAhead;
    }
    // Any answer but dropping the fees keeps the window open and leads the user to the Calculate
    // button.
    FormWinSelectObj(GetHFormWin(), kCalculate, kWithTextSelected);
    return kStay;
}

// --- Fetching the fees after saving ---

HRESULT CDepositForm::SetShowFeesAndAdjustmentsOnSave(bool shows, CBFunctor0) {
    m_showsFeesOnSave = shows;
    // Saving and going on to a new deposit is disabled while the fees are to be shown after
    // saving.
    FormWinSetObjEnabled(GetHFormWin(), kObjSaveNew, !shows);
    return kOk;
}

bool CDepositForm::GetStickyShowFees() {
    Util::TString value;
    const bool isStored = DBPreferences::GetCompanyDBPreference(kShowFeesAfterSave, value).Succeeded();
    // Until the company has stored a choice, having the online service decides. A stored value
    // other than "1" means no.
    return isStored ? value == "1" : CardBatches::HasOnlineService();
}

void CDepositForm::SetStickyShowFees() const {
    DBPreferences::SetCompanyDBPreference(kShowFeesAfterSave, m_showsFeesOnSave ? "1" : "0");
}
