// A memorised transaction keeps what a new one begins with, apart from the books, and its schedule.
#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/memorised.h"

#include "host/books/catalogmodel/mtrans.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/ledger.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/user.h"
#include "tests/lists/listtest.h"

using namespace KxEnumerations;

namespace {

struct Memorised : ListTest {
    User user;
    TransTag content;
    TEditTag edit;

    void SetUp() override {
        ListTest::SetUp();
        Fill(content, 120);
        // The window reads the content through this pointer after the step that opened it has
        // returned, so both are members and not locals of Memorise.
        edit.t = &content;
    }
    void Fill(TransTag& trans, uint64_t dollars) {
        // SetTotTargets takes an array of transactions, so one pointer with a count of 1 serves.
        // With one target set, GetTarget still answers for 0 and 1, and their amounts cancel out,
        // as -120 and 120 do.
        TransTag* filled = &trans;
        trans.GetMaster()->SetView(TVIEW_TRANSFER);
        SetTotTargets(&filled, 1);
        trans.GetTarget(0)->SetStrMemo("Rent reserve");
        trans.GetTarget(0)->SetAllAmounts(BalCreate(kBalNegative, dollars, 0));
        trans.GetTarget(1)->SetAllAmounts(BalCreate(kBalPositive, dollars, 0));
        // Set only so that the test can see it dropped: a memorised transaction reads back as not
        // cleared.
        trans.GetTarget(1)->SetCleared(kCleared);
    }
    int32_t Memorise(const char* howOften) {
        ScriptThread::Step([this] {
            // Local to the step, which is still waiting in its window while the lines below fill
            // that window in.
            CMTrans memorised;
            EdListSetupItem(memorised, GetMTransListPtr(), 0, nullptr, "Reserve", &edit, {});
        });
        user.Choose("How Often", howOften);
        // A date is typed only where the field already shows one.
        if (user.Field("Next Date") != "") user.Type("Next Date", "01/31/2026");
        user.Click("Save");
        return GetMTransListPtr()->FindByName("Reserve");
    }
};

TEST_F(Memorised, KeepsItsContentApartFromTheBooks) {
    int32_t recNum = Memorise("Never");
    ASSERT_NE(recNum, 0);
    // Memorising posts nothing, so no balance has come into being.
    EXPECT_TRUE(GetAllBalances().empty());
    TransTag read;
    ASSERT_TRUE(ReadMemorised(recNum, read));
    EXPECT_EQ(read.GetMaster()->GetView(), TVIEW_TRANSFER);
    ASSERT_EQ(read.GetNumTargets(), 1);
    EXPECT_STREQ(read.GetTarget(0)->GetStrMemo(), "Rent reserve");
    EXPECT_EQ(read.GetTarget(1)->GetAmount(), BalCreate(kBalPositive, 120, 0));
    EXPECT_EQ(read.GetTarget(1)->GetCleared(), kNotCleared);

    // The same record gets new content, 80 in place of 120. As read still holds the first content,
    // a single target afterwards shows that neither storing nor reading adds to what was there.
    content.Clear();
    Fill(content, 80);
    EXPECT_EQ(CMTrans(recNum).ReplaceTrans(&edit), kOk);
    ASSERT_TRUE(ReadMemorised(recNum, read));
    EXPECT_EQ(read.GetNumTargets(), 1);
    EXPECT_EQ(read.GetTarget(1)->GetAmount(), BalCreate(kBalPositive, 80, 0));
}

TEST_F(Memorised, IsDueAgainWhenItsTransactionIsStored) {
    CMTrans memorised(Memorise("Monthly"));
    EXPECT_EQ(memorised.GetNextDate(), CreateDate(31, 1, 2026));
    // The message carries the edit, and the edit names the memorised transaction it came from;
    // that link is what moves the date on.
    edit.memTrans = &memorised;
    CNotifyDataTransChanged stored;
    stored.edit = &edit;
    CNotify<CNotifyDataTransChanged>::NotifyAll(&stored);
    // Read anew by number, so this is the stored date. One month after January 31 there is no
    // 31st, so it becomes February 28, the last day of that month in 2026.
    EXPECT_EQ(CMTrans(memorised.GetRecNum()).GetNextDate(), CreateDate(28, 2, 2026));
}

}  // namespace
