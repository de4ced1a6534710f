// Walks through the rows of typesoflinks.h. For each kind somebody makes a document and another one that uses
// it. Then the used one is lowered, given to somebody else, voided and deleted: when the other was saved, or
// while its window is still open, in this program or in a second one. What the row says is told and refused,
// and the books pass their audit.

#include <algorithm>
#include <sstream>

#include "app/playscript.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/memory.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "tests/company/testcompany.h"
#include "tests/open/debts.h"
#include "tests/support/bookrules.h"
#include "tests/support/putaway.h"
#include "tests/wholebooks/audit.h"

namespace {

// Every scene starts in these books, played line by line as a user would enter them. There are two
// customers and two vendors so that a document can pass from one to the other. Work sells at 50,
// so the 2 that the sales documents enter come to 100, the sum most payments below use. Freight In
// is set up from within the preferences, and the landed cost scene needs it.
constexpr char kCompany[] = R"(open preferences
click "Sales"
click "Sales orders"
click "Payments"
click "Use Undeposited Funds as the default"
click "Stock"
click "Inventory"
click "Landed cost"
type "Account of landed cost" "Freight In"
answer "Set Up"
type "Account Type" "Other Current Asset"
click "Save"
click "Purchases"
type "Change its cost" "Never"
click "Save"
open "Chart of Accounts"
click "New"
type "Name" "Checking"
type "Account Type" "Bank"
click "Save"
click "New"
type "Name" "Card"
type "Account Type" "Credit Card"
click "Save"
click "New"
type "Name" "Stock"
type "Account Type" "Other Current Asset"
click "Save"
click "New"
type "Name" "Goods Sold"
type "Account Type" "Cost of Goods Sold"
click "Save"
click "New"
type "Name" "Freight"
type "Account Type" "Expense"
click "Save"
click "New"
type "Name" "Sales"
type "Account Type" "Income"
click "Save"
close
open items
click "New"
type "Name" "Work"
type "Sales Price" "50"
type "Income Account" "Sales"
click "Save"
click "New"
type "Type" "Inventory Part"
type "Name" "Board"
type "Cost" "10"
type "Sales Price" "20"
type "Stock Account" "Stock"
type "Cost of Goods" "Goods Sold"
type "Income Account" "Sales"
click "Save"
close
open "Names"
click "New"
type "Name" "Ash"
click "Save"
click "New"
type "Name" "Bo"
click "Save"
click "New"
type "Type" "Vendor"
type "Name" "Swift"
click "Save"
click "New"
type "Type" "Vendor"
type "Name" "Lamp"
click "Save"
close
)";

// What is used, and how a person changes it.
struct Entry {
    int32_t row;  // 0: a field above the rows
    // The text is what the change enters, and before is what the make script entered. The two must
    // stay in step: Put writes before to undo a change, and the links are then compared with those
    // of the untouched document.
    const char *field, *text, *before;
};
// The kind does double duty: it opens the document by its number, and it completes the labels of
// the buttons "Void ..." and "Delete ...". The number is also what SetUp looks for in the books.
struct Document {
    const char *make, *kind, *number;
    // A list, since a journal entry has to be lowered on both sides at once to stay in balance. It
    // may not be empty, because LetOthersChangeUsed looks at its first entry.
    std::vector<Entry> lower;
    Entry giveAway;
};
// Two at 50 make 100. Lowered to one it comes to 50, less than the 100 that the payment scene has
// already put against it.
const Document kInvoice{R"(open invoice
type "Customer:Job" "Ash"
cell 1 "Item" "Work"
cell 1 "Quantity" "2"
click "Save & Close"
)",
                        "invoice",
                        "1",
                        {{1, "Quantity", "1", "2"}},
                        {0, "Customer:Job", "Bo", "Ash"}};
const Document kCreditMemo{R"(open "credit memo"
type "Customer:Job" "Ash"
cell 1 "Item" "Work"
cell 1 "Quantity" "2"
click "Save & Close"
click "OK"
)",
                           "credit memo",
                           "1",
                           {{1, "Quantity", "1", "2"}},
                           {0, "Customer:Job", "Bo", "Ash"}};
// This one waits in Undeposited Funds, so the deposit scene finds it to select. The 7 typed into
// field 5613 is the number under which it is opened later.
const Document kPayment{R"(open "Receive Payments"
type "Received from" "Ash"
type "Payment amount" "100"
type 5620 "Undeposited Funds"
click "CHECK"
type 5613 "7"
click "Save & Close"
answer "OK"
)",
                        "payment",
                        "7",
                        {{0, "Payment amount", "30", "100"}},
                        {0, "Received from", "Bo", "Ash"}};
// The same check put straight into Checking, for the scenes that refund it or let it bounce
// without a deposit in between.
const Document kCheckInBank{R"(open "Receive Payments"
type "Received from" "Ash"
type "Payment amount" "100"
type 5620 "Checking"
click "CHECK"
type 5613 "7"
click "Save & Close"
answer "OK"
)",
                            "payment",
                            "7",
                            {{0, "Payment amount", "30", "100"}},
                            {0, "Received from", "Bo", "Ash"}};
// The used document is the payment of 60, not the sales order of 100 it is taken on. The order
// gets number 1 and the payment 7, so the search by number can't confuse them.
const Document kPrepayment{R"(setting Prepayments Offered 1
open preferences
click "Payments"
click "Take prepayments on sales orders"
click "Save"
open salesorder
type "Customer:Job" "Ash"
cell 1 "Item" "Work"
cell 1 "Ordered" "2"
click "Save"
click "Receive Payment"
type "Payment amount" "60"
type 5620 "Checking"
click "CHECK"
type 5613 "7"
click "Save & Close"
)",
                           "payment",
                           "7",
                           {{0, "Payment amount", "30", "60"}},
                           {0, "Received from", "Bo", "Ash"}};
// What is used here is the journal entry that the bounce writes, not the check. Debit and credit
// go from 100 to 30 together, for one alone would leave the entry out of balance. Its user comes
// into being in the same step, which is why its scene has nothing more to play.
const Document kBounce{R"(open "Receive Payments"
type "Received from" "Ash"
type "Payment amount" "100"
type 5620 "Checking"
click "CHECK"
type 5613 "7"
click "Save & Close"
answer "OK"
open payment 7
click "Record Bounced Check"
type "Bank Fee" "12"
type "Customer Fee" "20"
click "Next"
click "Record Bounced Check"
close
)",
                       "journal entry",
                       "1",
                       {{1, "Debit", "30", "100"}, {2, "Credit", "30", "100"}},
                       {1, "Name", "Bo", "Ash"}};
// The customer on the line is what lets an invoice to Ash pick this cost up in the scene of the
// billed cost.
const Document kBill{R"(open "Enter Bills"
type "Vendor" "Swift"
type "Ref. No." "B1"
cell 1 "Account" "Freight"
cell 1 "Amount" "100"
cell 1 "Customer:Job" "Ash"
click "Save & Close"
)",
                     "bill",
                     "B1",
                     {{1, "Amount", "30", "100"}},
                     {0, "Vendor", "Lamp", "Swift"}};
// It stands on the account that kCompany names for landed cost, so its 60 can be spread over the
// boards of another bill. That bill is from Swift and this one from Lamp, until it is given away.
const Document kFreight{R"(open "Enter Bills"
type "Vendor" "Lamp"
type "Ref. No." "F1"
cell 1 "Account" "Freight In"
cell 1 "Amount" "60"
click "Save & Close"
)",
                        "bill",
                        "F1",
                        {{1, "Amount", "30", "60"}},
                        {0, "Vendor", "Swift", "Lamp"}};
const Document kSalesOrder{R"(open salesorder
type "Customer:Job" "Ash"
cell 1 "Item" "Work"
cell 1 "Ordered" "2"
click "Save & Close"
)",
                           "sales order",
                           "1",
                           {{1, "Ordered", "1", "2"}},
                           {0, "Customer:Job", "Bo", "Ash"}};
// Board is bought as well as sold, unlike Work, so a purchase order can be made from this order.
// Choosing it brings a message that has to be answered before the quantity can be entered.
const Document kGoodsOrder{R"(open salesorder
type "Customer:Job" "Ash"
cell 1 "Item" "Board"
answer "OK"
cell 1 "Ordered" "2"
click "Save & Close"
)",
                           "sales order",
                           "1",
                           {{1, "Ordered", "1", "2"}},
                           {0, "Customer:Job", "Bo", "Ash"}};
const Document kPurchaseOrder{R"(open "Create Purchase Orders"
type "Vendor" "Swift"
cell 1 "Item" "Board"
cell 1 "Quantity" "10"
click "Save & Close"
)",
                              "purchase order",
                              "1",
                              {{1, "Quantity", "4", "10"}},
                              {0, "Vendor", "Lamp", "Swift"}};
// The preference is set before the order is made, since the bill is then to be made from the order
// itself and not by way of a receipt.
const Document kOrderBilledApart{R"(open preferences
click "Purchases"
click "Receive and bill separately"
click "Save"
open "Create Purchase Orders"
type "Vendor" "Swift"
cell 1 "Item" "Board"
cell 1 "Quantity" "10"
click "Save & Close"
)",
                                 "purchase order",
                                 "1",
                                 {{1, "Quantity", "4", "10"}},
                                 {0, "Vendor", "Lamp", "Swift"}};
const Document kReceiptBilledApart{R"(open preferences
click "Purchases"
click "Receive and bill separately"
click "Save"
open "Receive Items"
type "Vendor" "Swift"
type "Ref. No." "R1"
cell 1 "Item" "Board"
cell 1 "Qty" "10"
click "Save & Close"
)",
                                   "item receipt",
                                   "R1",
                                   {{1, "Qty", "4", "10"}},
                                   {0, "Vendor", "Lamp", "Swift"}};

// The user script stops just short of recording, and save is the one click that does it. Keeping
// them apart lets a test change the used document while the using window is still open and
// unsaved.
struct Scene {
    LinkTypeType kind;
    Document used;
    const char* user;  // up to the click that records it, which stands on the line of its own. Empty: both
                       // were made together
    const char *save, *afterwards = "";
};
// One row for each kind that a window can make. The amounts are chosen to leave something for the
// link to do: in the customer discount the invoice is 100 and the payment 60, so 40 is written
// off; in the vendor discount 10 of the bill's 100 is.
const Scene kScenes[] = {
    {kLinkPayment, kInvoice, R"(open "Receive Payments"
type "Received from" "Ash"
type "Payment amount" "100"
type 5620 "Checking"
click "CHECK"
)",
     "Save & Close"},
    {kLinkCustomerDiscount, kInvoice, R"(open "Receive Payments"
type "Received from" "Ash"
type "Payment amount" "60"
type 5620 "Checking"
click "CHECK"
click "Write off the extra amount"
)",
     "Save & Close", R"(type "Account" "Freight"
click "OK"
)"},
    {kLinkCreditMemo, kInvoice, R"(open "credit memo"
type "Customer:Job" "Ash"
cell 1 "Item" "Work"
cell 1 "Quantity" "2"
click "Save"
click "Apply to an invoice"
click "OK"
)",
     "Done"},
    {kLinkCreditedInvoice, kInvoice, R"(open invoice 1
click "Credit Memo for This Invoice"
)",
     "Save & Close", "click \"OK\"\n"},
    {kLinkCreditRefund, kCreditMemo, R"(open "credit memo" 1
run "kxw:available_credit?showasOTM=IS_NOT_OTM"
click "Give a refund"
click "OK"
type "To be printed" "No"
type "Ref/Check No." "9"
)",
     "OK"},
    {kLinkPaymentRefund, kCheckInBank, R"(open payment 7
run "kxw:refund"
type "To be printed" "No"
type "Ref/Check No." "9"
)",
     "OK"},
    {kLinkCardRefundPayment, kCheckInBank, R"(open payment 7
run "kxw:refund"
type "Issue this refund via" "Visa"
)",
     "OK"},
    {kLinkCardRefundCredit, kCreditMemo, R"(open "credit memo" 1
run "kxw:available_credit?showasOTM=IS_NOT_OTM"
click "Give a refund"
click "OK"
type "Issue this refund via" "Visa"
type "Account" "Checking"
)",
     "OK"},
    {kLinkCardRefundOther, kCreditMemo, R"(setting MAS LocalProcessor 1
open "credit memo" 1
click "Process credit card credit when saving"
click "Save"
answer "Yes"
type "Card number" "4111111111111111"
type "Expiry month" "12"
type "Year" "2099"
)",
     "Process Payment"},
    {kLinkCreditTransfer, kPrepayment, R"(open "sales order" 1
click "Create Invoice"
click "OK"
click "Save"
answer "Yes"
)",
     "Done"},
    {kLinkBounceFee, kBounce, "", ""},
    {kLinkDeposit, kPayment, R"(open "Make Deposits"
click "Select All"
click "OK"
type "Deposit To" "Checking"
)",
     "Save & Close"},
    {kLinkBounce, kCheckInBank, R"(open payment 7
click "Record Bounced Check"
type "Bank Fee" "12"
type "Customer Fee" "20"
click "Next"
)",
     "Record Bounced Check"},
    {kLinkBillCheck, kBill, R"(open "Pay Bills"
click "Select All Bills"
click "Pay Selected Bills"
)",
     "OK", "click \"Done\"\n"},
    {kLinkBillCard, kBill, R"(open "Pay Bills"
type "Method" "Credit Card"
click "Select All Bills"
)",
     "Pay Selected Bills", "click \"Done\"\n"},
    {kLinkVendorDiscount, kBill, R"(open "Pay Bills"
click "Select All Bills"
click "Set Discount"
type "Amount of Discount" "10"
type "Discount Account" "Freight"
click "Done"
click "Pay Selected Bills"
)",
     "OK", "click \"Done\"\n"},
    {kLinkVendorCredit, kBill, R"(open "Enter Bills"
click "Credit"
type "Vendor" "Swift"
cell 1 "Account" "Freight"
cell 1 "Amount" "100"
cell 1 "Customer:Job" "Ash"
click "Recalculate"
click "Save & Close"
open "Pay Bills"
click "Select All Bills"
click "Set Credits"
click "Done"
)",
     "Pay Selected Bills", "click \"Done\"\n"},
    {kLinkOrderInvoice, kSalesOrder, R"(open "sales order" 1
click "Create Invoice"
click "OK"
)",
     "Save & Close"},
    {kLinkOrderOrder, kGoodsOrder, R"(open "sales order" 1
click "Create Purchase Order"
click "OK"
type "Vendor" "Swift"
)",
     "Save & Close"},
    {kLinkOrderReceipt, kPurchaseOrder, R"(open "Receive Items"
type "Vendor" "Swift"
answer "Yes"
click 1
click "OK"
)",
     "Save & Close"},
    {kLinkOrderBill, kOrderBilledApart, R"(open "Enter Bills"
type "Vendor" "Swift"
answer "Yes"
click 1
click "OK"
)",
     "Save & Close"},
    {kLinkReceiptBill, kReceiptBilledApart, R"(open "Enter Bills"
type "Vendor" "Swift"
answer "Yes"
click 1
click "OK"
)",
     "Save & Close"},
    {kLinkBilledCost, kBill, R"(open invoice
type "Customer:Job" "Ash"
answer "Yes"
clickcell 1 "Use"
click "OK"
)",
     "Save & Close"},
    {kLinkLandedCost, kFreight, R"(open "Enter Bills"
type "Vendor" "Swift"
type "Ref. No." "G1"
click "Items"
cell 1 "Item" "Board"
cell 1 "Qty" "10"
click "Save"
click "Landed Cost"
clickcell 1 "Use"
click "Spread"
)",
     "Save & Close"},
};

// GoogleTest finds this by the type of its argument and prints it when a test fails. Without it
// the parameter would be shown as raw bytes.
void PrintTo(const Scene& scene, std::ostream* out) {
    *out << "kind " << scene.kind;
}

// SetUp makes the books and the used document and leaves the using one to the test, because some
// tests need it recorded and one needs it half done.
struct Links : CompanyTest, testing::WithParamInterface<Scene> {
    const Scene& scene = GetParam();
    // It refers into scene, so it must be declared after it: members are initialised in the order
    // of their declaration.
    const Document& used = scene.used;
    User user;
    uint32_t recNum = 0;  // of the used one

    void SetUp() override {
        Settings("[SOPOLink]\nOffered=1\n");
        StartApplication();
        constexpr int32_t kTipAboutLandedCost = 2640;
        // Tips that show up once would stand in the way of the scripts, so they count as asked
        // from the start.
        for (const int32_t tip : {kTipAboutEstimates, kTipAboutLandedCost}) SetOneTimeMessageAsked(tip);
        // Playing the lists takes many steps, so it is done once in a process and the closed file
        // is kept as bytes. Each later test writes these bytes to its own file and opens that. The
        // lambda uses this only while the first test runs it.
        static const std::string lists = [this] {
            Begin("lists.brn");
            Play(kCompany);
            ScriptThread::Step([] { SalesPrefs().SetSOPOLink(true); });
            return CloseBooks("lists.brn");
        }();
        Write(PathOf("books.brn"), lists);
        OpenBooks("books.brn");
        Play(used.make);
        // This is read before any user is made, so a using document with the same number can't be
        // taken for the used one. If nothing is found, atoi makes it 0.
        const std::string found = Rows(
            ("SELECT min(master) FROM line WHERE place = 0 AND document = '" + std::string(used.number) + "'")
                .c_str());
        recNum = uint32_t(std::atoi(found.c_str()));
    }
    // The windows go first, for an open one could hold up the end of the application with a
    // question.
    void TearDown() override {
        PutAllAway();
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }
    void Begin(const char* file) const {
        ScriptThread::Step(
            [&] { ASSERT_EQ(CreateCompany(PathOf(file).c_str()), CompanyOpenResult::kOpened); });
    }
    void OpenBooks(const char* file) const {
        ScriptThread::Step([&] { ASSERT_EQ(OpenCompany(PathOf(file).c_str()), CompanyOpenResult::kOpened); });
    }
    // The bytes are read only after the books are closed, so that they hold everything that was
    // stored.
    std::string CloseBooks(const char* file) const {
        ScriptThread::Step([] { ASSERT_TRUE(CloseCompany()); });
        return Bytes(PathOf(file));
    }
    // The result of closing isn't checked, because the books are often closed already when the
    // first round begins. They must be closed before the file is overwritten, or the program would
    // go on with an old state.
    void Reopen(const std::string& books) const {
        ScriptThread::Step([] { CloseCompany(); });
        Write(PathOf("books.brn"), books);
        OpenBooks("books.brn");
    }
    static void Play(const std::string& lines) {
        std::istringstream script(lines);
        ASSERT_TRUE(PlayLines(script, "scene"));
    }

    // Whatever is asked, he agrees to. Answers what was said.
    static std::string Agree() {
        // The text is read before the answer, since the box is gone afterwards. Button 0 is taken
        // as the agreeing one. Up to 21 messages are answered in a row; the 22nd is answered too
        // and then raises an error, so that a question that keeps coming back can't hang the test.
        std::string said;
        for (int turn = 0; OpenMessageBox* box = FrontMessageBox(); ++turn) {
            said += User().Message() + "\n";
            ScriptThread::Step([box] { AnswerMessageBox(box, 0); });
            if (turn > 20) throw User::Error("the messages don't end: " + said);
        }
        return said;
    }
    // An empty answer: nothing was said, or his windows don't let him.
    std::string Try(const std::function<void()>& act) const {
        // Only what the user can't do is swallowed here. Messages are answered even then, for a
        // refusal often stands in one. The error that Agree throws lies outside the try and goes
        // through to the test.
        try {
            act();
        } catch (const User::Error&) {
        }
        return Agree();
    }
    std::string Put(const Entry& entry, bool back) {
        const char* text = back ? entry.before : entry.text;
        // Row 0 can't be a cell, as rows count from 1, and so it serves to choose the field above
        // them.
        return Try(
            [&] { entry.row ? user.Cell(entry.row, entry.field, text) : user.Type(entry.field, text); });
    }
    // Returns all that was said on the way, apart from the recalculation, so a test can look for
    // the name of the using document in it. With back set, the changes are undone with the values
    // from before; that makes a difference only for lowering and giving away.
    std::string ChangeUsed(const std::string& how, bool back = false) {
        std::string said = Try([&] { user.Open(used.kind, used.number); });
        // A deletion leaves nothing to save, whereas a void goes on to the save below and counts
        // only then.
        if (how == "delete") return said + Try([&] { user.Click("Delete " + std::string(used.kind)); });
        if (how == "void") {
            said += Try([&] { user.Click("Void " + std::string(used.kind)); });
        } else if (how == "give away") {
            said += Put(used.giveAway, back);
        } else {
            for (const Entry& entry : used.lower) said += Put(entry, back);
        }
        // Where a window has no such button, Try passes over it. In a bill the total has to follow
        // the changed line before it is saved.
        Try([&] { user.Click("Recalculate"); });
        return said + Try([&] { user.Click("Save & Close"); });
    }
    // The same by a second program, unless this one keeps it to itself.
    void LetOthersChangeUsed(const std::string& how) const {
        // The second program asks for the document first. If it isn't granted, this program holds
        // it through an open window, and nothing is changed; the test then goes on with the
        // document as it was.
        if (OtherProgram(PathOf("books.brn")).Ask("lock 2 0 " + std::to_string(recNum)) != "granted") return;
        std::string lines = std::string("open \"") + used.kind + "\" " + used.number + "\n";
        if (how == "delete") {
            lines += "keys <Ctrl+D>\nanswer Yes\nclose\n";
        } else {
            // For an invoice this gives: open "invoice" 1, then cell 1 "Quantity" 1, then the save
            // and its answer.
            for (const Entry& entry : used.lower) {
                lines += entry.row ? "cell " + std::to_string(entry.row) : "type";
                lines += std::string(" \"") + entry.field + "\" " + entry.text + "\n";
            }
            // Compared as strings, not as pointers. It holds for the bills, whose first entry is
            // called just Amount, but not for "Payment amount".
            if (used.lower[0].field == std::string("Amount")) lines += "click Recalculate\n";
            lines += "click \"Save & Close\"\nanswer Yes\n";
        }
        const pid_t other = StartPlaying(lines);
        // A status of 0 means that the child ended by itself with code 0. The start value of -1
        // lets the test fail as well if waiting doesn't work.
        int result = -1;
        ScriptThread::Step([&] { waitpid(other, &result, 0); });
        EXPECT_EQ(result, 0);
    }
    // Reads what is stored, not what a window shows. After a void or a deletion, an amount that is
    // still there means that it was refused.
    bool HasAmount() const { return IsNonZero(TargType(recNum, kFeatureLookOnly).GetForeignAmount()); }

    void UseIt() const {
        // In the scene of the bounce fee the make script has already made both documents.
        if (!*scene.user) return;
        Play(scene.user);
        User().Click(scene.save);
        // Agree deals with message boxes only. A dialog that follows the save is left to the
        // script in afterwards, which therefore comes second.
        Agree();
        Play(scene.afterwards);
        PutAllAway();
    }
    std::string NameOfUser() const {
        LTransListTag* links = nullptr;
        // From the order's side, the link to its invoice is asked for one bit higher than its
        // kind, so the mask is 1 shifted by the kind plus 1. The other kinds use their own bit.
        const int seenFromOrder = scene.kind == kLinkOrderInvoice ? 1 : 0;
        ReadLinksTrans2Trans(recNum, &links, 0, 1u << (scene.kind + seenFromOrder), 0);
        const std::string name = links ? TitleOfTransaction(links->entries[0].transRecNum).c_str() : "";
        // The list belongs to the caller and comes from this memory manager. The title has been
        // copied into a string by now. Where there is no link the name stays empty, and the test
        // stops there.
        if (links) Util::GetMemoryManager()->Free(links);
        return name;
    }
};

TEST_P(Links, TellAndHoldBackWhatTheirRowSays) {
    UseIt();
    const std::string name = NameOfUser();
    ASSERT_NE(name, "");
    ASSERT_EQ(WhatIsWrongInTheBooks(), "");
    // Both documents are in here, linked and audited. Each of the four changes starts from these
    // bytes, so none sees what the one before it did.
    const std::string stored = CloseBooks("books.brn");
    const bool isHeld = DoesLink(scene.kind, kHoldBack) || DoesLink(scene.kind, kHoldBackAdvance),
               isPayment = used.number == kPayment.number,
               goesAlong = scene.kind == kLinkCardRefundOther,  // and what it refunds is fixed
        isNamed = DoesLink(scene.kind, kAreNamed) || (DoesLink(scene.kind, kSettle) && !isPayment);
    for (const std::string how : {"lower", "give away", "void", "delete"}) {
        SCOPED_TRACE(how);
        Reopen(stored);
        const std::string said = ChangeUsed(how);
        const bool isRemoval = how == "void" || how == "delete",
                   isTold =
                       said.find(name) != std::string::npos || said.find("Ref. no.: G1") != std::string::npos;
        // Held back means that the amount survives a void or a deletion; otherwise it must be
        // gone. Both directions are checked, so a refusal too many fails as well as one too few.
        if (isRemoval) EXPECT_EQ(HasAmount(), isHeld) << said;
        // A deletion must name the user in every case. A void must if it isn't held back and the
        // user doesn't go along with it; lowering must only where the row also has it named. Of
        // giving away nothing is demanded here, only that the books pass the audit.
        if (how == "delete" || (!isHeld && !goesAlong && (how == "void" || (how == "lower" && isNamed))))
            EXPECT_TRUE(isTold) << said;
        PutAllAway();
        EXPECT_EQ(WhatIsWrongInTheBooks(), "") << said;
    }
}

// An order that was left for good is chosen anew.
TEST_P(Links, StandAsBeforeWhenItIsPutRight) {
    // For the other kinds nothing is promised about the way back, so they pass without a trial.
    const bool stays = DoesLink(scene.kind, kTakeOver) || DoesLink(scene.kind, kSettle);
    if (!stays) return;
    UseIt();
    // Three views of the same links: the lines that point to others, the amounts applied, and what
    // is still open on orders. The line ids are in it, so a line that was replaced by an equal one
    // counts as a difference.
    const auto links = [] {
        return Rows(
                   "SELECT id, linkedLine, linkType, billedCost FROM line WHERE linkedLine + billedCost > "
                   "0") +
               Rows("SELECT credit, charge, type, amount FROM applied") +
               Rows("SELECT line, toReceive, toBill FROM open_part");
    };
    const std::string before = links(), stored = CloseBooks("books.brn");
    for (const std::string how : {"lower", "give away"}) {
        SCOPED_TRACE(how);
        Reopen(stored);
        std::string said = ChangeUsed(how);
        PutAllAway();
        // The used document is opened afresh and gets its old values, for instance a quantity of 2
        // that went to 1. The windows are put away in between, so this works from what was stored
        // and not from what a window remembers.
        said += ChangeUsed(how, true);
        PutAllAway();
        EXPECT_EQ(links(), before) << said;
    }
}

TEST_P(Links, FollowWhatHappensMeanwhile) {
    if (!*scene.user) return;
    // UseIt isn't called in this test, so only the used document is stored. The using one exists
    // just in its window when the change comes.
    const std::string stored = CloseBooks("books.brn");
    for (const bool isByOther : {false, true}) {
        for (const std::string how : {"lower", "delete"}) {
            SCOPED_TRACE((isByOther ? "another program: " : "another window: ") + how);
            Reopen(stored);
            Play(scene.user);
            std::string said;
            // The cast to void gives both branches the same type, which the conditional operator
            // needs. The second program's messages aren't collected.
            isByOther ? LetOthersChangeUsed(how) : void(said = ChangeUsed(how));
            // ChangeUsed closes the window by saving, but returns early after a deletion. A window
            // left over would be in front and get the click meant for the using document.
            if (!isByOther && how == "delete") Try([&] { user.Close(); });
            // Saving may be refused or may succeed; either is accepted, as long as the books are
            // right afterwards.
            said += Try([&] { user.Click(scene.save); });
            PutAllAway();
            EXPECT_EQ(WhatIsWrongInTheBooks(), "") << said;
        }
    }
}

// Estimates have no window yet, and none gives a discount with a credit. Books may hold both.
constexpr LinkTypeType kWithoutWindow[] = {kLinkEstimateInvoice, kLinkCreditDiscount};
using LinksWithoutWindow = DebtsTest;

TEST_F(LinksWithoutWindow, GiveWay) {
    const auto goods = [&](TViewType view, const char* quantity) -> TransTag& {
        TransTag& trans = Draft(view, savings, ann, "200.00");
        trans.GetTarget(1)->SetQuantity(String2Qnty(quantity));
        return trans;
    };
    TransTag &estimate = goods(TVIEW_ESTIMATE, "10"), &sale = goods(TVIEW_INVOICE, "6");
    ASSERT_TRUE(estimate.Record(nullptr));
    const auto left = [&] { return ReadOrderProgress(LineOf(estimate, 1)).Left(); };
    // The link names a stored line, so the estimate has to be recorded before it.
    sale.GetTarget(1)->SetLinkedLine(LineOf(estimate, 1));
    sale.GetTarget(1)->SetLinkType(kLinkEstimateInvoice);
    ASSERT_TRUE(sale.Record(nullptr));
    // 10 estimated less 6 invoiced.
    EXPECT_EQ(left(), String2Qnty("4"));
    sale.GetTarget(1)->SetQuantity(String2Qnty("1"));
    ASSERT_TRUE(sale.Record(nullptr));
    // The invoice now takes 1 instead of 6, so 9 are left. Had the new quantity been counted on
    // top of the old one, it would be 3.
    EXPECT_EQ(left(), String2Qnty("9"));
    // An invoice made from an estimate doesn't keep the estimate from being voided or deleted.
    EXPECT_EQ(UsersThatHoldBack(estimate.GetMaster()->GetRecNum()), 0u);
    ASSERT_TRUE(sale.Delete(nullptr));
    EXPECT_EQ(left(), String2Qnty("10"));

    TransTag &invoice = Post(TVIEW_INVOICE, receivables, ann, "100.00"),
             &credit = Post(TVIEW_CREDMEMO, receivables, ann, "-30.00");
    ASSERT_TRUE(
        StoreAppliedAmounts({{LineOf(credit), LineOf(invoice), Money("30.00"), kLinkCreditDiscount}}));
    EXPECT_EQ(Open(receivables), "70.00");
    SetAmount(invoice, "20.00");
    ASSERT_TRUE(invoice.Record(nullptr));
    // 20 less the credit of 30. The invoice may fall below the 30 applied to it, and recording it
    // still succeeds.
    EXPECT_EQ(Open(receivables), "-10.00");
    ASSERT_TRUE(invoice.Delete(nullptr));
    // Only the credit is left, with its full amount: deleting the invoice doesn't take it along.
    EXPECT_EQ(Open(receivables), "-30.00");
}

// Whoever adds a kind to kLinkKinds is stopped here until it has a scene above or stands among
// those without a window.
TEST(LinkKinds, AreAllTriedHere) {
    for (const LinkKind& kind : kLinkKinds) {
        const bool isTried = std::ranges::count(kScenes, kind.type, &Scene::kind) ||
                             std::ranges::count(kWithoutWindow, kind.type);
        EXPECT_TRUE(isTried) << kind.type;
    }
}

// The kind's number makes the name of each test. GoogleTest wants these names unique, so a second
// scene of the same kind would need another scheme.
INSTANTIATE_TEST_SUITE_P(EachKind, Links, testing::ValuesIn(kScenes),
                         [](const auto& scene) { return "Kind" + std::to_string(scene.param.kind); });

}  // namespace
