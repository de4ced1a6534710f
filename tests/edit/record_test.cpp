// Edit records: filled, copied, cleared and freed, with their locks.

#include "src/edit/tedit.h"

#include "host/confirmprompts/txnconfirm.h"
#include "host/postingmodel/transfer.h"
#include "src/edit/teditchanges.h"
#include "src/edit/teditutl.h"
#include "tests/postings/testbooks.h"

namespace {

struct EditTest : BooksTest {
    uint32_t StoreTransfer(const char* amount) {
        TransTag trans;
        Fill(trans, checking, savings, amount);
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
};

TEST_F(EditTest, AStoredTransferIsFilledChangedAndSaved) {
    uint32_t recNum = StoreTransfer("100.00");
    CTransfer* transfer = nullptr;
    ASSERT_EQ(CTransfer::Create(recNum, new TXNConfirm, &transfer), kOk);
    ASSERT_NE(transfer, nullptr);
    TEditTag* edit = transfer->GetTEditHandle();
    EXPECT_EQ(edit->type, kEditStored);
    EXPECT_FALSE(TEditHasChanged(edit));
    ASSERT_EQ(transfer->CheckEditable(nullptr), kOk);
    EXPECT_EQ(transfer->SetTransferAmount(Money("60.00")), kOk);
    EXPECT_TRUE(TEditHasChanged(edit));
    EXPECT_EQ(transfer->SaveKeepEditing(true), kOk);
    EXPECT_FALSE(TEditHasChanged(edit));
    EXPECT_EQ(Balances(), "Checking -60.00, Savings 60.00");
    transfer->Destroy();
}

}  // namespace
