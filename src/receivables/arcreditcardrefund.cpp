/*
 * Drives the window that shows a recorded card refund and lets it be changed, voided or deleted.
 * Create loads the refund, builds the form around it and leaves the form to the window. Toolbar
 * commands arrive through the small functions at the top, menu items through OnDoMenuCommand, and
 * both end in the same checks. What concerns the card goes to m_subForm, whose card UI gets the
 * base class's answer and has the last word when the window closes or an edit begins.
 */
#include "src/receivables/arcreditcardrefund.h"

#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/permissions.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/menucommands.h"
#include "src/edit/tedit.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/transactionmenu.h"
#include "src/receivables/refundsubforms.h"

using namespace RefundObjects;
using Form = ARCreditCardRefundForm;

namespace {

// Makes a menu item into a plain function that TransactionFormCommand can take as its template
// argument. Going through OnDoMenuCommand gives a toolbar button the same warnings and online
// handling as the menu.
template <int16_t item>
int32_t DoMenuItem(CTransactionForm& form) {
    form.OnDoMenuCommand(item);
    return kOk;
}

// The cast holds because only the form below registers this function, in its own
// OnSetCommandContext.
int32_t ShowNext(CTransactionForm& form) {
    static_cast<Form&>(form).GoToNext();
    return kOk;
}

int32_t ShowReceipt(CTransactionForm& form) {
    static_cast<Form&>(form).GetSubForm().GetCardUI().OnOnlinePaymentReceipt();
    return kOk;
}

}  // namespace

HWND Form::Create(TEditTag* edit, uint32_t recNum) {
    // Freed before anything can fail, so the caller must not use it again even when the answer is
    // null.
    FreeTEdit(edit);
    auto confirm = std::make_unique<TXNConfirmUI>();
    CARCreditCardRefund* refund = nullptr;
    // Record 0 is turned away before Create is asked. Until Create succeeds, confirm still belongs
    // to this function and is freed on the way out.
    if (recNum == 0 || FAILED(CARCreditCardRefund::Create(recNum, confirm.get(), &refund))) return nullptr;
    confirm.release();  // the refund's from now on
    auto form = std::make_unique<Form>(refund);
    FormWinTag* window = FormWinCreateWithTxnView(
        GetTabrixInstance(), kStoredLayout, &FormProc, nullptr, recNum, TVIEW_AR_CCREFUND, nullptr,
        form.get(),
        {{kMethod, kFieldElement, refund->PaymentMethodBinder()},
         {kArea, FieldEntry::SubForm(&GiveRefundSubForm::SubFormProc,
                                     static_cast<GiveRefundSubForm*>(form->m_subForm.get()))}});
    // Without a window the form still belongs to its unique_ptr, which deletes it here.
    if (!window) return nullptr;
    form.release();  // the window's from now on
    return FormWinGetWindow(window);
}

Form::ARCreditCardRefundForm(CARCreditCardRefund* refund)
    : CTransactionForm(refund), m_subForm(std::make_unique<ARCreditCardRefundSubForm>(refund)) {}

// Defined here because the header only forward-declares the sub form, and unique_ptr needs the
// complete type to delete it.
Form::~ARCreditCardRefundForm() = default;

bool Form::OnCreate(FormWinTag* window, int64_t data) {
    CTransactionForm::OnCreate(window, data);
    CreditCardPayment::FilterPaymentMethodDropdown(GetFormObjHandle(kMethod));
    return true;
}

bool Form::OnGetData() {
    const bool isRead = CTransactionForm::OnGetData();
    m_subForm->UpdateConditionalUI();
    // Once the payment has gone through, its method can't be changed any more. This is set again
    // at each reading, as the window may have moved to another refund.
    FormWinSetObjEnabled(GetHFormWin(), kMethod, !m_subForm->IsPaymentCompleted());
    if (!GetTransaction()->GetRecNum()) ShowOrClose(0);
    return isRead;
}

// After the present event. No refund begins here, so 0 closes the window.
void Form::ShowOrClose(uint32_t recNum) {
    // Captures the handle instead of the window or the form, as both may be gone when the message
    // runs. The lookup then gives null and nothing happens.
    MessageLoop::Post([handle = GetWindow(), recNum] {
        FormWinTag* window = FormWinHandleFromWindow(handle);
        if (!window) return;
        if (!recNum) return FormWinAbort(window);
        FormWinSetRecNoAndTxnView(window, recNum, TVIEW_AR_CCREFUND);
        FormWinRestart(window);
    });
}

FormQueryCloseActionType Form::OnQueryClose(int16_t button, bool force) {
    // The base class is asked first, as an argument, so its own questions come before those of the
    // card UI.
    return m_subForm->GetCardUI().OnQueryClose(button, force, CTransactionForm::OnQueryClose(button, force));
}

FormQueryCloseActionType Form::ConfirmOkToEdit(bool movingOn, bool force) {
    return m_subForm->GetCardUI().ConfirmOkToEdit(movingOn, force,
                                                  CTransactionForm::ConfirmOkToEdit(movingOn, force));
}

// The base class sees only the keys that the sub form has not used.
bool Form::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    return m_subForm->OnBeforeKey(key, objId) || CTransactionForm::OnBeforeKey(key);
}

// --- Commands ---

// A deletion moves on by this too; from the last refund it goes back. No new one begins here, so the last is
// shown again when it has been saved.
void Form::GoToNext() {
    const CTransaction& refund = *GetTransaction();
    TxnRecordIDType next, previous;
    // next is looked at only if the call succeeded; a record number of 0 also means that nothing
    // follows.
    const bool isLast = !refund.GetNextTxnRecID(&next) || !next.recNum;
    if (isLast && refund.GetEditState() == kEditDeletedElsewhere) {
        // With refunds 5 and 8, deleting 8 shows 5. When there is no previous one either, 0 closes
        // the window.
        ShowOrClose(refund.GetPrevTxnRecID(&previous) ? previous.recNum : 0);
    } else if (isLast && !refund.HasChanged()) {
        // Nothing to save and nowhere to go.
        KXeep(kBeepRefused);
    } else if (isLast) {
        // The refund names itself as the next one before the save is posted, so the restart comes
        // back to it instead of opening an empty form.
        SetNextTrans({refund.GetRecNum(), TVIEW_AR_CCREFUND});
        FormMgrPostBtnClick(GetFormMgr(), kClickRecordAndRestart, kButtonNext, 0);
    } else {
        FormCommands::Next(*this);
    }
}

void Form::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    commands->Add(new CTransactionFormPrevCommand(module, "refund_prev"));
    commands->Add(new CTransactionFormHistoryCommand(module, "refund_txnhistory"));
    // Next has its own function rather than a ready-made command, because GoToNext treats the last
    // refund differently.
    commands->Add(new TransactionFormCommand<&ShowNext>(module, "refund_next"));
    commands->Add(new TransactionFormCommand<&DoMenuItem<kMenuVoid>>(module, "refund_void"));
    commands->Add(new TransactionFormCommand<&DoMenuItem<kMenuDelete>>(module, "refund_delete"));
    commands->Add(new TransactionFormCommand<&ShowReceipt>(module, "refund_onlinerefundreceipt"));
    CTransactionForm::OnSetCommandContext(commands);
}

bool Form::OnFillNavBar(CKXNavBar* bar) {
    return bar->LoadFromResource(GetTabrixInstance(), kWindowLayout) >= 0;
}

// The object's id is ignored, so the same menu comes up everywhere in the window. Nothing here
// keeps the new object; it is the caller's.
MenuInfo* Form::OnGetContextMenu(int16_t) {
    constexpr int32_t kMenu = 415;
    return new MenuInfo(kMenu, GetKXWinInstance(), false, true);
}

void Form::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kRegisterOfLine = 387;
    TxnEnableTransCommands(GetTransaction(), state);
    for (int32_t item : {int32_t(kMenuNewTransaction), kRegisterOfLine})
        GlueDisableMenuItem(state->menu, item);
    CTransactionForm::OnSetMenuState(state);
}

// What was processed online is voided there too, and is deleted only after a warning.
bool Form::OnDoMenuCommand(int16_t command) {
    CTransaction* refund = GetTransaction();
    // A failure means that the deletion is off, and true reports the command as dealt with.
    // Otherwise the command goes on to the base class, which does the deleting.
    if (command == kMenuDelete && FAILED(COnlinePaymentParentFormUI::Delete(refund))) return true;
    if (command != kMenuVoid || !m_subForm->IsPaymentCompleted())
        return CTransactionForm::OnDoMenuCommand(command);
    // The online void starts only if the refund may be changed. Either way the command counts as
    // handled, so the base class doesn't void it as well.
    if (SUCCEEDED(refund->CanPerform(kActionChange, true))) m_subForm->GetCardUI().Void(GetWindow(), true);
    return true;
}
