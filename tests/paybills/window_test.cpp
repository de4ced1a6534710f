// The Pay Bills window beside the run: its menus, what it opens with, and what others do to its rows.

#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/formcommands.h"
#include "src/paybills/assignchecknumbers.h"
#include "src/paybills/discountcredits.h"
#include "src/paybills/paybills.h"
#include "tests/paybills/paybillstest.h"

namespace {

using testing::HasSubstr;
using testing::Not;

struct PayBillsWindow : PayBills {
    // Looks in the front window, so the Pay Bills window must not be covered by another when this
    // is called.
    static FormObjTag* Object(int16_t id) { return FormWinGetObjHandle(FrontFormWindow(), id); }
    static void ChooseFromContextMenu(int16_t item) {
        // The item is captured by value, and the table is looked up inside the step, just before
        // its menu opens.
        ScriptThread::Step([item] {
            FormObjTag* table = Object(PayBillsObjects::kTable);
            Input::CloseContextMenu(table, Input::OpenContextMenu(table), item);
        });
    }
};

TEST_F(PayBillsWindow, ItsMenusMarkRevertAndOpenOtherWindows) {
    constexpr int16_t kEnterBill = 413, kOnlineBanking = 761, kRegister = 185, kFind = 311, kMarkAll = 5031;
    Begin();
    ChooseFromContextMenu(kMarkAll);
    // 1,000.00 + 400.00 + 250.00 + 90.00 = 1,740.00, with no discount or credit taken, out of an
    // account that starts at zero. The same command given again clears the ticks.
    user.Expect("Ending Balance", "-1,740.00");
    ChooseFromContextMenu(kMarkAll);
    user.Expect("Ending Balance", "0.00");
    Tick("B1");
    user.Click("Revert");
    user.Expect("Ending Balance", "0.00");
    ChooseFromContextMenu(kOnlineBanking);
    Refused("no bank can be reached");
    ChooseFromContextMenu(kRegister);
    user.Expect("2", "Accounts Payable");  // whose register it is
    user.Close();
    ChooseFromContextMenu(kFind);
    user.Click("Close");
    ChooseFromContextMenu(kEnterBill);
    user.Expect("Amount due", "");
    user.Close();
    // B1 is still the current row, although Revert took its tick and other windows were opened
    // since.
    user.Click("Go to Bill");
    user.Expect("Ref. No.", "B1");
}

TEST_F(PayBillsWindow, ItAsksBeforeItsTicksAreLost) {
    Begin();
    Tick("B1");
    user.Close();
    // Cancel keeps both the window and the tick, whereas No below closes it with nothing paid.
    user.Answer("Cancel");
    user.Expect("Ending Balance", "-250.00");
    user.Close();
    user.Answer("No");
    EXPECT_FALSE(CPayBillsForm::IsPayBillsFormOpen());
    EXPECT_TRUE(Payments().empty());
}

TEST_F(PayBillsWindow, ACommandOpensItOnTheBillsThatItNamesAndAnotherLeavesItSo) {
    // Between two valid numbers stand a word, an empty entry and 4294967296, which is one more
    // than 32 bits can hold. None of them may tick a bill or stop the list, so the balance is
    // -(250.00 + 90.00) = -340.00.
    const std::string named = std::to_string(birch) + ",x7,," + std::to_string(cedar) + ",4294967296";
    ScriptThread::Step([&] { ExecuteCommand(("kxw:paybills?RecordNums=" + named).c_str()); });
    user.Type("Account", "Checking");
    user.Expect("Ending Balance", "-340.00");
    // The window is already open with ticks in it, and a second command must not disturb them.
    ScriptThread::Step([&] { ExecuteCommand("kxw:paybills?SortBy=3&ShowAllBills=false"); });
    user.Expect("Ending Balance", "-340.00");
}

TEST_F(PayBillsWindow, AllDiscountsAreClearedAtOnce) {
    // Set before Begin, so that ticking a bill takes its discount at once.
    PurchasePrefs().SetAutoDiscInPayBills(true);
    Begin();
    Tick("A1");
    Tick("A2");
    // A1 takes 980.00 after its 20.00 discount. A2 was entered without terms and takes its full
    // 400.00.
    user.Expect("Ending Balance", "-1,380.00");
    // The cast holds because the Pay Bills window is the one in front at this point.
    auto& form = *static_cast<CPayBillsForm*>(FormOfWindow(FrontFormWindow()));
    ScriptThread::Step([&] { EXPECT_EQ(form.ClearDiscounts(), kOk); });
    user.ExpectCell(RowOf("A1"), "Disc. Used", "0.00");
}

TEST_F(PayBillsWindow, ACheckToBeNumberedIsChangedByItsPayee) {
    CAssignCheckList checks;
    CName ash, birch;
    ash.StringToItem("Ash");
    birch.StringToItem("Birch");
    checks.AddCheck(ash, NullDate(), String2Bal("10"));
    EXPECT_TRUE(checks.UpdateCheck(ash, NullDate(), "117", String2Bal("12.50")));
    // Birch has no check in the list, so nothing is updated or added, and its 118 does not count
    // towards the highest number below.
    EXPECT_FALSE(checks.UpdateCheck(birch, NullDate(), "118", String2Bal("1")));
    // ASSERT, because the next line dereferences the result.
    ASSERT_TRUE(checks.FindCheck(ash));
    EXPECT_EQ(checks.FindCheck(ash)->amount, String2Bal("12.50"));
    EXPECT_EQ(checks.GetHighestCheckNumber(), 117);
}

TEST_F(PayBillsWindow, ItFollowsTermsAndRights) {
    Begin();
    ScriptThread::Step([] {
        CTerm terms(GetTermListPtr()->FindByName("2% early"));
        // The window is open already and has to recompute A1 from the saved terms: the discount
        // date becomes today plus 5 days, and 1,000.00 x 3% = 30.00 is suggested.
        terms.SetDays(30, String2Bal("3%"), 5);
        ASSERT_TRUE(terms.Save());
    });
    user.ExpectCell(RowOf("A1"), "Disc. Date", DateToString(DateAdd(GetSystemDate(), 5)).c_str());
    user.ClickCell(RowOf("A1"), "Pay");
    user.Expect("Sugg. Discount", "30.00");
    // The right stays withheld until the test ends. It has to be gone before the notification is
    // sent, at which the open window drops the balance.
    const WithheldRight balances(WithheldRight::kBalances);
    const CNotifyDataPasswordLevelChange change;
    ScriptThread::Step([&] { CNotify<CNotifyDataPasswordLevelChange>::NotifyAll(&change); });
    EXPECT_THAT(user.Window(), Not(HasSubstr("Ending Balance")));
}

TEST_F(PayBillsWindow, ItPaysAndStaysOpenForMore) {
    Begin();
    Tick("B1");
    // Despite its name this command starts the payment run, as the question about check numbers
    // that follows shows.
    ScriptThread::Step([] { Input::RunCommand(FrontFormWindow(), "PayBills_clear"); });
    user.Click("Let Brennick assign check numbers.");
    user.Click("OK");
    user.Click("Done");
    EXPECT_TRUE(CPayBillsForm::IsPayBillsFormOpen());
    EXPECT_EQ(Open(), "-1,000.00 -400.00 -90.00 50.00");
    // No bill is ticked any more, so this is the balance of Checking itself after 250.00 was paid.
    user.Expect("Ending Balance", "-250.00");
}

TEST_F(PayBillsWindow, ADiscountWithoutAnAccountIsAskedForBeforeTheRun) {
    PurchasePrefs().SetAutoDiscInPayBills(true);
    Begin();
    Tick("A1");
    // The refusal comes before the question about check numbers, so PayWithNextNumbers has to
    // start over from the button.
    user.Click("Pay Selected Bills");
    Refused("discount has no account");
    user.Click("Set Discount");
    user.Type("Discount Account", "Discounts");
    user.Click("Done");
    PayWithNextNumbers();
    EXPECT_EQ(BalanceOf("Discounts"), "-20.00");
}

TEST_F(PayBillsWindow, AnAccountThatAnotherProgramIsChangingStopsTheRun) {
    OtherProgram other(PathOf("books.brn"));
    const CAccnt checking = AccountNamed("Checking", KxEnumerations::kAccntBank);
    Begin();
    Tick("B1");
    // Locks the list record of Checking from the other program, named by lock group, list number
    // and record number.
    ASSERT_EQ(other.Ask("lock " + std::to_string(int(LockGroup::kListRecord)) + " " +
                        std::to_string(GetAccntListPtr()->Definition().number) + " " +
                        std::to_string(checking.GetRecNum())),
              "granted");
    PayWithNextNumbers();
    Refused("is working with these accounts");
    // The run stops with nothing stored. The tick on B1 survives, so once the lock is released the
    // same steps pay it.
    EXPECT_TRUE(Payments().empty());
    other.Ask("unlock");
    PayWithNextNumbers();
    EXPECT_EQ(Payments().size(), 1u);
}

TEST_F(PayBillsWindow, ACreditThatIsTakenBackIsFreeForOthers) {
    OtherProgram other(PathOf("books.brn"));
    Begin();
    TakeDiscountAndCredit();
    user.Click("Set Credits");
    // The credit is given up and taken again before Clear, so the release is tested on a credit
    // that has changed hands more than once.
    user.Cell(1, "Use", "No");
    user.Cell(1, "Use", "Yes");
    user.Click("Clear");
    user.ExpectCell(1, "Credit Balance", "50.00");
    user.Click("Done");
    // Clear gives back the credit but not the discount: 1,000.00 - 20.00 = 980.00.
    user.ExpectCell(RowOf("A1"), "Amt. To Pay", "980.00");
    // The other program can edit the credit while this window is still open, which shows that the
    // window no longer holds it.
    EXPECT_EQ(other.Ask("edit " + std::to_string(credit)), "done");
}

TEST_F(PayBillsWindow, AClickMarksTheBillThatStoodThereAndNotTheOneThatTheSortingBrings) {
    Begin();
    user.Sort("Amt. Due");
    user.ExpectCell(1, "Ref. No.", "C1");
    // The new order is typed but takes effect when the click below leaves the field. C1 then moves
    // from row 1 to row 4, and the tick must go with it and not to the bill that now stands in row
    // 1.
    ScriptThread::Step([] { Input::Type(Object(PayBillsObjects::kSortBy), "Vendor"); });
    user.ClickCell(1, "Pay");
    user.ExpectCell(4, "Ref. No.", "C1");
    user.Expect("Ending Balance", "-90.00");
}

TEST_F(PayBillsWindow, EachColumnSortsTheBills) {
    Begin();
    TakeDiscountAndCredit();
    // Makes B1 the largest in its column, ahead of A1 with 930.00. Otherwise A1 would come last
    // there too, and the column would prove less.
    user.Cell(RowOf("B1"), "Amt. To Pay", "2000");
    const std::pair<const char*, const char*> lastOf[] = {{"Disc. Date", "A1"},   {"Vendor", "C1"},
                                                          {"Amt. Due", "A1"},     {"Disc. Used", "A1"},
                                                          {"Credits Used", "A1"}, {"Amt. To Pay", "B1"}};
    // Four bills are listed. The first sort is ascending, so the expected bill stands in row 4,
    // and the second reverses it to row 1.
    for (const auto& [column, last] : lastOf) {
        user.Sort(column);
        user.ExpectCell(4, "Ref. No.", last);
        user.Sort(column);
        user.ExpectCell(1, "Ref. No.", last);
    }
}

TEST_F(PayBillsWindow, ACreditOfTheSameAmountBelongsToTheBillAndClearingGivesItBack) {
    PurchasePrefs().SetAutoCreditsInPayBills(true);
    Enter("Cedar", "-200", "C2");
    Enter("Cedar", "-90", "C3");
    Begin();
    Tick("C1");
    // The credit covers all 90.00 of C1, so nothing is left to pay and the window says so.
    Refused("nothing");
    // Cedar's credits of 200.00 and 90.00 make 290.00, less the 90.00 used on C1.
    user.Expect("Total Credits Available", "200.00");
    user.Click("Clear Selections");
    // Cancel leaves the credit on the bill. OK further down unticks it and makes the whole 290.00
    // available again.
    user.Answer("Cancel");
    user.ExpectCell(RowOf("C1"), "Credits Used", "90.00");
    user.Click("Clear Selections");
    user.Answer("OK");
    user.ExpectCell(RowOf("C1"), "Pay", "No");
    user.Expect("Total Credits Available", "290.00");
}

TEST_F(PayBillsWindow, ADiscountNeedsThePermissionToChangePayments) {
    Settings("[ApplyDiscountsAndCredits]\nPermissionBlockerEnabled=true\n");
    // Just changing bill payments is withheld, so the tick still works and the refusal comes when
    // the discount is confirmed.
    const WithheldRight changing(kBillPayments, kActionChange);
    Begin();
    Tick("A1");
    user.Click("Set Discount");
    user.Type("Discount Account", "Discounts");
    user.Click("Done");
    Refused("don't have the permission");
    // The refusal leaves the discount window open, so it has to be closed without taking the
    // discount.
    user.Click("Cancel");
    user.ExpectCell(RowOf("A1"), "Disc. Used", "0.00");
}

TEST_F(PayBillsWindow, CreditsThatMayNotBeChangedAreOnlyShown) {
    const struct : Approve<ApproveUITransChanged> {
        Util::Status ApproveRequest(const ApproveUITransChanged* request) override {
            // Vetoes changes to the credits to apply and approves every other field, so ticking
            // the bill still works.
            return Util::Status(request->GetField() == kCreditsToApply ? kErrFailure : kOk);
        }
    } veto;
    Begin();
    Tick("A1");
    user.Click("Set Credits");
    // The amount that the window would fill in by itself is vetoed as well, so it shows 0.00 and
    // not 50.00.
    user.ExpectCell(1, "Amt. To Use", "0.00");
    // The simulated user throws when a cell or button cannot be used, so a throw here means that
    // the control is disabled.
    EXPECT_THROW(user.Cell(1, "Amt. To Use", "50"), User::Error);
    EXPECT_THROW(user.Click("Clear"), User::Error);
}

TEST_F(PayBillsWindow, ItShowsWhatOthersEnterAndChange) {
    Begin();
    Enter("Ash", "75", "A9");
    user.ExpectCell(RowOf("A9"), "Amt. Due", "75.00");
    Change(credit, TVIEW_BILLREFUND, [](CTransaction& stored) {
        // The line and the total carry opposite signs and have to change together, or the
        // transaction would no longer balance.
        stored.GetAccntOnlyTarget(0)->SetAmount(String2Bal("-30"));
        stored.SetAmount(String2Bal("30"));
    });
    Tick("A9");
    user.Expect("Total Credits Available", "30.00");
    user.Click("Set Credits");
    user.ExpectCell(1, "Amt. To Use", "30.00");
    // Arrives while the credits window is open. It gets a row of its own, and the use of the first
    // credit stays as it was.
    Enter("Ash", "-20", "A10");
    user.ExpectCell(2, "Credit Balance", "20.00");
    user.ExpectCell(1, "Amt. To Use", "30.00");
    user.Click("Done");
    // 75.00 - 30.00 = 45.00, so the late credit of 20.00 was offered but not applied.
    user.ExpectCell(RowOf("A9"), "Amt. To Pay", "45.00");
}

}  // namespace
