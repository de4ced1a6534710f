#include "src/edit/transactionwindows.h"

#include <algorithm>

#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/wageengine/wageengine.h"
#include "src/edit/stack.h"
#include "src/framework/liveforms.h"
#include "src/styleforms/cstyleform.h"

// --- What a window shows ---

namespace {

constexpr uint16_t kStackLayouts[] = {900, 910, 912, 920};

// Null: the window has no tabs.
CStack* StackIn(FormWinTag* window) {
    const bool isStack = std::ranges::find(kStackLayouts, window->layout) != std::end(kStackLayouts);
    return isStack ? static_cast<CStack*>(FormWinGetRefCon(window)) : nullptr;
}

}  // namespace

TEditTag* TEditOfWindow(FormWinTag* window, TViewType view) {
    CStack* stack = StackIn(window);
    if (stack && view != TVIEW_ANY) return stack->GetTEditHandleForView(window, view);
    if (stack || window->procedure == &CTransactionForm::FormProc)
        return CTransactionForm::GetTEditHandle(window);
    int16_t layout = int16_t(window->layout);
    if (layout == BeginBalsGetFormNum()) return BeginBalsGetTEdit(window);
    if (IsLiabAdjustFormNum(layout)) return LiabAdjustGetTEdit(window);
    if (IsStyleFormNum(layout)) return StyleGetTEdit(window);
    if (IsTransactionForm(FormWinGetRefCon(window))) return CTransactionForm::GetTEditHandle(window);
    return static_cast<TEditTag*>(FormWinGetRefCon(window));
}

// --- Another transaction in it ---

bool EmptyTEditWindow(HWND handle, uint8_t isNew) {
    constexpr int16_t kTitle = 1, kText = 2;
    int16_t code = 0;
    if (handle != WMFrontWindow()) {
        ChooseWindow(handle);
        code = isNew ? kButtonForNew : kButtonForStored;
    }
    return FormWinSaveNRestart(FormWinHandleFromWindow(handle), GetKXWinInstance(), true, code,
                               kTextsQuestions, kTitle, kText);
}

void TEditAttachToStackWindow(FormWinTag* window, TEditTag* edit, uint32_t recNum) {
    CStack* stack = StackIn(window);
    if (!stack) return;
    if (edit->transaction) {
        edit->transaction->Load(recNum);
        edit->bits.word1 |= TEditBits::kSkipNextFill;  // for the restart that follows
    }
    if (stack->GetTEditHandleForView(window, edit->view)) {
        stack->SetView(edit->view);
    } else {
        stack->SetTEditHandle(edit);
    }
    window->dataHandle = edit->t;
}

// --- Windows that were kept hidden ---

bool TEditIsWindowHidden(HWND window) {
    CMainFrame* frame = UIGetMainFrame();
    return frame && frame->GetBarWithID(kOpenWindowsBar)->PerfIsTabrixHidden(window);
}

void TEditUnhideWindow(HWND window) {
    if (!window) return;
    SetWindowStatus(window, GetWindowStatus(window) & ~kWindowHiddenAsLast);
    ShowWindow(window, kShow);
    if (CMainFrame* frame = UIGetMainFrame())
        frame->GetBarWithID(kOpenWindowsBar)->PerfRemoveHiddenTabrix(window);
    if (CKXPersistentHeader* header = CKXPersistentHeader::GetInstance()) header->EnableChatIcon();
}
