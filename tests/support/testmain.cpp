// Tests run on a script thread, so that a test reads straight down although its steps open message boxes.
// Each begins with the settings of a new user, and none touches those of the real one.
//
// With BRENNICK_HANDS=desktop in the environment, User works with mouse and keyboard on the desktop view also
// in the tests that do without: `BRENNICK_HANDS=desktop ctest`.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "host/books/commonkit/today.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/screenengine/hands.h"
#include "host/screen/screenengine/user.h"

namespace {

class NewUser : public testing::EmptyTestEventListener {
  public:
    NewUser() {
        m_settings = testing::TempDir() + "settings-XXXXXX";
        setenv("XDG_CONFIG_HOME", mkdtemp(m_settings.data()), 1);
    }
    void OnTestEnd(const testing::TestInfo&) override {
        std::filesystem::remove_all(m_settings);
        SetToday(DateType32());  // the test may have had a day of its own
    }

  private:
    std::string m_settings;
};

// An exception doesn't say where it was thrown. The last step of User does.
class FailedStep : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { User::Here::file = nullptr; }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!result.failed() || result.file_name() || !User::Here::file) return;
        std::printf("%s:%d: the last step\n", User::Here::file, User::Here::line);
    }
};

class WithDesktop : public testing::EmptyTestEventListener {
  public:
    void OnTestStart(const testing::TestInfo& test) override {
        const Hands& hands = GetHands();
        const bool hasOwnDesktop = typeid(hands) != typeid(Hands);
        m_isOurs = !hasOwnDesktop && !NeedsNone(test);
        if (m_isOurs) ScriptThread::Step(&Desktop::Start);
    }
    void OnTestEnd(const testing::TestInfo&) override {
        if (m_isOurs) ScriptThread::Step(&Desktop::Stop);
    }

  private:
    // They look at what the engine tells its forms or its view, give a window its size, measure one that
    // isn't painted yet, begin later, or are quicker than the news of another program.
    static bool NeedsNone(const testing::TestInfo& test) {
        const std::string name = std::string(test.test_suite_name()) + "." + test.name();
        return std::ranges::any_of(
            std::array{"ChoiceTest.", "FieldTest.", "ListFieldTest.", "TipsTest.", "WindowTest.",
                       "SalesTest.ALargerWindow", "StackTest.EachTabKnowsTheSize",
                       "NextOne.IsLikeOneInAFreshWindow/Journal", "NextOne.IsLikeOneInAFreshWindow/Payment",
                       "Stamp.", "Checks.TwoPrograms", "Payroll.NoAgencyIsPaidTwice", "Together."},
            [&](const char* begin) { return name.starts_with(begin); });
    }

    bool m_isOurs = false;
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new NewUser);
    listeners.Append(new FailedStep);
    const char* hands = std::getenv("BRENNICK_HANDS");
    if (hands && std::string_view(hands) == "desktop") listeners.Append(new WithDesktop);
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    if (!std::getenv("BRENNICK_LOG")) setenv("BRENNICK_LOG", "/dev/null", 1);
    int result = 0;
    ScriptThread::Run([&] { result = RUN_ALL_TESTS(); });
    return result;
}
