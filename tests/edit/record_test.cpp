// Edit records: filled, copied, cleared and freed, with their locks.

#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/documents/postingmodel/transfer.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/user.h"
#include "src/edit/initvalues.h"
#include "src/edit/postedithandler.h"
#include "src/edit/tedit.h"
#include "src/edit/teditchanges.h"
#include "src/edit/teditnotify.h"
#include "src/edit/teditutl.h"
#include "tests/support/plaintransfer.h"

using namespace KxEnumerations;

namespace {

struct FreeRecord {
    void operator()(TEditTag* edit) const { FreeTEdit(edit); }
};
using Record = std::unique_ptr<TEditTag, FreeRecord>;

struct EditTest : BooksTest {
    uint32_t StoreTransfer(const char* amount) {
        TransTag trans;
        Fill(trans, checking, savings, amount);
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
    static Record NewRecord(TViewType view) {
        Record edit(AllocTEdit(kFeatureOrdinary));
        edit->SetView(view);
        return edit;
    }
    Record StoredRecord(const char* amount = "100.00") {
        Record edit = NewRecord(TVIEW_TRANSFER);
        EXPECT_TRUE(
            FillTEditBuffer(StoreTransfer(amount), edit.get(), kEditStored, 0, nullptr, TVIEW_TRANSFER, 0));
        return edit;
    }
    static CName MakeName(const char* text) {
        CName name;
        name.SetName(text);
        EXPECT_TRUE(name.Save());
        return name;
    }
    // Locks as another program sees them.
    std::string TryTransaction(OtherProgram& other, uint32_t recNum) {
        std::string answer = other.Ask("lock 2 0 " + std::to_string(recNum)).substr(0, 6);
        other.Ask("unlock");
        return answer;
    }
    std::string TryName(OtherProgram& other, const CName& name) {
        std::string answer = other.Ask("lock 4 2 " + std::to_string(name.GetRecNum())).substr(0, 6);
        other.Ask("unlock");
        return answer;
    }
};

// --- Filling ---

TEST_F(EditTest, ANewTransactionBeginsWhereTheLastOneStopped) {
    Record edit = NewRecord(TVIEW_TRANSFER);
    ASSERT_TRUE(FillTEditBuffer(0, edit.get(), kEditNew, 1, nullptr, TVIEW_TRANSFER, 0));
    EXPECT_EQ(edit->t->GetTarget(0)->GetAccnt(), checking) << "the first that fits";
    EXPECT_EQ(edit->t->GetMaster()->GetDate(), KXGetNewTransDate());
    ASSERT_TRUE(FillTEditBuffer(0, edit.get(), kEditNew, 1, &savings, TVIEW_TRANSFER, 0));
    ASSERT_TRUE(FillTEditBuffer(0, edit.get(), kEditNew, 1, nullptr, TVIEW_TRANSFER, 0));
    EXPECT_EQ(edit->t->GetTarget(0)->GetAccnt(), savings);
    EXPECT_FALSE(TEditHasChanged(edit.get()));
}

TEST_F(EditTest, ContentPutInBeforehandSurvivesOneFill) {
    Record edit = StoredRecord();
    edit->bits.word1 |= TEditBits::kSkipNextFill;
    EXPECT_TRUE(FillTEditBuffer(0, edit.get(), kEditNew, 1, nullptr, TVIEW_TRANSFER, 0));
    EXPECT_STREQ(Money2Str(edit->t->GetTarget(1)->GetAmount()).c_str(), "100.00");
    EXPECT_TRUE(FillTEditBuffer(0, edit.get(), kEditNew, 1, nullptr, TVIEW_TRANSFER, 0));
    EXPECT_EQ(edit->t->GetNumTargets(), 0);
    EXPECT_FALSE(FillTEditBuffer(4711, edit.get(), kEditStored, 0, nullptr, TVIEW_TRANSFER, 0));
}

// --- Copies and locks ---

TEST_F(EditTest, TheEditLockMovesWithTheCopyThatTakesIt) {
    OtherProgram other(PathOf("books.brn"));
    Record from = StoredRecord(), to = NewRecord(TVIEW_TRANSFER), plain = NewRecord(TVIEW_TRANSFER);
    uint32_t recNum = from->t->GetMaster()->GetRecNum();
    ASSERT_TRUE(LockTEditForEditing(from.get(), nullptr));
    EXPECT_TRUE(TEditCopy(plain.get(), from.get(), kCopyPlain));
    EXPECT_FALSE(TEditIsLocked(plain.get()));
    EXPECT_TRUE(TEditCopy(to.get(), from.get(), kCopyTakeLock));
    EXPECT_TRUE(TEditIsLocked(to.get()));
    from.reset();
    EXPECT_EQ(TryTransaction(other, recNum), "in use");
    to.reset();
    EXPECT_EQ(TryTransaction(other, recNum), "grante");
}

TEST_F(EditTest, TheLockOnTheNewCustomerHasOneOwner) {
    OtherProgram other(PathOf("books.brn"));
    CName miller = MakeName("Miller"), jones = MakeName("Jones"), smith = MakeName("Smith");
    Record estimate = NewRecord(TVIEW_ESTIMATE), plain = NewRecord(TVIEW_ESTIMATE),
           heir = NewRecord(TVIEW_ESTIMATE);
    estimate->t->GetTarget(0)->SetName(miller);
    EXPECT_TRUE(estimate->ExtractEstimateNameLock(miller));
    EXPECT_EQ(TryName(other, miller), "grante") << "it is with that customer already";
    EXPECT_TRUE(estimate->ExtractEstimateNameLock(jones));
    EXPECT_TRUE(estimate->ExtractEstimateNameLock(smith)) << "the user has thought again";
    EXPECT_EQ(TryName(other, jones), "grante");
    EXPECT_EQ(TryName(other, smith), "in use");

    TEditCopy(plain.get(), estimate.get(), kCopyPlain);
    plain.reset();
    EXPECT_EQ(TryName(other, smith), "in use");
    TEditCopy(heir.get(), estimate.get(), kCopyTakeLock);
    estimate.reset();
    EXPECT_EQ(TryName(other, smith), "in use");
    TEditClearBuffer(heir.get());
    EXPECT_EQ(TryName(other, smith), "grante");

    // Once the estimate names the new customer, its own lock does.
    Record moved = NewRecord(TVIEW_ESTIMATE);
    moved->t->GetTarget(0)->SetName(miller);
    ASSERT_TRUE(moved->ExtractEstimateNameLock(jones));
    moved->t->GetTarget(0)->SetName(jones);
    moved->ApplyEstimateNameLock();
    EXPECT_EQ(moved->nameLock, nullptr);
    EXPECT_EQ(TryName(other, jones), "in use");
    ASSERT_TRUE(moved->ExtractEstimateNameLock(smith));
    moved->ReleaseEstimateNameLock();
    EXPECT_EQ(TryName(other, smith), "grante");
}

TEST_F(EditTest, ClearingKeepsKindAccountAndObject) {
    Record edit = StoredRecord();
    ASSERT_TRUE(LockTEditForEditing(edit.get(), nullptr));
    CTransaction* transaction = edit->transaction;
    TEditClearBuffer(edit.get());
    EXPECT_EQ(edit->view, TVIEW_TRANSFER);
    EXPECT_EQ(edit->type, kEditNew);
    EXPECT_EQ(edit->t->GetTarget(0)->GetAccnt(), checking);
    EXPECT_FALSE(TEditIsLocked(edit.get()));
    EXPECT_EQ(edit->transaction, transaction);
}

TEST_F(EditTest, WithoutATransactionObjectNothingCountsAsLocked) {
    Record edit = NewRecord(TVIEW_GENERIC);
    EXPECT_FALSE(TEditGetInternalLocks(edit.get(), kAsksNobody));
    EXPECT_FALSE(LockTEditForEditing(edit.get(), nullptr));
}

TEST_F(EditTest, EachActionIsAskedOnceInFull) {
    Record edit = StoredRecord();
    EXPECT_EQ(TEditTransAvailable(edit.get(), kActionOpen), kOk);
    EXPECT_EQ(edit->checkedActions, 1u << kActionOpen) << "deleting is another matter";
    const WithheldRight deleting(WithheldRight::kFeature, WithheldRight::kAny, kActionDelete);
    HRESULT mayDelete = kOk;
    ScriptThread::Step([&] { mayDelete = TEditTransAvailable(edit.get(), kActionDelete); });
    User().Answer("OK");
    EXPECT_LT(mayDelete, 0);
}

// --- Lines before and after ---

TEST_F(EditTest, LinesAreFoundAgainAfterOneWasDeleted) {
    TransTag trans;
    TransTag* lines = &trans;
    Fill(trans, checking, savings, "30.00");
    SetTotTargets(&lines, 3);
    for (int32_t n = 1; n <= 3; ++n) {
        trans.GetTarget(n)->SetAccnt(savings);
        trans.GetTarget(n)->SetAllAmounts(Money("10.00"));
    }
    ASSERT_NE(trans.Record(nullptr), 0);
    Record edit = NewRecord(TVIEW_TRANSFER);
    FillTEditBuffer(trans.GetMaster()->GetRecNum(), edit.get(), kEditStored, 0, nullptr, TVIEW_ANY, 0);
    edit->t->DeleteTargs(2, 1);
    ASSERT_EQ(SetupNewToOldArray(edit.get()), kOk);
    EXPECT_THAT(std::vector<uint16_t>(edit->newToOld, edit->newToOld + 3), testing::ElementsAre(0, 1, 3));
    EXPECT_THAT(std::vector<uint16_t>(edit->oldToNew, edit->oldToNew + 4),
                testing::ElementsAre(0, 1, kNoCounterpart, 2));
}

// --- Changes ---

TEST_F(EditTest, ChangesAreFoundAndWeighed) {
    const struct {
        const char* what;
        void (*change)(TransTag& trans);
        bool isChanged, isOnlyPrintFlag;
    } cases[] = {
        {"nothing", [](TransTag&) {}, false, false},
        {"print flag", [](TransTag& trans) { trans.GetTarget(0)->SetToBePrinted(true); }, true, true},
        {"memo below", [](TransTag& trans) { trans.GetTarget(1)->SetStrMemo("rent"); }, true, false},
        {"both",
         [](TransTag& trans) {
             trans.GetTarget(0)->SetToBePrinted(true);
             trans.GetTarget(1)->SetStrMemo("rent");
         },
         true, false},
        {"date", [](TransTag& trans) { trans.GetMaster()->SetDate(CreateDate(1, 2, 2026)); }, true, false},
        {"rate", [](TransTag& trans) { trans.GetMaster()->SetExchangeRate(1.5f); }, true, false},
        {"blank line", [](TransTag& trans) { trans.InsertTargs(2, 1); }, false, false},
        {"line", [](TransTag& trans) { trans.InsertTargs(2, 1)->GetTarget(2)->SetStrMemo("x"); }, true,
         false},
    };
    Record edit = StoredRecord();
    ASSERT_TRUE(LockTEditForEditing(edit.get(), nullptr));
    for (const auto& each : cases) {
        edit->transaction->Undo();
        each.change(*edit->t);
        EXPECT_EQ(TEditHasChanged(edit.get()), each.isChanged) << each.what;
        EXPECT_EQ((edit->bits.word2 & TEditBits::kOnlyPrintFlag) != 0, each.isOnlyPrintFlag) << each.what;
    }
    edit->type = kEditDeletedElsewhere;
    EXPECT_FALSE(TEditHasChanged(edit.get()));
}

TEST_F(EditTest, AStoredTransferIsChangedAndSaved) {
    CTransfer* transfer = nullptr;
    ASSERT_EQ(CTransfer::Create(StoreTransfer("100.00"), new TXNConfirm, &transfer), kOk);
    ASSERT_NE(transfer, nullptr);
    Record edit(transfer->GetTEditHandle());
    ASSERT_EQ(transfer->CheckEditable(nullptr), kOk);
    EXPECT_EQ(transfer->SetTransferAmount(Money("60.00")), kOk);
    EXPECT_TRUE(TEditHasChanged(edit.get()));
    EXPECT_EQ(transfer->SaveKeepEditing(true), kOk);
    EXPECT_FALSE(TEditHasChanged(edit.get()));
    EXPECT_EQ(Balances(), "Checking -60.00, Savings 60.00");
}

// --- What becomes of the list records that it names ---

TEST_F(EditTest, LinesFollowAnItemThatIsChangedOrDeleted) {
    CAccnt sales = MakeAccnt("Sales", kAccntIncome), repairs = MakeAccnt("Repairs", kAccntIncome);
    CItem hour;
    hour.SetName("Hour");
    hour.SetType(kItemService);
    hour.SetPostAccnt(sales);
    ASSERT_TRUE(hour.Save());
    Record invoice = NewRecord(TVIEW_INVOICE);
    SetTotTargets(&invoice->t, 2);
    TargType* line = invoice->t->GetTarget(1);
    line->SetItem(hour);
    line->SetAccnt(line->GetItem().GetPostAccnt());

    CNotifyDataEdListElementForUI change;
    change.element = &hour;
    hour.SetPostAccnt(repairs);
    ASSERT_TRUE(hour.Save());
    EXPECT_TRUE(TEditEdListChanged(nullptr, 0, invoice.get(), &change));
    EXPECT_EQ(line->GetAccnt(), repairs);
    TEditEdListDeleted(nullptr, 0, invoice.get(), &change);
    EXPECT_TRUE(line->GetItem().IsNotValid() && line->GetAccnt().IsNotValid());
    EXPECT_FALSE(TEditEdListChanged(nullptr, 0, invoice.get(), &change));
}

TEST_F(EditTest, AMergedCustomerBringsItsAddressAndIsNoChange) {
    CName miller = MakeName("Miller"), heir = MakeName("Miller & Sons");
    heir.SetAddr(0, "1 Mill Lane");
    ASSERT_TRUE(heir.Save());
    Record edit = StoredRecord();
    edit->t->GetTarget(0)->SetName(miller);
    TEditResetOldT(edit.get());
    CNotifyDataEdListElementForUI merge;
    merge.kind = kEdListMerged;
    merge.element = &miller;
    merge.replacement = &heir;
    EXPECT_TRUE(TEditDefEdListOnNotify(nullptr, edit.get(), &merge));
    EXPECT_EQ(edit->t->GetTarget(0)->GetName(), heir);
    EXPECT_STREQ(edit->t->GetMaster()->GetAddr(0), "Miller & Sons");
    EXPECT_STREQ(edit->t->GetMaster()->GetAddr(1), "1 Mill Lane");
    EXPECT_FALSE(TEditHasChanged(edit.get()));
}

// --- What happens together with a save ---

struct Helper : PostEditHandler {
    Helper(TEditTag* edit, PostEditType kind, std::string* log, bool refuses = false)
        : PostEditHandler(edit, kind), log(log), refuses(refuses) {}
    void CopyTo(TEditTag* to) override { new Helper(to, kPostEditOnce, log); }
    void Record(TEditTag*) override { *log += "record "; }
    bool AcquireWriteLock(TEditTag*) override { return *log += "lock ", !refuses; }
    bool AcquireInternalLock(TEditTag*) override { return true; }
    void ReleaseWriteLock(TEditTag*) override { *log += "unlock "; }
    void ReleaseInternalLock(TEditTag*) override {}

    std::string* log;
    bool refuses;
};

TEST_F(EditTest, HandlersGoAlongWithTheSave) {
    constexpr PostEditType kStays{1};
    std::string log;
    Record edit = StoredRecord();
    ASSERT_TRUE(LockTEditForEditing(edit.get(), nullptr));
    new Helper(edit.get(), kPostEditOnce, &log);
    edit->t->GetTarget(0)->SetStrMemo("rent");
    EXPECT_EQ(edit->transaction->SaveKeepEditing(true), kOk);
    EXPECT_EQ(log, "lock record unlock ");

    // The first that refuses keeps the transaction from being saved, and the later ones from being asked.
    log.clear();
    new Helper(edit.get(), kStays, &log, true);
    new Helper(edit.get(), kPostEditOnce, &log);
    EXPECT_LT(edit->transaction->SaveKeepEditing(true), 0);
    EXPECT_EQ(log, "lock lock unlock unlock unlock ");

    edit->bits.word3 |= TEditBits::kNoNewPostEditHandlers;
    Helper late(nullptr, kPostEditOnce, &log);
    TEditAddPostEditHandler(edit.get(), &late);
    EXPECT_EQ(edit->postEditHandlers->handlers.size(), 3u);
    edit->transaction->Revert();
    EXPECT_EQ(edit->postEditHandlers->handlers.size(), 1u) << "the others were for one save";
}

TEST_F(EditTest, HandlersAreCopiedThoughNoNewOnesAreWanted) {
    std::string log;
    Record from = StoredRecord(), to = NewRecord(TVIEW_TRANSFER);
    new Helper(from.get(), kPostEditOnce, &log);
    to->bits.word3 |= TEditBits::kNoNewPostEditHandlers;
    PostEditHandler::CopyAll(from.get(), to.get());
    ASSERT_NE(to->postEditHandlers, nullptr);
    EXPECT_TRUE(to->bits.word3 & TEditBits::kNoNewPostEditHandlers);
}

TEST_F(EditTest, InitialValuesAreCopiedWhole) {
    CustomizableTEditInitValueInfo values(CName(), savings, CCustomStyle(), 0,
                                          "a number of more than 20 letters", "", IMSPaymentEntryType{});
    values.masterRecNums = {17, 18};
    values.lineItemAmounts = {"1.00"};
    values.fundedTxnID = "F1";
    values.uploadBillParams = "{}";
    std::unique_ptr<TEditInitValueInfo> copy(static_cast<TEditInitValueInfo&>(values).CreateCopy());
    auto* whole = dynamic_cast<CustomizableTEditInitValueInfo*>(copy.get());
    ASSERT_NE(whole, nullptr);
    EXPECT_EQ(whole->account, savings);
    EXPECT_STREQ(whole->docNum, "a number of more tha");
    EXPECT_EQ(whole->masterRecNums, values.masterRecNums);
    EXPECT_EQ(whole->lineItemAmounts.size(), 1u);
    EXPECT_EQ(whole->fundedTxnID, values.fundedTxnID);
}

}  // namespace
