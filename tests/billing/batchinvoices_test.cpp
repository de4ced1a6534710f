/*
 * Drives the batch invoice window the way a user would and compares the invoices that end up in
 * the books. A typical test picks customers, enters lines, goes on to the review and creates the
 * invoices, then reads them back as text with number, customer and amount. The fixture supplies
 * three customers and the shortcuts to the later pages. Direct calls into the window run as steps
 * on the message loop, so they take their turn with the window's own work. Groups, price rules,
 * refused writes and interrupted runs are set up around this same path.
 */
#include "src/billing/batchinvoices.h"

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/customergroups.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/tablist.h"
#include "src/billing/finchrginvoices.h"
#include "src/billing/groupmanager.h"
#include "tests/billing/newbooks.h"
#include "tests/support/printedtext.h"

namespace {

using NSCustomerGrpMgmt::CustomerGrpMgmt;

// In the review the customers stand as Ann, Bob, Cy, so row 2 is Bob's. The customers are made
// after the base set-up, which they rely on.
struct BatchInvoices : BillingTest {
    void SetUp() override {
        BillingTest::SetUp();
        for (const char* name : {"Ann", "Bob", "Cy"}) Customer(name);
    }
    void ToItems() {
        user.Open("Create Batch Invoices");
        user.Click("Select All");
        user.Click("Add >");
        user.Click("Next");
    }
    // One Service line comes to 100.00 for each selected customer, which is where the amounts
    // expected below come from.
    void ToReview() {
        ToItems();
        user.Type("Date", "06/01/2025");
        user.Cell(1, "Item", "Service");
        user.Click("Next");
    }
    // Members are synced one call at a time, with nobody in the list of those to remove. An empty
    // list makes an empty group.
    static void MakeGroup(const char* name, std::vector<const char*> members) {
        int32_t id = 0;
        CustomerGrpMgmt::AddGroup(id, name);
        for (const char* member : members)
            CustomerGrpMgmt::SyncCustomerListInGroup(id, {Customer(member).GetRecNum()}, {});
    }
    // Goes from the group's name to its id, then its members, and joins their names with spaces,
    // so that a test can compare one string.
    static std::string Members(const char* group) {
        std::string text;
        std::vector<int32_t> members;
        CustomerGrpMgmt::ListCustomerFromGroup(GroupManager::FindGroupId(group), members);
        for (const int32_t member : members)
            text += std::string(text.empty() ? "" : " ") + CName(member).GetName();
        return text;
    }
    bool Shows(const char* text) { return Count(user.Window(), text) > 0; }
};

TEST_F(BatchInvoices, TakeTheirNumbersAsTheyAreSavedAndTheirTermsFromTheCustomer) {
    CTerm terms;
    terms.SetName("Ten Days");
    terms.SetDays(10);
    ASSERT_TRUE(terms.Save());
    CName bob = Customer("Bob");
    bob.SetTerms(terms);
    bob.SetPreferredSendMethod(CName::kSendOnPaper);
    ASSERT_TRUE(bob.Save());
    // Cleared first, so that the check after the run shows that the run itself set it.
    SetBatchInvoiceCreationDone(false);

    ToReview();
    user.ExpectCell(2, "Terms", "Ten Days");
    // Saved while the review is already open, this invoice takes number 1. The batch must
    // therefore begin at 2, which shows that numbers are given on saving and not when the window
    // opens.
    ScriptThread::Step([this] { Invoice("Cy", "5", Day(1, 1)); });
    user.Cell(3, "Select", "No");
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Cy 5.00, 2 Ann 100.00, 3 Bob 100.00");
    // Ten days after 1 June is 11 June. Bob alone has both these terms and the wish for paper.
    EXPECT_EQ(Invoices("dueDate = 20250611 AND toBePrinted"), "3 Bob 100.00");
    EXPECT_TRUE(IsBatchInvoiceCreationDone());

    user.Click("Print");
    user.Click("OK");
    // The printed file must contain Bob's invoice once, without a second copy.
    EXPECT_EQ(Count(PrintedText(PdfOutput::GetLastFile()), "Bob"), 1u);
    user.Click("OK");
    EXPECT_EQ(Invoices("toBePrinted"), "");
}

// In the first round nobody wants paper, so Enter closes the window and leaves none in front. In
// the second Bob does, and Enter leads to the choice of invoices to print.
TEST_F(BatchInvoices, EnterThenPrintsThoseThatAreMarkedAndElseIsDone) {
    for (const bool isMarked : {false, true}) {
        CName bob = Customer("Bob");
        if (isMarked) bob.SetPreferredSendMethod(CName::kSendOnPaper);
        ASSERT_TRUE(bob.Save());
        ToReview();
        user.Click("Create Invoices");
        ScriptThread::Step([] { Input::Key(FrontFormWindow(), kKeyEnter); });
        ASSERT_EQ(FrontFormWindow() != nullptr, isMarked);
    }
    EXPECT_TRUE(Shows("Select Invoices to Print"));
}

TEST_F(BatchInvoices, KeepAnUntaxedLineUntaxedAndTakeNoTaxInAGroup) {
    CItem tax, group;
    tax.SetName("State");
    tax.SetType(KxEnumerations::kItemSalesTax);
    tax.SetSalesPrice(Bal2Percent(String2Bal("10")));
    ASSERT_TRUE(tax.Save());
    group.SetName("With Tax");
    group.SetType(KxEnumerations::kItemGroup);
    // The group holds a service and a sales tax item; the second makes it unfit for a batch.
    ASSERT_TRUE(group.Save() && group.SetMembers({{service.GetRecNum()}, {tax.GetRecNum()}}));
    PrefGetPrefHandle()->SetSalesTaxEnabled(true);
    // With sales tax switched on and no common tax item set, opening the window brings a message.
    // The item is set after that, and ToItems opens the window anew.
    user.Open("Create Batch Invoices");
    Told("common sales tax item");
    SalesPrefs().SetDefaultSalesTaxItem(tax);
    CItem county;
    county.SetName("County");
    county.SetType(KxEnumerations::kItemSalesTax);
    county.SetSalesPrice(Bal2Percent(String2Bal("5")));
    ASSERT_TRUE(county.Save());
    CName bob = Customer("Bob");
    // Bob gets his own rate of 5 percent, while Ann and Cy stay with the common 10.
    bob.SetSalesTaxItem(county);
    ASSERT_TRUE(bob.Save());

    ToItems();
    user.Cell(1, "Item", "With Tax");
    Told("use a sales tax item");
    // Both rows are 100.00, but tax falls on the first alone. Ann and Cy pay 200 + 10 = 210.00,
    // Bob 200 + 5 = 205.00. Were the second row taxed too, Ann would come to 220.00.
    for (int row : {1, 2}) {
        user.Cell(row, "Item", "Service");
        user.Cell(row, "Tax", row == 1 ? "Tax" : "Non");
    }
    user.Click("Next");
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Ann 210.00, 2 Bob 205.00, 3 Cy 210.00");
}

TEST_F(BatchInvoices, TheirTemplateIsThatOfTheNextInvoiceAndTheirDayIsNoted) {
    CCustomStyle interest;
    ASSERT_TRUE(FinChrgDefaultStyle(&interest));
    Settings("[DTM_Instrumentation]\nEnabled=1\n");
    ToItems();
    user.Type("Template", interest.GetName());
    user.Cell(1, "Item", "Service");
    user.Click("Next");
    user.Click("Create Invoices");
    unsetenv("BRENNICK_REMOTE");
    // An ordinary new invoice now starts with the template chosen for the batch.
    EXPECT_STREQ(NewInvoice()->GetCustomStyle().GetName(), interest.GetName());
    Util::TString stamp;
    DBPreferences::GetCompanyDBPreference("LAST_TIMESTAMP_BATCHINVOICES", stamp);
    // The moment of the run differs each time, so its length is what can be compared.
    EXPECT_EQ(stamp.GetLength(), 14);
}

// Row 1 has a typed rate of 40, which holds for Bob too. Row 2 keeps the normal 100, from which
// his rule takes 25 percent: 40 + 75 = 115.00. The others pay 140.00.
TEST_F(BatchInvoices, FollowPriceRulesUnlessThePriceWasTyped) {
    SalesPrefs().SetEnhancedPricing(true);
    user.Open("Price Rules");
    user.Click("New");
    user.Type("Name", "Friends");
    user.Type("Only for customer", "Bob");
    user.Type("Percent off", "25");
    user.Click("Save");
    user.Close();

    ToItems();
    user.Cell(1, "Item", "Service");
    user.Cell(1, "Rate", "40");
    user.Click("Next");
    // Row 2 is Bob. With his rule applied to the typed rate it would be 30.00.
    user.ExpectCell(2, "Total", "40.00");
    user.Click("Back");
    user.Cell(2, "Item", "Service");
    user.Click("Next");
    Told("Price rules have changed");
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Ann 140.00, 2 Bob 115.00, 3 Cy 140.00");
}

TEST_F(BatchInvoices, ARuleForEverybodyIsToldOfToo) {
    SalesPrefs().SetEnhancedPricing(true);
    user.Open("Price Rules");
    user.Click("New");
    user.Type("Name", "Sale");
    user.Type("Percent off", "10");
    user.Click("Save");
    user.Close();
    ToItems();
    user.Cell(1, "Item", "Service");
    // The page of lines is common to the whole batch and still shows the full price. The rule
    // takes its 10 percent on the way to the review, and the message says so.
    user.ExpectCell(1, "Amount", "100.00");
    user.Click("Next");
    Told("Price rules have changed");
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Ann 90.00, 2 Bob 90.00, 3 Cy 90.00");
}

TEST_F(BatchInvoices, AnAddressThatIsNoneCostsOnlyTheMailMark) {
    CName ann = Customer("Ann"), bob = Customer("Bob");
    // This is no mail address, so Ann's send method becomes None, yet her invoice is created like
    // the others.
    ann.SetEmail("ask at the desk");
    bob.SetEmail("bob@example.com");
    ASSERT_TRUE(ann.Save() && bob.Save());
    ToReview();
    user.ExpectCell(1, "Send Method", "None");
    user.ExpectCell(2, "Send Method", "Email");
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Ann 100.00, 2 Bob 100.00, 3 Cy 100.00");
}

// The customers stand as Abe, Ann, Bob, Cy. From the letters, c goes to Cy, a wraps round to Abe,
// A moves on to Ann and z finds nobody, so Ann stays chosen. Enter then takes her out of the
// batch.
TEST_F(BatchInvoices, ALetterGoesToTheNextCustomerWhoBeginsWithIt) {
    Customer("Abe");
    ToItems();
    user.Click("Back");
    user.Click("31520");
    for (const char letter : {'c', 'a', 'A', 'z'}) user.Press(letter);
    user.Press(kKeyEnter);  // removes him
    user.Click("Next");
    user.Cell(1, "Item", "Service");
    user.Click("Next");
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Abe 100.00, 2 Bob 100.00, 3 Cy 100.00");
}

TEST_F(BatchInvoices, OneThatIsRefusedIsNamedAndTheOthersAreSaved) {
    // The database refuses lines with Bob's record number, so his invoice fails in the middle of
    // the run.
    Refuse(("INSERT ON line WHEN NEW.name = " + std::to_string(Customer("Bob").GetRecNum())).c_str());
    // The batch is dated 1 June, before the closing date of 30 June, so creating it asks for the
    // password. Cancelling that question must leave the books untouched.
    SetClosingDate(Day(30, 6), "secret");
    ToReview();
    user.Click("Create Invoices");
    user.Answer("Cancel");
    EXPECT_EQ(Invoices(), "");
    user.Click("Create Invoices");
    user.Answer("secret");
    // Bob's failed attempt uses up no number: Cy follows Ann directly with 2.
    EXPECT_EQ(Invoices(), "1 Ann 100.00, 2 Cy 100.00");
    // This field counts the customers left without an invoice, here Bob.
    user.Expect("31587", "1");
    EXPECT_TRUE(Shows("Bob"));
    EXPECT_FALSE(Shows("Unexpected"));
}

TEST_F(BatchInvoices, WhatIsNotInStockIsNamed) {
    const auto account = [](const char* name, KxEnumerations::AccntTypeType type) {
        CAccnt made;
        made.SetName(name);
        made.SetType(type);
        EXPECT_TRUE(made.Save());
        return made;
    };
    // An inventory item needs its income, stock and cost accounts before it can be saved. None of
    // it has been bought, so a quantity of 2 would push the stock below zero.
    CItem lamp;
    lamp.SetName("Lamp");
    lamp.SetType(KxEnumerations::kItemInventory);
    lamp.SetPostAccnt(income);
    lamp.SetInvAccnt(account("Goods", KxEnumerations::kAccntOtherCurrentAsset));
    lamp.SetCogsAccnt(account("Goods Sold", KxEnumerations::kAccntCostOfGoodsSold));
    ASSERT_TRUE(lamp.Save());
    StockPrefs().SetInventory(true);
    StockPrefs().SetPreventNegativeQOH(true);
    ToItems();
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Quantity", "2");
    user.Click("Next");
    user.Click("Create Invoices");
    EXPECT_TRUE(Shows("not enough in stock of Lamp"));
}

TEST_F(BatchInvoices, ACancelledRunNamesWhoIsLeft) {
    ToReview();
    // Cancels when progress reaches 33 percent, which is after the first of three customers. The
    // object must live until the click has returned. Bob and Cy are then counted as left.
    const CancelsAt third(33);
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Ann 100.00");
    user.Expect("31587", "2");
}

TEST_F(BatchInvoices, AKillLeavesWholeInvoicesAndTheNextNumberFree) {
    // Many customers make the run long enough for the kill to fall in the middle of it.
    for (int n = 0; n < 200; ++n) Customer("Customer " + std::to_string(n));
    // The first argument is the condition an invoice must meet for the kill to happen; "1" is true
    // of the first one that is saved.
    KillAtFirst("1",
                "open batchinvoice\nanswer OK\nclick \"Select All\"\nclick \"Add >\"\nclick Next\n"
                "cell 1 Item Service\nclick Next\nclick \"Create Invoices\"\n");
    const size_t saved = Count(Invoices(), " 100.00");
    Invoice("Ann", "5", Day(1, 1));
    // With n whole invoices saved, the next must get n + 1. A half-saved invoice or a number
    // reserved ahead would show here as a gap.
    EXPECT_EQ(Invoices("date = 20250101"), std::to_string(saved + 1) + " Ann 5.00");
}

TEST_F(BatchInvoices, TheMenuOfTheCustomerListTicksAndIndents) {
    constexpr int16_t kCustomers = 31515;
    Customer("Ann:Roof");
    user.Open("Create Batch Invoices");
    for (const int32_t item : {881, 31554}) {
        // The menu is opened and closed in one step, and the list is looked up again for each
        // item.
        ScriptThread::Step([item] {
            FormObjTag* list = FormWinGetObjHandle(FrontFormWindow(), kCustomers);
            Input::CloseContextMenu(list, Input::OpenContextMenu(list), item);
        });
    }
    EXPECT_FALSE(Shows("Ann:Roof"));
    // Nothing but the menu has ticked anyone, so a full name showing up in the batch proves that
    // its item did. Before that the sub-customer is not listed under the full name.
    user.Click("Add >");
    EXPECT_TRUE(Shows("Ann:Roof"));
}

TEST_F(BatchInvoices, ColumnsComeBackAsTheUserOrderedAndSizedThem) {
    // Looked up on each call, because the window is closed and opened again and an old pointer
    // would not survive that.
    auto list = [] { return FormWinGetObjHandle(FrontFormWindow(), 31515); };
    user.Open("Create Batch Invoices");
    ScriptThread::Step([&] { Input::CloseContextMenu(list(), Input::OpenContextMenu(list()), 31553); });
    user.Cell(2, "Show", "No");
    ScriptThread::Step([] { Input::ClickCell(FormWinGetObjRefHandle(FrontFormWindow(), 1), 2, 2); });
    for (int n = 0; n < 2; ++n) user.Click("Move Up");
    user.Click("OK");
    ScriptThread::Step([&] {
        CTabList* columns = CTabList::Of(list());
        // The border standing at 136 is pulled to 200. After reopening, the border found at 200
        // must be the one with index 1.
        columns->DragBorder(columns->BorderAt(36 + 100), 200);
    });
    user.Click("Select All");
    user.Click("Add >");
    user.Click("Next");
    // The batch is given up, and the columns are remembered all the same.
    user.Close();
    user.Answer("Yes");

    user.Open("Create Batch Invoices");
    // The column switched off stays hidden, and Terms stands before Name as it was moved.
    EXPECT_EQ(ListTexts(list(), kListTitles), (std::vector<std::string>{"Terms", "Name"}));
    EXPECT_EQ(CTabList::Of(list())->BorderAt(200), 1);
}

TEST_F(BatchInvoices, ASearchLooksInOneFieldOrWithinItsResults) {
    CName bob = Customer("Bob");
    // The address contains "ann", so a search through the fields finds Bob as well as Ann.
    bob.SetAddr(0, "Ann Arbor");
    ASSERT_TRUE(bob.Save());
    user.Open("Create Batch Invoices");
    user.Type("Look for", "ann");
    ScriptThread::Step([] { FormWinSelectObj(FrontFormWindow(), BatchObjects::kSearchText, 2); });
    user.Press(kKeyEnter);
    EXPECT_TRUE(Shows("Ann") && Shows("Bob") && !Shows("Cy"));
    user.Choose("in", "Address");
    user.Click("Search");
    EXPECT_TRUE(Shows("Bob") && !Shows("Ann"));
    // The results are down to Bob, whose name does not contain "ann". A search starting afresh
    // would have found Ann.
    user.Click("Search within results");
    user.Choose("in", "Name");
    user.Click("Search");
    Told("No customer has that");
}

// Eve is ticked by hand, Ann and Cy come in through the group, and Bob is ticked while a search
// hides the rest. Add then has to take Bob and Eve although the list shows Dan, who was never
// ticked and gets no invoice.
TEST_F(BatchInvoices, WhoIsTickedStaysSoWhileASearchShowsOthers) {
    MakeGroup("Monthly", {"Ann", "Cy"});
    Invoice("Ann", "5", Day(1, 1));
    for (const char* name : {"Dan", "Eve"}) Customer(name);
    const auto search = [this](const char* text) {
        user.Type("Look for", text);
        user.Click("Search");
    };
    user.Open("Create Batch Invoices");
    user.Click("Eve");
    user.Choose("Billing Group", "Monthly");
    // Ann's invoice from January is what the message is about. It also takes number 1, so the
    // batch starts with 2.
    Told("overdue invoices");
    search("Bob");
    user.Click("Select All");
    search("Dan");
    user.Click("Add >");
    user.Click("Reset");
    user.Click("Add >");
    Told("No customers selected");  // each is taken once
    user.Click("Next");
    // Bob and Eve are not in the group, so leaving the page offers to save them into it. No keeps
    // them in this batch without changing the group.
    Told("made changes", "No");
    user.Cell(1, "Item", "Service");
    user.Click("Next");
    user.Click("Create Invoices");
    EXPECT_EQ(Invoices(), "1 Ann 5.00, 2 Cy 100.00, 3 Ann 100.00, 4 Bob 100.00, 5 Eve 100.00");
}

TEST_F(BatchInvoices, AGroupThatCannotBeReadLeavesTheBatchAlone) {
    MakeGroup("Monthly", {"Bob"});
    // With the table of members renamed, reading the group fails. The group field must go back to
    // empty, so that no group seems chosen whose members are missing.
    ASSERT_TRUE(Sql("ALTER TABLE billing_member RENAME TO aside").Run());
    user.Open("Create Batch Invoices");
    user.Choose("Billing Group", "Monthly");
    Told("could not be loaded");
    user.Expect("Billing Group", "");
    ASSERT_TRUE(Sql("ALTER TABLE aside RENAME TO billing_member").Run());
}

TEST_F(BatchInvoices, NothingIsSavedOrLostWithoutAQuestion) {
    ToItems();
    user.Cell(1, "Item", "Service");
    // A negative amount is turned down with a message and the page stays, so the amount can still
    // be checked after the refused cancel.
    user.Cell(1, "Amount", "-5");
    user.Click("Next");
    user.Answer("OK");
    // Cancel and closing the window ask the same question. No keeps what was typed; Yes closes
    // without saving an invoice.
    user.Click("Cancel");
    Told("want to cancel", "No");
    user.ExpectCell(1, "Amount", "-5.00");
    user.Close();
    Told("want to cancel", "Yes");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(Invoices(), "");
}

TEST_F(BatchInvoices, AGroupLosesOnlyWhomTheUserRemoved) {
    MakeGroup("Monthly", {"Ann", "Bob", "Cy"});
    MakeGroup("Yearly", {});
    Invoice("Ann", "5", Day(1, 1));
    user.Open("Create Batch Invoices");
    // A search without results keeps customers out of the list to choose from. The last check can
    // then look for Cy in the whole window and means the batch.
    user.Type("Look for", "nobody");
    user.Click("Search");
    user.Answer("OK");
    user.Choose("Billing Group", "Monthly");
    Told("overdue invoices");
    user.Click("Bob");
    user.Click("< Remove");

    user.Choose("Billing Group", "Yearly");
    // Cancel at this question also takes back the choice of the other group.
    Told("made changes", "Cancel");
    user.Expect("Billing Group", "Monthly");
    // Removing Bob needs a delete, which the database now refuses. The message must come and the
    // change must stay pending, so that it can be saved once the trigger is dropped.
    Refuse("DELETE ON billing_member");
    user.Click("Next");
    Told("made changes", "Yes");
    Told("could not be synced");
    ASSERT_TRUE(Sql("DROP TRIGGER refusal").Run());
    user.Choose("Billing Group", "Yearly");
    Told("made changes", "Yes");
    // Bob is gone from the group, while Ann and Cy were left alone. The empty Yearly group has
    // then replaced the batch.
    EXPECT_EQ(Members("Monthly"), "Ann Cy");
    EXPECT_FALSE(Shows("Cy"));
}

TEST_F(BatchInvoices, GroupsAreNamedOnceRenamedAndDeleted) {
    MakeGroup("Monthly", {"Bob"});
    user.Open("Create Batch Invoices");
    user.Click("Ann");
    user.Click("Add >");
    user.Choose("Billing Group", "< Add New >");
    // Names are compared without regard to letter case, so "monthly" clashes with "Monthly". The
    // blanks around " Weekly " are trimmed before saving.
    user.Type("Name", "monthly");
    user.Click("Save");
    Told("already being used");
    user.Type("Name", " Weekly ");
    user.Click("Save");
    user.Click("Save Group");
    EXPECT_EQ(Members("Weekly"), "Ann");

    user.Click("Manage Groups");
    // The window for managing starts on Monthly, so this tries to rename it to a name that is
    // taken.
    user.Type("Billing Group", "Weekly");
    user.Click("Close");
    Told("already being used");
    user.Type("Billing Group", "Daily");
    // Choosing another group with a rename pending asks first. Yes saves it, and the members stay
    // with the renamed group: Daily has Bob.
    user.Click("Weekly");
    Told("changed the group name", "Yes");
    EXPECT_EQ(Members("Daily"), "Bob");
    // Both groups go. The batch window then shows no group and an empty batch, which Next refuses.
    for (int n = 0; n < 2; ++n) {
        user.Click("Delete");
        user.Answer("Yes");
    }
    user.Click("Close");
    user.Expect("Billing Group", "");
    user.Click("Next");
    Told("No customers selected");
}

}  // namespace
