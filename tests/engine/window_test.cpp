// The order in which a form hears of its window, and what its answers do.

#include <gtest/gtest.h>

#include "host/base/scriptthread.h"
#include "host/screenengine/user.h"
#include "host/screenengine/view.h"
#include "tests/engine/testform.h"

namespace {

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
            ScriptThread::Step([this] { SendMessageA(form.window->handle, kWmCloseNow, 0, 0); });
        }
        EXPECT_TRUE(OpenFormWindows().empty());
    }
    FormObjTag* Object(int16_t id) { return FormWinGetObjHandle(form.window, id); }

    TestForm form;
    User user;
};

TEST_F(WindowTest, OpensLoadsAndShowsInOrder) {
    Open();
    EXPECT_EQ(form.TakeLog(), "0 104 132 133 33 96:0 96:1 139 32 113 136 54 78:1 10/1 77");
    EXPECT_EQ(FormWinGetCurObj(form.window), 1);
    EXPECT_EQ(FrontFormWindow(), form.window);
}

TEST_F(WindowTest, IsGivenUpWithoutAWordWhenItsFormRefuses) {
    form.answers[kFormCreate] = 1;
    Open();
    EXPECT_EQ(form.TakeLog(), "0");
    EXPECT_TRUE(OpenFormWindows().empty());
    form.isDestroyed = true;
}

TEST_F(WindowTest, StoresAFieldWhenItIsLeft) {
    Open();
    form.TakeLog();
    user.Type("Amount", "12.5");
    EXPECT_EQ(form.TakeLog(), "12/1 10/2 106/2 86/2 11/2 15/2 12/2 10/3");
    EXPECT_EQ(form.amount.value, BalCreate(0, 12, 50));
    EXPECT_EQ(user.Field("Amount"), "12.50");
    user.Expect("Date", "");
}

}  // namespace
