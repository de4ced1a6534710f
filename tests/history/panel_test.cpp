// The panel beside a transaction. The walk through it stands in examples/history-panel.play.

#include "host/books/postingkernel/namestory.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/sidepane.h"
#include "src/einvoice/einvoicemgr.h"
#include "tests/support/salestest.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

struct HistoryTest : SalesTest {
    void TearDown() override {
        CEInvoiceManager::isOn = false;
        SalesTest::TearDown();
    }

    void BeginFor(const char* field, const char* name) {
        user.Type(field, name);
        user.Answer("Quick Add");
    }
    void SaveInvoiceOf(const char* amount) {
        user.Cell(1, "Item", "Desk Lamp");
        user.Cell(1, "Amount", amount);
        user.Click("Save");
    }
    static FormObjTag* Line(int16_t id) { return FormMgrGetObjHandle(FrontFormWindow()->manager, id); }
};

TEST_F(HistoryTest, StandsBesideEveryWindowThatHasIt) {
    ScriptThread::Step([] { PrefGetPrefHandle()->SetSalesOrderEnableFlag(true); });
    for (TViewType view : {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_SALESORDER, TVIEW_PURCHORD,
                           TVIEW_BILL, TVIEW_ITEMRECEIPT}) {
        SCOPED_TRACE(int(view));
        ScriptThread::Step([view] { EditTrans(0, 0, view); });
        const FormMgrTag& form = *FrontFormWindow()->manager;
        ASSERT_EQ(SidePaneWidth(form), 260);
        EXPECT_EQ(Line(1550)->rect.left, form.width);
        EXPECT_EQ(Line(1550)->rect.top, 0);
        const int32_t whole = form.width + SidePaneWidth(form);
        user.Click("1593");
        EXPECT_EQ(SidePaneWidth(form), 24);
        EXPECT_EQ(form.width + SidePaneWidth(form), whole);
        user.Click("1592");
        user.Close();
    }
}

TEST_F(HistoryTest, TellsHowLateAnInvoiceIsAndWhoChangedIt) {
    OpenInvoice();
    BeginFor("Customer:Job", "Zed");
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
}

TEST_F(HistoryTest, ClosingWhileItLoadsOrRightAfterAClickDoesNoHarm) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    ScriptThread::Step([] {
        Input::ClickLink(Line(1740), "callback://NAME");
        SendMessageA(FrontFormWindow()->handle, kWmCloseNow, 0, 0);
    });
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

TEST_F(HistoryTest, OnlinePaymentTakesTheRoomOfOlderTransactions) {
    CEInvoiceManager::isOn = true;
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    EXPECT_EQ(user.Field("24462"), "Your customer can not pay online");
    EXPECT_NE(user.Field("1572"), "");
    EXPECT_EQ(user.Field("1573"), "");
}

}  // namespace
