// A file that cannot be opened costs nothing: no byte of it changes and nothing appears beside it.
#include <signal.h>
#include <sqlite3.h>
#include <sys/resource.h>

#include <cerrno>
#include <cstring>
#include <future>

#include "host/books/storekernel/filecare.h"
#include "tests/company/testcompany.h"

namespace {

using Result = CompanyOpenResult;

// Opens and creates companies in the states that a user may meet: missing, foreign, newer, older,
// busy, damaged, read-only, or on a disk that is full or silent. `MakeCompany` leaves a closed
// company, this function changes it through plain SQLite without the program's own checks, and
// `ExpectRefused` compares the folder before and after a refusal. Second programs hold the company
// or leave a log behind, and opening on another thread lets two of them meet at a chosen moment.
// The last tests spoil the file or its reading around an opening and check which reason is given.
void OnDatabase(const std::string& path, const char* sql) {
    sqlite3* database = nullptr;
    ASSERT_EQ(sqlite3_open(path.c_str(), &database), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(database, sql, nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(database);
    // As the last connection to close, this one copies the log into the file and removes it, so
    // the change lies in the file itself.
    sqlite3_close(database);
}

struct Opening : CompanyTest {
    // The space, the apostrophe and the percent sign are there to be handled: an apostrophe ends
    // an SQL string, and a percent sign begins an escape in an SQLite URI.
    std::string path = PathOf("Some firm's books 100%.brn");

    void MakeCompany() {
        ASSERT_EQ(CompanyFile::Create(path.c_str()), Result::kOpened);
        WriteTransaction save;
        Sql("CREATE TABLE story(id INTEGER PRIMARY KEY, text TEXT)").Run();
        Sql line("INSERT INTO story(text) VALUES(?)");
        // 2000 texts of 40 characters are 80000 bytes, so `story` takes at least 20 pages of 4096.
        // Tests that spoil pages count on this.
        for (int i = 0; i < 2000; ++i) line.With(std::string(40, char('a' + i % 26))).Run();
        ASSERT_TRUE(save.Commit());
        CompanyFile::Close();
        // Nothing but the company remains, so later counts of files start from one.
        ASSERT_EQ(FilesInFolder(), 1u);
    }

    // Takes the content of the file and its log, the time of the last writing and the number of
    // files, tries to open, and compares. The time shows even a writing of the same bytes, and the
    // number shows a log, an index or a list of users that was left.
    void ExpectRefused(Result expected, const char* what) {
        SCOPED_TRACE(what);
        std::string before = Bytes(path), logBefore = Bytes(path + "-wal");
        auto changed = std::filesystem::last_write_time(path);
        size_t files = FilesInFolder();
        EXPECT_EQ(CompanyFile::Open(path.c_str()), expected);
        EXPECT_EQ(CompanyFile::Current(), nullptr);
        EXPECT_EQ(Bytes(path), before);
        EXPECT_EQ(Bytes(path + "-wal"), logBefore);
        EXPECT_EQ(std::filesystem::last_write_time(path), changed);
        EXPECT_EQ(FilesInFolder(), files);
    }
};

TEST_F(Opening, ACompanyIsMadeClosedAndOpenedAgain) {
    MakeCompany();
    // An existing company is not replaced by a new one.
    EXPECT_EQ(CompanyFile::Create(path.c_str()), Result::kExists);
    ASSERT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
    Sql synchronous("PRAGMA synchronous");
    ASSERT_TRUE(synchronous.Next());
    // 2 is FULL in SQLite: the log is synced at each commit. With 1, NORMAL, a log in WAL mode may
    // lose the last commits when the power fails.
    EXPECT_EQ(synchronous.Int(0), 2) << "a power cut could take confirmed saves";
}

TEST_F(Opening, ANewCompanyIsThereWholeOrNotAtAll) {
    // A callback that answers false calls the creation off, and then not even a half-made or
    // temporary file may remain.
    EXPECT_EQ(CompanyFile::Create(path.c_str(), [] { return false; }), Result::kNotWritable);
    EXPECT_EQ(FilesInFolder(), 0u);
}

TEST_F(Opening, WhatIsNoCompanyIsRefusedUntouched) {
    EXPECT_EQ(CompanyFile::Open(PathOf("missing").c_str()), Result::kMissing);
    EXPECT_EQ(CompanyFile::Open(folder.c_str()), Result::kNoCompany);
    // SQLite takes an empty file for a new database and would fill it, so this has to be noticed
    // beforehand.
    Write(path, "");
    ExpectRefused(Result::kNoCompany, "an empty file");
    Write(path, "Dear Sir or Madam, " + std::string(9000, 'x'));
    ExpectRefused(Result::kNoCompany, "a letter");
    // Otherwise `OnDatabase` would meet the letter and fail, as that is no database.
    std::filesystem::remove(path);
    // In WAL mode merely reading a database can create a log and an index beside it, which
    // `ExpectRefused` would count.
    OnDatabase(path, "PRAGMA journal_mode = WAL; CREATE TABLE a(b)");
    ExpectRefused(Result::kNoCompany, "another program's database");
}

TEST_F(Opening, ANewerCompanyIsRefusedUntouched) {
    MakeCompany();
    OnDatabase(path, "PRAGMA user_version = 1000");
    ExpectRefused(Result::kNewer, "saved by a newer version");
}

// Each upgrade raises its number by itself, in new companies as in older ones.
TEST_F(Opening, AnOlderCompanyIsBroughtUpToDateWhenNobodyElseHasItOpen) {
    // The version number has to be one more than the rows in `upgrade`: with three rows it is 4. A
    // company without a row fails, as the number must be above 1.
    const auto isUpToDate = [] {
        Sql upgrades("SELECT 1 + count(*) FROM upgrade"), number("PRAGMA user_version");
        return upgrades.Next() && number.Next() && upgrades.Int(0) > 1 && upgrades.Int(0) == number.Int(0);
    };
    MakeCompany();
    ASSERT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
    EXPECT_TRUE(isUpToDate());
    CompanyFile::Close();

    OtherProgram older(path);
    ASSERT_EQ(older.Ask("sql PRAGMA user_version = 1"), "done");
    // Upgrading now would change the company under the program that has it open, so the opening
    // gives way and leaves it as it is.
    ExpectRefused(Result::kBusy, "an older program has it open");
    EXPECT_NE(std::string(OpenResultText(Result::kBusy)).find("older version"), std::string::npos);
    // The older program can go on saving after the refusal. Its row makes 2001 of the 2000, and
    // the upgrade that follows must keep it.
    ASSERT_EQ(older.Ask("sql INSERT INTO story(text) VALUES('theirs')"), "done");
    older.Kill();
    ASSERT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
    EXPECT_TRUE(isUpToDate());
    EXPECT_EQ(DMDatabase::GetNumberOfRowsInTable("story"), 2001);
    OtherProgram newer(path);
    // After the upgrade a second program gets in beside this one.
    EXPECT_EQ(newer.Ask("users"), "2");
}

// Two programs of different versions come at the same moment: each has looked at the company before the other
// was there, and only one of them gets in.
struct OpeningAtOnce : Opening {
    std::future<Result> opened;

    void SetUp() override { MakeCompany(); }
    // Until `isHere` says that it has looked at the company.
    void BeginToOpen(const std::function<bool()>& isHere) {
        opened = std::async(std::launch::async, [this] { return CompanyFile::Open(path.c_str()); });
        // Ends the waiting when the opening is already over, so that a result that comes too early
        // fails the comparison later instead of hanging here.
        const auto isUnderWay = [&] {
            return opened.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
        };
        while (!isHere() && isUnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
};

TEST_F(OpeningAtOnce, TheOlderOneWaitsForAnUpgradeAndIsRefused) {
    OtherProgram newer(path);
    ASSERT_EQ(newer.Ask("begin"), "done");
    // Not committed yet, so the program that opens still sees the old number and has to wait for
    // the transaction.
    ASSERT_EQ(newer.Ask("sql PRAGMA user_version = 1000"), "done");
    // Two users means that the opening program has its place and is past its first look. The
    // commit after that changes the version, so the number must be read again.
    BeginToOpen([&] { return newer.Ask("users") == "2"; });
    EXPECT_EQ(newer.Ask("commit"), "done");
    EXPECT_EQ(opened.get(), Result::kNewer);
}

TEST_F(OpeningAtOnce, TheNewerOneUpgradesNothingBehindAnother) {
    ASSERT_EQ(CompanyFile::Create(PathOf("another.brn").c_str()), Result::kOpened);
    CompanyFile::Close();
    // Runs on a company of its own, so that it exists without having a place in `path` yet.
    OtherProgram older(PathOf("another.brn"));
    OnDatabase(path, "PRAGMA user_version = 1");
    sqlite3* writing = nullptr;
    ASSERT_EQ(sqlite3_open(path.c_str(), &writing), SQLITE_OK);
    // Holds the write lock, so the upgrade has to wait while the other program comes in.
    ASSERT_EQ(sqlite3_exec(writing, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);
    // The list of users beside the company shows that the opening has begun.
    BeginToOpen([&] { return std::filesystem::exists(path + "-users"); });
    EXPECT_EQ(older.Ask("join " + path), "done");
    // Closing gives the write lock back, and the opening goes on. It now has to look at the users
    // again and finds one who wasn't there before.
    sqlite3_close(writing);
    EXPECT_EQ(opened.get(), Result::kBusy);
    older.Kill();
    EXPECT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
}

TEST_F(Opening, ADamagedCompanyIsRefusedUntouched) {
    MakeCompany();
    const std::string sound = Bytes(path);
    Write(path, sound.substr(0, sound.size() / 2));
    ExpectRefused(Result::kDamaged, "cut off in the middle");
    // Takes 100 bytes off, so just the last page is incomplete.
    Write(path, sound.substr(0, sound.size() - 100));
    ExpectRefused(Result::kDamaged, "cut off near the end");
    // 100 bytes are exactly the header of an SQLite database: it still tells what the file is, but
    // no page is whole.
    Write(path, sound.substr(0, 100));
    ExpectRefused(Result::kDamaged, "only its beginning");
    // Begins at 1 because page 0 has the header, without which the file would not be known as a
    // database at all.
    for (size_t page = 1; page < sound.size() / 4096; ++page) {
        std::string broken = sound;
        broken.replace(page * 4096, 4096, std::string(4096, '\x5a'));
        Write(path, broken);
        ExpectRefused(Result::kDamaged, ("broken page " + std::to_string(page)).c_str());
    }
    // The same bytes open again, so the refusals left nothing behind that stands in the way.
    Write(path, sound);
    EXPECT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
}

TEST_F(Opening, TheLogOfAKilledProgramBelongsToTheCompany) {
    MakeCompany();
    OtherProgram other(path);
    // The first deletion leaves 11 rows and the second 10, so 10 rows at the opening prove that
    // the log was read; 11 would mean it was passed over.
    for (const char* last : {"11", "10"})  // the first save of a program is in the file at once
        ASSERT_EQ(other.Ask(std::string("sql DELETE FROM story WHERE id > ") + last), "done");
    other.Kill();
    std::string log = Bytes(path + "-wal");
    ASSERT_FALSE(log.empty());
    ASSERT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
    EXPECT_EQ(DMDatabase::GetNumberOfRowsInTable("story"), 10);
    CompanyFile::Close();
    EXPECT_EQ(FilesInFolder(), 1u);

    OtherProgram newer(path);
    ASSERT_EQ(newer.Ask("sql PRAGMA user_version = 1000"), "done");
    newer.Kill();
    ExpectRefused(Result::kNewer, "only the log is of a newer version");
    // Without the index SQLite has to rebuild it from the log. The refusal must still see the
    // newer version there and leave no index behind.
    std::filesystem::remove(path + "-shm");
    ExpectRefused(Result::kNewer, "the same, copied without its index");
}

TEST_F(Opening, TheLogOfARemovedCompanyDoesNotReachANewOne) {
    MakeCompany();
    OtherProgram other(path);
    ASSERT_EQ(other.Ask("sql CREATE TABLE old(id)"), "done");
    for (int i = 0; i < 2; ++i) ASSERT_EQ(other.Ask("sql INSERT INTO old VALUES(1)"), "done");
    other.Kill();
    ASSERT_FALSE(Bytes(path + "-wal").empty());
    // Removes the company alone. Its log stays under the name that the new company gets, and must
    // not be taken for the new one's.
    std::filesystem::remove(path);
    ASSERT_EQ(CompanyFile::Create(path.c_str()), Result::kOpened);
    EXPECT_EQ(DMDatabase::GetNumberOfRowsInTable("old"), 0);
}

TEST_F(Opening, ACompanyThatMayNotBeWrittenIsRefusedUntouched) {
    MakeCompany();
    constexpr uid_t kNobody = 65534;
    // Permissions don't hold root back, so as root the test goes on under another user for a while
    // and returns at the end.
    const bool isRoot = geteuid() == 0;
    // Lets that other user into the folder, so that the file itself is what refuses the writing.
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
    std::filesystem::permissions(path, std::filesystem::perms(0444));
    ASSERT_TRUE(!isRoot || seteuid(kNobody) == 0);
    ExpectRefused(Result::kNotWritable, "a file for reading only");
    EXPECT_EQ(CompanyFile::Create("/proc/new.brn"), Result::kNotWritable);
    ASSERT_TRUE(!isRoot || seteuid(0) == 0);
}

TEST_F(Opening, AFullDiskIsNotTakenForDamage) {
    MakeCompany();
    // What is written beside the company can't grow beyond its first bytes.
    rlimit before{};
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &before), 0);
    // Writing past the limit raises SIGXFSZ, which would end the process. Ignored, the write fails
    // with an error like one on a full disk.
    auto ignoredBefore = signal(SIGXFSZ, SIG_IGN);
    // Keeps the hard limit as it was; lowered, it could not be raised again without special
    // rights.
    const rlimit small{8192, before.rlim_max};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &small), 0);
    CompanyOpenResult result = CompanyFile::Open(path.c_str());
    // Put back before anything is checked, as the limit holds for the whole process and for all
    // files it writes.
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, ignoredBefore);
    EXPECT_EQ(result, Result::kNotWritable);
    EXPECT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
}

// A company too large to be read through at every start shows its damage when it is met.
TEST_F(Opening, DamageThatIsMetLaterStopsAllWriting) {
    MakeCompany();
    ASSERT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
    static int told = 0;
    CompanyFile::OnDamage([] { ++told; });
    // The story was written last, so its pages lie at the end.
    constexpr uintmax_t kPage = 4096, kPages = 12;
    std::string place = std::to_string(std::filesystem::file_size(path) / kPage - kPages);
    // Double quotes hold the apostrophe in the path, and notrunc keeps the rest of the file. With
    // 40 pages the place is 28, and pages 28 to 39 become zeros.
    std::string overwrite =
        "dd if=/dev/zero bs=4096 seek=" + place + " count=12 conv=notrunc status=none \"of=" + path + "\"";
    ASSERT_EQ(std::system(overwrite.c_str()), 0);
    // The sum needs the text of each row, so the reading is bound to reach the spoilt pages.
    Sql all("SELECT sum(length(text)) FROM story");
    EXPECT_FALSE(all.Next());
    EXPECT_EQ(told, 1);
    {
        WriteTransaction save;
        EXPECT_FALSE(Sql("DELETE FROM story").Run());
        EXPECT_FALSE(save.Commit());
    }
    EXPECT_STREQ(CompanyFile::WhyNotStored(), "The company file is damaged.");
    // Keeps damage apart from a disk that is gone: the pages can be read, their content is wrong.
    EXPECT_TRUE(DoesDiskAnswer());
}

// As long as it lives, the company's files are read by this.
struct Reading {
    using Read = ssize_t(int descriptor, void* content, size_t size, off_t place);
    sqlite3_vfs* files = sqlite3_vfs_find(nullptr);

    explicit Reading(Read* read) { Set(reinterpret_cast<sqlite3_syscall_ptr>(read)); }
    ~Reading() { Set(nullptr); }
    // Replaces the call for all SQLite files of the process, so a `Reading` should live no longer
    // than its block. A null pointer brings back the original one.
    void Set(sqlite3_syscall_ptr read) const {
        // Both names are set, since it depends on how SQLite was built which of them it calls.
        for (const char* name : {"pread", "pread64"}) files->xSetSystemCall(files, name, read);
    }
};
ssize_t FailToRead(int, void*, size_t, off_t) {
    errno = EIO;
    return -1;
}

TEST_F(Opening, WhatAnotherProgramIsJustWritingIsNotTakenForDamage) {
    MakeCompany();
    // Static, because a lambda that captures something can't become the plain function pointer
    // that SQLite takes.
    static bool isHalfWritten;
    isHalfWritten = true;
    const Reading reading([](int descriptor, void* content, size_t size, off_t place) {
        const ssize_t read = pread(descriptor, content, size, place);
        // Spoils one read beyond offset 4096 and lets the following ones through, as if the other
        // program had finished meanwhile. The opening has to read again before it speaks of
        // damage.
        if (place > 4096 && std::exchange(isHalfWritten, false)) std::memset(content, 0x5a, size);
        return read;
    });
    EXPECT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
    // Makes sure that a spoilt read took place; without one the opening would prove nothing.
    EXPECT_FALSE(isHalfWritten);
}

TEST_F(Opening, ADiskThatDoesntAnswerIsNotTakenForDamage) {
    MakeCompany();
    static int told = 0;
    {
        const Reading pulled(&FailToRead);
        // The failure reaches SQLite's reads alone, so the comparison of bytes in `ExpectRefused`
        // still works.
        ExpectRefused(Result::kMissing, "before it is open");
    }
    ASSERT_EQ(CompanyFile::Open(path.c_str()), Result::kOpened);
    CompanyFile::OnDamage([] { ++told; });
    {
        const Reading pulled(&FailToRead);
        EXPECT_FALSE(Sql("SELECT sum(length(text)) FROM story").Next());
        // The same callback reports a disk that fails, and `DoesDiskAnswer` tells the two cases
        // apart.
        EXPECT_EQ(told, 1);
        EXPECT_FALSE(DoesDiskAnswer());
    }
    // The reads work again here, but the company stays closed to writing and keeps its reason.
    EXPECT_FALSE(Sql("DELETE FROM story").Run());
    EXPECT_STREQ(CompanyFile::WhyNotStored(), "The disk with the company file doesn't answer.");
}

}  // namespace
