// One window a layout: it opens once, and is used again for every further transaction.

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/mainframe.h"
#include "src/framework/notifications.h"
#include "tests/edit/notewindow.h"

namespace {

struct Created : CNotify<CNotifyTabrixCreated> {
    std::string heard;
    void Notify(const CNotifyTabrixCreated* data) override {
        heard += std::to_string(data->GetTViewType()) + (data->GetIsNewTxn() ? " new " : " stored ");
    }
};

TEST_F(NoteTest, AWindowServesOneTransactionAfterAnother) {
    uint32_t rent = Store("rent"), fuel = Store("fuel");
    Created created;
    HWND window = Open(rent);
    ASSERT_NE(window, nullptr);
    EXPECT_EQ(user.Field("Memo"), "rent");
    EXPECT_EQ(Open(rent), window) << "it is there already";
    EXPECT_EQ(Open(fuel), window);
    EXPECT_EQ(user.Field("Memo"), "fuel");
    EXPECT_EQ(Open(0), window);
    EXPECT_EQ(user.Field("Memo"), "");
    EXPECT_EQ(NoteWindow::opened, 1);
    EXPECT_EQ(created.heard, "37 stored ");
}

TEST_F(NoteTest, WhoWantsToStayKeepsTheWindowAsItIs) {
    uint32_t rent = Store("rent"), fuel = Store("fuel");
    Open(rent);
    user.Type("Memo", "rent of May");
    NoteWindow::mayLeave = kStay;
    EXPECT_EQ(Open(fuel), nullptr);
    EXPECT_EQ(user.Field("Memo"), "rent of May");
    EXPECT_EQ(NoteWindow::open->edit->t->GetMaster()->GetRecNum(), rent);
}

TEST_F(NoteTest, IsAskedToMakeRoomForWhatReallyComes) {
    uint32_t rent = Store("rent"), fuel = Store("fuel");
    Open(rent);
    user.Type("Memo", "rent of May");
    NoteWindow::mayLeave = kStay;
    for (auto [wanted, code] : {std::pair(fuel, kButtonForStored), {0u, kButtonForNew}}) {
        ScriptThread::Step([] { EditTrans(0, 0, TVIEW_TRANSFER); });  // stands before the note
        Open(wanted);
        EXPECT_EQ(NoteWindow::leftFor, code);
    }
}

TEST_F(NoteTest, BeginsWithTheContentOfAnotherRecordOnce) {
    uint32_t rent = Store("rent");
    TEditTag* original = AllocTEdit(kFeatureOrdinary);
    original->SetView(kNoteView);
    original->t->GetTarget(0)->SetStrMemo("like last month");
    Open(0, original);
    EXPECT_EQ(user.Field("Memo"), "like last month");
    Open(rent);
    EXPECT_EQ(user.Field("Memo"), "rent");
    Open(0, original);
    EXPECT_EQ(user.Field("Memo"), "like last month") << "in the open window too";
    FreeTEdit(original);
}

TEST_F(NoteTest, ACopyIsRecordedAsANewTransaction) {
    TransTag transfer;
    Fill(transfer, checking, savings, "10.00");
    ASSERT_NE(transfer.Record(nullptr), 0);
    uint32_t recNum = transfer.GetMaster()->GetRecNum();
    TEditTag* original = AllocTEdit(kFeatureOrdinary);
    original->SetView(TVIEW_TRANSFER);
    original->t->MakeCopyOf(&transfer);
    ScriptThread::Step([&] { EditTrans(0, 0, TVIEW_TRANSFER, original); });
    user.Click("Save && Close");
    EXPECT_EQ(Balances(), "Checking -20.00, Savings 20.00");
    ScriptThread::Step([&] {
        EditTrans(recNum, 0, TVIEW_TRANSFER);
        EditTrans(0, 0, TVIEW_TRANSFER, original);
    });
    user.Click("Save && Close");
    EXPECT_EQ(Balances(), "Checking -30.00, Savings 30.00") << "in the open window too";
    FreeTEdit(original);
}

TEST_F(NoteTest, BeginsWithValuesOfItsCaller) {
    CName miller;
    miller.SetName("Miller");
    ASSERT_TRUE(miller.Save());
    TEditInitValueInfo values(miller, checking);
    Open(0);
    Open(0, nullptr, &values);
    EXPECT_EQ(NoteWindow::open->startedWith, miller);
    EXPECT_EQ(NoteWindow::opened, 1);
}

TEST_F(NoteTest, AStoredOneIsFoundByItsLineAndWhateverItsKind) {
    uint32_t rent = Store("rent");
    TargType line(rent, kFeatureOrdinary);
    HWND window = nullptr;
    ScriptThread::Step([&] { window = EditTrans(0, line.GetRecNum(), TVIEW_GENERIC); });
    EXPECT_NE(window, nullptr);
    EXPECT_EQ(user.Field("Memo"), "rent");
    user.Close();
    ScriptThread::Step([&] { window = EditTrans(rent, 0, TVIEW_ANY); });
    EXPECT_EQ(user.Field("Memo"), "rent");
}

TEST_F(NoteTest, TellsThatATransactionIsGone) {
    for (const auto& gone : {std::pair(4711, 0), {0, 4711}}) {
        HWND window = nullptr;
        ScriptThread::Step(
            [&] { window = EditTrans(uint32_t(gone.first), uint32_t(gone.second), TVIEW_GENERIC); });
        EXPECT_NE(user.Message().find("no longer exists"), std::string::npos) << user.Message();
        user.Answer("OK");
        EXPECT_EQ(window, nullptr);
    }
}

TEST_F(NoteTest, AKindWithoutAWindowOpensNone) {
    FreeTransViews();
    EXPECT_EQ(Open(0), nullptr);
    EXPECT_EQ(ScriptThread::StepFor([] { return EditTrans(0, 0, TVIEW_BEGINBALCHECK); }), nullptr);
    EXPECT_EQ(user.Message(), "");
}

TEST(ViewTable, KnowsRightsOfBuiltInKindsOnly) {
    EXPECT_EQ(TViewToFeature(TVIEW_TRANSFER), kTransfers);
    EXPECT_EQ(TViewToFeature(TVIEW_CARRYOVER), kLiabilityAdjustments);
    for (int32_t view : {-1, 0, 37, 38}) EXPECT_EQ(TViewToFeature(TViewType(view)), 0) << view;
}

}  // namespace
