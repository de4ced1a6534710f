// Money moves between two accounts through the transaction object, as its window uses it.
#include "host/documents/postingmodel/transfer.h"

#include "host/books/hostservices/session.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "tests/postings/testbooks.h"

namespace {

struct Transfer : BooksTest {
    // As a window opens one: a record, its object, then the record's data.
    static CTransfer* Open(uint32_t recNum = 0) {
        CTransfer* transfer = nullptr;
        auto* confirm = new TXNConfirm;
        EXPECT_GE(CTransfer::Create(recNum, confirm, &transfer), 0);
        return transfer;
    }
    CTransfer* Filled(const char* amount) {
        CTransfer* transfer = Open();
        EXPECT_EQ(transfer->SetFromAccount(checking), kOk);
        EXPECT_EQ(transfer->SetToAccount(savings), kOk);
        EXPECT_EQ(transfer->SetTransferAmount(Money(amount)), kOk);
        return transfer;
    }
    static std::string Text(const CTransaction& transaction, HRESULT code) {
        char text[2048] = "";
        transaction.GetErrorText(code, text);
        return text;
    }
};

TEST_F(Transfer, MovesMoneyAndIsChangedAgain) {
    CTransfer* transfer = Filled("250.00");
    transfer->SetMemo("Rainy days");
    ASSERT_EQ(transfer->SaveKeepEditing(true), kOk);
    uint32_t recNum = transfer->GetRecNum();
    EXPECT_EQ(Balances(), "Checking -250.00, Savings 250.00");
    EXPECT_FALSE(transfer->HasChanged());
    transfer->Destroy();

    transfer = Open(recNum);
    EXPECT_EQ(transfer->SetTransferAmount(Money("200.00")), kErrNotEditable) << "nobody has locked it";
    EXPECT_EQ(transfer->SetTransferAmount(Money("250.00")), kOk) << "it has that already";
    ASSERT_EQ(transfer->CheckEditable(nullptr), kOk);
    EXPECT_EQ(transfer->SetFromAccount(savings), kOk);
    EXPECT_EQ(transfer->SetToAccount(checking), kOk);
    EXPECT_TRUE(transfer->HasChanged());
    ASSERT_EQ(transfer->SaveKeepEditing(true), kOk);
    EXPECT_EQ(Balances(), "Checking 250.00, Savings -250.00");
    EXPECT_TRUE(transfer->IsLocked());
    EXPECT_STREQ(GetAccountLines(savings)[0].memo, "Rainy days");
    transfer->Destroy();
}

TEST_F(Transfer, RefusesWhatMakesNoSenseAndKeepsWhatWasTyped) {
    struct {
        const char* what;
        HRESULT code;
        std::function<void(CTransfer&)> spoil;
    } const cases[] = {
        {"no from account", kErrTransferNoFrom, [](CTransfer& t) { t.SetFromAccount(CAccnt()); }},
        {"no to account", kErrTransferNoTo, [](CTransfer& t) { t.SetToAccount(CAccnt()); }},
        {"same account", kErrTransferSameAccount, [&](CTransfer& t) { t.SetToAccount(checking); }},
        {"no amount", kErrTransferNoAmount, [](CTransfer& t) { t.SetTransferAmount(refBalEmptyDollar()); }},
        {"nothing", kErrTransferNoAmount, [](CTransfer& t) { t.SetTransferAmount(Money("0.00")); }},
    };
    for (const auto& refused : cases) {
        CTransfer* transfer = Filled("10.00");
        transfer->SetMemo("typed");
        refused.spoil(*transfer);
        EXPECT_EQ(transfer->SaveKeepEditing(true), refused.code) << refused.what;
        EXPECT_NE(Text(*transfer, refused.code), "") << refused.what;
        EXPECT_STREQ(transfer->GetMemo(), "typed");
        EXPECT_TRUE(transfer->HasChanged());
        transfer->Destroy();
    }
    EXPECT_EQ(Balances(), "");

    CTransfer* transfer = Filled("10.00");
    CAccnt sales = MakeAccnt("Sales", KxEnumerations::kAccntIncome);
    EXPECT_EQ(transfer->SetFromAccount(sales), kErrTransferFromAccount);
    EXPECT_EQ(transfer->SetToAccount(sales), kErrTransferToAccount);
    EXPECT_EQ(transfer->SetTransferAmount(Money("-5.00")), kErrTransferNegative);
    EXPECT_EQ(transfer->SetDate(DateType32()), kErrNoDate);
    EXPECT_EQ(transfer->GetToAccount(), savings);
    EXPECT_EQ(transfer->GetTransferAmount(), Money("10.00"));
    transfer->Destroy();
}

TEST_F(Transfer, WhatTheCompanyFileRefusedIsSavedTheNextTime) {
    CTransfer* transfer = Filled("10.00");
    Sql("CREATE TRIGGER refusal BEFORE INSERT ON balance BEGIN SELECT RAISE(ABORT, 'no'); END").Run();
    EXPECT_EQ(transfer->SaveKeepEditing(true), kErrNotStored);
    EXPECT_NE(Text(*transfer, kErrNotStored).find("is still here"), std::string::npos);
    EXPECT_EQ(transfer->GetRecNum(), 0u);
    EXPECT_TRUE(transfer->HasChanged());
    Sql("DROP TRIGGER refusal").Run();
    EXPECT_EQ(transfer->SaveKeepEditing(true), kOk);
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 10.00");
    transfer->Destroy();
}

TEST_F(Transfer, EverySubscriberButTheCallerHearsOfAChange) {
    struct Field {
        int told = 0;
        void Changed() { ++told; }
    } field, other;
    CTransfer* transfer = Open();
    std::unique_ptr<FOBinderVoidStar> binder(transfer->TransferAmountBinder());
    CBFunctor0 mine(&field, &Field::Changed), others(&other, &Field::Changed);
    binder->Advise(mine);
    transfer->AdviseTransferAmount(others);
    BalType amount = Money("12.50");
    EXPECT_EQ(binder->SetVoidStar(&amount, mine), kOk);
    EXPECT_EQ(binder->SetVoidStar(&amount, mine), kOk);
    EXPECT_EQ(field.told, 0);
    EXPECT_EQ(other.told, 1) << "the same amount again is no change";
    binder->GetVoidStar([&](const void* value) { EXPECT_EQ(*static_cast<const BalType*>(value), amount); });
    EXPECT_EQ(transfer->GetAmount(), Money("-12.50"));
    binder->Unadvise(mine);
    transfer->UnadviseTransferAmount(others);
    transfer->Destroy();
}

TEST_F(Transfer, OnlyWhatAUserEnteredMakesANewOneWorthAsking) {
    CTransfer* transfer = Open();
    transfer->SetFromAccount(card);
    transfer->SetDate(CreateDate(1, 2, 2026));
    EXPECT_FALSE(transfer->HasChanged());
    transfer->SetToAccount(savings);
    EXPECT_TRUE(transfer->HasChanged());
    EXPECT_EQ(transfer->Undo(), kOk);
    EXPECT_FALSE(transfer->HasChanged());
    EXPECT_FALSE(transfer->GetToAccount().IsValid());
    transfer->Destroy();
}

TEST_F(Transfer, AForeignAmountIsExactInBothCurrencies) {
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    ASSERT_TRUE(KeepExchangeRate(euro.GetRecNum(), CreateDate(1, 1, 2026), 1.0833f));
    CAccnt abroad;
    abroad.SetName("Abroad");
    abroad.SetType(KxEnumerations::kAccntBank);
    abroad.SetCurrency(euro);
    ASSERT_TRUE(abroad.Save());

    CTransfer* transfer = Filled("33.33");
    transfer->SetToAccount(abroad);
    transfer->SetDate(CreateDate(5, 2, 2026));
    CCurrencyHelper* currency = transfer->GetCurrencyHelper();
    EXPECT_EQ(currency->SetCurrency(euro, true, true, false), kOk);
    EXPECT_EQ(currency->GetExchangeRate(), 1.0833f);
    ASSERT_EQ(transfer->SaveKeepEditing(true), kOk);
    EXPECT_EQ(Balances(), "Abroad 36.11, Checking -36.11");
    EXPECT_STREQ(Money2Str(abroad.GetTotalEndingBal()), "33.33");

    EXPECT_EQ(transfer->CheckEditable(nullptr), kOk);
    EXPECT_EQ(currency->SetExchangeRate(0), kErrNoRate);
    EXPECT_EQ(currency->SetExchangeRate(1.1f), kOk);
    ASSERT_EQ(transfer->SaveKeepEditing(true), kOk);
    EXPECT_EQ(Balances(), "Abroad 36.66, Checking -36.66");
    transfer->SetToAccount(savings);
    EXPECT_EQ(transfer->SaveKeepEditing(true), kErrTransferCurrency);
    transfer->Destroy();
}

TEST_F(Transfer, TwoWindowsNeverOverwriteEachOther) {
    CTransfer* first = Filled("10.00");
    ASSERT_EQ(first->SaveKeepEditing(true), kOk);
    CTransfer* second = Open(first->GetRecNum());
    ASSERT_EQ(first->CheckEditable(nullptr), kOk);
    first->SetMemo("mine");
    LockReturnInfoType info;
    EXPECT_EQ(second->CheckEditable(&info), kErrLockFailed);
    EXPECT_EQ(info.state, kLockInUse);
    ASSERT_EQ(first->SaveKeepEditing(true), kOk);
    EXPECT_EQ(second->CheckEditable(&info), kErrLockFailed);
    EXPECT_EQ(info.state, kLockChanged) << "it still shows the old memo";
    ASSERT_EQ(second->Load(second->GetRecNum()), kOk);
    EXPECT_EQ(second->CheckEditable(&info), kOk);
    first->Destroy();
    second->Destroy();
}

TEST_F(Transfer, NeighboursStandByDate) {
    uint32_t numbers[3];
    for (int day : {3, 1, 2}) {
        CTransfer* transfer = Filled("1.00");
        transfer->SetDate(CreateDate(day, 1, 2026));
        NoteTypedDate(transfer->GetDate());
        ASSERT_EQ(transfer->SaveKeepEditing(true), kOk);
        numbers[day - 1] = transfer->GetRecNum();
        transfer->Destroy();
    }
    CTransfer* transfer = Open(numbers[1]);
    TxnRecordIDType found;
    ASSERT_TRUE(transfer->GetNextTxnRecID(&found));
    EXPECT_EQ(found.recNum, numbers[2]);
    ASSERT_TRUE(transfer->GetPrevTxnRecID(&found));
    EXPECT_EQ(found.recNum, numbers[0]);
    transfer->Load(numbers[2]);
    EXPECT_FALSE(transfer->GetNextTxnRecID(&found));
    transfer->Load(0);
    ASSERT_TRUE(transfer->GetPrevTxnRecID(&found));
    EXPECT_EQ(found.recNum, numbers[2]) << "before a new one stands the last";
    EXPECT_EQ(transfer->GetDate(), CreateDate(2, 1, 2026)) << "the date that was typed last";
    transfer->Destroy();
}

TEST_F(Transfer, AnEditRecordHasOneObject) {
    TEditTag* edit = GetFormsLibrary().AllocTEdit(kFeatureOrdinary);
    edit->SetView(TVIEW_TRANSFER);
    CTransaction *first = nullptr, *second = nullptr;
    ASSERT_EQ(CTransaction::Create(edit, new TXNConfirm, &first), kOk);
    ASSERT_EQ(CTransaction::Create(edit, new TXNConfirm, &second), kOk);
    EXPECT_EQ(first, second);
    TXNConfirm confirm;
    edit->SetView(TVIEW_BEGINBALCHECK);
    EXPECT_EQ(CTransaction::Create(edit, &confirm, &second), kErrNoSuchKind);
    EXPECT_EQ(second, nullptr);
    GetFormsLibrary().FreeTEdit(edit);  // deletes the object too
}

TEST_F(Transfer, ADeletedOneIsGoneForEverybody) {
    CTransfer* transfer = Filled("5.00");
    ASSERT_EQ(transfer->SaveKeepEditing(true), kOk);
    uint32_t recNum = transfer->GetRecNum();
    ASSERT_EQ(transfer->Delete(nullptr), kOk);
    EXPECT_EQ(transfer->GetRecNum(), recNum) << "its window is found by it";
    EXPECT_EQ(Balances(), "");
    EXPECT_EQ(transfer->Load(recNum), kErrTransDeleted);
    transfer->Destroy();
}

}  // namespace
