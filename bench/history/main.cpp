// What the history panel costs the person who works beside it, in the sample company:
//
//   opening an invoice; typing a line           at most 1.1 times what they take with the panel hidden
//   rendering a section                         at most one frame of a screen that shows 60 a second
//   for a customer with 100,000 transactions    at most 1.5 times what one with 100 takes
//   1,000 saves beside it                       at most 1.1 times what they take with the panel hidden
//
// Runs with and without take turns, so that a busy machine slows both alike.

#include "bench/support/desk.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/billing/newinvoice.h"
#include "src/framework/idleprocessing.h"
#include "src/framework/transactionform.h"
#include "src/history/namehistorysubform.h"

namespace {

using Times = std::vector<double>;
constexpr const char* kCustomer = "Cooper Interiors";

double Median(Times times) {
    std::ranges::sort(times);
    return times[times.size() / 2];
}

template <class Work>
double TimeOf(Work work) {
    return MedianTime(1, [&](int) { work(); });
}

NameHistorySubform& Panel() {
    return *static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow()))->GetNameHistorySubform();
}

void ShowPanel(bool isShown) {
    ScriptThread::Step([=] { Panel().ShowOrHideForm(isShown); });
    Paint();
}

void OpenInvoice() {
    g_user.Open("invoice");
    Paint();
}

void Discard() {
    g_user.Close();
    if (!g_user.Message().empty()) g_user.Answer("No");
    Paint();
}

// `time` is told whether the panel is wanted.
template <class Time>
bool ReportTurns(const char* what, int turns, Time time) {
    Times with, without;
    for (int turn = 0; turn < turns; ++turn) {
        with.push_back(time(true));
        without.push_back(time(false));
    }
    return Report(what, Median(with), Median(without), 1.1);
}

uint32_t SaveInvoice(const CName& customer) {
    const OwnedInvoice invoice = NewInvoice();
    invoice->SetName(customer);
    CTarget* line = nullptr;
    invoice->AddTarget(&line);
    static_cast<CItemTarget*>(line)->SetItem(CItem(GetItemListPtr()->FindByName("Fitting")));
    if (SaveWithNextNumber(*invoice) != kOk) std::exit(1);
    return invoice->GetRecNum();
}

double TimeOpening(bool isShown) {
    ShowPanel(isShown);
    Discard();
    return TimeOf(&OpenInvoice);
}

double TimeTyping(bool isShown) {
    constexpr int kLines = 5;
    TimeOpening(isShown);
    g_user.Type("Customer:Job", kCustomer);
    Paint();
    return MedianTime(kLines, [](int line) {
        g_user.Cell(line + 1, "Item", "Fitting");
        Paint();
    });
}

// A tenth of the run, beside a panel that has said all.
double TimeSaving(bool isShown) {
    constexpr int kSaves = 100;
    ShowPanel(isShown);
    g_user.Window();
    return TimeOf([] {
        ScriptThread::Step([] {
            const CName customer(GetNameListPtr()->FindByName(kCustomer));
            for (int n = 0; n < kSaves; ++n) SaveInvoice(customer);
        });
        Paint();
    });
}

// With that many invoices over ten years, all of them open.
void AddCustomer(const char* text, int64_t invoices) {
    ScriptThread::Step([=] {
        CName customer;
        customer.SetName(text);
        customer.SetType(KxEnumerations::kNameCustomer);
        customer.Save();
        const std::string day = DayOf(invoices);
        Copy(SaveInvoice(customer), invoices - 1, {{"date", day}, {"dueDate", day}});
        CountBooksAnew();
    });
}

// Of each unit of the panel's idle work, in their order.
Times TimeSections(const char* customer) {
    constexpr int kRuns = 101;
    TimeOpening(true);
    g_user.Type("Customer:Job", customer);
    g_user.Window();
    std::vector<Times> sections;
    ScriptThread::Step([&] {
        for (int run = 0; run < kRuns; ++run) {
            Panel().SetTransactionChange();
            for (size_t n = 0; TabrixOnIdleProcessing* section = GetFirstIdleWorkerWithWork(); ++n) {
                if (n == sections.size()) sections.emplace_back();
                sections[n].push_back(TimeOf([=] { section->DoIdleWork(); }));
            }
        }
    });
    Times medians;
    for (const Times& times : sections) medians.push_back(Median(times));
    return medians;
}

bool ReportSections() {
    AddCustomer("Few", 100);
    AddCustomer("Many", 100'000);
    const Times few = TimeSections("Few"), many = TimeSections("Many");
    if (few.empty() || few.size() != many.size()) return false;
    double worst = 0;
    for (size_t n = 0; n < few.size(); ++n) worst = std::max(worst, many[n] / few[n]);
    const bool isFast = Report("the slowest section, frames", std::ranges::max(many), kFrame, 1);
    return Report("the worst section for 100,000 transactions, times 100", worst, 1.5) && isFast;
}

bool Measure() {
    SetOneTimeMessageAsked(kTipAboutEstimates);
    OpenInvoice();
    bool isFast = ReportTurns("opening an invoice, times without", 31, &TimeOpening);
    isFast &= ReportTurns("typing a line, times without", 11, &TimeTyping);
    isFast &= ReportTurns("1,000 saves by the hundred, times without", 10, &TimeSaving);
    isFast &= ReportSections();
    Discard();
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure, true);
}
