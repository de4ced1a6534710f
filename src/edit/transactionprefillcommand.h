#pragma once
// Commands of the front window that run an entry of its transaction menu by name.

#include "host/screen/commandshell/command.h"

class TransactionPrefillCommand : public KXChainCommand {
  public:
    using KXChainCommand::KXChainCommand;
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;
    virtual int16_t GetMenuCommand() const { return 0; }
};

class TransactionPrefReconcileCommand : public TransactionPrefillCommand {
  public:
    TransactionPrefReconcileCommand() : TransactionPrefillCommand("kxw:reconcile") {}
    int16_t GetMenuCommand() const override;
};

// Runs the entry for the map's window, else for the front window. kErrFailure: that shows no transaction.
int32_t RunTransactionMenuCommand(const KXCommandMap* map, int16_t menuCommand);

void AddTransactionContextCommands(KXCommandMap* map);
