#pragma once
// Tests of sales windows, in the sample company:
//
//   TEST_F(SalesTest, …) {
//       CInvoiceUI* form = OpenInvoice();
//       user.Type("Customer:Job", "Cooper Interiors");
//       user.Cell(1, "Item", "Desk Lamp");
//       …
//
// What a user does day by day stands in tests/sales/plays.

#include <gmock/gmock.h>

#include <map>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/ledger.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/samplecompany.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/sales/invoice.h"
#include "tests/company/testcompany.h"
#include "tests/support/putaway.h"

struct SalesTest : CompanyTest {
    User user;

    void SetUp() override {
        StartApplication();
        SetOneTimeMessageAsked(kTipAboutEstimates);
        ASSERT_EQ(MakeSampleOfInvoices(PathOf("sample.brn").c_str()), CompanyOpenResult::kOpened);
        before = Balances();
    }
    // What a test left open is cancelled, and what it left unsaved is dropped.
    void TearDown() override {
        PutAllAway();
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }

    static CInvoiceUI* OpenInvoice(uint32_t recNum = 0) {
        ScriptThread::Step([recNum] { EditTrans(recNum, 0, TVIEW_INVOICE); });
        return static_cast<CInvoiceUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow())));
    }
    // What the test has moved on the account: the sample company has had a year of business.
    std::string BalanceOf(const char* account) {
        const BalType moved = Balances()[account] - before[account];
        return IsZero(moved) ? "" : Money2Str(moved).c_str();
    }

  private:
    using Ledger = std::map<std::string, BalType>;
    static Ledger Balances() {
        Ledger balances;
        for (const LedgerBalance& row : GetAllBalances()) {
            const CAccnt account(row.account);
            balances[account.GetQualifiedName().c_str()] = row.balance;
        }
        return balances;
    }
    Ledger before;
};
