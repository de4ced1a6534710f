// Picking a name's open transactions from a list that follows the company.

#include "src/edit/txlistselectdlg.h"

#include "host/program/apphost/application.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/view.h"
#include "tests/edit/notewindow.h"
#include "tests/edit/testpayment.h"

namespace {

struct PickOrders : TxListSelectDlg {
    PickOrders(const CName& name, EAllowMultipleSelectionType kind)
        : TxListSelectDlg(EditTestModule(), 380, 382, kind, name) {}
    uint32_t GetFOListStyleForForm() override { return 0; }
    uint32_t GetFOListStyleForList() override { return kTxlAlways | kTxlLocksTicked | kTxlTellsRefusals; }
    void GetFOListColumnsForList(std::vector<FOTxListColumn>& columns) override {
        if (m_kind == kPickSeveral) columns.push_back(kTxlTick);
        for (FOTxDictFieldType field : {kTxlDate, kTxlNumber, kTxlMemo, kTxlAmount}) columns.push_back(field);
    }
    void InitCrit(TCritType& criteria) override {
        criteria.SetView(TVIEW_SALESORDER);
        criteria.flags = TCritType::kNonPosting;
        criteria.openOnly = 3;
    }
    int16_t GetFeatureLockId() override { return 90; }
    std::vector<uint32_t> Picked() {
        std::vector<uint32_t> picked;
        for (uint32_t txn = GetFirstSelectedTxn(); txn && picked.size() < 9; txn = GetNextSelectedTxn()) {
            picked.push_back(txn);
        }
        return picked;
    }
};

struct PickTest : PaymentTest {
    CName miller, smith;

    void SetUp() override {
        StartApplication();
        PaymentTest::SetUp();
        for (auto [name, text] : {std::pair(&miller, "Miller"), std::pair(&smith, "Smith")}) {
            name->SetName(text);
            ASSERT_TRUE(name->Save());
        }
    }
    void TearDown() override {
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }
    uint32_t Order(const CName& name, const char* number, int32_t day, uint32_t invoiced = 0) {
        TransTag trans;
        Fill(trans, checking, savings, "100.00");
        trans.GetMaster()->SetView(invoiced ? TVIEW_INVOICE : TVIEW_SALESORDER);
        trans.GetMaster()->SetDate(CreateDate(day, 3, 2026));
        trans.GetTarget(0)->SetName(name);
        trans.GetTarget(0)->SetDocument(number);
        trans.GetTarget(1)->SetLinkedLine(invoiced);
        if (invoiced) trans.GetTarget(1)->SetLinkType(kLinkOrderInvoice);
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
    static uint32_t DetailOf(uint32_t recNum) {
        TransTag trans;
        TransTag* read = &trans;
        EXPECT_TRUE(TransTag::ReadTrans(recNum, &read));
        return trans.GetTarget(1)->GetRecNum();
    }
    static int32_t Rows() {
        return ScriptThread::StepFor(
            [&] { return ListRowCount(FormWinGetObjHandle(FrontFormWindow(), 382)); });
    }
};

TEST_F(PickTest, ShowsTheOpenOnesOfTheNameAndFollowsTheCompany) {
    const uint32_t first = Order(miller, "1", 5), second = Order(miller, "2", 4);
    Order(smith, "3", 1);
    Order(miller, "4", 1, DetailOf(Order(miller, "5", 1)));  // invoiced already
    PickOrders dialog(miller, kPickSeveral);
    EXPECT_TRUE(dialog.HasAnyTxn(smith));
    EXPECT_FALSE(dialog.HasAnyTxn(CName(9999)));
    int16_t result = 0;
    ScriptThread::Step([&] { result = dialog.Execute(); });
    EXPECT_EQ(Rows(), 2);
    const uint32_t third = Order(miller, "6", 6);
    EXPECT_EQ(Rows(), 3);
    Order(miller, "7", 7, DetailOf(first));
    EXPECT_EQ(Rows(), 2);
    EXPECT_EQ(dialog.GetSelectedCount(), 0);
    user.Click("6");
    user.Click("1");  // the older one stands first
    EXPECT_EQ(dialog.GetSelectedCount(), 2);
    user.Click("OK");
    EXPECT_EQ(result, kObjOk);
    EXPECT_EQ(dialog.Picked(), (std::vector<uint32_t>{second, third})) << "also when the window has gone";
    EXPECT_EQ(dialog.GetFirstSelectedTxn(), second);
    Order(miller, "8", 1);  // stands before them
    EXPECT_EQ(dialog.GetNextSelectedTxn(), third);
    EXPECT_EQ(dialog.GetNextSelectedTxn(), 0u);
}

TEST_F(PickTest, OneIsPickedOnce) {
    Order(miller, "1", 4);
    const uint32_t second = Order(miller, "2", 5);
    PickOrders dialog(miller, kPickOne);
    ScriptThread::Step([&] { dialog.Execute(); });
    user.Press(kKeyDown);
    Order(miller, "3", 1);  // stands before it
    user.Click("OK");
    Order(miller, "4", 2);
    EXPECT_EQ(dialog.Picked(), std::vector<uint32_t>{second});
    PickOrders copy(dialog);
    EXPECT_EQ(copy.Picked(), std::vector<uint32_t>()) << "a copy has no list yet";
}

TEST_F(PickTest, TheNameThatWasCheckedLastIsTheLockedOne) {
    OtherProgram other(PathOf("books.brn"));
    const auto ask = [&](const CName& name) {
        return other.Ask("lock 1 90 " + std::to_string(name.GetRecNum())).substr(0, 7);
    };
    PickOrders dialog(miller, kPickOne);
    EXPECT_TRUE(dialog.ValidateNameChange(miller));
    EXPECT_TRUE(dialog.ValidateNameChange(smith));  // and then refused for another reason
    EXPECT_TRUE(dialog.ValidateNameChange(miller));
    EXPECT_NE(ask(miller), "granted");
    EXPECT_EQ(ask(smith), "granted");
}

TEST_F(PickTest, OthersKeepTheirNamesAndTransactions) {
    const uint32_t order = Order(miller, "1", 4);
    OtherProgram other(PathOf("books.brn"));
    ASSERT_EQ(other.Ask("lock 2 0 " + std::to_string(order)).substr(0, 7), "granted");
    PickOrders dialog(miller, kPickSeveral);
    ScriptThread::Step([&] { dialog.Execute(); });
    user.Click("1");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    EXPECT_EQ(dialog.GetSelectedCount(), 0);
    user.Click("Cancel");
}

}  // namespace
