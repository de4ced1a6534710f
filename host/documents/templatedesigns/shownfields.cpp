#include "host/documents/templatedesigns/shownfields.h"

#include <algorithm>

#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/screentext.h"

namespace {

constexpr int16_t kLineTable = 641;

// --- Which show ---

void Show(FormObjTag* object, bool isShown) {
    isShown ? FormObjShow(object) : FormObjHide(object);
}

// The layout's own text may mark a key, which stays as long as the words are the same.
void SetTitle(FormObjTag* label, const char* title) {
    if (!label || ScreenText::IsSame(label->title.c_str(), title)) return;
    label->procedure(label, kObjMsgSetText, reinterpret_cast<int64_t>(title), 0);
}

void ShowField(FormWinTag* window, TevraTableTag* table, const FormField& field) {
    FormMgrTag* footer = table ? table->footer : nullptr;
    auto find = [&](int16_t id) {
        return field.IsInFooter() ? FormMgrGetObjHandle(footer, id) : FormWinGetObjHandle(window, id);
    };
    FormObjTag* label = find(field.GetScreenFieldID());
    SetTitle(label, field.GetTitle());
    Show(label, field.IsOnScreen());
    Show(find(field.GetValueFieldID()), field.IsOnScreen());
}

void ShowColumns(TevraTableTag* table, const FormFieldManager& fields) {
    for (int16_t position = 0; const FormField& column : fields.columns) {
        const int16_t id = column.GetScreenFieldID();
        const bool isShown = column.IsOnScreen() && IsColumnUsed(id);
        TableSetColumnPosition(table, id, position++);
        if (*column.GetTitle()) TableSetColumnTitle(table, id, column.GetTitle(), 0);
        isShown ? TableShowColumn(table, id, 0) : TableHideColumn(table, id, 0);
    }
}

// --- Where they stand ---

constexpr int32_t kGap = 10, kRowGap = 8, kAboveLines = 12;
constexpr int16_t kFirstInRow = 627, kTaxCodeLabel = 698, kTaxCode = 660;

struct Pair {
    FormObjTag *label, *value;
};

int32_t WidthOf(const RECT& rect) {
    return rect.right - rect.left;
}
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
        if (pair.label && pair.value && pair.value->IsShown() && pair.label->layoutRect.top == top)
            row.push_back(pair);
    };
    for (const FormField& field : fields.fields) {
        if (!field.IsInFooter()) add(field.GetScreenFieldID(), field.GetValueFieldID());
    }
    add(kTaxCodeLabel, kTaxCode);
    return row;
}

}  // namespace

void ShowFields(FormWinTag* window, const FormFieldManager& fields) {
    TevraTableTag* table = FormWinGetObjRefHandle(window, kLineTable);
    for (const FormField& field : fields.fields) ShowField(window, table, field);
    if (table) ShowColumns(table, fields);
}

void MakeRoomForColumns(FormWinTag* window) {
    constexpr int32_t kReadable = 220, kWidest = 1180;
    const TevraTableTag* table = FormWinGetObjRefHandle(window, kLineTable);
    if (!table) return;
    int32_t needed = 0;
    for (const TevraTableFieldType& column : table->fields) {
        if (column.visible) needed += column.stretches ? kReadable : column.width;
    }
    FormMgrTag* manager = window->manager;
    const int32_t lack = needed - WidthOf(table->object->rect);
    if (lack > 0) FormMgrSize(manager, std::min(manager->width + lack, kWidest), manager->height);
}

void ArrangeFields(FormWinTag* window, const FormFieldManager& fields) {
    const FormObjTag* first = FormWinGetObjHandle(window, kFirstInRow);
    FormObjTag* table = FormWinGetObjHandle(window, kLineTable);
    if (!first || !table) return;
    const RECT start = first->layoutRect;
    int32_t left = start.left, top = start.top, bottom = start.top - kAboveLines;
    for (const Pair& pair : FieldsInRow(window, fields, start.top)) {
        const int32_t toValue = pair.value->layoutRect.top - pair.label->layoutRect.top;
        if (left > start.left && left + WidthOf(pair.value->rect) > table->rect.right) {
            left = start.left;
            top = bottom + kRowGap;
        }
        MoveTo(pair.label, left, top);
        MoveTo(pair.value, left, top + toValue);
        left += WidthOf(pair.value->rect) + kGap;
        bottom = pair.value->rect.bottom;
    }
    RECT room = table->rect;
    if (room.top == bottom + kAboveLines) return;
    room.top = bottom + kAboveLines;
    FormObjPosition(table, room);
}
