#include "host/screen/screenengine/hands.h"

#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/view.h"

namespace {

template <class Act>
bool Succeeds(Act act) {
    return ScriptThread::StepFor(act, true) || FrontMessageBox();
}

// In a date field + and - are keys that step through the days.
bool TypeOrStep(FormObjTag* field, const std::string& text) {
    const bool isStep = field->kind == kFieldDate && (text == "+" || text == "-");
    if (!isStep) return Input::Type(field, text.c_str());
    if (!Input::Focus(field)) return false;
    Input::PickDate(field, text == "+" ? 1 : -1);
    return true;
}

}  // namespace

Hands& EngineView::GetHands() {
    static Hands ofEngine;
    return ofEngine;
}
Hands& GetHands() {
    return GetEngineView().GetHands();
}

// --- The mouse ---

void Hands::Click(FormObjTag* object) {
    ScriptThread::Step([=] { Input::Click(object); });
}
void Hands::ClickLink(FormObjTag* html, const std::string& target) {
    ScriptThread::Step([=] { Input::ClickLink(html, target.c_str()); });
}
void Hands::ClickTab(FormObjTag* tabs, int16_t tab) {
    ScriptThread::Step([=] { Input::ClickTab(tabs, tab); });
}
void Hands::ClickTitle(FormObjTag* rows, int16_t column) {
    ScriptThread::Step([=] {
        rows->table ? Input::ClickHeader(rows->table, column) : Input::ClickListHeader(rows, column);
    });
}
void Hands::ClickRow(FormObjTag* list, int32_t row) {
    ScriptThread::Step([=] { Input::ClickRow(list, row); });
}
void Hands::ClickCell(TevraTableTag* table, int64_t row, int16_t column) {
    ScriptThread::Step([=] { Input::ClickCell(table, row, column); });
}
void Hands::ClickButton(FormObjTag* cell) {
    ScriptThread::Step([=] { Input::ClickButton(cell); });
}
void Hands::ClickStrip(FormWinTag* window, const CKXNavBar::Button& button) {
    ScriptThread::Step([window, command = button.command] { Input::RunCommand(window, command); });
}
void Hands::ChooseFromStrip(FormWinTag* window, const CKXNavBar::Button&, const CKXNavBar::Entry& entry) {
    ScriptThread::Step([window, command = entry.command] { Input::RunCommand(window, command); });
}
void Hands::ChooseFromMenu(HMENU, int32_t item) {
    ScriptThread::Step([=] { Input::RunMenuItem(item); });
}
void Hands::Answer(OpenMessageBox* box, int32_t button, const std::string& typed) {
    if (!typed.empty()) box->typed = typed.c_str();
    ScriptThread::Step([=] { AnswerMessageBox(box, button); });
}
void Hands::Close(FormWinTag* window) {
    ScriptThread::Step([=] { Input::CloseBox(window); });
}

// --- Fields and cells ---

bool Hands::EnterCell(TevraTableTag* table, int64_t row, int16_t column) {
    return Succeeds([=] { return Input::EnterCell(table, row, column); });
}
bool Hands::Type(FormObjTag* field, const std::string& text) {
    return Succeeds([=] {
        return IsCell(*field) ? Input::TypeCell(field->table, text.c_str()) : TypeOrStep(field, text);
    });
}
bool Hands::Choose(FormObjTag* field, int32_t entry) {
    return Succeeds([=] { return (IsCell(*field) || Input::Focus(field)) && Input::Choose(field, entry); });
}

// --- The keyboard ---

void Hands::Press(FormWinTag* window, int16_t key) {
    ScriptThread::Step([=] { Input::Key(window, key); });
    if (IsLiveHandle(window, kFormWindowHandle)) ScriptThread::Step([=] { Input::KeyUp(window, key); });
}
void Hands::Search(FormWinTag* window, const std::string& text) {
    ScriptThread::Step([=] { Input::Search(window, text.c_str()); });
}
void Hands::Scan(FormWinTag* window, const std::string& barcode) {
    ScriptThread::Step([=] { Input::Scan(window, barcode.c_str()); });
}
