#pragma once
// "promptnew": a new transaction of the kind that the front window shows.

#include "host/screen/commandshell/command.h"

class TransactionPrefPromptNewCommand : public KXCommand {
  public:
    TransactionPrefPromptNewCommand();
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;
};
