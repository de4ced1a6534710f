/*
 * Turns what a person does into work on the engine's windows, fields, tables and lists. The gate
 * for keys, typing and clicks is TakesInput, which holds a window back under a message box or
 * another modal window; it is asked again after steps that can run a form's own code. A key goes
 * to the form first, then to the focused table or list, and last to a small table of the engine's
 * own actions, from where Tab comes back to MoveFocus. A scanned code that its window leaves is
 * typed later, from the message loop. The window's selectsText tells whether the next text
 * replaces what stands in the field or goes behind it.
 */
#include "host/screen/screenengine/input.h"

#include <algorithm>

#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/view.h"

bool TakesInput(const FormWinTag* window) {
    if (!IsOpen(window) || FrontMessageBox()) return false;
    std::vector<FormWinTag*> windows = OpenFormWindows();
    // Only the first open modal window that OpenFormWindows lists takes input. With two of them
    // open, the second is refused like any window without isModal.
    auto modal = std::find_if(windows.begin(), windows.end(),
                              [](const FormWinTag* each) { return each->isModal && IsOpen(each); });
    return modal == windows.end() || *modal == window;
}
bool TakesInput(const FormObjTag* object) {
    return object && TakesInput(object->manager->window);
}

bool IsEnterTab() {
    return PrefGetPrefHandle() && PrefGetPrefHandle()->GetCrIsTab();
}

namespace {

// --- Keys that the engine itself knows, when no form has taken them ---

// Where it records something, and is to go on from field to field, a button like Cash is a field, too: Space
// presses it.
bool IsForEnter(const FormObjTag* focused) {
    // In a window that records money, Enter passes by a button that neither saves nor leaves.
    // Elsewhere Enter presses any focused button.
    if (!focused || focused->type != ObjectType::kButton) return false;
    return !RecordsMoney(focused->manager->window) || SavesOrLeaves(*focused);
}

bool PressEnter(FormWinTag* window) {
    const Arrival arrival = ArrivalOf(window);
    // Going on from field to field needs the preference or a window that has just opened, and
    // yields to a focused button that is meant for Enter. Otherwise an Enter in a window that was
    // just uncovered is swallowed: it counts as consumed, but the default button isn't clicked.
    const bool goesOn = IsEnterTab() || arrival == Arrival::kOpened;
    if (goesOn && !IsForEnter(FocusedObject(window))) return GoOnByEnter(window);
    return arrival == Arrival::kUncovered || ClickDefaultButton(window);
}

// In a cell it takes a wrong word back; the next one leaves the window. A panel over the form goes first.
bool PressEscape(FormWinTag* window) {
    if (SidePaneOverForm(*window->manager)) return LeaveSidePane(*window->manager), true;
    FormObjTag* focused = FocusedObject(window);
    FormObjTag* cell = focused && focused->table ? OpenEditor(focused->table) : nullptr;
    // Only typing that is still under way in a cell is dropped. Text typed into a plain field
    // doesn't hold Escape up: the window is closed as by its close box.
    if (cell && cell->isTyping) {
        DropTyped(cell);
        // The old text is back and counts as selected, so a code scanned next replaces it.
        window->selectsText = true;
    } else {
        UseCloseBox(window);
    }
    return true;
}

struct KeyAction {
    int16_t key;
    bool (*act)(FormWinTag* window);
};
constexpr KeyAction kKeyActions[] = {
    {kKeyTab, [](FormWinTag* window) { return Input::MoveFocus(window, false); }},
    {kKeyBackTab, [](FormWinTag* window) { return Input::MoveFocus(window, true); }},
    {kKeyEnter, &PressEnter},
    {kKeyEscape, &PressEscape},
    {kKeyHelp, [](FormWinTag* window) { return ShowHelp(window), true; }},
};

// Alt and a letter, with which forms run their commands.
constexpr bool IsShortcut(int16_t key) {
    // Some of these numbers have a second meaning: 336 is both kKeyAltN and kKeyRowBelow. Key
    // tells them apart by whether the form has put the number there.
    return key >= kKeyAltA && key <= kKeyAltZ;
}

// Only where any text can stand: it would be an enormous quantity, or a price. What stands selected in the
// field gives way.
void TypeCode(FormObjTag* focused, const Util::TString& text, bool isTold) {
    // A focused table is typed into through the editor of its current column; a cell that is given
    // itself is its own editor. Without an editor the code is dropped.
    TevraTableTag* table = IsCell(*focused) ? nullptr : focused->table;
    FormObjTag* editor = table ? TableGetObjHandle(table, table->currentField) : focused;
    if (!editor) return;
    if (!IsTextKind(editor->kind)) {
        // Where the window has already shown a box about this code, a second warning is left out.
        if (!isTold) WarnEngine(kTextNotUsableHere, text);
        return OfferAnother(editor);
    }
    // Both typing calls take the whole text, so what stands there is put in front. With "AB" in
    // the field, the code "12" gives "AB12", or just "12" when "AB" is selected and nobody has
    // begun to type.
    const bool isReplaced = !editor->isTyping && focused->manager->window->selectsText;
    const Util::TString before = isReplaced         ? Util::TString()
                                 : editor->isTyping ? editor->typed
                                                    : editor->shown;
    table ? Input::TypeCell(table, before + text) : Input::Type(focused, before + text);
    // This has to come after the typing: Type goes through Focus, and GoTo sets the flag again.
    // Two codes scanned one after the other thus stand side by side.
    focused->manager->window->selectsText = false;  // so that typing goes on behind it
}

// --- Dates ---

FieldValue TypedDate(FormObjTag* object) {
    // Stays empty for an object that is tied to no value. Text still being typed goes before the
    // text shown.
    FieldValue value;
    if (object->value)
        object->value->ReadText(object->isTyping ? object->typed : object->shown, *object, value);
    return value;
}

// The one menu item before which typed text is dropped and not stored; see RunMenuItem.
constexpr int16_t kMenuRevert = 121;

bool GoTo(FormObjTag* object) {
    FormWinTag* window = object->manager->window;
    if (!CanTakeFocus(object) || !MoveFocusTo(window, object)) return false;
    window->selectsText = true;
    // Moving the focus can let the form send it elsewhere, so success means that it is really here
    // at the end.
    return FocusedObject(window) == object;
}

// --- The search in the strip, which the windows' commands do ---

constexpr const char *kSearchEntered = "kxw:txn_form_editing_txn_ribbon_text_box",
                     *kSearchLines = "kxw:SearchInTxnTable", *kGoToMatch = "kxw:GotoPrevNextMatchedLine";

}  // namespace

namespace Input {

// --- Windows ---

void Activate(FormWinTag* window) {
    if (!TakesInput(window)) return;
    BringWindowToTop(window->handle);
    TellActivation();
}

void CloseBox(FormWinTag* window) {
    if (TakesInput(window)) UseCloseBox(window);
}

void Resize(FormWinTag* window, int32_t width, int32_t height) {
    // Unlike typing and clicks, a new size is also accepted while a modal window or a message box
    // is in front.
    if (!IsOpen(window)) return;
    WindowAtWork atWork(window);
    FormMgrTag* manager = window->manager;
    // Filled by the form and read only when it answers with something other than 0. The most is
    // applied after the least and wins over it: a wish of 500 with least 700 and most 600 gives
    // 600. A most of 0 sets no limit.
    POINT least, most;
    if (SendEvent(manager, kFormSizeLimits, reinterpret_cast<int64_t>(&least),
                  reinterpret_cast<int64_t>(&most))) {
        width = std::max(width, least.x);
        height = std::max(height, least.y);
        if (most.x > 0) width = std::min(width, most.x);
        if (most.y > 0) height = std::min(height, most.y);
    }
    const int32_t widthBefore = manager->width, heightBefore = manager->height;
    SizeObjects(manager, width, height);
    // SizeObjects may raise the wish to what the layout needs, so the manager's own size is
    // compared, not the one asked for. Without a change the form hears nothing.
    if (manager->width == widthBefore && manager->height == heightBefore) return;
    SendEvent(manager, kFormResize, manager->width, manager->height);
    SendEvent(manager, kFormLaidOut);
}

// --- Fields and buttons ---

bool Focus(FormObjTag* object) {
    if (!TakesInput(object)) return false;
    NoteUse(object->manager->window);
    return GoTo(object);
}

bool Type(FormObjTag* object, const char* text) {
    if (!TakesInput(object)) return false;
    // A cell isn't focused by itself, since the focus belongs to its table; it is typed into
    // directly. Any other object must get the focus first, which fails when the field before it
    // can't be left.
    bool isInTable = IsCell(*object);
    return (isInTable || Focus(object)) && TypeText(object, text);
}

bool Key(FormWinTag* window, int16_t key) {
    // Answers true so that the key is swallowed and doesn't reach a field of a window that is held
    // back.
    if (!TakesInput(window)) return true;
    WindowAtWork atWork(window);
    if (key != kKeyEnter) NoteUse(window);
    const int16_t pressed = key;
    // The form gets the address of the key and may put another one in its place. All steps below
    // work with what it left there.
    KeyEvenInfoTag info{&key};
    if (AskPartThenWindow(window, FocusedObject(window), kFormKey, reinterpret_cast<int64_t>(&info)) != 0) {
        return true;
    }
    // An Alt letter that was really pressed goes no further than the form. If the form has turned
    // another key into 336, that isn't what was pressed, and it goes on to the table as
    // kKeyRowBelow.
    if (key == pressed && IsShortcut(key)) return false;  // the same numbers mean something to a table
    // Asked anew, as the form may have moved the focus while it had the key. KeyInTable may also
    // replace the key, and the search in kKeyActions then uses the new one.
    FormObjTag* focused = FocusedObject(window);
    if (focused && focused->table && KeyInTable(focused->table, &key)) return true;
    if (focused && focused->list && KeyInList(focused, key)) return true;
    auto action = std::find_if(std::begin(kKeyActions), std::end(kKeyActions),
                               [key](const KeyAction& row) { return row.key == key; });
    return action != std::end(kKeyActions) && action->act(window);
}

void KeyUp(FormWinTag* window, int16_t key) {
    if (!TakesInput(window)) return;
    FormObjTag* focused = FocusedObject(window);
    KeyEvenInfoTag info{&key};
    const int64_t word = reinterpret_cast<int64_t>(&info);
    focused ? SendEvent(focused, kFormKeyUp, word) : SendEvent(window->manager, kFormKeyUp, word);
}

// What the window leaves is typed into the focused field.
void Scan(FormWinTag* window, const char* code) {
    BarcodeReader& reader = *BarcodeReader::GetInstance();
    // Under a message box the reader may keep the code for a window that hears of codes. For
    // others the test of TakesInput below drops it.
    if (FrontMessageBox() && reader.HearsOfCodes(window)) return reader.Keep(window, code);
    // The difference after the reading shows whether the window has put up a box about this code,
    // which TypeCode needs to know.
    const uint64_t before = CountMessageBoxes();
    if (!TakesInput(window) || reader.Read(window, code)) return;
    const bool isTold = CountMessageBoxes() != before;
    // The text is copied, because the caller's pointer needn't last until the loop gets here. The
    // window can be closed by then, so its handle is checked before the focus is asked for.
    MessageLoop::Post([window, isTold, code = Util::TString(code)] {
        FormObjTag* focused = IsLiveHandle(window, kFormWindowHandle) ? FocusedObject(window) : nullptr;
        if (focused) TypeCode(focused, code, isTold);
    });
}

bool MoveFocus(FormWinTag* window, bool backward) {
    if (!TakesInput(window)) return false;
    WindowAtWork atWork(window);
    FormObjTag* present = FocusedObject(window);
    // A table keeps the focus as long as it has another cell to go to. Only when it has none does
    // the way lead out to the next field.
    if (present && present->table && MoveInTable(present->table, backward)) return true;

    // What is stored may show other fields and hide some: the way goes through those that are left.
    if (present && !present->table && !StoreTyped(present)) return false;
    if (FocusedObject(window) != present) return true;  // the form has chosen another place
    // Built after the storing, so that fields just shown or hidden are counted rightly. From B in
    // A B C D it becomes C D A B, backward A D C B: the present field comes last. If that field
    // isn't in the chain, the way starts at its beginning.
    std::vector<FormObjTag*> chain = FocusChain(window);
    if (backward) std::reverse(chain.begin(), chain.end());
    auto place = std::find(chain.begin(), chain.end(), present);
    if (place != chain.end()) std::rotate(chain.begin(), place + 1, chain.end());
    for (FormObjTag* next : chain) {
        if (!CanTakeFocus(next)) continue;  // leaving the field before may have changed it
        // Leaving the last field can open a box or close the window, so the window is asked again
        // before each step. A table that can't be entered is passed over for the next in the
        // chain.
        if (!TakesInput(window) || !GoTo(WhereToBegin(next, present))) return false;
        if (!next->table || EnterTable(next->table, backward)) return true;
    }
    return false;
}

void Click(FormObjTag* object) {
    if (!TakesInput(object) || !IsOnScreen(object)) return;
    // Anything that holds data only gets the focus here; rows and cells have calls of their own. A
    // link that leads nowhere is clicked like a button.
    if (object->IsField() || object->table || object->list) {
        Focus(object);
        return;
    }
    if (object->type == ObjectType::kLink && FollowLink(object)) return;
    FormWinTag* window = object->manager->window;
    WindowAtWork atWork(window);
    NoteUse(window);
    FormObjTag* before = FocusedObject(window);
    // Whether the window is still open is tested before the object is looked at again, as the
    // click may have closed it.
    if (!ClickObject(object) || !IsOpen(window) || !object->IsSwitch()) return;
    // Tab goes on from the box that was ticked, unless the form has chosen another place.
    if (FocusedObject(window) == before && CanTakeFocus(object)) MoveFocusTo(window, object);
}

bool Choose(FormObjTag* object, int32_t entry) {
    return TakesInput(object) && ChooseEntry(object, entry);
}
std::vector<Util::TString> EntryTexts(FormObjTag* object) {
    return EntriesOf(object);
}
std::optional<Util::TString> CompletedName(FormObjTag* object, const char* typed) {
    return NameBeginningWith(object, typed);
}
bool IsNameOfSeveral(FormObjTag* object, const char* typed) {
    // The leading colons reach the engine's function of the same name. Without them this would
    // call itself without end.
    return ::IsNameOfSeveral(object, typed);
}
DropShape EntryShape(FormObjTag* object) {
    return ShapeOfEntries(object);
}
void ClickButton(FormObjTag* object) {
    if (!TakesInput(object) || !object->button.clicked) return;
    const WindowAtWork atWork(object->manager->window);
    object->button.clicked(object);
}

DateType32 ShownDate(FormObjTag* object) {
    FieldValue value = TypedDate(object);
    // The cast holds only for an object whose value is a date. Nothing typed, or a zero date,
    // gives today.
    DateType32 date = value.IsEmpty() ? DateType32() : *static_cast<const DateType32*>(value.Address());
    return date.IsZero() ? GetSystemDate() : date;
}
void PickDate(FormObjTag* object, int32_t daysOn) {
    // Counts from the typed date, or from today in an empty field, where 1 gives tomorrow and -1
    // yesterday. The result stays typed text and isn't stored yet.
    if (TakesInput(object)) TypeText(object, DateToString(DateAdd(ShownDate(object), daysOn)));
}
void ChooseDate(FormObjTag* object, DateType32 date) {
    // The editing must have begun before typed is set. The form hears of the date before it is
    // stored, and what stands in date after that event is the value that gets stored.
    if (!TakesInput(object) || !BeginEdit(object)) return;
    WindowAtWork atWork(object->manager->window);
    object->typed = DateToString(date);
    SendEvent(object, kFormDatePicked, reinterpret_cast<int64_t>(&date));
    StoreValue(object, FieldValue::Of(date));
}

void ClickListHeader(FormObjTag* list, int16_t field) {
    if (!Focus(list)) return;
    WindowAtWork atWork(list->manager->window);
    SendEvent(list, kFormHeaderClick, field);
}

void ClickRow(FormObjTag* list, int32_t row, bool twice) {
    // The list gets the focus even when the click lies below its last row: with 5 rows, row 5
    // focuses the list and chooses nothing.
    if (!Focus(list) || row < 0 || row >= list->list->count) return;
    ClickListRow(list, row);
    // Choosing the row can bring up a box, so the second half of a double click asks again.
    if (twice && TakesInput(list)) OpenListRow(list, false);
}

// --- Commands ---

int32_t RunCommand(FormWinTag* window, const char* command) {
    if (window) return TakesInput(window) ? RunUserCommand(window, command) : kErrFailure;
    const CCommandAndArgs wanted(command);
    const FormWinTag* front = FrontFormWindow();
    const KXCommand* found = KXCommands.Find(wanted.GetCommand());
    // Without a window the command comes from outside any form. Behind a modal front window it
    // must be found and be marked as fit for that state; an unknown one fails there, but is passed
    // on to ExecuteCommand when no modal window is in front.
    const bool mayRun = !front || !front->isModal ||
                        (found && found->IsExecutableFromModalState(wanted.GetArguments(), &KXCommands));
    return mayRun && !FrontMessageBox() ? ExecuteCommand(wanted) : kErrFailure;
}

std::vector<CKXNavBar::Entry> OpenStripMenu(FormWinTag* window, const CKXNavBar::Button& button) {
    if (button.entries.empty() || !TakesInput(window)) return {};
    window->bar->BeginSubMenu(button);
    // A copy, so the pointer sent to the form stays good while it adds to the bar's menu.
    const Util::TString command = button.command;
    SendEvent(window->manager, kFormBarDropDown, reinterpret_cast<int64_t>(command.c_str()),
              reinterpret_cast<int64_t>(window->bar.get()));
    return window->bar->GetSubMenu();
}

void EnterSearch(FormWinTag* window, bool enters) {
    if (!IsOpen(window)) return;
    // Set even in a window that is held back, so that the mark can't stay on after the box has
    // lost the keyboard. Only the command waits for TakesInput, which is asked after the focused
    // field was left.
    window->manager->ribbonTextBox = enters;
    if (enters) FormMgrExit(window->manager);
    CArguments arguments;
    arguments.PutString("GotFocus", enters ? "1" : "0");
    if (TakesInput(window)) ExecuteCommandInContext(window->commands.get(), {kSearchEntered, arguments});
}

void Search(FormWinTag* window, const char* text, bool backward) {
    CArguments arguments;
    // The first "rent" looks for lines, the second "rent" goes on to the next match. An empty text
    // is a new search each time. The direction counts only for a repeated text.
    const bool isSame = window->bar->searched == text && *text;
    if (isSame) {
        arguments.PutBool("NextLine", !backward);
    } else {
        arguments.PutString("SearchText", text);
    }
    if (!TakesInput(window)) return;
    // Remembered only when the command is going to run; a text refused above still counts as new
    // the next time.
    window->bar->searched = text;
    const Util::TString command =
        Util::TString(isSame ? kGoToMatch : kSearchLines) + "?" + arguments.GetText();
    RunUserCommand(window, command);
}

void RunMenuItem(int32_t item) {
    FormWinTag* front = FrontFormWindow();
    if (FrontMessageBox() || (front && front->isModal)) return;
    // Typed text is stored before a command sees the window, and a value that can't be stored
    // stops the command. Reverting drops it instead, so a wrong entry can't block its own undoing.
    if (front && item == kMenuRevert) {
        DropAllTyped(front);
    } else if (front && !StoreAllTyped(front)) {
        return;
    }
    WindowDoCommand(front ? front->handle : nullptr, item, 1);
}

MenuInfo* OpenContextMenu(FormObjTag* object) {
    if (!TakesInput(object)) return nullptr;
    FormWinTag* window = object->manager->window;
    // The form answers with the menu's address as a number; 0 means that there is none.
    auto* menu = reinterpret_cast<MenuInfo*>(AskPartThenWindow(window, object, kFormContextMenu));
    if (menu) PrepareContextMenu(menu);
    return menu;
}

void CloseContextMenu(FormObjTag* object, MenuInfo* menu, int32_t item) {
    FormWinTag* window = object->manager->window;
    // The form gets its menu back whether or not an item was chosen, and before the item runs, so
    // the item must not rely on the menu.
    AskPartThenWindow(window, object, kFormFreeContextMenu, reinterpret_cast<int64_t>(menu));
    if (!item) return;
    // RunMenuItem does nothing while a modal window is in front, so there the item goes to the
    // form itself.
    if (!window->isModal) return RunMenuItem(item);
    AskPartThenWindow(window, object, kFormMenuCommand, item);  // the program's own commands wait for it
}

}  // namespace Input
