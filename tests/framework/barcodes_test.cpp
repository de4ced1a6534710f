// Scanned codes: known items, serial and lot numbers, and new items.

#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/hands.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/transactionform.h"
#include "src/purchases/purchaseobjects.h"
#include "src/styleforms/styleobjects.h"
#include "tests/support/billtest.h"
#include "tests/support/putaway.h"

// Plays a barcode reader against open transaction windows and checks which line a code ends up on.
// A known code raises the quantity of a line with its item or begins a line; an unknown one is
// offered as a serial number or a new item, and is typed as text when refused. The fixture gives
// three items their codes, and the tests compare the lines of the transaction after each scan.
// Many scan while a cell is still being edited or a message stands, where the order of taking over
// the typed text and counting the scan matters.
struct BarcodeTest : BillTest {
    void SetUp() override {
        BillTest::SetUp();
        Label(lamp, "4001");
        Label(drill, "4002");
        Label(cable, "4003");
    }
    static void Label(CItem& item, const char* code) {
        item.SetBarcode(code);
        ASSERT_TRUE(item.Save());
    }
    // Reads the transaction behind the window, not the table. A line reads quantity, item, amount,
    // as in "1 Lamp 12.50"; without a quantity it begins with the item, as in "Drill 80.00".
    std::string Lines() const { return BillTest::Lines(*FrontForm()->GetTransaction()); }
    // Whatever stands there.
    static void ScanNow(const char* code) { GetHands().Scan(FrontFormWindow(), code); }
    // Rows count from 0 here and in Input::EnterCell, but from 1 in user.Cell and user.ExpectCell.
    static std::string Numbers(int32_t row) {
        return FrontForm()->GetTransaction()->GetItemTarget(row)->GetSerialNumber().c_str();
    }
};

TEST_F(BarcodeTest, AnItemScannedTwiceIsOneLine) {
    for (TViewType view : {TVIEW_BILL, TVIEW_INVOICE}) {
        CTransactionForm* form = Open(view);
        user.Scan("4001");
        EXPECT_TRUE(IsOnScreen(ItemsOf(form)->object));
        user.Scan("4002");
        user.Scan("4001");
        EXPECT_EQ(form->GetTransaction()->GetItemTargetCount(), 2);
        user.ExpectCell(1, "Item", "Lamp");
        user.ExpectCell(1, QuantityColumn(), "2");
        user.ExpectCell(2, QuantityColumn(), "1");
        // Two characters are compared, so that the space after the 2 rules out a longer number.
        // The invoice shows 2 but stores -2.
        EXPECT_EQ(Lines().substr(0, 2), view == TVIEW_INVOICE ? "-2" : "2 ");
        // The last scan was the lamp again, so the cursor has gone back to its line from the
        // drill's.
        EXPECT_EQ(ItemsOf(form)->currentRow, 0);
        ScriptThread::Step([form] { SendMessageA(form->GetWindow(), kWmCloseNow, 0, 0); });
    }
}

// The 7 stands in a cell that hasn't been left. The scan must take it over before adding one: 7 +
// 1 = 8, and 8 × 12.50 = 100.00.
TEST_F(BarcodeTest, WhatIsBeingTypedInTheQuantityCounts) {
    CTransactionForm* form = Open();
    user.Scan("4001");
    const auto type = [form](const char* quantity) {
        ScriptThread::Step([=] {
            Input::EnterCell(ItemsOf(form), 0, ItemColumn::kQuantity);
            Input::TypeCell(ItemsOf(form), quantity);
        });
    };
    type("7");
    user.Scan("4001");
    EXPECT_EQ(Lines(), "8 Lamp 100.00");
    // The cell must not write its old 7 over the 8 when it is left.
    user.Click("Expenses");  // leaves the cell
    EXPECT_EQ(Lines(), "8 Lamp 100.00");
    // A negative quantity grows away from zero: -3 becomes -4, and the amount -4 × 12.50 = -50.00.
    ScriptThread::Step([form] { form->GetTransaction()->GetItemTarget(0)->SetQuantity(String2Qnty("-3")); });
    user.Scan("4001");
    EXPECT_EQ(Lines(), "-4 Lamp -50.00");
}

// A return is typed with its sign; one more unit of it is one more returned.
TEST_F(BarcodeTest, AReturnThatIsBeingTypedStaysOne) {
    CTransactionForm* form = Open();
    // Holds the form by reference, because the variable is given the invoice further down. The
    // column is asked of the form for the same reason.
    const auto type = [&form](const char* quantity) {
        ScriptThread::Step([&] {
            Input::EnterCell(ItemsOf(form), 0, form->GetQuantityColumnObjID());
            Input::TypeCell(ItemsOf(form), quantity);
        });
    };
    user.Scan("4001");
    type("-2");
    user.Scan("4001");
    EXPECT_EQ(Lines(), "-3 Lamp -37.50");
    type("-5");
    user.Scan("4001");
    EXPECT_EQ(Lines(), "-6 Lamp -75.00");
    type("4");
    user.Scan("4001");
    EXPECT_EQ(Lines(), "5 Lamp 62.50");
    type("7");
    user.Scan("4002");  // another item: what was typed belongs to the lamp
    EXPECT_EQ(Lines(), "7 Lamp 87.50, 1 Drill 80.00");

    ScriptThread::Step([form] { SendMessageA(form->GetWindow(), kWmCloseNow, 0, 0); });
    form = Open(TVIEW_INVOICE);  // sold units are stored as negative ones
    user.Scan("4001");
    type("7");
    user.Scan("4001");
    user.ExpectCell(1, QuantityColumn(), "8");
    // The typed 7 is a sale and counts as -7 in the transaction, so one more unit makes it -8
    // while the cell shows 8.
    EXPECT_EQ(form->GetTransaction()->GetItemTarget(0)->GetQuantity(), String2Qnty("-8"));
}

// The name in the open cell is taken over before a line is sought for the code. "Drill" therefore
// stays on the first line, and the lamp begins a second one instead of replacing it.
TEST_F(BarcodeTest, AnItemThatIsBeingTypedKeepsItsLine) {
    CTransactionForm* form = Open();
    const auto typeItem = [form](const char* name) {
        ScriptThread::Step([=] {
            Input::EnterCell(ItemsOf(form), 0, ItemColumn::kItem);
            Input::TypeCell(ItemsOf(form), name);
        });
    };
    user.Click("Items");
    user.Cell(1, "Description", "waits for its item");
    typeItem("Drill");
    user.Scan("4001");
    EXPECT_EQ(Lines(), "Drill 80.00, 1 Lamp 12.50");
    // Once "Cable" is taken over, the first line is no drill any more. The drill's code then finds
    // no line of its own and begins a third.
    typeItem("Cable");
    user.Scan("4002");  // it was on the first line until now
    EXPECT_EQ(Lines(), "Cable 0.45, 1 Lamp 12.50, 1 Drill 80.00");
}

// Two order lines of 2 and 5 lamps are linked to two bill lines of 2 each. With the ordered
// quantities in sight, a scan passes over a line that has reached its order and goes to the next.
TEST_F(BarcodeTest, WhatWasOrderedIsFilledLineByLine) {
    CTransactionForm* order = Open(TVIEW_PURCHORD);
    const auto add = [](CTransactionForm* form, const CItem& item, const char* quantity) {
        CTarget* line = nullptr;
        form->GetTransaction()->AddTarget(&line);
        static_cast<CItemTarget*>(line)->SetItem(item);
        static_cast<CItemTarget*>(line)->SetQuantity(String2Qnty(quantity));
        // The row of the line just added, by which the bill's lines are found for linking below.
        return form->GetTransaction()->GetTargetCount() - 1;
    };
    std::vector<uint32_t> ordered;
    ScriptThread::Step([&] {
        order->GetTransaction()->SetName(timber);
        for (const char* quantity : {"2", "5"}) add(order, lamp, quantity);
        // The order is saved before the record numbers of its lines are read, since the bill's
        // lines are linked by these numbers.
        ASSERT_EQ(order->GetTransaction()->SaveKeepEditing(true), kOk);
        for (int32_t row : {0, 1})
            ordered.push_back(order->GetTransaction()->GetItemTarget(row)->GetRecNum());
    });
    CTransactionForm* form = Open();
    ScriptThread::Step([&] {
        for (uint32_t line : ordered) {
            TargType* target = form->GetTransaction()->GetTEditHandle()->t->GetTarget(add(form, lamp, "2"));
            target->SetLinkedLine(line);
            target->SetLinkType(kLinkOrderBill);
        }
    });
    user.Scan("4001");
    EXPECT_EQ(Lines(), "3 Lamp 37.50, 2 Lamp 25.00") << "without the orders in sight the first line counts";
    // The first line now has 3 of 2 ordered, the second 2 of 5. The next lamp goes to the second
    // line, which makes it 3.
    ScriptThread::Step([&] { TableShowColumn(ItemsOf(form), ItemColumn::kOrdered, 1); });
    user.Scan("4001");
    EXPECT_EQ(Lines(), "3 Lamp 37.50, 3 Lamp 37.50");
}

TEST_F(BarcodeTest, TheLineThatWaitsForItsItemGetsIt) {
    StockPrefs().SetUoMFeature(2);
    CTransactionForm* form = Open();
    user.Click("Items");
    user.Cell(1, "Item", "Drill");
    user.Cell(2, "Description", "to be scanned");
    // The cursor is put on the second line, which has a description but no item. The scan fills
    // that line instead of adding a third.
    ScriptThread::Step([form] { Input::EnterCell(ItemsOf(form), 1, ItemColumn::kItem); });
    user.Scan("4001");
    EXPECT_EQ(Lines(), "Drill 80.00, 1 Lamp 12.50");
    user.Scan("4003");
    user.ExpectCell(3, "U/M", "metre");
    EXPECT_EQ(Lines(), "Drill 80.00, 1 Lamp 12.50, 1 Cable 0.45");
}

// The item is checked before a line is made: "No" to the inactive lamp leaves the bill without
// lines, and the payment item leaves the existing line as it was.
TEST_F(BarcodeTest, InactiveAndUnusableItemsLeaveNoLine) {
    lamp.SetIsHidden(true);
    ASSERT_TRUE(lamp.Save());
    CItem payment;
    payment.SetName("Payment");
    payment.SetType(KxEnumerations::kItemPayment);
    payment.SetBarcode("4009");
    ASSERT_TRUE(payment.Save());
    CTransactionForm* form = Open();
    user.Scan("4001");
    user.ExpectMessage("inactive");
    user.Answer("No");
    EXPECT_EQ(form->GetTransaction()->GetItemTargetCount(), 0);
    user.Scan("4001");
    user.Answer("Yes");
    EXPECT_EQ(Lines(), "1 Lamp 12.50");
    user.Scan("4009");
    user.ExpectMessage("can't be used here");
    user.Answer("OK");
    EXPECT_EQ(Lines(), "1 Lamp 12.50");
}

TEST_F(BarcodeTest, AnUnknownCodeMayBeASerialNumber) {
    UseSerialNumbers();
    Open();
    user.Scan("4002");
    // The scan of the drill has already counted one unit, and the first number belongs to that
    // one. Each further number adds a unit, so three numbers make 3 and not 4, at 3 × 80.00 =
    // 240.00.
    for (const char* number : {"SN-1", "SN-2", "SN-3"}) {
        user.Scan(number);
        user.ExpectMessage((std::string("the code ") + number).c_str());
        user.Answer("Yes");
    }
    EXPECT_EQ(Numbers(0), "SN-1, SN-2, SN-3");
    EXPECT_EQ(Lines(), "3 Drill 240.00");

    // Another ", SN-4" would bring the 4090 characters to 4096, which is refused. The quantity
    // must stay at 3 as well, or it would no longer go with the numbers.
    const std::string many(4090, 'x');
    ScriptThread::Step(
        [&] { FrontForm()->GetTransaction()->GetItemTarget(0)->SetSerialNumber(many.c_str()); });
    user.Scan("SN-4");
    user.Answer("Yes");
    user.ExpectMessage("can't hold more serial numbers");
    user.Answer("OK");
    EXPECT_EQ(Numbers(0), many);
    EXPECT_EQ(Lines(), "3 Drill 240.00");
}

TEST_F(BarcodeTest, ASerialNumberGoesToTheItemThatIsBeingTyped) {
    UseSerialNumbers();
    NumberPrefs().SetSerialNumberPurchases(true);
    CTransactionForm* form = Open();
    user.Click("Items");
    // "Drill" is typed but not yet entered when the unknown code comes. It has to be taken over
    // first, as otherwise there is no item to which the number could belong.
    ScriptThread::Step([form] {
        Input::EnterCell(ItemsOf(form), 0, ItemColumn::kItem);
        Input::TypeCell(ItemsOf(form), "Drill");
    });
    user.Scan("SN-1");
    user.ExpectMessage("the code SN-1");
    user.Answer("Yes");
    EXPECT_EQ(Numbers(0), "SN-1");
    EXPECT_EQ(Lines(), "1 Drill 80.00");
    // The first number is typed, the next one scanned.
    ScriptThread::Step([form] {
        // The typed SN-7 replaces SN-1, and the scanned number is joined to it: two numbers, hence
        // 2 drills for 160.00.
        Input::EnterCell(ItemsOf(form), 0, ItemColumn::kSerialNumbers);
        Input::TypeCell(ItemsOf(form), "SN-7");
    });
    user.Scan("SN-8");
    user.Answer("Yes");
    EXPECT_EQ(Numbers(0), "SN-7, SN-8");
    EXPECT_EQ(Lines(), "2 Drill 160.00");
}

TEST_F(BarcodeTest, AnUnknownCodeMayBecomeANewItem) {
    Open();
    user.Scan("5001");
    user.ExpectMessage("no item called \"5001\"");
    user.Answer("Set Up");
    user.Expect("Barcode", "5001");
    // In the item window a scan replaces the barcode as a whole; it is neither appended nor typed
    // into the field with the cursor.
    user.Scan("5002");  // whatever field has the cursor
    user.Expect("Barcode", "5002");
    user.Type("Barcode", "5001");
    user.Type("Name", "Chair");
    user.Type("Purchase Account", "Goods Sold");
    user.Type("Cost", "40");
    // Saving the new item also finishes the scan that led here: the chair stands on the bill
    // without a second scan.
    user.Click("Save");
    EXPECT_EQ(Lines(), "1 Chair 40.00");
    user.Scan("5001");
    EXPECT_EQ(Lines(), "2 Chair 80.00");

    CItem chair, twin;
    ASSERT_TRUE(chair.StringToItem("Chair"));
    twin.SetName("Twin");
    twin.SetPostAccnt(sales);
    twin.SetBarcode("5001");
    // A code leads to one item, so a second item with the same barcode can't be saved.
    EXPECT_FALSE(twin.Save());
    EXPECT_EQ(twin.GetSaveResult(), kErrElementBarcodeTaken);
}

// Nobody wants it: it is typed like other text.
TEST_F(BarcodeTest, ACodeThatIsRefusedIsTyped) {
    Open();
    ScriptThread::Step([] { Input::Focus(FrontForm()->GetFormObjHandle(PurchaseObject::kMemo)); });
    user.Scan("5001");
    user.Answer("Cancel");
    user.Expect("Memo", "5001");
    // With barcodes switched off even the lamp's code is plain text. It is added to the memo after
    // the refused 5001, and no line appears.
    StockPrefs().SetUseBarcodes(false);
    user.Scan("4001");
    user.Expect("Memo", "50014001");
    EXPECT_EQ(Lines(), "");
}

// Nor is it a quantity, a price, a day or a customer.
TEST_F(BarcodeTest, ACodeThatIsRefusedIsTypedWhereAnyTextCanStand) {
    constexpr int16_t kItem = 1, kQuantity = 10, kRate = 13, kAmount = 14;
    CTransactionForm* form = Open(TVIEW_INVOICE);
    const std::string day = user.Field("Date");
    user.Scan("4001");
    const std::string line = Lines();
    // The code consists of digits and would pass for a quantity or a price if it were typed. Tab
    // leaves the field, which would bring out a complaint or a changed line if something had been
    // left in it.
    const auto scan = [&](const std::function<void()>& enter) {
        ScriptThread::Step(enter);
        user.Scan("50015001");
        user.Answer("Cancel");
        user.Press(kKeyTab);
        EXPECT_EQ(user.Message(), "");
        EXPECT_EQ(Lines(), line);
    };
    for (const int16_t column : {kItem, kQuantity, kRate, kAmount})
        scan([&] { Input::EnterCell(ItemsOf(form), 0, column); });
    for (const int16_t field : {StyleObjects::kDate, form->OnGetFirstObj()})
        scan([&] { Input::Focus(form->GetFormObjHandle(field)); });
    user.Expect("Date", day);
    user.Expect("Customer:Job", "");
}

// Everything that goes into the parcel is scanned, without a look at the screen.
TEST_F(BarcodeTest, WhatIsScannedDuringAMessageIsTakenAfterwards) {
    Open();
    user.Scan("4001");
    user.Scan("5001");
    user.ExpectMessage("no item called \"5001\"");
    // These four wait behind the message. Its answer lets both drills through, up to 5002, which
    // asks in its turn; the last lamp is counted after that second answer. The order of scanning
    // is kept throughout.
    for (const char* code : {"4002", "4002", "5002", "4001"}) ScanNow(code);
    EXPECT_EQ(Lines(), "1 Lamp 12.50");
    user.Answer("Cancel");
    user.ExpectMessage("no item called \"5002\"");
    EXPECT_EQ(Lines(), "1 Lamp 12.50, 2 Drill 160.00");
    user.Answer("Cancel");
    EXPECT_EQ(Lines(), "2 Lamp 25.00, 2 Drill 160.00");
}

// But not for the window that the answer has opened, nor for one that has gone.
TEST_F(BarcodeTest, WhatIsScannedDuringAMessageWaitsForItsWindow) {
    Open();
    user.Scan("5001");
    // Scanned for the bill while the message stands. The item window that "Set Up" opens must not
    // take it as its barcode, so it waits until the bill is in front again.
    ScanNow("4002");
    user.Answer("Set Up");
    user.Expect("Barcode", "5001");
    user.Click("Cancel");
    EXPECT_EQ(Lines(), "1 Drill 80.00");
}

TEST_F(BarcodeTest, ATransactionThatSomeoneElseEditsTakesNothing) {
    Open();
    user.Type("Vendor", "Ashford Timber");
    user.Type("Ref. No.", "B-1");
    user.Scan("4001");
    user.Click("Save");
    OtherProgram other(PathOf("books.brn"));
    // The transaction was saved above, so it has a record number under which the other program can
    // take it for editing. The scan then ends in one message, and the lamp stays at 1.
    ASSERT_EQ(other.Ask("edit " + std::to_string(FormWinGetRecNo(FrontFormWindow()))), "done");
    user.Scan("4001");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "") << "told once";
    EXPECT_EQ(Lines(), "1 Lamp 12.50");
}
