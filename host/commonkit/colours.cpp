/*
 * Turns colour numbers and pen numbers into colours and picks the text colour of a balance. A
 * fixed palette serves the known numbers, and a map shared by the program holds pens made at run
 * time. A pen lookup tries that map first and falls back to the palette, so both kinds of number
 * can be passed to it.
 */
#include "host/commonkit/colours.h"

#include <map>

#include "host/commonkit/moneytext.h"
#include "host/screenengine/formwindow.h"

namespace {

constexpr int16_t kFirstCreatedPen = 1000;

// Swaps red and blue, since a COLORREF has red in its lowest byte: 0xB4232A becomes 0x2A23B4.
constexpr COLORREF Rgb(uint32_t rgb) {
    return (rgb & 0xFF) << 16 | (rgb & 0xFF00) | (rgb >> 16 & 0xFF);
}

const std::map<int32_t, COLORREF>& Palette() {
    static const std::map<int32_t, COLORREF> palette = {
        {kColourWindow, Rgb(0xF4F6F8)},
        {2, Rgb(0xF4F6F8)},
        {kColourForm, Rgb(0xF4F6F8)},
        {kColourText, Rgb(0x1F2933)},
        {kColourError, Rgb(0xB4232A)},
        {kColourHighlightedText, Rgb(0xB4232A)},
        {kColourGroupLines, Rgb(0xC9D2DB)},
        {kColourGroupHeader, Rgb(0x5F6C7B)},
        {kColourLines, Rgb(0xE3E8ED)},
        {kColourList, Rgb(0xFFFFFF)},
        {60, Rgb(0xF7F9FB)},
        {kColourSeparators, Rgb(0xD5DCE3)},
        {kColourFooterText, Rgb(0x1F2933)},
        {81, Rgb(0x1F2933)},
        {82, Rgb(0x1F2933)},
        {83, Rgb(0x1F2933)},
        {kColourEvenRow, Rgb(0xFFFFFF)},
        {kColourOddRow, Rgb(0xF7F9FB)},
    };
    return palette;
}

std::map<int16_t, GlueColorTag>& Pens() {
    static auto* pens = new std::map<int16_t, GlueColorTag>;
    return *pens;
}

}  // namespace

GlueColorTag GlueColorRefToColor(COLORREF colour) {
    // Times 0x101 repeats the byte in both halves: 0xB4 becomes 0xB4B4, and 0xFF reaches the full
    // 0xFFFF. The high byte alone therefore gives the way back without loss.
    auto repeated = [](uint32_t byte) { return uint16_t((byte & 0xFF) * 0x101); };
    return {repeated(colour), repeated(colour >> 8), repeated(colour >> 16)};
}
COLORREF GlueColorToColorRef(const GlueColorTag& colour) {
    return COLORREF(colour.red >> 8 | (colour.green & 0xFF00) | (colour.blue & 0xFF00) << 8);
}

GlueColorTag GetTevraColor(int32_t, int32_t index) {
    auto found = Palette().find(index);
    // A number outside the palette gets the text colour.
    return GlueColorRefToColor(found == Palette().end() ? Palette().at(kColourText) : found->second);
}

int16_t CreateTevraColor(const GlueColorTag& colour, int32_t) {
    // Takes the lowest free number from 1000 up, so a released number is given out again; a holder
    // must not use it after the release.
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

void SetColorForBalance(FormWinTag* window, int16_t object, const BalType& balance) {
    const FormObjTag* field = FormWinGetObjHandle(window, object);
    // Without a field there is no format to judge by, and the normal text colour is used.
    bool isNegative = field && IsShownNegative(balance, field->format);
    SetFormTextColor(window, object, isNegative ? kColourError : kColourText);
}
