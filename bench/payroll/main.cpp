// What a person waits for in payroll and online purchases, through the real windows:
//
//   opening a paycheck                      less than two frames of a screen that shows 60 a second
//   Pay Liabilities on 10,000 paychecks     at most twice what it takes on 100
//   listing 1,000 purchase requests         at most 12 times what 100 take

#include "bench/support/desk.h"
#include "host/services/requests/hostrequestmanager.h"
#include "src/edit/edittrans.h"
#include "tests/payroll/wages.h"

namespace {

double TimeOpening(const std::function<void()>& open) {
    const auto show = [&](int) { open(), Paint(); };
    show(0);
    const double time = MedianTime(
        7, [](int) { g_user.Close(), Paint(); }, show);
    g_user.Close();
    return time;
}

// Ten on each day before today, to a hundred people.
void AddPaychecks(int from, int to) {
    ScriptThread::Step([=] {
        WriteTransaction write;
        for (int n = from; n < to; ++n)
            PayAda(DateSub(GetSystemDate(), n / 10), ("Employee " + std::to_string(n % 100)).c_str());
        write.Commit();
    });
}

double TimePayLiabilities(const char* owedToRevenue) {
    g_user.Open("pay_liabilities");
    g_user.Type("Date", DateToString(GetSystemDate()).c_str());
    g_user.Expect("Amount", owedToRevenue);
    g_user.Close();
    if (!g_user.Message().empty()) g_user.Answer("No");
    return TimeOpening([] { g_user.Open("pay_liabilities"); });
}

double TimeListing(int requestsToAdd) {
    ScriptThread::Step([=] {
        WriteTransaction write;
        for (int n = 0; n < requestsToAdd; ++n)
            HostRequestManager("PurchaseSyncItem")
                .AddRequest(RequestXml(ChargeXml(std::to_string(n), "12.30")));
        write.Commit();
    });
    return TimeOpening([] { g_user.Open("record_purchases"); });
}

bool Measure() {
    const uint32_t first = ScriptThread::StepFor([] { return SetUpPayroll(), PayAda(); });
    AddPaychecks(1, 100);
    const double payingFew = TimePayLiabilities("68,000.00");
    AddPaychecks(100, 10'000);
    bool isFast = Report("Pay Liabilities on 10,000 paychecks, times 100", TimePayLiabilities("6,800,000.00"),
                         payingFew, 2);
    const double opening =
        TimeOpening([=] { ScriptThread::Step([=] { EditTrans(first, 0, TVIEW_PAYCHECK); }); });
    isFast &= Report("opening a paycheck, frames", opening, kFrame, 2);
    const double listingFew = TimeListing(100);
    isFast &= Report("listing 1,000 requests, times 100", TimeListing(900), listingFew, 12);
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure);
}
