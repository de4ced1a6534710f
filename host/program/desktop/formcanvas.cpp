/*
 * Paints a form window of the engine on a widget and turns mouse and keys into calls to the
 * engine, mostly through Input. Handlers that alter something call Changed and then Sync, which
 * reads focus and current row back, scrolls to them and places the one editor over the focused
 * field or cell. A press finds the object under the pointer; buttons, links and the command strip
 * wait for the release. A call into the engine may end the window or the canvas, so m_window and
 * often a QPointer are checked after it.
 */
#include "host/program/desktop/formcanvas.h"

#include <QApplication>
#include <QHelpEvent>
#include <QKeyEvent>
#include <QPointer>
#include <QScrollArea>
#include <QToolTip>
#include <algorithm>
#include <map>

#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/formkeys.h"
#include "host/program/desktop/hostmenus.h"
#include "host/program/desktop/htmltext.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/scannerkeys.h"
#include "host/program/desktop/tablelayout.h"
#include "host/program/desktop/windowplaces.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/tablist.h"
#include "host/screen/screenengine/transactionlist.h"
#include "host/screen/screenengine/view.h"

// The canvas is also the event filter of its editor, so what is typed there passes eventFilter
// first. Mouse tracking brings moves without a button, which hovering and the cursor need. As the
// widget is declared opaque, Qt clears nothing beforehand and paintEvent has to fill the ground
// itself.
FormCanvas::FormCanvas(FormWinTag* window) : m_window(window), m_editor(this, this), m_search(this) {
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
    setAttribute(Qt::WA_OpaquePaintEvent);
}

// The editor and the search let go before m_window becomes null. m_touch points to objects of the
// form, so it must be emptied with the window; a later event that needs the form stops at the test
// for m_window.
void FormCanvas::Forget() {
    m_editor.Close();
    m_search.Follow(nullptr);
    m_window = nullptr;
    m_touch = {};
    hide();
}

void FormCanvas::ShowKeys(bool on) {
    if (std::exchange(m_touch.showsKeys, on) != on) update();
}

// --- Painting ---

void FormCanvas::paintEvent(QPaintEvent* event) {
    QPainter painter(this);
    painter.setClipRegion(event->region());  // tells the painter of the form what it can leave out
    painter.fillRect(rect(), QColor(Look::kGround));
    if (!m_window) return;
    // PaintFoot narrows the clip and shifts the painter, so it must start from the state before
    // PaintWindow, whatever that has left set.
    painter.save();
    PaintWindow(painter, *m_window, rect().size(), m_touch, m_pointer);
    painter.restore();
    PaintFoot(painter);
}

void FormCanvas::PaintFoot(QPainter& painter) const {
    const FormFoot foot = Foot();
    for (const FormFoot::Part& part : foot.Parts()) {
        painter.save();
        // The foot is the form painted again, cut out and moved. The clip has to come before the
        // shift, because part.shown is in canvas coordinates and a painter takes a clip in its
        // current ones.
        painter.setClipRect(part.shown, Qt::IntersectClip);
        painter.translate(part.moved);
        PaintWindow(painter, *m_window, rect().size(), m_touch, m_pointer);
        painter.restore();
    }
    painter.fillRect(QRect(foot.Band().topLeft(), QSize(foot.Band().width(), 1)), QColor(Look::kPanelLine));
}

FormFoot FormCanvas::Foot() const {
    // What can be seen of the canvas, in its own coordinates. Scrolled down by 300 in a viewport
    // 500 high, pos() has y -300, and the sight starts at 300 and is 500 high. Without a parent it
    // is the whole canvas.
    const QRect sight = parentWidget() ? QRect(-pos(), parentWidget()->size()) : rect();
    return FormFoot(*m_window, rect(), sight);
}

void FormCanvas::resizeEvent(QResizeEvent*) {
    Changed();
}

// It was scrolled: the foot stays, and an editor on it.
void FormCanvas::moveEvent(QMoveEvent*) {
    Changed();
}

static QString LinkAt(const Spot& spot, const QPoint& point) {
    // Other objects give an empty string, so mouseMoveEvent can ask about whatever lies under the
    // pointer.
    const bool isHtml = spot.object && spot.object->type == ObjectType::kHtml;
    return isHtml ? HtmlText::Of(*spot.object).LinkAt(point - spot.rect.topLeft()) : QString();
}

// --- Following the engine ---

static int64_t CurrentRow(const FormObjTag& rows) {
    // Without a list the table is read untested, so the object must have one of the two. The
    // callers ask ScrollingOf first.
    return rows.list ? rows.list->currentIndex : rows.table->currentRow;
}

static QRect CurrentCell(const TevraTableTag& table) {
    return TableLayout(table, SpotOf(table.object).rect).Cell(table.currentRow, table.currentField);
}

QRect FormCanvas::BelowStrip(const QRect& onForm) const {
    // From form to canvas coordinates, which differ by the height of the command strip; FormPoint
    // goes the other way.
    return onForm.translated(0, CommandStrip::Height(*m_window));
}

// Where lines are typed, all that is below them is the free one. -1: none is there.
static int64_t RowThere(const FormObjTag& rows, int64_t row) {
    // With 5 rows, 4 stays 4. A place at 5 or 9 gives 5, the free line, in a table that takes new
    // lines, and -1 in a list. A negative row passes through unchanged, and EnterRowAt takes it
    // for none.
    const int64_t count = rows.list ? rows.list->count : TableGetTotRows(rows.table);
    if (row < count) return row;
    return rows.list || IsListTable(rows.table) || HasFixedRows(rows.table) ? -1 : count;
}

void FormCanvas::Sync() {
    if (!m_window || !m_isStale) return;
    bool isFront = FrontFormWindow() == m_window;
    // A window behind has no focus here, so PlaceEditor closes its editor and does not take the
    // keyboard.
    FormObjTag* focus = isFront ? m_window->manager->current : nullptr;
    m_touch.isBehind = !isFront || FrontMessageBox();
    if (!isFront) m_touch.showsKeys = false;  // Alt has opened a menu, and that another window
    const bool hasMoved = std::exchange(m_touch.focused, focus) != focus;
    FormObjTag* rows = focus && ScrollingOf(*focus) ? focus : nullptr;
    const int64_t row = rows ? CurrentRow(*rows) : -1;
    const bool isInOtherRow = rows && (rows != m_seenRows || row != m_seenRow);
    // Only another row or another table is scrolled to. If each pass did it, the wheel and the
    // scroll bar could not move away from the current row.
    if (isInOtherRow) ShowRow(rows, row);
    // ShowRow may have scrolled just now, which the rest of this pass takes in. The flag is
    // cleared before PlaceEditor, so that a change reported from there on is left for another pass
    // and not lost.
    m_isStale = false;
    m_seenRows = rows;
    m_seenRow = row;
    PlaceEditor(focus);
    m_search.Follow(m_window);
    // Compares the object edited before with the one edited now. A step to the next cell of a row
    // leaves focus and row as they were, and it is the other column's editor that tells of it.
    const bool isInOtherCell = std::exchange(m_touch.edited, m_editor.Edited()) != m_editor.Edited();
    if (focus && (hasMoved || isInOtherCell || isInOtherRow)) ShowFocus(focus);
    update();
}

// The cell or row in it, where it has some.
static QRect PlaceOfFocus(FormObjTag* focus) {
    const QRect room = SpotOf(focus).rect;
    // A cell that is itself the focus, an object without rows, or one with no current row is shown
    // as a whole.
    if (IsCell(*focus) || !ScrollingOf(*focus) || CurrentRow(*focus) < 0) return room;
    const QRect cell = focus->table ? CurrentCell(*focus->table) : QRect();
    const QRect row = RowsLayout(*focus, room).Row(CurrentRow(*focus));
    // A row without a valid cell counts as one pixel wide at its left end. With its full width,
    // BringIntoSight would aim at the middle of the row and could scroll the form sideways.
    return cell.isValid() ? cell : QRect(row.topLeft(), QSize(1, row.height()));
}

bool FormCanvas::IsUnderPane(FormObjTag* focus) const {
    const FormObjTag* pane = SidePaneOverForm(*m_window->manager);
    // Both rectangles are in form coordinates, without the strip. What lies on the pane itself
    // does not count as under it.
    return pane && !LiesOnSidePane(focus) && RectOf(pane->rect).intersects(PlaceOfFocus(focus));
}

// Under it an editor has no room, but keeps the keyboard: the next letter folds the pane.
QRect FormCanvas::BesidePane(const QRect& room) const {
    const FormObjTag* pane = SidePaneOverForm(*m_window->manager);
    // With the pane starting at 600, a room from 550 to 700 keeps 550 to 599, and one that starts
    // at 620 becomes empty.
    return pane ? room & QRect(0, 0, pane->rect.left, height()) : room;
}

void FormCanvas::ShowFocus(FormObjTag* focus) {
    // The pane goes first: scrolling alone may leave the focus covered.
    if (IsUnderPane(focus)) LeaveSidePane(*m_window->manager);
    BringIntoSight(BelowStrip(PlaceOfFocus(focus)));
}

void FormCanvas::BringIntoSight(const QRect& place) {
    // QScrollArea puts its viewport between itself and the canvas, so it is the parent's parent.
    // In any other surroundings nothing is scrolled.
    auto* view = parentWidget() ? qobject_cast<QScrollArea*>(parentWidget()->parentWidget()) : nullptr;
    if (!view) return;
    const FormFoot foot = Foot();
    if (foot.Holds(place)) return;
    const QPoint center = place.center();
    const int across = place.width() / 2 + Look::kCellInset;
    // The first step aims lower by the height of the foot, so that the place comes to stand above
    // the foot and not behind it. The second aims at the place itself and has the last word where
    // the sight is too low for both. With a foot of 60 and a center at 500, that is 560 and then
    // 500.
    for (const int below : {foot.Height(), 0})
        view->ensureVisible(center.x(), center.y() + below, across, Look::kFieldHeight);
}

void FormCanvas::PlaceEditor(FormObjTag* focus) {
    bool isInTable = focus && focus->table && !IsCell(*focus);
    // What others save meanwhile can hide the field that is being typed.
    bool isWritable =
        focus && focus->IsField() && focus->IsEnabled() && IsOnScreen(focus) && !TraitsOf(*focus).isShownOnly;
    // A table whose current cell takes no text is not tried as a field. When neither way opens an
    // editor, the canvas takes the keyboard itself, so that keys still arrive in event.
    if (isInTable ? EditCell(*focus->table) : isWritable && EditField(focus)) return;
    m_editor.Close();
    if (focus) setFocus();
}

bool FormCanvas::EditField(FormObjTag* field) {
    QRect box = BelowStrip(SpotOf(field).rect);
    // TextRect goes by the field's own rectangle, so its result is moved to where the field is
    // drawn. With the field at y 20 and its box at 50, a text rectangle at 22 goes to 52.
    QRect room = TextRect(*field).translated(box.topLeft() - RectOf(field->rect).topLeft());
    // The arrow must stay free of the editor, since the calendar drops only when a click there
    // reaches PressField.
    if (TraitsOf(*field).dropsCalendar) room.setRight(box.right() - Look::kArrowWidth);
    m_editor.Edit(field, InSight(box), BesidePane(InSight(room.adjusted(0, 2, 0, -2))), Alignment(*field),
                  ShownText(*field));
    return true;
}

bool FormCanvas::EditCell(TevraTableTag& table) {
    int16_t position = TableGetColumnPosition(&table, table.currentField);
    // currentField names a column, while fields and cells are indexed by its position. A position
    // or row below 0 has to be turned away before either is used as an index.
    if (position < 0 || table.currentRow < 0 || RoleOf(*table.object) == Role::kList) return false;
    const TevraTableFieldType& column = table.fields[size_t(position)];
    ShownCell shown = GetShownRow(&table, table.currentRow).cells[size_t(position)];
    // False makes PlaceEditor close an editor left over from the cell before.
    if (!column.editor || shown.check >= 0 || TraitsOf(column.kind).isShownOnly) return false;
    const TableLayout layout(table, SpotOf(table.object).rect);
    const QRect cell = BelowStrip(layout.Cell(table.currentRow, table.currentField));
    // In a row that is scrolled away it has no room, but keeps the keyboard.
    const QRect room = TextRect(column, cell).adjusted(0, 2, 0, -3) & BelowStrip(layout.Body());
    m_editor.Edit(column.editor.get(), InSight(cell), BesidePane(InSight(room)), Justification(column),
                  TextOf(shown.text));
    return true;
}

void FormCanvas::Scroll(FormObjTag* rows, int64_t top) {
    RowsLayout layout(*rows, SpotOf(rows).rect);
    ListObjTag* scrolling = ScrollingOf(*rows);
    scrolling->shown = layout.WholeRows();
    // The clamp works on 64 bits, so a top far out of range cannot wrap when it is narrowed. With
    // a last top of 12, asking for 15 gives 12 and asking for -3 gives 0. LastTop must not be
    // negative, as std::clamp needs ordered bounds.
    const auto shownTop = int32_t(std::clamp<int64_t>(top, 0, layout.LastTop()));
    if (std::exchange(scrolling->top, shownTop) != shownTop) Changed();
}

void FormCanvas::ShowRow(FormObjTag* rows, int64_t row) {
    RowsLayout layout(*rows, SpotOf(rows).rect);
    // A row of -1, when none is current, leaves the scrolling as it is.
    if (row >= 0) Scroll(rows, layout.TopRowToShow(row));
}

void FormCanvas::ShowCurrentRow() {
    // Unlike Sync, this also goes back to a row that is still the current one but has been
    // scrolled away. It reads m_window untested, so it may be called only while there is a window.
    FormObjTag* focus = m_window->manager->current;
    if (focus && IsUnderPane(focus)) {
        LeaveSidePane(*m_window->manager);
        Changed();
    }
    if (focus && ScrollingOf(*focus)) ShowRow(focus, CurrentRow(*focus));
}

// --- Mouse ---

QPoint FormCanvas::FormPoint(const QPoint& point) const {
    // The foot is undone first, as it works in canvas coordinates, and then the strip. A point on
    // the foot thus becomes the place of the form that is shown there. Elsewhere, under a strip 40
    // high, y 140 becomes 100.
    return Foot().ToForm(point) - QPoint(0, CommandStrip::Height(*m_window));
}

void FormCanvas::mousePressEvent(QMouseEvent* event) {
    if (!m_window || event->button() != Qt::LeftButton) return;
    m_pressedAt = event->timestamp();
    m_aimedAt = FormPoint(*event);
    if (FrontFormWindow() != m_window) Input::Activate(m_window);
    const std::vector<CommandStrip::Button> buttons = CommandStrip::Buttons(*m_window);
    for (size_t i = 0; i < buttons.size(); ++i) {
        bool isHit = buttons[i].isEnabled && buttons[i].rect.contains(event->position().toPoint());
        // Only noted here: ClickStrip acts on release, if the pointer is still on the button. A
        // disabled button is not noted.
        if (isHit) m_pressedButton = int(i);
    }
    if (m_pressedButton < 0) Press(false);
}

// Previous and Next count every click, however fast; the other commands run once. A second click on what has
// closed its window is not meant for the one behind.
void FormCanvas::mouseDoubleClickEvent(QMouseEvent* event) {
    if (!m_window || event->button() != Qt::LeftButton) return;
    // The time is that of the last press on this very canvas. If the first click went to a window
    // in front that it closed, the stamp here is older: with an interval of 400 ms, a press 1000
    // ms ago makes the second click count for nothing.
    if (event->timestamp() - m_pressedAt > quint64(QApplication::doubleClickInterval())) return;
    const auto isStep = [event](const CommandStrip::Button& button) {
        const bool steps =
            button.sign == CommandStrip::Sign::kBack || button.sign == CommandStrip::Sign::kForward;
        return steps && button.rect.contains(event->position().toPoint());
    };
    // Press(true) does not use the place of this event but m_aimedAt, which the first click has
    // set and perhaps corrected.
    std::ranges::any_of(CommandStrip::Buttons(*m_window), isStep) ? mousePressEvent(event) : Press(true);
}

void FormCanvas::Press(bool twice) {
    using Action = void (FormCanvas::*)(const Spot&, const QPoint&, bool);
    static const std::map<ObjectType, Action> actions{
        {ObjectType::kField, &FormCanvas::PressField},  {ObjectType::kCheck, &FormCanvas::PressButton},
        {ObjectType::kRadio, &FormCanvas::PressButton}, {ObjectType::kButton, &FormCanvas::PressButton},
        {ObjectType::kLink, &FormCanvas::PressButton},  {ObjectType::kHtml, &FormCanvas::PressButton},
        {ObjectType::kTable, &FormCanvas::PressTable},  {ObjectType::kTabs, &FormCanvas::PressTabs},
        {ObjectType::kSubTabs, &FormCanvas::PressTabs}, {ObjectType::kList, &FormCanvas::PressList},
    };
    NoteUserInput();
    const QPoint point = m_aimedAt;
    // The spot is looked up before the pane is left, so the click counts for what was on the
    // screen when it was made.
    Spot spot = SpotAt(*m_window->manager, point);
    const FormObjTag* pane = SidePaneOverForm(*m_window->manager);
    if (pane && !RectOf(pane->rect).contains(point)) LeaveSidePane(*m_window->manager);
    auto action = spot.object ? actions.find(spot.object->type) : actions.end();
    // Types missing from the map take no press, nor do disabled objects. The pane has been left by
    // then all the same.
    if (action == actions.end() || !spot.object->IsEnabled()) return;
    const ListObjTag* rows = ScrollingOf(*spot.object);
    const bool isOnRow = rows && RowsLayout(*spot.object, spot.rect).RowAt(point) >= 0;
    const int32_t top = isOnRow ? rows->top : 0;
    // The action may end the window or the canvas. Until both are checked, neither members nor the
    // spot's object may be touched.
    QPointer<FormCanvas> alive(this);
    (this->*action->second)(spot, point, twice);
    if (!alive || !m_window) return;
    Changed();
    Sync();
    // Entering a row can scroll it. If the top goes from 5 to 7, the row now stands two row
    // heights higher, and m_aimedAt moves up by as much, so that a double click still finds the
    // row first clicked. A dragged bar scrolls on purpose and is left out.
    if (isOnRow && !m_draggedBar && m_touch.focused == spot.object)
        m_aimedAt.ry() += (top - rows->top) * kTableRowHeight;
}

void FormCanvas::PressField(const Spot& spot, const QPoint& point, bool) {
    if (TraitsOf(*spot.object).isShownOnly) return;
    QPointer<FormCanvas> alive(this);
    if (!Input::Focus(spot.object) || !alive || !m_window) return;
    Changed();
    // DropList works on the field being edited, so the editor has to be placed on the new focus
    // first.
    Sync();
    QRect drop = DropRect(*spot.object).translated(spot.rect.topLeft() - RectOf(spot.object->rect).topLeft());
    if (drop.contains(point)) m_editor.DropList();
}

void FormCanvas::PressButton(const Spot& spot, const QPoint&, bool twice) {
    // Marks the object only; mouseReleaseEvent clicks it. The second click of a pair leaves the
    // mark unset, so its release does nothing, except on a switch, which takes both clicks.
    if (!twice || spot.object->IsSwitch()) m_touch.pressed = spot.object;
}

void FormCanvas::PressTabs(const Spot& spot, const QPoint& point, bool) {
    // TabTitles goes by the object's own rectangle, so the point is moved back from where the
    // object is drawn.
    QPoint inside = point - spot.rect.topLeft() + RectOf(spot.object->rect).topLeft();
    for (const TabTitle& tab : TabTitles(*spot.object)) {
        if (tab.rect.contains(inside) && tab.isEnabled && !tab.isActive) {
            Input::ClickTab(spot.object, tab.id);
            return;
        }
    }
}

bool FormCanvas::PressBar(const Spot& spot, const QPoint& point) {
    RowsLayout layout(*spot.object, spot.rect);
    if (!layout.ScrollBar().contains(point)) return false;
    // The press scrolls at once to the place hit, and until the release mouseMoveEvent goes on
    // scrolling this object, even with the pointer beside the bar.
    m_draggedBar = spot.object;
    Scroll(spot.object, layout.TopRowAtBar(point.y()));
    return true;
}

// Between two titles of a table or a list; -1: none there.
static int BorderAt(const Spot& spot, const QPoint& point) {
    FormObjTag* object = spot.object;
    if (object && object->type == ObjectType::kTable && object->table)
        return TableLayout(*object->table, spot.rect).BorderAt(point);
    // A list of tabs is asked with x alone, so the height of the titles has to be tested here; a
    // table layout gets the whole point.
    const bool isInTitles = object && object->list && point.y() < spot.rect.top() + kTableHeaderHeight;
    const CTabList* list = isInTitles ? CTabList::Of(object) : nullptr;
    return list ? list->BorderAt(point.x() - spot.rect.left()) : -1;
}

void FormCanvas::PressList(const Spot& spot, const QPoint& point, bool twice) {
    if (PressBar(spot, point) || RoleOf(*spot.object) == Role::kSheet) return;
    // The borders lie among the titles, so they are tried before the title click; otherwise
    // starting to drag one would count as a click on a title.
    m_draggedBorder = BorderAt(spot, point);
    if (m_draggedBorder >= 0) {
        m_draggedTable = spot.object;
        return;
    }
    FOTxlTag* transactions = spot.object->list->transactions;
    if (transactions && point.y() < spot.rect.top() + kTableHeaderHeight) {
        return Input::ClickListHeader(spot.object, FOTxlFieldAt(transactions, point.x() - spot.rect.left()));
    }
    Input::ClickRow(spot.object, int32_t(RowsLayout(*spot.object, spot.rect).RowAt(point)), twice);
}

void FormCanvas::PressTable(const Spot& spot, const QPoint& point, bool twice) {
    if (PressBar(spot, point)) return;
    TevraTableTag* table = spot.object->table;
    TableLayout layout(*table, spot.rect);
    m_draggedBorder = layout.BorderAt(point);
    if (m_draggedBorder >= 0) {
        m_draggedTable = spot.object;
        return;
    }
    TableLayout::Place place = layout.At(point);
    if (!place.isInside) return;
    // Inside the table but with a row below 0 means its titles.
    if (place.row < 0) {
        Input::ClickHeader(table, place.column);
    } else {
        PressCell(table, place, point, twice);
    }
}

void FormCanvas::DragBorder(int x) {
    // A CTabList sets its widths itself and needs only a repaint. Otherwise the border belongs to
    // a table, whose new widths are stored in its columns here, so the form has to be followed
    // again.
    if (CTabList* list = CTabList::Of(m_draggedTable)) {
        list->DragBorder(m_draggedBorder, x - SpotOf(m_draggedTable).rect.left());
        return update();
    }
    TevraTableTag* table = m_draggedTable->table;
    const TableLayout layout(*table, SpotOf(m_draggedTable).rect);
    for (const TableLayout::Resized& column : layout.DragBorder(m_draggedBorder, x)) {
        TevraTableFieldType& field = table->fields[size_t(column.position)];
        if (!field.stretches) field.chosenWidth = column.width;  // that one has what is left
    }
    Changed();
    Sync();
}

void FormCanvas::PressCell(TevraTableTag* table, const TableLayout::Place& place, const QPoint& point,
                           bool twice) {
    QPointer<FormCanvas> alive(this);
    // Has to be noted before the click, which makes this cell the current one.
    const bool wasEntered = m_touch.focused == table->object && table->currentRow == place.row &&
                            table->currentField == place.column;
    // Below the last row the layout can name rows that do not exist. With 5 rows, a click at 9
    // goes to 5, the first place after them.
    const auto row = std::min<int64_t>(place.row, TableGetTotRows(table));
    // As it was painted: the click may scroll it into sight.
    const QRect cell = TableLayout(*table, SpotOf(table->object).rect).Cell(row, place.column);
    Input::ClickCell(table, row, place.column, twice);
    // If the current field is not the one clicked, the form has refused the step or gone on, and
    // the click must not set off a button or list there.
    if (!alive || !m_window || table->currentField != place.column) return;
    Changed();
    Sync();
    int16_t position = TableGetColumnPosition(table, place.column);
    const TevraTableFieldType& field = table->fields[size_t(position)];
    // What comes up with the cell lies under a pointer that meant the figures.
    if (!wasEntered && field.editor &&
        (TraitsOf(*field.editor).hasButton || TraitsOf(*field.editor).isFigure))
        return;
    if (ButtonRect(field, cell).contains(point)) {
        Input::ClickButton(field.editor.get());
    } else if (DropRect(field, cell).contains(point)) {
        m_editor.DropList();
    }
}

// One without a command of its own has only its menu.
void FormCanvas::ClickStrip(int button, const QPoint& point) {
    const std::vector<CommandStrip::Button> buttons = CommandStrip::Buttons(*m_window);
    // The buttons are made anew since the press and may be fewer now, so the index is checked
    // before use. Letting go outside the button calls the click off.
    if (size_t(button) >= buttons.size() || !buttons[size_t(button)].rect.contains(point)) return;
    const CommandStrip::Button& clicked = buttons[size_t(button)];
    if (clicked.isRest) {
        HostMenus::OfferRestOfStrip(m_window, size_t(button), mapToGlobal(clicked.rect.bottomLeft()));
    } else if (clicked.arrow.contains(point) || clicked.command.IsEmpty()) {
        HostMenus::DropFromStrip(m_window, size_t(button), mapToGlobal(clicked.rect.bottomLeft()));
    } else {
        Input::RunCommand(m_window, clicked.command);
    }
}

void FormCanvas::mouseReleaseEvent(QMouseEvent* event) {
    // What press and drag have noted is taken back first, before the window is tested and before
    // anything is clicked. A click that closes the window or opens another thus leaves no
    // half-finished drag behind.
    FormObjTag* pressed = std::exchange(m_touch.pressed, nullptr);
    const int button = std::exchange(m_pressedButton, -1);
    m_draggedBar = nullptr;
    FormObjTag* resized = std::exchange(m_draggedTable, nullptr);
    if (!m_window) return;
    // Widths are kept once, at the end of the drag, not with each move.
    if (resized && resized->table) WindowPlaces::KeepWidths(*resized->table);
    if (resized) return;
    QPointer<FormCanvas> alive(this);
    update();
    const Spot spot = SpotAt(*m_window->manager, FormPoint(*event));
    // Only a release on the object that was pressed counts, so moving away calls the click off.
    // HTML reacts to its links alone.
    if (pressed && spot.object == pressed) {
        const QString link = LinkAt(spot, FormPoint(*event));
        if (pressed->type != ObjectType::kHtml) {
            Input::Click(pressed);
        } else if (!link.isEmpty()) {
            Input::ClickLink(pressed, link.toUtf8().constData());
        }
    } else if (button >= 0) {
        ClickStrip(button, event->position().toPoint());
    }
    if (!alive || !m_window) return;
    Changed();
    Sync();
}

void FormCanvas::mouseMoveEvent(QMouseEvent* event) {
    if (!m_window) return;
    m_pointer = event->position().toPoint();
    if (m_draggedBar) {  // also across the foot
        RowsLayout layout(*m_draggedBar, SpotOf(m_draggedBar).rect);
        // FormPoint would jump to another part of the form as soon as the pointer crosses the
        // foot, so here only the strip is taken off.
        Scroll(m_draggedBar, layout.TopRowAtBar(m_pointer.y() - CommandStrip::Height(*m_window)));
        Sync();
        return;
    }
    if (m_draggedTable) return DragBorder(m_pointer.x());
    const QPoint point = FormPoint(*event);
    const Spot spot = SpotAt(*m_window->manager, point);
    FormObjTag* hovered = spot.object;
    const bool isAtBorder = BorderAt(spot, point) >= 0;
    const bool isLink = hovered && (hovered->type == ObjectType::kLink || !LinkAt(spot, point).isEmpty());
    setCursor(isAtBorder ? Qt::SplitHCursor : isLink ? Qt::PointingHandCursor : Qt::ArrowCursor);
    // Over the strip there may be no object to compare, yet the look can change from button to
    // button, so each move there repaints. Below it, only a change of object does.
    if (hovered == m_touch.hovered && m_pointer.y() >= Look::kStripHeight) return;
    m_touch.hovered = hovered;
    update();
}

void FormCanvas::leaveEvent(QEvent*) {
    m_touch.hovered = nullptr;
    // A place outside the canvas, so that the next painting finds nothing under the pointer.
    m_pointer = {-1, -1};
    update();
}

void FormCanvas::wheelEvent(QWheelEvent* event) {
    if (!m_window) return;
    QPoint point = FormPoint(event->position().toPoint());
    FormObjTag* object = SpotAt(*m_window->manager, point).object;
    ListObjTag* scrolling = object ? ScrollingOf(*object) : nullptr;
    // An ignored wheel event goes on to the parent, so over a table that shows all its rows the
    // form itself can scroll.
    if (!scrolling || RowsLayout(*object, SpotOf(object).rect).LastTop() == 0) return event->ignore();
    constexpr int kUnitsARow = 40;  // a wheel sends 120 at a time, a touchpad far less
    // What does not make a whole row is carried over. Three moves of 15 add up to 45, which is one
    // row with 5 left. A wheel step of 120 is three rows; turning up is positive and lowers the
    // top, and the remainder keeps its sign for turning down.
    m_wheeled += event->angleDelta().y();
    Scroll(object, scrolling->top - m_wheeled / kUnitsARow);
    m_wheeled %= kUnitsARow;
    Sync();
}

// The menu acts on the row that was clicked, which nothing ticks. False: the one before can't be left, or the
// form has gone on elsewhere.
bool FormCanvas::EnterRowAt(const Spot& spot, const QPoint& point) {
    FormObjTag* rows = spot.object;
    if (!rows || !ScrollingOf(*rows) || RoleOf(*rows) == Role::kSheet) return true;
    const TableLayout::Place place =
        rows->table ? TableLayout(*rows->table, spot.rect).At(point)
                    : TableLayout::Place{.row = RowsLayout(*rows, spot.rect).RowAt(point)};
    const int64_t row = RowThere(*rows, place.row);
    // Nothing has to be entered if no row is there or it is the current one already, and the menu
    // may open.
    if (row < 0 || (m_touch.focused == rows && CurrentRow(*rows) == row)) return true;
    QPointer<FormCanvas> alive(this);
    if (rows->table) {
        Input::EnterCell(rows->table, row, place.column);
    } else if (Input::Focus(rows)) {
        GoToListRow(rows, int32_t(row));
    }
    MessageLoop::RunPending();  // what is shown of the row
    if (!alive || !m_window) return false;
    Changed();
    Sync();
    return m_touch.focused == rows && CurrentRow(*rows) == row;
}

void FormCanvas::contextMenuEvent(QContextMenuEvent* event) {
    // Without any object there would be no front() to fall back on below.
    if (!m_window || m_window->manager->objects.empty()) return;
    if (FrontFormWindow() != m_window) Input::Activate(m_window);
    const QPoint point = FormPoint(event->pos());
    const Spot spot = SpotAt(*m_window->manager, point);
    // A menu called by key is not aimed with the mouse, so the current row stays.
    if (event->reason() == QContextMenuEvent::Mouse && !EnterRowAt(spot, point)) return;
    FormObjTag* object = spot.object;
    if (!object) object = m_window->manager->objects.front().get();  // the menu is the window's then
    HostMenus::ShowFor(object, event->globalPos());
}

// --- Keys and tool tips ---

// The object there; in a table the cell, which the form knows only in its current row.
FormObjTag* FormCanvas::ExplainedAt(const QPoint& point) const {
    Spot spot = SpotAt(*m_window->manager, point);
    TevraTableTag* table = spot.object && !IsCell(*spot.object) ? spot.object->table : nullptr;
    if (!table) return spot.object;
    TableLayout::Place place = TableLayout(*table, spot.rect).At(point);
    bool isInRow = place.isInside && place.row >= 0 && place.row == table->currentRow;
    return isInRow ? TableGetObjHandle(table, place.column) : nullptr;
}

static QString CutTextOf(const FormObjTag& field) {
    const QString text = ShownText(field);
    const bool isCut = TraitsOf(field).hasLines
                           ? CutsLines(field, FaceOf(field))
                           : Look::TextWidth(FaceOf(field), text) > TextRect(field).width();
    // A secret field gives nothing, however long its text, so that no tip carries it.
    return isCut && RoleOf(field) != Role::kSecret ? text : QString();
}

// The whole text of the field or cell there, if it shows only a part of it.
QString FormCanvas::CutTextAt(const QPoint& point) const {
    const Spot spot = SpotAt(*m_window->manager, point);
    if (spot.object && spot.object->IsField()) return CutTextOf(*spot.object);
    TevraTableTag* table = spot.object && !IsCell(*spot.object) ? spot.object->table : nullptr;
    if (!table) return {};
    const TableLayout layout(*table, spot.rect);
    const TableLayout::Place place = layout.At(point);
    // The layout may name the free line below the last row, for which there is no text to fetch.
    if (!place.isInside || place.row < 0 || place.row >= TableGetTotRows(table)) return {};
    return layout.CutText(place.row, place.column);
}

bool FormCanvas::event(QEvent* event) {
    if (!m_window) return QWidget::event(event);
    switch (event->type()) {
        case QEvent::ToolTip: {
            auto* help = static_cast<QHelpEvent*>(event);
            const QPoint point = FormPoint(help->pos());
            FormObjTag* object = ExplainedAt(point);
            Util::TString tip = object ? TipOf(object) : CommandStrip::TipAt(*m_window, help->pos());
            const QString cut = tip.IsEmpty() ? CutTextAt(point) : QString();
            // The cut text is what a user typed: converted, a "<" in it stays a character and is
            // not taken for markup, and long text wraps. With an empty text Qt hides the tip that
            // is showing.
            QToolTip::showText(
                help->globalPos(),
                cut.isEmpty() ? TextOf(tip) : Qt::convertFromPlainText(cut, Qt::WhiteSpaceNormal), this);
            return true;
        }
        case QEvent::ShortcutOverride:
        case QEvent::KeyRelease:
            return FormKeys::Handle(*this, static_cast<QKeyEvent*>(event)) || QWidget::event(event);
        case QEvent::KeyPress:
            // Hold comes first: a key that it keeps must reach neither FormKeys nor the editor.
            if (ScannerKeys::Hold(*this, this, *static_cast<QKeyEvent*>(event))) return true;
            if (FormKeys::Handle(*this, static_cast<QKeyEvent*>(event))) return true;
            // The editor may have come with this key, which is then the first one typed into it.
            return m_editor.Widget() ? GiveToEditor(event) : QWidget::event(event);
        case QEvent::WindowDeactivate:
            ShowKeys(false);  // Alt is let go in another window
            return QWidget::event(event);
        default:
            return QWidget::event(event);
    }
}

// Past our own filter, and without going on to the widgets around it.
bool FormCanvas::GiveToEditor(QEvent* event) {
    // Has to come before the event, which may replace the selection that is noted here.
    m_editor.NotePlace();
    // A direct call runs no event filters; sent the usual way, the event would come back to
    // eventFilter without end. The cast is needed because event is public in QObject but protected
    // in QWidget.
    static_cast<QObject*>(m_editor.Widget())->event(event);
    // Qt offers a key event that is still marked ignored to the parent, even after a filter has
    // returned true, and the canvas would then handle the same key twice.
    event->accept();
    return true;
}

bool FormCanvas::eventFilter(QObject* editor, QEvent* event) {
    if (event->type() == QEvent::Enter) leaveEvent(event);  // the form itself is not told
    if (event->type() == QEvent::FocusOut) m_editor.NoteLeft();
    const bool mayWrite = event->type() == QEvent::InputMethod ||
                          event->type() == QEvent::MouseButtonRelease || event->type() == QEvent::Drop;
    // These events can change the text without a key press. Keys have their place noted in
    // GiveToEditor.
    if (mayWrite && m_editor.Widget()) m_editor.NotePlace();
    if (event->type() == QEvent::MouseButtonPress) m_hasWholeFigure = false;
    if (event->type() == QEvent::MouseMove && m_hasWholeFigure) return true;  // no hand is quite still
    if (event->type() == QEvent::MouseButtonDblClick && m_editor.Edited() &&
        TraitsOf(*m_editor.Edited()).isFigure) {
        GiveToEditor(event);  // which then knows a third click
        m_editor.SelectAll();
        // A move after the double click could make the editor select anew and lose part of the
        // figure, so moves are swallowed until the next press.
        m_hasWholeFigure = true;
        return true;
    }
    bool isPress = event->type() == QEvent::KeyPress;
    if (!m_window ||
        !(isPress || event->type() == QEvent::ShortcutOverride || event->type() == QEvent::KeyRelease)) {
        return false;
    }
    if (isPress && ScannerKeys::Hold(*this, editor, *static_cast<QKeyEvent*>(event))) return true;
    if (FormKeys::Handle(*this, static_cast<QKeyEvent*>(event))) return true;
    // The same order as in event: scanner, form, editor. The editor is asked for again because
    // FormKeys may have closed it. Only a press is handed over directly; for a release or a
    // ShortcutOverride, false lets Qt deliver it as usual.
    return isPress && m_editor.Widget() && GiveToEditor(event);
}
