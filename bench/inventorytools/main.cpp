// What a person waits for while picking serial numbers and reordering, through the real windows:
//
//   the picker for 10,000 numbers on hand, 30,000 sold     at most 12 times 1,000 of which none was sold
//   a tick among 1,000 proposals                           at most a frame of a screen that shows 60 a second
//   creating 100 purchase orders                           at most 12 times what 10 take

#include "bench/support/desk.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace {

using namespace KxEnumerations;

// TimeOrders makes new parts for every run, so this also sets how far the books grow: 5 runs of
// 100 add 500 parts and 500 vendors.
constexpr int kRuns = 5;

CName MakeName(const std::string& text, NameTypeType type) {
    CName name;
    name.SetName(text.c_str());
    name.SetType(type);
    if (!name.Save()) std::exit(1);
    return name;
}

// Borrows its accounts from Desk Lamp, which the company must contain. `fill` runs before the
// save, so what it sets is stored with the part.
CItem MakePart(const std::string& name, const std::function<void(CItem&)>& fill) {
    const CItem model(GetItemListPtr()->FindByName("Desk Lamp"));
    CItem part;
    part.SetName(name.c_str());
    part.SetType(kItemInventory);
    part.SetUnitCost(String2Qnty("2"));
    part.SetPostAccnt(model.GetPostAccnt());
    part.SetInvAccnt(model.GetInvAccnt());
    part.SetCogsAccnt(model.GetCogsAccnt());
    fill(part);
    if (!part.Save()) std::exit(1);
    return part;
}

// --- Serial numbers ---

void Move(TViewType view, const CName& name, const CItem& item, int32_t count) {
    // Every transaction carries a full 250 numbers, so count should be a multiple of 250: 1,100
    // would move 1,250. A count of 0 makes nothing.
    constexpr int32_t kAtOnce = 250;
    for (int32_t first = 0; first < count; first += kAtOnce) {
        std::string numbers;
        // The second pass, with first at 250, gives "250, 251, ..., 499". The quantity below has
        // to match this number of entries.
        for (int32_t n = 0; n < kAtOnce; ++n) numbers += (n ? ", " : "") + std::to_string(first + n);
        CTransaction* made = nullptr;
        CTransaction::Create(0, new TXNConfirm, &made, kFeatureOrdinary, view);
        const OwnedTransaction transaction(made);
        made->SetName(name);
        made->InsertTargetAt(0);
        CItemTarget& line = *made->GetItemTarget(0);
        line.SetItem(item);
        // A bill brings in +250 and an invoice takes out -250; the sign alone tells the directions
        // apart.
        line.SetQuantity(QntyCreate(view == TVIEW_INVOICE ? kBalNegative : kBalPositive, kAtOnce, 0, 0));
        line.SetSerialNumber(numbers.c_str());
        made->Recalculate();
        if (FAILED(made->SaveKeepEditing(true))) std::exit(1);
    }
}

// Buying and selling both number from 0, so the lowest numbers are the ones sold. With 10,000 on
// hand and 30,000 sold, 0 to 39,999 are bought, 0 to 29,999 leave, and the pick is 30000, the
// first still in stock. The bill must come first, or there would be nothing to sell.
double TimePicker(const std::string& name, int32_t onHand, int32_t sold) {
    ScriptThread::Step([&] {
        const CItem item = MakePart(name, [](CItem& part) { part.SetHasSerialOrLotNumbers(true); });
        Move(TVIEW_BILL, MakeName(name + " Works", kNameVendor), item, sold + onHand);
        Move(TVIEW_INVOICE, MakeName(name + " Shop", kNameCustomer), item, sold);
    });
    return MedianTime(
        kRuns,
        [&](int run) {
            // The first run finds an untouched form, so only later ones have a line to revert.
            if (run) g_user.Click("Revert");
        },
        [&](int) {
            g_user.Cell(1, "Item", name);
            g_user.Pick(1, "Serial Number", std::to_string(sold));
            Paint();
        });
}

bool MeasurePicker() {
    ScriptThread::Step([] {
        // Set before any stock is moved or the invoice window opens. The lines made by Move name
        // no site, and they do carry serial numbers.
        StockPrefs().SetMultiSite(false);
        NumberPrefs().SetSerialNumberTracking(true);
        NumberPrefs().SetSerialNumberSales(true);
    });
    g_user.Open("invoice");
    const double few = TimePicker("Radio", 1000, 0);
    // The last run leaves its pick in the form, and the next TimePicker does not revert before its
    // own first run.
    g_user.Click("Revert");
    const double many = TimePicker("Clock", 10'000, 30'000);
    g_user.Click("Revert");
    g_user.Close();
    return Report("the picker, 10,000 numbers against 1,000", many, few, 12);
}

// --- Reordering ---

// Each has a vendor of its own, and lacks one.
void Propose(int32_t count) {
    // Keeps counting across calls, so names never repeat: five runs of 10 use up 1 to 50, and the
    // next call starts with Part 51.
    static int32_t made = 0;
    ScriptThread::Step([count] {
        WriteTransaction write;
        for (int32_t n = 0; n < count; ++n) {
            const std::string number = std::to_string(++made);
            // With a vendor for each part, no two parts can share an order, so count parts stand
            // for count purchase orders.
            MakePart("Part " + number, [&](CItem& part) {
                part.SetReorderPoint(BalType_ONE_QUANTITY);
                part.SetPrefVendor(MakeName("Vendor " + number, kNameVendor));
            });
        }
        // The parts have to be committed before the Reorder List opens below, as it is to propose
        // them.
        if (!write.Commit()) std::exit(1);
    });
    g_user.Open("Reorder List");
    g_user.Click("Create Auto PO’s");
    g_user.Click("Show purchase orders after saving");
    Click("Select All");
}

double TimeOrders(int32_t count) {
    return MedianTime(
        kRuns,
        [count](int) {
            // Closes what the run before left open. The window of the last run stays, so the
            // caller has to close it.
            if (FrontFormWindow()) g_user.Close();
            Propose(count);
        },
        [](int) { Click("Create PO’s"); });
}

bool Measure() {
    bool isFast = MeasurePicker();
    // Taken first, before the batches of 100 make the books larger.
    const double few = TimeOrders(10);
    isFast &= Report("creating 100 orders against 10", TimeOrders(100), few, 12);
    g_user.Close();
    Propose(1000);
    const double tick = MedianTime(15, [](int run) {
        // Goes round rows 1 to 5, so 15 runs click each row three times, and later runs meet rows
        // that were clicked before.
        g_user.ClickCell(1 + run % 5, "✓");
        Paint();
    });
    g_user.Click("Cancel");
    // Cancelling raises a question, which has to be answered before the window can go.
    g_user.Answer("No");
    return Report("a tick among 1,000 proposals, frames", tick, kFrame, 1) && isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure, true);
}
