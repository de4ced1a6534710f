// A transaction is memorised from its window: as a new one, or in place of the one that it came from.

#include "host/books/catalogmodel/mtrans.h"
#include "host/books/postingkernel/memorised.h"
#include "host/books/postingkernel/targtype.h"
#include "tests/framework/transferwindow.h"

namespace {

// Reads the record anew by its number, so it shows what was stored and not what a window still
// holds.
std::string MemorisedAmount(int32_t recNum) {
    TransTag content;
    EXPECT_TRUE(ReadMemorised(recNum, content));
    return Money2Str(content.GetTarget(1)->GetAmount()).c_str();
}

TEST_F(FormTest, IsMemorisedAsNewOrInPlaceOfItsOrigin) {
    TransferWindow* form = Open(Store("10.00"));
    Run("kxw:memorize");
    user.Type("Name", "Reserve");
    user.Click("Save");
    int32_t recNum = GetMTransListPtr()->FindByName("Reserve");
    ASSERT_NE(recNum, 0);
    EXPECT_EQ(MemorisedAmount(recNum), "10.00");

    // Links the transaction to the memorised one as its origin; with that, the command offers to
    // replace it instead of asking for a name.
    form->GetTransaction()->GetTEditHandle()->memTrans = new CMTrans(recNum);
    user.Type("Amount", "12.00");
    Run("kxw:memorize");
    EXPECT_THAT(user.Message(), testing::HasSubstr("already a memorized transaction named Reserve"));
    user.Answer("Cancel");
    EXPECT_EQ(MemorisedAmount(recNum), "10.00");
    Run("kxw:memorize");
    user.Answer("Replace");
    EXPECT_EQ(MemorisedAmount(recNum), "12.00");
    // The 12.00 went into the memorised record but was not saved in the window, so the accounts
    // still show the stored 10.00.
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 10.00") << "the books are another matter";
}

}  // namespace
