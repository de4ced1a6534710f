// What a person waits for at an invoice of the sample company, in frames of a screen that shows 60 a second:
//
//   opening the window, ready to type          at most 2
//   an item typed, until its total is painted  at most 1
//   Save & Close, until the window has gone    at most 1
//
// They count for an optimised build on a quiet machine. What a save costs against its bare rows, bench/stock
// tells.

#include <cstdio>
#include <fstream>
#include <string>

#include "bench/support/desk.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/onetimemessages.h"

namespace {

constexpr int kRuns = 31, kSaves = 9, kLines = 20;
constexpr const char* kItems[] = {"Desk Lamp", "Bulb", "Fitting", "Workshop Lamp"};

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

std::string Machine() {
    std::ifstream facts("/proc/cpuinfo");
    for (std::string line; std::getline(facts, line);) {
        if (line.starts_with("model name")) return line.substr(line.find(':') + 2);
    }
    return "unknown machine";
}

bool Measure() {
    SetOneTimeMessageAsked(kTipAboutEstimates);
    StockPrefs().SetWarnZeroQOH(false);  // more is sold here than the sample has
    std::printf("%s\n", Machine().c_str());
    bool isQuick = Report("opening an invoice, frames", TimeOpening(), kFrame, 2);
    isQuick &= Report("typing an item, frames", TimeTyping(), kFrame, 1);
    isQuick &= Report("saving 20 lines, frames", TimeSaving(), kFrame, 1);
    return isQuick;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure, true);
}
