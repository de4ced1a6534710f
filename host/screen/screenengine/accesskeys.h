#pragma once
// Alt and a letter leads to one place. Layouts, strips and forms wish for their letters with "&" and know
// nothing of each other, so the wishes are settled for the window as it stands: the main menus and the form
// keep theirs, then the ways to save, then the strip and the fields in their order, then what changes
// something when it is pressed; whoever loses his letter gets a free one of his title, or none.

#include "host/screen/screenengine/records.h"

void SettleAccessKeys(FormWinTag* window);                       // before they are shown or looked for
void GiveAccessKeys(const std::vector<Util::TString*>& titles);  // of a menu: to each, as far as they reach
char AccessKeyOf(const char* title);                             // in upper case; 0: none
