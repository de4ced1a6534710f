// A program killed at any moment of a save leaves a company that opens and has that transaction whole or not
// at all; what it had reported as saved is there.
#include <gmock/gmock.h>

#include <random>
#include <vector>

#include "host/books/hostservices/session.h"
#include "tests/company/testcompany.h"

namespace {

// Transactions that are not whole: lines missing, or amounts that do not add up to zero.
constexpr char kBroken[] =
    "SELECT count(*) FROM master WHERE "
    "(SELECT count(*) FROM line WHERE master = master.id) <> 20 OR "
    "(SELECT sum(amount) FROM line WHERE master = master.id) <> 0";

// Balances that are not what the lines say.
constexpr char kWrongBalances[] =
    "SELECT count(*) FROM balance WHERE kind = 1 AND "
    "amount <> (SELECT sum(amount) FROM line WHERE account = record AND posted)";

int64_t Count(const char* sql) {
    Sql count(sql);
    return count.Next() ? count.Int(0) : -1;
}

TEST_F(CompanyTest, AKilledSaveIsThereWholeOrNotAtAll) {
    constexpr int kKills = 100;
    const std::string path = PathOf("killed.brn");
    ASSERT_EQ(CreateCompany(path.c_str()), CompanyOpenResult::kOpened);
    EXPECT_TRUE(CloseCompany());
    std::mt19937 random(20260131);
    int64_t stored = 0;
    int killedBeforeReport = 0;
    for (int i = 0; i < kKills; ++i) {
        OtherProgram other(path);
        // Copying the log into the file is the other delicate moment, so let it happen all the time.
        other.Ask("sql PRAGMA wal_autocheckpoint = 20");
        // Mostly the program waits for the disk; without that the kill hits the writing itself.
        if (i % 5 != 0) other.Ask("sql PRAGMA synchronous = OFF");
        std::vector<std::string> reported = {other.Ask("save")};
        usleep(random() % 3000);
        other.Kill();
        while (!reported.back().empty()) reported.push_back(other.Answer());
        reported.pop_back();

        ASSERT_EQ(CompanyFile::Open(path.c_str()), CompanyOpenResult::kOpened);
        EXPECT_EQ(Count(kBroken), 0);
        EXPECT_EQ(Count(kWrongBalances), 0);
        for (const std::string& number : reported) {
            EXPECT_EQ(Count(("SELECT count(*) FROM master WHERE id = " + number).c_str()), 1) << "lost";
        }
        int64_t unreported = Count("SELECT count(*) FROM master") - stored - int64_t(reported.size());
        EXPECT_THAT(unreported, testing::AnyOf(0, 1));
        stored += int64_t(reported.size()) + unreported;
        killedBeforeReport += unreported != 0;
        CompanyFile::Close();
    }
    RecordProperty("saves", int(stored));
    RecordProperty("killed between storing and reporting", killedBeforeReport);
}

}  // namespace
