// The strip of commands, which windows ask the bridge library for.

#include "host/ground/base/window.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/view.h"

namespace {

FormWinTag* WindowAround(HWND container) {
    return FormWinHandleFromWindow(GetParentWindow(container));
}

// --- The strip stands above the form and shows the window's bar, which keeps what the form tells here ---

LRESULT HearForm(HWND strip, UINT message, WPARAM, LPARAM text) {
    FormWinTag* window = WindowAround(GetParentWindow(strip));
    if (!window || (message != kWmStripState && message != kWmStripServices)) return 0;
    window->bar->TakeState(reinterpret_cast<const char*>(text));
    GetEngineView().WindowChanged(window);
    return 1;
}

HWND ShowStrip(HWND container, const void* context) {
    HWND strip = NewControl(container, &HearForm);
    SendMessageA(strip, kWmStripState, 0, reinterpret_cast<LPARAM>(context));
    return strip;
}

const LibraryEntry kStrip("ManagedExtensions.dll", "LaunchKXFormNavBarFormControl", &ShowStrip);

}  // namespace
