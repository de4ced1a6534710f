#pragma once
// Commands of transaction windows that open reports. They stand apart because windows without a form object
// add the transaction journal too.

#include "host/screen/screenengine/formcommand.h"

enum JournalCommandKind : int32_t {
    kJournalOfForm = 0,
    kJournalOfEditRecord = 1,  // of a window whose reference value is its edit record
};
bool AddTxnJournalReportCommand(FormWinTag* window, KXCommandMap* commands, int32_t kind);

class CTxnJournalRptCommand : public FormCommand {
  public:
    CTxnJournalRptCommand();
    using FormCommand::Execute;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};

class CTxnJournalRptCommand4OldForms : public FormCommand {
  public:
    CTxnJournalRptCommand4OldForms();
    using FormCommand::Execute;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};
