// The frame around a window follows the engine: whoever maximises or restores the window.

#include <QMainWindow>
#include <QMouseEvent>

#include "host/ground/base/window.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/openwindowsstrip.h"
#include "src/framework/txnhistoryhelper.h"
#include "tests/desktop/desktoptest.h"

namespace {

class Frame : public DesktopTest {};

// Each round maximises, leaves that state by restoring or by hiding, and shows the window again.
// Hiding must therefore also give up the maximised size, and the last kShow must not change a
// window that was already restored.
TEST_F(Frame, FillsTheDesktopAndGoesBackToItsPlace) {
    const FormMgrTag* manager = form.window->manager;
    const int32_t width = manager->width;
    auto show = [this](int32_t how) {
        ScriptThread::Step([=, this] { ShowWindow(form.window->handle, how); });
    };
    for (int32_t leaving : {kShowRestore, kShowHide}) {
        show(kShowMaximise);
        EXPECT_GT(manager->width, width);
        show(leaving);
        show(kShow);
        EXPECT_EQ(manager->width, width);
    }
}

// A laptop has left its dock.
TEST_F(Frame, AWindowThatFilledTheDeskComesBackToWhatIsLeftOfIt) {
    auto& view = static_cast<DesktopView&>(GetEngineView());
    FormFrame* frame = view.FrameOf(form.window);
    const QSize size = view.Main().size();
    ScriptThread::Step([&] {
        // The order makes the old place useless: the frame is put 100 from the right edge,
        // maximised, and the desk shrinks before the restore. With a main window 1280 wide the
        // frame would return to x = 1180, outside one of 800.
        frame->move(view.Main().width() - 100, 40);
        ShowWindow(form.window->handle, kShowMaximise);
        view.Main().resize(800, 600);
        ShowWindow(form.window->handle, kShowRestore);
    });
    EXPECT_TRUE(frame->parentWidget()->rect().contains(frame->geometry()));
    // The desktop is started once for the whole suite, so the size must be put back for the tests
    // that follow.
    ScriptThread::Step([&] { view.Main().resize(size); });
}

// The second pass builds on the first. The form starts with a title bar, a double click there
// maximises it, and it must reopen maximised. Only then is there something to undo with the sign
// in the strip, after which it must reopen restored.
TEST_F(Frame, AWindowComesBackMaximisedWhenItsUserLeftItSo) {
    auto& view = static_cast<DesktopView&>(GetEngineView());
    for (const bool isMaximised : {true, false}) {
        Press(Qt::Key_Shift);
        // Looked up in each pass, since closing and reopening gives the form another window.
        FormFrame* frame = view.FrameOf(form.window);
        ASSERT_EQ(frame->Signs().Width() == 0, !isMaximised) << "one that fills the desk has no title bar";
        OpenWindowsStrip& strip = view.Main().Strip();
        const QPoint restore = strip.Signs().Rect(WindowSigns::kFill).center();
        isMaximised ? InputEvents::Click(frame, {100, 10}, 2) : InputEvents::Click(&strip, restore);
        form.Close();
        form.Open();
        Press(Qt::Key_Shift);
        EXPECT_EQ(GetShowState(form.window->handle) == kShowMaximise, isMaximised);
    }
}

// The window opened last is in front, so the first press brings up form and the second goes round
// to other again.
TEST_F(Frame, ControlTabGoesThroughTheOpenWindows) {
    InvoiceForm other;
    other.Open();
    for (FormWinTag* next : {form.window, other.window}) {
        Press(Qt::Key_Tab, Qt::ControlModifier);
        EXPECT_EQ(WMFrontWindow(), next->handle);
    }
    other.Close();
}

// Half of 1920 by 1080.
TEST_F(Frame, AFormThatIsLargerThanItsWindowScrollsToTheFocus) {
    const QWidget* frame = static_cast<DesktopView&>(GetEngineView()).FrameOf(form.window);
    const QSize size = frame->size();
    ScriptThread::Step([] {
        for (QWidget* widget : QApplication::topLevelWidgets()) {
            if (qobject_cast<QMainWindow*>(widget)) widget->resize(600, 400);
        }
    });
    // Going backwards leads the focus from the first fields to the far end of the form, so the
    // view has to jump as well as creep. An editor scrolled out of sight has an empty visible
    // region.
    for (int step = 0; step < 40; ++step) {
        Press(Qt::Key_Backtab);
        const QWidget* editor = QApplication::focusWidget();
        EXPECT_FALSE(editor->visibleRegion().isEmpty()) << step;
        EXPECT_LE(editor->visibleRegion().boundingRect().height(), 400);
    }
    // Gives the shared main window room again. The frame must still have its first size: a small
    // desk scrolls the form and does not shrink it.
    ScriptThread::Step([] { QApplication::focusWidget()->window()->resize(1280, 860); });
    EXPECT_EQ(frame->size(), size);
}

// Finds a visible top-level widget by its exact corner, or null. Hidden widgets are passed over,
// so one that was closed does not count.
QWidget* TopWidgetAt(const QPoint& place) {
    for (QWidget* widget : QApplication::topLevelWidgets()) {
        if (widget->isVisible() && widget->pos() == place) return widget;
    }
    return nullptr;
}
// Sends press, move and release straight to the widget, with from and to in its own coordinates.
// The corner is read once, so the global positions stay true to the start even if the widget moves
// on the way. With from equal to to it is a click.
void Drag(QWidget* widget, const QPoint& from, const QPoint& to) {
    const QPoint corner = widget->pos();
    const std::pair<QEvent::Type, QPoint> steps[] = {
        {QEvent::MouseButtonPress, from}, {QEvent::MouseMove, to}, {QEvent::MouseButtonRelease, to}};
    for (const auto& [type, at] : steps) {
        QMouseEvent event(type, at, corner + at, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(widget, &event);
    }
}

TEST_F(Frame, AFloatingWindowStaysBelowItsArrowUntilItIsClosed) {
    // Static, so the lambda can set it without a capture. It is initialised only once, hence the
    // assignment below for a repeated run.
    static bool isClosed;
    isClosed = false;
    ScriptThread::Step([this] {
        TxnHistoryHelper* history = TxnHistoryHelper::GetInstance();
        // The arrow is expected at the rectangle's left and bottom, (500, 320), and the floating
        // window 11 to the left of that and 18 below, at (489, 338).
        history->Initialize(TVIEW_INVOICE, 1, form.window->handle, {500, 300, 600, 320});
        history->ShowWindow("ManagedExtensions.dll", "LaunchTxnHistoryWindow");
        // Reached only when ShowWindow has returned, which is how the end of the test knows that
        // the window was closed.
        isClosed = true;
    });
    InputEvents::Settle();
    QWidget* floater = TopWidgetAt({489, 338});
    ASSERT_TRUE(floater);
    EXPECT_TRUE(TopWidgetAt({500, 320})) << "the arrow";
    ScriptThread::Step([floater] {
        // A patch below the title is compared with one filled with its own first pixel. They
        // differ as soon as the patch holds a second colour, so something has been drawn there.
        const QImage inside = floater->grab({10, 36, 280, 60}).toImage();
        QImage blank = inside;
        blank.fill(inside.pixel(0, 0));
        EXPECT_NE(inside, blank) << "the history";
    });
    // A pull of 100 each way by the title must leave the window where it is.
    ScriptThread::Step([floater] { Drag(floater, {40, 10}, {140, 110}); });
    EXPECT_EQ(floater->pos(), QPoint(489, 338));
    const QPoint closeSign(floater->width() - 15, 15);
    ScriptThread::Step([=] { Drag(floater, closeSign, closeSign); });
    EXPECT_TRUE(isClosed);
    EXPECT_FALSE(TopWidgetAt({500, 320}));
}

}  // namespace
