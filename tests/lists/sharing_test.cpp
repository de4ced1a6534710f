// Two programs on one company: each sees the other's records, names and locks.
#include "host/books/storekernel/changelog.h"
#include "tests/company/testcompany.h"
#include "tests/lists/listtest.h"

using namespace KxEnumerations;
using testing::ElementsAre;

namespace {

struct Sharing : ListTest {
    // Passes the lock's answer on together with its state, which says why a lock was refused.
    bool TryToLock(CAccnt& account, int32_t* state) {
        LockReturnInfoType info;
        bool isLocked = account.AcquireWriteLock(&info);
        *state = info.state;
        return isLocked;
    }
};

TEST_F(Sharing, WhatAnotherProgramSavesComesInAndIsTold) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank);
    // Started after the account was saved; it works on the same company file.
    OtherProgram other(Path());
    Heard heard;
    std::string number = other.Ask("account Travel");
    ASSERT_EQ(other.Ask("rename " + std::to_string(savings.GetRecNum()) + " Reserve"), "done");
    // The other program's saves are told here only when they are read in, not at the moment they
    // happen.
    ScriptThread::Step([] { EXPECT_TRUE(ReadForeignChanges()); });
    // Told in the order they were made. The rename keeps the view, so it reads 1>1.
    EXPECT_THAT(heard.messages, ElementsAre("changed Travel -1>1", "changed Reserve 1>1"));
    EXPECT_EQ(std::to_string(GetAccntListPtr()->FindByName("Travel")), number);
    EXPECT_EQ(GetAccntListPtr()->FindByName("Savings"), 0);
}

// The change that was taken back had the number that the other program's next one gets.
TEST_F(Sharing, ARefusedSaveTakesNoNewsWithIt) {
    // Both rounds end in a transaction that is given up, the first without a change of its own and
    // the second with one. What the other program did meanwhile must still be told.
    const std::string savings = std::to_string(MakeAccnt("Savings", kAccntBank).GetRecNum());
    OtherProgram other(Path());
    Heard heard;
    for (const bool isChanging : {false, true}) {
        ASSERT_EQ(other.Ask("rename " + savings + (isChanging ? " Chest" : " Reserve")), "done");
        ScriptThread::Step([&] {
            WriteTransaction refused;
            if (isChanging) MakeAccnt("Fuel", kAccntExpense);
        });
    }
    ASSERT_NE(other.Ask("account Travel"), "0");
    ScriptThread::Step([] { EXPECT_TRUE(ReadForeignChanges()); });
    // Savings was renamed twice before the reading, but only its last name is told, and only once.
    // Travel arrives although a change had been taken back just before.
    EXPECT_THAT(heard.messages, ElementsAre("changed Chest 1>1", "changed Travel -1>1"));
    EXPECT_EQ(GetAccntListPtr()->FindByName("Fuel"), 0);
}

// Else a transaction that names it would be changed or deleted without its balance following.
TEST_F(Sharing, ARecordThatWasAddedJustNowIsKnownAtOnceAndHeardOfLater) {
    // Asked before the other program starts, so the list has already answered once without Travel.
    ASSERT_EQ(GetAccntListPtr()->FindByName("Travel"), 0);
    OtherProgram other(Path());
    Heard heard;
    // The number alone is enough to get the record, before any foreign change has been read in.
    // The message waits for the reading.
    const CAccnt travel(std::stoi(other.Ask("account Travel")));
    EXPECT_STREQ(travel.GetName(), "Travel");
    EXPECT_THAT(heard.messages, ElementsAre());
    ScriptThread::Step([] { EXPECT_TRUE(ReadForeignChanges()); });
    EXPECT_THAT(heard.messages, ElementsAre("changed Travel -1>1"));
}

TEST_F(Sharing, ANameThatWasTakenJustNowIsRefused) {
    OtherProgram other(Path());
    ASSERT_NE(other.Ask("account Travel"), "0");
    CAccnt late;
    // The name is compared with what the other program has stored by now, and case makes no
    // difference.
    late.SetName("travel");
    EXPECT_FALSE(late.Save());
    EXPECT_EQ(late.GetSaveResult(), kErrElementNameTaken);
}

TEST_F(Sharing, ARecordIsChangedByOneProgramAtATime) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank), again = savings;
    std::string number = std::to_string(savings.GetRecNum());
    OtherProgram other(Path());
    int32_t state = 0;
    ASSERT_TRUE(TryToLock(savings, &state));
    EXPECT_TRUE(TryToLock(again, &state)) << "one program gets its own lock again";
    // Two objects hold the lock, so one release doesn't free the record: the other program fails
    // until the second has let go as well.
    savings.ReleaseWriteLock();
    EXPECT_EQ(other.Ask("rename " + number + " Reserve"), "failed");
    again.ReleaseWriteLock();
    EXPECT_EQ(other.Ask("rename " + number + " Reserve"), "done");

    // The record changed since this object read it, so the first try is refused with kLockChanged
    // and brings in the new name. The second try starts from the current record and succeeds.
    EXPECT_FALSE(TryToLock(savings, &state));
    EXPECT_EQ(state, kLockChanged);
    EXPECT_STREQ(savings.GetName(), "Reserve");
    EXPECT_TRUE(TryToLock(savings, &state));
    savings.ReleaseWriteLock();

    // While a transaction that uses the record is being saved, nobody elsewhere changes it.
    ASSERT_TRUE(savings.AcquireInternalLock());
    // The internal lock keeps other programs out just as the write lock does, until it is
    // released.
    EXPECT_EQ(other.Ask("rename " + number + " Travel"), "failed");
    savings.ReleaseInternalLock();
    EXPECT_EQ(other.Ask("rename " + number + " Travel"), "done");
}

}  // namespace
