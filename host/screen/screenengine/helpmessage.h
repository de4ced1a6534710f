#pragma once
// A message with named actions, one of which is Help.

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/messages.h"

constexpr int32_t kActionShowHelp = 53;  // the number of that button in the message's resource

inline int32_t KXActionMessageWithHelpO(int unused, const Util::SourceContext& source, HINSTANCE host,
                                        int32_t message, const char* helpTopic, const ActMsgText* texts,
                                        bool last) {
    const int32_t action = KXActionMessageO(unused, source, host, message, texts, last);
    if (action == kActionShowHelp)
        ExecuteCommand((Util::TString("kxw:kxhelp?action=show&hapid=") + helpTopic).c_str());
    return action;
}
