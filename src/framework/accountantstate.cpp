// The commands that ask the accountant about the transaction in front: they and the icon at the top of the
// frame are there while a transaction window is the top one.

#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/frame.h"
#include "host/books/hostservices/session.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/conditions.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/teditdeleterestart.h"
#include "src/framework/transactionform.h"

namespace {

constexpr char kCondition[] = "IsAcctAMCMenuEnabled";
constexpr int32_t kAskAccountant = 6611;

void Switch(int32_t ownerId, bool on) {
    AConstrictorManager* conditions = GetKXConstrictorManager();
    conditions->RefreshDomain("Open");
    conditions->SetConstrictor(kCondition, ownerId, on);
    CKXPersistentHeader* header = CKXPersistentHeader::GetInstance();
    if (header) on ? header->EnableChatIcon() : header->DisableChatIcon();
}

// Which window is the top one is known only after the activation.
class EnableDisableAMCMsg : public AppMsg {
  public:
    EnableDisableAMCMsg(FormWinTag* window, int32_t ownerId) : m_window(window), m_ownerId(ownerId) {}

    void ProcessMsg() override {
        if (!SystemIsOpen() || SystemIsClosing()) return;
        FormWinTag* window = m_window.Get();
        HWND client = GetKXClientWind();
        bool isOnTop = window && client && GetTopWindow(client) == FormWinGetWindow(window);
        Switch(m_ownerId, isOnTop);
        if (!isOnTop) GlueDisableMenuItem(nullptr, kAskAccountant);
    }

  private:
    KnownWindow m_window;
    int32_t m_ownerId;
};

}  // namespace

void CTransactionForm::CreateAccountantCondition() {
    if (bAMCMenuConstrictorCreated) return;
    AConstrictorManager* conditions = GetKXConstrictorManager();
    conditions->CreateConstrictor(kCondition, "this open transaction supports AMC feature",
                                  "this open transaction does not support AMC feature", &ownerIdForAMCMenu);
    bAMCMenuConstrictorCreated = true;
    conditions->SetConstrictor(kCondition, ownerIdForAMCMenu, false);
}

void CTransactionForm::DisableAccountantCommands() {
    Switch(ownerIdForAMCMenu, false);
}

void CTransactionForm::OnWinActivate(bool) {
    TellRibbon("supermaxmode=%d", 0);
    new EnableDisableAMCMsg(GetHFormWin(), ownerIdForAMCMenu);
}

void CTransactionForm::OnSetMenuState(SetMenuStateTag* state) {
    GlueEnableMenuItem(state->menu, kAskAccountant);
}
