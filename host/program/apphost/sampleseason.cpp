/*
 * Enters the sample company's recent weeks: lamps built, shades moved, sockets counted, counter
 * sales, a return, an order, wages, taxes and depreciation. MakeSampleSeason switches on what
 * these need and runs the steps until one fails. A step opens an Entry with a kind and a number of
 * days ago, fills it in and saves it; where one transaction builds on another, the first is saved
 * before the second is begun. Accounts, items, sites and terms are found by name in the lists made
 * earlier, while new names, the pay items and two expense accounts are made here.
 */
#include "host/program/apphost/sampleseason.h"

#include <map>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/payrolldue.h"
#include "host/books/postingkernel/salestaxdue.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/buildassembly.h"
#include "host/documents/postingmodel/deposit.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/inventorytransfer.h"
#include "host/documents/postingmodel/liabilitycheck.h"
#include "host/documents/postingmodel/paycheck.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/documents/postingmodel/salestaxpmt.h"
#include "host/program/apphost/sampleentry.h"

using namespace KxEnumerations;
using namespace Sample;

namespace {

// --- Who is new to the lists ---

constexpr const char *kCustomer = "Quayside Cafe", *kEmployee = "Ruth Bell", *kRevenue = "Revenue Office";

constexpr struct {
    const char *name, *street, *town, *terms;
    // Vendors leave this out; the one customer at the end sets it.
    NameTypeType type = kNameVendor;
} kNames[] = {
    {kSupplier, "5 Dock Road", "Bay City, CA 94006", "Net 30"},
    {"Bright Wholesale", "88 Market Street", "Alder Lake, CA 95112", "Net 30"},
    {"Studio Marlow", "2 Kiln Yard", "Bay City, CA 94003", "Net 30"},
    {"Foundry Lane Estates", "1 Foundry Lane", "Bay City, CA 94003", "Due on Receipt"},
    {"Bay Power and Light", "300 Station Road", "Bay City, CA 94004", "Net 15"},
    {"Coastline Telephone", "PO Box 410", "Alder Lake, CA 95111", "Net 15"},
    {"Inkwell Stationers", "19 High Street", "Bay City, CA 94001", "2% 10 Net 30"},
    {"Quay Street Garage", "60 Quay Street", "Bay City, CA 94001", "Due on Receipt"},
    {kRevenue, "PO Box 9000", "Bay City, CA 94000", "Due on Receipt"},
    {kCustomer, "14 Quay Street", "Bay City, CA 94001", "Net 15", kNameCustomer},
};

bool MakeNames() {
    for (const auto& row : kNames) {
        CName name = Name(row.name);
        // A name that is there already keeps its type, and only its address and terms are written.
        if (name.IsNotValid()) {
            name.SetName(row.name);
            name.SetType(row.type);
        }
        int32_t place = 0;
        for (const char* line : {row.name, row.street, row.town}) name.SetAddr(place++, line);
        name.SetTerms(CTerm(GetTermListPtr()->FindByName(row.terms)));
        if (!name.Save()) return false;
    }
    return true;
}

// --- The workshop and the shelves ---

bool BuildLamps() {
    Entry<CBuildAssembly> build(TVIEW_BUILDASSEMBLY, 22);
    build->SetAssemblyItem(Item("Workshop Lamp"));
    build->SetSite(Site("Shop"));
    build->SetRSBSite(Site("Shop:Window"));
    // The components come from the assembly item, so that is set before this loop. It ends at the
    // first row without a component.
    for (int32_t row = 0; CItemTarget* part = build->GetComponent(row); ++row) PutInSampleBin(*part);
    // Ten lamps use up ten shades, ten sockets, ten feet and, at 2 for each lamp, 20 metres of
    // cable.
    build->SetQuantityToBuild(String2Qnty("10"));
    build->SetMemo("For the winter fair");
    build->SetToPrintFlag(false);
    return build.Save();
}

bool MoveShades() {
    Entry<CInventoryTransfer> transfer(TVIEW_INVENTORYTRANSFER, 18);
    transfer->SetTransferFromSite(Site("Warehouse"));
    transfer->SetTransferToSite(Site("Shop"));
    transfer->SetMemo("For the window");
    CTarget* added = nullptr;
    // Entry::Add isn't used here, since it picks the bin itself. A transfer line has two bins, the
    // one it leaves and the one it reaches, and both are set below.
    if (FAILED(transfer->AddTarget(&added))) return false;
    CInventoryTransferItemTarget& line = *transfer->GetLine(0);
    line.SetItem(Item("Lampshade"));
    line.SetUOMQuantity(String2Qnty("12"));
    line.SetFromRSBSite(Site("Warehouse:Shelf A"));
    line.SetRSBSite(Site("Shop:Window"));
    return transfer.Save();
}

bool CountSockets() {
    // Saved first, so that the adjustment has an account to charge the loss to.
    CAccnt lost;
    lost.SetName("Breakage");
    lost.SetType(kAccntExpense);
    if (!lost.Save()) return false;
    Entry count(TVIEW_ITEMADJ, 9);
    count->SetAccount(lost);
    count->SetSite(Site("Warehouse"));
    count->SetMemo("Five sockets cracked");
    // A minus takes goods out of stock, here as in the sales below.
    count.Add("Lamp Socket", "-5");
    return count.Save();
}

// --- Selling ---

struct CounterSale {
    int32_t daysAgo;
    const char *method, *item, *quantity;
    // True for sales that go into the deposit of 20 days ago, so such a row must be at least that
    // old. The sale of 2 days ago is left in "Undeposited Funds".
    bool isBanked;
};
constexpr CounterSale kCounterSales[] = {
    {24, "Cash", "Bulb", "-8", true},
    {21, "Check", "Lampshade", "-3", true},
    {2, "Cash", "Textile Cable", "-6", false},
};

bool SellOverTheCounter() {
    std::vector<uint32_t> banked;
    for (const CounterSale& row : kCounterSales) {
        Entry sale(TVIEW_CASHSALE, row.daysAgo);
        sale->SetAccount(Account("Undeposited Funds"));
        sale->SetPaymentMethod(Method(row.method));
        sale->SetToPrintFlag(false);
        sale.Add(row.item, row.quantity);
        if (!sale.Save()) return false;
        // Asked for after Save, when the line has been stored. The deposit picks its payments by
        // these numbers.
        if (row.isBanked) banked.push_back(sale->GetSourceTargRecNum());
    }
    Entry<CDeposit> deposit(TVIEW_DEPOSIT, 20);
    deposit->SetAccount(Account("Checking"));
    // At list prices and before tax, the two sales come to 8 x 3.90 + 3 x 22 = 97.20.
    for (uint32_t line : banked) {
        if (FAILED(deposit->InsertPayment(0, line, nullptr))) return false;
    }
    return deposit.Save();
}

// Something comes back, and the money goes back to his card.
bool TakeBackShade() {
    Entry memo(TVIEW_CREDMEMO, 11);
    memo->SetName(Name(kCustomer));
    memo->SetToPrintFlag(false);
    // No minus this time, because the shade comes back.
    memo.Add("Lampshade", "1");
    if (!memo.Save()) return false;
    Entry refund(TVIEW_AR_CCREFUND, 11);
    // The refund is filled from the memo, which is why the memo is saved first. Only the account
    // and the payment method are left to set.
    if (FAILED(FillRefund(*refund, *memo))) return false;
    refund->SetAccount(Account("Checking"));
    refund->SetPaymentMethod(Method("Visa"));
    return refund.Save();
}

// At list prices the order comes to 6 x 75 + 4 x 55 = 670. It needs the sales order switch that
// MakeSampleSeason sets.
bool TakeOrder() {
    Entry order(TVIEW_SALESORDER, 7);
    order->SetName(Name(kCustomer));
    order->SetToPrintFlag(false);
    order.Add("Workshop Lamp", "-6");
    order.Add("Fitting", "-4");
    return order.Save();
}

// --- Wages and taxes ---

constexpr struct {
    const char* name;
    PayItemKind kind;
    // Positive for every kind; it is the kind that tells pay from tax. Of 2400 the employee keeps
    // 2400 - 312 = 2088, and the 183.60 is the company's own cost on top.
    const char* monthly;
} kPayItems[] = {
    {"Salary", PayItemKind::kEarnings, "2400"},
    {"Income Tax", PayItemKind::kEmployeeTax, "312"},
    {"Employer Tax", PayItemKind::kCompanyTax, "183.60"},
};

CCPayItem PayItem(const char* name) {
    return CCPayItem(GetPayItemListPtr()->FindByName(name));
}

bool MakePayItems() {
    for (const auto& row : kPayItems) {
        CCPayItem item;
        item.SetName(row.name);
        item.SetKind(row.kind);
        // Two separate tests and no else, so an item that is both an expense and a liability gets
        // both accounts.
        if (item.IsExpense()) item.SetExpenseAccount(Account("Wages"));
        if (item.IsLiability()) {
            item.SetLiabilityAccount(Account("Payroll Liabilities"));
            item.SetAgency(Name(kRevenue));
        }
        if (!item.Save()) return false;
    }
    return true;
}

// Both the length of a pay period and the time between two pay days. As long as one number serves
// for both, the periods follow each other without a gap or an overlap.
constexpr int32_t kDaysOfPay = 30;

// From the bank account, with the next number of its book.
void WriteByHand(CTransaction& check, const CName& payee) {
    // The account goes in before AssignNextDocNum, as the number is taken from that account's
    // book.
    check.SetAccount(Account("Checking"));
    check.SetName(payee);
    check.SetToPrintFlag(false);
    check.AssignNextDocNum();
}

bool PayWages(int32_t daysAgo) {
    constexpr int32_t kMinutesOfWork = 160 * 60;
    Entry<CPaycheck> paycheck(TVIEW_PAYCHECK, daysAgo);
    WriteByHand(*paycheck, Name(kEmployee));
    // A copy, fetched once the employee is set. Changes to it count only when SetDetail hands it
    // back.
    PaycheckDetail detail = paycheck->GetDetail();
    // The first and the last day both belong to the period, hence the - 1. Pay day 35 covers 64 to
    // 35 days ago, and pay day 5 covers 34 to 5 days ago.
    detail.periodBegin = DaysAgo(daysAgo + kDaysOfPay - 1);
    detail.periodEnd = DaysAgo(daysAgo);
    detail.hours.minutes = kMinutesOfWork;
    for (const auto& row : kPayItems) detail.lines.push_back({PayItem(row.name), String2Bal(row.monthly)});
    return SUCCEEDED(paycheck->SetDetail(detail)) && paycheck.Save();
}

// The check is dated by daysAgo, while payDay chooses the period that it pays for; the two periods
// must be worked out as in PayWages.
bool PayWhatWasHeldBack(int32_t daysAgo, int32_t payDay) {
    Entry<CLiabilityCheck> check(TVIEW_LIABCHECK, daysAgo);
    WriteByHand(*check, Name(kRevenue));
    check->SetPeriodBegin(DaysAgo(payDay + kDaysOfPay - 1));
    check->SetPeriodEnd(DaysAgo(payDay));
    for (const auto& row : kPayItems) {
        const CCPayItem item = PayItem(row.name);
        // Asks what is due up to the pay day, so that paycheck has to be saved already. The two
        // taxes of one month come to 312 + 183.60 = 495.60.
        if (item.IsLiability()) check->AddLiability(item, GetPayrollDue(item, DaysAgo(payDay)));
    }
    // Set after the loop, because the total is that of the liabilities added there.
    check->SetAmount(-check->GetPayrollLiabilityTotal());
    return check.Save();
}

// What the first month owes is paid, what the second owes is due.
bool RunPayroll() {
    constexpr int32_t kFirstPayDay = 35;
    // The second pay day is 35 - 30 = 5 days ago, later than the check of 25 days ago.
    return MakePayItems() && PayWages(kFirstPayDay) && PayWhatWasHeldBack(25, kFirstPayDay) &&
           PayWages(kFirstPayDay - kDaysOfPay);
}

// All that was due four months ago; each agency gets a check.
bool PaySalesTax() {
    constexpr int32_t kDueThrough = 120, kPaid = 23;
    std::map<int32_t, std::vector<SalesTaxDue>> byAgency;
    // "State" and "Harbour County" share an agency, so they become two lines of one check. When
    // nothing is due the map stays empty, no check is written, and the step still succeeds.
    for (const SalesTaxDue& row : GetSalesTaxDue(DaysAgo(kDueThrough))) byAgency[row.agency].push_back(row);
    for (const auto& [agency, taxes] : byAgency) {
        Entry<CSalesTaxPmt> check(TVIEW_SALESTAXPMT, kPaid);
        WriteByHand(*check, CName(agency));
        for (const SalesTaxDue& tax : taxes) check->AddLine(CItem(tax.item), tax.due);
        if (!check.Save()) return false;
    }
    return true;
}

bool WriteOffEquipment() {
    CAccnt expense;
    expense.SetName("Wear of Equipment");
    expense.SetType(kAccntExpense);
    if (!expense.Save()) return false;
    Entry<CGeneralJournal> journal(TVIEW_GENJRNL, 13);
    const BalType amount = String2Bal("2980");
    journal->AddLine(expense, amount);
    // The lines have to cancel out. This one brings the depreciation from -5960 to -8940, against
    // equipment that cost 14900.
    journal->AddLine(Account("Workshop Equipment:Depreciation"), -amount);
    journal->GetLine(0)->SetMemo("A year's depreciation");
    return journal.Save();
}

}  // namespace

// The switches come before TakeOrder and RunPayroll, which rely on them. MakeNames goes first
// among the steps, since later ones look its names up.
bool MakeSampleSeason() {
    SalesPrefs().SetSalesOrderEnableFlag(true);
    BankingPrefs().SetPayrollEnabled(true);
    return MakeNames() && Buy() && BuildLamps() && MoveShades() && CountSockets() && SellOverTheCounter() &&
           TakeBackShade() && TakeOrder() && PaySalesTax() && RunPayroll() && WriteOffEquipment();
}
