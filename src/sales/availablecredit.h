#pragma once
// Asks what is to become of the credit that is left on a credit memo, and does that. With "IS_OTM" among its
// arguments it is a message that the user can switch off.

#include "host/screen/screenengine/formcommand.h"

enum AvailableCreditAction : int32_t { kRetainCredit = 0, kGiveRefund = 1, kApplyToInvoice = 2 };

class AvailableCreditCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};
