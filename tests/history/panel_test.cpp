// The panel beside a transaction. The walk through it stands in examples/history-panel.play.

#include <sqlite3.h>

#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/namestory.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/history/namehistorysubform.h"
#include "src/sales/invoice.h"
#include "tests/support/onlinesettings.h"
#include "tests/support/putaway.h"
#include "tests/support/salestest.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

// Drives transaction windows as a user would and checks the panel beside them: its width, where
// its lines stand, what they say and how many SQL statements it costs. The lines are found by
// control id through the front window, so a window has to be open before they are asked for. The
// fixture hooks a counter into SQLite connections. The counter is never set back, so a test takes
// the difference of two readings.
int g_statements = 0;

// Once registered as an automatic extension, this is run by SQLite for each new connection, and
// its result decides whether opening succeeds.
int CountStatements(sqlite3* database, char**, const void*) {
    return sqlite3_trace_v2(
        database, SQLITE_TRACE_STMT, [](unsigned, void*, void*, void*) { return ++g_statements; }, nullptr);
}

struct HistoryTest : SalesTest {
    void SetUp() override {
        // Registered before the base set-up so that connections opened there are counted too.
        // SQLite ignores a second registration of the same function, so repeating this for each
        // test does no harm.
        sqlite3_auto_extension(reinterpret_cast<void (*)()>(&CountStatements));
        SalesTest::SetUp();
    }

    // Meant for a name the company does not have yet: typing it raises a question, which Quick Add
    // answers.
    void BeginFor(const char* field, const char* name) {
        user.Type(field, name);
        user.Answer("Quick Add");
    }
    void SaveInvoiceOf(const char* amount) {
        user.Cell(1, "Item", "Desk Lamp");
        user.Cell(1, "Amount", amount);
        user.Click("Save");
    }
    // A hidden panel keeps a strip 24 wide, so a width above zero would not tell the two states
    // apart.
    static bool IsPanelShown() { return SidePaneWidth(*FrontFormWindow()->manager) == 260; }
    static FormObjTag* Line(int16_t id) { return FormMgrGetObjHandle(FrontFormWindow()->manager, id); }
};

TEST_F(HistoryTest, StandsBesideEveryWindowThatHasIt) {
    // Sales orders are switched on first because their window is among those opened below.
    ScriptThread::Step([] { SalesPrefs().SetSalesOrderEnableFlag(true); });
    for (TViewType view : {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_SALESORDER, TVIEW_PURCHORD,
                           TVIEW_BILL, TVIEW_ITEMRECEIPT}) {
        SCOPED_TRACE(int(view));
        ScriptThread::Step([view] { EditTrans(0, 0, view); });
        const FormMgrTag& form = *FrontFormWindow()->manager;
        ASSERT_EQ(SidePaneWidth(form), 260);
        EXPECT_EQ(Line(1550)->rect.left, form.width);
        EXPECT_EQ(Line(1550)->rect.top, 0);
        // The panel and the form share a fixed room: hiding the panel gives the form 260 - 24 =
        // 236 more, and the sum stays as it was.
        const int32_t whole = form.width + SidePaneWidth(form);
        user.Click("1593");
        EXPECT_EQ(SidePaneWidth(form), 24);
        EXPECT_EQ(form.width + SidePaneWidth(form), whole);
        // Shown again before closing, since the choice is remembered and the next round expects
        // 260 from the start.
        user.Click("1592");
        user.Close();
    }
}

TEST_F(HistoryTest, WithoutANameItHasNoHeadings) {
    constexpr int16_t kSummary = 1551, kNotes = 1557, kInvitation = 1599;
    user.Open("invoice");
    EXPECT_FALSE(Line(kSummary)->IsShown() || Line(kNotes)->IsShown());
    EXPECT_TRUE(Line(kInvitation)->IsShown());
    BeginFor("Customer:Job", "Mary Smith");
    EXPECT_TRUE(Line(kSummary)->IsShown() && Line(kNotes)->IsShown());
    EXPECT_FALSE(Line(kInvitation)->IsShown());
}

TEST_F(HistoryTest, TheLatestTransactionsFollowRightBelowTheSummary) {
    constexpr int16_t kFirst = 1561, kLast = 1567, kLatest = 1556;
    OpenInvoice();
    // The gap comes from the layout, the places compared below from the current rectangles: the
    // heading keeps its designed distance, but to the last line that has text.
    const int32_t gap = Line(kLatest)->layoutRect.top - Line(kLast)->layoutRect.bottom;
    user.Type("Customer:Job", "Cooper Interiors");
    const int32_t top = Line(kLatest)->rect.top;
    // Stops at the first empty line. Ending at 1567 would mean that no line was left empty, and
    // then nothing would have had to move up.
    int16_t last = kFirst;
    while (last < kLast && !user.Field(std::to_string(last + 1)).empty()) ++last;
    ASSERT_LT(last, kLast);
    EXPECT_EQ(Line(kLatest)->rect.top, Line(last)->rect.bottom + gap);
    EXPECT_EQ(top, Line(kLatest)->rect.top) << "already while they were being read";
}

TEST_F(HistoryTest, TellsHowLateAnInvoiceIsAndWhoChangedIt) {
    OpenInvoice();
    BeginFor("Customer:Job", "Zed");
    // Counted back from the system date, so that the tip says 3 days whenever the test runs.
    user.Type("Due date", DateToString(DateAdd(GetSystemDate(), -3)).c_str());
    SaveInvoiceOf("100");
    EXPECT_THAT(user.Field("1571"), HasSubstr("Invoice"));
    EXPECT_THAT(TipOf(Line(1571)).c_str(), HasSubstr("the full amount is due by"));
    EXPECT_THAT(TipOf(Line(1571)).c_str(), HasSubstr("(3 days overdue)"));
    user.Click("1596");
    EXPECT_THAT(user.Field("1601"), StartsWith("Created on "));
    EXPECT_EQ(user.Field("1602"), "");
    SaveInvoiceOf("120");
    user.Answer("Yes");
    EXPECT_THAT(user.Field("1602"), StartsWith("Last edited on "));
    user.Click("1749");
    // Both totals carry 8.25 % on top: 100 becomes 108.25 and 120 becomes 129.90. The pattern
    // wants the two versions in this order.
    EXPECT_THAT(user.Window(), testing::ContainsRegex("1: .* 108.25 .*\n.*2: .* 129.90 "));
}

TEST_F(HistoryTest, ClosingWhileItLoadsOrRightAfterAClickDoesNoHarm) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    // Click and close share one step, so no other step of the test comes between them and the
    // link's work may still be pending.
    ScriptThread::Step([] {
        Input::ClickLink(Line(1740), "callback://NAME");
        SendMessageA(FrontFormWindow()->handle, kWmCloseNow, 0, 0);
    });
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

TEST_F(HistoryTest, OnlinePaymentTakesTheRoomOfOlderTransactions) {
    const OnlineSettings online;
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    EXPECT_EQ(user.Field("24462"), "Your customer can not pay online");
    EXPECT_NE(user.Field("1572"), "");
    // The list ends after 1572 here, because the line about online payment needs room as well.
    EXPECT_EQ(user.Field("1573"), "");
}

TEST_F(HistoryTest, HiddenItAsksTheCompanyFileNothing) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    const auto statementsForAChange = [] {
        int count = 0;
        // The count is taken within the step that sends both notices, so statements of later work
        // do not get mixed in.
        ScriptThread::Step([&] {
            const int before = g_statements;
            const CNotifyDataTransChanged change;
            const CNotifyFinishIdleWork idle;
            CNotify<CNotifyDataTransChanged>::NotifyAll(&change);
            CNotify<CNotifyFinishIdleWork>::NotifyAll(&idle);
            count = g_statements - before;
        });
        return count;
    };
    // The shown panel has to cost something first, or the 0 after hiding would prove nothing.
    EXPECT_GT(statementsForAChange(), 0);
    user.Click("1593");
    EXPECT_EQ(statementsForAChange(), 0);
}

TEST_F(HistoryTest, TheUsersChoiceOutlastsTheProgramAndSuperMaxMode) {
    user.Open("bill");
    user.Click("1593");
    // The application is ended, started and given the same company again, so the hidden panel seen
    // below has come through a restart.
    ScriptThread::Step([&] {
        ASSERT_TRUE(EndApplication());
        StartApplication();
        ASSERT_EQ(OpenCompany(PathOf("sample.brn").c_str()), CompanyOpenResult::kOpened);
    });
    user.Open("bill");
    EXPECT_FALSE(IsPanelShown());

    // The invoice still shows its panel though the bill's is hidden: the choice is not shared
    // between the two windows.
    NameHistorySubform* panel = OpenInvoice()->GetNameHistorySubform();
    EXPECT_TRUE(IsPanelShown());
    for (const bool isOn : {true, false}) {
        ScriptThread::Step([&] { panel->SetSuperMaxMode(isOn); });
        EXPECT_EQ(IsPanelShown(), !isOn);
    }
}

TEST_F(HistoryTest, ShowsANoteOfTwoLinesAndEscapeAsksAboutChanges) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Click("1743");
    user.Type("2", "Ring <b> twice\nAsk for Ann & Bo");
    user.Click("Save");
    // The title is markup, so typed angle brackets have to arrive as entities and the line end as
    // a break, or the note would format the panel.
    EXPECT_THAT(Line(1560)->title.c_str(), HasSubstr("&lt;b&gt;&nbsp;twice<BR>Ask"));
    user.Click("1596");
    user.Press(kKeyEscape);
    EXPECT_THAT(user.Message(), HasSubstr("record"));
}

TEST_F(HistoryTest, APaymentSavedByASecondProgramReachesIt) {
    OpenInvoice();
    BeginFor("Customer:Job", "Zed");
    user.Cell(1, "Item", "Fitting");
    user.Cell(1, "Amount", "100");
    user.Click("Save");
    // Unlike the desk lamp, this item adds nothing to its amount: 100 stays 100.00, and a payment
    // of 30 leaves 70.00.
    user.Expect("1562", "Open balance 100.00");
    Write(PathOf("other.play"),
          "open \"Receive Payments\"\ntype \"Received from\" Zed\ntype \"Payment amount\" 30\n"
          "click \"Save & Close\"\n");
    const std::string other =
        std::string(kBrennickProgram) + " play " + PathOf("other.play") + " " + PathOf("sample.brn");
    ASSERT_EQ(std::system(other.c_str()), 0);
    // The other process has ended by now, but its change arrives here later. Up to 200 waits of 50
    // ms give it about ten seconds.
    for (int tries = 0; tries < 200 && user.Field("1562") != "Open balance 70.00"; ++tries) usleep(50'000);
    user.Expect("1562", "Open balance 70.00");
    user.Click("1596");
    EXPECT_THAT(user.Field("1607"), HasSubstr("Payment $30.00"));
    EXPECT_EQ(user.Field("1602"), "");  // being paid is no change
}

}  // namespace
