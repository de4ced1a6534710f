/*
 * Passes texts and beeps to the functions set in one shared contact; where none is set, a text is
 * just logged and a beep is dropped.
 */
#include "host/commonkit/usercontact.h"

#include "host/baseruntime/ops.h"

UserContact& GetUserContact() {
    static UserContact contact;
    return contact;
}

void TellUser(const char* text) {
    KX_LOG(4, 5)("Told the user: %s", text);
    if (GetUserContact().tell) GetUserContact().tell(text);
}

void KXeep(int32_t kind) {
    if (GetUserContact().beep) GetUserContact().beep(kind);
}
