/*
 * Prepares a company for opening its windows and supplies the record number of one stored
 * transaction for each row of a table. SwitchEverythingOn has to run first, because the functions
 * that fill the windows pick accounts, sites, an employee and an assembly by the names it sets up.
 * FindOrEnter then takes a row: without a fill function it queries the stored lines, otherwise it
 * opens an empty window, lets the function type into it, saves and reads the number back. The
 * typing goes through the shared g_user to the window in front, so rows are handled one at a time.
 */
#pragma once
// Gives the large company all that its windows need, and a transaction of every kind, typed into its window.

#include "bench/support/desk.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/receivedpayment.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "tests/payroll/wages.h"
#include "tests/support/putaway.h"

// Nobody types a refund to a card: it comes from a payment.
inline void RefundToCard() {
    CReceivedPayment* payment = nullptr;
    CARCreditCardRefund* refund = nullptr;
    CReceivedPayment::Create(new TXNConfirm, &payment);
    SalesPrefs().SetAutoApply(false);  // it is to be left over
    payment->SetName(CName(GetNameListPtr()->FindByName("Customer 0")));
    payment->SetAmount(String2Bal("25"));
    // The order of these calls counts: the refund is created from a payment that is already saved,
    // and the first failure skips the rest.
    if (FAILED(payment->SaveKeepEditing(true)) ||
        FAILED(CARCreditCardRefund::CreateFrom(*payment, new TXNConfirm, &refund)) ||
        FAILED(refund->SaveKeepEditing(true)))
        Unattended::GiveUp("no card refund");
    SalesPrefs().SetAutoApply(true);
    refund->Destroy();
    payment->Destroy();
}

inline void SwitchEverythingOn() {
    using namespace KxEnumerations;
    constexpr int32_t kTipAboutLinesWithoutJob = 2250, kTipAboutBatches = 2396;
    // Marked as asked beforehand, so that these messages do not come up in the middle of the
    // typing.
    for (int32_t tip :
         {kTipAboutEstimates, kTipAboutEntryNumbers, kTipAboutLinesWithoutJob, kTipAboutBatches})
        SetOneTimeMessageAsked(tip);
    PrefsTag& prefs = *PrefGetPrefHandle();
    StockPrefs().SetInventory(true);
    SalesPrefs().SetSalesOrderEnableFlag(true);
    prefs.SetUseClasses(true);
    SalesPrefs().SetPriceLevelActive(true);
    StockPrefs().SetMultiSite(true);
    BillingPrefs::SetPercentageRate(String2Bal("18"));
    SetUpPayroll();
    PayAda();
    // Later rows choose these by name: the transfer goes to Savings, and purchases, the journal
    // entry and the deposit use Rent.
    AccountNamed("Savings", kAccntBank);
    AccountNamed("Card", kAccntCreditCard);
    AccountNamed("Rent");
    for (const char* name : {"Shop", "Store"}) {
        CSite site;
        site.SetName(name);
        site.Save();
    }
    const CItem lamp(GetItemListPtr()->FindByName("Lamp"));
    CItem kit;
    kit.SetName("Kit");
    kit.SetType(kItemAssembly);
    kit.SetInvAccnt(lamp.GetInvAccnt());
    kit.SetCogsAccnt(lamp.GetCogsAccnt());
    // The kit is saved before it gets its members, and a failed save skips SetMembers. Its one
    // member is the lamp.
    if (!kit.Save() || !kit.SetMembers({{lamp.GetRecNum()}})) Unattended::GiveUp("no assembly");
    RefundToCard();
}

// The argument is the label of the payee field, which differs by window: "Vendor" on a vendor
// credit, "Pay to the order of" on a check.
inline void TypePurchase(const char* payee) {
    g_user.Type(payee, "Trust");  // who has no open bills to be told of
    g_user.Click("Expenses");
    g_user.Cell(1, "Account", "Rent");
    g_user.Cell(1, "Amount", "25.00");
}

inline void TypeItem(const char* field, const char* name) {
    g_user.Type(field, name);
    g_user.Cell(1, "Item", "Item 1");
    g_user.Cell(1, "Amount", "25.00");
}

inline void TypeSale() {
    TypeItem("Customer:Job", "Customer 0");
}

// The fill function runs when the window is already open, and leaves saving to FindOrEnter.
struct StoredOne {
    const char* name;
    TViewType view;
    void (*fill)();  // null: the company has many, and the oldest of its busiest name is taken
};

// The order of the stock rows matters. The count adds 5 lamps at Store, the transfer then moves 2
// of them to Shop, and the build takes place at Store too.
inline const StoredOne kStoredOnes[] = {
    {"invoice", TVIEW_INVOICE, nullptr},
    {"payment", TVIEW_APPPAY, nullptr},
    {"card refund", TVIEW_AR_CCREFUND, nullptr},
    {"bill", TVIEW_BILL, nullptr},
    {"bill payment", TVIEW_BILLCHECK, nullptr},
    {"sales receipt", TVIEW_CASHSALE, &TypeSale},
    {"sales order", TVIEW_SALESORDER, &TypeSale},
    {"credit memo", TVIEW_CREDMEMO, [] { TypeSale(), g_user.Click("Mark as Pending"); }},
    {"check", TVIEW_CHECK, [] { TypePurchase("Pay to the order of"); }},
    {"liability check", TVIEW_LIABCHECK, [] { TypePurchase("Pay to the order of"); }},
    {"card charge", TVIEW_CCARD, [] { TypePurchase("Purchased from"); }},
    {"vendor credit", TVIEW_BILLREFUND, [] { TypePurchase("Vendor"); }},
    {"item receipt", TVIEW_ITEMRECEIPT, [] { TypePurchase("Vendor"); }},
    {"purchase order", TVIEW_PURCHORD, [] { TypeItem("Vendor", "Vendor 0"); }},
    {"paycheck", TVIEW_PAYCHECK,
     [] {
         g_user.Type("Pay to the order of", "Ada");
         // The item and its amount are typed in a detail window, which OK has to close before the
         // paycheck itself can be saved.
         g_user.Click("Paycheck Detail");
         g_user.Cell(1, "Payroll Item", "Salary");
         g_user.Cell(1, "Amount", "2,500.00");
         g_user.Click("OK");
     }},
    {"transfer", TVIEW_TRANSFER,
     [] {
         g_user.Type("Transfer Funds From", "Checking");
         g_user.Type("Transfer Funds To", "Savings");
         g_user.Type("Transfer Amount", "25.00");
     }},
    {"journal entry", TVIEW_GENJRNL,
     [] {
         g_user.Cell(1, "Account", "Rent");
         g_user.Cell(1, "1", "25.00");
         // Only the first line has its amount typed; the second just names the other account.
         g_user.Cell(2, "Account", "Checking");
     }},
    {"deposit", TVIEW_DEPOSIT,
     [] {
         // A modal window may open in front of the deposit; it has to go before the fields below
         // can be reached.
         if (FrontFormWindow()->isModal) g_user.Click("Cancel");  // the payments that wait
         g_user.Type("Deposit To", "Checking");
         g_user.Cell(1, "From Account", "Rent");
         g_user.Cell(1, "Amount", "25.00");
     }},
    {"stock count", TVIEW_ITEMADJ,
     [] {
         g_user.Type("Adjustment Account", "Rent");
         g_user.Type("Inventory Site", "Store");
         g_user.Cell(1, "Item", "Lamp");
         g_user.Cell(1, "Qty Difference", "5");
     }},
    {"stock transfer", TVIEW_INVENTORYTRANSFER,
     [] {
         g_user.Type("Transfer from", "Store");
         g_user.Type("Transfer to", "Shop");
         g_user.Cell(1, "Item", "Lamp");
         g_user.Cell(1, "Qty to Transfer", "2");
     }},
    {"build", TVIEW_BUILDASSEMBLY,
     [] {
         g_user.Type("Assembly Item", "Kit");
         g_user.Type("Assembly Inventory Site", "Store");
         g_user.Type("Quantity to Build", "1");
     }},
};

inline uint32_t FindOrEnter(const StoredOne& kind) {
    if (!kind.fill) {
        // The plus leaves the value of view as it is, but in SQLite it keeps that condition from
        // choosing an index, so the search can go by name.
        Sql row(
            "SELECT master FROM line WHERE name IN (SELECT id FROM name WHERE name IN ('Customer 0', 'Vendor "
            "0')) "
            "AND +view = ? ORDER BY date LIMIT 1");
        // Zero means that neither name has a line of this kind.
        return row.With(kind.view).Next() ? uint32_t(row.Int(0)) : 0;
    }
    try {
        ScriptThread::Step([&] { GetFormsLibrary().EditTransFromMenu(kind.view, 0); });
        kind.fill();
        g_user.Click("Save");
        if (!g_user.Message().empty()) g_user.Answer("Yes");  // Ada was paid for these days before
        // The number is read while the window is still in front, so before PutAllAway. Zero shows
        // that the save did not go through, and the message on the screen becomes part of the
        // error.
        const uint32_t recNum = FormWinGetRecNo(FrontFormWindow());
        if (!recNum) throw User::Error("not saved: " + g_user.Message());
        PutAllAway();
        return recNum;
    } catch (const User::Error& error) {
        // The kind is put in front, as in "deposit: not saved: ...", since the same typing
        // functions serve several rows.
        throw User::Error(std::string(kind.name) + ": " + error.what());
    }
}
