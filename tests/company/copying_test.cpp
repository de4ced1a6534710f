// What people do to the company file with a file manager: nothing that was saved is lost by it, and nothing
// is mixed.
#include <gmock/gmock.h>
#include <sched.h>
#include <sqlite3.h>
#include <sys/mount.h>
#include <sys/stat.h>

#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/filecare.h"
#include "host/ground/base/window.h"
#include "tests/company/testcompany.h"

namespace {

using std::filesystem::copy_file;
using testing::HasSubstr;
// Renames, deletes, replaces and copies a company file while it is open, closed or left behind by
// a killed program, and checks what the next save and the next opening make of it. The fixture
// leaves one company open with one row in `story`, and each save that succeeds adds one, so the
// expected counts are one plus the successful saves. One company is open at a time in this
// process, so tests go from file to file through `Reopen`, which closes first. After a refused
// save they read the reason from `WhyNotStored`. Second programs stand for colleagues and for
// crashes.
constexpr auto kOver = std::filesystem::copy_options::overwrite_existing;

struct Copying : CompanyTest {
    std::string path = PathOf("shop.brennick"), other = PathOf("shop 2026.brennick");

    void SetUp() override {
        ASSERT_EQ(CompanyFile::Create(path.c_str()), CompanyOpenResult::kOpened);
        ASSERT_TRUE(Sql("CREATE TABLE story(id INTEGER PRIMARY KEY, text TEXT)").Run());
        ASSERT_TRUE(Save());
    }
    // The insert's own result is dropped on purpose of the return value: a refused insert has to
    // show in `Commit`, which is what the tests look at.
    static bool Save() {
        WriteTransaction save;
        Sql("INSERT INTO story(text) VALUES('saved')").Run();
        return save.Commit();
    }
    static int Saved() { return DMDatabase::GetNumberOfRowsInTable("story"); }
    // Closing comes first because some tests change the file under an open company, and the
    // closing itself has to cope with that. Returns nothing since ASSERT_EQ needs a void function.
    void Reopen(const std::string& file) const {
        CompanyFile::Close();
        ASSERT_EQ(CompanyFile::Open(file.c_str()), CompanyOpenResult::kOpened);
    }
    // Sets the time of the last emptying back instead of sleeping, so that the minute counts as
    // over and the log is due to be copied into the file.
    static void LookAfterAMinute() {
        SqlConnection::current->logEmptied -= std::chrono::minutes(1);
        LookAfterCompanyFile();
    }
    // Another program saves as often, and is killed.
    void SaveAndCrash(int saves) const {
        // Both callers close the company first, so the killed program was the last to have it open
        // and its log stays beside the file.
        OtherProgram program(path);
        // The names hold the count and the index, such as "2 0" and "40 0", so rounds with
        // different counts don't ask for the same account twice.
        for (int i = 0; i < saves; ++i)
            ASSERT_NE(program.Ask("account " + std::to_string(saves) + " " + std::to_string(i)), "0");
        program.Kill();
    }
    static int Accounts() { return DMDatabase::GetNumberOfRowsInTable("account"); }
};

TEST_F(Copying, AFileThatIsRenamedWhileOpenTakesNoSaveAndLacksNone) {
    std::filesystem::rename(path, other);
    EXPECT_FALSE(Save());
    EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("It is now " + other));
    // A statement outside a `WriteTransaction` has to be refused as well.
    EXPECT_FALSE(Sql("DELETE FROM story").Run()) << "alone";
    std::filesystem::rename(other, path);
    EXPECT_TRUE(Save());
    std::filesystem::rename(path, other);
    Reopen(other);
    // The first row and the save after the name was given back; the two refused changes left no
    // trace.
    EXPECT_EQ(Saved(), 2);
    EXPECT_FALSE(CompanyLacksLatestSaves());
    CompanyFile::Close();
    // Neither the old name nor the new one may keep a log or an index beside it after closing.
    EXPECT_EQ(FilesInFolder(), 1u);
}

// As a program does that keeps the folder on two computers, when somebody has saved on each.
TEST_F(Copying, ARenamedFileIsNotCalledBackWhereAnotherHasItsName) {
    const std::string theirs = PathOf("theirs");
    // Closed before copying, so that the copy starts with the whole company: one row. Two saves
    // then make three in `theirs`, one save makes two in `path`.
    CompanyFile::Close();
    copy_file(path, theirs);
    Reopen(theirs);
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Save());
    Reopen(path);
    ASSERT_TRUE(Save());
    std::filesystem::rename(path, other);
    std::filesystem::rename(theirs, path);
    // Twice, with the regular care in between, because neither a refusal nor that care may make
    // the program take the other file for its own.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(Save());
        EXPECT_THAT(CompanyFile::WhyNotStored(), AllOf(HasSubstr(other + ", and another file has its name"),
                                                       Not(HasSubstr("give it back"))));
        LookAfterCompanyFile();
    }
    Reopen(path);
    EXPECT_EQ(Saved(), 3);
    Reopen(other);
    EXPECT_EQ(Saved(), 2);
    EXPECT_FALSE(CompanyLacksLatestSaves());
}

TEST_F(Copying, ADeletedFileIsWrittenAnewForTheSamePeople) {
    constexpr auto kOwner = std::filesystem::perms(0600);
    std::filesystem::permissions(path, kOwner);
    ASSERT_TRUE(Save());
    // The open company still has the content, so the next save is refused but puts the file back,
    // with the permissions it had. The save after that succeeds.
    std::filesystem::remove(path);
    EXPECT_FALSE(Save());
    EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("written anew"));
    EXPECT_EQ(std::filesystem::status(path).permissions(), kOwner);
    EXPECT_TRUE(Save());
    // No save follows this time, so closing inside `Reopen` has to restore the file; otherwise the
    // opening would find nothing. Three rows: the first one and two successful saves.
    std::filesystem::remove(path);
    Reopen(path);
    EXPECT_EQ(Saved(), 3);
}

// The next mount would cover it.
TEST_F(Copying, NothingIsWrittenWhereAnotherDiskLiesByNow) {
    const std::string mounted = PathOf("mounted"), vault = mounted + "/shop.brennick";
    std::string below = "/dev/shm/company-XXXXXX";
    struct stat one {};
    struct stat other {};
    // mkdtemp writes the final name into `below` itself. The device numbers must differ, or the
    // link made further down would not lead to another disk.
    if (!mkdtemp(below.data()) || stat(below.c_str(), &one) != 0 || stat(folder.c_str(), &other) != 0 ||
        one.st_dev == other.st_dev)
        GTEST_SKIP() << "there is only one disk";
    std::filesystem::create_directory(mounted);
    ASSERT_EQ(CompanyFile::Create(vault.c_str()), CompanyOpenResult::kOpened);
    std::filesystem::remove_all(mounted);
    // The link puts a folder of another disk at the old path, which needs no right to mount
    // anything.
    std::filesystem::create_directory_symlink(below, mounted);
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(Sql("CREATE TABLE later(id)").Run());
        EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("Please put it back there"));
    }
    // Closed before the check, so that closing too is shown to write nothing into the strange
    // folder.
    CompanyFile::Close();
    EXPECT_TRUE(std::filesystem::is_empty(below));
    std::filesystem::remove_all(below);
}

// There the files have the same numbers.
TEST_F(Copying, ACopyOfTheWholeDiskIsAnotherOne) {
    const std::string mounted = PathOf("mounted"), vault = mounted + "/shop.brennick";
    const auto mountNext = [&mounted] { return mount("none", mounted.c_str(), "tmpfs", 0, nullptr) == 0; };
    std::filesystem::create_directory(mounted);
    // A mount namespace of its own, made private all the way down, keeps these mounts from
    // reaching the rest of the machine.
    if (unshare(CLONE_NEWNS) != 0 || mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0 ||
        !mountNext())
        GTEST_SKIP() << "only root can mount";
    CompanyFile::Close();
    copy_file(path, vault);
    Reopen(vault);
    ASSERT_TRUE(Save());
    copy_file(vault, other);
    struct stat one {};
    struct stat next {};
    stat(vault.c_str(), &one);
    // The company is still open on this disk, so a plain unmount would fail as busy. Detaching
    // takes the path away and leaves the open files usable.
    ASSERT_EQ(umount2(mounted.c_str(), MNT_DETACH), 0);
    ASSERT_TRUE(mountNext());
    // Copies anew until the file has the inode number of the open one, so that the number can't
    // tell them apart. `next` starts at zero, so at least one copy is made; a number that has gone
    // past the wanted one ends the test instead of looping for good.
    while (next.st_ino != one.st_ino) {
        std::filesystem::remove(vault);
        copy_file(other, vault);
        ASSERT_EQ(stat(vault.c_str(), &next), 0);
        ASSERT_LE(next.st_ino, one.st_ino);
    }
    EXPECT_FALSE(Save());
    EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("is back in its place"));
    EXPECT_TRUE(Save());
    Reopen(vault);
    // The first row, the save before the disk was exchanged and the one after the refusal.
    EXPECT_EQ(Saved(), 3);
    CompanyFile::Close();
    umount(mounted.c_str());
}

TEST_F(Copying, AFileThatWasOnAnotherDiskIsUsedAgain) {
    ASSERT_TRUE(Save());  // only the log has it
    // Copies the file without its log, so the copy that goes back lacks the second row. That three
    // rows are found at the end shows that the open program brought it back.
    copy_file(path, other);
    std::filesystem::remove(path);
    copy_file(other, path);
    EXPECT_FALSE(Save());
    EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("back in its place"));
    EXPECT_TRUE(Save());
    Reopen(path);
    EXPECT_EQ(Saved(), 3);
}

TEST_F(Copying, ABackupThatIsCopiedOverTheOpenFileStaysWhole) {
    CompanyFile::Close();
    copy_file(path, other);
    const std::string backup = Bytes(other);
    // Different numbers of saves leave different amounts in the log when the backup arrives.
    for (int savesBefore : {1, 2, 300}) {
        SCOPED_TRACE(savesBefore);
        ASSERT_EQ(CompanyFile::Open(path.c_str()), CompanyOpenResult::kOpened);
        for (int i = 0; i < savesBefore; ++i) ASSERT_TRUE(Save());
        // Overwriting changes the content of the same file, unlike a rename or a removal, so the
        // open program can't notice it by the file's identity.
        copy_file(other, path, kOver);
        // The log is due now, and copying it in would mix its pages into the backup. The
        // comparison of bytes after closing covers this step and the closing.
        LookAfterAMinute();
        EXPECT_FALSE(Save());
        EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("copied over"));
        CompanyFile::Close();
        EXPECT_EQ(Bytes(path), backup);
        Reopen(path);
        EXPECT_EQ(Saved(), 1);
        CompanyFile::Close();
        // Opening and closing may have written to the file, so the next round starts from the
        // backup again.
        copy_file(other, path, kOver);
    }
}

TEST_F(Copying, ABackupIsNotMixedWithTheLogOfAKilledProgram) {
    CompanyFile::Close();
    copy_file(path, other);
    for (int saves : {2, 40}) {
        SCOPED_TRACE(saves);
        SaveAndCrash(saves);
        copy_file(other, path, kOver);
        ASSERT_EQ(CompanyFile::Open(path.c_str()), CompanyOpenResult::kOpened);
        // Accounts here would come from the killed program's log, since the backup was made before
        // there were any.
        EXPECT_EQ(Accounts(), 0);
        EXPECT_EQ(Saved(), 1);
        CompanyFile::Close();
    }
    // One that had saved nothing but a setting, say
    {
        OtherProgram program(path);
        // Two statements, because a program's first save goes into the file at once and just the
        // second one stays in the log.
        for (int i = 0; i < 2; ++i) ASSERT_EQ(program.Ask("sql INSERT INTO story VALUES(NULL, '')"), "done");
        program.Kill();
    }
    copy_file(other, path, kOver);
    ASSERT_EQ(CompanyFile::Open(path.c_str()), CompanyOpenResult::kOpened);
    EXPECT_EQ(Saved(), 1);
}

TEST_F(Copying, OnANetworkDriveOneProgramHasTheCompany) {
    CompanyFile::Close();
    Settings("[COMPANY_FILE]\nOnNetworkDrive=1\n");
    {
        OtherProgram first(path);
        const std::string name = first.Ask("name");
        EXPECT_EQ(first.Ask("account Cash"), "1");
        EXPECT_EQ(CompanyFile::Open(path.c_str()), CompanyOpenResult::kBusy);
        EXPECT_THAT(OpenResultText(CompanyOpenResult::kBusy), HasSubstr(name + " has this company open"));
        // SQLite's -shm file is memory shared by the programs of one machine. With a single
        // program admitted there must be none.
        EXPECT_FALSE(std::filesystem::exists(path + "-shm"));
    }
    Reopen(path);
    EXPECT_EQ(Accounts(), 1);
    EXPECT_TRUE(Save());
    // Examined while this same program has it open: its own hold on the company must not count as
    // somebody else's.
    EXPECT_EQ(CompanyFile::Examine(path.c_str()), CompanyOpenResult::kOpened);
    Reopen(path);
    EXPECT_EQ(Saved(), 2);
}

// Above 50 MB
TEST_F(Copying, ALargeCompanyIsLookedThroughBesideTheWork) {
    constexpr int kAttachments = 55'000'000, kPage = 4096;
    ASSERT_TRUE(Sql("INSERT INTO story(text) VALUES(zeroblob(?))").With(kAttachments).Run());
    ASSERT_TRUE(Sql("CREATE TABLE last(text)").Run());
    // A row of 3000 bytes fills most of a page of 4096, so no two share one and the table ends the
    // file with about 200 pages of its own.
    for (int i = 0; i < 200; ++i) ASSERT_TRUE(Sql("INSERT INTO last VALUES(zeroblob(3000))").Run());
    CompanyFile::Close();
    static int told = 0;
    CompanyFile::OnDamage([] { ++told; });
    Reopen(path);
    // Closes the company while the looking may still be under way; a look that was broken off must
    // not be reported as damage.
    Reopen(path);  // which ends the looking
    EXPECT_TRUE(Save());
    CompanyFile::Close();
    EXPECT_EQ(told, 0);

    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    // Goes back 20 pages, 81920 bytes, which is well inside the pages of `last` and not in the
    // large blob, where changed content could pass unnoticed.
    file.seekp(-20 * kPage, std::ios::end);
    // Flushed because the stream is still open when the company is opened. That opening succeeds,
    // as the damage is found later.
    file << std::string(kPage, '\x5a') << std::flush;
    Reopen(path);
    while (told == 0) {
        usleep(1000);
        LookAfterCompanyFile();
    }
    EXPECT_FALSE(Save());
    EXPECT_STREQ(CompanyFile::WhyNotStored(), "The company file is damaged.");
}

TEST_F(Copying, ACopyOfTheOpenFileAloneLacksTheLastMinuteAtMost) {
    for (int i = 0; i < 5; ++i) ASSERT_TRUE(Save());
    // Copies the file without its log and counts the rows there, which tells how much has been
    // carried from the log into the file.
    const auto savedInCopy = [this] {
        copy_file(path, other, kOver);
        sqlite3* copy = OpenToLook(other, false);
        const int64_t saved = QueryNumber(copy, "SELECT count(*) FROM story");
        sqlite3_close(copy);
        return saved;
    };
    // No minute has passed, so this call has to leave the log as it is.
    LookAfterCompanyFile();
    EXPECT_LT(savedInCopy(), Saved());
    NoteUserInput();
    LookAfterAMinute();
    EXPECT_LT(savedInCopy(), Saved()) << "a slow disk would keep him waiting";
    while (IsUserAtWork()) usleep(1000);
    // The minute set back above still counts, as the turn put off for the user's sake did not
    // start it again.
    LookAfterCompanyFile();
    EXPECT_EQ(savedInCopy(), Saved());
}

// A program that keeps the folder on two computers carries the newest to the other one.
TEST_F(Copying, ACopyThatLacksItsLogSaysSoUntilSomethingIsSaved) {
    {
        OtherProgram colleague(path);  // for whom notes are left in the company
        for (const char* name : {"Cash", "Bank"})
            ASSERT_NE(colleague.Ask(std::string("account ") + name), "0");
        LookAfterAMinute();
        ASSERT_TRUE(Save());  // only the log has it
    }
    copy_file(path, other);
    const std::string copied = Bytes(other);
    const auto written = std::filesystem::last_write_time(other);
    // A second time, since opening the copy and closing it again must not make the notice go away.
    for (int i = 0; i < 2; ++i) {
        Reopen(other);
        EXPECT_TRUE(CompanyLacksLatestSaves());
        EXPECT_EQ(Saved(), 1);
    }
    CompanyFile::Close();
    EXPECT_TRUE(Bytes(other) == copied);
    EXPECT_EQ(std::filesystem::last_write_time(other), written);

    Reopen(other);
    {
        OtherProgram colleague(other);
        // Saved by the other program while this one has the copy open. The count of two is the
        // copied row and this one; the row that stayed in the log is not regained.
        ASSERT_EQ(colleague.Ask("sql INSERT INTO story(text) VALUES('saved')"), "done");
    }
    Reopen(other);
    EXPECT_FALSE(CompanyLacksLatestSaves());
    EXPECT_EQ(Saved(), 2);
}

// Each of them arrives without its log.
TEST_F(Copying, ACopyThatAnotherHasReplacedWhileItWasLookedAtLeavesNoLogForTheNext) {
    const std::string arriving = PathOf("arriving");
    for (int i = 0; i < 3; ++i) {
        LookAfterAMinute();
        ASSERT_TRUE(Save());
        copy_file(path, arriving);
        // In the first round there is no copy yet, and the company at hand is the original, which
        // lacks nothing. From the second on, the copy of the round before is opened.
        if (i > 0) Reopen(other);
        EXPECT_EQ(CompanyLacksLatestSaves(), i > 0);
        // Replaces the copy while it is open. `Reopen` then closes it, and a log left at that
        // moment would lie beside the newcomer that the next round opens.
        std::filesystem::rename(arriving, other);
        Reopen(path);
    }
}

TEST_F(Copying, ACopyOfAnOlderCompanyThatLacksItsLogSaysSoToo) {
    ASSERT_TRUE(Sql("DELETE FROM upgrade").Run());
    // Carries the deletion into the file, so that the copy has an empty `upgrade` table too.
    LookAfterAMinute();
    copy_file(path, other);
    for (int i = 0; i < 2; ++i) {
        Reopen(other);
        EXPECT_TRUE(CompanyLacksLatestSaves());
    }
}

TEST_F(Copying, TheLogOfAKilledProgramIsNotLacking) {
    CompanyFile::Close();
    SaveAndCrash(3);
    for (int i = 0; i < 2; ++i) {
        Reopen(path);
        // The log still lies beside the file, so the three accounts are read from there and
        // nothing is missing.
        EXPECT_FALSE(CompanyLacksLatestSaves());
        EXPECT_EQ(Accounts(), 3);
    }
}

}  // namespace
