// Live lists: what their criteria let in, in which order, and how they follow the books.
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/txlist.h"
#include "tests/open/debts.h"

namespace {

struct LiveLists : DebtsTest {
    TCritType criteria;
    TxListTag* list = nullptr;
    std::string heard;

    void TearDown() override {
        // The list follows the books, so it is closed before the base class audits them and clears
        // the transactions.
        CloseTxList(list);
        DebtsTest::TearDown();
    }

    // The list calls this with each message. Its reference value is the fixture, which
    // CreateTxList got as "this", so a static function can still write to the right test. Messages
    // outside the range from added to changed are ignored.
    static int64_t Hear(TxListTag* list, TxListProcMsgTag message, int64_t a, int64_t) {
        if (message < kTxListAdded || message > kTxListChanged) return 0;
        const auto& update = *reinterpret_cast<TxUpdateTag*>(a);
        // The three messages follow one another, so their distance from the first picks the sign:
        // + added, - removed, ~ changed. "~1 " is a change in row 1.
        static_cast<LiveLists*>(TxListGetRefCon(list))->heard +=
            "+-~"[message - kTxListAdded] + std::to_string(update.index) + " ";
        return 0;
    }
    std::string List(const TCritType& wanted, TxListProc filter = nullptr) {
        // One list is open at a time; the one before goes first, or its pointer would be lost.
        CloseTxList(list);
        // CreateTxList wants criteria it may write to, and the caller's are const.
        TCritType copy(wanted);
        CreateTxList(&copy, &Hear, filter, nullptr, this, 0, 0, &list, nullptr);
        return Shown();
    }
    std::string Shown() const {
        std::string text;
        for (int32_t n = 0; n < list->GetCount(); ++n) {
            // Shows the whole amount of the line, not what is open, in whole units: -1500 pennies
            // are "-15". Tests that use it need amounts without cents.
            text += (n ? " " : "") + std::to_string(list->GetLine(n)->GetForeignAmount().AsPennies() / 100);
        }
        return text;
    }
};

TEST_F(LiveLists, EachCriterionNarrows) {
    const CName job = MakeName("Ann:Roof", KxEnumerations::kNameCustomer);
    TransTag& paid = Post(TVIEW_INVOICE, receivables, ann, "10.00", 1);
    Post(TVIEW_INVOICE, receivables, job, "30.00", 2);
    Post(TVIEW_INVOICE, receivables, ann, "20.00", 3);
    TransTag& payment = Post(TVIEW_APPPAY, receivables, ann, "-15.00", 4);
    // Closes the invoice of 10.00 and leaves 5.00 of the payment, which therefore still counts as
    // unpaid.
    ASSERT_TRUE(Apply(payment, paid, "10.00"));
    const uint32_t paymentRecNum = payment.GetMaster()->GetRecNum();
    criteria.account = receivables.GetRecNum();

    using C = TCritType;
    // Without a sort kind the rows come by date. A name alone leaves out its jobs, so the 30 of
    // Ann:Roof needs withJobs. A linked transaction together with "unpaid" widens the list: the
    // paid 10 comes back beside 30 and 20. Sorting by amount minds the sign, so -15 is first.
    const std::pair<std::function<void(C&)>, const char*> cases[] = {
        {[](C&) {}, "10 30 20 -15"},
        {[](C& c) { c.SetPaid(C::kUnpaid); }, "30 20 -15"},
        {[](C& c) { c.side = C::kCredits; }, "-15"},
        {[&](C& c) { c.name = ann.GetRecNum(), c.SetPaid(C::kUnpaid); }, "20 -15"},
        {[&](C& c) { c.name = ann.GetRecNum(), c.withJobs = true, c.side = C::kDebits; }, "10 30 20"},
        {[](C& c) { c.dueTo = CreateDate(2, 3, 2026); }, "10 30"},
        {[](C& c) { c.currency = GetHomeCurrency().GetRecNum(), c.SetView(TVIEW_APPPAY); }, "-15"},
        {[](C& c) { c.status = C::kReconciled; }, ""},
        {[](C& c) { c.flags |= C::kOnlyFinanceCharges; }, ""},
        {[&](C& c) { c.linked = paymentRecNum; }, "10"},
        {[&](C& c) { c.linked = paymentRecNum, c.linkTypes = SetLinkTypeCritBits(0, kLinkPayment, 0); }, ""},
        {[&](C& c) { c.linked = paymentRecNum, c.SetPaid(C::kUnpaid), c.side = C::kDebits; }, "10 30 20"},
        {[](C& c) { c.sortKind = C::kByAmount; }, "-15 10 20 30"},
        {[](C& c) { c.sortKind = C::kByCustomer; }, "10 20 -15 30"},
    };
    for (const auto& [narrow, expected] : cases) {
        // Each case starts again from the account alone, so no criterion carries over to the next.
        C wanted(criteria);
        narrow(wanted);
        EXPECT_EQ(List(wanted), expected);
    }
}

TEST_F(LiveLists, FollowLinksAndCatchUpAfterALock) {
    TransTag& late = Post(TVIEW_BILL, payables, bob, "-10.00", 9);
    TransTag& credit = Post(TVIEW_BILLREFUND, payables, bob, "50.00", 1);
    criteria.account = payables.GetRecNum();
    criteria.side = TCritType::kCredits;
    criteria.SetPaid(TCritType::kUnpaid);
    // The filter gets the same update record as Hear does, and answers 0 to keep a line out. Here
    // that drops item receipts.
    List(criteria, [](TxListTag*, TxListProcMsgTag, int64_t a, int64_t) -> int64_t {
        return reinterpret_cast<TxUpdateTag*>(a)->view != TVIEW_ITEMRECEIPT;
    });

    TransTag& early = Post(TVIEW_BILL, payables, bob, "-20.00", 2);
    Post(TVIEW_ITEMRECEIPT, payables, bob, "-30.00", 2);
    Apply(credit, late, "4.00");
    // The bill of the 2nd goes in above that of the 9th, so the link then changes row 1. The item
    // receipt is not heard of.
    EXPECT_EQ(heard, "+0 ~1 ");

    TxListLock(list);
    // The new amount takes the place of the 4.00 and is not added to it, so the bill of 10.00 is
    // now paid.
    Apply(credit, late, "10.00");
    SetAmount(early, "-25.00");
    early.Record(nullptr);
    EXPECT_EQ(Shown(), "-20 -10");
    // A locked list shows its old rows, but can tell that the books have moved on under one of
    // them.
    EXPECT_TRUE(list->CheckItemForChange(0));
    TxListUnlock(list);
    // Unlocking catches up: the paid bill leaves row 1, then row 0 gets its new amount.
    EXPECT_EQ(heard, "+0 ~1 -1 ~0 ");
    EXPECT_EQ(Shown(), "-25");
}

TEST_F(LiveLists, RowsStayWhereTheirOwnerSortedThem) {
    TransTag& first = Post(TVIEW_BILL, payables, bob, "-10.00", 1);
    Post(TVIEW_BILL, payables, bob, "-20.00", 2);
    Post(TVIEW_BILL, payables, bob, "-30.00", 3);
    criteria.account = payables.GetRecNum();
    List(criteria);
    list->GetCrit()->sortKind = TCritType::kByDueDate;
    // Rows 0, 1 and 2 get the keys 1, 2 and 0, so the third comes first: -30 -10 -20.
    for (int32_t row : {0, 1, 2}) list->SetSortKeys(row, (row + 1) % 3, 0);
    SortTxList(list);
    EXPECT_EQ(Shown(), "-30 -10 -20");
    InvertTxList(list);
    SetAmount(first, "-11.00");
    first.Record(nullptr);
    Post(TVIEW_BILL, payables, bob, "-40.00", 1);
    // After turning the list round, the changed bill keeps its middle row and the new one goes to
    // the end, though its date is the earliest. Neither is sorted in again.
    EXPECT_EQ(Shown(), "-20 -11 -30 -40");
}

}  // namespace
