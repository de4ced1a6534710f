// Tips that a window shows to who sees it for the first time.

#include "host/ground/base/window.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/view.h"
#include "tests/framework/bareform.h"

namespace {

// Somebody who reads the tips.
struct Reader : EngineView {
    void WindowOpened(FormWinTag*) override {}
    void WindowGone(FormWinTag*) override {}
    void WindowChanged(FormWinTag*) override {}
    void ObjectChanged(FormObjTag*) override {}
    void TableChanged(TevraTableTag*, int64_t) override {}
    void MessageBoxOpened(OpenMessageBox*) override {}
    void MessageBoxGone(OpenMessageBox*) override {}
    // Notes the first twelve characters of the tip and the left and bottom edge of its place, so
    // the rest of the wording may change without breaking a test.
    bool ShowTip(FormWinTag*, const RECT& place, const char* text) override {
        shown += std::string(text).substr(0, 12) + " at " + std::to_string(place.left) + "," +
                 std::to_string(place.bottom) + ";";
        return true;
    }
    std::string shown;
};

// Puts a reader in the place of the engine's view for the length of a test. The reader is a
// member, so the engine must let go of it before the fixture is destroyed.
struct TipsTest : BillTest {
    Reader reader;

    void SetUp() override {
        BillTest::SetUp();
        SetEngineView(&reader);
    }
    void TearDown() override {
        // The base is taken down first, while the reader can still be told of windows that close;
        // only then is the view set to null.
        BillTest::TearDown();
        SetEngineView(nullptr);
    }
    // The list of tips and the place for the answer travel as addresses in the integer arguments.
    // The answer starts at 0, so a question that nobody answers counts as no.
    static bool MayShow(CTransactionForm* form, std::vector<int32_t> tips) {
        uint8_t mayShow = 0;
        form->OnCanShowFtu(form->GetHFormWin(), kFormTipMayShow, nullptr, 0, int64_t(&tips),
                           int64_t(&mayShow));
        return mayShow;
    }
    static RECT Place(CTransactionForm* form, int32_t tip) {
        RECT place;
        form->OnGetFTURect(form->GetHFormWin(), kFormTipPlace, nullptr, 0, tip, int64_t(&place));
        return place;
    }
};

TEST_F(TipsTest, EachIsShownOnceToAUser) {
    BareForm<>::Open(TVIEW_BILL);
    // Emptying the log here means that the last check sees only what the second bill and the other
    // window add.
    EXPECT_EQ(std::exchange(reader.shown, ""), "The commands at -1,94;");
    BareForm<>::Open(TVIEW_BILL);
    Open();  // has none
    EXPECT_EQ(reader.shown, "");
}

TEST_F(TipsTest, OneIsAboutAssembliesThatAreBuiltFirst) {
    user.Open("buildassembly");
    EXPECT_EQ(reader.shown.substr(0, 12), "Tick this, a");
}

TEST_F(TipsTest, TheFrameAndTheStripHaveTheirSay) {
    constexpr int32_t kStrip = 1009, kInUnfoldedStrip = 1058, kInStrip = 1079, kUnknown = 9;
    CTransactionForm* form = BareForm<>::Open(TVIEW_BILL);
    // One known tip in the list is enough, even beside an unknown one.
    EXPECT_TRUE(MayShow(form, {kUnknown, kStrip}));
    EXPECT_FALSE(MayShow(form, {kUnknown}));
    EXPECT_FALSE(MayShow(form, {kInStrip})) << "the strip knows no place for it";

    ScriptThread::Step([form] {
        FormObjTag* container = form->GetFormObjHandle(BareForm<>::kStrip);
        FOShowWPFWithData(container, "ManagedExtensions.dll", "LaunchKXFormNavBarFormControl", "");
        // The old control is freed before its pointer is overwritten, since nothing here could
        // reach it afterwards.
        FreeHostWindow(container->control);
        container->control =
            NewControl(container->container, [](HWND, UINT message, WPARAM what, LPARAM place) {
                const bool isAsked = message == kWmStripTip && what >> 16 == TVIEW_BILL;
                if (isAsked) *reinterpret_cast<RECT*>(place) = {1, 2, 30, 40};
                return LRESULT(isAsked);
            });
    });
    EXPECT_TRUE(MayShow(form, {kInStrip}));
    EXPECT_EQ(Place(form, kInStrip).right, 30);
    EXPECT_TRUE(MayShow(form, {kInUnfoldedStrip}));
    // The place is still known to the strip, but this tip also needs the strip unfolded.
    form->SetIsRibbonMinimizedState(true);
    EXPECT_FALSE(MayShow(form, {kInUnfoldedStrip}));

    UIGetMainFrame()->m_superMaxMode = 1;
    EXPECT_FALSE(MayShow(form, {kStrip, kInStrip}));
    // The main frame is shared with later tests, so the mode is put back. The check above is an
    // EXPECT, which lets a failing test get this far.
    UIGetMainFrame()->m_superMaxMode = 0;
}

}  // namespace
