// What a user hears: why something was refused, who else is at work, what becomes of lines without a class.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/libraries.h"
#include "src/framework/approvals.h"
#include "src/framework/companygroup.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/printapproval.h"
#include "src/framework/resultreporting.h"
#include "tests/framework/transferwindow.h"

namespace {

using testing::HasSubstr;

// Passes a result code to the handlers on the script thread. What the user is told comes back as
// the return value of Report or ReportLock, and what the handler returns is left in answer, so a
// test reads answer after the call. True means that the caller need say nothing more.
struct Messages : FormTest {
    TransferWindow* form = nullptr;
    bool answer = false;

    void SetUp() override {
        FormTest::SetUp();
        form = Open(Store("10.00"));
    }
    // The message that is shown, or "" for none; it is answered.
    std::string Told() {
        std::string message = user.Message();
        if (!message.empty()) user.Answer("OK");
        return message;
    }
    std::string Report(HRESULT code, int16_t object = 0) {
        ScriptThread::Step([this, code, object] {
            answer = TxnHandleValidateReturn(code, form->GetTransaction(), form->GetHFormWin(), object);
        });
        return Told();
    }
    std::string ReportLock(HRESULT code, int32_t state, bool restartLater = true) {
        ScriptThread::Step([this, code, state, restartLater] {
            // The lock names this user as its holder; the tests vary its state and the code that
            // comes with it.
            LockReturnInfoType lock{state, CompanyUsers::Self(), 0};
            answer = TxnHandleLockReturn(code, form->GetTransaction(), form->GetHFormWin(), 0, &lock,
                                         restartLater);
        });
        return Told();
    }
};

TEST_F(Messages, TellWhatTheTransactionSaysOfACode) {
    EXPECT_THAT(Report(kErrNoDate), HasSubstr("Enter a date"));
    EXPECT_TRUE(answer);
    EXPECT_THAT(Report(kErrTransferNoAmount, 4), HasSubstr("Enter the amount"));
    // The object passed along, 4, becomes the current one, so the user lands in the field that
    // needs attention.
    EXPECT_EQ(FormWinGetCurObj(form->GetHFormWin()), 4);
    EXPECT_EQ(Report(kErrFailure), "");
    EXPECT_FALSE(answer) << "its caller has to say something";
    // Without a transaction and a window there is nobody to put the code into words, so the caller
    // learns that nothing was said.
    EXPECT_FALSE(TxnHandleReturn(kErrNoDate, nullptr, nullptr, 0));
}

TEST_F(Messages, GiveNoReasonThatBelongsToAnEarlierRefusal) {
    // SQLite now refuses to write, so the save below fails for a reason that the message can give.
    ASSERT_TRUE(Sql("PRAGMA query_only = ON").Run());
    user.Type("Amount", "12.00");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_THAT(Told(), HasSubstr("The company file may no longer be written."));
    ASSERT_TRUE(Sql("PRAGMA query_only = OFF").Run());
    // A check that goes through lies between the two refusals, so the second must fall back on the
    // general text and not repeat that the file cannot be written.
    EXPECT_EQ(form->GetTransaction()->PreLockValidate(), kOk);
    EXPECT_THAT(Report(kErrNotStored), HasSubstr("was not saved. Please try again."));
}

TEST_F(Messages, NameTheNumberThatIsUsedAlready) {
    // The number is set on the transaction directly, past the fields of the window, so the form is
    // asked first whether it may be edited.
    ASSERT_TRUE(form->OnIsEditable());
    form->GetTransaction()->SetDocNum("A-17");
    EXPECT_THAT(Report(kErrNumberUsed), HasSubstr("Transfer number A-17 is already used"));
    EXPECT_FALSE(answer) << "another number may be tried";
}

TEST_F(Messages, SayWhyALockWasRefused) {
    EXPECT_THAT(ReportLock(kErrLockFailed, kLockInUse), HasSubstr("is working with the transfer"));
    // Silent, yet true: for a refused lock the caller has nothing to add, unlike for a failed one
    // below.
    EXPECT_EQ(ReportLock(kErrLockFailed, kLockRefused), "");
    EXPECT_TRUE(answer);
    EXPECT_EQ(ReportLock(kErrLockFailed, kLockFailed), "");
    EXPECT_FALSE(answer) << "the caller has to say something";
    // This code says that the user has heard already, so the state of the lock no longer matters.
    EXPECT_EQ(ReportLock(kErrTold, kLockInUse), "");
    EXPECT_TRUE(answer);
    // A code that is not about locks gets its usual message, even with a lock in use beside it.
    EXPECT_THAT(ReportLock(kErrNoDate, kLockInUse), HasSubstr("Enter a date"));

    user.Type("Amount", "99.00");
    // Without the restart the typed 99.00 stays in the window; with it, two lines down, the window
    // is loaded again and shows the stored 10.00.
    EXPECT_THAT(ReportLock(kErrLockFailed, kLockChanged, false), HasSubstr("changed"));
    EXPECT_EQ(user.Field("Amount"), "99.00");
    EXPECT_THAT(ReportLock(kErrLockFailed, kLockChanged), HasSubstr("changed"));
    EXPECT_EQ(user.Field("Amount"), "10.00") << "as it is stored";
}

TEST_F(Messages, AskAboutTransactionsWithoutAClass) {
    PrefGetPrefHandle()->SetUseClasses(true);
    EXPECT_FALSE(form->AreTransactionClassesDefined(CTransactionForm::kClassesBelowFirstLine));
    EXPECT_TRUE(form->AreTransactionClassesDefined(CTransactionForm::kClassesOptional));
    CClass sales;
    sales.SetName("Sales");
    ASSERT_TRUE(sales.Save());
    ASSERT_TRUE(form->OnIsEditable());
    form->GetTransaction()->GetTarget(1)->SetClass(sales);
    EXPECT_TRUE(form->AreTransactionClassesDefined(CTransactionForm::kClassesBelowFirstLine));
    EXPECT_FALSE(form->AreTransactionClassesDefined(CTransactionForm::kClassesOnAllLines));

    auto ask = [this] {
        // The step stays in the prompt until a button is clicked, so answer holds the result only
        // after the tests below have clicked one.
        ScriptThread::Step([this] { answer = TxnDisplayClassMissingPrompt(kClassMissingOnTransaction); });
        EXPECT_THAT(user.Message(), HasSubstr("has no class"));
    };
    ask();
    user.Answer("Record Anyway");
    EXPECT_TRUE(answer);
    ask();
    // Help opens a message of its own; once that is closed, the question is still waiting and
    // needs its answer.
    user.Answer("Help");
    user.Answer("OK");
    user.Answer("Go Back");
    EXPECT_FALSE(answer);
}

TEST_F(Messages, PrintingAnotherWindowLeavesThisOneAlone) {
    PrefGetPrefHandle()->SetSaveTransBeforePrint(true);
    // The handler belongs to this form. A request for another window, here null, passes it without
    // a question even though the form has an unsaved amount.
    TabrixPrintApprovalHandler handler(form);
    auto mayPrint = [](FormWinTag* window) {
        FormPrintApproval request(window);
        return Approve<FormPrintApproval>::ApproveAll(&request).Succeeded();
    };
    user.Type("Amount", "20.00");
    EXPECT_TRUE(mayPrint(nullptr));
    // This request is for the form itself and stops at the question whether to save, so it runs as
    // a step that the user can answer. "No" refuses the printing as well.
    ScriptThread::Step([&] { answer = mayPrint(form->GetHFormWin()); });
    user.Answer("No");
    EXPECT_FALSE(answer);
}

TEST(Approvals, NothingFollowsASaveByItself) {
    // No handler is set up here, so these are the answers by default: the first request fails and
    // the second succeeds.
    EXPECT_TRUE(ApproveUIPostTransChangedAction(kReverseSavedEntry).ApproveAll().Failed());
    EXPECT_TRUE(ApproveUITransChanged(ApproveUITransChangedFields(15)).ApproveAll().Succeeded());
}

// --- Company groups ---

const char* g_properties = nullptr;
// Stands in for the library's function. It takes no arguments, so the text it returns is passed
// through the global.
const char* Properties() {
    return g_properties;
}

TEST(CompanyGroup, OnlyItsMembersMaySave) {
    User user;
    // Tells three outcomes apart: "yes", "no" for a silent refusal, and "told" when a message came
    // up.
    auto maySave = [&user] {
        bool may = false;
        ScriptThread::Step([&may] { may = MayUserSaveInCompanyGroup(); });
        if (user.Message().empty()) return may ? "yes" : "no";
        user.Answer("OK");
        return "told";
    };
    EXPECT_STREQ(maySave(), "told") << "nobody is signed in";
    // From here on the function is found under the library's name; before that, the check could
    // only report that nobody is signed in.
    LibraryEntry entry("ManagedExtensions.dll", "GetLoggedInProperties", &Properties);
    // One "1" is enough to save. Two clear "0" answers refuse with a message, while an answer that
    // lacks a property, cannot be read or is null refuses without one.
    const struct {
        const char *properties, *answer;
    } cases[] = {
        {R"({"IsUserMMA":"1","IsUserPartOfRealm":"0"})", "yes"},
        {R"({"IsUserMMA":"0","IsUserPartOfRealm":"1"})", "yes"},
        {R"({"IsUserMMA":"0","IsUserPartOfRealm":"0"})", "told"},
        {R"({"IsUserMMA":"1"})", "no"},
        {"<html>", "no"},
        {nullptr, "no"},
    };
    for (const auto& each : cases) {
        g_properties = each.properties;
        EXPECT_STREQ(maySave(), each.answer) << (each.properties ? each.properties : "");
    }
}

}  // namespace
