// Seeded random work in all windows, audited after every job.
//
// For a long run: BRENNICK_SEED=100 BRENNICK_JOBS=2000 test_wholebooks --gtest_filter='RandomWork*'
// The seed also decides how the firm works: with sites, separate receiving, tax on purchases, or in a
// new company that has nothing yet.

#include <spawn.h>

#include <fstream>

#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "tests/payroll/wages.h"
#include "tests/support/bookrules.h"
#include "tests/support/salestest.h"
#include "tests/wholebooks/audit.h"
#include "tests/wholebooks/clerk.h"

using namespace KxEnumerations;

namespace {

// A variable that isn't set gives the usual number; one that is set but doesn't start with a
// number gives 0.
int FromEnvironment(const char* name, int usual) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

struct RandomWork : SalesTest, testing::WithParamInterface<int> {
    // The parameter is added to the seed from outside: BRENNICK_SEED=100 runs 100, 107 and 132.
    // Single bits of the result switch ways of working on, in SetUp and ChooseWayOfWorking.
    const uint32_t seed = FromEnvironment("BRENNICK_SEED", 0) + GetParam();
    std::string company = PathOf("sample.brn");
    const int jobs = FromEnvironment("BRENNICK_JOBS", 60);

    // The sample's lists without its year, which would only slow the audit down.
    void SetUp() override {
        // The settings below name this file of activities, so it is written first.
        RecordTime();
        Settings(std::string("[SOPOLink]\nOffered=1\n[Prepayments]\nOffered=1\n") + "[TIME]\nACTIVITIES=" +
                 PathOf("time.txt") + "\n" + (seed & 16 ? "[UTM]\nUTM_AllowTaxOnPurchases=1\n" : ""));
        SalesTest::SetUp();
        // A new company skips all that follows: it has no sample transactions to drop, and gets
        // neither the extra names nor the chosen ways of working.
        if (seed & 32) return BeginNewCompany();
        ScriptThread::Step([this] {
            DropTransactions();
            AddName(kNameVendor, "Ashford Timber", "");
            AddName(kNameVendor, "Bright Parts", "");
            AddName(kNameVendor, "Ontario Brass", "Canadian Dollar");
            // Twenty names in foreign currency: Maple 0 and the other even ones are vendors, the
            // odd ones customers, ten of each.
            for (int n = 0; (seed & 1) && n < 20; ++n)  // it trades across the border
                AddName(n % 2 ? kNameCustomer : kNameVendor, ("Maple " + std::to_string(n)).c_str(),
                        "Canadian Dollar");
            ChooseWayOfWorking();
            SetUpPayroll();
        });
        // TakeAllBack asks the same at the end. Whatever was left here would be blamed on the
        // clerk there.
        ASSERT_EQ(WhatIsLeftInTheBooks(), "");
    }
    void BeginNewCompany() {
        ScriptThread::Step([this] {
            // StartOtherClerk hands this path on, so it has to follow to the new file; else the
            // other program would open another company.
            company = PathOf("new.brn");
            EXPECT_EQ(CreateCompany(company.c_str()), CompanyOpenResult::kOpened);
        });
    }
    static void DropTransactions() {
        WriteTransaction all;
        // From the latest back, since a later document may be linked to an earlier one, as a
        // payment is to its invoice. With none left the number is 0 and ends the loop. A failed
        // delete leaves the function, or the same document would come up for ever.
        while (const uint32_t latest = uint32_t(std::atoi(Rows("SELECT max(id) FROM master").c_str()))) {
            TransTag trans, *read = &trans;
            ASSERT_TRUE(TransTag::ReadTrans(latest, &read) && trans.Delete(nullptr));
        }
        ASSERT_TRUE(all.Commit());
    }
    static void AddName(NameTypeType type, const char* text, const char* currency) {
        // A name that is there already is left as it is, whatever its type or currency.
        if (GetNameListPtr()->FindByName(text)) return;
        CName name;
        name.SetType(type);
        name.SetName(text);
        if (*currency) name.SetCurrency(CCurrency(GetCurrencyListPtr()->FindByName(currency)));
        ASSERT_TRUE(name.Save());
    }
    // Orders, prepayments and landed cost are on for every seed that comes here; the rest hangs on
    // its bits. Seed 7 is 1 + 2 + 4: separate receiving, sites and undeposited funds are on, and
    // automatic credits, which need 8, are off.
    void ChooseWayOfWorking() const {
        SalesPrefs().SetSalesOrderEnableFlag(true);
        SalesPrefs().SetSOPOLink(true);
        SalesPrefs().SetTakePrepayments(true);
        StockPrefs().SetLandedCost(true);
        CLandedCostLauncher::SetPreferredAccount(CAccnt(GetAccntListPtr()->FindByName("Freight In")));
        StockPrefs().SetEnhancedInventoryReceiving(seed & 1);
        StockPrefs().SetMultiSite(seed & 2);
        StockPrefs().SetRSB(seed & 2);
        AccountPrefs().SetUseUndepositedFundsAsDefault(seed & 4);
        SalesPrefs().SetAutoApply(seed & 8);
        NumberPrefs().SetSerialNumberNoDuplicates(seed & 1);
        PurchasePrefs().SetAutoCreditsInPayBills(seed & 8);
    }

    void Work(Clerk& clerk, int count) {
        // Stops at the first failure, so that the job named in the message is the one that broke
        // the books, not one that came after it.
        for (int job = 1; job <= count && !HasFailure(); ++job) {
            // The closed period is noted before the job, as only a clerk who has told the password
            // may move it.
            const std::string closed = GetClosedPeriod();
            clerk.DoOneJob();
            // Each of these answers an empty text if all is well, so the joined text is empty only
            // if all four are.
            const std::string wrong = WhatIsWrongInTheBooks() + clerk.GetLostRemarks() +
                                      clerk.GetContradictions() + clerk.GetStaleWindows();
            EXPECT_EQ(wrong, "") << "seed " << seed << ", job " << job << ":\n" << clerk.GetLastJob();
            if (!clerk.HasToldPassword()) EXPECT_EQ(GetClosedPeriod(), closed) << clerk.GetLastJob();
        }
        ScriptThread::Step([this] { EXPECT_EQ(WhatIsWrongOnPaper(), "") << "seed " << seed; });
        EXPECT_EQ(WhatOtherCostsGoodsHave(), "") << "seed " << seed;
        if (const char* keep = std::getenv("BRENNICK_KEEP")) {
            // VACUUM INTO refuses a file that has something in it, so the old copy goes first.
            // Each call of Work replaces it, and the last state remains.
            std::filesystem::remove(keep);
            Sql("VACUUM INTO ?").With(keep).Next();
        }
    }
    void RecordTime() const {
        std::ofstream file(PathOf("time.txt"));
        // Days 0, 3, 6 up to 57, twenty entries. Even days go to Bright Parts and odd ones to
        // Ashford Timber, so the two alternate.
        for (int day = 0; day < 60; day += 3) {
            const std::string date = DateToString(DateSub(GetSystemDate(), day)).c_str();
            file << (day % 2 ? "Ashford Timber;" : "Bright Parts;") << date << ";;2;;\n";
        }
    }
    // Runs this same program again with only the OtherClerk test, which needs the extra flag
    // because it is disabled. The variables are set before the spawn, since the child gets a copy
    // of the environment. The caller has to end the process and wait for it.
    pid_t StartOtherClerk(uint32_t otherSeed) const {
        setenv("BRENNICK_OTHER_COMPANY", company.c_str(), 1);
        setenv("BRENNICK_OTHER_SEED", std::to_string(otherSeed).c_str(), 1);
        const char* arguments[] = {"/proc/self/exe", "--gtest_filter=OtherClerk.*",
                                   "--gtest_also_run_disabled_tests", "--gtest_brief=1", nullptr};
        pid_t other = 0;
        if (posix_spawn(&other, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ))
            std::abort();
        return other;
    }
    static void TakeAllBack(Clerk& clerk) {
        // After a failure the books may not be fit to be emptied, and more messages would hide the
        // first.
        if (HasFailure()) return;
        clerk.DeleteEverything();
        EXPECT_EQ(WhatIsLeftInTheBooks(), "") << clerk.GetLastJob();
    }
};

TEST_P(RandomWork, KeepsTheBooksRightAndCanBeTakenBack) {
    Clerk clerk(seed);
    // With the usual 60 jobs there are 30 before the books are closed and 30 after, when the clerk
    // meets a closed period.
    Work(clerk, jobs / 2);
    ScriptThread::Step([] { SetClosingDate(DateSub(GetSystemDate(), 100), Clerk::kPassword); });
    Work(clerk, jobs / 2);
    std::cout << "seed " << seed << " stored (kind count): "
              << Rows(
                     "SELECT group_concat(view || ':' || n, ' ') FROM (SELECT view, count(*) n FROM master "
                     "GROUP BY view)");
    // Without a single stored document the audits would have passed on empty books.
    EXPECT_NE(Rows("SELECT 1 FROM master"), "");
    TakeAllBack(clerk);
}

// The other program is this one again, in the test below. It is killed wherever it happens to be.
TEST_P(RandomWork, AlsoBesideAnotherProgramThatIsKilled) {
    Clerk clerk(seed);
    for (int round = 0; round < 4 && !HasFailure(); ++round) {
        // Each seed has four numbers of its own, one for a round: seed 0 takes 1000 to 1003, seed
        // 7 takes 1028 to 1031. So no two rounds of these tests repeat the other clerk's work.
        const pid_t other = StartOtherClerk(seed * 4 + round + 1000);
        Work(clerk, jobs / 6);
        // This signal can't be caught, so the other program has no chance to finish or undo what
        // it was writing. The books must come through that by themselves.
        kill(other, SIGKILL);
        int status = 0;
        // Waits until the process is really gone, so that the audit below doesn't run beside it,
        // and clears it from the process table.
        waitpid(other, &status, 0);
        // Had the other clerk met a failure of his own, he would have ended with an exit status
        // and not by the signal, and that shows here.
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL)
            << "the other program ended by itself, with status " << status;
        EXPECT_EQ(WhatIsWrongInTheBooks(), "") << "after the kill";
    }
    TakeAllBack(clerk);
}

// Unless BRENNICK_SEED adds to them: 0 has no way of working switched on, 7 has the lowest three
// bits, and 32 begins a new company. Bits 8 and 16 come only with a seed from outside.
INSTANTIATE_TEST_SUITE_P(, RandomWork, testing::Values(0, 7, 32));

// Not a test of its own: it has no end but a failure or the loss of its parent, and is disabled so
// that an ordinary run passes it by.
TEST(OtherClerk, DISABLED_WorksUntilHeIsKilled) {
    StartApplication();
    ASSERT_EQ(OpenCompany(std::getenv("BRENNICK_OTHER_COMPANY")), CompanyOpenResult::kOpened);
    Clerk clerk(FromEnvironment("BRENNICK_OTHER_SEED", 0));
    // Whoever has started him may have ended before he begins: then he belongs to the first process of all.
    for (const pid_t first = getppid(); first != 1 && getppid() == first && !testing::Test::HasFailure();)
        clerk.DoOneJob();
}

}  // namespace
