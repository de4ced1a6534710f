// Two programs on one company: locks, users, and each other's saves.
#include <fcntl.h>
#include <grp.h>
#include <sys/stat.h>

#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/scriptthread.h"
#include "tests/company/testcompany.h"
#include "tests/support/places.h"

namespace {

// The usual number of the user "nobody" on Linux, whose name one of the tests expects to read.
constexpr uid_t kNobody = 65534;
constexpr char kCannotStart[] = "a program of another user cannot be started here";

// The tests hold locks in this process and ask another one what it can get. The company has to be
// called books.brn, since StartPlaying looks for that name. What the latest Take has found stays
// in info for the test to look at.
struct Sharing : CompanyTest {
    std::string path = PathOf("books.brn");
    LockReturnInfoType info;

    void SetUp() override { ASSERT_EQ(CreateCompany(path.c_str()), CompanyOpenResult::kOpened); }
    void TearDown() override { EXPECT_TRUE(CloseCompany()); }

    // Merely a probe: the lock is a temporary that is given back when the function returns, so a
    // granted Take leaves nothing held and can be repeated.
    bool Take(uint32_t key, LockMode mode = LockMode::kExclusive) {
        return bool(CompanyLock::Take({LockGroup::kListRecord, 3, key}, mode, &info));
    }
    // Only root can, and only where others may enter the folders above the checkout.
    static bool CanStartAsNobody() {
        // Changes the effective user alone; the real one stays root, which makes the way back
        // possible. AT_EACCESS is needed because the check would otherwise be made for the real
        // user, who may enter any folder.
        const bool isAnother = seteuid(kNobody) == 0;
        const bool canStart = isAnother && faccessat(AT_FDCWD, kOtherProgram, X_OK, AT_EACCESS) == 0;
        // Without this step back the remaining tests would run as nobody.
        EXPECT_TRUE(!isAnother || seteuid(0) == 0);
        return canStart;
    }
};

TEST_F(Sharing, UsersAreCountedWhileTheirProgramsRun) {
    EXPECT_FALSE(MultiUserMode());
    EXPECT_EQ(GetNumberOfLoggedOnUsers(), 1);
    {
        OtherProgram second(path), third(path);
        EXPECT_TRUE(MultiUserMode());
        EXPECT_EQ(GetNumberOfLoggedOnUsers(), 3);
        EXPECT_EQ(third.Ask("users"), "3");
        // A killed program cannot sign off, yet the count has to fall from 3 to 2.
        second.Kill();
        EXPECT_EQ(GetNumberOfLoggedOnUsers(), 2);
    }
    EXPECT_FALSE(MultiUserMode());
    // After the last program has left, the company file alone remains in the folder. TearDown
    // closes once more, so closing with nothing open must succeed too.
    EXPECT_TRUE(CloseCompany());
    EXPECT_EQ(FilesInFolder(), 1u);
}

TEST_F(Sharing, ALockKeepsOthersOutAndEndsWithItsProgram) {
    OtherProgram other(path);
    // The numbers are group, list and record: 4 3 100 is the same thing as Take(100) asks for.
    ASSERT_EQ(other.Ask("lock 4 3 100"), "granted");
    EXPECT_FALSE(Take(100));
    EXPECT_EQ(info.state, kLockInUse);
    EXPECT_STREQ(WhoHasTheLock(info), other.Ask("name").c_str());
    // An exclusive lock keeps out sharers as well. Record 101 of the same list stays free.
    EXPECT_FALSE(Take(100, LockMode::kShared));
    EXPECT_TRUE(Take(101));
    EXPECT_EQ(info.state, kLockGranted);
    other.Kill();
    EXPECT_TRUE(Take(100));
}

// File and print dialogs do so to tell the kind of each file.
TEST_F(Sharing, NothingIsLostAfterWeHaveLookedIntoTheFilesOfTheFolder) {
    const CompanyLock held = CompanyLock::Take({LockGroup::kListRecord, 3, 100}, LockMode::kExclusive);
    // Opening and closing the files is the point of the test. With POSIX record locks, closing any
    // descriptor of a file drops the locks that the process has on it, even those taken through
    // another descriptor.
    for (const auto& file : std::filesystem::directory_iterator(folder)) Bytes(file.path());
    int status = -1;
    // SQLite's last connection to leave clears away the journal. A visitor that saw no sign of us
    // would take itself for the last and remove it while we still use it.
    waitpid(StartPlaying(""), &status, 0);  // it comes and leaves
    ASSERT_EQ(status, 0);
    ASSERT_TRUE(Sql("CREATE TABLE later(saved)").Run());

    OtherProgram other(path);
    EXPECT_EQ(other.Ask("sql INSERT INTO later VALUES(1)"), "done");
    EXPECT_EQ(other.Ask("users"), "2");
    // Programs are numbered in the order of their coming, from 0, so 0 is this one: the lock taken
    // before the files were read still holds.
    EXPECT_EQ(other.Ask("lock 4 3 100"), "in use by 0");
}

TEST_F(Sharing, ManyTransactionsAreLockedLikeOne) {
    constexpr uint32_t kMany = 300;
    const auto take = [this](uint32_t master) {
        return CompanyLock::Take({LockGroup::kTransaction, 0, master}, LockMode::kExclusive, &info);
    };
    const auto ask = [](uint32_t master) { return "lock 2 0 " + std::to_string(master); };
    OtherProgram other(path);
    std::vector<CompanyLock> held;
    for (uint32_t master = 1; master <= kMany; ++master) held.push_back(take(master));
    EXPECT_TRUE(take(kMany)) << "a second holder, whose leaving frees nothing";
    for (uint32_t master = 1; master <= kMany; ++master) ASSERT_EQ(other.Ask(ask(master)), "in use by 0");
    EXPECT_EQ(GetNumberOfLoggedOnUsers(), 2);

    held.clear();
    // The other program keeps what it is granted here, which is why the next take fails with
    // holder 1.
    for (uint32_t master = 1; master <= kMany; ++master) ASSERT_EQ(other.Ask(ask(master)), "granted");
    EXPECT_FALSE(take(kMany));
    EXPECT_EQ(info.holder, 1);

    other.Kill();
    EXPECT_TRUE(take(kMany));
    OtherProgram successor(path);
    EXPECT_TRUE(take(kMany - 1)) << "it has the number of the killed one, but not its locks";
    // Was held by the killed program and is free again, so its successor gets it like any other
    // record.
    EXPECT_EQ(successor.Ask(ask(kMany - 2)), "granted");
}

TEST_F(Sharing, ManyListRecordsAreLockedLikeOne) {
    OtherProgram other(path);
    std::vector<CompanyLock> held;
    for (uint32_t record = 1; record <= 300; ++record)
        held.push_back(CompanyLock::Take({LockGroup::kListRecord, 3, record}, LockMode::kExclusive));
    EXPECT_EQ(other.Ask("lock 4 3 300"), "in use by 0");
    EXPECT_EQ(other.Ask("share 4 3 299"), "in use by 0");
    EXPECT_EQ(other.Ask("lock 4 2 300"), "granted") << "of another list";
    EXPECT_EQ(other.Ask("lock 2 0 300"), "granted") << "a transaction";
    held.clear();
    // The other program now shares 299, which is enough to refuse an exclusive lock here.
    EXPECT_EQ(other.Ask("share 4 3 299"), "granted");
    EXPECT_FALSE(CompanyLock::Take({LockGroup::kListRecord, 3, 299}, LockMode::kExclusive));
}

TEST_F(Sharing, ManySharedRecordsAreSharedLikeOne) {
    OtherProgram other(path);
    std::vector<CompanyLock> held;
    for (uint32_t record = 1; record <= 300; ++record) {
        held.push_back(CompanyLock::Take({LockGroup::kListRecord, 3, record}, LockMode::kShared));
    }
    // The other program joins in 1 to 199; 200 to 300 are shared by this program alone. The steps
    // below depend on that border: 250 can be made exclusive, 199 cannot.
    for (uint32_t record = 1; record < 200; ++record)
        ASSERT_EQ(other.Ask("share 4 3 " + std::to_string(record)), "granted");
    EXPECT_EQ(other.Ask("lock 4 3 300"), "in use by 0");
    EXPECT_EQ(other.Ask("lock 4 2 300"), "granted") << "of another list";
    EXPECT_FALSE(Take(199)) << "the other program shares it too";
    EXPECT_EQ(info.holder, 1);

    // Taken while this program still shares 250 through the vector. Its own share is no obstacle.
    CompanyLock exclusive = CompanyLock::Take({LockGroup::kListRecord, 3, 250}, LockMode::kExclusive);
    EXPECT_EQ(other.Ask("share 4 3 250"), "in use by 0");
    // Giving up the exclusive lock must fall back to the share, not to nothing: the other program
    // may then share 250 but not have it alone.
    exclusive.Release();
    EXPECT_EQ(other.Ask("lock 4 3 250"), "in use by 0");
    EXPECT_EQ(other.Ask("share 4 3 250"), "granted");

    held.clear();
    // Nobody shares 300 any more, whereas 199 is still shared by the other program until it is
    // killed.
    EXPECT_EQ(other.Ask("lock 4 3 300"), "granted");
    EXPECT_FALSE(Take(199));
    other.Kill();
    EXPECT_TRUE(Take(199));
}

TEST_F(Sharing, ManySerialNumbersAreLockedLikeOne) {
    std::string numbers;
    // Gives " S0 S1 ... S999", a thousand numbers in one text.
    for (int n = 0; n < 1000; ++n) numbers += " S" + std::to_string(n);
    OtherProgram other(path);
    SerialLockMap held;
    ASSERT_EQ(TargType::AcquireSNWriteLockForTarg(numbers.c_str(), info, held, 7, 0), kOk);
    // Asked in small letters although they were locked in capitals: the lock does not distinguish
    // them. s1000 is the first number beyond the list and therefore free.
    EXPECT_EQ(other.Ask("numbers 7 s0"), "failed");
    EXPECT_EQ(other.Ask("numbers 7 s999"), "failed");
    EXPECT_EQ(other.Ask("numbers 7 s1000"), "done");
    held.Clear();
    EXPECT_EQ(other.Ask("numbers 7 s999"), "done");
}

TEST_F(Sharing, AnotherUserIsNamed) {
    if (!CanStartAsNobody()) GTEST_SKIP() << kCannotStart;
    // Closed first, so that the company is opened again under the new permissions.
    ASSERT_TRUE(CloseCompany());
    // mkdtemp makes a folder that its owner alone may enter, but the other user has to create and
    // open files beside the company.
    std::filesystem::permissions(folder, std::filesystem::perms(0777));
    std::filesystem::permissions(path, std::filesystem::perms(0666));
    ASSERT_EQ(OpenCompany(path.c_str()), CompanyOpenResult::kOpened);
    OtherProgram other(path, kNobody);
    ASSERT_EQ(other.Ask("lock 4 3 100"), "granted");
    EXPECT_FALSE(Take(100));
    EXPECT_STREQ(WhoHasTheLock(info), "nobody");
}

// Whoever opens it first has another group of his own.
TEST_F(Sharing, WhatLiesBesideTheCompanyIsForItsGroup) {
    constexpr gid_t kBooks = 4711;
    // A forked program inherits these groups, and through this one nobody may open the company,
    // which belongs to root and is closed to others. The check for root comes first because
    // setgroups needs it.
    if (!CanStartAsNobody() || setgroups(1, &kBooks) != 0) GTEST_SKIP() << kCannotStart;
    ASSERT_TRUE(CloseCompany());
    std::filesystem::permissions(folder, std::filesystem::perms(0777));
    std::filesystem::permissions(path, std::filesystem::perms(0660));
    ASSERT_EQ(chown(path.c_str(), 0, kBooks), 0);
    // The company is closed here, so this program is the one that creates the files beside it.
    OtherProgram first(path, kNobody);
    ASSERT_EQ(first.Ask("users"), "1");
    for (const char* part : {"-users", "-wal", "-shm"}) {
        struct stat file {};
        ASSERT_EQ(stat((path + part).c_str(), &file), 0) << part;
        // The files belong to whoever created them, but group and mode must be those of the
        // company, 4711 and 0660. With the creator's own group, the other members could not write
        // to them.
        EXPECT_EQ(file.st_uid, kNobody) << part;
        EXPECT_EQ(file.st_gid, kBooks) << part;
        EXPECT_EQ(file.st_mode & 0777, 0660u) << part;
    }
}

TEST_F(Sharing, OneProgramHoldsALockUntilItsLastHolderLetsGo) {
    OtherProgram other(path);
    const LockedThing item{LockGroup::kListRecord, 3, 5};
    const char* ask = "lock 4 3 5";
    // One share and two exclusive holders on the same thing, and the copy counts as one more.
    // Nothing is given up to others before the last exclusive holder has gone.
    CompanyLock shared = CompanyLock::Take(item, LockMode::kShared);
    CompanyLock exclusive = CompanyLock::Take(item, LockMode::kExclusive);
    CompanyLock again = CompanyLock::Take(item, LockMode::kExclusive);
    CompanyLock copy = again;
    again.Release();
    exclusive.Release();
    // The copy alone still keeps the lock exclusive.
    EXPECT_EQ(other.Ask("share 4 3 5"), "in use by 0");
    // Now the share is what remains: others may share, but not lock.
    copy.Release();
    EXPECT_EQ(other.Ask("share 4 3 5"), "granted");
    EXPECT_FALSE(CompanyLock::Take(item, LockMode::kExclusive)) << "the other program shares it";
    EXPECT_TRUE(shared);
    // The other program gives up its share, so the refusal that follows is due to the one held
    // here.
    other.Ask("unlock");
    EXPECT_EQ(other.Ask(ask), "in use by 0");
    shared.Release();
    EXPECT_EQ(other.Ask(ask), "granted");
}

TEST_F(Sharing, ATransactionHeldWithUnsavedChangesIsInUseByThisUser) {
    // Stands for an edit window with unsaved changes. Its own address serves as the record by
    // which a wish can name it.
    struct Window : TransactionInEdit {
        const TEditTag* EditRecord() const override { return reinterpret_cast<const TEditTag*>(this); }
        uint32_t UnsavedTransaction() const override { return unsaved; }
        uint32_t unsaved = 0;
    } window;
    Sql("INSERT INTO master(id) VALUES(7), (8)").Run();
    Sql("INSERT INTO line(id, master, place) VALUES(17, 7, 0), (18, 8, 0)").Run();
    // A refusal returns null. A lock that was granted is released at once, so one try does not
    // influence the next.
    auto lock = [&](TransLock::Wish wish) {
        TransLock* taken = TransLock::AcquireLock(&info, wish);
        if (taken) taken->Release();
        return taken != nullptr;
    };
    EXPECT_TRUE(lock({7, TVIEW_INVOICE}));
    window.unsaved = 7;
    EXPECT_FALSE(lock({7, TVIEW_INVOICE}));
    EXPECT_EQ(info.state, kLockInUse);
    // No second program takes part: the holder reported is this very user, on account of the
    // window.
    EXPECT_EQ(info.holder, CompanyUsers::Self());
    EXPECT_TRUE(lock({8, TVIEW_INVOICE}));
    EXPECT_TRUE(lock({.master = 7, .edit = window.EditRecord()})) << "its own window";
    // The other way past the refusal: the caller states that the transaction may be in edit.
    EXPECT_TRUE(lock({.master = 7, .mayBeInEdit = true}));
}

TEST_F(Sharing, APreferenceChangedElsewhereArrivesHere) {
    struct Watcher : CNotify<CNotifyDataPrefsChanged> {
        int told = 0;
        void Notify(const CNotifyDataPrefsChanged* change) override {
            ++told;
            EXPECT_FALSE(change->before->GetUseClasses());
            EXPECT_TRUE(change->after->GetUseClasses());
            // By the time the news arrives, the handle already gives the new value.
            EXPECT_TRUE(PrefGetPrefHandle()->GetUseClasses());
        }
    } watcher;
    OtherProgram other(path);
    ASSERT_EQ(other.Ask("classes on"), "done");
    // Waits at most 500 times 20 ms, ten seconds in all, and stops as soon as the news has come.
    for (int i = 0; i < 500 && watcher.told == 0; ++i) {
        usleep(20'000);
        ScriptThread::Step([] {});  // the message loop runs what is due
    }
    EXPECT_EQ(watcher.told, 1);
    PrefGetPrefHandle()->SetUseClasses(true);
    EXPECT_EQ(watcher.told, 1) << "nothing changed";
    EXPECT_FALSE(ReadForeignChanges()) << "its own saves are no news";
}

}  // namespace
