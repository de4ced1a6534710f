// The program's commands that print the checks and paychecks which wait for it.

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/arguments.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "src/framework/module.h"
#include "src/printing/kxprint.h"
#include "src/purchases/recordpurchases.h"

namespace {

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
    PrintPayChecks(AccountIn(arguments));
    return kOk;
}

void PurchaseInitMod() {
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "paycheck_batchprint", &PrintWaitingPaychecks));
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "check_printfrommenu", &PrintWaitingChecks));
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "record_purchases", &CRecordPurchaseCmdHandler));
}

const FormsInitialiser kModule(FormsInitialiser::kPurchase, &PurchaseInitMod);

}  // namespace
