// A new bill or check may be one for other companies of the group: then it has their lines in place of
// expenses and items. A stored one stays what it is.

#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storebroker/dbmanager.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/subforms.h"
#include "src/edit/stack.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/purchases/purchaseitemform.h"
#include "src/purchases/purchasetexts.h"

using namespace PurchaseObject;
using Form = CPurchaseTransactionItemEditForm;

namespace {

constexpr int32_t kChangesLostOn = 2993, kStoredAlready = 2994, kWentWrong = 2995, kSeveralCurrencies = 3010,
                  kAccountantsCopy = 3018, kChangesLostOff = 3030, kLinesAreOn = 2663;

void Track(TViewType view, const char* action) {
    const bool isCheck = view == TVIEW_CHECK;
    TrackUsageEvent(kUsageOfWindows, "ICT", Util::TString(isCheck ? "ICT_CHECK_" : "ICT_BILL_") + action,
                    isCheck ? "ICT_WRITE_CHECKS" : "ICT_ENTER_BILLS", "");
}

class ToggleMultiEntityCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        auto* stack = dynamic_cast<CStack*>(FormOfWindow(window));
        // Asks for the opposite of the present state, as a wish of the user, so that all the
        // questions are put. A window without such a form is passed over, and the command still
        // reports kOk.
        if (auto* form = stack ? dynamic_cast<Form*>(stack->GetTransactionSubForm()) : nullptr)
            form->OnToggleMultiEntity(!form->GetMultiEntityEnabled(), true);
        return kOk;
    }
};

}  // namespace

void Form::OnSetCommandContext(KXCommandMap* commands) {
    commands->Add(new ToggleMultiEntityCommand(GetTabrixInstance(), "toggle_intercompany"));
    CPurchaseTransactionEditForm::OnSetCommandContext(commands);
}

bool Form::MaySwitchOnMultiEntity() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    // With both several currencies and an accountant's copy, the currencies win, in the message as
    // in the usage event.
    if (prefs->GetUseMultiCurrency() || prefs->GetIsAccntntCopy()) {
        TellAboutIntercompany(prefs->GetUseMultiCurrency() ? kSeveralCurrencies : kAccountantsCopy);
        Track(GetView(),
              prefs->GetUseMultiCurrency() ? "MULTICURRENCY_UNSUPPORTED" : "ACCNTCOPY_UNSUPPORTED");
        return false;
    }
    DBMgr::IDBFileMgr* file = DBMgr::DBManager::GetActiveFileMgr();
    Util::TString realm;
    const bool hasRealm = file && file->GetRealmId(realm).Succeeded();
    // The realm is checked after the plugin check has passed, and just when the open file gave its
    // realm id; without one the plugin check decides alone.
    return MultiEntityDriver::CheckForPluginNavigation() &&
           !(hasRealm && MultiEntityDriver::BlockUserIfRealmReset(realm));
}

// What was entered so far goes.
bool Form::ConfirmMultiEntitySwitch(bool enable) {
    // A stored transaction is refused before anything else is asked, in either direction.
    if (GetTransaction()->GetEditState() != kEditNew) return TellAboutIntercompany(kStoredAlready), false;
    if (enable && !MaySwitchOnMultiEntity()) return false;
    // An entry in the current field that does not pass stops the switch before HasChanged is asked
    // and before anything is thrown away.
    if (!FormWinValidateCurObj(GetHFormWin())) return false;
    // With nothing entered there is nothing to lose: no question and no undo.
    if (!GetTransaction()->HasChanged()) return true;
    constexpr int kGoOn = 0, kCancel = 1;
    const int32_t answer =
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsGivenToo, kTextsWarnings,
                            "Intercompany Transactions", enable ? kChangesLostOn : kChangesLostOff,
                            {"Yes, continue", "Cancel"}, kCancel);
    if (answer != kGoOn) return false;
    // Stays raised through the whole of OnUndo and gets its former value back on return, by
    // whichever way the function is left.
    const RaisedFlag switching(m_skipsMultiEntityReset);
    OnUndo();
    return true;
}

// Goes from checks to removal to display, and returns at the first step that fails. A call that is
// not from the user skips the confirmation, the usage event and the one-time message.
HRESULT Form::OnToggleMultiEntity(bool enable, bool fromUser) {
    if (GetView() != TVIEW_CHECK && GetView() != TVIEW_BILL) return kErrFailure;
    if (fromUser && !ConfirmMultiEntitySwitch(enable)) return kErrFailure;
    // Switching off removes the intercompany lines first. If that fails, tabs, stamp and buttons
    // have not been touched yet and still fit the transaction.
    if (HRESULT refused = enable ? kOk : GetTransaction()->ForceRemoveMETargets(); FAILED(refused)) {
        TellAboutIntercompany(kWentWrong, "Something's not right");
        return refused;
    }
    ShowEntityLines(enable);
    if (enable && fromUser) {
        Track(GetView(), "TOGGLE_BUTTON_CLICKED");
        TellOnce(kLinesAreOn);
    }
    return kOk;
}

// The flag is set first because the button state further down is worked out from it.
void Form::ShowEntityLines(bool show) {
    FormObjTag* tabs = OwnObject(kTabs);
    SetMultiEntityEnabled(show);
    // All three are enabled before one is activated, as the tab to go to may be disabled from the
    // state before. Those that do not fit are disabled last, when none of them is active any more.
    for (int16_t tab : {kExpenseTab, kItemTab, kEntityTab}) FOTabEnableTab(tabs, tab);
    // When switching off, a user who is already on expenses or items stays there. From the
    // intercompany tab it goes to the items if there is a first item line, else to the expenses.
    if (show || GetActiveTabID() == kEntityTab)
        ActivateLinesTab(show ? kEntityTab : ItemLine(0) ? kItemTab : kExpenseTab);
    for (int16_t tab : {kExpenseTab, kItemTab, kEntityTab}) {
        // With show true, expenses and items differ from it and are disabled; with show false,
        // just the intercompany tab is.
        if ((tab == kEntityTab) != show) FOTabDisableTab(tabs, tab);
    }
    // Set directly, since UpdateMultiEntityTabTotal does nothing while the flag is off and would
    // leave the old total standing after a switch off.
    SetTabTotal(kEntityTab, GetTransaction()->GetMETotal(), false);
    ShowOrHideMultiEntityStamp(show);
    EnableOrDisableButtonsNotForMultiEntity(show);
    TellRibbon("multiEntityIsChecked=%d;", show);
}

void Form::ResetMultiEntityOnOpened() {
    // The lines that the transaction has decide here, not its flag, which ShowEntityLines then
    // sets to match.
    ShowEntityLines(GetTransaction()->GetNumMETargets() > 0);
}
