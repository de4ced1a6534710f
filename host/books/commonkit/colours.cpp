/*
 * Looks up colours by palette index or pen number and converts between COLORREF and GlueColorTag,
 * which has 16 bits a channel. Created pens count from 1000 and stay in one shared map until
 * released; a number that isn't there is looked up in the palette. An index unknown to the palette
 * gets the text colour.
 */
#include "host/books/commonkit/colours.h"

#include <map>

#include "host/books/commonkit/palette.h"

namespace {

constexpr int16_t kFirstCreatedPen = 1000;

constexpr COLORREF ColorRef(uint32_t argb) {
    // Red and blue change places and the top byte is dropped: 0xFF112233 becomes 0x332211.
    return (argb & 0xFF) << 16 | (argb & 0xFF00) | (argb >> 16 & 0xFF);
}

const std::map<int32_t, uint32_t>& Palette() {
    static const std::map<int32_t, uint32_t> palette = {
        {kColourWindow, Look::kGround},
        {2, Look::kGround},
        {kColourForm, Look::kGround},
        {kColourText, Look::kText},
        {kColourError, Look::kAlarm},
        {kColourHighlightedText, Look::kAlarm},
        {kColourGroupLines, Look::kPanelLine},
        {kColourGroupHeader, Look::kLabel},
        {kColourLines, Look::kGridLine},
        {kColourList, Look::kPaper},
        {60, Look::kOddRow},
        {kColourSeparators, Look::kPanelLine},
        {kColourFooterText, Look::kText},
        {81, Look::kLabel},
        {82, Look::kText},
        {83, Look::kLabel},
        {kColourEvenRow, Look::kPaper},
        {kColourOddRow, Look::kOddRow},
        {kColourTicked, Look::kDone},
    };
    return palette;
}

std::map<int16_t, GlueColorTag>& Pens() {
    // Never deleted, so that the map still stands for objects destroyed at the program's end.
    static auto* pens = new std::map<int16_t, GlueColorTag>;
    return *pens;
}

}  // namespace

GlueColorTag GlueColorRefToColor(COLORREF colour) {
    // Times 0x101 repeats the byte: 0xFF becomes 0xFFFF. GlueColorToColorRef keeps the high byte,
    // so the way there and back gives the same colour.
    auto repeated = [](uint32_t byte) { return uint16_t((byte & 0xFF) * 0x101); };
    return {repeated(colour), repeated(colour >> 8), repeated(colour >> 16)};
}
COLORREF GlueColorToColorRef(const GlueColorTag& colour) {
    return COLORREF(colour.red >> 8 | (colour.green & 0xFF00) | (colour.blue & 0xFF00) << 8);
}

GlueColorTag GetTevraColor(int32_t, int32_t index) {
    auto found = Palette().find(index);
    return GlueColorRefToColor(ColorRef(found == Palette().end() ? Look::kText : found->second));
}

int16_t CreateTevraColor(const GlueColorTag& colour, int32_t) {
    // The lowest free number is taken, so a released one is given out again.
    int16_t pen = kFirstCreatedPen;
    while (Pens().count(pen)) ++pen;
    Pens()[pen] = colour;
    return pen;
}
void ReleaseTevraPen(int16_t pen) {
    Pens().erase(pen);
}
GlueColorTag GetPenColour(int16_t pen) {
    auto found = Pens().find(pen);
    return found == Pens().end() ? GetTevraColor(0, pen) : found->second;
}
int16_t GetPenOf(const GlueColorTag& colour) {
    static std::map<COLORREF, int16_t> known;
    // Colours that differ only in their low bytes share a pen. A pen from here must not be
    // released: this map would go on giving out its number, which could by then belong to another
    // colour.
    auto [pen, isNew] = known.try_emplace(GlueColorToColorRef(colour));
    if (isNew) pen->second = CreateTevraColor(colour, 0);
    return pen->second;
}
