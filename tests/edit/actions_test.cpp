// Voiding, deleting, copying and reverting a transaction, and what that does to the books.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/clipboard.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/transfer.h"
#include "src/edit/copypaste.h"
#include "src/edit/linepredicates.h"
#include "src/edit/menucommands.h"
#include "src/edit/teditactions.h"
#include "src/edit/teditchanges.h"
#include "tests/edit/testpayment.h"

namespace {

// Runs the actions that a user can take on a stored transaction and checks what they leave in the
// books. Most tests store a transaction, open it as a Record, act on it and then compare
// Balances() or lines read afresh from the file. Voiding, clearing classes and reverting work on
// the opened buffer, so the first two reach the books only through Save, while a deletion or a
// paste changes them at once. Calls that can show a message run in a ScriptThread step, and the
// test answers that message through user before it looks at the outcome.
struct Actions : PaymentTest {
    // Gives the record number of the pasted line, not of its transaction, and 0 when nothing was
    // pasted.
    uint32_t PasteInto(const CAccnt& account, const CName& name = CName()) {
        return ScriptThread::StepFor([&] { return TEditPasteScrap(account, name); });
    }
    bool Choose(int16_t command, const Record& edit) const {
        return ScriptThread::StepFor(
            [&] { return TEditDoMenuCommand(command, nullptr, edit.get(), checking); });
    }
    // Keeps the transaction open after saving, so a test can go on with the same Record, as the
    // second void below does.
    static HRESULT Save(const Record& edit) { return edit->transaction->SaveKeepEditing(true); }
    // Reads the source line afresh with each call. A test that has saved something must call it
    // again, because a TargType it already holds was read before the change.
    static TargType Source(uint32_t recNum) { return TargType(recNum, kFeatureLookOnly); }
};

// --- Voiding ---

TEST_F(Actions, AVoidTakesTheAmountsOutOfTheBooks) {
    // The same steps must hold for an ordinary transfer and for the view that the payment window
    // uses.
    for (TViewType view : {TVIEW_TRANSFER, kPaymentView}) {
        const uint32_t recNum = Store(checking, savings, {.amount = "100.00", .number = "17", .view = view});
        Record edit = Open(recNum, view);
        ASSERT_TRUE(Choose(kMenuVoid, edit));
        EXPECT_TRUE(TEditHasChanged(edit.get()));
        // The void has changed just the buffer so far, so the books still show the full amount
        // until Save.
        EXPECT_EQ(Balances(), "Checking -100.00, Savings 100.00") << "unsaved until recorded";
        EXPECT_EQ(Save(edit), kOk);
        // An account without a balance is left out of the text, so an empty string means that both
        // accounts are back at zero.
        EXPECT_EQ(Balances(), "");
        // Read into a buffer of its own, so that the checks below see what was stored and not what
        // the open edit holds.
        TransTag stored;
        TransTag* read = &stored;
        ASSERT_TRUE(TransTag::ReadTrans(recNum, &read));
        // Position 0 means that the memo begins with the mark; finding it further on would fail as
        // well.
        EXPECT_EQ(std::string(stored.GetTarget(0)->GetStrMemo().c_str()).find("VOID:"), 0u);
        for (int32_t n : {0, 1}) EXPECT_EQ(stored.GetTarget(n)->GetCleared(), kCleared);
        EXPECT_TRUE(SourceTargIsVoid(stored.GetTarget(0)));
        EXPECT_FALSE(TEditVoidTrans(nullptr, edit.get())) << "there is nothing left to void";
    }
}

TEST_F(Actions, WhatPaidAVoidedTransactionIsOpenAgain) {
    const uint32_t charge = Store(checking, savings, {.amount = "100.00"});
    // The payment runs the other way, from savings to checking, and its source line is linked to
    // the line of the charge. The charge of -100.00 with 40.00 paid leaves -60.00 open.
    const uint32_t payment = Store(savings, checking, {.amount = "40.00", .linkedLine = LineOf(charge)});
    TargType line = Source(charge);
    EXPECT_EQ(OpenTargetBalance(&line, 0), Money("-60.00"));
    Record edit = Open(charge);
    ASSERT_TRUE(TEditVoidTrans(nullptr, edit.get()));
    ASSERT_EQ(Save(edit), kOk);
    // Only the charge was voided and saved, yet the stored line of the payment has lost its link
    // too. Without that the payment would still count as used up by a transaction that is worth
    // nothing.
    EXPECT_EQ(Source(payment).GetLinkedLine(), 0u);
    // Read again, since the earlier copy dates from before the void. With an amount of zero and no
    // payment linked, nothing remains open.
    line = Source(charge);
    EXPECT_TRUE(IsZero(OpenTargetBalance(&line, 0)));
}

TEST_F(Actions, SomeTransactionsAreNeverVoidedOrMemorised) {
    // Being condensed rules out voiding for both a journal entry and a transfer, but rules out
    // memorising only for the journal entry. A paycheck is the reverse of a condensed transfer: it
    // can be voided but not memorised.
    const struct {
        TViewType view;
        bool isCondensed, canVoid, canMemorize;
    } cases[] = {
        {TVIEW_APPPAY, false, false, false}, {TVIEW_GENJRNL, false, true, true},
        {TVIEW_GENJRNL, true, false, false}, {TVIEW_PAYCHECK, false, true, false},
        {TVIEW_TRANSFER, false, true, true}, {TVIEW_TRANSFER, true, false, true},
    };
    for (const auto& each : cases) {
        Record edit(AllocTEdit(kFeatureOrdinary));
        // The view is set in the edit and in the master record, so that the two agree whichever of
        // them a question looks at.
        edit->SetView(each.view);
        edit->t->GetMaster()->SetView(each.view);
        edit->t->GetMaster()->SetCondensed(each.isCondensed);
        EXPECT_EQ(TEditCanVoid(edit.get(), false), each.canVoid) << each.view;
        EXPECT_EQ(TEditCanBeMemorized(edit.get()), each.canMemorize) << each.view;
    }
}

// --- Deleting ---

TEST_F(Actions, ADeletionNamesWhatIsLinkedAndTakesTheLinksAlong) {
    const uint32_t charge = Store(checking, savings, {.amount = "100.00", .number = "1042"});
    const uint32_t payment =
        Store(savings, checking, {.amount = "40.00", .number = "7", .linkedLine = LineOf(charge)});
    Record edit = Open(charge);
    // Lives outside the lambda because DeleteTrans returns only after its question has been
    // answered, when the step that called it is already over. It starts as a failure, so a grant
    // must come from DeleteTrans itself.
    LockReturnType result = kLockFailed;
    auto remove = [&](const char* answer) {
        ScriptThread::Step([&] { result = DeleteTrans(edit.get(), nullptr); });
        // The number of the linked payment stands in the question as part of a list. The space and
        // the comma keep another number that merely contains a 7 from passing.
        EXPECT_NE(user.Message().find(" 7, "), std::string::npos) << user.Message();
        user.Answer(answer);
    };
    remove("No");
    // After a "No" both transactions still count: -100.00 and 40.00 make -60.00 for checking.
    EXPECT_EQ(Balances(), "Checking -60.00, Savings 60.00");
    remove("Yes");
    EXPECT_EQ(result, kLockGranted);
    // Only the payment is left, which brought 40.00 into checking and took it from savings.
    EXPECT_EQ(Balances(), "Checking 40.00, Savings -40.00");
    EXPECT_EQ(Source(payment).GetLinkedLine(), 0u);
}

TEST_F(Actions, ADeletionIsRefusedWhileAnotherUserHasTheTransaction) {
    const uint32_t recNum = Store(checking, savings, {});
    OtherProgram other(PathOf("books.brn"));
    // The other program must really hold the lock before the deletion is tried, or the refusal
    // below would prove nothing. The first seven characters of its reply are the word "granted".
    ASSERT_EQ(other.Ask("lock 2 0 " + std::to_string(recNum)).substr(0, 7), "granted");
    Record edit = Open(recNum);
    // The result isn't looked at, because the command is still waiting for its question to be
    // answered when this returns.
    Choose(kMenuDelete, edit);
    user.Answer("Yes");
    // The user is asked first and the lock is tried after the "Yes", so the refusal arrives as a
    // second message.
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    // These are the default amounts of Store, so the transaction is still there in full.
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 10.00");
}

// --- Other entries of the menu ---

TEST_F(Actions, AllLinesLoseTheirClassAtOnce) {
    CClass shop;
    shop.SetName("Shop");
    ASSERT_TRUE(shop.Save());
    const uint32_t recNum = Store(checking, savings, {.view = TVIEW_TRANSFER});
    Record edit = Open(recNum, TVIEW_TRANSFER);
    // The buffer is changed by hand next, without a command that could ask for the lock, so the
    // test takes it first.
    ASSERT_TRUE(LockTEditForEditing(edit.get(), nullptr));
    for (int32_t n : {0, 1}) edit->t->GetTarget(n)->SetClass(shop);
    ASSERT_EQ(Save(edit), kOk);
    Choose(kMenuClearClasses, edit);
    ASSERT_EQ(Save(edit), kOk);
    EXPECT_FALSE(Source(recNum).GetClass().IsValid());
}

TEST_F(Actions, ATransactionWithoutLinksHasNoHistory) {
    Choose(kMenuHistory, Open(Store(checking, savings, {})));
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
}

// --- Copying ---

TEST_F(Actions, ACopyIsPastedWithTheNextNumber) {
    // The account is a stored record of its own and needs its write lock before its last number
    // can be changed and saved.
    checking.AcquireWriteLock(nullptr);
    checking.SetLastHandDoc("1042");
    ASSERT_TRUE(checking.Save());
    CName miller;
    miller.SetName("Miller");
    ASSERT_TRUE(miller.Save());
    const uint32_t rent = Store(checking, savings, {.amount = "100.00", .number = "1042"});
    Store(checking, savings, {.number = "1043"});  // written ahead of its turn
    // The opened edit is gone after this statement, so the pastes below have to work from the
    // scrap and the stored original.
    TEditCopyScrap(Open(rent).get(), 0);
    // Counting on from 1042 meets 1043, which is already used, and so arrives at 1044. The second
    // paste takes the same scrap again and must count on from the first.
    for (const char* next : {"1044", "1045"}) {
        const uint32_t line = PasteInto(checking, miller);
        ASSERT_NE(line, 0u) << user.Message();
        const TargType pasted(line, kFeatureLookOnly);
        EXPECT_NE(pasted.GetMasterRecNum(), rent);
        EXPECT_STREQ(pasted.GetDocument(), next);
        EXPECT_EQ(pasted.GetName(), miller);
    }
    // The original and its two copies take 100.00 each and the one written ahead takes the default
    // 10.00, which makes 310.00.
    EXPECT_EQ(Balances(), "Checking -310.00, Savings 310.00");
}

// The copied source line goes to the card with -10.00. The other line stays with savings, which
// now has 10.00 from the original and 10.00 from the copy.
TEST_F(Actions, APasteIntoAnotherAccountMovesOnlyTheCopiedLine) {
    TEditCopyScrap(Open(Store(checking, savings, {.view = TVIEW_TRANSFER}), TVIEW_TRANSFER).get(), 0);
    EXPECT_NE(PasteInto(card), 0u) << user.Message();
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 20.00, Card -10.00");
}

TEST_F(Actions, NothingIsPastedWhenTheOriginalHasChangedOrGone) {
    auto paste = [this] {
        EXPECT_EQ(PasteInto(checking), 0u);
        // The text is taken before the answer, which closes the message.
        const std::string message = user.Message();
        user.Answer("OK");
        return message;
    };
    EXPECT_EQ(PasteInto(checking), 0u) << "nothing was copied";
    const uint32_t recNum = Store(checking, savings, {});
    TEditCopyScrap(Open(recNum).get(), 0);
    TransTag trans;
    TransTag* read = &trans;
    TransTag::ReadTrans(recNum, &read);
    trans.GetTarget(0)->SetStrMemo("changed");
    // The stored original now differs from the one that was copied, though it keeps its record
    // number. The paste must notice this instead of copying either state.
    ASSERT_NE(trans.Record(nullptr), 0);
    EXPECT_NE(paste().find("changed after you copied it"), std::string::npos);
    ASSERT_TRUE(trans.Delete(nullptr));
    EXPECT_NE(paste().find("can't be read"), std::string::npos);
    // The original is deleted by now, so any balance here would come from a paste that should have
    // been refused.
    EXPECT_EQ(Balances(), "");
}

TEST_F(Actions, ADepositOfReceivedPaymentsIsNotCopied) {
    CAccnt received;
    // The other account of the deposit is the one for undeposited funds, created if the company
    // has none yet. That is what makes this a deposit of received payments.
    received.FindSpecial(KxEnumerations::kSpecialUndepositedFunds, kMakeMissing);
    const uint32_t deposit = Store(checking, received, {.view = TVIEW_DEPOSIT});
    *GetIHAScrap() = {};
    Record edit = Open(deposit, TVIEW_DEPOSIT);
    ScriptThread::Step([&] { TEditCopyScrap(edit.get(), 0); });
    EXPECT_NE(user.Message().find("can't be copied"), std::string::npos);
    user.Answer("OK");
    // The scrap was emptied before the attempt, so this shows that the refused copy put nothing
    // into it.
    EXPECT_EQ(GetIHAScrap()->GetListType(), IHAScrapType::kEmpty);
}

// --- Online payments ---

TEST_F(Actions, AnInquiryIsRefusedWithItsReason) {
    // The cases go one check further at a time: the kind of transaction, whether it is online,
    // whether it was sent, and last the account. The bill payment passes the first check, so it
    // counts as a check too.
    const struct {
        TViewType view;
        int32_t onlineState;
        const char* reason;
    } cases[] = {
        {TVIEW_TRANSFER, OLSTATE_SENT, "Only a check"},
        {TVIEW_CHECK, OLSTATE_NOTONLINE, "isn't an online payment"},
        {TVIEW_BILLCHECK, OLSTATE_SEND, "hasn't been sent yet"},
        {TVIEW_CHECK, OLSTATE_SENT, "The account Checking isn't set up"},
    };
    for (const auto& each : cases) {
        // Starts as true, so that the false expected after the answer can only come from
        // CanSendInquiry.
        bool canSend = true;
        ScriptThread::Step([&] { canSend = CanSendInquiry(each.view, each.onlineState, checking); });
        EXPECT_NE(user.Message().find(each.reason), std::string::npos) << user.Message();
        user.Answer("OK");
        EXPECT_FALSE(canSend);
    }
}

// --- Reverting ---

TEST_F(Actions, ARevertGoesBackToWhatIsStored) {
    Record edit = Open(Store(checking, savings, {.number = "17"}));
    ASSERT_TRUE(LockTEditForEditing(edit.get(), nullptr));
    edit->transaction->SetDocNum("18");
    TEditRevert(edit.get());
    EXPECT_STREQ(edit->t->GetTarget(0)->GetDocument(), "17");
    // Going back to the stored number isn't enough; the edit must also count as unchanged again.
    EXPECT_FALSE(TEditHasChanged(edit.get()));
}

}  // namespace
