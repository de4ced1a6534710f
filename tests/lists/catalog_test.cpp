// Kinds of records: special accounts, balances, currencies and their rates, jobs, what a company begins with.
#include "host/apphost/samplecompany.h"
#include "host/catalogmodel/customstyle.h"
#include "host/catalogmodel/name.h"
#include "host/catalogmodel/paymeth.h"
#include "host/catalogmodel/salestaxcode.h"
#include "host/catalogmodel/term.h"
#include "host/commonkit/datetype.h"
#include "host/postingkernel/ledger.h"
#include "host/settingsstore/prefs.h"
#include "tests/lists/listtest.h"

using namespace KxEnumerations;

namespace {

struct Catalog : ListTest {
    CCurrency MakeCurrency(const char* name, const char* code) {
        CCurrency currency;
        currency.SetName(name);
        currency.SetCode(code);
        EXPECT_TRUE(currency.Save());
        return currency;
    }
    void Post(int32_t kind, const CAbstractEdListElement& element, int64_t dollars) {
        Sql("INSERT INTO balance(kind, record, amount) VALUES(?, ?, ?)")
            .With(kind, element.GetRecNum(), dollars * 100'000)
            .Run();
    }
};

TEST_F(Catalog, ANewCompanyHoldsWhatTheProgramLooksFor) {
    for (int32_t special = 1; special <= 8; ++special) {
        EXPECT_TRUE(CAccnt(special, kOnlyLook, 0, kFeatureOrdinary).IsValid()) << special;
    }
    for (int32_t special : {10, 20, 25}) {
        EXPECT_FALSE(CAccnt(special, kOnlyLook, 0, kFeatureOrdinary).IsValid()) << special;
    }
    CPayMeth card;
    ASSERT_TRUE(card.StringToItem("American Express"));
    EXPECT_EQ(card.GetType(), kPayAmericanExpress);
    EXPECT_EQ(EdListGetTot(GetPayMethListPtr(), 0), 8);
    EXPECT_TRUE(CCurrency(GetCurrencyListPtr()->FindByName("USD")).IsHomeCurrency());
    CCustomStyle style;
    for (TViewType view : {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_PURCHORD, TVIEW_BILLCHECK}) {
        ELStyleGetDefaultForView(&style, view, 0);
        EXPECT_EQ(ConvertCFTypeToTViewType(style.GetStyleView()), view);
    }
}

TEST_F(Catalog, ASpecialAccountIsFoundByKindAndMadeOnce) {
    CAccnt receivables(kSpecialReceivables, kOnlyLook, 0, kFeatureOrdinary);
    receivables.SetName("What Customers Owe");
    ASSERT_TRUE(receivables.Save());
    EXPECT_TRUE(CAccnt(kSpecialReceivables, kMakeMissing, 0, kFeatureOrdinary) == receivables);

    MakeAccnt("Purchase Orders", kAccntExpense);  // the user's own
    CAccnt orders(kSpecialPurchaseOrders, kMakeMissing, 0, kFeatureOrdinary);
    ASSERT_TRUE(orders.IsValid());
    EXPECT_EQ(orders.GetType(), kAccntNonPosting);
    EXPECT_TRUE(CAccnt(kSpecialPurchaseOrders, kMakeMissing, 0, kFeatureOrdinary) == orders);

    CCurrency euro = MakeCurrency("Euro", "EUR");
    CAccnt foreign;
    EXPECT_FALSE(foreign.FindSpecial(kSpecialReceivables, kOnlyLook, 0, &euro));
    ASSERT_TRUE(foreign.FindSpecial(kSpecialReceivables, kMakeMissing, 0, &euro));
    EXPECT_TRUE(foreign.GetCurrency() == euro);
    EXPECT_FALSE(foreign == receivables);
}

TEST_F(Catalog, ABalanceCountsWhatStandsBelow) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank), reserve = MakeAccnt("Reserve", kAccntBank, savings);
    CAccnt deep = MakeAccnt("Deep", kAccntBank, reserve), other = MakeAccnt("Tail", kAccntBank);
    EXPECT_EQ(savings.GetTotalEndingBal(), BalCreate(0, 0, 0));
    Post(1, savings, 100);
    Post(1, deep, -30);
    Post(1, other, 7);
    EXPECT_EQ(savings.GetTotalEndingBal(), BalCreate(0, 70, 0));
    EXPECT_EQ(reserve.GetTotalEndingBal(), BalCreate(kBalNegative, 30, 0));

    CName customer, job;
    customer.SetName("Halden Bakery");
    ASSERT_TRUE(customer.Save());
    job.SetName("Shop Window");
    job.SetParentRecNum(customer.GetRecNum());
    ASSERT_TRUE(job.Save());
    Post(2, customer, 5);
    Post(2, job, 6);
    EXPECT_EQ(customer.GetEndingBal(), BalCreate(0, 5, 0));
    EXPECT_EQ(customer.GetTotalEndingBal(), BalCreate(0, 11, 0));
}

TEST_F(Catalog, ACurrencyIsFixedOnceItIsUsed) {
    CCurrency euro = MakeCurrency("Euro", "EUR");
    CAccnt bank = MakeAccnt("Hamburg", kAccntBank);
    bank.SetCurrency(euro);
    ASSERT_TRUE(bank.Save());
    EXPECT_TRUE(bank.IsForeignCurrency());
    EXPECT_TRUE(MakeAccnt("Altona", kAccntBank, bank).GetCurrency() == euro);

    CAccnt used = MakeAccnt("Bremen", kAccntBank);
    Post(1, used, 0);
    used.SetCurrency(euro);
    EXPECT_FALSE(used.Save());
    EXPECT_EQ(used.GetSaveResult(), kErrElementFixed);

    CName employee;
    employee.SetName("Ada Brook");
    employee.SetType(kNameEmployee);
    employee.SetCurrency(euro);
    EXPECT_FALSE(employee.Save());
}

TEST_F(Catalog, TheLatestRateUntilTheDayCounts) {
    CCurrency euro = MakeCurrency("Euro", "EUR");
    int32_t number = euro.GetRecNum();
    auto rate = [&](int32_t day) {
        return GetLatestNumericExchangeRateForCurrency(number, CreateDate(day, 3, 2026));
    };
    ASSERT_TRUE(KeepExchangeRate(number, CreateDate(10, 3, 2026), 1.0837f));
    ASSERT_TRUE(KeepExchangeRate(number, CreateDate(5, 3, 2026), 1.1f));
    ASSERT_TRUE(KeepExchangeRate(number, CreateDate(10, 3, 2026), 1.0839f));  // corrected
    EXPECT_EQ(rate(4), 1.0f);
    EXPECT_EQ(rate(9), 1.1f);
    EXPECT_EQ(rate(31), 1.0839f);
    int32_t home = PrefGetPrefHandle()->GetHomeCurrency().GetRecNum();
    EXPECT_EQ(GetLatestNumericExchangeRateForCurrency(home, CreateDate(9, 3, 2026)), 1.0f);
}

TEST_F(Catalog, AJobHasTheTermsOfItsCustomer) {
    CTerm term;
    term.SetName("2% 10 Net 30");
    term.SetDays(30, BalType(kBalPercent, 2 * 100'000), 10);
    ASSERT_TRUE(term.Save());
    CName customer, job;
    customer.SetName("Halden Bakery");
    customer.SetTerms(term);
    ASSERT_TRUE(customer.Save());
    job.SetName("Shop Window");
    job.SetParentRecNum(customer.GetRecNum());
    ASSERT_TRUE(job.Save());
    EXPECT_TRUE(job.GetParentRoot() == customer);
    DateType32 day = CreateDate(31, 1, 2026), due = job.GetTerms().CalculateDueDate(day);
    EXPECT_EQ(due, CreateDate(2, 3, 2026));
    EXPECT_EQ(job.GetTerms().CalculateDiscountDate(day, due), CreateDate(10, 2, 2026));
}

TEST_F(Catalog, TheSampleIsMadeWholeAndOnlyWhereNothingIs) {
    std::string path = folder / "sample.brn";
    ScriptThread::Step([&] {
        EXPECT_EQ(MakeSampleCompany(path.c_str()), CompanyOpenResult::kOpened);
        EXPECT_TRUE(CAccnt(GetAccntListPtr()->FindByName("Checking Canada")).IsForeignCurrency());
        EXPECT_NE(GetClassListPtr()->FindByName("Workshop:Repairs"), 0);
        EXPECT_TRUE(PrefGetPrefHandle()->GetUseMultiCurrency());
        BalType sum = BalType_ZERO_DOLLAR;
        for (const LedgerBalance& row : GetAllBalances()) sum = sum + row.balance;
        EXPECT_TRUE(IsZero(sum));
        EXPECT_EQ(CAccnt(GetAccntListPtr()->FindByName("Checking Canada")).GetTotalEndingBal(),
                  BalCreate(kBalPositive, 4000, 0));
        EXPECT_EQ(MakeSampleCompany(path.c_str()), CompanyOpenResult::kExists);
    });
}

}  // namespace
