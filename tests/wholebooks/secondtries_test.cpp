// One firm whose clerk is refused something at nearly every step, and goes on working. What a window keeps of
// a refused or an earlier attempt shows one step later: in what it stores, prints or sends then.

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/services/mailclientlink/outbox.h"
#include "tests/payments/charging.h"
#include "tests/payroll/wages.h"
#include "tests/support/billtest.h"
#include "tests/support/bookrules.h"
#include "tests/support/printedtext.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

struct SecondTries : BillTest {
    // Checks a part of the message only, then answers it, so that the next step finds the window
    // free.
    void Told(const char* what, const char* answer = "OK") {
        EXPECT_THAT(user.Message(), HasSubstr(what));
        user.Answer(answer);
    }
    // The disk takes all of it but the end, and does the next time.
    void RefusedOnce(const char* button) {
        // The trigger lets the save run until it updates the log, and then breaks it off. Whatever
        // was written before must be undone with it, while the window keeps its own memory of the
        // attempt.
        ScriptThread::Step([] {
            Sql("CREATE TRIGGER full BEFORE UPDATE ON company_log BEGIN SELECT raise(ABORT, 'full'); END")
                .Run();
        });
        user.Click(button);
        Told("saved");
        // Without this the second try would be refused as well.
        ScriptThread::Step([] { Sql("DROP TRIGGER full").Run(); });
    }

    void ChangePrices();
    void BuildTwice();
    void PayBills();
    void PayWages();
    void GiveBack();
    void SendStatements();
};

void SecondTries::ChangePrices() {
    const auto prices = [] {  // as they are stored; the window also has them in memory
        std::vector<int64_t> stored;
        for (Sql row("SELECT price FROM item WHERE type = 1 ORDER BY id"); row.Next();)
            stored.push_back(row.Int(0));
        return stored;
    };
    std::vector<int64_t> wanted = prices();
    // Empty lists would be equal at the end and prove nothing.
    EXPECT_GT(wanted.size(), 1u);
    // The prices wanted are reckoned before the window opens, each higher by one. A price of 10.00
    // must end at 11.00: at 10.00 the second try stored nothing, and at 12.00 it added the amount
    // again.
    for (int64_t& price : wanted) price += BalType_ONE_QUANTITY.Figure();
    user.Open("Change Item Prices");
    user.Type("Item Type", "Inventory Part");
    user.Click("Mark All");
    user.Type("Adjust price of marked items by (amount or %)", "1");
    user.Click("Adjust");
    RefusedOnce("OK");
    // The second try comes without another Adjust, so it has to store what the window still holds.
    user.Click("OK");
    EXPECT_EQ(prices(), wanted);
}

// Each rig takes a lamp at 12.50, and has a number.
void SecondTries::BuildTwice() {
    ScriptThread::Step([this] {
        UseSerialNumbers();
        NumberPrefs().SetSerialNumberAssembly(true);
        NumberPrefs().SetSerialNumberBlankWarn(true);
        CItem rig;
        rig.SetName("Rig");
        rig.SetType(KxEnumerations::kItemAssembly);
        rig.SetInvAccnt(stock);
        rig.SetCogsAccnt(goodsSold);
        rig.SetHasSerialOrLotNumbers(true);
        EXPECT_TRUE(rig.Save() && rig.SetMembers({{lamp.GetRecNum(), String2Qnty("1")}}));
    });
    Open(TVIEW_BILL);
    user.Type("Vendor", "Ashford Timber");
    user.Click("Items");
    user.Cell(1, "Item", "Lamp");
    // Four lamps at 12.50 bring 50.00 into the stock. Two of them go into the rigs, which takes
    // nothing out of it, so 50.00 must still be there at the end.
    user.Cell(1, "Qty", "4");
    user.Click("Save & Close");
    Open(TVIEW_BUILDASSEMBLY);
    // Both rigs are built in one window. In each round the first click is refused for want of a
    // number, so the second round shows that neither R1 nor the answered warning has stayed
    // behind.
    for (const char* number : {"R1", "R2"}) {
        user.Type("Assembly Item", "Rig");
        user.Type("Quantity to Build", "1");
        user.Click("Build & New");
        Told("don't match the quantity of:\nRig");
        user.Type("Serial Number", number);
        user.Click("Build & New");
    }
    user.Close();
}

// 100.00 are settled by a credit, and no check of 0.00 is written; the next one is for two bills.
void SecondTries::PayBills() {
    ScriptThread::Step([] {
        PurchasePrefs().SetBillCheckToPrint(true);
        Owe("Birch", "100", "B1");
        Owe("Birch", "40", "B2");
        Owe("Birch", "30", "B3");
    });
    // The credit is as large as the first bill, so that bill can be settled without any money.
    Open(TVIEW_BILLREFUND);
    user.Type("Vendor", "Birch");
    user.Click("Expenses");
    user.Cell(1, "Account", "Rent");
    user.Cell(1, "Amount", "100");
    user.Click("Save & Close");
    user.Open("Pay Bills");
    user.Type("Filter By", "Birch");
    user.Cell(1, "Pay", "Yes");
    user.Click("Set Credits");
    user.Click("Done");
    user.Click("Pay Selected Bills");
    // 100.00 less the credit of 100.00 leaves nothing to pay.
    user.Expect("Total", "0.00");
    user.Click("Pay More Bills");
    user.Type("Filter By", "Birch");
    user.Click("Select All Bills");
    RefusedOnce("Pay Selected Bills");
    // The refusal comes in two messages: that of the save, answered in RefusedOnce, and this one.
    Told("no bill was paid");
    user.Click("Pay Selected Bills");
    user.Click("Done");
    user.Open("select_checks_toprint");
    EXPECT_THAT(user.Window(), Not(HasSubstr("0.00 | \n  2:")));
    user.Type("First Check Number", "7");
    user.Click("OK");
    user.Click("OK");
    // One check for both bills: 40.00 and 30.00 make 70.00. A bill left out or taken twice by the
    // second try would change the amount.
    EXPECT_THAT(
        PrintedText(PdfOutput::GetLastFile()),
        ContainsRegex("B2 +40.00 +40.00 +40.00\n.*B3 +30.00 +30.00 +30.00\n+ *Check Amount +\\$70.00"));
}

void SecondTries::PayWages() {
    ScriptThread::Step([] {
        SetUpPayroll();
        PayAda();
    });
    // The agency takes electronic payments, but answers each with a refusal.
    Settings("[EFileAndPay]\nAgencies=Revenue\n[EPay Revenue]\nAnswer=The account is closed.\n");
    user.Open("Pay Liabilities");
    user.Click("Check");
    // The same liability is refused twice, first by the disk as a check and then by the agency as
    // an e-payment.
    RefusedOnce("Save & Next");
    user.Click("E-payment");
    user.Click("E-pay");
    Told("closed");
    // The window must still be at Revenue, as nothing has been paid yet. Only the save that
    // succeeds moves it on to Trust.
    user.Expect("Pay to the Order of", "Revenue");
    user.Click("Check");
    user.Click("Save & Next");
    user.Expect("Pay to the Order of", "Trust");
    user.Click("Save & Close");
    user.Click("Close");

    // One with a slip in it is voided, and no model for the next.
    user.Open("paycheck");
    user.Type("Pay to the Order of", "Ada");
    user.Type("Date", DateToString(DateAdd(GetSystemDate(), 7)).c_str());
    user.Click("Paycheck Detail");
    // A wrong amount on purpose. The next paycheck for Ada must come to 2,400.00 net, and not take
    // over the 9,999 of the voided one.
    user.Cell(1, "Amount", "9999");
    user.Click("OK");
    user.Click("Save");
    user.Click("Void Paycheck");
    user.Click("Save & New");
    user.Answer("Yes");
    user.Type("Pay to the Order of", "Ada");
    user.Click("Paycheck Detail");
    user.Expect("Net Pay", "2,400.00");
    user.Click("Cancel");
    // The second paycheck was only looked at. It is dropped here, so that it doesn't reach the
    // balances at the end.
    user.Click("Revert");
    user.Close();
}

// In cash it is refused; the check that is given in its place is printed.
void SecondTries::GiveBack() {
    Open(TVIEW_CREDMEMO);
    user.Type("Customer:Job", "Miller");
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, "Amount", "20");
    user.Click("Save");
    user.Click("Give a refund");
    user.Click("OK");
    user.Type("Issue this refund via", "Cash");
    RefusedOnce("OK");
    user.Type("Issue this refund via", "Check");
    // The choice of cash must leave nothing behind: once it is a check, it has to be marked for
    // printing again, or it would be missing from the list below.
    user.Expect("To be printed", "Yes");
    user.Click("OK");
    user.Click("Save & Close");
    user.Open("select_checks_toprint");
    EXPECT_THAT(user.Window(), HasSubstr("Miller | 20.00"));
    // The list was only to be looked at, so the check remains unprinted.
    user.Click("Cancel");
}

void SecondTries::SendStatements() {
    ScriptThread::Step([this] {
        PrefGetPrefHandle()->SetCompanyEmail("office@example.com");
        miller.SetEmail("miller@example.com");
        EXPECT_TRUE(miller.Save());
        Charge("Miller", "100");
    });
    // This window stays open while the payment is taken, and then sends a second time.
    user.Open("Create Statements");
    user.Click("E-mail");
    user.Click("Send");
    Told("out box");
    user.Open("Receive Payments");
    user.Type("Received from", "Miller");
    user.Type("Date", DateToString(GetSystemDate()).c_str());
    user.Type("Payment amount", "30");
    user.Click("Save & Close");
    user.Click("E-mail");
    user.Click("Send");
    ASSERT_EQ(OutBox::List().size(), 2u);  // by name: the one with a number is the second
    // Only a statement reckoned anew at the second click has the payment in it: 100.00 less 30.00
    // leaves 70.00.
    EXPECT_THAT(MailedText(OutBox::List().front()), ContainsRegex("Payment +-30.00 +70.00"));
}

TEST_F(SecondTries, OfAWholeWeekLeaveTheBooksThatWereMeant) {
    // All steps work in the same company, one after the other, so what one of them leaves behind
    // is met by the next.
    ChangePrices();
    BuildTwice();
    PayBills();
    PayWages();
    GiveBack();
    SendStatements();
    // Checking is the 70.00 for Birch, the 20.00 for Miller and 3,230.00 of wages, 3,320.00 in
    // all. Receivable is 100.00 less 30.00, sales are 100.00 less the 20.00 given back, and
    // payable is the bill for the lamps alone. Supplies are the three bills of Birch, 170.00. The
    // voided paycheck adds nothing.
    EXPECT_EQ(Balances(),
              "Checking -3,320.00, Accounts Receivable 70.00, Stock 50.00, Undeposited Funds 30.00, Accounts "
              "Payable "
              "-50.00, Sales -80.00, Payroll Expenses 3,230.00, Rent -100.00, Supplies 170.00");
    Audit("the week");
}

}  // namespace
