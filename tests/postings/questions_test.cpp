// What a transaction asks its user, and what becomes of the answer.
#include "host/books/hostservices/permissions.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transfer.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/user.h"
#include "tests/support/plaintransfer.h"

namespace {

struct Questions : BooksTest {
    User user;
    CTransfer* transfer = nullptr;
    HRESULT result = kOk;

    void TearDown() override {
        ScriptThread::Step([&] { transfer->Destroy(); });
        BooksTest::TearDown();
    }
    void Fill(const char* number = "") {
        CTransfer::Create(new TXNConfirmUI, &transfer);
        transfer->SetFromAccount(checking);
        transfer->SetToAccount(savings);
        transfer->SetTransferAmount(Money("40.00"));
        transfer->SetDocNum(number);
    }
    void Save(std::initializer_list<const char*> answers) {
        ScriptThread::Step([&] { result = transfer->SaveKeepEditing(true); });
        for (const char* answer : answers) user.Answer(answer);
        EXPECT_EQ(user.Message(), "");
    }
};

TEST_F(Questions, TheClosedPeriodAsksUntilItsPasswordIsKnown) {
    SetClosingDate(CreateDate(31, 12, 2025), "Ledger 25");
    Fill();
    transfer->SetDate(CreateDate(30, 12, 2025));
    for (int i = 0; i < 2; ++i) {
        Save({"Cancel"});
        EXPECT_EQ(result, kErrTold) << i;
    }
    EXPECT_EQ(Balances(), "");
    Save({"Ledger 25"});
    EXPECT_EQ(result, kOk);
    EXPECT_EQ(Balances(), "Checking -40.00, Savings 40.00");
}

TEST_F(Questions, ANumberUsedTwiceIsTheUsersChoice) {
    Fill("T-1");
    Save({});
    transfer->Destroy();
    Fill("T-1");
    Save({"No"});
    EXPECT_EQ(result, kErrNumberUsed);
    Save({"Yes"});
    EXPECT_EQ(result, kOk);
}

TEST_F(Questions, ADeletionIsAskedFirst) {
    Fill();
    Save({});
    auto remove = [&](const char* answer) {
        ScriptThread::Step([&] { result = transfer->Delete(nullptr); });
        EXPECT_NE(user.Message().find("the transfer of 40.00 on"), std::string::npos) << user.Message();
        user.Answer(answer);
        return result;
    };
    EXPECT_EQ(remove("No"), kErrTold);
    EXPECT_EQ(Balances(), "Checking -40.00, Savings 40.00");
    EXPECT_EQ(remove("Yes"), kOk);
    EXPECT_EQ(Balances(), "");
}

}  // namespace
