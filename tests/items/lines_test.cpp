// Rows of items and expenses: what an item brings to its line, how amounts follow, groups, and what is
// stored.

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionlines.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/transactionform.h"
#include "tests/support/billtest.h"

// Enters bills and invoices partly through the window and partly through the transaction behind
// it; both work on the same document, so a change made in one can be checked in the other. Lines
// shows the document as it stands, saved or not, while Balances shows what a save has posted. This
// first test covers the whole way: enter, save, reopen, change and save again.
TEST_F(BillTest, ABillIsEnteredLineByLineAndOpensAgain) {
    Open();
    user.Type("Vendor", "Ashford Timber");
    user.Type("Ref. No.", "A-17");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Amount", "300");
    user.Click("Items");
    user.Cell(1, "Item", "Lamp");
    user.ExpectCell(1, "Description", "Lamp");
    user.ExpectCell(1, "Amount", "12.50");
    user.Cell(1, "Qty", "4");
    user.ExpectCell(1, "Amount", "50.00");
    user.Cell(2, "Item", "Delivery");
    user.Cell(2, "Customer:Job", "Miller");
    // Naming a customer makes the line billable by itself.
    user.ExpectCell(2, "Billable?", "Yes");
    // Rent 300.00, four lamps at 12.50 and a delivery at 25.00 make 375.00.
    user.Expect("Amount Due", "375.00");
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Balances(), "Stock 50.00, Accounts Payable -375.00, Goods Sold 25.00, Rent 300.00");

    user.Open("bill", "A-17");
    user.Expect("Amount Due", "375.00");
    user.Click("Expenses");
    user.ExpectCell(1, "Account", "Rent");
    user.Click("Items");
    user.ExpectCell(1, "Qty", "4");
    user.ExpectCell(2, "Amount", "25.00");
    // The amount of a stored bill stands until it is typed anew.
    user.Cell(1, "Qty", "6");
    // Six lamps are 75.00, so the lines come to 400.00 while the bill still says 375.00. The save
    // is refused until the two agree.
    user.Click("Save & Close");
    user.Answer("Yes");
    user.ExpectMessage("differs from what the lines come to");
    user.Answer("OK");
    user.Type("Amount Due", "400");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "Stock 75.00, Accounts Payable -400.00, Goods Sold 25.00, Rent 300.00");
}

TEST_F(BillTest, QuantityPriceAndAmountFollowEachOther) {
    CTransaction* bill = Open()->GetTransaction();
    CTarget* added = nullptr;
    ASSERT_EQ(bill->AddTarget(&added), kOk);
    auto* line = static_cast<CItemTarget*>(added);
    // Quantity, unit, price and amount in one string, so that a setter which disturbs one of the
    // others is noticed.
    auto shows = [line] {
        return std::string(Money2Str(line->GetUOMQuantity()).c_str()) + " " + line->GetUnitString().c_str() +
               " at " + Money2Str(line->GetUOMProperUnitPrice(), kMoneyRate).c_str() + " is " +
               Money2Str(line->GetAmount()).c_str();
    };
    line->SetItem(cable);
    // Without a quantity the amount is that of one piece, but the quantity stays blank.
    EXPECT_EQ(shows(), " metre at 0.45 is 0.45");
    line->SetUOMQuantity(String2Qnty("3"));
    EXPECT_EQ(shows(), "3 metre at 0.45 is 1.35");
    line->SetUnitString("roll");  // the number that stands there stays
    // A roll has 50 metres, so the price becomes 50 times 0.45, or 22.50, and three rolls are
    // 67.50.
    EXPECT_EQ(shows(), "3 roll at 22.50 is 67.50");
    // GetQuantity counts base units: 3 rolls of 50 metres.
    EXPECT_EQ(Money2Str(line->GetQuantity()), "150");
    line->SetAmount(Money("60"));
    // A typed amount changes the price, not the quantity: 60 divided by 3 is 20.00.
    EXPECT_EQ(shows(), "3 roll at 20.00 is 60.00");
    line->SetUOMProperUnitPrice(String2Qnty("0.33333"));
    // Three times 0.33333 is 0.99999, which is rounded to 1.00. The price keeps its five places.
    EXPECT_EQ(shows(), "3 roll at 0.33333 is 1.00");
    // The set of this item has no such unit. The line stays as it was, and the bill's own amount
    // is its opposite, -1.00.
    EXPECT_EQ(line->SetUnitString("pound"), kErrNoSuchUnit);
    EXPECT_EQ(bill->GetAmount(), Money("-1.00"));
    line->SetItem(CItem());
    // Taking the item away leaves no figure at all, which is different from an amount of zero.
    EXPECT_FALSE(line->GetAmount().HasFigure());
    EXPECT_TRUE(line->GetAccnt().IsNotValid());
}

// What is sold leaves the stock and is stored negative; a percentage applies to the line above it, and the
// total follows always.
TEST_F(BillTest, LinesOfAnInvoiceAreShownPositiveAndStoredNegative) {
    CTransactionForm* form = Open(TVIEW_INVOICE);
    user.Type("Customer:Job", "Miller");
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, "Quantity", "2");
    user.ExpectCell(1, "Amount", "100.00");
    user.Cell(2, "Item", "Discount");
    // The discount is ten percent of the 100.00 above it.
    user.ExpectCell(2, "Amount", "-10.00");
    user.Cell(3, "Item", "Subtotal");
    user.ExpectCell(3, "Amount", "90.00");
    user.Cell(1, "Quantity", "4");
    // Changing row 1 carries on through the rows below: 200.00 less 20.00 is 180.00.
    user.ExpectCell(2, "Amount", "-20.00");
    user.Expect("Total", "180.00");
    EXPECT_EQ(Lines(*form->GetTransaction()), "-4 Delivery -200.00, Discount 20.00, Subtotal -180.00");
    user.Click("Save & Close");
    // The subtotal is a line but posts nothing; otherwise Sales would get the 180.00 twice.
    EXPECT_EQ(Balances(), "Accounts Receivable 180.00, Sales -180.00");
}

TEST_F(BillTest, AGroupComesAndGoesAsOne) {
    CTransactionForm* form = Open();
    user.Type("Vendor", "Ashford Timber");
    user.Click("Items");
    user.Cell(1, "Item", "Lamp Set");
    // One entry brings four rows: the head, Lamp, Delivery and the end that carries the sum.
    EXPECT_EQ(TableGetTotRows(ItemsOf(form)), 4);
    user.Cell(1, "Qty", "3");
    // A set has two lamps and one delivery, so three sets give 6 at 12.50 and 3 at 25.00, together
    // 150.00. The head has no amount of its own.
    EXPECT_EQ(Lines(*form->GetTransaction()),
              "3 Lamp Set , 6 Lamp 75.00, 3 Delivery 75.00, Group End 150.00");
    user.Cell(5, "Item", "Drill");
    user.Expect("Amount Due", "230.00");

    // Whoever deletes the head must delete the whole group, so the number of rows to go is asked
    // for first.
    EXPECT_EQ(form->GetTransaction()->GetNumTargetsToDelete(0), 4);
    EXPECT_EQ(form->GetTransaction()->DeleteTargetsAt(3, 1), kErrNotEditable);  // its end alone
    ScriptThread::Step([form] { EXPECT_TRUE(TableDeleteRows(ItemsOf(form), 0, 4, 1)); });
    EXPECT_EQ(Lines(*form->GetTransaction()), "Drill 80.00");
    user.Expect("Amount Due", "80.00");
    user.Cell(1, "Item", "Lamp Set");
    // Putting another item in the head's place takes the members and the end along.
    user.Cell(1, "Item", "Lamp");
    EXPECT_EQ(Lines(*form->GetTransaction()), "Lamp 12.50");
}

// Writes what it is told into one string, so that the order of the calls is checked as well as
// their rows: "-3x1" is one row deleted at row 3.
struct RowEvents {
    std::string heard;
    void Inserted(int32_t row, int32_t count) { Note("+", row, count); }
    void Deleted(int32_t row, int32_t count) { Note("-", row, count); }
    void Dropped(int32_t count) { heard += "blank" + std::to_string(count) + " "; }
    void Note(const char* what, int32_t row, int32_t count) {
        heard += what + std::to_string(row) + "x" + std::to_string(count) + " ";
    }
};

TEST_F(BillTest, BlankLinesAreNotStoredAndWhoeverAskedForRowsIsNotTold) {
    CTransaction* bill = Open()->GetTransaction();
    RowEvents events;
    // Kept in a variable because the same functor is handed to InsertTargetAt below, which then
    // leaves it out when telling of the row.
    const RowsFunctor inserted(&events, &RowEvents::Inserted);
    bill->AdviseItemTargetInserted(inserted);
    bill->AdviseItemTargetDeleted(RowsFunctor(&events, &RowEvents::Deleted));
    bill->AdviseBlankMiddleTargetsRemoved(CBFunctor1<int32_t>(&events, &RowEvents::Dropped));
    bill->SetName(timber);
    for (int32_t row = 0; row < 3; ++row) bill->InsertTargetAt(row);
    bill->InsertTargetAt(3, inserted);
    // The fourth row was inserted with that functor and is not heard of. The exchange empties the
    // string for the save.
    EXPECT_EQ(std::exchange(events.heard, ""), "+0x1 +1x1 +2x1 ");
    CItemTarget* kept = bill->GetItemTarget(2);
    // The line is used after it has left the bill, so the test holds a reference until the Release
    // at the end.
    kept->AddRef();
    kept->SetItem(lamp);
    ScriptThread::Step([bill] { EXPECT_EQ(bill->SaveKeepEditing(true), kOk); });
    // Blank rows go from the bottom up, so the numbers of those still to go stay right. The last
    // call counts 2, not 3: the blank row behind the lamp is not a middle one.
    EXPECT_EQ(events.heard, "-3x1 -1x1 -0x1 blank2 ");
    EXPECT_EQ(Lines(*bill), "1 Lamp 12.50");
    EXPECT_EQ(bill->GetTargetRow(kept), 0);

    // A line that is kept beyond its place reads as blank.
    ASSERT_EQ(bill->CheckEditable(nullptr), kOk);
    EXPECT_EQ(bill->DeleteAllItemTargets(), kOk);
    EXPECT_TRUE(kept->IsBlank());
    EXPECT_EQ(kept->SetItem(drill), kErrNotEditable);
    kept->Release();
}

TEST_F(BillTest, WhatIsMissingOnALineIsTold) {
    UseSites();
    Open();
    user.Click("Items");
    // A cost alone makes the line more than blank, so it is not dropped silently at the save.
    user.Cell(1, "Cost", "12");
    user.Click("Save & Close");
    // The vendor is asked for before the lines are looked at.
    user.ExpectMessage("needs a vendor");
    user.Answer("OK");
    user.Type("Vendor", "Ashford Timber");
    user.Click("Save & Close");
    user.ExpectMessage("has no item or account");
    user.Answer("OK");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Site", "Shelf");
    user.ExpectMessage("can't be used here");
    user.Answer("OK");
    user.Cell(1, "Site", "Shop");
    user.Cell(1, "Bin", "Store:Shelf");
    user.ExpectMessage("can't be used here");  // it is a bin of another site
    user.Answer("OK");
    user.Cell(1, "Bin", "");
    user.Click("Save & Close");
    // The item has brought its own cost of 12.50 in place of the 12 typed before it.
    EXPECT_EQ(Balances(), "Stock 12.50, Accounts Payable -12.50");
}

// Two taxes on what is taxable, each rounded by itself, behind every other line.
TEST_F(BillTest, SalesTaxFollowsTheTaxableLines) {
    const CItem city = MakeTax("City", "2.25%"), state = MakeTax("State", "6%");
    CItem both;
    both.SetName("Bay City");
    both.SetType(KxEnumerations::kItemSalesTaxGroup);
    ASSERT_TRUE(both.Save());
    // Members are given by record number, so the two taxes and the group are stored first.
    ASSERT_TRUE(both.SetMembers({{city.GetRecNum()}, {state.GetRecNum()}}));

    CTransaction* invoice = Open(TVIEW_INVOICE)->GetTransaction();
    invoice->SetName(miller);
    // A lamp is no tax; the invoice refuses it and can still take the right item next.
    EXPECT_EQ(invoice->SetTxnSalesTaxItem(lamp), kErrItemNotAllowed);
    EXPECT_EQ(invoice->SetTxnSalesTaxItem(both), kOk);
    auto add = [&](const CItem& item, const char* code) {
        CTarget* line = nullptr;
        invoice->AddTarget(&line);
        static_cast<CItemTarget*>(line)->SetItem(item);
        CSalesTaxCode tax;
        tax.StringToItem(code);
        line->SetSalesTaxCode(tax);
    };
    add(delivery, "Non");
    add(delivery, "Tax");
    // The amount is negative as on any sale line. The first delivery is marked "Non" and stays out
    // of the tax.
    invoice->GetItemTarget(1)->SetAmount(Money("-33.33"));
    EXPECT_EQ(invoice->GetTaxTargetCount(), 3);
    EXPECT_EQ(invoice->GetRowCount(), 5);
    // 2.25% of 33.33 is 0.749925, rounded to 0.75; 6% is 1.9998, rounded to 2.00. Together they
    // are the 2.75 below.
    EXPECT_EQ(invoice->GetTaxTarget(1)->GetAmount(), Money("-0.75"));
    EXPECT_EQ(invoice->GetTxnSalesTaxTotal(), Money("-2.75"));
    ScriptThread::Step([=] { EXPECT_EQ(invoice->SaveKeepEditing(true), kOk); });
    // 50.00 and 33.33 are sales of 83.33; with the tax the customer owes 86.08.
    EXPECT_EQ(Balances(), "Accounts Receivable 86.08, Sales Tax Payable -2.75, Sales -83.33");
    ASSERT_EQ(invoice->CheckEditable(nullptr), kOk);
    EXPECT_EQ(invoice->SetTxnSalesTaxItem(CItem()), kOk);
    // Without a tax item the three tax rows go, and the two deliveries remain.
    EXPECT_EQ(invoice->GetRowCount(), 2);
    EXPECT_EQ(invoice->GetAmount(), Money("83.33"));
}
