// What a person waits for at receipts, credit memos and sales orders, in frames of a screen that shows 60 a
// second:
//
//   opening each window                                              at most 2
//   choosing a customer among 100,000 orders, against 1,000          at most 1.5 times as long
//   ticking a line for an invoice, of an order of 1,000              at most 1

#include "bench/support/bulk.h"
#include "bench/support/desk.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/sales/salesorder2invoice.h"

namespace {

constexpr int kRuns = 31, kLines = 1000;

OwnedTransaction StoreOrder(const char* customer, int lines) {
    OwnedTransaction order(CSalesOrderStatus::OpenTransaction(0, TVIEW_SALESORDER));
    order->SetName(CName(GetNameListPtr()->FindByName(customer)));
    {
        const LinesEdit edit(order.get());
        for (CTarget* added = nullptr; lines-- > 0 && SUCCEEDED(order->AddTarget(&added));) {
            static_cast<CItemTarget*>(added)->SetItem(CItem(GetItemListPtr()->FindByName("Desk Lamp")));
            static_cast<CItemTarget*>(added)->SetQuantity(BalNegate(BalType_ONE_QUANTITY));
        }
    }
    if (FAILED(order->SaveKeepEditing(true))) std::exit(1);
    return order;
}

double TimeOpening(const char* command) {
    g_user.Open(command);
    const double time = MedianTime(
        kRuns, [](int) { g_user.Close(), Paint(); }, [command](int) { g_user.Open(command), Paint(); });
    g_user.Close();
    return time;
}

// They are other customers' orders, and all of them are open.
double TimeChoosing(int64_t moreOrders) {
    CopyTransaction(*StoreOrder("Ada Harper", 1)->GetTEditHandle()->t, moreOrders,
                    {{"date", DayOf(moreOrders)}});
    CountBooksAnew();
    g_user.Open("invoice");
    const double time = MedianTime(4 * kRuns, [](int run) {
        g_user.Type("Customer:Job", run % 2 ? "Cooper Interiors" : "Kern Lighting");
        Paint();
    });
    g_user.Click("Revert");
    g_user.Close();
    return time;
}

// The window is modal, so the clock runs inside it.
double TimeTicking() {
    double time = 0;
    const OwnedTransaction order = StoreOrder("Northside School", kLines);
    MessageLoop::RunPending();
    MessageLoop::Post([&time] {
        time = MedianTime(kRuns, [](int run) { g_user.ClickCell(kLines - run % 4, "Take"), Paint(); });
        g_user.Click("Cancel");
    });
    SalesOrder2InvoiceCreate(static_cast<CSalesOrder*>(order.get()), nullptr, true, nullptr, false);
    if (time == 0) Unattended::GiveUp("the lines were not offered");
    return time;
}

}  // namespace

int main() {
    const Desk desk;
    if (!Desk::OpenSample()) return 1;
    bool isQuick = Report("opening a sales receipt, frames", TimeOpening("cashsale"), kFrame, 2);
    isQuick &= Report("opening a credit memo, frames", TimeOpening("creditmemo"), kFrame, 2);
    isQuick &= Report("opening a sales order, frames", TimeOpening("salesorder"), kFrame, 2);
    isQuick &= Report("ticking one of 1,000 lines, frames", TimeTicking(), kFrame, 1);
    const double amongFew = TimeChoosing(1'000);
    isQuick &= Report("choosing a customer, times", TimeChoosing(99'000), amongFew, 1.5);
    return isQuick ? 0 : 1;
}
