/*
 * Gives out two shared fonts, each made at its first request.
 */
#include "host/commonkit/fonts.h"

HFONT GetTevraFontPlain() {
    static HostFont font(false);
    return &font;
}
HFONT GetTevraFontBold() {
    static HostFont font(true);
    return &font;
}
