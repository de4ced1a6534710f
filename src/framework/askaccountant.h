#pragma once
// Asks the company's accountant about the transaction in a window, or the client when an accountant works in
// his file. What the question is about goes along as text: kind, number, date, names, amount.

#include "host/screen/screenengine/formcommand.h"

class CTransaction;

class CTransactionFormAMCClientAskTxn : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};

class CTransactionFormAMCAccntAskTxn : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};

// Records what the window shows first. Empty: nobody is asked, and the user knows why.
Util::TString SaveAndReturnPostData(FormWinTag* window);
Util::TString BuildPostData(CTransaction* transaction);
