// Bills, credits and receipts where a script can't look: orders, enhanced receiving, approvals, other
// programs.

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/services/signoff/approvals.h"
#include "src/framework/transactionform.h"
#include "src/payables/billdetails.h"
#include "tests/payables/payablestest.h"

namespace {

// Exercises bills, vendor credits and item receipts in situations that need more than one window
// or program. A document is stored or taken from an order, changed on screen and saved, and then
// the balances, counts and open orders are compared with what should remain. Several tests start a
// second program that holds a record or gets killed, since a record being edited elsewhere must
// not be changed or billed here. Others replace the approval service or make the database refuse
// an insert.
struct Bills : PayablesTest {
    void BillTheReceipt() {
        user.Open("Enter Bill for Received Items");
        user.Type("Vendor", "Ashford Timber");
        user.Click("1");
        user.Click("OK");
    }
};

TEST_F(Bills, AReceiptAgainstAnOrderBecomesItsBillAndPostsOnce) {
    Store<CPurchaseOrder>(lamp, "10");
    Show(TVIEW_ITEMRECEIPT);
    TakeWhatIsOpen();
    const uint32_t receipt = Save();
    user.Close();
    EXPECT_FALSE(IsOrderOpen());

    BillTheReceipt();
    // Receiving all ten had closed the order. Billing six opens it again for the other four, and
    // the amount becomes 6 x 20.00 = 120.00.
    user.Cell(1, "Qty", "6");
    user.Click("Recalculate");
    user.Click("Save");
    // The receipt turns into the bill under the same record number. That is why no receipt is left
    // and the goods are posted once, not once for each document.
    EXPECT_EQ(FormWinGetRecNo(FrontFormWindow()), receipt);
    EXPECT_EQ(Balances(), "Stock 120.00, Accounts Payable -120.00");
    EXPECT_EQ(Count(TVIEW_ITEMRECEIPT), 0);
    EXPECT_EQ(OnHand(lamp), "6");
    EXPECT_TRUE(IsOrderOpen());
}

TEST_F(Bills, RevertTakesBackASwitchOfKind) {
    Show(TVIEW_BILL, Store<CBill>(lamp, "2"));
    user.Click("Credit");
    user.Expect("Credit amount", "40.00");
    user.ExpectCell(1, "Qty", "2");
    user.Click("Revert");
    user.Expect("Amount due", "40.00");
    // Closing without a question shows that Revert left nothing unsaved behind.
    user.Close();
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Balances(), "Stock 40.00, Accounts Payable -40.00");
}

TEST_F(Bills, AnOrderedLineComesInTwoLots) {
    UseLots();
    NumberPrefs().SetSerialNumberPurchases(true);
    Store<CPurchaseOrder>(drill, "10");
    Show(TVIEW_ITEMRECEIPT);
    TakeWhatIsOpen();
    user.Cell(1, "15", "A1");
    // The quantity has to be lowered before the split, because the new line takes what is then
    // left of the ordered ten, here four. The lot number is not copied to it.
    user.Cell(1, "Qty", "6");
    user.Click("Split Line");
    user.ExpectCell(2, "Qty", "4");
    user.ExpectCell(2, "15", "");
    user.Cell(2, "15", "B2");
    Save();
    EXPECT_EQ(Balances(), "Stock 200.00, Accounts Payable -200.00");
    EXPECT_FALSE(IsOrderOpen());
}

TEST_F(Bills, WithEnhancedReceivingTheDifferenceInCostGoesToGoodsSold) {
    StockPrefs().SetEnhancedInventoryReceiving(true);
    Store<CPurchaseOrder>(lamp, "10");
    Show(TVIEW_ITEMRECEIPT);
    TakeWhatIsOpen();
    // The receipt window hides the value of 10 x 20.00, although saving it posts that amount
    // against Received Purchases.
    EXPECT_THAT(user.Window(), Not(HasSubstr("200.00"))) << "it only counts";
    Save();
    user.Close();
    EXPECT_EQ(Balances(), "Stock 200.00, Received Purchases -200.00");

    Show(TVIEW_BILL);
    TakeWhatIsOpen("Item Receipt");
    user.Cell(1, "Amount", "230");
    Save();
    // The bill clears the 200.00 from Received Purchases and puts the extra 30.00 on Goods Sold.
    // Stock keeps its value, and the count stays at ten because the bill does not receive the
    // goods again.
    EXPECT_EQ(Balances(), "Stock 200.00, Accounts Payable -230.00, Goods Sold 30.00");
    EXPECT_EQ(OnHand(lamp), "10");
}

TEST_F(Bills, OnlyTheBillThatWaitsForApprovalStaysWhatItIs) {
    // Static, so that the lambda below can read it without a capture.
    static uint32_t waiting;
    waiting = Store<CBill>(lamp, "2");
    const uint32_t other = Store<CBill>(lamp, "3");
    GetApprovalService().getStatus = [](uint32_t recNum, ApprovalsStatus& status) {
        status = recNum == waiting ? kApprovalPending : kNotUnderApproval;
        return Util::Status();
    };
    Show(TVIEW_BILL, waiting);
    user.Expect("598", "PENDING APPROVAL");
    EXPECT_THROW(user.Click("Credit"), User::Error);
    // The service is shared by the process, so the default is put back before the test goes on and
    // no later test meets this lambda.
    GetApprovalService() = {};
    Show(TVIEW_BILL, other);
    EXPECT_FALSE(FormWinObjIsVisible(FrontFormWindow(), 598));
    user.Click("Credit");
    user.Expect("Credit amount", "60.00");
}

TEST_F(Bills, WhatIsWrongInAnUploadIsLeftOutAndThePageHearsWhatWasSaved) {
    // The day of the due date is no number, so that date is dropped. The five cents must be read
    // as .05, making 12.05 and not 12.50.
    const std::string json = R"({"id": "7", "vendor": {"Name": "Ashford Timber"}, "dueDate": {"day": "x"},
        "amount": {"amntDollar": 12, "amntCents": 5}, "transactionDate": {"day": 3, "month": 2, "year": 2026},
        "account": {"Id": )" +
                             std::to_string(rent.GetRecNum()) + "}}";
    CArguments arguments;
    arguments.PutString("UploadBillParams", json.c_str());
    ScriptThread::Step([&] { ExecuteCommand(CCommandAndArgs("kxw:bill", arguments)); });
    // Ten days after the transaction date of February 3, and so worked out by the bill and not
    // taken from the upload.
    user.Expect("Bill due", "02/13/2026");
    user.Type("Ref. No.", "it's");
    Save();
    EXPECT_EQ(Balances(), "Accounts Payable -12.05, Rent 12.05");
    auto* window = static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow()));
    // The answer joins both sides: the id comes back from the upload, while the amount and the
    // reference number come from the saved bill.
    const std::string details =
        convertResponseTransToStr(static_cast<CBill*>(window->GetTransaction()), json);
    for (const char* member : {R"("id":"7")", R"("amount":"12.05")", R"("refNum":"it's")"})
        EXPECT_THAT(details, HasSubstr(member));
}

TEST_F(Bills, ASaveThatFailsLeavesEachWindowWithWhatWasTyped) {
    // Aborts every insert of a line, so each of the three windows fails in the middle of its save.
    // The trigger is temporary and goes away with the connection.
    ASSERT_TRUE(
        Sql("CREATE TEMP TRIGGER full BEFORE INSERT ON line BEGIN SELECT RAISE(ABORT, 'full'); END").Run());
    for (TViewType view : {TVIEW_BILL, TVIEW_CHECK, TVIEW_CCARD}) {
        Show(view);
        user.Type("309", "Ashford Timber");
        Expense("25");
        user.Click("Save & New");
        EXPECT_NE(user.Message(), "");
        user.Answer("OK");
        // Save & New may clear the window only after a save that worked, so the amount must still
        // be there.
        user.Expect("310", "25.00");
        user.Click("Revert");
        user.Close();
    }
    EXPECT_EQ(Balances(), "");
}

TEST_F(Bills, WhatAnotherUserIsChangingStaysOfItsKind) {
    const uint32_t bill = Store<CBill>(lamp, "2");
    OtherProgram other(PathOf("books.brn"));
    ASSERT_EQ(other.Ask("edit " + std::to_string(bill)), "done");
    Show(TVIEW_BILL, bill);
    user.Click("Credit");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    user.Expect("Bill", "Yes");
    // Ending the other program frees the bill, and the same click that was turned away now goes
    // through.
    other.Kill();
    user.Click("Credit");
    user.Expect("Credit amount", "40.00");
    user.Click("Revert");
}

TEST_F(Bills, AReceiptThatIsBeingBilledElsewhereCannotBeChosen) {
    const uint32_t receipt = Store<CItemReceipt>(lamp, "6");
    OtherProgram other(PathOf("books.brn"));
    ASSERT_EQ(other.Ask("edit " + std::to_string(receipt)), "done");
    BillTheReceipt();
    EXPECT_THAT(user.Message() + user.Window(), HasSubstr("Select Item Receipt"));
    user.Answer("OK");
    other.Kill();
    // The selection window stayed open after the refusal, so OK is enough to bill the six lamps.
    user.Click("OK");
    user.Expect("Amount due", "120.00");

    // Now the roles are reversed: the open bill window holds the receipt, and a new program cannot
    // edit it.
    OtherProgram next(PathOf("books.brn"));
    EXPECT_EQ(next.Ask("edit " + std::to_string(receipt)), "failed");
}

TEST_F(Bills, AKillWhileBillingLeavesEachAsReceiptOrAsBill) {
    constexpr int64_t kReceipts = 40;
    std::string lines;
    for (int64_t n = 0; n < kReceipts; ++n) {
        Store<CItemReceipt>(lamp, "1");
        lines +=
            "open bill_for_itemreceipts\ntype Vendor \"Ashford Timber\"\nclick 1\nclick OK\n"
            "click \"Save & Close\"\n";
    }
    // The child bills the receipts one by one while this process counts. The loop also checks that
    // the child is still running, so a script that ends early fails the test instead of leaving it
    // waiting for ever.
    const pid_t biller = StartPlaying(lines);
    while (Count(TVIEW_BILL) < 3) ASSERT_EQ(waitpid(biller, nullptr, WNOHANG), 0);
    kill(biller, SIGKILL);
    // Waits until the child is really gone before counting. Forty documents in total means that
    // the kill neither lost a receipt nor left one beside its bill, and at 20.00 each they come to
    // 800.00 in either form.
    waitpid(biller, nullptr, 0);
    EXPECT_EQ(Count(TVIEW_BILL) + Count(TVIEW_ITEMRECEIPT), kReceipts);
    EXPECT_EQ(Balances(), "Stock 800.00, Accounts Payable -800.00");
}

}  // namespace
