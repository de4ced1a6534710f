/*
 * Checks finance charges from the calculation to the invoices they become. The fixture sets a
 * yearly rate of 18 percent; most tests save overdue invoices, open the window with an assessment
 * date, and compare its rows and the invoices made from them. Two tests work on the sheet behind
 * the window directly, without opening it themselves. Others change the books while the window is
 * open, or stop, refuse or kill a run, and then look at what was charged and what stays marked for
 * the next attempt.
 */
#include <thread>

#include "host/books/catalogmodel/currency.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/baseruntime/registries.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/input.h"
#include "src/billing/finchrg.h"
#include "src/billing/finchrgcds.h"
#include "src/billing/finchrgsheet.h"
#include "tests/billing/newbooks.h"
#include "tests/support/printedtext.h"

namespace {

// A condition on invoice lines, used to read back the charges and to tell when a killed run has
// saved its first.
constexpr char kCharges[] = "financeCharge = 1";

struct FinanceCharges : BillingTest {
    void SetUp() override {
        BillingTest::SetUp();
        BillingPrefs::SetPercentageRate(String2Bal("18"));
    }
    // The default day is 30 days after 31 January, the date of most invoices here. On 1,000.00
    // that gives 1,000 × 0.18 × 30 ÷ 365 = 14.79.
    void Open(const char* date = "03/02/2025") {
        user.Open("Assess Finance Charges");
        user.Type("Assessment Date", date);
    }
    // "Ann 1,000.00 14.79 | Bob …"
    static std::string Rows(User& user, int count) {
        std::string text;
        for (int row = 1; row <= count; ++row) {
            text += (row > 1 ? " | " : "") + user.CellText(row, "Customer") + " " +
                    user.CellText(row, "Overdue Bal.") + " " + user.CellText(row, "Finance Charge");
        }
        return text;
    }
};

TEST_F(FinanceCharges, FollowThePreferences) {
    Invoice("Ann", "1000", Day(1, 1), 30);  // 30 days late on 2 March, 60 days old
    // A charge without text means that no row may appear. The grace period decides whether there
    // is a charge but does not shorten it: 29 days of grace still bring the full 30 days, 30 bring
    // nothing. Counted from the invoice date the age is 60 days, so 30 days of grace are exceeded
    // and the charge is 29.59. A minimum of 20 lifts 14.79 to 20.00.
    const struct {
        int32_t grace;
        bool fromDate;
        const char *minimum, *charge;
    } kCases[] = {{0, false, "", "14.79"},
                  {29, false, "", "14.79"},
                  {30, false, "", nullptr},
                  {30, true, "", "29.59"},
                  {0, false, "20", "20.00"}};
    for (const auto& each : kCases) {
        BillingPrefs::SetGracePeriod(each.grace);
        BillingPrefs::SetFinChrgAgeFromTx(each.fromDate);
        BillingPrefs::SetMinFinChrg(String2Bal(each.minimum));
        // The sheet works without a window here, so its callback has nothing to do.
        FinChrgTag sheet(receivables, [] {});
        sheet.date = Day(2, 3);
        ASSERT_TRUE(sheet.FinChrgLoadLists());
        ASSERT_EQ(sheet.GetRowCount(), each.charge ? 1u : 0u) << each.grace;
        if (each.charge) EXPECT_STREQ(Money2Str(sheet.GetCharge(sheet.GetRow(0))), each.charge);
    }
}

// Each of Bob's invoices is rounded to 0.01, which gives 0.02. Rounding the sum of 0.0296 would
// give 0.03.
TEST_F(FinanceCharges, AreOneInvoiceACustomerOfChargesRoundedOneByOne) {
    Invoice("Bob", "1", Day(31, 1));  // 0.0148 each
    Invoice("Ann", "1000", Day(31, 1));
    Invoice("Bob", "1", Day(31, 1));
    Invoice("Cy", "500", Day(31, 1));
    Invoice("Cy", "9000", Day(31, 1), 0, true);
    Open();
    // Row 3 is Cy, who is left out of this run and therefore has forty days to pay for in the
    // next.
    user.Cell(3, "Assess", "No");
    user.Click("Assess Charges");
    EXPECT_EQ(Invoices(kCharges), "6 Ann 14.79, 7 Bob 0.02");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_STREQ(NewInvoice()->GetCustomStyle().GetName(), "Invoice");

    // Ten more days for Ann, on her invoice alone; forty for Cy.
    Open("03/12/2025");
    user.ExpectCell(1, "Last FC", "03/02/2025");
    // Ann's time now runs from her last charge: ten days on 1,000 are 4.93. Bob's two charges each
    // round to nothing, so his cell is empty.
    EXPECT_EQ(Rows(user, 3), "Ann 1,000.00 4.93 | Bob 2.00  | Cy 500.00 9.86");
    ScriptThread::Step([] { BillingPrefs::SetAssessFConFC(true); });
    // With charges on charges, her 14.79 adds 0.07 for ten days to the 4.93.
    EXPECT_EQ(Rows(user, 1), "Ann 1,014.79 5.00");
    user.Cell(2, "Assess", "Yes");
    Told("comes to zero");
    user.Click("Assess Charges");
    // The message warns that charges were already made today; No leaves the books as they were.
    Told("today already", "No");
    EXPECT_EQ(Invoices(kCharges), "6 Ann 14.79, 7 Bob 0.02");
}

TEST_F(FinanceCharges, RowsFollowPaymentsAndKeepWhatWasTypedForOthers) {
    Customer("Ann");
    // The ids are kept so that the payments below can name the invoice they settle.
    const uint32_t roof = Invoice("Ann:Roof", "1000", Day(31, 1)), bob = Invoice("Bob", "1000", Day(31, 1));
    Invoice("Cy", "1000", Day(31, 1));
    Open();
    user.Cell(4, "Finance Charge", "-3");  // nobody means to give interest
    // Ann has no debt of her own but is shown as the parent of Roof. Row 4 is Cy, whose typed -3
    // has become 3.00.
    EXPECT_EQ(Rows(user, 4), "Ann 0.00  |     Roof 1,000.00 14.79 | Bob 1,000.00 14.79 | Cy 1,000.00 3.00");
    Pay("Ann:Roof", "1000", Day(1, 2), roof);
    Pay("Bob", "500", Day(1, 2), bob);
    // This payment names no invoice, so Bob's overdue balance stays 500.00 and a star marks his
    // row.
    Pay("Bob", "7", Day(1, 2));
    // Roof is paid up and disappears together with Ann's row. Bob's charge is worked out again
    // from 500, while the 3.00 typed for Cy has to survive the reload.
    EXPECT_EQ(Rows(user, 2), "*Bob 500.00 7.40 | Cy 1,000.00 3.00");

    user.ClickCell(1, "Overdue Bal.");
    user.Click("Collection History");
    EXPECT_NE(user.Window().find("500.00"), std::string::npos);
    user.Close();
    user.Click("Assess Charges");
    EXPECT_EQ(Invoices(kCharges), "4 Bob 7.40, 5 Cy 3.00");
}

TEST_F(FinanceCharges, TheWindowComesBackWithTheDesktopAndItsMenuUnmarks) {
    constexpr int16_t kTable = 11804;
    constexpr int32_t kUnmarkAll = 5037;
    Invoice("Ann", "1000", Day(31, 1));
    Open();
    ScriptThread::Step([] {
        FormObjTag* table = FormWinGetObjHandle(FrontFormWindow(), kTable);
        Input::CloseContextMenu(table, Input::OpenContextMenu(table), kUnmarkAll);
        // The desktop has to be saved while the window is still open, as it is rebuilt from that
        // after closing.
        SendMessageA(FrontFormWindow()->handle, kWmFormEvent, kFormSaveDesktop, 0);
    });
    // Taking the mark off empties the charge of the row.
    user.ExpectCell(1, "Finance Charge", "");
    user.Close();
    ASSERT_EQ(FrontFormWindow(), nullptr);
    ScriptThread::Step([] { RestoreDesktop(); });
    user.ExpectCell(1, "Overdue Bal.", "1,000.00");
}

TEST_F(FinanceCharges, AChargeThatIsCorrectedStaysOne) {
    Invoice("Ann", "1000", Day(31, 1));
    Open();
    user.Click("Assess Charges");
    user.Open("invoice", "2");
    user.Cell(1, "Amount", "10");
    user.Click("Save & Close");
    Told("changed", "Yes");
    // Changing the amount must not turn the charge into an ordinary invoice or add a second one.
    EXPECT_EQ(Invoices(kCharges), "2 Ann 10.00");
    Open("03/12/2025");
    // The next charge still counts ten days from 2 March, on the original 1,000.00.
    EXPECT_EQ(Rows(user, 1), "Ann 1,000.00 4.93");
}

TEST_F(FinanceCharges, TheDateOfAPaidChargeIsFollowed) {
    Invoice("Ann", "1000", Day(31, 1));
    Open();
    user.Click("Assess Charges");
    uint32_t charge = 0;
    // A payment needs the id of the charge, which is read from the first line of its invoice.
    if (Sql row("SELECT id FROM line WHERE financeCharge = 1 AND place = 0"); row.Next())
        charge = uint32_t(row.Int(0));
    Pay("Ann", "14.79", Day(3, 3), charge);
    Open("03/12/2025");
    user.Open("invoice", "2");
    user.Type("Date", "03/01/2025");
    user.Click("Save & Close");
    while (!user.Message().empty()) user.Answer("Yes");
    user.ExpectCell(1, "Last FC", "03/01/2025");
    user.ExpectCell(1, "Finance Charge", "5.42");  // eleven days
}

TEST_F(FinanceCharges, AnUntitledTemplateTakesTheTitleOfThePreferences) {
    Invoice("Ann", "1000", Day(31, 1));
    BillingPrefs::SetFinChrgTitle("Interest");
    Open();
    ScriptThread::Step([] {
        InvoiceStyle design(nullptr);
        ASSERT_TRUE(design.m_Read("Finance Charge", true));
        // With the title emptied in the template, the one from the preferences has to reach the
        // invoice's memo.
        design.GetFieldManager()->GetFieldByID(STYLE_TITLE)->SetTitle("");
        design.m_Write("Finance Charge");
    });
    user.Click("Assess Charges");
    EXPECT_EQ(Invoices("memo = 'Interest'"), "2 Ann 14.79");
}

TEST_F(FinanceCharges, TheWindowLeadsToItsTemplateAndItsSettingsAndFollowsThem) {
    Invoice("Ann", "1000", Day(31, 1));
    Open();
    user.Click("Customize");
    EXPECT_GT(Count(user.Window(), "Finance Charge"), 0u);
    user.Close();
    user.Click("Settings...");
    user.Type("Yearly rate (%)", "9");
    user.Click("Print finance charge invoices later");
    user.Click("Save");
    // The open window takes over the new rate without being opened again.
    user.ExpectCell(1, "Finance Charge", "7.40");  // 1,000 × 0.09 × 30 ÷ 365
    user.Expect("Mark Invoices \"To be printed\"", "Yes");
    user.Choose("Template", "< Manage Templates >");
    EXPECT_GT(Count(user.Window(), "Templates"), 0u);
}

TEST_F(FinanceCharges, AnAccountThatIsBeingSavedIsWaitedForAWhile) {
    Invoice("Ann", "1000", Day(31, 1));
    Open();
    OtherProgram other(PathOf("books.brn"));
    // The other program locks the receivables account itself, named by group, list type and record
    // number. While that lasts, the run reports it and saves nothing.
    ASSERT_EQ(other.Ask("lock " + std::to_string(int(LockGroup::kListRecord)) + " " +
                        std::to_string(receivables.GetEdListType()) + " " +
                        std::to_string(receivables.GetRecNum())),
              "granted");
    user.Click("Assess Charges");
    user.Answer("OK");
    EXPECT_EQ(Invoices(kCharges), "");
    // The release has to be under way before the click, which returns when the run is over. After
    // 0.3 seconds the lock goes and the waiting run succeeds. The thread is joined before the
    // other program it uses is destroyed.
    const std::jthread finishes([&] {
        usleep(300'000);
        other.Ask("unlock");
    });
    user.Click("Assess Charges");
    EXPECT_EQ(Invoices(kCharges), "2 Ann 14.79");
}

TEST_F(FinanceCharges, TheMinimumIsConvertedForAForeignAccount) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Test Euro");
    euro.SetCode("XEU");
    ASSERT_TRUE(euro.Save());
    // One euro is worth 2 of the home currency, so the minimum of 10 becomes 5.00. The plain
    // charge of 1.48 lies below it.
    KeepExchangeRate(euro.GetRecNum(), Day(1, 1), 2);
    CName name;
    name.SetName("Anouk");
    name.SetCurrency(euro);
    ASSERT_TRUE(name.Save());
    Invoice("Anouk", "100", Day(31, 1));
    BillingPrefs::SetMinFinChrg(String2Bal("10"));
    CAccnt account;
    account.FindSpecial(KxEnumerations::kSpecialReceivables, kOnlyLook, 0, &euro);

    ScriptThread::Step([&] { AssessFinanceCharges(account, kAccntFixed); });
    user.Type("Assessment Date", "03/02/2025");
    user.ExpectCell(1, "Finance Charge (XEU)", "5.00");
    // At a rate of 4 the same minimum is 2.50, and the amount in home currency is again 10.
    user.Type("Exchange Rate", "4");
    user.Click("Assess Charges");
    EXPECT_EQ(Invoices("financeCharge = 1 AND amount = 4 * foreignAmount"), "2 Anouk 2.50");
}

TEST_F(FinanceCharges, TheAccountFieldFollowsARenaming) {
    CAccnt second;
    second.SetName("Trade Debtors");
    second.SetType(KxEnumerations::kAccntReceivable);
    ASSERT_TRUE(second.Save());
    ScriptThread::Step([&] { AssessFinanceCharges(second, kAccntMayChange); });
    user.Expect("A/R Account", "Trade Debtors");
    ScriptThread::Step([&] {
        LockReturnInfoType info;
        // The account is changed under a write lock while the window shows it; the field must take
        // over the new name by itself.
        ASSERT_TRUE(second.AcquireWriteLock(&info));
        second.SetName("Export Debtors");
        ASSERT_TRUE(second.Save());
    });
    user.Expect("A/R Account", "Export Debtors");
}

TEST_F(FinanceCharges, ARunThatIsRefusedOrCancelledLeavesTheRestMarked) {
    // On 10.00 the charge would be 0.15, so both customers get the minimum of 5.00.
    BillingPrefs::SetMinFinChrg(String2Bal("5"));
    for (const char* name : {"Ann", "Bob"}) Invoice(name, "10", Day(31, 1));
    // The assessment on 2 March lies before the closing date, so each run asks for the password.
    SetClosingDate(Day(31, 3), "secret");
    Open();
    user.Click("Assess Charges");
    user.Answer("Cancel");
    EXPECT_EQ(Invoices(kCharges), "");
    {
        // Stops the run halfway, after Ann. The block ends its effect, so that the next run can
        // finish.
        const CancelsAt half(50);
        user.Click("Assess Charges");
        user.Answer("secret");
    }
    // Ann's cell is empty because she has been charged. Bob keeps his mark and amount for the next
    // run.
    EXPECT_EQ(Rows(user, 2), "Ann 10.00  | Bob 10.00 5.00");
    user.Click("Assess Charges");
    Told("today already", "Yes");
    user.Answer("secret");
    EXPECT_EQ(Invoices(kCharges), "3 Ann 5.00, 4 Bob 5.00");
}

TEST_F(FinanceCharges, OneThatIsRefusedIsNamedAndEndsTheRun) {
    for (const char* name : {"Ann", "Bob", "Cy"}) Invoice(name, "1000", Day(31, 1));
    Open();
    // Without a template the run does not start, so the numbers after it are unaffected.
    user.Type("Template", "");
    user.Click("Assess Charges");
    Told("template");
    user.Type("Template", "Finance Charge");
    Refuse(("INSERT ON line WHEN NEW.name = " + std::to_string(Customer("Bob").GetRecNum())).c_str());
    user.Click("Assess Charges");
    Told("Bob");
    // Unlike a batch of invoices, the run ends at the one refused: Cy is not charged and stays
    // marked with Bob.
    EXPECT_EQ(Invoices(kCharges), "4 Ann 14.79");
    EXPECT_EQ(Rows(user, 3), "Ann 1,000.00  | Bob 1,000.00 14.79 | Cy 1,000.00 14.79");
}

TEST_F(FinanceCharges, WhoPaysOrOwesMoreWhileOthersAreChargedIsToldOf) {
    // Static, so that the progress function can reach it without capturing anything.
    static std::function<void()> s_meanwhile;
    std::map<std::string, uint32_t> owed;
    for (const char* name : {"Ann", "Bob", "Cy", "Dan"}) owed[name] = Invoice(name, "1000", Day(31, 1));
    const UserContact before = GetUserContact();
    GetUserContact().progress = [](const char*, int32_t percent, bool) {
        // The action is swapped for an empty one as it is taken, so it happens once, at the first
        // progress above zero. By then the first customer of the run has been charged.
        if (percent > 0) std::exchange(s_meanwhile, [] {})();
        return true;
    };
    Open();
    s_meanwhile = [&] { Pay("Bob", "1000", Day(1, 2), owed["Bob"]); };
    user.Click("Assess Charges");
    // Bob paid after the sheet was worked out, so his 14.79 no longer holds. The run stops there,
    // and Cy and Dan keep their marks.
    Told("Of 14.79 for Bob, 0.00 is left.");
    EXPECT_EQ(Rows(user, 3), "Ann 1,000.00  | Cy 1,000.00 14.79 | Dan 1,000.00 14.79");

    s_meanwhile = [&] { Invoice("Dan", "1000", Day(31, 1)); };
    user.Click("Assess Charges");
    Told("today already", "Yes");
    // Cy is charged first, then Dan's debt doubles. The charge shown for him is outdated, so he is
    // told of and not charged: twice 14.79 is 29.58.
    Told("For Dan it is 29.58 now.");
    // The progress function must be put back, as it belongs to the whole program and not to this
    // test.
    GetUserContact() = before;
    EXPECT_EQ(Invoices(kCharges), "5 Ann 14.79, 6 Cy 14.79");
    EXPECT_EQ(Rows(user, 3), "Ann 1,000.00  | Cy 1,000.00  | Dan 2,000.00 29.58");
}

TEST_F(FinanceCharges, AKillLeavesWholeInvoicesThatShowAsTheLastCharge) {
    constexpr size_t kCustomers = 100;
    // Enough customers for the kill to come before the run is through.
    for (size_t n = 0; n < kCustomers; ++n) Invoice("Customer " + std::to_string(n), "1000", Day(31, 1));
    KillAtFirst(kCharges, "open finance_charges\nclick \"Assess Charges\"\n");

    FinChrgTag sheet(receivables, [] {});
    sheet.FinChrgLoadLists();
    int64_t charged = 0;
    for (size_t n = 0; n < kCustomers; ++n) {
        // A customer is marked exactly when no charge is recorded. Otherwise a new run would
        // charge somebody twice or leave somebody out.
        EXPECT_EQ(sheet.IsMarked(sheet.GetRow(n)), sheet.GetRow(n).lastCharged.IsZero());
        charged += !sheet.IsMarked(sheet.GetRow(n));
    }
    Sql numbers("SELECT count(DISTINCT document) FROM master WHERE view = 4");
    ASSERT_TRUE(numbers.Next());
    // There is one document for each original invoice and one for each charged customer; a
    // half-saved charge would upset the sum.
    EXPECT_EQ(numbers.Int(0), int64_t(kCustomers) + charged);
}

TEST_F(FinanceCharges, EachOfTheThreeWindowsIsOneUsersAtATime) {
    Customer("Ann");
    OtherProgram other(PathOf("books.brn"));
    // Each number is the lock that belongs to the window next to it.
    for (const auto& [feature, window] :
         {std::pair{7, "finance_charges"}, {5, "statements"}, {38, "batchinvoice"}}) {
        const std::string lock =
            std::to_string(int(LockGroup::kFeature)) + " " + std::to_string(feature) + " 0";
        ASSERT_EQ(other.Ask("lock " + lock), "granted");
        user.Open(window);
        Told("is using this part of the program");
        other.Ask("unlock");
        user.Open(window);
        // The refusal shows that the open window holds the lock itself. It is closed before the
        // next pair is tried.
        EXPECT_NE(other.Ask("lock " + lock), "granted");
        user.Close();
    }
}

TEST_F(FinanceCharges, TheirDataSourceIsWithdrawnBeforeItGoes) {
    struct Manager : ACM::IAppContextManager {
        std::map<std::string, ACM::IContextDataSource*> sources;
        void Register(const char* keys, ACM::IContextDataSource* source) override { sources[keys] = source; }
        void Withdraw(const char* keys) override { sources.erase(keys); }
    } manager;
    Util::SystemObjectRegistrar::instance().SetObject(Manager::kName, &manager);
    {
        // Creating the source registers it and the end of the block withdraws it; a pointer left
        // behind would lead to a destroyed object.
        const FinanceChrgCDS source;
        Util::Variant value;
        ACM::IContextDataSource& found = *manager.sources.at("FinanceCharge.*");
        EXPECT_TRUE(found.GetValue("FinanceCharge.HasFinanceChargeItem", value).Succeeded());
        EXPECT_STREQ(value.GetString(), "1");
        EXPECT_TRUE(found.GetValue("FinanceCharge.Other", value).Failed());
    }
    EXPECT_TRUE(manager.sources.empty());
    // The manager is local to this test, so the registrar must forget it before it is destroyed.
    Util::SystemObjectRegistrar::instance().SetObject(Manager::kName, nullptr);
}

}  // namespace
