#pragma once
// Lists of rows among which a person chooses. The form tells how many rows there are (event 18) and draws the
// titles and each row (20), on the desktop's device or on one that only keeps the texts. The list keeps the
// chosen row in the int32_t to which it is bound, -1 for none. A list of transactions (transactionlist.h)
// draws itself.

#include <string>
#include <vector>

#include "host/books/commonkit/drawing.h"
#include "host/screen/screenengine/records.h"

constexpr int16_t kListTitles = 0, kListRow = 1;
struct ListObjDrawTag {
    GDrawDeviceType* device;
    RECT rect;
    int16_t part;
    int64_t row;
    bool erase;    // the background is still to be drawn
    bool content;  // not the lines alone
};

constexpr int32_t kNoListRow = -1;

void DrawListPart(FormObjTag* list, ListObjDrawTag& part);
void FormObjFillBackground(FormObjTag* object, GDrawDeviceType* device, const RECT& rect);

// What stands in the row, or in the titles, from left to right; without the empty ones.
std::vector<std::string> ListTexts(FormObjTag* list, int16_t part, int64_t row = 0);

int32_t ListRowCount(const FormObjTag* list);
// Of each row and the titles: the view's bar takes the rest when there are more rows than fit.
constexpr int32_t kListBarWidth = 10;
int32_t ListRowWidth(const FormObjTag* list);
int32_t ListChosenRow(const FormObjTag* list);
void ScrollList(FormObjTag* list, int32_t top);     // the first row shown
void ChooseListRow(FormObjTag* list, int32_t row);  // the form is not told
void GoToListRow(FormObjTag* list, int32_t row);    // as the arrow keys do, but each row is told at once

// Layout units are pixels at 96 dots per inch, like everything in the engine.
constexpr int16_t FormPosition2PixelH(int16_t units, int = 0) {
    return units;
}
