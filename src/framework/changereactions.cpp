/*
 * Turns a notice about a change into what the window does about it. A notice about a transaction
 * is first matched with the one shown; a deletion goes to TEditHearDeleted, and a save restarts or
 * aborts the window unless KeepTyped finds something typed and merges around it. For a list record
 * the transaction hears of it first, and the window is read or redrawn afterwards, depending on
 * its answer.
 */
#include "src/framework/changereactions.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/takeup.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/typing.h"
#include "src/edit/teditdeleterestart.h"

namespace {

// What somebody has typed is not given up because his transaction was paid, received or billed meanwhile.
bool KeepTyped(FormWinTag* window, CTransaction* transaction, const CNotifyDataTransChanged& data) {
    if (!transaction->HasChanged() && !IsUserTyping(window)) return false;
    // Without a stored copy in the notice there is nothing to merge, yet the window is still read
    // again around the typing.
    if (data.trans)
        TakeUpStored(*transaction->GetTEditHandle()->t, *transaction->GetTEditHandle()->oldT, *data.trans);
    ReadAroundTyping(window);
    return true;
}

bool ShowChanged(FormWinTag* window, CTransaction* transaction, const CNotifyDataTransChanged& data) {
    if (KeepTyped(window, transaction, data)) return true;
    // When the stored transaction now has another view than this one, the window is aborted
    // instead of restarted. That is judged for kTransChanged with an edit; kTransChangedToo
    // restarts.
    bool isOtherKindNow =
        data.kind == kTransChanged && data.edit && data.edit->view != transaction->GetTViewType();
    isOtherKindNow ? FormWinAbort(window) : FormWinRestart(window);
    return true;
}

}  // namespace

bool TxnDefTransOnNotify(FormWinTag* window, CTransaction* transaction, const CNotifyDataTransChanged* data) {
    if (!transaction || transaction->IsTransactionData(data->edit) ||
        data->recNum != transaction->GetRecNum())
        return false;
    if (data->kind == kTransDeleted) {
        TEditHearDeleted(window, transaction->GetTEditHandle());
        return true;
    }
    bool isChange = data->kind == kTransChanged || data->kind == kTransChangedToo;
    // While this transaction is itself being recorded, or is not in the stored state, a change is
    // answered false and nothing is shown anew.
    bool isShown = transaction->GetEditState() == kEditStored && !transaction->RecordingTransaction();
    return isChange && isShown && ShowChanged(window, transaction, *data);
}

bool TxnDefEdListOnNotify(FormWinTag* window, CTransaction* transaction,
                          const CNotifyDataEdListElementForUI* data) {
    if (!transaction || !data) {
        KX_LOG(4, 5)("Invalid parameters");
        return false;
    }
    const bool isChange = data->kind == kEdListChanged && !transaction->RecordingTransaction();
    // A silent notice still reaches the transaction, because `silent` is tested after that call;
    // just the reading of the window is left out.
    if (isChange && transaction->OnListElementChanged(data) && !data->silent) ReadAroundTyping(window);
    if (data->kind == kEdListDeleted && !MultiUserMode()) transaction->OnListElementDeleted(data);
    if (data->kind != kEdListMerged) return false;
    if (transaction->OnListElementUpdated(data)) {
        FormMgrInval(FormWinGetMgrHandle(window));
        FormWinRefreshObj(window, FormWinGetCurObj(window));
    }
    return true;
}

bool NamesDeleted(const CTransaction* transaction, const CNotifyDataEdListElementForUI& data) {
    // The order guards the last step: a null element or transaction ends the test before either is
    // used.
    return data.kind == kEdListDeleted && data.element && transaction && transaction->HasChanged() &&
           transaction->GetTEditHandle()->t->Names(*data.element);
}

void TxnDefItemAccntOnNotify(CTransaction* transaction, const CNotifyDataItemAccntChanged* data) {
    if (transaction) transaction->OnItemAccountChanged(*data);
}
