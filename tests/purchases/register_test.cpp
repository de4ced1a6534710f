// The lines of a check in a register, which these tests supply.

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/companions.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "src/edit/tedit.h"
#include "src/edit/tedittabletag.h"
#include "src/framework/ledgerviews.h"
#include "src/purchases/purchaseobjects.h"
#include "src/purchases/purchtbl.h"
#include "tests/purchases/purchasestest.h"
#include "tests/support/putaway.h"

namespace {

// The check being edited. The table finds it through OneRegister and not through its window, so it
// must be filled before the window is created.
TEditTag* g_edit = nullptr;
// Set by Expenses whenever the table gets a message; OpenOn doesn't set it itself.
FormWinTag* g_window = nullptr;

// Takes the place of the register that the expense table asks for its check, its window and
// whether a row may be left as it is. The first three methods answer from the two variables above;
// the others do nothing and just complete the interface.
struct OneRegister : LedgerViews_FunctionsInterface {
    TEditTag* GetExpenseTableState(void*, int64_t) override { return g_edit; }
    FormWinTag* GetExpenseTableOwner(void*) override { return g_window; }
    uint8_t CheckExpenseRow(TEditTag*, int64_t) override { return 1; }

    HWND GoToRegister(const CAccnt&, const TargType&, uint8_t, uint8_t, uint16_t, int64_t) override {
        return {};
    }
    int32_t GetRegisterProc(uint32_t, uint8_t, uint32_t) override { return 0; }
    HWND EditTransCustomerRegister(TViewType, const CName&) override { return {}; }
    HWND EditStatementCharge(const CAccnt&, int64_t, const TargType&, int64_t, uint32_t) override {
        return {};
    }
    HWND OpenStatementCharges(TEditTag*) override { return {}; }
    int64_t AddExpensesRegister(FormWinTag*) override { return 0; }
};
// Built with the other globals, so the table finds OneRegister from the first test on.
const Companion<LedgerViews_FunctionsInterface, OneRegister> kRegistered(kLedgerViewsFactory);

// Notes the window before passing the message on, because the table may ask for its owner while
// the window is still being created.
int64_t Expenses(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    g_window = FormWinGetHandleFromTable(table);
    return RegTblExpenseProc(table, message, w, l);
}

struct Register : PurchasesTest {
    // The window goes first, as its table works on g_edit, and both go before the base class takes
    // down what they use. Each test must have called OpenOn, or there is no window to close.
    void TearDown() override {
        ScriptThread::Step([] {
            SendMessageA(g_window->handle, kWmCloseNow, 0, 0);
            FreeTEdit(std::exchange(g_edit, nullptr));
        });
        PurchasesTest::TearDown();
    }
    // 0 stands for a new check; any other number loads the stored one. The buffer has to be ready
    // before the window, whose table reads it.
    void OpenOn(uint32_t check) {
        // Static, so the resources are loaded once for all tests.
        static HINSTANCE module = NewModule("purchases", SourcePath("tests/purchases/res"));
        ScriptThread::Step([&] {
            g_edit = AllocTEdit(kFeatureOrdinary);
            g_edit->SetView(TVIEW_CHECK);
            FillTEditBuffer(check, g_edit, check ? kEditStored : kEditNew, !check, &checking, TVIEW_CHECK, 0);
            // The window itself handles nothing; what the tests look at is done by the table in
            // field 318.
            const FormProc procedure = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t,
                                          int64_t) { return int64_t{0}; };
            FormWinCreate(module, 100, procedure, nullptr, nullptr, nullptr, 0, nullptr,
                          {{318, FieldEntry::Table(0, &Expenses)}});
        });
    }
    static TevraTableTag* Table() { return FormWinGetObjRefHandle(g_window, 318); }
    // Index 0 is the check's own line on the paying account, with the opposite sign, so row 1 of
    // the table is index 1.
    static TargType& Line(int32_t index) { return *g_edit->t->GetTarget(index); }
};

TEST_F(Register, ANewLineOffersWhatIsMissing) {
    OpenOn(0);
    // With this bit set the amount would follow the lines and nothing could be missing. Cleared,
    // it holds the 100.00, so after 70.00 the second line is offered 30.00.
    g_edit->bits.word1 &= ~TEditBits::kAmountFollowsLines;
    Line(0).SetAllAmounts(Money("-100"));
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Amount", "70");
    user.Cell(1, "Memo", "March");
    user.Cell(2, "Account", "Goods Sold");
    user.ExpectCell(2, "Amount", "30.00");
    EXPECT_EQ(Line(1).GetStrMemo(), "March");
    EXPECT_TRUE(IsZero(GetLiabBalance(g_edit->t)));
    ScriptThread::Step([] { TableDeleteRows(Table(), 0, 1, 1); });
    // Row 1 with its 70.00 is gone, so the total must drop to what the second line has.
    EXPECT_EQ(g_edit->lineTotal, Money("30"));
}

TEST_F(Register, TheAmountFollowsTheLinesInWords) {
    OpenOn(0);
    g_edit->bits.word1 |= TEditBits::kAmountFollowsLines;
    user.Cell(1, "Amount", "45");
    // The check's own line balances the others, so 45.00 on a line makes -45.00 here.
    EXPECT_EQ(Line(0).GetAmount(), Money("-45"));
    EXPECT_THAT(user.Field("311"), HasSubstr("Forty-five and 00/100"));
}

// With 100.00 on the check and no lines, the whole of it is missing and goes to row 1. Taking it
// out must leave no amount behind.
TEST_F(Register, TheBalanceIsPutInAndTakenOut) {
    OpenOn(0);
    g_edit->bits.word1 &= ~TEditBits::kAmountFollowsLines;
    Line(0).SetAllAmounts(Money("-100"));
    ScriptThread::Step([] { PurchTblSetBalanceTarg(g_window, g_edit, kPutBalance, false, Table()); });
    user.ExpectCell(1, "Amount", "100.00");
    ScriptThread::Step([] { PurchTblSetBalanceTarg(g_window, g_edit, kTakeBalanceOut, false, Table()); });
    EXPECT_TRUE(IsZero(Line(1).GetAmount()));
}

TEST_F(Register, AnAccountBringsItsClassAndTheSalesTaxAccountItsAgency) {
    Settings("[UTM]\nUTM_AllowTaxOnPurchases=1\n");
    CItem tax = MakeTax("State", "8%");
    tax.AcquireWriteLock(nullptr);
    tax.SetPrefVendor(timber);
    rent.AcquireWriteLock(nullptr);
    rent.SetClassField(showroom);
    ASSERT_TRUE(tax.Save() && rent.Save());
    SalesPrefs().SetDefaultSalesTaxItem(tax);
    PrefGetPrefHandle()->SetUseClasses(true);
    PrefGetPrefHandle()->SetAssignClasses(true);
    OpenOn(0);
    // The row as it is being edited, not yet the line in the transaction. The reference stays good
    // while the cells change.
    const auto& row = *static_cast<TEditTableTag*>(Table()->rowBuffer);
    user.Cell(1, "Account", "Sales Tax Payable");
    user.Answer("Yes");
    EXPECT_EQ(row.GetName(), timber);
    user.Cell(1, "Account", "Rent");
    // The vendor came with the tax account and not from the user, so it has to leave with it.
    EXPECT_TRUE(row.GetName().IsNotValid());
    EXPECT_EQ(row.GetClass(), showroom);
}

TEST_F(Register, WhatDoesNotFitIsRefused) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    CAccnt loan = MakeAccnt("Loan", KxEnumerations::kAccntOtherCurrentLiability);
    loan.AcquireWriteLock(nullptr);
    loan.SetCurrency(euro);
    ASSERT_TRUE(loan.Save());
    CAccnt undeposited;
    // The account is made if these books don't have it yet, as its name is needed below.
    undeposited.FindSpecial(KxEnumerations::kSpecialUndepositedFunds, kMakeMissing);
    OpenOn(0);
    // The first account is refused for what it is, the second because its currency isn't that of
    // the paying account.
    for (const auto& [account, refusal] : {std::pair(undeposited.GetName(), "can't stand on a line here"),
                                           std::pair(loan.GetName(), "than the one that pays")}) {
        user.Cell(1, "Account", account);
        ExpectRefusal(refusal);
    }
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Amount", "20");
    user.Cell(1, "Customer:Job", "Miller");
    user.Cell(2, "Account", "Rent");
    user.Cell(1, "Billable?", "Yes");
    // Working in row 2 leaves row 1, whose values can then be read from the transaction.
    user.Cell(2, "Memo", "Stored");
    EXPECT_EQ(Line(1).GetIsReimb(), kReimbBillable);
    // Marks the line as billed directly, which spares the test an invoice. Changing it now brings
    // a question, and No must leave the cell at Yes.
    Line(1).SetIsReimb(kReimbBilled);
    user.Cell(1, "Billable?", "No");
    user.ExpectMessage("already billed");
    user.Answer("No");
    user.ExpectCell(1, "Billable?", "Yes");
}

// The lock belongs to g_edit, so another program can't edit the check while the register has it.
// The address is read from the transaction, where CheckFillAddr puts it.
TEST_F(Register, ACheckIsLockedAndTakesItsPayeesAddress) {
    timber.AcquireWriteLock(nullptr);
    timber.SetAddr(1, "1 Mill Lane");
    ASSERT_TRUE(timber.Save());
    timber.ReleaseWriteLock();
    const uint32_t check = Store<CCheck>(lamp, "1");
    OpenOn(check);
    OtherProgram other(PathOf("books.brn"));
    ScriptThread::Step([] {
        EXPECT_TRUE(LockPurchaseTEditForEditing(g_edit, g_window));
        CheckFillAddr(g_edit);
    });
    EXPECT_STREQ(g_edit->t->GetMaster()->GetAddr(1), "1 Mill Lane");
    EXPECT_EQ(other.Ask("edit " + std::to_string(check)), "failed");
}

TEST_F(Register, AGroupGoesWholeAfterAQuestion) {
    Show(TVIEW_CHECK);
    user.Type("304", "Checking");
    user.Click("Items");
    user.Cell(1, "Item", "Lamp Set");
    const uint32_t check = Save();
    user.Close();
    OpenOn(check);
    // The group takes 4 lines, from its heading to its end. Counted with 1 instead of 0, the same
    // group is a single line.
    ASSERT_EQ(PurchTblGetNumItemLines(g_edit->t, 0), 4);
    EXPECT_EQ(PurchTblGetNumItemLines(g_edit->t, 1), 1);
    const auto formatOf = [](int32_t line, int16_t column) {
        return PurchTblGetTableFormat(g_edit->t, line, column);
    };
    EXPECT_EQ(formatOf(1, ItemColumn::kAmount), kFormatBlankCell);  // that of the group is at its end
    EXPECT_EQ(formatOf(2, ItemColumn::kQuantity), kFormatQuantity);
    EXPECT_EQ(formatOf(4, ItemColumn::kItem), kFormatBlankCell);
    EXPECT_EQ(formatOf(5, ItemColumn::kItem), 0);  // there is no such line
    // The rows make up the whole group, so a question comes first; after Yes no item line may be
    // left over, neither a member nor the end.
    ScriptThread::Step([] { PurchTblDeleteItemRows(g_edit, Table(), 0, 4, false); });
    user.Answer("Yes");
    EXPECT_EQ(g_edit->t->GetNumItemTargs(), 0);
}

}  // namespace
