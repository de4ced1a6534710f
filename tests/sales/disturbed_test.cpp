// An invoice that others get in the way of while it is entered, and entries nobody would expect: money stays
// right, and nothing typed is lost.

#include <sys/resource.h>

#include <csignal>
#include <random>
#include <thread>

#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "host/services/mailclientlink/outbox.h"
#include "tests/support/bookrules.h"
#include "tests/support/places.h"
#include "tests/support/sale.h"

namespace {

struct DisturbedTest : SalesTest {
    void Fill(const char* customer) {
        user.Type("Customer:Job", customer);
        user.Cell(1, "Item", "Fitting");
        user.Type("Memo", "two hours");
    }
};

TEST_F(DisturbedTest, ARecordDeletedByAnotherUserIsNamedAndCanBeReplaced) {
    CName guest;
    guest.SetName("Guest");
    guest.SetType(KxEnumerations::kNameCustomer);
    ASSERT_TRUE(guest.Save());
    OtherProgram other(PathOf("sample.brn"));
    const std::string recNum = std::to_string(guest.GetRecNum());
    OpenInvoice();
    Fill("Guest");

    // The first save meets a lock and the second a missing record, so the lock has to be given
    // back before the deletion. Otherwise both saves would stop for the same reason.
    ASSERT_EQ(other.Ask("lock 4 2 " + recNum), "granted");
    user.Click("Save & Close");
    user.ExpectMessage(other.Ask("name") + " is changing Guest at the moment");
    user.Answer("OK");
    other.Ask("unlock");
    ASSERT_EQ(other.Ask("sql DELETE FROM name WHERE id = " + recNum), "done");
    user.Click("Save & Close");
    user.ExpectMessage("Guest was deleted by someone else");
    user.Answer("OK");
    user.Expect("Memo", "two hours");
    user.Type("Customer:Job", "Cooper Interiors");
    user.Click("Save & Close");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    // One untaxed Fitting is 55.00, so the two refused saves have added nothing to it.
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "55.00");
}

TEST_F(DisturbedTest, WhatIsTypedStaysWhenItsNameIsDeletedAndTheSaveTellsIt) {
    constexpr int16_t kMemo = 643;
    CName guest;
    guest.SetName("Guest");
    guest.SetType(KxEnumerations::kNameCustomer);
    ASSERT_TRUE(guest.Save());
    OpenInvoice();
    Fill("Guest");
    // Typing and deletion share one step, so nothing else is done between them and the name goes
    // while the memo is still being typed.
    ScriptThread::Step([&] {
        Input::Type(FormWinGetObjHandle(FrontFormWindow(), kMemo), "three hours");
        EXPECT_TRUE(guest.Delete());
    });
    user.Expect("Customer:Job", "Guest");
    user.Expect("Memo", "three hours");
    user.Click("Save & Close");
    user.ExpectMessage("Guest was deleted by someone else");
    user.Answer("OK");
    // The same name typed again must count as unknown. If it still led to the deleted record, the
    // save would be refused once more.
    user.Type("Customer:Job", "Guest");
    user.ExpectMessage("no name called \"Guest\"");
    user.Answer("Quick Add");
    user.Click("Save & Close");
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

// Another program saves between the checks and the save, which waits for its turn meanwhile.
TEST_F(DisturbedTest, NoTwoInvoicesGetTheSameNumberAndNoPieceIsSoldTwice) {
    StockPrefs().SetPreventNegativeQOH(true);
    OtherProgram other(PathOf("sample.brn"));
    // In the first round the number is taken and the save goes through under another one. In the
    // second the stock is emptied too, so the save is refused and the invoice keeps its number.
    for (const bool isSoldOut : {false, true}) {
        Sale<CInvoice> sale("Cooper Interiors");
        sale.Add("Pendant Lamp");
        const std::string number = sale->GetDocNum();
        ASSERT_EQ(sale->PreLockValidate(), kOk);
        ASSERT_EQ(sale->Lock(nullptr), kOk);
        ASSERT_EQ(sale->PostLockValidate(), kOk);
        // All checks are passed and the invoice is locked before the other program takes its turn,
        // so what changes from here on can be noticed only inside Save.
        ASSERT_EQ(other.Ask("lock " + std::to_string(int(LockGroup::kNumber)) + " 65535"), "granted");
        // Save blocks this thread, so the changes need one of their own. The pause lets Save begin
        // to wait, and the unlock comes last so that Save goes on only after the changes are made.
        std::thread meanwhile([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            other.Ask("sql UPDATE line SET document = '" + number +
                      "' WHERE place = 0 AND document = '1104'");
            if (isSoldOut) other.Ask("sql UPDATE stock SET quantity = 0");
            other.Ask("unlock");
        });
        EXPECT_EQ(sale->Save(true), isSoldOut ? kErrNegativeInventory : kOk);
        meanwhile.join();
        EXPECT_EQ(sale->GetDocNum() == number, isSoldOut);
        sale->Unlock();
    }
}

TEST_F(DisturbedTest, NobodySavesBeforeItIsHisTurn) {
    OtherProgram other(PathOf("sample.brn"));
    Sale<CInvoice> sale("Cooper Interiors");
    sale.Add("Fitting");
    ASSERT_EQ(sale->PreLockValidate(), kOk);
    ASSERT_EQ(sale->Lock(nullptr), kOk);
    ASSERT_EQ(other.Ask("lock " + std::to_string(int(LockGroup::kNumber)) + " 65535"), "granted");
    // Here nobody gives the turn back, so Save has to give up by itself. The same invoice, still
    // locked, must then be storable once the turn is free.
    EXPECT_EQ(sale->Save(true), kErrNotStored);
    EXPECT_THAT(CompanyFile::WhyNotStored(), testing::HasSubstr("Another program was writing"));
    other.Ask("unlock");
    EXPECT_EQ(sale->Save(true), kOk);
    sale->Unlock();
}

// He was asked about all that was missing before, and nobody has to wait while he reads.
TEST_F(DisturbedTest, WhoeverTakesWhatIsSoldAtTheLastMomentIsAskedInsideTheSave) {
    StockPrefs().SetAvailIsOnHandMinusOnSO(true);
    StockPrefs().SetWarnSalesQty(1);
    OtherProgram other(PathOf("sample.brn"));
    const std::string turn = "lock " + std::to_string(int(LockGroup::kNumber)) + " 65535";
    // Plenty of stock keeps the early checks silent, and it is emptied while Save waits for its
    // turn. The answer is set beforehand because the question comes in the middle of Save.
    const auto save = [&](auto& sale, _BOConfirmType answer) {
        sale.Add("Pendant Lamp");
        sale.confirm->answer = answer;
        other.Ask("sql UPDATE stock SET quantity = 90000000");
        EXPECT_EQ(sale->PreLockValidate(), kOk);
        EXPECT_EQ(sale->Lock(nullptr), kOk);
        EXPECT_EQ(sale.confirm->asked, "");
        EXPECT_EQ(other.Ask(turn), "granted");
        std::thread meanwhile([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            other.Ask("sql UPDATE stock SET quantity = 0");
            other.Ask("unlock");
        });
        const HRESULT result = sale->Save(true);
        meanwhile.join();
        EXPECT_THAT(sale.confirm->asked, testing::HasSubstr("Pendant Lamp: -"));
        sale->Unlock();
        return result;
    };
    for (const _BOConfirmType answer : {kConfirmNo, kConfirmYes}) {
        // A No ends the save with kErrTold and a Yes lets it through, for invoices and sales
        // orders alike.
        const HRESULT expected = answer == kConfirmYes ? kOk : kErrTold;
        Sale<CInvoice> invoice("Cooper Interiors");
        EXPECT_EQ(save(invoice, answer), expected);
        Sale<CSalesOrder> order("Cooper Interiors");
        EXPECT_EQ(save(order, answer), expected);
    }
}

TEST_F(DisturbedTest, APageWithoutRoomOnTheDiskDoesNotCountAsWritten) {
    Sale<CInvoice> sale("Cooper Interiors");
    sale.Add("Fitting");
    // Writing past the file size limit raises this signal, which by default ends the process.
    // Ignored, it turns into a failed write that WriteFormPDF can report.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered. The hard one stays as it was, since an ordinary process
    // couldn't raise it again.
    const rlimit small = {1000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const bool isWritten = WriteFormPDF(*sale.trans, PathOf("form.pdf").c_str());
    // The limit holds for the whole process, so it is lifted before anything else is written.
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(isWritten);
    EXPECT_FALSE(std::filesystem::exists(PathOf("form.pdf")));
}

// Somebody enters, sends and deletes invoices until his program is killed.
TEST_F(DisturbedTest, AProgramKilledAtItsWorkLeavesBooksThatAgreeAndWholeMessages) {
    constexpr int kKills = 15, kInvoices = 100;
    const std::string script = PathOf("work.play");
    std::ofstream work(script);
    for (int n = 0; n < kInvoices; ++n) {
        work << "open invoice\ntype \"Customer:Job\" \"Cooper Interiors\"\ncell 1 Item \"Desk Lamp\"\n"
             << "click \"E-mail Invoice\"\nclick Send\n";
        if (n == 0) work << "answer OK\n";  // where messages wait is told once
        work << "click \"Delete Invoice\"\nanswer Yes\nclose\n";
    }
    work.close();
    std::mt19937 random(20261226);
    // The first round that fails ends the loop, so the damaged books are not worked on further.
    // The counter hides the system call of the same name, hence the leading :: below.
    for (int kill = 0; kill < kKills && !HasFailure(); ++kill) {
        const size_t sent = OutBox::List().size();
        const pid_t process = fork();
        if (process == 0) {
            execl(kBrennickProgram, "brennick", "play", script.c_str(), PathOf("sample.brn").c_str(),
                  nullptr);
            // Reached only if the program can't be started. _exit leaves the copied test process
            // without running its cleanup, and 127 then shows up in the status.
            _exit(127);
        }
        int status = 0;
        pid_t ended = 0;
        // A new message in the Out Box shows that the work is under way, so the kill can't fall
        // into the start of the program. A child that ends early leaves the loop through waitpid.
        while (OutBox::List().size() == sent && (ended = waitpid(process, &status, WNOHANG)) == 0)
            usleep(1000);
        ASSERT_EQ(ended, 0) << "its work ended by itself, with status " << status;
        // Up to a tenth of a second more, so that each kill hits the work at another point.
        usleep(random() % 100'000);
        ::kill(process, SIGKILL);
        waitpid(process, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status)) << "its work ended by itself, with status " << status;
        Audit("kill " + std::to_string(kill));
    }
    // A message of several parts ends with its closing boundary, so one cut off in the middle of
    // writing lacks these last characters.
    for (const auto& message : OutBox::List()) EXPECT_THAT(Bytes(message), testing::EndsWith("--\r\n"));
}

// 1.005 and 2.3456 are 1.01 and 2.35, and the tax of both 0.28.
TEST_F(DisturbedTest, AmountsAreWholeCents) {
    OpenInvoice();
    Fill("Cooper Interiors");
    user.Cell(1, "Item", "Bulb");
    user.Cell(1, "Amount", "1.005");
    user.Cell(2, "Item", "Delivery");
    user.Cell(2, "Amount", "2.3456");
    // Each line is rounded before it is added: 1.01 + 2.35 + 0.28 = 3.64. Rounding only the sum
    // would give 3.3506 + 0.2764, which is 3.63.
    user.Expect("Total", "3.64");
}

TEST_F(DisturbedTest, WhatWasPaidInAdvanceIsTakenOffHoweverItIsEntered) {
    OpenInvoice();
    Fill("Cooper Interiors");
    user.Cell(2, "Item", "Deposit Received");
    // 55.00 less 20.00 is 35.00 with either sign. A minus that is typed must not be turned round
    // into a plus.
    for (const char* paid : {"20", "-20"}) {
        user.Cell(2, "Amount", paid);
        user.ExpectCell(2, "Amount", "-20.00");
        user.Expect("Total", "35.00");
    }
}

TEST_F(DisturbedTest, ATotalBeyondTheLargestAmountIsRefused) {
    OpenInvoice();
    Fill("Northside School");
    // This amount still fits on its line. Only the 55.00 of the second line carries the total over
    // the limit.
    user.Cell(1, "Amount", "99999999999.99");
    user.Cell(2, "Item", "Fitting");
    user.Click("Save & Close");
    user.ExpectMessage("This amount is too large");
    user.Answer("OK");
    user.Expect("Memo", "two hours");
}

}  // namespace
