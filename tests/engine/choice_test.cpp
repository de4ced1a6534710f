// Radio buttons, choices, links, commands, and a sub-form that speaks for its window.

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formcommand.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/subforms.h"
#include "tests/engine/windowtest.h"

namespace {

// Opens one window with radio buttons, two choices and a sub-form, and lets each test act on it as
// a user would. The bound values are members, so a test reads directly what was stored. The form
// and the sub-form keep separate logs of the events they hear, which shows which of the two was
// asked and in what order.
class ChoiceTest : public testing::Test {
  protected:
    // The sub-form has one value, and edits of its own.
    struct Part {
        TestValue<BalType> discount;
        std::string log;
        bool isDirty = false;
        // Finds its Part through the manager, since a static function has no object of its own. It
        // reports unsaved edits from isDirty, agrees to closing with 1 and answers other events
        // with 0, apart from the layout.
        static int64_t Proc(FormMgrTag* manager, FormEventType event, FormObjTag*, int16_t, int64_t,
                            int64_t d2) {
            auto* part = static_cast<Part*>(SubFormGetRefConFromFormMgr(manager));
            // Left out of the log, so that questions about fixed texts don't get between the
            // events that the tests compare.
            if (event == kFormHasStaticText) return 0;
            part->log += std::to_string(event) + " ";
            if (event == kFormSubFormLayout) {
                // Field 51 is tied to the discount here, when the layout is made, and not in SetUp
                // with the window's own fields.
                return SubFormSetOffsets(reinterpret_cast<SubFormTag*>(d2), TestModule(), 103, 0,
                                         {{51, kFieldAmount, part->discount.NewBinder()}});
            }
            if (event == kFormDataChanged) part->isDirty = true;
            if (event == kFormSave) part->isDirty = false;
            return event == kFormIsDirty ? part->isDirty : event == kFormQueryClose;
        }
    };

    void SetUp() override {
        year.value = 1;
        bank.value = 7;
        PickListAddItem(banks, 7, "First Bank");
        PickListAddItem(banks, 9, "Second Bank");
        // Both radio buttons get this one binder, which makes them a group: the first stands for 1
        // and the second for 2.
        FOBinder<int16_t>* period = year.NewBinder();
        ScriptThread::Step([this, period] {
            FormWinCreateWithTxnView(TestModule(), 102, &TestForm::Proc, nullptr, 0, TVIEW_TRANSFER, nullptr,
                                     &form,
                                     {{1, kFieldRadio, period},
                                      {2, kFieldRadio, period},
                                      {3, kFieldPickList, bank.NewBinder(), banks},
                                      {6, kFieldLayoutChoice, sendBy.NewBinder()},
                                      {5, FieldEntry::SubForm(&Part::Proc, &part)}});
        });
    }
    void TearDown() override {
        // A test may have closed the window already, and then there is no handle left to send to.
        if (!form.isDestroyed)
            ScriptThread::Step([this] { SendMessageA(form.window->handle, kWmCloseNow, 0, 0); });
        // Only after the window is gone, because its field uses this list.
        PickListDelete(banks);
    }

    PickListTag* banks = PickListNew();
    TestValue<int16_t> year;
    TestValue<int32_t> bank;
    TestValue<int16_t> sendBy;
    Part part;
    TestForm form;
    User user;
};

TEST_F(ChoiceTest, ARadioButtonTakesOverFromTheOthers) {
    user.Expect("This Year", "Yes");
    user.Click("Last Year");
    EXPECT_EQ(year.value, 2);
    user.Expect("This Year", "No");
    user.Expect("Last Year", "Yes");
}

TEST_F(ChoiceTest, TabComesToTheMarkedAnswerAndPassesTheOthers) {
    user.Click("Last Year");
    const auto tab = [this](bool backward) {
        ScriptThread::Step([=, this] { Input::MoveFocus(form.window, backward); });
        return FormMgrGetCurObj(form.window->manager);
    };
    // Starts from "Last Year", which is field 2 and the marked one.
    EXPECT_EQ(tab(false), 3);
    EXPECT_EQ(tab(true), 2);
    EXPECT_EQ(tab(true), 1);
    EXPECT_EQ(tab(true), 64);
    // Going forward from 64 passes the unmarked button 1 and lands on 2, although going backward
    // from 2 did stop at 1.
    EXPECT_EQ(tab(false), 2);
}

TEST_F(ChoiceTest, AChoiceStoresItsNumber) {
    user.Expect("Bank", "First Bank");
    user.Choose("Bank", "Second Bank");
    EXPECT_EQ(bank.value, 9);
    user.Type("Bank", "Third Bank");
    user.ExpectMessage("not in the list");
    user.Answer("OK");
    // The refused text leaves the last good choice in place.
    EXPECT_EQ(bank.value, 9);
}

TEST_F(ChoiceTest, TheLayoutMayNameTheChoices) {
    // SetUp gives this field no list, unlike the bank. Its choices come from the layout, where
    // "Mail" counts as 3.
    user.Expect("Send by", "E-mail");
    user.Choose("Send by", "Mail");
    EXPECT_EQ(sendBy.value, 3);
}

TEST_F(ChoiceTest, ASubFormWithEditsIsSavedInPlaceOfItsWindow) {
    user.Type("Discount", "5");
    EXPECT_EQ(part.discount.value, BalCreate(0, 5, 0));
    // Typing has filled both logs; they are emptied so that only the events of the saving are
    // compared.
    part.log.clear();
    form.TakeLog();
    ScriptThread::Step(
        [this] { FormMgrPostBtnClick(form.window->manager, kClickRecordAndClose, kButtonOk, 0); });
    EXPECT_EQ(part.log, "14 58 89 88 2 3 90 5 29 ");
    // The window hears far fewer events than its sub-form, which did the saving in its place.
    EXPECT_EQ(form.TakeLog(), "14 105 29");
}

TEST_F(ChoiceTest, OfTwoButtonsWithOneIdTheSubFormsCounts) {
    part.log.clear();
    form.TakeLog();
    user.Click("Revert");
    EXPECT_EQ(part.log, "67 13 ");
    // With the sub-form hidden, the same click gets to the window's own button, number 64, and the
    // window hears the two events that the sub-form heard before.
    ScriptThread::Step([this] { FormMgrHideObj(form.window->manager, 5); });
    user.Click("Revert");
    EXPECT_EQ(form.TakeLog(), "67/64 13/64");
}

TEST_F(ChoiceTest, ASubFormGrowsWithItsFrame) {
    ScriptThread::Step([this] { Input::Resize(form.window, 400, 200); });
    // The field belongs to the sub-form but is found through the window. It is 300 wide in a
    // window of 400, so it has followed the frame.
    FormObjTag* field = FormWinGetObjHandle(form.window, 51);
    EXPECT_EQ(field->rect.right - field->rect.left, 300);
}

// --- Commands ---

class TestCommand : public FormCommand {
  public:
    // The log is only borrowed. It belongs to the form object of the test, which outlives the
    // window that Execute closes.
    explicit TestCommand(std::string* log) : FormCommand(TestModule(), "test_command"), m_log(log) {}
    int32_t Execute(const char* arguments, const KXCommandMap*, FormWinTag* window) const override {
        *m_log += std::string("runs with ") + arguments + " ";
        FormWinAbort(window);  // its own map goes with the window
        return kOk;
    }

  private:
    std::string* m_log;
};

TEST_F(ChoiceTest, ACommandRunsAfterWhatIsTypedIsStored) {
    form.window->commands->Add(new TestCommand(&form.log));
    FormObjTag* field = FormWinGetObjHandle(form.window, 51);
    // Leaves the text in the field without storing it, so it is the command that has to bring the
    // storing about.
    ScriptThread::Step([field] { Input::Type(field, "x"); });
    form.TakeLog();
    ScriptThread::Step([this] { Input::RunCommand(form.window, "kxw:test_command?a=1"); });
    // "x" is no amount and can't be stored, so the command is stopped before it runs.
    EXPECT_EQ(form.TakeLog(), "137");
    user.Answer("OK");
    ScriptThread::Step([field] { Input::Type(field, "8"); });
    ScriptThread::Step([this] { Input::RunCommand(form.window, "kxw:test_command?a=1"); });
    EXPECT_EQ(part.discount.value, BalCreate(0, 8, 0));
    // This time 8 is stored first and then the command runs; the events after it come from the
    // window it closes.
    EXPECT_EQ(form.TakeLog(), "137 runs with a=1 5 105 29");
}

}  // namespace
