// The period up to the closing date belongs to those who know its password.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "host/base/scriptthread.h"
#include "host/baseruntime/files.h"
#include "host/commonkit/usercontact.h"
#include "host/hostservices/permissions.h"
#include "host/hostservices/session.h"
#include "host/settingsstore/prefs.h"

namespace {

struct ClosingDate : testing::Test {
    const std::string path = UserTemporaryFolder() + "books.brn";
    static inline std::string typed, question, told;
    static inline bool isCancelled = false;
    const UserContact usual = GetUserContact();
    const DateType32 closing = CreateDate(31, 12, 2025), before = CreateDate(5, 6, 2025),
                     after = CreateDate(1, 1, 2026);

    ClosingDate() {
        typed = question = told = "";
        isCancelled = false;
        GetUserContact().tell = [](const char* text) { told = text; };
        GetUserContact().askPassword = [](const char* text, Util::TString& answer) {
            question = text;
            answer = typed.c_str();
            return !isCancelled;
        };
        ScriptThread::Step([&] { EXPECT_EQ(CreateCompany(path.c_str()), CompanyOpenResult::kOpened); });
    }
    ~ClosingDate() override {
        ScriptThread::Step([] { EXPECT_TRUE(CloseCompany()); });
        GetUserContact() = usual;
        std::filesystem::remove(path);
    }

    bool MayChange(DateType32 loaded, DateType32 edited, bool isOrder = false, bool tellUser = true) {
        question = "";
        return SUCCEEDED(PasswordDateTransAvailable(7, loaded, edited, tellUser, isOrder));
    }
};

TEST_F(ClosingDate, AsksForThePasswordOfTheClosedPeriodOnly) {
    EXPECT_TRUE(MayChange(before, before));
    SetClosingDate(closing, "Ledger 25");
    EXPECT_TRUE(MayChange(after, after));
    EXPECT_TRUE(MayChange(NullDate(), after));
    EXPECT_TRUE(MayChange(before, before, true)) << "an order changes no books";
    EXPECT_EQ(question, "");

    typed = "Ledger 25";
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
    SetClosingDate(closing, "Ledger 25");
    for (const char* wrong : {"ledger 25", "", "Ledger 25 "}) {
        typed = wrong;
        told = "";
        EXPECT_FALSE(MayChange(before, before));
        EXPECT_NE(told, "") << wrong;
    }
    typed = "Ledger 25";
    isCancelled = true;
    EXPECT_FALSE(MayChange(before, before));
    EXPECT_FALSE(MayChange(before, before, false, false));
    EXPECT_EQ(question, "") << "nobody may be asked";

    for (const char* part : {"", "-wal"}) {
        std::ifstream file(path + part, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        EXPECT_EQ(bytes.find("Ledger 25"), std::string::npos) << "the password itself is stored";
    }

    SetClosingDate(closing, "");
    EXPECT_TRUE(MayChange(before, before));
}

}  // namespace
