/*
 * Plays a script line by line on the program's own windows. PlayScript opens the script and starts
 * the script thread, where PlayLines hands each line to DoLine; that splits it into words, finds
 * the action in kActions, sees to it that a company is open where one is needed, and calls the
 * action. An action that fails throws User::Error, which PlayLines catches and prints with the
 * number of the line. GiveUpAllWindows then clears the desktop, whether the script succeeded or
 * not.
 */
#include "app/playscript.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <vector>

#include "app/companycommands.h"
#include "app/ledgertext.h"
#include "app/scriptline.h"
#include "host/books/commonkit/today.h"
#include "host/books/hostservices/newday.h"
#include "host/books/hostservices/session.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/files.h"
#include "host/program/apphost/samplecompany.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/misfits.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "host/services/managedextensions/localnetwork.h"

namespace {

using Words = std::vector<std::string>;

// Ends the line and with it the script: the exception passes through DoLine to the catch in
// PlayLines.
[[noreturn]] void Fail(const std::string& what) {
    throw User::Error(what);
}

// Takes one to six digits, so std::stoi can neither throw nor overflow: "12" gives 12, while "",
// "-1" and "1234567" fail.
int RowNumber(const std::string& word) {
    bool isNumber = !word.empty() && word.size() < 7 && std::all_of(word.begin(), word.end(), ::isdigit);
    if (!isNumber) Fail("\"" + word + "\" is no number of a row");
    return std::stoi(word);
}

// --- The actions; a word is the text after the action's own ---

void Open(User& user, const Words& words) {
    // The second word is optional and is passed on as empty text when it is absent.
    user.Open(words[0], words.size() > 1 ? words[1] : "");
}
void Run(User&, const Words& words) {
    const FormWinTag* front = FrontFormWindow();
    const CCommandAndArgs command(words[0].c_str());
    // The name is looked up before the command runs, with the commands of the front window if
    // there is one, so that a misspelled name fails its line.
    if (!FindCommand(front ? GetWindowCommandMap(front->handle) : nullptr, command.GetCommand()))
        Fail("there is no command \"" + words[0] + "\"");
    ScriptThread::Step([command = words[0]] { Input::RunCommand(FrontFormWindow(), command.c_str()); });
}
void Type(User& user, const Words& words) {
    user.Type(words[0], words[1]);
}
void Cell(User& user, const Words& words) {
    user.Cell(RowNumber(words[0]), words[1], words[2]);
}
void Pick(User& user, const Words& words) {
    user.Pick(RowNumber(words[0]), words[1], words[2]);
}
void Click(User& user, const Words& words) {
    user.Click(words[0]);
}
void ClickCell(User& user, const Words& words) {
    user.ClickCell(RowNumber(words[0]), words[1]);
}
void Sort(User& user, const Words& words) {
    user.Sort(words[0]);
}
void Scan(User& user, const Words& words) {
    user.Scan(words[0]);
}
void Keys(User&, const Words& words) {
    if (!Desktop::PressKeys(words[0])) Fail("there is no such key");
}
// Set by PlayScript. It is empty for a script from standard input, and then the file is looked for
// in the current folder.
std::filesystem::path g_scriptFolder;

// A file that is asked for may lie beside the script.
void Answer(User& user, const Words& words) {
    const std::filesystem::path beside = g_scriptFolder / words[0];
    // A word such as "Yes" goes on as it stands, unless a file of that name lies beside the
    // script.
    user.Answer(std::filesystem::is_regular_file(beside) ? beside.string() : words[0]);
}
void Close(User& user, const Words&) {
    user.Close();
}

void ExpectBalance(const std::string& account, const std::string& wanted) {
    std::string balance;
    // The step only fetches the text. Failures are thrown after it, in the script's own code,
    // where PlayLines catches them.
    ScriptThread::Step([&] { balance = BalanceAsText(account); });
    if (balance.empty()) Fail("there is no account \"" + account + "\"");
    // The comparison is one of texts, so with a balance of "1,250.00" a script that says "1250.00"
    // fails.
    if (balance != wanted) Fail("account \"" + account + "\" has " + balance + ", not " + wanted);
}

// "open 120.00 70.00 card bank": its state, amount and balance, and how it can be paid.
void ExpectOnline(const std::string& number, const std::string& wanted) {
    std::string found;
    // All invoices with this number are joined by ", ", so one that is there twice does not pass
    // for one. With none the text stays empty, and a script can expect "" to say that the invoice
    // is not online.
    ScriptThread::Step([&] {
        for (const LocalNetwork::Invoice& invoice : LocalNetwork().Invoices()) {
            if (invoice.number != number) continue;
            found +=
                (found.empty() ? "" : ", ") + invoice.state + " " + invoice.amount + " " + invoice.balance;
            if (!invoice.means.empty()) found += " " + invoice.means;
        }
    });
    if (found != wanted) Fail("online, invoice " + number + " is \"" + found + "\", not \"" + wanted + "\"");
}

void Expect(User& user, const Words& words) {
    // The number of words decides together with the first one. "expect account 5.00" has only two
    // words and so means a field called "account", while "expect message ..." with two is about
    // the open message.
    if (words.size() == 4 && words[0] == "cell") {
        user.ExpectCell(RowNumber(words[1]), words[2], words[3]);
    } else if (words.size() == 3 && words[0] == "account") {
        ExpectBalance(words[1], words[2]);
    } else if (words.size() == 3 && words[0] == "online") {
        ExpectOnline(words[1], words[2]);
    } else if (words.size() == 2 && words[0] == "message") {
        user.ExpectMessage(words[1]);
    } else if (words.size() == 2) {
        user.Expect(words[0], words[1]);
    } else {
        Fail(
            "expect takes a field and its text, or: cell ROW COLUMN TEXT, account NAME BALANCE, online "
            "NUMBER STATE, message "
            "TEXT");
    }
}

// An open message goes before the window, as it does in Picture.
void Show(User& user, const Words&) {
    std::string message = user.Message();
    std::cout << (message.empty() ? user.Window() : message) << std::endl;
}

FormWinTag* FrontWindow() {
    FormWinTag* window = FrontFormWindow();
    if (!window) Fail("no window is open");
    return window;
}

void Picture(User&, const Words& words) {
    // Idle work is finished in a step of its own, so that the picture shows its results.
    ScriptThread::Step([] { CNotify<CNotifyFinishIdleWork>::NotifyAll(nullptr); });
    bool isSaved = false;
    ScriptThread::Step([&] {
        OpenMessageBox* box = FrontMessageBox();
        // The message box is what stands in front, so it is pictured instead of the form below it.
        isSaved = box ? Desktop::SavePicture(box, words[0].c_str())
                      : FrontFormWindow() && Desktop::SavePicture(FrontFormWindow(), words[0].c_str());
    });
    if (!isSaved) Fail(FrontFormWindow() ? words[0] + " can't be written" : "no window is open");
    // Misfits are only reported on standard error and do not fail the line. With a message box in
    // front the form was not pictured and is not looked at; without one there is a form, or the
    // line would have failed above.
    ScriptThread::Step([&] {
        if (FrontMessageBox()) return;
        for (const std::string& misfit : MisfitsOf(*FrontFormWindow()))
            std::cerr << words[0] << ": misfit: " << misfit << std::endl;
    });
}

// The form may ask something first, like the number of a check; then the next line answers, and the file comes
// after.
void Print(User& user, const Words& words) {
    FormWinTag* window = FrontWindow();
    // The step can come back while PrintToFile still waits for an answer, even after this function
    // has returned. The shared flag and the copied values keep alive what the closure uses then.
    const auto isSaved = std::make_shared<bool>(false);
    ScriptThread::Step([=, file = words[0]] { *isSaved = Desktop::PrintToFile(window, file.c_str()); });
    // A message, or another front window than the one being printed, shows that something was
    // asked. Only when nothing was asked does a missing file mean a failure.
    const bool asks = !user.Message().empty() || FrontFormWindow() != window;
    if (!*isSaved && !asks) Fail(words[0] + " can't be written");
}

void List(User&, const Words& words) {
    std::string text;
    bool isKnown = true;
    ScriptThread::Step([&] {
        // "accounts" gives all balances; any other word is the name of an account.
        if (words[0] == "accounts") {
            text = BalancesAsText();
        } else {
            isKnown = AccountAsText(words[0], text);
        }
    });
    if (!isKnown) Fail("there is no account \"" + words[0] + "\"");
    std::cout << text << std::flush;
}

// --- The company and the settings that a script plays with ---

void OpenOwnCompany(CompanyOpenResult (*make)(const char* path), const char* name) {
    // The name is made fit for a file first. The same name leads to the same path each time.
    const std::string path =
        UserTemporaryFolder() + FileSystem::SanitizePDFFileName(name).c_str() + ".brennick";
    const CompanyOpenResult result =
        ScriptThread::StepFor([&] { return make(path.c_str()); }, CompanyOpenResult::kStaysOpen);
    if (result != CompanyOpenResult::kOpened) Fail(OpenResultText(result));
}

void Company(User&, const Words& words) {
    OpenOwnCompany(&CreateNamedCompany, words[0].c_str());
}

void Today(User&, const Words& words) {
    DateType32 day;
    if (!StringToDate(words[0].c_str(), &day)) Fail("\"" + words[0] + "\" is not a date");
    // A text that is no date has failed before this, so the day is left as it was. LookAtCalendar
    // comes second because it has to see the new day.
    ScriptThread::Step([=] {
        SetToday(day);
        LookAtCalendar();
    });
}

// A new file of settings takes the place of the one before, whose lines follow the new one: the first counts.
void Setting(User&, const Words& words) {
    // Each file needs a name of its own, because the one before is read while the new one is
    // written. The count runs on through all scripts of the process.
    static int count = 0;
    const std::string path = UserTemporaryFolder() + "settings-" + std::to_string(++count) + ".ini";
    std::ofstream file(path);
    // The empty section at the end keeps the copied lines apart from this entry. After b=1 and
    // then b=2 in the same section, the file holds b=2 above b=1, and b=2 counts.
    if (!(file << "[" << words[0] << "]\n" << words[1] << "=" << words[2] << "\n[]" << std::endl))
        Fail(path + " can't be written");
    if (const char* before = std::getenv("BRENNICK_REMOTE")) file << std::ifstream(before).rdbuf();
    // The variable names the newest file, which is how the next setting finds the lines to copy.
    setenv("BRENNICK_REMOTE", path.c_str(), 1);
}

void File(User&, const Words& words) {
    // The path starts from the folder of the open company, and the words behind it become a line
    // each. An absolute path replaces the folder.
    const auto path = std::filesystem::path(CompanyFile::Current()->Path()).parent_path() / words[0];
    std::error_code error;
    // An error here is not looked at, since the flush below fails when the file can't be written.
    std::filesystem::create_directories(path.parent_path(), error);
    std::ofstream file(path);
    for (size_t n = 1; n < words.size(); ++n) file << words[n] << "\n";
    if (!file.flush()) Fail(path.string() + " can't be written");
}

// One action of the scripts. DoLine checks the number of words before it calls `act`, so an action
// may use the first `least` words without asking; beyond those it has to look at the size itself,
// as Open and Expect do.
struct Action {
    const char* word;
    size_t least, most;  // words that follow
    void (*act)(User& user, const Words& words);
    bool worksInMessage = false;  // the others need every message answered first
};
constexpr std::array kActions{
    Action{"open", 1, 2, &Open},
    Action{"type", 2, 2, &Type},
    Action{"cell", 3, 3, &Cell},
    Action{"click", 1, 1, &Click},
    Action{"answer", 1, 1, &Answer, true},
    Action{"expect", 2, 4, &Expect, true},
    Action{"show", 0, 0, &Show, true},
    Action{"picture", 1, 1, &Picture, true},
    Action{"print", 1, 1, &Print},
    Action{"close", 0, 0, &Close},
    Action{"list", 1, 1, &List},
    Action{"pick", 3, 3, &Pick},
    Action{"sort", 1, 1, &Sort},
    Action{"scan", 1, 1, &Scan},
    Action{"keys", 1, 1, &Keys, true},
    Action{"company", 1, 1, &Company},
    Action{"setting", 3, 3, &Setting},
    Action{"today", 1, 1, &Today},
    Action{"clickcell", 2, 2, &ClickCell},
    Action{"file", 2, 20, &File},
    Action{"run", 1, 1, &Run},
};

// The line itself is checked in full before a company is made or an action runs, so a misspelled
// action or a wrong number of words changes nothing.
void DoLine(User& user, const std::string& line, bool& hasBegun) {
    std::optional<Words> words = WordsOfLine(line);
    if (!words) Fail("a quotation mark is missing");
    // Empty lines and those with only a comment end here and do not count as the script's
    // beginning.
    if (words->empty()) return;
    std::string word = words->front();
    words->erase(words->begin());
    auto action =
        std::find_if(kActions.begin(), kActions.end(), [&](const Action& a) { return word == a.word; });
    if (action == kActions.end()) Fail("there is no action \"" + word + "\"");
    if (words->size() < action->least || words->size() > action->most) Fail("this action takes other words");
    // These three prepare the stage, so a script can set the day or a setting before the sample
    // company is made, or name a company of its own instead.
    const bool needsCompany = action->act != &Company && action->act != &Setting && action->act != &Today;
    // The exchange marks the beginning at the first action that needs a company, so the sample is
    // made once at most. After "today" and then "open", it is made at the second line; a company
    // that is open by then is kept.
    if (needsCompany && !std::exchange(hasBegun, true) && !SystemIsOpen())
        OpenOwnCompany(&MakeSampleCompany, "Sample");
    // The program stands still while the next line is awaited; what others have saved meanwhile comes first.
    if (SystemIsOpen()) ScriptThread::Step([] { ReadForeignChanges(); });
    std::string message = user.Message();
    // While a message is open, "type" fails here, but "answer" or "show" goes on.
    if (!message.empty() && !action->worksInMessage) Fail("a message is open: " + message);
    action->act(user, *words);
}

// A script leaves nothing behind that would wait for an answer: what is still open is given up.
void GiveUpAllWindows() {
    ScriptThread::Step(&Desktop::CloseMenus);
    // Each turn looks anew and takes a message before a window, because an aborted window may be
    // waiting for the answer to its question. The loop ends when neither is left.
    for (;;) {
        // A window that closes may still ask something.
        if (OpenMessageBox* box = FrontMessageBox()) {
            ScriptThread::Step([box] { AnswerMessageBox(box, box->cancelButton); });
        } else if (FormWinTag* window = FrontFormWindow()) {
            ScriptThread::Step([window] { FormWinAbort(window); });
        } else {
            return;
        }
    }
}

}  // namespace

bool PlayLines(std::istream& lines, const std::string& name, const std::function<void()>& afterLine) {
    User user;
    std::string line;
    int number = 0;
    bool hasBegun = false;
    try {
        while (std::getline(lines, line)) {
            // Counts empty lines too, so the number in a report is that of the line in the file.
            ++number;
            DoLine(user, line, hasBegun);
            if (afterLine) afterLine();
        }
        // Takes the place of the last line in the report, since a message that is left open is a
        // failure of the script as a whole.
        line = "the end";
        if (std::string message = user.Message(); !message.empty()) Fail("a message is open: " + message);
        return true;
    } catch (const User::Error& error) {
        // What the script has printed so far goes out first, so that it stands above the error on
        // a terminal.
        std::cout << std::flush;
        std::cerr << name << ":" << number << ": " << line << "\n  " << error.what() << std::endl;
        return false;
    }
}

bool PlayScript(const std::string& file) {
    g_scriptFolder = std::filesystem::path(file).parent_path();
    std::ifstream script;
    if (file != "-") {
        script.open(file);
        // Checked before the script thread starts, so nothing has to be given up when the file is
        // missing.
        if (!script) {
            std::cerr << file << ": this script can't be read" << std::endl;
            return false;
        }
    }
    bool isDone = false;
    ScriptThread::Run([&] {
        // PlayLines turns a failed line into false instead of letting the exception out, so the
        // next call is reached after a failure as well.
        isDone = PlayLines(file == "-" ? std::cin : script, file);
        GiveUpAllWindows();
    });
    return isDone;
}
