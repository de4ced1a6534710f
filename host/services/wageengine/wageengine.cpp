/*
 * Answers whether payroll is in use and ties payroll's commands to the command shell. The deposit
 * command is registered when the init notification arrives, while paying liabilities is passed on
 * by command name. The functions for beginning balances and adjustments give fixed answers and
 * read nothing.
 */
#include "host/services/wageengine/wageengine.h"

#include <algorithm>

#include "host/books/catalogmodel/payitem.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

bool PayrollIsIntegrated() {
    // The handle is tested first: without preferences payroll counts as off, and the banking
    // preferences are not asked.
    return PrefGetPrefHandle() && BankingPrefs().GetPayrollEnabled();
}

bool KXPayLiabAccntInUse(const CAccnt& account) {
    // One matching item is enough. An item that is not paid to an agency does not count, even if
    // it uses the same account.
    return std::ranges::any_of(GetLiabilityItems(), [&](const CCPayItem& item) {
        return item.IsPaidToAgency() && item.GetLiabilityAccount() == account;
    });
}

void KXPayDoCommand(int32_t command) {
    // Any other command number is ignored.
    if (command == kMenuPayLiabilities) ExecuteCommand("kxw:pay_liabilities");
}

void ShowSendCenterDelayed(bool) {
    KXInfoMsgO(0, KX_HERE, kInfoNoDepositService);
}

namespace {

// Vendors > Send Direct Deposit.
struct SendDepositsCommand : KXCommand {
    SendDepositsCommand() : KXCommand("kxw:send_direct_deposit", "", "") {}
    bool IsOffered() const override { return IsDD4VActive(); }
    int32_t Execute(const CArguments&, const KXCommandMap*) const override {
        ShowSendCenterDelayed(false);
        return kOk;
    }
};

// The global object has to exist before the notification is sent, or the command is never added.
struct SendCenterCommands : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override { KXCommands.Add(new SendDepositsCommand); }
} g_commands;

}  // namespace

bool PayrollTracking::IsPayrollTrackingEnabled() {
    // Both conditions must hold, and with payroll off the switch is not even read.
    return PayrollIsIntegrated() && KillSwitchHelper::IsFeatureEnabled("PayrollTracking", "Enabled");
}

namespace {

constexpr int16_t kNoLayout = -1;

}  // namespace

int16_t BeginBalsGetFormNum() {
    return kNoLayout;
}
HWND EditBeginBals(TEditTag*, uint32_t) {
    return nullptr;
}
TEditTag* BeginBalsGetTEdit(FormWinTag*) {
    return nullptr;
}

int16_t LiabAdjustGetFormNum(const TargType*, TViewType) {
    return kNoLayout;
}
bool IsLiabAdjustFormNum(int16_t) {
    // Says no even to -1, the number that LiabAdjustGetFormNum hands out.
    return false;
}
HWND EditLiabAdjust(TEditTag*, uint32_t, TViewType) {
    return nullptr;
}
TEditTag* LiabAdjustGetTEdit(FormWinTag*) {
    return nullptr;
}
