// Tax on purchases: what is owed to the vendor, what the lines post, and what the agency is owed less.

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/postingkernel/salestaxdue.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "tests/purchases/purchasestest.h"
#include "tests/support/printedtext.h"

namespace {

constexpr char kTax[] = "5387";

struct TaxedPurchases : PurchasesTest {
    CItem stateTax;

    void SetUp() override {
        PurchasesTest::SetUp();
        Settings("[UTM]\nUTM_AllowTaxOnPurchases=1\nUTM_AllowAmountsIncludeTax=1\n");
        stateTax = MakeTax("State", "8%");
        PrefGetPrefHandle()->SetSalesTaxEnabled(true);
        SalesPrefs().SetDefaultSalesTaxItem(stateTax);
    }
    void Begin(TViewType view) {
        Show(view);
        if (view == TVIEW_CHECK) user.Type("304", "Checking");
        user.Type("309", "Ashford Timber");
    }
    void TaxedExpense(const char* amount) {
        Expense(amount);
        user.Cell(1, "Tax", "Tax");
    }
    // 10 at 20.00.
    void TaxedLamps(const char* quantity, const char* cost) {
        // The two column titles come from the caller, because a bill calls them Qty and Cost and
        // an order Quantity and Rate.
        user.Cell(1, "Item", "Lamp");
        user.Cell(1, quantity, "10");
        user.Cell(1, cost, "20");
        user.Cell(1, "Tax", "Tax");
    }
    static std::string Due(DateType32 through = GetSystemDate()) {
        const std::vector<SalesTaxDue> rows = GetSalesTaxDue(through);
        // Empty text stands for no row at all. With several rows only the first is told.
        return rows.empty() ? "" : Money2Str(rows.front().due).c_str();
    }
};

TEST_F(TaxedPurchases, TheTaxIsOwedToTheVendorAndLessToTheAgency) {
    constexpr int32_t kWhenInvoiced = 1, kWhenPaid = 0;
    Begin(TVIEW_BILL);
    TaxedExpense("100");
    Expense("50", 2);
    user.Click("Items");
    TaxedLamps("Qty", "Cost");
    // 100.00 and 200.00 are taxable and the 50.00 on the second row is not: 8% of 300.00 is 24.00,
    // and 350.00 with it makes 374.00.
    user.Expect(kTax, "24.00");
    user.Expect("Amount due", "374.00");
    const uint32_t bill = Save();
    EXPECT_EQ(Balances(), "Stock 200.00, Accounts Payable -374.00, Sales Tax Payable 24.00, Rent 150.00");
    // Counted by when it was invoiced, the unpaid bill lowers the debt to the agency by 24.00 at
    // once; counted by when it is paid, it changes nothing yet.
    SalesPrefs().SetTaxAppMeth(kWhenInvoiced);
    EXPECT_EQ(Due(), "-24.00");
    SalesPrefs().SetTaxAppMeth(kWhenPaid);
    EXPECT_EQ(Due(), "");
    user.Click("Print");
    EXPECT_THAT(PrintedPages(PdfOutput::GetLastFile()).at(1),
                testing::ContainsRegex("Expense Total +150.00\n+ *State +24.00\n+ *Bill Total +\\$374.00"));
    user.Close();

    // The vendor has rounded otherwise; as a credit all is the other way round.
    Show(TVIEW_BILL, bill);
    // A typed tax outlives both recalculations, one as a bill and one as a credit: 350.00 and
    // 24.01 make 374.01, with the signs turned in the postings.
    user.Type(kTax, "24.01");
    user.Click("Recalculate");
    user.Click("Credit");
    user.Click("Recalculate");
    user.Expect(kTax, "24.01");
    Save();
    EXPECT_EQ(Balances(), "Stock -200.00, Accounts Payable 374.01, Sales Tax Payable -24.01, Rent -150.00");
    user.Click("Print");
    EXPECT_THAT(PrintedPages(PdfOutput::GetLastFile()).at(1),
                testing::ContainsRegex("Expense Total +150.00\n+ *State +24.01\n+ *Credit Total +\\$374.01"));
}

TEST_F(TaxedPurchases, ItGoesWithTheLastTaxableLine) {
    Begin(TVIEW_CHECK);
    TaxedExpense("100");
    user.Type("308", DateToString(GetSystemDate()).c_str());
    Save();
    // A check is paid on its own date, so the tax counts from today on and is not there through
    // yesterday.
    EXPECT_EQ(Due(), "-8.00");
    EXPECT_EQ(Due(DateAdd(GetSystemDate(), -1)), "");
    user.Cell(1, "Tax", "Non");
    user.Click("Recalculate");
    const uint32_t check = Save();
    EXPECT_EQ(Balances(), "Checking -100.00, Rent 100.00");
    Sql lines("SELECT count(*) FROM line WHERE master = ?");
    // What is left is the line of Checking and the one of Rent; a tax line that stayed behind
    // would be a third.
    EXPECT_TRUE(lines.With(check).Next() && lines.Int(0) == 2);
}

TEST_F(TaxedPurchases, AmountsThatIncludeItArePostedWithoutIt) {
    Begin(TVIEW_BILL);
    user.Click("Amounts include tax");
    user.Type("Amount due", "108");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Tax", "Tax");
    user.Expect(kTax, "8.00");
    const uint32_t bill = Save();
    EXPECT_EQ(Balances(), "Accounts Payable -108.00, Sales Tax Payable 8.00, Rent 100.00");
    user.Close();
    Show(TVIEW_BILL, bill);
    user.ExpectCell(1, "Amount", "108.00");
    // The cell shows the amount with tax, while Rent was posted without it. Doubling the total
    // moves the single line along: 216.00 is 200.00 and 16.00.
    user.Type("Amount due", "216");
    Save();
    EXPECT_EQ(Balances(), "Accounts Payable -216.00, Sales Tax Payable 16.00, Rent 200.00");
}

TEST_F(TaxedPurchases, TheRestOfATypedAmountIsOfferedLessTheTax) {
    Begin(TVIEW_BILL);
    user.Click("Items");
    TaxedLamps("Qty", "Cost");
    user.Type("Amount due", "230");
    user.Click("Expenses");
    // 10 lamps cost 200.00 and bring 16.00 of tax, so 14.00 of the 230.00 is left.
    user.ExpectCell(1, "Amount", "14.00");
}

TEST_F(TaxedPurchases, AnOnlyLineAndItsTaxShareATypedAmount) {
    Begin(TVIEW_BILL);
    user.Type("Amount due", "108");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Tax", "Tax");
    user.ExpectCell(1, "Amount", "100.00");
    // The typed total stays fixed and the line gives way: 100.00 with tax, 108.00 without.
    user.Cell(1, "Tax", "Non");
    user.ExpectCell(1, "Amount", "108.00");
    user.Cell(1, "Tax", "Tax");
    user.Type("Amount due", "108.07");  // 100.06 leads to 108.06, and 100.07 to 108.08
    Save();
    // No line in whole cents leads to 108.07, so the line takes 100.06 and the tax takes the odd
    // cent, 8.01 in place of 8.00.
    EXPECT_EQ(Balances(), "Accounts Payable -108.07, Sales Tax Payable 8.01, Rent 100.06");
}

TEST_F(TaxedPurchases, TheVendorsCodeAndTaxComeWithHim) {
    CName importer;
    importer.SetType(KxEnumerations::kNameVendor);
    importer.SetName("Importer");
    importer.SetSalesTaxCode(SalesPrefs().GetDefaultTaxableCode());
    // The vendor's 20% differs from the default 8%, which shows whose tax is used: 100.00 becomes
    // 120.00, and a typed 108.00 later splits into 90.00 and 18.00.
    importer.SetSalesTaxItem(MakeTax("Import", "20%"));
    ASSERT_TRUE(importer.Save());
    Begin(TVIEW_BILL);
    user.Type("Vendor", "Importer");
    Expense("100");
    user.ExpectCell(1, "Tax", "Tax");
    user.Expect("Amount due", "120.00");
    user.Click("Save & New");

    // Of a typed amount the line gives up what the tax takes, whoever brings it.
    user.Type("Vendor", "Ashford Timber");
    user.Type("Amount due", "108");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Tax", "Tax");
    user.ExpectCell(1, "Amount", "100.00");
    user.Type("Vendor", "Importer");
    user.ExpectCell(1, "Amount", "90.00");
    user.Click("Save & New");
    Settings("[UTM]\nUTM_AllowTaxOnPurchases=1\nUTM_ExtendedTaxModel=1\n");
    user.Type("Vendor", "Ashford Timber");
    user.Type("Amount due", "108");
    user.Cell(1, "Account", "Rent");
    // The tax cell of the line is left alone here; the code on the form is enough to make the line
    // give up 8.00.
    user.Type("Vendor tax code", "Tax");
    user.Answer("OK");
    user.ExpectCell(1, "Amount", "100.00");
}

TEST_F(TaxedPurchases, AGroupOfTaxesOnAForeignBillIsEditedOneByOne) {
    Settings("[UTM]\nUTM_AllowTaxOnPurchases=1\nUTM_ExtendedTaxModel=1\nUTM_NumOfEditTaxFieldsOnForms=1\n");
    const CItem city = MakeTax("City", "5%");
    CItem both;
    both.SetName("Both");
    both.SetType(KxEnumerations::kItemSalesTaxGroup);
    ASSERT_TRUE(both.Save());
    both.SetMembers({{city.GetRecNum()}, {stateTax.GetRecNum()}});
    SalesPrefs().SetDefaultSalesTaxItem(both);
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    // The stored vendor is changed under a write lock that is given back after saving; the new
    // records above are saved without one.
    timber.AcquireWriteLock(nullptr);
    timber.SetCurrency(euro);
    ASSERT_TRUE(timber.Save());
    timber.ReleaseWriteLock();

    Begin(TVIEW_BILL);
    user.Type("Exchange Rate 1 EUR =", "0.8");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Amount (EUR)", "100");
    user.Cell(1, "Tax", "Tax");
    user.Expect("310", "113.00");
    user.Click("Edit Tax...");
    user.Answer("Change It");
    // City is the first member, so row 1 goes from 5.00 to 5.05 and the total from 113.00 to
    // 113.05. At 0.8 that posts 90.44, of which 10.44 is tax.
    user.Cell(1, "Amount", "5.05");
    user.Click("OK");
    user.Expect("310", "113.05");
    Save();
    EXPECT_EQ(Balances(), "Accounts Payable - EUR -90.44, Sales Tax Payable 10.44, Rent 80.00");
}

TEST_F(TaxedPurchases, ATaxOnALineOfItsOwnIsOwedLessToo) {
    Settings("[UTM]\nUTM_AllowTaxOnPurchases=1\nUTM_ExtendedTaxModel=1\n");
    stateTax.AcquireWriteLock(nullptr);
    stateTax.SetPostAccnt(CAccnt());  // as the item's window leaves it
    ASSERT_TRUE(stateTax.Save());
    stateTax.ReleaseWriteLock();
    Begin(TVIEW_CHECK);
    user.Click("Items");
    TaxedLamps("Qty", "Cost");
    user.Cell(1, "Tax", "Non");
    user.Cell(2, "Item", "State");
    // The window objects to a tax item on a line, yet the amount can be entered after that. Row 1
    // is coded as untaxed, so the 16.00 comes from this line alone.
    ExpectRefusal("only to correct it");
    user.Cell(2, "Amount", "16");
    Save();
    EXPECT_EQ(Balances(), "Checking -216.00, Stock 200.00, Sales Tax Payable 16.00");
    EXPECT_EQ(Due(), "-16.00");
}

TEST_F(TaxedPurchases, AnOrderHandsItsTaxToTheBillThatStandsApartFromItsReceipt) {
    StockPrefs().SetEnhancedInventoryReceiving(true);
    MakeTax("City", "5%");
    Show(TVIEW_PURCHORD);
    user.Type("Vendor", "Ashford Timber");
    TaxedLamps("Quantity", "Rate");
    user.Expect("Total", "216.00");
    // The lamps cost 200.00: 8% gives 216.00 and City's 5% gives 210.00.
    user.Type("Tax", "City");
    user.Expect("Total", "210.00");
    Save();
    user.Close();
    EXPECT_EQ(Balances(), "");

    Show(TVIEW_ITEMRECEIPT);
    TakeWhatIsOpen("Purchase Order");
    Save();
    user.Close();
    EXPECT_EQ(Balances(), "Stock 200.00, Received Purchases -200.00");
    EXPECT_FALSE(IsOrderOpen());

    Show(TVIEW_BILL);
    TakeWhatIsOpen("Item Receipt");
    // 10 at 21 are 210.00 and 5% of that is 10.50. The receipt has put 200.00 into stock already,
    // so the difference of 10.00 goes to Goods Sold.
    user.Cell(1, "Cost", "21");
    // The second save has to replace the first posting; if it were added, the bill's balances
    // would double.
    for (const char* memo : {"first", "again"}) {
        user.Type("Memo", memo);
        Save();
        EXPECT_EQ(Balances(),
                  "Stock 200.00, Accounts Payable -220.50, Sales Tax Payable 10.50, Goods Sold 10.00");
    }
}

TEST_F(TaxedPurchases, ABillFromBeforeStaysWithoutTax) {
    PrefGetPrefHandle()->SetSalesTaxEnabled(false);
    lamp.AcquireWriteLock(nullptr);
    lamp.SetSalesTaxCode(SalesPrefs().GetDefaultTaxableCode());
    ASSERT_TRUE(lamp.Save());
    lamp.ReleaseWriteLock();
    // The bill is stored while tax is off, and tax is switched on again before it is opened. Its
    // line has to stay free of tax although the lamp has a taxable code: 5 at 20.00 are 100.00,
    // not 108.00.
    const uint32_t bill = Store<CBill>(lamp, "10");
    PrefGetPrefHandle()->SetSalesTaxEnabled(true);
    Show(TVIEW_BILL, bill);
    user.Cell(1, "Qty", "5");
    user.Click("Recalculate");
    user.Expect("Amount due", "100.00");
}

}  // namespace
