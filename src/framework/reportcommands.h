#pragma once
// The transaction journal of what a window shows, as a command of all transaction windows.

#include "host/screen/screenengine/formcommand.h"

class CTxnJournalRptCommand : public FormCommand {
  public:
    CTxnJournalRptCommand();
    using FormCommand::Execute;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};
