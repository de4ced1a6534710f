// The panel's links under a real pointer.

#include <QApplication>
#include <QMouseEvent>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/formcanvas.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/services/carddesk/cardreader.h"
#include "tests/support/salestest.h"

namespace {

// Sends real mouse events to the canvas of a running desktop and reads the width of the side pane
// to see whether a link was followed. The desktop runs for the whole suite. A click first lets the
// view catch up, then delivers press and release as two separate steps of the script thread.
struct HistoryOnTheDesktop : SalesTest {
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }

    // Measured from the upper right corner of the only window.
    static void ClickAt(int fromRight, int fromTop) {
        ScriptThread::Step([] { static_cast<DesktopView&>(GetEngineView()).Wait(0); });
        for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
            ScriptThread::Step([=] {
                for (QWidget* widget : QApplication::allWidgets()) {
                    if (!dynamic_cast<FormCanvas*>(widget) || !widget->isVisible()) continue;
                    // Counts back from the right edge: on a canvas 1000 wide, a fromRight of 28
                    // gives x = 972.
                    const QPointF at(widget->width() - fromRight, fromTop);
                    QMouseEvent event(type, at, widget->mapToGlobal(at), Qt::LeftButton, Qt::LeftButton, {});
                    return void(QApplication::sendEvent(widget, &event));
                }
            });
        }
    }
};

TEST_F(HistoryOnTheDesktop, AClickOnALinkFollowsItAndOneBesideItDoesNot) {
    // Hidden, the pane is only 24 wide, so a point 12 from the edge is still on it while 28 would
    // miss.
    constexpr int kTitleRow = 64, kOnHide = 28, kOnName = 200, kOnShow = 12;
    OpenInvoice();
    const FormMgrTag& form = *FrontFormWindow()->manager;
    ClickAt(kOnName, kTitleRow);
    EXPECT_EQ(SidePaneWidth(form), 260);
    ClickAt(kOnHide, kTitleRow);
    EXPECT_EQ(SidePaneWidth(form), 24);
    ClickAt(kOnShow, kTitleRow);
    EXPECT_EQ(SidePaneWidth(form), 260);
}

}  // namespace
