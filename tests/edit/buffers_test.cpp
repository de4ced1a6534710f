// Questions about a transaction buffer, and the row buffer of the expense table.

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/salesprefs.h"
#include "src/edit/tedittabletag.h"
#include "src/edit/transactiontests.h"
#include "src/edit/txncallback.h"
#include "tests/edit/testpayment.h"

using namespace KxEnumerations;

namespace {

// Puts questions to transaction buffers and to the row buffer of the expense table, mostly without
// a window. Many tests fill the shared buffer trans by hand and pass it straight to the function
// in question. Where stored links or earlier transactions matter, a test records them first,
// because the function finds them in the books and not in the buffer. The helpers make the items,
// special accounts and numbers of lines that the buffers need.
struct Buffers : PaymentTest {
    TransTag trans;

    // Saved before it is returned, so that lines can refer to it. The check is an EXPECT because
    // an ASSERT can't be used in a function that returns a value.
    CItem MakeItem(const char* name, ItemTypeType type) const {
        CItem item;
        item.SetName(name);
        item.SetType(type);
        item.SetPostAccnt(checking);
        EXPECT_TRUE(item.Save());
        return item;
    }
    static CAccnt Special(SpecialAccountTypeType kind) {
        CAccnt account;
        account.FindSpecial(kind, kMakeMissing);
        return account;
    }
    void SetLines(int32_t last) {
        TransTag* lines = &trans;
        SetTotTargets(&lines, last);
    }
};

TEST_F(Buffers, KnowOpeningBalances) {
    const CAccnt receivables = Special(kSpecialReceivables), income = Special(kSpecialUncategorisedIncome),
                 opening = Special(kSpecialOpeningBalances);
    // With a single other line the accounts decide. With more lines the same accounts no longer
    // suffice and the transaction must be marked. The mark alone isn't enough either, as the last
    // case shows, where receivables stand against savings.
    const struct {
        const CAccnt &source, &other;
        int32_t lines;
        bool isMarked;
        OpenBalType type;
    } cases[] = {
        {receivables, income, 1, false, kOpeningBalanceOfCustomer},
        {checking, opening, 1, false, kOpeningBalanceOfAccnt},
        {checking, savings, 1, false, kNoOpeningBalance},
        {checking, opening, 2, false, kNoOpeningBalance},
        {checking, opening, 2, true, kOpeningBalanceOfAccnt},
        {receivables, savings, 1, true, kNoOpeningBalance},
    };
    for (const auto& each : cases) {
        // The buffer serves all cases, so the mark and the lines of the case before must go first.
        trans.Clear();
        Fill(trans, each.source, each.other, "10.00");
        SetLines(each.lines);
        trans.GetMaster()->SetIsOpeningBalTxn(each.isMarked);
        EXPECT_EQ(IsOpeningBalance(&trans), each.type) << each.source.GetName() << " " << each.lines;
    }
}

TEST_F(Buffers, KnowGroupsOfItemsAndSumUpWhatCounts) {
    const CItem kit = MakeItem("Kit", kItemGroup), part = MakeItem("Part", kItemService),
                end = MakeItem("End", kItemGroupEnd);
    Fill(trans, checking, savings, "10.00");
    SetLines(4);
    trans.GetTarget(1)->SetItem(kit);
    trans.GetTarget(2)->SetItem(part);
    trans.GetTarget(3)->SetItem(end);
    trans.GetTarget(2)->SetAllAmounts(Money("7.00"));
    CItem group;
    EXPECT_TRUE(AlreadyInGroup(&trans, 2, &group));
    EXPECT_EQ(group, kit);
    // The source line, the end of the group itself, the line behind it and an index past the last
    // line are all outside. The group may be passed as null when only the answer matters.
    for (int32_t outside : {0, 3, 4, 5}) EXPECT_FALSE(AlreadyInGroup(&trans, outside, nullptr)) << outside;
    // The source has -10.00 and the part 7.00, which makes -3.00. The 10.00 on the line of the kit
    // isn't counted, or the sum would be 7.00.
    EXPECT_EQ(SetBalance(&trans), Money("-3.00"));
    // Now each of the five lines starts or ends a group, so nothing is left to add up. The result
    // then has no figure at all, which is not the same as zero.
    trans.GetTarget(0)->SetItem(kit);
    trans.GetTarget(2)->SetItem(kit);
    trans.GetTarget(4)->SetItem(end);
    EXPECT_FALSE(SetBalance(&trans).HasFigure());
}

TEST_F(Buffers, SalesTaxIsDueAtTheEndOfItsPeriod) {
    // Periods 0, 1 and 2 give the end of the year, the quarter and the month, where February has
    // 29 days in the year chosen. Period 3 gives the date of the transaction itself.
    const struct {
        int32_t period;
        DateType32 due;
    } cases[] = {{0, CreateDate(31, 12, 2028)},
                 {1, CreateDate(31, 3, 2028)},
                 {2, CreateDate(29, 2, 2028)},
                 {3, CreateDate(5, 2, 2028)}};
    trans.GetMaster()->SetDate(CreateDate(5, 2, 2028));
    for (const auto& each : cases) {
        SalesPrefs().SetTaxCollected(each.period);
        EXPECT_EQ(DeriveTaxDueDate(&trans), each.due) << each.period;
    }
}

TEST_F(Buffers, OnlyWhatIsLinkedToOrdersOrNothingMayBecomePending) {
    const uint32_t charge = Store(checking, savings, {});
    Record edit = Open(charge);
    EXPECT_TRUE(AllowMarkAsPending(edit->t));
    TransTag other;
    Fill(other, savings, checking, "1.00");
    other.GetTarget(0)->SetLinkedLine(LineOf(charge));
    other.GetTarget(0)->SetLinkType(kLinkEstimateInvoice);
    // The link belongs to the other transaction, so it has to be recorded before the question
    // about the charge can find it. The buffer of the charge doesn't change between the three
    // answers; only the stored link does.
    ASSERT_NE(other.Record(nullptr), 0);
    EXPECT_TRUE(AllowMarkAsPending(edit->t));
    other.GetTarget(0)->SetLinkType(kLinkPayment);
    ASSERT_NE(other.Record(nullptr), 0);
    EXPECT_FALSE(AllowMarkAsPending(edit->t));
}

TEST_F(Buffers, AnAdjustmentStaysBalancedWithEachLine) {
    Record edit = Open(Store(checking, savings, {}));
    edit->view = TVIEW_ITEMADJ;
    EXPECT_TRUE(AddTargToQtyTrans(edit.get(), card, Money("4.00"), String2Qnty("2"), CItem(), "two more", 1));
    // The source line takes up what the new line adds: -10.00 becomes -14.00 against 10.00 and
    // 4.00, and the sum stays zero.
    EXPECT_EQ(edit->t->GetTarget(0)->GetAmount(), Money("-14.00"));
    EXPECT_EQ(edit->t->GetTarget(2)->GetAmount(), Money("4.00"));
    EXPECT_TRUE(edit->t->GetTarget(2)->GetIsValAdj());
    // An empty item was passed, so the new line is an adjustment of value without an item.
    EXPECT_FALSE(edit->t->GetTarget(2)->GetItem().IsValid());
}

TEST_F(Buffers, LocksAreNotAskedForWhileCodeFillsATransaction) {
    EXPECT_TRUE(StartInitializeMode(&trans));
    // Starting twice is allowed but isn't counted, so the single end below switches the checks on
    // again.
    EXPECT_TRUE(StartInitializeMode(&trans));
    EXPECT_FALSE(TransactionManager::AssertOnLocks());
    EndInitializeMode(nullptr, true);
    EXPECT_TRUE(TransactionManager::AssertOnLocks()) << "one end serves for all";
    OtherProgram other(PathOf("books.brn"));
    // Once another program has the books open, filling without a lock is refused. When the
    // transaction holds its lock the start succeeds, but the checks stay on.
    EXPECT_FALSE(StartInitializeMode(&trans));
    LockReturnInfoType info;
    trans.AcquireTransLock(&info, false);
    EXPECT_TRUE(StartInitializeMode(&trans)) << "it has its lock";
    EXPECT_TRUE(TransactionManager::AssertOnLocks());
}

TEST_F(Buffers, ANewOneIsFilledFromTheLastOfItsName) {
    CName miller;
    miller.SetName("Miller");
    ASSERT_TRUE(miller.Save());
    const uint32_t earlier = Store(checking, savings, {.amount = "80.00", .number = "17"});
    TransTag* read = &trans;
    TransTag::ReadTrans(earlier, &read);
    // A transaction is recorded under the name, since that is how AutoFill finds the one to copy
    // from.
    trans.GetTarget(0)->SetName(miller);
    ASSERT_NE(trans.Record(nullptr), 0);

    Record edit = Open(0);
    EXPECT_FALSE(AutoFill(edit.get(), 0)) << "it has no name yet";
    edit->t->GetTarget(0)->SetName(miller);
    edit->t->GetTarget(0)->SetDocument("99");
    edit->t->GetMaster()->SetDate(CreateDate(1, 9, 2026));
    EXPECT_TRUE(AutoFill(edit.get(), 0));
    EXPECT_EQ(edit->t->GetTarget(1)->GetAmount(), Money("80.00"));
    // Number and date were set before filling and must survive it; the amounts come from the
    // earlier transaction.
    EXPECT_STREQ(edit->t->GetTarget(0)->GetDocument(), "99");
    EXPECT_EQ(edit->t->GetMaster()->GetDate(), CreateDate(1, 9, 2026));
    // The record number must not come along, or saving the new transaction would write over the
    // earlier one.
    EXPECT_EQ(edit->t->GetMaster()->GetRecNum(), 0u);
}

TEST_F(Buffers, RecordsAreScrambledAndRestored) {
    const std::string record = "Checking, 1,250.00";
    std::string bytes = record;
    CTxnCallback scrambler;
    // Works in place and keeps the length, so the same buffer can be turned back.
    EXPECT_TRUE(scrambler.Transform(bytes.data(), int32_t(bytes.size())));
    EXPECT_NE(bytes, record);
    EXPECT_TRUE(scrambler.TransformBack(bytes.data(), int32_t(bytes.size())));
    EXPECT_EQ(bytes, record);
}

TEST_F(Buffers, ARowHoldsNoMoreThanItsFields) {
    TEditTableTag row;
    EXPECT_TRUE(row.GetDebit().HasFigure()) << "zero, not empty";
    const std::string longText(5000, 'x');
    row.SetDoc(longText.c_str());
    row.SetStrMemo(longText.c_str());
    row.SetUom("hours and more");
    // Index 14 is the last field. Writing to 15 or -1 is ignored, and reading 15 gives an empty
    // string.
    row.SetCustFieldDataAt(14, longText.c_str());
    row.SetCustFieldDataAt(15, "outside");
    row.SetCustFieldDataAt(-1, "outside");
    // Text that is too long is cut to what the field holds: 20 characters for the number, 4095 for
    // the memo, and 7 for the unit, so "hours and more" ends as "hours a".
    EXPECT_EQ(strlen(row.GetDoc()), 20u);
    EXPECT_EQ(strlen(row.GetStrMemo()), 4095u);
    EXPECT_STREQ(row.GetUom(), "hours a");
    EXPECT_EQ(strlen(row.GetCustFieldDataAt(14)), 30u);
    EXPECT_STREQ(row.GetCustFieldDataAt(15), "");

    BalType* quantity = nullptr;
    row.GetMutableQnty(&quantity);
    *quantity = String2Qnty("3");
    BalType *price = nullptr, *total = nullptr;
    // Both pointers are fetched before either is written through, so they must lead to separate
    // places inside the row.
    row.GetMutableUnitPrice(&price);
    row.GetMutableNomTotal(&total);
    *price = String2Qnty("4");
    *total = String2Qnty("12");
    EXPECT_EQ(row.GetUnitPrice(), String2Qnty("4"));
    EXPECT_EQ(row.GetNomTotal(), String2Qnty("12"));
    row.SetAccnt(checking);
    // Setting the account leaves the quantity that was written through the pointer as it was.
    EXPECT_EQ(row.GetQnty(), String2Qnty("3"));
    row.Clear();
    EXPECT_TRUE(IsZero(row.GetQnty()));
    EXPECT_FALSE(row.GetAccnt().IsValid());
    EXPECT_EQ(row.GetDocChar(), 0);
}

}  // namespace
