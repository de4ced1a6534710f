#pragma once
// Room in a window for a control that another library makes: the strip of commands, a history. The form
// names the library and its entry, and talks to the control by messages to its window.

#include "host/ground/baseruntime/libraries.h"
#include "host/screen/screenengine/records.h"

// The module, which the caller frees; null: there is no such control.
HMODULE FOShowWPFWithData(FormObjTag* object, const char* library, const char* entry, const void* data);
HWND FOWPFGetContainerWindow(FormObjTag* object);  // of the control; null without one

struct WPFContainerFormShared {
    // The control opens a window of its own. The numbers are wishes about its place and size.
    static bool ShowWPFWindow(const char* library, const char* entry, HWND owner, int, int, int width,
                              int height);
};

// --- For the libraries ---

// Answers the control's window, made with NewControl; null: nothing to show.
using ControlEntry = HWND (*)(HWND container, const void* data);
HWND NewControl(HWND container, WNDPROC procedure);
FormObjTag* ObjectOfContainer(HWND container);  // what it shows is HTML
