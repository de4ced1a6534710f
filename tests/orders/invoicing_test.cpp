// Sales orders, and how they become invoices. Amounts are worked out by hand.

#include <random>

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/sales2purchaseorderhelper.h"
#include "host/documents/postingmodel/salesorder2invhelper.h"
#include "host/documents/templatedesigns/transactioncontent.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/linetable.h"
#include "src/sales/salesorder2invoice.h"
#include "tests/orders/orderstest.h"
#include "tests/support/places.h"
#include "tests/support/putaway.h"

namespace {

// Object numbers on the order's window. Shows takes them, and so tells whether a stamp is visible.
constexpr int16_t kInFullStamp = 30078, kClosedStamp = 30079;

// Orders are stored without a window, invoiced through the windows as a user would do it, and then
// read back from the books or from a newly opened window. InvoicePart is the usual road;
// InvoiceAll goes past the windows and returns the bare result code.
struct InvoicingTest : OrdersTest {
    // Stops at the picker of lines, so that a test can change ticks and quantities there before
    // its own OK.
    void ChooseLinesOf(uint32_t order) {
        Open(TVIEW_SALESORDER, order);
        user.Click("kxw:createinv");
        user.Click("Create invoice for selected items.");
        user.Click("OK");
    }
    // Types a quantity into row 1 alone, so the other lines go onto the invoice with what the
    // picker proposes for them. With 12 desk lamps and 2 lampshades ordered, "5" leaves 7 lamps
    // and no lampshade open.
    uint32_t InvoicePart(uint32_t order, const char* quantity) {
        ChooseLinesOf(order);
        user.Cell(1, "To Invoice", quantity);
        user.Click("OK");
        return SaveAndClose();
    }
    uint32_t SaveAndClose() {
        user.Click("Save");
        // Read between Save and Close: the invoice has to be stored to have its number, and after
        // Close another window is in front.
        const uint32_t recNum = Front().GetRecNum();
        user.Close();
        return recNum;
    }
    static HRESULT InvoiceAll(uint32_t recNum) {
        Sale<CSalesOrder> order(recNum);
        return SalesOrder2InvoiceCreate(order.trans, nullptr, false, nullptr, true);
    }
};

TEST_F(InvoicingTest, TheMenuOfTheNamesBeginsAnOrderForTheChosenCustomer) {
    constexpr int32_t kCreateOrder = 1565;
    const auto chooseFor = [&](const char* name) {
        int row = 1;
        while (user.CellText(row, "Name") != name) ++row;
        bool isOffered = false;
        ScriptThread::Step([&] {
            // The rows are counted from 1 by user and from 0 by the table, hence row - 1.
            TableSelectRow(FormWinGetObjRefHandle(FrontFormWindow(), 1), row - 1, 0, 0, 1);
            FormObjTag* table = FormWinGetObjHandle(FrontFormWindow(), 1);
            MenuInfo* menu = Input::OpenContextMenu(table);
            const MenuLine& last = menu->GetMenu()->lines.back();
            // The command has to be the last line of the menu and enabled. Otherwise the menu is
            // closed with 0 in place of the command.
            isOffered = last.item == kCreateOrder && last.isEnabled;
            Input::CloseContextMenu(table, menu, isOffered ? kCreateOrder : 0);
        });
        return isOffered;
    };
    user.Open("name_list");
    SalesPrefs().SetSalesOrderEnableFlag(false);
    EXPECT_FALSE(chooseFor(kCooper));
    SalesPrefs().SetSalesOrderEnableFlag(true);
    ASSERT_TRUE(chooseFor(kCooper));
    EXPECT_EQ(Front().GetTViewType(), TVIEW_SALESORDER);
    user.Expect("Customer:Job", kCooper);
}

TEST_F(InvoicingTest, APickListNamesAGroupUntilAllOfItIsGone) {
    Open(TVIEW_SALESORDER);
    user.Type("Customer:Job", kCooper);
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Ordered", "10");
    user.Cell(2, "Item", "Reading Corner");
    user.Cell(2, "Ordered", "3");
    const uint32_t order = SaveAndClose();
    // Loads the order anew at each call, so it shows what the last invoice left. The bar after
    // each cell lets "|6|" match a whole cell and not the end of 16.
    const auto pickList = [&] {
        Sale<CSalesOrder> stored(order);
        std::string cells;
        for (const FormContent::Line& line :
             ContentOf(*stored.trans, *stored->GetFormStyle(), kPrintPickList).lines) {
            for (const QString& cell : line.cells) cells += cell.toStdString() + "|";
        }
        return cells;
    };
    EXPECT_THAT(pickList(), testing::ContainsRegex("Reading Corner.*[|]3[|]"));
    // Row 1 is the lamp, so 4 of 10 go and 6 stay. The group is invoiced with its full 3 and
    // leaves the list.
    InvoicePart(order, "4");
    EXPECT_THAT(pickList(), testing::Not(testing::HasSubstr("Reading Corner")));
    EXPECT_THAT(pickList(), testing::HasSubstr("|6|"));
}

TEST_F(InvoicingTest, APickingStampFollowsTheOrder) {
    constexpr int16_t kNotPicked = 30095, kInvoiced = 30100;
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 3}});
    Settings("[PickWorkflow]\nOffered=true\n");
    Open(TVIEW_SALESORDER, order);
    EXPECT_TRUE(Shows(kNotPicked) && !Shows(kInvoiced));
    // One of three is enough to change the stamp, though two are still open.
    InvoicePart(order, "1");
    Open(TVIEW_SALESORDER, order);
    EXPECT_TRUE(Shows(kInvoiced) && !Shows(kNotPicked));
    // The environment outlives a test, so a value left in it would reach later tests of the same
    // process.
    unsetenv("BRENNICK_REMOTE");
}

TEST_F(InvoicingTest, AnOrderPostsNothingAndNeedsItsCustomer) {
    user.Open("salesorder");
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Ordered", "3");
    EXPECT_FALSE(Shows(30077));
    user.Click("Save");
    Refused("Choose the name");
    // Making an invoice asks for the customer as well, with a message of its own.
    user.Click("kxw:createinv");
    Refused("Choose the customer of this sales order");
    user.Type("Customer:Job", kCooper);
    // 3 x 48.00 is 144.00, and 8.25 % tax adds 11.88.
    user.Expect("Total", "155.88");
    user.Click("Save");
    // The saved order counts as quantity on order, while receivables, income and stock have no
    // balance, which BalanceOf gives as empty text.
    EXPECT_EQ(OnOrder("Desk Lamp"), "3");
    for (const char* account : {"Accounts Receivable", "Sales:Lamps", "Inventory:Finished Lamps"})
        EXPECT_EQ(BalanceOf(account), "");
}

TEST_F(InvoicingTest, ChangingVoidingOrDeletingAnInvoiceGivesTheQuantityBack) {
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 12}});
    const uint32_t first = InvoicePart(order, "5"), second = InvoicePart(order, "3");
    // 5 + 3 lamps at 48.00, without tax for the school.
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "384.00");
    Open(TVIEW_SALESORDER, order);
    user.ExpectCell(1, "Invoiced", "8");
    user.ExpectCell(1, "Backordered", "4");
    user.Close();
    {
        Sale<CInvoice> invoice(first);
        // 11 and the 3 of the other invoice make 14, more than the 12 ordered. What is on order
        // stops at 0 instead of becoming -2, and the order counts as invoiced in full.
        invoice->GetItemTarget(0)->SetQuantity(invoice.Signed(11));
        ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
        EXPECT_EQ(OnOrder("Desk Lamp"), "0");
        EXPECT_EQ(ReadOrderState(order), OrderState::kInFull);
        // A void invoice takes nothing from the order any more, so 12 - 3 = 9 are open again.
        // Deleting the second invoice below gives back its 3 too.
        invoice->Void();
        ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
        EXPECT_EQ(OnOrder("Desk Lamp"), "9");
    }
    ASSERT_EQ(Sale<CInvoice>(second)->Delete(nullptr), kOk);
    EXPECT_EQ(OnOrder("Desk Lamp"), "12");
}

TEST_F(InvoicingTest, PercentagesAreWorkedOutAnewAndLinesWithoutQuantityGoOnce) {
    // Delivery has no quantity that could be split, so it goes whole onto the first invoice and is
    // missing from the second.
    const uint32_t order = Store<CSalesOrder>(
        kSchool, {{"Desk Lamp", 10}, {"Delivery", 0}, {"Subtotal", 0}, {"Trade Discount", 0}});
    CItem lamp = Item("Desk Lamp");
    ASSERT_TRUE(lamp.AcquireWriteLock(nullptr));
    // The new price must not reach the invoices: they take the 48.00 that the order was stored
    // with.
    lamp.SetSalesPrice(String2Qnty("99"));
    ASSERT_TRUE(lamp.Save());
    // 4 x 48.00 + 18.00 is 210.00, of which 5 % is 10.50. Copying the discount of the whole order,
    // worked out on 498.00, would give 24.90.
    EXPECT_EQ(Lines(*Sale<CInvoice>(InvoicePart(order, "4")).trans),
              "4 Desk Lamp 192.00, Delivery 18.00, Subtotal 210.00, Trade Discount -10.50");
    Open(TVIEW_SALESORDER, order);
    user.Click("kxw:createinv");
    // OK without a choice takes the answer that is already set, and that brings over what is left:
    // 6 lamps for 288.00, with 14.40 off.
    user.Click("OK");
    EXPECT_EQ(Lines(Front()), "6 Desk Lamp 288.00, Subtotal 288.00, Trade Discount -14.40");
    user.ExpectCell(1, "Prev. Invoiced", "4");
    SaveAndClose();
    Open(TVIEW_SALESORDER, order);
    EXPECT_TRUE(Shows(kInFullStamp));
    user.Click("kxw:createinv");
    user.Click("OK");
    Refused("There is nothing to invoice");
}

TEST_F(InvoicingTest, TheDiscountOfOneOrderLeavesTheOthersAlone) {
    Store<CSalesOrder>(kSchool, {{"Lampshade", 2}});
    Store<CSalesOrder>(kSchool, {{"Fitting", 2}, {"Subtotal", 0}, {"Trade Discount", 0}});
    OpenInvoice();
    user.Type("Customer:Job", kSchool);
    user.Click("Select All");
    user.Click("OK");
    user.Click("OK");
    // A subtotal is put in after the lampshades, so that the subtotal of the other order starts
    // behind it and comes to 110.00, with 5.50 off. Without it the lampshades would count too, for
    // 154.00 and a discount of 7.70.
    EXPECT_EQ(Lines(Front()),
              "2 Lampshade 44.00, Subtotal 44.00, 2 Fitting 110.00, Subtotal 110.00, Trade Discount -5.50");
    user.ExpectCell(3, "S.O. No.", "2");
}

TEST_F(InvoicingTest, ThePickerSaysThatNothingIsTicked) {
    Store<CSalesOrder>(kSchool, {{"Lampshade", 2}});
    OpenInvoice();
    // Typing a customer who has an open order brings up the picker, where nothing is ticked yet.
    // Cancel leaves the invoice without lines.
    user.Type("Customer:Job", kSchool);
    user.Click("OK");
    Refused("Nothing is ticked");
    user.Click("Cancel");
    EXPECT_EQ(Lines(Front()), "");
}

TEST_F(InvoicingTest, OfAVoidOrderNothingIsInvoicedOrBought) {
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Lampshade", 2}});
    Open(TVIEW_SALESORDER, order);
    user.Click("Void Sales Order");
    SaveChanges("Save");
    // The voiding is saved by now, so the invoice and the purchase order both find nothing open.
    user.Click("kxw:createinv");
    user.Click("OK");
    Refused("There is nothing to invoice");
    user.Click("Create Purchase Order");
    user.Click("OK");
    Refused("Nothing that is still open on this sales order can be bought");
}

TEST_F(InvoicingTest, TicksFollowGroupsAndQuantities) {
    // Row 1 is the fitting, row 2 the group, and rows 3 and 4 are its floor lamps and desk lamps.
    // They start out ticked.
    ChooseLinesOf(Store<CSalesOrder>(kSchool, {{"Fitting", 2}, {"Reading Corner", 2}}));
    user.Expect("Select All", "Yes");
    // Clearing one member clears its group as well, and Select All with it.
    user.ClickCell(3, "Take");
    user.Expect("Select All", "No");
    user.ExpectCell(2, "Take", "No");
    user.Cell(1, "To Invoice", "-1");
    Refused("can't be negative");
    user.ExpectCell(1, "To Invoice", "");
    // Now neither the fitting nor the group gives a line, so OK has nothing to pass on.
    user.ClickCell(1, "Take");
    user.Click("OK");
    Refused("There is nothing to invoice");
    // A quantity typed for one member takes the whole group back in, the floor lamps with their
    // full 2. Select All stays off because the fitting is still out.
    user.Cell(4, "To Invoice", "1");
    user.ExpectCell(2, "Take", "Yes");
    user.Expect("Select All", "No");
    user.Click("OK");
    // The heading of the group has neither quantity nor amount, hence the blank before its comma.
    EXPECT_THAT(Lines(Front()),
                testing::StartsWith("Reading Corner , 2 Floor Lamp 259.00, 1 Desk Lamp 48.00"));
}

TEST_F(InvoicingTest, AClosedOrderHoldsNothingAndCanBeOpenedAgain) {
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 12}, {"Lampshade", 2}});
    Open(TVIEW_SALESORDER, order);
    // Closing one line releases its 12 lamps, while the lampshades stay on order.
    user.ClickCell(1, "Clsd");
    SaveChanges("Save");
    EXPECT_EQ(OnOrder("Desk Lamp") + " " + OnOrder("Lampshade"), "0 2");
    user.Click("Closed");
    EXPECT_TRUE(Shows(kClosedStamp));
    SaveChanges("Save");
    EXPECT_EQ(ReadOrderState(order), OrderState::kClosed);
    // The second click opens the order again, including the line that had been closed by itself
    // before: its 12 lamps are back.
    user.Click("Closed");
    SaveChanges("Save");
    EXPECT_EQ(OnOrder("Desk Lamp"), "12");
}

TEST_F(InvoicingTest, WhatWasInvoicedStaysOnTheOrder) {
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 12}});
    // The invoice stays open in its window, and the first refusal below is about that.
    OpenInvoice(InvoicePart(order, "5"));
    Open(TVIEW_SALESORDER, order);
    user.Type("Memo", "soon");
    Refused("while an invoice that was made from it is open");
    // With the windows gone, no open invoice stands in the way. What is refused from here on is
    // refused by the order itself because of its 5 invoiced lamps: another item, a deleted line,
    // another customer.
    ScriptThread::Step([] {
        while (FormWinTag* window = FrontFormWindow()) SendMessageA(window->handle, kWmCloseNow, 0, 0);
    });
    Sale<CSalesOrder> changed(order);
    EXPECT_EQ(changed->GetOrderLine(0)->SetItem(Item("Bulb")), kErrLineInvoiced);
    EXPECT_EQ(changed->DeleteTargetsAt(0, 1), kErrLineInvoiced);
    EXPECT_EQ(changed->SetName(changed.Name(kCooper)), kErrOrderInvoiced);
}

TEST_F(InvoicingTest, ThePickListHasWhatIsLeftAndNoPrices) {
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 12}, {"Lampshade", 2}});
    InvoicePart(order, "5");
    Sale<CSalesOrder> stored(order);
    // 5 lamps and both lampshades are invoiced, so one line with 12 - 5 = 7 remains.
    const FormContent list = ContentOf(*stored.trans, *stored->GetFormStyle(), kPrintPickList);
    ASSERT_EQ(list.lines.size(), 1U);
    EXPECT_THAT(list.lines[0].cells, testing::Contains(QString("7")));
    // Without the pick list option the content keeps the total of the whole order, 12 x 48.00 + 2
    // x 22.00.
    EXPECT_EQ(ContentOf(*stored.trans, *stored->GetFormStyle()).totals.back().text.toStdString(), "$620.00");
}

TEST_F(InvoicingTest, WhatOtherOrdersHoldIsNotAvailable) {
    StockPrefs().SetAvailIsOnHandMinusOnSO(true);
    StockPrefs().SetWarnSalesQty(1);
    SetOneTimeMessageAsked(2610);
    const BalType onHand = StockOn(Item("Floor Lamp").GetRecNum(), GetSystemDate()).quantity;
    // One less than is on hand, so that the window can raise a saved line to the full stock. With
    // 10 on hand the order holds 9; if those counted against it, 1 would be available for the 10
    // typed.
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Floor Lamp", int32_t(onHand.GetDollars()) - 1}});
    Open(TVIEW_SALESORDER, order);
    user.Cell(1, "Ordered", Text(onHand));  // its own are not held against it
    SaveChanges("Save & New");
    user.Cell(1, "Item", "Floor Lamp");
    user.Expect("Quantity on hand", Text(onHand));
    // To the new order the saved one is another order, which holds the whole stock and leaves 0.
    user.Expect("Quantity on other Sales Orders", Text(onHand));
    user.Expect("Quantity available", "0");
    user.Click("OK");
}

TEST_F(InvoicingTest, ADirectSaveLooksAtTheNumbersOfEveryLine) {
    const uint32_t plain = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 1}});
    // The desk lamp comes first and needs no number, the pendant lamp behind it does. A look at
    // the first line alone would let this order through.
    const uint32_t numbered = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 1}, {"Pendant Lamp", 1}});
    StockPrefs().SetMultiSite(false);  // or a line without a site is not looked at
    NumberPrefs().SetSerialNumberSales(true);
    NumberPrefs().SetSerialNumberTracking(true);
    NumberPrefs().SetSerialLotNumbersMandatory(true);
    CItem pendant = Item("Pendant Lamp");
    ASSERT_TRUE(pendant.AcquireWriteLock(nullptr));
    pendant.SetIsSerialLotNumberMandatory(true);
    ASSERT_TRUE(pendant.Save());
    EXPECT_EQ(InvoiceAll(plain), kOk);
    EXPECT_EQ(InvoiceAll(plain), kErrNothingToInvoice);
    // Refused as a whole: receivables stay at the 48.00 of the plain order, without the desk lamp
    // of this one.
    EXPECT_EQ(InvoiceAll(numbered), kErrFailure);
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "48.00");
}

TEST_F(InvoicingTest, APurchaseOrderTakesWhatIsLeftAndCanBeBoughtAtItsCost) {
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 12}, {"Subtotal", 0}});
    InvoicePart(order, "5");
    Sale<CSalesOrder> stored(order);
    CNPSalesTrans2PurchaseOrderHelper helper(*stored.trans);
    ASSERT_EQ(helper.PrepareToTransfer(nullptr), kOk);
    helper.TransferEntire();
    ASSERT_EQ(helper.FinishTransfer(), kOk);
    const CTransaction& purchase = *helper.GetPurchaseOrder();
    // The subtotal is nothing to buy and stays behind. 12 - 5 = 7 lamps are left, priced at the
    // cost of the item and not at its 48.00.
    ASSERT_EQ(purchase.GetItemTargetCount(), 1);
    EXPECT_EQ(Text(purchase.GetItemTarget(0)->GetUOMQuantity()), "7");
    EXPECT_TRUE(purchase.GetItemTarget(0)->GetUnitPrice() == Item("Desk Lamp").GetUnitCost());
}

TEST_F(InvoicingTest, OfTwoProgramsTheSecondIsRefused) {
    const uint32_t order = Store<CSalesOrder>(kSchool, {{"Desk Lamp", 2}});
    OtherProgram other(PathOf("sample.brn"));
    Hold(other, order);
    // The order can be opened while the other program holds it; the refusal comes when an invoice
    // is to be made.
    Open(TVIEW_SALESORDER, order);
    user.Click("kxw:createinv");
    Refused("sales order");
    other.Ask("unlock");
    user.Click("kxw:createinv");
    user.Click("OK");
    // The unsaved invoice now holds the order. Saving and closing it lets go, so the other program
    // is granted the lock at the end.
    EXPECT_NE(other.Ask("lock 2 0 " + std::to_string(order)), "granted");
    SaveAndClose();
    Hold(other, order);
}

TEST_F(InvoicingTest, AKilledProgramLeavesInvoicesWholeWithTheirLinks) {
    // At most 8 x 200 = 1600 of the 5000 hours can be invoiced, so the order doesn't run out
    // before the last kill.
    constexpr int kKills = 8, kInvoices = 200;
    Store<CSalesOrder>(kSchool, {{"Fitting", 5000}});
    const std::string script = PathOf("work.play");
    std::ofstream work(script);
    for (int n = 0; n < kInvoices; ++n) {
        // The clicks of InvoicePart with a quantity of 1, for the program to play by itself.
        work << "open \"Sales Order\" 1\nclick kxw:createinv\nclick \"Create invoice for selected "
                "items.\"\nclick OK\n"
             << "cell 1 \"To Invoice\" 1\nclick OK\nclick \"Save & Close\"\n";
    }
    // Writes out what is still buffered before another process reads the script.
    work.close();
    std::mt19937 random(20261226);
    for (int kill = 0; kill < kKills && !HasFailure(); ++kill) {
        const std::string before = OnOrder("Fitting");
        const pid_t process = fork();
        // If the program can't be started, _exit ends the child at once, so that it doesn't run on
        // as a second copy of the test.
        if (process == 0)
            _exit(execl(kBrennickProgram, "brennick", "play", script.c_str(), PathOf("sample.brn").c_str(),
                        nullptr));
        while (OnOrder("Fitting") == before && waitpid(process, nullptr, WNOHANG) == 0) usleep(1000);
        // An invoice has reached the books by now. A further delay below 50 ms lets the kill fall
        // at varying points of the work after it.
        usleep(random() % 50'000);
        ::kill(process, SIGKILL);
        // If the loop above has already collected the child, waitpid leaves this 0, which reads as
        // a normal end and fails the assertion.
        int status = 0;
        waitpid(process, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status)) << "its work ended by itself";
        // What left the order must match what was posted: with 4997 still on order, 3 hours at
        // 55.00 make 165.00. An invoice without its link, or a link without its invoice, would
        // upset this.
        const BalType hours =
            String2Qnty("5000") - QuantityOnOrder(TVIEW_SALESORDER, Item("Fitting").GetRecNum());
        EXPECT_EQ(BalanceOf("Accounts Receivable"), Text(Qnty2Bal(hours * String2Qnty("55"))));
    }
}

}  // namespace
