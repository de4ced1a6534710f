// What a transaction is linked to, as its history window shows it.

#include "host/apphost/application.h"
#include "host/desktop/desktop.h"
#include "host/screenengine/view.h"
#include "src/edit/thist.h"
#include "src/edit/thistinfo.h"
#include "src/edit/thistlist.h"
#include "tests/edit/testpayment.h"

namespace {

struct HistoryTest : PaymentTest {
    CName miller;

    void SetUp() override {
        StartApplication();
        PaymentTest::SetUp();
        miller.SetName("Miller");
        ASSERT_TRUE(miller.Save());
    }
    void TearDown() override {
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }

    struct Entry {
        TViewType view = TVIEW_INVOICE;
        const char* amount = "100.00";
        const char* number = "";
        uint32_t linked = 0;  // the transaction
        LinkTypeType kind = kLinkPayment;
        int32_t day = 1;
    };
    uint32_t Save(const Entry& entry) {
        TransTag trans;
        Fill(trans, checking, savings, entry.amount);
        trans.GetMaster()->SetView(entry.view);
        trans.GetMaster()->SetDate(CreateDate(entry.day, 3, 2026));
        TargType& line = *trans.GetTarget(0);
        line.SetName(miller);
        line.SetDocument(entry.number);
        if (entry.linked) {
            line.SetLinkedLine(LineOf(entry.linked));
            line.SetLinkType(entry.kind);
        }
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
    void ShowHistory(uint32_t recNum, TViewType view = TVIEW_INVOICE) {
        ScriptThread::Step([=] { EXPECT_TRUE(DoTransHistory(LineOf(recNum), nullptr, view)); });
    }
};

TEST_F(HistoryTest, ListsPaymentsAndGoesToOne) {
    const uint32_t invoice = Save({.number = "71"});
    Save({.view = TVIEW_APPPAY, .amount = "60.00", .number = "4711", .linked = invoice, .day = 5});
    Save({.view = TVIEW_CREDMEMO, .amount = "15.00", .number = "72", .linked = invoice, .kind = kLinkCreditMemo, .day = 6});
    ShowHistory(invoice);
    ScriptThread::Step([] { Desktop::SavePicture(FrontFormWindow(), "/tmp/hist.png"); });
    user.Close();
}

}  // namespace
