// Commands of transaction windows: what runs for the window in front, with what its transaction says.

#include "host/books/settingsstore/prefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/windowservices.h"
#include "src/purchases/purchaseobjects.h"
#include "src/styleforms/cstyleform.h"
#include "tests/framework/bareform.h"
#include "tests/support/plaintransfer.h"

namespace {

// Commands run here as they would for the window in front. Add puts a command into that window's
// own map, Run executes one in the current context on the script thread and returns its answer,
// and StoreBill leaves a saved bill in front.
struct CommandsTest : BillTest {
    template <class Command, class... Arguments>
    static void Add(Arguments... arguments) {
        GetWindowCommandMap(FrontFormWindow()->handle)->Add(new Command(arguments...));
    }
    static int32_t Run(const CCommandAndArgs& command) {
        return ScriptThread::StepFor([&] { return ExecuteCommandInCurrentContext(command); });
    }
    uint32_t StoreBill(const char* number, const char* amount) {
        Open();
        user.Type("Vendor", "Ashford Timber");
        user.Type("Ref. No.", number);
        user.Click("Expenses");
        user.Cell(1, "Account", "Rent");
        user.Cell(1, "Amount", amount);
        user.Click("Save");
        return FrontForm()->GetTransaction()->GetRecNum();
    }
};

// --- Finding transactions ---

TEST_F(CommandsTest, FindLooksForTheWindowsOwnKind) {
    // The transfer has the same amount as the first bill, so a search for 40 has to leave it out
    // by its kind until "All kinds" lets it in as the second row.
    TransTag transfer;
    Fill(transfer, checking, savings, "40.00");
    ASSERT_NE(transfer.Record(nullptr), 0);
    StoreBill("A-17", "40.00");
    StoreBill("A-18", "50.00");
    Run("kxw:find");
    user.Expect("Kind", "Bill");
    // The bill stored last stands first.
    user.ExpectCell(1, "Number", "A-18");
    user.Type("Amount", "40");
    user.ExpectCell(1, "Number", "A-17");
    user.Type("Kind", "All kinds");
    user.ExpectCell(2, "Kind", "Transfer");

    user.Type("Amount", "");
    // The beginning of a number is enough: "A-1" fits both A-17 and A-18, so there is a second
    // row.
    user.Type("Number", "A-1");
    user.ExpectCell(2, "Name", "Ashford Timber");
    user.Type("Number", "A-17");
    user.ExpectCell(1, "Amount", "40.00");
    user.Click("Open");
    user.Expect("Ref. No.", "A-17");

    Run("kxw:find");
    // Number is emptied so that the amount alone decides; 50 fits A-18 only. Enter then opens the
    // row, as the Open button did before.
    user.Type("Number", "");
    user.Type("Amount", "50");  // and goes on into the table
    user.Press(kKeyEnter);
    user.Expect("Ref. No.", "A-18");
}

// --- The program's own commands, for this transaction ---

struct Heard {
    // The command takes a plain function, which cannot hold a test's variables, so the text it
    // heard is kept in a static member. It stays until the next call overwrites it.
    static inline std::string arguments;
    static int32_t Run(const CArguments& heard, const KXCommandMap*) {
        arguments = heard.GetText().c_str();
        return 7;
    }
};

TEST_F(CommandsTest, TheProgramHearsOfTheAccountAndTheName) {
    // The program's command and the window's share one name. The window's is met first, rewrites
    // the arguments from its transaction and passes them on, so Heard shows what it made of them.
    KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), "listen", &Heard::Run));
    CTransactionForm* form = Open();
    const std::string account = std::to_string(payables.GetRecNum()),
                      name = std::to_string(timber.GetRecNum());
    Add<CTransactionFormEditAccount>("kxw:listen");
    Run("kxw:listen?RecordNumber=3");
    EXPECT_EQ(Heard::arguments, "RecordNumber=" + account);
    // With no account on the transaction there is nothing to put in, so the caller's 3 goes
    // through unchanged, and so does the listener's answer 7.
    ScriptThread::Step([form] { form->GetTransaction()->SetAccount(CAccnt()); });
    EXPECT_EQ(Run("kxw:listen?RecordNumber=3"), 7);
    EXPECT_EQ(Heard::arguments, "RecordNumber=3") << "as it came";

    // Takes the place of the account command for the same name in this window. Without a vendor it
    // sends New=True alone; once a vendor is typed, the record number of the name follows.
    Add<DoCommandForContextName>("kxw:listen", form);
    Run("kxw:listen");
    EXPECT_EQ(Heard::arguments, "New=True");
    user.Type("Vendor", "Ashford Timber");
    Run("kxw:listen");
    EXPECT_EQ(Heard::arguments, "New=True&Name=" + name);
}

TEST_F(CommandsTest, TheJournalIsOfWhatIsRecorded) {
    Open();
    Run("kxw:rpt_trans_journal");
    user.ExpectMessage("Record this transaction first");
    user.Answer("OK");
    StoreBill("A-17", "40.00");
    Run("kxw:rpt_trans_journal");
    // The bill of 40.00 is posted once to the expense and once against it, so both columns add up
    // to 40.00.
    EXPECT_THAT(user.Window(), testing::HasSubstr("Total | 40.00 | 40.00"));
}

// --- Saving ---

TEST_F(CommandsTest, WhatCouldNotBeSavedStaysInTheWindow) {
    uint32_t recNum = StoreBill("A-17", "40.00");
    user.Close();
    auto* form = BareForm<>::Open(TVIEW_BILL, recNum);
    // The bare window has no fields to type into, so the changes go straight to the transaction,
    // after OnIsEditable as with a typed change. The save stops at its question, which is answered
    // outside the lambda.
    auto saveWith = [&](const char* memo, const CName& vendor) {
        ScriptThread::Step([&] {
            form->OnIsEditable();
            form->GetTransaction()->SetMemo(memo);
            form->GetTransaction()->SetName(vendor);
            FormCommands::SaveAndStay(*form);
        });
    };
    saveWith("for May", timber);
    user.Answer("Yes");
    // The first save went well, so "for May" is what is stored. This one fails for want of a
    // vendor, and the memo must still be "for June" and not fall back to the stored text.
    saveWith("for June", CName());
    user.Answer("Yes");
    user.ExpectMessage("needs a vendor");
    user.Answer("OK");
    EXPECT_EQ(form->GetTransaction()->GetMemo(), "for June");
}

// --- The strip has the keyboard ---

TEST_F(CommandsTest, ATextBoxOfTheStripTakesTheFocusFromTheFields) {
    FormWinTag* window = Open()->GetHFormWin();
    user.Type("Memo", "for May");
    // Puts the cursor into a field first; otherwise the 0 below would prove nothing about the
    // field losing it.
    ScriptThread::Step([window] { FormWinSelectObj(window, PurchaseObject::kMemo, 2); });
    Run("kxw:txn_form_editing_txn_ribbon_text_box?GotFocus=1");
    EXPECT_EQ(FormWinGetCurObj(window), 0);
    // The keyboard now belongs to the strip's container, while the form has no current field.
    // GotFocus=0 undoes the first of these.
    EXPECT_EQ(window->manager->focusObject, FrontForm()->GetRibbonWPFContainerID());
    Run("kxw:txn_form_editing_txn_ribbon_text_box?GotFocus=0");
    EXPECT_EQ(window->manager->focusObject, 0);
}

// --- From outside ---

TEST_F(CommandsTest, AnOpenWindowOfAKindIsBroughtToTheFront) {
    EXPECT_EQ(TxnUtilBringTabrixToTop(TVIEW_BILL), 0);
    CTransactionForm* form = Open();
    // Another window goes on top, so that the bill's window really has to be brought forward.
    Run("kxw:name_list");
    ScriptThread::Step([] { EXPECT_EQ(TxnUtilBringTabrixToTop(TVIEW_BILL), 1); });
    EXPECT_EQ(FrontFormWindow(), form->GetHFormWin());
}

TEST_F(CommandsTest, CardsPayInDollarsOnly) {
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    miller.SetCurrency(euro);
    ASSERT_TRUE(miller.Save());
    CTransaction* sale = Open(TVIEW_CASHSALE)->GetTransaction();
    ScriptThread::Step([&] { sale->SetName(miller); });
    // Neither 0 nor 1, so the checks show that the function has written its answer.
    uint8_t mayGoOn = 9;
    auto ask = [&] {
        // When the message appears, the function is still waiting behind it and mayGoOn is not yet
        // set. Hence ask returns only the text, and the refusal is read after "OK".
        ScriptThread::Step([&] { mayGoOn = ProcessCCPaymentForNONUSDCurrency(sale); });
        return user.Message();
    };
    EXPECT_EQ(ask(), "") << "one currency only";
    EXPECT_EQ(mayGoOn, 1);
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    EXPECT_NE(ask().find("foreign currency"), std::string::npos);
    user.Answer("OK");
    EXPECT_EQ(mayGoOn, 0);
}

}  // namespace
