// A window with a tab for each kind of transaction: each tab has a record of its own, and the window speaks
// for the one that is shown. On the window of bills; on a small stack what that doesn't use: tabs that one
// clicks, a tab without a form, and a tab that counts its saves, refuses one or follows the window's size.
#include "src/edit/stack.h"

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/input.h"
#include "src/edit/edittrans.h"
#include "src/edit/initvalues.h"
#include "src/edit/transactionformdatasource.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/edit/teststack.h"
#include "tests/support/billtest.h"

namespace {

struct BillStackTest : BillTest {
    CStack* OpenStack(TViewType view, uint32_t recNum = 0, TEditInitValueInfo* values = nullptr) {
        ScriptThread::Step([&] { EditTrans(recNum, 0, view, nullptr, kUseForm, 0, values); });
        return static_cast<CStack*>(FrontForm());
    }
    void Fill(const char* number, const char* amount) {
        user.Type("Vendor", "Ashford Timber");
        user.Type("Ref. No.", number);
        user.Type(AmountField(), amount);
        user.Cell(1, "Account", "Rent");
        user.Cell(1, "Amount", amount);
    }
    uint32_t Store(TViewType view, const char* number, const char* amount) {
        CStack* stack = OpenStack(view);
        Fill(number, amount);
        user.Click("Save");
        EXPECT_EQ(user.Message(), "");
        return stack->GetTransaction()->GetRecNum();
    }
    // In another place of the program.
    static void Change(uint32_t recNum, const char* memo) {
        ScriptThread::Step([&] {
            TransTag other;
            TransTag* stored = &other;
            LockReturnInfoType info;
            EXPECT_TRUE(TransTag::ReadTrans(recNum, &stored) && other.AcquireTransLock(&info, false));
            other.GetTarget(0)->SetStrMemo(memo);
            EXPECT_NE(other.Record(nullptr), 0);
        });
    }
    std::string Shown() {
        return (FrontForm()->GetView() == TVIEW_BILL ? "bill " : "credit ") + user.Field("Ref. No.");
    }
    virtual std::string AmountField() const { return std::to_string(PurchaseObject::kAmount); }
};

struct StackTest : BillStackTest {
    void SetUp() override {
        BillTest::SetUp();
        TestStack::Serve();
    }
    TestStack* OpenStack(TViewType view, uint32_t recNum = 0) {
        return static_cast<TestStack*>(BillStackTest::OpenStack(view, recNum));
    }
    std::string AmountField() const override { return "Amount"; }
};

}  // namespace

TEST_F(BillStackTest, AnotherKindFindsTheOpenWindowAndItsOwnRecord) {
    const uint32_t bill = Store(TVIEW_BILL, "B1", "40.00");
    CTransactionForm* stack = FrontForm();
    const TEditTag* ofBills = stack->GetTransaction()->GetTEditHandle();
    EXPECT_EQ(OpenStack(TVIEW_BILLREFUND), stack);
    EXPECT_EQ(Shown(), "credit ");
    EXPECT_NE(stack->GetTransaction()->GetTEditHandle(), ofBills);
    EXPECT_EQ(OpenStack(TVIEW_BILL, bill), stack);
    EXPECT_EQ(Shown(), "bill B1");
}

TEST_F(BillStackTest, AClosedStackIsKeptAndOpensOnAnyTab) {
    CStack* stack = OpenStack(TVIEW_BILL);
    Fill("B1", "40.00");
    user.Close();
    user.Answer("Cancel");
    EXPECT_EQ(Shown(), "bill B1");
    user.Close();
    user.Answer("Yes");
    EXPECT_EQ(FrontForm(), nullptr);
    EXPECT_EQ(Balances(), "Accounts Payable -40.00, Rent 40.00");

    CustomizableTEditInitValueInfo values;
    values.name = timber;
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(OpenStack(TVIEW_BILLREFUND, 0, &values), stack);
        EXPECT_EQ(Shown(), "credit ");
        user.Expect("Vendor", "Ashford Timber");
        user.Click("Revert");
        OpenStack(TVIEW_BILL);
    }
    OpenStack(TVIEW_BILLREFUND);
    EXPECT_EQ(user.Field("Vendor"), "") << "they were for that time";
}

TEST_F(BillStackTest, HearsOfChangesMadeElsewhere) {
    const uint32_t bill = Store(TVIEW_BILL, "B1", "40.00"), credit = Store(TVIEW_BILLREFUND, "C1", "5.00");
    Change(credit, "shown");
    user.Expect("Memo", "shown");
    Change(bill, "hidden");
    EXPECT_EQ(Shown(), "credit C1");
    OpenStack(TVIEW_BILL, bill);
    user.Expect("Memo", "hidden");
}

TEST_F(StackTest, EachTabHasARecordOfItsOwn) {
    TestStack* stack = OpenStack(TVIEW_BILL);
    Fill("B1", "40.00");
    user.Click("Save");
    StackTab* bills = stack->GetTab();
    EXPECT_EQ(bills->saved, 1);
    EXPECT_FALSE(stack->IsNew());

    user.Click("Credit");
    EXPECT_EQ(Shown(), "credit ");
    EXPECT_TRUE(stack->IsNew());
    EXPECT_NE(stack->GetTab(), bills);
    Fill("C1", "15.00");
    user.Click("Save & New");
    EXPECT_EQ(Shown(), "credit ");
    user.Click("Previous");
    EXPECT_EQ(Shown(), "credit C1");
    user.ExpectCell(1, "Account", "Rent");
    EXPECT_EQ(MasterType::GetViewByMasterId(stack->GetTransaction()->GetRecNum()), TVIEW_BILLREFUND);

    user.Click("Bill");
    EXPECT_EQ(Shown(), "bill ");
    EXPECT_EQ(stack->GetTab(), bills);
    user.Click("Previous");
    EXPECT_EQ(Shown(), "bill B1");
    user.Expect("Amount", "40.00");
    user.Click("Next");
    EXPECT_EQ(Shown(), "bill ");
    user.Click("Receipt");
    EXPECT_EQ(Shown(), "bill ") << "the stack has no form for that tab";
}

TEST_F(StackTest, ATabIsLeftWithItsQuestion) {
    const uint32_t bill = Store(TVIEW_BILL, "B1", "40.00");
    TestStack* stack = TestStack::Front();
    StackTab* bills = stack->GetTab();
    user.Type("Memo", "March");
    EXPECT_TRUE(bills->OnIsLocked());
    user.Click("Credit");
    user.Answer("Cancel");
    EXPECT_EQ(Shown(), "bill B1");
    user.Expect("Memo", "March");

    user.Click("Credit");
    user.Answer("No");
    EXPECT_EQ(Shown(), "credit ");
    EXPECT_FALSE(bills->OnIsLocked()) << "nobody sees it any more";

    OpenStack(TVIEW_BILL, bill);
    user.Expect("Memo", "");
    user.Type("Memo", "April");
    user.Click("Clear");
    user.Expect("Memo", "");
    EXPECT_FALSE(stack->OnIsFormDirty());
}

TEST_F(StackTest, ARefusedSaveKeepsTheTab) {
    TestStack* stack = OpenStack(TVIEW_BILLREFUND);
    user.Type("Ref. No.", "C9");
    user.Type("Amount", "15.00");
    user.Click("Save & Close");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    EXPECT_EQ(TestStack::Front(), stack);
    EXPECT_EQ(Shown(), "credit C9");
    EXPECT_EQ(stack->GetTab()->saved, 0);
    EXPECT_TRUE(stack->IsNew());

    user.Type("Vendor", "Ashford Timber");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Amount", "15.00");
    for (bool mayBeSaved : {false, true}) {
        stack->GetTab()->mayBeSaved = mayBeSaved;
        user.Click("Save");
        EXPECT_EQ(stack->IsNew(), !mayBeSaved) << "the tab has the last word";
    }
}

TEST_F(StackTest, WithoutATabItAnswersNothing) {
    CStack stack;
    TransactionFormDataSource source;
    source.SetTransactionForm(&stack);
    Util::TString topic;
    EXPECT_EQ(source.GetTransaction(), nullptr);
    EXPECT_FALSE(stack.OnIsFormDirty() || stack.OnLock() || stack.OnPreLockValidate() ||
                 stack.OnIsEditable(nullptr) || stack.OnGetHapID(&topic));
    EXPECT_EQ(stack.OnSave(kButtonOk) + stack.OnGetFirstObj() + stack.OnSaveBeforeAttaching(), 0);
    stack.OnRestart(kButtonNew);
    stack.OnSetInitValues(kBeforeFieldsRead);
    stack.OnNotifyTransChanged(nullptr);

    TestStack::hasForms = false;
    EXPECT_EQ(OpenStack(TVIEW_BILL), nullptr) << "there is nothing to show";
}

// The tabs' own objects stand in for a family that moves some of them by hand.
TEST_F(StackTest, EachTabKnowsTheSizeItWasLastTold) {
    TestStack* stack = OpenStack(TVIEW_BILL);
    StackTab* bills = stack->GetTab();
    const auto size = [](const StackTab* tab) {
        return std::pair<int, int>(tab->GetWidth(), tab->GetHeight());
    };
    ScriptThread::Step([&] { Input::Resize(stack->GetHFormWin(), 900, 600); });
    EXPECT_EQ(bills->widthBefore, stack->GetFormMgr()->minWidth) << "as the layout has it";
    EXPECT_EQ(size(bills), std::pair(900, 600));
    user.Click("Credit");
    EXPECT_EQ(size(stack->GetTab()), std::pair(0, 0)) << "never sized";
    ScriptThread::Step([&] { Input::Resize(stack->GetHFormWin(), 1000, 600); });
    EXPECT_EQ(size(bills), std::pair(900, 600));
    EXPECT_EQ(size(stack->GetTab()), std::pair(1000, 600));
}
