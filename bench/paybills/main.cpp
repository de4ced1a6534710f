// What a person waits for in Pay Bills, through the real window:
//
//   opening it, and Select All Bills, on 10,000 bills   at most 12 times what 1,000 take
//   opening it beside 100,000 paid bills                at most 1.5 times
//   a tick among 10,000                                 at most one frame of a screen that shows 60 a second
//   paying 1,000 vendors                                at most 12 times what 100 take

#include <stdlib.h>
#include <unistd.h>

#include <QApplication>
#include <filesystem>

#include "bench/support/bulk.h"
#include "bench/support/median.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/screen/screenengine/user.h"
#include "tests/paybills/owing.h"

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
    g_user.Open("paybills");
    Paint();
}

Copies Copy(uint32_t recNum, int64_t count) {
    TransTag stored;
    TransTag* read = &stored;
    TransTag::ReadTrans(recNum, &read);
    return CopyTransaction(stored, count);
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

bool Report(const char* what, double time, double base, double limit) {
    std::printf("%-48s %8.1f ms  %6.2f (at most %.1f)\n", what, time / 1000, time / base, limit);
    std::fflush(stdout);
    return time / base <= limit;
}

bool Measure() {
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
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("bench-paybills-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    Desktop::Start();
    StartApplication();
    if (CreateCompany((folder / "company.brennick").c_str()) != CompanyOpenResult::kOpened) return 1;
    AccountNamed("Checking", KxEnumerations::kAccntBank);
    PrefGetPrefHandle()->SetBillCheckToPrint(true);
    bool isFast = false;
    ScriptThread::Run([&] { isFast = Measure(); });
    EndApplication();
    Desktop::Stop();
    std::filesystem::remove_all(folder);
    return isFast ? 0 : 1;
}
