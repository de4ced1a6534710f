#pragma once
// Fonts that a form gives to an object in place of the look's own. Face and size are the look's; the form
// says what stands out.

#include "host/base/system.h"

struct HostFont : HostGdiObject {
    explicit HostFont(bool bold) : isBold(bold) {}
    const bool isBold;
};

// Never deleted by callers.
HFONT GetTevraFontPlain();
HFONT GetTevraFontBold();
