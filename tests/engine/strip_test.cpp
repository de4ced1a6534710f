// The strip of commands above a form follows what the form tells of its transaction.

#include "host/commandshell/commandmap.h"
#include "host/commandshell/navbar.h"
#include "host/screenengine/hostedcontrols.h"
#include "tests/engine/windowtest.h"

namespace {

class StripTest : public WindowTest {
  protected:
    struct Noted : KXCommand {
        Noted(const char* command, int* ownRuns) : KXCommand(command, "", ""), runs(ownRuns) {}
        int32_t Execute(const CArguments&, const KXCommandMap*) const override { return ++*runs, kOk; }
        int* runs;
    };

    void SetUp() override {
        form.acts[kFormCreate] = [this] {
            EXPECT_TRUE(FOShowWPFWithData(Object(7), "ManagedExtensions.DLL", "LaunchKXFormNavBarFormControl",
                                          "INVOICE;payBill=0"));
        };
        form.acts[kFormCommands] = [this] {
            for (const char* command : {"kxw:copy", "kxw:printlater", "kxw:attach", "kxw:pay"})
                form.window->commands->Add(new Noted(command, &runs));
        };
        form.acts[kFormFillBar] = [this] { form.window->bar->LoadFromResource(TestModule(), 1); };
        Open();
    }
    void Tell(const char* state) {
        HWND strip = FOWPFGetContainerWindow(Object(7));
        ScriptThread::Step([=] { SendMessageA(strip, kWmStripState, 0, reinterpret_cast<LPARAM>(state)); });
    }
    std::string Shown() const {
        std::string shown;
        for (const CKXNavBar::Button& button : form.window->bar->GetOfferedButtons()) {
            shown += (shown.empty() ? "" : ", ") + std::string(button.isChecked ? "*" : "");
            shown += button.label.c_str() + std::string(button.isEnabled ? "" : " off");
        }
        return shown;
    }

    int runs = 0;
};

TEST_F(StripTest, ButtonsFollowTheStateThatTheFormTells) {
    EXPECT_EQ(Shown(), "Copy, Print Later, Attach") << "untold: usable, not checked, not there";
    Tell("print=1;copyline=0;UpdateAttachment= 2;payBill=1");
    EXPECT_EQ(Shown(), "Copy off, *Print Later, Attach (2), Pay");
    EXPECT_THROW(user.Click("Copy"), User::Error);
    user.Click("Pay");
    EXPECT_EQ(runs, 1);
    Tell("print=0;");
    EXPECT_EQ(Shown(), "Copy off, Print Later, Attach (2), Pay") << "the other values stay";
}

TEST_F(StripTest, ControlsThatAreNotThereAreLeftOut) {
    ScriptThread::Step([this] {
        EXPECT_FALSE(FOShowWPFWithData(Object(7), "ManagedExtensions.dll", "LaunchStickyNoteUI", nullptr));
        EXPECT_FALSE(FOShowWPFWithData(Object(7), "PaneHost.dll", "LaunchWPFImageContainerUI", nullptr));
        EXPECT_FALSE(FOShowWPFWithData(nullptr, "ManagedExtensions.dll", "LaunchTxnHistoryWindow", nullptr));
    });
}

}  // namespace
