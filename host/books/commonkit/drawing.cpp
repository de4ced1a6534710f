/*
 * Creates fonts on the heap and deletes drawing objects.
 */
#include "host/books/commonkit/drawing.h"

HFONT GDrawCreateFont(const LOGFONTA* wanted) {
    return new HostFont(*wanted);
}

namespace {
constexpr int32_t kPlain = 400, kBold = 700;

HFONT FontOfWeight(int32_t weight) {
    LOGFONTA look;
    look.lfWeight = weight;
    return GDrawCreateFont(&look);
}
}  // namespace

HFONT GetTevraFontPlain() {
    // Made on the first call and kept for the whole run, so that all callers share one handle.
    static const HFONT font = FontOfWeight(kPlain);
    return font;
}
HFONT GetTevraFontBold() {
    static const HFONT font = FontOfWeight(kBold);
    return font;
}

bool DeleteObject(HGDIOBJ object) {
    delete object;
    return object != nullptr;
}
