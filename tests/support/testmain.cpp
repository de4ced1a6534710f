// Tests run on a script thread, so that a test reads straight down although its steps open message boxes.
#include <gtest/gtest.h>

#include <cstdlib>

#include "host/base/scriptthread.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    if (!std::getenv("BRENNICK_LOG")) setenv("BRENNICK_LOG", "/dev/null", 1);
    int result = 0;
    ScriptThread::Run([&] { result = RUN_ALL_TESTS(); });
    return result;
}
