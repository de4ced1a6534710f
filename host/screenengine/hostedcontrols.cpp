#include "host/screenengine/hostedcontrols.h"

HWND FOWPFGetContainerWindow(FormObjTag*) {
    return nullptr;
}
