// The period up to the closing date belongs to those who know its password.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/screenengine/user.h"

namespace {

// Each test gets a company file of its own in the temporary folder, created before the test and
// deleted after it. The answer is set before a call to MayChange, and question and told are read
// after it.
struct ClosingDate : testing::Test {
    const std::string path = UserTemporaryFolder() + "books.brn";
    const DateType32 closing = CreateDate(31, 12, 2025), before = CreateDate(5, 6, 2025),
                     after = CreateDate(1, 1, 2026);
    User user;
    std::string answer, question, told;  // what the person says, and what the program said

    ClosingDate() {
        ScriptThread::Step([&] { EXPECT_EQ(CreateCompany(path.c_str()), CompanyOpenResult::kOpened); });
    }
    // The company is closed before its file is removed, for the file is in use until then.
    ~ClosingDate() override {
        ScriptThread::Step([] { EXPECT_TRUE(CloseCompany()); });
        std::filesystem::remove(path);
    }

    void Close(const char* password) {
        ScriptThread::Step([&] { SetClosingDate(closing, password); });
    }
    // Returns whether the change was let through. The step can come back while a question is still
    // open, so the result is read only after the question and a possible refusal have been
    // answered.
    bool MayChange(DateType32 loaded, DateType32 edited, bool isOrder = false, bool tellUser = true) {
        HRESULT result = kErrFailure;
        ScriptThread::Step(
            [&] { result = PasswordDateTransAvailable(7, loaded, edited, tellUser, isOrder); });
        question = user.Message();
        // Without a question nothing more is shown, and told keeps its text from an earlier call.
        if (question.empty()) return SUCCEEDED(result);
        user.Answer(answer);
        told = user.Message();
        if (!told.empty()) user.Answer("OK");
        return SUCCEEDED(result);
    }
};

TEST_F(ClosingDate, AsksForThePasswordOfTheClosedPeriodOnly) {
    EXPECT_TRUE(MayChange(before, before));
    Close("Ledger 25");
    // Dates after the closing date need no password, and a null loaded date does not count as
    // closed.
    for (auto [loaded, edited] : {std::pair(after, after), {NullDate(), after}}) {
        EXPECT_TRUE(MayChange(loaded, edited));
        EXPECT_EQ(question, "");
    }
    EXPECT_TRUE(MayChange(before, before, true)) << "an order changes no books";

    answer = "Ledger 25";
    // One closed date of the two is enough, whether a transaction leaves the period or moves into
    // it. The closing date itself still belongs to the period.
    for (auto [loaded, edited] : {std::pair(before, after), {after, before}, {closing, closing}}) {
        EXPECT_TRUE(MayChange(loaded, edited));
        EXPECT_NE(question.find("12/31/2025"), std::string::npos) << question;
    }
    PasswordDisable();
    EXPECT_TRUE(MayChange(before, before));
    PasswordEnable();
    EXPECT_EQ(question, "");
}

TEST_F(ClosingDate, RefusesWhoDoesNotKnowIt) {
    Close("Ledger 25");
    // The password is compared exactly: case, a trailing space and an empty entry all matter.
    for (const char* wrong : {"ledger 25", "", "Ledger 25 "}) {
        answer = wrong;
        EXPECT_FALSE(MayChange(before, before));
        EXPECT_NE(told, "") << wrong;
    }
    // Who cancels is refused too, but without a second message.
    answer = "Cancel";
    EXPECT_FALSE(MayChange(before, before));
    EXPECT_EQ(told, "");
    EXPECT_FALSE(MayChange(before, before, false, false));
    EXPECT_EQ(question, "") << "nobody may be asked";

    // The company is still open here, so what was just written may stand in the write-ahead log
    // beside the file. A file that does not exist reads as empty and passes.
    for (const char* part : {"", "-wal"}) {
        std::ifstream file(path + part, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        EXPECT_EQ(bytes.find("Ledger 25"), std::string::npos) << "the password itself is stored";
    }
}

TEST_F(ClosingDate, AsksWithoutAPasswordWhetherItIsMeant) {
    Close("");
    for (const char* said : {"Yes", "No"}) {
        answer = said;
        EXPECT_EQ(MayChange(before, before), answer == "Yes");
        EXPECT_NE(question.find("12/31/2025"), std::string::npos) << question;
    }
    // With no password set, silence means consent, whereas a closing date with a password refuses
    // when it may not ask.
    EXPECT_TRUE(MayChange(before, before, false, false));
    EXPECT_EQ(question, "") << "nobody may be asked";
}

}  // namespace
