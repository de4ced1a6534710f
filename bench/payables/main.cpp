// What a person waits for in the windows of bills, checks and card charges; a screen shows 60 frames a
// second:
//
//   opening each of them                                    less than 2 frames
//   choosing a vendor with 10,000 paid bills                at most 1.5 times one with 10
//   saving today's bill for an item with 100,000 movements  at most twice one for a new item

#include "bench/support/bulk.h"
#include "bench/support/desk.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace {

// Fills the books with vendors, items and purchases in bulk, then drives the real windows and
// times what a person would wait for. Fill has to run first, for the timings pick its vendors and
// items by name. Each timing function opens a window, takes a median over kRuns runs and closes
// the window again, so the next can start afresh. Measure turns the medians into frames or ratios
// and reports them against their limits.
constexpr int kRuns = 21;

CName AddVendor(const char* name) {
    CName vendor;
    vendor.SetName(name);
    vendor.SetType(KxEnumerations::kNameVendor);
    if (!vendor.Save()) std::exit(1);
    return vendor;
}

CItem AddItem(const char* name) {
    const CItem model(GetItemListPtr()->FindChild(0, "Desk Lamp"));
    CItem item;
    item.SetName(name);
    item.SetType(KxEnumerations::kItemInventory);
    item.SetInvAccnt(model.GetInvAccnt());
    item.SetCogsAccnt(model.GetCogsAccnt());
    item.SetPostAccnt(model.GetPostAccnt());
    item.SetUnitCost(String2Qnty("20"));
    if (!item.Save()) std::exit(1);
    return item;
}

// One piece each, over the last ten years.
template <class Kind>
Copies AddMany(const CName& vendor, const CItem& item, int count) {
    Kind* purchase = nullptr;
    Kind::Create(new TXNConfirm, &purchase);
    purchase->SetName(vendor);
    purchase->InsertTargetAt(0);
    purchase->GetItemTarget(0)->SetItem(item);
    purchase->Recalculate();
    if (FAILED(purchase->SaveKeepEditing(true))) std::exit(1);
    // Only the first purchase goes through the full save. The rest are copied in bulk from its
    // stored form, and the original is deleted afterwards, so that just the copies remain.
    const Copies copies = CopyTransaction(*purchase->GetTEditHandle()->t, count, {{"date", DayOf(count)}});
    LockReturnInfoType info;
    if (FAILED(purchase->Delete(&info))) std::exit(1);
    purchase->Destroy();
    return copies;
}

void AddPaidBills(const char* name, const CItem& item, int count) {
    const CName vendor = AddVendor(name);
    const Copies bills = AddMany<CBill>(vendor, item, count);
    // The credits are for the same item, piece for piece, so they come to the same totals as the
    // bills and can pay them in full.
    ApplyInFull(AddMany<CBillRefund>(vendor, item, count), 0, bills, 0, kLinkVendorCredit);
}

void Fill() {
    StockPrefs().SetMultiSite(false);  // the movements below are at no site
    const CItem other = AddItem("Other");
    AddPaidBills("Few", other, 10);
    AddPaidBills("Many", other, 10'000);
    AddMany<CBill>(AddVendor("Wholesaler"), AddItem("Old"), 100'000);
    AddItem("New");
    CountBooksAnew();
    // Each row holds the stock at the end of its day: the inner sum adds up one date, the outer
    // one runs on over the dates before it. Days that bring 27, 28 and 27 pieces give 27, 55 and
    // 82.
    RunBulk(
        "INSERT OR REPLACE INTO stock(item, site, bin, date, quantity, value, cost) SELECT item, 0, 0, date, "
        "sum(sum(quantity)) OVER days, sum(sum(amount)) OVER days, 2000000 FROM line WHERE "
        "item = (SELECT id FROM item WHERE name = 'Old') GROUP BY date WINDOW days AS (ORDER BY date)");
}

double TimeOpening(const char* command) {
    g_user.Open(command);
    // The window is already open here, so the first run has something to close and the very first
    // opening is not counted.
    const double time = MedianTime(
        kRuns, [](int) { g_user.Close(), Paint(); }, [command](int) { g_user.Open(command), Paint(); });
    g_user.Close();
    return time;
}

double TimeChoosing(const char* command, const char* vendor) {
    g_user.Open(command);
    const double time = MedianTime(
        kRuns, [](int) { g_user.Click("Revert"), Paint(); },
        [vendor](int) { g_user.Type("309", vendor), Paint(); });
    g_user.Click("Revert");
    g_user.Close();
    return time;
}

double TimeSaving(const char* item) {
    g_user.Open("bill");
    auto enter = [item](int) {
        g_user.Type("Vendor", "Few");
        g_user.Click("Items");
        g_user.Cell(1, "Item", item);
        Paint();
    };
    // Every run stores a bill, so the new item gains a movement each time, still next to nothing
    // against 100,000.
    const double time = MedianTime(kRuns, enter, [](int) { g_user.Click("Save & New"), Paint(); });
    g_user.Close();
    return time;
}

bool Measure() {
    ScriptThread::Step(&Fill);
    bool isFast = true;
    for (const char* window : {"bill", "check", "ccard"}) {
        isFast &= Report(std::string(window) + ": opening, frames", TimeOpening(window) / kFrame, 2);
        // C++ may evaluate the two operands in either order; each call closes its window, so
        // neither depends on the other.
        isFast &= Report(std::string(window) + ": a vendor with 10,000 paid bills against 10, times",
                         TimeChoosing(window, "Many") / TimeChoosing(window, "Few"), 1.5);
    }
    // Report stands before isFast, for && would otherwise skip this measurement once an earlier
    // one had failed.
    return Report("an item with 100,000 movements against a new one, times",
                  TimeSaving("Old") / TimeSaving("New"), 2) &&
           isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure, true);
}
