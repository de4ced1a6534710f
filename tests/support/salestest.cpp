/*
 * Runs sales tests in a newly made sample company and measures what each test moves on the
 * accounts. SetUp opens the company and keeps its balances. BalanceOf later subtracts them from
 * the current ones, so it needs a SetUp that ran to its end. TearDown puts away what is open
 * before it ends the application.
 */
#include "tests/support/salestest.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/ledger.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/samplecompany.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/sales/invoice.h"
#include "tests/support/putaway.h"

namespace {

std::map<std::string, BalType> Balances() {
    std::map<std::string, BalType> balances;
    for (const LedgerBalance& row : GetAllBalances()) {
        const CAccnt account(row.account);
        balances[account.GetQualifiedName().c_str()] = row.balance;
    }
    return balances;
}

}  // namespace

void SalesTest::SetUp() {
    StartApplication();
    SetOneTimeMessageAsked(kTipAboutEstimates);
    ASSERT_EQ(MakeSampleOfInvoices(PathOf("sample.brn").c_str()), CompanyOpenResult::kOpened);
    before = Balances();
}

void SalesTest::TearDown() {
    PutAllAway();
    ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
}

CInvoiceUI* SalesTest::OpenInvoice(uint32_t recNum) {
    ScriptThread::Step([recNum] { EditTrans(recNum, 0, TVIEW_INVOICE); });
    // The casts rely on the invoice being the front window once the step is done.
    return static_cast<CInvoiceUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow())));
}

std::string SalesTest::BalanceOf(const char* account) {
    const BalType moved = Balances()[account] - before[account];
    // An account missing from a map counts with a default balance, and no movement gives an empty
    // text.
    return IsZero(moved) ? "" : Money2Str(moved).c_str();
}
