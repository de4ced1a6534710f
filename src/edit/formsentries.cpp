// What this folder hands to the host (host/apphost/formslibrary.h).

#include "host/apphost/formslibrary.h"
#include "src/edit/documentnumbers.h"
#include "src/edit/edittrans.h"
#include "src/edit/postedithandler.h"
#include "src/edit/tedit.h"
#include "src/edit/teditchanges.h"
#include "src/edit/teditutl.h"

namespace {

// Fills the host's table of entry points; the host calls through these pointers. It returns true
// only so that a constant can be initialised with the call.
bool HandIn() {
    FormsLibrary& library = GetFormsLibrary();
    library.AllocTEdit = &AllocTEdit;
    library.FreeTEdit = &FreeTEdit;
    library.FillTEditBuffer = &FillTEditBuffer;
    library.TEditClearBuffer = &TEditClearBuffer;
    library.TEditReleaseAllLocks = &TEditReleaseAllLocks;
    library.TEditResetOldT = &TEditResetOldT;
    library.TEditFreeInitValues = &TEditFreeInitValues;
    library.TEditHasChanged = &TEditHasChanged;
    // The host's entry takes the action as a plain int16_t; the cast to UserAction happens here.
    library.TEditTransAvailable = [](TEditTag* edit, int16_t action) {
        return TEditTransAvailable(edit, UserAction(action));
    };
    library.IncrementDoc = &IncrementDoc;
    library.DocCompare = &DocCompare;

    library.PostEditAcquireWriteLocks = &PostEditHandler::AcquireWriteLockAll;
    library.PostEditAcquireInternalLocks = &PostEditHandler::AcquireInternalLockAll;
    library.PostEditReleaseWriteLocks = &PostEditHandler::ReleaseWriteLockAll;
    library.PostEditReleaseInternalLocks = &PostEditHandler::ReleaseInternalLockAll;
    library.PostEditRecord = &PostEditHandler::RecordAll;

    library.EditTransaction = [](uint32_t recNum, TViewType view) { return EditTrans(recNum, 0, view); };
    return true;
}
// Its initialiser runs HandIn with the other statics, normally before main. The order between
// source files is not fixed, so no other static initialiser may count on the entries.
const bool kHandedIn = HandIn();

}  // namespace
