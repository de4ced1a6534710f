// What the program does for menu commands that the front window left to it.

#include "host/ground/base/window.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"

namespace {

// Where no form belongs to the front window the lookup gives null, and the command does nothing.
void Revert(HWND front) {
    if (FormWinTag* window = FormWinHandleFromWindow(front)) FormWinUndoChanges(window);
}

void AskAccountant(HWND front) {
    ExecuteCommandInContext(GetWindowCommandMap(front), "kxw:check_AMCClientAskTxn");
}

// Takes in what other users have changed, unless the window is in the middle of something.
void Refresh(HWND front) {
    // Both messages are sent and not posted, so the answer is there before the refresh goes out.
    // An answer of 0 means that the window must be left as it is.
    if (SendMessageA(front, kWmFormEvent, kFormMayRefresh, 0))
        SendMessageA(front, kWmFormEvent, kFormRefresh, 0);
}

// The forms library may have no such function set; the pointer is fetched once, tested and then
// called.
void Copy(HWND front) {
    if (auto copy = GetFormsLibrary().CopyTransaction) copy(front);
}
void Paste(HWND) {
    if (auto paste = GetFormsLibrary().PasteTransaction) paste();
}

TevraTableTag* LinesOf(HWND front) {
    const FormWinTag* window = FormWinHandleFromWindow(front);
    return window ? Input::LinesOf(window) : nullptr;
}
bool HasLines(HWND front) {
    return LinesOf(front) != nullptr;
}
// Having lines isn't enough here: the table's own object must also be the current one in its
// window's manager, so a cursor in some other field gives false.
bool IsInLines(HWND front) {
    const TevraTableTag* lines = LinesOf(front);
    return lines && lines->object == lines->manager->window->manager->current;
}
void InsertLine(HWND front) {
    if (TevraTableTag* lines = LinesOf(front)) Input::InsertRow(lines);
}
void DeleteLine(HWND front) {
    if (TevraTableTag* lines = LinesOf(front)) Input::DeleteRow(lines);
}

// Command number, what it does, and a test of the window where one is needed. Inserting asks that
// there are lines, deleting that the cursor is in them.
const HostMenuCommand kCommands[] = {{20030, &InsertLine, &HasLines},
                                     {20031, &DeleteLine, &IsInLines},
                                     {121, &Revert},
                                     {127, &Paste},
                                     {393, &Copy},
                                     {875, &Refresh},
                                     {6611, &AskAccountant}};

}  // namespace
