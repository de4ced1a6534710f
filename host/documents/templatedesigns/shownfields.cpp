/*
 * Fits a window to its template: ShowFields sets titles and visibility, MakeRoomForColumns widens
 * the window for the columns that show, and ArrangeFields closes the gaps that hidden fields leave
 * and moves the table of lines up or down. ShowFields has to come first, since the other two go by
 * what is visible. Each object has a layoutRect, from which the intended distances and rows are
 * read, and a rect, which is where it stands now.
 */
#include "host/documents/templatedesigns/shownfields.h"

#include <algorithm>

#include "host/documents/templatedesigns/formnumbers.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/screentext.h"

namespace {

FormNumbers NumbersOf(const FormWinTag* window) {
    return FormNumbers::OfLayout(window->layout);
}
// Takes a usual number and finds the object under the number that this layout gives it. The result
// is null where the layout has none, so callers check it.
FormObjTag* UsualObject(FormWinTag* window, int16_t usual) {
    return FormWinGetObjHandle(window, NumbersOf(window).Own(usual));
}
TevraTableTag* LineTableOf(FormWinTag* window) {
    return FormWinGetObjRefHandle(window, NumbersOf(window).Own(kUsualLineTable));
}

// --- Which show ---

void Show(FormObjTag* object, bool isShown) {
    isShown ? FormObjShow(object) : FormObjHide(object);
}

// The layout's own text may mark a key, which stays as long as the words are the same.
void SetTitle(FormObjTag* label, const char* title) {
    if (!label || ScreenText::IsSame(label->title.c_str(), title)) return;
    // The message carries the text as a number, so the procedure must be given a pointer that is
    // valid during the call.
    label->procedure(label, kObjMsgSetText, reinterpret_cast<int64_t>(title), 0);
}

// There numbers begin with 0, which elsewhere is that of what has none.
FormObjTag* FooterObject(const TevraTableTag* table, int16_t id) {
    if (!table || !table->footer) return nullptr;
    const auto found = std::ranges::find_if(table->footer->objects, [id](const auto& object) {
        return object->id == id && object->look->Find("id");
    });
    return found == table->footer->objects.end() ? nullptr : found->get();
}

// Label and value are looked for in the same place, the footer of the table or the window itself,
// and are shown or hidden together. Only the label takes the title.
void ShowField(FormWinTag* window, TevraTableTag* table, const FormField& field) {
    auto find = [&](int16_t id) {
        return field.IsInFooter() ? FooterObject(table, id) : FormWinGetObjHandle(window, id);
    };
    FormObjTag* label = find(field.GetScreenFieldID());
    SetTitle(label, field.GetTitle());
    Show(label, field.IsOnScreen());
    Show(find(field.GetValueFieldID()), field.IsOnScreen());
}

// A window with columns of its own has them in its own order.
void ShowColumns(TevraTableTag* table, const FormFieldManager& fields, bool keepsOrder) {
    for (int16_t position = 0; const FormField& column : fields.columns) {
        const int16_t id = column.GetScreenFieldID();
        // The template alone isn't enough: a column that isn't in use stays hidden even if the
        // template shows it.
        const bool isShown = column.IsOnScreen() && IsColumnUsed(column.GetUsualColumn());
        // Hidden columns take a position as well, so three columns get 0, 1 and 2 even if the
        // second is hidden.
        if (!keepsOrder) TableSetColumnPosition(table, id, position++);
        // An empty title leaves the one that the column has.
        if (*column.GetTitle()) TableSetColumnTitle(table, id, column.GetTitle(), 0);
        isShown ? TableShowColumn(table, id, 0) : TableHideColumn(table, id, 0);
    }
}

// --- Where they stand ---

constexpr int32_t kGap = 10, kRowGap = 8, kAboveLines = 7, kBelowAddresses = 2;
constexpr int16_t kFirstInRow[] = {627, 629, 631, 633};  // labels, of which a layout has some
constexpr int16_t kTaxCodeLabel = 698, kTaxCode = 660, kHeadingOfLines = 640;

struct Pair {
    FormObjTag *label, *value;
};

int32_t WidthOf(const RECT& rect) {
    return rect.right - rect.left;
}
// Moves without changing the size, and does nothing if the object is already there.
void MoveTo(FormObjTag* object, int32_t left, int32_t top) {
    const RECT& at = object->rect;
    if (at.left == left && at.top == top) return;
    FormObjPosition(object, {left, top, left + WidthOf(at), top + at.bottom - at.top});
}

// In the template's order, and the tax code, which is the company's affair, at the end.
std::vector<Pair> FieldsInRow(FormWinTag* window, const FormFieldManager& fields, int32_t top) {
    std::vector<Pair> row;
    auto add = [&](int16_t label, int16_t value) {
        const Pair pair{FormWinGetObjHandle(window, label), FormWinGetObjHandle(window, value)};
        // Only fields whose label stands in this row of the layout take part. A field that the
        // template shows elsewhere stays where it is, and a hidden one takes no room.
        if (pair.label && pair.value && pair.value->IsShown() && pair.label->layoutRect.top == top)
            row.push_back(pair);
    };
    for (const FormField& field : fields.fields) {
        if (!field.IsInFooter()) add(field.GetScreenFieldID(), field.GetValueFieldID());
    }
    add(NumbersOf(window).Own(kTaxCodeLabel), NumbersOf(window).Own(kTaxCode));
    return row;
}

// It ends before its neighbour in the row, or has that one's room while it is hidden.
void ReachTo(const FormObjTag* neighbour, FormObjTag* object) {
    if (!neighbour || !object || neighbour->layoutRect.top != object->layoutRect.top) return;
    const int32_t gap = neighbour->layoutRect.left - object->layoutRect.right;
    RECT room = object->rect;
    // The gap comes from the layout, the place from the present. With a gap of 10 and the
    // neighbour now at 350, the object ends at 340; if the neighbour is hidden, it ends where that
    // one would.
    room.right = neighbour->IsShown() ? neighbour->rect.left - gap : neighbour->rect.right;
    if (object->rect.right != room.right) FormObjPosition(object, room);
}

void CloseHead(FormWinTag* window) {
    constexpr int16_t kName = 603, kPriceLevelAbove = 790, kClassLabel = 606, kClass = 607, kBillTo = 615,
                      kShipTo = 622;
    ReachTo(UsualObject(window, kClass), UsualObject(window, kName));
    // The price level is looked up by its number as it is, without translation.
    ReachTo(UsualObject(window, kClassLabel), FormWinGetObjHandle(window, kPriceLevelAbove));
    ReachTo(UsualObject(window, kShipTo), UsualObject(window, kBillTo));
}

// Its place in the layout tells where the row begins, even if the field itself is hidden.
const FormObjTag* FirstInRow(FormWinTag* window) {
    for (int16_t usual : kFirstInRow) {
        if (const FormObjTag* label = UsualObject(window, usual)) return label;
    }
    return nullptr;
}

}  // namespace

void ShowFields(FormWinTag* window, const FormFieldManager& fields) {
    TevraTableTag* table = LineTableOf(window);
    for (const FormField& field : fields.fields) ShowField(window, table, field);
    if (table) ShowColumns(table, fields, NumbersOf(window).Columns().AreOwn());
}

void MakeRoomForColumns(FormWinTag* window) {
    constexpr int32_t kReadable = 220, kWidest = 1180;
    const TevraTableTag* table = LineTableOf(window);
    if (!table) return;
    int32_t needed = 0;
    for (const TevraTableFieldType& column : table->fields) {
        // A column that stretches counts with a readable width instead of its present one, which
        // depends on the room it was given.
        if (column.visible) needed += column.stretches ? kReadable : column.width;
    }
    FormMgrTag* manager = window->manager;
    const int32_t lack = needed - WidthOf(table->object->rect);
    // A table of 800 that needs 900 makes a window of 1000 grow to 1100. Beyond the cap the
    // columns have to do with less.
    if (lack > 0) FormMgrSize(manager, std::min(manager->width + lack, kWidest), manager->height);
}

void ArrangeFields(FormWinTag* window, const FormFieldManager& fields) {
    CloseHead(window);
    const FormObjTag* first = FirstInRow(window);
    FormObjTag* table = UsualObject(window, kUsualLineTable);
    if (!first || !table) return;
    const RECT start = first->layoutRect;
    // The bottom starts just above the row, for the case that no field shows: with a top of 100 it
    // is 98, and what follows goes to 105.
    int32_t left = start.left, top = start.top + MovedDown(*first), bottom = top - kBelowAddresses;
    for (const Pair& pair : FieldsInRow(window, fields, start.top)) {
        // Taken from the layout, so it stays right when the fields have been moved before.
        const int32_t toValue = pair.value->layoutRect.top - pair.label->layoutRect.top;
        // A field that would pass the table's right edge begins a new row: at 300 with a width of
        // 120 it doesn't fit before 400. The first in a row stays even if it is too wide, as
        // another row would give it no more room.
        if (left > start.left && left + WidthOf(pair.value->rect) > table->rect.right) {
            left = start.left;
            top = bottom + kRowGap;
        }
        MoveTo(pair.label, left, top);
        MoveTo(pair.value, left, top + toValue);
        left += WidthOf(pair.value->rect) + kGap;
        // Read after the move, so that the next row and the table go by where the value stands
        // now.
        bottom = pair.value->rect.bottom;
    }
    top = bottom + kAboveLines;
    if (FormObjTag* heading = UsualObject(window, kHeadingOfLines)) {
        MoveTo(heading, heading->rect.left, top);
        // The table keeps the distance from its heading that the layout gives it.
        top += table->layoutRect.top - heading->layoutRect.top;
    }
    RECT room = table->rect;
    if (room.top == top) return;
    // Only the upper edge moves. The lower one stays, so the lines gain or lose the height that
    // the fields give up or take.
    room.top = top;
    FormObjPosition(table, room);
}
