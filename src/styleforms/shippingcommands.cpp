/*
 * Carries out what shipping programs ask for: pasting the data of a parcel into a form, and
 * sending an e-mail. A paste for a sales order is accepted if its number is valid and the order
 * can be locked. It is then posted to the message loop, where the order is opened, its window is
 * looked up and the arguments go to the commands of that very window. A paste for any other kind
 * goes, delayed, to the current context. The e-mail is put together from three arguments and sent
 * within the call.
 */
#include "src/styleforms/shippingcommands.h"

#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "src/framework/usageevents.h"

namespace {

constexpr const char* kPaste = "kxw:paste_shipping";

// --- Into a sales order ---

FormWinTag* FindOrderWindow(uint32_t recNum) {
    KXPowerBarData* open = GetOpenWindowList();
    for (int32_t i = 0; i < open->GetNumItems(); ++i) {
        FormWinTag* window = FormWinHandleFromWindow(open->GetItem(i));
        // Set anew for each window. Callers pass numbers from 1 up, so a window that reports no
        // record stays at 0 and can't match.
        uint32_t shown = 0;
        TViewType view = TVIEW_ANY;
        FormWinGetRecNoAndTxnView(window, &shown, &view);
        if (window && shown == recNum && view == TVIEW_SALESORDER) return window;
    }
    return nullptr;
}

// The paste belongs to this order alone. While it is being opened the user may be asked about another one,
// and may stay there.
void PasteIntoOrder(uint32_t recNum, const CArguments& shipped) {
    // Opening needs just the number; what was shipped is kept for the paste.
    CArguments order;
    order.PutLong("MasterRecordNumber", int32_t(recNum));
    ExecuteCommand(CCommandAndArgs("kxw:salesordermenu", order));
    // Looked up by its number instead of taking the window in front, which may show another order
    // by now.
    FormWinTag* window = FindOrderWindow(recNum);
    if (window) {
        ExecuteCommandInContext(GetWindowCommandMap(window->handle), CCommandAndArgs(kPaste, shipped));
    } else {
        KX_LOG(4, 5)("Could not open the Sales Order Window");
    }
}

// Nobody else is working with it.
bool IsOrderFree(uint32_t recNum) {
    CTransaction* order = CSalesOrderStatus::OpenTransaction(recNum, TVIEW_SALESORDER);
    if (!order) {
        KX_LOG(4, 5)("Shipping Manager--Failed to get the transaction.");
        return false;
    }
    LockReturnInfoType lock;
    // To be read before Destroy, after which the order must not be touched. The lock is only tried
    // here; the window that opens later has to get its own.
    const bool isFree = SUCCEEDED(order->CheckEditable(&lock));
    order->Destroy();  // which gives the lock back
    if (!isFree) KX_LOG(4, 5)("Could not acquire Write lock on Sales Order Window");
    return isFree;
}

}  // namespace

int32_t PasteToFormShippingCommand::Execute(const CArguments& arguments, const KXCommandMap*) const {
    constexpr int32_t kOrderTaken = 1;
    Util::TString kind;
    arguments.GetString("txnType", kind);
    if (kind != "Sales Order") {
        ExecuteCommandInCurrentContextDelayed(CCommandAndArgs(kPaste, arguments));
        return kOk;
    }
    int32_t recNum = 0;
    arguments.GetInt("RecNum", recNum);
    // Numbers below 1 are turned down, so the casts to unsigned keep the value.
    if (recNum < 1) {
        KX_LOG(4, 5)("Shipping Manager--SO Number is invalid ");
    } else if (IsOrderFree(uint32_t(recNum))) {
        // The arguments are captured as a copy, because the call runs after Execute has returned
        // and the caller's reference may be gone.
        MessageLoop::Post([recNum, arguments] { PasteIntoOrder(uint32_t(recNum), arguments); });
    }
    // The answer is the same for an order that was refused; the reason is then found in the log
    // alone.
    return kOrderTaken;
}

int32_t SendMailShippingCommand::Execute(const CArguments& arguments, const KXCommandMap*) const {
    Util::TString recipient, subject, body;
    arguments.GetString("toaddress", recipient);
    arguments.GetString("subject", subject);
    arguments.GetString("content", body);
    const std::unique_ptr<CMailMessage> message(CMailMessage::Create());
    if (!message) return kOk;
    message->SetTOAddress(recipient);
    message->SetSubjectLine(subject);
    message->SetCoverLetter(body);

    CExtendedMapiMsg mail;
    if (HRESULT unfilled = message->FillMapiMessage(mail); FAILED(unfilled)) return unfilled;
    const HRESULT result = mail.OnMapiMessageSendWithoutAttachments();
    // The user is told here, and the caller still gets the failure as the result.
    if (FAILED(result)) TellWhyNotSent(result);
    TrackUsageEvent(kUsageOfWindows, "SHIP_ENG_MANAGER_ORLENTA", "EmailToCustomer",
                    SUCCEEDED(result) ? "SUCCESS" : "FAILURE", subject.c_str());
    return result;
}
