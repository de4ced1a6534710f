/*
 * Holds one form and a user for it, and sees that no window outlives its test. Tests call Open
 * before they use Object or form.window, which is null until the first event arrives.
 */
#pragma once
// One window on a test form, and a person in front of it.

#include <gtest/gtest.h>

#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "tests/engine/testform.h"

class WindowTest : public testing::Test {
  protected:
    void Open(int16_t layout = 100) {
        ScriptThread::Step([this, layout] {
            FormWinCreateWithTxnView(TestModule(), layout, &TestForm::Proc, nullptr, 0, TVIEW_TRANSFER,
                                     nullptr, &form, form.Fields());
        });
    }
    void TearDown() override {
        if (form.window && !form.isDestroyed) {
            // The acts may refer to locals of a test that has ended, and closing would run them.
            form.acts.clear();
            ScriptThread::Step([this] { SendMessageA(form.window->handle, kWmCloseNow, 0, 0); });
        }
        EXPECT_TRUE(OpenFormWindows().empty());
    }
    FormObjTag* Object(int16_t id) { return FormWinGetObjHandle(form.window, id); }
    // The code goes into the upper half and the result into the lower. The cast to uint16_t keeps
    // a negative result from changing the code.
    static int64_t Answer(int16_t result, int16_t code) { return int32_t(code) * 0x10000 + uint16_t(result); }

    TestForm form;
    User user;
};
