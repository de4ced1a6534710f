/*
 * Writes 53 weeks of transactions into the open company, all dated back from today. Year::Make()
 * records the stock from kDeliveries, then 104 invoices, then two credits, and the first failure
 * stops what would follow. The two Store() overloads build two-sided transactions by hand, while
 * sales go through CInvoice and CCreditMemo. Payments refer to record numbers, so a bill or
 * invoice has to be saved before the money for it. The items, names, sites and accounts are found
 * by name and have to be in the lists beforehand.
 */
#include "host/program/apphost/sampleyear.h"

#include <string>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/creditmemo.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/program/apphost/samplesales.h"
#include "host/screen/confirmprompts/txnconfirm.h"

using namespace KxEnumerations;

namespace {

// Invoice 103, the last, falls on day 7 + 103 * 7 / 2 = 367, four days before today. A smaller
// number here would move sales into the future.
constexpr int32_t kDays = 371;              // 53 weeks
constexpr int32_t kLastPaidDelivery = 260;  // the vendors still wait for that money
// This sets both the due date of a bill and the day it is paid. The bill also names the term "Net
// 30", so the two have to change together.
constexpr int32_t kDaysToPayBills = 30;

CItem FindItem(const char* name) {
    return CItem(GetItemListPtr()->FindByName(name));
}
CName FindName(const char* name) {
    return CName(GetNameListPtr()->FindByName(name));
}
CSite FindSite(const char* name) {
    return CSite(GetSiteListPtr()->FindByName(name));
}

// --- What came in ---

struct Delivery {
    int32_t day;         // since the beginning
    const char* vendor;  // null: it was there when the books began
    const char *item, *quantity;
    const char* bin;
    // At 0 the item is stored without serial numbers.
    int32_t firstNumber = 0;  // serial numbers, a unit each
};
// The order of the rows counts: the number of a bill comes from the place of its row, and
// PutInSampleBin() takes the first row of an item. Rows for the same item therefore name the same
// bin.
constexpr Delivery kDeliveries[] = {
    {0, nullptr, "Desk Lamp", "120", "Warehouse:Shelf A"},
    {0, nullptr, "Floor Lamp", "60", "Warehouse:Shelf B"},
    {0, nullptr, "Textile Cable", "400", "Warehouse:Shelf B"},
    {0, nullptr, "Lampshade", "200", "Warehouse:Shelf A"},
    {0, nullptr, "Lamp Socket", "615", "Warehouse:Shelf A"},
    {0, nullptr, "Brass Foot", "98", "Warehouse:Shelf B"},
    {3, "Studio Marlow", "Pendant Lamp", "25", "Shop:Window", 1001},
    {5, "Harbour Metalworks", "Workshop Lamp", "60", "Shop:Window"},
    {80, "Bright Wholesale", "Desk Lamp", "150", "Warehouse:Shelf A"},
    {80, "Bright Wholesale", "Floor Lamp", "40", "Warehouse:Shelf B"},
    {170, "Bright Wholesale", "Desk Lamp", "150", "Warehouse:Shelf A"},
    {170, "Bright Wholesale", "Textile Cable", "500", "Warehouse:Shelf B"},
    {260, "Bright Wholesale", "Desk Lamp", "150", "Warehouse:Shelf A"},
    {260, "Bright Wholesale", "Floor Lamp", "40", "Warehouse:Shelf B"},
};

std::string Number(int32_t number) {
    return "PL-" + std::to_string(number);
}

// A bill, or an adjustment that brings in what there was.
bool Store(const Delivery& row, TransTag& trans) {
    // SetTotTargets wants the address of a pointer, hence this local one. Target 0 is then the
    // source and target 1 the single item line.
    TransTag* lines = &trans;
    SetTotTargets(&lines, 1);
    trans.SetNumItemTargs(1);
    trans.GetMaster()->SetView(row.vendor ? TVIEW_BILL : TVIEW_ITEMADJ);
    trans.GetMaster()->SetDate(DateAdd(SampleBeginning(), row.day));
    trans.GetMaster()->SetCurrency(GetHomeCurrency());

    const CItem item = FindItem(row.item);
    // There is no price in the table: the value is the quantity times the unit cost that the item
    // has in the list.
    const BalType quantity = String2Qnty(row.quantity), value = BalMultiply(quantity, item.GetUnitCost());
    TargType &source = *trans.GetTarget(0), &line = *trans.GetTarget(1);
    source.SetAccnt(
        CAccnt(row.vendor ? kSpecialPayables : kSpecialOpeningBalances, kMakeMissing, 0, kFeatureOrdinary));
    if (row.vendor) {
        source.SetName(SampleVendor(row.vendor));
        // The row's place in the table makes the number: Pendant Lamp is at index 6, so its bill
        // is 40211 + 17 * 6 = 40313. The row must be an element of kDeliveries itself, as a copy
        // would have no place there.
        const std::string number = std::to_string(40211 + 17 * (&row - kDeliveries));
        source.SetDocument(number.c_str());
        trans.GetMaster()->SetSourceDoc(number.c_str());
        source.SetDueDate(DateAdd(trans.GetMaster()->GetDate(), kDaysToPayBills));
        trans.GetMaster()->SetTerms(CTerm(GetTermListPtr()->FindByName("Net 30")));
    }
    // The source carries the value with a minus and the item line the same value with a plus, so
    // the two sides add up to zero.
    source.SetAllAmounts(-value);
    line.SetItem(item);
    line.SetAccnt(item.GetInvAccnt());
    line.SetIsPurchase(true);
    line.SetStrMemo(item.GetLongDesc());
    line.SetQuantity(quantity);
    line.SetEnteredPrice(item.GetUnitCost());
    line.SetAllAmounts(value);
    line.SetBin(FindSite(row.bin));
    // A bin is named below its site: for "Warehouse:Shelf A" the line gets Shelf A as bin and
    // Warehouse as site.
    line.SetSite(line.GetBin().GetParent());
    std::string numbers;
    // One number goes to each unit, so 25 lamps from 1001 give PL-1001 to PL-1025, with commas
    // between. A first number of 0 ends the loop at once.
    for (int32_t n = 0; row.firstNumber && n < int32_t(quantity.GetDollars()); ++n) {
        numbers += (n ? ", " : "") + Number(row.firstNumber + n);
    }
    line.SetSerialNumbers(numbers.c_str());
    return trans.Record(nullptr) != 0;
}

// --- What was sold ---

struct Sale {
    const char* item;
    const char* quantity = "";
};
using Basket = std::vector<Sale>;

// Sell() picks a basket by the invoice number modulo the count of baskets, so invoices 5, 12, 19
// and so on up to 103 sell a Pendant Lamp.
const std::vector<Basket>& Baskets() {
    static const std::vector<Basket> baskets = {
        {{"Desk Lamp", "4"}, {"Floor Lamp", "1"}},
        {{"Floor Lamp", "2"}, {"Fitting", "3"}},
        {{"Textile Cable", "25"}, {"Bulb", "12"}, {"Delivery", "1"}},
        {{"Desk Lamp", "6"}, {"Bulb", "6"}, {"Subtotal"}, {"Trade Discount"}},
        {{"Reading Corner", "1"}},
        {{"Pendant Lamp", "1"}, {"Fitting", "1"}},
        {{"Workshop Lamp", "3"}, {"Lampshade", "2"}},
    };
    return baskets;
}

// Eight buyers against seven baskets: the counts share no factor, so the same buyer gets the same
// basket again only after 56 invoices.
constexpr const char* kBuyers[] = {
    "Cooper Interiors", "Kern Lighting",          "Lakeside Hotel:Guest Rooms", "Ada Harper",
    "Maple Design",     "Kern Lighting:Showroom", "Northside School",           "Lakeside Hotel:Lobby",
};

// Null means that Create failed, and then the confirm object is deleted here. After a success it
// is left alone, and the caller has to end the sale with Destroy().
template <class Kind>
Kind* NewSale(const CName& customer, DateType32 date) {
    Kind* made = nullptr;
    auto* confirm = new TXNConfirm;
    if (FAILED(Kind::Create(confirm, &made))) {
        delete confirm;
        return nullptr;
    }
    made->SetDate(date);
    made->SetShipDate(date);
    made->SetName(customer);
    return made;
}

// The number is used only if the item has serial or lot numbers. That is why GiveCredit() can pass
// 0 for its lamps.
void TakeFromStock(CItemTarget& line, int32_t pendant) {
    PutInSampleBin(line);
    if (line.GetItem().GetHasSerialOrLotNumbers()) line.SetSerialNumber(Number(pendant).c_str());
}

bool Fill(CSalesTransaction& sale, const Basket& basket, int32_t pendant) {
    for (const Sale& row : basket) {
        CTarget* added = nullptr;
        if (FAILED(sale.AddTarget(&added))) return false;
        auto& line = static_cast<CItemTarget&>(*added);
        line.SetItem(FindItem(row.item));
        const BalType quantity = String2Qnty(row.quantity);
        // Where the sale reduces stock the quantity goes in negated, 4 lamps as -4; otherwise it
        // keeps its sign.
        if (quantity.HasFigure()) line.SetUOMQuantity(sale.ReducesStock() ? -quantity : quantity);
    }
    // This second pass asks the sale for its item lines instead of walking the basket, so a line
    // that the sale might add by itself would get its bin too.
    for (int32_t row = 0; row < sale.GetItemTargetCount(); ++row) {
        TakeFromStock(*sale.GetItemTarget(row), pendant);
    }
    return true;
}

// --- What was paid ---

// Between two accounts; the amount is that of the source line.
struct Payment {
    TViewType view;
    DateType32 date;
    CAccnt source, other;
    // In the sense of the source: plus brings money into that account, minus takes it out. The
    // other line gets the opposite.
    BalType amount;
    CName name;
    uint32_t linkedLine = 0;  // what the other line pays, or takes to the bank
    LinkTypeType link = kNoLink;
};

bool Store(const Payment& row, const MasterType& paid, TransTag& trans) {
    TransTag* lines = &trans;
    SetTotTargets(&lines, 1);
    // The comparison is the count: one expense line for a plain check, none for the other views.
    trans.SetNumExpenseTargs(row.view == TVIEW_CHECK);
    trans.GetMaster()->SetView(row.view);
    trans.GetMaster()->SetDate(row.date);
    // Currency and rate come from the document that is paid, so that both are stated alike.
    trans.GetMaster()->SetCurrency(paid.GetCurrency());
    trans.GetMaster()->SetExchangeRate(paid.GetExchangeRate());
    TargType &source = *trans.GetTarget(0), &other = *trans.GetTarget(1);
    source.SetAccnt(row.source);
    source.SetAllAmounts(row.amount);
    other.SetAccnt(row.other);
    other.SetAllAmounts(-row.amount);
    for (TargType* line : {&source, &other}) line->SetName(row.name);
    // The link has to be on the line before Record() writes it.
    other.SetLinkedLine(row.linkedLine);
    other.SetLinkType(row.link);
    return trans.Record(nullptr) != 0;
}

CAccnt Special(int32_t special) {
    return CAccnt(special, kMakeMissing, 0, kFeatureOrdinary);
}
CAccnt Checking() {
    return CAccnt(GetAccntListPtr()->FindByName("Checking"));
}

// An object is good for one run, because the serial number it hands out next only goes up.
class Year {
  public:
    bool Make();

  private:
    bool Receive(const Delivery& delivery);
    bool Sell(int32_t number);
    bool TakePayment(const CInvoice& invoice, DateType32 date);

    // Starts at the first number of the Pendant Lamp row in kDeliveries and must stay in step with
    // it. The 15 invoices for that lamp use 1001 to 1015 of the 25 delivered.
    int32_t m_nextPendant = 1001;
};

// Bills are paid after a month, unless they are that young.
bool Year::Receive(const Delivery& delivery) {
    TransTag bill, check;
    if (!Store(delivery, bill)) return false;
    const TargType& owed = *bill.GetTarget(0);
    // What was there at the beginning has no vendor to pay. Bills of day 260 itself count as young
    // and stay open too.
    if (!delivery.vendor || delivery.day >= kLastPaidDelivery) return true;
    // A bill of day 80 is paid on its due date, day 110. The amount owed is negative on the source
    // line of the bill, and so it takes money out of Checking as it stands; the applied amount is
    // given without its sign.
    return Store({TVIEW_BILLCHECK, owed.GetDueDate(), Checking(), owed.GetAccnt(), owed.GetAmount(),
                  owed.GetName()},
                 *bill.GetMaster(), check) &&
           StoreAppliedAmounts({{check.GetTarget(1)->GetRecNum(), owed.GetRecNum(), BalAbs(owed.GetAmount()),
                                 kLinkBillCheck}});
}

// The money waits a month before somebody takes it to the bank.
bool Year::TakePayment(const CInvoice& invoice, DateType32 date) {
    // Invoice 1 is dated day 10, paid on day 31 and banked on day 61.
    constexpr int32_t kDaysToBank = 30;
    const CAccnt waiting = Special(kSpecialUndepositedFunds);
    const MasterType& paid = *invoice.GetMaster();
    TransTag payment, deposit;
    if (!Store({TVIEW_APPPAY, date, waiting, invoice.GetAccount(), invoice.GetAmount(), invoice.GetName()},
               paid, payment) ||
        !StoreAppliedAmounts(
            {{payment.GetTarget(1)->GetRecNum(), invoice.GetSourceTargRecNum(), invoice.GetAmount()}}))
        return false;
    const TargType& received = *payment.GetTarget(0);
    const DateType32 banked = DateAdd(date, kDaysToBank);
    // Money whose day at the bank is still to come stays in the waiting account, and that is a
    // success. It happens to invoices 91 to 98.
    if (banked > GetSystemDate()) return true;
    return Store({TVIEW_DEPOSIT, banked, Checking(), waiting, received.GetForeignAmount(), invoice.GetName(),
                  received.GetRecNum(), kLinkDeposit},
                 paid, deposit);
}

// Two invoices a week. Most customers pay after three weeks; every ninth invoice is forgotten.
bool Year::Sell(int32_t number) {
    constexpr int32_t kFirstNumber = 1001, kDaysToPay = 21, kForgotten = 9;
    // The division drops the half day, so invoices 0, 1, 2 and 3 fall on days 7, 10, 14 and 17:
    // steps of three and four days in turn.
    const DateType32 date = DateAdd(SampleBeginning(), 7 + number * 7 / 2);
    const Basket& basket = Baskets()[size_t(number) % Baskets().size()];
    CInvoice* invoice = NewSale<CInvoice>(FindName(kBuyers[size_t(number) % std::size(kBuyers)]), date);
    if (!invoice) return false;
    // Only the first invoice has its number set here.
    if (number == 0) invoice->SetDocNum(std::to_string(kFirstNumber).c_str());
    // Saved before the payment, which needs the record number of the invoice, and kept open
    // because TakePayment() still reads from it.
    bool done = Fill(*invoice, basket, m_nextPendant) && SUCCEEDED(invoice->SaveKeepEditing(true));
    const DateType32 paid = DateAdd(date, kDaysToPay);
    // Number 0 divides by nine as well, so the very first invoice is among the forgotten. From 99
    // on they are too recent to be paid.
    if (done && paid <= GetSystemDate() && number % kForgotten != 0) done = TakePayment(*invoice, paid);
    // Compared as text, since two pointers to equal names may differ. Only the first row is looked
    // at, so the lamp has to lead its basket or its number would be used twice.
    if (basket[0].item == std::string("Pendant Lamp")) ++m_nextPendant;
    invoice->Destroy();
    return done;
}

// A customer has something to his credit.
bool GiveCredit(const char* customer, const char* item, int32_t daysAgo) {
    CCreditMemo* memo = NewSale<CCreditMemo>(FindName(customer), DateSub(GetSystemDate(), daysAgo));
    if (!memo) return false;
    const bool done = Fill(*memo, {{item, "1"}}, 0) && SUCCEEDED(memo->SaveKeepEditing(true));
    memo->Destroy();
    return done;
}

bool Year::Make() {
    constexpr int32_t kInvoices = 104;
    bool done = true;
    // All deliveries are recorded before the first sale, although some are dated later than many
    // of the invoices.
    for (const Delivery& row : kDeliveries) done = done && Receive(row);
    for (int32_t number = 0; number < kInvoices; ++number) done = done && Sell(number);
    return done && GiveCredit("Ada Harper", "Desk Lamp", 12) &&
           GiveCredit("Lakeside Hotel:Lobby", "Floor Lamp", 5);
}

}  // namespace

DateType32 SampleBeginning() {
    return DateSub(GetSystemDate(), kDays);
}

void PutInSampleBin(CItemTarget& line) {
    if (!line.GetItem().IsInventoryOrAssembly()) return;
    for (const Delivery& row : kDeliveries) {
        // An item without a row keeps the site and bin that its line had.
        if (!(FindItem(row.item) == line.GetItem())) continue;
        const CSite bin = FindSite(row.bin);
        line.SetSite(bin.GetParent());
        line.SetRSBSite(bin);
        break;
    }
}

BalType SampleBankBalance() {
    return Checking().GetTotalEndingBal();
}

// The check takes what the balance has above the sum to keep: with 50 in the bank and 20 kept,
// Checking gets -30 and the drawings 30. The balance has to be the higher one, and bank entries
// made afterwards would move it away from that sum again.
bool DrawSampleProfit(const BalType& kept) {
    TransTag check;
    MasterType home;
    home.SetCurrency(GetHomeCurrency());
    const CAccnt drawings(GetAccntListPtr()->FindByName("Owner's Drawings"));
    return Store(
        {TVIEW_CHECK, DateSub(GetSystemDate(), 2), Checking(), drawings, kept - SampleBankBalance(), CName()},
        home, check);
}

bool MakeSampleYear() {
    return Year().Make();
}
