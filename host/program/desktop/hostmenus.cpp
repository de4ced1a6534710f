#include "host/program/desktop/hostmenus.h"

#include <QKeySequence>
#include <algorithm>
#include <functional>

#include "host/ground/base/messageloop.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/input.h"

namespace HostMenus {

namespace {

// An editor keeps what every editor has.
bool IsForEditing(const QKeyEvent& event) {
    constexpr QKeySequence::StandardKey kEditing[] = {QKeySequence::Copy,  QKeySequence::Cut,
                                                      QKeySequence::Paste, QKeySequence::Undo,
                                                      QKeySequence::Redo,  QKeySequence::SelectAll};
    return std::any_of(std::begin(kEditing), std::end(kEditing),
                       [&](QKeySequence::StandardKey key) { return event.matches(key); });
}

bool MayBeShortcut(const QKeyEvent& event) {
    bool isFunctionKey = event.key() >= Qt::Key_F1 && event.key() <= Qt::Key_F12;
    return isFunctionKey || (event.modifiers() & Qt::ControlModifier);
}

void AddLines(QMenu* shown, const HostMenu& menu, const std::function<void(int32_t)>& choose) {
    for (const MenuLine& line : menu.lines) {
        if (line.IsSeparator()) {
            shown->addSeparator();
            continue;
        }
        QString keys = line.keys.IsEmpty() ? QString() : "\t" + TextOf(line.keys);
        QAction* action = shown->addAction(TextOf(line.text) + keys);
        action->setEnabled(line.isEnabled);
        QObject::connect(action, &QAction::triggered, [choose, item = line.item] { choose(item); });
    }
}

}  // namespace

void Fill(QMenu* shown, HMENU menu) {
    PrepareMenu(menu);
    shown->clear();
    AddLines(shown, *menu, [](int32_t item) { Input::RunMenuItem(item); });
}

bool UseKey(const QKeyEvent& event) {
    if (!MayBeShortcut(event) || IsForEditing(event)) return false;
    QKeySequence keys(event.keyCombination());
    PrepareMenu(nullptr);
    for (HMENU menu : GetMenuBar()) {
        for (const MenuLine& line : menu->lines) {
            if (line.keys.IsEmpty() || !line.isEnabled || QKeySequence(TextOf(line.keys)) != keys) continue;
            Input::RunMenuItem(line.item);
            return true;
        }
    }
    return false;
}

void ShowFor(FormObjTag* object, const QPoint& place) {
    MenuInfo* menu = Input::OpenContextMenu(object);
    if (!menu) return;
    FormWinTag* window = object->manager->window;
    int32_t chosen = 0;
    QMenu shown;
    AddLines(&shown, *menu->GetMenu(), [&chosen](int32_t item) { chosen = item; });
    shown.popup(place);
    MessageLoop::RunUntil([&shown] { return !shown.isVisible(); });
    if (IsLiveHandle(window, kFormWindowHandle)) Input::CloseContextMenu(object, menu, chosen);
}

void DropFromStrip(FormWinTag* window, size_t button, const QPoint& place) {
    const std::vector<CKXNavBar::Button> buttons = window->bar->GetOfferedButtons();
    if (button >= buttons.size()) return;
    Util::TString chosen;
    QMenu shown;
    for (const CKXNavBar::Entry& entry : Input::OpenStripMenu(window, buttons[button])) {
        if (entry.IsSeparator()) {
            shown.addSeparator();
        } else {
            QObject::connect(shown.addAction(TextOf(entry.label)), &QAction::triggered,
                             [&chosen, command = entry.command] { chosen = command; });
        }
    }
    if (shown.isEmpty()) return;
    shown.popup(place);
    MessageLoop::RunUntil([&shown] { return !shown.isVisible(); });
    if (!chosen.IsEmpty() && IsLiveHandle(window, kFormWindowHandle))
        Input::RunCommand(window, chosen.c_str());
}

}  // namespace HostMenus
