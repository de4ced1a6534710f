/*
 * Prepares a company with an account where payments wait, and posts money to it without going
 * through the windows. SetUp starts the application before the base makes the company; TearDown
 * puts the windows away first and ends the application last, and this order has to be kept. Tests
 * then work the windows through user and compare what is told, shown and posted.
 */
#pragma once
// A new company in which payments wait for the bank, and a user at its windows.

#include "host/books/catalogmodel/paymeth.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "src/banking/paymentstodeposit.h"
#include "src/edit/edittrans.h"
#include "tests/open/debts.h"
#include "tests/support/putaway.h"

using testing::HasSubstr;
using testing::Not;
using namespace KxEnumerations;

struct BankTest : DebtsTest {
    User user;
    CAccnt waiting, sales, fees;

    void SetUp() override {
        StartApplication();
        DebtsTest::SetUp();
        waiting.FindSpecial(kSpecialUndepositedFunds, kMakeMissing);
        sales = MakeAccnt("Honey", kAccntIncome);
        fees = MakeAccnt("Fees", kAccntExpense);
        AccountPrefs().SetDefaultDepositAccnt(checking);
        // The choice of payments is kept outside the fixture and would otherwise carry over from
        // the test before.
        PaymentsToDeposit() = {};
    }
    void TearDown() override {
        PutAllAway();
        DebtsTest::TearDown();
        ScriptThread::Step([] { EndApplication(); });
    }

    // Money for honey on that account; negative: spent on fees.
    TransTag& Move(const CAccnt& account, const char* amount, int day = 1, const char* method = "",
                   const char* number = "") {
        // Money for the waiting account comes as a cash sale, for other accounts as a transfer.
        TransTag& trans =
            Draft(account == waiting ? TVIEW_CASHSALE : TVIEW_TRANSFER, account, ann, amount, day);
        trans.GetTarget(0)->SetPayMeth(CPayMeth(GetPayMethListPtr()->FindByName(method)));
        trans.GetTarget(0)->SetDocument(number);
        trans.GetMaster()->SetRefDoc(number);
        // Fees are used for a negative amount on other accounts alone: Receive("-30.00", "Visa")
        // goes to honey like a positive one.
        trans.GetTarget(1)->SetAccnt(*amount == '-' && !(account == waiting) ? fees : sales);
        ScriptThread::Step([&] { EXPECT_TRUE(trans.Record(nullptr)); });
        return trans;
    }
    TransTag& Receive(const char* amount, const char* method, const char* number = "") {
        return Move(waiting, amount, 1, method, number);
    }
    // The record number as text, as commands and the other program expect it.
    static std::string NumberOf(const TransTag& trans) {
        return std::to_string(trans.GetMaster()->GetRecNum());
    }
    static void Reopen(uint32_t recNum, TViewType view) {
        ScriptThread::Step([=] { EditTrans(recNum, 0, view); });
    }
    static std::string Label(int16_t id) { return FormWinGetObjHandle(FrontFormWindow(), id)->title.c_str(); }

    static void Run(const std::string& command) {
        ScriptThread::Step([&command] { ExecuteCommand(command.c_str()); });
    }
    // Expects a message containing the text, then presses the button named, so it must follow the
    // step that raises the message.
    void Told(const char* text, const char* answer = "OK") {
        user.ExpectMessage(text);
        user.Answer(answer);
    }
};
