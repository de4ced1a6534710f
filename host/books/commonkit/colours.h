#pragma once
// The colours that windows name by number. The desktop view takes them from here too, so that a window has
// one look.

#include <cstdint>

#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

struct FormWinTag;

struct GlueColorTag {
    uint16_t red = 0, green = 0, blue = 0;  // the eight bits of a COLORREF, repeated
};
GlueColorTag GlueColorRefToColor(COLORREF colour);
COLORREF GlueColorToColorRef(const GlueColorTag& colour);

// Entries of the palette; some numbers stand for the same colour.
enum TevraColour : int16_t {
    kColourLookOwn = -1,
    kColourWindow = -3,
    kColourError = 5,
    kColourForm = 12,
    kColourText = 13,
    kColourHighlightedText = 15,
    kColourGroupLines = 21,
    kColourGroupHeader = 22,
    kColourLines = 27,
    kColourList = 41,
    kColourSeparators = 62,
    kColourFooterText = 68,
    kColourEvenRow = 91,
    kColourOddRow = 92,
    kColourTicked = 93,
};
GlueColorTag GetTevraColor(int32_t palette, int32_t index);

// A pen outside the palette, for GDrawDeviceType::SetFG.
int16_t CreateTevraColor(const GlueColorTag& colour, int32_t mono);
void ReleaseTevraPen(int16_t pen);
GlueColorTag GetPenColour(int16_t pen);        // of a created pen or of the palette
int16_t GetPenOf(const GlueColorTag& colour);  // always the same for a colour; never released
