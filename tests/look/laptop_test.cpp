// 1366x768 at 125 % is the usual small laptop. Whatever the menus open there shows its main button, the
// amount that matters and some of its lines, and needs no scrolling sideways.

#include <gmock/gmock.h>

#include <QScrollArea>
#include <QScrollBar>

#include "host/books/settingsstore/salesprefs.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/spots.h"
#include "host/program/desktop/tablelayout.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/sidepane.h"
#include "src/sales/invoiceobjects.h"
#include "tests/look/looktest.h"

namespace {

// 1366 by 768 divided by 1.25 is about 1093 by 614, of which the frame takes 24.
constexpr QSize kLaptop(1093, 590);   // less the frame of the system
// 1366 by 768 divided by 1.5 is about 910 by 512, less 22 for the frame.
constexpr QSize kEnlarged(910, 490);  // at 150 %
constexpr int kLeastLines = 3;
constexpr int16_t kMemoOfBill = 317, kToBePrinted = 654, kFob = 638, kBalanceDue = 22;

struct LaptopTest : LookTest {
    void SetUp() override {
        LookTest::SetUp();
        OpenWholeSample();
        SalesPrefs().SetShowPaymentToolbar(true);  // there is no room for it
        ScriptThread::Step([] { View().Main().resize(kLaptop); });
    }
    static DesktopView& View() { return static_cast<DesktopView&>(GetEngineView()); }

    // Where it is painted, if all of it is.
    static bool IsInSight(const FormWinTag& window, const QRect& onForm) {
        // The canvas is looked up through a pointer that isn't const, hence the cast; the window
        // isn't changed.
        const FormCanvas& canvas = View().FrameOf(const_cast<FormWinTag*>(&window))->Canvas();
        // The command strip lies above the form on the same canvas, so places on the form move
        // down by its height. InSight then says where the place is painted at the current
        // scrolling.
        const QRect place = onForm.translated(0, CommandStrip::Height(window)), seen = canvas.InSight(place);
        // An equal size means nothing was cut off. The second test compares with the part of the
        // canvas that shows: scrolled down by 200, the canvas stands at -200 and that part begins
        // at 200.
        return seen.size() == place.size() &&
               QRect(-canvas.pos(), canvas.parentWidget()->size()).contains(seen);
    }

    static void ExpectMainButtonInSight(const FormWinTag& window) {
        for (const Spot& spot : ShownSpots(*window.manager)) {
            // A window without a main button passes, as there is nothing to check.
            if (spot.object->type == ObjectType::kButton && RoleOf(*spot.object) == Role::kMain)
                EXPECT_TRUE(IsInSight(window, spot.rect));
        }
    }

    static void ExpectTotalsAndLinesInSight(const FormWinTag& window) {
        for (const Spot& spot : ShownSpots(*window.manager)) {
            if (RoleOf(*spot.object) == Role::kTotal) EXPECT_TRUE(IsInSight(window, spot.rect)) << "total";
            // Objects that don't scroll have no lines to show.
            if (!ScrollingOf(*spot.object)) continue;
            const QRect body = RowsLayout(*spot.object, spot.rect).Body();
            // One pixel wide, so only the height of three rows has to be in sight and not the
            // width of the table.
            EXPECT_TRUE(IsInSight(window, {body.topLeft(), QSize(1, kLeastLines * kTableRowHeight)}))
                << "lines";
        }
    }

    // Opens whatever the menus open, at the given size, and hands each window to look. A command
    // may open several windows or none, so the inner loop takes the front one until no window is
    // left.
    template <class Look>
    static void WalkThroughMenus(const QSize& screen, Look look) {
        ScriptThread::Step([&] { View().Main().resize(screen); });
        for (const MenuLine& line : Openers()) {
            ScriptThread::Step([item = line.item] { Input::RunMenuItem(item); });
            // Messages are dismissed before each look for a window, since one may come with the
            // command or after a window closes.
            for (DismissMessages(); FormWinTag* window = FrontFormWindow(); DismissMessages()) {
                // Sizes and scroll bars must have settled, or look would measure a layout that is
                // still changing.
                InputEvents::Settle();
                ScriptThread::Step([&] {
                    SCOPED_TRACE(window->title.c_str());
                    look(*window);
                });
                // Without this the same window would stay in front and the loop would not end.
                ScriptThread::Step([=] { FormWinAbort(window); });
            }
        }
    }
};

TEST_F(LaptopTest, EveryWindowShowsWhatMatters) {
    WalkThroughMenus(kLaptop, [](const FormWinTag& window) {
        ExpectMainButtonInSight(window);
        const QSize size = WindowSize(window);
        EXPECT_LE(size.width(), kLaptop.width());
        if (window.isModal) {  // off screen it doesn't lie on the laptop's
            EXPECT_LE(size.height(), kLaptop.height());
        } else {
            ExpectTotalsAndLinesInSight(window);
        }
    });
}

// A bar for that little hides more than it shows.
TEST_F(LaptopTest, NoWindowScrollsByAFewPixels) {
    constexpr int kWorthIt = 40;
    WalkThroughMenus(kLaptop, [](const FormWinTag& window) {
        if (window.isModal) return;  // off screen it doesn't lie on the laptop's
        const FormCanvas& canvas = View().FrameOf(const_cast<FormWinTag*>(&window))->Canvas();
        // The canvas holds the whole form and its parent shows a part of it, so the difference is
        // what one has to scroll for.
        const int hidden = canvas.height() - canvas.parentWidget()->height();
        // Nothing hidden passes, and so does 40 or more; 1 to 39 pixels fail.
        EXPECT_TRUE(hidden <= 0 || hidden >= kWorthIt) << hidden;
    });
}

TEST_F(LaptopTest, EveryMainButtonIsInSightAlsoWhereTheFormScrolls) {
    WalkThroughMenus(kEnlarged, &ExpectMainButtonInSight);
}

TEST_F(LaptopTest, WhereThePanelHasNoRoomItLiesOverTheFormWhileItIsRead) {
    constexpr QSize kLarge(1366, 734);
    constexpr char kShow[] = "1592";
    const auto isBesideAt = [](const QSize& size) {
        ScriptThread::Step([=] { View().Main().resize(size); });
        InputEvents::Settle();
        // A pane of 100 or less counts as closed.
        return ScriptThread::StepFor([] { return SidePaneWidth(*FrontFormWindow()->manager) > 100; });
    };
    const auto isOverForm = [] {
        InputEvents::Settle();
        return ScriptThread::StepFor([] { return SidePaneOverForm(*FrontFormWindow()->manager) != nullptr; });
    };
    OpenInvoice();
    // Small, large and small again: the panel must come and go with the room, in both directions.
    EXPECT_FALSE(isBesideAt(kLaptop));
    EXPECT_TRUE(isBesideAt(kLarge));
    EXPECT_FALSE(isBesideAt(kLaptop));

    // Kept to show that the panel lies on top: beside the form it would have changed the form's
    // width.
    const int32_t width = FrontFormWindow()->manager->width;
    user.Click(kShow);
    EXPECT_TRUE(isOverForm());
    EXPECT_EQ(FrontFormWindow()->manager->width, width) << "nothing moves under it";
    user.Type("P.O. number", "77");
    EXPECT_FALSE(isOverForm()) << "after a click in the form";

    // The focus is put into the field before the panel is opened over it, so that the keys below
    // go to a field that may be covered.
    FormObjTag* fob = FormWinGetObjHandle(FrontFormWindow(), kFob);
    ScriptThread::Step([=] { Input::Focus(fob); });
    user.Click(kShow);
    EXPECT_TRUE(isOverForm());
    InputEvents::Press(QChar('x'));
    InputEvents::Press(Qt::Key_Control);  // no scanner goes on
    EXPECT_FALSE(isOverForm()) << "nobody types what he can't see";
    // The key that closed the panel isn't lost: it lands in the field.
    user.Expect("FOB", "x");
    // Takes the typed x back, so that the invoice can be closed later without a question.
    user.Click("Revert");

    user.Click(kShow);
    EXPECT_TRUE(isOverForm());
    // Escape closes only the panel; the next click still finds the invoice open.
    InputEvents::Press(Qt::Key_Escape);
    EXPECT_FALSE(isOverForm()) << "and the invoice stays";

    user.Click(kShow);
    // Closed while the panel lies over the form. The next invoice must not begin covered, but must
    // still show the panel beside it once there is room.
    user.Close();
    OpenInvoice();
    EXPECT_FALSE(isOverForm());
    EXPECT_TRUE(isBesideAt(kLarge)) << "as its user wants it where it has room";
}

TEST_F(LaptopTest, TheRowOfTheMainButtonStaysWhereverTheRestIsScrolledTo) {
    ScriptThread::Step([] { View().Main().resize(kEnlarged); });
    OpenInvoice();
    InputEvents::Settle();  // the scroll bars come
    FormWinTag* window = FrontFormWindow();
    FormCanvas& canvas = View().FrameOf(window)->Canvas();
    // The parent of a scrolled widget is the viewport, and the parent of that is the scroll area.
    auto* view = static_cast<QScrollArea*>(canvas.parentWidget()->parentWidget());
    QScrollBar &across = *view->horizontalScrollBar(), &down = *view->verticalScrollBar();
    // Both directions must really scroll, or the four corners below would be one and the same.
    ASSERT_GT(across.maximum(), 0);
    ASSERT_GT(down.maximum(), 0);
    FormObjTag* toBePrinted = FormWinGetObjHandle(window, kToBePrinted);
    // The balance due belongs to the footer, which has a form manager of its own, so the window
    // can't be asked for it.
    FormMgrTag* footer = FormWinGetObjHandle(window, InvoiceObjects::kLineTable)->table->footer;
    bool isTicked = toBePrinted->isChecked;
    // The four corners are the extremes of scrolling; a row that stays put must be complete at
    // each.
    for (const QPoint at : {QPoint(0, 0), QPoint(across.maximum(), 0), QPoint(0, down.maximum()),
                            QPoint(across.maximum(), down.maximum())}) {
        ScriptThread::Step([&] {
            across.setValue(at.x());
            down.setValue(at.y());
        });
        for (FormObjTag* object :
             {FormWinGetObjHandle(window, kObjOk), FormWinGetObjHandle(window, kObjSaveNew), toBePrinted,
              FormMgrGetObjHandle(footer, kBalanceDue)})
            EXPECT_TRUE(IsInSight(*window, SpotOf(object).rect)) << object->id;
        const QRect check = SpotOf(toBePrinted).rect.translated(0, CommandStrip::Height(*window));
        // Clicked where the box is painted now, not where the form has it. That the tick changes
        // shows that clicks follow the painting.
        InputEvents::Click(&canvas, canvas.InSight(check).center());
        // The expected state flips with each corner, so a click that goes nowhere fails at once.
        EXPECT_EQ(toBePrinted->isChecked, isTicked = !isTicked) << at.x() << ", " << at.y();
    }
    // What one types into stands above that row, and not behind it.
    constexpr int16_t kFields[] = {InvoiceObjects::kMemo, InvoiceObjects::kName, InvoiceObjects::kMemo, kFob};
    // The scrolling still stands at the far corner from before. The memo comes twice, so it is
    // reached once from there and once from the name.
    for (const int16_t field : kFields) {
        FormObjTag* object = FormWinGetObjHandle(window, field);
        ScriptThread::Step([=] { Input::Focus(object); });
        InputEvents::Settle();
        EXPECT_TRUE(IsInSight(*window, SpotOf(object).rect)) << field;
    }
}

TEST_F(LaptopTest, AMemoBesideTheMainButtonIsTypedThere) {
    ScriptThread::Step([] { View().Main().resize(kEnlarged); });
    user.Open("Enter Bills");
    FormWinTag* window = FrontFormWindow();
    FormCanvas& canvas = View().FrameOf(window)->Canvas();
    user.Type("Memo", "Paid by hand");
    FormObjTag* memo = FormWinGetObjHandle(window, kMemoOfBill);
    // The memo lies in the row that stays put, so the place for the click has to be asked for at
    // the current scrolling.
    const QRect place = canvas.InSight(SpotOf(memo).rect.translated(0, CommandStrip::Height(*window)));
    InputEvents::Click(&canvas, place.center());
    ASSERT_EQ(canvas.Editor().Edited(), memo);
    // The editor must open where the memo is painted; at its place on the form it would lie
    // elsewhere when scrolled.
    EXPECT_TRUE(place.contains(canvas.Editor().Widget()->geometry()));
    user.Expect("Memo", "Paid by hand");
}

TEST_F(LaptopTest, TheNextLineComesOutFromBehindTheMainButton) {
    ScriptThread::Step([] { View().Main().resize(kEnlarged); });
    user.Open("Write Checks");
    FormWinTag* window = FrontFormWindow();
    TevraTableTag* lines = Input::LinesOf(window);
    const int16_t account = lines->fields.front().id;
    // Cell counts rows from 1 and EnterCell below from 0, so both loops mean the same three lines.
    for (int row = 1; row <= kLeastLines; ++row) user.Cell(row, "Account", "Rent");
    // Typing here brings the top of the form back into view, so the lines have to be scrolled to
    // again.
    user.Type("Bank account", "Checking");  // at the top
    InputEvents::Settle();
    for (int row = 0; row < kLeastLines; ++row) {
        ScriptThread::Step([=] { Input::EnterCell(lines, row, account); });
        InputEvents::Settle();
        // Worked out after entering the cell, so it is the table as it stands now that is checked.
        const TableLayout layout(*lines, SpotOf(lines->object).rect);
        EXPECT_TRUE(IsInSight(*window, layout.Cell(row, account))) << row;
    }
}

}  // namespace
