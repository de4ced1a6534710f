// Serial and lot numbers as one enters them on any transaction: as many as there are units, none of them
// twice, none in stock already that comes in, and none missing there that goes out.

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/inventorytransfer.h"
#include "src/framework/transactionform.h"
#include "tests/framework/itemlinestest.h"

namespace {

// Tests compare these texts whole with what Leave gives back, so a changed full stop in a message
// is enough to fail them.
constexpr const char* kTooFew = "There are fewer serial numbers than units. Enter a number for each unit.";
constexpr const char* kTooMany =
    "There are more serial numbers than units. Remove some, or raise the quantity.";
constexpr const char* kMissing =
    "Serial Numbers Missing: This item needs serial numbers. Enter one for each unit.";
constexpr const char* kTwice = "These serial numbers are entered more than once:";
constexpr const char* kThereAlready = "These serial numbers are in stock already:";
constexpr const char* kNotThere = "These serial numbers aren't in stock:";

// Turns the three warnings on for each test, so that one that wants silence switches off just the
// warning it is about.
struct FormNumbersTest : ItemLinesTest {
    void SetUp() override {
        ItemLinesTest::SetUp();
        NumberPrefs().SetSerialNumberBlankWarn(true);
        NumberPrefs().SetSerialNumberDuplicateWarn(true);
        NumberPrefs().SetSerialNumberNotExistWarn(true);
    }
    // Fills a row and moves off it; the result is the message that leaving brought, or an empty
    // string if the line was accepted.
    std::string EnterAndLeave(int row, const char* item, const char* quantity, const char* numbers) {
        Enter(row, item, quantity, numbers);
        return Leave(row);
    }
    // Records a transaction of one line without a window, to give the forms some stock to check
    // against. Goods that go out carry a negative quantity here, as in "-1" for an invoice, while
    // a window takes the plain number. The record number that comes back opens it again through
    // OpenItems.
    uint32_t Store(TViewType view, const CItem& item, const char* quantity, const char* numbers,
                   const CSite& site = CSite()) {
        return Save(view, 1, {{item, quantity, ""}}, [=](CItemTarget& line) {
            line.SetSite(site);
            line.SetSerialNumber(numbers);
        });
    }
};

TEST_F(FormNumbersTest, ThereAreAsManyNumbersAsUnits) {
    UseSerialNumbers();
    Store(TVIEW_BILL, drill, "5", "1 2 3 4 5");
    for (TViewType view : {TVIEW_INVOICE, TVIEW_SALESORDER, TVIEW_BILLREFUND}) {
        OpenItems(view);
        EXPECT_EQ(EnterAndLeave(1, "Drill", "4", "1, 2, 3"), kTooFew);
        // Blanks part numbers as well as commas do: with commas alone, "3 4 5" would be one
        // number. So five numbers stand against four units.
        user.Cell(1, NumbersColumn(), " 1,2,, 3 4 5,");
        EXPECT_EQ(Leave(1), kTooMany);
        user.Cell(1, QuantityColumn(), "5");
        user.Cell(1, NumbersColumn(), "1,2,3,4,5");
        EXPECT_EQ(Leave(1), "");
        Drop();
    }
    NumberPrefs().SetSerialNumberBlankWarn(false);  // then only too many are told
    OpenItems(TVIEW_BILL);
    EXPECT_EQ(EnterAndLeave(1, "Drill", "2", "A"), "");
    user.Cell(1, NumbersColumn(), "A,B,C");
    EXPECT_EQ(Leave(1), kTooMany);
}

TEST_F(FormNumbersTest, WhoHasToGiveNumbersDoesntLeaveTheLineWithoutThem) {
    UseSerialNumbers();
    NumberPrefs().SetSerialLotNumbersMandatory(true);
    ScriptThread::Step([this] {
        drill.SetIsSerialLotNumberMandatory(true);
        EXPECT_TRUE(drill.Save());
    });
    OpenItems(TVIEW_ITEMRECEIPT);
    EXPECT_EQ(EnterAndLeave(1, "Drill", "2", ""), kMissing);
    EXPECT_EQ(Leave(1), kMissing);
    user.Cell(1, NumbersColumn(), "A");
    EXPECT_EQ(Leave(1),
              "Serial Numbers Don't Match: The number of serial numbers has to match the quantity.");
    user.Cell(1, NumbersColumn(), "A,a");
    // Two numbers for two units, so the count is right; but case doesn't tell numbers apart, and A
    // and a are one number entered twice.
    EXPECT_EQ(Leave(1), "Serial Numbers Already Used: " + std::string(kTwice) + "\nA");
    user.Cell(1, NumbersColumn(), "A,B");
    EXPECT_EQ(Leave(1), "");
    Drop();
    OpenItems(TVIEW_BILL);  // a bill may do without
    EXPECT_EQ(EnterAndLeave(1, "Drill", "2", ""), kTooFew);
    user.Cell(2, "Item", "Lamp");
    user.ExpectCell(2, "Item", "Lamp");
}

TEST_F(FormNumbersTest, NoNumberStandsOnTwoLinesOfTheSamePlace) {
    UseSerialNumbers();
    OpenItems(TVIEW_BILL);
    EXPECT_EQ(EnterAndLeave(1, "Drill", "1", "S1"), "");
    // Another item may bear the same number: the lines of one item are compared with each other.
    EXPECT_EQ(EnterAndLeave(2, "Paint", "1", "S1"), "");
    EXPECT_EQ(EnterAndLeave(3, "Drill", "2", "S2, s1"), std::string(kTwice) + "\nS1");
    user.Cell(1, NumbersColumn(), "S3");
    EXPECT_EQ(Leave(1), "");
    UseSites();
    // Row 3 holds S2 too, but hasn't been put at the Store yet, so the two lines don't clash until
    // it gets that site as well.
    user.Cell(1, "Site", "Store");
    user.Cell(1, NumbersColumn(), "S2");
    EXPECT_EQ(Leave(1), "");
    user.Cell(3, "Site", "Store");
    user.Cell(3, NumbersColumn(), "S2,S4");
    EXPECT_EQ(Leave(3), std::string(kTwice) + "\nS2");
    Drop();

    OpenItems(TVIEW_INVOICE);
    const std::string twelve = "1 2 3 4 5 6 7 8 9 a b c";
    StockPrefs().SetMultiSite(false);
    // Twelve numbers entered twice make 24, as many as units, so the count raises nothing. None
    // was received in this test either, yet only the doubles are told. The list stops after ten,
    // which leaves b and c to the closing words.
    EXPECT_EQ(EnterAndLeave(1, "Drill", "24", (twelve + " " + twelve).c_str()),
              std::string(kTwice) + "\n1\n2\n3\n4\n5\n6\n7\n8\n9\na\nand more.");
}

TEST_F(FormNumbersTest, WhatComesInIsNotThereYet) {
    UseSerialNumbers();
    // The drill stands on the second line behind a lamp, so that deleting the lamp can later move
    // it to the first.
    const uint32_t first =
        Save(TVIEW_BILL, 1, {{lamp, "1", ""}, {drill, "1", ""}}, [this](CItemTarget& line) {
            if (line.GetItem() == drill) line.SetSerialNumber("S1");
        });
    Store(TVIEW_BILL, drill, "2", "S2, S3");
    Store(TVIEW_INVOICE, drill, "-1", "S3");
    for (TViewType view : {TVIEW_BILL, TVIEW_ITEMRECEIPT, TVIEW_CHECK, TVIEW_CCARD}) {
        OpenItems(view);
        EXPECT_EQ(EnterAndLeave(1, "Drill", "3", "S2, s1, S3"), std::string(kThereAlready) + "\ns1\nS2");
        Drop();
    }
    // Its own numbers came with it, also when the line stands elsewhere now.
    CTransactionForm* form = OpenItems(TVIEW_BILL, first);
    user.Cell(2, NumbersColumn(), "S1,");
    EXPECT_EQ(Leave(2), "");
    // With the lamp gone the drill moves from row 2 to row 1. Its S1 must still be known as the
    // bill's own, so the check can't go by the place of the line.
    ScriptThread::Step([form] { EXPECT_EQ(form->GetTransaction()->DeleteTargetsAt(0, 1), kOk); });
    user.Cell(1, NumbersColumn(), "S1");
    EXPECT_EQ(Leave(1), "");
    user.Cell(1, NumbersColumn(), "S2");
    EXPECT_EQ(Leave(1), std::string(kThereAlready) + "\nS2");
}

TEST_F(FormNumbersTest, WhatGoesOutIsThere) {
    UseSerialNumbers();
    // Without this warning the second S1 below gets past the check for doubles and has to be
    // caught by the stock.
    NumberPrefs().SetSerialNumberDuplicateWarn(false);
    Store(TVIEW_BILL, drill, "2", "S1 S2");
    const uint32_t sale = Store(TVIEW_INVOICE, drill, "-1", "S2");
    for (TViewType view : {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_SALESORDER, TVIEW_BILLREFUND}) {
        OpenItems(view);
        // One S1 is in stock, so the second is one too many; S2 is sold; S% is an ordinary number
        // and no pattern, or it would match S1.
        EXPECT_EQ(EnterAndLeave(1, "Drill", "4", "S1,S2,S%,S1"), std::string(kNotThere) + "\nS%\nS1\nS2");
        Drop();
    }
    // The stored sale took S2 itself, so it may keep it although stock has none left.
    OpenItems(TVIEW_INVOICE, sale);
    user.Cell(1, NumbersColumn(), " S2");
    EXPECT_EQ(Leave(1), "");
    NumberPrefs().SetSerialNumberNotExistWarn(false);
    user.Cell(1, NumbersColumn(), "S9");
    EXPECT_EQ(Leave(1), "");
}

TEST_F(FormNumbersTest, NumbersMoveBetweenTheLinesOfAStoredTransaction) {
    UseSerialNumbers();
    NumberPrefs().SetSerialNumberDuplicateWarn(false);
    const uint32_t bill = Store(TVIEW_BILL, drill, "2", "S1 S2");
    const uint32_t sale = Store(TVIEW_INVOICE, drill, "-2", "S1 S2");
    OpenItems(TVIEW_INVOICE, sale);
    // The sale may use the two it took, each once. Row 1 still holds S1 and S2, so S2 on row 2 is
    // wanted a second time.
    EXPECT_EQ(EnterAndLeave(2, "Drill", "1", "S2"), std::string(kNotThere) + "\nS2");  // on both
    user.Cell(1, QuantityColumn(), "1");
    user.Cell(1, NumbersColumn(), "S1");
    EXPECT_EQ(Leave(1), "");
    user.Cell(2, NumbersColumn(), "s2");
    EXPECT_EQ(Leave(2), "");
    Drop();

    Store(TVIEW_BILL, drill, "2", "S3 S4");
    OpenItems(TVIEW_BILL, bill);
    user.Cell(1, QuantityColumn(), "1");
    user.Cell(1, NumbersColumn(), "S2");
    EXPECT_EQ(Leave(1), "");
    EXPECT_EQ(EnterAndLeave(2, "Drill", "2", "S1,S3"), std::string(kThereAlready) + "\nS3");
}

TEST_F(FormNumbersTest, ALotHasEnoughUnits) {
    UseLots();
    Store(TVIEW_BILL, paint, "10", "L1");
    const uint32_t sale = Store(TVIEW_INVOICE, paint, "-7", "L1");
    OpenItems(TVIEW_INVOICE);
    EXPECT_EQ(EnterAndLeave(1, "Paint", "2", ""), "This line has no lot number.");
    user.Cell(1, NumbersColumn(), "L7");
    EXPECT_EQ(Leave(1), "Lot number L7 isn't in stock.");
    user.Cell(1, NumbersColumn(), "L1");
    EXPECT_EQ(Leave(1), "");
    user.Cell(1, QuantityColumn(), "4");
    EXPECT_EQ(Leave(1), "There are not enough units of lot L1. In stock: 3.");
    Drop();

    OpenItems(TVIEW_INVOICE, sale);  // has seven of them already
    // Of the ten received three are left, and this sale may use those and its own: 3 + 7 = 10. So
    // 10 passes and 11 doesn't, though the message gives just the 3.
    user.Cell(1, QuantityColumn(), "10");
    EXPECT_EQ(Leave(1), "");
    user.Cell(1, QuantityColumn(), "11");
    EXPECT_EQ(Leave(1), "There are not enough units of lot L1. In stock: 3.");
    user.Cell(1, QuantityColumn(), "2");
    // Both lines count together, and l1 is the same lot as L1: 2 + 8 = 10 passes, 2 + 9 = 11
    // doesn't.
    EXPECT_EQ(EnterAndLeave(2, "Paint", "8", "l1"), "");  // or on two lines
    user.Cell(2, QuantityColumn(), "9");
    EXPECT_EQ(Leave(2), "There are not enough units of lot L1. In stock: 3.");
}

TEST_F(FormNumbersTest, PurchasesPutALotOnOneLine) {
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetExpirationDatePurchases(true);
    for (const char* answer : {"Change the Quantity", "Change the Lot Number"}) {
        CTransactionForm* form = OpenItems(TVIEW_BILL);
        EXPECT_EQ(EnterAndLeave(1, "Paint", "2", "L1"), "");
        // Not EnterAndLeave: moving on to row 3 raises a question that has to be answered while it
        // stands.
        Enter(2, "Paint", "3", "L1");
        user.Cell(3, "Item", "Lamp");
        user.ExpectMessage("The lot number of Paint is on this transaction already.");
        user.Answer(answer);
        // The cursor waits where the change is to be made: on the first line of that lot, or on its own.
        const bool isMerged = answer == std::string("Change the Quantity");
        // A unit costs 7.20: merged, 2 + 3 = 5 make 36.00; apart, they stay 14.40 and 21.60.
        EXPECT_EQ(Lines(*form->GetTransaction()),
                  isMerged ? "5 Paint 36.00" : "2 Paint 14.40, 3 Paint 21.60");
        EXPECT_EQ(ItemsOf(form)->currentRow, isMerged ? 0 : 1);
        Drop();
    }
}

TEST_F(FormNumbersTest, ALotThatCostsTwoPricesIsReceivedOnTwoLines) {
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetExpirationDatePurchases(true);
    OpenItems(TVIEW_BILL);
    EXPECT_EQ(EnterAndLeave(1, "Paint", "2", "L1"), "");
    Enter(2, "Paint", "3", "L1");
    user.Cell(2, "Cost", "5");
    EXPECT_EQ(Leave(2), "");
}

TEST_F(FormNumbersTest, TransfersTakeNumbersFromTheirSourceSite) {
    UseSerialNumbers();
    UseSites();
    Store(TVIEW_BILL, drill, "1", "S1", store);
    Store(TVIEW_BILL, drill, "1", "S2", shop);
    CInventoryTransfer* transfer = nullptr;
    ScriptThread::Step([&] {
        ASSERT_EQ(CInventoryTransfer::Create(new TXNConfirm, &transfer), kOk);
        transfer->SetTransferFromSite(store);
        transfer->SetTransferToSite(shop);
        CTarget* added = nullptr;
        ASSERT_EQ(transfer->AddTarget(&added), kOk);
    });
    CItemTarget* line = transfer->GetItemTarget(0);
    auto check = [&line](const char* numbers) {
        // Step can come back while a message is still up, and check returns then too. A static is
        // still there when the result arrives; a local wouldn't be.
        static uint8_t passes;  // written when a message that is shown meanwhile has been answered
        // 2 is neither yes nor no: it tells that the validation hasn't ended.
        passes = 2;
        ScriptThread::Step([line, numbers] {
            line->SetSerialNumber(numbers);
            passes = CTransactionForm::OutgoingSerialOrLotNumberValidation(line, nullptr, 1, nullptr);
        });
        return int(passes);
    };
    ScriptThread::Step([&] {
        line->SetItem(drill);
        line->SetQuantity(BalType_ONE_QUANTITY);
    });
    EXPECT_EQ(check("S1"), 1);
    check("S2");
    user.ExpectMessage("aren't in stock:\nS2");
    user.Answer("OK");
    user.ExpectMessage("Check the serial numbers before you record the transfer");
    user.Answer("OK");

    EXPECT_EQ(check("S1"), 1);
    uint32_t stored = 0;
    ScriptThread::Step([&] {
        EXPECT_EQ(transfer->SaveKeepEditing(true), kOk);
        stored = transfer->GetRecNum();
        transfer->Destroy();
    });
    // The drill has moved and none was made: the store goes from 1 to 0, the shop from 1 to 2, and
    // both together stay at 2.
    EXPECT_EQ(QuantityAt(drill.GetRecNum(), store.GetRecNum(), 0, HighDate()), String2Qnty("0"));
    EXPECT_EQ(QuantityAt(drill.GetRecNum(), shop.GetRecNum(), 0, HighDate()), String2Qnty("2"));
    EXPECT_EQ(StockOn(drill.GetRecNum(), HighDate()).quantity, String2Qnty("2"));
    OpenItems(TVIEW_INVOICE);
    user.Cell(1, "Item", "Drill");
    user.Cell(1, "Site", "Store");
    user.Cell(1, QuantityColumn(), "1");
    user.Cell(1, NumbersColumn(), "S1");
    EXPECT_EQ(Leave(1), std::string(kNotThere) + "\nS1");
    user.Cell(1, "Site", "Shop");
    user.Cell(1, NumbersColumn(), "s1");
    EXPECT_EQ(Leave(1), "");

    // What a transfer took it may take elsewhere, but not from elsewhere.
    CSite yard;
    ScriptThread::Step([&] {
        yard.SetName("Yard");
        ASSERT_TRUE(yard.Save());
        ASSERT_EQ(CInventoryTransfer::Create(stored, new TXNConfirm, &transfer), kOk);
        ASSERT_EQ(transfer->CheckEditable(nullptr), kOk);
        EXPECT_EQ(transfer->SetTransferToSite(yard), kOk);
        line = transfer->GetItemTarget(0);
    });
    // S1 is in the shop by now, but this transfer took it from the store, and that counts as being
    // there for it.
    EXPECT_EQ(check("S1"), 1);
    ScriptThread::Step([&] {
        EXPECT_EQ(transfer->SetTransferToSite(shop), kOk);
        // The yard never had S1, so what the transfer took from the store doesn't help it here.
        EXPECT_EQ(transfer->SetTransferFromSite(yard), kOk);
    });
    check("S1");
    user.ExpectMessage("aren't in stock:\nS1");
    user.Answer("OK");
    user.Answer("OK");
    ScriptThread::Step([&] { transfer->Destroy(); });
}

// The texts of a message have their room; numbers may be longer.
TEST_F(FormNumbersTest, LongNumbersAreCutInMessages) {
    UseSerialNumbers();
    NumberPrefs().SetSerialNumberNoDuplicates(true);
    const std::string number(1500, 'x');
    OpenItems(TVIEW_BILL);
    const std::string told = EnterAndLeave(1, "Drill", "2", (number + "," + number).c_str());
    const std::string title = "Serial Numbers Already Used: ";
    // The text after the title is cut to 1023 characters: the heading and its line break take 49,
    // which leaves 974 of the 1500. The title isn't counted.
    EXPECT_EQ(told, title + (std::string(kTwice) + "\n" + number).substr(0, 1023));
}

}  // namespace
