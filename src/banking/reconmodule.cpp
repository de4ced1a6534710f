// The commands that lead to reconciling, and its item in the menu.

#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/banking/recon.h"
#include "src/banking/recondata.h"
#include "src/edit/menucommands.h"
#include "src/framework/module.h"

namespace {

// One class serves both windows: the command gets the type of its handler, and the parameter is
// ignored. It starts with account 0, and the saved one is read into it through GetReadWriteInfo.
struct ReconBatchHandler : BatchHandler {
    using BatchHandler::BatchHandler;
    BatchCommand* CreateCommand(int16_t) override { return new ReconBatchCommand(GetType()); }
};
std::unique_ptr<ReconBatchHandler> g_reconcileHandler, g_discrepanciesHandler;

// The name has to match the one under which the discrepancies window passes its account.
CAccnt AccountOf(const CArguments& arguments) {
    CAccnt account;
    arguments.GetEdListElem("Account", account);
    return account;
}
int32_t ReconcileCommand(const CArguments& arguments, const KXCommandMap*) {
    // The comma drops the result of Reconcile, so the command answers kOk even if no window came
    // up.
    return Reconcile(AccountOf(arguments)), kOk;
}
int32_t PrevReconciliationCommand(const CArguments& arguments, const KXCommandMap*) {
    return PrevReconcile(AccountOf(arguments)), kOk;
}

void ReconInitMod() {
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "reconcile", &ReconcileCommand));
    KXCommands.Add(
        new KXGenericCommand(GetTabrixInstance(), "prev_recon_report", &PrevReconciliationCommand));
    // Made anew at each start of the module and given up in ReconTermMod.
    g_reconcileHandler = std::make_unique<ReconBatchHandler>(ReconBatchCommand::kReconcile);
    g_discrepanciesHandler = std::make_unique<ReconBatchHandler>(ReconBatchCommand::kLocateDiscrepancies);
}

void ReconTermMod() {
    g_reconcileHandler.reset();
    g_discrepanciesHandler.reset();
}

// Constructing this object is what hands the two functions to the framework; nothing here calls
// them directly.
const FormsInitialiser kInitialiser(FormsInitialiser::kRecon, &ReconInitMod, &ReconTermMod);

}  // namespace

void ReconBatchCommand::Execute() {
    // The account may have been deleted since the desktop was saved. An empty one is passed on
    // then, and the discrepancies window falls back on the first that can be reconciled.
    const CAccnt stored(m_account), account = stored.IsValid() && !stored.GetDeleted() ? stored : CAccnt();
    GetType() == kReconcile ? Reconcile(account) : DoFixPreviousReconcile(account);
}

// Gives out the address of the member itself, so the same call serves saving and reading back. A
// change of its type changes the size of what is saved.
void ReconBatchCommand::GetReadWriteInfo(void*& data, int32_t& size) {
    data = &m_account;
    size = sizeof m_account;
}

void ReconSetReconMenuItemState(HMENU menu, const CAccnt& account, const SetMenuStateTag*) {
    constexpr int16_t kMenuWords = 400, kReconcileCard = 120;
    constexpr int32_t kGivenText = 213;
    // For other accounts the item keeps the wording it has.
    if (account.IsNotValid() || account.GetType() != KxEnumerations::kAccntCreditCard) return;
    MenuReplaceItem(GetKXWinInstance(), kMenuReconcile, kGivenText, menu, true,
                    HostText(kMenuWords, kReconcileCard));
}
