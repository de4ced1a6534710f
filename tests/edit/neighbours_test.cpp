// Walking from one transaction to the next, in an account and by date, while others save.

#include "src/edit/neighbours.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/recordaccess/dlpengine.h"
#include "tests/edit/testpayment.h"

namespace {

// Step is the form that all walking functions are brought into, so that Walk can take any of them:
// it writes the transaction it finds to out and returns false at the end.
struct Walks : PaymentTest {
    using Step = bool (*)(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views);

    static DateType32 Day(int32_t day, int32_t month = 3) { return CreateDate(day, month, 2026); }
    // The money goes to card, or to savings when card itself pays, so the two sides are never the
    // same account.
    uint32_t Pay(const CAccnt& from, DateType32 date, const char* number = "",
                 TViewType view = kPaymentView) {
        return Store(from, from == card ? savings : card, {.date = date, .number = number, .view = view});
    }
    // As the windows do: each found one is opened, and the walk goes on from there.
    static std::vector<uint32_t> Walk(uint32_t from, Step step, const std::function<void()>& meanwhile = {}) {
        // The starting point isn't part of the result. A walk from 0 starts at a new transaction.
        // Whatever meanwhile does falls between opening a record and stepping on from it, the
        // moment when another user's save could matter.
        std::vector<uint32_t> walked;
        TxnRecordIDType at(from, kPaymentView);
        for (;;) {
            Record edit = Open(at.recNum);
            if (meanwhile) meanwhile();
            if (!step(&at, edit.get(), {})) return walked;
            walked.push_back(at.recNum);
        }
    }
    // The functions by date take one argument more than a Step. It is fixed here as a template
    // argument, which leaves a plain function whose address fits: 0 follows the order of entry
    // within a day, 1 the document numbers.
    template <auto step, int32_t byDocument = 0>
    static bool ByDate(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views) {
        return step(out, edit, views, byDocument);
    }
};
constexpr Walks::Step kNextByDate = &Walks::ByDate<&TEditNextTxnRecordIDByDate>,
                      kPrevByDate = &Walks::ByDate<&TEditPrevTxnRecordIDByDate>,
                      kNextByDocument = &Walks::ByDate<&TEditNextTxnRecordIDByDate, 1>,
                      kPrevByDocument = &Walks::ByDate<&TEditPrevTxnRecordIDByDate, 1>;

TEST_F(Walks, AYearInBothDirectionsWhileOthersSave) {
    // Checking gets 12 payments and both accounts together 24, with checking ahead of savings on
    // each day because it was entered first. The transfers are in neither list, since a walk
    // without given views keeps to the kind it started from.
    std::vector<uint32_t> ofChecking, ofAll;
    for (int32_t month = 1; month <= 12; ++month) {
        ofChecking.push_back(Pay(checking, Day(28, month)));
        ofAll.push_back(ofChecking.back());
        ofAll.push_back(Pay(savings, Day(28, month)));
        Pay(checking, Day(28, month), "", TVIEW_TRANSFER);  // another kind
    }
    // What is saved meanwhile stands behind the walk and does not disturb it.
    int others = 0;
    // Odd calls pay from checking and even ones from savings, all on 1 January and so 27 days
    // before the first payment of the walk.
    auto saveAnother = [&] { Pay(++others % 2 ? checking : savings, Day(1, 1)); };
    EXPECT_EQ(Walk(ofChecking.front(), &TEditNextTxnRecordID, saveAnother),
              std::vector(ofChecking.begin() + 1, ofChecking.end()));
    EXPECT_EQ(Walk(ofAll.front(), kNextByDate, saveAnother), std::vector(ofAll.begin() + 1, ofAll.end()));

    // From a new one back to the first of the year.
    std::vector<uint32_t> back = Walk(0, &TEditPrevTxnRecordID);
    // The forward walks saved 12 and 24 payments dated 1 January, which may follow once the year
    // has been walked back. So only the beginning is compared, and the size is checked first
    // because std::equal would read past the end of a shorter list.
    ASSERT_GE(back.size(), ofChecking.size());
    EXPECT_TRUE(std::equal(ofChecking.rbegin(), ofChecking.rend(), back.begin()));
    back = Walk(0, kPrevByDate);
    ASSERT_GE(back.size(), ofAll.size());
    EXPECT_TRUE(std::equal(ofAll.rbegin(), ofAll.rend(), back.begin()));
}

TEST_F(Walks, SayWhenThereIsNothingThere) {
    const uint32_t only = Pay(checking, Day(1));
    Record edit = Open(only), fresh = Open(0);
    // The two ends differ: after the last transaction comes 0, a new one, but before the first the
    // function returns the transaction itself.
    EXPECT_EQ(TEditNext(edit.get(), {}), 0u) << "a new transaction";
    EXPECT_EQ(TEditPrev(edit.get(), {}), only) << "the window stays";
    EXPECT_EQ(TEditNextByDate(fresh.get(), {}, 0), 0u);
    EXPECT_EQ(TEditPrevByDate(fresh.get(), {}, 0), only);
    EXPECT_EQ(TEditFirst(fresh.get()), only);
}

TEST_F(Walks, StayWhereTheTransactionIsStoredWhileItIsChanged) {
    const uint32_t first = Pay(checking, Day(1)), second = Pay(checking, Day(2)),
                   third = Pay(checking, Day(3));
    Record edit = Open(second);
    // Neither change is saved. By the edited values, day 30 on savings, nothing would follow on
    // checking; the walk goes by the stored day 2 and finds day 3 after it and day 1 before it.
    edit->t->GetMaster()->SetDate(Day(30));
    edit->t->GetTarget(0)->SetAccnt(savings);
    EXPECT_EQ(TEditNext(edit.get(), {}), third);
    EXPECT_EQ(TEditPrevByDate(edit.get(), {}, 0), first);
}

TEST_F(Walks, ReachSubAccountsForwardAndOtherKindsWhenAsked) {
    CAccnt branch = MakeAccnt("Branch", KxEnumerations::kAccntBank);
    branch.AcquireWriteLock(nullptr);
    branch.SetParentRecNum(checking.GetRecNum());
    ASSERT_TRUE(branch.Save());
    const uint32_t first = Pay(checking, Day(1)), ofBranch = Pay(branch, Day(2)),
                   transfer = Pay(checking, Day(3), "", TVIEW_TRANSFER), last = Pay(checking, Day(4));
    // Going forward from checking reaches the payment of its sub-account on day 2. Going back from
    // day 4 passes over both that one and the transfer of day 3 and arrives at day 1, until
    // transfers are asked for as well.
    EXPECT_EQ(TEditNext(Open(first).get(), {}), ofBranch);
    EXPECT_EQ(TEditPrev(Open(last).get(), {}), first);
    TViewBitset both(kPaymentView);
    both.Add(TVIEW_TRANSFER);
    EXPECT_EQ(TEditPrev(Open(last).get(), both), transfer);
}

TEST_F(Walks, FollowTheNumbersOfADayOrTheOrderOfEntry) {
    const uint32_t ten = Pay(checking, Day(5), "A-10"), none = Pay(checking, Day(5)),
                   nine = Pay(checking, Day(5), "9"), tenAgain = Pay(checking, Day(5), "A-10"),
                   next = Pay(checking, Day(6), "1");
    const uint32_t before = Pay(checking, Day(4), "99");
    // The date comes first, so "99" of day 4 leads although it was entered last, and "1" of day 6
    // ends the row. Within day 5 an empty number stands before "9" and that before "A-10"; the two
    // equal numbers keep their order of entry, and going back reverses all of it.
    EXPECT_EQ(Walk(before, kNextByDocument), (std::vector{none, nine, ten, tenAgain, next}));
    EXPECT_EQ(Walk(0, kPrevByDocument), (std::vector{next, tenAgain, ten, nine, none, before}));
    EXPECT_EQ(Walk(before, kNextByDate), (std::vector{ten, none, nine, tenAgain, next}));
}

TEST_F(Walks, LeaveOutWhatTheUserMayNotSee) {
    struct Hides : RecordAccessRules {
        int32_t hidden = 0;
        bool CoversList(int16_t list) const override { return list == kNameList; }
        bool MaySee(int32_t recNum) const override { return recNum != hidden; }
    } rules;
    CName miller;
    miller.SetName("Miller");
    ASSERT_TRUE(miller.Save());
    const uint32_t first = Pay(checking, Day(1)), ofMiller = Pay(checking, Day(2));
    // Of a kind that cannot be read as a whole nobody knows whose it is.
    Pay(checking, Day(3), "", TVIEW_BEGINBALCHECK);
    const uint32_t last = Pay(checking, Day(4));
    TransTag trans;
    TransTag* read = &trans;
    // The payment is read back so that the name can be put on its line and recorded under the same
    // record number. The rules come into force only afterwards and don't affect the preparation.
    TransTag::ReadTrans(ofMiller, &read);
    trans.GetTarget(0)->SetName(miller);
    ASSERT_NE(trans.Record(nullptr), 0);

    rules.hidden = miller.GetRecNum();
    DLPEngine::SetRules(&rules);
    // From day 1 the walk must skip two: day 2, which names the hidden customer, and day 3, whose
    // names can't be found out. Without rules day 2 is next again.
    EXPECT_EQ(TEditNext(Open(first).get(), TVIEW_ANY), last);
    Record window = Open(first);
    TxnRecordIDType next;
    EXPECT_TRUE(TEditGetTransaction(window.get(), std::make_unique<TXNConfirm>())->GetNextTxnRecID(&next));
    EXPECT_EQ(next.recNum, last) << "with the button of a window";
    // The rules are a local variable whose address was handed over, so they have to be withdrawn
    // before the test ends.
    DLPEngine::SetRules(nullptr);
    EXPECT_EQ(TEditNext(Open(first).get(), TVIEW_ANY), ofMiller);
}

}  // namespace
