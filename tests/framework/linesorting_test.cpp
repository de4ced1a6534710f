// Sorting the lines of a transaction: the first click in a window asks, and what belongs together stays
// together.

#include "host/books/catalogmodel/customfields.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/transactionform.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/support/billtest.h"
#include "tests/support/putaway.h"

// Fills a transaction's item table as a user would, sorts it by clicks on column headers and
// compares the lines that result. Enter types the lines, Sort clicks a header and agrees if a
// question comes up, and Order reads the lines back from the transaction itself rather than from
// the screen. Tests about the question itself call user.Sort and answer it on their own. Where
// typing would be too slow or too narrow, lines are put straight into the transaction inside a
// ScriptThread step. CloseFront drops a window unsaved, so that a loop can begin its next case
// with a new one.
struct SortingTest : BillTest {
    // The lines from top to bottom, each as its amount, or as its item where it has none.
    std::string Order() {
        std::string order;
        const CTransaction& bill = *FrontForm()->GetTransaction();
        // Rows count from 0 here, and the null past the last line ends the loop. The cells that
        // Enter types into count from 1.
        for (int32_t row = 0; const CItemTarget* line = bill.GetItemTarget(row); ++row) {
            const std::string amount = Money2Str(line->GetAmount(), kMoneySignOff).c_str();
            // A group's heading comes out as "Lamp Set", since its amount gives an empty text. A
            // discount with nothing to reduce still gives "0.00" and so shows as an amount.
            order += (row ? " " : "") + (amount.empty() ? std::string(line->GetItem().GetName()) : amount);
        }
        return order;
    }
    struct Line {
        const char *item, *amount;
    };
    void Enter(std::initializer_list<Line> lines) {
        ShowItems();
        for (const Line& line : lines) {
            // Counted anew for each line, because one entry can add several: Lamp Set becomes a
            // heading, two members and a sum, so after Lamp and Lamp Set the Drill goes into row
            // 6, not row 3.
            const int row = FrontForm()->GetTransaction()->GetItemTargetCount() + 1;
            user.Cell(row, "Item", line.item);
            // An empty amount leaves the line with what the program works out for it, as a
            // discount, a subtotal or a group needs.
            if (*line.amount) user.Cell(row, "Amount", line.amount);
        }
    }
    // Without a question, whatever its form says.
    static void CloseNow(FormWinTag* window) { SendMessageA(window->handle, kWmCloseNow, 0, 0); }
    static void CloseFront() {
        ScriptThread::Step([] { CloseNow(FrontFormWindow()); });
    }
    void Sort(const char* column) {
        user.Sort(column);
        // Later clicks in the same window ask nothing, so the answer depends on there being a
        // message.
        if (!user.Message().empty()) user.Answer("Sort");
    }
};

TEST_F(SortingTest, TheFirstClickAsksAndAFurtherOneTurnsTheOrder) {
    CTransactionForm* form = Open();
    Enter({{"Lamp", "1200"}, {"Cable", "950"}, {"Drill", "80"}});
    user.Sort("Amount");
    user.ExpectMessage("changes the order of the lines for good");
    user.Answer("Cancel");
    EXPECT_EQ(Order(), "1,200.00 950.00 80.00");
    // -1 means that no column is marked as sorted; a refused question must leave neither a new
    // order nor a mark.
    EXPECT_EQ(GetSortMark(ItemsOf(form)).column, -1);

    user.Sort("Amount");
    user.Answer("Sort");
    // Compared as numbers: as texts, "1,200.00" would come before "80.00".
    EXPECT_EQ(Order(), "80.00 950.00 1,200.00");
    user.Sort("Amount");  // not asked again
    EXPECT_EQ(Order(), "1,200.00 950.00 80.00");
    EXPECT_TRUE(GetSortMark(ItemsOf(form)).isDescending);
    // A different column starts ascending again, although Amount was descending just before:
    // Cable, Drill, Lamp.
    user.Sort("Item");
    user.ExpectCell(1, "Item", "Cable");
    user.ExpectCell(3, "Item", "Lamp");
}

TEST_F(SortingTest, TheNewOrderIsStored) {
    Open();
    user.Type("Vendor", "Ashford Timber");
    user.Type("Ref. No.", "S-1");
    Enter({{"Lamp", "30"}, {"Cable", "20"}, {"Drill", "10"}});
    user.Click("Save & Close");

    user.Open("bill", "S-1");
    ShowItems();
    Sort("Amount");
    EXPECT_EQ(Order(), "10.00 20.00 30.00");
    // 30 + 20 + 10: moving lines must not touch the total.
    user.Expect("Amount Due", "60.00");
    user.Click("Save & Close");
    // The new order alone counts as a change, so closing asks whether to save it.
    user.Answer("Yes");
    user.Open("bill", "S-1");
    // Nothing is sorted after this opening, so the order can only come from the file.
    EXPECT_EQ(Order(), "10.00 20.00 30.00");
}

TEST_F(SortingTest, WhatBelongsTogetherStaysTogether) {
    struct Case {
        const char* what;
        TViewType view;
        std::initializer_list<Line> lines;
        const char *ascending, *descending;
    };
    // The discount is ten percent of what stands above it. In the first case it is 30.00 beside
    // the Lamp's 300.00 and moves with it, while the one at the top has no line to follow and
    // stays at 0.00. In the second, the subtotal of 40.00 and its discount of 4.00 stay put, and
    // the lines above and below are sorted separately. In the third, the group counts as 50.00,
    // between 20.00 and 60.00.
    const Case cases[] = {
        {"a percentage follows its line, and one without a line above stays first",
         TVIEW_INVOICE,
         {{"Discount", ""}, {"Lamp", "300"}, {"Discount", ""}, {"Drill", "100"}, {"Cable", "200"}},
         "0.00 100.00 200.00 300.00 30.00",
         "0.00 300.00 30.00 200.00 100.00"},
        {"lines stay between the subtotals around them",
         TVIEW_INVOICE,
         {{"Lamp", "30"}, {"Drill", "10"}, {"Subtotal", ""}, {"Discount", ""}, {"Cable", "2"}, {"Lamp", "1"}},
         "10.00 30.00 40.00 4.00 1.00 2.00",
         "30.00 10.00 40.00 4.00 2.00 1.00"},
        {"a group goes by its sum, its members stay in it",
         TVIEW_BILL,
         {{"Lamp", "60"}, {"Lamp Set", ""}, {"Drill", "20"}},
         "20.00 Lamp Set 25.00 25.00 50.00 60.00",
         "60.00 Lamp Set 25.00 25.00 50.00 20.00"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        CTransactionForm* form = Open(each.view);
        Enter(each.lines);
        const BalType total = form->GetTransaction()->GetAmount();
        Sort("Amount");
        EXPECT_EQ(Order(), each.ascending);
        Sort("Amount");
        EXPECT_EQ(Order(), each.descending);
        // Working out the amounts again would show a discount or subtotal that had landed under
        // the wrong line: its amount, and with it the total, would change.
        ScriptThread::Step([form] { form->GetTransaction()->Recalculate(); });
        EXPECT_EQ(Order(), each.descending) << "the same lines, the same amounts";
        EXPECT_EQ(form->GetTransaction()->GetAmount(), total);
        CloseFront();
    }
}

TEST_F(SortingTest, TwoPercentagesOfOneLineKeepTheirOrder) {
    const CTransaction* bill = Open(TVIEW_INVOICE)->GetTransaction();
    Enter({{"Drill", "100"}, {"Lamp", "300"}, {"Discount", ""}, {"Discount", ""}});
    // Both discounts read 30.00, so the text of Order cannot tell them apart; the addresses of the
    // lines can.
    const CItemTarget *first = bill->GetItemTarget(2), *second = bill->GetItemTarget(3);
    // Two clicks end in descending order, which brings the Lamp from row 1 to row 0 and its
    // discounts from rows 2 and 3 to rows 1 and 2.
    for (int clicks = 0; clicks < 2; ++clicks) Sort("Amount");
    EXPECT_EQ(Order(), "300.00 30.00 30.00 100.00");
    EXPECT_EQ(bill->GetItemTarget(1), first);
    EXPECT_EQ(bill->GetItemTarget(2), second);
}

TEST_F(SortingTest, TwoHundredLinesByDateKeepEachDiscountBesideItsItem) {
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetSerialNumberSales(true);
    NumberPrefs().SetExpirationDateSales(true);
    CTransactionForm* form = Open(TVIEW_INVOICE);
    CTransaction* bill = form->GetTransaction();
    ScriptThread::Step([&] {
        for (int32_t n = 0; n < 100; ++n) {
            TableInsertRows(ItemsOf(form), 2 * n, 2, 0);
            CItemTarget *sold = bill->GetItemTarget(2 * n), *discounted = bill->GetItemTarget(2 * n + 1);
            sold->SetItem(paint);
            // 37 and 100 share no factor, so n * 37 % 100 gives each day from 0 to 99 once, in
            // mixed order: batch 1 gets day 37, batch 3 day 11, batch 73 day 1.
            sold->SetExpirationDate(DateAdd(CreateDate(1, 1, 2027), n * 37 % 100));
            sold->SetMemo(("Batch " + std::to_string(n)).c_str());
            discounted->SetItem(discount);
            discounted->SetMemo(("Off " + std::to_string(n)).c_str());
        }
    });
    Sort("Expiration Date");
    for (int32_t row = 0; row < 200; row += 2) {
        // Skips the six characters of "Batch " and keeps the number, which the discount in the
        // next row must carry too.
        const std::string batch = bill->GetItemTarget(row)->GetMemo().c_str() + 6;
        // As no day is missing or doubled, the pair that starts at row 2 must have day 1, the pair
        // at row 4 day 2, and so on.
        EXPECT_EQ(bill->GetItemTarget(row)->GetExpirationDate(), DateAdd(CreateDate(1, 1, 2027), row / 2));
        EXPECT_EQ(bill->GetItemTarget(row + 1)->GetMemo(), ("Off " + batch).c_str());
    }
}

// The company says what its own fields hold.
TEST_F(SortingTest, CustomFieldsAreSortedByWhatTheyHold) {
    CCustomField field;
    field.SetName("Made On");
    ASSERT_TRUE(field.Save());
    // As text, "10" precedes "9", and the empty entry comes first, which leaves the leading blank
    // in the expected order. As whole numbers, 9 precedes 10, and "1,200" is read with its comma.
    // Among the dates, "2/3/99" counts as earlier than 2023, and dashes serve as well as slashes.
    // Day first, 05/11/2023 is in November and follows 30 October; month first, it would be in May
    // and come before it.
    const struct {
        int32_t type;
        std::vector<const char*> entered;
        const char* ascending;
    } cases[] = {
        {kCustomText, {"b", "10", "", "A", "9"}, " 10 9 A b "},
        {kCustomWholeNumber, {"10", "1,200", "9"}, "9 10 1,200 "},
        {kCustomDateMonthFirst,
         {"10/1/2023", "1/15/2023", "2/3/99", "1-16-2023"},
         "2/3/99 1/15/2023 1-16-2023 10/1/2023 "},
        {kCustomDateDayFirst, {"05/11/2023", "30/10/2023"}, "30/10/2023 05/11/2023 "},
    };
    for (const auto& each : cases) {
        // The type is saved before the form opens, so each window meets the field as it now is.
        field.SetType(each.type);
        ASSERT_TRUE(field.Save());
        CTransactionForm* form = Open();
        ScriptThread::Step([&] {
            TableShowColumn(ItemsOf(form), ItemColumn::kFirstCustomField, 1);
            for (const char* text : each.entered) {
                CTarget* line = nullptr;
                form->GetTransaction()->AddTarget(&line);
                static_cast<CItemTarget*>(line)->SetItem(lamp);
                line->SetCustFldDataAt(0, text);
            }
        });
        ShowItems();
        Sort("Made On");
        std::string order;
        for (int32_t row = 0; const CItemTarget* line = form->GetTransaction()->GetItemTarget(row); ++row)
            order += line->GetCustFldDataAt(0) + std::string(" ");
        EXPECT_EQ(order, each.ascending);
        CloseFront();
    }
}

TEST_F(SortingTest, WhatIsBeingTypedStaysWithItsLine) {
    CTransactionForm* form = Open();
    Enter({{"Lamp", "30"}, {"Cable", "20"}});
    Sort("Amount");
    ScriptThread::Step([form] {
        Input::EnterCell(ItemsOf(form), 0, ItemColumn::kQuantity);
        Input::TypeCell(ItemsOf(form), "many");
    });
    user.Sort("Amount");
    // The click on the header first has the open cell checked. As "many" is refused, the message
    // is about the entry and no sort takes place.
    user.Answer("OK");  // it is no quantity
    EXPECT_EQ(Order(), "20.00 30.00");
    // The earlier sort by Amount had set a mark; it must be gone once a line is being edited.
    EXPECT_EQ(GetSortMark(ItemsOf(form)).column, -1);
}

TEST_F(SortingTest, AWindowThatHasGoneIsNotSorted) {
    for (bool goesBeforeTheQuestion : {true, false}) {
        CTransactionForm* form = Open();
        Enter({{"Lamp", "30"}, {"Cable", "20"}});
        ScriptThread::Step([=] {
            Input::ClickHeader(ItemsOf(form), ItemColumn::kAmount);
            // Click and closing happen within one step, so the window is gone before its question
            // can appear, and none may come up afterwards.
            if (goesBeforeTheQuestion) CloseNow(form->GetHFormWin());
        });
        EXPECT_EQ(user.Message().empty(), goesBeforeTheQuestion);
        if (goesBeforeTheQuestion) continue;
        // Here the question is already open when its window goes; answering "Sort" must then do
        // nothing.
        ScriptThread::Step([form] { CloseNow(form->GetHFormWin()); });
        user.Answer("Sort");
        EXPECT_EQ(FrontForm(), nullptr);
    }
}
