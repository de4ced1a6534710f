// A clerk and a bookkeeper in the books of one shop. Each has a window open while the other changes what
// stands in it; both are told as scripts, and the other one's is played by another program.

#include <sstream>

#include "app/companycommands.h"
#include "app/playscript.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "tests/company/testcompany.h"
#include "tests/support/putaway.h"

namespace {

// A tent is sold for 105.00, 5.00 of it tax.
constexpr char kShop[] = R"~(
open "preferences"
click "Sales Tax"
click "Sales are taxed"
type "Most common tax" "State"
answer "Set Up"
type "Tax Rate (%)" "5"
type "Tax Agency" "State Revenue"
answer "Quick Add"
click "Save"
click "Save"
open "Chart of Accounts"
click "New"
type "Name" "Checking"
type "Account Type" "Bank"
click "Save"
click "New"
type "Name" "Sales"
type "Account Type" "Income"
click "Save"
close
open "Items"
click "New"
type "Name" "Tent"
type "Sales Price" "100"
type "Income Account" "Sales"
click "Save"
close
)~";

struct Case {
    const char* name;
    const char* before;     // what the first has done, up to his open window
    const char* meanwhile;  // the other's work
    const char* after;      // and what the first meets then
};

struct Together : CompanyTest, testing::WithParamInterface<Case> {
    void SetUp() override {
        StartApplication();
        SetOneTimeMessageAsked(kTipAboutEstimates);
        ASSERT_EQ(CreateNamedCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        Play(kShop);
    }
    void TearDown() override {
        PutAllAway();
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }
    static void Play(const char* lines) {
        std::istringstream script(lines);
        ASSERT_TRUE(PlayLines(script, "first"));
    }
};

TEST_P(Together, WhatTheOtherChangesMeanwhileIsToldBeforeItIsTyped) {
    ASSERT_NO_FATAL_FAILURE(Play(GetParam().before));
    int status = -1;
    waitpid(StartPlaying(GetParam().meanwhile), &status, 0);
    ASSERT_EQ(status, 0);
    Play(GetParam().after);
}

const Case kCases[] = {
    {"ADeletedInvoice",
     R"(open "Create Invoices"
        type "Customer:Job" "Ann Abbott"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save & New"
        type "Customer:Job" "Bob Baker"
        answer "Quick Add"
        cell 1 "Item" "Tent"
        click "Save & Close"
        open invoice 1)",
     R"(open invoice 1
        click "Delete Invoice"
        answer Yes)",
     R"(expect message "has deleted invoice 1 of 105.00 for Ann Abbott. The window moves on"
        answer OK
        expect "Customer:Job" "Bob Baker")"},
};

INSTANTIATE_TEST_SUITE_P(, Together, testing::ValuesIn(kCases),
                         [](const auto& info) { return info.param.name; });

}  // namespace
