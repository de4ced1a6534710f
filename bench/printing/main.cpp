// What a person waits for when printing checks, through the real windows:
//
//   opening on 1,000 waiting checks, all ticked   at most 12 times what 100 take
//   the same beside 100,000 printed ones          at most 1.5 times
//   a tick among 1,000                            at most one frame of a screen that shows 60 a second
//   printing 500 checks                           at most 12 times what 50 take

#include <stdlib.h>
#include <unistd.h>

#include <QApplication>
#include <filesystem>

#include "bench/support/bulk.h"
#include "bench/support/median.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/screen/screenengine/user.h"
#include "tests/printing/waitingchecks.h"

namespace {

constexpr double kFrame = 1e6 / 60;  // microseconds

User g_user;

// Until the screen shows what the last action did.
void Paint() {
    ScriptThread::Step([] {
        static_cast<DesktopView&>(GetEngineView()).Wait(0);
        QCoreApplication::processEvents();
    });
}
void Click(const char* what) {
    g_user.Click(what);
    Paint();
}
void OpenWindow() {
    g_user.Open("select_checks_toprint");
    Paint();
}

// The first of them waits in any case.
void AddChecks(int count, const BulkColumns& columns = {}) {
    ScriptThread::Step([&] {
        TransTag stored;
        TransTag* read = &stored;
        TransTag::ReadTrans(WaitingCheck("Ash"), &read);
        CopyTransaction(stored, count - 1, columns);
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

bool Report(const char* what, double time, double base, double limit) {
    std::printf("%-48s %8.1f ms  %6.2f (at most %.1f)\n", what, time / 1000, time / base, limit);
    std::fflush(stdout);
    return time / base <= limit;
}

bool Measure() {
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
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("bench-printing-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    Desktop::Start();
    StartApplication();
    if (CreateCompany((folder / "company.brennick").c_str()) != CompanyOpenResult::kOpened) return 1;
    AccountNamed("Checking", KxEnumerations::kAccntBank);
    bool isFast = false;
    ScriptThread::Run([&] { isFast = Measure(); });
    EndApplication();
    Desktop::Stop();
    std::filesystem::remove_all(folder);
    return isFast ? 0 : 1;
}
