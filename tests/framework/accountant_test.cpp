// What the accountant is told of the transaction that he is asked about: always as it is recorded.

#include <fstream>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/commandmap.h"
#include "src/framework/askaccountant.h"
#include "src/framework/transactionform.h"
#include "tests/support/billtest.h"
#include "tests/support/plaintransfer.h"

namespace {

using testing::HasSubstr;

// Sends a question about the transaction in the front window to the accountant, and checks the
// line of name=value pairs that this leaves in a file. A test opens a window, runs the command
// through Ask and looks at what Kept reads back, which stays empty as long as nothing was sent.
// Refusals, recording on demand and a change made behind the window are gone through in this way.
struct AccountantTest : BillTest {
    const std::string kept = PathOf("books - questions to the accountant.txt");

    void Ask(const char* command = "check_AMCClientAskTxn") {
        ScriptThread::Step([command] { ExecuteCommandInCurrentContext(command); });
    }
    // Reads the first line. A file that doesn't exist gives an empty string, which is how the
    // tests see that nothing was sent.
    std::string Kept() const {
        std::ifstream file(kept);
        std::string line;
        std::getline(file, line);
        return line;
    }
};

TEST_F(AccountantTest, HearsOfTheRecordedTransaction) {
    Open();
    Ask();
    user.ExpectMessage("nothing to record yet");
    user.Answer("OK");

    user.Type("Vendor", "Ashford Timber");
    user.Type("Ref. No.", "A&1=2");
    user.Type("Memo", "half of May");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Amount", "10");
    // What is merely typed isn't sent: "No" must leave neither a file nor a posting, and the typed
    // memo stays in the window.
    Ask();
    user.ExpectMessage("must be recorded before continuing");
    user.Answer("No");
    EXPECT_EQ(Kept(), "");
    EXPECT_EQ(Balances(), "");
    EXPECT_EQ(user.Field("Memo"), "half of May");

    Ask();
    user.Answer("Yes");
    user.ExpectMessage(kept);
    user.Answer("OK");
    EXPECT_EQ(Balances(), "Accounts Payable -10.00, Rent 10.00");
    const uint32_t recNum = FrontForm()->GetTransaction()->GetRecNum();
    EXPECT_THAT(Kept(), HasSubstr("Participant=Client&ClientCompanyID="));
    EXPECT_THAT(Kept(), HasSubstr("&TransType=Bill&TransID=" + std::to_string(recNum) + "&Date="));
    // Values are percent-encoded, so that the "&" and "=" within "A&1=2" can't be taken for the
    // separators between the pairs.
    EXPECT_THAT(Kept(), HasSubstr("&DocNo=A%261%3D2&Account=Accounts%20Payable&Name=Ashford%20Timber"
                                  "&Amount=10.00&Memo=half%20of%20May&KXVersion="));
}

TEST_F(AccountantTest, HearsNothingOfASampleCompany) {
    PrefGetPrefHandle()->SetCurrentFileIsSample(true);
    Open();
    Ask();
    user.ExpectMessage("cannot be accessed from a sample company file");
    user.Answer("OK");
    EXPECT_EQ(Kept(), "");
}

// Another program may have changed what the window still shows.
TEST_F(AccountantTest, IsAskedAboutTheLatest) {
    TransTag bill;
    Fill(bill, payables, rent, "10.00");
    bill.GetMaster()->SetView(TVIEW_BILL);
    ASSERT_NE(bill.Record(nullptr), 0);
    const uint32_t recNum = bill.GetMaster()->GetRecNum();
    Open(TVIEW_BILL, recNum);
    OtherProgram other(PathOf("books.brn"));
    EXPECT_EQ(other.Ask("change " + std::to_string(recNum) + " 12.00"), "done");
    Ask();
    EXPECT_THAT(Kept(), HasSubstr("&Amount=12.00&"));

    user.Answer("OK");
    // If the second question wrote nothing, Kept would read the client's line again, so the old
    // file goes first.
    std::remove(kept.c_str());
    Ask("check_AMCAccntAskTxn");  // the accountant asks his client
    EXPECT_THAT(Kept(), HasSubstr("Participant=Acctnt&"));
}

}  // namespace
