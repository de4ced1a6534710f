/*
 * Acts out a script's steps as a user would do them at the screen, and reads back or compares what
 * is shown. An action first refuses to run while a message box is open, then looks up the named
 * thing among the objects in sight, and hands it to GetHands() for the actual gesture. Whatever
 * can't be found or done ends in a User::Error that says what was there instead. A gesture may
 * close the window or raise a message, so the code asks for both before it touches an object
 * again.
 */
#include "host/screen/screenengine/user.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "host/books/postingkernel/ledger.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/hands.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/transactionlist.h"
#include "host/screen/screenengine/view.h"

namespace {

using ScreenText::IsSame;
using ScreenText::Quoted;

// Being marked as not returning, it lets functions such as FindColumn end in a failure without a
// return value, and lets callers use a pointer right after its null check.
[[noreturn]] void Fail(const std::string& what) {
    throw User::Error(what);
}

// With 43 texts it quotes 40 and adds "and 3 more", so that a long list doesn't swamp the error.
std::string Listed(const std::vector<std::string>& texts) {
    constexpr size_t kMost = 40;
    std::string list;
    for (size_t i = 0; i < std::min(texts.size(), kMost); ++i) list += (i ? ", " : "") + Quoted(texts[i]);
    if (texts.size() > kMost) list += " and " + std::to_string(texts.size() - kMost) + " more";
    return list.empty() ? "nothing" : list;
}

// --- Acting ---

void NeedNoMessage() {
    // A box has to be dealt with by Answer before other actions go on, so this stands first in
    // them.
    if (OpenMessageBox* box = FrontMessageBox()) Fail("a message is open: " + Quoted(ScreenText::Of(*box)));
}

// Gives a window or throws, so callers needn't check for null. The click helpers ask
// FrontFormWindow themselves, because there no window only means that nothing was found.
FormWinTag* Front() {
    FormWinTag* window = FrontFormWindow();
    if (!window) Fail("no window is open");
    return window;
}

std::string TitleOf(const FormWinTag* window) {
    return Quoted(window->title.c_str());
}

// --- Finding what a person names ---

int16_t AsId(const std::string& text) {
    int16_t id = 0;
    const char* end = text.data() + text.size();
    auto [last, error] = std::from_chars(text.data(), end, id);
    return error == std::errc() && last == end ? id : int16_t(0);
}

// Narrows only the search by label; FindField reaches objects of other sorts when given their id.
bool HoldsData(const FormObjTag* object) {
    return object->IsField() || object->type == ObjectType::kCheck || object->type == ObjectType::kRadio ||
           object->type == ObjectType::kList;
}

// Scripts that were written before a field or a column was renamed go on finding it: its layout says
// `formerly "…"`.
std::string FormerLabelOf(const FormObjTag* object) {
    return object->look ? object->look->Text("formerly") : "";
}

FormObjTag* FindField(const std::string& name) {
    FormWinTag* window = Front();
    // A number is taken as an id and nothing else: when no object has it, the search fails here
    // and doesn't go on to labels that happen to read the same.
    if (int16_t id = AsId(name)) {
        if (FormObjTag* object = FindObject(window->manager, id)) return object;
        for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {  // those below a table too
            if (object->id == id) return object;
        }
        Fail("there is no object " + name + " in " + TitleOf(window));
    }
    std::vector<FormObjTag*> found;
    std::vector<std::string> labels;
    for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        std::string label = ScreenText::LabelOf(object);
        if (!HoldsData(object) || label.empty()) continue;
        // Collected for the error message, whether the name fits or not.
        labels.push_back(label);
        if (IsSame(label, name) || IsSame(FormerLabelOf(object), name)) found.push_back(object);
    }
    // Two fields with one label are an error and not a guess. The ids in the message can be used
    // as the name instead.
    if (found.size() == 1) return found.front();
    if (found.empty()) {
        Fail("there is no field " + Quoted(name) + " in " + TitleOf(window) + ", but " + Listed(labels));
    }
    std::string ids;
    for (const FormObjTag* object : found) ids += " " + std::to_string(object->id);
    Fail("several fields of " + TitleOf(window) + " are called " + Quoted(name) +
         "; name one by its id:" + ids);
}

// A column answers to its title, to its number written out, or to its former title, which counts
// only when there is one.
bool IsCalled(const TevraTableTag* table, const TevraTableFieldType& field, const std::string& name) {
    const std::string former = FormerTitleOf(table, field.id);
    return IsSame(field.title.c_str(), name) || name == std::to_string(field.id) ||
           (!former.empty() && IsSame(former, name));
}

bool HasColumn(const TevraTableTag* table, const std::string& title) {
    return std::ranges::any_of(table->fields, [&](const TevraTableFieldType& field) {
        return field.visible && IsCalled(table, field, title);
    });
}

// Of those that have the column, the one with the focus.
TevraTableTag* FindTable(FormWinTag* window, const std::string& column) {
    // The focused table may come twice in this list, first here and again among the objects in
    // sight. That does no harm, since the search below stops at the first table that fits.
    std::vector<TevraTableTag*> tables;
    if (FormObjTag* focused = FocusedObject(window); focused && focused->table)
        tables.push_back(focused->table);
    for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        if (object->table) tables.push_back(object->table);
    }
    if (tables.empty()) Fail("there is no table in " + TitleOf(window));
    const auto found =
        std::ranges::find_if(tables, [&](const auto* table) { return HasColumn(table, column); });
    // When no table has the column, the first one is returned all the same: FindColumn then fails
    // on it and lists the titles it does have.
    return found != tables.end() ? *found : tables.front();
}

// Hidden columns are neither found nor listed, just as in HasColumn, so a column that decided the
// choice of the table is found here too.
int16_t FindColumn(const TevraTableTag* table, const std::string& title) {
    std::vector<std::string> titles;
    for (const TevraTableFieldType& field : table->fields) {
        if (!field.visible) continue;
        if (IsCalled(table, field, title)) return field.id;
        titles.push_back(field.title.c_str());
    }
    Fail("there is no column " + Quoted(title) + ", but " + Listed(titles));
}

// --- What can be clicked: each sort answers whether it had something of that name ---

bool IsClickable(const FormObjTag* object) {
    // The layout can give an object of another type the role of a link, which makes it clickable
    // by its words.
    bool isLink = object->look && object->look->Text("role") == "link";
    return object->type == ObjectType::kButton || object->type == ObjectType::kCheck ||
           object->type == ObjectType::kRadio || object->type == ObjectType::kLink || isLink;
}

// By its number, and after the pane has done what it left for idle time. Null: it is none of the pane's.
FormObjTag* LineOfSidePane(const std::string& what) {
    // Words give 0 and leave at once, so only a number can name a line of the pane.
    FormWinTag* window = AsId(what) ? FrontFormWindow() : nullptr;
    if (!window) return nullptr;
    for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        if (object->id != AsId(what) || object->type != ObjectType::kHtml || !LiesOnSidePane(object))
            continue;
        ScriptThread::Step([] { CNotify<CNotifyFinishIdleWork>::NotifyAll(nullptr); });
        return object;
    }
    return nullptr;
}

// A text of the form that is nothing but a link with these words.
FormObjTag* LinkInText(const std::string& what) {
    FormWinTag* window = FrontFormWindow();
    if (!window) return nullptr;
    for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        const std::string_view html = object->title.c_str();
        // The bracket before the words makes them match as a whole: "all" doesn't find a link that
        // reads "Show all". Anything before or after the link rules the text out as well.
        const bool isLink = html.starts_with("<a href=") && html.ends_with(">" + what + "</a>");
        if (object->type == ObjectType::kHtml && isLink && !LiesOnSidePane(object)) return object;
    }
    return nullptr;
}

// Where the first link of a text leads; empty: there is none.
std::string TargetOfLink(std::string_view html) {
    constexpr std::string_view kOpening = "href=";
    const size_t at = html.find(kOpening);
    if (at == std::string_view::npos) return {};
    const std::string_view quoted = html.substr(at + kOpening.size());
    // Whichever quote follows the equals sign is also looked for as the closing one. For 'ab' it
    // is found at 3, so 3 - 1 = 2 characters are taken from position 1.
    return std::string(quoted.substr(1, quoted.find(quoted.front(), 1) - 1));
}

// The first link of that line of the side pane, or the link with these words.
bool ClickInText(const std::string& what) {
    // A number looks only on the side pane and words only outside it, so the two kinds of name
    // can't get in each other's way.
    FormObjTag* line = AsId(what) ? LineOfSidePane(what) : LinkInText(what);
    if (!line) return false;
    const std::string target = TargetOfLink(line->title.c_str());
    if (target.empty()) Fail("line " + what + " has no link");
    GetHands().ClickLink(line, target);
    return true;
}

// An id reaches an object of any type in sight, while words reach only clickable ones, by their
// present or former label. The words that didn't fit go into what is offered, for the error that
// Click raises if no other sort has the name either.
bool ClickOnForm(const std::string& what, std::vector<std::string>& offered) {
    FormWinTag* window = FrontFormWindow();
    if (!window) return false;
    int16_t id = AsId(what);
    for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        bool isMeant = id ? object->id == id
                          : IsClickable(object) &&
                                (IsSame(object->title.c_str(), what) || IsSame(FormerLabelOf(object), what));
        if (!isMeant) {
            if (IsClickable(object)) offered.push_back(object->title.c_str());
            continue;
        }
        // A disabled object ends the search with an error instead of letting a later one with the
        // same name be clicked.
        if (!object->IsEnabled()) Fail(Quoted(what) + " is disabled");
        GetHands().Click(object);
        return true;
    }
    return false;
}

// A tab can be named by its title or its number. The first tab control in sight that has it is
// used.
bool ClickTab(const std::string& what, std::vector<std::string>& offered) {
    FormWinTag* window = FrontFormWindow();
    if (!window) return false;
    for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        for (const auto& [tab, title] : ScreenText::TabsOf(object)) {
            offered.push_back(title);
            if (!IsSame(title, what) && AsId(what) != tab) continue;
            GetHands().ClickTab(object, tab);
            return true;
        }
    }
    return false;
}

// --- Rows of a list, be it a table or not ---

std::vector<FormObjTag*> ListsInSight() {
    FormWinTag* window = FrontFormWindow();
    std::vector<FormObjTag*> lists;
    if (window) lists = ScreenText::ObjectsInSight(window);
    // Keeps the objects that are lists themselves and the tables that are shown as lists; tables
    // for entering lines are not meant by a row number.
    std::erase_if(lists, [](const FormObjTag* object) {
        return !object->list && !(object->table && IsListTable(object->table));
    });
    return lists;
}

int64_t RowCount(const FormObjTag* list) {
    return list->table ? TableGetTotRows(list->table) : ListRowCount(list);
}

// Rows count from 0 here, and only visible columns contribute, so that a row can't be found by a
// text the user doesn't see.
std::vector<std::string> RowTexts(FormObjTag* list, int64_t row) {
    if (!list->table) return ListTexts(list, kListRow, row);
    std::vector<std::string> texts;
    for (const TevraTableFieldType& field : list->table->fields) {
        if (field.visible) texts.push_back(ScreenText::CellOf(list->table, row, field.id));
    }
    return texts;
}

// Not on a box, which would be ticked.
void ClickRow(FormObjTag* list, int64_t row) {
    if (!list->IsEnabled()) Fail("the list is disabled");
    if (!list->table) return GetHands().ClickRow(list, int32_t(row));
    // The cells run parallel to the fields of the table, so one index serves both. A negative
    // check marks a cell without a box, and the first visible one of these is clicked.
    const ShownRow shown = GetShownRow(list->table, row);
    for (size_t i = 0; i < shown.cells.size(); ++i) {
        const TevraTableFieldType& field = list->table->fields[i];
        if (field.visible && shown.cells[i].check < 0)
            return GetHands().ClickCell(list->table, row, field.id);
    }
}

// Before any object with that number: one counts the rows, and sees no numbers of objects.
bool ClickRowByNumber(const std::string& what) {
    const int16_t number = AsId(what);
    for (FormObjTag* list : ListsInSight()) {
        // Scripts count rows from 1. With lists of 2 and 5 rows, "3" skips the first and clicks
        // index 2 of the second. If no list is that long, Click goes on to try the number as an
        // id.
        if (number < 1 || number > RowCount(list)) continue;
        ClickRow(list, number - 1);
        return true;
    }
    return false;
}

// By one of its texts when no other row has the same.
bool ClickRowByText(const std::string& what, std::vector<std::string>& offered) {
    for (FormObjTag* list : ListsInSight()) {
        // The list is read to its end before anything is clicked, or a second row with the same
        // text would go unnoticed. A row that shows the text in two columns counts once, and a
        // later list isn't looked at when this one has a match.
        std::vector<int64_t> meant;
        for (int64_t row = 0; row < RowCount(list); ++row) {
            const std::vector<std::string> texts = RowTexts(list, row);
            if (std::ranges::any_of(texts, [&](const std::string& text) { return IsSame(text, what); }))
                meant.push_back(row);
            offered.push_back("row " + std::to_string(row + 1));
        }
        if (meant.size() > 1) Fail("several rows show " + Quoted(what) + "; name one by its number");
        if (meant.empty()) continue;
        ClickRow(list, meant.front());
        return true;
    }
    return false;
}

// The first list of transactions that has the column; the one with the focus goes before.
bool SortTransactions(FormWinTag* window, const std::string& column) {
    std::vector<FormObjTag*> objects = ScreenText::ObjectsInSight(window);
    // Nothing may have the focus, in which case a null goes in at the front; the loop below skips
    // it.
    objects.insert(objects.begin(), FocusedObject(window));
    for (FormObjTag* list : objects) {
        if (!list || !list->list || !list->list->transactions) continue;
        for (const auto& title : FOTxlGetTitles(list->list->transactions)) {
            if (!IsSame(title.second.c_str(), column)) continue;
            GetHands().ClickTitle(list, title.first);
            return true;
        }
    }
    return false;
}

bool ClickBar(const std::string& what, std::vector<std::string>& offered) {
    FormWinTag* window = FrontFormWindow();
    if (!window) return false;
    for (const CKXNavBar::Button& button : window->bar->GetOfferedButtons()) {
        offered.push_back(button.label.c_str());
        // A button can be named by its label or by its command, though only labels are offered in
        // the error.
        if (!IsSame(button.label.c_str(), what) && !IsSame(button.command.c_str(), what)) continue;
        if (!button.isEnabled) Fail(Quoted(what) + " is disabled");
        GetHands().ClickStrip(window, button);
        return true;
    }
    return false;
}

// One reads the menus of the strip before those of the program.
bool ClickBarMenu(const std::string& what, std::vector<std::string>& offered) {
    FormWinTag* window = FrontFormWindow();
    if (!window) return false;
    for (const CKXNavBar::Button& button : window->bar->GetOfferedButtons()) {
        // The buttons are asked for their menus one after the other until an entry fits, so
        // buttons behind that one are not asked.
        for (const CKXNavBar::Entry& entry : Input::OpenStripMenu(window, button)) {
            if (entry.IsSeparator()) continue;
            offered.push_back(entry.label.c_str());
            if (!IsSame(entry.label.c_str(), what)) continue;
            GetHands().ChooseFromStrip(window, button, entry);
            return true;
        }
    }
    return false;
}

// Lines without an item number are passed over. Without that test the 0 that AsId gives for
// ordinary words would match them. A command may be written with or without its "kxw:" in front.
const MenuLine* FindLine(const std::vector<MenuLine>& lines, const std::string& what) {
    auto line = std::find_if(lines.begin(), lines.end(), [&](const MenuLine& each) {
        return each.item && (IsSame(each.text.c_str(), what) || AsId(what) == each.item ||
                             each.command == what.c_str() || each.command == ("kxw:" + what).c_str());
    });
    return line == lines.end() ? nullptr : &*line;
}

// The menu and all other windows wait until a modal window has closed.
const FormWinTag* ModalWindow() {
    const FormWinTag* front = FrontFormWindow();
    return front && front->isModal ? front : nullptr;
}

bool ClickMenu(const std::string& what) {
    if (ModalWindow()) return false;
    for (HMENU menu : GetMenuBar()) {
        // The lines and whether they are enabled are read only once PrepareMenu has run for the
        // menu.
        PrepareMenu(menu);
        const MenuLine* line = FindLine(menu->lines, what);
        if (!line) continue;
        // The first line of that name decides: if it is disabled, the menus after it aren't tried.
        if (!line->isEnabled) Fail(Quoted(what) + " is disabled in the menu");
        GetHands().ChooseFromMenu(menu, line->item);
        return true;
    }
    return false;
}

bool RunGlobalCommand(const std::string& what) {
    // The name as given goes before the one with the prefix, and the first that exists runs,
    // without a window to act on.
    for (const std::string& command : {what, "kxw:" + what}) {
        if (!KXCommands.Exists(command.c_str())) continue;
        ScriptThread::Step([command] { Input::RunCommand(nullptr, command.c_str()); });
        return true;
    }
    return false;
}

// --- Opening ---

TViewType FindView(const std::string& name) {
    for (int32_t view = 1; view < TVIEW_TOTVIEWS; ++view) {
        if (IsSame(HostText(kTextsViewNames, view).c_str(), name)) return TViewType(view);
    }
    return TVIEW_ANY;
}

// True means only that the opening was started; User::Open looks afterwards for what came of it.
bool OpenNew(TViewType view) {
    auto open = GetFormsLibrary().EditTransFromMenu;
    if (view == TVIEW_ANY || !open) return false;
    ScriptThread::Step([open, view] { open(view, 0); });
    return true;
}

void OpenStored(const std::string& what, const std::string& document) {
    TViewType view = FindView(what);
    // The kind has to be known before the document can be looked up, since FindDocument searches
    // within one view and gives 0 when it finds nothing.
    if (view == TVIEW_ANY) Fail(Quoted(what) + " is no kind of transaction");
    uint32_t recNum = FindDocument(view, document.c_str());
    if (!recNum) Fail("there is no " + what + " " + Quoted(document));
    auto open = GetFormsLibrary().EditTransaction;
    if (open) ScriptThread::Step([open, recNum, view] { open(recNum, view); });
}

}  // namespace

void User::Open(const std::string& what, const std::string& document, Here) {
    NeedNoMessage();
    // Asked here because RunGlobalCommand and OpenNew don't look for a modal window themselves,
    // and ClickMenu would only report that it found nothing.
    if (const FormWinTag* modal = ModalWindow())
        Fail(Quoted(modal->title.c_str()) + " has to be closed first");
    if (!document.empty()) {
        OpenStored(what, document);
    } else if (!ClickMenu(what) && !RunGlobalCommand(what) && !OpenNew(FindView(what))) {
        Fail("there is no window, command or menu item " + Quoted(what));
    }
    // A message is as good as a window here, for what was opened may have begun with one.
    if (!FrontFormWindow() && !FrontMessageBox()) Fail(Quoted(what) + " has opened no window");
}

// False: it can't be left now, for a message has opened, or a line break has closed the window.
static bool TypeInto(FormObjTag* object, const std::string& name, const std::string& text) {
    // Fetched before typing, because the object may be gone together with its window afterwards
    // and must not be asked any more.
    const FormWinTag* window = object->manager->window;
    const bool isTyped = GetHands().Type(object, text);
    const bool isOpen = IsLiveHandle(window, kFormWindowHandle);
    // A closed window is reported first, since the interrupted typing is then its consequence and
    // not a refusal of the field.
    if (!isTyped && !isOpen) Fail("the window has closed before all of " + Quoted(text) + " was typed");
    if (!isTyped) Fail(name + " can't be changed");
    return isOpen && !FrontMessageBox();
}

void User::Type(const std::string& field, const std::string& text, Here) {
    NeedNoMessage();
    FormWinTag* front = Front();
    // The search box of the bar goes before fields of the same name. An empty name is kept from
    // matching a bar whose search label is empty.
    if (IsSame(front->bar->GetSearchLabel().c_str(), field) && !field.empty()) {
        GetHands().Search(front, text);
        return;
    }
    FormObjTag* object = FindField(field);
    if (object->type == ObjectType::kCheck || object->type == ObjectType::kRadio) {
        // Clicked only when it shows something else: asking for the value it already has must not
        // switch it.
        if (!IsSame(ScreenText::ValueOf(object), text)) GetHands().Click(object);
        return;
    }
    if (!TypeInto(object, Quoted(field), text)) return;
    GetHands().Press(front, kKeyTab);
    // Tab leaves the field, and a field that still counts as being typed in has refused the text.
    // The order of the tests matters: the object may be read only after its window is known to be
    // there.
    bool isRefused = !FrontMessageBox() && IsLiveHandle(front, kFormWindowHandle) && object->isTyping;
    if (isRefused) Fail(Quoted(field) + " doesn't take " + Quoted(text));
}

static void ChooseIn(FormObjTag* object, const std::string& field, const std::string& entry) {
    // A list may have something to say before it drops.
    const std::vector<Util::TString> texts = ScriptThread::StepFor([=] { return Input::EntryTexts(object); });
    // The message has to be answered first, so the choice is left undone without an error.
    if (FrontMessageBox()) return;
    std::vector<std::string> entries;
    for (const Util::TString& text : texts) entries.push_back(text.c_str());
    auto place = std::find_if(entries.begin(), entries.end(), [&](const auto& text) {
        // An entry "Net 30", tab, "30 days" can be chosen as "Net 30" or by its whole text.
        // Without a tab the whole text is its first column.
        return IsSame(text, entry) || IsSame(text.substr(0, text.find('\t')), entry);  // by its first column
    });
    if (place == entries.end())
        Fail(Quoted(field) + " doesn't offer " + Quoted(entry) + ", but " + Listed(entries));
    int32_t index = int32_t(place - entries.begin());
    // Kept to compare afterwards: a refused choice is an error only if the same window is still in
    // front.
    const FormWinTag* window = Front();
    if (!GetHands().Choose(object, index) && FrontFormWindow() == window) {  // else it has opened a dialog
        Fail(Quoted(field) + " doesn't take " + Quoted(entry));
    }
}

void User::Choose(const std::string& field, const std::string& entry, Here) {
    NeedNoMessage();
    ChooseIn(FindField(field), field, entry);
}

namespace {

std::string NameOfCell(int row, const std::string& column) {
    return "row " + std::to_string(row) + ", " + Quoted(column);
}

FormObjTag* FindCell(TevraTableTag* table, int row, const std::string& column) {
    const int16_t id = FindColumn(table, column);
    const int64_t count = TableGetTotRows(table);
    // One row more than there are is let through, so with 3 rows 4 passes and 5 fails. Whether
    // that row can be entered is left to EnterCell; User::ClickCell and CellText demand a row that
    // exists.
    if (row < 1 || row > count + 1)
        Fail("the table has " + std::to_string(count) + " rows, not " + std::to_string(row));
    // This handle belongs to the column and not to one row, so the row has to be entered before
    // anything is typed or chosen through it.
    FormObjTag* cell = TableGetObjHandle(table, id);
    if (!cell) Fail(NameOfCell(row, column) + " can't be entered");
    return cell;
}

void EnterCell(FormObjTag* cell, int row, const std::string& column) {
    // From here on rows count from 0, while the messages keep the script's number.
    if (!GetHands().EnterCell(cell->table, row - 1, cell->columnId))
        Fail(NameOfCell(row, column) + " can't be entered");
}

// False: it is no check box, but a text.
bool TickCell(FormObjTag* cell, int row, const std::string& column, const std::string& text) {
    if (cell->type != ObjectType::kCheck) return false;
    // Reads the cell anew at each call, so the same question serves before and after the click.
    const auto isSo = [=] { return IsSame(ScreenText::CellOf(cell->table, row - 1, cell->columnId), text); };
    if (isSo()) return true;
    const FormWinTag* window = cell->manager->window;
    GetHands().ClickCell(cell->table, row - 1, cell->columnId);
    // The cell may be read again only while its window is there. A message explains an unchanged
    // box well enough, so it isn't reported as a failure.
    if (!FrontMessageBox() && IsLiveHandle(window, kFormWindowHandle) && !isSo())
        Fail(NameOfCell(row, column) + " can't be changed");
    return true;
}

}  // namespace

void User::Pick(int row, const std::string& column, const std::string& entry, Here) {
    NeedNoMessage();
    FormObjTag* cell = FindCell(FindTable(Front(), column), row, column);
    EnterCell(cell, row, column);
    // The editor of the cell is handled like any other field with a list, and errors name the
    // column alone.
    ChooseIn(cell, column, entry);
}

void User::Cell(int row, const std::string& column, const std::string& text, Here) {
    NeedNoMessage();
    FormWinTag* window = Front();
    FormObjTag* cell = FindCell(FindTable(window, column), row, column);
    // A check box is finished with one click at most and needs neither entering nor Tab.
    if (TickCell(cell, row, column, text)) return;
    EnterCell(cell, row, column);
    // Entering the row may have raised a message, for instance about the row that was left; then
    // nothing is typed.
    if (FrontMessageBox()) return;
    if (TypeInto(cell, NameOfCell(row, column), text)) GetHands().Press(window, kKeyTab);
}

void User::Click(const std::string& what, Here) {
    NeedNoMessage();
    std::vector<std::string> offered;
    // Neither of these two adds to what is offered. A "3" is first a row, then a line of the side
    // pane, then an object, a tab and so on, ending with the item number of a menu line.
    if (ClickRowByNumber(what) || ClickInText(what)) return;
    // The order decides between things of the same name: what lies on the form goes before the
    // bar, and the bar before the menu. Each part stops the chain once it has clicked.
    if (ClickOnForm(what, offered) || ClickTab(what, offered) || ClickRowByText(what, offered) ||
        ClickBar(what, offered) || ClickBarMenu(what, offered) || ClickMenu(what))
        return;
    Fail("there is nothing to click called " + Quoted(what) + ", but " + Listed(offered));
}

void User::ClickCell(int row, const std::string& column, Here) {
    NeedNoMessage();
    TevraTableTag* table = FindTable(Front(), column);
    const int16_t id = FindColumn(table, column);
    if (row < 1 || row > TableGetTotRows(table)) Fail("the table has no row " + std::to_string(row));
    const FormObjTag* cell = TableGetObjHandle(table, id);
    // Noted before the click, while the button is pressed after it, and only if no message has
    // come up. The handle is asked for again then, since the click may have changed what it stood
    // for.
    const bool hasButton = cell && cell->button.clicked;
    GetHands().ClickCell(table, row - 1, id);
    if (hasButton && !FrontMessageBox()) GetHands().ClickButton(TableGetObjHandle(table, id));
}

void User::Sort(const std::string& column, Here) {
    NeedNoMessage();
    // Lists of transactions go before tables, even if a table with such a column has the focus.
    if (SortTransactions(Front(), column)) return;
    TevraTableTag* table = FindTable(Front(), column);
    int16_t id = FindColumn(table, column);
    GetHands().ClickTitle(table->object, id);
}

void User::Scan(const std::string& barcode, Here) {
    NeedNoMessage();
    GetHands().Scan(Front(), barcode);
}

void User::Press(int16_t key, Here) {
    NeedNoMessage();
    GetHands().Press(Front(), key);
}

void User::Answer(const std::string& button, Here) {
    OpenMessageBox* box = FrontMessageBox();
    if (!box) Fail("no message is open that " + Quoted(button) + " would answer");
    // A box without text is an error of its own, since a script could otherwise answer a message
    // that nobody could read.
    if (box->text.IsEmpty()) Fail("the message says nothing: its text is missing from the resources");
    std::vector<std::string> captions;
    // One caption for each button in the same order, so the place found below is also the number
    // of the button.
    for (const Util::TString& caption : box->buttons) captions.push_back(ScreenText::Plain(caption.c_str()));
    auto place = std::find_if(captions.begin(), captions.end(),
                              [&](const auto& text) { return IsSame(text, button); });
    // In a box that takes input, a text that is no caption is entered and confirmed with the
    // default button. "OK" therefore presses that button if there is one, and "Miller" is typed.
    if (place == captions.end() && box->input != BoxInput::kNone) {
        GetHands().Answer(box, box->defaultButton, button);
        return;
    }
    if (place == captions.end()) {
        Fail("the message " + Quoted(ScreenText::Of(*box)) + " has no button " + Quoted(button) + ", but " +
             Listed(captions));
    }
    GetHands().Answer(box, int32_t(place - captions.begin()));
}

void User::Close(Here) {
    NeedNoMessage();
    GetHands().Close(Front());
}

std::string User::Field(const std::string& field, Here) {
    // A number that is a line of the side pane is read there, after its idle work is done; other
    // names go to the fields. An open message doesn't stop the reading.
    const FormObjTag* line = LineOfSidePane(field);
    return ScreenText::ValueOf(line ? line : FindField(field));
}

std::string User::CellText(int row, const std::string& column, Here) {
    TevraTableTag* table = FindTable(Front(), column);
    int16_t id = FindColumn(table, column);
    // The row below the last one, which FindCell lets through, has no text to read and is refused.
    if (row < 1 || row > TableGetTotRows(table)) Fail("the table has no row " + std::to_string(row));
    return ScreenText::CellOf(table, row - 1, id);
}

// An empty text stands for "no message", which is how ExpectMessage tells the two apart.
std::string User::Message() {
    OpenMessageBox* box = FrontMessageBox();
    return box ? ScreenText::Of(*box) : "";
}

std::string User::Window(Here) {
    return ScreenText::Of(Front());
}

namespace {

void Compare(const std::string& where, const std::string& wanted, const std::string& found) {
    // Blanks around the texts don't count, but the rest has to agree exactly, upper and lower case
    // included.
    if (ScreenText::Trimmed(wanted) == ScreenText::Trimmed(found)) return;
    Fail(where + " shows " + Quoted(found) + ", not " + Quoted(wanted));
}

}  // namespace

void User::Expect(const std::string& field, const std::string& text, Here here) {
    // Field would read behind an open message, so the check for one is made here.
    NeedNoMessage();
    Compare(Quoted(field), text, Field(field, here));
}
void User::ExpectCell(int row, const std::string& column, const std::string& text, Here here) {
    NeedNoMessage();
    Compare(NameOfCell(row, column), text, CellText(row, column, here));
}
void User::ExpectMessage(const std::string& text, Here) {
    std::string shown = Message();
    if (shown.empty()) Fail("no message is open that says " + Quoted(text));
    // A part of the message is enough and case doesn't matter: "not found" fits "Item Not Found.".
    if (!Util::FindString(shown.c_str(), text.c_str(), 0, Util::kIgnoreCase)) {
        Fail("the message says " + Quoted(shown) + ", not " + Quoted(text));
    }
}
