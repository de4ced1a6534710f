// What a person waits for in Receive Payments, through the real window:
//
//   choosing a customer with 20 open invoices beside 10,000 paid ones   at most 1.5 times the 20 alone
//   Auto Apply over 1,000 rows                                          at most 12 times what 100 take
//   a tick among 1,000                                                  at most one frame of 60 a second

#include "bench/support/desk.h"
#include "host/books/settingsstore/salesprefs.h"
#include "tests/payments/charging.h"

namespace {

// Gives several customers open and paid invoices, then times choosing a customer, applying a
// payment and ticking a row, all in one window that stays open. Measure opens that window first,
// because AddPaidInvoices and the timing functions type straight into it. The books are changed in
// ScriptThread steps, while window actions are made outside them. One invoice per customer is
// charged and the others are copied from it.
uint32_t AddOpenInvoices(const char* customer, int count) {
    uint32_t first = 0;
    ScriptThread::Step([&] {
        first = Charge(customer, "10");
        Copy(first, count - 1);
        CountBooksAnew();
    });
    return first;
}

void AddPaidInvoices(const char* customer, int count) {
    const uint32_t invoice = AddOpenInvoices(customer, 1);
    g_user.Type("Received from", customer);
    g_user.Type("Payment amount", "10");
    // The customer has just this one new invoice when Measure calls, so the 10 settles it exactly.
    // The pair then serves as the pattern for the count - 1 copies below.
    Click("Auto Apply");
    Click("Save & New");
    ScriptThread::Step([&] {
        uint32_t payment = 0;
        Sql row("SELECT id FROM master WHERE view = ?");
        for (row.With(TVIEW_APPPAY); row.Next();) payment = uint32_t(row.Int(0));
        ApplyInFull(Copy(payment, count - 1), 1, Copy(invoice, count - 1), 0, kLinkPayment);
        CountBooksAnew();
    });
}

void Choose(const char* customer) {
    g_user.Type("Received from", customer);
    Paint();
}

double TimeChoosing(const char* customer) {
    // Going to another customer in between makes each timed choice a real change.
    return MedianTime(
        9, [](int) { Choose("Other"); }, [customer](int) { Choose(customer); });
}

double TimeApplying(const char* customer, const char* amount) {
    Choose(customer);
    g_user.Type("Payment amount", amount);
    Click("Auto Apply");
    // Auto Apply was clicked once above, so the first Un-Apply has something to undo.
    const double time = MedianTime(
        5, [](int) { Click("Un-Apply"); }, [](int) { Click("Auto Apply"); });
    Click("Un-Apply");
    return time;
}

bool Measure() {
    ScriptThread::Step([] { SalesPrefs().SetAutoApply(false); });
    g_user.Open("Receive Payments");
    AddPaidInvoices("Old", 10'000);
    for (const auto& [customer, count] :
         {std::pair{"Old", 20}, {"New", 20}, {"Other", 1}, {"Few", 100}, {"Many", 1000}})
        AddOpenInvoices(customer, count);
    bool isFast =
        Report("choosing beside 10,000 paid, times without", TimeChoosing("Old"), TimeChoosing("New"), 1.5);
    // The amounts cover all rows: 100 and 1,000 invoices of 10 each. Many comes last and stays
    // chosen for the ticks below.
    const double few = TimeApplying("Few", "1000");
    isFast &= Report("Auto Apply over 1,000, times 100", TimeApplying("Many", "10000"), few, 12);
    const double tick = MedianTime(16, [](int run) {
        g_user.Cell(5, "Paid", run % 2 ? "No" : "Yes");
        Paint();
    });
    isFast &= Report("a tick among 1,000, frames", tick, kFrame, 1);
    Click("Revert");
    if (!g_user.Message().empty()) g_user.Answer("Yes");
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure);
}
