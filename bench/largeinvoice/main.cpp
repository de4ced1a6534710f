// The invoice window in a company of ten years, against the same company at a thousandth and a tenth of its
// size:
//
//   the first invoice window                                  under 2 frames
//   saving an invoice to the customer with 10,000 payments    at most 1.5 times the small company's
//   opening an invoice of ten years ago                       at most twice the small company's
//   changing its quantity, with 100,000 later movements       at most 12 times that with 10,000

#include <cstdio>

#include "bench/support/largecompany.h"
#include "bench/support/median.h"
#include "bench/support/report.h"
#include "bench/support/storingalone.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/user.h"

namespace {

constexpr int kRuns = 9;

User g_user;

struct Times {
    double first, saving, opening, changing, sameIndexes, noIndexes;
};

void SaveAndClose() {
    g_user.Click("Save & Close");
    while (!g_user.Message().empty()) {
        const bool offersCredits = g_user.Message().find("credit") != std::string::npos;
        g_user.Answer(offersCredits ? "No" : "Yes");
    }
}

void TypeInvoice(int) {
    g_user.Open("invoice");
    g_user.Type("Customer:Job", "Customer 0");
    g_user.Cell(1, "Item", "Item 1");
    g_user.Cell(1, "Rate", "10.00");
    if (!g_user.Message().empty()) g_user.Answer("OK");  // the tip about price levels
}

uint32_t OneInvoice(const char* which) {
    Sql row(which);
    if (!row.With(TVIEW_INVOICE).Next()) std::exit(1);
    return uint32_t(row.Int(0));
}

Times Measure(double scale) {
    const LargeCompany company(scale);
    const uint32_t oldest = OneInvoice(
        "SELECT master FROM line WHERE +view = ? AND item = (SELECT id FROM item WHERE name = 'Lamp') ORDER "
        "BY date LIMIT 1");
    auto openOldest = [=](int) {
        ScriptThread::Step([=] { GetFormsLibrary().EditTransaction(oldest, TVIEW_INVOICE); });
    };
    Times times{};
    Unattended::Run([&] {
        times.first = MedianTime(1, [](int) { g_user.Open("invoice"); });
        times.saving = MedianTime(kRuns, &TypeInvoice, [](int) { SaveAndClose(); });
        openOldest(0);
        times.opening = MedianTime(
            kRuns, [](int) { g_user.Close(); }, openOldest);
        auto retype = [&](int run) {
            openOldest(run);
            g_user.Type("Template", "Invoice");  // those made in bulk name none
            g_user.Cell(1, "Quantity", run % 2 ? "1" : "2");
        };
        times.changing = MedianTime(3, retype, [](int) { SaveAndClose(); });
    });
    TransTag saved;
    TransTag* read = &saved;
    if (!TransTag::ReadTrans(OneInvoice("SELECT master FROM line WHERE +view = ? ORDER BY id DESC"), &read))
        std::exit(1);
    times.sameIndexes = TimeOfStoringAlone(200, saved);
    times.noIndexes = TimeOfStoringAlone(200, saved, Indexes::kNone);
    return times;
}

}  // namespace

int main(int argc, char** argv) {
    setenv("XDG_CONFIG_HOME", UserTemporaryFolder().c_str(), 1);
    StartApplication();
    SetOneTimeMessageAsked(kTipAboutEstimates);
    const double scale = LargeCompany::ScaleOf(argc, argv);
    const Times large = Measure(scale), tenth = Measure(scale / 10), small = Measure(0.001);
    bool isQuick = Report("the first window, in frames", large.first / kFrame, 2);
    isQuick &= Report("saving, large : small", large.saving / small.saving, 1.5);
    isQuick &= Report("opening the oldest, large : small", large.opening / small.opening, 2);
    isQuick &= Report("changing its quantity, large : a tenth", large.changing / tenth.changing, 12);
    std::printf(
        "Save & Close of one line takes %.1f ms: %.1f times its rows with the same indexes, %.1f without "
        "any\n",
        large.saving / 1000, large.saving / large.sameIndexes, large.saving / large.noIndexes);
    EndApplication();
    return isQuick ? 0 : 1;
}
