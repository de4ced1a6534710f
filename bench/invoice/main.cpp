// What a person waits for at an invoice of the sample company, in frames of a screen that shows 60 a second:
//
//   opening the window, ready to type          at most 2
//   an item typed, until its total is painted  at most 1
//   Save & Close, until the window has gone    at most 1
//
// They count for an optimised build on a quiet machine. What a save costs against its bare rows, bench/stock
// tells.

#include <stdlib.h>
#include <unistd.h>

#include <QApplication>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "bench/support/median.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/messageloop.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/samplecompany.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/user.h"

namespace {

constexpr double kFrame = 1e6 / 60;  // microseconds
constexpr int kRuns = 31, kSaves = 9, kLines = 20;
constexpr const char* kItems[] = {"Desk Lamp", "Bulb", "Fitting", "Workshop Lamp"};

User g_user;

// Until the screen shows what the last action did.
void Paint() {
    MessageLoop::RunPending();
    static_cast<DesktopView&>(GetEngineView()).Wait(0);
    QCoreApplication::processEvents();
}

void OpenInvoice() {
    g_user.Open("invoice");
    Paint();
}

void TypeItem(int line) {
    g_user.Cell(line, "Item", kItems[line % std::size(kItems)]);
    Paint();
}

void CloseInvoice() {
    g_user.Close();
    Paint();
    if (FrontFormWindow()) std::exit(1);
}

double TimeOpening() {
    const double first = MedianTime(1, [](int) { OpenInvoice(); });
    std::printf("the first time         %5.2f frames\n", first / kFrame);
    return MedianTime(
        kRuns, [](int) { CloseInvoice(); }, [](int) { OpenInvoice(); });
}

double TimeTyping() {
    g_user.Type("Customer:Job", "Kern Lighting:Showroom");
    return MedianTime(kLines, [](int run) { TypeItem(run + 1); });
}

double TimeSaving() {
    return MedianTime(
        kSaves,
        [](int) {
            if (!FrontFormWindow()) OpenInvoice();
            g_user.Type("Customer:Job", "Kern Lighting:Showroom");
            for (int line = 1; line <= kLines; ++line) TypeItem(line);
        },
        [](int) {
            g_user.Click("Save & Close");
            Paint();
        });
}

bool Told(const char* what, double value, const char* unit, double limit) {
    std::printf("%-22s %5.2f %s (at most %g)\n", what, value, unit, limit);
    return value <= limit;
}

std::string Machine() {
    std::ifstream facts("/proc/cpuinfo");
    for (std::string line; std::getline(facts, line);) {
        if (line.starts_with("model name")) return line.substr(line.find(':') + 2);
    }
    return "unknown machine";
}

}  // namespace

int main() {
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    char folder[] = "/tmp/bench-invoice-XXXXXX";
    setenv("XDG_CONFIG_HOME", mkdtemp(folder), 1);
    Desktop::Start();
    StartApplication();
    SetOneTimeMessageAsked(kTipAboutEstimates);
    const std::string company = std::string(folder) + "/company.brennick";
    if (MakeSampleCompany(company.c_str()) != CompanyOpenResult::kOpened) return 1;
    PrefGetPrefHandle()->SetWarnZeroQOH(false);  // more is sold here than the sample has

    std::printf("%s\n", Machine().c_str());
    bool isQuick = Told("opening an invoice", TimeOpening() / kFrame, "frames", 2);
    isQuick &= Told("typing an item", TimeTyping() / kFrame, "frames", 1);
    isQuick &= Told("saving 20 lines", TimeSaving() / kFrame, "frames", 1);
    EndApplication();
    Desktop::Stop();
    std::filesystem::remove_all(folder);
    return isQuick ? 0 : 1;
}
