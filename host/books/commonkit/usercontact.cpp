/*
 * Passes messages and beeps on through one shared table of functions, skipping entries that are
 * null.
 */
#include "host/books/commonkit/usercontact.h"

#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"

UserContact& GetUserContact() {
    // Made at the first call, so it is ready even for code that runs before main.
    static UserContact contact;
    return contact;
}

Util::TString GetUserText(UserText entry) {
    constexpr int16_t kList = 2070;
    Util::TString text;
    Util::GetResourceManager()->LoadString(GetKXWinInstance(), kList, entry, text);
    return text;
}

void TellUser(const char* text) {
    KX_LOG(4, 5)("Told the user: %s", text);
    if (GetUserContact().tell) GetUserContact().tell(text);
}

void KXeep(int32_t kind) {
    if (GetUserContact().beep) GetUserContact().beep(kind);
}
