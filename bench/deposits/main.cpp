// What a person waits for on the way to the bank, through the real windows:
//
//   a tick among 5,000 unreconciled lines                       at most 2 times one among 50
//   Mark All on 5,000                                           at most 12 times 500
//   Payments to Deposit, 20 waiting behind 100,000 deposited    at most 1.5 times the 20 alone

#include "bench/support/bulk.h"
#include "bench/support/desk.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"

using namespace KxEnumerations;

namespace {

// TimeReconciling passes the run on as the row to click, so kRuns must stay within the shortest
// list, which has 50 lines.
constexpr int kRuns = 31, kFewRuns = 7;

// A button by its id: looking for its words would read all rows.
void Click(int16_t button) {
    // The click runs inside a step and the painting follows it, so a time taken around this call
    // includes showing the result.
    ScriptThread::Step([button] { FormWinObjClick(FrontFormWindow(), button); });
    Paint();
}

CAccnt MakeBank(const std::string& name) {
    CAccnt account;
    account.SetName(name.c_str());
    account.SetType(kAccntBank);
    if (!account.Save()) std::exit(1);
    return account;
}

// That many transactions that move a dollar to the account of their first line.
Copies Move(TViewType view, const CAccnt& to, const CAccnt& from, int64_t count) {
    TransTag trans;
    trans.InsertTargs(1, 1);
    trans.GetMaster()->SetView(view);
    trans.GetMaster()->SetDate(GetSystemDate());
    trans.GetTarget(0)->SetAccnt(to);
    trans.GetTarget(0)->SetAllAmounts(BalType_ONE_DOLLAR);
    trans.GetTarget(1)->SetAccnt(from);
    trans.GetTarget(1)->SetAllAmounts(-BalType_ONE_DOLLAR);
    if (!trans.Record(nullptr)) std::exit(1);
    const Copies copies = CopyTransaction(trans, count, {{"date", DayOf(count)}});
    trans.Delete(nullptr);
    return copies;
}

struct Times {
    double tick, markAll;
};

// Each size gets a bank of its own, named after it, so the window lists only the lines made here.
Times TimeReconciling(int lines) {
    constexpr int16_t kDeposits = 4110, kMarkAll = 4141, kUnmarkAll = 4142;
    const std::string name = "Bank of " + std::to_string(lines);
    ScriptThread::Step([&] {
        Move(TVIEW_DEPOSIT, MakeBank(name),
             CAccnt(kSpecialUncategorisedIncome, kMakeMissing, 0, kFeatureOrdinary), lines);
        CountBooksAnew();
    });
    g_user.Open("reconcile");
    g_user.Type("Account", name);
    g_user.Type("Ending Balance", "1");
    g_user.Click("Continue");
    // Every run ticks another row, so no run takes back the tick of an earlier one.
    const double tick = MedianTime(kRuns, [](int run) {
        ScriptThread::Step(
            [run] { Input::ClickRow(FormWinGetObjHandle(FrontFormWindow(), kDeposits), run); });
        Paint();
    });
    // Unmarking comes first in each run and is not timed. Without it, Mark All would find
    // everything marked already from the second run on.
    const double markAll = MedianTime(
        kFewRuns, [](int) { Click(kUnmarkAll); }, [](int) { Click(kMarkAll); });
    // Each line is worth one dollar, so 5,000 marked lines must clear 5,000.00. Any other sum
    // means the clicks missed, and the times would be worthless.
    if (String2Bal(g_user.Field("Cleared Balance").c_str()) != BalCreate(kBalPositive, uint64_t(lines), 0))
        std::exit(1);
    Click(kObjCancel);
    return {tick, markAll};
}

double TimePayments() {
    g_user.Open("deposit");
    // Each run, even the first, starts by cancelling the list of payments, so this counts on the
    // deposit window opening with that list in front.
    const double time = MedianTime(
        kRuns, [](int) { Click(kObjCancel); }, [](int) { g_user.Click("Payments"), Paint(); });
    Click(kObjCancel);
    g_user.Close();
    return time;
}

bool ReportBoth(const char* what, double small, double large, double limit) {
    std::printf("%-22s %7.1f ms, large %7.1f ms: %5.2f times (at most %g)\n", what, small / 1000,
                large / 1000, large / small, limit);
    return large <= limit * small;
}

bool Measure() {
    constexpr int64_t kWaiting = 20, kDeposited = 100'000;
    const CAccnt waiting(kSpecialUndepositedFunds, kMakeMissing, 0, kFeatureOrdinary),
        bank = MakeBank("Checking");
    const CAccnt income(kSpecialUncategorisedIncome, kMakeMissing, 0, kFeatureOrdinary);
    ScriptThread::Step([&] { Move(TVIEW_CASHSALE, waiting, income, kWaiting), CountBooksAnew(); });
    // Must be timed before the 100,000 deposited payments exist; the last line times the same 20
    // again with them present.
    const double alone = TimePayments();
    const Times few = TimeReconciling(50), some = TimeReconciling(500), many = TimeReconciling(5000);
    ScriptThread::Step([&] {
        const Copies payments = Move(TVIEW_CASHSALE, waiting, income, kDeposited);
        ApplyInFull(Move(TVIEW_DEPOSIT, bank, waiting, kDeposited), 1, payments, 0, kLinkDeposit);
        CountBooksAnew();
    });
    // `&=` and the call placed before `&&` keep all three reports printing, even after one has
    // failed.
    bool isFast = ReportBoth("a tick", few.tick, many.tick, 2);
    isFast &= ReportBoth("Mark All", some.markAll, many.markAll, 12);
    return ReportBoth("Payments to Deposit", alone, TimePayments(), 1.5) && isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure);
}
