// What a person waits for when printing checks, through the real windows:
//
//   opening on 1,000 waiting checks, all ticked   at most 12 times what 100 take
//   the same beside 100,000 printed ones          at most 1.5 times
//   a tick among 1,000                            at most one frame of a screen that shows 60 a second
//   printing 500 checks                           at most 12 times what 50 take

#include "bench/support/desk.h"
#include "tests/printing/waitingchecks.h"

namespace {

void OpenWindow() {
    g_user.Open("select_checks_toprint");
    Paint();
}

// The first of them waits in any case.
void AddChecks(int count, const BulkColumns& columns = {}) {
    ScriptThread::Step([&] {
        Copy(WaitingCheck("Ash"), count - 1, columns);
        CountBooksAnew();
    });
}

double TimePrinting(int checks) {
    AddChecks(checks);
    OpenWindow();
    const double time = MedianTime(1, [](int) { Click("OK"); });
    Click("OK");
    return time;
}

// The window stays open.
double TimeOpening() {
    OpenWindow();
    return MedianTime(
        3, [](int) { Click("Cancel"); }, [](int) { OpenWindow(); });
}

bool Measure() {
    AccountNamed("Checking", KxEnumerations::kAccntBank);
    TimePrinting(1);  // loads the fonts
    const double printingFew = TimePrinting(50);
    bool isFast = Report("printing 500 checks, times 50", TimePrinting(500), printingFew, 12);

    AddChecks(100);
    const double openingFew = TimeOpening();
    Click("Cancel");
    AddChecks(900);
    const double opening = TimeOpening();
    isFast &= Report("opening on 1,000 checks, times 100", opening, openingFew, 12);
    isFast &= Report("a tick among 1,000, frames", MedianTime(16, [](int) { Click("5"); }), kFrame, 1);
    Click("Cancel");

    AddChecks(100'000, {{"toBePrinted", "0"}});
    isFast &= Report("opening beside 100,000 printed, times without", TimeOpening(), opening, 1.5);
    Click("Cancel");
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure);
}
