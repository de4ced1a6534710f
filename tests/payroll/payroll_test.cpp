// Paychecks, and paying the agencies. The main road is walked in examples/payroll.play.

#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/payrolldue.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "tests/payroll/payrolltest.h"
#include "tests/support/printedtext.h"

namespace {

// Changes, voids, prints and pays out paychecks through their windows, then compares what is due
// per payroll item with the account balances. The fixture stores one paycheck before each test, so
// Income Tax starts at 450, Employer Tax at 230 and Pension at 150. Pay Liabilities offers Revenue
// first, with both taxes, then Trust with the pension. The settings given to Switch decide what
// the payroll service holds and how an agency answers, and StartPlaying runs a second program on
// the same company. This text ends inside the Revenue section, so a rule appended to it belongs to
// that agency.
constexpr const char* kRevenueTakesEPay = "[EFileAndPay]\nAgencies=Revenue\n[EPay Revenue]\n";

struct Payroll : PayrollTest {
    uint32_t paycheck = 0;

    void SetUp() override {
        PayrollTest::SetUp();
        // Has to follow the base set-up, as the paycheck is posted to its company. Earnings of
        // 3,000 less 450 tax and 150 pension leave a net of 2,400; the 230 is the employer's own
        // cost.
        paycheck = Pay();
    }
    static uint32_t Pay(DateType32 date = GetSystemDate()) {
        return ScriptThread::StepFor([date] { return PayAda(date); });
    }
    static void Show(uint32_t recNum) {
        ScriptThread::Step([recNum] { EditTrans(recNum, 0, TVIEW_ANY); });
    }
    static uint32_t LastPayment() {
        // max over no rows still gives one row, holding NULL, so Next alone doesn't tell whether
        // there is a payment. Callers take 0 as none.
        Sql row("SELECT max(id) FROM master WHERE view = ?");
        return row.With(TVIEW_LIABCHECK).Next() ? uint32_t(row.Int(0)) : 0;
    }
    static std::string Due(const char* item) {
        // Counts up to today; a paycheck dated later isn't in it.
        return Money2Str(GetPayrollDue(PayItemNamed(item), GetSystemDate())).c_str();
    }
    static bool CanUse(int16_t object) {
        // A hidden object may still be enabled, so both are asked.
        return FormWinObjIsVisible(FrontFormWindow(), object) &&
               FormWinObjIsEnabled(FrontFormWindow(), object);
    }
    void SaveChanged() {
        user.Click("Save & Close");
        user.Answer("Yes");
    }
    void PayRevenueAndLeave(const char* button) {
        user.Open("Pay Liabilities");
        user.Click(button);
        // A window of layout 930 may come up after the button. It goes first, so that the Close
        // below reaches the window behind it.
        if (FrontFormWindow()->layout == 930) user.Close();
        user.Click("Close");
    }
};

// --- Paychecks ---

TEST_F(Payroll, TheMenuComesAndGoesWithThePreference) {
    // Exactly one: a menu that was added twice fails as well.
    const auto hasMenu = [] { return std::ranges::count(GetMenuBar(), "Pa&yroll", &HostMenu::title) == 1; };
    EXPECT_TRUE(hasMenu());
    ScriptThread::Step([] { BankingPrefs().SetPayrollEnabled(false); });
    EXPECT_FALSE(hasMenu());
    // The command can still be given without its menu, so it has to refuse by itself.
    user.Open("paycheck");
    Refused("has no payroll");
}

TEST_F(Payroll, ChangingVoidingAndDeletingAPaycheckTakeBackWhatItPosted) {
    const uint32_t second = Pay();
    Show(paycheck);
    user.Click("Paycheck Detail");
    user.ExpectCell(4, "Amount", "230.00");
    user.Cell(2, "Amount", "500");
    // The detail works on a copy: Cancel throws the 500 away, and the net stays at 2,400.
    user.Click("Cancel");
    user.Expect("Amount", "2,400.00");
    ScriptThread::Step([] { Input::RunCommand(FrontFormWindow(), "paycheck_detail"); });
    user.Cell(2, "Amount", "500");
    // Amounts are rounded to the cent when entered. The line has no item yet, so OK must refuse it
    // and keep the window open.
    user.Cell(5, "Amount", "19.996");
    user.ExpectCell(5, "Amount", "20.00");
    user.Click("OK");
    Refused("no payroll item");
    user.Cell(5, "Payroll Item", "Salary");
    user.Click("OK");
    // 3,000 + 20 - 500 - 150 = 2,370.
    user.Expect("Amount", "2,370.00");
    SaveChanged();
    // 500 from the changed paycheck and 450 from the second. Checking has paid 2,370 and 2,400.
    EXPECT_EQ(Due("Income Tax"), "950.00");
    EXPECT_EQ(Balance("Checking"), "-4,770.00");

    Show(paycheck);
    user.Click("Void Paycheck");
    user.Expect("Earnings", "0.00");
    SaveChanged();
    EXPECT_EQ(Due("Income Tax"), "450.00");
    Show(second);
    user.Click("Delete Paycheck");
    user.Answer("Yes");
    for (const char* account : {"Checking", "Payroll Expenses", "Payroll Liabilities"})
        EXPECT_EQ(Balance(account), "0.00") << account;
    EXPECT_EQ(Due("Employer Tax"), "0.00");
}

TEST_F(Payroll, AnItemThatIsUsedKeepsItsKindAndItsLiabilityAccount) {
    CCPayItem pension = PayItemNamed("Pension");
    pension.SetLiabilityAccount(AccountNamed("Other", KxEnumerations::kAccntOtherCurrentLiability));
    // The paycheck of SetUp uses the item. Moving its account would part what was posted from what
    // is paid later. The agency may change, the kind may not.
    EXPECT_EQ(pension.CheckData(), kErrElementFixed);
    CCPayItem tax = PayItemNamed("Income Tax");
    tax.SetAgency(VendorNamed("State"));
    EXPECT_EQ(tax.CheckData(), kOk);
    tax.SetKind(PayItemKind::kDeduction);
    EXPECT_EQ(tax.CheckData(), kErrElementFixed);
}

TEST_F(Payroll, WhatElseStandsOnTheLiabilityAccountIsPaidOrOwedToo) {
    const auto pay = [](const char* agency, const char* amount) {
        ScriptThread::Step([=] {
            CGeneralJournal* entry = nullptr;
            CGeneralJournal::Create(new TXNConfirm, &entry);
            // The agency on the liability line is what ties the entry to a payroll item; the line
            // on Checking needs none. A negative amount turns both sides round, as for money given
            // back.
            entry->AddLine(AccountNamed("Payroll Liabilities"), String2Bal(amount), VendorNamed(agency));
            entry->AddLine(AccountNamed("Checking"), -String2Bal(amount));
            EXPECT_EQ(entry->SaveKeepEditing(true), kOk);
            // SaveKeepEditing leaves the entry open, so it has to be closed here.
            entry->Destroy();
        });
    };
    const auto dues = [] { return Due("Income Tax") + " " + Due("Employer Tax") + " " + Due("Pension"); };
    EXPECT_EQ(dues(), "450.00 230.00 150.00");
    pay("Trust", "100");
    // The 100 reduces the pension, the one item that Trust is paid for.
    EXPECT_EQ(dues(), "450.00 230.00 50.00");
    PayRevenueAndLeave("Save & Close");
    EXPECT_EQ(dues(), "0.00 0.00 50.00");
    Show(paycheck);
    user.Click("Paycheck Detail");
    user.Cell(2, "Amount", "400");
    user.Click("OK");
    SaveChanged();
    // Revenue has had 450 for a tax that is now 400, so the due falls below zero instead of
    // stopping there.
    EXPECT_EQ(dues(), "-50.00 0.00 50.00") << "to be taken off the next payment";
    pay("Revenue", "-50");
    EXPECT_EQ(dues(), "0.00 0.00 50.00") << "unless the agency gives it back";
    Pay();
    EXPECT_EQ(dues(), "450.00 230.00 200.00");
}

TEST_F(Payroll, ALineOfAPaycheckStaysWithItsItem) {
    const auto change = [&](const std::function<void(CPaycheck&)>& how) {
        ScriptThread::Step([&] {
            CPaycheck* check = nullptr;
            ASSERT_EQ(CPaycheck::Create(paycheck, new TXNConfirm, &check), kOk);
            // Takes the paycheck over before the next ASSERT, which may leave the lambda early.
            const OwnedTransaction owner(check);
            ASSERT_EQ(check->CheckEditable(nullptr), kOk);
            how(*check);
            EXPECT_EQ(check->SaveKeepEditing(true), kOk);
        });
    };
    const auto pension = [](CPaycheck& check) {
        // Targets count from 1. The search has no other end, so the paycheck must have a Pension
        // line.
        int32_t n = 1;
        while (!(check.GetTEditHandle()->t->GetTarget(n)->GetPayItem() == PayItemNamed("Pension"))) ++n;
        return check.GetTEditHandle()->t->GetTarget(n);
    };
    change([&](CPaycheck& check) { pension(check)->SetCleared(kCleared); });
    ScriptThread::Step([] {
        CCPayItem salary = PayItemNamed("Salary");
        ASSERT_TRUE(salary.AcquireWriteLock(nullptr));
        // Changed after the paycheck was posted: the old salary line has to stay on its former
        // account, while a line added later goes to the new one.
        salary.SetExpenseAccount(AccountNamed("Office Wages"));
        EXPECT_TRUE(salary.Save());
    });
    change([](CPaycheck& check) {
        PaycheckDetail detail = check.GetDetail();
        // Removing this line moves the later ones up by one. If lines were matched by position,
        // the pension would lose its cleared mark or hand it to another line.
        detail.lines.erase(detail.lines.begin() + 1);  // the income tax
        detail.lines.push_back({PayItemNamed("Salary"), String2Bal("10")});
        EXPECT_EQ(check.SetDetail(detail), kOk);
    });
    EXPECT_EQ(Balance("Office Wages"), "10.00") << "only what was added";
    change([&](CPaycheck& check) { EXPECT_EQ(pension(check)->GetCleared(), kCleared); });
}

TEST_F(Payroll, StubAndVoucherSayTheSame) {
    Switch("[MESSAGE_PrintPaycheck]\ntext=The agencies are waiting.\ncommand=kxw:pay_liabilities\n");
    Show(paycheck);
    ScriptThread::Step([] { ExecuteCommand("kxw:print_paystub"); });
    // Read at once, since the next print replaces the last file.
    const std::string stub = PrintedText(PdfOutput::GetLastFile());
    user.Close();
    user.Open("Print Paychecks");
    user.Type("First Check Number", "77");
    user.Type("4529", "Happy holidays");
    user.Click("OK");
    user.Click("OK");
    Refused("needs a pay stub");
    user.ExpectMessage("The agencies are waiting.");
    // The message carries a command, and this button runs it, which is why the payment window is
    // in front next.
    user.Answer("Tell Me More");
    user.Expect("103", "Payment 1 of 2");
    const std::string voucher = PrintedText(PdfOutput::GetLastFile());
    for (const char* text : {"Ada", "160:00", "3,000.00", "-450.00", "-150.00", "230.00", "2,400.00"}) {
        // Both prints are searched for the same texts, so a figure missing from one of them shows
        // up.
        EXPECT_THAT(stub, HasSubstr(text));
        EXPECT_THAT(voucher, HasSubstr(text));
    }
    EXPECT_THAT(voucher, HasSubstr("Happy holidays"));
    EXPECT_STREQ(TargType(paycheck, kFeatureLookOnly).GetDocument(), "77");
}

TEST_F(Payroll, WhatTheServiceHoldsStaysAsItIs) {
    // Switched on after SetUp, so the service holds the paychecks made from now on but not the
    // first one.
    Switch("[PayrollService]\nEnabled=1\nFiledThrough=1/31/2020\n");
    Show(Pay());
    user.Expect("449", "PAYROLL SERVICE");
    for (const auto& [field, text] : {std::pair("Date", "1/2/2031"), {"Address", "Elsewhere"}}) {
        const std::string before = user.Field(field);
        user.Type(field, text);
        Refused("payroll service holds");
        // A refused entry must also put the old text back into the field.
        EXPECT_EQ(user.Field(field), before);
    }
    Show(paycheck);
    // The service doesn't hold this paycheck, so its date can be typed. It falls before the end of
    // January 2020, through which the service has filed, and that is refused on saving.
    user.Type("Date", "1/15/2020");
    user.Click("Save & Close");
    Refused("has filed the paychecks");
    user.Click("Revert");
    user.Close();

    PayRevenueAndLeave("Save & Close");
    Show(LastPayment());
    user.Type("Amount", "1");
    Refused("payroll service holds");
    user.Cell(1, "Amount", "1");
    Refused("payroll service holds");
    // Two paychecks of 450 tax each.
    user.ExpectCell(1, "Amount", "900.00");
    user.Click("Expenses");
    user.Cell(1, "Account", "Payroll Expenses");
    user.Cell(1, "Amount", "5");
    // Recalculate brings the total in line with the added expense, so the refusal that follows
    // comes from the service and not from a difference.
    user.Click("Recalculate");
    SaveChanged();
    Refused("payroll service holds");
    // Twice 2,400 in wages and one payment of 900 + 460; the 5 was never stored.
    EXPECT_EQ(Balance("Checking"), "-6,160.00");
}

TEST_F(Payroll, ABatchLeavesTheNumberOfAPaycheckToTheServiceThatHoldsIt) {
    Switch("[PayrollService]\nEnabled=1\n");
    const uint32_t held = Pay();
    user.Open("Print Paychecks");
    user.Type("First Check Number", "77");
    user.Click("OK");
    user.Click("OK");
    EXPECT_STREQ(TargType(paycheck, kFeatureLookOnly).GetDocument(), "77");
    EXPECT_STREQ(TargType(held, kFeatureLookOnly).GetDocument(), "");
    // The batch also takes the held paycheck off the list to print, though it gives it no number.
    EXPECT_FALSE(TargType(held, kFeatureLookOnly).GetToBePrinted());
}

// --- Liability checks ---

TEST_F(Payroll, ACheckByHandFollowsItsLinesAndClearSplitsPutsItsAmountOnAnExpense) {
    user.Open("liability_check");
    user.Type("Pay to the Order of", "Revenue");
    user.Cell(1, "Payroll Item", "Income Tax");
    user.Cell(1, "Amount", "400");
    user.Expect("Amount", "400.00");
    // Typing over the total parts it from the lines, which still add up to 400. Saving is stopped
    // until Recalculate sets the total back to them.
    user.Type("Amount", "410");
    user.Click("Save");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    user.Click("Recalculate");
    user.Click("Save");
    EXPECT_EQ(Due("Income Tax"), "50.00");

    user.Click("Clear Splits");
    user.Answer("Yes");
    // The item lines are gone, and their 400 stands on a single expense line. Revert brings the
    // items back.
    user.ExpectCell(1, "Amount", "400.00");
    user.Click("Revert");
    user.ExpectCell(1, "Payroll Item", "Income Tax");
    user.Click("Void Liability Check");
    SaveChanged();
    EXPECT_EQ(Due("Income Tax"), "450.00");
}

TEST_F(Payroll, WhatATypedAmountLeavesIsOfferedAsAFee) {
    user.Open("liability_check");
    user.Type("Pay to the Order of", "Revenue");
    user.Cell(1, "Payroll Item", "Income Tax");
    user.Cell(1, "Amount", "400");
    user.Type("Amount", "410");
    user.Click("Expenses");
    // 410 less the 400 on the item line. The offer follows the total, so 412 makes it 12.
    user.ExpectCell(1, "Amount", "10.00");
    user.Cell(1, "Account", "Payroll Expenses");
    user.Type("Amount", "412");
    user.ExpectCell(1, "Amount", "12.00");
    user.Cell(2, "Account", "Payroll Expenses");
    // The first expense line already takes up the difference, so nothing is left to offer for a
    // second.
    user.ExpectCell(2, "Amount", "");
    user.Click("Save & Close");
    user.Answer("Yes");  // that line has no amount
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

TEST_F(Payroll, APlainCheckOnALiabilityAccountLeadsToPayLiabilities) {
    user.Open("check");
    user.Cell(1, "Account", "Payroll Liabilities");
    // The question comes as soon as the account is entered; this answer leaves the check for the
    // window that knows the agencies.
    user.Answer("Pay Liabilities");
    user.Expect("103", "Payment 1 of 2");
}

// --- Pay Liabilities ---

TEST_F(Payroll, ARefusedSaveStaysOnItsAgencyAndLaterPaychecksWait) {
    Pay(DateAdd(GetSystemDate(), 1));
    user.Open("check");  // which it must not take the place of
    user.Open("Pay Liabilities");
    // With today's date, tomorrow's paycheck isn't in the sum yet: 450 + 230 = 680. Nine days
    // later both paychecks count, which makes 1,360.
    user.Type("Date", DateToString(GetSystemDate()).c_str());
    user.Type("Amount", "1");
    // The typed 1 doesn't match the lines. The save is refused, and the window must not move on to
    // the next agency.
    user.Click("Save & Next");
    user.Answer("OK");
    user.Click("Recalculate");
    user.Expect("Amount", "680.00");
    user.Click("To be printed");
    user.Type("Date", DateToString(DateAdd(GetSystemDate(), 9)).c_str());
    user.Expect("Amount", "1,360.00");
    user.Click("Save & Next");
    user.Expect("103", "Payment 2 of 2");
    user.Expect("No.", "2");
    EXPECT_FALSE(CanUse(54));
    // Cancels the second payment alone; the first is saved and still appears in the closing list.
    user.Click("Cancel");
    EXPECT_THAT(user.Window(), HasSubstr("1,360.00"));
    user.Click("Close");
    user.Open("Pay Liabilities");
    user.Expect("103", "Payment 1 of 1");
    user.Expect("Pay to the Order of", "Trust");
}

TEST_F(Payroll, NoAgencyIsPaidTwice) {
    user.Open("Pay Liabilities");
    EXPECT_TRUE(EndsWell(
        StartPlaying("open pay_liabilities\nexpect message \"is using this part\"\nanswer OK\n"
                     "open liability_check\ntype \"Pay to the Order of\" Revenue\n"
                     "cell 1 \"Payroll Item\" \"Income Tax\"\ncell 1 Amount 450\nclick \"Save & Close\"\n")));
    user.Click("Save & Close");
    Refused("has become less");
    // The refusal brings the payment up to date: what is left for Revenue is the Employer Tax.
    user.Expect("Amount", "230.00");
    user.Click("Save & Close");
    user.Click("Close");
    // 2,400 net pay, 450 from the other program and 230 from this one.
    EXPECT_EQ(Balance("Checking"), "-3,080.00");
    EXPECT_TRUE(EndsWell(StartPlaying("open pay_liabilities\nexpect Amount 150.00\n")));
}

TEST_F(Payroll, APaymentIsSavedBeforeItIsPrinted) {
    user.Open("Pay Liabilities");
    user.Click("Print");
    user.Type("Printed Check Number", "500");
    user.Click("OK");
    user.Click("OK");
    EXPECT_THAT(PrintedText(PdfOutput::GetLastFile()), HasSubstr("Income Tax"));
    user.Click("Save & Next");
    user.Expect("Pay to the Order of", "Trust");
    // Print has already saved the payment, so Save & Next just moves on and doesn't write a second
    // check.
    EXPECT_EQ(CountOf(TVIEW_LIABCHECK), 1);
    EXPECT_STREQ(TargType(LastPayment(), kFeatureLookOnly).GetDocument(), "500");
}

// --- E-payments ---

TEST_F(Payroll, TheAgencysRulesDecideWhatCanBeChosen) {
    constexpr int16_t kEPayment = 101, kCheck = 102, kEPay = 108, kWithdrawOn = 461;
    const struct {
        const char* rules;
        bool offersEPayment, offersCheck, sends, asksDate;
    } cases[] = {{"", true, true, true, true},
                 {"NoChecks=1", true, false, true, true},
                 {"WithdrawsAtOnce=1", true, true, true, false},
                 {"NotSetUp=1", false, true, false, false},
                 {"NoDateLeft=1", false, true, false, false},
                 {"[EFileAndPay]\nSuspended=1", false, true, false, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.rules);
        Switch(kRevenueTakesEPay + std::string(each.rules) + "\n");
        user.Open("Pay Liabilities");
        // Compared as std::string, since == on two char pointers would compare addresses. With no
        // date left the window first says so, and that message has to go before the buttons are
        // looked at.
        if (each.rules == std::string("NoDateLeft=1")) Refused("outside the settlement date range");
        EXPECT_EQ(CanUse(kEPayment), each.offersEPayment);
        EXPECT_EQ(CanUse(kCheck), each.offersCheck);
        EXPECT_EQ(CanUse(kEPay), each.sends);
        EXPECT_EQ(CanUse(kWithdrawOn), each.asksDate);
        user.Close();
    }
    EXPECT_EQ(CountOf(TVIEW_LIABCHECK), 0);
}

TEST_F(Payroll, AnEPaymentThatIsNotSentIsNotRecorded) {
    Switch(kRevenueTakesEPay + std::string("Answer=The account is closed.\n"));
    user.Open("Pay Liabilities");
    {
        // Withheld for this block alone, so that the next refusal has another reason.
        const WithheldRight withheld(kElectronicPayments);
        user.Click("E-pay");
        Refused("e-pay/e-file permissions");
    }
    ScriptThread::Step([] { PrefGetPrefHandle()->SetCurrentFileIsSample(true); });
    user.Click("E-pay");
    Refused("sample company");
    ScriptThread::Step([] { PrefGetPrefHandle()->SetCurrentFileIsSample(false); });
    user.Click("E-pay");
    // The agency's answer stops the payment before it is recorded: the window stays on Revenue
    // with its 680, and Skip leads to the 150 for Trust.
    Refused("The account is closed.");
    user.Expect("Amount", "680.00");
    user.Click("Skip");
    user.Expect("Amount", "150.00");
    user.Close();
    user.Open("Pay Liabilities");
    user.Click("Check");
    user.Type("Pay to the Order of", "");
    user.Click("Save & Close");
    Refused("must specify a vendor");
    // Going back to an e-payment restores the agency that was cleared for the check.
    user.Click("E-payment");
    user.Expect("Pay to the Order of", "Revenue");
    user.Type("Bank Account", "Savings");
    user.Answer("Set Up");
    user.Click("Save");
    Refused("account");
    user.Close();
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(CountOf(TVIEW_LIABCHECK), 0);
    EXPECT_EQ(Due("Income Tax"), "450.00");
}

TEST_F(Payroll, ARejectedEPaymentSaysSoAndIsOwedAgainOnceVoided) {
    Switch(kRevenueTakesEPay + std::string("Answer=Rejected\n"));
    user.Open("Pay Liabilities");
    user.Click("E-pay");
    // Unlike a refusal, a rejection comes after the payment was sent. It is recorded, can't be
    // sent again from here and no longer takes changes.
    EXPECT_FALSE(CanUse(108));
    user.Type("Memo", "Too late");
    Refused("has been submitted");
    user.Click("Close");
    user.Click("Close");
    Show(LastPayment());
    user.Expect("338", "REJECTED");
    user.Click("Learn more");
    Refused("Revenue has rejected");
    user.Click("Print");
    user.Click("OK");
    EXPECT_THAT(PrintedText(PdfOutput::GetLastFile()), HasSubstr("this is not a check"));
    user.Cell(1, "Amount", "1");
    Refused("This is an e-payment");
    user.Click("Void Liability Check");
    SaveChanged();
    // Voiding is what makes the amount due again, not the rejection itself.
    EXPECT_EQ(Due("Income Tax"), "450.00");
}

TEST_F(Payroll, AnAgencyThatWantsTheAddressGetsIt) {
    ScriptThread::Step([] {
        CName agency = VendorNamed("Revenue");
        agency.AcquireWriteLock(nullptr);
        // Renamed before the settings are read, as these find the agency by its name. The payroll
        // items still lead to it.
        agency.SetName("IL Unemployment Insurance");
        agency.Save();
    });
    Switch(
        "[EFileAndPay]\nAgencies=IL Unemployment Insurance\n[LiabilityEPayment]\nLegalInformationCheck=1\n"
        "[EPay IL Unemployment Insurance]\nAnswer=Missing\n");
    user.Open("Pay Liabilities");
    user.Click("E-pay");
    // Leaving the question about the address sends nothing, and the same payment can be tried
    // again.
    user.Close();
    EXPECT_EQ(CountOf(TVIEW_LIABCHECK), 0);
    user.Click("E-pay");
    user.Click("Update now");
    user.Type("Address", "1 Main Street");
    user.Click("Save");
    // The answer reports a gap among earlier payments, but this one counts as submitted all the
    // same.
    Refused("misses an earlier one");
    user.Expect("338", "SUBMITTED");
    user.Click("Close");
    user.Click("Close");
}

TEST_F(Payroll, AKillBeforeTheAnswerLeavesATransmissionErrorAndNothingToPayAgain) {
    Switch(kRevenueTakesEPay + std::string("Seconds=60\n"));
    // The answer takes 60 seconds, while the payment is stored before it is sent. The program is
    // killed in between, as soon as the payment can be seen.
    KillWhen(StartPlaying("open pay_liabilities\nclick E-pay\n"), [] { return LastPayment() != 0; });
    Show(LastPayment());
    user.Expect("338", "TRANSMISSION ERROR");
    user.Close();
    EXPECT_TRUE(EndsWell(
        StartPlaying("open pay_liabilities\nexpect 103 \"Payment 1 of 1\"\nexpect Amount 150.00\nclose\n"
                     "expect message \"whether they got through\"\nanswer OK\n")));
}

}  // namespace
