#include "host/screen/screenengine/view.h"

#include <algorithm>
#include <utility>

#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablerows.h"

namespace {

class SilentView : public EngineView {
  public:
    void WindowOpened(FormWinTag*) override {}
    void WindowGone(FormWinTag*) override {}
    void WindowChanged(FormWinTag*) override {}
    void ObjectChanged(FormObjTag*) override {}
    void TableChanged(TevraTableTag*, int64_t) override {}
    void MessageBoxOpened(OpenMessageBox*) override {}
    void MessageBoxGone(OpenMessageBox*) override {}
};

EngineView* g_view = nullptr;
std::vector<OpenMessageBox*> g_boxes;  // the last one is in front
uint64_t g_boxesShown = 0, g_warnings = 0;
std::vector<std::function<void()>> g_waiting;

}  // namespace

void SetEngineView(EngineView* view) {
    g_view = view;
}
EngineView& GetEngineView() {
    static SilentView silent;
    return g_view ? *g_view : silent;
}

std::vector<FormWinTag*> OpenFormWindows() {
    std::vector<FormWinTag*> windows;
    for (HWND handle : AllWindowsFrontToBack()) {
        if (FormWinTag* window = FormWinHandleFromWindow(handle)) windows.push_back(window);
    }
    return windows;
}

FormWinTag* FrontFormWindow() {
    std::vector<FormWinTag*> windows = OpenFormWindows();
    auto front = std::find_if(windows.begin(), windows.end(),
                              [](const FormWinTag* window) { return !window->IsHidden(); });
    return front == windows.end() ? nullptr : *front;
}

// An answer other than 1 discards whatever was written to the buffer.
static Util::TString HintOfCell(FormObjTag* cell) {
    char hint[1024] = "";
    const bool isGiven = Send(cell->table, kTableHint, reinterpret_cast<int64_t>(hint), cell->columnId) == 1;
    return isGiven ? hint : "";
}

// The first source with a text wins: the cell's hint, the explain event, then the tool tip, which
// is fetched only if the form says it has one. Events about a cell go to the object that holds its
// table.
Util::TString TipOf(FormObjTag* object) {
    FormObjTag* place = IsCell(*object) ? object->table->object : object;
    const int64_t which = reinterpret_cast<int64_t>(object);
    Util::TString text = IsCell(*object) ? HintOfCell(object) : Util::TString();
    if (!text.IsEmpty()) return text;
    const int64_t toFill = reinterpret_cast<int64_t>(&text);
    if (SendEvent(place, kFormObjExplain, toFill) == 1) return text;
    if (SendEvent(place, kFormHasToolTip, 0, which) == 1) SendEvent(place, kFormToolTip, toFill, which);
    return text;
}

OpenMessageBox* FrontMessageBox() {
    return g_boxes.empty() ? nullptr : g_boxes.back();
}

// A box further back, or an index outside its buttons, is ignored: with two buttons only 0 and 1
// count.
void AnswerMessageBox(OpenMessageBox* box, int32_t button) {
    if (box != FrontMessageBox() || !box) return;
    if (button >= 0 && size_t(button) < box->buttons.size()) box->answer = button;
}

uint64_t CountMessageBoxes() {
    return g_boxesShown;
}
uint64_t CountWarnings() {
    return g_warnings;
}
void NoteWarning() {
    ++g_warnings;
}

int32_t RunMessageBox(OpenMessageBox& box) {
    ++g_boxesShown;
    // With a single button the warning asks nothing, so it is counted as one.
    if (box.icon == kIconWarning && box.buttons.size() == 1) NoteWarning();
    g_boxes.push_back(&box);
    GetEngineView().MessageBoxOpened(&box);
    MessageLoop::RunUntil([&box] { return box.answer >= 0; });
    GetEngineView().MessageBoxGone(&box);
    std::erase(g_boxes, &box);
    if (g_boxes.empty()) {
        // The list is emptied first and each entry tests again when its turn comes. If the first
        // opens a box, the others run inside its loop, are parked anew and keep their order.
        for (auto& show : std::exchange(g_waiting, {})) MessageLoop::Post([show] { WhenNoMessageBox(show); });
    }
    return box.answer;
}

void WhenNoMessageBox(std::function<void()> show) {
    if (g_boxes.empty()) {
        show();
    } else {
        g_waiting.push_back(std::move(show));
    }
}
