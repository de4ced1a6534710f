// The strip of commands above a window hears of the transaction's state as "key=value" texts. What depends
// on its size and the pictures behind the fields is not built yet; objects follow the window's edges by
// themselves.

#include "host/base/window.h"
#include "host/screenengine/hostedcontrols.h"
#include "host/settingsstore/prefs.h"
#include "src/framework/transactionform.h"

int64_t CTransactionForm::SendMessageToRibbon(HWND container, UINT message, WPARAM view, LPARAM text) {
    if (view == TVIEW_ITEMRECEIPT && PrefGetPrefHandle()->GetEnhancedInventoryReceiving())
        view = TVIEW_GENERIC;
    return SendMessageA(container, message, view, text);
}

void CTransactionForm::TellRibbon(const char* format, int32_t value) {
    constexpr UINT kState = 0x8065;
    int16_t objId = GetRibbonWPFContainerID();
    HWND container = objId ? FOWPFGetContainerWindow(GetFormObjHandle(objId)) : nullptr;
    if (!container) return;
    Util::TString text;
    text.Format(format, value);
    SendMessageToRibbon(container, kState, WPARAM(GetView()), reinterpret_cast<LPARAM>(text.c_str()));
}

void CTransactionForm::RefreshRibbon() {}
void CTransactionForm::FormResizeOnRibbonMinimize(bool, bool) {}
void CTransactionForm::OnResize(uint16_t, uint16_t) {}
void CTransactionForm::OnEnhanceBkgnd(int16_t, GDrawDeviceType*) {}
void CTransactionForm::OnTogglePrintLater() {}
