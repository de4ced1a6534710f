// From pane to pane, and the two ways out.

#include "host/screen/screenengine/wizard.h"

#include <cstring>

#include "host/screen/screenengine/fieldentry.h"
#include "tests/engine/windowtest.h"

namespace {

// Two panes over one fee, which is entered on the first and shown on the second. The agrees flag
// decides whether the wizard may go on, finish or be cancelled.
struct FeeWizard : CWizardIF {
    TestValue<BalType> fee;
    std::string log;
    bool agrees = false;

    void OnInitPane(FormMgrTag*, int16_t pane) override { log += std::to_string(pane) + " "; }
    // Refuses while agrees is false, except when it is called without a place for the next pane.
    bool OnNext(int16_t, int16_t* next) override { return !next || agrees; }
    uint8_t OnFinish(int16_t) override { return agrees; }
    bool OnCancel(int16_t) override { return agrees; }
    bool GetHasCustomFinishBtnTitle(int16_t, char* title, int16_t&) const override {
        std::strcpy(title, "Charge");
        return true;
    }
};

class WizardTest : public testing::Test {
  protected:
    void SetUp() override {
        ScriptThread::Step([this] {
            // Wizard returns only when the wizard has ended, so result is -1 for as long as it is
            // open.
            result = Wizard(TestModule(), 110, nullptr, &wizard,
                            {{{1001, kFieldAmount, wizard.fee.NewBinder()}},
                             {{1002, kFieldAmountShown, wizard.fee.NewBinder()}}});
        });
    }
    FeeWizard wizard;
    int16_t result = -1;
    User user;
};

TEST_F(WizardTest, KeepsValuesOnTheWayBackAndFinishesOnTheLastPane) {
    user.Type("Amount", "12");
    user.Click("Next");
    // The refused Next leaves it on the first pane.
    EXPECT_EQ(wizard.GetCurPaneID(), 111);
    wizard.agrees = true;
    user.Click("Next");
    user.Expect("Charged", "12.00");
    user.Click("Back");
    user.Expect("Amount", "12.00");
    user.Type("Amount", "15");
    user.Click("Next");
    user.Expect("Charged", "15.00");
    // Going back sets up a pane anew, as going on does. The refused Next added nothing.
    EXPECT_EQ(wizard.log, "111 112 111 112 ");

    wizard.agrees = false;
    user.Click("Charge");
    // "Charge" is the title that the wizard gave to its finish button. A refusal keeps it open.
    EXPECT_EQ(result, -1);
    wizard.agrees = true;
    user.Click("Charge");
    EXPECT_EQ(result, 1);
}

TEST_F(WizardTest, IsCancelledOnlyWhenItAgrees) {
    user.Click("Cancel");
    // The Cancel button and the closing of the window both ask OnCancel, so neither gets past a
    // refusal.
    user.Close();
    EXPECT_EQ(result, -1);
    wizard.agrees = true;
    user.Close();
    // Cancelled gives 0, finished gives 1.
    EXPECT_EQ(result, 0);
}

}  // namespace
