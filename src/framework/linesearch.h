#pragma once
// Finding a text in the lines of the transaction that a window shows, and going from one match to the next.
// The transaction knows which lines have it; the table marks them.

#include "host/screen/screenengine/formcommand.h"

// "SearchText": what to find, empty to end the search. The strip of commands is told how many lines have it.
class CTransactionFormSearchInTxnTableCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};

// "NextLine": on, or back.
class CTransactionFormSearchPrevNextMatchedLineCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};
