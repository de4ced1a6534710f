// What a person waits for with orders and purchases, through the real windows, in frames of a screen that
// shows 60 a second:
//
//   the order window opens                                   less than 2
//   a vendor's 10 open orders beside 10,000 received ones    at most 1.5 times the 10 alone
//   a quantity typed into one of 1,000 item lines            less than 1

#include "bench/support/bulk.h"
#include "bench/support/desk.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/purchaseorder.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace {

// Records orders, receipts and bills through the document model, multiplies some in bulk, and
// times the order window, the list of a vendor's open orders and typing into a long form. The
// books are changed in ScriptThread steps, while window actions are made outside them. Everything
// is recorded for one vendor, so a further open order would lengthen the list being compared;
// Measure therefore adds the long order only after both listings are timed.
constexpr int kRuns = 15;

CName Vendor() {
    return CName(GetNameListPtr()->FindByName("State Board of Taxes"));
}

// With that many lines of one lamp each.
template <class Kind>
uint32_t Record(int lines, uint32_t orderLine = 0) {
    Kind* purchase = nullptr;
    Kind::Create(new TXNConfirm, &purchase);
    purchase->SetName(Vendor());
    {
        // Lives only while the rows are filled; the braces end it before the link is set and the
        // totals are recalculated.
        const LinesEdit edit(purchase);
        for (int row = 0; row < lines; ++row) {
            purchase->InsertTargetAt(row);
            purchase->GetItemTarget(row)->SetItem(CItem(GetItemListPtr()->FindByName("Desk Lamp")));
            purchase->GetItemTarget(row)->SetSite(CSite(GetSiteListPtr()->FindByName("Shop")));
            purchase->GetItemTarget(row)->SetQuantity(QntyCreate(false, 1, 0, 0));
        }
    }
    // Target 1 is the first item line, which the model calls row 0. The link is set before saving
    // so that it is stored with the line; an orderLine of 0 leaves the purchase unlinked.
    if (orderLine) purchase->GetTEditHandle()->t->GetTarget(1)->SetLinkedLine(orderLine);
    if (orderLine) purchase->GetTEditHandle()->t->GetTarget(1)->SetLinkType(kLinkOrderReceipt);
    purchase->Recalculate();
    if (FAILED(purchase->SaveKeepEditing(true))) std::exit(1);
    const uint32_t recNum = purchase->GetRecNum();
    purchase->Destroy();
    return recNum;
}

void AddReceivedOrders(int count) {
    TransTag order, receipt;
    TransTag* read = &order;
    // The order has to be read back before the receipt is recorded, for the receipt links to the
    // record number of the order's line.
    TransTag::ReadTrans(Record<CPurchaseOrder>(1), &read);
    read = &receipt;
    TransTag::ReadTrans(Record<CItemReceipt>(1, order.GetTarget(1)->GetRecNum()), &read);
    // The originals are one pair already, so 10,000 takes 9,999 copies of each. Orders are copied
    // first, because each copied receipt must point to a copied order's line and not to the
    // original's; lines without a link keep 0.
    const Copies orders = CopyTransaction(order, count - 1);
    CopyTransaction(receipt, count - 1,
                    {{"linkedLine", "iif(original.linkedLine > 0, " + orders.Line(1) + ", 0)"}});
    CountBooksAnew();
}

double TimeOpening() {
    g_user.Open("purchord");
    const double time = MedianTime(
        kRuns, [](int) { g_user.Close(), Paint(); }, [](int) { g_user.Open("purchord"), Paint(); });
    g_user.Close();
    return time;
}

double TimeListing() {
    g_user.Open("itemreceipt");
    g_user.Type("Vendor", Vendor().GetName());
    while (!g_user.Message().starts_with("Open")) g_user.Answer("OK");
    // This answer brings up the list of orders, so the first run below has one to cancel.
    g_user.Answer("Yes");
    const double time = MedianTime(
        kRuns, [](int) { g_user.Click("Cancel"), Paint(); }, [](int) { g_user.Click("Select PO"), Paint(); });
    g_user.Click("Cancel");
    g_user.Click("Revert");
    g_user.Close();
    return time;
}

double TimeTyping(TViewType view, uint32_t recNum, const char* column) {
    ScriptThread::Step([=] { GetFormsLibrary().EditTransaction(recNum, view); });
    // The lines were recorded with a quantity of 1 and the typed value alternates between 3 and 2,
    // so each run is a real change, halfway down the 1,000 lines.
    const double time = MedianTime(kRuns, [=](int run) {
        g_user.Cell(500, column, run % 2 ? "2" : "3");
        Paint();
    });
    g_user.Click("Revert");
    g_user.Close();
    return time;
}

bool Measure() {
    ScriptThread::Step([] {
        for (int n = 0; n < 10; ++n) Record<CPurchaseOrder>(1);
    });
    // Has to be timed before the received orders are added, as it is the base of the ratio.
    const double alone = TimeListing();
    ScriptThread::Step([] { AddReceivedOrders(10'000); });
    const double beside = TimeListing();
    // The medians are in microseconds, hence the division by 1000.
    std::printf("the list of orders opens in %.1f ms and %.1f ms\n", alone / 1000, beside / 1000);
    bool isFast = Report("10 open orders beside 10,000 received, times", beside / alone, 1.5);
    isFast &= Report("opening the order window, frames", TimeOpening() / kFrame, 2);
    const uint32_t order = ScriptThread::StepFor([] { return Record<CPurchaseOrder>(1000); });
    isFast &= Report("one of an order's 1,000 lines, frames",
                     TimeTyping(TVIEW_PURCHORD, order, "Quantity") / kFrame, 1);
    const uint32_t bill = ScriptThread::StepFor([] { return Record<CBill>(1000); });
    // Measured before isFast is looked at, so that an earlier failure does not skip it.
    return Report("one of a bill's 1,000 lines, frames", TimeTyping(TVIEW_BILL, bill, "Qty") / kFrame, 1) &&
           isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure, true);
}
