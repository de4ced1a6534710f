#pragma once
// A new company with payroll (wages.h), and a second program that plays a script in it.

#include <gmock/gmock.h>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/term.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "tests/payroll/wages.h"
#include "tests/support/bookrules.h"
#include "tests/support/places.h"
#include "tests/support/salestest.h"

using testing::HasSubstr;

struct PayrollTest : SalesTest {
    void SetUp() override {
        StartApplication();
        ASSERT_EQ(CreateCompany(Company().c_str()), CompanyOpenResult::kOpened);
        ScriptThread::Step(&SetUpPayroll);
    }
    void TearDown() override {
        Audit("the test");
        SalesTest::TearDown();
    }

    std::string Company() const { return PathOf("books.brn"); }
    void Switch(const std::string& settings) {
        const std::string file = PathOf("remote") + std::to_string(FilesInFolder());
        Write(file, settings);
        setenv("BRENNICK_REMOTE", file.c_str(), 1);
    }
    void Refused(const char* why) {
        user.ExpectMessage(why);
        user.Answer("OK");
    }
    static std::string Balance(const char* account) {
        return Money2Str(CAccnt(AccountNamed(account).GetRecNum()).GetTotalEndingBal()).c_str();
    }
    static int64_t CountOf(TViewType view) {
        Sql row("SELECT count(*) FROM master WHERE view = ?");
        return row.With(view).Next() ? row.Int(0) : 0;
    }

    static bool EndsWell(pid_t other) {
        int status = 0;
        return waitpid(other, &status, 0) == other && status == 0;
    }
    static void KillWhen(pid_t other, const std::function<bool()>& isFarEnough) {
        while (!isFarEnough()) ASSERT_EQ(waitpid(other, nullptr, WNOHANG), 0);
        kill(other, SIGKILL);
        waitpid(other, nullptr, 0);
    }
};
