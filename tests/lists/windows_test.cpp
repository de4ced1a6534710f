// The host's windows for records of the lists, as a person uses them.
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/datetype.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/listwindows/listwindow.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "tests/lists/listtest.h"

using namespace KxEnumerations;

namespace {

struct RecordWindows : ListTest {
    User user;
    bool isSaved = false;

    // Goes on when the window is there.
    void Open(EdListTag* list, int16_t view, CAbstractEdListElement* element = nullptr) {
        // The edit waits for the window to close, so isSaved gets its value only after a later
        // click. The arguments are captured by value because Open has returned by then; element
        // must stay alive until the window closes.
        ScriptThread::Step([=, this] { isSaved = EdListDoEdit(list, view, element); });
    }
};

TEST_F(RecordWindows, AnAccountIsAddedAndChanged) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank);
    // View numbers are one above the type, so this opens the window for a new bank account. View 0
    // leaves the type open.
    Open(GetAccntListPtr(), kAccntBank + 1);
    EXPECT_EQ(user.Field("Account Type"), "Bank");
    user.Type("Name", "Reserve");
    user.Choose("Subaccount of", "Savings");
    user.Click("Save");
    EXPECT_TRUE(isSaved);
    CAccnt reserve(GetAccntListPtr()->FindByName("Savings:Reserve"));
    ASSERT_TRUE(reserve.IsValid());

    // Cancel must leave the caller's object as it was, since the window is given that very record.
    Open(GetAccntListPtr(), 0, &reserve);
    user.Type("Name", "Emergency Reserve");
    user.Click("Cancel");
    EXPECT_FALSE(isSaved);
    EXPECT_STREQ(reserve.GetName(), "Reserve");
    Open(GetAccntListPtr(), 0, &reserve);
    user.Type("Description", "Three months of rent");
    user.Click("Save");
    EXPECT_TRUE(isSaved);
}

TEST_F(RecordWindows, ARefusedRecordKeepsItsWindowAndSaysWhy) {
    MakeAccnt("Savings", kAccntBank);
    Open(GetAccntListPtr(), kAccntBank + 1);
    // The name is still empty. Each refusal leaves the window open with its entries, so the same
    // window is corrected until the save succeeds.
    user.Click("Save");
    user.ExpectMessage("Please enter a name.");
    user.Answer("OK");
    user.Type("Name", "savings");
    user.Click("Save");
    user.ExpectMessage("taken by another account");
    user.Answer("OK");
    user.Type("Name", "Reserve");
    user.Click("Save");
    EXPECT_TRUE(isSaved);
}

TEST_F(RecordWindows, ATypedNameThatIsMissingCanBeAddedOnTheWay) {
    Open(GetClassListPtr(), 0);
    user.Type("Class Name", "Repairs");
    // Leaving the field with an unknown name brings the question. Quick Add creates the class from
    // its name alone, and the window goes on with it as the parent.
    user.Type("Subclass of", "Workshop");
    user.ExpectMessage("no class called \"Workshop\"");
    user.Answer("Quick Add");
    user.Click("Save");
    EXPECT_NE(GetClassListPtr()->FindByName("Workshop:Repairs"), 0);
}

TEST_F(RecordWindows, WhatNeedsMoreThanANameIsSetUp) {
    Open(GetNameListPtr(), kNameCustomer + 1);
    user.Type("Name", "Halden Bakery");
    user.Type("Terms", "2% 10 Net 30");
    // Terms need days and a discount, so they get a window of their own on top of the customer's.
    user.Answer("Set Up");
    user.Type("Days until Due", "30");
    user.Type("Discount", "2");
    user.Type("Days for Discount", "10");
    // The first Save closes the window of the terms, the second that of the customer.
    user.Click("Save");
    user.Click("Save");
    EXPECT_TRUE(isSaved);
    CTerm term = CName(GetNameListPtr()->FindByName("Halden Bakery")).GetTerms();
    // Percentages are kept in hundred-thousandths, so 2 % is 200,000.
    EXPECT_EQ(term.GetDiscountPercent(), BalType(kBalPercent, 2 * 100'000));
    // Thirty days after March 1 is March 31.
    EXPECT_EQ(term.CalculateDueDate(CreateDate(1, 3, 2026)), CreateDate(31, 3, 2026));
}

TEST_F(RecordWindows, AListIsLookedThroughChangedAndDeletedFrom) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank);
    MakeAccnt("Reserve", kAccntBank, savings);
    ScriptThread::Step([] { OpenEdListWindow(GetAccntListPtr()); });
    EXPECT_EQ(user.CellText(1, "Name"), "Savings");
    // A subaccount is indented by four blanks, which are part of the cell's text.
    EXPECT_EQ(user.CellText(2, "Name"), "    Reserve");
    EXPECT_EQ(user.CellText(2, "Type"), "Bank");
    EXPECT_EQ(user.CellText(2, "Balance"), "0.00");

    TevraTableTag* table = FormWinGetObjRefHandle(FrontFormWindow(), 1);
    // ClickCell counts rows from 0 and CellText from 1, so row 1 here is Reserve in row 2. With
    // true as its last argument the click opens the record.
    ScriptThread::Step([table] { Input::ClickCell(table, 1, 1, true); });
    user.Type("Name", "Alpine Reserve");
    user.Click("Save");
    EXPECT_EQ(user.CellText(2, "Name"), "    Alpine Reserve");

    // Savings can't be deleted while Reserve lies below it. Reserve itself goes after the question
    // is answered.
    ScriptThread::Step([table] { Input::ClickCell(table, 0, 1); });
    user.Click("Delete");
    user.ExpectMessage("in use");
    user.Answer("OK");
    ScriptThread::Step([table] { Input::ClickCell(table, 1, 1); });
    user.Click("Delete");
    user.Answer("Yes");
    // Another account may have moved up into the row, so only the old name is ruled out.
    EXPECT_NE(user.CellText(2, "Name"), "    Alpine Reserve");
    EXPECT_EQ(GetAccntListPtr()->FindByName("Alpine Reserve"), 0);

    savings.SetIsHidden(true);
    // Saved outside the list window, which must follow by itself: the hidden account leaves the
    // rows and returns when inactive ones are included.
    ScriptThread::Step([&] { ASSERT_TRUE(savings.Save()); });
    EXPECT_NE(user.CellText(1, "Name"), "Savings");
    user.Click("Include inactive");
    EXPECT_EQ(user.CellText(1, "Name"), "Savings");
    user.Close();
}

TEST_F(RecordWindows, AnItemKeepsOnlyWhatItsTypeHas) {
    Open(GetItemListPtr(), 0);
    // The window begins with an income account already filled in. Changing the type has to drop
    // it, not just hide its field.
    user.Expect("Income Account", "Uncategorized Income");
    user.Choose("Type", "Sales Tax Item");
    user.Type("Name", "County");
    user.Type("Tax Rate (%)", "2");
    user.Click("Save");
    const CItem county(GetItemListPtr()->FindByName("County"));
    EXPECT_EQ(county.GetType(), kItemSalesTax);
    EXPECT_FALSE(county.GetPostAccnt().IsValid()) << "the tax would be income";
}

TEST_F(RecordWindows, APaymentIsNoIncome) {
    Open(GetItemListPtr(), 0);
    user.Expect("Income Account", "Uncategorized Income");
    user.Choose("Type", "Payment");
    // The proposed income account must not carry over to a payment, whose account starts empty.
    user.Expect("Account", "");
    user.Choose("Type", "Discount");  // the choice taken back
    // Back at a type that has income, the proposal returns. The second change to Payment has to
    // clear it again, which the saved item proves.
    user.Expect("Income Account", "Uncategorized Income");
    user.Choose("Type", "Payment");
    user.Type("Name", "Cash Received");
    user.Click("Save");
    EXPECT_FALSE(CItem(GetItemListPtr()->FindByName("Cash Received")).GetPostAccnt().IsValid());
}

TEST_F(RecordWindows, AScriptFindsAFieldByItsFormerName) {
    Open(GetItemListPtr(), kItemDiscount + 1);
    user.Type("Name", "Ten Off");
    user.Type("Sales Price", "10");
    user.Click("Price is a percentage");
    // Clicked under one name and read under another; both must lead to the same field.
    user.Expect("Amount is a percentage", "Yes");
    user.Click("Save");
}

TEST_F(RecordWindows, AnAddressIsOneText) {
    Open(GetNameListPtr(), kNameVendor + 1);
    user.Type("Name", "Bright Lights");
    // Six lines, one more than a record takes.
    user.Type("Address", "Bright Lights\n4 Foundry Road\nUnit 2\nSpringfield, IL 62704\nUSA\nEarth");
    user.ExpectMessage("at most 5 lines of 41 characters");
    user.Answer("OK");
    // The line break at the end adds no line, so the address is stored as two.
    user.Type("Address", "Bright Lights\n4 Foundry Road\n");
    user.Click("Save");
    CName vendor(GetNameListPtr()->FindByName("Bright Lights"));
    EXPECT_STREQ(vendor.GetAddr(0), "Bright Lights");
    EXPECT_STREQ(vendor.GetAddr(1), "4 Foundry Road");

    Open(GetNameListPtr(), 0, &vendor);
    user.Type("Address", "5 Foundry Road");
    user.Click("Save");
    EXPECT_STREQ(vendor.GetAddr(0), "5 Foundry Road");
    // The new text has one line, so the second line of the old address must be cleared and not
    // left standing.
    EXPECT_STREQ(vendor.GetAddr(1), "");
}

// From the first field to the buttons, in both columns.
void ExpectNoHole(const FormWinTag* window) {
    // An object belongs to the second column if its layout begins at 500 or further right. Gaps
    // are measured with rect, the place it has after hidden fields were closed up.
    constexpr int32_t kSecondColumn = 500, kMostBetween = 30, kMostBelow = 70;
    int32_t lowest = 0;
    for (const bool isSecond : {false, true}) {
        std::vector<RECT> places;
        for (const auto& object : window->manager->objects) {
            const bool isIn = isSecond == (object->layoutRect.left >= kSecondColumn);
            // Buttons anchored to the bottom are left out, as they would count as content and hide
            // a gap above them.
            const bool isButton = object->look->Text("anchor").find("bottom") != std::string::npos;
            if (IsOnScreen(object.get()) && isIn && !isButton) places.push_back(object->rect);
        }
        // Sorting by the upper edge lets one pass compare each place with what lies above it.
        std::ranges::sort(places, {}, &RECT::top);
        // Starting at 0 makes the space above the first field count too.
        int32_t bottom = 0;
        for (const RECT& place : places) {
            EXPECT_LE(place.top - bottom, kMostBetween) << "in column " << isSecond + 1;
            // The lowest edge so far counts, not the last one: after a box from 10 to 90 and a
            // label from 12 to 30, the next gap starts at 90.
            bottom = std::max(bottom, place.bottom);
        }
        lowest = std::max(lowest, bottom);
    }
    // Measured from the longer column, so a short or empty second one does no harm.
    EXPECT_LE(window->manager->height - lowest, kMostBelow);
}

TEST_F(RecordWindows, WhatATypeLacksLeavesNoHole) {
    for (EdListTag* list : {GetNameListPtr(), GetItemListPtr(), GetAccntListPtr(), GetPayItemListPtr(),
                            GetPriceLevelListPtr()}) {
        // Views from 1 up to the number of types cover each type of the list once.
        for (int16_t view = 1; view <= list->Definition().types; ++view) {
            Open(list, view);
            SCOPED_TRACE(user.Window());
            ExpectNoHole(FrontFormWindow());
            // Closes the window so that the next one opened is in front.
            user.Click("Cancel");
        }
    }
}

TEST_F(RecordWindows, OnlyCustomersHaveJobs) {
    Open(GetNameListPtr(), kNameCustomer + 1);
    user.Type("Ship To", "7 Elm Street");
    user.Type("Job of", "Lakeside Hotel");
    // The unknown customer gets a window of its own, and the Save that follows belongs to it. The
    // window of the job stays open.
    user.Answer("Set Up");
    user.Click("Save");
    // Two of the fields have been filled in by now; they have to go nevertheless, as a vendor has
    // none of them.
    user.Choose("Type", "Vendor");
    user.Expect("Type", "Vendor");
    for (const char* field : {"Job of", "Price Level", "Ship To"})
        EXPECT_THROW(user.Field(field), User::Error) << field;
    user.Click("Cancel");
}

}  // namespace
