#include "src/framework/formcommands.h"

#include "host/screenengine/formmanager.h"
#include "host/screenengine/formwindow.h"
#include "src/framework/transactionform.h"

CTransactionForm* FormOfWindow(FormWinTag* window) {
    return static_cast<CTransactionForm*>(FormWinGetRefCon(window));
}

namespace FormCommands {

namespace {

int32_t Post(CTransactionForm& form, FormClickReturnType answer, int16_t button, int16_t object = 0) {
    FormMgrPostBtnClick(form.GetFormMgr(), answer, button, object);
    return kOk;
}

}  // namespace

// A search that was begun from the strip ends first.
int32_t New(CTransactionForm& form) {
    if (form.IsSearchingInTxnTableFromWPF()) {
        form.SetSearchingInTxnTableFromWPF(false);
        return kOk;
    }
    form.CheckBillOrPoIsDraft();
    return Post(form, kClickRecordAndRestart, kButtonNew);
}

int32_t Next(CTransactionForm& form) {
    int16_t button = 0;
    FormClickReturnType answer = form.OnNext(&button);
    bool moves = answer == kClickRestart || answer == kClickRecordAndRestart;
    return moves ? Post(form, answer, button) : kOk;
}

int32_t Previous(CTransactionForm& form) {
    int16_t button = 0;
    return form.OnPrev(&button) == kClickRecordAndRestart ? Post(form, kClickRecordAndRestart, button) : kOk;
}

int32_t SaveAndClose(CTransactionForm& form) {
    form.CheckBillOrPoIsDraft();
    return Post(form, kClickRecordAndClose, kButtonOk, kObjOk);
}

int32_t Save(CTransactionForm& form) {
    return Post(form, kClickRecordAndRestart, kButtonKeepSaved);
}

int32_t SaveAndStay(CTransactionForm& form) {
    form.CheckBillOrPoIsDraft();
    FormMgrSaveNStay(form.GetFormMgr());
    CTransactionForm::SetDraftFlag(false);
    form.TellRibbon("SearchFound=%d", form.GetTransaction()->GetSearchMatchCount());
    return kOk;
}

int32_t Cancel(CTransactionForm& form) {
    form.OnCancel();
    return kOk;
}
int32_t Clear(CTransactionForm& form) {
    form.OnUndo();
    return kOk;
}
int32_t Print(CTransactionForm& form) {
    form.OnPrint();
    return kOk;
}
int32_t Memorize(CTransactionForm& form) {
    return FormWinValidateCurObj(form.GetHFormWin()) ? form.OnMemorize() : kOk;
}
int32_t Attach(CTransactionForm& form) {
    form.OnAttach();
    return kOk;
}

}  // namespace FormCommands

// The commands that all windows have are not built yet; each form adds its own.
void CTransactionForm::OnSetCommandContext(KXCommandMap*) {}
