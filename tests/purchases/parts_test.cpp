// Orders that come, and are invoiced, in parts: all of them together cost what was ordered, whatever the unit
// in which each was counted. Amounts are worked out by hand.

#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/documents/templatedesigns/transactioncontent.h"
#include "src/framework/transactionform.h"
#include "tests/purchases/purchasestest.h"
#include "tests/support/sale.h"

namespace {

// Lets the same tests run for sales and for purchases. The column called ordered belongs to the
// order, and taken to the invoice or bill made from it; their titles differ between the sides.
struct Side {
    const char* title;
    TViewType order;
    const char *name, *who, *ordered, *taken;  // fields and columns
};
constexpr Side kSales{"Sold", TVIEW_SALESORDER, "Customer:Job", "Miller", "Ordered", "Quantity"},
    kPurchases{"Bought", TVIEW_PURCHORD, "Vendor", "Ashford Timber", "Quantity", "Qty"};

// An empty text leaves the cell untouched. What stands is compared with Line() before the part is
// saved.
struct Part {
    const char *taken, *unit;  // nothing: what is offered
    const char* stands;
};
// The amount is for the whole number ordered, not for one unit.
struct Case {
    const char *ordered, *unit, *amount;
    std::vector<Part> parts;
};

struct PartsTest : PurchasesTest, testing::WithParamInterface<Side> {
    // Refers to the parameter of the running test, which the framework keeps for as long as the
    // test lasts.
    const Side& side = GetParam();

    void SetUp() override {
        PurchasesTest::SetUp();
        StockPrefs().SetUoMFeature(2);
        SalesPrefs().SetSalesOrderEnableFlag(true);
        CUnit count;
        // The set must be saved before its units, as each of them stores the set's record number.
        // A box is 6 pieces and a gross 144, so 100 gross are 14,400 pieces.
        count.SetName("Count");
        ASSERT_TRUE(count.Save());
        for (const auto& [name, pieces] : {std::pair("piece", "1"), {"box", "6"}, {"gross", "144"}}) {
            CUnit unit;
            unit.SetName(name);
            unit.SetParentRecNum(count.GetRecNum());
            unit.SetBaseUnits(String2Qnty(pieces));
            ASSERT_TRUE(unit.Save());
        }
        for (CItem* item : {&delivery, &lamp}) {
            ASSERT_TRUE(item->AcquireWriteLock(nullptr));
            item->SetUnitSet(count);
            ASSERT_TRUE(item->Save());
        }
    }

    // Hides the Order() of the base class. The amount is typed last because a change of the number
    // or unit works it out again.
    uint32_t Order(const Case& each, const char* item = "Delivery") {
        Show(side.order);
        user.Type(side.name, side.who);
        user.Cell(1, "Item", item);
        user.Cell(1, "U/M", each.unit);
        user.Cell(1, side.ordered, each.ordered);
        user.Cell(1, "Amount", each.amount);
        const uint32_t order = Save();
        user.Close();
        return order;
    }
    // A new invoice or bill has what is left.
    void TakeRest(uint32_t order) {
        // A bill takes whatever is open and doesn't look at the number given, so no other order
        // may be open at this point. An invoice is made from the order's own window.
        if (side.order == TVIEW_PURCHORD) {
            Show(TVIEW_BILL);
            return TakeWhatIsOpen();
        }
        Show(side.order, order);
        user.Click("kxw:createinv");
        user.Click("OK");
    }
    std::string Line() {
        return user.CellText(1, side.taken) + " " + user.CellText(1, "U/M") + " " +
               user.CellText(1, "Amount");
    }
    // Drops the sign, so that invoices and bills can be compared with the same texts.
    static std::string Total() {
        return Money2Str(BalAbs(FrontForm()->GetTransaction()->GetAmount())).c_str();
    }
    // Deletes through the transaction itself and not through a window. It must first be found
    // editable, and is given back with Destroy afterwards.
    static void Delete(uint32_t recNum) {
        ScriptThread::Step([=] {
            CTransaction* part = nullptr;
            EXPECT_EQ(CTransaction::Create(recNum, new TXNConfirm, &part), kOk);
            EXPECT_EQ(part->CheckEditable(nullptr), kOk);
            EXPECT_EQ(part->Delete(nullptr), kOk);
            part->Destroy();
        });
    }
    // Takes the parts one after the other, checks and saves each, and then disturbs it and puts it
    // back. In the end the first part is deleted and taken once more. With 1000.00 for 3 pieces,
    // the others keep 333.33 and 333.34, so the new part must again cost 333.33.
    void PlayParts(const Case& each) {
        const uint32_t order = Order(each);
        uint32_t first = 0;
        std::string ofFirst;
        for (const Part& part : each.parts) {
            SCOPED_TRACE(part.stands);
            TakeRest(order);
            if (*part.unit) user.Cell(1, "U/M", part.unit);
            if (*part.taken) user.Cell(1, side.taken, part.taken);
            EXPECT_EQ(Line(), part.stands);
            const std::string total = Total();
            const uint32_t recNum = Save();
            // Must come before the next line, which makes first nonzero; the other way round
            // ofFirst would stay empty.
            if (!first) ofFirst = total;
            if (!first) first = recNum;

            // Second thoughts, and back.
            const std::string count = user.CellText(1, side.taken);
            // Going to another number and back must bring the same cents again, including the odd
            // one that a last part carries.
            user.Cell(1, side.taken, "0.5");
            user.Cell(1, side.taken, count.c_str());
            EXPECT_EQ(Line() + " " + Total(), part.stands + (" " + total));
            // The part is saved by now, so Revert has to return to it from another unit.
            user.Cell(1, "U/M", "gross");
            user.Click("Revert");
            EXPECT_EQ(Line() + " " + Total(), part.stands + (" " + total));
            user.Close();
        }
        // The others stay as they are, so what is left of the order is what the first has cost.
        Delete(first);
        TakeRest(order);
        EXPECT_EQ(Total(), ofFirst);
        Save();
        user.Close();
    }
};

// Parts are rounded so that the sum is right at every step. For 7 pieces at 1000.00, one costs
// 142.86; three would cost 428.57, so the next two cost 285.71; four would cost 571.43, so the
// next one costs 142.86; the last three get the remaining 428.57.
const Case kCases[] = {
    {"3",
     "piece",
     "1000",
     {{"1", "", "1 piece 333.33"}, {"1", "", "1 piece 333.33"}, {"", "", "1 piece 333.34"}}},
    {"1",
     "box",
     "100",
     {{"2", "piece", "2 piece 33.33"}, {"2", "", "2 piece 33.33"}, {"", "", "2 piece 33.34"}}},
    {"2", "box", "200", {{"5", "piece", "5 piece 83.33"}, {"", "", "7 piece 116.67"}}},
    {"100", "gross", "1000", {{"14400", "piece", "14,400 piece 1,000.00"}}},
    {"100",
     "gross",
     "1000",
     {{"5000", "piece", "5,000 piece 347.22"},
      {"5000", "piece", "5,000 piece 347.22"},
      {"", "", "4,400 piece 305.56"}}},
    {"7",
     "piece",
     "1000",
     {{"1", "", "1 piece 142.86"},
      {"2", "", "2 piece 285.71"},
      {"1", "", "1 piece 142.86"},
      {"", "", "3 piece 428.57"}}},
};

TEST_P(PartsTest, TogetherCostWhatWasOrdered) {
    for (const Case& each : kCases) {
        SCOPED_TRACE(std::string(each.ordered) + " " + each.unit + " for " + each.amount);
        PlayParts(each);
        // Stops here because an order left open by a failed case would be brought into the bills
        // of the next.
        if (HasFailure()) return;
    }
}

// Beside orders: what somebody typed holds for any number and unit, and comes back with them.
TEST_P(PartsTest, KeepWhatSomebodyTyped) {
    // 0.10 for 30 pieces makes 10.00 for 3,000, and 1,440.00 for 3,000 gross, which are 432,000
    // pieces. Then 1000.00 for 14,400 is typed: 7 pieces show 0.49, yet going back gives 1,000.00
    // and not the 1,008.00 that 0.49 would lead to. So the typed pair is what counts, not the
    // rounded amount shown last.
    const struct {
        const char *column, *text, *stands;
    } kSteps[] = {
        {"Amount", "0.10", "30 piece 0.10"},         {side.taken, "3000", "3,000 piece 10.00"},
        {"U/M", "gross", "3,000 gross 1,440.00"},    {"U/M", "piece", "3,000 piece 10.00"},
        {side.taken, "14400", "14,400 piece 48.00"}, {"Amount", "1000", "14,400 piece 1,000.00"},
        {side.taken, "7", "7 piece 0.49"},           {"Item", "Lamp", "7 piece "},
        {"Item", "Delivery", "7 piece 0.49"},        {side.taken, "14400", "14,400 piece 1,000.00"},
    };
    Show(side.order == TVIEW_PURCHORD ? TVIEW_BILL : TVIEW_INVOICE);
    user.Type(side.name, side.who);
    if (side.order == TVIEW_PURCHORD) user.Click("Items");
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, side.taken, "30");
    for (const auto& [column, text, stands] : kSteps) {
        SCOPED_TRACE(std::string(column) + " " + text);
        user.Cell(1, column, text);
        // Compares the beginning alone, since the step to Lamp leaves open what amount that item
        // brings.
        EXPECT_THAT(Line(), testing::StartsWith(stands));
    }
    Save();
    // The same after saving: the typed amount still comes back once another number has been in
    // between.
    for (const char* count : {"100", "14400"}) user.Cell(1, side.taken, count);
    EXPECT_EQ(Line(), "14,400 piece 1,000.00");
    user.Close();
}

// A type of its own, so that these tests can be run for sales alone: they read the pick list of a
// sales order.
struct PickedPartsTest : PartsTest {};

TEST_P(PickedPartsTest, AreCountedOneByOneWhereABoxIsBroken) {
    // Loads the order by its number at each call and so sees what the invoice has changed in it.
    const auto pickList = [](uint32_t order) {
        Sale<CSalesOrder> stored(order);
        std::string cells;
        const FormContent list = ContentOf(*stored.trans, *stored->GetFormStyle(), kPrintPickList);
        for (const FormContent::Line& line : list.lines) {
            for (const QString& cell : line.cells) cells += cell.toStdString() + "|";
        }
        return cells;
    };
    const uint32_t order = Order({"2", "box", "200", {}}, "Lamp");
    EXPECT_EQ(pickList(order), "Lamp|Lamp|2|box|||");
    TakeRest(order);
    user.Cell(1, "U/M", "piece");
    user.Cell(1, "Quantity", "5");
    Save();
    user.Close();
    // 2 boxes are 12 pieces and 5 were taken. The 7 that are left don't fill whole boxes, so they
    // are listed as pieces.
    EXPECT_EQ(pickList(order), "Lamp|Lamp|7|piece|||");
}

// Runs for purchases alone, as its test needs a posted purchase in the front window.
struct SplitPartsTest : PartsTest {};

// Numbers, and goods that came with several receipts, take lines of their own.
TEST_P(SplitPartsTest, CostTogetherWhatWasOrdered) {
    TakeRest(Order({"3", "piece", "1000", {}}));
    ScriptThread::Step([] {
        auto& bill = dynamic_cast<CPostedPurchase&>(*FrontForm()->GetTransaction());
        for (const char* left : {"2", "1"}) {
            EXPECT_EQ(bill.SplitItemLine(0, BalType_ONE_QUANTITY), kOk);
            bill.GetItemTarget(0)->SetQuantity(String2Qnty(left));
        }
        EXPECT_EQ(Lines(bill), "1 Delivery 333.34, 1 Delivery 333.33, 1 Delivery 333.33");
    });
}

INSTANTIATE_TEST_SUITE_P(Orders, SplitPartsTest, testing::Values(kPurchases));
INSTANTIATE_TEST_SUITE_P(Orders, PickedPartsTest, testing::Values(kSales));
// Names the runs Sold and Bought, so a failure tells its side.
INSTANTIATE_TEST_SUITE_P(Orders, PartsTest, testing::Values(kSales, kPurchases),
                         [](const auto& side) { return side.param.title; });

}  // namespace
