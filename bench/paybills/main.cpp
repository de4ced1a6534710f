// What a person waits for in Pay Bills, through the real window:
//
//   opening it, and Select All Bills, on 10,000 bills   at most 12 times what 1,000 take
//   opening it beside 100,000 paid bills                at most 1.5 times
//   a tick among 10,000                                 at most one frame of a screen that shows 60 a second
//   paying 1,000 vendors                                at most 12 times what 100 take

#include "bench/support/bulk.h"
#include "bench/support/desk.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "tests/paybills/owing.h"

namespace {

void OpenWindow() {
    g_user.Open("paybills");
    Paint();
}

void AddOpenBills(int count) {
    ScriptThread::Step([count] {
        Copy(Owe("Vendor 0", "10"), count - 1);
        CountBooksAnew();
    });
}

void AddPaidBills(int count) {
    ScriptThread::Step([count] {
        Sql payment("SELECT min(id) FROM master WHERE view = ?");
        payment.With(TVIEW_BILLCHECK).Next();
        const uint32_t first = uint32_t(std::stoul(payment.Text(0)));
        while (payment.Next()) {
        }
        ApplyInFull(Copy(first, count), 1, Copy(Owe("Vendor 0", "10"), count), 0, kLinkBillCheck);
        CountBooksAnew();
    });
}

double TimePaying(int vendors) {
    ScriptThread::Step([vendors] {
        for (int n = 0; n < vendors; ++n) Owe("Vendor " + std::to_string(n), "10");
    });
    OpenWindow();
    g_user.Type("Account", "Checking");
    Click("Select All Bills");
    const double time = MedianTime(1, [](int) { Click("Pay Selected Bills"); });
    Click("Done");
    return time;
}

// The window stays open.
double TimeOpening() {
    OpenWindow();
    return MedianTime(
        3, [](int) { Click("Cancel"); }, [](int) { OpenWindow(); });
}

double TimeSelecting() {
    const double time = MedianTime(1, [](int) { Click("Select All Bills"); });
    Click("Clear Selections");
    return time;
}

bool Measure() {
    AccountNamed("Checking", KxEnumerations::kAccntBank);
    PurchasePrefs().SetBillCheckToPrint(true);
    const double payingFew = TimePaying(100);
    bool isFast = Report("paying 1,000 vendors, times 100", TimePaying(1000), payingFew, 12);

    AddOpenBills(1000);
    const double openingFew = TimeOpening(), selectingFew = TimeSelecting();
    Click("Cancel");
    AddOpenBills(9000);
    const double opening = TimeOpening();
    isFast &= Report("opening on 10,000 bills, times 1,000", opening, openingFew, 12);
    isFast &= Report("selecting 10,000 bills, times 1,000", TimeSelecting(), selectingFew, 12);
    const double tick = MedianTime(16, [](int run) {
        g_user.Cell(5, "Pay", run % 2 ? "No" : "Yes");
        Paint();
    });
    isFast &= Report("a tick among 10,000, frames", tick, kFrame, 1);
    Click("Cancel");

    AddPaidBills(100'000);
    isFast &= Report("opening beside 100,000 paid bills, times without", TimeOpening(), opening, 1.5);
    Click("Cancel");
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure);
}
