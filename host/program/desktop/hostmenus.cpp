/*
 * Builds Qt menus from the engine's menu lines and from what a window offers, and hands what is
 * chosen to Input. The main menu runs its item straight from the triggered signal. The other menus
 * only note the choice, turn a nested message loop until the menu is hidden, and act after that,
 * if the window's handle is still live. For the keyboard, tabs, buttons, strip commands and links
 * are gathered as Choice records, given access letters together and shown through Offer. UseKey
 * searches the same menu lines by their key text while no menu is open.
 */
#include "host/program/desktop/hostmenus.h"

#include <QKeySequence>
#include <algorithm>
#include <functional>
#include <tuple>

#include "host/ground/base/messageloop.h"
#include "host/program/desktop/htmltext.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/spots.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/accesskeys.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/view.h"

namespace HostMenus {

namespace {

// An editor keeps what every editor has.
bool IsForEditing(const QKeyEvent& event) {
    // QKeyEvent::matches asks for the platform's own bindings, so one command may be met by
    // several keys here, not by Ctrl+C and its like alone.
    constexpr QKeySequence::StandardKey kEditing[] = {QKeySequence::Copy,  QKeySequence::Cut,
                                                      QKeySequence::Paste, QKeySequence::Undo,
                                                      QKeySequence::Redo,  QKeySequence::SelectAll};
    return std::any_of(std::begin(kEditing), std::end(kEditing),
                       [&](QKeySequence::StandardKey key) { return event.matches(key); });
}

// Sifts keys before UseKey prepares and searches the whole menu, so plain typing doesn't pay for
// that. F1 to F12 pass with or without modifiers, others need Control. The range from Key_Shift to
// Key_Alt holds Shift, Control, Meta and Alt, so Control pressed by itself doesn't count.
bool MayBeShortcut(const QKeyEvent& event) {
    const bool isFunctionKey = event.key() >= Qt::Key_F1 && event.key() <= Qt::Key_F12;
    const bool isHeldOnly = event.key() >= Qt::Key_Shift && event.key() <= Qt::Key_Alt;
    return isFunctionKey || (!isHeldOnly && (event.modifiers() & Qt::ControlModifier));
}

// Lines that begin alike, "Print Forms: Checks…" and "Print Forms: Invoices…", stand in a menu of their own.
// Answers where this one goes, and leaves of its text what is read there.
QMenu* MenuFor(QMenu* shown, QString& text) {
    // "Print Forms: Checks…" gives the group "Print Forms" and leaves "Checks…" in text. A line
    // without a colon and space stays in the menu itself, its text unchanged.
    const qsizetype colon = text.indexOf(": ");
    if (colon < 0) return shown;
    const QString group = text.left(colon);
    text.remove(0, colon + 2);
    // Looks at the last entry only, so the lines of a group must follow one another. A separator
    // or a plain line between them has no menu() and starts a second submenu of the same title.
    // back() needs a list that isn't empty, hence the test before it.
    QMenu* last = shown->isEmpty() ? nullptr : shown->actions().back()->menu();
    return last && last->title() == group ? last : shown->addMenu(group);
}

void AddLines(QMenu* shown, const HostMenu& menu, const std::function<void(int32_t)>& choose) {
    for (const MenuLine& line : menu.lines) {
        if (line.IsSeparator()) {
            shown->addSeparator();
            continue;
        }
        // Qt shows what follows a tab in an action's text in the column for shortcuts, but binds
        // no key to it. The key itself is found by UseKey.
        QString keys = line.keys.IsEmpty() ? QString() : "\t" + TextOf(line.keys);
        QString text = TextOf(line.text);
        // Must come before addAction, for it takes the group's name off the text.
        QMenu* place = MenuFor(shown, text);
        QAction* action = place->addAction(text + keys);
        action->setEnabled(line.isEnabled);
        action->setData(line.item);
        // The item and the function are copied into the handler, which runs long after this loop
        // and its references are gone.
        QObject::connect(action, &QAction::triggered, [choose, item = line.item] { choose(item); });
    }
}

}  // namespace

// The lines are read only after PrepareMenu, so that they show the present state.
void Fill(QMenu* shown, HMENU menu) {
    PrepareMenu(menu);
    shown->clear();
    // clear() takes the submenus' entries out, but the QMenu objects made by addMenu remain
    // children of the shown menu and would pile up with each opening. Direct children are enough,
    // as anything deeper goes with its parent.
    qDeleteAll(shown->findChildren<QMenu*>(Qt::FindDirectChildrenOnly));
    AddLines(shown, *menu, [](int32_t item) { Input::RunMenuItem(item); });
}

// The one at the back comes to the front, so that all have their turn.
bool GoToNextWindow(const QKeyEvent& event) {
    // The modifiers must be Control and nothing else. The key counts as used even if no window is
    // there to come forward.
    if (event.key() != Qt::Key_Tab || event.modifiers() != Qt::ControlModifier) return false;
    std::vector<FormWinTag*> windows = OpenFormWindows();
    std::erase_if(windows, [](const FormWinTag* window) { return window->IsHidden(); });
    // With A, B, C from front to back, C is called, then B, then A again. Calling the second one
    // instead would only swap A and B.
    if (!windows.empty()) Input::Activate(windows.back());
    return true;
}

// Ctrl+Tab is tried first, then the cheap tests, and only then is the menu prepared. False hands
// the key back to the caller.
bool UseKey(const QKeyEvent& event) {
    if (GoToNextWindow(event)) return true;
    if (!MayBeShortcut(event) || IsForEditing(event)) return false;
    QKeySequence keys(event.keyCombination());
    PrepareMenu(nullptr);
    for (HMENU menu : GetMenuBar()) {
        for (const MenuLine& line : menu->lines) {
            // The text of the line, such as "Ctrl+I", is parsed and compared as a key sequence. A
            // disabled line is passed over and doesn't end the search, so a later enabled line
            // with the same key still gets its turn.
            if (line.keys.IsEmpty() || !line.isEnabled || QKeySequence(TextOf(line.keys)) != keys) continue;
            Input::RunMenuItem(line.item);
            // Leaves both loops at once: the first match in the order of the menu bar wins, and
            // the lines aren't touched again after the item has run.
            return true;
        }
    }
    return false;
}

void ShowFor(FormObjTag* object, const QPoint& place) {
    MenuInfo* menu = Input::OpenContextMenu(object);
    if (!menu) return;
    // Taken before the menu opens. While it is open other events are handled, and the object may
    // be gone afterwards, so the window can't be read from it then.
    FormWinTag* window = object->manager->window;
    // Stays 0 when the menu is closed without a choice, and CloseContextMenu is called with that
    // too.
    int32_t chosen = 0;
    QMenu shown;
    AddLines(&shown, *menu->GetMenu(), [&chosen](int32_t item) { chosen = item; });
    shown.popup(place);
    MessageLoop::RunUntil([&shown] { return !shown.isVisible(); });
    if (IsLiveHandle(window, kFormWindowHandle)) Input::CloseContextMenu(object, menu, chosen);
}

namespace {

struct Choice {
    QString label;  // empty: a line between others
    // Called after the menu has closed. The object pointers caught in it are followed only if
    // Offer finds the window still live.
    std::function<void()> act;
    // Of a button that its form has called otherwise: who knows its letter finds it by that.
    QString name = {};
};

// Returns when the menu has closed and the choice has been carried out. The vector must stay
// unchanged until then, as chosen points into it.
void Offer(FormWinTag* window, const std::vector<Choice>& choices, const QPoint& place) {
    const Choice* chosen = nullptr;
    QMenu shown;
    for (const Choice& choice : choices) {
        if (choice.label.isEmpty()) {
            shown.addSeparator();
        } else {
            QObject::connect(shown.addAction(choice.label), &QAction::triggered, [&] { chosen = &choice; });
        }
    }
    if (shown.isEmpty()) return;
    shown.popup(place);
    // Lets the arrow keys and Enter work at once, without a first step into the menu. first()
    // relies on the test for an empty menu above.
    shown.setActiveAction(shown.actions().first());
    MessageLoop::RunUntil([&shown] { return !shown.isVisible(); });
    if (chosen && IsLiveHandle(window, kFormWindowHandle)) chosen->act();
}

Choice CommandChoice(FormWinTag* window, const Util::TString& label, const Util::TString& command) {
    return {TextOf(label), [=] { Input::RunCommand(window, command); }};
}

std::vector<Choice> CommandsOfStrip(FormWinTag* window, size_t first, const QPoint& place) {
    const std::vector<CKXNavBar::Button> buttons = window->bar->GetOfferedButtons();
    std::vector<Choice> choices;
    // The index counts disabled buttons too, for DropFromStrip looks the button up in the full
    // list. If button 2 is disabled, the first choice may be button 3, and it keeps the number 3.
    for (size_t i = first; i < buttons.size(); ++i) {
        if (!buttons[i].isEnabled) continue;
        choices.push_back(CommandChoice(window, buttons[i].label, buttons[i].command));
        // A button with entries of its own opens them in a second menu at the same place, instead
        // of running its command.
        if (!buttons[i].entries.empty()) choices.back().act = [=] { DropFromStrip(window, i, place); };
    }
    return choices;
}

std::vector<Choice> Tabs(const FormWinTag& window, bool ofSidePane) {
    std::vector<Choice> choices;
    for (const Spot& spot : ShownSpots(*window.manager)) {
        if (LiesOnSidePane(spot.object) != ofSidePane) continue;
        for (const auto& [tab, title] : ScreenText::TabsOf(spot.object)) {
            choices.push_back({QString::fromStdString(title),
                               [tabs = spot.object, tab = tab] { Input::OpenTab(tabs, tab); }});
        }
    }
    return choices;
}

// In the panel at the side they are amounts, kinds of transactions and "Edit". What each opens says its line,
// or the heading beside it; a second one, to the payment of an invoice, says it itself.
QString NameOf(const HtmlText::Link& link, const FormObjTag& object) {
    // front() needs at least one link in the object. Links() calls this only for a link it has
    // just found there.
    const bool isFirst = HtmlText(object).Links().front().target == link.target;
    if (!LiesOnSidePane(&object) || !isFirst) return link.text;
    const QString line = QString::fromStdString(ScreenText::ValueOf(&object)).simplified();
    // The line says more than the link, as when only an amount in it is linked: then the whole
    // line is the name.
    if (line != link.text.simplified()) return line;
    // Here the link is the whole line. Its heading is a shown HTML object with the same top that
    // ends at or before the left edge of this one. With the heading "BALANCE" and the line
    // "120.00" the name becomes "Balance: 120.00".
    const auto heading = std::ranges::find_if(object.manager->objects, [&](const auto& other) {
        return other->IsShown() && other->type == ObjectType::kHtml && other->rect.top == object.rect.top &&
               other->rect.right <= object.rect.left;
    });
    if (heading == object.manager->objects.end()) return line;
    return Look::Calm(QString::fromStdString(ScreenText::ValueOf(heading->get()))) + ": " + line;
}

std::vector<Choice> Links(const FormWinTag& window) {
    std::vector<Choice> choices;
    for (const Spot& spot : ShownSpots(*window.manager)) {
        FormObjTag* object = spot.object;
        if (!object->IsEnabled()) continue;
        if (object->type == ObjectType::kLink && !object->title.IsEmpty())
            choices.push_back({TextOf(object->title), [object] { Input::Click(object); }});
        if (object->type != ObjectType::kHtml) continue;
        for (const HtmlText::Link& link : HtmlText(*object).Links()) {
            // An ampersand in the name is doubled, or Qt would take it for the mark of an access
            // key. The target is copied, since the laid out text it came from is gone when the
            // link is clicked.
            choices.push_back({NameOf(link, *object).replace("&", "&&"), [object, target = link.target] {
                                   Input::ClickLink(object, target.toUtf8().constData());
                               }});
        }
    }
    return choices;
}

// "CREDIT/DEBIT" of one that is called "Visa" now; else nothing.
QString NameInLayout(const FormObjTag& button) {
    // A button without a look has an empty name here, and so the answer is empty although the
    // comparison finds a difference.
    const std::string name = button.look ? button.look->Text("title") : "";
    const bool isRenamed = ScreenText::Plain(name) != ScreenText::Plain(button.title.c_str());
    return isRenamed ? QString::fromStdString(name) : QString();
}

// But for those that every window has, which are reached from anywhere. They come as one reads them: a button
// may lie there twice, and look pressed or not.
std::vector<Choice> Buttons(const FormWinTag& window) {
    constexpr int16_t kCommon[] = {kObjOk, kObjCancel, kObjSaveNew, kObjRevert};
    std::vector<Choice> choices;
    std::vector<Spot> spots = ShownSpots(*window.manager);
    // Orders by pane, then top, then left: buttons at (top 10, left 200), (40, 5) and (10, 50)
    // come as 50, 200, 5. Being stable, the sort keeps the order of those at the same place.
    std::ranges::stable_sort(spots, {}, [](const Spot& spot) {
        return std::tuple(LiesOnSidePane(spot.object), spot.rect.top(), spot.rect.left());
    });
    for (const Spot& spot : spots) {
        FormObjTag* object = spot.object;
        const bool isOwn = object->type == ObjectType::kButton && !std::ranges::count(kCommon, object->id);
        if (isOwn && object->IsEnabled() && !object->title.IsEmpty())
            choices.push_back(
                {TextOf(object->title), [object] { Input::Click(object); }, NameInLayout(*object)});
    }
    return choices;
}

// "Visa (R)" where the letter isn't in the text.
QString WithKey(const QString& label, char key) {
    // For "Visa", the key S gives "Vi&sa" and the key R gives "Visa (&R)". Ampersands in the text
    // are doubled before the mark is set, so that the mark is the single one left.
    QString text = QString::fromStdString(ScreenText::Plain(label.toStdString())).replace("&", "&&");
    const qsizetype place = text.indexOf(QChar(key), 0, Qt::CaseInsensitive);
    if (!key) return text;
    return place < 0 ? text + " (&" + QChar(key) + ")" : text.insert(place, '&');
}

}  // namespace

void DropFromStrip(FormWinTag* window, size_t button, const QPoint& place) {
    // Read anew, since the strip may have changed while the menu that leads here was open. The
    // index is checked against the new list for the same reason.
    const std::vector<CKXNavBar::Button> buttons = window->bar->GetOfferedButtons();
    if (button >= buttons.size()) return;
    std::vector<Choice> choices;
    for (const CKXNavBar::Entry& entry : Input::OpenStripMenu(window, buttons[button]))
        choices.push_back(CommandChoice(window, entry.label, entry.command));
    Offer(window, choices, place);
}

void OfferRestOfStrip(FormWinTag* window, size_t first, const QPoint& place) {
    Offer(window, CommandsOfStrip(window, first, place), place);
}

// What lies in the panel at the side comes last, for it takes no letter from the window's own, open or
// folded.
void OfferCommands(FormWinTag* window, const QPoint& place) {
    std::vector<Choice> choices;
    for (const auto& group : {Tabs(*window, false), Buttons(*window), CommandsOfStrip(window, 0, place),
                              Tabs(*window, true), Links(*window)}) {
        // A line goes only between two groups that have something: two tabs, no buttons and three
        // commands make six choices, the third of them the line.
        if (!choices.empty() && !group.empty()) choices.emplace_back();
        choices.insert(choices.end(), group.begin(), group.end());
    }
    // One label for each choice, separators included, so that both lists share their index. A
    // renamed button puts in its layout name, and the letter is found in that.
    std::vector<Util::TString> labels;
    for (const Choice& choice : choices)
        labels.emplace_back((choice.name.isEmpty() ? choice.label : choice.name).toUtf8().constData());
    // The pointers are taken only when labels is full, as a growing vector would move its strings.
    std::vector<Util::TString*> titles;
    for (Util::TString& label : labels) titles.push_back(&label);
    GiveAccessKeys(titles);
    for (size_t n = 0; n < choices.size(); ++n) {
        QString& label = choices[n].label;
        // A renamed button keeps the text its form gave it and only borrows the letter of the
        // layout name. The others take over the label with its mark.
        label = choices[n].name.isEmpty() ? TextOf(labels[n]) : WithKey(label, AccessKeyOf(labels[n]));
    }
    Offer(window, choices, place);
}

}  // namespace HostMenus
