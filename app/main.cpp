// brennick: opens a company on the desktop, plays a script, or makes the sample company.

#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "app/companycommands.h"
#include "app/lastcompanies.h"
#include "app/playscript.h"
#include "host/books/hostservices/session.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/resources.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/samplecompany.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/waitcursor.h"

namespace {

using Words = std::vector<std::string>;

constexpr char kUsage[] =
    "brennick [FILE]                     opens the company on the desktop\n"
    "brennick play SCRIPT [COMPANY]      does what the script says; - reads it from standard input.\n"
    "                                    Without a company it plays on a new sample company.\n"
    "brennick sample FILE                makes the sample company\n"
    "brennick --help, --version          says this, or which version it is\n";

constexpr int kDone = 0, kFailed = 1, kWrongUse = 2;

// True when the company is open. The reason why not goes to the terminal, and on the desktop into a message
// too.
bool Succeeded(CompanyOpenResult result, const std::string& file, bool isOnDesktop) {
    if (result == CompanyOpenResult::kOpened) return true;
    std::fprintf(stderr, "%s: %s\n", file.c_str(), OpenResultText(result));
    if (isOnDesktop) TellWhyNotOpen(result, file);
    return false;
}

// The desktop is painted first, so that it stands on the screen while the company opens. `wait`
// lives until the return and so covers the whole opening.
CompanyOpenResult OpenVisibly(const char* file) {
    const WaitCursor wait;
    Desktop::Paint();
    return OpenCompany(file);
}

// Whatever fails on the way only clears isOpen, so that EndApplication and Desktop::Stop are
// reached on each path, in the reverse order of the start.
int OpenOnDesktop(const Words& words) {
    Desktop::Start();
    StartApplication();
    AddCompanyCommands();
    // Without a file this counts as open, and the desktop starts with no company.
    bool isOpen = words.empty() || Succeeded(OpenVisibly(words[0].c_str()), words[0], Desktop::HasScreen());
    if (isOpen && !Desktop::HasScreen()) {
        std::fputs("There is no display to show windows on. Without one, brennick plays scripts.\n", stderr);
        isOpen = false;
    }
    if (isOpen && !words.empty()) {
        NoteOpenCompany();
        // Posted and not called, so that it waits for the message loop instead of running before
        // Desktop::Run.
        MessageLoop::Post(&RestoreDesktop);
    }
    if (isOpen) Desktop::Run();
    EndApplication();
    Desktop::Stop();
    return isOpen ? kDone : kFailed;
}

int Play(const Words& words) {
    // The variables have to be set before Desktop::Start, because Qt chooses its platform when the
    // application object is made. The 1 replaces a value that the caller's environment already
    // has.
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    // Every script begins as a new user, whoever runs it, but knows the first tips already.
    setenv("XDG_CONFIG_HOME", UserTemporaryFolder().c_str(), 1);
    Desktop::Start();
    StartApplication();
    for (int32_t tip : {kTipAboutEstimates, kTipAboutShippingLabels}) SetOneTimeMessageAsked(tip);
    // With a script alone nothing is opened here; the script's first action that needs a company
    // makes the sample one. A company that does not open skips the script but not the shutdown.
    const bool isReady = words.size() == 1 || Succeeded(OpenCompany(words[1].c_str()), words[1], false);
    const bool isDone = isReady && PlayScript(words[0]);
    EndApplication();
    Desktop::Stop();
    return isDone ? kDone : kFailed;
}

// Only the application is started, not the desktop, since making the sample shows no windows.
int MakeSample(const Words& words) {
    StartApplication();
    bool isDone = Succeeded(MakeSampleCompany(words[0].c_str()), words[0], false);
    EndApplication();
    return isDone ? kDone : kFailed;
}

int ShowUsage(const Words&) {
    // The ".." is folded away in the text alone, so the printed path is short whether or not the
    // folder exists.
    const std::filesystem::path pages = ProgramResourceFolder("../doc/brennick/docs");
    std::printf("%s\nHow to keep books with it: %s\n", kUsage,
                (pages.lexically_normal() / "bookkeeping.md").c_str());
    return kDone;
}

int ShowVersion(const Words&) {
    std::puts("Brennick " BRENNICK_VERSION);
    return kDone;
}

// One way to call the program. The first word picks it, and `run` gets just the words behind that.
// Since main checks their number against least and most first, a handler may use the first `least`
// words without asking.
struct Mode {
    const char* word;
    size_t least, most;  // words that follow
    int (*run)(const Words& words);
};
constexpr std::array kModes{
    Mode{"play", 1, 2, &Play},
    Mode{"sample", 1, 1, &MakeSample},
    Mode{"--help", 0, 0, &ShowUsage},
    Mode{"--version", 0, 0, &ShowVersion},
};

}  // namespace

int main(int argc, char** argv) {
    Words words(argv + 1, argv + argc);
    for (const Mode& mode : kModes) {
        if (words.empty() || words[0] != mode.word) continue;
        words.erase(words.begin());
        // For "brennick play" no words are left, fewer than the 1 it needs, so the usage is shown
        // and the exit code is 2.
        if (words.size() >= mode.least && words.size() <= mode.most) return mode.run(words);
        std::fputs(kUsage, stderr);
        return kWrongUse;
    }
    // A single word that is no mode is a file, so a company file called "play" has to be given as
    // "./play". Two leading hyphens mean an unknown option: "--halp" shows the usage instead of
    // being opened.
    if (words.empty() || (words.size() == 1 && !words[0].starts_with("--"))) return OpenOnDesktop(words);
    std::fputs(kUsage, stderr);
    return kWrongUse;
}
