// What a journal entry posts, and what it refuses, without a window.
#include "host/books/catalogmodel/balances.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "tests/postings/testbooks.h"
#include "tests/support/bookrules.h"

using namespace KxEnumerations;

namespace {

// Keeps one entry open at a time, which the fixture owns and destroys. Positive amounts are debits
// and negative ones credits.
struct JournalEntry : BooksTest {
    CGeneralJournal* journal = nullptr;

    void TearDown() override {
        if (journal) journal->Destroy();
        BooksTest::TearDown();
    }
    // With 0 a new entry is begun. In Open(journal->GetRecNum()) the number is read before the old
    // entry is destroyed here.
    void Open(uint32_t recNum = 0) {
        if (journal) journal->Destroy();
        ASSERT_EQ(CGeneralJournal::Create(recNum, new TXNConfirm, &journal), kOk);
        ASSERT_EQ(journal->CheckEditable(nullptr), kOk);
    }
    void Add(const CAccnt& account, const char* amount, const CName& name = CName()) {
        ASSERT_EQ(journal->AddLine(account, Money(amount), name), kOk);
    }
    static CName MakeName(const char* text, NameTypeType type) {
        CName name;
        name.SetName(text);
        name.SetType(type);
        EXPECT_TRUE(name.Save());
        return name;
    }
    // The currency is saved before the account that refers to it.
    static CAccnt MakeForeignBank(const char* name, const char* code) {
        CCurrency currency;
        currency.SetName(name);
        currency.SetCode(code);
        EXPECT_TRUE(currency.Save());
        CAccnt account;
        account.SetName(name);
        account.SetType(kAccntBank);
        account.SetCurrency(currency);
        EXPECT_TRUE(account.Save());
        return account;
    }
    static CAccnt Special(int32_t kind) { return CAccnt(kind, kMakeMissing, 0, kFeatureOrdinary); }
};

TEST_F(JournalEntry, TheFirstRowComesAndGoesLikeAnyOther) {
    Open();
    Add(checking, "100.00");
    Add(savings, "-60.00");
    // What the next row would need to balance the entry: -(100.00 - 60.00).
    EXPECT_EQ(journal->GetProposedAmount(), Money("-40.00"));
    EXPECT_EQ(journal->SaveKeepEditing(true), kErrUnbalanced);
    Add(card, "-40.00");
    ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    const uint32_t ofSavings = journal->GetLine(1)->GetRecNum();

    Open(journal->GetRecNum());
    // Savings moves up to row 0, and the empty row then put before it pushes Savings to 1 and Card
    // to 2.
    ASSERT_EQ(journal->DeleteTargetsAt(0, 1), kOk);
    ASSERT_EQ(journal->InsertTargetAt(0), kOk);  // stays empty, and is dropped
    journal->GetLine(2)->SetAmount(Money("60.00"));
    ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    Open(journal->GetRecNum());
    EXPECT_EQ(Balances(), "Savings -60.00, Card 60.00");
    EXPECT_EQ(journal->GetRowCount(), 2);
    // Savings is still the same record, not a copy written anew in the first place.
    EXPECT_EQ(journal->GetLine(0)->GetRecNum(), ofSavings);
    EXPECT_STREQ(journal->GetDocNum(), "1");
}

TEST_F(JournalEntry, DebtsNeedTheirKindOfName) {
    const CName customer = MakeName("Ada", kNameCustomer), vendor = MakeName("Bolt", kNameVendor);
    // The wrong name is refused with the given code, and the right one then lets the same entry be
    // saved. For sales tax it is the missing name that is refused.
    const struct {
        int32_t account;
        CName wrong, right;
        HRESULT refusal;
    } cases[] = {{kSpecialReceivables, vendor, customer, kErrJournalNoCustomer},
                 {kSpecialPayables, customer, vendor, kErrJournalNoVendor},
                 {kSpecialSalesTax, CName(), vendor, kErrJournalNoAgency}};
    for (const auto& each : cases) {
        Open();
        Add(checking, "5.00");
        Add(Special(each.account), "-5.00", each.wrong);
        EXPECT_EQ(journal->SaveKeepEditing(true), each.refusal);
        journal->GetLine(1)->SetName(each.right);
        EXPECT_EQ(journal->SaveKeepEditing(true), kOk);
    }
}

TEST_F(JournalEntry, ACentOfRoundingIsHiddenAndReversedWithTheRest) {
    const CAccnt crowns = MakeForeignBank("Crowns", "XCR");
    Open();
    // In December, so that the reversal on the first of the next month also crosses the year.
    journal->SetDate(CreateDate(15, 12, 2026));
    Add(crowns, "20.02");
    Add(checking, "-10.01");
    Add(savings, "-10.01");
    // An entry may hold one foreign currency beside the home one. The refused account leaves
    // Checking on the line.
    EXPECT_EQ(journal->GetLine(1)->SetAccnt(MakeForeignBank("Marks", "XMA")), kErrThirdCurrency);
    journal->GetCurrencyHelper()->SetExchangeRate(1.5f);  // 30.03 against twice 15.02
    ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    // Each 10.01 comes to 15.015 and is rounded up to 15.02, so the credits exceed the debit by a
    // cent, which goes to the exchange account.
    EXPECT_EQ(Balances(), "Checking -15.02, Crowns 30.03, Savings -15.02, Exchange Gain or Loss 0.01");
    // The line that holds the cent is not counted among the rows.
    EXPECT_EQ(journal->GetRowCount(), 3);

    ASSERT_EQ(journal->Reverse(), kOk);
    ASSERT_EQ(journal->FinishReverse(), kOk);
    EXPECT_EQ(journal->GetDate(), CreateDate(1, 1, 2027));
    EXPECT_STREQ(journal->GetDocNum(), "2");
    ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    EXPECT_EQ(Balances(), "");
    // Balances tells the home amounts; the account's own balance is in crowns and has to come back
    // to zero as well.
    EXPECT_TRUE(IsZero(crowns.GetListBalance()));
}

TEST_F(JournalEntry, TypedAtHomeTheForeignAmountFollowsTheRate) {
    const CAccnt crowns = MakeForeignBank("Crowns", "XCR");
    Open();
    // Set before the lines, so that their amounts are taken as home currency and the rate divides:
    // 100.00 / 3 = 33.33 crowns.
    journal->SetIsHomeCurrencyJE(true);
    Add(checking, "-100.00");
    Add(crowns, "100.00");
    journal->GetCurrencyHelper()->SetExchangeRate(3.0f);
    ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    EXPECT_EQ(Balances(), "Checking -100.00, Crowns 100.00");
    EXPECT_EQ(crowns.GetListBalance(), Money("33.33"));

    ASSERT_EQ(journal->Void(), kOk);
    ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    EXPECT_EQ(Balances(), "");
}

TEST_F(JournalEntry, TypedAtHomeItsForeignCentGoesOnTheHiddenLine) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    const CAccnt crowns = MakeForeignBank("Crowns", "CRW");
    Open();
    journal->SetIsHomeCurrencyJE(true);
    Add(checking, "-200.00");
    Add(crowns, "100.00");
    Add(crowns, "100.00");
    journal->GetCurrencyHelper()->SetExchangeRate(3.0f);
    ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    EXPECT_EQ(journal->GetRowCount(), 3);
    // Two lines of 33.33 stand against 200.00 / 3 = 66.67, so a foreign cent is left over while
    // the home amounts balance.
    EXPECT_EQ(crowns.GetListBalance(), Money("66.66"));
    // Sums the hidden line too, which is what brings the foreign side to zero.
    EXPECT_EQ(Rows("SELECT sum(amount), sum(foreignAmount) FROM line"), "0 0 \n");
}

// Whatever month the tests run in, the day before belongs to the last year, and the first of it to the next.
TEST_F(JournalEntry, IncomeAndCostsBeginAnewWithTheFiscalYear) {
    // Makes the first of the current month the start of the fiscal year; FirstDateOfFisYear below
    // depends on it.
    PrefGetPrefHandle()->SetFirstFiscalMonth(GetSystemDate().GetMonth());
    const CAccnt sales = MakeAccnt("Sales", kAccntIncome), rent = MakeAccnt("Rent", kAccntExpense);
    CAccnt repairs;
    repairs.SetName("Repairs");
    repairs.SetType(kAccntIncome);
    repairs.SetParentRecNum(sales.GetRecNum());
    ASSERT_TRUE(repairs.Save());
    const DateType32 first = FirstDateOfFisYear();
    // Entries on the last day of the old year, the first day of this one and the first day of the
    // next, each summing to zero.
    const std::pair<DateType32, std::vector<std::pair<CAccnt, const char*>>> entries[] = {
        {DateAdd(first, -1), {{sales, "-500.00"}, {rent, "70.00"}, {checking, "430.00"}}},
        {first, {{sales, "-80.00"}, {repairs, "-15.50"}, {rent, "30.00"}, {checking, "65.50"}}},
        {MonthToDate(DateToMonth(first) + 12, 1), {{sales, "-7.00"}, {checking, "7.00"}}}};
    for (const auto& [date, lines] : entries) {
        Open();
        journal->SetDate(date);
        for (const auto& [account, amount] : lines) Add(account, amount);
        ASSERT_EQ(journal->SaveKeepEditing(true), kOk);
    }
    // Only this year's 80.00 counts, with the 15.50 of Repairs below it, shown positive though
    // posted as credits.
    EXPECT_EQ(sales.GetListBalance(), Money("95.50"));
    EXPECT_EQ(repairs.GetListBalance(), Money("15.50"));
    EXPECT_EQ(rent.GetListBalance(), Money("30.00"));
    // 95.50 of income less 30.00 of rent.
    EXPECT_EQ(ResultOfFiscalYear(), Money("65.50"));
    // A bank account runs on over the years: 430.00 + 65.50 + 7.00.
    EXPECT_EQ(checking.GetListBalance(), Money("502.50"));
}

}  // namespace
