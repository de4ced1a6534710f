#pragma once
// The transaction journal of what a window shows, as a command of all transaction windows.

#include "host/screen/screenengine/formcommand.h"

class CTxnJournalRptCommand : public FormCommand {
  public:
    CTxnJournalRptCommand();
    using FormCommand::Execute;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};

// The same for windows whose reference value is their edit record.
class CTxnJournalRptCommand4OldForms : public FormCommand {
  public:
    CTxnJournalRptCommand4OldForms();
    using FormCommand::Execute;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};

enum JournalCommandKind : int32_t { kJournalOfForm = 0, kJournalOfEditRecord = 1 };
bool AddTxnJournalReportCommand(FormWinTag* window, KXCommandMap* commands, int32_t kind);
