// The program's commands that print the checks and paychecks which wait for it, list the payroll items, and
// record online purchases.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/lists.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/arguments.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/listwindows/listwindow.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "host/services/wageengine/wageengine.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/printing/kxprint.h"
#include "src/purchases/payrollform.h"
#include "src/purchases/recordpurchases.h"

namespace {

// Both print commands get their account here. Whether the argument was found is not checked, so a
// command without it passes on whatever the lookup leaves in a fresh CAccnt.
CAccnt AccountIn(const CArguments& arguments) {
    CAccnt account;
    arguments.GetEdListElem("Account", account);
    return account;
}

int32_t PrintWaitingChecks(const CArguments& arguments, const KXCommandMap*) {
    PrintChecks(AccountIn(arguments));
    TrackFeatureLock("FeatureClosed", "PrintChecks");
    return kOk;
}

int32_t PrintWaitingPaychecks(const CArguments& arguments, const KXCommandMap*) {
    constexpr int32_t kUsageOfPayroll = 238;
    // This is recorded before the printing starts, so an attempt counts even if nothing is printed
    // afterwards. With payroll tracking off the tracker is null and the lambda ends without a
    // record.
    TrackUsage([] {
        UsageTracker* tracker =
            PayrollTracking::IsPayrollTrackingEnabled() ? UsageEventsGetTracker() : nullptr;
        if (!tracker) return;
        tracker->RecordText(kUsageOfPayroll,
                            "Event=PayrollTracking, UserAction=Attempted to print paychecks, "
                            "AccessPoint=Payroll Center",
                            0);
    });
    PrintPayChecks(AccountIn(arguments));
    return kOk;
}

int32_t ListPayrollItems(const CArguments&, const KXCommandMap*) {
    OpenEdListWindow(GetPayItemListPtr());
    return kOk;
}

// Payroll commands are added through PayrollCommand, the others as KXGenericCommand objects that
// are handed to KXCommands and not deleted here. The strings are the names under which the
// commands are registered, so a changed one no longer matches its callers.
void PurchaseInitMod() {
    PayrollCommand::Add("paycheck_batchprint", &PrintWaitingPaychecks);
    PayrollCommand::Add("payroll_item_list", &ListPayrollItems);
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "check_printfrommenu", &PrintWaitingChecks));
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "record_purchases", &CRecordPurchaseCmdHandler));
    KXCommands.Add(
        new KXGenericCommand(GetTabrixInstance(), "record_online_purchases", &RecordOnlinePurchases));
}

// Constructing this constant at program start hands over PurchaseInitMod. Nothing else in this
// file refers to that function, so without the constant none of the five commands would be added.
const FormsInitialiser kModule(FormsInitialiser::kPurchase, &PurchaseInitMod);

}  // namespace
