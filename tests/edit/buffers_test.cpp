// The row buffer of the expense table.

#include "src/edit/tedittabletag.h"
#include "tests/postings/testbooks.h"

namespace {

TEST_F(BooksTest, ARowHoldsNoMoreThanItsFields) {
    TEditTableTag row;
    EXPECT_TRUE(row.GetDebit().HasFigure()) << "zero, not empty";
    const std::string longText(5000, 'x');
    row.SetDoc(longText.c_str());
    row.SetStrMemo(longText.c_str());
    row.SetUom("hours and more");
    row.SetCustFieldDataAt(14, longText.c_str());
    row.SetCustFieldDataAt(15, "outside");
    row.SetCustFieldDataAt(-1, "outside");
    EXPECT_EQ(strlen(row.GetDoc()), 20u);
    EXPECT_EQ(strlen(row.GetStrMemo()), 4095u);
    EXPECT_STREQ(row.GetUom(), "hours a");
    EXPECT_EQ(strlen(row.GetCustFieldDataAt(14)), 30u);
    EXPECT_STREQ(row.GetCustFieldDataAt(15), "");

    BalType* quantity = nullptr;
    row.GetMutableQnty(&quantity);
    *quantity = String2Qnty("3");
    row.SetAccnt(checking);
    EXPECT_EQ(row.GetQnty(), String2Qnty("3"));
    row.Clear();
    EXPECT_TRUE(IsZero(row.GetQnty()));
    EXPECT_FALSE(row.GetAccnt().IsValid());
    EXPECT_EQ(row.GetDocChar(), 0);
}

}  // namespace
