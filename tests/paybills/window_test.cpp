// The Pay Bills window beside the run: its menus, what it opens with, and what others do to its rows.

#include "host/books/hostservices/permissions.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/input.h"
#include "src/paybills/paybills.h"
#include "tests/paybills/paybillstest.h"

namespace {

using testing::HasSubstr;
using testing::Not;

struct PayBillsWindow : PayBills {
    static FormObjTag* Object(int16_t id) { return FormWinGetObjHandle(FrontFormWindow(), id); }
    static void ChooseFromContextMenu(int16_t item) {
        ScriptThread::Step([item] {
            FormObjTag* table = Object(PayBillsObjects::kTable);
            Input::CloseContextMenu(table, Input::OpenContextMenu(table), item);
        });
    }
};

TEST_F(PayBillsWindow, ItsMenusMarkRevertAndOpenOtherWindows) {
    constexpr int16_t kEnterBill = 413, kOnlineBanking = 761, kRegister = 185, kMarkAll = 5031;
    Begin();
    ChooseFromContextMenu(kMarkAll);
    user.Expect("Ending Balance", "-1,740.00");
    ChooseFromContextMenu(kMarkAll);
    user.Expect("Ending Balance", "0.00");
    Tick("B1");
    user.Click("Revert");
    user.Expect("Ending Balance", "0.00");
    ChooseFromContextMenu(kOnlineBanking);
    Refused("no bank can be reached");
    ChooseFromContextMenu(kRegister);
    Refused("no account registers");
    ChooseFromContextMenu(kEnterBill);
    user.Expect("Amount due", "");
}

TEST_F(PayBillsWindow, ItAsksBeforeItsTicksAreLost) {
    Begin();
    Tick("B1");
    user.Close();
    user.Answer("Cancel");
    user.Expect("Ending Balance", "-250.00");
    user.Close();
    user.Answer("No");
    EXPECT_FALSE(CPayBillsForm::IsPayBillsFormOpen());
    EXPECT_TRUE(Payments().empty());
}

TEST_F(PayBillsWindow, ACommandOpensItOnTheBillsThatItNamesAndAnotherLeavesItSo) {
    const std::string named = std::to_string(birch) + ",x7,," + std::to_string(cedar) + ",4294967296";
    ScriptThread::Step([&] { ExecuteCommand(("kxw:paybills?RecordNums=" + named).c_str()); });
    user.Type("Account", "Checking");
    user.Expect("Ending Balance", "-340.00");
    ScriptThread::Step([&] { ExecuteCommand("kxw:paybills?SortBy=3&ShowAllBills=false"); });
    user.Expect("Ending Balance", "-340.00");
}

TEST_F(PayBillsWindow, EachColumnSortsTheBills) {
    Begin();
    TakeDiscountAndCredit();
    user.Cell(RowOf("B1"), "Amt. To Pay", "2000");
    const std::pair<const char*, const char*> lastOf[] = {{"Disc. Date", "A1"},   {"Vendor", "C1"},
                                                          {"Amt. Due", "A1"},     {"Disc. Used", "A1"},
                                                          {"Credits Used", "A1"}, {"Amt. To Pay", "B1"}};
    for (const auto& [column, last] : lastOf) {
        user.Sort(column);
        user.ExpectCell(4, "Ref. No.", last);
        user.Sort(column);
        user.ExpectCell(1, "Ref. No.", last);
    }
}

TEST_F(PayBillsWindow, ACreditOfTheSameAmountBelongsToTheBillAndClearingGivesItBack) {
    PrefGetPrefHandle()->SetAutoCreditsInPayBills(true);
    Enter("Cedar", "-200", "C2");
    Enter("Cedar", "-90", "C3");
    Begin();
    Tick("C1");
    Refused("nothing");
    user.Expect("Total Credits Available", "200.00");
    user.Click("Clear Selections");
    user.Answer("Cancel");
    user.ExpectCell(RowOf("C1"), "Credits Used", "90.00");
    user.Click("Clear Selections");
    user.Answer("OK");
    user.ExpectCell(RowOf("C1"), "Pay", "No");
    user.Expect("Total Credits Available", "290.00");
}

TEST_F(PayBillsWindow, ADiscountNeedsThePermissionToChangePayments) {
    Settings("[ApplyDiscountsAndCredits]\nPermissionBlockerEnabled=true\n");
    const WithheldRight changing(kBillPayments, kActionChange);
    Begin();
    Tick("A1");
    user.Click("Set Discount");
    user.Type("Discount Account", "Discounts");
    user.Click("Done");
    Refused("don't have the permission");
    user.Click("Cancel");
    user.ExpectCell(RowOf("A1"), "Disc. Used", "0.00");
}

TEST_F(PayBillsWindow, ItShowsWhatOthersEnterAndChange) {
    Begin();
    Enter("Ash", "75", "A9");
    user.ExpectCell(RowOf("A9"), "Amt. Due", "75.00");
    Change(credit, TVIEW_BILLREFUND, [](CTransaction& stored) {
        stored.GetAccntOnlyTarget(0)->SetAmount(String2Bal("-30"));
        stored.SetAmount(String2Bal("30"));
    });
    Tick("A9");
    user.Expect("Total Credits Available", "30.00");
    user.Click("Set Credits");
    user.ExpectCell(1, "Amt. To Use", "30.00");
    Enter("Ash", "-20", "A10");
    user.ExpectCell(2, "Credit Balance", "20.00");
    user.ExpectCell(1, "Amt. To Use", "30.00");
    user.Click("Done");
    user.ExpectCell(RowOf("A9"), "Amt. To Pay", "45.00");
}

}  // namespace
