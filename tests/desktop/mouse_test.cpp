// A window under the mouse: what lies over it, its table's scrolling, its rim.

#include <qpa/qwindowsysteminterface.h>

#include <QHelpEvent>
#include <QLocale>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QToolTip>
#include <QWheelEvent>

#include "host/books/commonkit/moneytext.h"
#include "host/ground/base/window.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/formcanvas.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/openwindowsstrip.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/input.h"
#include "tests/desktop/desktoptest.h"

namespace {

// What the display reports waits until the program looks. It counts pixels, also at 125 %.
struct Place {
    QWindow* window;
    // `local` counts from the corner of the top-level window, `global` from that of the screen.
    QPointF local, global;
};
// Turns a point of a widget into what the display would report. At a scale of 1.25, a point 100
// from the window's left edge is reported at 125.
Place OnDisplay(const QWidget* widget, const QPoint& at) {
    const double scale = widget->devicePixelRatioF();
    return {widget->window()->windowHandle(), QPointF(widget->mapTo(widget->window(), at)) * scale,
            QPointF(widget->mapToGlobal(at)) * scale};
}

struct Mouse : DesktopTest {
    // Climbs from the widget with the focus to the form's canvas around it, so the focus has to be
    // within a form. The result belongs to the form in front and has to be fetched again when
    // another one comes forward.
    static FormCanvas* Canvas() {
        Press(Qt::Key_Shift);
        QWidget* widget = QApplication::focusWidget();
        while (!dynamic_cast<FormCanvas*>(widget)) widget = widget->parentWidget();
        return static_cast<FormCanvas*>(widget);
    }
    // Delivers the event to the widget at once, past the queue of the display. `at` is in the
    // widget's own coordinates, and the left button counts as held in every event, so press, move
    // and release make a drag.
    static void Send(QWidget* widget, QEvent::Type type, QPointF at) {
        ScriptThread::Step([=] {
            QMouseEvent event(type, at, widget->mapToGlobal(at), Qt::LeftButton, Qt::LeftButton, {});
            QApplication::sendEvent(widget, &event);
        });
    }
};

TEST_F(Mouse, AClickBesideAnOpenListClosesIt) {
    Press(Qt::Key_F4);
    Press(Qt::Key_Up);
    QWidget* list = QApplication::activePopupWidget();
    ASSERT_TRUE(list);
    // A point above and to the left of the list. An open popup also gets the clicks that fall
    // outside it.
    Send(list, QEvent::MouseButtonPress, {-20, -20});
    EXPECT_FALSE(QApplication::activePopupWidget());
    Press(Qt::Key_Tab);
    // The entry marked by Up was not taken, for a click outside leaves the field as it was.
    EXPECT_STREQ(form.customer, "Kern Lighting:Showroom");
}

TEST_F(Mouse, ACellThatIsScrolledAwayIsHiddenUntilTheNextKey) {
    form.Close();
    // More lines than the table has room for, set while the form is closed so that it opens with
    // them.
    form.lines.resize(60);
    form.Open();
    FormCanvas* canvas = Canvas();
    while (!form.window->manager->current->table) Press(Qt::Key_Tab);
    // SpotOf counts from the top of the form, and the command strip lies above it on the canvas.
    // Hence its height is added here, and wherever a spot of the form becomes a point of the
    // canvas.
    const QPointF table =
        SpotOf(form.window->manager->current).rect.center() + QPoint(0, CommandStrip::Height(*form.window));
    const QWidget* editor = canvas->Editor().Widget();
    ScriptThread::Step([=] {
        // Twelve times 10 make 120, one notch of a wheel. The table has to add the small parts up,
        // as each alone may be less than a row.
        for (int step = 0; step < 12; ++step) {  // as small as those of a touchpad
            QWheelEvent event(table, table, {}, {0, -10}, Qt::NoButton, {}, Qt::NoScrollPhase, false);
            QApplication::sendEvent(canvas, &event);
        }
    });
    // The editor must not stay behind on the screen when its cell has gone.
    EXPECT_TRUE(editor->visibleRegion().isEmpty());
    // The cell keeps the keys while it is out of sight, and the first one brings it back into
    // view.
    Type("X");
    Press(Qt::Key_Home);
    EXPECT_FALSE(editor->visibleRegion().isEmpty());
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.lines[0].item, "X");
}

// The display reports it to the window, and the editor over the cell hands it on.
TEST_F(Mouse, TheWheelOverTheCellThatIsEditedScrollsItsTable) {
    form.Close();
    form.lines.resize(60);
    form.Open();
    ScriptThread::Step([&] { Input::EnterCell(FormWinGetObjRefHandle(form.window, 20), 0, 1); });
    const QWidget* editor = Canvas()->Editor().Widget();
    ScriptThread::Step([=] {
        // The event takes the display's way through the window here, not straight to a widget,
        // because the passing on by the editor is what is tested.
        const auto [window, local, global] = OnDisplay(editor, editor->rect().center());
        QWindowSystemInterface::handleWheelEvent(window, local, global, {}, {0, -120});
    });
    // The wheel event only waits in the queue until this lets the program handle it.
    InputEvents::Settle();
    EXPECT_GT(ScrollingOf(*FormWinGetObjRefHandle(form.window, 20)->object)->top, 0);
}

TEST_F(Mouse, ADragSelectsInATextThatIsSelected) {
    constexpr int16_t kBillTo = 8;
    form.Focus(kBillTo);
    auto* editor = static_cast<QPlainTextEdit*>(Canvas()->Editor().Widget());
    // Makes sure of the starting point: entering the field selects all of its text. A press inside
    // a selection would by Qt's habit begin to drag the text away instead of selecting anew.
    ASSERT_EQ(editor->textCursor().selectedText().size(), editor->toPlainText().size());
    // Both points are at the height of the first line, and the second is beyond its end. So the
    // drag covers that line and none of the others.
    const QPointF first(1, 6), end(400, 6);
    // A QPlainTextEdit takes its mouse events through its viewport, so they are sent there.
    Send(editor->viewport(), QEvent::MouseButtonPress, first);
    Send(editor->viewport(), QEvent::MouseMove, end);
    Send(editor->viewport(), QEvent::MouseButtonRelease, end);
    EXPECT_EQ(editor->textCursor().selectedText().toStdString(), "Kern Lighting");
}

TEST_F(Mouse, WhatAClickElsewhereHasRefusedIsTypedOver) {
    Press(Qt::Key_D, Qt::AltModifier);
    Type("soon");
    const QPoint button = SpotOf(FormWinGetObjHandle(form.window, kObjOk)).rect.center();
    // The click would leave the date field, which refuses because "soon" is no date. The focus
    // stays there, and after the message the text is selected for typing over.
    InputEvents::Click(Canvas(), button + QPoint(0, CommandStrip::Height(*form.window)));
    Press(Qt::Key_Return);  // the message
    Type("3/4/2026");
    Press(Qt::Key_Tab);
    EXPECT_EQ(form.date, CreateDate(4, 3, 2026));
}

TEST_F(Mouse, AClickOnNothingLeavesTheTextSelected) {
    constexpr int16_t kTitle = 4, kNumber = 7;
    form.Focus(kNumber);
    // The title takes no focus, so the number field keeps both the focus and its selection. If the
    // selection were lost, the 7 would join the old number.
    const QPoint title = SpotOf(FormWinGetObjHandle(form.window, kTitle)).rect.center();
    InputEvents::Click(Canvas(), title + QPoint(0, CommandStrip::Height(*form.window)));
    Type("7");
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.number, "7");
}

// Many people double-click whatever they want to happen.
TEST_F(Mouse, ASecondQuickClickIsNotForTheWindowBehind) {
    OpenWindowsStrip& strip = static_cast<DesktopView&>(GetEngineView()).Main().Strip();
    // Once with the button in the form and once with the closing sign in the strip, as each closes
    // the front window in its own way.
    for (const bool isOnSign : {false, true}) {
        InvoiceForm front;
        front.Open();
        // Both are maximised, so the same button or sign of the window behind lies exactly where
        // the front one had it.
        ScriptThread::Step([&] {  // one exactly before the other
            for (const InvoiceForm* each : {&form, &front}) ShowWindow(each->window->handle, kShowMaximise);
        });
        FormCanvas* canvas = Canvas();
        ASSERT_EQ(canvas->Window(), front.window);
        const QPoint button = SpotOf(FormWinGetObjHandle(front.window, kObjOk)).rect.center() +
                              QPoint(0, CommandStrip::Height(*front.window));
        const QPoint sign = strip.Signs().Rect(WindowSigns::kClose).center();
        // Two clicks: the first closes the front window, and the second then falls on the one
        // behind, which must ignore it.
        InputEvents::Click(isOnSign ? static_cast<QWidget*>(&strip) : canvas, isOnSign ? sign : button, 2);
        EXPECT_FALSE(front.window);
        EXPECT_TRUE(form.window);
    }
}

// Nor is one that he made while the disk was slow.
TEST_F(Mouse, ASecondClickDuringASaveIsNotForTheWindowBehind) {
    InvoiceForm front;
    front.Open();
    ScriptThread::Step([&] {
        for (const InvoiceForm* each : {&form, &front}) ShowWindow(each->window->handle, kShowMaximise);
    });
    FormCanvas* canvas = Canvas();
    const QPoint button = SpotOf(FormWinGetObjHandle(front.window, kObjOk)).rect.center() +
                          QPoint(0, CommandStrip::Height(*front.window));
    // Both clicks are queued within one step, so the second already waits when the first one's
    // save begins.
    ScriptThread::Step([&] {
        // The second click is 9 to the side, as from an unsteady hand, so being at the same point
        // cannot be what tells it apart.
        for (const int trembling : {0, 9}) {
            const auto [window, local, global] = OnDisplay(canvas, button + QPoint(trembling, 0));
            // A second lies between the two clicks, longer than Qt's usual interval for a double
            // click. They arrive as two single ones.
            const auto time = ulong(InputEvents::PassTime(1000));
            // The held buttons are given as they are after the event: the left one after a press,
            // none after a release.
            for (const bool isDown : {true, false})
                QWindowSystemInterface::handleMouseEvent(
                    window, time, local, global, isDown ? Qt::LeftButton : Qt::NoButton, Qt::LeftButton,
                    isDown ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease);
        }
    });
    // Two clicks make four events. The further turns leave room for whatever handling them sets
    // off.
    constexpr int kEvents = 10;
    for (int n = 0; n < kEvents; ++n) InputEvents::Settle();
    EXPECT_FALSE(front.window);
    EXPECT_TRUE(form.window);
}

TEST_F(Mouse, ADayIsChosenInTheCalendar) {
    constexpr int16_t kDate = 6;
    Press(Qt::Key_D, Qt::AltModifier);
    FormObjTag* date = FormWinGetObjHandle(form.window, kDate);
    // The sign that opens the calendar is at the right end of the field, so the point is 8 in from
    // its right edge and 12 below its top.
    const QPoint sign = SpotOf(date).rect.topRight() + QPoint(-8, 12 + CommandStrip::Height(*form.window));
    InputEvents::Click(Canvas(), sign);
    QWidget* calendar = QApplication::activePopupWidget();
    ASSERT_TRUE(calendar);
    Send(calendar, QEvent::MouseButtonPress, {calendar->width() - 20.0, 16});  // January
    // Has January painted before the pointer goes over its days.
    ScriptThread::Step([=] { calendar->grab(); });
    Send(calendar, QEvent::MouseMove, {20, 95});
    Send(calendar, QEvent::MouseButtonPress, {20, 95});  // the first day of the second week
    EXPECT_FALSE(QApplication::activePopupWidget());
    Press(Qt::Key_Tab);
    // 1 January 2027 is a Friday. With weeks from Sunday the second row begins on the 3rd, with
    // weeks from Monday on the 4th.
    EXPECT_EQ(form.date, CreateDate(QLocale().firstDayOfWeek() == Qt::Sunday ? 3 : 4, 1, 2027));
    Press(Qt::Key_Backtab);
    Press(Qt::Key_F4);
    // From 3 January a page up gives 3 December, Down the 10th and Left the 9th. From the 4th the
    // same keys end on the 10th.
    for (int key : {Qt::Key_PageUp, Qt::Key_Down, Qt::Key_Left, Qt::Key_Return}) Press(key);
    EXPECT_EQ(form.date, CreateDate(QLocale().firstDayOfWeek() == Qt::Sunday ? 9 : 10, 12, 2026));
}

TEST_F(Mouse, ABorderBetweenColumnsMovesWithThePointer) {
    const TevraTableTag* table = FormWinGetObjRefHandle(form.window, 20);
    // Builds a new layout at each call, so it reads the widths as the table holds them at that
    // moment.
    const auto edges = [=] {
        std::vector<int> lefts;
        const TableLayout layout(*table, SpotOf(table->object).rect);
        for (const TableLayout::Column& column : layout.Columns()) lefts.push_back(column.left);
        return lefts;
    };
    std::vector<int> expected = edges();
    for (size_t border : {1, 4}) {  // on both sides of the column that stretches
        const QPointF from(expected[border],
                           SpotOf(table->object).rect.top() + 8 + CommandStrip::Height(*form.window));
        // The second drag starts where the first one ended: a border moves by 12 and then back to
        // 3 from its first place.
        for (const int by : {12, -9}) {
            FormCanvas* canvas = Canvas();
            const QPointF at(expected[border], from.y()), to = at + QPointF(by, 0);
            Send(canvas, QEvent::MouseButtonPress, at);
            Send(canvas, QEvent::MouseMove, to);
            Send(canvas, QEvent::MouseButtonRelease, to);
            expected[border] += by;
            // Comparing all edges shows that the other borders stay put and the stretching column
            // takes up the difference.
            EXPECT_EQ(edges(), expected);
        }
    }
}

TEST_F(Mouse, AFigureTakesTheRoomOfTextsBeforeItIsCut) {
    form.Close();
    // Figures far wider than usual, so that their columns need more room than they were given.
    form.lines[2].rate = String2Qnty("98765432.12345");
    form.lines[2].amount = String2Bal("99999999999.99");
    form.Open();
    const TevraTableTag* table = FormWinGetObjRefHandle(form.window, 20);
    const QRect room = SpotOf(table->object).rect;
    const TableLayout layout(*table, room);
    int right = 0;
    for (const TableLayout::Column& column : layout.Columns()) {
        const TevraTableFieldType& field = table->fields[size_t(column.position)];
        if (Justification(field) == Qt::AlignRight) {
            EXPECT_EQ(layout.CutText(2, field.id).toStdString(), "");
        }
        right = column.left + column.width;
    }
    // The room has to come from the text columns, so the last column still ends within the table.
    EXPECT_LE(right, room.right());
}

TEST_F(Mouse, WhatAFieldHasNoRoomForIsReadWhenThePointerRests) {
    constexpr int16_t kTerms = 11;
    form.Close();
    form.terms = "2% 10 days, net 30 days, end of month";
    form.Open();
    const QPoint at = SpotOf(FormWinGetObjHandle(form.window, kTerms)).rect.center() +
                      QPoint(0, CommandStrip::Height(*form.window));
    QWidget* canvas = Canvas();
    ScriptThread::Step([=] {
        // Qt sends this event when the pointer has rested for a while. Sending it directly spares
        // the wait.
        QHelpEvent rests(QEvent::ToolTip, at, canvas->mapToGlobal(at));
        QApplication::sendEvent(canvas, &rests);
    });
    EXPECT_TRUE(QToolTip::text().contains(form.terms.c_str())) << QToolTip::text().toStdString();
}

TEST_F(Mouse, TheTitleMovesAWindowAndItsCornersSizeIt) {
    QWidget* frame = Canvas();
    while (!dynamic_cast<FormFrame*>(frame)) frame = frame->parentWidget();
    const auto drag = [=](QPoint from, QPoint by) {
        // Fixed in screen coordinates before the drag, because the frame moves under the pointer.
        // Each event works out its local point anew from where the frame then is.
        const QPointF grip = frame->mapToGlobal(from);
        ScriptThread::Step([=] {
            for (const auto& [type, at] :
                 {std::pair(QEvent::MouseButtonPress, grip), std::pair(QEvent::MouseMove, grip + by),
                  std::pair(QEvent::MouseButtonRelease, grip + by)}) {
                QMouseEvent event(type, frame->mapFromGlobal(at), at, Qt::LeftButton, Qt::LeftButton, {});
                QApplication::sendEvent(frame, &event);
            }
        });
    };
    const QRect before = frame->geometry();
    drag({200, 15}, {40, 25});
    EXPECT_EQ(frame->geometry(), before.translated(40, 25));
    drag({1, 1}, {-30, -20});
    // The corner at the top left takes the left and top edges along, while the right and bottom
    // edges stay where the first drag left them.
    EXPECT_EQ(frame->geometry(), before.translated(40, 25).adjusted(-30, -20, 0, 0));
}

TEST_F(Mouse, TheRimOfTheFormSizesItsWindow) {
    FormCanvas* canvas = Canvas();
    const int32_t width = form.window->manager->width;
    // Three inside the right edge of the canvas: this rim belongs to the form itself, not to the
    // frame around it.
    const QPointF rim(canvas->width() - 3, 200), by(30, 0);
    Send(canvas, QEvent::MouseButtonPress, rim);
    Send(canvas, QEvent::MouseMove, rim + by);
    Send(canvas, QEvent::MouseButtonRelease, rim + by);
    EXPECT_EQ(form.window->manager->width, width + 30);
}

}  // namespace
