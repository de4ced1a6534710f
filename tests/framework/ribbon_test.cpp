// The room of a transaction window: its strip of commands, what follows the window's edges, and what is
// painted behind the fields.

#include "host/books/commonkit/drawing.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "tests/framework/bareform.h"
#include "tests/support/plaintransfer.h"

namespace {

using Form = BareForm<>;
// These numbers name the objects of the test form: Place takes them, and so does OnEnhanceBkgnd.
constexpr int16_t kStrip = Form::kStrip, kPaper = 302, kBesidePanel = 1746, kGrows = 2;

// A device that paints nothing and keeps a record: the bitmaps it is handed, how many lines are
// drawn and the colour they begin with. The methods left empty take calls that the tests don't ask
// about.
struct Painted : GDrawDeviceType {
    std::vector<HBITMAP> pictures;
    int lines = 0;
    GlueColorTag colour;

    // Each pen replaces the one before until a line is drawn, so colour ends as the pen of the
    // first line; pens chosen afterwards change nothing.
    int16_t SetFG(int16_t pen) override {
        if (lines == 0) colour = GetPenColour(pen);
        return kColourText;
    }
    void MoveTo(int32_t, int32_t) override {}
    void LineTo(int32_t, int32_t) override { ++lines; }
    void DrawBitmap(const RECT&, HBITMAP picture, int32_t, int32_t) override { pictures.push_back(picture); }
    void DottedLine(int32_t, int32_t, int32_t, int32_t, const GlueColorTag&) override {}
    void Erase(const RECT&) override {}
    void FillRect(const RECT&) override {}
    void FrameRoundRect(const RECT&, double) override {}
    void TextInBox(const RECT&, const char*, int16_t) override {}
};

struct RibbonTest : BillTest {
    Form* form = nullptr;
    // Gives a rectangle as "left top right bottom", so a test can compare it in one go and a
    // failure shows all four numbers.
    std::string Place(int16_t objId) const {
        RECT at = FormMgrGetObjRect(form->GetFormMgr(), objId);
        return std::to_string(at.left) + " " + std::to_string(at.top) + " " + std::to_string(at.right) + " " +
               std::to_string(at.bottom);
    }
};

TEST_F(RibbonTest, AFoldedStripGivesItsRoomToTheRestAndTakesItBack) {
    form = Form::Open(TVIEW_CHECK);
    const int16_t objects[] = {kStrip, kPaper, kGrows, kObjOk};
    const char* folded[] = {"0 0 700 24", "20 38 420 238", "20 248 420 420", "480 440 580 472"};
    // The places before folding are kept rather than spelled out, for unfolding has to bring back
    // precisely these.
    std::vector<std::string> before;
    for (int16_t object : objects) before.push_back(Place(object));
    ScriptThread::Step([this] { form->FormResizeOnRibbonMinimize(true, true); });
    for (size_t i = 0; i < std::size(objects); ++i) EXPECT_EQ(Place(objects[i]), folded[i]) << objects[i];
    int16_t height = 0;
    FormWinGetSize(form->GetHFormWin(), nullptr, &height);
    EXPECT_EQ(height, 500);
    ScriptThread::Step([this] { form->FormResizeOnRibbonMinimize(false, true); });
    for (size_t i = 0; i < std::size(objects); ++i) EXPECT_EQ(Place(objects[i]), before[i]) << objects[i];
}

TEST_F(RibbonTest, TheStripIsAsWideAsTheWindow) {
    form = Form::Open(TVIEW_CHECK);
    ScriptThread::Step([this] {
        FMSetSize(form->GetFormMgr(), 900, 500);
        // The strip is looked at after the new size is set and OnResize has run. Its right edge is
        // then at 900, and it is 94 high, against 24 when folded.
        form->OnResize(0, 0);
    });
    EXPECT_EQ(Place(kStrip), "0 0 900 94");
}

TEST_F(RibbonTest, EveryKindHasItsPictureInTheColourOfItsAccount) {
    auto paint = [this](int16_t objId) {
        // A fresh record for each call, so that lines and pictures of an earlier painting aren't
        // counted again.
        Painted painted;
        ScriptThread::Step([&] { form->OnEnhanceBkgnd(objId, &painted); });
        return painted;
    };
    std::vector<HBITMAP> pictures;
    for (const auto& [view, account] : {std::pair(TVIEW_CHECK, checking), {TVIEW_CCARD, card}}) {
        form = Form::Open(view);
        form->GetTransaction()->SetAccount(CAccnt());
        EXPECT_EQ(paint(kPaper).lines, 0) << "no account, no frame";
        form->GetTransaction()->SetAccount(account);
        Painted paper = paint(kPaper), strip = paint(kBesidePanel);
        EXPECT_EQ(paper.lines, 12);
        EXPECT_EQ(GlueColorToColorRef(paper.colour), GlueColorToColorRef(account.GetColor()));
        ASSERT_EQ(paper.pictures.size() + strip.pictures.size(), 2u);
        EXPECT_NE(paper.pictures[0], strip.pictures[0]);
        pictures.push_back(paper.pictures[0]);
        // The OK button gets no picture behind it, unlike the two areas above.
        EXPECT_TRUE(paint(kObjOk).pictures.empty());
    }
    EXPECT_NE(pictures[0], pictures[1]);
}

// --- What the strip shows ---

TEST_F(RibbonTest, PrintLaterIsAnEditLikeAnyOther) {
    auto isMarked = [this] { return user.Field("To be printed") == "Yes"; };
    auto toggle = [] {
        ScriptThread::Step([] { Input::RunCommand(FrontFormWindow(), "kxw:toggleprintlater"); });
    };
    TransTag stored;
    Fill(stored, checking, rent, "10.00");
    stored.GetMaster()->SetView(TVIEW_CHECK);
    stored.GetTarget(0)->SetName(timber);
    ASSERT_NE(stored.Record(nullptr), 0);
    const uint32_t recNum = stored.GetMaster()->GetRecNum();

    Open(TVIEW_CHECK);
    toggle();
    EXPECT_TRUE(isMarked());
    toggle();
    EXPECT_FALSE(isMarked());

    // Another program takes the same check for editing, so toggling here is refused and the mark
    // stays off. Once it is gone, the same command works.
    auto other = std::make_unique<OtherProgram>(PathOf("books.brn"));
    EXPECT_EQ(other->Ask("edit " + std::to_string(recNum)), "done");
    Open(TVIEW_CHECK, recNum);
    toggle();
    user.ExpectMessage("is working with the check of 10.00 to Ashford Timber");
    user.Answer("OK");
    EXPECT_FALSE(isMarked());
    other.reset();
    toggle();
    EXPECT_TRUE(isMarked());
    user.Click("Save");
    user.Answer("Yes");
    // A new check starts unmarked even after a marked one was saved; the mark belongs to the
    // stored check, as opening it again shows.
    Open(TVIEW_CHECK);
    EXPECT_FALSE(isMarked());
    Open(TVIEW_CHECK, recNum);
    EXPECT_TRUE(isMarked());
}

}  // namespace
