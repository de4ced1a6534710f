// Voiding, deleting and copying a transaction, and what that does to the books.

#include "host/books/hostservices/clipboard.h"
#include "host/books/postingkernel/links.h"
#include "host/documents/postingmodel/transfer.h"
#include "src/edit/copypaste.h"
#include "src/edit/teditactions.h"
#include "src/edit/teditchanges.h"
#include "tests/edit/testpayment.h"

namespace {

struct Actions : PaymentTest {
    uint32_t PasteInto(const CAccnt& account, const CName& name = CName()) {
        return ScriptThread::StepFor([&] { return TEditPasteScrap(account, name); });
    }
    static CTransaction& Transaction(const Record& edit) {
        return *TEditGetTransaction(edit.get(), std::make_unique<TXNConfirmUI>());
    }
    static HRESULT Save(const Record& edit) { return edit->transaction->SaveKeepEditing(true); }
    static TargType Source(uint32_t recNum) { return TargType(recNum, kFeatureLookOnly); }
};

// --- Voiding ---

TEST_F(Actions, AVoidTakesTheAmountsOutOfTheBooks) {
    for (TViewType view : {TVIEW_TRANSFER, kPaymentView}) {
        const uint32_t recNum = Store(checking, savings, {.amount = "100.00", .number = "17", .view = view});
        Record edit = Open(recNum, view);
        ASSERT_EQ(Transaction(edit).Void(), kOk);
        EXPECT_TRUE(TEditHasChanged(edit.get()));
        EXPECT_EQ(Balances(), "Checking -100.00, Savings 100.00") << "unsaved until recorded";
        EXPECT_EQ(Save(edit), kOk);
        EXPECT_EQ(Balances(), "");
        TransTag stored;
        TransTag* read = &stored;
        ASSERT_TRUE(TransTag::ReadTrans(recNum, &read));
        EXPECT_EQ(std::string(stored.GetTarget(0)->GetStrMemo().c_str()).find("VOID:"), 0u);
        for (int32_t n : {0, 1}) EXPECT_EQ(stored.GetTarget(n)->GetCleared(), kCleared);
        EXPECT_TRUE(CTransaction::IsVoid(*stored.GetTarget(0)));
        EXPECT_EQ(Transaction(edit).Void(), kNothingVoided);
    }
}

TEST_F(Actions, WhoEntersAnAmountAgainHasAnOrdinaryTransaction) {
    const uint32_t recNum = Store(checking, savings, {.view = TVIEW_TRANSFER});
    Record edit = Open(recNum, TVIEW_TRANSFER);
    ASSERT_EQ(Transaction(edit).Void(), kOk);
    ASSERT_EQ(Save(edit), kOk);
    static_cast<CTransfer*>(edit->transaction)->SetTransferAmount(Money("30.00"));
    ASSERT_EQ(Save(edit), kOk);
    EXPECT_EQ(Balances(), "Checking -30.00, Savings 30.00");
    EXPECT_EQ(Source(recNum).GetCleared(), kNotCleared) << "nobody has reconciled it";
}

TEST_F(Actions, WhatPaidAVoidedTransactionIsOpenAgain) {
    const uint32_t charge = Store(checking, savings, {.amount = "100.00"});
    const uint32_t payment = Store(savings, checking, {.amount = "40.00", .linkedLine = LineOf(charge)});
    TargType line = Source(charge);
    EXPECT_EQ(OpenTargetBalance(&line, 0), Money("-60.00"));
    Record edit = Open(charge);
    ASSERT_EQ(Transaction(edit).Void(), kOk);
    ASSERT_EQ(Save(edit), kOk);
    EXPECT_EQ(Source(payment).GetLinkedLine(), 0u);
    line = Source(charge);
    EXPECT_TRUE(IsZero(OpenTargetBalance(&line, 0)));
}

// --- Deleting ---

TEST_F(Actions, ADeletionNamesWhatIsLinkedAndTakesTheLinksAlong) {
    const uint32_t charge = Store(checking, savings, {.amount = "100.00", .number = "1042"});
    const uint32_t payment =
        Store(savings, checking, {.amount = "40.00", .number = "7", .linkedLine = LineOf(charge)});
    Record edit = Open(charge);
    HRESULT result = kOk;
    auto remove = [&](const char* answer) {
        ScriptThread::Step([&] {
            LockReturnInfoType lock;
            result = Transaction(edit).Delete(&lock);
        });
        EXPECT_NE(user.Message().find(" 7, "), std::string::npos) << user.Message();
        user.Answer(answer);
    };
    remove("No");
    EXPECT_EQ(Balances(), "Checking -60.00, Savings 60.00");
    remove("Yes");
    EXPECT_EQ(result, kOk);
    EXPECT_EQ(Balances(), "Checking 40.00, Savings -40.00");
    EXPECT_EQ(Source(payment).GetLinkedLine(), 0u);
}

// --- Copying ---

TEST_F(Actions, ACopyIsPastedWithTheNextNumber) {
    checking.AcquireWriteLock(nullptr);
    checking.SetLastHandDoc("1042");
    ASSERT_TRUE(checking.Save());
    CName miller;
    miller.SetName("Miller");
    ASSERT_TRUE(miller.Save());
    const uint32_t rent = Store(checking, savings, {.amount = "100.00", .number = "1042"});
    Store(checking, savings, {.number = "1043"});  // written ahead of its turn
    TEditCopyScrap(Open(rent).get(), 0);
    for (const char* next : {"1044", "1045"}) {
        const uint32_t line = PasteInto(checking, miller);
        ASSERT_NE(line, 0u) << user.Message();
        const TargType pasted(line, kFeatureLookOnly);
        EXPECT_NE(pasted.GetMasterRecNum(), rent);
        EXPECT_STREQ(pasted.GetDocument(), next);
        EXPECT_EQ(pasted.GetName(), miller);
    }
    EXPECT_EQ(Balances(), "Checking -310.00, Savings 310.00");
}

TEST_F(Actions, APasteIntoAnotherAccountMovesOnlyTheCopiedLine) {
    TEditCopyScrap(Open(Store(checking, savings, {.view = TVIEW_TRANSFER}), TVIEW_TRANSFER).get(), 0);
    EXPECT_NE(PasteInto(card), 0u) << user.Message();
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 20.00, Card -10.00");
}

TEST_F(Actions, NothingIsPastedWhenTheOriginalHasChangedOrGone) {
    auto paste = [this] {
        EXPECT_EQ(PasteInto(checking), 0u);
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
    ASSERT_NE(trans.Record(nullptr), 0);
    EXPECT_NE(paste().find("changed after you copied it"), std::string::npos);
    ASSERT_TRUE(trans.Delete(nullptr));
    EXPECT_NE(paste().find("can't be read"), std::string::npos);
    EXPECT_EQ(Balances(), "");
}

TEST_F(Actions, ADepositOfReceivedPaymentsIsNotCopied) {
    CAccnt received;
    received.FindSpecial(KxEnumerations::kSpecialUndepositedFunds, kMakeMissing);
    const uint32_t deposit = Store(checking, received, {.view = TVIEW_DEPOSIT});
    *GetIHAScrap() = {};
    Record edit = Open(deposit, TVIEW_DEPOSIT);
    ScriptThread::Step([&] { TEditCopyScrap(edit.get(), 0); });
    EXPECT_NE(user.Message().find("can't be copied"), std::string::npos);
    user.Answer("OK");
    EXPECT_EQ(GetIHAScrap()->GetListType(), IHAScrapType::kEmpty);
}

// --- Online payments ---

TEST_F(Actions, AnInquiryIsRefusedWithItsReason) {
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
        bool canSend = true;
        ScriptThread::Step([&] { canSend = CanSendInquiry(each.view, each.onlineState, checking); });
        EXPECT_NE(user.Message().find(each.reason), std::string::npos) << user.Message();
        user.Answer("OK");
        EXPECT_FALSE(canSend);
    }
}

}  // namespace
