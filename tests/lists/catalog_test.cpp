// Kinds of records: special accounts, balances, currencies and their rates, jobs, what a company begins with.
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/ledger.h"
#include "host/books/settingsstore/prefs.h"
#include "host/program/apphost/samplecompany.h"
#include "tests/lists/listtest.h"

using namespace KxEnumerations;

namespace {

// Adds shortcuts for currencies and for balances that no transaction stands behind.
struct Catalog : ListTest {
    CCurrency MakeCurrency(const char* name, const char* code) {
        CCurrency currency;
        currency.SetName(name);
        currency.SetCode(code);
        EXPECT_TRUE(currency.Save());
        return currency;
    }
    // Writes the balance row directly, without going through a posting. Kind 1 goes with accounts
    // here and kind 2 with names. Amounts are stored in 1/100,000, so 100 dollars become
    // 10,000,000.
    void Post(int32_t kind, const CAbstractEdListElement& element, int64_t dollars) {
        Sql("INSERT INTO balance(kind, record, amount) VALUES(?, ?, ?)")
            .With(kind, element.GetRecNum(), dollars * 100'000)
            .Run();
    }
};

TEST_F(Catalog, ANewCompanyHoldsWhatTheProgramLooksFor) {
    // Looking must not create anything, or the check would itself supply the account it asks for.
    for (int32_t special = 1; special <= 8; ++special) {
        EXPECT_TRUE(CAccnt(special, kOnlyLook, 0, kFeatureOrdinary).IsValid()) << special;
    }
    // These are not part of a new company and appear only when something asks for them to be made.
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
        // A style names its form in an enumeration of its own, so it is converted before it is
        // compared with the view.
        EXPECT_EQ(ConvertCFTypeToTViewType(style.GetStyleView()), view);
    }
}

TEST_F(Catalog, ASpecialAccountIsFoundByKindAndMadeOnce) {
    CAccnt receivables(kSpecialReceivables, kOnlyLook, 0, kFeatureOrdinary);
    // The new name must not matter: the account is found by its special kind, and no second one is
    // made beside it.
    receivables.SetName("What Customers Owe");
    ASSERT_TRUE(receivables.Save());
    EXPECT_TRUE(CAccnt(kSpecialReceivables, kMakeMissing, 0, kFeatureOrdinary) == receivables);

    // Has the name the program would use but not the kind. It must be neither taken over nor stand
    // in the way.
    MakeAccnt("Purchase Orders", kAccntExpense);  // the user's own
    CAccnt orders(kSpecialPurchaseOrders, kMakeMissing, 0, kFeatureOrdinary);
    ASSERT_TRUE(orders.IsValid());
    EXPECT_EQ(orders.GetType(), kAccntNonPosting);
    // Asking again finds the account made above instead of adding another.
    EXPECT_TRUE(CAccnt(kSpecialPurchaseOrders, kMakeMissing, 0, kFeatureOrdinary) == orders);

    CCurrency euro = MakeCurrency("Euro", "EUR");
    CAccnt foreign;
    // Receivables in euros need an account of their own, so the one in home currency is no answer
    // and looking alone fails.
    EXPECT_FALSE(foreign.FindSpecial(kSpecialReceivables, kOnlyLook, 0, &euro));
    ASSERT_TRUE(foreign.FindSpecial(kSpecialReceivables, kMakeMissing, 0, &euro));
    EXPECT_TRUE(foreign.GetCurrency() == euro);
    EXPECT_FALSE(foreign == receivables);
}

TEST_F(Catalog, ABalanceCountsWhatStandsBelow) {
    // Deep stands two levels below Savings, and Tail stands beside the tree, so its balance must
    // not be counted.
    CAccnt savings = MakeAccnt("Savings", kAccntBank), reserve = MakeAccnt("Reserve", kAccntBank, savings);
    CAccnt deep = MakeAccnt("Deep", kAccntBank, reserve), other = MakeAccnt("Tail", kAccntBank);
    EXPECT_EQ(savings.GetTotalEndingBal(), BalCreate(0, 0, 0));
    Post(1, savings, 100);
    Post(1, deep, -30);
    Post(1, other, 7);
    // 100 of its own and -30 from two levels down make 70. The 7 of Tail stay out.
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
    // The plain balance is the customer's own 5, while the total adds the 6 of the job.
    EXPECT_EQ(customer.GetEndingBal(), BalCreate(0, 5, 0));
    EXPECT_EQ(customer.GetTotalEndingBal(), BalCreate(0, 11, 0));
}

TEST_F(Catalog, ACurrencyIsFixedOnceItIsUsed) {
    CCurrency euro = MakeCurrency("Euro", "EUR");
    CAccnt bank = MakeAccnt("Hamburg", kAccntBank);
    bank.SetCurrency(euro);
    ASSERT_TRUE(bank.Save());
    EXPECT_TRUE(bank.IsForeignCurrency());
    // An account made below another takes over the currency of the one above.
    EXPECT_TRUE(MakeAccnt("Altona", kAccntBank, bank).GetCurrency() == euro);

    CAccnt used = MakeAccnt("Bremen", kAccntBank);
    // Even a balance row of zero counts as use. What fixes the currency is that something was
    // posted, not how much.
    Post(1, used, 0);
    used.SetCurrency(euro);
    EXPECT_FALSE(used.Save());
    EXPECT_EQ(used.GetSaveResult(), kErrElementFixed);

    CName employee;
    employee.SetName("Ada Brook");
    employee.SetType(kNameEmployee);
    // Employees are kept in home currency, so this is refused although the name has never been
    // used.
    employee.SetCurrency(euro);
    EXPECT_FALSE(employee.Save());
}

TEST_F(Catalog, WhatWasPostedToBecomesNoDebtAndADebtNothingElse) {
    CAccnt deposits = MakeAccnt("Deposits", kAccntBank), trade = MakeAccnt("Trade", kAccntReceivable);
    // Takes the account by value and only checks it, without saving. The type is tried on a copy,
    // and the same account can be tried several times.
    const auto mayBecome = [](CAccnt account, AccntTypeType type) {
        account.SetType(type);
        return account.CheckData() == kOk;
    };
    // Before anything is posted, both directions are open.
    EXPECT_TRUE(mayBecome(deposits, kAccntReceivable));
    EXPECT_TRUE(mayBecome(trade, kAccntBank));
    for (const CAccnt& account : {deposits, trade}) Post(1, account, 5);
    EXPECT_FALSE(mayBecome(deposits, kAccntReceivable));
    EXPECT_FALSE(mayBecome(trade, kAccntBank));
    // Only the line between debts and other accounts is closed. A bank account with postings may
    // still become an expense.
    EXPECT_TRUE(mayBecome(deposits, kAccntExpense));
}

TEST_F(Catalog, TheLatestRateUntilTheDayCounts) {
    CCurrency euro = MakeCurrency("Euro", "EUR");
    int32_t number = euro.GetRecNum();
    auto rate = [&](int32_t day) {
        return GetLatestNumericExchangeRateForCurrency(number, CreateDate(day, 3, 2026));
    };
    // The later day is stored first, so the answers must follow the dates and not the order of
    // entry.
    ASSERT_TRUE(KeepExchangeRate(number, CreateDate(10, 3, 2026), 1.0837f));
    ASSERT_TRUE(KeepExchangeRate(number, CreateDate(5, 3, 2026), 1.1f));
    ASSERT_TRUE(KeepExchangeRate(number, CreateDate(10, 3, 2026), 1.0839f));  // corrected
    // A day before the first known rate takes the earliest one there is, here that of the 5th.
    EXPECT_EQ(rate(4), 1.1f) << "nothing older is known";
    // The rate of the 5th holds until the day before the next one.
    EXPECT_EQ(rate(9), 1.1f);
    // The second rate for the 10th has replaced the first, and it goes on counting after its day.
    EXPECT_EQ(rate(31), 1.0839f);
    int32_t home = PrefGetPrefHandle()->GetHomeCurrency().GetRecNum();
    // The home currency is worth one of itself, though no rate was ever stored for it.
    EXPECT_EQ(GetLatestNumericExchangeRateForCurrency(home, CreateDate(9, 3, 2026)), 1.0f);
}

TEST_F(Catalog, AJobHasTheTermsOfItsCustomer) {
    CTerm term;
    term.SetName("2% 10 Net 30");
    // The whole sum is due after 30 days, with 2% off within 10. The percentage is a figure in
    // 1/100,000 as well, hence 200,000.
    term.SetDays(30, BalType(kBalPercent, 2 * 100'000), 10);
    ASSERT_TRUE(term.Save());
    CName customer, job;
    customer.SetName("Halden Bakery");
    customer.SetTerms(term);
    ASSERT_TRUE(customer.Save());
    // No terms are set on the job, so whatever it answers below comes from its customer.
    job.SetName("Shop Window");
    job.SetParentRecNum(customer.GetRecNum());
    ASSERT_TRUE(job.Save());
    EXPECT_TRUE(job.GetParentRoot() == customer);
    // Thirty days from 31 January 2026 pass the 28 days of February and end on 2 March. The
    // discount runs ten days, to 10 February.
    DateType32 day = CreateDate(31, 1, 2026), due = job.GetTerms().CalculateDueDate(day);
    EXPECT_EQ(due, CreateDate(2, 3, 2026));
    EXPECT_EQ(job.GetTerms().CalculateDiscountDate(day, due), CreateDate(10, 2, 2026));
}

// A shop sells lamps for 29.99: tradesmen get a tenth off, partners have a price of their own.
TEST_F(Catalog, APriceLevelGivesItsPriceForItemsThatHaveOne) {
    // The income account is looked up by name at each call, so "Sales" has to exist before the
    // first item is made.
    auto makeItem = [](const char* name, ItemTypeType type, const BalType& price) {
        CItem item;
        item.SetName(name);
        item.SetType(type);
        item.SetPostAccnt(CAccnt(GetAccntListPtr()->FindByName("Sales")));
        item.SetSalesPrice(price);
        EXPECT_TRUE(item.Save());
        return item;
    };
    MakeAccnt("Sales", kAccntIncome);
    const CItem lamp = makeItem("Lamp", kItemNonInventory, String2Qnty("29.99")),
                screw = makeItem("Screw", kItemNonInventory, String2Qnty("0.00125")),
                talk = makeItem("Advice", kItemService, refBalEmptyQty()),
                fee = makeItem("Card Fee", kItemOtherCharge, String2Qnty("5"));
    const CCurrency home = PrefGetPrefHandle()->GetHomeCurrency(), euro = MakeCurrency("Euro", "EUR");

    CPriceLevel trade, partner;
    trade.SetName("Trade");
    // A negative percentage lowers the price: -10 leaves 90% of it.
    trade.SetPercentage(Bal2Percent(String2Qnty("-10")));
    ASSERT_TRUE(trade.Save());
    partner.SetName("Partner");
    partner.SetType(kPriceLevelPerItem);
    partner.SetCurrencyId(euro.GetRecNum());
    ASSERT_TRUE(partner.Save());
    // Only the lamp gets a price in this level. The other items have none here, which is not the
    // same as a price of zero.
    ASSERT_TRUE(partner.SetItemPrice(lamp, String2Qnty("21.5")));

    // Starts from the item's own price, which the level replaces when it has one to give. A false
    // result means that the level says nothing about this item.
    auto priceOf = [](const CPriceLevel& level, const CItem& item) {
        BalType price = item.GetSalesPrice();
        return level.CalcPriceLevel(item, price) ? Money2Str(price, kMoneyRate) : Util::TString("none");
    };
    EXPECT_EQ(priceOf(trade, lamp), "26.991");    // a hundred cost 2,699.10
    EXPECT_EQ(priceOf(trade, screw), "0.00113");  // half a thousandth of a cent goes up
    // A percentage needs a price to work on, and this item has an empty one.
    EXPECT_EQ(priceOf(trade, talk), "none");
    // The fee does have a price, but an item of this type takes no part in price levels.
    EXPECT_EQ(priceOf(trade, fee), "none");
    EXPECT_EQ(priceOf(partner, lamp), "21.50");
    EXPECT_EQ(priceOf(partner, screw), "none");

    // For the home currency only the percentage counts. The partner level has its prices in euros
    // and is offered for euros alone, next to the percentage.
    EXPECT_EQ(lamp.GetTotalActivePriceLevels(home), 1);
    EXPECT_EQ(lamp.GetTotalActivePriceLevels(euro), 2);
    EXPECT_TRUE(lamp.GetNthActivePriceLevel(1, euro) == partner);  // percentages come first
    // Counting starts at 1, and a number past the last level gives an invalid element.
    EXPECT_TRUE(lamp.GetNthActivePriceLevel(2, euro).IsNotValid());
    EXPECT_EQ(fee.GetTotalActivePriceLevels(home), 0);

    // Item prices are bare figures in the level's currency, so the currency is fixed once a price
    // has been entered.
    partner.SetCurrencyId(home.GetRecNum());  // 21.50 euros are no 21.50 dollars
    EXPECT_FALSE(partner.Save());
    EXPECT_EQ(partner.GetSaveResult(), kErrElementFixed);

    CName customer, job;
    customer.SetName("Halden Bakery");
    customer.SetPriceLevel(trade);
    ASSERT_TRUE(customer.Save());
    job.SetName("Shop Window");
    job.SetParentRecNum(customer.GetRecNum());
    ASSERT_TRUE(job.Save());
    // As with terms, a job without a price level of its own answers with that of its customer.
    EXPECT_TRUE(job.GetPriceLevel() == trade);
}

TEST_F(Catalog, TheSampleIsMadeWholeAndOnlyWhereNothingIs) {
    std::string path = folder / "sample.brn";
    ScriptThread::Step([&] {
        // The sample is the open company from here on, so the lists below are its own.
        EXPECT_EQ(MakeSampleCompany(path.c_str()), CompanyOpenResult::kOpened);
        EXPECT_TRUE(CAccnt(GetAccntListPtr()->FindByName("Checking Canada")).IsForeignCurrency());
        // The colon joins parent and child, so the class must also stand in the right place.
        EXPECT_NE(GetClassListPtr()->FindByName("Workshop:Repairs"), 0);
        EXPECT_TRUE(PrefGetPrefHandle()->GetUseMultiCurrency());
        BalType sum = BalType_ZERO_DOLLAR;
        // Every posting has two equal sides, so the balances of a sound set of books cancel out to
        // zero.
        for (const LedgerBalance& row : GetAllBalances()) sum = sum + row.balance;
        EXPECT_TRUE(IsZero(sum));
        EXPECT_EQ(CAccnt(GetAccntListPtr()->FindByName("Checking Canada")).GetTotalEndingBal(),
                  BalCreate(kBalPositive, 4000, 0));
        // A file already stands at this path now. The second call must say so and leave it alone.
        EXPECT_EQ(MakeSampleCompany(path.c_str()), CompanyOpenResult::kExists);
    });
}

}  // namespace
