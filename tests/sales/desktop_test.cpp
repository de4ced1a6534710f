// The windows that were open when a company was closed are there again when a person opens it.

#include "host/books/hostservices/session.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/view.h"
#include "tests/support/putaway.h"
#include "tests/support/salestest.h"

namespace {

using KeptDesktop = SalesTest;

TEST_F(KeptDesktop, EachWindowComesBack) {
    // Marked as asked already, so that this tip can't turn up where no message is expected.
    SetOneTimeMessageAsked(kTipAboutEntryNumbers);
    ScriptThread::Step(&RestoreDesktop);
    for (const char* command :
         {"invoice", "cashsale", "creditmemo", "recvpmts", "purchord", "bill", "check", "paybills", "genjrnl",
          "transfer", "adjust_qoh", "buildassembly", "transferinventory", "change_item_prices"}) {
        user.Open(command);
        // Copied, because the window is gone once the company is opened again. Only
        // RestoreDesktop, a step of its own, brings it back.
        const std::string title = FrontFormWindow()->title.c_str();
        ScriptThread::Step(
            [this] { EXPECT_EQ(OpenCompany(PathOf("sample.brn").c_str()), CompanyOpenResult::kOpened); });
        EXPECT_FALSE(FrontFormWindow());
        ScriptThread::Step(&RestoreDesktop);
        EXPECT_EQ(user.Message(), "") << command;
        // Without a window the title counts as empty, so a missing one fails the comparison
        // instead of crashing.
        EXPECT_EQ(FrontFormWindow() ? FrontFormWindow()->title.c_str() : "", title);
        // Each command starts without the window of the one before, which would otherwise be kept
        // as well.
        PutAllAway();
    }
}

}  // namespace
