// What the program does for menu commands that the front window left to it.

#include "host/ground/base/window.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formwindow.h"

namespace {

void Revert(HWND front) {
    if (FormWinTag* window = FormWinHandleFromWindow(front)) FormWinUndoChanges(window);
}

void AskAccountant(HWND front) {
    ExecuteCommandInContext(GetWindowCommandMap(front), "kxw:check_AMCClientAskTxn");
}

// Takes in what other users have changed, unless the window is in the middle of something.
void Refresh(HWND front) {
    if (SendMessageA(front, kWmFormEvent, kFormMayRefresh, 0))
        SendMessageA(front, kWmFormEvent, kFormRefresh, 0);
}

void Copy(HWND front) {
    if (auto copy = GetFormsLibrary().CopyTransaction) copy(front);
}
void Paste(HWND) {
    if (auto paste = GetFormsLibrary().PasteTransaction) paste();
}

const HostMenuCommand kCommands[] = {
    {121, &Revert}, {127, &Paste}, {393, &Copy}, {875, &Refresh}, {6611, &AskAccountant}};

}  // namespace
