/*
 * Runs steps on the message loop from a test body and checks when control comes back to the
 * script: once the loop has nothing left to do, even if the step itself still waits in an inner
 * loop.
 */
#include "host/ground/base/scriptthread.h"

#include <gtest/gtest.h>

#include <string>

#include "host/ground/base/messageloop.h"

namespace {

// A test is itself the body of a script, so its steps run on the message loop.
TEST(ScriptThread, GoesOnInsideTheLoopThatAStepOpened) {
    std::string order;
    bool isAnswered = false;
    ScriptThread::Step([&] {
        MessageLoop::Post([&] { order += "queued "; });
        order += "asks ";
        // The inner loop runs the queued entry, then idles. Step returns here although its
        // function has not finished, so the script can give the answer.
        MessageLoop::RunUntil([&] { return isAnswered; });
        order += "answered ";
    });
    order += "script ";
    EXPECT_EQ(MessageLoop::Depth(), 2);
    ScriptThread::Step([&] { isAnswered = true; });
    EXPECT_EQ(order, "asks queued script answered ");
    EXPECT_EQ(MessageLoop::Depth(), 1);
}

TEST(ScriptThread, WaitsForWhatAStepQueues) {
    std::string order;
    ScriptThread::Step([&] {
        // The second entry is queued while the first runs, and Step waits for it too.
        MessageLoop::Post([&] {
            order += "first ";
            MessageLoop::Post([&] { order += "second "; });
        });
    });
    EXPECT_EQ(order, "first second ");
}

}  // namespace
