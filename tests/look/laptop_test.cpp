// 1366x768 at 125 % is the usual small laptop. Whatever the menus open there shows its main button, the
// amount that matters and some of its lines, and needs no scrolling sideways.

#include <gmock/gmock.h>

#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/spots.h"
#include "host/program/desktop/tablelayout.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/sidepane.h"
#include "tests/look/looktest.h"

namespace {

constexpr QSize kLaptop(1093, 590);  // less the frame of the system
constexpr int kLeastLines = 3;

struct LaptopTest : LookTest {
    void SetUp() override {
        LookTest::SetUp();
        OpenWholeSample();
        ScriptThread::Step([] { View().Main().resize(kLaptop); });
    }
    static DesktopView& View() { return static_cast<DesktopView&>(GetEngineView()); }

    // Where it is painted, if all of it is.
    static bool IsInSight(const FormWinTag& window, const QRect& onForm) {
        const FormCanvas& canvas = View().FrameOf(const_cast<FormWinTag*>(&window))->Canvas();
        const QRect place = onForm.translated(0, CommandStrip::Height(window)), seen = canvas.InSight(place);
        return seen.size() == place.size() &&
               QRect(-canvas.pos(), canvas.parentWidget()->size()).contains(seen);
    }

    static void Look(const FormWinTag& window) {
        SCOPED_TRACE(window.title.c_str());
        const QSize size = WindowSize(window);
        EXPECT_LE(size.width(), kLaptop.width());
        if (window.isModal) {  // off screen it doesn't lie on the laptop's
            EXPECT_LE(size.height(), kLaptop.height());
            return;
        }
        for (const Spot& spot : ShownSpots(*window.manager)) {
            const Role role = RoleOf(*spot.object);
            const bool isButton = spot.object->type == ObjectType::kButton;
            if (isButton && role == Role::kMain) EXPECT_TRUE(IsInSight(window, spot.rect)) << "main button";
            if (role == Role::kTotal) EXPECT_TRUE(IsInSight(window, spot.rect)) << "total";
            if (!ScrollingOf(*spot.object)) continue;
            const RowsLayout lines(*spot.object, spot.rect);
            const QRect body = lines.Body();
            EXPECT_TRUE(IsInSight(window, {body.topLeft(), QSize(1, kLeastLines * kTableRowHeight)}))
                << "lines";
        }
    }
};

TEST_F(LaptopTest, EveryWindowShowsWhatMatters) {
    for (const MenuLine& line : Openers()) {
        ScriptThread::Step([item = line.item] { Input::RunMenuItem(item); });
        for (DismissMessages(); FormWinTag* window = FrontFormWindow(); DismissMessages()) {
            InputEvents::Settle();
            ScriptThread::Step([window] { Look(*window); });
            ScriptThread::Step([window] { FormWinAbort(window); });
        }
    }
}

TEST_F(LaptopTest, ThePanelFoldsWhereItHasNoRoomAndNobodyAsksForIt) {
    constexpr QSize kLarge(1366, 734);
    constexpr char kShow[] = "1592";
    const auto isShownAt = [](const QSize& size) {
        ScriptThread::Step([=] { View().Main().resize(size); });
        InputEvents::Settle();
        return ScriptThread::StepFor([] { return SidePaneWidth(*FrontFormWindow()->manager) > 100; });
    };
    OpenInvoice();
    EXPECT_FALSE(isShownAt(kLaptop));
    EXPECT_TRUE(isShownAt(kLarge));
    EXPECT_FALSE(isShownAt(kLaptop));
    user.Click(kShow);
    EXPECT_TRUE(isShownAt(kLaptop));
    user.Close();
    OpenInvoice();
    EXPECT_TRUE(isShownAt(kLaptop)) << "as its user left it";
}

}  // namespace
