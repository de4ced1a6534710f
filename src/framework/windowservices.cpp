#include "src/framework/windowservices.h"

#include "host/screen/commandshell/mainframe.h"
#include "src/edit/viewtable.h"

uint8_t TxnUtilBringTabrixToTop(TViewType view) {
    uint16_t layout = 0;
    HINSTANCE module = nullptr;
    TViewToForm(view, &layout, &module);
    HWND window = FindOurWindow(kFormWindow, layout, module);
    if (window) ChooseWindow(window);
    return window != nullptr;
}
