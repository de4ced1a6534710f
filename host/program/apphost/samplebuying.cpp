// What the sample company has ordered, bought and paid in its last two months.

#include <algorithm>

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/program/apphost/sampleentry.h"

using namespace Sample;

namespace {

// A purchase with a single account line. In `number`, null and an empty string differ: null marks
// the purchase for printing, an empty one only leaves the number blank. Refunds have a negative
// amount.
struct Expense {
    TViewType view;
    int32_t daysAgo;
    const char* source;  // null: payables
    const char *vendor, *number, *account, *amount, *memo;
};
constexpr Expense kExpenses[] = {
    {TVIEW_CHECK, 58, "Checking", "Foundry Lane Estates", "501", "Rent", "1200", "Workshop and showroom"},
    {TVIEW_BILL, 50, nullptr, "Bay Power and Light", "E-7741", "Utilities:Electricity", "164.20", ""},
    {TVIEW_BILL, 44, nullptr, "Coastline Telephone", "30918", "Utilities:Telephone", "79.90", ""},
    {TVIEW_CCARD, 33, "Company Card", "Quay Street Garage", "", "Van and Travel", "68.45", "Fuel"},
    {TVIEW_CHECK, 28, "Checking", "Foundry Lane Estates", "502", "Rent", "1200", "Workshop and showroom"},
    {TVIEW_BILL, 19, nullptr, "Bay Power and Light", "E-8102", "Utilities:Electricity", "181.75", ""},
    {TVIEW_CCARD, 16, "Company Card", "Quay Street Garage", "", "Van and Travel", "212", "Two tyres"},
    {TVIEW_AP_CCREFUND, 14, "Company Card", "Quay Street Garage", "", "Van and Travel", "-20", "Old tyres"},
    {TVIEW_BILL, 6, nullptr, "Inkwell Stationers", "5520", "Office Supplies", "143.60", "Paper and toner"},
    {TVIEW_BILLREFUND, 3, nullptr, "Inkwell Stationers", "C-61", "Office Supplies", "-38.50", "Wrong toner"},
    {TVIEW_CHECK, 0, "Checking", "Foundry Lane Estates", nullptr, "Rent", "1200", "Workshop and showroom"},
};

// The amounts are what was paid, also where purchases are taxed.
bool FreeOfTax(const char* name) {
    CName vendor = Name(name);
    vendor.SetSalesTaxCode(SalesPrefs().GetDefaultNontaxableCode());
    return vendor.Save();
}

// Without a number it waits for the printer.
bool Enter(const Expense& row) {
    if (!FreeOfTax(row.vendor)) return false;
    Entry purchase(row.view, row.daysAgo);
    // Without a source the entry keeps the account that it came with.
    if (row.source) purchase->SetAccount(Account(row.source));
    purchase->SetName(Name(row.vendor));
    purchase->SetToPrintFlag(!row.number);
    purchase->SetDocNum(row.number ? row.number : "");
    purchase->SetMemo(row.memo);
    CPurchaseAccntTarget* line = nullptr;
    if (FAILED(purchase->AddPurchaseAccntOnlyTarget(&line))) return false;
    line->SetAccnt(Account(row.account));
    line->SetAmount(String2Bal(row.amount));
    // The header takes the opposite sign of the line, so that both sides cancel out: a rent of
    // 1200 gives -1200, the refund of -20 gives 20.
    purchase->SetAmount(-line->GetAmount());
    return purchase.Save();
}

bool PayOldestBill(TViewType view, int32_t daysAgo, const char* account, const char* vendor) {
    Entry<CBillPmtCheck> payment(view, daysAgo);
    payment->SetAccount(Account(account));
    payment->SetName(Name(vendor));
    payment->SetToPrintFlag(false);
    // No date is compared here: the first bill in the payment's list is taken. Bay Power and Light
    // has two by then, from 50 and 19 days ago. Null means that the vendor has no open bill, and
    // then nothing is saved.
    CBillTxlItem* bill = payment->GetBill(0);
    return bill && SUCCEEDED(bill->SetPaid(true)) && payment.Save();
}

// What is left of the order's lines comes in these quantities.
bool Receive(TViewType view, int32_t daysAgo, const char* number, uint32_t order,
             std::initializer_list<const char*> quantities) {
    Entry<CPurchaseTransaction> delivery(view, daysAgo);
    delivery->SetName(Name(kSupplier));
    delivery->SetDocNum(number);
    LockReturnInfoType refusal;
    // FillFromPOs is handed the lock on the order together with the order's number, so the lock is
    // taken first; if it is refused, there is no delivery.
    TransLock* lock = TransLock::AcquireLock(&refusal, {.master = order, .view = TVIEW_PURCHORD});
    if (!lock) return false;
    OwnedSet orders;
    orders = SetCreate(1, 1);
    SetAddElem(orders, order);
    // The elements are pointers to locks, hence the size of a pointer and the cast below.
    UListType locks(sizeof lock);
    *static_cast<TransLock**>(locks.GetItem(locks.AddItem())) = lock;
    delivery->FillFromPOs(delivery->GetName(), orders, &locks, false);
    // Given back before the count is checked, so that no return further down leaves the order
    // locked.
    lock->Release();
    // Quantities are matched to lines by position alone, so a different number of lines would put
    // them on the wrong items or run past the end.
    if (delivery->GetItemTargetCount() != int32_t(quantities.size())) return false;
    int32_t row = 0;
    BalType total = BalType_ZERO_DOLLAR;
    for (const char* quantity : quantities) {
        CItemTarget& line = *delivery->GetItemTarget(row++);
        line.SetUOMQuantity(String2Qnty(quantity));
        PutInSampleBin(line);
        // Read only after the quantity is set, so that the total counts what was delivered and not
        // all that was still open.
        total = total + line.GetAmount();
    }
    delivery->SetAmount(-total);
    return delivery.Save();
}

// The first delivery is billed, the second not yet, and twenty feet are still to come.
bool OrderParts() {
    if (!FreeOfTax(kSupplier)) return false;
    uint32_t ordered = 0;
    {
        // The block ends this entry before Receive asks for a lock on the same order.
        Entry order(TVIEW_PURCHORD, 40);
        order->SetName(Name(kSupplier));
        order->SetDocNum("201");
        order->SetToPrintFlag(false);
        order.Add("Brass Foot", "80");
        order.Add("Lamp Socket", "100");
        if (!order.Save()) return false;
        // The record number is 0 until the order has been saved.
        ordered = order->GetRecNum();
    }
    // Of 80 feet, 40 and then 20 arrive, which leaves 20. Of 100 sockets, 60 and then 40 arrive,
    // which leaves none. The quantities stand in the order in which the items were added above.
    return Receive(TVIEW_BILL, 26, "HM-2291", ordered, {"40", "60"}) &&
           Receive(TVIEW_ITEMRECEIPT, 4, "D-877", ordered, {"20", "40"});
}

}  // namespace

// The expenses come first because the two payments settle bills from that list. The first entry
// that fails ends the whole run with false.
bool Sample::Buy() {
    return std::all_of(std::begin(kExpenses), std::end(kExpenses), Enter) &&
           PayOldestBill(TVIEW_BILLCHECK, 27, "Checking", "Bay Power and Light") &&
           PayOldestBill(TVIEW_BILLCCARD, 30, "Company Card", "Coastline Telephone") && OrderParts();
}
