#pragma once
// What a form paints on: the engine hands one over with the form's background and with the cells of lists.
// Lengths are pixels at 96 dots per inch, from the window's upper left corner.

#include <cstdint>

#include "host/books/commonkit/colours.h"
#include "host/ground/base/system.h"

class GDrawDeviceType {
  public:
    virtual ~GDrawDeviceType() = default;

    virtual int16_t SetFG(int16_t pen) = 0;  // palette index or created pen; answers the one before
    virtual void MoveTo(int32_t x, int32_t y) = 0;
    virtual void LineTo(int32_t x, int32_t y) = 0;
    virtual void DottedLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2, const GlueColorTag& colour) = 0;
    virtual void DrawBitmap(const RECT& place, HBITMAP bitmap, int32_t zero, int32_t zero2) = 0;

    // In the foreground colour, but Erase, which brings the background back.
    virtual void Erase(const RECT& place) = 0;
    virtual void FillRect(const RECT& place) = 0;
    virtual void FrameRoundRect(const RECT& place, double radius) = 0;
    virtual void SetBold(bool) {}            // of the texts from now on
    virtual void Tick(const RECT&, bool) {}  // a check box at the left of that place
    virtual void TextInBox(const RECT& place, const char* text,
                           int16_t justification) = 0;  // 1 left, 2 right
};

// What is left of a rectangle when every edge moves inwards.
inline RECT Shrunk(const RECT& rect, int32_t by) {
    return {rect.left + by, rect.top + by, rect.right - by, rect.bottom - by};
}

// A picture of the module, from its resources; null when missing. The highest byte of a pixel tells how much
// shines through: 0 nothing, 255 all.
HBITMAP LoadImageA(HINSTANCE module, int32_t id);

struct LOGFONTA {
    int32_t lfHeight = 0;  // of the letters in pixels, negative
    int32_t lfWeight = 400;
    int32_t lfEscapement = 0;  // tenths of a degree by which the text rises
    char lfFaceName[32] = "";
};
struct HostFont : HostGdiObject {
    explicit HostFont(const LOGFONTA& wanted) : look(wanted) {}
    const LOGFONTA look;
};
HFONT GDrawCreateFont(const LOGFONTA* wanted);
// Of the form's texts; never deleted by callers.
HFONT GetTevraFontPlain();
HFONT GetTevraFontBold();
int32_t GetFontHeight(HFONT font);  // of a line
// How much of the text, in bytes, fits into the width.
int32_t TextExtentConsideringFont(HFONT font, const char* text, int32_t width);
// The point is where the first line begins, above its letters.
void DrawTextInBitmap(HBITMAP bitmap, int32_t x, int32_t y, const char* text, HFONT font, COLORREF colour);

bool DeleteObject(HGDIOBJ object);  // a picture or a font; null allowed
