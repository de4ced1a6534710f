#include "host/screen/screenengine/listobject.h"

#include <algorithm>

#include "host/books/commonkit/palette.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/transactionlist.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr int64_t kByClick = 1, kByKey = 0x10000;

// Keeps the texts that are drawn on it.
struct TextDevice : GDrawDeviceType {
    std::vector<std::string> texts;

    int16_t SetFG(int16_t pen) override { return pen; }
    void MoveTo(int32_t, int32_t) override {}
    void LineTo(int32_t, int32_t) override {}
    void DottedLine(int32_t, int32_t, int32_t, int32_t, const GlueColorTag&) override {}
    void DrawBitmap(const RECT&, HBITMAP, int32_t, int32_t) override {}
    void Erase(const RECT&) override {}
    void FillRect(const RECT&) override {}
    void FrameRoundRect(const RECT&, double) override {}
    void Tick(const RECT&, bool isOn) override {
        if (isOn) texts.push_back("✓");
    }
    void TextInBox(const RECT&, const char* text, int16_t) override {
        if (*text) texts.push_back(text);
    }
};

void Choose(FormObjTag* list, int32_t row) {
    list->list->currentIndex = row;
    if (list->list->transactions) FOTxlChoose(list->list->transactions, row);
    if (list->value && list->value->IsBound()) list->value->Store(FieldValue::Of(row), {});
    GetEngineView().ObjectChanged(list);
}

// The form hears of the choice; a row that it ticked, or another choice, changes what the list shows.
void TellChoice(FormObjTag* list, int32_t before, int64_t how) {
    const int32_t row = ListChosenRow(list);
    const bool isToggled = SendEvent(list, kFormListRowClick, row, how) != 0;
    if (isToggled || row != before) SendEvent(list, kFormDataChanged);
    GetEngineView().ObjectChanged(list);
}

int32_t RowsOnPage(const FormObjTag* list) {
    const int32_t height = list->rect.bottom - list->rect.top - kTableHeaderHeight;
    return std::max(list->list->shown ? list->list->shown : height / kTableRowHeight, 1);
}

struct StepKey {
    int16_t key;
    int32_t (*rows)(const FormObjTag* list);
};
constexpr StepKey kStepKeys[] = {
    {kKeyUp, [](const FormObjTag*) { return -1; }},
    {kKeyDown, [](const FormObjTag*) { return 1; }},
    {kKeyPageUp, [](const FormObjTag* list) { return -RowsOnPage(list); }},
    {kKeyPageDown, [](const FormObjTag* list) { return RowsOnPage(list); }},
    {kKeyHome, [](const FormObjTag* list) { return -ListRowCount(list); }},
    {kKeyEnd, [](const FormObjTag* list) { return ListRowCount(list); }},
};

}  // namespace

int32_t ListRowWidth(const FormObjTag* list) {
    const int32_t width = list->rect.right - list->rect.left;
    return ListRowCount(list) > RowsOnPage(list) ? width - kListBarWidth : width;
}

int32_t ListRowCount(const FormObjTag* list) {
    return list->list->count;
}
int32_t ListChosenRow(const FormObjTag* list) {
    return list->list->currentIndex;
}

// A chosen transaction stays chosen when others come before it or leave.
void CountListRows(FormObjTag* list) {
    FOTxlTag* transactions = list->list->transactions;
    list->list->count =
        transactions ? FOTxlGetObjectRows(transactions) : int32_t(SendEvent(list, kFormListCount));
    const bool isBound = list->value && list->value->IsBound();
    int32_t chosen = transactions ? FOTxlGetChosenObjectRow(transactions) : kNoListRow;
    if (chosen == kNoListRow) chosen = isBound ? list->value->GetNumber() : ListChosenRow(list);
    Choose(list, std::clamp(chosen, kNoListRow, ListRowCount(list) - 1));
}

void ReadListRows(FormObjTag* list) {
    SendEvent(list, kFormListFill);
    CountListRows(list);
}

void DrawListPart(FormObjTag* list, ListObjDrawTag& part) {
    if (FOTxlTag* transactions = list->list->transactions) {
        FOTxlDraw(transactions, part);
    } else {
        SendEvent(list, kFormListDraw, int64_t(&part));
    }
}

void FormObjFillBackground(FormObjTag*, GDrawDeviceType* device, const RECT& rect) {
    device->Erase(rect);
}

std::vector<std::string> ListTexts(FormObjTag* list, int16_t part, int64_t row) {
    TextDevice device;
    const RECT room{0, 0, list->rect.right - list->rect.left, kTableRowHeight};
    ListObjDrawTag request{&device, room, part, row, false, true};
    DrawListPart(list, request);
    return device.texts;
}

void ClickListRow(FormObjTag* list, int32_t row) {
    if (row < 0 || row >= ListRowCount(list)) return;
    WindowAtWork atWork(list->manager->window);
    const int32_t before = ListChosenRow(list);
    Choose(list, row);
    TellChoice(list, before, kByClick);
}

bool KeyInList(FormObjTag* list, int16_t key) {
    if (key == kKeyEnter) return OpenListRow(list, true);
    auto step = std::ranges::find(kStepKeys, key, &StepKey::key);
    if (step == std::end(kStepKeys) || ListRowCount(list) == 0) return false;
    WindowAtWork atWork(list->manager->window);
    const int32_t before = ListChosenRow(list);
    const int32_t row = std::clamp(before + step->rows(list), 0, ListRowCount(list) - 1);
    if (row == before) return true;
    Choose(list, row);
    if (!list->list->transactions) TellChoice(list, before, kByKey);
    return true;
}

// Transactions know no key: they would tick the row.
void GoToListRow(FormObjTag* list, int32_t row) {
    WindowAtWork atWork(list->manager->window);
    const int32_t before = ListChosenRow(list);
    if (row == before) return;
    Choose(list, row);
    list->list->transactions ? void(SendEvent(list, kFormDataChanged)) : TellChoice(list, before, kByKey);
}

void ScrollList(FormObjTag* list, int32_t top) {
    list->list->top = std::max(top, 0);
    GetEngineView().ObjectChanged(list);
}

void ChooseListRow(FormObjTag* list, int32_t row) {
    Choose(list, row);
}
