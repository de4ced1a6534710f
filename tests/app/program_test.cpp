// brennick as one starts it from a terminal: what it says, and how it ends.

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

#include "tests/support/places.h"

namespace {

// The folder's name holds the process id, so test processes side by side don't disturb each other.
// Tests within one process share the name, which is why SetUp empties the folder before each of
// them.
class Program : public testing::Test {
  protected:
    void SetUp() override {
        std::filesystem::remove_all(m_folder);
        std::filesystem::create_directories(m_folder);
    }

    // Answers the exit code; what it said is in `said`.
    int Run(const std::string& arguments, const std::string& input = "") {
        // The temporary stream closes at the end of this statement, so the input is complete
        // before the shell opens it. It is written even when empty, since the command redirects
        // from it each time.
        std::ofstream(m_folder / "input") << input;
        // The shell first enters the test's folder, so relative names in the arguments, and a
        // relative program, are looked up there. What `display` holds goes to env as its
        // arguments, and 2>&1 puts error messages into the same pipe as the normal output.
        std::string command = "cd '" + m_folder.string() + "' && env -u WAYLAND_DISPLAY " + display + " " +
                              program + " " + arguments + " < input 2>&1";
        said.clear();
        FILE* pipe = popen(command.c_str(), "r");
        // The pipe is read to its end before pclose waits for the program, which could otherwise
        // block on a full pipe. An int holds the character so that EOF differs from every byte.
        for (int c; (c = std::fgetc(pipe)) != EOF;) said += char(c);
        return WEXITSTATUS(pclose(pipe));
    }
    // What the pages name, beside them or in another folder, and isn't there.
    static std::vector<std::string> BrokenLinks(const std::filesystem::path& pages) {
        // Takes what follows "](" up to a parenthesis or a "#": "](setup.md#first)" gives
        // "setup.md". A link within its own page, "](#first)", doesn't match, as at least one
        // character must come before the "#".
        static const std::regex kLink("\\]\\(([^)#]+)");
        std::vector<std::string> broken;
        for (const auto& page : std::filesystem::directory_iterator(pages)) {
            if (page.path().extension() != ".md") continue;
            std::ostringstream text;
            text << std::ifstream(page.path()).rdbuf();
            // The iterators below point into this string, so it has to outlive the loop.
            const std::string all = text.str();
            for (std::sregex_iterator link(all.begin(), all.end(), kLink), end; link != end; ++link) {
                if (!std::filesystem::exists(pages / link->str(1))) broken.push_back(link->str(1));
            }
        }
        return broken;
    }
    bool Said(const char* text) const { return said.find(text) != std::string::npos; }

    std::filesystem::path m_folder = testing::TempDir() + "brennick-program-" + std::to_string(getpid());
    // Arguments for env and not just a value: a test can unset variables with it, as here, set one
    // with "DISPLAY=:4711", or append more of both.
    std::string display = "-u DISPLAY", program = kBrennickProgram, said;
};

TEST_F(Program, TellsWhyAFileCannotBeOpened) {
    std::ofstream(m_folder / "letter.txt") << "Dear Sir or Madam, this is no company.";
    EXPECT_EQ(Run("missing.brennick"), 1);
    EXPECT_TRUE(Said("missing.brennick: ")) << said;
    EXPECT_EQ(Run("letter.txt"), 1);
    EXPECT_TRUE(Said("letter.txt: This file is not a company")) << said;
    EXPECT_EQ(Run("play - letter.txt"), 1);
    // The sentence written above has 38 characters, so the same size shows that neither attempt to
    // open the file wrote to it.
    EXPECT_EQ(std::filesystem::file_size(m_folder / "letter.txt"), 38u);
}

TEST_F(Program, MakesTheSampleCompanyOnce) {
    EXPECT_EQ(Run("sample lamps.brennick"), 0) << said;
    auto size = std::filesystem::file_size(m_folder / "lamps.brennick");
    // The second run has to fail because the file exists, and the size taken before shows that it
    // wasn't replaced.
    EXPECT_EQ(Run("sample lamps.brennick"), 1);
    EXPECT_EQ(std::filesystem::file_size(m_folder / "lamps.brennick"), size);
    EXPECT_EQ(Run("lamps.brennick"), 1);
    EXPECT_TRUE(Said("There is no display")) << said;
    display = "DISPLAY=:4711";  // a connection that has gone
    EXPECT_EQ(Run("lamps.brennick"), 1);
    EXPECT_TRUE(Said("There is no display")) << said;
    // Still with the dead display set above: playing a script needs none. The "-" has the script
    // read from standard input, and the company file follows it.
    EXPECT_EQ(Run("play - lamps.brennick", "list accounts"), 0);
    EXPECT_TRUE(Said("Checking")) << said;
    EXPECT_TRUE(Said("Total")) << said;
}

TEST_F(Program, AScriptEndsAtWhatItCannotDo) {
    // In C++ "\n" ends a line of the script, while "\\n" reaches it as a backslash and an n inside
    // the quoted text. So the second script has three lines, and its last one types a text whose
    // window closes too early.
    const std::pair<const char*, const char*> scripts[] = {
        {"run nonsense", "there is no command"},
        {"open Names\nclick New\ntype Name \"a\\nb\\nc\"", "has closed before all"}};
    for (const auto& [script, reason] : scripts) {
        EXPECT_EQ(Run("play -", script), 1) << script;
        EXPECT_TRUE(Said(reason)) << said;
    }
}

TEST_F(Program, WritesItsLogForANewUser) {
    // Without the two variables the log's place follows from HOME, which points into the test's
    // folder. That also keeps the test away from the log of whoever runs it.
    display += " -u XDG_STATE_HOME -u BRENNICK_LOG HOME='" + m_folder.string() + "'";
    EXPECT_EQ(Run("play -", "open transfer"), 0) << said;
    EXPECT_TRUE(std::filesystem::exists(m_folder / ".local/state/brennick/brennick.log"));
}

TEST_F(Program, RunsWhereItIsInstalled) {
    // Two steps up from the program is the build folder, from which cmake installs.
    const std::filesystem::path build = std::filesystem::path(kBrennickProgram).parent_path().parent_path();
    program = "cmake";
    ASSERT_EQ(Run("--install '" + build.string() + "' --prefix made"), 0) << said;
    // The installed tree is moved so that a path fixed at installation, such as one to "made",
    // would no longer lead anywhere.
    std::filesystem::rename(m_folder / "made", m_folder / "moved");
    // ldd lists the libraries the program would load and where they are found. None may come from
    // the build folder, which a user doesn't have.
    program = "ldd";
    EXPECT_EQ(Run("moved/bin/brennick"), 0);
    EXPECT_FALSE(Said(build.c_str())) << said;
    program = "moved/bin/brennick";
    EXPECT_EQ(Run("--version"), 0);
    EXPECT_TRUE(Said("Brennick 1.")) << said;
    EXPECT_EQ(Run("--help"), 0);
    EXPECT_TRUE(Said("brennick play")) << said;
    EXPECT_TRUE(Said((m_folder / "moved/share/doc/brennick/docs/bookkeeping.md").c_str())) << said;
    EXPECT_THAT(BrokenLinks(m_folder / "moved/share/doc/brennick/docs"), testing::IsEmpty());
    // Wrong usage ends with 2, as does "play" without a script; a command that was understood but
    // failed ends with 1.
    EXPECT_EQ(Run("--nonsense"), 2);
    EXPECT_EQ(Run("play moved/share/doc/brennick/examples/invoice.play"), 0) << said;
}

TEST_F(Program, PlaysTheExample) {
    // The files checked below are written by this script into the folder where Run starts the
    // program, so there is no point in going on if it fails.
    ASSERT_EQ(Run("play " + SourcePath("examples/transfer.play")), 0) << said;
    EXPECT_TRUE(Said("Taken back")) << said;
    for (const char* file : {"refused.png", "transfer.png", "transfer.pdf"}) {
        EXPECT_TRUE(std::filesystem::exists(m_folder / file)) << file;
    }
}

TEST_F(Program, NamesTheLineOfAScriptThatFails) {
    struct Case {
        const char* line;
        const char* said;
    };
    const Case kCases[] = {
        {"dance", "there is no action \"dance\""},
        {"type \"Memo", "a quotation mark is missing"},
        {"type Memo", "takes other words"},
        {"click Save", "nothing to click called \"Save\""},
        {"open moonlight", "\"moonlight\""},
        {"cell two Qty 1", "\"two\" is no number of a row"},
        {"list \"Moon Base\"", "there is no account \"Moon Base\""},
        {"picture window.png", "no window is open"},
        {"answer Yes", "no message is open"},
    };
    // The remark and the empty line put the failing line third, so "-:3: " shows that both are
    // counted. "list accounts" would print "Checking" if the script went on after the failure.
    for (const Case& c : kCases) {
        EXPECT_EQ(Run("play -", std::string("# a remark\n\n") + c.line + "\nlist accounts\n"), 1) << c.line;
        EXPECT_TRUE(Said("-:3: ") && Said(c.said)) << said;
        EXPECT_FALSE(Said("Checking")) << "went on after " << c.line;
    }
    const char* aboveADialog = "open transfer\ntype 22604 Vault\nanswer \"Set Up\"\nopen transfer\n";
    EXPECT_EQ(Run("play -", aboveADialog), 1);
    EXPECT_TRUE(Said("-:4: ") && Said("\"New account\" has to be closed first")) << said;
    EXPECT_EQ(Run("play -", "open transfer\nkeys \"<F6>\"\n"), 0) << "waits for a choice from its menu";
    EXPECT_EQ(Run("play missing.play"), 1);
    EXPECT_EQ(Run("play"), 2);
}

}  // namespace
