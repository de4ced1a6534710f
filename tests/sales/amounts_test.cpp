// What an invoice comes to, to the cent. Every figure here was worked out by hand.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/subtotalfields.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/combobox.h"
#include "tests/support/salestest.h"

using namespace KxEnumerations;

// One line as a person would type it, without the sign the invoice keeps. An empty text leaves the
// field as the item filled it: {"Part", "2", ""} is two at 48, so 96.00.
struct Entry {
    const char *item, *quantity, *price;
};

// Each test starts with an unsaved invoice to the same customer, under taxes of 2.25% and 6%. On
// it the quantities, amounts and taxes of what is sold are negative, while the total is positive.
// Shown turns the sign for reading, but values set or read directly need the minus.
struct AmountsTest : SalesTest {
    // Owned here and replaced by SaveAndLoad, so a line taken from it before that call must not be
    // used afterwards.
    CInvoice* invoice = nullptr;

    void SetUp() override {
        SalesTest::SetUp();
        const CItem city = Make("City", kItemSalesTax, "2.25%"), county = Make("County", kItemSalesTax, "6%");
        // Members are named by record number, so they must be saved before the group. In Amounts
        // the city's 2.25% comes first and the county's 6% second.
        Make("Both", kItemSalesTaxGroup, "").SetMembers({{city.GetRecNum()}, {county.GetRecNum()}});
        const CItem part = Make("Part", kItemService, "48", true), book = Make("Book", kItemService, "5");
        Make("Tenth", kItemDiscount, "-10%", true);
        const CItem off = Make("Off", kItemDiscount, "-10", true);
        Make("Sum", kItemSubtotal, "");
        Make("Set", kItemGroup, "").SetMembers({{part.GetRecNum()}, {book.GetRecNum(), String2Qnty("2")}});
        Make("Offer", kItemGroup, "")
            .SetMembers({{part.GetRecNum()}, {book.GetRecNum(), String2Qnty("2")}, {off.GetRecNum()}});
        ScriptThread::Step([this] {
            ASSERT_EQ(CInvoice::Create(new TXNConfirm, &invoice), kOk);
            // The customer goes first, because choosing one also chooses a tax item and would
            // replace the one set here.
            invoice->SetName(CName(GetNameListPtr()->FindByName("Cooper Interiors")));
            invoice->SetTxnSalesTaxItem(Item("Both"));
        });
    }
    void TearDown() override {
        ScriptThread::Step([this] { invoice->Destroy(); });
        SalesTest::TearDown();
    }

    static CItem Make(const char* name, ItemTypeType type, const char* price, bool isTaxable = false) {
        CItem item;
        item.SetName(name);
        item.SetType(type);
        // The percent sign decides how the text is read: "2.25%" becomes a rate, while other
        // prices go through String2Qnty, which keeps more decimals than cents.
        item.SetSalesPrice(std::strchr(price, '%') ? String2Bal(price) : String2Qnty(price));
        item.SetPostAccnt(CAccnt(GetAccntListPtr()->FindByName("Sales:Repairs")));
        item.SetSalesTaxCode(isTaxable ? SalesPrefs().GetDefaultTaxableCode()
                                       : SalesPrefs().GetDefaultNontaxableCode());
        EXPECT_TRUE(item.Save()) << name;
        return item;
    }
    static CItem Item(const char* name) { return CItem(GetItemListPtr()->FindByName(name)); }

    CItemTarget* Add(const Entry& entry) {
        CTarget* added = nullptr;
        invoice->AddTarget(&added);
        auto* line = static_cast<CItemTarget*>(added);
        // The item goes in first because it brings its own price; what was typed then overrides
        // that.
        line->SetItem(Item(entry.item));
        // What is sold has a negative quantity, so "2" becomes -2 and the returned "-19" becomes
        // 19.
        if (*entry.quantity) line->SetUOMQuantity(-String2Qnty(entry.quantity));
        if (*entry.price) line->SetUOMProperUnitPrice(String2Qnty(entry.price));
        return line;
    }
    static std::string Shown(const BalType& amount) { return Money2Str(amount, kMoneySignTurned).c_str(); }
    // "96.00 -9.60 tax 1.94 5.18 total 93.52"
    std::string Amounts() const {
        std::string text;
        for (int32_t row = 0; const CItemTarget* line = invoice->GetItemTarget(row); ++row) {
            // Lines without a figure are skipped, so a position in the text need not be the row.
            if (line->GetAmount().HasFigure()) text += Shown(line->GetAmount()) + " ";
        }
        return text + "tax " + Shown(invoice->GetTax1Total()) + " " + Shown(invoice->GetTax2Total()) +
               " total " + Money2Str(invoice->GetAmount()).c_str();
    }
    // Makes the next comparison one of stored figures: the object is destroyed and another opened
    // by its record number, which has to be read before that. CheckEditable comes last, so that a
    // test can go on changing the invoice.
    void SaveAndLoad() {
        ScriptThread::Step([this] {
            EXPECT_EQ(invoice->SaveKeepEditing(true), kOk);
            const uint32_t recNum = invoice->GetRecNum();
            invoice->Destroy();
            ASSERT_EQ(CInvoice::Create(recNum, new TXNConfirm, &invoice), kOk);
            ASSERT_EQ(invoice->CheckEditable(nullptr), kOk);
        });
    }
};

// A percentage is of what stands before it: a line, a subtotal or a whole group. Two discounts
// behind a subtotal of 150.00 are 15.00 each, not 15.00 and 13.50.
TEST_F(AmountsTest, DiscountsSubtotalsGroupsAndTaxes) {
    // A discount over mixed lines lowers the tax only by its taxable share. With 100.00 taxable
    // and 50.00 not, 10.00 off takes 10.00 x 100 / 150 = 6.67 from it, and 93.33 give 2.10 and
    // 5.60.
    const struct {
        const char* what;
        // In the offer 10.00 x 48 / 58 = 8.28 are taxable, which leaves 39.72. The tenth takes
        // 3.97 of that, and 35.75 give 0.80 and 2.15.
        std::vector<Entry> lines;
        // With 95.00 returned only 5.00 are left, and 10.00 x 100 / 5 would make 200.00 of the
        // discount taxable. It is held at 10.00, so 90.00 are taxed, and the total is -5.00 + 2.03
        // + 5.40 = 2.43.
        const char* amounts;
    } kCases[] = {
        {"a discount and its tax, with a line that is not taxable",
         {{"Part", "2", ""}, {"Tenth", "", ""}, {"Book", "4", ""}},
         "96.00 -9.60 20.00 tax 1.94 5.18 total 113.52"},
        {"discounts that follow each other are both of the subtotal",
         {{"Part", "", "100"},
          {"Book", "10", ""},
          {"Sum", "", ""},
          {"Tenth", "", ""},
          {"Tenth", "", ""},
          {"Sum", "", ""}},
         "100.00 50.00 150.00 -15.00 -15.00 120.00 tax 1.80 4.80 total 126.60"},
        {"a discount behind a group is of the group alone",
         {{"Part", "", "100"}, {"Set", "", ""}, {"Tenth", "", ""}},
         "100.00 48.00 10.00 58.00 -5.80 tax 3.22 8.59 total 164.01"},
        {"a subtotal behind a subtotal is of everything",
         {{"Part", "", "10"}, {"Sum", "", ""}, {"Part", "", "20"}, {"Sum", "", ""}, {"Sum", "", ""}},
         "10.00 10.00 20.00 20.00 30.00 tax 0.68 1.80 total 32.48"},
        {"an amount off lowers the tax by its taxable share, 6.67",
         {{"Part", "", "100"}, {"Book", "10", ""}, {"Off", "", ""}},
         "100.00 50.00 -10.00 tax 2.10 5.60 total 147.70"},
        {"a percentage behind an amount off is of what that was taken off",
         {{"Part", "", "100"}, {"Off", "", ""}, {"Tenth", "", ""}},
         "100.00 -10.00 -10.00 tax 1.80 4.80 total 86.60"},
        {"of an amount off within a group 8.28 are taxable",
         {{"Offer", "", ""}, {"Tenth", "", ""}},
         "48.00 10.00 -10.00 48.00 -4.80 tax 0.80 2.15 total 46.15"},
        {"a returned book doesn't make more of it taxable than there is",
         {{"Part", "", "100"}, {"Book", "-19", ""}, {"Off", "", ""}},
         "100.00 -95.00 -10.00 tax 2.03 5.40 total 2.43"},
        {"prices with five decimals",
         {{"Part", "3", "0.33333"}, {"Part", "1000", "0.01234"}},
         "1.00 12.34 tax 0.30 0.80 total 14.44"},
    };
    for (const auto& row : kCases) {
        ScriptThread::Step([&] {
            // One invoice serves all cases; from the second on it is a stored and reopened one
            // that has to be emptied first.
            invoice->DeleteAllItemTargets();
            for (const Entry& entry : row.lines) Add(entry);
        });
        EXPECT_EQ(Amounts(), row.amounts) << row.what;
        SaveAndLoad();
        EXPECT_EQ(Amounts(), row.amounts) << row.what << ", stored";
    }
}

// The lines contain the tax, so the total is 108.25 - 10.83 = 97.42 and the tax is taken out of
// it. 97.42 / 1.0825 is 89.995, whose taxes round to 2.02 and 5.40, and 90.00 are left as income.
TEST_F(AmountsTest, WhereAmountsIncludeTaxTheTotalIsWhatTheLinesSay) {
    ScriptThread::Step([this] {
        invoice->SetAmountsIncludeTax(true);
        Add({"Part", "", "108.25"});
        Add({"Tenth", "", ""});
    });
    EXPECT_EQ(Amounts(), "108.25 -10.83 tax 2.02 5.40 total 97.42");
    // Read before the save that posts the sale, so that only the difference counts. Income is a
    // credit, hence the minus.
    const std::string before = BalanceOf("Sales:Repairs");
    SaveAndLoad();
    EXPECT_EQ(Amounts(), "108.25 -10.83 tax 2.02 5.40 total 97.42");
    EXPECT_EQ(String2Bal(BalanceOf("Sales:Repairs").c_str()) - String2Bal(before.c_str()),
              String2Bal("-90.00"));

    // Of many small lines the tax is that of their sum: 1.00, not ten times that of 0.10.
    ScriptThread::Step([this] {
        invoice->DeleteAllItemTargets();
        // 1.00 / 1.0825 is 0.924, with taxes of 0.021 and 0.055. Line by line each 0.10 would
        // round to 0.00 and 0.01, which makes 0.10 in all.
        for (int n = 0; n < 10; ++n) Add({"Part", "", "0.10"});
    });
    EXPECT_THAT(Amounts(), testing::EndsWith(" 0.10 0.10 tax 0.02 0.06 total 1.00"));
    ScriptThread::Step([this] { invoice->SetAmountsIncludeTax(false); });
    EXPECT_THAT(Amounts(), testing::EndsWith(" 0.10 0.10 tax 0.02 0.06 total 1.08"));
    SaveAndLoad();
}

TEST_F(AmountsTest, ATypedTaxStandsUntilWhatIsTaxableChanges) {
    ScriptThread::Step([this] {
        Add({"Part", "2", ""});
        // Calculated it would be 2.16. A typed tax outlasts saving and a line that isn't taxable,
        // until RecalculateTax is called or the taxable sum changes.
        EXPECT_EQ(invoice->SetTax1Total(String2Bal("-2.20")), kOk);
    });
    EXPECT_EQ(Amounts(), "96.00 tax 2.20 5.76 total 103.96");
    SaveAndLoad();
    ScriptThread::Step([this] { Add({"Book", "", ""}); });
    EXPECT_EQ(Amounts(), "96.00 5.00 tax 2.20 5.76 total 108.96");
    ScriptThread::Step([this] { invoice->RecalculateTax(); });
    EXPECT_EQ(Amounts(), "96.00 5.00 tax 2.16 5.76 total 108.92");
    ScriptThread::Step([this] {
        invoice->SetTax1Total(String2Bal("-2.20"));
        // Set without Add, so the minus of a sale is written out. One part less changes what is
        // taxable, and the typed 2.20 gives way to 2.25% of 48.00 = 1.08.
        invoice->GetItemTarget(0)->SetUOMQuantity(String2Qnty("-1"));
    });
    EXPECT_EQ(Amounts(), "48.00 5.00 tax 1.08 2.88 total 56.96");
    BalType rate;
    invoice->GetSalesTaxRate(rate);
    EXPECT_EQ(rate, String2Bal("8.25%"));
}

TEST_F(AmountsTest, PricesOfItemsFollowTheExchangeRateAndTypedOnesStay) {
    ScriptThread::Step([this] {
        invoice->SetTxnSalesTaxItem(CItem());
        CCurrency canadian;
        canadian.StringToItem("Canadian Dollar");
        invoice->GetCurrencyHelper()->ChooseCurrency(canadian);
        // The rate is what one Canadian dollar is worth at home, so item prices are divided by it:
        // 48 / 0.75 = 64.00, and three are 192.00. The typed 10 is not converted.
        invoice->GetCurrencyHelper()->SetExchangeRate(0.75f);
        Add({"Part", "3", ""});
        Add({"Part", "", "10"});
    });
    EXPECT_THAT(Amounts(), testing::EndsWith("total 202.00"));
    EXPECT_THAT(Amounts(), testing::StartsWith("192.00 10.00 "));
    ScriptThread::Step([this] { invoice->GetCurrencyHelper()->SetExchangeRate(0.7f); });
    // 48 / 0.7 is 68.57143, of which a price has whole cents
    EXPECT_THAT(Amounts(), testing::StartsWith("205.71 10.00 "));
    EXPECT_EQ(invoice->GetItemTarget(0)->GetUOMProperUnitPrice(), String2Qnty("68.57"));
    // With what it took from stock, whose cost is known in the home currency.
    ScriptThread::Step([this] { Add({"Desk Lamp", "3", "9.99"}); });
    SaveAndLoad();
    EXPECT_THAT(Amounts(), testing::StartsWith("205.71 10.00 29.97 "));
    EXPECT_THAT(Amounts(), testing::EndsWith(" total 245.68"));
    // What was billed stays when somebody corrects its rate later: 245.68 x 0.75 is 184.26.
    CItem part = Item("Part");
    // If the stored line still followed its item, it would come to 3 x 60 / 0.75 = 240.00 at the
    // rate set next.
    part.SetSalesPrice(String2Qnty("60"));
    ASSERT_TRUE(part.Save());
    ScriptThread::Step([this] { invoice->GetCurrencyHelper()->SetExchangeRate(0.75f); });
    EXPECT_THAT(Amounts(), testing::StartsWith("205.71 10.00 29.97 "));
    EXPECT_EQ(invoice->GetHomeBalanceDue(), String2Bal("184.26"));
}

// A screw for 2 cents costs less than one where the money is worth more: not nothing.
TEST_F(AmountsTest, SmallPricesInAnotherCurrencyDontVanish) {
    Make("Screw", kItemService, "0.02");
    ScriptThread::Step([this] {
        CCurrency canadian;
        canadian.StringToItem("Canadian Dollar");
        invoice->GetCurrencyHelper()->ChooseCurrency(canadian);
        // 0.02 / 5 is 0.004, which whole cents would turn into nothing. Such a price keeps its
        // further decimals, and 1000 screws come to 4.00.
        invoice->GetCurrencyHelper()->SetExchangeRate(5.0f);
        Add({"Screw", "1000", ""});
    });
    EXPECT_EQ(invoice->GetItemTarget(0)->GetUOMProperUnitPrice(), String2Qnty("0.004"));
    EXPECT_THAT(Amounts(), testing::StartsWith("4.00 "));
}

// A subtotal sums up other columns too, when its item says so: costs here by quantity.
TEST_F(AmountsTest, SubtotalsOfQuantitiesAndCosts) {
    CItem sum = Item("Sum");
    LockReturnInfoType info;
    ASSERT_TRUE(sum.AcquireWriteLock(&info));
    constexpr int32_t kCost = CSubTotalFieldsMgr::kCost;
    // The first argument chooses the columns to sum up, the second those multiplied by quantity: 2
    // x 10 + 3 x 4 = 32, where the bare unit costs would give 14.
    sum.SetSubTotalFields(CSubTotalFieldsMgr::kAmount | CSubTotalFieldsMgr::kQuantity | kCost, kCost);
    ASSERT_TRUE(sum.Save());
    sum.ReleaseAllLocks();
    ScriptThread::Step([this] {
        Add({"Part", "2", ""})->SetCostPrice(String2Qnty("10"));
        Add({"Book", "3", ""})->SetCostPrice(String2Qnty("4"));
        Add({"Sum", "", ""});
    });
    // Both belong to the invoice in hand and may be read only until SaveAndLoad destroys it.
    const CItemTarget &part = *invoice->GetItemTarget(0), &subtotal = *invoice->GetItemTarget(2);
    EXPECT_EQ(Amounts(), "96.00 15.00 111.00 tax 2.16 5.76 total 118.92");
    EXPECT_EQ(subtotal.GetUOMQuantity(), String2Qnty("-5"));
    EXPECT_EQ(subtotal.GetCostPrice(), String2Qnty("32"));
    EXPECT_EQ(part.GetCostPrice(), String2Qnty("20"));
    EXPECT_EQ(part.GetCostPriceOriginal(), String2Qnty("10"));
    SaveAndLoad();
    EXPECT_EQ(invoice->GetItemTarget(0)->GetCostPriceOriginal(), String2Qnty("10"));
}

TEST_F(AmountsTest, ASaleIsTaxedLikeItsCustomer) {
    const CSalesTaxCode taxFree = SalesPrefs().GetDefaultNontaxableCode();
    auto customer = [&](const char* name, const std::function<void(CName&)>& fill) {
        CName record;
        record.SetName(name);
        record.SetType(kNameCustomer);
        fill(record);
        EXPECT_TRUE(record.Save());
        return record;
    };
    const CName school = customer("School", [&](CName&name) { name.SetSalesTaxCode(taxFree); }),
                inn = customer("Inn", [](CName&name) { name.SetSalesTaxItem(Item("City")); }),
                shop = customer("Shop", [](CName&) {});
    ScriptThread::Step([&] {
        // The line comes before the customers, so each change of customer has to tax anew what is
        // already there.
        Add({"Part", "", "100"});
        invoice->SetName(school);
        EXPECT_FALSE(invoice->UsesTaxTargets());
        invoice->SetName(inn);
        EXPECT_EQ(invoice->GetTxnSalesTaxTotal(), String2Bal("-2.25"));
        invoice->SetName(shop);
        // A customer without a tax item gets the default, not what the one before left behind.
        EXPECT_EQ(invoice->GetTxnSalesTaxItem(), SalesPrefs().GetDefaultSalesTaxItem());
        EXPECT_EQ(invoice->GetAmount(), String2Bal("108.25"));
    });
}
