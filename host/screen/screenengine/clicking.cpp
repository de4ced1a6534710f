// A click, from the question before it to the action after it. A posted click begins where the form has
// answered.

#include <algorithm>

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/view.h"

namespace {

// The reply to a click event in two halves: `result` says what becomes of the window, and `code`
// goes along to the saving or the restart. An answer without values means that the form leaves the
// click to the engine.
struct ClickAnswer {
    int16_t result = kClickDefault;
    int16_t code = 0;
};

struct DefaultAction {
    int16_t button;
    ClickAnswer answer;
};
// Consulted only for kClickDefault. A button without a row here keeps that answer, which CarryOut
// then handles by the button's id.
constexpr DefaultAction kDefaultActions[] = {
    {kObjOk, {kClickRecordAndClose, kButtonOk}},
    {kObjCancel, {kClickCancel, 0}},
    {kObjClose, {kClickCancel, 0}},
};

// A form that leaves the click to the engine gets the button's own action.
ClickAnswer Completed(ClickAnswer answer, int16_t button) {
    // Saving needs a code, so a bare record-and-close counts as OK. This comes before the return
    // below, which passes on whatever the form has decided itself.
    if (answer.result == kClickRecordAndClose && answer.code == 0) answer.code = kButtonOk;
    if (answer.result != kClickDefault) return answer;
    auto action = std::find_if(std::begin(kDefaultActions), std::end(kDefaultActions),
                               [button](const DefaultAction& row) { return row.button == button; });
    return action == std::end(kDefaultActions) ? answer : action->answer;
}

// --- What is being typed, before a button or command acts ---

constexpr int16_t kLeaveTypingAlone[] = {kObjCancel, kObjHelp, kObjClose};
constexpr const char* kCommandsLeavingTypingAlone[] = {"kxw:cancel", "kxw:kxhelp"};

template <class List, class Item>
bool Contains(const List& list, const Item& item) {
    return std::find(std::begin(list), std::end(list), item) != std::end(list);
}

// False: the action ends here.
bool SettleTyped(FormWinTag* window, int64_t resetAnswer, bool leavesTypingAlone) {
    // A refusal stops the action with the typed text still in place. A reset throws that text away
    // instead of storing it, so a wrong value can't hold up the action. In the remaining case the
    // result is that of storing, unless the action leaves typing alone.
    if (resetAnswer == kResetRefused) return false;
    if (resetAnswer == kReset) {
        DropAllTyped(window);
        return true;
    }
    return leavesTypingAlone || StoreAllTyped(window);
}

// --- Check boxes and radio buttons ---

bool SwitchOver(FormObjTag* object) {
    bool isRadio = object->type == ObjectType::kRadio;
    // With nothing bound, the object holds its own state: a radio button can only become checked,
    // a check box turns over.
    if (!object->value || !object->value->IsBound()) {
        object->isChecked = isRadio || !object->isChecked;
        return true;
    }
    if (!BeginEdit(object)) return false;
    // A radio button stores its own "value" from the layout. A check box stores the opposite of
    // what is bound: 0 gives 1, and 1 or any other number gives 0.
    int32_t number = isRadio ? object->look->Number("value") : object->value->GetNumber() == 0;
    bool isStored = StoreValue(object, object->value->FromNumber(number));
    // Done even when storing has failed: the object then goes back to showing the bound value, not
    // the state that the user wanted.
    DropTyped(object);
    ShowStored(object);
    if (isRadio) {
        // The radio buttons of a form can share a variable, so each one reads its state anew; this
        // is how the one chosen before loses its mark.
        for (const auto& other : object->manager->objects) {
            if (other->type == ObjectType::kRadio) ShowStored(other.get());
        }
    }
    return isStored;
}

// --- After the answer ---

constexpr int64_t kPlainClick = int64_t(1) << 32;
// Names a request in the queue: result in bits 16 to 31, code in bits 0 to 15. Result 2 with code
// 1 gives 0x20001. The casts to uint16_t keep the sign of a negative code from spilling into the
// result. kPlainClick is bit 32, above both, so a posted button id can't be mistaken for an
// answer.
int64_t KeyOf(ClickAnswer answer) {
    return int64_t(uint16_t(answer.result)) << 16 | uint16_t(answer.code);
}

// Some forms both answer a click and post the same: a question would come twice.
void DropSamePosted(FormWinTag* window, ClickAnswer answer, int16_t button) {
    // With these two answers nothing is about to happen that a posted request could repeat, so the
    // queue stays as it is.
    if (answer.result == kClickDefault || answer.result == kClickHandled) return;
    std::erase_if(window->requests, [&](const FormWinTag::Request& request) {
        return request.click == KeyOf(answer) || request.click == (kPlainClick | button);
    });
}

// Carries out an answer already completed, so kClickDefault gets here only when the button has no
// row in kDefaultActions. The two restarts differ only in the last argument to LeaveForAnother.
void CarryOut(FormWinTag* window, ClickAnswer answer, int16_t button) {
    switch (answer.result) {
        case kClickDefault:
            if (button == kObjHelp) ShowHelp(window);
            if (button == kObjSpelling) WarnEngine(kTextNoDictionary);
            break;
        case kClickCancel:
            CloseWithQuestions(window, button);
            break;
        case kClickRecordAndClose:
            SaveAndClose(window, answer.code, button);
            break;
        case kClickRecordAndRestart:
            LeaveForAnother(window, answer.code, true);
            break;
        case kClickRestart:
            LeaveForAnother(window, answer.code, false);
            break;
        default:
            break;  // the form has done it
    }
}

// Of several buttons with one id only one is on the screen.
FormObjTag* FindShownButton(FormMgrTag* manager, int16_t id) {
    // A posted click may run long after it was posted, so the handle is checked before anything is
    // read through it. Null is a fine result: ClickObject returns false for it.
    if (!IsLiveHandle(manager, kFormManagerHandle)) return nullptr;
    for (FormMgrTag* place : ActiveManagers(manager)) {
        for (const auto& object : place->objects) {
            if (object->id == id && IsOnScreen(object.get())) return object.get();
        }
    }
    return nullptr;
}

// Goes with the click event: the index of the active tab, 1 or 0 for a switch, and 0 for other
// objects.
int64_t StateAfterClick(const FormObjTag* object) {
    if (object->tabs) return object->tabs->activeTab;
    return object->IsSwitch() && object->isChecked;
}

// Enter presses what looks like the main button, unless the form has named another.
int16_t DefaultButtonOf(const FormWinTag* window) {
    if (window->defaultButton) return window->defaultButton;
    const auto isMain = [](const auto& object) {
        return object->type == ObjectType::kButton && object->look && object->look->Text("role") == "main";
    };
    const auto& objects = window->manager->objects;
    const auto main = std::ranges::find_if(objects, isMain);
    // kObjOk is returned even if the form has no such button, so callers must look it up and cope
    // with null.
    return main == objects.end() ? kObjOk : (*main)->id;
}

}  // namespace

void ShowHelp(FormWinTag* window) {
    const ResourceNode* layout = FindResource(window->module, kResLayouts, window->layout);
    Util::TString topic = layout ? layout->Text("help").c_str() : "";
    // The event carries the address of `topic`, so the form can put another topic in place of the
    // layout's. It must therefore come before the arguments are filled, and the address is good
    // only during the call.
    AskPartThenWindow(window, FocusedObject(window), kFormHelpTopic, reinterpret_cast<int64_t>(&topic));
    CArguments arguments;
    arguments.PutString("action", "show");
    arguments.PutString("hapid", topic);
    arguments.PutString("scope", "topic");
    arguments.PutString("mode", "default");
    ExecuteCommand(CCommandAndArgs("kxw:kxhelp", arguments));
}

bool SavesOrLeaves(const FormObjTag& button) {
    constexpr int16_t kSuch[] = {kObjOk,    kObjCancel, kObjNext,    kObjPrevious,
                                 kObjClose, kObjSave,   kObjSaveNew, kObjRevert};
    // The default button counts whatever its id, since a form may name any button as such.
    return Contains(kSuch, button.id) || button.id == DefaultButtonOf(button.manager->window);
}

// The order matters: ask about a reset, settle what was typed, turn the switch, tell the form,
// then act on its answer. False means that the click was refused before the form heard of it; true
// also covers a click that was dropped because the button had changed meanwhile.
bool ClickObject(FormObjTag* object) {
    FormWinTag* window = object ? object->manager->window : nullptr;
    if (!IsOpen(window) || !object->IsEnabled()) return false;
    WindowAtWork atWork(window);
    const int16_t button = object->id;
    int64_t reset = SendEvent(object, kFormIsResetAction, kResetMayBeep);
    // State and title are copied before SettleTyped, because storing typed values can change both.
    const bool wasChecked = object->isChecked;
    const Util::TString title = object->title;
    if (!SettleTyped(window, reset, Contains(kLeaveTypingAlone, button))) return false;
    // What was typed has already ticked the box that the user clicks, or made Clear Selections of Select All,
    // which nobody has clicked.
    if (object->type == ObjectType::kCheck && object->isChecked != wasChecked) return true;
    if (object->type == ObjectType::kButton && !(object->title == title)) return true;
    // The switch turns before the event, so the form already finds the new value. If it can't be
    // stored, the form gets no click.
    if (object->IsSwitch() && !SwitchOver(object)) return false;

    // Set only while the event runs, in the object's own manager and in that of the window, which
    // differ for an object in a subform.
    object->manager->clicked = window->manager->clicked = object;
    int64_t word = SendEvent(object, kFormObjClick, 0, StateAfterClick(object));
    object->manager->clicked = window->manager->clicked = nullptr;

    // The low 16 bits of the word are the result, the next 16 the code: 0x00010002 is result 2
    // with code 1.
    ClickAnswer answer = Completed({int16_t(word), int16_t(word >> 16)}, button);
    DropSamePosted(window, answer, button);
    CarryOut(window, answer, button);
    return true;
}

// An enabled button with the focus comes before the default one. True means that a button was
// found on the screen, not that its click went through.
bool ClickDefaultButton(FormWinTag* window) {
    FormObjTag* focused = FocusedObject(window);
    // One that has done all it can, like Select All, is grey and keeps the focus.
    bool isButton = focused && focused->type == ObjectType::kButton && focused->IsEnabled();
    FormObjTag* button = isButton ? focused : FindObject(window->manager, DefaultButtonOf(window));
    if (!button || !IsOnScreen(button)) return false;
    const Util::TString title = button->title;
    ClickObject(button);
    // Select All has become Clear Selections, which the next Enter doesn't mean.
    if (IsOpen(window) && FocusedObject(window) == button && !(button->title == title))
        FocusDefaultButton(window);
    return true;
}

bool FocusDefaultButton(FormWinTag* window) {
    FormObjTag* button = FindObject(window->manager, DefaultButtonOf(window));
    return button && CanTakeFocus(button) && MoveFocusTo(window, button);
}

// The form is asked first; if it leaves the row to the engine, opening the row amounts to pressing
// the default button. False when no row is chosen.
bool OpenListRow(FormObjTag* list, bool byEnter) {
    FormWinTag* window = list->manager->window;
    if (!IsOpen(window) || ListChosenRow(list) == kNoListRow) return false;
    WindowAtWork atWork(window);
    const int64_t word = SendEvent(list, kFormListOpen, byEnter);
    const ClickAnswer answer{int16_t(word), int16_t(word >> 16)};
    if (answer.result == kClickDefault) return ClickDefaultButton(window);
    CarryOut(window, answer, list->id);
    return true;
}

void PostClick(FormMgrTag* manager, int16_t result, int16_t code, int16_t objId) {
    FormWinTag* window = manager->window;
    // Here `code` is the id of a button to be clicked, with all the questions of a real click.
    // Other calls bring an answer that is carried out without asking the form again.
    bool isPlainClick = result == kClickDefault && code > 0;
    bool emptiesHidden = result == kClickRestart && code == kButtonNew && objId == 0;
    ClickAnswer answer = Completed({result, code}, objId);
    // Captures by value, since it may run after this function has returned. For the same reason it
    // checks only then whether the window is open and, for emptying a hidden one, still hidden.
    auto act = [=] {
        if (!IsOpen(window) || (emptiesHidden && !window->IsHidden())) return;
        if (isPlainClick) {
            ClickObject(FindShownButton(manager, code));
        } else {
            CarryOut(window, answer, objId);
        }
    };
    if (window->running == 0) {
        act();
    } else {
        // The key lets DropSamePosted find this request if the form answers a click with the same
        // action.
        RequestOfWindow(window, act, isPlainClick ? kPlainClick | code : KeyOf(answer));
    }
}

// Which button of the strip stands for a command now: Auto Apply gives way to Un-Apply, which has the same
// one.
static Util::TString ShownButton(const FormWinTag* window, const char* command) {
    // Without a bar, the calls before and after settling give the same text, so RunUserCommand
    // goes on with the command.
    if (!window->bar) return "";
    for (const CKXNavBar::Button& button : window->bar->GetOfferedButtons()) {
        if (button.command == command) return button.shownBy;
    }
    return "";
}

// The counterpart of ClickObject for commands, with the reset question put to the whole form
// instead of one object. Without an open window there is nothing typed to settle, and the command
// runs at once.
int32_t RunUserCommand(FormWinTag* window, const char* command) {
    if (!IsOpen(window)) return ExecuteCommand(command);
    WindowAtWork atWork(window);
    int64_t reset =
        SendEvent(window->manager, kFormIsResetCommand, reinterpret_cast<int64_t>(command), kResetMayBeep);
    // The command may carry arguments, so only its bare name is compared with the list.
    Util::TString name = CCommandAndArgs(command).GetCommand();
    bool leavesTypingAlone =
        std::any_of(std::begin(kCommandsLeavingTypingAlone), std::end(kCommandsLeavingTypingAlone),
                    [&](const char* text) { return name == text; });
    const Util::TString clicked = ShownButton(window, command);
    if (!SettleTyped(window, reset, leavesTypingAlone)) return kErrFailure;
    // What was typed has changed the button into its opposite, which nobody has clicked.
    if (!(ShownButton(window, command) == clicked)) return kOk;
    return ExecuteCommandInContext(window->commands.get(), command);
}
