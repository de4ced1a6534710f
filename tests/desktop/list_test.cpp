// A list of rows under the mouse.

#include <gtest/gtest.h>

#include <QApplication>
#include <QMouseEvent>
#include <QScreen>
#include <QWheelEvent>
#include <QWidget>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/droplist.h"
#include "host/program/desktop/mainwindow.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablist.h"
#include "tests/support/places.h"

namespace {

// Puts a window with a list field on the desktop and works it with mouse and wheel events made by
// hand. The window asks Proc for the number of rows, their text and what a double click does, and
// writes the clicked row into `chosen`. While `columns` is set, Proc passes everything to that
// column list instead. The last two tests open a DropList of their own and look at where it lies
// and what it takes.
constexpr int kRows = 40;

struct ListTest : testing::Test {
    // These are static because Proc is a plain function without an object. Their values outlast a
    // single test.
    static inline int32_t chosen = 0;
    static inline int opened = 0;
    // Null except during the test that drags a border. It must be null again before the list it
    // points to goes.
    static inline CTabList* columns = nullptr;
    FormWinTag* window = nullptr;

    static int64_t Proc(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t d1, int64_t d2) {
        if (columns) return columns->FormMsgHandler(event, d1, d2);
        if (event == kFormListCount) return kRows;
        // Counts the double click, then reports it as handled: the comma yields its right side.
        if (event == kFormListOpen) return ++opened, kClickHandled;
        if (event != kFormListDraw) return 0;
        // For a draw event d1 carries the address of the drawing order.
        auto& part = *reinterpret_cast<ListObjDrawTag*>(d1);
        part.device->TextInBox(part.rect,
                               part.part == kListTitles ? "Title" : std::to_string(part.row).c_str(), 1);
        return 0;
    }
    // The desktop is started once for the whole suite, and on the script thread, where the windows
    // are also made and closed.
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }
    void SetUp() override {
        // Static, so that the module is loaded once and shared by the windows of all tests.
        static const HINSTANCE module = NewModule("rows", SourcePath("tests/desktop/res"));
        ScriptThread::Step([this] {
            // Ties field 1 to `chosen`: a click on a row stores its number there.
            window = FormWinCreate(module, 920, &Proc, nullptr, nullptr, nullptr, 0, nullptr,
                                   {{1, kFieldList, &chosen}});
        });
        ScriptThread::Step([] { static_cast<DesktopView&>(GetEngineView()).Wait(0); });
    }
    void TearDown() override {
        ScriptThread::Step([this] { FormWinAbort(window); });
    }
    // At the middle of a row that is to be seen, counted from the top.
    static void Mouse(QEvent::Type type, int row, int x = 100) {
        ScriptThread::Step([=] {
            QWidget* canvas = QApplication::focusWidget();
            ASSERT_TRUE(canvas);
            // The title row is above row 0, so row -1 gives a point in the titles. A wheel event
            // uses the row only for its place.
            const QPointF at(x, 21 + kTableHeaderHeight + row * kTableRowHeight + kTableRowHeight / 2);
            if (type == QEvent::Wheel) {
                // An angle of -120 is one notch of an ordinary wheel, turned towards the user.
                QWheelEvent event(at, canvas->mapToGlobal(at), {}, {0, -120}, Qt::NoButton, Qt::NoModifier,
                                  Qt::NoScrollPhase, false);
                QApplication::sendEvent(canvas, &event);
            } else {
                QMouseEvent event(type, at, canvas->mapToGlobal(at), Qt::LeftButton, Qt::LeftButton,
                                  Qt::NoModifier);
                QApplication::sendEvent(canvas, &event);
            }
        });
    }
};

TEST_F(ListTest, ChoosesScrollsAndOpens) {
    Mouse(QEvent::MouseButtonPress, 2);
    EXPECT_EQ(chosen, 2);
    Mouse(QEvent::Wheel, 0);
    Mouse(QEvent::MouseButtonPress, 4);
    // One notch scrolls three rows, so the row seen as number 4 is row 4 + 3 = 7.
    EXPECT_EQ(chosen, 7) << "three rows further down";
    EXPECT_EQ(opened, 0);
    Mouse(QEvent::MouseButtonDblClick, 4);
    EXPECT_EQ(opened, 1);
}

TEST_F(ListTest, ABorderBetweenItsTitlesIsDragged) {
    // The texts are empty because only the widths matter here.
    struct : CTabList {
        Util::TString GetColText(int32_t, int32_t) const override { return {}; }
    } list;
    constexpr int kTitles = -1;
    FormObjTag* object = FocusedObject(window);
    list.SetFormObj(object, window->module, 920);
    columns = &list;
    // The border lies 60 to the left of the scroll bar, so the last column is 60 wide. Dragged 30
    // to the left, it becomes 90, the figure in the saved text below.
    const int border = object->rect.right - kListBarWidth - 60;
    Mouse(QEvent::MouseButtonPress, kTitles, border);
    Mouse(QEvent::MouseMove, kTitles, border - 30);
    Mouse(QEvent::MouseButtonRelease, kTitles, border - 30);
    // The window still lives until TearDown, and its events must not reach `list` after this test
    // has ended.
    columns = nullptr;
    EXPECT_EQ(list.GetSavedInfo(), "0 0 0 1 90 0 ");
}

// The click that opens it would choose from it.
TEST_F(ListTest, OneThatDropsLiesBesideItsFieldHoweverLittleRoomThereIs) {
    const QStringList entries(kRows, "Checking");
    ScriptThread::Step([&] {
        QWidget* typing = QApplication::focusWidget();
        const QRect screen = typing->screen()->availableGeometry();
        // `room` is the space above the field and, where the field can be tall enough, below it as
        // well. On a screen 1000 high the fields are 920, 500 and 40 high, and the last, at 930,
        // is held at 26 with 44 left under it.
        for (const int room : {40, 250, screen.height() / 2 - 20, screen.height() - 70}) {
            const QRect field(100, room, 200, std::max(26, screen.height() - 2 * room));
            DropList::Open(typing, field, entries, {}, "", [](int) {});
            QWidget* list = QApplication::activePopupWidget();
            EXPECT_FALSE(list->geometry().intersects(field)) << room;
            EXPECT_TRUE(screen.contains(list->geometry())) << room;
            list->close();
        }
    });
}

TEST_F(ListTest, OneThatDropsMarksNobodyUnderAMouseThatLiesStill) {
    int taken = -1;
    ScriptThread::Step([&] {
        QStringList entries;
        for (int n = 0; n < 50; ++n) entries << QString("Customer %1").arg(10 + n);
        QWidget* typing = &static_cast<DesktopView&>(GetEngineView()).Main();
        // Within the area just below the field, where the list is to open, so the pointer rests on
        // one of its rows without having moved.
        QCursor::setPos(200, 200);
        DropList::Open(typing, {100, 100, 200, 26}, entries, {}, "Customer 45", [&](int n) { taken = n; });
        // "Customer 45" is entry 35, since the names begin at 10. Up marks 34, a page up and a
        // page down cancel each other, and Return takes 34.
        for (const int key : {Qt::Key_Up, Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_Return}) {
            QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
            QApplication::sendEvent(QApplication::activePopupWidget(), &event);
        }
    });
    // A row marked by the resting pointer would have led to another number.
    EXPECT_EQ(taken, 34);
}

}  // namespace
