// The windows of journal and sales tax where a script can't look: other programs, a kill, approvers, the
// books.
#include <spawn.h>

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/ledger.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/homecurrencyadjustment.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "host/services/tabulate/linereports.h"
#include "src/accounting/journal.h"
#include "src/accounting/journalobjects.h"
#include "src/accounting/paytaxlist.h"
#include "src/framework/approvals.h"
#include "src/sales/invoice.h"
#include "tests/support/rightclick.h"
#include "tests/support/salestest.h"

using namespace KxEnumerations;
using testing::HasSubstr;

namespace {

struct Accounting : SalesTest {
    void SetUp() override {
        SalesTest::SetUp();
        // Marks the tip as already asked, so that its message doesn't come up in the middle of a
        // test's clicks.
        SetOneTimeMessageAsked(kTipAboutEntryNumbers);
    }
    template <class Record>
    static Record Named(const char* name) {
        Record record;
        record.SetRecNum(record.GetList()->FindChild(0, name));
        return record;
    }
    static CAccnt Special(int32_t kind) { return CAccnt(kind, kMakeMissing, 0, kFeatureOrdinary); }

    // Answers the line on `account`.
    static uint32_t Post(const CAccnt& account, const char* amount, const CName& name) {
        uint32_t line = 0;
        ScriptThread::Step([&] {
            CGeneralJournal* journal = nullptr;
            CGeneralJournal::Create(new TXNConfirm, &journal);
            journal->SetDate(GetSystemDate());
            // Comes first, for the line answered below is the entry's source line, and this is the
            // one the callers want. Petty Cash takes the opposite amount, so the entry balances.
            journal->AddLine(account, String2Bal(amount), name);
            journal->AddLine(Named<CAccnt>("Petty Cash"), -String2Bal(amount));
            EXPECT_EQ(journal->SaveKeepEditing(true), kOk);
            line = journal->GetSourceTargRecNum();
            journal->Destroy();
        });
        return line;
    }
    // A negative amount is a credit and makes tax due to the agency; a positive one makes the
    // agency the debtor. The vendor is saved first, since the line has to carry its name.
    static void Owe(const std::string& agency, const char* amount) {
        CName vendor;
        vendor.SetName(agency.c_str());
        vendor.SetType(kNameVendor);
        ASSERT_TRUE(vendor.Save());
        Post(Special(kSpecialSalesTax), amount, vendor);
    }
    // Walks the payees until the agency turns up and answers the total due to it; zero also stands
    // for an agency that isn't listed.
    static BalType DueTo(const char* agency, DateType32 through = HighDate()) {
        CPayTax tax;
        EXPECT_EQ(GetTaxPayableList(through, &tax), kOk);
        CTaxPayableItemsGroupedByPayee payees;
        GroupTaxItemsByPayee(payees, tax);
        for (CPayeeWithTaxItemsNDues* payee = nullptr; payees.GetPayeeTaxItemWithDues(payee);) {
            if (payee->agency == Named<CName>(agency)) return payee->totalDue;
        }
        return BalType();
    }
    // "1001 Bay City Tax Office" of each.
    static std::vector<std::string> Checks() {
        std::vector<std::string> checks;
        // Read from the register of Checking, so a check counts only once it is stored, not while
        // it stands in the window.
        for (const LedgerLine& line : GetAccountLines(Named<CAccnt>("Checking"))) {
            if (line.view == TVIEW_SALESTAXPMT) checks.push_back((line.document + " " + line.name).c_str());
        }
        return checks;
    }
};

TEST_F(Accounting, AnEntryIsReversedBySavingOnlyWhenAnApproverWantsIt) {
    // The empty status it answers agrees to the request. While this object lives, saving is
    // followed by a reversal.
    struct Reverser : Approve<ApproveUIPostTransChangedAction> {
        Util::Status ApproveRequest(const ApproveUIPostTransChangedAction*) override { return {}; }
    } reverser;
    user.Open("genjrnl");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Debit (USD)", "70");
    user.Cell(2, "Account", "Checking");
    user.Click("Save & Close");
    // The entry itself is posted, while its reversal only stands in the window, still unsaved,
    // with the debit turned into a credit and the next entry number.
    EXPECT_EQ(BalanceOf("Rent"), "70.00");
    user.ExpectCell(1, "Credit (USD)", "70.00");
    user.Expect("Entry No.", "2");
}

// The register shows the latest thousand lines.
TEST_F(Accounting, ALongRegisterBeginsWithTheBalanceOfWhatItLeavesOut) {
    const CAccnt rent = Named<CAccnt>("Rent");
    // The two entries differ in amount, so that the balances tell which of them was left out. With
    // the 999 below, Rent has 1,001 lines, one more than the register shows.
    Post(rent, "5", CName());
    Post(rent, "3", CName());
    ScriptThread::Step([&] {
        CGeneralJournal* journal = nullptr;
        CGeneralJournal::Create(new TXNConfirm, &journal);
        journal->SetDate(GetSystemDate());
        for (int line = 0; line < 999; ++line) journal->AddLine(rent, String2Bal("2"));
        journal->AddLine(Named<CAccnt>("Petty Cash"), String2Bal("-1998"));
        EXPECT_EQ(journal->SaveKeepEditing(true), kOk);
        journal->Destroy();
    });
    const std::vector<PlainReport::Row> rows = LinesOfAccount(rent).rows;
    // One row for the balance brought forward and a thousand lines. An assertion, as the rows are
    // indexed below.
    ASSERT_EQ(rows.size(), 1001U);
    // The 5.00 left out; with the first line shown, 3.00, it makes 8.00, and 999 times 2.00 more
    // end at 2,006.00.
    EXPECT_EQ(rows[0].cells.back(), "5.00");
    EXPECT_EQ(rows[1].cells.back(), "8.00");
    EXPECT_EQ(rows.back().cells.back(), "2,006.00");
}

TEST_F(Accounting, TheMenuOfTheLinesReversesTheEntry) {
    constexpr int32_t kQuickReport = 315, kRegisterOfLine = 387, kRefresh = 875, kReverse = 901;
    auto choose = [](int32_t item) { return RightClick(JournalObjects::kTable, item); };
    user.Open("genjrnl");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Debit (USD)", "70");
    user.Cell(1, "Name", "Cooper Interiors");
    user.Cell(2, "Account", "Checking");
    user.Click("Save");
    // The row last typed in is the second, so this opens the register of Checking and not of Rent.
    choose(kRegisterOfLine);
    user.Expect("2", "Checking");  // whose register it is
    user.Close();
    const OtherProgram other(PathOf("sample.brn"));
    EXPECT_THAT(choose(kQuickReport), testing::Contains(kRefresh));
    EXPECT_THAT(user.Window(), HasSubstr("Quick Report"));
    user.Close();
    choose(kReverse);
    user.ExpectCell(1, "Credit (USD)", "70.00");
}

TEST_F(Accounting, ALineThatWasBilledIsChangedOnlyAfterAQuestion) {
    user.Open("genjrnl");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Debit (USD)", "70");
    CName customer;
    customer.SetName("Mary Smith");
    customer.SetType(kNameCustomer);
    ASSERT_TRUE(customer.Save());
    user.Cell(1, "Name", "Mary Smith");
    // The window counts rows from 1 and GetLine from 0, so this is the row typed above. The cast
    // holds because the journal is the window in front.
    CTarget* line =
        static_cast<CGeneralJournalForm*>(FormWinGetRefCon(FrontFormWindow()))->GetTransaction()->GetLine(0);
    ScriptThread::Step([line] { line->SetIsReimbursable(kReimbBilled); });
    // No has to come first: Yes ends the billed state, and with it the question.
    for (const auto& [answer, state] : {std::pair("No", kReimbBilled), std::pair("Yes", kReimbNotBillable)}) {
        user.ClickCell(1, "Billable?");
        user.ExpectMessage("already billed");
        user.Answer(answer);
        EXPECT_EQ(line->GetIsReimbursable(), state);
    }
}

TEST_F(Accounting, WithoutTheRightNoWindowOpens) {
    constexpr auto kAdjustments = ProgramFeature(125);
    const std::pair<ProgramFeature, const char*> windows[] = {{kJournal, "genjrnl"},
                                                              {kJournal, "home_currency_adj"},
                                                              {kSalesTaxPayments, "pay_sales_tax"},
                                                              {kAdjustments, "adjust_sales_tax"}};
    for (const auto& [feature, command] : windows) {
        // Lives for one turn of the loop, so the next window is tried with only its own right
        // withheld.
        const WithheldRight withheld(feature);
        user.Open(command);
        user.ExpectMessage("permission");
        user.Answer("OK");
        EXPECT_EQ(FrontFormWindow(), nullptr) << command;
    }
}

TEST_F(Accounting, WhoMayOnlyLookPaysNoTax) {
    // Withholds only the creating, so the window still opens and its buttons can be clicked.
    const WithheldRight paying(kSalesTaxPayments, kActionCreate);
    user.Open("pay_sales_tax");
    for (const char* button : {"Select All", "OK"}) {
        user.Click(button);
        if (FrontMessageBox()) user.Answer("OK");
    }
    EXPECT_THAT(Checks(), testing::IsEmpty());
}

TEST_F(Accounting, WhereTaxIsOwedWhenPaidAnInvoiceCountsWithItsPaidShare) {
    // With 0, tax falls due as the customer pays, not when the invoice is written.
    SalesPrefs().SetTaxAppMeth(0);
    const DateType32 lastMonth = SameDayLastMonth(GetSystemDate());
    const BalType before = DueTo("Bay City Tax Office"), beforeThen = DueTo("Bay City Tax Office", lastMonth);
    const CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Mary Smith");
    user.Answer("Quick Add");
    // A month back, so that invoice and payment fall on different days and DueTo can be asked
    // about the time between.
    user.Type("Date", DateToString(lastMonth).c_str());
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Amount", "100.00");  // and 8.25 of tax
    user.Click("Save");
    EXPECT_EQ(DueTo("Bay City Tax Office"), before);

    // A journal entry, dated today, that isn't tied to the invoice by itself; StoreAppliedAmounts
    // below ties the two lines together with the amount paid.
    const uint32_t payment = Post(Special(kSpecialReceivables), "-50.00", Named<CName>("Mary Smith"));
    const uint32_t invoice = form->GetTransaction()->GetSourceTargRecNum();
    ScriptThread::Step([&] { EXPECT_TRUE(StoreAppliedAmounts({{payment, invoice, String2Bal("50.00")}})); });
    EXPECT_EQ(DueTo("Bay City Tax Office") - before, String2Bal("3.81"));  // 8.25 × 50 ÷ 108.25
    EXPECT_EQ(DueTo("Bay City Tax Office", lastMonth), beforeThen);        // when nothing was paid yet
}

TEST_F(Accounting, AnAgencyThatOwesUsIsNamedAndUsesUpNoNumber) {
    // A debit, so here the agency owes 12.00 and can't be sent a check.
    Owe("Coast Authority", "12.00");
    user.Open("pay_sales_tax");
    user.Click("Select All");
    user.Type("Starting Check No.", "1001");
    user.Click("OK");
    user.ExpectMessage("No check was written to: Coast Authority.");
    user.Answer("OK");
    // In order of name the Coast Authority lies between these two, and the numbers still follow
    // without a gap.
    EXPECT_THAT(Checks(), testing::ElementsAre("1001 Bay City Tax Office", "1002 State Board of Taxes"));
}

TEST_F(Accounting, WhereNoTaxIsTickedNoCheckIsWritten) {
    user.Open("pay_sales_tax");
    user.ClickCell(2, "Pay");
    user.ClickCell(2, "Pay");  // and off again
    for (int times = 0; times < 2; ++times) {
        user.Click("OK");
        user.ExpectMessage("Nothing is ticked");
        user.Answer("OK");
    }
    EXPECT_THAT(Checks(), testing::IsEmpty());
}

TEST_F(Accounting, AVoidedCheckLeavesItsTaxDueAgain) {
    const BalType due = DueTo("State Board of Taxes");
    user.Open("pay_sales_tax");
    // Rows 2 and 3 both belong to the State Board of Taxes, so the two amounts go on one check of
    // 30.00 with two rows.
    user.Cell(2, "Amt. Paid", "10");
    user.Cell(3, "Amt. Paid", "20");
    user.Type("Starting Check No.", "1002");
    user.Click("OK");
    EXPECT_EQ(due - DueTo("State Board of Taxes"), String2Bal("30.00"));
    ScriptThread::Step([] {
        CTransaction* check = nullptr;
        ASSERT_EQ(CTransaction::Create(FindDocument(TVIEW_SALESTAXPMT, "1002"), new TXNConfirm, &check), kOk);
        EXPECT_EQ(check->GetRowCount(), 2);
        EXPECT_EQ(check->Void(), kOk);
        EXPECT_EQ(check->SaveKeepEditing(true), kOk);
        check->Destroy();
    });
    EXPECT_EQ(DueTo("State Board of Taxes"), due);
}

TEST_F(Accounting, ARefusedDateKeepsTheWindowAndOnePasswordServesAllChecks) {
    // Closes the books up to today, so checks of today ask for the password.
    SetClosingDate(GetSystemDate(), "open up");
    user.Open("pay_sales_tax");
    user.Click("Select All");
    user.Click("OK");
    user.Answer("Cancel");
    user.ExpectCell(1, "Pay", "Yes");
    EXPECT_EQ(Checks().size(), 0u);
    // The ticks have survived the refusal, so OK needs no new selection. The password is then
    // asked for once, although two checks are written.
    user.Click("OK");
    user.Answer("open up");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Checks().size(), 2u);
}

TEST_F(Accounting, TheEndingBalanceFollowsWhatIsPostedMeanwhile) {
    user.Open("pay_sales_tax");
    user.Cell(1, "Amt. Paid", "10");
    const BalType before = String2Bal(user.Field("Ending Bank Balance").c_str());
    Post(Named<CAccnt>("Checking"), "25.00", CName());
    EXPECT_EQ(String2Bal(user.Field("Ending Bank Balance").c_str()) - before, String2Bal("25.00"));
}

TEST_F(Accounting, ASecondProgramKeepsPayingAndRevaluingOut) {
    OtherProgram other(PathOf("sample.brn"));
    user.Open("home_currency_adj");
    user.ExpectMessage("nobody else has the company open");
    user.Answer("OK");
    // Another program's presence was enough to refuse the window above; paying tax only gives way
    // to one that holds the lock on the feature.
    ASSERT_EQ(other.Ask("lock " + std::to_string(int(LockGroup::kFeature)) + " 10 0"), "granted");
    user.Open("pay_sales_tax");
    user.ExpectMessage("is using this part of the program");
}

TEST_F(Accounting, ABalanceThatHasChangedSinceIsNotRevaluedAsItWas) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    CAccnt bank;
    bank.SetName("Euro Bank");
    bank.SetType(kAccntBank);
    bank.SetCurrency(euro);
    ASSERT_TRUE(bank.Save());
    Post(bank, "100.00", CName());  // at one to one
    // Declared before revaluing, which is created on it, and therefore destroyed after it.
    CFeatureLock lock;
    LockReturnInfoType info;
    const auto revaluing = CHomeCurrencyAdjustment::Create(lock, info);
    // With anew the figures are worked out and ticked again before saving; without it the old ones
    // are sent as they stand.
    const auto revalue = [&](bool anew) {
        HRESULT result = kOk;
        ScriptThread::Step([&] {
            uint32_t entry = 0;
            if (anew) revaluing->Calculate();
            if (anew) revaluing->ToggleSelectAll();
            result = revaluing->Save(&entry);
        });
        return result;
    };
    ScriptThread::Step([&] {
        revaluing->SetCurrency(euro);
        revaluing->SetExchangeRate(2);
        revaluing->Calculate();
        revaluing->ToggleSelectAll();
    });
    Post(bank, "-40.00", CName());
    // The rows still speak of 100.00 while the account holds 60.00, so nothing may be stored.
    EXPECT_EQ(revalue(false), kErrNotStored);
    EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("Euro Bank was changed"));
    EXPECT_EQ(BalanceOf("Euro Bank"), "60.00");
    // 60.00 euros at 2 are worth 120.00 against 60.00 in the books, so 60.00 is gained.
    EXPECT_EQ(revalue(true), kOk);
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "-60.00");  // a credit, for it was gained
}

TEST_F(Accounting, DebtsKeepTheirWorthWhenARevaluationOfAnEarlierVersionIsVoidedOrDeleted) {
    const CAccnt debts = Named<CAccnt>("Accounts Receivable - CAD");
    const auto worth = [&] {
        Sql sum("SELECT sum(amount) FROM line WHERE account = ? AND posted");
        return std::string(sum.With(debts.GetRecNum()).Next() ? Money2Str(sum.Balance(0)) : "");
    };
    CFeatureLock lock;
    LockReturnInfoType info;
    const auto revaluing = CHomeCurrencyAdjustment::Create(lock, info);
    const auto revalue = [&](float rate) {
        uint32_t entry = 0;
        ScriptThread::Step([&] {
            revaluing->SetCurrency(debts.GetCurrency());
            revaluing->SetExchangeRate(rate);
            revaluing->Calculate();
            revaluing->ToggleSelectAll();
            EXPECT_EQ(revaluing->Save(&entry), kOk);
        });
        return entry;
    };
    const std::string before = worth();
    for (const bool isDeletion : {false, true}) {
        const uint32_t earlier = revalue(0.9f);
        // The lines with a negative place are what takes the revaluation back; without them the
        // entry still weighs on the account.
        Sql("DELETE FROM line WHERE master = ? AND place < 0").With(earlier).Run();  // nothing took it back
        // Proves that the sum has moved, without which the equalities below would say nothing.
        EXPECT_NE(worth(), before);
        // A later revaluation also takes back what the earlier one left standing, so the sum is as
        // before.
        revalue(0.8f);
        EXPECT_EQ(worth(), before);
        ScriptThread::Step([&] {
            TransTag entry, *into = &entry;
            ASSERT_TRUE(TransTag::ReadTrans(earlier, &into));
            // Zero amounts make the entry a voided one. The loop ends at the first target that
            // isn't there.
            for (int32_t n = 0; TargType* line = entry.GetTarget(n); ++n) line->SetAmount(BalType(0, 0));
            // The effect of the earlier entry is already gone, so voiding or deleting it must not
            // take it back a second time.
            EXPECT_TRUE(isDeletion ? entry.Delete(nullptr) : entry.Record(nullptr) != 0);
        });
        EXPECT_EQ(worth(), before) << (isDeletion ? "deleted" : "voided");
    }
}

TEST_F(Accounting, TaxIsPaidOnceNobodyIsChangingTheBankAccount) {
    OtherProgram other(PathOf("sample.brn"));
    const CAccnt checking = Named<CAccnt>("Checking");
    user.Open("pay_sales_tax");
    user.Click("Select All");
    ASSERT_EQ(
        other.Ask("lock " + std::to_string(int(LockGroup::kListRecord)) + " " +
                  std::to_string(checking.GetEdListType()) + " " + std::to_string(checking.GetRecNum())),
        "granted");
    user.Click("OK");
    user.ExpectMessage("Accounts");
    user.Answer("OK");
    EXPECT_THAT(Checks(), testing::IsEmpty());
    other.Ask("unlock");
    // The ticks are still there, so with the account free again the same click writes both checks.
    user.Click("OK");
    EXPECT_EQ(Checks().size(), 2u);
}

TEST_F(Accounting, AKillWhilePayingLeavesWholeChecksAndTheRestDue) {
    // Enough checks that the kill is likely to fall between the first and the last; the counts
    // below hold wherever it falls.
    constexpr size_t kAgencies = 150;
    for (size_t n = 0; n < kAgencies; ++n) Owe("Agency " + std::to_string(n), "-1.00");
    const std::string script = PathOf("pay.play"), company = PathOf("sample.brn");
    Write(script, "open pay_sales_tax\nclick \"Select All\"\nclick \"OK\"\n");
    const char* arguments[] = {kBrennickProgram, "play", script.c_str(), company.c_str(), nullptr};
    pid_t payer = 0;
    ASSERT_EQ(posix_spawn(&payer, kBrennickProgram, nullptr, nullptr, const_cast<char**>(arguments), environ),
              0);
    // Asks the company file, where the payer's first check shows once it is stored. In the loop
    // waitpid answers 0 while the payer runs, so a payer that ends early fails the test instead of
    // leaving it waiting for ever.
    auto hasBegun = [] { return Sql("SELECT 1 FROM master WHERE view = ?").With(TVIEW_SALESTAXPMT).Next(); };
    while (!hasBegun()) ASSERT_EQ(waitpid(payer, nullptr, WNOHANG), 0);
    kill(payer, SIGKILL);
    // Waits until the process is gone, so that it writes nothing more while the test counts.
    waitpid(payer, nullptr, 0);

    CPayTax tax;
    ASSERT_EQ(GetTaxPayableList(NullDate(), &tax), kOk);
    std::set<std::string> unpaid;
    for (const CPayTaxTable& row : tax.rows) unpaid.insert(row.agency.GetName());
    // The two are the agencies already in the sample company. Each agency has to be either paid or
    // still due, never lost.
    EXPECT_EQ(Checks().size() + unpaid.size(), kAgencies + 2);
    // Takes the name that follows the number. An agency that has its check may no longer be due.
    for (const std::string& check : Checks())
        EXPECT_FALSE(unpaid.contains(check.substr(check.find(' ') + 1)));
}

}  // namespace
