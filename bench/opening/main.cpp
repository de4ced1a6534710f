// Every window in the large company, until it is painted: all that the menu bar opens, and a stored
// transaction of each kind.
//
//   opening it    under 2 frames of a screen that shows 60 a second
//
// Beside that stand its first opening, and what it takes in a company of a thousandth of the size. The
// arguments are the scale, and a part of the name of the only windows to open.

#include "bench/opening/storedones.h"
#include "bench/support/desk.h"
#include "bench/support/largecompany.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/menus.h"

namespace {

constexpr int kRuns = 5;
constexpr double kMostFrames = 2;

// They open no window of the company.
constexpr std::string_view kLeftOut[] = {"kxw:new_company", "kxw:open_company", "kxw:close_company",
                                         "kxw:exit"};

struct Opener {
    std::string name;
    std::function<void()> open;
    std::function<void()> prepare = [] {};
};

struct Times {
    std::string name;
    double first = 0, again = 0;
    std::string message;  // that came with the window, or in its place
};

std::vector<Opener> OpenersOfMenus() {
    std::vector<Opener> openers;
    PrepareMenu(nullptr);
    for (HMENU menu : GetMenuBar()) {
        for (const MenuLine& line : menu->lines) {
            const std::string command = line.command.c_str();
            if (command.empty() || std::ranges::count(kLeftOut, command)) continue;
            openers.push_back({command, [command] { g_user.Open(command); }});
        }
    }
    return openers;
}

Opener OpenerOfStored(const StoredOne& kind) {
    const uint32_t recNum = FindOrEnter(kind);
    return {std::string("a stored ") + kind.name, [recNum, view = kind.view] {
                ScriptThread::Step([=] { GetFormsLibrary().EditTransaction(recNum, view); });
                if (!FrontFormWindow()) throw User::Error("it has not opened: " + g_user.Message());
            }};
}

Opener OpenerOfReconciling() {
    return {"reconciling Checking", [] { g_user.Click("Continue"); },
            [] {
                g_user.Open("reconcile");
                g_user.Type("Account", "Checking");
                g_user.Type("Ending Balance", "1.00");
            }};
}

Times TimeOpening(const Opener& opener) {
    Times times{.name = opener.name, .message = {}};
    auto prepare = [&](int) {
        if (FrontMessageBox()) times.message = g_user.Message();
        PutAllAway();
        opener.prepare();
        Paint();
    };
    auto open = [&](int) {
        opener.open();
        Paint();
    };
    times.first = MedianTime(1, prepare, open);
    times.again = MedianTime(kRuns, prepare, open);
    PutAllAway();
    return times;
}

void UseCurrenciesAndTax(bool areUsed) {
    PrefGetPrefHandle()->SetUseMultiCurrency(areUsed);
    PrefGetPrefHandle()->SetSalesTaxEnabled(areUsed);
}

std::vector<Times> Measure(double scale, const std::string& only) {
    const LargeCompany company(scale);
    std::vector<Times> all;
    Unattended::Run([&] {
        ScriptThread::Step(&SwitchEverythingOn);
        auto time = [&](const std::vector<Opener>& openers) {
            for (const Opener& opener : openers) {
                // Batch invoices want one currency, and a common tax item where tax is charged.
                UseCurrenciesAndTax(opener.name != "kxw:batchinvoice");
                if (opener.name.find(only) != std::string::npos) all.push_back(TimeOpening(opener));
            }
        };
        time(OpenersOfMenus());
        time({OpenerOfReconciling()});
        UseCurrenciesAndTax(false);  // while typing, for they rename columns
        std::vector<Opener> stored;
        for (const StoredOne& kind : kStoredOnes) stored.push_back(OpenerOfStored(kind));
        time(stored);
    });
    return all;
}

}  // namespace

int main(int argc, char** argv) {
    const Desk desk;
    const std::string only = argc > 2 ? argv[2] : "";
    const std::vector<Times> small = Measure(0.001, only),
                             large = Measure(LargeCompany::ScaleOf(argc, argv), only);
    std::printf("%-44s %6s %6s %6s\n", "frames, at most 2", "large", "first", "small");
    bool areQuick = true;
    for (size_t n = 0; n < large.size(); ++n) {
        const bool isQuick = large[n].again < kMostFrames * kFrame;
        std::printf("%-44.44s %6.2f %6.2f %6.2f%s  %.50s\n", large[n].name.c_str(), large[n].again / kFrame,
                    large[n].first / kFrame, small[n].again / kFrame, MarkOfMiss(isQuick),
                    large[n].message.c_str());
        areQuick &= isQuick;
    }
    return areQuick ? 0 : 1;
}
