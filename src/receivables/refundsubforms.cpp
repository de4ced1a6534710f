/*
 * Runs the part of the refund window that depends on how the money goes back: by cash or check, or
 * to a card. A shared base answers the form manager's events, binds the layout's objects to the
 * refund and takes the steps of saving; two subclasses add their own fields and checks. Each
 * change of data ends in UpdateConditionalUI, which works out again what is shown and enabled.
 * Refund amounts are held below zero. A card refund is sent during the validation before the lock,
 * so ahead of the save.
 */
#include "src/receivables/refundsubforms.h"

#include "host/books/catalogmodel/accountfilters.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/check.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/subforms.h"
#include "host/services/banklink/banklink.h"
#include "host/services/carddesk/localprocessor.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/approvals.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/currencies.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/receivables/chipreader.h"

using namespace RefundObjects;
using namespace KxEnumerations;

namespace {

// A refund is never filled from the customer's last transaction.
struct CNoAutoFillConfirm : TXNConfirmUI {
    _BOConfirmType AutoFillName() override { return kConfirmNo; }
};

constexpr int16_t kTextsNumbers = 14559, kTextToPrint = 1, kTextToSend = 2;
constexpr std::pair<int16_t, const char*> kHelpLinks[] = {{kWhereItGoes, "HAP_CCARD_ISSUE_REFUND_UF"},
                                                          {kHowTo, "HAP_CCARD_ISSUE_REFUND"},
                                                          {kWhyNot, "HAP_REFUND_WHY_NOT_AVAIL"}};

}  // namespace

// --- What both have ---

int64_t GiveRefundSubForm::SubFormProc(FormMgrTag* manager, FormEventType event, FormObjTag*, int16_t objId,
                                       int64_t d1, int64_t d2) {
    // The pointer is cast straight back, so it must have been stored as a pointer to this base
    // class.
    auto& form = *static_cast<GiveRefundSubForm*>(SubFormGetRefConFromFormMgr(manager));
    switch (event) {
        case kFormSubFormLayout:
            return form.OnInitSubForm(manager, reinterpret_cast<SubFormTag*>(d2));
        case kFormSubFormReady:
            form.m_refund->GetConfirm()->SetFormWin(manager->window);
            form.UpdateConditionalUI();
            return 0;
        case kFormIsEditable:  // the window of a recorded refund takes its lock then
            return !FormWinIsEditable(manager->window);
        case kFormDataChanged:
            form.OnDataChanged(objId);
            return 0;
        case kFormObjClick:
            form.OnObjClick(objId);
            return 0;
        case kFormFieldRefused:
            return TxnHandleReturn(HRESULT(d1), form.m_refund, manager->window, 0);
        case kFormHasStaticText:
            // An object without a currency code gets no static text. Otherwise the code stands
            // after the label for the rate and the customer, and before the figure for amounts.
            if (form.CurrencyCodeOf(objId).IsEmpty()) return kNoStaticText;
            return objId == kRate || objId == kCustomerShown || objId == kCustomer ? kAfterLabel
                                                                                   : kBeforeAmount;
        case kFormStaticText:
            *reinterpret_cast<Util::TString*>(d2) = form.CurrencyCodeOf(objId);
            return 1;
        case kFormDestroy:
            // SetPaymentMethod and Notify test this handle, so clearing it keeps them from
            // touching a form that is gone.
            form.m_hFormMgr = nullptr;
            return 0;
        default:
            return 0;
    }
}

int64_t GiveRefundSubForm::OnInitSubForm(FormMgrTag* manager, SubFormTag* subForm) {
    m_hFormMgr = manager;
    const auto bind = [this](const FormObjTag& object) { return BindObject(object.id); };
    if (SubFormSetOffsets(subForm, GetTabrixInstance(), kLayout, 0,
                          FieldsOfLayout(GetTabrixInstance(), kLayout, bind)) != 0)
        return -1;
    // OnPreLockValidate accepts just amounts below zero, so both fields turn the sign: a refund
    // held as -50 reads as 50. The flag is or-ed in to keep the other format bits.
    for (int16_t amount : {kAmountShown, kAmount})
        FormMgrGetObjHandle(manager, amount)->format |= kFormatSignReversed;
    return 0;
}

// Subclasses answer for their own objects and pass the others here. Objects that the base has no
// data for are tied to placeholder members, so that each object of the layout gets a binder; one
// that is not listed becomes a check box on m_noFlag.
FieldEntry GiveRefundSubForm::BindObject(int16_t objId) {
    CTransaction& refund = *m_refund;
    // clang-format off
    switch (objId) {
        case kCustomerShown: return {kFieldElementShown, refund.NameBinder()};
        case kCustomer:      return {kFieldElement, refund.NameBinder(), kNameCustomer + 1};
        case kAmountShown:   return {kFieldAmountShown, refund.AmountBinder()};
        case kAmount:        return {kFieldAmount, refund.AmountBinder()};
        case kAccount:
        case kReceivables:   return {kFieldElementAdd, refund.AccountBinder(), kAccntBank + 1};
        case kDate:          return {kFieldDate, refund.DateBinder()};
        case kNumber:        return {kFieldDocNum, refund.DocNumBinder()};
        case kBalance:       return {kFieldAmountShown, refund.SourceAccountBalanceBinder()};
        case kRate:          return {kFieldNumber, refund.GetCurrencyHelper()->ExchangeRateBinder()};
        case kAddress:       return {kFieldAddress, refund.WholeAddressBinder()};
        case kMemo:          return {kFieldLongText, refund.MemoBinder()};
        case kClass:         return {kFieldElement, &m_noClass};
        case kSameCard:
        case kOtherCard:     return {kFieldRadio, &m_noFlag};
        case kCardNumber:
        case kMonth:
        case kYear:          return {kFieldString, &m_noText};
        default:             return {kFieldCheck, &m_noFlag};
    }
    // clang-format on
}

void GiveRefundSubForm::Show(std::initializer_list<int16_t> objects, bool isShown) const {
    for (int16_t objId : objects) (isShown ? &FormMgrShowObj : &FormMgrHideObj)(m_hFormMgr, objId);
}
void GiveRefundSubForm::Enable(std::initializer_list<int16_t> objects, bool isEnabled) const {
    for (int16_t objId : objects) (isEnabled ? &FormMgrEnableObj : &FormMgrDisableObj)(m_hFormMgr, objId);
}

// Of an advance any part may go back; what is left stays with its order.
bool GiveRefundSubForm::IsOfAdvance() const {
    // A refund that already has a record number does not count, and neither does one whose target
    // 1 is missing.
    const TargType* customer = m_refund->GetTEditHandle()->t->GetTarget(1);
    return !m_refund->GetRecNum() && customer && customer->GetAccnt().IsSpecial(kSpecialCustomerPrepayments);
}

void GiveRefundSubForm::UpdateConditionalUI() {
    // An advance swaps the fixed amount for the editable one. In other cases the amount fields are
    // left as the subclass or the layout has them.
    if (IsOfAdvance()) {
        Show({kAmountShown}, false);
        Show({kAmount}, true);
    }
    SetupMultiCurrencyFields();
    SetAccountBalance();
}

void GiveRefundSubForm::OnDataChanged(int16_t objId) {
    if (objId == kAmount) {
        // Target 1 must offset the refund: an amount of -40 puts 40 there. The currency helper
        // updates after that, so that it finds the new figures.
        m_refund->GetTEditHandle()->t->GetTarget(1)->SetAllAmounts(-m_refund->GetAmount());
        m_refund->GetCurrencyHelper()->Update();
    }
    if (objId == kRate) m_refund->GetCurrencyHelper()->Update();
    UpdateConditionalUI();
}

// An invalid currency does not count as foreign, so no exchange rate is shown for it.
bool GiveRefundSubForm::IsForeign() const {
    const CCurrency currency = m_refund->GetCurrencyHelper()->GetCurrency();
    return currency.IsValid() && !currency.IsHomeCurrency();
}

// The balance carries the code of the account's currency, the rate that of the home currency, and
// the amounts that of the customer's, for example EUR; beside the fixed customer name it reads
// (EUR). Without multi-currency the code is empty for all objects.
Util::TString GiveRefundSubForm::CurrencyCodeOf(int16_t objId) const {
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return {};
    if (objId == kBalance) return m_refund->GetAccount().GetCurrency().GetCode();
    if (objId == kRate) return GetHomeCurrency().GetCode();
    const Util::TString own = m_refund->GetName().GetCurrency().GetCode();
    if (objId == kCustomerShown) return Util::TString("(") + own + ")";
    return objId == kAmountShown || objId == kAmount || objId == kCustomer ? own : Util::TString();
}

void GiveRefundSubForm::SetupMultiCurrencyFields() {
    Show({kRateLabel, kRate}, IsForeign());
    if (!HasSeveralCurrencies()) return;
    const CCurrency currency = m_refund->GetCurrencyHelper()->GetCurrency();
    FormMgrSetObjTitle(m_hFormMgr, kRateLabel, ExchangeRateLabel(currency));
    FormObjTag* account = FormMgrGetObjHandle(m_hFormMgr, kAccount);
    // This runs again with each change of data, so the earlier filter is taken off first;
    // otherwise filters for former currencies would pile up on the field.
    FOEditRemoveFilter(account, kAccountCurrencyFilter);
    FOEditAddFilter(account, new HomeOrForeignCurrencyAccountFilter(GetHomeCurrency(), currency));
}

void GiveRefundSubForm::SetAccountBalance() {
    const CAccnt& account = m_refund->GetAccount();
    // The balance follows the account field, so a subclass must show or hide kAccount before it
    // calls the base update.
    Show({kBalance}, FormMgrGetObjHandle(m_hFormMgr, kAccount)->IsShown() && PasswordShowBalances(account));
    m_refund->SetSourceAccountBalance(account.IsValid() ? account.GetTotalEndingBal() : BalType_ZERO_DOLLAR);
}

void GiveRefundSubForm::Notify(const CNotifyDataAccntBalChanged* data) {
    // Changes can arrive while no layout exists, or for other accounts; both are ignored.
    if (m_hFormMgr && m_refund && *data->account == m_refund->GetAccount()) SetAccountBalance();
}

// Reports a failure to the user at once, so a caller has nothing more to do than stop.
bool GiveRefundSubForm::Passes(HRESULT result) const {
    if (FAILED(result)) TxnHandleReturn(result, m_refund, Window(), 0);
    return SUCCEEDED(result);
}

bool GiveRefundSubForm::OnPreLockValidate() {
    // Each check runs only if the one before it passed, so a later one adds no second message.
    // Zero is refused like a positive amount, because a refund must be below zero.
    return SUCCEEDED(m_refund->CanPerform(kActionCreate, true)) &&
           Passes(m_refund->GetAmount().IsNegative() ? kOk : kErrNoRefundAmount) &&
           Passes(m_refund->PreLockValidate());
}

bool GiveRefundSubForm::OnLock() {
    LockReturnInfoType lock;
    const HRESULT result = m_refund->Lock(&lock);
    // A failed lock has its own report, which also takes the details that Lock left behind, so
    // Passes is not used here.
    if (FAILED(result)) TxnHandleLockReturn(result, m_refund, Window(), 0, &lock, false);
    return SUCCEEDED(result);
}

HRESULT GiveRefundSubForm::OnSave() {
    if (HRESULT result = m_refund->Save(true); !Passes(result)) return result;
    // Kind and method are remembered after the save has succeeded, so a refund that fails to save
    // leaves the preferences alone.
    SalesPrefs().SetRefundKind(GetRefundKind());
    SalesPrefs().SetRefundPaymentMethod(m_method);
    return kOk;
}

// Zero lets the save go on. Any other result is a refusal, and Refused then lets the subclass put
// back what it changed for recording.
int64_t GiveRefundSubForm::OnSaveEvent(FormEventType event) {
    const int64_t result = TakeSaveStep(event);
    if (result) Refused();
    return result;
}

// The checks and the lock answer true for success, which is inverted here to give zero; the save
// passes its HRESULT on as it is.
int64_t GiveRefundSubForm::TakeSaveStep(FormEventType event) {
    switch (event) {
        case kFormPreLockValidate:
            return !OnPreLockValidate();
        case kFormLock:
            return !OnLock();
        case kFormPostLockValidate:
            return !Passes(m_refund->PostLockValidate());
        case kFormSave:
            return OnSave();
        case kFormUnlock:
            m_refund->Unlock();
            return 0;
        default:
            return 0;
    }
}

// --- By cash or check ---

GiveRefundViaCashOrCheck::GiveRefundViaCashOrCheck(const CTransaction& refunded) {
    CCheck* check = nullptr;
    if (FAILED(CCheck::Create(new CNoAutoFillConfirm, &check))) return;
    Own(check);
    // A check that cannot be filled is given up again, so no half-filled refund stays with the
    // form.
    if (FAILED(FillRefund(*check, refunded))) {
        Own(nullptr);
        return;
    }
    CAccnt bank;
    // Comes after FillRefund, since the check's currency is handed over for choosing the account.
    GetNewSourceAccnt(bank, TVIEW_CHECK, check->GetCurrencyHelper()->GetCurrency());
    check->SetAccount(bank);
    if (PurchasePrefs().GetAutoFillAccNumInCheckMemo()) check->SetMemo(check->GetName().GetNoteOrAccNum());
    // Kept for CanBeSentOnline, which is asked with each update. Where no account is set up for
    // online bill payment, the payee is not looked at.
    m_isPayeeOnline =
        GetNumOnlineAccts(kOnlineBillPayment) > 0 && MakePayeeValid(nullptr, check->GetName(), false);
    check->SetOnlineState(OnlineStateType(CanBeSentOnline()));
    // A check starts out as one to print, unless it can go online or is in a foreign currency. The
    // number comes last because it depends on this flag.
    check->SetToPrintFlag(!CanBeSentOnline() && !IsForeign());
    NumberAsChosen();
}

bool GiveRefundViaCashOrCheck::IsCash() const {
    return m_method.IsValid() && m_method.GetType() == kPayCash;
}
// By wire, say, which takes no check from the book.
bool GiveRefundViaCashOrCheck::IsWithoutCheck() const {
    // No valid method counts as a check, so the number field is not replaced by a method's name
    // before one is chosen.
    return m_method.IsValid() && m_method.GetType() != kPayCheck && m_method.GetType() != kPayECheck;
}
bool GiveRefundViaCashOrCheck::CanBeSentOnline() const {
    return m_isPayeeOnline && !IsCash() && IsAccntPOL(m_refund->GetAccount());
}
// Just two kinds are told apart: a wire is remembered as by check too, though it takes no check
// number.
RefundKind GiveRefundViaCashOrCheck::GetRefundKind() const {
    return IsCash() ? kRefundInCash : kRefundByCheck;
}

void GiveRefundViaCashOrCheck::SetPaymentMethod(const CPayMeth& method) {
    m_method = method;
    // The method may be set before the layout exists; the update at kFormSubFormReady then takes
    // it into account.
    if (m_hFormMgr) UpdateConditionalUI();
}

FieldEntry GiveRefundViaCashOrCheck::BindObject(int16_t objId) {
    // clang-format off
    switch (objId) {
        case kClass:        return {kFieldElementAdd, m_refund->GetAccntOnlyTarget(0)->ClassBinder()};
        case kTransmitMemo: return {kFieldCheck, m_refund->TransmitMemoBinder()};
        case kOnline:       return {kFieldCheck, m_refund->OnlineStateBinder()};
        case kToPrint:      return {kFieldCheck, m_refund->ToPrintBinder()};
        default:            return GiveRefundSubForm::BindObject(objId);
    }
    // clang-format on
}

// A check to print carries a fixed text instead of a number. The buffer holds a default number of
// up to 20 characters and its terminator.
void GiveRefundViaCashOrCheck::NumberAsChosen() {
    char next[21] = "";
    m_refund->GetDefaultDocNum(next);
    m_refund->SetDocNum(m_refund->GetToPrintFlag() ? HostText(kTextsNumbers, kTextToPrint).c_str() : next);
}

void GiveRefundViaCashOrCheck::OnDataChanged(int16_t objId) {
    // Flag and number follow each other: entering the text for printing as the number sets the
    // flag, and any other entry clears it, while a change of flag or account chooses the number
    // anew. Both happen before the base call, whose update reads the flag.
    if (objId == kNumber)
        m_refund->SetToPrintFlag(HostText(kTextsNumbers, kTextToPrint) == m_refund->GetDocNum());
    if (objId == kToPrint || objId == kAccount) NumberAsChosen();
    GiveRefundSubForm::OnDataChanged(objId);
}

// One of four things stands in the place of the number.
void GiveRefundViaCashOrCheck::TwiddleDocFieldUI(int16_t kept) {
    for (int16_t objId : {kCashText, kToPrintText, kToSendText, kNumber}) Show({objId}, objId == kept);
}

void GiveRefundViaCashOrCheck::ShowContextFieldsUI(bool isShown) {
    Show({kPayeeAccountLabel, kPayeeAccount, kTransmitMemo}, isShown);
    // Sets the title even while the field is hidden, so it is right whenever the field appears.
    FormMgrSetObjTitle(m_hFormMgr, kPayeeAccount, m_refund->GetName().GetNoteOrAccNum());
}

void GiveRefundViaCashOrCheck::UpdateConditionalUI() {
    // Must come first, since isSent below reads this state: after a change to cash, or to an
    // account that cannot pay online, the refund may no longer count as one to send.
    if (!CanBeSentOnline()) m_refund->SetOnlineState(OnlineStateType(0));
    const bool isPrinted = !IsWithoutCheck() && m_refund->GetToPrintFlag(),
               isSent = m_refund->GetOnlineState() != OnlineStateType(0);
    // Sending wins over the rest, then a method without a check, then printing. A wire that still
    // has its print flag set shows the method's name, because isPrinted is false for it.
    TwiddleDocFieldUI(isSent             ? kToSendText
                      : IsWithoutCheck() ? kCashText
                      : isPrinted        ? kToPrintText
                                         : kNumber);
    if (IsWithoutCheck()) FormMgrSetObjTitle(m_hFormMgr, kCashText, m_method.GetName());
    Show({kClass}, PrefGetPrefHandle()->GetUseClasses());
    Show({kToPrint}, !IsWithoutCheck());
    Show({kOnline}, CanBeSentOnline());
    ShowContextFieldsUI(isSent);
    // Printing and sending exclude each other: while one is chosen, the box of the other is
    // disabled. A foreign refund cannot be switched to printing either.
    Enable({kToPrint}, !isSent && !IsForeign());
    Enable({kOnline}, !isPrinted);
    GiveRefundSubForm::UpdateConditionalUI();
}

bool GiveRefundViaCashOrCheck::MayRecord() {
    return FeaturePermissionAvailable(kChecks, kActionCreate, true);
}

// Puts back the number and the print flag that OnPreLockValidate replaced, so that after a refusal
// the user finds the check as it was entered.
void GiveRefundViaCashOrCheck::Refused() {
    m_refund->SetToPrintFlag(m_isCheckToPrint);
    m_refund->SetDocNum(m_numberOfCheck);
}

bool GiveRefundViaCashOrCheck::OnPreLockValidate() {
    // Both values must be taken before they are overwritten below, as Refused restores them.
    m_numberOfCheck = m_refund->GetDocNum();
    m_isCheckToPrint = m_refund->GetToPrintFlag();
    if (m_refund->GetOnlineState() != OnlineStateType(0)) {
        m_refund->SetDocNum(HostText(kTextsNumbers, kTextToSend));
    } else if (IsWithoutCheck()) {
        char method[21];
        // The number of such a refund tells how the money went: the fixed word Cash, whatever the
        // method is called, or else the method's own name.
        Util::CopyText(method, IsCash() ? "Cash" : m_method.GetName());
        m_refund->SetToPrintFlag(false);
        m_refund->SetDocNum(method);
    }
    const PrefsTag& prefs = *PrefGetPrefHandle();
    // Both class preferences must be on for the prompt; classes in use without prompting let a
    // missing class pass.
    const bool lacksClass = prefs.GetUseClasses() && prefs.GetPromptClasses() &&
                            m_refund->GetAccntOnlyTarget(0)->GetClass().IsNotValid();
    // The prompt comes after the base checks, so nobody is asked about the class of a refund that
    // fails anyway. Declining it refuses the save.
    return GiveRefundSubForm::OnPreLockValidate() &&
           (!lacksClass || TxnDisplayClassMissingPrompt(kClassMissingOnLines));
}

// --- To a card ---

ARCreditCardRefundSubForm::ARCreditCardRefundSubForm(const CTransaction& refunded) {
    // If CreateFrom fails, the unique_ptr frees the confirm object on return, and no card UI is
    // made.
    auto confirm = std::make_unique<CNoAutoFillConfirm>();
    CARCreditCardRefund* refund = nullptr;
    if (FAILED(CARCreditCardRefund::CreateFrom(refunded, confirm.get(), &refund))) return;
    confirm.release();  // the refund's from now on
    Own(refund);
    MakeCardUI();
}

// A recorded refund is set directly, not through Own as a new one is; the card UI is then attached
// in the same way.
ARCreditCardRefundSubForm::ARCreditCardRefundSubForm(CARCreditCardRefund* recorded) {
    m_refund = recorded;
    MakeCardUI();
}

ARCreditCardRefundSubForm::~ARCreditCardRefundSubForm() {
    // Without a card UI the construction stopped early and nothing was advised. Otherwise the
    // callback for the card number points at this form, so it has to be withdrawn before the form
    // goes.
    if (!m_pCreditCardRefundUI) return;
    m_pCreditCardRefundUI->Unadvise();
    m_refund->GetCardData()->UnadviseCreditCardNumber({this, &ARCreditCardRefundSubForm::OnCardChanged});
}

void ARCreditCardRefundSubForm::MakeCardUI() {
    constexpr int32_t kOfRefund = 3;
    m_pCreditCardRefundUI = std::make_unique<CMASRefundUI>(
        m_refund, nullptr, RefundFormObjIDsTag{kProcess, 0, kProcessedText, kReceiptLink, 0, kWhyNot},
        kOfRefund);
    m_pCreditCardRefundUI->Advise();
    // The destructor withdraws this callback by the same pair of object and method, so the two
    // must be kept alike.
    m_refund->GetCardData()->AdviseCreditCardNumber({this, &ARCreditCardRefundSubForm::OnCardChanged});
}

void ARCreditCardRefundSubForm::SetPaymentMethod(const CPayMeth& method) {
    m_method = method;
    // The card refund stores the method too, where the form for cash or check keeps it just in
    // m_method.
    Refund().SetPaymentMethod(method);
    if (m_hFormMgr) UpdateConditionalUI();
}

FieldEntry ARCreditCardRefundSubForm::BindObject(int16_t objId) {
    // clang-format off
    switch (objId) {
        case kAccount:     return {kFieldElementAdd, Refund().AccountBinder(), kAccntsDepositTo + 1};
        // Receivables have a binder of their own here, whereas the base ties kReceivables to the
        // same account as kAccount.
        case kReceivables: return {kFieldElement, Refund().ARAccountBinder(), kAccntReceivable + 1};
        case kSameCard:
        // One value stands behind both radio buttons, so they cannot disagree; MayRecord reads it.
        case kOtherCard:   return {kFieldRadio, &m_anotherCard};
        case kCardNumber:  return {kFieldLongText, GetCardUI().CreditCardNumberBinder()};
        case kMonth:       return {kFieldLongText, GetCardUI().ExpirationMonBinder()};
        case kYear:        return {kFieldLongText, GetCardUI().ExpirationYearBinder()};
        case kProcess:     return {kFieldCheck, GetCardUI().IsOnlinePaymentBinder()};
        default:           return GiveRefundSubForm::BindObject(objId);
    }
    // clang-format on
}

void ARCreditCardRefundSubForm::UpdateConditionalUI() {
    const bool isRecorded = m_refund->GetRecNum() != 0, isProcessed = IsPaymentCompleted();
    // Holds just when undeposited funds are both the preferred default and the refund's account.
    // The account field then gives way to the kWhereItGoes link.
    const bool isUndeposited = AccountPrefs().GetUseUndepositedFundsAsDefault() &&
                               m_refund->GetAccount().IsValid() &&
                               m_refund->GetAccount().IsSpecial(kSpecialUndepositedFunds);
    const bool isApproved = ApproveUITransChanged(kCardProcessing).ApproveAll().Succeeded();
    // Must happen before takesCard is worked out, or card entry would still be offered for a
    // refund that may not be processed.
    if (!isApproved) GetCardUI().SetIsOnlinePayment(false);
    Enable({kProcess}, isApproved);
    const bool takesCard = !isRecorded && GetCardUI().GetIsOnlinePayment();
    GetCardUI().SetFormWin(Window());
    GetCardUI().InitSubFormElements();
    FormMgrSetObjTitle(m_hFormMgr, kNumberLabel, "Ref/Doc &No.");
    if (isRecorded) FormMgrSetObjTitle(m_hFormMgr, kDueTo, "Refund issued to ");
    Show({kAccount}, !isUndeposited);
    Show({kWhereItGoes}, isUndeposited);
    Show({kReceivables}, isRecorded && AccntTypeHasMult(kAccntReceivable, kSpecialReceivables));
    // Customer and amount are fixed on a new refund and on a processed one. They can be edited
    // just on a recorded refund whose payment is not completed.
    ShowAmountFields(!isRecorded || isProcessed);
    ShowCardEntry(takesCard);
    Show({kHowTo}, !isRecorded);
    // Once the payment is completed, the card and the accounts it was recorded with can no longer
    // be changed.
    Enable({kCardNumber, kMonth, kYear, kAccount, kReceivables}, !isProcessed);
    UpdateTxnBasedRefundUI();
    // Comes last for two reasons: for an advance the base replaces the fixed amount, shown above,
    // with the editable one, and it shows the balance according to whether kAccount is visible by
    // now.
    GiveRefundSubForm::UpdateConditionalUI();
}

void ARCreditCardRefundSubForm::ShowAmountFields(bool areFixed) {
    Show({kCustomerShown, kAmountShown}, areFixed);
    Show({kCustomer, kAmount}, !areFixed);
}

void ARCreditCardRefundSubForm::ShowCardEntry(bool takesCard) {
    // A completed payment shows its card fields in any case. Before that they appear for a new
    // online refund, unless the user is offered the choice between cards.
    Show({kCardNumber, kMonth, kYear}, IsPaymentCompleted() || (takesCard && !OffersCardChoice()));
    Show({kSwipe}, takesCard);
}

// The card of the payment is offered; another one is asked for when the refund is sent.
bool ARCreditCardRefundSubForm::OffersCardChoice() const {
    // The choice exists for a new refund that is to be processed online and is not yet completed,
    // and while the feature is switched on.
    return !m_refund->GetRecNum() && !IsPaymentCompleted() && m_pCreditCardRefundUI->GetIsOnlinePayment() &&
           KillSwitchHelper::IsFeatureEnabled("MAS", "TxnBasedRefundFeature");
}

Util::TString ARCreditCardRefundSubForm::LastFourDigits() const {
    constexpr size_t kShown = 4;
    const std::string number = m_refund->GetCardData()->GetCreditCardNumber().c_str();
    // Four characters or fewer give an empty text, so a whole number is never shown. With 16
    // characters the cut starts at 12 and leaves the last four.
    return number.size() > kShown ? number.substr(number.size() - kShown).c_str() : "";
}

void ARCreditCardRefundSubForm::UpdateTxnBasedRefundUI() {
    const Util::TString digits = LastFourDigits();
    // While the choice is offered, exactly one of two groups shows: the radio buttons when the
    // digits of a card are known, else the label and hint for adding one.
    Show({kRefundUsing, kSameCard, kOtherCard}, OffersCardChoice() && !digits.IsEmpty());
    Show({kAddCardLabel, kAddCardHint}, OffersCardChoice() && digits.IsEmpty());
    FormMgrSetObjTitle(m_hFormMgr, kSameCard, Util::TString("The card ending in ") + digits);
    for (int16_t choice : {kSameCard, kOtherCard}) FormMgrRefreshObj(m_hFormMgr, choice);
}

// From the chip reader where there is one, else as keystrokes.
void ARCreditCardRefundSubForm::ReadCard() {
    const HWND window = FormWinGetWindow(Window());
    if (!ChipReader::IsConnected()) {
        GetCardUI().ShowSwipeWindow(window);
    } else if (const std::optional<ChipReader::Card> card = ChipReader::Read(m_refund->GetAmount(), window)) {
        GetCardUI().PopulateEMVFields(card->maskedNumber, card->expiry, card->iccData, card->ksn, card->track,
                                      card->swipeMode);
    }
    // kMethod is redrawn through the window, the other objects through the form manager of this
    // sub form.
    FormWinRefreshObj(Window(), kMethod);
    FormMgrRefresh(m_hFormMgr, 1);
}

void ARCreditCardRefundSubForm::OnObjClick(int16_t objId) {
    if (objId == kReceiptLink) GetCardUI().OnOnlinePaymentReceipt();
    if (objId == kSwipe) ReadCard();
    for (const auto& [link, topic] : kHelpLinks) {
        if (link == objId) ExecuteCommand((std::string("kxw:kxhelp?action=show&hapid=") + topic).c_str());
    }
    // Comes after ReadCard, so that the update works with the card just read.
    if (objId == kSwipe || objId == kProcess) UpdateConditionalUI();
}

bool ARCreditCardRefundSubForm::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    // For a user without MAS the card UI does not see the key, and the answer is false.
    return CreditCardPayment::UserHasMAS() && GetCardUI().OnBeforeKey(key, objId) != 0;
}

bool ARCreditCardRefundSubForm::MayRecord() {
    if (!FeaturePermissionAvailable(kCardRefunds, kActionCreate, true)) return false;
    // The value of the radio buttons outlasts their being shown, so it counts just while the
    // choice is still offered.
    if (OffersCardChoice() && m_anotherCard) {
        Refund().SetRefundKind(CARCreditCardRefund::kOtherCard);
        UpdateConditionalUI();
    }
    return true;
}

FormQueryCloseActionType ARCreditCardRefundSubForm::OnQueryClose(bool isCancelled) {
    // The base answers first; the card UI receives that answer and has the last word.
    return GetCardUI().OnQueryClose(0, isCancelled, GiveRefundSubForm::OnQueryClose(isCancelled));
}

// Nothing is sent that could not be recorded.
bool ARCreditCardRefundSubForm::OnPreLockValidate() {
    if (!GiveRefundSubForm::OnPreLockValidate()) return false;
    LockReturnInfoType lock;
    // Stands between the checks and the sending, so a refund that cannot be edited stops here with
    // the reason reported and no money moved.
    if (HRESULT refused = m_refund->CheckEditable(&lock); FAILED(refused))
        return TxnHandleLockReturn(refused, m_refund, Window(), 0, &lock, false), false;
    if (!GetCardUI().SendRequired()) return true;
    // The permission for charging is asked for just when something has to be sent. A failed
    // sending refuses this step of the save, just as a failed check does.
    return FeaturePermissionAvailable(kCardCharging, kActionUse, true) &&
           SUCCEEDED(GetCardUI().Send(FormWinGetWindow(Window())));
}
