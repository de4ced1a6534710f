// Signing up for the card service. The stand-in takes a company a step further each time that the user
// agrees: from boarded, where nothing can be processed yet, over activated to complete.

#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/localprocessor.h"
#include "host/services/carddesk/onlinepayment.h"

SignUpStatus GetSignUpStatus() {
    const auto stored = SignUpStatus(PrefGetPrefHandle() ? PrefGetPrefHandle()->GetNuvekStatus() : 0);
    return !stored && KillSwitchHelper::IsFeatureEnabled("MAS", "SignUp") ? kSignUpBoarded : stored;
}

namespace {

constexpr int16_t kTitle = 30, kAskTurnOn = 31, kAskFinish = 32, kSetUpAlready = 33;

int32_t ShowPageOfService() {
    CArguments page;
    page.PutString("url", ACE::ACEAccess::GetURLAddress("MAS.KXIntegratedPayments.Hollim.GenericPage"));
    return ExecuteCommand(CCommandAndArgs("kxw:kxbrowser", page));
}

int32_t GoOnSigningUp(const CArguments&, const KXCommandMap*) {
    if (!CreditCardPayment::UserHasMAS()) return ShowPageOfService();
    const SignUpStatus status = GetSignUpStatus();
    if (status != kSignUpBoarded && status != kSignUpActivated)
        return KXInfoMsgO(0, KX_HERE, HostText(kTextsCardService, kSetUpAlready)), kOk;
    if (!MessageContextContainer(__FILE__, __LINE__, __func__)
             .YesNoMsgO(GetKXWinInstance(), kTextsCardService, kTitle,
                        status == kSignUpBoarded ? kAskTurnOn : kAskFinish))
        return kOk;
    PrefGetPrefHandle()->SetNuvekStatus(int16_t(status + 1));
    const CNotifyKxmsHunting changed;
    CNotify<CNotifyKxmsHunting>::NotifyAll(&changed);
    ExecuteCommand("kxw:recvpmts_refreshform");
    return kOk;
}

struct SignUpCommands : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        for (const char* name : {"Kx_RevpmtsActNuvek", "kxnuvek_not_enabled"})
            KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), name, &GoOnSigningUp));
    }
} g_commands;

}  // namespace
