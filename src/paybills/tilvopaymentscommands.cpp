// Vendors > Sync Online Payments: the bill-pay partner brings the payments that he has made into the books.

#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/commandmap.h"
#include "src/framework/usageevents.h"
#include "src/paybills/tilvoutil.h"

namespace {

// Starts the partner's "billsync" workflow from the menu or a nudge; offered only while the
// switches for that access point are on.
struct TilvoPaymentsSyncCmd : KXCommand {
    TilvoPaymentsSyncCmd() : KXCommand("kxw:tilvosyncscheduledpayment", "Sync Online Payments", "") {}

    bool IsOffered() const override { return CTilvoUtil::IsAccessPointEnabled(kTilvoBillSync); }

    int32_t Execute(const CArguments& arguments, const KXCommandMap*) const override {
        // Unattended, nobody could answer the permission warning or use the plug-in, so the
        // command ends quietly as a success.
        if (IsServerMode(true)) {
            KX_LOG(4, 5)("#Tilvo TilvoPaymentsSyncCmd::Execute invoked in SDK unattended mode");
            return kOk;
        }
        // UserHasPermissions has shown its warning by now, if it had one.
        if (!CTilvoUtil::UserHasPermissions()) return kOk;
        CTilvoUtil::LaunchPlugin("billsync");
        // The launch is already done, so this switch affects only the usage event.
        if (!CTilvoUtil::IsTrackingEnabled()) return kOk;
        Util::TString caller;
        arguments.GetString("src", caller);
        // Every source but these two is counted as UNKNOWN.
        const char* accessPoint = caller == "kx_vendor_menu"         ? "MENU_VENDORS"
                                  : caller == "kx_pendingsync_nudge" ? "NUDGE_PENDINGSYNC"
                                                                     : "UNKNOWN";
        TrackUsageEvent(kUsageOfWindows, "TILVO_INTEGRATION", "SYNC_ONLINE_PAYMENT", accessPoint, "");
        return kOk;
    }
};

// The command joins the command map when this static object receives the module's start
// notification.
struct TilvoPaymentsInitMod : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override { KXCommands.Add(new TilvoPaymentsSyncCmd); }
} g_initMod;

}  // namespace
