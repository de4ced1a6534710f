// A window under the mouse: what lies over it, its table's scrolling, its rim.

#include <QMouseEvent>
#include <QWheelEvent>

#include "host/ground/base/window.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/formcanvas.h"
#include "tests/desktop/desktoptest.h"

namespace {

struct Mouse : DesktopTest {
    static FormCanvas* Canvas() {
        Press(Qt::Key_Shift);
        QWidget* widget = QApplication::focusWidget();
        while (!dynamic_cast<FormCanvas*>(widget)) widget = widget->parentWidget();
        return static_cast<FormCanvas*>(widget);
    }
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
    Send(list, QEvent::MouseButtonPress, {-20, -20});
    EXPECT_FALSE(QApplication::activePopupWidget());
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.customer, "Kern Lighting:Showroom");
}

TEST_F(Mouse, ACellThatIsScrolledAwayIsHiddenUntilTheNextKey) {
    form.Close();
    form.lines.resize(60);
    form.Open();
    FormCanvas* canvas = Canvas();
    while (!form.window->manager->current->table) Press(Qt::Key_Tab);
    const QPointF table =
        SpotOf(form.window->manager->current).rect.center() + QPoint(0, CommandStrip::Height(*form.window));
    const QWidget* editor = canvas->Editor().Widget();
    ScriptThread::Step([=] {
        for (int step = 0; step < 12; ++step) {  // as small as those of a touchpad
            QWheelEvent event(table, table, {}, {0, -10}, Qt::NoButton, {}, Qt::NoScrollPhase, false);
            QApplication::sendEvent(canvas, &event);
        }
    });
    EXPECT_TRUE(editor->visibleRegion().isEmpty());
    Type("X");
    Press(Qt::Key_Home);
    EXPECT_FALSE(editor->visibleRegion().isEmpty());
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.lines[0].item, "X");
}

TEST_F(Mouse, WhatAClickElsewhereHasRefusedIsTypedOver) {
    Press(Qt::Key_D, Qt::AltModifier);
    Type("soon");
    const QPoint button = SpotOf(FormWinGetObjHandle(form.window, kObjOk)).rect.center();
    InputEvents::Click(Canvas(), button + QPoint(0, CommandStrip::Height(*form.window)));
    Press(Qt::Key_Return);  // the message
    Type("3/4/2026");
    Press(Qt::Key_Tab);
    EXPECT_EQ(form.date, CreateDate(4, 3, 2026));
}

// Many people double-click whatever they want to happen.
TEST_F(Mouse, ASecondQuickClickIsNotForTheWindowBehind) {
    InvoiceForm front;
    front.Open();
    ScriptThread::Step([&] {  // one exactly before the other
        for (const InvoiceForm* each : {&form, &front}) ShowWindow(each->window->handle, kShowMaximise);
    });
    FormCanvas* canvas = Canvas();
    ASSERT_EQ(canvas->Window(), front.window);
    const QPoint button = SpotOf(FormWinGetObjHandle(front.window, kObjOk)).rect.center();
    InputEvents::Click(canvas, button + QPoint(0, CommandStrip::Height(*front.window)), 2);
    EXPECT_FALSE(front.window);
    EXPECT_TRUE(form.window);
}

TEST_F(Mouse, TheRimOfTheFormSizesItsWindow) {
    FormCanvas* canvas = Canvas();
    const int32_t width = form.window->manager->width;
    const QPointF rim(canvas->width() - 3, 200), by(30, 0);
    Send(canvas, QEvent::MouseButtonPress, rim);
    Send(canvas, QEvent::MouseMove, rim + by);
    Send(canvas, QEvent::MouseButtonRelease, rim + by);
    EXPECT_EQ(form.window->manager->width, width + 30);
}

}  // namespace
