// Windows that stay, hidden, when they are closed, so that the next transaction of their kind has one at
// once. A form decides it in OnClose; src/edit shows the window again. The bar of open windows knows which
// ones are kept.

#include "host/books/hostservices/notifications.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formmanager.h"
#include "src/framework/transactionform.h"

namespace {

CKXOpenWinDlg* OpenWindowsBar() {
    CMainFrame* frame = UIGetMainFrame();
    return frame ? frame->GetBarWithID(kOpenWindowsBar) : nullptr;
}

// The window behind comes to the front, as large as the one that went.
void ShowNext(HWND hidden, bool wasMaximised) {
    HWND next = WMNextWindow(hidden);
    while (next && !IsWindowVisible(next)) next = WMNextWindow(next);
    if (!next) {
        SetWindowStatus(hidden, GetWindowStatus(hidden) | kWindowHiddenAsLast);
        return;
    }
    ChooseWindow(next);
    if (wasMaximised) ShowWindow(next, kShowMaximise);
}

// What a company's windows showed is of no use to the next one.
struct NotifyOpenSystemForTabrixPerf : CNotify<CNotifyDataOpenSystem> {
    void Notify(const CNotifyDataOpenSystem*) override {
        CTransactionForm::SetPerfCloseTabrix(false);
        if (CKXOpenWinDlg* bar = OpenWindowsBar()) bar->PerfClearHiddenTabrixList();
    }
};
const NotifyOpenSystemForTabrixPerf kOnOpen;

struct NotifyAboutToCloseSystemForTabrixPerf : CNotify<CNotifyKXCloseAllWindows> {
    void Notify(const CNotifyKXCloseAllWindows*) override {
        CTransactionForm::SetPerfCloseTabrix(true);
        CTransactionForm::PerfCloseAllHidenTabrixs();
    }
};
const NotifyAboutToCloseSystemForTabrixPerf kOnClose;

}  // namespace

void CTransactionForm::SetPerfCloseTabrix(bool off) {
    m_PerfCloseTabrix =
        off || _UtilGetPrivateProfileInt("PERF", "TABRIXCACHINGOFF", 0, GetKXDataIniFileName()) != 0;
}

FormCloseActionType CTransactionForm::PerfHideFormOnClose() {
    HWND window = GetWindow();
    if (!window) return kCloseDestroy;
    CKXOpenWinDlg* pOpenWinBar = OpenWindowsBar();
    if (!KX_VERIFY(pOpenWinBar)) return kCloseDestroy;  // nobody could find it again
    if (UIGetMainFrame()->m_superMaxMode) TellRibbon("supermaxmode=%d", 0);

    const bool wasInFront = WMFrontWindow() == window, wasMaximised = GetShowState(window) == kShowMaximise;
    ShowWindow(window, kShowRestore);
    ShowWindow(window, kShowHide);
    DisableAccountantCommands();
    pOpenWinBar->RemoveFromOpenWin(window);
    pOpenWinBar->PerfAddHiddenTabrix(window);
    FormMgrPostBtnClick(GetFormMgr(), kClickRestart, kButtonNew, 0);  // empties it, and gives back its locks
    if (wasInFront) ShowNext(window, wasMaximised);
    return kCloseKeptHidden;
}

void CTransactionForm::PerfCloseAllHidenTabrixs() {
    CKXOpenWinDlg* bar = OpenWindowsBar();
    if (!bar) return;
    for (HWND window : bar->PerfGetHiddenTabrixList()) SendMessageA(window, kWmCloseNow, 0, 0);
}
