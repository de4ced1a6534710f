// The strip of commands above a form follows what the form tells of its transaction.

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "tests/engine/windowtest.h"

namespace {

// A window whose object 7 holds the strip. Tests tell the strip a state with Tell, read the
// resulting buttons with Shown, and find the commands that were run in log.
class StripTest : public WindowTest {
  protected:
    struct Noted : KXCommand {
        Noted(const char* command, std::string* ownLog) : KXCommand(command, "", ""), log(ownLog) {}
        // Writes the name, a question mark, the arguments and a blank, so a command without
        // arguments leaves "kxw:pay? ".
        int32_t Execute(const CArguments& arguments, const KXCommandMap*) const override {
            *log += GetCommand().c_str() + std::string("?") + arguments.GetText().c_str() + " ";
            return kOk;
        }
        std::string* log;
    };

    // The three acts have to be set before Open, because their events come while the window is
    // being made.
    void SetUp() override {
        form.acts[kFormCreate] = [this] {
            EXPECT_TRUE(FOShowWPFWithData(Object(7), "ManagedExtensions.DLL", "LaunchKXFormNavBarFormControl",
                                          "INVOICE;payBill=0"));
        };
        form.acts[kFormCommands] = [this] {
            for (const char* command : {"kxw:copy", "kxw:printlater", "kxw:attach", "kxw:pay",
                                        "kxw:SearchInTxnTable", "kxw:GotoPrevNextMatchedLine"})
                form.window->commands->Add(new Noted(command, &log));
        };
        form.acts[kFormFillBar] = [this] { form.window->bar->LoadFromResource(TestModule(), 1); };
        Open();
    }
    void Tell(const char* state) {
        HWND strip = FOWPFGetContainerWindow(Object(7));
        // The state travels as a bare pointer. SendMessageA returns only when the strip has
        // handled it, so the text needs to last no longer than this call.
        ScriptThread::Step([=] { SendMessageA(strip, kWmStripState, 0, reinterpret_cast<LPARAM>(state)); });
    }
    // A star marks a checked button and " off" one that can't be used: "*Copy off" would be both.
    // Buttons that are not offered are missing from the text.
    std::string Shown() const {
        std::string shown;
        for (const CKXNavBar::Button& button : form.window->bar->GetOfferedButtons()) {
            shown += (shown.empty() ? "" : ", ") + std::string(button.isChecked ? "*" : "");
            shown += button.label.c_str() + std::string(button.isEnabled ? "" : " off");
        }
        return shown;
    }

    std::string log;
};

TEST_F(StripTest, ButtonsFollowTheStateThatTheFormTells) {
    EXPECT_EQ(Shown(), "Copy, Print Later, Attach") << "untold: usable, not checked, not there";
    // print=1 checks Print Later, copyline=0 turns Copy off and payBill=1 brings Pay. The 2 is
    // read in spite of the blank before it and appears in the label as "(2)".
    Tell("print=1;copyline=0;UpdateAttachment= 2;payBill=1");
    EXPECT_EQ(Shown(), "Copy off, *Print Later, Attach (2), Pay");
    EXPECT_THROW(user.Click("Copy"), User::Error);
    user.Click("Pay");
    EXPECT_EQ(log, "kxw:pay? ");
    // A state names just what changes: Copy stays off and the count stays 2, though neither is
    // told again.
    Tell("print=0;");
    EXPECT_EQ(Shown(), "Copy off, Print Later, Attach (2), Pay") << "the other values stay";
}

TEST_F(StripTest, LinesAreSearchedAndTheSameTextGoesOn) {
    user.Type("Find in Lines", "oak lamp");
    // The text equals the one searched last, so this runs the command for the next match in place
    // of a new search.
    user.Type("Find in Lines", "oak lamp");
    EXPECT_EQ(log, "kxw:SearchInTxnTable?SearchText=oak%20lamp kxw:GotoPrevNextMatchedLine?NextLine=True ");
    // The strip's text is forgotten, so the same words would no longer count as a repeat.
    Tell("SearchFound=0;ClearSearchText=1");
    EXPECT_TRUE(form.window->bar->searched.IsEmpty());
}

TEST_F(StripTest, ControlsThatAreNotThereAreLeftOut) {
    ScriptThread::Step([this] {
        EXPECT_FALSE(FOShowWPFWithData(Object(7), "ManagedExtensions.dll", "LaunchNoSuchControl", nullptr));
        EXPECT_FALSE(FOShowWPFWithData(Object(7), "PaneHost.dll", "LaunchWPFImageContainerUI", nullptr));
        // Without an object to hold the control the call answers false, as it does for the two
        // controls above.
        EXPECT_FALSE(FOShowWPFWithData(nullptr, "ManagedExtensions.dll", "LaunchTxnHistoryWindow", nullptr));
    });
}

}  // namespace
