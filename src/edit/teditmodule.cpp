// Start and end of the edit engine, and what this folder hands to the host
// (host/ground/baseruntime/formslibrary.h).

#include "src/edit/teditmodule.h"

#include <memory>

#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "src/billing/statementchargeview.h"
#include "src/edit/copypaste.h"
#include "src/edit/documentnumbers.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/edittrans.h"
#include "src/edit/linepredicates.h"
#include "src/edit/neighbours.h"
#include "src/edit/newtransbatchcommand.h"
#include "src/edit/postedithandler.h"
#include "src/edit/tedit.h"
#include "src/edit/teditchanges.h"
#include "src/edit/teditutl.h"
#include "src/edit/transactionwindows.h"
#include "src/edit/viewtable.h"
#include "src/framework/module.h"

namespace {

// Exists only between TEditInitMod and TEditTermMod, and is null outside that time.
std::unique_ptr<NewTransBatchHandler> g_batchHandler;

}  // namespace

void TEditInitMod() {
    g_batchHandler = std::make_unique<NewTransBatchHandler>();
    TransViewRegister(TVIEW_STMTCHG, new StatementChargeView);
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "edittxn", &OnEditTxnCommand));
}

void TEditTermMod() {
    // Undoes the start in reverse order: the views go first, then the batch handler that was made
    // before them.
    FreeTransViews();
    g_batchHandler.reset();
}

namespace {

// Only passes on the two functions when this object is constructed; the host decides when they
// run.
const FormsInitialiser kModule(FormsInitialiser::kTEdit, &TEditInitMod, &TEditTermMod);

// Runs during static initialisation, before TEditInitMod, so it may store addresses but must not
// rely on the handler or views which that function sets up.
bool HandIn() {
    FormsLibrary& library = GetFormsLibrary();
    library.AllocTEdit = &AllocTEdit;
    library.FreeTEdit = &FreeTEdit;
    library.FillTEditBuffer = &FillTEditBuffer;
    library.TEditReleaseAllLocks = &TEditReleaseAllLocks;
    library.TEditResetOldT = &TEditResetOldT;
    library.TEditFreeInitValues = &TEditFreeInitValues;
    library.TEditHasChanged = &TEditHasChanged;
    // The host's table passes the action as a plain integer, and the lambda turns it back into the
    // enumeration of this folder.
    library.TEditTransAvailable = [](TEditTag* edit, int16_t action) {
        return TEditTransAvailable(edit, UserAction(action));
    };
    library.TargIsReceivable = &TargIsReceivable;
    library.IncrementDoc = &IncrementDoc;
    // The table entry has two parameters, and the search takes four. The lambda fills in the rest
    // with an empty value and 0, as does the one for the previous transaction.
    library.FindNextTransaction = [](TxnRecordIDType* out, TEditTag* edit) {
        return TEditNextTxnRecordIDByDate(out, edit, {}, 0);
    };
    library.FindPreviousTransaction = [](TxnRecordIDType* out, TEditTag* edit) {
        return TEditPrevTxnRecordIDByDate(out, edit, {}, 0);
    };

    library.PostEditAcquireWriteLocks = &PostEditHandler::AcquireWriteLockAll;
    library.PostEditAcquireInternalLocks = &PostEditHandler::AcquireInternalLockAll;
    library.PostEditReleaseWriteLocks = &PostEditHandler::ReleaseWriteLockAll;
    library.PostEditReleaseInternalLocks = &PostEditHandler::ReleaseInternalLockAll;
    library.PostEditRecord = &PostEditHandler::RecordAll;

    // Narrows the feature to the integer type of the host's table.
    library.TViewToFeature = [](TViewType view) { return int16_t(TViewToFeature(view)); };
    library.EditTransaction = [](uint32_t recNum, TViewType view) { return EditTrans(recNum, 0, view); };
    library.EditTransFromMenu = &EditTransFromMenu;
    library.TEditOfWindow = [](FormWinTag* window) { return TEditOfWindow(window); };
    library.CopyTransaction = &CopyTransactionOf;
    library.PasteTransaction = &PasteTransaction;
    // A template is no stored transaction, so the record number is 0. Its content goes along as
    // the last argument and also supplies the view.
    library.EditTemplate = [](TEditTag* content) { return EditTrans(0, 0, content->view, content); };
    return true;
}
// The constant is there for its initialisation, which calls HandIn; this is also why HandIn
// returns a value. Without it the host's table would stay without these entries.
const bool kHandedIn = HandIn();

}  // namespace
