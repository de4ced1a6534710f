// examples/a-whole-year.play, which checks its own balances, with the audit after every line.

#include <fstream>

#include "app/playscript.h"
#include "host/books/hostservices/session.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/view.h"
#include "tests/support/salestest.h"
#include "tests/wholebooks/audit.h"
#include "tests/wholebooks/clerk.h"

namespace {

// Marks both tips as already asked before the script starts, so that neither should interrupt it.
struct AWholeYear : SalesTest {
    void SetUp() override {
        StartApplication();
        for (int32_t tip : {kTipAboutEstimates, kTipAboutShippingLabels}) SetOneTimeMessageAsked(tip);
    }
};

TEST_F(AWholeYear, PassesTheAuditAfterEveryStepAndCanBeTakenBack) {
    const std::string path = SourcePath("examples/a-whole-year.play");
    std::ifstream script(path);
    int audits = 0;
    ASSERT_TRUE(PlayLines(script, path, [&audits] {
        // Steps with no system open or a message box in front are neither audited nor counted.
        if (!SystemIsOpen() || FrontMessageBox()) return;
        ++audits;
        // Throwing hands the audit's finding to PlayLines at the step where it turned up.
        if (const std::string wrong = WhatIsWrongInTheBooks(); !wrong.empty()) throw User::Error(wrong);
    }));
    // Without this, a run that skipped nearly every audit could pass; 300 fails, 301 passes.
    EXPECT_GT(audits, 300);
    Clerk clerk(0);
    clerk.DeleteEverything();
    EXPECT_EQ(WhatIsLeftInTheBooks(), "") << clerk.GetLastJob();
}

}  // namespace
