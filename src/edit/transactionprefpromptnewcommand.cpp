/*
 * Passes kMenuNewTransaction to RunTransactionMenuCommand, so the choice of window and the
 * kErrFailure result are the same as for the other transaction menu commands.
 */
#include "src/edit/transactionprefpromptnewcommand.h"

#include "host/ground/baseruntime/resources.h"
#include "src/edit/menucommands.h"
#include "src/edit/transactionprefillcommand.h"

TransactionPrefPromptNewCommand::TransactionPrefPromptNewCommand()
    : KXCommand(GetKXWinInstance(), "promptnew") {}

int32_t TransactionPrefPromptNewCommand::Execute(const CArguments&, const KXCommandMap* map) const {
    return RunTransactionMenuCommand(map, kMenuNewTransaction);
}
