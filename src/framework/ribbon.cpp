// The strip of commands above a window hears of the transaction's state as "key=value" texts, and the rest of
// the window takes the room that it leaves.

#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/finalrecord.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "src/edit/stack.h"
#include "src/edit/transactionsubform.h"
#include "src/framework/offeringchanges.h"
#include "src/framework/transactionform.h"

// --- State ---

int64_t CTransactionForm::SendMessageToRibbon(HWND container, UINT message, WPARAM view, LPARAM text) {
    // With enhanced receiving on, an item receipt is announced to the strip as the generic view;
    // other views go through unchanged. TellRibbon sends by way of this method, so the
    // substitution holds for its state texts too.
    if (view == TVIEW_ITEMRECEIPT && StockPrefs().GetEnhancedInventoryReceiving()) view = TVIEW_GENERIC;
    return SendMessageA(container, message, view, text);
}

void CTransactionForm::TellRibbon(const char* state) {
    int16_t objId = GetRibbonWPFContainerID();
    // An id of 0 means that the window has no strip, and then no handle is asked for. Without a
    // container the text is dropped, so callers need not check first.
    HWND container = objId ? FOWPFGetContainerWindow(GetFormObjHandle(objId)) : nullptr;
    if (container)
        SendMessageToRibbon(container, kWmStripState, WPARAM(GetView()), reinterpret_cast<LPARAM>(state));
}

void CTransactionForm::TellRibbon(const char* format, int32_t value) {
    // SendMessageA returns only after the receiver has handled the message, so the pointer into
    // this local string stays valid long enough. A posted message would outlive it.
    Util::TString text;
    text.Format(format, value);
    TellRibbon(text.c_str());
}

void CTransactionForm::RefreshRibbon() {
    Util::TString state;
    GetTransaction()->GetRibbonState(state);
    TellRibbon(state.c_str());
}

void OfferChanges(CTransactionForm& form) {
    const CTransaction* transaction = form.GetTransaction();
    // A missing transaction counts as not void, so changes are still offered.
    const bool isVoid = transaction && transaction->IsVoid();
    ShowAsFinal(form.GetHFormWin(), isVoid);
    if (CKXNavBar* bar = CKXNavBar::GetNavBarFromHWND(form.GetWindow()))
        bar->TakeState(isVoid ? "changes=0;" : "changes=1;");
}

void CTransactionForm::OnTogglePrintLater() {
    CTransaction* transaction = GetTransaction();
    const bool wanted = !transaction->GetToPrintFlag();
    // A locked transaction is already being edited and skips the check. Otherwise OnIsEditable
    // tells the user itself why not, hence the silent return.
    if (!transaction->IsLocked() && !OnIsEditable()) return;
    // The strip hears what the transaction holds after the call, not what was wanted; a refused
    // change sends nothing.
    if (SUCCEEDED(transaction->SetToPrintFlag(wanted, {})))
        TellRibbon("print=%d;", transaction->GetToPrintFlag());
}

// --- Room ---

// What lies below a folded strip moves up, and what follows the lower edge becomes as much taller.
void CTransactionForm::FormResizeOnRibbonMinimize(bool minimized, bool moveContainer) {
    constexpr int32_t kStripHeight = 70, kStripAndGap = 72;
    const int32_t down = minimized ? -1 : 1;
    FormMgrTag* manager = GetFormMgr();
    const int16_t strip = GetRibbonWPFContainerID();
    if (moveContainer && strip) {
        RECT place = FormMgrGetObjRect(manager, strip);
        place.bottom += down * kStripHeight;
        FormObjPosition(GetFormObjHandle(strip), place, 0);
    }
    // The strip stays out of the shift because only its lower edge moves, by 70; everything else
    // moves by 72, the strip and its gap.
    const int16_t staying[] = {strip, 0};
    FMOffsetAllObjs(manager, 0, down * kStripAndGap, 0, staying);

    // For its objects the window is that much higher while the strip is folded.
    int16_t width = 0, height = 0;
    FormWinGetSize(GetHFormWin(), &width, &height);
    // With a window 600 high, folding gives the objects 672. Unfolding first sets the manager to
    // 672, the height it had while folded, so that sizing it to 600 is a real step of 72.
    const int32_t highest = height + kStripAndGap, room = minimized ? highest : height;
    if (!minimized) FMSetSize(manager, width, highest);
    FormMgrSize(manager, width, room);
    manager->procedure(manager, kFormResize, nullptr, 0, width, room);
    // The window itself has not changed its size, so the manager gets the true height back once
    // the objects are placed.
    FMSetSize(manager, width, height);
    if (auto* stack = dynamic_cast<CStack*>(this)) {
        // The form inside a stack gets the true size, without the extra 72.
        if (CTransactionForm* shown = stack->GetTransactionSubForm())
            shown->OnResize(uint16_t(width), uint16_t(height));
    }
}

void CTransactionForm::OnResize(uint16_t, uint16_t) {
    FormObjTag* strip = GetRibbonWPFContainerID() ? GetFormObjHandle(GetRibbonWPFContainerID()) : nullptr;
    if (!strip) return;
    int16_t width = 0;
    FormWinGetSize(GetHFormWin(), &width, nullptr);
    // Only the width follows the window. Top and bottom are kept, so a folded strip stays folded
    // when the window is resized.
    FormObjPosition(strip, {0, strip->rect.top, width, strip->rect.bottom});
}
