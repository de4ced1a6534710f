// Paying the bill that a window shows: in the Pay Bills window, or by the bill-pay partner. What is paid is
// the stored bill, so it is saved first.

#include <optional>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/heldbills.h"
#include "src/framework/transactionform.h"
#include "src/framework/usageevents.h"
#include "src/paybills/tilvoutil.h"

// Success means that the stored bill matches the window. The field being edited is validated
// first, so that its entry counts when the form is asked whether it is dirty.
int32_t CTransactionForm::OnSaveBeforePayingBill() {
    CTransaction* transaction = GetTransaction();
    if (!FormWinValidateCurObj(GetHFormWin()) || !transaction) return kErrFailure;
    if (!OnIsFormDirty()) return kOk;
    // Switched off for the question and the save, and put back below on both paths.
    const bool allowedBefore = std::exchange(m_allowsRevertDuringSave, false);
    bool isAsked = false;
    int32_t result = kErrFailure;
    // A new bill is recorded only after a yes; any other answer leaves the result at kErrFailure.
    // A changed bill that is already stored skips this question.
    if (transaction->GetEditState() != kEditNew || ShowOkToRecordMessage(&isAsked) == kAnswerYes) {
        FormQueryCloseActionType answer;
        result = SaveChangesAndContinueEdit(false, &answer, true, false, true);
    }
    m_allowsRevertDuringSave = allowedBefore;
    return result;
}

namespace {

// What differs between the two ways of paying, so that Refuse and OpenPayBills can serve both.
struct Payment {
    int16_t refusal;  // title of its refusals
    int16_t method;   // chosen in the Pay Bills window; 0: the user's last one
};
constexpr Payment kPayment{300, 0};
constexpr Payment kScheduledPayment{302, 3196};

void TellRefused(const Payment& payment, int16_t why) {
    constexpr int16_t kQuestions = 12100;
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconStop, kButtonsOk, kQuestions, payment.refusal, why);
}

// What the action answers when the bill may not be paid yet; empty: it may.
std::optional<int32_t> Refuse(CTransactionForm& form, const Payment& payment) {
    constexpr int16_t kWaitsForApproval = 304, kWaitsForOtherCompany = 306;
    const CTransaction& transaction = *form.GetTransaction();
    const BillHold hold = HoldOnBill(transaction.GetRecNum(), transaction.IsMultiEntityTxn() > 0);
    if (hold == BillHold::kNone) return {};
    // Answers kOk although nothing is paid: the user has been told, and the bill is not saved for
    // it.
    if (hold == BillHold::kApproval) {
        TellRefused(payment, kWaitsForApproval);
        return kOk;
    }
    // For the remaining hold the bill is saved first, and the refusal is shown only if that
    // worked. Either way a value is returned, so the caller stops.
    const int32_t saved = form.OnSaveBeforePayingBill();
    if (SUCCEEDED(saved)) TellRefused(payment, kWaitsForOtherCompany);
    return saved;
}

// --- The Pay Bills window, on this bill ---

bool IsPaid(const CTransaction& transaction) {
    // A transaction without a source target counts as unpaid.
    const CTarget* source = transaction.GetSourceTarget();
    return source && source->GetPaid();
}

// The result alone can't tell whether the window was opened, as a refused or already paid bill may
// give kOk too. OnSchedulePayments needs the difference for its tracking.
struct PayBillsAnswer {
    int32_t result = kOk;
    bool isOpened = false;
};

PayBillsAnswer OpenPayBills(CTransactionForm& form, const Payment& payment) {
    // Has to be asked before the save, after which the form should no longer be dirty. An
    // unchanged bill skips the second Refuse, since the caller has just made that check.
    const bool isChanged = form.OnIsFormDirty();
    const int32_t saved = form.OnSaveBeforePayingBill();
    if (FAILED(saved)) return {saved};
    // What was recorded only now may have to be approved, too.
    if (std::optional<int32_t> refused = isChanged ? Refuse(form, payment) : std::nullopt) return {*refused};
    const CTransaction& transaction = *form.GetTransaction();
    if (IsPaid(transaction)) {
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .KXMSG_MessageO(GetKXWinInstance(), GetActiveWindow(), kIconInformation, kButtonsOk, 0,
                            "Bill Already Paid", "This bill has already been paid.");
        return {saved};
    }
    // Without a record number there is no stored bill to open the window on, so the action ends
    // with the result of the save.
    if (!transaction.GetRecNum()) return {saved};
    CArguments arguments;
    // Easily confused: "RecordNumber" carries the account, while the bill's own record number goes
    // under "RecordNum" below.
    arguments.PutEdListElem("RecordNumber", transaction.GetAccount());
    arguments.PutEdListElem("VendorToGoTo", transaction.GetName());
    arguments.PutBool("ShowAllBills", true);
    arguments.PutBool("FilterVendor", true);
    // Left out when 0, as for kPayment; kScheduledPayment passes 3196.
    if (payment.method) arguments.PutShort("PaymentType", payment.method);
    arguments.PutLong("RecordNum", int32_t(transaction.GetRecNum()));
    // isOpened says that the command was run, not that it succeeded; its result is passed on
    // beside it.
    return {ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:paybills", arguments)), true};
}

// --- The partner ---

const char* GetBillPayTrackingName(TViewType view) {
    // The empty name for other views doubles as a test: OnPaymentStatus does nothing for them.
    return view == TVIEW_BILL        ? "ENTER_BILLS"
           : view == TVIEW_BILLCHECK ? "BILL_PAYMENT_CHECK"
           : view == TVIEW_BILLCCARD ? "BILL_PAYMENT_CREDITCARD"
                                     : "";
}

void TrackPartner(const CTransaction& transaction, const char* action, const char* accessPoint) {
    if (!CTilvoUtil::IsTrackingEnabled()) return;
    const CTarget* source = transaction.GetSourceTarget();
    Util::TString parameters;
    // The source amount is logged with its sign reversed, so -125.50 appears as 125.50. Without a
    // source target -1.00 is logged.
    parameters.Format("BillTxnId=%lu; BillAmountDue=%.2f;", transaction.GetRecNum(),
                      source ? Bal2Double(BalNegate(source->GetAmount())) : -1.0);
    TrackUsageEvent(kUsageOfWindows, "TILVO_INTEGRATION", action, accessPoint, parameters.c_str());
}

void LaunchBillPayPlugin(const CTransaction& transaction, const char* workflow) {
    const char* name = GetBillPayTrackingName(transaction.GetTViewType());
    CTilvoUtil::LaunchPlugin(workflow, {{transaction.GetRecNum(), transaction.GetTimeStamp(), name}}, name);
}

}  // namespace

// For views other than a bill this does nothing and still answers kOk. Holds are checked before
// anything is saved or opened.
int32_t CTransactionForm::OnPayBill() {
    if (GetView() != TVIEW_BILL) return kOk;
    if (!GetTransaction()) return kErrFailure;
    if (std::optional<int32_t> refused = Refuse(*this, kPayment)) return *refused;
    return OpenPayBills(*this, kPayment).result;
}

int32_t CTransactionForm::OnSchedulePayments() {
    if (!CTilvoUtil::UserHasPermissions()) return kOk;
    if (!GetTransaction()) return kErrFailure;
    try {
        // The hold is checked before the view here, the other way round from OnPayBill.
        if (std::optional<int32_t> refused = Refuse(*this, kScheduledPayment)) return *refused;
        if (GetView() != TVIEW_BILL) return kOk;
        const PayBillsAnswer answer = OpenPayBills(*this, kScheduledPayment);
        // Refused, unsaved and already paid bills are not tracked as scheduled.
        if (answer.isOpened)
            TrackPartner(*GetTransaction(), "SCHEDULE_ONLINE_PAYMENT", GetBillPayTrackingName(TVIEW_BILL));
        return answer.result;
    } catch (...) {
        KX_LOG(4, 5)("Error occured in OnSchedulePayments");
        return kErrFailure;
    }
}

// Shows the status of what is stored and saves nothing first. Exceptions are logged and still
// answered with kOk, whereas OnSchedulePayments turns them into a failure.
int32_t CTransactionForm::OnPaymentStatus() {
    if (!CTilvoUtil::UserHasPermissions() || !GetTransaction()) return kOk;
    try {
        const CTransaction& transaction = *GetTransaction();
        const char* kind = GetBillPayTrackingName(transaction.GetTViewType());
        if (!*kind || !transaction.GetRecNum()) return kOk;
        LaunchBillPayPlugin(transaction, "viewbillpayment");
        TrackPartner(transaction, "VIEW_ONLINE_PAYMENT", kind);
    } catch (...) {
        KX_LOG(4, 5)("Error occured in OnPaymentStatus");
    }
    return kOk;
}
