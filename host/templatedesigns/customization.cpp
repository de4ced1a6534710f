/*
 * Returns a failure after the message, whichever process the caller names.
 */
#include "host/templatedesigns/customization.h"

#include "host/hostresources/hosttexts.h"
#include "host/screenengine/messages.h"

Util::Status FormsCustomizationProcess(const char*, FormWinTag*) {
    KXInfoMsgO(0, KX_HERE, kInfoNoTemplates);
    return Util::Status(kErrFailure);
}
