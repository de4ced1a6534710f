// A clerk and a bookkeeper in the books of one shop. Each has a window open while the other changes what
// stands in it; both are told as scripts, and the other one's is played by another program.

#include <sstream>

#include "app/companycommands.h"
#include "app/playscript.h"
#include "host/books/postingkernel/proposals.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/user.h"
#include "tests/company/testcompany.h"
#include "tests/support/putaway.h"

namespace {

// A tent is sold for 105.00, 5.00 of it tax.
constexpr char kShop[] = R"~(
open "preferences"
click "Sales Tax"
click "Sales are taxed"
type "Most common tax" "State"
answer "Set Up"
type "Tax Rate (%)" "5"
type "Tax Agency" "State Revenue"
answer "Quick Add"
click "Save"
click "Stock"
click "Inventory"
click "Save"
open "Chart of Accounts"
click "New"
type "Name" "Checking"
type "Account Type" "Bank"
click "Save"
click "New"
type "Name" "Sales"
type "Account Type" "Income"
click "Save"
click "New"
type "Name" "Stock"
type "Account Type" "Other Current Asset"
click "Save"
click "New"
type "Name" "Goods Sold"
type "Account Type" "Cost of Goods Sold"
click "Save"
close
open "Items"
click "New"
type "Name" "Tent"
type "Sales Price" "100"
type "Income Account" "Sales"
click "Save"
click "New"
type "Name" "Repair"
type "Sales Price" "40"
type "Income Account" "Sales"
click "Save"
click "New"
type "Type" "Inventory Part"
type "Name" "Peg"
type "Cost" "2"
type "Income Account" "Sales"
type "Stock Account" "Stock"
type "Cost of Goods" "Goods Sold"
type "Reorder Point" "5"
type "Preferred Vendor" "Pegs Inc"
answer "Quick Add"
click "Save"
close
)~";

// Plays two people in one set of books: the first one's script runs in this process, the other's
// in a second program, and then the tests check what the first is told and what is saved. Together
// sets up the shop and supplies Play and Meanwhile; Case is one row of the table it runs through.
// Meanwhile returns only when the other program has ended, so his change is complete before the
// first goes on in the window he left open. AtTheKeyboard adds a desktop for scripts with single
// keys, and InsideTheSave steps in while a save is under way.
struct Case {
    // Becomes the last part of the test's name, so it must be unique and hold only letters, digits
    // and underscores.
    const char* name;
    const char* before;     // what the first has done, up to his open window
    const char* meanwhile;  // the other's work
    const char* click;      // what the first clicks before his program has heard of it; empty: nothing
    const char* after;      // and what he meets then
};

// The parameter comes in beside CompanyTest, so that fixtures can derive from this one and use
// Play and Meanwhile in plain TEST_F tests. Those have no Case, and GetParam would abort there.
struct Together : CompanyTest, testing::WithParamInterface<Case> {
    // Each test creates its company anew, since the numbers the scripts rely on, such as invoice 1
    // or a balance of 0.00, count from empty books. The shop is then built by script, through
    // windows that the tests use as well.
    void SetUp() override {
        StartApplication();
        // A tip that was already asked does not come up in the middle of a script that has no line
        // to answer it.
        SetOneTimeMessageAsked(kTipAboutEstimates);
        // A fatal failure here or in Play keeps the test itself from running, but TearDown runs
        // all the same.
        ASSERT_EQ(CreateNamedCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        Play(kShop);
    }
    void TearDown() override {
        // Some scripts end with a window still open, such as the payment that is voided, so this
        // comes before the application is told to end.
        PutAllAway();
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }
    static void Play(const char* lines) {
        std::istringstream script(lines);
        // ASSERT_TRUE only leaves this function, so a caller that must not go on after a failed
        // line has to wrap the call in ASSERT_NO_FATAL_FAILURE. It also requires Play to return
        // void.
        ASSERT_TRUE(PlayLines(script, "first"));
    }
    void Meanwhile(const char* lines) const {
        // Stays -1 if waitpid has no process to wait for, so a program that never started fails
        // the check as well. Otherwise 0 means that it ended by itself with exit code 0; a signal
        // or another exit code gives another value.
        int status = -1;
        // Waits until the other program has ended. Without this the two would race, and the first
        // might go on before the change that he is to hear of.
        waitpid(StartPlaying(lines), &status, 0);
        ASSERT_EQ(status, 0);
    }
};

// Four steps in a fixed order: the first leaves a window open, the other changes the books, the
// first may click once, and then he meets the result. In ThePriceOfAnItem he has typed 52 but not
// saved it, and the other saves 50. His click on Save brings a message with the 50.00, and after
// OK the window still holds his 52.00 but has taken over the other's cost of 30.00.
TEST_P(Together, WhatTheOtherChangesMeanwhileIsToldBeforeItIsTyped) {
    ASSERT_NO_FATAL_FAILURE(Play(GetParam().before));
    ASSERT_NO_FATAL_FAILURE(Meanwhile(GetParam().meanwhile));
    // An empty string has the terminating zero as its first character and means no click; the
    // change then has to reach the window by itself. A click comes right after the other's work,
    // ahead of any line of the script, so that it can meet a window which still shows the old
    // state.
    if (*GetParam().click) User().Click(GetParam().click);
    Play(GetParam().after);
}

// The amounts follow from kShop, where sales are taxed at 5 %. A repair at 40 makes 42.00, and a
// tent raised to 200 makes 210.00. Two tents owe 10.00 of tax, and 5.00 once an invoice is
// deleted. Of 5 pegs to reorder the other orders 3, which leaves 2. With 5 pegs in stock, 4 held
// for the other's order and 4 for his own leave -3, and the invoice for 4 more makes -7. The
// finance charge is 105.00 times 12 % times 366/365, or 12.63.
const Case kCases[] = {
    {"ADeletedInvoice",
     R"(open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save & New"
        type "Customer:Job" "Bob Baker"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save & Close"
        open invoice 1)",
     R"(open invoice 1
        click "Delete Invoice"
        answer Yes)",
     "",
     R"(expect message "has deleted invoice 1 of 105.00 for Ann Abbott. The window moves on"
        answer OK
        expect "Customer:Job" "Bob Baker")"},
    {"TaxOfADeletedInvoice",
     R"(open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        type "Date" "01/05/2020"
        cell 1 "Item" "Tent"
        click "Save & New"
        type "Customer:Job" "Bob Baker"
        answer "Quick Add"
        type "Date" "01/05/2020"
        cell 1 "Item" "Tent"
        click "Save & Close"
        open pay_sales_tax
        type "Pay From Account" "Checking"
        clickcell 1 "Pay")",
     R"(open invoice 1
        click "Delete Invoice"
        answer Yes)",
     "OK",
     R"(expect message "Of 10.00 for State, 5.00 is left."
        answer OK
        expect cell 1 "Amt. Paid" "5.00"
        click OK
        expect account "Checking" "-5.00")"},
    {"PegsThatTheOtherHasOrdered",
     R"(open "Reorder List"
        click "Create Auto PO’s"
        clickcell 1 "✓")",
     R"(open "Create Purchase Orders"
        type "Vendor" "Pegs Inc"
        cell 1 "Item" "Peg"
        cell 1 "Quantity" "3"
        click "Save & Close")",
     "Create PO’s",
     R"(expect message "Of 5 for Peg, 2 is left."
        answer OK
        expect cell 1 "Qty To Order" "2"
        click "Create PO’s"
        open "Purchase Order" 2
        expect cell 1 "Quantity" "2")"},
    // 12 % on 105.00 for 366 days.
    {"PegsThatTheOtherHasPromised",
     R"(open "preferences"
        click "Sales"
        click "Sales orders"
        click "Orders hold stock"
        click "Save"
        open "Enter Bills"
        type "Vendor" "Pegs Inc"
        click "Items"
        cell 1 "Item" "Peg"
        cell 1 "Qty" "5"
        click "Save & Close"
        open "Create Invoices"
        type "Customer:Job" "Cleo Cole"
        answer "Quick Add"
        cell 1 "Item" "Peg"
        cell 1 "Quantity" "4"
        cell 1 "Amount" "12"
        open "Create Sales Orders"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        cell 1 "Item" "Peg"
        cell 1 "Ordered" "4"
        cell 1 "Amount" "12")",
     R"(open "Create Sales Orders"
        type "Customer:Job" "Bob Baker"
        answer "Quick Add"
        cell 1 "Item" "Peg"
        cell 1 "Ordered" "4"
        cell 1 "Amount" "12"
        click "Save & Close")",
     "Save & Close",
     R"(expect message "less than nothing in stock:\nPeg: -3, with what is held for others"
        answer "No"
        click "Save & Close"
        answer "Yes"
        click "Save & Close"
        expect message "Peg: -7, with what is held for others"
        answer "No"
        click "Revert"
        open "Create Sales Orders"
        click "Previous"
        type "Memo" "soon"
        click "Save"
        answer "Yes"
        click "kxw:createinv"
        click "OK"
        click "Save & Close"
        expect account "Accounts Receivable" "12.60")"},
    {"InterestOnAnInvoiceThatIsPaid",
     R"~(open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        type "Date" "01/05/2020"
        cell 1 "Item" "Tent"
        click "Save & Close"
        open "Assess Finance Charges"
        answer Yes
        type "Yearly rate (%)" 12
        click Save
        type "Assessment Date" "01/05/2021"
        expect cell 1 "Finance Charge" "12.63")~",
     R"(open "Receive Payments"
        type "Received from" "Ann Abbott"
        type "Payment amount" "105"
        type "Date" "01/05/2021"
        click CASH
        click "Save & Close")",
     "Assess Charges",
     R"(expect message "Of 12.63 for Ann Abbott, 0.00 is left."
        answer OK
        expect account "Accounts Receivable" "0.00")"},
    // Who has begun to change an item, and went to lunch.
    {"AnItemThatIsOpen",
     R"(open "Items"
        click "Tent"
        click "Edit"
        type "Description" "For two")",
     R"(open "Enter Sales Receipts"
        cell 1 "Item" "Tent"
        click CASH
        click "Save & Close"
        open "Items"
        click "Tent"
        click "Edit"
        type "Name" "Mountain Tent"
        type "Sales Price" "120"
        click "Save")",
     "",
     R"(expect message "has changed Mountain Tent. The window shows it now"
        answer OK
        expect "Name" "Mountain Tent"
        expect "Description" "For two"
        click "Save"
        click "Edit"
        expect "Sales Price" "120.00"
        expect "Description" "For two"
        click "Cancel")"},
    // What belongs to an item in tables comes and stays as its fields do.
    {"PartsOfAnAssembly",
     R"(open "Items"
        click "New"
        type "Type" "Inventory Assembly"
        type "Name" "Camp"
        type "Income Account" "Sales"
        type "Stock Account" "Stock"
        type "Cost of Goods" "Goods Sold"
        cell 1 "Item" "Repair"
        cell 2 "Item" "Peg"
        cell 2 "Qty" "2"
        click "Save"
        click "Camp"
        click "Edit"
        cell 3 "Item" "Tent")",
     R"(open "Items"
        click "Camp"
        click "Edit"
        cell 2 "Qty" "5"
        cell 1 "Item" "Peg"
        cell 1 "Qty" "7"
        click "Save")",
     "",
     R"(expect message "has changed Camp. The window shows it now"
        answer OK
        expect cell 1 "Qty" "7"
        expect cell 2 "Qty" "5"
        expect cell 3 "Item" "Tent"
        click "Save"
        click "Edit"
        expect cell 1 "Item" "Peg"
        expect cell 2 "Qty" "5"
        expect cell 3 "Item" "Tent"
        click "Cancel")"},
    {"VendorsOfAnItem",
     R"(open "preferences"
        click "Purchases"
        click "Compare vendors' prices on orders"
        click "Save"
        open "Items"
        click "Peg"
        click "Edit"
        cell 1 "Vendor" "Pegs Inc"
        cell 1 "Price" "3"
        click "Save"
        click "Edit"
        cell 1 "Part Number" "P-17")",
     R"(open "Items"
        click "Peg"
        click "Edit"
        cell 1 "Price" "4"
        cell 2 "Vendor" "Irons"
        answer "Quick Add"
        click "Save")",
     "Save",
     R"(expect message "has changed Peg. The window shows it now"
        answer OK
        expect cell 1 "Part Number" "P-17"
        expect cell 1 "Price" "4.00"
        expect cell 2 "Vendor" "Irons"
        click "Save"
        click "Edit"
        expect cell 1 "Part Number" "P-17"
        expect cell 1 "Price" "4.00"
        expect cell 2 "Vendor" "Irons"
        click "Cancel")"},
    // Both change the same: who comes second hears what he replaces, and keeps it or not.
    {"ThePriceOfAnItem",
     R"(open "Items"
        click "Repair"
        click "Edit"
        type "Description" "By hand"
        type "Sales Price" "52")",
     R"(open "Items"
        click "Repair"
        click "Edit"
        type "Sales Price" "50"
        type "Cost" "30"
        click "Save")",
     "Save",
     R"(expect message "yours replaces what"
        expect message "Sales Price: 50.00"
        answer OK
        expect "Sales Price" "52.00"
        expect "Cost" "30.00"
        click "Save"
        click "Edit"
        expect "Sales Price" "52.00"
        click "Cancel")"},
    {"ThePriceOfAVendor",
     R"(open "preferences"
        click "Purchases"
        click "Compare vendors' prices on orders"
        click "Save"
        open "Items"
        click "Peg"
        click "Edit"
        cell 1 "Vendor" "Pegs Inc"
        cell 1 "Price" "3"
        click "Save"
        click "Edit"
        cell 1 "Price" "5")",
     R"(open "Items"
        click "Peg"
        click "Edit"
        cell 1 "Price" "4"
        cell 1 "Part Number" "P-17"
        click "Save")",
     "Save",
     R"(expect message "Pegs Inc, Price: 4.00"
        answer OK
        expect cell 1 "Price" "5.00"
        expect cell 1 "Part Number" "P-17"
        click "Save")"},
    // Whichever of the two is right, no line of it belongs to the other.
    {"ACustomerWhoMoves",
     R"(open "Names"
        click "New"
        type "Name" "Ann Abbott"
        type "Type" "Customer"
        type "Address" "1 Elm St\nSpringfield\nOregon"
        click "Save"
        click "Ann Abbott"
        click "Edit"
        type "Address" "1 Elm St\nDover\nOregon")",
     R"(open "Names"
        click "Ann Abbott"
        click "Edit"
        type "Address" "9 Oak St\nSpringfield\nOhio"
        click "Save")",
     "",
     R"(expect message "has changed Ann Abbott."
        answer OK
        expect "Address" "1 Elm St\nDover\nOregon"
        click "Save"
        click "Edit"
        expect "Address" "1 Elm St\nDover\nOregon"
        click "Cancel")"},
    {"FieldsOfATemplate",
     R"(open "Templates"
        click 1)",
     R"(open "Templates"
        click 1
        click "Fields"
        cell 1 "Title" "Our Invoice"
        click "Save")",
     "Fields",
     R"(expect cell 1 "Title" "Our Invoice"
        click "Cancel")"},
    {"PricesOfALevel",
     R"(open "Price Levels"
        click "New"
        type "Name" "Clubs"
        type "Kind" "A price for each item"
        click "Save"
        click "Prices"
        cell 1 "Price" "33")",
     R"(open "Price Levels"
        click "Clubs"
        click "Prices"
        expect cell 1 "Price" "33.00"
        cell 2 "Price" "90"
        click "Close")",
     "",
     R"(expect cell 2 "Price" "90.00"
        click "Close")"},
    {"PreferencesOfBoth",
     R"(open "preferences"
        click "Accounting"
        click "Ask before recording a change")",
     R"(open "preferences"
        click "Accounting"
        click "Save before printing"
        click "Save")",
     "Save",
     R"(open "preferences"
        click "Accounting"
        expect "Ask before recording a change" "No"
        expect "Save before printing" "No"
        click "Cancel")"},
    {"PricesThatAreMarked",
     R"~(open "Change Item Prices"
        type "Item Type" "Service"
        click "Mark All"
        type "Adjust price of marked items by (amount or %)" "10%"
        click "Adjust")~",
     R"(open "Enter Sales Receipts"
        cell 1 "Item" "Repair"
        click CASH
        click "Save & Close")",
     "OK",
     R"(open "Enter Sales Receipts"
        cell 1 "Item" "Repair"
        expect cell 1 "Rate" "44.00")"},
    // 10 % more than the 50.00 that the other has made of 40.00. Nothing goes over his before it was told: he
    // may have raised it for the same reason.
    {"APriceThatIsRaisedFromAnother",
     R"~(open "Change Item Prices"
        type "Item Type" "Service"
        click "Mark All"
        type "Adjust price of marked items by (amount or %)" "10%"
        click "Adjust")~",
     R"(open "Items"
        click "Repair"
        click "Edit"
        type "Sales Price" "50"
        click "Save")",
     "OK",
     R"(expect message "has changed Repair."
        answer OK
        expect cell 1 "Current Price" "50.00"
        expect cell 1 "New Price" "55.00"
        click OK
        open "Enter Sales Receipts"
        cell 1 "Item" "Repair"
        expect cell 1 "Rate" "55.00")"},
    {"APriceThatIsTypedOverAnother",
     R"(open "Change Item Prices"
        type "Item Type" "Service"
        cell 1 "New Price" "45")",
     R"(open "Items"
        click "Repair"
        click "Edit"
        type "Sales Price" "50"
        click "Save")",
     "OK",
     R"(expect message "has changed Repair."
        answer OK
        expect cell 1 "Current Price" "50.00"
        expect cell 1 "New Price" "45.00"
        click OK
        open "Enter Sales Receipts"
        cell 1 "Item" "Repair"
        expect cell 1 "Rate" "45.00")"},
    {"APriceBehindItsMarkup",
     R"(open "Items"
        click "Repair"
        click "Edit"
        click "Edit Markup"
        type "Type of Markup" "Amount over Cost")",
     R"(open "Items"
        click "Repair"
        click "Edit"
        type "Sales Price" "50"
        click "Save")",
     "",
     R"(expect message "has changed Repair."
        answer OK
        click "OK"
        expect "Sales Price" "50.00"
        click "Save")"},
    {"ABatchWithSomebodyWhoIsDeleted",
     R"(open "Names"
        click "New"
        type "Name" "Ann Abbott"
        type "Type" "Customer"
        click "Save"
        click "New"
        type "Name" "Bob Baker"
        type "Type" "Customer"
        click "Save"
        close
        open "Create Batch Invoices"
        answer "OK"
        click "Select All"
        click "Add >"
        click "Next"
        cell 1 "Item" "Tent"
        click "Next")",
     R"(open "Names"
        click "Bob Baker"
        click "Delete"
        answer "Yes")",
     "Create Invoices",
     R"(click "Bob Baker was deleted by someone else. Choose another one in its place, then save again."
        expect account "Accounts Receivable" "105.00")"},
    {"ABatchOfSomethingThatIsDeleted",
     R"(open "Names"
        click "New"
        type "Name" "Ann Abbott"
        type "Type" "Customer"
        click "Save"
        close
        open "Create Batch Invoices"
        answer "OK"
        click "Select All"
        click "Add >"
        click "Next"
        cell 1 "Item" "Tent"
        click "Next")",
     R"(open "Items"
        click "Tent"
        click "Delete"
        answer "Yes")",
     "Create Invoices",
     R"(expect message "Tent was deleted by someone else. Choose another one"
        answer "OK"
        click "Back"
        cell 1 "Item" "Repair"
        click "Next"
        click "Create Invoices"
        expect account "Accounts Receivable" "42.00")"},
    // Ten of twelve pegs are there, and the other sells one of them.
    {"PegsThatAreCountedAndSold",
     R"(open "Receive Items and Enter Bill"
        type "Vendor" "Pegs Inc"
        cell 1 "Item" "Peg"
        cell 1 "Qty" "12"
        click "Save & Close"
        open "Adjust Quantity or Value"
        type "Adjustment Account" "Uncategorized Expenses"
        cell 1 "Item" "Peg"
        cell 1 "New Quantity" "10")",
     R"(open "Enter Sales Receipts"
        cell 1 "Item" "Peg"
        click CASH
        click "Save & Close")",
     "Save & Close",
     R"(expect message "The stock of Peg has changed"
        answer "Yes"
        expect account "Stock" "18.00")"},
    {"APaymentForAnInvoiceThatIsRaised",
     R"(open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save & Close"
        open "Receive Payments"
        type "Received from" "Ann Abbott")",
     R"(open invoice 1
        cell 1 "Amount" "200"
        click "Save & Close"
        answer "Yes")",
     "",
     R"(type "Payment amount" "147"
        expect cell 1 "Amt. Due" "210.00"
        expect cell 1 "Payment" "147.00"
        click CASH
        click "Save & Close")"},
    {"APaymentWhoseInvoiceGetsAJob",
     R"(open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save & Close"
        open "Receive Payments"
        type "Received from" "Ann Abbott"
        type "Payment amount" "105"
        click CASH
        click "Save"
        type "Memo" "Thanks")",
     R"(open invoice 1
        type "Customer:Job" "Ann Abbott:Kitchen"
        answer "Quick Add"
        click "Save"
        expect message "So much will be open again"
        answer "Yes"
        answer "No"
        expect "Balance due" "105.00")",
     "",
     R"(expect "Memo" "Thanks"
        click "Save & Close"
        answer "Yes"
        open invoice 1
        expect "Balance due" "105.00")"},
    {"APaymentThatIsVoided",
     R"(open "Receive Payments"
        type "Received from" "Ann Abbott"
        answer "Quick Add"
        type "Payment amount" "50"
        click CASH
        click "Save"
        answer "OK"
        expect "Payment amount" "50.00")",
     R"(open "Receive Payments"
        click "Previous"
        click "Void Payment"
        click "Save & Close"
        answer "Yes")",
     "", R"(expect "Payment amount" "0.00")"},
    {"AnAccountWithATillBelowIt",
     R"(open "Chart of Accounts"
        click "New"
        type "Name" "Till"
        type "Account Type" "Bank"
        type "Subaccount of" "Checking"
        click "Save"
        click "New"
        type "Name" "Box"
        type "Account Type" "Bank"
        click "Save"
        close
        open check
        type "Bank Account" "Checking"
        answer "OK")",
     R"(open transfer
        type "Transfer Funds From" "Stock"
        type "Transfer Funds To" "Till"
        type "Transfer Amount" "50"
        click "Save & Close"
        open transfer
        type "Transfer Funds From" "Stock"
        type "Transfer Funds To" "Box"
        type "Transfer Amount" "20"
        click "Save & Close"
        open "Chart of Accounts"
        click "Box"
        click "Edit"
        type "Subaccount of" "Till"
        click "Save")",
     "", R"(expect "Ending Balance" "70.00")"},
    {"ARegisterOfADeletedCheck",
     R"(open check
        type "Amount" "120"
        cell 1 "Account" "Goods Sold"
        click "Save & New"
        type "Amount" "30"
        cell 1 "Account" "Goods Sold"
        click "Save"
        click "Use Register"
        click "-150.00")",
     R"(open check
        click "Previous"
        click "Previous"
        expect "Amount" "120.00"
        click "Delete Check"
        answer Yes)",
     "", R"(click "-30.00")"},
    {"AJobWhoseCustomerIsRenamed",
     R"(open Names
        click New
        type Name "Ann Abbott"
        type Type Customer
        click Save
        close
        open "Create Invoices"
        type "Customer:Job" "Ann Abbott:Kitchen"
        answer "Quick Add"
        cell 1 "Item" "Tent")",
     R"(open Names
        click "Ann Abbott"
        click Edit
        type Name "Ann Archer"
        click Save)",
     "", R"(expect "Customer:Job" "Ann Archer:Kitchen")"},
    {"ACustomerWhoIsRenamed",
     R"(open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save"
        type "Memo" "Ring first")",
     R"(open Names
        click "Ann Abbott"
        click Edit
        type Name "Ann Archer"
        click Save)",
     "",
     R"(expect "Customer:Job" "Ann Archer"
        expect "Memo" "Ring first"
        click "Save & Close"
        answer Yes)"},
    // The account keeps its number, and shows the same as before.
    {"ACheckOfTheOther",
     R"(open "Chart of Accounts"
        click "Checking"
        click "Edit")",
     R"(open "Write Checks"
        type "Pay to the order of" "Pegs Inc"
        cell 1 "Account" "Goods Sold"
        cell 1 "Amount" "5"
        click "Save & Close")",
     "",
     R"(type "Name" "Current Account"
        click "Save"
        expect account "Current Account" "-5.00")"},
    {"ADeletedCredit",
     R"(open "credit memo"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save & New"
        click "OK"
        type "Customer:Job" "Ann Abbott"
        cell 1 "Item" "Tent"
        click "Save & Close"
        click "OK"
        open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        cell 1 "Item" "Repair"
        click "Apply Credits"
        answer Yes)",
     R"(open "credit memo" 1
        click "Delete Credit Memo"
        answer Yes)",
     "",
     R"(clickcell 1 "Use"
        expect message "Someone else has deleted this credit"
        answer OK
        click "Cancel")"},
};

// With an empty prefix only the name of the case follows the name of the test, so that one of them
// can be picked with a filter. ValuesIn copies the cases; what they point to are string literals,
// which last as long as the program.
INSTANTIATE_TEST_SUITE_P(, Together, testing::ValuesIn(kCases),
                         [](const auto& info) { return info.param.name; });

// Keys go to whatever has the focus, so these tests have a desktop running, and a keys line stands
// in no script outside this fixture. The desktop is started once, ahead of the first SetUp, and
// stopped after the last TearDown, so that each application begins and ends while it is there.
struct AtTheKeyboard : Together {
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }
};

// The caret stands behind the last letter and must stand there again when the name under it has
// grown. Had it stayed at position 4, behind the four letters of Tent, the typed text would have
// made "Two-, greenperson Tent".
TEST_F(AtTheKeyboard, WhoGoesOnTypingDoesSoWhereHeWas) {
    Play(R"(open "Items"
            click "Tent"
            click "Edit"
            keys "<End>")");
    Meanwhile(R"(open "Items"
                 click "Tent"
                 click "Edit"
                 type "Name" "Two-person Tent"
                 click "Save")");
    Play(R"(expect message "has changed Two-person Tent."
            answer OK
            keys ", green<Tab>"
            expect "Name" "Two-person Tent, green"
            click "Cancel")");
}

// A cell is being typed in when its row moves up. The 4 is in row 2 when the other deletes row 1;
// the tent is then in row 1, and the 2 that follows has to go behind the 4 there and make 42, not
// into the old row or over the 4.
TEST_F(AtTheKeyboard, WhoTypesInARowGoesOnThereWhenItMoves) {
    Play(R"(open "Items"
            click "New"
            type "Type" "Group"
            type "Name" "Camp"
            cell 1 "Item" "Repair"
            cell 2 "Item" "Tent"
            click "Save"
            click "Camp"
            click "Edit"
            clickcell 2 "Qty"
            keys "4")");
    Meanwhile(R"(open "Items"
                 click "Camp"
                 click "Edit"
                 clickcell 1 "Item"
                 keys "<Ctrl+Delete>"
                 click "Save")");
    // Looks at the table before the next key is pressed, because only a row that has already moved
    // shows that the typing goes on across the move. The message is expected after the Tab, when
    // the number is complete.
    Play(R"(expect cell 1 "Item" "Tent"
            keys "2<Tab>"
            expect message "has changed Camp."
            answer OK
            expect cell 1 "Qty" "42"
            click "Cancel")");
}

// The other saves while the text isn't in the record yet.
TEST_F(AtTheKeyboard, WhoTypesWhereTheOtherHasChangedSomethingHearsWhat) {
    // There is no click between the last two lines: typing the description leads on to the sales
    // price, as the 52.00 expected below shows, and the keys go there. With keys instead of type,
    // the 52 is still just text in the field when the other saves.
    Play(R"(open "Items"
            click "Repair"
            click "Edit"
            type "Description" "By hand"
            keys "52")");
    Meanwhile(R"(open "Items"
                 click "Repair"
                 click "Edit"
                 type "Sales Price" "50"
                 click "Save")");
    // The click on Save has to take the text into the record before the two prices are compared;
    // otherwise one of them would replace the other unsaid. After OK his 52.00 stays in the
    // window, and it takes a second Save to store it.
    Play(R"(click "Save"
            expect message "Sales Price: 50.00"
            answer OK
            expect "Sales Price" "52.00"
            expect "Description" "By hand"
            click "Save")");
}

// Both write behind the same first line. That line is kept once, the line of the other comes next,
// and his own goes last. So the notes are joined, and nobody has to choose, unlike with a price
// that both have changed.
TEST_F(AtTheKeyboard, NotesOfBothAreKept) {
    Play(R"(open "Create Invoices"
            type "Customer:Job" "Ann Abbott"
            answer "Quick Add"
            click "Notes"
            type 2 "pays late"
            click "Save"
            click "Notes"
            keys "<Ctrl+End><Return>closed on Fridays")");
    Meanwhile(R"(open "Create Invoices"
                 type "Customer:Job" "Ann Abbott"
                 click "Notes"
                 type 2 "pays late\ngate code 4711"
                 click "Save")");
    // After the message he adds one more line, which shows that the joined text can be typed in
    // and saved again. Opening the notes once more then checks what was stored and not what was
    // left in the window.
    Play(R"(click "Save"
            expect message "has changed Ann Abbott. The window shows it now; what you have typed stays."
            answer OK
            expect 2 "pays late\ngate code 4711\nclosed on Fridays"
            keys "<Ctrl+End><Return>new owner"
            click "Save"
            click "Notes"
            expect 2 "pays late\ngate code 4711\nclosed on Fridays\nnew owner"
            click "Cancel")");
}

// The customer is unknown when the first types her name and known when he answers. Quick Add then
// has to take the one who is there instead of making a second.
TEST_F(AtTheKeyboard, ACustomerWhomBothAddIsTaken) {
    Play(R"(open "Create Invoices")");
    // Typed apart from the script, since the question that it raises has to stay open while the
    // other adds the same name.
    User().Type("Customer:Job", "Ann Abbott");
    Meanwhile(R"(open "Create Invoices"
                 type "Customer:Job" "Ann Abbott"
                 answer "Quick Add"
                 cell 1 "Item" "Tent"
                 click "Save & Close")");
    User().Answer("Quick Add");
    // The receivables of 210.00 would be the same with two customers of one name. It is the second
    // row under Received from that shows both invoices, of 105.00 each, to belong to one customer.
    Play(R"(cell 1 "Item" "Tent"
            click "Save & Close"
            open "Receive Payments"
            type "Received from" "Ann Abbott"
            expect cell 2 "Orig. Amt." "105.00"
            close
            expect account "Accounts Receivable" "210.00")");
}

// The first has the window for a new item open, called from the invoice line, when the other saves
// an item of the same name. His own is refused, and the invoice goes on with the other's.
TEST_F(AtTheKeyboard, AnItemThatBothSetUpIsTheOthers) {
    Play(R"(open "Create Invoices"
            type "Customer:Job" "Ann Abbott"
            answer "Quick Add"
            cell 1 "Item" "Stove"
            answer "Set Up"
            type "Income Account" "Sales")");
    Meanwhile(R"(open "Items"
                 click "New"
                 type "Name" "Stove"
                 type "Sales Price" "70"
                 type "Income Account" "Sales"
                 click "Save")");
    // He typed no price, so 73.50 can only come from the other's item: 70 and 5 % tax of 3.50. The
    // new item is cancelled first, and the invoice is then saved with the item that exists.
    Play(R"(click "Save"
            expect message "Someone else has added the item \"Stove\" meanwhile."
            answer "OK"
            click "Cancel"
            click "Save & Close"
            expect account "Accounts Receivable" "73.50")");
}

// Without a desktop, as no keys are pressed; what matters here is a change between the click on
// save and the posting.
struct InsideTheSave : Together {};

TEST_F(InsideTheSave, WhatWasProposedIsAskedOnceMore) {
    Play(R"(open "Enter Sales Receipts"
            cell 1 "Item" "Tent")");
    // One entry of 105.00 for the tent, and a function that tells what is left of it when it is
    // asked again. Its vector holds one amount for the one entry. As 100.00 is less than 105.00,
    // the save must stop with a message that names both.
    const Proposal proposal({{"the tent", BalCreate(0, 105, 0), BalCreate(0, 105, 0)}},
                            [] { return std::vector{BalCreate(0, 100, 0)}; });
    // It has a name so that it lives until the test ends; a temporary would be gone before the
    // save. The proposal is declared first and thus outlives it.
    const ProposalOfSave proposed(proposal);
    // Sales at 0.00 shows that nothing was posted: the message has ended the save and not merely
    // come with it.
    Play(R"(click "Save & Close"
            expect message "Of 105.00 for the tent, 100.00 is left."
            answer OK
            expect account "Sales" "0.00")");
}

// Another peg is sold while the question about the first stands there.
TEST_F(InsideTheSave, ACountThatWasRefusedIsAskedAboutAgain) {
    constexpr char kSellOne[] = R"(open "Enter Sales Receipts"
                                   cell 1 "Item" "Peg"
                                   click CASH
                                   click "Save & Close")";
    // He counts 9 while the books say 12. The window is left open with these numbers, and both
    // sales make them out of date.
    Play(R"(open "Receive Items and Enter Bill"
            type "Vendor" "Pegs Inc"
            cell 1 "Item" "Peg"
            cell 1 "Qty" "12"
            click "Save & Close"
            open "Adjust Quantity or Value"
            type "Adjustment Account" "Uncategorized Expenses"
            cell 1 "Item" "Peg"
            cell 1 "New Quantity" "9")");
    const OtherProgram till(PathOf("books.brn"));
    // 12 becomes 11 before the first saves, so the click finds a count that is out of date.
    Meanwhile(kSellOne);
    // Click returns with the question still open. It was asked about 11 pegs, and the sale that
    // follows leaves 10.
    User().Click("Save & Close");
    Meanwhile(kSellOne);
    // His yes was given for 11, so it may not be used for 10: the save is refused, and the same
    // question comes again at the next click. This time nothing is sold in between, and the yes
    // goes through. The stock then stands at nine pegs of 2.00 each, which is 18.00.
    Play(R"(expect message "The stock of Peg has changed"
            answer Yes
            expect message "Of 11 for Peg, 10 is left."
            answer OK
            click "Save & Close"
            expect message "The stock of Peg has changed"
            answer Yes
            expect account "Stock" "18.00")");
}

}  // namespace
