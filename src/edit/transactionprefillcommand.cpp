/*
 * Runs an entry of the transaction menu for a window found at the time of the call.
 * RunTransactionMenuCommand goes from the window handle to the form window and on to its
 * transaction editor, and fails if one of these is absent. The commands differ only in the menu
 * number that they pass.
 */
#include "src/edit/transactionprefillcommand.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/handles.h"
#include "src/edit/menucommands.h"
#include "src/edit/transactionprefpromptnewcommand.h"
#include "src/edit/transactionwindows.h"

namespace {

FormWinTag* FormWindowOf(HWND handle) {
    // The window's extra data points to a block whose first field is the form window, hence the
    // double step. Either pointer may be null.
    void* block = GetWindowLongPtrA(handle, 0);
    FormWinTag* hFormWin = block ? *static_cast<FormWinTag**>(block) : nullptr;
    if (!hFormWin) return nullptr;
    bool isValid = GlueValidHandle(hFormWin, kFormWindowHandle, sizeof(FormWinTag));
    KX_VERIFY_AS(isValid, "VHN( hFormWin, MEMID_FORMWIN, Sizeof (FormWinHandle) )");
    return isValid ? hFormWin : nullptr;
}

}  // namespace

int32_t RunTransactionMenuCommand(const KXCommandMap* map, int16_t menuCommand) {
    HWND handle = map && map->GetHWND() ? map->GetHWND() : WMFrontWindow();
    FormWinTag* window = handle ? FormWindowOf(handle) : nullptr;
    TEditTag* edit = window ? TEditOfWindow(window) : nullptr;
    if (!edit) return kErrFailure;
    // The entry also gets the account of the transaction's first target.
    TEditDoMenuCommand(menuCommand, window, edit, edit->t->GetTarget(0)->GetAccnt());
    return kOk;
}

int32_t TransactionPrefillCommand::Execute(const CArguments&, const KXCommandMap* map) const {
    return RunTransactionMenuCommand(map, GetMenuCommand());
}

int16_t TransactionPrefReconcileCommand::GetMenuCommand() const {
    return kMenuReconcile;
}

void AddTransactionContextCommands(KXCommandMap* map) {
    map->Add(new TransactionPrefReconcileCommand);
    map->Add(new TransactionPrefPromptNewCommand);
}
