#pragma once
// A link in a window that leads to a topic of the help.

#include "host/screen/screenengine/records.h"

// Answers kFormLinkTexts.
inline int64_t LinkToHelp(int64_t link, const char* topic) {
    reinterpret_cast<LinkMsgTag*>(link)->command = Util::TString("kxw:kxhelp?action=show&hapid=") + topic;
    return 1;
}
