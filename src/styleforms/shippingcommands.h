#pragma once
// What shipping programs ask of ours when a parcel is on its way.

#include "host/screen/commandshell/command.h"

// Puts packages and charge into the form in front, or into the sales order of the given number.
class PasteToFormShippingCommand : public KXCommand {
  public:
    explicit PasteToFormShippingCommand(const char* command) : KXCommand(command, "", "") {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;
    bool IsExecutableFromModalState(const CArguments&, const KXCommandMap*) const override { return true; }
};

// Tells the customer by e-mail.
class SendMailShippingCommand : public KXCommand {
  public:
    explicit SendMailShippingCommand(const char* command) : KXCommand(command, "", "") {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;
};
