// Receiving against orders, and what the order shows of it.

#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/screen/screenengine/linetable.h"
#include "host/services/signoff/approvals.h"
#include "tests/purchases/purchasestest.h"

namespace {

using Receiving = PurchasesTest;

// Gives the titles of the visible stamps in the order of the ids, each ended by a semicolon. An
// empty text means that none is shown.
std::string Stamps() {
    std::string shown;
    for (int16_t id : {658, 659, 895, 896, 898, 899, 904, 905, 906, 907, 908, 909}) {
        const FormObjTag* stamp = FormWinGetObjHandle(FrontFormWindow(), id);
        if (stamp->IsShown()) shown += std::string(stamp->title.c_str()) + ";";
    }
    return shown;
}

TEST_F(Receiving, APartComesFirstAndThenTheRest) {
    const uint32_t order = Order();
    EXPECT_EQ(Balances(), "");
    BeginReceiving();
    // 10 * 22.00 + 12 * 4.50 = 220.00 + 54.00.
    user.Expect("Amount", "274.00");
    user.Click("341");
    user.ExpectCell(1, "Qty", "");
    user.Click("Receive All");
    user.ExpectCell(1, "Qty", "10");
    user.ExpectCell(2, "Qty", "12");

    // 6 lamps at 22.00 are 132.00 and no paint is taken. The check is for 150.00, so the other
    // 18.00 appear as an expense line that still needs an account.
    user.Cell(1, "Qty", "6");
    user.Cell(2, "Qty", "");
    user.Type("Amount", "150.00");
    EXPECT_THAT(user.Field("311"), HasSubstr("One hundred fifty and 00/100"));
    user.Click("Expenses");
    user.ExpectCell(1, "Amount", "18.00");
    user.Cell(1, "Account", "Rent");
    Save();
    EXPECT_EQ(Balances(), "Checking -150.00, Stock 132.00, Rent 18.00");

    user.Click("Items");
    user.Click("Show PO");
    EXPECT_EQ(FormWinGetRecNo(FrontFormWindow()), order);
    user.ExpectCell(1, "Received", "6");
    user.ExpectCell(1, "Backordered", "4");
    EXPECT_EQ(Stamps(), "");

    BeginReceiving();  // the order stays open beside it
    user.ExpectCell(1, "Qty", "4");
    user.Click("Save & Close");
    // The order's window was open all the time and must show the new number without being opened
    // again. The second check took the 4 lamps and the paint, which closes the order.
    user.ExpectCell(1, "Received", "10");
    EXPECT_EQ(Stamps(), "RECEIVED IN FULL;");
    EXPECT_FALSE(IsOrderOpen());
}

// Receiving everything closes the order. Once the void is saved, the order must be open again.
TEST_F(Receiving, AVoidGivesTheQuantityBack) {
    Order();
    BeginReceiving();
    Save();
    EXPECT_FALSE(IsOrderOpen());
    user.Click("Void Check");
    Save();
    EXPECT_TRUE(IsOrderOpen());
}

// Tries three ways to lose a line that has been received: another item, deletion of the row, and
// deletion of the whole order. All are refused, and the line and the order are still there at the
// end.
TEST_F(Receiving, WhatHasComeStaysOnItsOrder) {
    const uint32_t order = Order();
    BeginReceiving();
    user.Click("Save & Close");
    Show(TVIEW_PURCHORD, order);
    user.Cell(1, "Item", "Drill");
    ExpectRefusal("can't be deleted or get another item");
    // Typing the received item again is accepted, which takes the refused text out of the cell.
    user.Cell(1, "Item", "Lamp");
    // Calls the table itself, so the refusal has to come from there and not from a menu or button.
    ScriptThread::Step([] { TableDeleteRows(FormWinGetObjRefHandle(FrontFormWindow(), 641), 0, 1, 1); });
    ExpectRefusal("can't be deleted or get another item");
    user.Click("Delete Purchase Order");
    ExpectRefusal("can't be voided, deleted");
    user.ExpectCell(1, "Item", "Lamp");
    EXPECT_EQ(Count(TVIEW_PURCHORD), 1);
}

// Paint moves up to row 1, and the amount is its 12 * 4.50 alone.
TEST_F(Receiving, AClosedLineIsNotBrought) {
    Show(TVIEW_PURCHORD, Order());
    user.Cell(1, "Closed", "Yes");
    Save();
    user.Close();
    BeginReceiving();
    user.ExpectCell(1, "Item", "Paint");
    user.Expect("Amount", "54.00");
}

TEST_F(Receiving, NeedsAnOrderAndAVendor) {
    Show(TVIEW_CHECK);
    user.Click("Items");
    user.Click("Select PO");
    ExpectRefusal("no purchase orders yet");
    // There is still no order, yet the message is another one: once a payee is given, whether it
    // is a vendor is looked at first.
    user.Type("309", "Miller");
    user.Click("Select PO");
    ExpectRefusal("this payee isn't one");
}

TEST_F(Receiving, WhatWasRejectedIsNotOffered) {
    Order();
    Settings("[APPROVALS]\nENABLED=1\nStatus=4\n");
    Show(TVIEW_CHECK);
    user.Click("Items");
    user.Click("Select PO");
    user.Type("Vendor", "Ashford Timber");
    // The list shows orders by their date, so a missing date means that the order isn't offered.
    EXPECT_THAT(user.Window(), Not(HasSubstr(DateToString(GetSystemDate()).c_str())));
    Settings("[APPROVALS]\nENABLED=1\nStatus=3\n");
    // The list is made when the vendor is entered. Clearing and typing it again makes it take up
    // the new status.
    user.Type("Vendor", "");
    user.Type("Vendor", "Ashford Timber");
    EXPECT_THAT(user.Window(), HasSubstr(DateToString(GetSystemDate()).c_str()));
    user.Click("Cancel");
}

// The order is locked from the moment it is chosen for the check, before anything is saved, until
// the check is saved and closed.
TEST_F(Receiving, WhatOneProgramReceivesNoOtherCanChange) {
    const std::string edit = "edit " + std::to_string(Order());
    OtherProgram other(PathOf("books.brn"));
    BeginReceiving();
    EXPECT_EQ(other.Ask(edit), "failed");
    user.Click("Save & Close");
    EXPECT_EQ(other.Ask(edit), "done");
}

TEST_F(Receiving, WhatAnotherProgramEditsCannotBeReceived) {
    OtherProgram other(PathOf("books.brn"));
    // The other program keeps the order after its answer "done", so the refusal comes as soon as
    // the order is clicked and not at the time of saving.
    ASSERT_EQ(other.Ask("edit " + std::to_string(Order())), "done");
    Show(TVIEW_CHECK);
    user.Click("Items");
    user.Click("Select PO");
    user.Type("Vendor", "Ashford Timber");
    user.Click(DateToString(GetSystemDate()).c_str());
    ExpectRefusal("is working with purchase order");
    user.Click("Cancel");
}

// A receipt, the stock and the order must change together or not at all. Each receipt is for 1
// lamp of 1000, so after 3 of them there must be 3 on hand and 997 on order, wherever the kill
// struck.
TEST_F(Receiving, AKillLeavesEachPurchaseWithItsLinksOrNone) {
    Store<CPurchaseOrder>(lamp, "1000");
    std::string lines;
    // Far more receipts than are waited for, so that the program is still at work when it is
    // killed; the wait fails if it has ended by itself.
    for (int n = 0; n < 100; ++n) {
        lines += "open itemreceipt\nclick \"Select PO\"\ntype Vendor \"Ashford Timber\"\nclick \"" +
                 std::string(DateToString(GetSystemDate()).c_str()) +
                 "\"\nclick OK\ncell 1 Qty 1\nclick \"Save & Close\"\n";
    }
    const pid_t receiver = StartPlaying(lines);
    while (Count(TVIEW_ITEMRECEIPT) < 3) ASSERT_EQ(waitpid(receiver, nullptr, WNOHANG), 0);
    // This signal can't be caught, so the program gets no chance to finish or undo anything.
    kill(receiver, SIGKILL);
    // Nothing may be counted before the process is gone. More than 3 receipts may be stored by
    // then, so the count is taken afresh.
    waitpid(receiver, nullptr, 0);
    const int64_t received = Count(TVIEW_ITEMRECEIPT);
    EXPECT_EQ(OnHand(lamp), std::to_string(received));
    EXPECT_EQ(Money2Str(QuantityOnOrder(TVIEW_PURCHORD, lamp.GetRecNum(), 0)),
              std::to_string(1000 - received).c_str());
}

// --- The order's own window ---

using Orders = PurchasesTest;

// The finder itself lists the percentage and lets it be chosen; the refusal comes when the choice
// is brought to the order.
TEST_F(Orders, APercentageFromTheFinderIsLeftOut) {
    Show(TVIEW_PURCHORD);
    user.Pick(1, "Item", "< Add Several >");
    user.Type("Find items with the text", "Discount");
    user.Cell(1, "1", "Yes");
    user.Click("OK");
    ExpectRefusal("percentage");
    EXPECT_THAT(user.Window(), Not(HasSubstr("Discount")));
}

// The deletion changes an order that has unsaved input in its window. The received number must go
// back to 0 while the typed memo stays, and both must survive saving.
TEST_F(Orders, KeepWhatWasTypedWhenAnotherProgramDeletesTheReceipt) {
    const uint32_t order = Order();
    BeginReceiving();
    user.Type("No.", "77");
    Save();
    Show(TVIEW_PURCHORD, order);
    user.Type("Memo", "Ring first");
    // A status that can't be taken for success, should waitpid fail.
    int status = -1;
    waitpid(StartPlaying("open check 77\nkeys \"<Ctrl+D>\"\nanswer Yes\n"), &status, 0);
    ASSERT_EQ(status, 0);
    // Takes in the other program's changes at this very point, so the test needn't wait for them.
    ScriptThread::Step([] { ReadForeignChanges(); });
    user.ExpectMessage("has deleted check 77");  // its window is still open behind this one
    user.Answer("OK");
    user.Expect("Memo", "Ring first");
    user.ExpectCell(1, "Received", "0");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_TRUE(IsOrderOpen());
    Show(TVIEW_PURCHORD, order);
    user.Expect("Memo", "Ring first");
}

TEST_F(Orders, ShowWhatWarehouseAndApproverSay) {
    const uint32_t order = Order();
    StockPrefs().SetWarehouseReceiveWorkflowEnabled(true);
    // The service is shared by the whole program, so this answer would reach later tests too; the
    // last line of the test puts an empty service back. The check before that doesn't end the test
    // when it fails, so the service is put back in either case.
    GetApprovalService().getStatus = [](uint32_t, ApprovalsStatus& status) {
        status = kRejectedByRule;
        return Util::Status::GetSucceeded();
    };
    Show(TVIEW_PURCHORD, order);
    EXPECT_EQ(Stamps(), "NOT RECEIVED;AUTO REJECTED;");
    GetApprovalService() = {};
}

}  // namespace
