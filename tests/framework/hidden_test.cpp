// Windows that their forms keep, hidden, when they are closed: they are there again at once, and empty.

#include <fstream>

#include "host/books/postingkernel/mastertype.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/transactionform.h"
#include "tests/support/billtest.h"
#include "tests/support/plaintransfer.h"

namespace {

// Opens, closes and reopens bills and checks that one hidden window serves them all without
// carrying anything over. Bills are recorded past the window by StoreBill, and OpenBill returns
// the window handle, by which the tests recognise the same window. IsKept asks the bar of open
// windows whether a handle is hidden there. Some tests also check what a hidden window must let go
// of: the record it showed, its place in front, and the company.
struct HiddenTest : BillTest {
    uint32_t StoreBill(const char* amount) {
        TransTag trans;
        Fill(trans, payables, rent, amount);
        trans.GetMaster()->SetView(TVIEW_BILL);
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
    HWND OpenBill(uint32_t recNum) {
        CTransactionForm* form = Open(TVIEW_BILL, recNum);
        return form ? form->GetWindow() : nullptr;
    }
    static bool IsKept(HWND window) {
        return UIGetMainFrame()->GetBarWithID(kOpenWindowsBar)->PerfIsTabrixHidden(window);
    }
    static void Run(const char* command) {
        ScriptThread::Step([command] { ExecuteCommandInCurrentContext(command); });
    }
};

TEST_F(HiddenTest, TheSameWindowComesBackForTheNextTransaction) {
    uint32_t first = StoreBill("10.00"), second = StoreBill("20.00");
    HWND window = OpenBill(first);
    user.Close();
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_TRUE(IsKept(window));
    // A kept window still exists, but the list of open windows must not count it.
    EXPECT_EQ(GetOpenWindowList()->GetNumItems(), 0);

    // The number 0 asks for a new bill. It comes between two stored ones, so the empty amount
    // shows that nothing of the second bill is left over.
    for (auto [recNum, amount] : {std::pair(second, "20.00"), {0u, ""}, {first, "10.00"}}) {
        EXPECT_EQ(OpenBill(recNum), window);
        EXPECT_EQ(user.Field("Amount Due"), amount);
        EXPECT_EQ(GetOpenWindowList()->GetNumItems(), 1);
        user.Close();
    }
}

TEST_F(HiddenTest, WhatWasNotSavedIsGone) {
    uint32_t stored = StoreBill("10.00");
    // Both a stored bill and a new one are changed and given up, as either could leave its 99.00
    // behind.
    for (uint32_t recNum : {stored, 0u}) {
        OpenBill(recNum);
        user.Cell(1, "Amount", "99.00");
        user.Close();
        user.Answer("No");
        OpenBill(0);
        EXPECT_EQ(Lines(*FrontForm()->GetTransaction()), "") << recNum;
        EXPECT_EQ(user.Field("Amount Due"), "") << recNum;
        user.Close();
        EXPECT_EQ(user.Message(), "") << "nothing was entered";
    }
    EXPECT_EQ(Balances(), "Accounts Payable -10.00, Rent 10.00");
}

TEST_F(HiddenTest, OthersMayEditWhatItShowed) {
    uint32_t recNum = StoreBill("10.00");
    OtherProgram other(PathOf("books.brn"));
    OpenBill(recNum);
    user.Type("Memo", "for May");
    // While the user has an unsaved memo, the other program's change must fail. Once the window is
    // closed it must succeed, so a hidden window may not hold on to its record.
    EXPECT_EQ(other.Ask("change " + std::to_string(recNum) + " 12.00"), "failed");
    user.Close();
    user.Answer("No");
    EXPECT_EQ(other.Ask("change " + std::to_string(recNum) + " 12.00"), "done");
    OpenBill(recNum);
    // The amount is read anew; a window that only reappeared would still show 10.00.
    EXPECT_EQ(user.Field("Amount Due"), "12.00");
}

TEST_F(HiddenTest, TheWindowBehindComesToTheFrontAsLarge) {
    Run("kxw:name_list");
    HWND names = WMFrontWindow();
    Run("kxw:class_list");
    // The class list was opened last but is hidden, so the next visible window behind the bill is
    // the list of names. That one must come forward, and maximised as the bill was.
    ScriptThread::Step([classes = WMFrontWindow()] { ShowWindow(classes, kShowHide); });
    HWND bill = OpenBill(0);
    ScriptThread::Step([bill] { ShowWindow(bill, kShowMaximise); });
    user.Close();
    EXPECT_EQ(WMFrontWindow(), names);
    EXPECT_EQ(GetShowState(names), kShowMaximise);
    OpenBill(0);
    // The bill's size has passed to the list, so the bill itself comes back without it.
    EXPECT_NE(GetShowState(bill), kShowMaximise);

    // One that is closed from elsewhere takes nobody's place away.
    ScriptThread::Step([names] { ChooseWindow(names); });
    ScriptThread::Step([bill] { SendMessageA(bill, kWmClose, 0, 0); });
    EXPECT_TRUE(IsKept(bill));
    EXPECT_EQ(WMFrontWindow(), names);
}

TEST_F(HiddenTest, NoneStaysWhenTheCompanyCloses) {
    OpenBill(0);
    user.Close();
    // Hidden windows do count among the form windows, which is how the tests tell a kept one from
    // one that is gone.
    EXPECT_EQ(OpenFormWindows().size(), 1u);
    ScriptThread::Step([] { EXPECT_TRUE(CloseCompany()); });
    EXPECT_EQ(OpenFormWindows().size(), 0u);
    EXPECT_EQ(OpenCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
    OpenBill(0);
    user.Close();
    EXPECT_EQ(OpenFormWindows().size(), 1u) << "kept again";
}

TEST_F(HiddenTest, WhoWantsNoneHasNone) {
    // The stream is a temporary and closes at the end of this statement, so the setting is on disk
    // before the bill opens.
    std::ofstream(UserSettingsFolder() + "brennick.ini") << "[PERF]\nTABRIXCACHINGOFF=1\n";
    OpenBill(0);
    user.Close();
    EXPECT_EQ(OpenFormWindows().size(), 0u);
}

}  // namespace
