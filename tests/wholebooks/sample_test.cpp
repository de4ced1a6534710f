// The sample company: every window has something to open on, and its books stand the audit.

#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/samplecompany.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "tests/support/bookrules.h"
#include "tests/support/salestest.h"
#include "tests/wholebooks/audit.h"

namespace {

// Takes the place of the usual SetUp: the application is started here, and the sample company made
// new for each test.
struct WholeSample : SalesTest {
    void SetUp() override {
        StartApplication();
        ScriptThread::Step([this] { made = MakeSampleCompany(PathOf("sample.brn").c_str()); });
        ASSERT_EQ(made, CompanyOpenResult::kOpened);
    }
    // Starts as a failure, so that a step which never sets it can't pass for an opened company.
    CompanyOpenResult made = CompanyOpenResult::kNotWritable;
};

TEST_F(WholeSample, StandsTheAudit) {
    EXPECT_EQ(WhatIsWrongInTheBooks(), "");
    ScriptThread::Step([] { EXPECT_EQ(WhatIsWrongOnPaper(), ""); });
    // No item may have less than nothing at any site, bin or date.
    EXPECT_EQ(Rows("SELECT item, site, bin, date FROM stock WHERE quantity < 0"), "");
}

TEST_F(WholeSample, HasEveryKindAndEachOpensUnchanged) {
    for (const TViewType view :
         {TVIEW_CCARD,     TVIEW_DEPOSIT,     TVIEW_CHECK,         TVIEW_INVOICE,
          TVIEW_CASHSALE,  TVIEW_CREDMEMO,    TVIEW_APPPAY,        TVIEW_GENJRNL,
          TVIEW_BILL,      TVIEW_AP_CCREFUND, TVIEW_BILLREFUND,    TVIEW_AR_CCREFUND,
          TVIEW_BILLCHECK, TVIEW_BILLCCARD,   TVIEW_SALESTAXPMT,   TVIEW_PURCHORD,
          TVIEW_ITEMADJ,   TVIEW_ITEMRECEIPT, TVIEW_PAYCHECK,      TVIEW_LIABCHECK,
          TVIEW_TRANSFER,  TVIEW_SALESORDER,  TVIEW_BUILDASSEMBLY, TVIEW_INVENTORYTRANSFER}) {
        SCOPED_TRACE(view);
        const std::string latest = "SELECT max(id) FROM master WHERE view = " + std::to_string(view);
        const uint32_t recNum = uint32_t(std::atoi(Rows(latest.c_str()).c_str()));
        // A kind without a document gives 0, so this is where a gap in the sample shows.
        ASSERT_NE(recNum, 0u);
        ScriptThread::Step([=] { EditTrans(recNum, 0, view); });
        // The journal may ask about its numbers first, and is answered only if it does. Any other
        // message fails below.
        if (view == TVIEW_GENJRNL && !user.Message().empty()) user.Answer("OK");  // about its numbers
        ASSERT_EQ(user.Message(), "");
        ASSERT_NE(FrontFormWindow(), nullptr);
        user.Close();
        // A window that took itself for changed would ask whether to save. Silence here shows that
        // opening alone alters nothing.
        ASSERT_EQ(user.Message(), "");
    }
}

}  // namespace
