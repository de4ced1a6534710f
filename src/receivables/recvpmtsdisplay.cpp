// Which objects Receive Payments shows, and what they say. All of it follows from the payment as it stands.

#include <algorithm>

#include "host/books/catalogmodel/accountfilters.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/framework/approvals.h"
#include "src/framework/currencies.h"
#include "src/receivables/recvpmts.h"
#include "src/receivables/recvpmtsobjects.h"
#include "src/sales/paymentpopups.h"

using namespace ReceivePaymentsObjects;
using namespace KxEnumerations;

namespace {

// These numbers pick texts out of the kAlertTexts resource through HostText, so a value changed
// here fetches another text, or none, without any compile error.
enum AlertText : int16_t {
    kHas = 1,
    kToApply = 2,
    kCredit = 3,
    kDiscount = 4,
    kBoth = 5,
    kDifference = 6,
    kUnderpayment = 7,
    kOverpayment = 8
};

}  // namespace

// Gives one state to a whole group, so a label and its field appear and vanish together. Callers
// pass the condition itself rather than calling only when it holds, which also hides what an
// earlier payment had shown.
void CReceivePaymentsForm::Show(std::initializer_list<int16_t> objects, bool isShown) {
    for (int16_t objId : objects) FormWinSetObjShown(GetHFormWin(), objId, isShown);
}

// Asks for the form as a whole, not for one field, and keeps no answer: UpdateFormUI,
// ShowCardFields and UpdateRibbon each ask again, so a changed approval shows at the next update.
bool CReceivePaymentsForm::IsApproved() const {
    return ApproveUITransChanged(kAnyField, this).ApproveAll().Succeeded();
}

// Brings every part of the form in line with the payment. OnTotalsChanged and
// OnPaymentMethodChanged repeat only some of these steps, so a new step that depends on totals or
// on the method must be added there as well.
void CReceivePaymentsForm::UpdateFormUI() {
    // Comes first because UpdateRibbon, the last step, sends this flag as IsProcessPaymentChecked.
    // Cleared later, the strip would show processing as ticked while ProcessPaymentState is off.
    if (!IsApproved()) m_card.SetIsOnlinePayment(false);
    InitARAccountField();
    SetupObjectsForPrePayments();
    SetupMultiCurrencyFields();
    Show({kBouncedMark}, Payment().GetBounced());
    m_buttons.EnableDefaultPaymentButton();
    SetCheckOrRefNum();
    ShowCardFields();
    ShowUndepositedFunds();
    ShowCustomerTableMessage();
    ShowAuthorization();
    ShowOverUnderAlert();
    ShowDiscountAndCreditAlert();
    ShowHideAvailableCredits();
    m_paymentToolbar.UpdateDisplay(m_card.CanProcessGivenCustomerCurrency());
    UpdateRibbon();
}

// --- Above the table ---

bool CReceivePaymentsForm::InitARAccountField() {
    // The account is a choice only where more than one receivable account exists. A prepayment
    // hides it whatever the count.
    const bool hasSeveral =
        !Payment().GetIsNonInvPayment() && AccntTypeHasMult(kAccntReceivable, kSpecialReceivables);
    Show({kReceivablesLabel, kReceivables}, hasSeveral);
    return hasSeveral;
}

void CReceivePaymentsForm::SetCheckOrRefNum() {
    const CPayMeth& method = Payment().GetPaymentMethod();
    // IsValid is asked before GetType, so a payment without a method falls to REF. NO.
    FormWinSetObjTitle(GetHFormWin(), kNumberLabel,
                       method.IsValid() && method.GetType() == kPayCheck ? "CHECK NO." : "REF. NO.");
}

void CReceivePaymentsForm::ShowCardFields() {
    const CPayMeth& method = Payment().GetPaymentMethod();
    // Typing card data needs approval and a payment that is not yet with the processor. The method
    // field below is stricter in one way: an authorization locks it too, while its card fields may
    // stay open.
    const bool isOpen = IsApproved() && !m_card.IsWithProcessor();
    FormWinSetObjEnabled(GetHFormWin(), kMethod, !m_card.IsWithProcessor() && !m_card.IsAuthorization());
    for (int16_t objId : {kCardLabel, kCardNumber, kExpiryLabel, kMonth, kSlash, kYear}) {
        // Visibility follows the method and enabling follows the state, so a processed card
        // payment still shows its card fields, only locked.
        FormWinSetObjShown(GetHFormWin(), objId, IsCardMethod(method));
        FormWinSetObjEnabled(GetHFormWin(), objId, isOpen);
    }
    // Runs after the loop, so that the loop cannot overwrite what the card part sets on these same
    // objects.
    m_card.InitFormElements();
    Show({kAmexLink}, isOpen && method.IsValid() && method.GetType() == kPayAmericanExpress &&
                          GetSignUpStatus() == kSignUpActivated);
}

// An authorisation has one sum, and its capture shows what may be taken.
void CReceivePaymentsForm::ShowAuthorization() {
    // The authorization sum and the totals replace each other, so one flag drives both with
    // opposite signs. The capture objects hang on IsBeingCaptured alone, and the reductions are
    // also hidden for a prepayment, which has no charges to reduce.
    const bool authorizes = m_card.IsAuthorization();
    FormWinSetObjTitle(GetHFormWin(), kTitle, authorizes ? "Card Authorization" : "Customer Payment");
    Show({kToAuthorizeLabel, kToAuthorize}, authorizes);
    Show({kTotalsLabel, kDueLabel, kDue, kAppliedLabel, kApplied, kBalanceLabel, kBalance}, !authorizes);
    Show({kReductionsLabel, kReductions}, !authorizes && !Payment().GetIsNonInvPayment());
    Show({kAuthorized, kToCapture}, m_card.IsBeingCaptured());
    // Show settles only visibility; the refresh redraws the sum when the object was on screen
    // already.
    FormWinRefreshObj(GetHFormWin(), kAuthorized);
}

void CReceivePaymentsForm::ShowUndepositedFunds() {
    const CAccnt& account = Payment().GetDepositAccount();
    // True only if the preference is on and the payment really points at undeposited funds. A
    // payment already bound for another account therefore keeps its deposit field, and the user
    // can see where the money goes.
    const bool goesByItself = AccountPrefs().GetUseUndepositedFundsAsDefault() && account.IsValid() &&
                              account.IsSpecial(kSpecialUndepositedFunds);
    // The field and the note exclude each other through goesByItself, and the card part can hide
    // both.
    Show({kDepositLabel, kDepositTo}, !goesByItself && !m_card.ShouldHideUndepositedFunds());
    Show({kWhereItGoes}, goesByItself && !m_card.ShouldHideUndepositedFunds());
}

void CReceivePaymentsForm::SetupObjectsForPrePayments() {
    const CReceivedPayment& payment = Payment();
    const bool isPrepayment = payment.GetIsNonInvPayment();
    // Prepayments can be entered only with the preference on and outside an accountant's copy.
    // Existing ones are still shown when this is false.
    const bool isOn =
        SalesPrefs().GetPrePaymentEnabled("RECV_PMT_ENABLE_UI") && !PrefGetPrefHandle()->GetIsAccntntCopy();
    // The box is there for any prepayment, but for an ordinary payment only while it is
    // unrecorded. The next line locks it once there is a record number, so the kind of a recorded
    // payment cannot be switched.
    Show({kIsPrepayment}, isPrepayment || (isOn && !payment.GetRecNum() && !m_card.IsAuthorization()));
    FormWinSetObjEnabled(GetHFormWin(), kIsPrepayment, !payment.GetRecNum());
    Show({kPrepaymentCaption}, isPrepayment && !payment.GetBounced());
    // An ordinary payment is never fixed here. A prepayment is fixed when the feature is off or
    // the prepayment is locked, and then customer, amount and date can be read but not changed.
    const bool isFixed = isPrepayment && (!isOn || payment.IsPrepaymentLocked());
    for (int16_t objId : {kCustomer, kAmount, kDate}) FormWinSetObjEnabled(GetHFormWin(), objId, !isFixed);
}

void CReceivePaymentsForm::ShowCustomerTableMessage() {
    // At most one of the three groups below appears. With isOwn true, a customer and no rows give
    // kNothingUnpaid, no customer gives kChooseCustomer, and a customer with rows gives no message
    // at all.
    const bool isOwn = !m_card.ShowingCustomerTableMessage(), hasCustomer = Payment().GetName().IsValid();
    Show({kNothingUnpaid}, isOwn && hasCustomer && !Rows().GetRowCount());
    Show({kChooseCustomer}, isOwn && !hasCustomer);
    // With the card message, the record number decides: a recorded payment gets the message with
    // its enabling button, an unrecorded one the message without.
    Show({kCaptureFirst, kEnableCapture}, !isOwn && Payment().GetRecNum());
    Show({kCaptureLater}, !isOwn && !Payment().GetRecNum());
}

// --- Below it ---

// What is left over while a ticked charge still lacks something is only not spread yet.
bool CReceivePaymentsForm::IsOverpaid() const {
    // Say 100 is paid and one ticked charge has 80 left. With 50 on it, the other 50 is only
    // unspread, since the charge lacks 30; with 80 on it, the remaining 20 is over. An unticked
    // row never counts as paid in full.
    const auto isPaidInFull = [](const auto& row) {
        return row->applied && row->payment >= row->GetLeftToPay();
    };
    // Without rows there is nothing to spread over, so whatever is unapplied counts as overpaid.
    return IsGTZero(Payment().GetUnappliedPayment()) &&
           (!Rows().GetRowCount() || std::ranges::any_of(Rows().Rows(), isPaidInFull));
}

void CReceivePaymentsForm::ShowOverUnderAlert() {
    const CReceivedPayment& payment = Payment();
    // Shared by both cases, so without a customer, or for a prepayment, neither alert can appear.
    const bool mayShow =
        payment.GetName().IsValid() && !payment.GetIsNonInvPayment() && !m_card.ShouldHideOverUnderAlert();
    const bool isOver = mayShow && IsOverpaid();
    // Over needs an unapplied sum above zero and under needs it to be zero, so the two never hold
    // together. With 100 paid, 10 in discounts and credits and 150 selected, the balance is -40
    // and the payment is short.
    const bool isUnder =
        mayShow && IsZero(payment.GetUnappliedPayment()) && GetBalanceOfSelectedInvoices().IsNegative();
    Show({kAlertTitle, kAlertText, kContact}, isOver || isUnder);
    Show({kLeaveCredit, kRefund}, isOver);
    Show({kLeaveUnderpaid, kWriteOff}, isUnder);
    // Stands before the early return, so that a choice is also dropped when the alert vanishes
    // altogether.
    if ((!isOver && m_overpaymentType) || (!isUnder && m_underpaymentType))
        ResetChoices();  // nothing unseen is carried out
    if (!isOver && !isUnder) return;
    // The balance is negative when underpaid, so it is turned round: -40 reads as 40 in the text.
    const BalType difference = isOver ? payment.GetUnappliedPayment() : -GetBalanceOfSelectedInvoices();
    FormWinSetObjTitle(GetHFormWin(), kAlertTitle,
                       HostText(kAlertTexts, isOver ? kOverpayment : kUnderpayment));
    FormWinSetObjTitle(GetHFormWin(), kAlertText, ConstructOverUnderPaymentAlertStr(difference));
}

Util::TString CReceivePaymentsForm::ConstructOverUnderPaymentAlertStr(const BalType& amount) const {
    // With several currencies the code of the payment's currency is used, followed by a space;
    // otherwise the symbol stands directly before the amount.
    const Util::TString prefix =
        HasSeveralCurrencies() ? Util::TString(Payment().GetCurrencyHelper()->GetCurrency().GetCode()) + " "
                               : Util::TString(CurrencyFormat().GetCurrencySymbol());
    Util::TString text;
    text.FormatParams(HostText(kAlertTexts, kDifference), prefix.c_str(), Money2Str(amount).c_str());
    return text;
}

// Four conditions must hold. The discount date may equal the payment date, so a discount until the
// 10th still counts on the 10th but not on the 11th. A row that already carries a discount is out,
// as is a ticked row of a recorded payment, and the terms must still leave more than zero.
bool CReceivePaymentsForm::HasDiscountToTake(const CInvoiceTxItem& row) const {
    const CReceivedPayment& payment = Payment();
    const bool isInTime = !row.discountDate.IsZero() && row.discountDate >= payment.GetDate();
    return isInTime && IsZero(row.discount) && !(payment.GetRecNum() && row.applied) &&
           IsGTZero(DiscountLeft(row.originalAmount, row.terms, row.GetDiscountTaken()));
}
bool CReceivePaymentsForm::IsDiscountAvailable() const {
    return std::ranges::any_of(Rows().Rows(), [this](const auto& row) { return HasDiscountToTake(*row); });
}

void CReceivePaymentsForm::ShowDiscountAndCreditAlert() {
    const bool mayShow = !m_card.ShouldBypassDiscountsAndCredits() && !Payment().GetIsNonInvPayment();
    // Where credits can be transferred, ShowHideTransferCreditControls announces them with its own
    // labels, so this hint leaves them out and speaks of discounts only.
    const bool hasCredit =
        mayShow && IsCreditAvailable() && !CTransferOfCredits::IsTransferOfCreditsApplicable();
    const bool hasDiscount = mayShow && IsDiscountAvailable();
    Show({kCreditsHint}, hasCredit || hasDiscount);
    if (hasCredit || hasDiscount)
        FormWinSetObjTitle(GetHFormWin(), kCreditsHint,
                           CreateDiscountAndCreditMessage(hasDiscount, hasCredit));
}

Util::TString CReceivePaymentsForm::CreateDiscountAndCreditMessage(bool hasDiscount, bool hasCredit) const {
    // With both flags false this would choose the credit text, so call it only when at least one
    // is true, as ShowDiscountAndCreditAlert does.
    const Util::TString what = HostText(kAlertTexts, !hasDiscount ? kCredit : hasCredit ? kBoth : kDiscount);
    Util::TString text;
    // Without rows there is nothing to apply to, so the second part of the sentence stays empty.
    text.FormatParams(HostText(kAlertTexts, kHas), what.c_str(),
                      Rows().GetRowCount() ? HostText(kAlertTexts, kToApply).c_str() : "");
    return text;
}

void CReceivePaymentsForm::ShowHideAvailableCredits() {
    const bool hasSome = !m_card.ShouldBypassCreditMemoUI() && IsCreditAvailable();
    // Built on hasSome, so the transfer controls are hidden whenever the credits are. The sum
    // itself stays in both cases and only its label changes.
    const bool transfers = hasSome && CTransferOfCredits::IsTransferOfCreditsApplicable();
    Show({kCredits}, hasSome);
    Show({kCreditsLabel}, hasSome && !transfers);
    ShowHideTransferCreditControls(transfers);
}

void CReceivePaymentsForm::ShowHideTransferCreditControls(bool isShown) {
    Show({kUnusedLabel, kAllJobsLabel}, isShown);
    // The button also needs rows, while the labels appear without them.
    Show({kApplyCredits}, isShown && Rows().GetRowCount());
}

// --- The strip ---

int16_t CReceivePaymentsForm::GetRibbonWPFContainerID() {
    return kStrip;
}

void CReceivePaymentsForm::Getpreferenceforforms(char* text) {
    constexpr const char* kOfSignUp[] = {"BoardedNuvekUser=1", "ActivatedNuvekUser=1", "CompleteNuvekUser=1"};
    int16_t kind = 0, status = 0;
    PaymentServicesCDS::QueryNuvekStatus(&kind, &status);
    const bool cards = CreditCardPayment::UserHasMAS(), scans = CreditCardPayment::UserHasCheckScanService(),
               keys = CreditCardPayment::UserHasKeyEnterCheckService();
    // Each service adds its own piece: cards and scans without keyed checks give
    // "MASEnabled=1;ScanChecksEnabled=1;". All three together, or none, are replaced by a single
    // word below.
    std::string services = std::string(cards ? "MASEnabled=1;" : "") + (scans ? "ScanChecksEnabled=1;" : "") +
                           (keys ? "EnterChecksEnabled=1" : "");
    if (cards && scans && keys) services = "AllEnabled=1";
    if (services.empty()) services = "NoServiceEnabled=1";
    // Overrides the services found above. The status counts from 1 and the array from 0, so status
    // 2 takes the second entry; a status outside 1 to 3 leaves the services standing.
    if (status >= 1 && status <= int16_t(std::size(kOfSignUp))) services = kOfSignUp[status - 1];
    std::strcpy(text, ("APPPAY;" + services).c_str());
}

bool CReceivePaymentsForm::CanBounce() const {
    const CReceivedPayment& payment = Payment();
    const CPayMeth& method = payment.GetPaymentMethod();
    // Only a recorded check for more than zero can bounce, and only once. For a prepayment its own
    // preference key must allow it as well.
    const bool isCheck = payment.GetRecNum() && method.IsValid() && method.GetType() == kPayCheck &&
                         IsGTZero(payment.GetAmount());
    return isCheck && !payment.GetBounced() &&
           (!payment.GetIsNonInvPayment() || SalesPrefs().GetPrePaymentEnabled("BOUNCE_CHECK_ENABLE"));
}

void CReceivePaymentsForm::UpdateRibbon() {
    const CReceivedPayment& payment = Payment();
    const CPayMeth& method = payment.GetPaymentMethod();
    // Approval is left out here: the discount and credit button needs only canApply, while auto
    // apply asks for isApproved on top.
    const bool canApply = Rows().GetRowCount() && !payment.GetIsNonInvPayment() &&
                          !m_card.IsAuthorization() && !payment.IsVoid();
    const bool isProcessed = m_card.IsWithProcessor(), isApproved = IsApproved();
    // Processing is offered for a card or an e-check that is not yet processed, with approval, a
    // currency that can be handled and a sign-up that is not merely boarded.
    const bool canProcess = IsMASEnabled() && (IsCardMethod(method) || IsECheckMethod(method)) &&
                            !IsPaymentNetworkMethod(method) && !isProcessed && isApproved &&
                            m_card.CanProcessGivenCustomerCurrency() && GetSignUpStatus() != kSignUpBoarded;
    const bool nothingApplied = IsZero(payment.GetAppliedPayment());
    // The strip knows these states by their names, so a renamed key needs the same change on its
    // side. The open amount of the credit line is looked up only for a recorded prepayment, where
    // a negative one means that part of the advance is left.
    const std::pair<const char*, bool> states[] = {
        {"AppPayAutoAppPayButtonState", canApply && isApproved},
        {"AutoAppPaymentButtonText", nothingApplied},
        {"UnapplyPayment", !nothingApplied},
        {"AppPayDisCreditButtonState", canApply},
        {"BouncedCheckEnableState", CanBounce()},
        {"AdvanceIsLeft", payment.GetIsNonInvPayment() && payment.GetRecNum() &&
                              StoredOpenAmount(payment.GetCreditLine()).IsNegative()},
        {"ProcessPaymentState", canProcess},
        {"IsProcessPaymentChecked", m_card.GetIsOnlinePayment()},
        {"IsProcessed", isProcessed},
        {"ShowAuthorizationReceipt", m_card.ShouldShowAuthHistory()},
        {"ShowSwipe", IsMASEnabled() && !m_paymentToolbar.IsCreated() && !isProcessed},
        {"ShowScanChecks", CreditCardPayment::UserHasCheckScanService() && !m_paymentToolbar.IsCreated()}};
    std::string text;
    // Every key is sent each time, as in "UnapplyPayment=0;", so no state from an earlier payment
    // lingers.
    for (const auto& [key, isOn] : states) text.append(key).append(isOn ? "=1;" : "=0;");
    TellRibbon(text.c_str());
}

// --- Currencies ---

void CReceivePaymentsForm::SetupMultiCurrencyFields() {
    const CCurrency currency = Payment().GetCurrencyHelper()->GetCurrency();
    // The rate and the home amount appear only when the payment is in a foreign currency; in the
    // home currency they would tell nothing new.
    Show({kRateLabel, kRate, kHomeAmountLabel, kHomeAmount},
         HasSeveralCurrencies() && !currency.IsHomeCurrency());
    if (!HasSeveralCurrencies()) return;
    FormWinSetObjTitle(GetHFormWin(), kRateLabel, ExchangeRateLabel(currency));
    // This runs at each update, so the old filter goes first. Otherwise the filter for an earlier
    // customer's currency would stay and go on narrowing the accounts.
    FOEditRemoveFilter(GetFormObjHandle(kDepositTo), kAccountCurrencyFilter);
    FOEditAddFilter(GetFormObjHandle(kDepositTo),
                    new HomeOrForeignCurrencyAccountFilter(GetHomeCurrency(), currency));
    for (int16_t objId :
         {kAmount, kCustomerBalance, kCredits, kDue, kApplied, kReductions, kBalance, kRate, kHomeAmount}) {
        // A field in which the user is typing is passed over, so a redraw does not disturb a
        // half-entered number.
        if (!GetFormObjHandle(objId)->isTyping) FormWinRefreshObj(GetHFormWin(), objId);
    }
}

FOEditCustomStaticTextStyleTag CReceivePaymentsForm::OnFieldHasCustomStaticText(int16_t objId) {
    constexpr int16_t kOfMoney[] = {kAmount,  kCredits,    kCustomerBalance, kDue,
                                    kApplied, kReductions, kBalance,         kHomeAmount};
    if (!HasSeveralCurrencies()) return kNoStaticText;
    // The rate carries its currency after the label, the sums before the amount; other objects get
    // none.
    return objId == kRate ? kAfterLabel : std::ranges::count(kOfMoney, objId) ? kBeforeAmount : kNoStaticText;
}
bool CReceivePaymentsForm::OnGetFieldCurrencyInfo(int16_t objId, int32_t& recNum) {
    // The rate and the home amount are expressed in home currency, all other fields in that of the
    // payment.
    recNum = (objId == kRate || objId == kHomeAmount ? GetHomeCurrency()
                                                     : Payment().GetCurrencyHelper()->GetCurrency())
                 .GetRecNum();
    return true;
}

// --- First-use tips: that about cards points at the card button ---

namespace {

// OnGetFTURect places the first tip itself. The second, when found among the tips asked about,
// keeps OnCanShowFtu from allowing them.
constexpr int32_t kTipAboutCards = 1062, kTipNeverShown = 1112;

}  // namespace

int64_t CReceivePaymentsForm::OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object,
                                           int16_t objId, int64_t d1, int64_t d2) {
    // Called first, so that whatever the base class leaves in the byte behind d2 can be combined
    // below. d1 carries the list of tip numbers.
    CTransactionForm::OnCanShowFtu(window, event, object, objId, d1, d2);
    const auto* tips = reinterpret_cast<const std::vector<int32_t>*>(d1);
    auto* mayShow = reinterpret_cast<uint8_t*>(d2);
    if (!tips || !mayShow) return 0;
    // The refusal wins over everything, even over a yes from the base class. Otherwise a yes from
    // there or a card tip that is due is enough.
    const bool isNeverHere = std::ranges::count(*tips, kTipNeverShown) != 0;
    *mayShow = !isNeverHere && (*mayShow || ShouldShowCardPaymentFtu());
    return 0;
}

int64_t CReceivePaymentsForm::OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object,
                                           int16_t objId, int64_t tip, int64_t d2) {
    if (tip != kTipAboutCards) return CTransactionForm::OnGetFTURect(window, event, object, objId, tip, d2);
    if (!ShouldShowCardPaymentFtu() || !d2) return 0;
    // The button's place is relative to the window and the tip wants screen coordinates. Only the
    // corner is converted; width and height are added back. A button at 10,20 to 60,50 in a window
    // whose client area starts at 100,200 gives 110,220 to 160,250.
    const RECT& at = GetFormObjHandle(PaymentButtons::kFirstOfPayment + PaymentButtons::kCard)->rect;
    POINT corner{at.left, at.top};
    ClientToScreen(GetWindow(), &corner);
    *reinterpret_cast<RECT*>(d2) = {corner.x, corner.y, corner.x + at.right - at.left,
                                    corner.y + at.bottom - at.top};
    return 0;
}
