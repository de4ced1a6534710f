/*
 * Pairs each kind of transaction window with a function that types a small transaction into it,
 * and runs a test body once for each pair. SetUp switches on what the current row needs before a
 * window opens; then OpenForm shows the row's view and Fill calls its function. StoreOne hides the
 * difference between the two tables: it ends with a stored record in the front window, whether
 * that was typed there or came about through another window. Tests rely on the amount of 25.00
 * that Amount() states, so a new row has to come to the same sum.
 */
#pragma once
// Tests of what every transaction window can do run on each kind of window there is. A new window joins them
// with a line in kForms, or in kFormsOfRecords when what it shows is entered in another window.
//
//   using NotesTest = EveryFormTest;
//   TEST_P(NotesTest, …) { OpenForm(); Fill(); user.Click("Save"); … }
//   ON_EVERY_FORM(NotesTest);

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/payments/charging.h"
#include "tests/payroll/wages.h"
#include "tests/support/billtest.h"

// One row of the tables and the parameter of a test. The name becomes the end of the test's name,
// so it must be unique in its table and consist of letters, digits or underscores.
struct FormKind {
    const char* name;
    TViewType view;
    // A plain function pointer, so a lambda given here cannot capture anything. For a row of
    // kForms it expects the window to be open already and leaves the saving to the caller.
    void (*fill)(User& user);         // types a transaction that can be saved
    bool isEnteredElsewhere = false;  // then `fill` records one there
};

// `payee` is the label of the field, not who is paid: a bill calls it "Vendor", a check "Pay to
// the order of". The name typed is the same for all.
inline void FillPurchase(User& user, const char* payee) {
    user.Type(payee, "Ashford Timber");
    user.Click("Expenses");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, std::to_string(ExpenseColumn::kAmount), "25.00");  // which may name a currency
}

inline void FillSale(User& user) {
    user.Type("Customer:Job", "Miller");
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, "Amount", "25.00");
}

// The only member is a service, so a kit can be built without any parts in stock.
inline void MakeAssemblyOfADelivery() {
    // A test may fill more than one window; the second call must not make a second kit.
    if (GetItemListPtr()->FindByName("Kit")) return;
    const CItem part(GetItemListPtr()->FindByName("Lamp"));
    CItem kit;
    kit.SetName("Kit");
    kit.SetType(KxEnumerations::kItemAssembly);
    kit.SetInvAccnt(part.GetInvAccnt());
    kit.SetCogsAccnt(part.GetCogsAccnt());
    // The members are set only after the kit itself was saved; if that fails, they are skipped and
    // the expectation reports it.
    EXPECT_TRUE(kit.Save() && kit.SetMembers({{GetItemListPtr()->FindByName("Delivery")}}));
}

inline constexpr int16_t kDepositAmount = 6;  // the column

// Where goods are received and billed apart, receipts have a window of their own.
inline constexpr char kReceiptApart[] = "ReceiptApart";

// Two rows share TVIEW_ITEMRECEIPT and differ in the name, by which SetUp recognizes the one that
// needs another preference.
inline const FormKind kForms[] = {
    {"Transfer", TVIEW_TRANSFER,
     [](User& user) {
         user.Type("Transfer Funds From", "Checking");
         user.Type("Transfer Funds To", "Savings");
         user.Type("Transfer Amount", "25.00");
     }},
    {"Journal", TVIEW_GENJRNL,
     [](User& user) {
         user.Cell(1, "Account", "Rent");
         user.Cell(1, "1", "25.00");
         // Only the first row is given an amount, so the entry balances only if the window puts
         // the other 25.00 here by itself.
         user.Cell(2, "Account", "Checking");
     }},
    {"Deposit", TVIEW_DEPOSIT,
     [](User& user) {
         user.Type("Deposit To", "Checking");
         user.Cell(1, "From Account", "Rent");
         user.Cell(1, std::to_string(kDepositAmount), "25.00");
     }},
    {"Bill", TVIEW_BILL, [](User& user) { FillPurchase(user, "Vendor"); }},
    {"VendorCredit", TVIEW_BILLREFUND, [](User& user) { FillPurchase(user, "Vendor"); }},
    {"ItemReceipt", TVIEW_ITEMRECEIPT, [](User& user) { FillPurchase(user, "Vendor"); }},
    {kReceiptApart, TVIEW_ITEMRECEIPT,
     [](User& user) {
         user.Type("Vendor", "Ashford Timber");
         user.Cell(1, "Item", "Lamp");
         // No amount is typed: two lamps at 12.50 make the 25.00 that Amount() promises.
         user.Cell(1, "Qty", "2");
     }},
    {"Check", TVIEW_CHECK, [](User& user) { FillPurchase(user, "Pay to the order of"); }},
    {"Paycheck", TVIEW_PAYCHECK,
     [](User& user) {
         // The payroll records must exist before the name and the payroll item can be typed.
         ScriptThread::Step(&SetUpPayroll);
         user.Type("Pay to the order of", "Ada");
         user.Click("Paycheck Detail");
         user.Cell(1, "Payroll Item", "Salary");
         user.Cell(1, "Amount", "25.00");
         // Closes the paycheck detail, so that a following click on "Save" reaches the check.
         user.Click("OK");
     }},
    {"LiabilityCheck", TVIEW_LIABCHECK, [](User& user) { FillPurchase(user, "Pay to the order of"); }},
    {"CardCharge", TVIEW_CCARD, [](User& user) { FillPurchase(user, "Purchased from"); }},
    {"CardCredit", TVIEW_AP_CCREFUND, [](User& user) { FillPurchase(user, "Purchased from"); }},
    {"PurchaseOrder", TVIEW_PURCHORD,
     [](User& user) {
         user.Type("Vendor", "Ashford Timber");
         user.Cell(1, "Item", "Delivery");
         user.Cell(1, "Amount", "25.00");
     }},
    {"Invoice", TVIEW_INVOICE, &FillSale},
    {"SalesReceipt", TVIEW_CASHSALE, &FillSale},
    {"CreditMemo", TVIEW_CREDMEMO,
     [](User& user) {
         FillSale(user);
         user.Click("Mark as Pending");  // or every save asks what is to become of the credit
     }},
    {"Payment", TVIEW_APPPAY,
     [](User& user) {
         // The payment needs something to pay, so a charge of the same amount is recorded first.
         ScriptThread::Step([] { Charge("Miller", "25.00"); });
         user.Type("Received from", "Miller");
         user.Type("Payment amount", "25.00");
     }},
    {"SalesOrder", TVIEW_SALESORDER, &FillSale},
    {"StockCount", TVIEW_ITEMADJ,
     [](User& user) {
         user.Type("Adjustment Account", "Rent");
         user.Cell(1, "Item", "Lamp");
         user.Cell(1, "Qty Difference", "2");
     }},
    {"Build", TVIEW_BUILDASSEMBLY,
     [](User& user) {
         ScriptThread::Step(&MakeAssemblyOfADelivery);
         user.Type("Assembly Item", "Kit");
         user.Type("Quantity to Build", "1");
     }},
    {"StockTransfer", TVIEW_INVENTORYTRANSFER,
     [](User& user) {
         user.Type("Transfer from", "Store");
         user.Type("Transfer to", "Shop");
         user.Cell(1, "Item", "Lamp");
         user.Cell(1, "Qty to Transfer", "2");
     }},
};

// Records the debt before the window opens, so that its first row is there to be marked. The
// method decides which kind of transaction results, and with it which row of kFormsOfRecords this
// serves.
inline void PayABill(User& user, const std::string& method) {
    ScriptThread::Step([] { Owe("Ashford Timber", "25.00"); });
    user.Open("Pay Bills");
    user.Type("Method", method);
    user.Cell(1, "Pay", "Yes");
    user.Click("Pay Selected Bills");
    if (method == "Check") user.Click("OK");  // to the numbers that are offered
    user.Click("Done");
}

inline void PayTheTaxOffice(User& user) {
    // There must be tax to pay: the entry puts -25.00 on the sales tax account under the tax
    // office and 25.00 on rent, which add up to zero. It is saved and given back before the
    // payment window opens.
    ScriptThread::Step([] {
        CGeneralJournal* entry = nullptr;
        CGeneralJournal::Create(new TXNConfirm, &entry);
        entry->AddLine(CAccnt(KxEnumerations::kSpecialSalesTax, kMakeMissing, 0, kFeatureOrdinary),
                       String2Bal("-25.00"), VendorNamed("Tax Office"));
        entry->AddLine(AccountNamed("Rent"), String2Bal("25.00"));
        EXPECT_EQ(entry->SaveKeepEditing(true), kOk);
        entry->Destroy();
    });
    user.Open("pay_sales_tax");
    user.Type("Pay From Account", "Checking");
    user.Click("Select All");
    user.Click("OK");
}

// Unlike the "Payment" row, this records no charge first, so the 25.00 is left over and can be
// refunded.
inline void RefundToACard(User& user) {
    user.Open("recvpmts");
    user.Type("Received from", "Miller");
    user.Type("Payment amount", "25.00");
    user.Click("Refund the amount to the customer");
    user.Click("Save & Close");
    user.Type("Issue this refund via", "Visa");
    user.Click("OK");
}

// The last value of each row tells StoreOne that the function opens its own window and saves, so
// OpenForm must not come before it.
inline const FormKind kFormsOfRecords[] = {
    {"BillCheck", TVIEW_BILLCHECK, [](User& user) { PayABill(user, "Check"); }, true},
    {"BillCardPayment", TVIEW_BILLCCARD, [](User& user) { PayABill(user, "Credit Card"); }, true},
    {"TaxPayment", TVIEW_SALESTAXPMT, &PayTheTaxOffice, true},
    {"CardRefund", TVIEW_AR_CCREFUND, &RefundToACard, true},
};

struct EveryFormTest : BillTest, testing::WithParamInterface<FormKind> {
    void SetUp() override {
        BillTest::SetUp();
        SetOneTimeMessageAsked(kTipAboutEntryNumbers);
        // This compares addresses, not letters. It works because the row holds the very array
        // kReceiptApart, which is inline and so exists once in the program; a row that spelled the
        // name out again might not match.
        if (GetParam().name == kReceiptApart) StockPrefs().SetEnhancedInventoryReceiving(true);
        if (GetParam().view == TVIEW_INVENTORYTRANSFER) StockPrefs().SetMultiSite(true);
    }
    void OpenForm(uint32_t recNum = 0) { Open(GetParam().view, recNum); }
    void Fill() { GetParam().fill(user); }
    // Of what Fill types; stock that only moves has none.
    const char* Amount() const { return GetParam().view == TVIEW_INVENTORYTRANSFER ? "" : "25.00"; }
    // A journal entry has its memos on its lines.
    bool HasMemoField() const { return GetParam().view != TVIEW_GENJRNL; }
    void TypeMemo(const char* text) { HasMemoField() ? user.Type("Memo", text) : user.Cell(1, "Memo", text); }
    std::string Memo() { return HasMemoField() ? user.Field("Memo") : user.CellText(1, "Memo"); }
    static CTransactionForm* Front() { return FrontForm(); }
    static uint32_t RecNum() { return FormWinGetRecNo(FrontFormWindow()); }
    // The records of this row's view in ascending order of id, so StoreOne takes the last as the
    // one just made.
    static std::vector<uint32_t> Stored() {
        std::vector<uint32_t> all;
        Sql row("SELECT id FROM master WHERE view = ? ORDER BY id");
        for (row.With(GetParam().view); row.Next();) all.push_back(uint32_t(row.Int(0)));
        return all;
    }
    // Its window shows it afterwards.
    uint32_t StoreOne() {
        if (GetParam().isEnteredElsewhere) {
            Fill();
            // If Fill stored nothing, the index wraps around and at() throws, which fails the test
            // here instead of opening a wrong record.
            OpenForm(Stored().at(Stored().size() - 1));
        } else {
            OpenForm();
            Fill();
            user.Click("Save");
        }
        return RecNum();
    }
};

// The prefix is empty here and "Records" below, so a suite can use both macros without a clash:
// the tests are called NotesTest.X/Bill and Records/NotesTest.X/BillCheck.
#define ON_EVERY_FORM(Suite)                                     \
    INSTANTIATE_TEST_SUITE_P(, Suite, testing::ValuesIn(kForms), \
                             [](const auto& info) { return info.param.name; })
// For what begins with StoreOne.
#define ON_FORMS_OF_RECORDS(Suite)                                               \
    INSTANTIATE_TEST_SUITE_P(Records, Suite, testing::ValuesIn(kFormsOfRecords), \
                             [](const auto& info) { return info.param.name; })
