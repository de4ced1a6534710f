// Fields that take a record of the company's lists: what they offer, and what a typed name means.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/keycodes.h"
#include "tests/engine/windowtest.h"
#include "tests/lists/listtest.h"

namespace {

using namespace KxEnumerations;

// Three saved accounts and an open form whose object 1 takes an account. The form gives that field
// kAccntBank + 1, and the tests show what it does: the two bank accounts can be typed or chosen,
// while Rent, an expense account, is refused.
class ListFieldTest : public ListTest {
  protected:
    void SetUp() override {
        ListTest::SetUp();
        checking = MakeAccnt("Checking", kAccntBank);
        savings = MakeAccnt("Savings", kAccntBank);
        rent = MakeAccnt("Rent", kAccntExpense);
        ScriptThread::Step([this] {
            FormWinCreateWithTxnView(TestModule(), 101, &TestForm::Proc, nullptr, 0, TVIEW_TRANSFER, nullptr,
                                     &form,
                                     {{1, kFieldElementAdd, account.NewBinder(), kAccntBank + 1},
                                      {2, kFieldLongText, form.memo.NewBinder()}});
        });
        // Drops the events of the opening, so that a log read in a test starts with that test's
        // own steps.
        form.TakeLog();
    }
    void TearDown() override {
        // The window goes before ListTest::TearDown, because it is bound to the account and memo
        // values in this fixture. A test may have closed it already, which isDestroyed tells.
        if (!form.isDestroyed)
            ScriptThread::Step([this] { SendMessageA(form.window->handle, kWmCloseNow, 0, 0); });
        ListTest::TearDown();
    }

    CAccnt checking, savings, rent;
    TestValue<CAccnt> account;
    TestForm form;
    User user;
};

TEST_F(ListFieldTest, TakesATypedNameOfItsView) {
    user.Type("Account", "savings");
    EXPECT_TRUE(account.value == savings);
    EXPECT_EQ(user.Field("Account"), "Savings");
    user.Type("Account", "");
    EXPECT_FALSE(account.value.IsValid());
    // Rent exists, so the field complains of its type in place of offering to add it, and the
    // focus stays on object 1.
    user.Type("Account", "Rent");
    user.ExpectMessage("is in the list with another type, and can't be used here");
    EXPECT_EQ(user.Message().find("same person"), std::string::npos);  // which is for names
    user.Answer("OK");
    EXPECT_EQ(FormWinGetCurObj(form.window), 1);
}

TEST_F(ListFieldTest, StoresAChoiceAtOnceUnlessItsFormRefuses) {
    // A nonzero answer to this event refuses the choice. It has to be cleared before the second
    // Choose, which would be refused as well.
    form.answers[kFormEntryChosen] = 1;
    EXPECT_THROW(user.Choose("Account", "Checking"), User::Error);
    form.answers.clear();
    user.Choose("Account", "Checking");
    EXPECT_TRUE(account.value == checking);
    // Choosing can take just what the list offers, so Rent fails here without the message that
    // typing it brings.
    EXPECT_THROW(user.Choose("Account", "Rent"), User::Error);
}

TEST_F(ListFieldTest, AsksBeforeItUsesAnInactiveRecord) {
    savings.SetIsHidden(true);
    ASSERT_TRUE(savings.Save());
    // The hidden account is left out of the offered entries but can still be typed, and then the
    // field asks first.
    EXPECT_THROW(user.Choose("Account", "Savings"), User::Error);
    user.Type("Account", "Savings");
    user.ExpectMessage("inactive");
    user.Answer("No");
    EXPECT_FALSE(account.value.IsValid());
    // After "No" the typed name is still waiting in the field and nothing is stored, so leaving
    // the field asks again.
    ScriptThread::Step([this] { Input::MoveFocus(form.window, false); });
    user.Answer("Yes");
    EXPECT_TRUE(account.value == savings);
}

TEST_F(ListFieldTest, EnterGoesToTheNextFieldWhereTheCompanyWantsIt) {
    PrefGetPrefHandle()->SetCrIsTab(true);
    ScriptThread::Step([this] { Input::Focus(FormWinGetObjHandle(form.window, 1)); });
    user.Press(kKeyEnter);
    EXPECT_EQ(FormWinGetCurObj(form.window), 2);
    // The preference belongs to the company and not to the form. With it off, the next Enter
    // leaves the focus on object 2.
    PrefGetPrefHandle()->SetCrIsTab(false);
    user.Press(kKeyEnter);
    EXPECT_EQ(FormWinGetCurObj(form.window), 2);
}

TEST_F(ListFieldTest, AddsANameThatIsNotThere) {
    user.Type("Account", "Petty Cash");
    user.ExpectMessage("Petty Cash");
    user.Answer("Cancel");
    // Cancel must end the matter before event 158, which the log shows for the name that is really
    // added below.
    EXPECT_EQ(form.log.find("158"), std::string::npos);
    ScriptThread::Step([this] { Input::MoveFocus(form.window, false); });
    user.Answer("Quick Add");
    EXPECT_STREQ(account.value.GetName(), "Petty Cash");
    // Quick Add asks for no type. The new account gets the one that the field is limited to.
    EXPECT_EQ(account.value.GetType(), kAccntBank);
    EXPECT_NE(form.log.find("158/1 11/1 15/1"), std::string::npos);
}

}  // namespace
