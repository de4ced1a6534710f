/*
 * Carries out a script's actions as clicks and key presses on the widgets, so that they take the
 * way of a user's input. Clicks on things in a form go through ClickForm, which asks for the place
 * on the user-interface thread, scrolls it into sight and makes sure that nothing covers it. Text
 * goes through TypeOver, which watches whether the field still takes it, and menu entries are
 * found by their label in ChooseEntry. The methods that return bool judge by the state afterwards,
 * where a message box in front counts as success, since the input had its effect.
 */
#include "host/program/desktop/desktophands.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>
#include <map>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/htmltext.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/messageview.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/openwindowsstrip.h"
#include "host/program/desktop/tablelayout.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/transactionlist.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"

using ScriptThread::StepFor;

namespace {

// --- Where things are painted, from the form's upper left corner ---

// Of a part of the object, from that of what it lies in.
QRect OnForm(FormObjTag* object, const QRect& part) {
    // Moves the part by as much as the object is painted away from its engine rectangle: with the
    // object at (10, 20) but painted at (10, 50), a part at (15, 25) lands at (15, 55).
    return part.translated(SpotOf(object).rect.topLeft() - RectOf(object->rect).topLeft());
}

// Refers into the table's own fields, so it is for use at once and not to be kept.
struct Cell {
    const TevraTableFieldType& column;
    QRect rect;
};
Cell CellAt(TevraTableTag* table, int64_t row, int16_t column) {
    // The fields are indexed by position, while callers name a column by its id, which must be one
    // of the table's.
    const auto position = size_t(TableGetColumnPosition(table, column));
    return {table->fields[position], TableLayout(*table, SpotOf(table->object).rect).Cell(row, column)};
}

QRect SignToDrop(FormObjTag* field) {
    if (IsCell(*field)) {
        // A cell's sign is looked for in the current row, so the row has to be entered before.
        const Cell cell = CellAt(field->table, field->table->currentRow, field->columnId);
        return DropRect(cell.column, cell.rect);
    }
    return OnForm(field, DropRect(*field));
}

// A point where `isThere`, in a room that is looked through from the left and from above.
QRect FindPoint(const QRect& room, const std::function<bool(const QPoint&)>& isThere) {
    // Looks at every third pixel only, so a target narrower than that may be missed. In a room
    // that begins at (0, 0) the first points are (3, 3), (6, 3) and so on.
    constexpr int kStep = 3;
    for (int y = room.top() + kStep; y < room.bottom(); y += kStep) {
        for (int x = room.left() + kStep; x < room.right(); x += kStep) {
            if (isThere({x, y})) return {x, y, 1, 1};
        }
    }
    // Nothing found gives an empty rectangle, which ClickForm turns into an error.
    return {};
}

QRect TitleOf(FormObjTag* rows, int16_t column) {
    const QRect room = SpotOf(rows).rect;
    if (rows->table) {
        const TableLayout layout(*rows->table, room);
        // Row 0 lends only the column's left edge and width; the height comes from the header.
        const QRect header = layout.Header(), cell = layout.Cell(0, column);
        return {cell.left(), header.top(), cell.width(), header.height()};
    }
    // A list is asked point by point which column lies there. Only x matters to the question, so a
    // hit lies three pixels below the list's upper edge.
    return FindPoint(room, [&](const QPoint& point) {
        return FOTxlFieldAt(rows->list->transactions, point.x() - room.left()) == column;
    });
}

// --- Typing ---

bool IsAllSelected(const QWidget* editor) {
    // An empty line counts as selected, which spares the Ctrl+A in TypeOver.
    if (auto* line = qobject_cast<const QLineEdit*>(editor)) return line->selectedText() == line->text();
    const QTextCursor cursor = static_cast<const QPlainTextEdit*>(editor)->textCursor();
    // Only the lengths are compared, because Qt puts a paragraph separator into the selected text
    // where the plain text has a line break. The cast needs an editor that is a QPlainTextEdit if
    // it is no QLineEdit.
    return cursor.selectedText().size() == static_cast<const QPlainTextEdit*>(editor)->toPlainText().size();
}

// The list may have completed the text to a longer name than is meant.
bool IsCompleted(const QWidget* editor, const QString& typed) {
    auto* line = qobject_cast<const QLineEdit*>(editor);
    // After "Smith" the line may read "Smithson" with "son" selected from position 5, which is the
    // length of what was typed. TypeOver then deletes the rest.
    return line && line->hasSelectedText() && line->selectionStart() == typed.size();
}

// Whatever stands there. Who is told with the first letter that nothing may be typed types no more, nor does
// one whose line break was taken for Enter: the rest would go wherever the keyboard is then. True: all is
// typed.
bool TypeOver(const QPointer<QWidget>& editor, const QString& text, const std::function<bool()>& isTaken) {
    // The first letter replaces the selection, so everything old has to be selected; for an empty
    // text Delete removes it.
    if (!IsAllSelected(editor)) InputEvents::Tap(Qt::Key_A, Qt::ControlModifier);
    if (text.isEmpty()) return InputEvents::Tap(Qt::Key_Delete), true;
    for (qsizetype n = 0; n < text.size(); ++n) {
        const bool isBreak = text[n] == '\n', isLast = n + 1 == text.size();
        isBreak ? InputEvents::Tap(Qt::Key_Return, Qt::ShiftModifier) : InputEvents::Type(text[n]);
        // Whether the text is still taken is asked after the first letter, each line break and the
        // last letter: in "ab\ncd" after a, the break and d.
        if (n > 0 && !isBreak && !isLast) continue;
        // A window that waits for a scanner holds back the last letter until another key comes.
        InputEvents::Tap(Qt::Key_Control);
        // If the last letter itself ended the typing, all of it has still been typed.
        if (!isTaken()) return isLast;
    }
    if (IsCompleted(editor, text)) InputEvents::Tap(Qt::Key_Delete);
    return true;
}
void TypeOver(const QPointer<QWidget>& editor, const std::string& text) {
    // For widgets without a form field behind them: typing goes on as long as the widget exists.
    TypeOver(editor, QString::fromStdString(text), [&] { return !editor.isNull(); });
}

// --- Menus ---

template <class Menu>
void ClickAction(Menu* menu, QAction* action) {
    InputEvents::Click(menu, StepFor([=] { return menu->actionGeometry(action).center(); }));
}

// In the menu that is open.
void ChooseEntry(const Util::TString& label) {
    InputEvents::Settle();
    auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    // Without an open menu the list is empty, and the error below is thrown as for a missing
    // label.
    for (QAction* action : menu ? menu->actions() : QList<QAction*>()) {
        if (action->text() == TextOf(label)) return ClickAction(menu, action);
    }
    throw User::Error("no open menu offers \"" + std::string(label.c_str()) + "\"");
}

}  // namespace

FormCanvas& DesktopHands::CanvasOf(FormWinTag* window) const {
    // The window must still be open, since its frame is used unasked.
    return m_view.FrameOf(window)->Canvas();
}

// --- The mouse ---

void DesktopHands::ClickForm(FormWinTag* window, const std::function<QRect()>& place) {
    InputEvents::Settle();
    FormCanvas& canvas = CanvasOf(window);
    const QPoint point = StepFor([&] {
        // Places are given from the form's corner, but the canvas begins with the command strip:
        // under a strip of 30 pixels, y = 50 on the form is y = 80 on the canvas.
        const QRect room = place().translated(0, CommandStrip::Height(*window));
        canvas.BringIntoSight(room);
        canvas.Sync();  // the editor of the cell that was left may still lie where the scrolled row is now
        // Taken after the scrolling, and only from the part in sight, so that a thing larger than
        // the canvas is still hit inside it.
        const QPoint center = canvas.InSight(room).center();
        const QWidget* hit = canvas.window()->childAt(canvas.mapTo(canvas.window(), center));
        // The topmost widget at the point must be the canvas or something within it, such as the
        // editor of a cell. Anything else covers the target and would get the click instead.
        if (room.isEmpty() || !hit || (hit != &canvas && !canvas.isAncestorOf(hit)))
            throw User::Error("what is to be clicked can't be seen");
        return center;
    });
    InputEvents::Click(&canvas, point);
}

void DesktopHands::Click(FormObjTag* object) {
    ClickForm(object->manager->window,
              [=] { return OnForm(object, object->IsField() ? TextRect(*object) : RectOf(object->rect)); });
}

void DesktopHands::ClickLink(FormObjTag* html, const std::string& target) {
    // Capturing by reference is enough, because ClickForm asks for the place before it returns.
    ClickForm(html->manager->window, [&] {
        const QRect room = SpotOf(html).rect;
        return FindPoint(room, [&](const QPoint& point) {
            return HtmlText::Of(*html).LinkAt(point - room.topLeft()).toStdString() == target;
        });
    });
}

void DesktopHands::ClickTab(FormObjTag* tabs, int16_t tab) {
    ClickForm(tabs->manager->window, [=] {
        // Stays empty when no title has this id, and ClickForm then reports that nothing can be
        // seen.
        QRect place;
        for (const TabTitle& title : TabTitles(*tabs)) {
            if (title.id == tab) place = title.rect;
        }
        return OnForm(tabs, place);
    });
}

void DesktopHands::ClickTitle(FormObjTag* rows, int16_t column) {
    ClickForm(rows->manager->window, [=] { return TitleOf(rows, column); });
}

void DesktopHands::ClickRow(FormObjTag* list, int32_t row) {
    FormWinTag* window = list->manager->window;
    ClickForm(window, [=, this] {
        // The row is scrolled into the list first, because the layout read next depends on where
        // the list stands.
        CanvasOf(window).ShowRow(list, row);
        return RowsLayout(*list, SpotOf(list).rect).Row(row);
    });
}

void DesktopHands::ClickCell(TevraTableTag* table, int64_t row, int16_t column) {
    FormWinTag* window = table->manager->window;
    ClickForm(window, [=, this] {
        CanvasOf(window).ShowRow(table->object, row);
        const Cell cell = CellAt(table, row, column);
        return TextRect(cell.column, cell.rect);
    });
}

void DesktopHands::ClickButton(FormObjTag* cell) {
    ClickForm(cell->manager->window, [=] {
        // As with SignToDrop, the button is that of the current row.
        const Cell place = CellAt(cell->table, cell->table->currentRow, cell->columnId);
        return ButtonRect(place.column, place.rect);
    });
}

// What it has no room for stands in a menu behind its last button. True: there it was.
bool DesktopHands::OpenFromStrip(FormWinTag* window, const CKXNavBar::Button& button, bool wantsMenu) {
    InputEvents::Settle();
    FormCanvas& canvas = CanvasOf(window);
    const std::vector<CommandStrip::Button> shown = StepFor([=] { return CommandStrip::Buttons(*window); });
    for (const CommandStrip::Button& each : shown) {
        // The button itself is taken if the strip shows it; otherwise the search arrives at the
        // one that stands for the rest.
        if (!each.isRest && each.label != TextOf(button.label)) continue;
        // The arrow is aimed at only when a menu is wanted. Otherwise it is cut off the target: of
        // a button 80 wide with an arrow of 16, the left 64 remain.
        const QRect place = wantsMenu && !each.isRest && !each.arrow.isEmpty()
                                ? each.arrow
                                : each.rect.adjusted(0, 0, -each.arrow.width(), 0);
        ScriptThread::Step([=, &canvas] { canvas.BringIntoSight(place); });
        InputEvents::Click(&canvas, place.center());
        if (each.isRest) ChooseEntry(button.label);
        return each.isRest;
    }
    return false;
}

void DesktopHands::ClickStrip(FormWinTag* window, const CKXNavBar::Button& button) {
    if (!OpenFromStrip(window, button, false)) return;
    // In the menu of the rest, a button with entries has only opened them, so the entry with the
    // button's own command is chosen too. Without such an entry the click has already done it.
    const auto own = std::ranges::find(button.entries, button.command, &CKXNavBar::Entry::command);
    if (own != button.entries.end()) ChooseEntry(own->label);
}
void DesktopHands::ChooseFromStrip(FormWinTag* window, const CKXNavBar::Button& button,
                                   const CKXNavBar::Entry& entry) {
    // Whether by the arrow or through the rest, the button's entries are open after this.
    OpenFromStrip(window, button, true);
    ChooseEntry(entry.label);
}

void DesktopHands::ChooseFromMenu(HMENU menu, int32_t item) {
    InputEvents::Settle();
    QMenuBar* bar = m_view.Main().menuBar();
    const std::vector<HMENU> menus = GetMenuBar();
    // The titles on the bar stand in the order of GetMenuBar, so the index of one serves for the
    // other. The menu must be among them.
    QAction* title = bar->actions()[std::ranges::find(menus, menu) - menus.begin()];
    ClickAction(bar, title);
    InputEvents::Settle();
    for (QAction* action : title->menu()->actions()) {
        QMenu* group = action->menu();
        if (!group && action->data().toInt() == item) return ClickAction(title->menu(), action);
        // Groups are searched one level deep. The group is opened by a click before its entry is
        // clicked, since the entry has no place on the screen until then.
        for (QAction* inner : group ? group->actions() : QList<QAction*>()) {
            if (inner->data().toInt() != item) continue;
            ClickAction(title->menu(), action);
            InputEvents::Settle();
            return ClickAction(group, inner);
        }
    }
}

void DesktopHands::Answer(OpenMessageBox* box, int32_t button, const std::string& typed) {
    InputEvents::Settle();
    MessageView* view = m_view.ViewOf(box);
    if (!view) return Hands::Answer(box, button, typed);  // Qt's dialog for files
    // Typed before the click, because the button ends the message box and its field with it.
    if (!typed.empty()) ScriptThread::Step([=] { TypeOver(view->Field(), typed); });
    InputEvents::Click(view, view->ButtonRect(button).center());
}

void DesktopHands::Close(FormWinTag* window) {
    InputEvents::Settle();
    FormFrame* frame = m_view.FrameOf(window);
    // A modal window has the system's frame, which there is only on a screen.
    if (frame->IsFree() && frame->Signs().Width() == 0) return ScriptThread::Step([=] { frame->close(); });
    OpenWindowsStrip& strip = m_view.Main().Strip();
    // A frame that fills the desk has its signs in the strip of open windows, so both the place
    // and the widget to click come from there.
    const WindowSigns& signs = frame->FillsDesk() ? strip.Signs() : frame->Signs();
    InputEvents::Click(frame->FillsDesk() ? static_cast<QWidget*>(&strip) : frame,
                       signs.Rect(WindowSigns::kClose).center());
}

// --- Fields and cells ---

bool DesktopHands::EnterCell(TevraTableTag* table, int64_t row, int16_t column) {
    InputEvents::Settle();
    const FormObjTag* cell = TableGetObjHandle(table, column);
    const FieldEditor& editor = CanvasOf(table->manager->window).Editor();
    // The handle is asked for by column alone, so the row must be compared as well, or the editor
    // in another row would pass for the right one.
    if (editor.Edited() != cell || table->currentRow != row) ClickCell(table, row, column);
    return editor.Edited() == cell || FrontMessageBox();
}

bool DesktopHands::Type(FormObjTag* field, const std::string& text) {
    InputEvents::Settle();
    const FormWinTag* window = field->manager->window;
    // Typing may close the window and take the canvas along, so each look at the editor first
    // checks that the canvas is still there.
    const QPointer<FormCanvas> canvas = &CanvasOf(field->manager->window);
    const auto isEdited = [=] { return canvas && canvas->Editor().Edited() == field; };
    if (!isEdited()) Click(field);
    // Without an editor, or with a message box in front, nothing is typed; the result tells
    // whether there is a message.
    if (!isEdited() || FrontMessageBox()) return FrontMessageBox();
    const bool isTyped = StepFor(
        [=, widget = QPointer(canvas->Editor().Widget())] {
            const auto isTaken = [=] { return isEdited() && field->isTyping; };
            const bool isWhole = TypeOver(widget, QString::fromStdString(text), isTaken);
            // Also typed is a text that went in whole and closed the window with its last letter.
            return isTaken() || (isWhole && !IsLiveHandle(window, kFormWindowHandle));
        },
        true);
    // Deleting the old text need not leave the field in typing, so an empty text is always taken
    // as done.
    return isTyped || text.empty() || FrontMessageBox();
}

bool DesktopHands::Choose(FormObjTag* field, int32_t entry) {
    FormWinTag* window = field->manager->window;
    ClickForm(window, [=] { return SignToDrop(field); });
    InputEvents::Settle();
    auto* list = qobject_cast<QAbstractItemView*>(QApplication::activePopupWidget());
    // No list came down; that is in order only if a message box came instead.
    if (!list) return FrontMessageBox();
    const QModelIndex index = list->model()->index(entry, 0);
    // The entry is scrolled to first, since it has no visible place while it lies outside the
    // list.
    InputEvents::Click(list->viewport(), StepFor([=] {
                           list->scrollTo(index);
                           return list->visualRect(index).center();
                       }));
    // The window is tested before the field, which may have gone with it.
    return FrontMessageBox() || !IsLiveHandle(window, kFormWindowHandle) || !field->isTyping;
}

// --- The keyboard ---

void DesktopHands::Press(FormWinTag*, int16_t key) {
    static const std::map<int16_t, int> codes{
        {kKeyEscape, Qt::Key_Escape},   {kKeyEnter, Qt::Key_Return},      {kKeyUp, Qt::Key_Up},
        {kKeyLeft, Qt::Key_Left},       {kKeyRight, Qt::Key_Right},       {kKeyDown, Qt::Key_Down},
        {kKeyPageUp, Qt::Key_PageUp},   {kKeyPageDown, Qt::Key_PageDown}, {kKeyTab, Qt::Key_Tab},
        {kKeyBackTab, Qt::Key_Backtab}, {kKeyHelp, Qt::Key_F1},
    };
    if (codes.contains(key)) {
        InputEvents::Press(codes.at(key));
    } else if (key >= kKeyAltA && key <= kKeyAltZ) {
        // The codes for Alt run on from A as Qt's letters do: kKeyAltA + 2 is pressed as Alt+C.
        InputEvents::Press(Qt::Key_A + key - kKeyAltA, Qt::AltModifier);
    } else {
        InputEvents::Press(QChar(key));
    }
}

void DesktopHands::Search(FormWinTag* window, const std::string& text) {
    InputEvents::Settle();
    SearchBox& box = CanvasOf(window).Search();
    // Clicked only without the keyboard; TypeOver then replaces whatever was searched for before.
    if (!box.hasFocus()) InputEvents::Click(&box, box.rect().center());
    ScriptThread::Step([=, &box] { TypeOver(&box, text); });
    InputEvents::Press(Qt::Key_Return);
}

void DesktopHands::Scan(FormWinTag*, const std::string& barcode) {
    InputEvents::Settle();
    ScriptThread::Step([=] {
        InputEvents::Scan(QString::fromStdString(barcode));
        InputEvents::Tap(Qt::Key_Control);  // as after every typing
    });
}
