// Tests run on a script thread, so that a test reads straight down although its steps open message boxes.
// Each begins with the settings of a new user, and none touches those of the real one.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "host/ground/base/scriptthread.h"

namespace {

class NewUser : public testing::EmptyTestEventListener {
  public:
    NewUser() {
        m_settings = testing::TempDir() + "settings-XXXXXX";
        setenv("XDG_CONFIG_HOME", mkdtemp(m_settings.data()), 1);
    }
    void OnTestEnd(const testing::TestInfo&) override { std::filesystem::remove_all(m_settings); }

  private:
    std::string m_settings;
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new NewUser);
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    if (!std::getenv("BRENNICK_LOG")) setenv("BRENNICK_LOG", "/dev/null", 1);
    int result = 0;
    ScriptThread::Run([&] { result = RUN_ALL_TESTS(); });
    return result;
}
