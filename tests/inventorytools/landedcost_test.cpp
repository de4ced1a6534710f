// Freight that is spread over the items of a bill, in the real bill window.

#include "host/books/settingsstore/landedcost.h"

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/screenengine/input.h"
#include "src/inventorytools/landedcostinfomgr.h"
#include "src/inventorytools/landedcostutil.h"
#include "tests/inventorytools/toolstest.h"

using namespace MarkupHelper;

// Tests how the freight of a shipping bill is spread over the inventory items of another bill,
// mostly by working the bill window and then reading its lines, the ledger and the landed_cost
// rows. Enter stores transactions directly, Goods and Shipping build on it, and Spread acts on
// whichever bill window is in front. In an open period a spread changes only that window until
// Save writes the lines and the landed_cost row. A bill dated before the closing date keeps its
// lines; its freight goes into a new adjustment transaction.
struct LandedCost : ToolsTest {
    CAccnt freight;
    CName carrier;

    void SetUp() override {
        constexpr int32_t kIsApplied = 2640;
        ToolsTest::SetUp();
        freight = MakeAccnt("Freight", KxEnumerations::kAccntOtherCurrentAsset);
        carrier = MakeVendor("Swift");
        StockPrefs().SetLandedCost(true);
        PrefGetPrefHandle()->SetWarnOnEdit(false);
        // Spreading needs this account: with an empty one CalculateLandedCost returns false and
        // leaves the bill unchanged. Shipping books to the same account, so a spread moves the
        // amount from here to the goods.
        CLandedCostLauncher::SetPreferredAccount(freight);
        SetOneTimeMessageAsked(kIsApplied);
    }

    struct Line {
        CItem item;
        const char *quantity, *price;
    };
    // Returns the record number, read after the save. Today's date is set before fill runs, so
    // fill may replace it with an older one. Recalculate follows fill, so that the totals cover
    // the lines it added.
    template <class Kind = CBill>
    static uint32_t Enter(const CName& name, const std::function<void(Kind&)>& fill) {
        return ScriptThread::StepFor([&] {
            Kind* made = nullptr;
            Kind::Create(new TXNConfirm, &made);
            const OwnedTransaction owned(made);
            made->SetName(name);
            made->SetDate(GetSystemDate());
            fill(*made);
            made->Recalculate();
            EXPECT_EQ(made->SaveKeepEditing(true), kOk);
            return made->GetRecNum();
        });
    }
    static void AddLines(CTransaction& transaction, const std::vector<Line>& lines) {
        for (const Line& each : lines) {
            // The count before the insertion is the index of the new line, so lines are appended
            // in order. An empty quantity or price is not set at all, which is how a discount gets
            // -10% and no quantity.
            const int32_t row = transaction.GetItemTargetCount();
            transaction.InsertTargetAt(row);
            CItemTarget& line = *transaction.GetItemTarget(row);
            line.SetItem(each.item);
            if (*each.quantity) line.SetQuantity(String2Qnty(each.quantity));
            if (*each.price) line.SetUOMProperUnitPrice(String2Qnty(each.price));
        }
    }
    uint32_t Goods(const std::vector<Line>& lines, const char* number = "", int32_t daysAgo = 0) {
        return Enter<CBill>(timber, [&](CBill& bill) {
            bill.SetDocNum(number);
            bill.SetDate(DateAdd(GetSystemDate(), -daysAgo));
            AddLines(bill, lines);
        });
    }
    // Ten at 10.00 of another currency.
    static uint32_t ForeignGoods(const CItem& item, float rate, int32_t daysAgo = 0) {
        PrefGetPrefHandle()->SetUseMultiCurrency(true);
        CCurrency other;
        // The item's name goes into the currency, its code and the vendor, so calls for different
        // items make separate records; the lamp gives the code XLa.
        other.SetName((std::string("Money for ") + item.GetName()).c_str());
        other.SetCode((std::string("X") + std::string(item.GetName()).substr(0, 2)).c_str());
        EXPECT_TRUE(other.Save());
        const std::string vendor = std::string("Lumen for ") + item.GetName();
        return Enter<CBill>(MakeVendor(vendor, other), [&](CBill& bill) {
            bill.SetDate(DateAdd(GetSystemDate(), -daysAgo));
            // The rate turns the vendor's money into home money: at 1.25 the 100.00 of this bill
            // are 125.00 in the books.
            bill.GetCurrencyHelper()->SetExchangeRate(rate);
            AddLines(bill, {{item, "10", "10"}});
        });
    }
    uint32_t Shipping(const char* amount, const char* number = "") {
        return Enter<CBill>(carrier, [&](CBill& bill) {
            CPurchaseAccntTarget* line = nullptr;
            bill.SetDocNum(number);
            bill.AddPurchaseAccntOnlyTarget(&line);
            line->SetAccnt(freight);
            line->SetAmount(Money(amount));
        });
    }
    // Callers pass a negative quantity for goods that go out. The price of 0 leaves only the cost
    // of the sale to show in the books.
    void Sell(const CItem& item, const char* quantity) {
        Enter<CInvoice>(miller, [&](CInvoice& invoice) { AddLines(invoice, {{item, quantity, "0"}}); });
    }

    void Spread(const char* amount = nullptr) {
        user.Click("Landed Cost");
        // A typed amount spreads a part, while ticking Use takes all that the shipping bill has
        // left. Both work on row 1, so with several shipping bills open the first in the list is
        // used.
        amount ? user.Cell(1, "To Spread", amount) : user.ClickCell(1, "Use");
        user.Click("Spread");
    }
    void SpreadAndSave(uint32_t bill, const char* amount = nullptr) {
        Show(TVIEW_BILL, bill);
        Spread(amount);
        user.Click("Save & Close");
        EXPECT_EQ(user.Message(), "");
    }
    // The cast holds only while a bill window is in front, so a test has to show the bill first.
    static CBill& Shown() {
        return static_cast<CBill&>(*GetFormsLibrary().TEditOfWindow(FrontFormWindow())->transaction);
    }
    // Amounts are stored in units of 1/100000, so dividing by 1000 gives cents: 10.00 reads as
    // 1000. No rows give an empty string.
    static std::string Map() {
        return Rows("SELECT amount / 1000 FROM landed_cost ORDER BY source, shipping");
    }
    // An account without a row among the balances counts as 0.00. Credit balances are negative, as
    // with payables.
    static std::string Of(const CAccnt& account) {
        for (const LedgerBalance& row : GetAllBalances()) {
            if (row.account == account.GetRecNum()) return Money2Str(row.balance).c_str();
        }
        return "0.00";
    }
    // Stock, cost of goods sold, freight.
    std::string Books() const { return Of(stock) + " " + Of(goodsSold) + " " + Of(freight); }
};

// The 10.00 falls on three lines worth 100.00 each and not on the delivery, which is no stock. The
// shares are 3.33, 3.33 and 3.34; the last line takes the cent that rounding leaves.
TEST_F(LandedCost, SharesAreRoundedAndWhatWasSoldIsCostedAnew) {
    const uint32_t bill =
        Goods({{lamp, "10", "10"}, {delivery, "1", "25"}, {cable, "100", "1"}, {drill, "3", "33.33333"}});
    Sell(lamp, "-5");
    Shipping("10.00");
    Show(TVIEW_BILL, bill);
    Spread();
    EXPECT_EQ(Lines(Shown()), "10 Lamp 103.33, 1 Delivery 25.00, 100 Cable 103.33, 3 Drill 103.34");
    EXPECT_STREQ(Shown().GetAccntOnlyTarget(0)->GetMemo().c_str(), "1. Vendor: Swift Allocated Amt: 10.00; ");
    user.Click("Save");
    // Half of the lamps were sold before the spread. Their cost is 103.33 / 2, rounded to 51.67,
    // and with 25.00 of delivery that makes 76.67. Stock keeps 310.00 - 51.67 = 258.33.
    EXPECT_EQ(Books(), "258.33 76.67 0.00");
    EXPECT_EQ(Of(payables), "-335.00");
    EXPECT_EQ(
        Money2Str(LandedCostInfoMgr::GetInstance()->GetRecentLandedCostForItem(lamp.GetRecNum()), kMoneyRate),
        "10.333");

    user.Click("Remove Landed Cost");
    user.Answer("No");
    EXPECT_TRUE(Shown().IsLandedCostCalculated());
    user.Click("Remove Landed Cost");
    user.Answer("Yes");
    // Removing changes only the window at first; the row stays in landed_cost until the bill is
    // saved.
    EXPECT_EQ(Map(), "1000 \n");
    user.Click("Save");
    EXPECT_EQ(Books(), "250.00 75.00 10.00");
    EXPECT_EQ(Map(), "");
    user.ExpectCell(4, "Cost", "33.33333");
}

TEST_F(LandedCost, APartIsSpreadAndTheRestLater) {
    const uint32_t bill = Goods({{lamp, "4", "25"}, {discount, "", "-10%"}}), shipping = Shipping("15");
    Show(TVIEW_BILL, bill);
    user.Click("Landed Cost");
    user.Click("Spread");
    // Spread without a ticked row is refused, and the dialog stays open for the entries that
    // follow.
    Told("Tick at least one");
    user.Cell(1, "To Spread", "15.01");
    Told("no more of a shipping bill");
    user.Cell(1, "To Spread", "10");
    user.Click("Spread");
    user.Click("Save");
    user.Click("Landed Cost");
    user.ExpectCell(1, "Left", "5.00");
    user.ClickCell(1, "Use");
    user.Click("Spread");
    // The last 5.00 is spread but not saved yet. It already counts as used, so nothing is left to
    // offer.
    user.Click("Landed Cost");
    Told("No other bill has anything left");
    user.Click("Save");
    // The discount stays at -10.00 while the lamps rise from 100.00 to 115.00, so freight does not
    // enter its base. The vendor is owed 90.00 and the carrier 15.00, which is the 105.00 on
    // payables.
    EXPECT_EQ(Lines(Shown()), "4 Lamp 115.00, Discount -10.00");
    user.ExpectCell(1, "Expenses", "15.00");
    user.ExpectCell(1, "Original Cost", "25.00");
    user.ExpectCell(1, "Original Amount", "100.00");
    EXPECT_EQ(Of(payables), "-105.00");
    BalType given;
    ASSERT_TRUE(LandedCostInfoMgr::GetInstance()->CacheAllocatedShippingBills());
    EXPECT_TRUE(LandedCostInfoMgr::GetInstance()->GetAllocatedAmountFromCache(int32_t(shipping), given));
    EXPECT_EQ(given, Money("15"));
}

TEST_F(LandedCost, ANewBillTakesItAndARevertDropsIt) {
    Shipping("8");
    Show(TVIEW_BILL);
    user.Type("Vendor", "Ashford Timber");
    user.Click("Landed Cost");
    Told("no inventory items");
    user.Click("Items");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Qty", "2");
    Spread("3");
    user.Click("Save");
    EXPECT_EQ(Books(), "28.00 0.00 5.00");
    // This spreads the remaining 5.00 without saving, so Revert goes back to 28.00, which still
    // holds the saved 3.00. The save after it must not bring the dropped 5.00 into landed_cost.
    Spread();
    user.Click("Revert");
    EXPECT_EQ(Lines(Shown()), "2 Lamp 28.00");
    user.Type("Ref. No.", "7");
    user.Click("Save");
    EXPECT_EQ(Map(), "300 \n");
}

TEST_F(LandedCost, ABadDescriptionChangesNothing) {
    Show(TVIEW_BILL, Goods({{lamp, "4", "25"}}));
    const auto calculate = [](const std::string& second) {
        const std::string text =
            R"({"shipmentBills": [{"id": "", "allocatedAmount": ""}], "inventoryItems": [)"
            R"({"id": 0, "Expense": 10})" +
            second + "]}";
        return ScriptThread::StepFor(
            [&] { return CLandedCostUtil().CalculateLandedCost(&Shown(), text.c_str()); });
    };
    // These are line numbers outside a bill of one line, text in place of a number, a negative
    // expense, one too large for money, a missing expense and broken JSON.
    for (const char* bad :
         {R"(, {"id": 7, "Expense": 1})", R"(, {"id": -1, "Expense": 1})", R"(, {"id": 0, "Expense": "ten"})",
          R"(, {"id": 0, "Expense": -11})", R"(, {"id": 0, "Expense": 1e300})", R"(, {"id": 0})", ", {"})
        EXPECT_FALSE(calculate(bad)) << bad;
    // The same good text fails without an account and works once it is back, so the account alone
    // decides here.
    CLandedCostLauncher::SetPreferredAccount(CAccnt());
    EXPECT_FALSE(calculate(""));
    EXPECT_FALSE(Shown().HasChanged());
    CLandedCostLauncher::SetPreferredAccount(freight);
    EXPECT_TRUE(calculate(""));
    EXPECT_EQ(Lines(Shown()), "4 Lamp 110.00");
}

TEST_F(LandedCost, ItsBillIsGuardedAndACopyHasNone) {
    const uint32_t bill = Goods({{lamp, "4", "25"}, {cable, "100", "1"}});
    Shipping("10");
    SpreadAndSave(bill);
    Show(TVIEW_BILL, bill);
    for (const char* action : {"Void Bill", "Delete Bill"}) {
        user.Click(action);
        Told("select <b>Remove Landed Cost");
    }
    // Delete Line works on the current row, so a cell of item row 1 is entered first.
    ScriptThread::Step([] {
        constexpr int16_t kItems = 344;
        Input::EnterCell(FormWinGetObjRefHandle(FrontFormWindow(), kItems), 1, 0);
    });
    user.Click("Delete Line");
    Told("select <b>Remove Landed Cost");
    user.Click("Copy Bill");
    user.Click("New Bill");
    user.Click("Paste Bill");
    EXPECT_EQ(Lines(Shown()), "4 Lamp 100.00, 100 Cable 100.00");
    user.Click("Save");
    // The first bill holds 210.00 of stock and the pasted copy adds 200.00, without any freight.
    EXPECT_EQ(Books(), "410.00 0.00 0.00");
}

TEST_F(LandedCost, TheShippingBillNamesWhatItWentTo) {
    const uint32_t shipping = Shipping("50");
    // Five bills take 10.00 each and use up the 50.00. The message names three of them and counts
    // the others as (+2 more). It is shown as markup, so the signs in a number have to be escaped,
    // and an empty number reads NA.
    for (const char* number : {"<b>&1", "", "3", "4", "5"})
        SpreadAndSave(Goods({{lamp, "1", "10"}}, number), "10");
    Show(TVIEW_BILL, shipping);
    user.Click("Void Bill");
    for (const char* text :
         {"Ref. no.: &lt;b&gt;&amp;1", "Ref. no.: NA", "(+2 more)", "want to void the transaction now?"})
        EXPECT_THAT(user.Message(), HasSubstr(text));
    user.Answer("No");
    user.Click("Credit");
    // After No the question comes back at the next edit; after Yes the second memo goes in without
    // it.
    Told("want to edit items now?", "No");
    user.Cell(1, "Memo", "By sea");
    Told("want to edit items now?", "Yes");
    user.Cell(1, "Memo", "By air");
    user.Click("Save");
    user.Click("Delete Bill");
    Told("want to delete the transaction now?", "Yes");
    user.Answer("Yes");
    EXPECT_EQ(Map(), "");
    // The five bills keep 50.00 of goods and 50.00 of freight in stock. The 50.00 that the
    // shipping bill had put on the freight account is gone with it, which leaves that account at
    // -50.00.
    EXPECT_EQ(Books(), "100.00 0.00 -50.00");
}

TEST_F(LandedCost, AClosedPeriodGetsAnAdjustmentOfWhatIsLeft) {
    const uint32_t bill = Goods({{lamp, "10", "5"}, {cable, "100", "0.50"}}, "", 30);
    Goods({{lamp, "10", "9"}}, "", 20);
    Sell(lamp, "-16");    // at 7.00; four are left
    Sell(cable, "-101");  // and less than none
    Shipping("40");
    // The closing date is set after the old bills are entered. From here on a spread on one of
    // them has to go through an adjustment.
    PrefGetPrefHandle()->SetCurrentClosingDate(DateAdd(GetSystemDate(), -10));
    ASSERT_EQ(Books(), "27.50 162.50 40.00");
    Show(TVIEW_BILL, bill);
    Spread();
    Told("New transaction created");
    // Each item gets 20.00 of the 40.00. Four of the ten lamps are left, so 8.00 goes to stock:
    // four leave at 20.00 and return at 28.00. No cable is left, so its lines are zero, and the
    // other 32.00 goes to goods sold.
    EXPECT_EQ(Lines(Shown()), "-4 Lamp -20.00, 4 Lamp 28.00, 0 Cable 0.00, 0 Cable 0.00");
    EXPECT_EQ(Books(), "35.50 194.50 0.00");
    // The adjustment adds nothing to payables: 100.00 and 90.00 of goods and 40.00 of freight make
    // the 230.00.
    EXPECT_EQ(Of(payables), "-230.00");
    Audit("the adjustment");

    // The window now shows the adjustment, which takes no freight of its own. Voiding and saving
    // it takes back both its amounts and its landed_cost rows.
    user.Click("Landed Cost");
    Told("this bill has landed cost adjustments");
    user.Click("Void Bill");
    Told("auto-generated", "Yes");
    user.Click("Save");
    EXPECT_EQ(Books(), "27.50 162.50 40.00");
    EXPECT_EQ(Map(), "");
}

// Two rolls are 100 metres, of which 25 are left; the bill came from an order and has landed cost already.
TEST_F(LandedCost, AnAdjustmentCountsBaseUnitsAndLeavesNumbersAndOrdersAlone) {
    StockPrefs().SetUoMFeature(true);
    UseSerialNumbers();
    Enter<CPurchaseOrder>(timber, [&](CPurchaseOrder& order) {
        AddLines(order, {{cable, "100", "1"}, {drill, "2", "50"}});
        order.GetItemTarget(0)->SetUnit(roll);
        // The quantity is set again after the unit and counts metres: 100 show as 2 rolls in the
        // bill. The amount comes last and fixes the line at 100.00.
        order.GetItemTarget(0)->SetQuantity(String2Qnty("100"));
        order.GetItemTarget(0)->SetAmount(Money("100"));
    });
    Shipping("60");
    Show(TVIEW_BILL);
    TakeWhatIsOpen();
    user.Type("Date", DateToString(DateAdd(GetSystemDate(), -30)).c_str());
    user.ExpectCell(1, "Qty", "2");
    ScriptThread::Step([] { Shown().GetItemTarget(1)->SetSerialNumber("D1, D2"); });
    // Both lines are worth 100.00, so each gets 10.00. The 75 metres sold next then cost 1.10
    // each, 82.50 together.
    Spread("20");
    user.Click("Save");
    Sell(cable, "-75");
    ASSERT_EQ(Books(), "137.50 82.50 40.00");
    PrefGetPrefHandle()->SetCurrentClosingDate(DateAdd(GetSystemDate(), -10));
    Spread();
    Told("New transaction created");
    // The cable's share of the 40.00 is 20.00, and a quarter of it, 5.00, belongs to the 25 metres
    // left, written as half a roll. Both drills are still here and carry their full 20.00.
    EXPECT_EQ(Lines(Shown()), "-0.5 Cable -27.50, 0.5 Cable 32.50, -2 Drill -110.00, 2 Drill 130.00");
    EXPECT_EQ(Books(), "162.50 97.50 0.00");
    // The drills go out and in again without a change to D1 and D2. The adjustment's lines add no
    // links either; the two found belong to the bill.
    EXPECT_EQ(Rows("SELECT number, quantity / 100000 FROM number_stock"), "D1 1 \nD2 1 \n");
    EXPECT_EQ(Rows("SELECT count(*) FROM line WHERE linkedLine > 0 AND linkType = 15"), "2 \n");
    // The bill's own lines keep their first 10.00 each. The adjustment's lines carry 5.00 and
    // 20.00, only the part that went into stock.
    EXPECT_EQ(Rows("SELECT landedCost / 1000 FROM line WHERE item AND landedCost ORDER BY id"),
              "1000 \n1000 \n500 \n2000 \n");
}

TEST_F(LandedCost, AClosedBillOfGoodsReceivedApartIsAdjustedToo) {
    StockPrefs().SetEnhancedInventoryReceiving(true);
    Store<CItemReceipt>(lamp, "10");
    Sell(lamp, "-4");
    Shipping("30");
    Show(TVIEW_BILL);
    TakeWhatIsOpen();
    user.Type("Date", DateToString(DateAdd(GetSystemDate(), -30)).c_str());
    user.Click("Save");
    // This has to follow the save, as the bill itself is dated 30 days back.
    PrefGetPrefHandle()->SetCurrentClosingDate(DateAdd(GetSystemDate(), -10));
    Spread();
    Told("New transaction created");
    // Ten lamps came in for 200.00 on the receipt and six are left, so 18.00 of the 30.00 goes to
    // stock and 12.00 to goods sold. Saving again with a new memo must not count the freight
    // twice.
    EXPECT_EQ(Books(), "138.00 92.00 0.00");
    user.Type("Memo", "Freight of last month");
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Books(), "138.00 92.00 0.00");
    Show(TVIEW_ITEMRECEIPT);
    user.Type("Vendor", "Ashford Timber");
    EXPECT_EQ(user.Message(), "") << "no goods are awaited for it";
}

TEST_F(LandedCost, NoButtonTakesItsLinesApart) {
    const uint32_t bill = Goods({{lamp, "4", "25"}});
    Shipping("10");
    SpreadAndSave(bill);
    Show(TVIEW_BILL, bill);
    for (const char* button : {"Credit", "Bill Received", "Clear Splits"}) {
        SCOPED_TRACE(button);
        user.Click(button);
        // The fragment fits both "Landed" and "landed", since the buttons need not give the same
        // message.
        Told("anded");
        EXPECT_FALSE(Shown().HasChanged());
    }
}

TEST_F(LandedCost, AShippingBillIsNotLoweredUnwarned) {
    const uint32_t bill = Goods({{lamp, "4", "25"}}), shipping = Shipping("10");
    SpreadAndSave(bill);
    Show(TVIEW_BILL, shipping);
    user.Click("Bill Received");
    Told("used to calculate landed cost", "No");
    user.Click("Clear Splits");
    Told("used to calculate landed cost", "No");
    // All 10.00 was spread, so the bill can't go down to 4.00, and Save refuses it.
    user.Type("Amount Due", "4");
    user.Click("Save");
    Told("More of this bill was spread");
    EXPECT_EQ(Books(), "110.00 0.00 0.00");
}

TEST_F(LandedCost, ABillThatAnotherUserHoldsIsLeftAlone) {
    const uint32_t bill = Goods({{lamp, "4", "25"}});
    Shipping("10");
    // Only 4.00 is used, so 6.00 is left and the second spread has something to try.
    SpreadAndSave(bill, "4");
    Show(TVIEW_BILL, bill);
    OtherProgram other(PathOf("books.brn"));
    // From here on the other program has the bill in edit. Both the spread and the removal stop
    // with the name it reports, and the 4.00 stays.
    ASSERT_EQ(other.Ask("edit " + std::to_string(bill)), "done");
    Spread();
    Told(other.Ask("name").c_str());
    user.Click("Remove Landed Cost");
    user.Answer("Yes");
    Told(other.Ask("name").c_str());
    EXPECT_EQ(Lines(Shown()), "4 Lamp 104.00");
}

TEST_F(LandedCost, TheMapAddsToAPairAndDropsTheRowsOfABill) {
    LandedCostInfoMgr& map = *LandedCostInfoMgr::GetInstance();
    // A second amount for the same pair adds to its row: 10.00 and 2.50 give 1250 cents. Another
    // bill gets a row of its own.
    EXPECT_TRUE(map.SaveToLandedCostMap({1, 9, Money("10")}));
    EXPECT_TRUE(map.SaveToLandedCostMap({1, 9, Money("2.5")}));
    EXPECT_TRUE(map.SaveToLandedCostMap({2, 9, Money("1")}));
    EXPECT_EQ(Map(), "1250 \n100 \n");
    EXPECT_TRUE(map.RemoveFromLandedCostMap(1));
    // A temporary trigger belongs to this connection alone. It makes the insertion fail, so the
    // save has to return false and leave the other row as it was.
    Sql("CREATE TEMP TRIGGER full BEFORE INSERT ON landed_cost BEGIN SELECT RAISE(ABORT, 'full'); END").Run();
    EXPECT_FALSE(map.SaveToLandedCostMap({3, 9, Money("1")}));
    EXPECT_EQ(Map(), "100 \n");
}

TEST_F(LandedCost, AForeignBillTakesItAtItsRate) {
    StockPrefs().SetMarkupCostChange(kChangeAsk);
    const uint32_t bill = ForeignGoods(lamp, 1.25f);
    Shipping("25");
    Show(TVIEW_BILL, bill);
    // At 1.25 the 25.00 of freight are 20.00 of the vendor's money, so the line shows 120.00 and
    // the books take 150.00. The lamp's cost becomes 15.00, and its price follows at the same
    // markup.
    Spread();
    user.Click("303");
    user.Click("306");
    user.Click("OK");
    EXPECT_EQ(Lines(Shown()), "10 Lamp 120.00");
    user.Click("Save");
    EXPECT_EQ(CostAndPrice(lamp), "15.00 30.00");
    EXPECT_EQ(Books(), "150.00 0.00 0.00");
    const DateType32 yesterday = DateAdd(GetSystemDate(), -1);
    ScriptThread::Step([&] {
        // With this rate the 120.00 would be worth 180.00. A new date alone must keep the rate
        // that the bill was saved with.
        EXPECT_TRUE(
            KeepExchangeRate(Shown().GetCurrencyHelper()->GetCurrency().GetRecNum(), yesterday, 1.5f));
    });
    user.Type("Date", DateToString(yesterday).c_str());
    user.Click("Save");
    EXPECT_EQ(user.Message(), "");
    EXPECT_FALSE(Shown().HasChanged());
    EXPECT_EQ(Books(), "150.00 0.00 0.00") << "the day's rate would cost the goods anew";
    user.Type("Ref. No.", "7");
    ScriptThread::Step([] { Shown().GetCurrencyHelper()->SetExchangeRate(2); });
    user.Answer("OK");
    user.Click("Save");
    Told("exchange rate have changed");
}

// 10.02 are 7.31 of the vendor's, and those would be 10.01. Three of the ten drills are sold: 3.00 are
// theirs.
TEST_F(LandedCost, NoRateLeavesACentOnTheAccountOrOnPayables) {
    const uint32_t open = ForeignGoods(lamp, 1.37f), closed = ForeignGoods(drill, 1.37f, 30);
    Sell(drill, "-3");
    Shipping("10.02");
    Shipping("10.02");
    SpreadAndSave(open);
    // Two bills of 137.00, less 41.10 for three drills, plus the full 10.02 make 242.92. The
    // second 10.02 still waits on the freight account.
    EXPECT_EQ(Books(), "242.92 41.10 10.02");
    PrefGetPrefHandle()->SetCurrentClosingDate(DateAdd(GetSystemDate(), -10));
    Show(TVIEW_BILL, closed);
    Spread();
    Told("New transaction created");
    // The seven drills left take 7.02 and the sold ones 3.00, so the freight account ends at zero.
    // The query below still finds just the two bills of 137.00.
    EXPECT_EQ(Books(), "249.94 44.10 0.00");
    EXPECT_EQ(Rows("SELECT -sum(amount) / 1000 FROM line WHERE place = 0 AND foreignAmount <> amount"),
              "27400 \n");
    EXPECT_EQ(Shown().GetHomeAmount(), Money("0"));
}

TEST_F(LandedCost, GoodsThatWereReceivedApartRiseToo) {
    StockPrefs().SetEnhancedInventoryReceiving(true);
    Store<CItemReceipt>(lamp, "10");
    Sell(lamp, "-4");
    Shipping("30");
    Show(TVIEW_BILL);
    TakeWhatIsOpen();
    Spread();
    user.Click("Save");
    EXPECT_EQ(Books(), "138.00 92.00 0.00");
    EXPECT_EQ(StockOn(lamp.GetRecNum(), GetSystemDate()).value, Money("138"));
    // Though entered last, this sale is dated before the others and leaves one lamp, so the costs
    // of all the sales are worked out anew.
    const uint32_t late = Enter<CInvoice>(miller, [&](CInvoice& invoice) {
        invoice.SetDate(DateAdd(GetSystemDate(), -1));
        AddLines(invoice, {{lamp, "-5", "30"}});
    });
    EXPECT_EQ(Books(), "23.00 207.00 0.00");  // the last one, with its sixth of 18.00
    ScriptThread::Step([late] {
        TransTag trans, *read = &trans;
        // Delete runs only if the read worked. Six lamps are then left again, and without freight
        // they are worth 120.00.
        EXPECT_TRUE(TransTag::ReadTrans(late, &read) && trans.Delete(nullptr));
    });
    user.Click("Remove Landed Cost");
    user.Answer("Yes");
    user.Click("Save");
    EXPECT_EQ(Books(), "120.00 80.00 30.00");
}

TEST_F(LandedCost, TheTaxOfABillStays) {
    Settings("[UTM]\nUTM_AllowTaxOnPurchases=true\n");
    PrefsTag& prefs = *PrefGetPrefHandle();
    prefs.SetSalesTaxEnabled(true);
    SalesPrefs().SetDefaultSalesTaxItem(MakeTax("VAT", "10%"));
    Change(lamp, [&](CItem& item) { item.SetSalesTaxCode(SalesPrefs().GetDefaultTaxableCode()); });
    Change(cable, [&](CItem& item) { item.SetSalesTaxCode(SalesPrefs().GetDefaultNontaxableCode()); });
    const std::vector<Line> lines{{CItem(lamp.GetRecNum()), "4", "25"},
                                  {CItem(cable.GetRecNum()), "100", "1"}};
    const uint32_t open = Goods(lines), closed = Goods(lines, "", 30);
    Shipping("50");
    SpreadAndSave(open, "20");
    prefs.SetCurrentClosingDate(DateAdd(GetSystemDate(), -10));
    Show(TVIEW_BILL, closed);
    Spread();
    Told("New transaction created");
    // Stock holds 400.00 of goods and 50.00 of freight. Payables add 10.00 of tax for each bill,
    // still 10% of the lamps' 100.00 and not of the raised line.
    EXPECT_EQ(Books(), "450.00 0.00 0.00");
    EXPECT_EQ(Of(payables), "-470.00");
    unsetenv("BRENNICK_REMOTE");
}

// --- The items follow ---

TEST_F(LandedCost, CostsAndPricesFollowOnceUnlessTheyNeverDo) {
    StockPrefs().SetMarkupCostChange(kChangeAsk);
    Change(lamp, [](CItem& item) {
        item.SetUnitCost(String2Qnty("25"));
        item.SetSalesPrice(Money("30"));
    });
    Change(cable, &NeverFollowPurchases);
    Shipping("60");
    Show(TVIEW_BILL, Goods({{lamp, "4", "25"}, {lamp, "4", "25"}, {cable, "100", "1"}}));
    Spread("36");
    // Two lines of the lamp count as one item, and the cable is left out because it never follows.
    // Each line gets 12.00, so a lamp costs 112.00 / 4 = 28.00 and, at its markup of 20%, sells
    // for 33.60.
    user.Expect("316", "(1) Items cost changed");
    EXPECT_THROW(user.Click("306"), User::Error);
    user.Click("303");
    user.Click("306");
    user.Click("OK");
    EXPECT_EQ(CostAndPrice(lamp), "25.00 30.00") << "the bill may still be reverted";
    user.Click("Save");
    EXPECT_EQ(CostAndPrice(lamp) + ", " + CostAndPrice(cable), "28.00 33.60, 0.45 0.90");

    // The remaining 24.00 raises a lamp on the bill to 120.00 / 4 = 30.00, but after the click on
    // 318 the item keeps its 28.00 and 33.60.
    Spread();
    user.Click("303");
    user.Click("318");
    user.Click("OK");
    user.Click("Save");
    EXPECT_EQ(CostAndPrice(lamp), "28.00 33.60");
    EXPECT_EQ(CItem(lamp.GetRecNum()).GetMarkupAction(), 223);
}

// Freight of 50.00 makes ten lamps 5.00 dearer, and each of two rolls 25.00, which is 0.50 a metre.
TEST_F(LandedCost, ATypedCostReachesItsItemAlsoWithFreightOnTop) {
    StockPrefs().SetMarkupCostChange(kChangeAlways);
    StockPrefs().SetMarkupPriceChange(kChangeAlways);
    StockPrefs().SetUoMFeature(2);
    // The items start with a markup of 50%, which is kept: 25.00 gives 37.50 and 35.00 gives
    // 52.50. A roll has 50 metres, so 100.00 a roll is 2.00 a metre. Where OK is the only click,
    // the freight stays out of the item's cost.
    const struct {
        CItem item;
        const char *quantity, *cost;
        std::vector<const char*> clicks;  // may the freight go into the list, too?
        const char* costAndPrice;
    } cases[] = {{lamp, "10", "25", {"OK"}, "25.00 37.50"},
                 {lamp, "10", "30", {"303", "306", "OK"}, "35.00 52.50"},
                 {cable, "2", "100", {"OK"}, "2.00 3.00"}};
    for (const CItem& item : {lamp, cable}) {
        Change(item, [&](CItem& changed) {
            changed.SetUnitCost(String2Qnty(item == lamp ? "20" : "1"));
            changed.SetSalesPrice(String2Qnty(item == lamp ? "30" : "1.50"));
        });
    }
    for (const auto& one : cases) {
        SCOPED_TRACE(one.costAndPrice);
        Shipping("50");
        Show(TVIEW_BILL);
        user.Type("Vendor", "Ashford Timber");
        user.Click("Items");
        user.Cell(1, "Item", one.item.GetName());
        // The unit comes before the quantity and the cost, so that both are entered per roll.
        if (one.item == cable) user.Cell(1, "U/M", "roll");
        user.Cell(1, "Qty", one.quantity);
        user.Cell(1, "Cost", one.cost);
        Spread();
        for (const char* click : one.clicks) user.Click(click);
        user.Click("Save & Close");
        EXPECT_EQ(CostAndPrice(one.item), one.costAndPrice);
    }
}

// --- Other programs ---

constexpr char kSpreadsOne[] = "click \"Landed Cost\"\ncell 1 \"To Spread\" 1\nclick Spread\n";

TEST_F(LandedCost, TheLaterOfTwoProgramsIsRefused) {
    const uint32_t mine = Goods({{lamp, "1", "10"}}, "A");
    Goods({{lamp, "1", "10"}}, "B");
    Shipping("60");
    Show(TVIEW_BILL, mine);
    Spread();
    // Starting from -1, the status is 0 only if the other program ended well. Waiting for it puts
    // its save between the spread and the save of this window.
    int status = -1;
    waitpid(StartPlaying(std::string("open bill B\n") + kSpreadsOne + "answer OK\nclick \"Save & Close\"\n"),
            &status, 0);
    ASSERT_EQ(status, 0);
    // This window counts on 60.00, but the other program has left 59.00. Save refuses, and the
    // spread has to be removed and made again to take what is there.
    user.Click("Save");
    Told("no longer has as much left");
    user.Click("Remove Landed Cost");
    user.Answer("Yes");
    Spread();
    user.Click("Save");
    EXPECT_EQ(Map(), "5900 \n100 \n");
}

TEST_F(LandedCost, AKillLeavesABillAndItsRowsTogether) {
    Shipping("100");
    std::string script;
    for (int n = 0; n < 40; ++n) {
        Goods({{lamp, "1", "10"}}, std::to_string(n).c_str());
        script += "open bill " + std::to_string(n) + "\n" + kSpreadsOne + (n ? "" : "answer OK\n") +
                  "click \"Save & Close\"\n";
    }
    // The loop waits for 20 characters, which are four rows of "100" with a space and a line
    // break, and fails if the program ends earlier. The kill thus comes after some bills are
    // saved.
    const pid_t other = StartPlaying(script);
    while (Map().size() < 20) ASSERT_EQ(waitpid(other, nullptr, WNOHANG), 0);
    Kill(other);
    // Each bill has one item line, so the two lists agree only if line and row were stored
    // together or not at all.
    EXPECT_EQ(Rows("SELECT source, amount FROM landed_cost ORDER BY 1"),
              Rows("SELECT master, landedCost FROM line WHERE item AND landedCost ORDER BY 1"));
}

// The company file refuses the row after the lines were written.
TEST_F(LandedCost, ARefusedRowTakesTheBillBack) {
    Shipping("10");
    Show(TVIEW_BILL, Goods({{lamp, "1", "10"}}));
    Spread();
    // Only the insertion into landed_cost fails. The raised line has to go back with it: stock
    // stays at 10.00 and the freight on its account.
    ScriptThread::Step([] {
        Sql("CREATE TEMP TRIGGER full BEFORE INSERT ON landed_cost BEGIN SELECT RAISE(ABORT, 'full'); END")
            .Run();
    });
    user.Click("Save");
    user.Answer("OK");
    EXPECT_EQ(Books(), "10.00 0.00 10.00");
}
