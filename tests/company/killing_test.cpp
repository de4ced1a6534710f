// A program killed at any moment of a save leaves a company that opens and has that transaction whole or not
// at all; what it had reported as saved is there.
#include <random>

#include "tests/company/testcompany.h"

namespace {

// What the other program's "save" stores; to be asked of real transactions in the same way.
struct Books {
    int last = 0;        // the highest transaction
    int incomplete = 0;  // with lines missing, or lines that do not add up to zero
};
Books ReadBooks() {
    Books books;
    Sql last("SELECT coalesce(max(id), 0), count(*) FROM saved");
    if (last.Next()) books = {int(last.Int(0)), int(last.Int(0) - last.Int(1))};
    Sql broken(
        "SELECT count(*) FROM saved WHERE lines <> (SELECT count(*) FROM saved_line WHERE master = saved.id) "
        "OR (SELECT sum(amount) FROM saved_line WHERE master = saved.id) <> 0");
    books.incomplete += broken.Next() ? int(broken.Int(0)) : 1;
    Sql lost("SELECT count(*) FROM saved_line WHERE master NOT IN (SELECT id FROM saved)");
    books.incomplete += lost.Next() ? int(lost.Int(0)) : 1;
    return books;
}

TEST_F(CompanyTest, AKilledSaveIsThereWholeOrNotAtAll) {
    constexpr int kKills = 100;
    const std::string path = PathOf("killed.brn");
    ASSERT_EQ(CompanyFile::Create(path.c_str()), CompanyOpenResult::kOpened);
    CompanyFile::Close();
    std::mt19937 random(20260131);
    int before = 0, killedInside = 0;
    for (int i = 0; i < kKills; ++i) {
        OtherProgram other(path);
        // Copying the log into the file is the other delicate moment, so let it happen all the time.
        other.Ask("sql PRAGMA wal_autocheckpoint = 20");
        // Mostly the program waits for the disk; without that the kill hits the writing itself.
        if (i % 5 != 0) other.Ask("sql PRAGMA synchronous = OFF");
        int confirmed = std::stoi(other.Ask("save"));
        usleep(random() % 3000);
        other.Kill();
        for (std::string line = other.Answer(); !line.empty(); line = other.Answer())
            confirmed = std::stoi(line);

        ASSERT_EQ(CompanyFile::Open(path.c_str()), CompanyOpenResult::kOpened);
        Books books = ReadBooks();
        EXPECT_EQ(books.incomplete, 0);
        EXPECT_GT(confirmed, before);
        EXPECT_GE(books.last, confirmed) << "reported as saved, and gone";
        EXPECT_LE(books.last, confirmed + 1);
        killedInside += books.last > confirmed;
        before = books.last;
        CompanyFile::Close();
    }
    RecordProperty("saves", before);
    RecordProperty("killed between storing and reporting", killedInside);
}

}  // namespace
