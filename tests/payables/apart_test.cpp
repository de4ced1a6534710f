// Where goods are received and billed apart, nothing stays on Received Purchases once both are there.

#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "tests/payables/payablestest.h"

namespace {

// Runs bills and item receipts with the preference that posts them separately, and compares the
// balances after each stage. Goods received before their bill stand on Received Purchases as a
// credit, goods billed before they arrive as a debit, and the account empties once both sides
// match. A difference between the received and the billed cost goes to Goods Sold. Because saving
// or deleting a receipt can change the bill it is tied to, the later tests hold that bill in
// another program or close its period and see whether the receipt still gets through.
struct ReceivedApart : PayablesTest {
    void SetUp() override {
        PayablesTest::SetUp();
        StockPrefs().SetEnhancedInventoryReceiving(true);
    }
    void Take(TViewType view, const char* kind) {
        Show(view);
        TakeWhatIsOpen(kind);
    }
    uint32_t SaveAndClose() {
        const uint32_t recNum = Save();
        user.Close();
        return recNum;
    }
    // The message names a later transaction that stands on this one, so the receipt can be neither
    // deleted nor given another item.
    void ExpectMatched() {
        user.ExpectMessage("on a later transaction");
        user.Answer("OK");
    }
};

TEST_F(ReceivedApart, AnOrderBringsItsReceiptToTheBill) {
    Store<CPurchaseOrder>(lamp, "10");
    Take(TVIEW_ITEMRECEIPT, "Purchase Order");
    user.Cell(1, "Qty", "6");
    const uint32_t receipt = SaveAndClose();

    Take(TVIEW_BILL, "Purchase Order");
    // The order for ten is split by what has arrived: six lamps come from the receipt and the
    // other four straight from the order.
    user.ExpectCell(1, "Qty", "6");
    user.ExpectCell(2, "Qty", "4");
    user.Cell(1, "Amount", "138");
    // The button follows the row being edited, so it has to be read after each cell and before
    // moving to the next row.
    user.Expect("343", "Show Receipt");
    user.Cell(2, "Amount", "92");
    user.Expect("343", "Show PO");
    SaveAndClose();
    // Lamps cost 20.00 on the order and 23.00 on the bill. Six in stock make 120.00, their dearer
    // price adds 138.00 - 120.00 = 18.00 to Goods Sold, and the four still to come wait as 92.00.
    EXPECT_EQ(Balances(),
              "Stock 120.00, Accounts Payable -230.00, Received Purchases 92.00, Goods Sold 18.00");

    Take(TVIEW_ITEMRECEIPT, "Purchase Order");
    user.Click("Clear Qtys");
    user.Click("Receive All");
    SaveAndClose();
    // The last four enter stock at the billed 23.00, so 92.00 moves from Received Purchases to
    // Stock and makes 212.00.
    EXPECT_EQ(Balances(), "Stock 212.00, Accounts Payable -230.00, Goods Sold 18.00");
    EXPECT_EQ(OnHand(lamp), "10");
    EXPECT_FALSE(IsOrderOpen());

    Show(TVIEW_ITEMRECEIPT, receipt);
    user.Click("Delete Item Receipt");
    ExpectMatched();
    user.Cell(1, "Item", "Cable");
    user.Click("Save");
    user.Answer("Yes");
    ExpectMatched();
}

// Otherwise each would keep the other from being deleted.
TEST_F(ReceivedApart, AReceiptIsNotOfferedTheBillThatStandsOnIt) {
    // Gives the list an order to show, so that the missing bill is not just the result of an empty
    // window.
    Store<CPurchaseOrder>(drill, "1");
    const uint32_t receipt = Store<CItemReceipt>(lamp, "4");
    Take(TVIEW_BILL, "Item Receipt");
    // These five cables are billed but not received, which gives a receipt something to take from
    // this bill. Without them its absence from the list would prove little.
    user.Cell(2, "Item", "Cable");
    user.Cell(2, "Qty", "5");
    SaveAndClose();
    Show(TVIEW_ITEMRECEIPT, receipt);
    user.Click("Select PO");
    EXPECT_THAT(user.Window(), HasSubstr("Purchase Order |"));
    EXPECT_THAT(user.Window(), Not(HasSubstr("Bill |")));
}

TEST_F(ReceivedApart, TheReceiptsOfABillComeToItsCostToTheCent) {
    Show(TVIEW_BILL, Store<CBill>(lamp, "3"));
    user.Cell(1, "Amount", "10");
    user.Click("Recalculate");
    SaveAndClose();
    // A third of 10.00 rounds to 3.33, and three of those would leave a cent on Received
    // Purchases. The receipts together must take exactly 10.00.
    for (int n = 0; n < 3; ++n) {
        Take(TVIEW_ITEMRECEIPT, "Bill");
        user.Cell(1, "Qty", "1");
        SaveAndClose();
    }
    EXPECT_EQ(Balances(), "Stock 10.00, Accounts Payable -10.00");
}

TEST_F(ReceivedApart, ADearerBillFollowsItsReceiptWhenThatIsRecountedOrDeleted) {
    const uint32_t bill = Store<CBill>(lamp, "10");
    Take(TVIEW_ITEMRECEIPT, "Bill");
    const uint32_t receipt = SaveAndClose();
    Show(TVIEW_BILL, bill);
    user.Cell(1, "Amount", "230");
    user.Click("Recalculate");
    SaveAndClose();
    EXPECT_EQ(Balances(), "Stock 200.00, Accounts Payable -230.00, Goods Sold 30.00");

    Show(TVIEW_ITEMRECEIPT, receipt);
    // Six lamps are now valued at the billed 23.00, which gives 138.00, and the other four go back
    // to waiting at 92.00. The 30.00 difference leaves Goods Sold.
    user.Cell(1, "Qty", "6");
    SaveAndClose();
    EXPECT_EQ(Balances(), "Stock 138.00, Accounts Payable -230.00, Received Purchases 92.00");

    Show(TVIEW_BILL, bill);
    user.Cell(1, "Amount", "250");
    user.Click("Recalculate");
    SaveAndClose();
    // Paying part of the bill first shows that deleting the receipt can post the bill afresh
    // without losing its payment: 250.00 - 100.00 leaves 150.00 due.
    user.Open("Pay Bills");
    user.Type("Account", "Checking");
    user.Cell(1, "Amt. To Pay", "100");
    user.Click("Pay Selected Bills");
    user.Cell(1, "Check No.", "501");
    user.Click("OK");
    user.Click("Done");
    Show(TVIEW_ITEMRECEIPT, receipt);
    user.Click("Delete Item Receipt");
    user.Answer("Yes");
    EXPECT_THAT(Balances(), HasSubstr("Accounts Payable -150.00, Received Purchases 250.00"));
    EXPECT_THAT(Balances(), Not(HasSubstr("Goods Sold")));
    user.Open("Pay Bills");
    user.ExpectCell(1, "Amt. Due", "150.00");
}

// Ten lamps came at 20.00 and were billed at 23.00, a month before the day of the receipt.
struct ADearerBill : ReceivedApart {
    static constexpr char kAsBilled[] = "Stock 200.00, Accounts Payable -230.00, Goods Sold 30.00";
    uint32_t bill = 0, receipt = 0;

    // Reaches the same balances from either side, bill first or receipt first, and leaves the
    // receipt open for the test. The edit warning is switched off at the end so that a later
    // question can only concern the bill.
    void Enter(bool isBillFirst) {
        if (isBillFirst) {
            bill = Store<CBill>(lamp, "10");
            Take(TVIEW_ITEMRECEIPT, "Bill");
            receipt = SaveAndClose();
            Show(TVIEW_BILL, bill);
        } else {
            receipt = Store<CItemReceipt>(lamp, "10");
            Take(TVIEW_BILL, nullptr);
        }
        // Thirty days back puts the bill behind a closing date of ten days ago, while the receipt
        // stays in the open period.
        user.Type("Date", DateToString(DateAdd(GetSystemDate(), -30)).c_str());
        user.Cell(1, "Amount", "230");
        user.Click("Recalculate");
        bill = SaveAndClose();
        ASSERT_EQ(Balances(), kAsBilled);
        PrefGetPrefHandle()->SetWarnOnEdit(false);
        Show(TVIEW_ITEMRECEIPT, receipt);
    }
    // A new memo gives the receipt something to save without touching quantity or cost, so the
    // bill has no reason to change and nobody should be asked about it.
    void SaveWithoutAQuestion() {
        user.Type("Memo", "Counted again");
        user.Click("Save");
        EXPECT_EQ(user.Message(), "");
    }
};

TEST_F(ADearerBill, ThatAnotherUserHoldsKeepsItsReceiptAsItIs) {
    Enter(true);
    OtherProgram other(PathOf("books.brn"));
    ASSERT_EQ(other.Ask("edit " + std::to_string(bill)), "done");
    SaveWithoutAQuestion();
    user.Click("Delete Item Receipt");
    user.Answer("Yes");
    user.ExpectMessage("is changing that bill right now");
    user.Answer("OK");
    user.Cell(1, "Qty", "6");
    user.Click("Save");
    user.ExpectMessage("is changing that bill right now");
    user.Answer("OK");
    EXPECT_EQ(Balances(), kAsBilled);
    // With the other program gone its hold on the bill ends, and the quantity of six still in the
    // window is saved without being typed again.
    other.Kill();
    user.Click("Save");
    EXPECT_EQ(Balances(), "Stock 138.00, Accounts Payable -230.00, Received Purchases 92.00");
}

TEST_F(ADearerBill, OfAClosedPeriodFollowsOnlyWithThePassword) {
    Enter(true);
    SetClosingDate(DateAdd(GetSystemDate(), -10), "secret");
    SaveWithoutAQuestion();
    user.Click("Delete Item Receipt");
    user.Answer("Yes");
    user.Answer("Cancel");
    user.Cell(1, "Qty", "6");
    user.Click("Save");
    user.Answer("Cancel");
    EXPECT_EQ(Balances(), kAsBilled);
    user.Click("Save");
    user.Answer("secret");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Balances(), "Stock 138.00, Accounts Payable -230.00, Received Purchases 92.00");

    // The recount already cleared the 30.00 from Goods Sold. Deleting the receipt therefore leaves
    // the closed bill as it is, and no password is asked for.
    user.Click("Delete Item Receipt");
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "Accounts Payable -230.00, Received Purchases 230.00") << "no difference was left";
}

TEST_F(ADearerBill, IsNotAskedAboutWhileItsDifferenceStays) {
    Enter(false);
    SetClosingDate(DateAdd(GetSystemDate(), -10), "secret");
    // Two lamps more than were billed add 40.00 to stock and wait for a bill as -40.00. The 30.00
    // difference on the billed ten stays, so the closed bill is left alone.
    user.Cell(1, "Qty", "12");
    SaveWithoutAQuestion();
    EXPECT_EQ(Balances(),
              "Stock 240.00, Accounts Payable -230.00, Received Purchases -40.00, Goods Sold 30.00");
}

TEST_F(ReceivedApart, ThePreferenceIsFreeUntilStockIsBought) {
    // The first pass turns the preference off while there is no stock. The second buys a lamp,
    // finds the choice locked and expects it to be still off.
    for (const bool isBought : {false, true}) {
        if (isBought) Store<CBill>(lamp, "1");
        user.Open("preferences");
        user.Click("Purchases");
        if (isBought) {
            EXPECT_THROW(user.Click("Receive and bill separately"), User::Error);
        } else {
            user.Click("Receive and bill separately");
        }
        user.Click("Save");
        EXPECT_FALSE(StockPrefs().GetEnhancedInventoryReceiving());
    }
}

}  // namespace
