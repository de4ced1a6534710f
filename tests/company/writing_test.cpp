// A save that is refused stores nothing, whatever is written after the refusal.
#include "host/books/storekernel/refusal.h"
#include "tests/company/testcompany.h"

namespace {

// Works on the company file directly, without a session. Closing is left to the destructor of the
// base.
struct Writing : CompanyTest {
    std::string path = PathOf("writing.brn");
    void SetUp() override {
        ASSERT_EQ(CompanyFile::Create(path.c_str()), CompanyOpenResult::kOpened);
        ASSERT_TRUE(Sql("CREATE TABLE story(id INTEGER PRIMARY KEY, text TEXT)").Run());
    }
    static bool Add(int length = 10) {
        return Sql("INSERT INTO story(text) VALUES(?)").With(std::string(size_t(length), 's')).Run();
    }
    static int Rows() { return DMDatabase::GetNumberOfRowsInTable("story"); }
};

TEST_F(Writing, AFullDiskRefusesTheWholeSave) {
    // SQLite does not go below the present size, so 1 means the pages already there. Ten letters
    // still fit into them; 100,000 do not.
    ASSERT_TRUE(Sql("PRAGMA max_page_count = 1").Run());  // no page more than there are
    {
        WriteTransaction save;
        EXPECT_TRUE(Add());
        EXPECT_FALSE(Add(100'000));
        EXPECT_FALSE(Add()) << "would be stored alone";
        EXPECT_FALSE(save.Commit());
    }
    EXPECT_STREQ(CompanyFile::WhyNotStored(), "The disk is full.");
    EXPECT_EQ(Rows(), 0);
    // The refusal ended with its save: a small row can be stored again.
    EXPECT_TRUE(Add());
}

TEST_F(Writing, TheReasonBelongsToTheSaveThatFailed) {
    ASSERT_TRUE(Sql("PRAGMA query_only = ON").Run());
    EXPECT_FALSE(Add());
    const std::string ofDisk = CompanyFile::WhyNotStored();
    ASSERT_TRUE(Sql("PRAGMA query_only = OFF").Run());
    const auto refuse = [](const char* first) {
        WriteTransaction save;
        EXPECT_TRUE(Add());
        // RefuseSave returns false. Of two reasons the first is kept, since the second merely
        // follows from it.
        if (first) EXPECT_FALSE(RefuseSave(first));
        if (first) EXPECT_FALSE(RefuseSave("What follows from the first reason."));
        EXPECT_EQ(Add(), !first) << "would be stored alone";
    };
    refuse("Check 12 has received 10 of these since.");
    EXPECT_STREQ(CompanyFile::WhyNotStored(), "Check 12 has received 10 of these since.");
    // A save dropped without a reason must not show an older one, neither that of the check nor
    // that of the disk.
    refuse(nullptr);
    EXPECT_STRNE(CompanyFile::WhyNotStored(), "Check 12 has received 10 of these since.");
    EXPECT_NE(CompanyFile::WhyNotStored(), ofDisk);
    EXPECT_EQ(Rows(), 0);
}

TEST_F(Writing, ASaveThatCannotBeginStoresNothing) {
    OtherProgram other(path);
    // The other program holds the right to write, so the save below cannot begin. The short
    // timeout keeps the test from waiting long.
    ASSERT_EQ(other.Ask("begin"), "done");
    ASSERT_TRUE(Sql("PRAGMA busy_timeout = 10").Run());
    {
        WriteTransaction save;
        EXPECT_FALSE(save.IsOpen());
        // From here on a single Add could succeed, but it belongs to a save that did not begin and
        // must fail with it.
        other.Ask("commit");
        EXPECT_FALSE(Add());
        EXPECT_FALSE(save.Commit());
    }
    EXPECT_EQ(Rows(), 0);
    EXPECT_TRUE(Add());
}

TEST_F(Writing, AnInnerSaveThatIsDroppedDropsTheOuterOne) {
    int after = 0;
    {
        WriteTransaction outer;
        Add();
        CompanyFile::AfterCommit([&] { ++after; });
        { WriteTransaction inner; }
        EXPECT_FALSE(outer.Commit());
    }
    // Zero means both that no row was stored and that the function for after the commit was not
    // called.
    EXPECT_EQ(Rows() + after, 0);
    {
        WriteTransaction outer;
        WriteTransaction inner;
        Add();
        CompanyFile::AfterCommit([&] { ++after; });
        // An inner commit stores nothing by itself; the function waits for the outermost one.
        EXPECT_TRUE(inner.Commit());
        EXPECT_EQ(after, 0);
        EXPECT_TRUE(outer.Commit());
    }
    EXPECT_EQ(Rows(), 1);
    EXPECT_EQ(after, 1);
}

}  // namespace
