// What the right button offers in the windows of sales.

#include "tests/orders/orderstest.h"
#include "tests/support/rightclick.h"

namespace {

using SalesMenus = OrdersTest;
// The date has a number of its own on the order's window, unlike on the three others.
constexpr int16_t kDate = 610, kDateOfOrder = 30008;
constexpr int32_t kRevert = 121, kPending = 507;

TEST_F(SalesMenus, EachWindowTakesBackWhatWasTyped) {
    constexpr int32_t kCopyLine = 3125, kMemorize = 137, kDelete = 135, kAttach = 5207;
    const Items lamps{{"Desk Lamp", 2}};
    const std::pair<TViewType, uint32_t> stored[] = {{TVIEW_INVOICE, Store<CInvoice>(kCooper, lamps)},
                                                     {TVIEW_CASHSALE, Store<CCashSale>(kCooper, lamps)},
                                                     {TVIEW_CREDMEMO, Store<CCreditMemo>(kCooper, lamps)},
                                                     {TVIEW_SALESORDER, Store<CSalesOrder>(kCooper, lamps)}};
    for (const auto& [view, recNum] : stored) {
        Open(view, recNum);
        user.Cell(1, view == TVIEW_SALESORDER ? "Ordered" : "Quantity", "3");
        user.Type("Memo", "for the hall");
        // RightClick chooses its second argument and returns what the menu offered. The menu may
        // hold more than the five commands named here.
        EXPECT_THAT(RightClick(view == TVIEW_SALESORDER ? kDateOfOrder : kDate, kRevert),
                    testing::IsSupersetOf({kCopyLine, kRevert, kMemorize, kDelete, kAttach}));
        user.Expect("Memo", "");
        // 2 x 48.00 with 8.25 % tax. Had the 3 stayed, it would be 155.88.
        user.Expect("Total", "103.92");
        user.Close();
    }
}

TEST_F(SalesMenus, LeadToTheRegisterAndToFinanceCharges) {
    constexpr int32_t kUseRegister = 185, kRegisterOfLine = 387, kFinanceCharges = 421;
    const Items lamps{{"Desk Lamp", 2}};
    for (const auto& [view, recNum] : {std::pair(TVIEW_CASHSALE, Store<CCashSale>(kCooper, lamps)),
                                       std::pair(TVIEW_CREDMEMO, Store<CCreditMemo>(kCooper, lamps))}) {
        Open(view, recNum);
        EXPECT_THAT(RightClick(kDate, kUseRegister), testing::Contains(kRegisterOfLine));
        // The register belongs to the account that the document posts to: a receipt's money goes
        // to Undeposited Funds, a credit memo lowers Accounts Receivable.
        user.Expect("2", view == TVIEW_CASHSALE ? "Undeposited Funds" : "Accounts Receivable");
        // Once for the register and once for the document beneath it.
        user.Close();
        user.Close();
    }
    Open(TVIEW_INVOICE);
    RightClick(kDate, kFinanceCharges);
    user.ExpectMessage("Finance charges are not set up yet");
    user.Answer("No");
}

TEST_F(SalesMenus, APendingReceiptPostsNothing) {
    Open(TVIEW_CASHSALE);
    user.Cell(1, "Item", "Desk Lamp");
    // Marks the new receipt as pending; the same command takes the mark off again below.
    RightClick(kDate, kPending);
    user.Click("Save");
    EXPECT_EQ(BalanceOf("Undeposited Funds"), "");
    RightClick(kDate, kPending);
    // The receipt is already stored, so saving the change asks first. Now 48.00 and 3.96 tax reach
    // the account.
    SaveChanges("Save");
    EXPECT_EQ(BalanceOf("Undeposited Funds"), "51.96");
}

}  // namespace
