#include "host/program/desktop/formkeys.h"

#include <QApplication>
#include <QPointer>
#include <map>

#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/formcanvas.h"
#include "host/program/desktop/hostmenus.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/accesskeys.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/subforms.h"

namespace FormKeys {

namespace {

constexpr int32_t kShiftKey = 0x10;

int16_t CodeOf(const QKeyEvent& event) {
    static const std::map<int, int16_t> codes{
        {Qt::Key_Escape, kKeyEscape}, {Qt::Key_Return, kKeyEnter},    {Qt::Key_Enter, kKeyEnter},
        {Qt::Key_Up, kKeyUp},         {Qt::Key_Left, kKeyLeft},       {Qt::Key_Right, kKeyRight},
        {Qt::Key_Down, kKeyDown},     {Qt::Key_PageUp, kKeyPageUp},   {Qt::Key_PageDown, kKeyPageDown},
        {Qt::Key_Tab, kKeyTab},       {Qt::Key_Backtab, kKeyBackTab}, {Qt::Key_F1, kKeyHelp},
        {Qt::Key_Home, kKeyHome},     {Qt::Key_End, kKeyEnd},
    };
    auto code = codes.find(event.key());
    if (code != codes.end()) return code->second;
    const char16_t letter = event.text().size() == 1 ? event.text()[0].unicode() : u'\0';
    return letter < 0x100 ? int16_t(letter) : int16_t(0);  // above it begin the keys: ă is Enter there
}

FormObjTag* Focused(const FormCanvas& canvas) {
    return canvas.Window()->manager->current;
}

TevraTableTag* FocusedTable(const FormCanvas& canvas) {
    FormObjTag* object = Focused(canvas);
    return object && !IsCell(*object) ? object->table : nullptr;
}

// --- What a key does when neither form nor engine has taken it; false: it is for the editor ---

// Up and down: into the list of a field, or through the dots of a choice.
bool GoVertically(FormCanvas& canvas, const QKeyEvent& event) {
    bool isDown = event.key() == Qt::Key_Down;
    FormObjTag* focused = Focused(canvas);
    if (focused && focused->type == ObjectType::kRadio) {
        Input::MoveFocus(canvas.Window(), !isDown);
        FormObjTag* next = Focused(canvas);
        if (next && next->type == ObjectType::kRadio) Input::Click(next);
        return true;
    }
    FormObjTag* edited = canvas.Editor().Edited();
    if (!isDown || !edited || !TraitsOf(*edited).dropsList) return false;
    canvas.Editor().DropList();
    return true;
}

bool Drop(FormCanvas& canvas, const QKeyEvent&) {
    canvas.Editor().DropList();
    return true;
}

// + and - step through the days, unless the "-" stands between the parts of a date that is being typed.
bool StepDate(FormCanvas& canvas, const QKeyEvent& event) {
    FormObjTag* object = canvas.Editor().Edited();
    if (!object || !TraitsOf(*object).dropsCalendar) return false;
    bool isMinus = event.key() == Qt::Key_Minus;
    if (isMinus && canvas.Editor().IsWritingDate()) return false;
    Input::PickDate(object, isMinus ? -1 : 1);
    return true;
}

bool Press(FormCanvas& canvas, const QKeyEvent&) {
    FormObjTag* focused = Focused(canvas);
    if (!focused || canvas.Editor().Edited()) return false;
    if (TevraTableTag* table = FocusedTable(canvas)) {
        Input::ClickCell(table, table->currentRow, table->currentField);
    } else if (focused->list) {
        Input::ClickRow(focused, focused->list->currentIndex);
    } else {
        Input::Click(focused);
    }
    return true;
}

bool ChangeRows(FormCanvas& canvas, const QKeyEvent& event) {
    const bool inserts = event.key() == Qt::Key_Insert;
    TevraTableTag* table = inserts ? Input::LinesOf(canvas.Window()) : FocusedTable(canvas);
    if (!table || !(event.modifiers() & Qt::ControlModifier)) return false;
    inserts ? Input::InsertRow(table) : Input::DeleteRow(table);
    canvas.Editor().Close();  // another line stands there now, whose text is selected
    return true;
}

// A table may have its own way to take what lies in the clipboard.
bool Paste(FormCanvas& canvas, const QKeyEvent& event) {
    TevraTableTag* table = FocusedTable(canvas);
    return table && event.modifiers() == Qt::ControlModifier && Input::Paste(table);
}

// Enter, where it begins another line: in a text of several lines, and in a cell with Shift.
bool BreaksLine(const FormObjTag& edited, const QKeyEvent& event) {
    const bool isEnter = event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    if (!isEnter || (event.modifiers() & Qt::ControlModifier)) return false;
    const FieldTraits traits = TraitsOf(edited);
    if (traits.hasLines) return true;
    const bool isText = !traits.dropsList && !traits.dropsCalendar && !traits.isFigure;
    return isText && IsCell(edited) && (event.modifiers() & Qt::ShiftModifier);
}

// The editor of a cell has no key for it.
bool BreakLine(FormCanvas& canvas, const QKeyEvent& event) {
    auto* line = qobject_cast<QLineEdit*>(canvas.Editor().Widget());
    if (!line || !BreaksLine(*canvas.Editor().Edited(), event)) return false;
    line->insert("\n");
    return true;
}

bool OfferCommands(FormCanvas& canvas, const QKeyEvent&) {
    HostMenus::OfferCommands(canvas.Window(),
                             canvas.mapToGlobal(canvas.visibleRegion().boundingRect().center()));
    return true;
}

using Action = bool (*)(FormCanvas&, const QKeyEvent&);
const std::map<int, Action>& Actions() {
    static const std::map<int, Action> actions{
        {Qt::Key_Up, &GoVertically},   {Qt::Key_Down, &GoVertically}, {Qt::Key_F4, &Drop},
        {Qt::Key_Plus, &StepDate},     {Qt::Key_Minus, &StepDate},    {Qt::Key_Space, &Press},
        {Qt::Key_Insert, &ChangeRows}, {Qt::Key_Delete, &ChangeRows}, {Qt::Key_V, &Paste},
        {Qt::Key_F6, &OfferCommands},  {Qt::Key_Return, &BreakLine},  {Qt::Key_Enter, &BreakLine},
    };
    return actions;
}

bool IsKeyOfSearch(const FormWinTag& window, QChar letter) {
    return Look::HasKey(TextOf(window.bar->GetSearchLabel()), letter);
}

struct Tab {
    FormObjTag* set = nullptr;
    int16_t id = 0;
};
Tab TabWithKey(const FormWinTag& window, QChar letter) {
    for (const Spot& spot : ShownSpots(*window.manager)) {
        for (const auto& [id, title] : ScreenText::TabsOf(spot.object)) {
            if (Look::HasKey(QString::fromStdString(title), letter)) return {spot.object, id};
        }
    }
    return {};
}

// Alt+A and Alt+S save also where the buttons have other names, like Build & Close.
FormObjTag* WayToSave(FormWinTag* window, QChar letter) {
    if (!FormWinGetObjHandle(window, kObjSaveNew) || (letter != 'A' && letter != 'S')) return nullptr;
    return FormWinGetObjHandle(window, letter == 'A' ? kObjOk : kObjSaveNew);
}

// Alt and a letter: to the field, a click on the button, a command of the strip; else the form may know it.
bool UseAccessKey(FormCanvas& canvas, const QKeyEvent& event) {
    FormWinTag* window = canvas.Window();
    QChar letter(event.key());
    if (FormObjTag* object = ObjectWithKey(*window, letter)) {
        bool isClicked = object->type == ObjectType::kButton || object->IsSwitch();
        isClicked ? Input::Click(object) : void(Input::Focus(object));
        return true;
    }
    if (Util::TString command = CommandStrip::CommandWithKey(*window, letter); !command.IsEmpty()) {
        Input::RunCommand(window, command);
        return true;
    }
    if (IsKeyOfSearch(*window, letter)) {
        canvas.Search().setFocus();
        return true;
    }
    if (const Tab tab = TabWithKey(*window, letter); tab.set) {
        Input::OpenTab(tab.set, tab.id);
        return true;
    }
    if (FormObjTag* button = WayToSave(window, letter)) {
        Input::Click(button);
        return true;
    }
    return letter.isLetter() && Input::Key(window, int16_t(kKeyAltA + event.key() - Qt::Key_A));
}

// The menus above the window get the others first.
bool IsKeyOfWindow(const FormWinTag& window, QChar letter) {
    return ObjectWithKey(window, letter) || !CommandStrip::CommandWithKey(window, letter).IsEmpty() ||
           IsKeyOfSearch(window, letter) || TabWithKey(window, letter).set;
}

bool IsAccessKey(const QKeyEvent& event) {
    return event.modifiers() == Qt::AltModifier && event.key() < 0x100 &&
           QChar(event.key()).isLetterOrNumber();
}

// Keys that the engine would take for more than the editor means by them.
bool IsForEditor(FormCanvas& canvas, const QKeyEvent& event) {
    const FormObjTag* edited = canvas.Editor().Edited();
    const bool opensList = event.key() == Qt::Key_Down && (event.modifiers() & Qt::AltModifier);
    const bool goesThroughText = event.key() == Qt::Key_Home || event.key() == Qt::Key_End;
    return opensList || (edited && (goesThroughText || BreaksLine(*edited, event)));
}

// Nobody else listens to it.
bool Release(FormCanvas& canvas, const QKeyEvent& event) {
    int16_t code = CodeOf(event);
    if (code != 0 && !event.isAutoRepeat()) Input::KeyUp(canvas.Window(), code);
    return code != 0;
}

bool Act(FormCanvas& canvas, const QKeyEvent& event) {
    NoteUserInput();
    int16_t code = IsForEditor(canvas, event) || IsAccessKey(event) ? int16_t(0) : CodeOf(event);
    if (HostMenus::GoToNextWindow(event)) return true;
    // A Tab that a field has refused is used up too.
    if (code != 0 && (Input::Key(canvas.Window(), code) || code == kKeyTab || code == kKeyBackTab))
        return true;
    if (!canvas.Window()) return true;
    if (IsAccessKey(event)) return UseAccessKey(canvas, event), true;  // one that nobody knows is no text
    auto action = Actions().find(event.key());
    if (action != Actions().end() && action->second(canvas, event)) return true;
    return HostMenus::UseKey(event);
}

}  // namespace

static bool IsToLeave(const QKeyEvent& event) {
    return event.key() == Qt::Key_Tab || event.key() == Qt::Key_Backtab || event.key() == Qt::Key_Return ||
           event.key() == Qt::Key_Enter;
}

// Who leaves a field with a name that several have is shown them. True: he goes on with the one that he has
// chosen; a Tab in the list has done so already.
static bool SettleName(const QPointer<FormCanvas>& canvas) {
    FormObjTag* field = canvas->Editor().Edited();
    if (!field || !field->isTyping || !Input::IsNameOfSeveral(field, field->typed)) return true;
    canvas->Editor().DropList();
    static_cast<DesktopView&>(GetEngineView()).Input().Surprise();
    MessageLoop::RunUntil([] { return !QApplication::activePopupWidget(); });
    return canvas && canvas->Window() && canvas->Editor().Edited() == field && !field->isTyping;
}

bool Handle(FormCanvas& canvas, QKeyEvent* event) {
    if (canvas.Window()->IsHidden())
        return false;  // it has closed: what is typed on the desk is for the menus
    if (event->key() == Qt::Key_Shift) NoteKeyState(kShiftKey, event->type() == QEvent::KeyPress);
    // The menus may have taken the release of Alt: the next key tells as well that it is up.
    const bool isAlt = event->key() == Qt::Key_Alt;
    if (isAlt || IsAccessKey(*event)) SettleAccessKeys(canvas.Window());
    if (isAlt || !(event->modifiers() & Qt::AltModifier))
        canvas.ShowKeys(isAlt && event->type() == QEvent::KeyPress);
    if (event->type() == QEvent::ShortcutOverride) {
        if (IsAccessKey(*event) && IsKeyOfWindow(*canvas.Window(), QChar(event->key()))) event->accept();
        return false;
    }
    if (event->type() == QEvent::KeyRelease) return Release(canvas, *event);
    QPointer<FormCanvas> alive(&canvas);
    const bool isEscape = event->key() == Qt::Key_Escape;  // closes what lies over it
    if ((!event->text().isEmpty() && !isEscape) || IsToLeave(*event)) canvas.ShowCurrentRow();
    if (canvas.hasFocus())
        canvas.Changed();  // after a click beside the fields the editor takes the keyboard back
    canvas.Sync();
    const bool leaves = IsToLeave(*event) && !IsForEditor(canvas, *event);
    if (leaves && !SettleName(alive)) return true;
    bool isDone = Act(canvas, *event);
    if (alive && canvas.Window()) {
        if (isDone && leaves) canvas.Window()->selectsText = true;
        if (isDone) canvas.Changed();
        canvas.Sync();
    }
    return isDone;
}

}  // namespace FormKeys
