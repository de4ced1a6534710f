/*
 * Gives each test a fresh company with unpaid bills, the steps a user takes to pay them, and
 * queries that read the books back afterwards. SetUp stores the bills first, since every later
 * step finds them by reference number or record number. Begin has to come before the helpers that
 * tick rows, and a row is looked up again on each use because sorting and new bills move it.
 * Direct work on the books goes through ScriptThread::Step, while clicks and typing go through
 * user. TearDown audits the company before the base class takes it down.
 */
#pragma once
// A new company that owes Ash 1,000.00 (2% off today) and 400.00, less a credit of 50.00, Birch 250.00 and
// Cedar 90.00. Their reference numbers are A1, A2, A3, B1 and C1.

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/ledger.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "tests/paybills/owing.h"
#include "tests/support/bookrules.h"
#include "tests/support/salestest.h"

struct PayBills : SalesTest {
    // Record numbers of A1, A2, A3, B1 and C1 in this order, for tests that name or change a
    // stored bill without going through its row.
    uint32_t large = 0, small = 0, credit = 0, birch = 0, cedar = 0;

    void SetUp() override {
        constexpr int32_t kAboutUsualAccount = 2152;
        StartApplication();
        SetOneTimeMessageAsked(kAboutUsualAccount);
        ASSERT_EQ(CreateCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        AccountNamed("Checking", KxEnumerations::kAccntBank);
        AccountNamed("Card", KxEnumerations::kAccntCreditCard);
        AccountNamed("Discounts", KxEnumerations::kAccntIncome);
        CTerm terms;
        terms.SetName("2% early");
        // Due in 30 days, with 2% off within 10. A1 is entered with today's terms, so it can earn
        // 1,000.00 x 2% = 20.00.
        terms.SetDays(30, String2Bal("2%"), 10);
        ASSERT_TRUE(terms.Save());
        large = Enter("Ash", "1000", "A1", terms);
        small = Enter("Ash", "400", "A2");
        // A negative amount is stored as a vendor credit, which Change must open as
        // TVIEW_BILLREFUND and not as TVIEW_BILL.
        credit = Enter("Ash", "-50", "A3");
        birch = Enter("Birch", "250", "B1");
        cedar = Enter("Cedar", "90", "C1");
    }
    void TearDown() override {
        Audit("the test");
        SalesTest::TearDown();
    }

    // Linde is paid in them.
    static CCurrency OweInEuros() {
        PrefGetPrefHandle()->SetUseMultiCurrency(true);
        CCurrency euro;
        euro.SetName("Euros");
        euro.SetCode("EUX");
        EXPECT_TRUE(euro.Save());
        VendorNamed("Linde", euro);
        return euro;
    }

    template <class... Values>
    static uint32_t Enter(Values... values) {
        uint32_t recNum = 0;
        ScriptThread::Step([&] { recNum = Owe(values...); });
        // EXPECT and not ASSERT, because ASSERT cannot be used in a function that returns a value.
        // A test thus goes on with 0 after a failed entry.
        EXPECT_NE(recNum, 0u);
        return recNum;
    }

    // --- The window ---
    void Begin() {
        user.Open("paybills");
        user.Type("Account", "Checking");
    }
    // Rows count from 1. The number has to be in the table of the window in front, since the
    // search ends at a match.
    int RowOf(const char* number) {
        int row = 1;
        while (user.CellText(row, "Ref. No.") != number) ++row;
        return row;
    }
    void Tick(const char* number) { user.Cell(RowOf(number), "Pay", "Yes"); }
    // Leaves A1 with 1,000.00 - 20.00 discount - 50.00 credit = 930.00 to pay. The credit is
    // already applied when the window opens, so just the account of the discount has to be named.
    void TakeDiscountAndCredit() {
        Tick("A1");
        user.Click("Set Credits");
        user.Click("Discount");
        user.Type("Discount Account", "Discounts");
        user.Click("Done");
    }
    void PayWithNextNumbers() {
        user.Click("Pay Selected Bills");
        user.Click("Let Brennick assign check numbers.");
        user.Click("OK");
    }
    // Checks the message and also dismisses it, so that the next step reaches the window
    // underneath.
    void Refused(const char* why) {
        user.ExpectMessage(why);
        user.Answer("OK");
    }

    // --- The books ---
    // What is open on payables, bills negative, the largest first: "-400.00 50.00".
    static std::string Open(const CAccnt& payables = CAccnt(KxEnumerations::kSpecialPayables, kMakeMissing, 0,
                                                            kFeatureOrdinary)) {
        std::vector<BalType> amounts;
        for (const OpenLine& line : OpenLines(payables, 0, OpenSide::kBoth)) amounts.push_back(line.open);
        // Sorted by signed value, so larger bills come before smaller ones and credits, being
        // positive, come last.
        std::ranges::sort(amounts, [](const BalType& a, const BalType& b) { return a < b; });
        std::string text;
        // The space goes before every amount but the first, and with nothing open the text stays
        // empty.
        for (const BalType& amount : amounts)
            text += (text.empty() ? "" : " ") + std::string(Money2Str(amount));
        return text;
    }
    // Covers payments by check and by card. They come in order of record number, so index 0 is the
    // lowest one and not necessarily the latest.
    static std::vector<uint32_t> Payments() {
        std::vector<uint32_t> found;
        Sql row("SELECT id FROM master WHERE view IN (?, ?) ORDER BY id");
        for (row.With(TVIEW_BILLCHECK, TVIEW_BILLCCARD); row.Next();)
            found.push_back(uint32_t(std::stoul(row.Text(0))));
        return found;
    }
    static std::vector<std::string> Checks() {  // "1001 Ash"
        std::vector<std::string> checks;
        for (const LedgerLine& line : GetAccountLines(AccountNamed("Checking")))
            checks.push_back((line.document + " " + line.name).c_str());
        return checks;
    }
    // Edits a stored transaction behind the back of an open window. The view must fit the kind of
    // transaction. A failed ASSERT leaves just the lambda, so the test itself runs on with the
    // change not made.
    static void Change(uint32_t recNum, TViewType view, const std::function<void(CTransaction&)>& change) {
        ScriptThread::Step([&] {
            CTransaction* stored = nullptr;
            ASSERT_EQ(CTransaction::Create(recNum, new TXNConfirm, &stored, kFeatureOrdinary, view), kOk);
            LockReturnInfoType info;
            ASSERT_EQ(stored->CheckEditable(&info), kOk);
            change(*stored);
            EXPECT_EQ(stored->SaveKeepEditing(true), kOk);
            stored->Destroy();
        });
    }
};
