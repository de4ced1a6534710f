// Paying the marked bills: one payment for each vendor, in the order of their names, each stored whole or not
// at all. The run ends at the first that fails; those before it stay, and their bills are marked no longer.

#include <algorithm>

#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/ignoredupdoc.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"
#include "src/edit/documentnumbers.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/approvals.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/resultreporting.h"
#include "src/paybills/discountcredits.h"
#include "src/paybills/paybills.h"
#include "src/paybills/paybillsconfirmationdialog.h"
#include "src/printing/kxprint.h"
#include "src/purchases/purchasetexts.h"

using namespace PayBillsObjects;

// The pointers lead into m_billsTxList and keep its order, so they hold only as long as the list
// is not filled anew. Ask again after anything that may rebuild it.
CPayBillsForm::Bills CPayBillsForm::GetMarkedBills() const {
    Bills marked;
    for (PayBillsTxlItem& bill : m_billsTxList) {
        if (bill.GetPaid()) marked.push_back(&bill);
    }
    return marked;
}

// --- Before the run ---

// All that can be refused is asked before the user types his check numbers.
FormClickReturnType CPayBillsForm::OnOK() {
    constexpr int32_t kNothingSelected = 1689;
    if (m_markedCount == 0) {
        Warn(0, kNothingSelected);
        return kClickHandled;
    }
    // The partner's way skips ValidateRun and the check numbers, because no payment is stored here
    // for it. The answer is kept in m_isRunAgreed for OnPreLockValidate, which follows when the
    // window saves. OnNew and OnQueryClose read kClickHandled as a refusal.
    m_isRunAgreed =
        m_paymentType == kPayByPartner ? HandBillsToPartner() : ValidateRun() && OpenAssignCheckNumbersForm();
    if (!m_isRunAgreed) return kClickHandled;
    TrackPayment();
    return kClickRecordAndClose;
}

// A save that does not come from the button goes its way as well.
bool CPayBillsForm::OnPreLockValidate() {
    if (!m_isRunAgreed) OnOK();
    // The agreement serves for one save: it is handed over and cleared at once, so the next save
    // asks everything again. After a click on OK it is already true, and the questions are not put
    // twice.
    return std::exchange(m_isRunAgreed, false);
}

bool CPayBillsForm::ValidateRun() {
    constexpr auto kPaymentDate = ApproveUITransChangedFields(12);
    if (const int32_t warning = WarningAboutPaymentAccount(m_paymentAccount)) {
        Warn(kPaymentAccount, warning);
        return false;
    }
    // The checks run from left to right and the first refusal ends them. The password comes last,
    // so it is asked only for a run that has passed the rest, and for the very date that the
    // payments will carry.
    return ValidateDiscounts() && ValidatePayments() && ChecksVendorsForDD() && ConfirmCheckDate() &&
           ApproveUITransChanged(kPaymentDate, &m_checkDate).ApproveAll().Succeeded() &&
           SUCCEEDED(PasswordAvailable(kBillPayments, kActionCreate, 0, m_checkDate, m_checkDate));
}

bool CPayBillsForm::ConfirmCheckDate() const {
    constexpr int16_t kQuestions = 4900, kPaidBefore = 396, kPayAllTheSame = 397;
    const Bills marked = GetMarkedBills();
    // The list must not be empty here, as there would be no element to read; OnOK has seen to
    // that. The latest bill is enough: with bills of 3 and 9 May and a check date of 5 May, the
    // question names the bill of 9 May, and with a check date of 9 May or later there is none.
    const PayBillsTxlItem* latest = *std::ranges::max_element(marked, {}, &PayBillsTxlItem::GetBillDate);
    return latest->GetBillDate() <= m_checkDate ||
           MessageContextContainer(__FILE__, __LINE__, __func__)
               .YesNoMsgO(GetKXWinInstance(), kQuestions, kPaidBefore,
                          FilledText(kQuestions, kPayAllTheSame, latest->GetVendor().GetName(),
                                     DateToString(latest->GetBillDate()), DateToString(m_checkDate)),
                          0);
}

// Two lacks with different weight. A discount without an account refuses the run at the first such
// bill, and its row is selected. A discount without a class is merely noted, and leads to one
// question at the end, however many bills lack it, if the preferences use classes and prompt for
// them.
bool CPayBillsForm::ValidateDiscounts() {
    constexpr int32_t kNoDiscountAccount = 30403;
    bool lacksClass = false;
    for (const PayBillsTxlItem* bill : GetMarkedBills()) {
        if (IsZero(bill->GetDiscount())) continue;
        lacksClass |= bill->GetDiscountClass().IsNotValid();
        if (bill->GetDiscountAccount().IsValid()) continue;
        TableSelectRow(Table(), m_billsTxList.IndexOf(bill->GetRecNum()), 0, -1, 1);
        Warn(kSetDiscount, kNoDiscountAccount);
        return false;
    }
    const PrefsTag* prefs = PrefGetPrefHandle();
    return !lacksClass || !prefs->GetUseClasses() || !prefs->GetPromptClasses() ||
           TxnDisplayClassMissingPrompt(kClassMissingOnItems);
}

bool CPayBillsForm::ValidatePayments() {
    const auto canBePaidOnline = [this](const PayBillsTxlItem* bill) {
        return MakePayeeValid(GetHFormWin(), bill->GetVendor(), true) &&
               !(m_sendVoucher && PayeeAddrIsISC(bill->GetVendor(), nullptr, true));
    };
    if (m_paymentType == kPayOnline && !std::ranges::all_of(GetMarkedBills(), canBePaidOnline)) return false;
    VerifyCheckDate(true);
    return true;
}

// --- Check numbers ---

namespace {

// Each vendor's bills, the oldest first.
std::vector<std::vector<PayBillsTxlItem*>> ByVendor(std::vector<PayBillsTxlItem*> bills) {
    // The key puts the name first, for the order, and the record number second, so that two
    // vendors whose names sort alike still get a payment each. Sorting by due date before grouping
    // keeps that order inside each group: bills of B due on the 10th, A on the 5th and B on the
    // 3rd give A with the 5th, then B with the 3rd and the 10th.
    std::map<std::pair<TxSortValue, int32_t>, std::vector<PayBillsTxlItem*>> vendors;
    std::ranges::stable_sort(bills, {}, &PayBillsTxlItem::GetDueDate);
    for (PayBillsTxlItem* bill : bills) {
        const CName& vendor = bill->GetVendor();
        vendors[{TextInOrder(vendor.GetQualifiedName()), vendor.GetRecNum()}].push_back(bill);
    }
    std::vector<std::vector<PayBillsTxlItem*>> inOrder;
    for (auto& [name, ofVendor] : vendors) inOrder.push_back(std::move(ofVendor));
    return inOrder;
}

}  // namespace

void CPayBillsForm::CreateCheckList() {
    // Cleared before the test, so entries of an earlier run do not linger when the user has
    // changed to a way of paying that needs no written numbers.
    m_assignCheckList.Clear();
    if (!WritesChecksByHand()) return;
    // An account in a foreign currency is paid in the amounts as they stand, hence the rate of 1.
    // For an account in home currency the sum is converted at the rate of the working payment.
    const float rate =
        m_paymentAccount.IsForeignCurrency() ? 1 : Working().GetCurrencyHelper()->GetExchangeRate();
    for (const Bills& ofVendor : ByVendor(GetMarkedBills())) {
        BalType paid = BalType_ZERO_DOLLAR;
        // The sum is built up below zero: payments of 30 and 20 give -50, which is what goes into
        // the list once the rate is applied. A vendor whose payments come to nothing gets no
        // entry, just as SetPaymentMethod gives such a payment no number.
        for (const PayBillsTxlItem* bill : ofVendor) paid = paid - bill->GetPayment();
        // The user writes on the check what he reads here, so it is what the bank is to pay.
        if (IsNonZero(paid))
            m_assignCheckList.AddCheck(ofVendor.front()->GetVendor(), m_checkDate, BalTimesRate(paid, rate));
    }
}

bool CPayBillsForm::OpenAssignCheckNumbersForm() {
    CreateCheckList();
    // Reset before the dialog, because SetCheckNumber looks into the list only when this is true.
    // With no checks to number the dialog is left out and the run goes on.
    m_checkNumbersAssigned = false;
    return !m_assignCheckList.HasChecks() ||
           AssignCheckNumbers(GetHFormWin(), &m_assignCheckList, m_paymentAccount, &m_checkNumbersAssigned);
}

// The one that the user typed, else the next free one: from the number that the window was opened with, or
// from the last of the account.
HRESULT CPayBillsForm::SetCheckNumber(CBillPmtCheck& payment) {
    // The payee is enough to find the entry, as a run makes one payment for each vendor.
    const AssignCheckEntry* typed =
        m_checkNumbersAssigned ? m_assignCheckList.FindCheck(payment.GetName()) : nullptr;
    if (typed) return payment.SetDocNum(typed->number);
    if (!*m_givenDocNumber) {
        payment.AssignNextDocNum();
        return kOk;
    }
    const bool isOnCheck = m_paymentAccount.GetType() == KxEnumerations::kAccntBank;
    // Moves m_givenDocNumber on in place and tells whether there is a number to try. A bank
    // account follows its own check numbers; for other accounts the given number is counted up.
    const auto goOn = [&] {
        if (!isOnCheck) return IncrementDoc(m_givenDocNumber, true) != 0;
        GoToNextCheckNumber(m_paymentAccount, m_givenDocNumber);
        return *m_givenDocNumber != 0;
    };
    HRESULT result = payment.SetDocNum(m_givenDocNumber);
    // Ends when a number passes, when SetDocNum refuses, or when there is no further number. If
    // 101 does not pass and the next one is 102, which does, the member stays at 102, and the next
    // vendor's payment starts its search from there.
    while (SUCCEEDED(result) && FAILED(payment.ValidateDocNum()) && goOn())
        result = payment.SetDocNum(m_givenDocNumber);
    return result;
}

// --- The run ---

FormSaveReturnType CPayBillsForm::OnSave(int16_t) {
    if (!IsQuickBillPay()) GetPDynPrefs()->SetBillPaymentType(m_paymentType);
    // With the partner there is nothing to store: HandBillsToPartner did its work before the save,
    // and has also left the confirmation dialog for the end of this method.
    const HRESULT result = m_paymentType == kPayByPartner ? kOk : SaveTransaction();
    // Asks for stored payments, not for success: a run that broke off at the third vendor has
    // still made two payments, so their date and account are worth remembering.
    if (!m_createdPayments.empty()) {
        if (WasTypedToday(m_checkDate)) KXSetNewTransDate(m_checkDate);
        RememberSourceAccnt(m_paymentAccount, m_paymentType == kPayByCard ? TVIEW_BILLCCARD : TVIEW_BILLCHECK,
                            GetCurrency());
    }
    // A negative number means that the list holds no check number, and the reminder is left out.
    if (const int64_t highest = m_assignCheckList.GetHighestCheckNumber(); SUCCEEDED(result) && highest >= 0)
        WarnReorderChecks(highest, m_paymentAccount);
    CPayBillsConfirmationDialog::ShowAfterEvent(std::move(m_confirmationDialog));
    return result;
}

HRESULT CPayBillsForm::SaveTransaction() {
    // Stands before the locks and flags below, so this early return has nothing to undo.
    if (m_paymentType == kPayOnline &&
        InErrorRecovery(kOnlineBillPayment, m_paymentAccount.GetOnlineBankName()))
        return kErrFailure;
    const ManyChanges changes(*this);
    TxListTag* const lists[] = {m_billsTxList.GetHandle(), m_creditsTxList.GetHandle()};
    // While this is set, OnNotifyEdListChanged returns at once. Otherwise a notice that arrives
    // during the run would apply the filter again while CreatePayments still holds pointers into
    // the list.
    m_saving = true;
    for (TxListTag* list : lists) TxListLock(list);
    PasswordDisable();  // the user was asked once for all
    // Everything set above is undone by hand below, so failures must come back as a result. A
    // return between the two halves would leave the password questions off and the lists locked.
    const HRESULT result = CreatePayments();
    PasswordEnable();
    for (TxListTag* list : lists) TxListUnlock(list);
    m_saving = false;
    return result;
}

HRESULT CPayBillsForm::CreatePayments() {
    constexpr int16_t kProgressTexts = 2800, kPayingBills = 32;
    const Bills marked = GetMarkedBills();
    m_createdPayments.clear();
    // Stays empty after a full run; otherwise it names the vendor whose payment failed.
    m_lastPaymentVendor = CName();
    Bills recorded;
    HRESULT result = kOk;
    // Progress is counted in bills, though the loop goes by vendors: five bills of two vendors,
    // three and two, move it by 3 and then by 2. The step is held to INT16_MAX because it is
    // passed as a 16-bit number.
    DoWorking(GetKXWinInstance(), int32_t(marked.size()), kProgressTexts, kPayingBills, 1);
    for (const Bills& ofVendor : ByVendor(marked)) {
        result = CreateSinglePayment(ofVendor);
        if (FAILED(result)) {
            m_lastPaymentVendor = ofVendor.front()->GetVendor();
            break;
        }
        recorded.insert(recorded.end(), ofVendor.begin(), ofVendor.end());
        Percent(int16_t(std::min<size_t>(ofVendor.size(), INT16_MAX)));
    }
    EndWorking();
    // Made while the recorded bills still carry their payments and credits, which the loop below
    // takes away. It is made after a failure too, with the bills paid up to then. Those of the
    // failed vendor and of the vendors after him keep their marks, so the user can run them again.
    m_confirmationDialog = std::make_unique<CPayBillsConfirmationDialog>(*this, recorded);
    for (PayBillsTxlItem* bill : recorded) {
        UnapplyCredits(bill->GetRecNum());
        bill->ClearPayment();
    }
    return result;
}

// --- One vendor's payment ---

namespace {

// The first refusal ends the steps.
template <class... Step>
HRESULT InTurn(Step... steps) {
    // The fold over && calls the steps from left to right and stops at the first failure, so the
    // result is that of the last step that ran. Later steps may therefore count on the earlier
    // ones.
    HRESULT result = kOk;
    (void)(SUCCEEDED(result = steps()) && ...);
    return result;
}

// His number for the company, else the memo of the one bill that costs money.
Util::TString MemoFor(const std::vector<PayBillsTxlItem*>& ofVendor) {
    const char* accountNumber = ofVendor.front()->GetVendor().GetNoteOrAccNum();
    if (*accountNumber && PurchasePrefs().GetAutoFillAccNumInCheckMemo()) return accountNumber;
    const auto costsMoney = [](const PayBillsTxlItem* bill) { return IsNonZero(bill->GetPayment()); };
    // Bills covered wholly by credits or discounts do not count: payments of 80 and 0 give the
    // memo of the first bill, while 80 and 20 give none.
    if (std::ranges::count_if(ofVendor, costsMoney) != 1) return "";
    return (*std::ranges::find_if(ofVendor, costsMoney))->GetMemo();
}

}  // namespace

// Makes, fills, numbers and stores the payment, in that order: the method of payment depends on
// the amount, which is known only when the bill lines are in.
HRESULT CPayBillsForm::CreateSinglePayment(const Bills& ofVendor) {
    auto confirm = std::make_unique<CIgnoreDupDocConfirmUI>();
    CTransaction* made = nullptr;
    const TViewType view = m_paymentType == kPayByCard ? TVIEW_BILLCCARD : TVIEW_BILLCHECK;
    HRESULT result = CTransaction::Create(0, confirm.get(), &made, kFeatureOrdinary, view);
    if (FAILED(result)) return result;
    confirm.release();  // the payment's from now on
    auto& payment = static_cast<CBillPmtCheck&>(*made);
    payment.AdviseLockError({this, &CPayBillsForm::OnLockError});
    result = InTurn([&] { return FillPayment(payment, ofVendor); }, [&] { return SetPaymentMethod(payment); },
                    [&] { return RecordPayment(payment); });
    // Results listed in m_lockErrors do not go through TxnHandleReturn;
    // ReconcileBillAndCreditTxList, for one, calls OnLockError itself before it returns.
    if (FAILED(result) && !m_lockErrors.contains(result)) TxnHandleReturn(result, &payment, GetHFormWin(), 0);
    // Reached after success and failure alike. The payment is held by a plain pointer, so a return
    // added above this line would leave it behind.
    payment.Destroy();
    return result;
}

HRESULT CPayBillsForm::FillPayment(CBillPmtCheck& payment, const Bills& ofVendor) {
    const float rate = Working().GetCurrencyHelper()->GetExchangeRate();
    // The head of the payment comes before its lines: the account payable and the vendor are set
    // before any bill is looked up in it.
    HRESULT result = InTurn([&] { return payment.SetAPAccount(m_filter.apAccount); },
                            [&] { return payment.SetName(ofVendor.front()->GetVendor()); },
                            [&] { return payment.SetAccount(m_paymentAccount); },
                            [&] { return payment.SetDate(m_checkDate); },
                            [&] { return payment.GetCurrencyHelper()->SetExchangeRate(rate); },
                            [&] { return payment.SetMemo(MemoFor(ofVendor)); });
    if (Working().GetCurrencyHelper()->IsRateTyped()) payment.GetCurrencyHelper()->Update(true);
    for (const PayBillsTxlItem* bill : ofVendor) {
        // After a refusal the remaining bills are passed over, and the first error is what the
        // caller gets.
        if (SUCCEEDED(result)) result = ReconcileBillAndCreditTxList(payment, *bill);
    }
    // If the approval is refused, SetAppliedCredits is left out and the result so far is returned;
    // the refusal does not by itself end the run.
    const bool mayApplyCredits = ApproveUITransChanged(kCreditsToApply).ApproveAll().Succeeded();
    return SUCCEEDED(result) && mayApplyCredits ? payment.SetAppliedCredits(m_appliedCredits) : result;
}

// The payment reads the bill afresh: one that somebody has paid meanwhile is not paid again.
HRESULT CPayBillsForm::ReconcileBillAndCreditTxList(CBillPmtCheck& payment, const PayBillsTxlItem& bill) {
    CBillTxlItem* line = payment.GetBillLine(bill.GetRecNum());
    // No line means that the payment does not offer this bill. A different amount means that it
    // has changed since it was listed: if the window shows 100 due and the line now says 60, the
    // whole payment is refused rather than adjusted.
    if (!line || line->GetAmountDue() != bill.GetAmountDue()) {
        OnLockError(kErrBillChanged);
        return kErrBillChanged;
    }
    HRESULT result = line->SetCreditsAmt(bill.GetCreditsUsed());
    if (SUCCEEDED(result) && IsNonZero(bill.GetDiscount())) {
        result = InTurn([&] { return line->SetDiscount(bill.GetDiscount()); },
                        [&] { return line->SetDiscountAccount(bill.GetDiscountAccount()); },
                        [&] { return line->SetDiscountClass(bill.GetDiscountClass()); });
    }
    return FAILED(result) ? result : line->SetPayBillPayment(bill.GetPayment(), ALLOWOVERPAY_YES);
}

// A payment of nothing is no check: it has no number, and is neither printed nor sent.
HRESULT CPayBillsForm::SetPaymentMethod(CBillPmtCheck& payment) {
    const bool isPrinted =
        m_printChecks && (m_paymentType == kPayByCheck || m_paymentType == kPayByDirectDeposit);
    const bool paysMoney = IsNonZero(payment.GetAmount());
    if (HRESULT refused = payment.SetToPrintFlag(isPrinted && paysMoney); FAILED(refused)) return refused;
    // Starts without a number; the branches below give one where the way of paying needs it. A
    // printed check gets a fixed text in its place, and a direct deposit gets none here.
    payment.ResetDocNum();
    if (!paysMoney) return kOk;
    if (payment.GetToPrintFlag() && m_paymentType == kPayByCheck)
        return payment.SetDocNum(HostText(kTextsNumberWords, kNumberToPrint));
    if (m_paymentType == kPayByDirectDeposit) return payment.SetDirectDeposit(true);
    if (m_paymentType != kPayOnline) return WritesChecksByHand() ? SetCheckNumber(payment) : kOk;
    // With one date in use, the check date is also the delivery date; otherwise the process date
    // is sent.
    const bool hasOneDate = GetOnlinePaymentDateModel() == kOneDate;
    return InTurn([&] { return payment.SetOnlineState(OLSTATE_SEND); },
                  [&] { return payment.SetDeliveryDate(hasOneDate ? m_checkDate : m_processDate); },
                  [&] { return payment.SetTransmitMemo(m_sendVoucher); },
                  [&] { return SetCheckNumber(payment); });
}

HRESULT CPayBillsForm::RecordPayment(CBillPmtCheck& payment) {
    // SaveKeepEditing leaves the payment open, so its record number and its final document number
    // can be read below. CreateSinglePayment closes it.
    const HRESULT result =
        InTurn([&] { return payment.ValidatePayment(); }, [&] { return payment.SaveKeepEditing(true); });
    if (FAILED(result)) return result;
    m_createdPayments.push_back({payment.GetRecNum(), payment.GetTViewType()});
    // Writes back the number really used, typed or not, so that OnSave can find the highest one
    // for its reminder to order checks.
    m_assignCheckList.SetPayeeCheckNumber(payment.GetName(), payment.GetDocNum());
    return kOk;
}
