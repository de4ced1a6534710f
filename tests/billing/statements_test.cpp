/*
 * Checks customer statements from the figures up to the finished print, e-mail or fax. Some tests
 * build a statement or a choice of customers directly and compare it as a short text; others work
 * the Create Statements window through the scripted user and then look at the PDF, the out box or
 * the stored preferences. Invoices are mostly posted by the helpers of the base fixture, with
 * fixed dates in 2025 so that the days late can be counted by hand. Windows are named by their
 * labels or by control numbers.
 */
#include <sys/resource.h>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/documents/postingmodel/statementcharges.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/services/mailclientlink/outbox.h"
#include "src/billing/statement.h"
#include "src/billing/stmtedit.h"
#include "src/billing/stmtsend.h"
#include "tests/billing/newbooks.h"
#include "tests/support/printedtext.h"

namespace {

struct Statements : BillingTest {
    // "forward: amounts of the rows = due (buckets)"
    static std::string Figures(const StatementOptions& options, const char* customer) {
        const CustomerStatement statement(options, Customer(customer));
        // Cents are cut off, so the amounts used with this helper are whole ones.
        auto whole = [](const BalType& amount) { return std::to_string(amount.AsPennies() / 100); };
        std::string text = whole(statement.ageing.forward) + ":";
        for (const CustomerStatement::Row& row : statement.rows) text += " " + whole(row.amount);
        text += " = " + whole(statement.ageing.amountDue) + " (";
        for (const BalType& bucket : statement.ageing.buckets) text += whole(bucket) + " ";
        // Turns the space after the last bucket into the closing bracket.
        text.back() = ')';
        return text;
    }
    static std::string Names(const StmtEditTag& edit) {
        std::string text;
        CName name;
        CStatementCustJobIter names(&edit);
        // First has to come before Next; both fill the same name and answer false when there are
        // no more.
        for (bool more = names.First(name); more; more = names.Next(name))
            text += std::string(text.empty() ? "" : " ") + name.GetName();
        return text;
    }
    // The message's own text, then that of its PDF.
    static std::string Read(const std::filesystem::path& message) {
        // Only the first 400 bytes are taken raw, as the attachment further on is encoded; its
        // words come from MailedText.
        return Bytes(message).substr(0, 400) + MailedText(message);
    }
};

// Posts around both ends of the period and around the limits of the buckets. The pending 9999,
// Bob's 8888 and the payment of 1 July must not show up, so the 200 is still open on 30 June.
TEST_F(Statements, ShowWhatWasPostedOrOpenOnTheLastDay) {
    const uint32_t oldest = Invoice("Ann", "1000", Day(31, 3));   // 91 days late on 30 June
    const uint32_t paidLater = Invoice("Ann", "200", Day(1, 4));  // 90
    Invoice("Ann:Roof", "40", Day(30, 5));                        // 31
    Invoice("Ann", "5", Day(31, 5));                              // 30
    Pay("Ann", "300", Day(10, 6), oldest);
    Pay("Ann", "2", Day(11, 6));
    Invoice("Ann", "70", Day(30, 6));
    Invoice("Ann", "9999", Day(15, 6), 0, true);
    Pay("Ann", "200", Day(1, 7), paidLater);
    Invoice("Bob", "8888", Day(15, 6));

    StatementOptions options;
    options.account = receivables;
    options.startDate = Day(31, 5);
    options.endDate = options.statementDate = Day(30, 6);
    // What lies before 31 May is carried forward: 1000 + 200 + 40 = 1240. The rows bring it to
    // 1013. In the buckets the unapplied 2 lowers the 70 that is not yet late to 68, 30 days late
    // is still the second bucket, 31 the third, 90 the fourth, and 1000 - 300 = 700 at 91 days the
    // last.
    EXPECT_EQ(Figures(options, "Ann"), "1240: 5 -300 -2 70 = 1013 (68 5 40 200 700)");
    options.kind = StatementOptions::kOpenTransactions;
    // Nothing is carried forward now. Each row shows what is left open, so the 300 has gone into
    // the 700 while the unapplied 2 keeps a row; the total and the buckets stay the same.
    EXPECT_EQ(Figures(options, "Ann"), "0: 700 200 40 5 -2 70 = 1013 (68 5 40 200 700)");
    options.isPerJob = options.onlyPastDue = 1;
    options.daysPastDue = 30;
    // More than 30 days is meant: the 5 is exactly 30 days late and drops out, the job's 40 with
    // 31 days stays. Per job, that 40 leaves Ann's own statement and stands on the one for Roof.
    EXPECT_EQ(Figures(options, "Ann"), "0: 700 200 = 900 (0 0 0 200 700)");
    EXPECT_EQ(Figures(options, "Ann:Roof"), "0: 40 = 40 (0 0 40 0 0)");
}

TEST_F(Statements, AreInTheCustomersCurrencyWhateverTheRateDid) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Test Euro");
    euro.SetCode("XEU");
    ASSERT_TRUE(euro.Save());
    KeepExchangeRate(euro.GetRecNum(), Day(1, 1), 2);
    // The rate changes between the invoice of 1 June and the payment of 10 June, so a sum worked
    // out in home currency could not give the plain 100 - 40 = 60.
    KeepExchangeRate(euro.GetRecNum(), Day(5, 6), 3);
    CName name;
    name.SetName("Anouk");
    name.SetCurrency(euro);
    ASSERT_TRUE(name.Save());
    Invoice("Anouk", "100", Day(1, 6));
    user.Open("Receive Payments");
    user.Type("Received from", "Anouk");
    user.Type("Date", "06/10/2025");
    user.Type("Payment amount", "40");
    user.Cell(1, "Payment", "40");
    user.Click("Save & Close");

    StatementOptions options;
    // The fixture's receivables account is not the one for euros. It is only looked up here, so it
    // must exist by now.
    options.account.FindSpecial(KxEnumerations::kSpecialReceivables, kOnlyLook, 0, &euro);
    options.startDate = Day(1, 6);
    options.endDate = options.statementDate = Day(30, 6);
    EXPECT_EQ(Figures(options, "Anouk"), "0: 100 -40 = 60 (0 60 0 0 0)");
    options.kind = StatementOptions::kOpenTransactions;
    // Open transactions go by the statement date, not by the end date, which stays at 30 June: on
    // 9 June the payment of the 10th is not there yet and the full 100 is open, 8 days late.
    options.statementDate = Day(9, 6);
    EXPECT_EQ(Figures(options, "Anouk"), "0: 100 = 100 (0 100 0 0 0)");
}

TEST_F(Statements, ShowOnePaymentForTwoJobsWithEachOfThem) {
    // Made first, so that the jobs named after the colon have their customer.
    Customer("Ann");
    Invoice("Ann:Roof", "100", Day(1, 6));
    Invoice("Ann:Wall", "50", Day(2, 6));
    user.Open("Receive Payments");
    user.Type("Received from", "Ann");
    user.Type("Date", "06/10/2025");
    user.Type("Payment amount", "120");
    user.Cell(1, "Payment", "100");
    user.Cell(2, "Payment", "20");
    user.Click("Save & Close");

    StatementOptions options;
    options.account = receivables;
    options.startDate = Day(1, 6);
    options.endDate = options.statementDate = Day(30, 6);
    // The single payment of 120 appears as the two parts applied, -100 and -20, leaving 150 - 120
    // = 30.
    EXPECT_EQ(Figures(options, "Ann"), "0: 100 50 -100 -20 = 30 (0 30 0 0 0)");
    options.isPerJob = 1;
    // For one job only its own part counts: 50 - 20 = 30.
    EXPECT_EQ(Figures(options, "Ann:Wall"), "0: 50 -20 = 30 (0 30 0 0 0)");
}

TEST_F(Statements, GoOnFromTheLastOnes) {
    // Each row gives today, the last statement date, and the start and end expected from them.
    // Without a last date the period is the month up to today, 16 May to 15 June. A last date of
    // 10 February gives 11 February to 10 June, the latest 10th that has been reached. With 31 May
    // as the last date and 15 June as today, no new month is complete, and 1 to 31 May is offered
    // again.
    const DateType32 kCases[][4] = {
        {Day(15, 6), NullDate(), Day(16, 5), Day(15, 6)}, {Day(15, 6), Day(15, 5), Day(16, 5), Day(15, 6)},
        {Day(15, 6), Day(31, 5), Day(1, 5), Day(31, 5)},  {Day(15, 6), Day(10, 2), Day(11, 2), Day(10, 6)},
        {Day(30, 4), Day(28, 2), Day(1, 3), Day(30, 4)},  {Day(30, 5), Day(30, 4), Day(1, 5), Day(30, 5)},
        {Day(30, 6), Day(30, 5), Day(31, 5), Day(30, 6)}, {Day(30, 3), Day(28, 2), Day(1, 3), Day(28, 3)},
        {Day(29, 4), Day(31, 3), Day(1, 4), Day(28, 4)}};
    for (const auto& [today, last, start, end] : kCases) {
        // A new object for each case, so that no dates are left from the case before.
        StmtEditTag edit;
        edit.SetDefaultPeriod(last, today);
        EXPECT_EQ(edit.startDate.AsULong(), start.AsULong());
        EXPECT_EQ(edit.endDate.AsULong(), end.AsULong());
    }
}

TEST_F(Statements, CoverTheSelectedCustomers) {
    CName ann = Customer("Ann"), bob = Customer("Bob");
    Customer("Ann:Roof");
    // Ann gets the higher ZIP code, 97701 against 10001, so that ZIP order differs from the order
    // by name; only Bob wants paper.
    for (auto [name, place] : {std::pair{&ann, "Route 66, Bend, OR 97701"}, {&bob, "New York NY 10001"}}) {
        name->SetAddr(1, place);
        if (name == &bob) bob.SetPreferredSendMethod(CName::kSendOnPaper);
        ASSERT_TRUE(name->Save());
    }
    StmtEditTag edit;
    // The choices for several modes are filled in together, so each mode has to take its own and
    // leave the others alone. No customer type is set, which is why that mode finds nobody.
    edit.selection = {ann.GetRecNum()};
    edit.custJob = ann;
    edit.sendMethod = CName::kSendOnPaper;
    const struct {
        int16_t mode;
        const char *perCustomer, *perJob;
    } kCases[] = {{StmtEditTag::kAll, "Ann Bob", "Ann Roof Bob"},
                  {StmtEditTag::kSeveral, "Ann", "Ann Roof"},
                  {StmtEditTag::kOne, "Ann", "Ann Roof"},
                  {StmtEditTag::kOfType, "", ""},
                  {StmtEditTag::kBySendMethod, "Bob", "Bob"}};
    for (const auto& each : kCases) {
        edit.mode = each.mode;
        edit.isPerJob = 0;
        EXPECT_EQ(Names(edit), each.perCustomer);
        edit.isPerJob = 1;
        EXPECT_EQ(Names(edit), each.perJob);
    }
    edit.mode = StmtEditTag::kAll;
    edit.isInZipOrder = 1;
    // Still per job from the last pass of the loop. Bob's 10001 comes before Ann's 97701, and
    // Roof, given no address here, stays behind Ann.
    EXPECT_EQ(Names(edit), "Bob Ann Roof");
}

TEST_F(Statements, ArePrintedOnPagesOfTheirOwnAndOnlyThatIsRemembered) {
    CItem work;
    work.SetName("Work");
    work.SetType(KxEnumerations::kItemService);
    work.SetPostAccnt(income);
    ASSERT_TRUE(work.Save());
    // Puts the item under another one, so that the print has to show the full name, Work:Service.
    service.SetParentRecNum(work.GetRecNum());
    ASSERT_TRUE(service.Save());
    // Enough lines to fill more than two pages, 40 x 10 = 400; Bob then has to begin on a page of
    // his own.
    for (int n = 0; n < 40; ++n) Invoice("Ann", "10", Day(1, 6));
    Invoice("Bob", "7", Day(1, 6));
    Customer("Cy");
    user.Open("Create Statements");
    user.Click("All open transactions as of Statement Date");
    user.Click("Include only transactions over");
    // Text with a letter in it, one more than a signed 16-bit number can hold (32767), and a
    // negative number are each turned down.
    for (const char* days : {"1x", "32768", "-1"}) {
        user.Type("7054", days);
        Told("whole number");
    }
    user.Type("7054", "0");
    user.Click("with a zero balance");
    user.Click("Show invoice item details on statements");
    user.Click("Preview");
    user.Close();
    // The box is ticked in the window, but a preview does not store the choice; after Print below
    // it is stored.
    EXPECT_FALSE(BillingPrefs::GetStmtSuppressZeroBals());

    user.Click("Print");
    const std::vector<std::string> pages = PrintedPages(PdfOutput::GetLastFile());
    // Stops the test if the count is wrong, since the lines below reach up to pages[3].
    ASSERT_EQ(pages.size(), 4u);
    EXPECT_EQ(Count(pages[0] + pages[1] + pages[2], "Work:Service, 10.00"), 40u);
    // Ann's total stands on the third and last of her pages, Bob's on the fourth; Cy, who owes
    // nothing, gets none.
    EXPECT_EQ(Count(pages[2], "$400.00"), 1u);
    EXPECT_EQ(Count(pages[3], "$7.00"), 1u);
    EXPECT_TRUE(BillingPrefs::GetStmtSuppressZeroBals());

    user.Click("with a balance less than");
    // One cent more than the 400.00 that Ann owes, so nobody is left to print for.
    user.Type("7060", "400.01");
    user.Click("Print");
    Told("no statement to create");
    user.Click("One Customer");
    user.Click("Print");
    Told("Choose the customer");
    user.Click("Customize");
    EXPECT_GT(Count(user.Window(), "Amount due"), 0u);
}

TEST_F(Statements, EndTodayIfTheCompanyPrefersThat) {
    Customer("Ann");
    // Ten days is too short for a new monthly period, so without the preference the window goes
    // back to the last date itself.
    const DateType32 last = DateAdd(GetSystemDate(), -10);
    BillingPrefs::SetLastStmtDate(last);
    for (const bool usesToday : {false, true}) {
        BillingPrefs::SetDefaultDateUseSystem(usesToday);
        user.Open("Create Statements");
        user.Expect("7016", DateToString(usesToday ? GetSystemDate() : last).c_str());
        user.Close();
    }
}

TEST_F(Statements, AreDatedToTheEndOfTheirPeriodUntilADateIsTyped) {
    auto day = [](int32_t days) { return DateToString(DateAdd(GetSystemDate(), days)); };
    Customer("Ann");
    user.Open("Create Statements");
    // The end of the period is 7004 and the statement date 7016; the second follows the first as
    // long as nobody has typed into it.
    user.Type("7004", day(-1).c_str());
    user.Expect("7016", day(-1).c_str());
    // Typing the value that is already there counts too: when the end moves to two days ago, the
    // statement date stays at yesterday.
    user.Type("7016", day(-1).c_str());  // as it stands, but typed
    user.Type("7004", day(-2).c_str());
    user.Expect("7016", day(-1).c_str());
    user.Type("7016", day(3).c_str());
    // The link goes one way; a new statement date leaves the end of the period alone.
    user.Expect("7004", day(-2).c_str());
    user.Close();
}

TEST_F(Statements, AreSentEachWithItsOwnFile) {
    // With this set, the question for the company's own address does not come between.
    PrefGetPrefHandle()->SetCompanyEmail("office@example.com");
    Customer("Ann", "ann@example.com");
    Invoice("Ann", "11", Day(1, 6));
    Invoice("Bob", "22", Day(1, 6));
    user.Open("Create Statements");
    user.Click("E-mail");
    // Ann's message is already in the out box and stays there, but a run broken off must not be
    // remembered as the last statement date.
    user.Click("Cancel");  // Bob has no address
    Told("in the out box: 1");
    EXPECT_TRUE(BillingPrefs::GetLastStmtDate().IsZero());
    // Empties the out box, so that the two messages counted below both come from the second run.
    std::filesystem::remove_all(OutBox::Folder());

    user.Click("E-mail");
    user.Type("1", "bob@example.com");
    user.Press(kKeyEnter);
    user.Close();
    user.Close();
    EXPECT_FALSE(BillingPrefs::GetLastStmtDate().IsZero());
    // The statements made for sending are off the list again once they have gone out.
    EXPECT_EQ(CStatement::NumStatements(), 0u);
    ASSERT_EQ(OutBox::List().size(), 2u);
    for (const std::filesystem::path& file : OutBox::List()) {
        const std::string text = Read(file);
        // The messages may be listed in either order, so the address tells whose it is; the other
        // customer's amount must not be in it.
        const bool isAnns = Count(text, "ann@example.com") > 0;
        EXPECT_GT(Count(text, isAnns ? "$11.00" : "$22.00"), 0u) << text;
        EXPECT_EQ(Count(text, isAnns ? "22.00" : "11.00"), 0u);
    }
}

TEST_F(Statements, AreFaxedToANumberThatIsAskedFor) {
    CName ann = Customer("Ann");
    // Ann's number is taken from her record, Bob has none and is asked for.
    ann.SetPhone("555-0101");
    ASSERT_TRUE(ann.Save());
    Customer("Bob");
    StmtEditTag edit;
    edit.ReadChoices();
    edit.account = receivables;
    edit.SetDefaultPeriod(NullDate(), Day(30, 6));
    user.Open("Create Statements");
    // The step has to give control back while the question for the number is open, so that the
    // user can answer it below. The choices are passed by reference and live until the test ends.
    ScriptThread::Step([&] { SendStatements(edit, kStmtFax, FrontFormWindow()); });
    user.Type("Number", "none");
    user.Click("OK");
    Told("Enter the number");
    user.Type("Number", "555-0102");
    user.Click("OK");
    std::string notes;
    // Text files are read as notes, and any other file counts as one form: two statements, two
    // forms, each number once.
    for (const auto& file : std::filesystem::directory_iterator(OutBox::Folder()))
        notes += file.path().extension() == ".txt" ? Bytes(file.path()) : "(form)";
    EXPECT_EQ(Count(notes, "(form)"), 2u);
    EXPECT_TRUE(Count(notes, "555-0101") == 1 && Count(notes, "555-0102") == 1) << notes;
}

TEST_F(Statements, AreListedOnceAndTheirFilesGoWithThem) {
    CTerm terms;
    terms.SetName("Ten Days");
    terms.SetDays(10);
    CName ann = Customer("Ann");
    ASSERT_TRUE(terms.Save());
    ann.SetTerms(terms);
    ASSERT_TRUE(ann.Save());
    Invoice("Ann", "11", Day(1, 6));
    PrefGetPrefHandle()->SetCompanyName("Acme");
    StmtEditTag edit;
    edit.ReadChoices();
    edit.account = receivables;
    edit.SetDefaultPeriod(NullDate(), Day(30, 6));
    const CStatementCriteria criteria{edit, ann, CCustType(), edit.style.GetRecNum()};
    CStatement* statement = CStatement::Create(criteria);
    // Equal criteria give back the statement already listed instead of a second one.
    EXPECT_EQ(CStatement::Create(criteria), statement);
    ScriptThread::Step([=] { EXPECT_EQ(statement->GeneratePDF(), kOk); });
    EXPECT_STREQ(Money2Str(statement->GetAmountDue()), "11.00");
    // The statement date of 30 June plus the ten days of the customer's terms.
    EXPECT_EQ(statement->GetDueDate().AsULong(), Day(10, 7).AsULong());
    const std::filesystem::path file = statement->GetPDFFileName();
    EXPECT_EQ(file.filename(), "Statement1 from Acme" + std::to_string(getpid()) + ".pdf");
    EXPECT_TRUE(exists(file));
    // Removes the folder with the file as well. The statement pointer must not be used after this,
    // which is why the path was copied out before.
    CStatement::DeleteAll();
    EXPECT_FALSE(exists(file.parent_path()));

    AgeBalsTag sum;
    EXPECT_TRUE(sum.IsZero());
    // The same statement added twice doubles each figure, 11 + 11 = 22. The invoice is due on its
    // own date, 1 June, so on 30 June it is 29 days late and falls in the second bucket.
    for (int n = 0; n < 2; ++n) sum += CustomerStatement(criteria, ann).ageing;
    EXPECT_STREQ(Money2Str(sum.forward), "0.00");
    EXPECT_STREQ(Money2Str(sum.activity), "22.00");
    EXPECT_STREQ(Money2Str(sum.amountDue), "22.00");
    EXPECT_STREQ(Money2Str(sum.buckets[1]), "22.00");
    sum.buckets[4] = refBalEmptyDollar();
    // The order is forward, activity, amount due, then the buckets; 24 characters reach into the
    // second bucket.
    EXPECT_EQ(std::string(sum.ToString().c_str()).substr(0, 24), "0.00\t22.00\t22.00\t0.00\t22");
    // Eight fields without a value leave just the seven tabs between them.
    EXPECT_STREQ(AgeBalsTag().ToString().c_str(), "\t\t\t\t\t\t\t");
}

TEST_F(Statements, TheFirstEntryOfTheTemplatesLeadsToThemAll) {
    Customer("Ann");
    user.Open("Create Statements");
    user.Choose("Template", "< Manage Templates >");
    EXPECT_EQ(Count(user.Window(), "Statement Date"), 0u);
    EXPECT_GT(Count(user.Window(), "Templates"), 0u);
}

TEST_F(Statements, ThoseWithoutAFileAreNamedAndNothingIsSent) {
    for (const char* name : {"Ann", "Bob"})
        Invoice(Customer(name, "one@example.com").GetName(), "11", Day(1, 6));
    const auto folder = std::filesystem::path(UserTemporaryFolder()).parent_path();
    const std::string aside = folder.string() + "-aside";
    user.Open("Create Statements");
    // With the folder above the temporary one moved away, no PDF can be written. It is moved back
    // before the message is answered, so that the second try fails for its own reason.
    std::filesystem::rename(folder, aside);
    user.Click("E-mail");
    std::filesystem::rename(aside, folder);
    Told("could not be written as a PDF");

    rlimit usual;  // as on a full disk
    getrlimit(RLIMIT_FSIZE, &usual);
    // Files may grow to 100 bytes. Only the soft limit is lowered; the hard one stays, so the
    // usual limit can be set again.
    const rlimit full{100, usual.rlim_max};
    // By default this signal ends the process when a write passes the limit. Ignored, it lets the
    // write fail with an error instead, so it is set before the limit and restored after it.
    const auto before = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    user.Click("E-mail");
    setrlimit(RLIMIT_FSIZE, &usual);
    signal(SIGXFSZ, before);
    // Both customers are named in one message, and neither a mail nor a last statement date is
    // left behind.
    Told("Ann\nBob");
    EXPECT_TRUE(OutBox::List().empty());
    EXPECT_TRUE(BillingPrefs::GetLastStmtDate().IsZero());
}

TEST_F(Statements, TheOpenWindowTakesUpTheNextCustomerAndComesBackWithTheDesktop) {
    for (const char* name : {"Ann", "Bob"}) {
        const std::string command = "kxw:statements?Name=" + std::to_string(Customer(name).GetRecNum());
        // The second command finds the window open and has to put Bob in place of Ann there.
        ScriptThread::Step([&] { ExecuteCommand(command.c_str()); });
        user.Expect("7009", name);
    }
    ScriptThread::Step([] { SendMessageA(FrontFormWindow()->handle, kWmFormEvent, kFormSaveDesktop, 0); });
    user.Close();
    // A single Close leaves no window, which shows that the second command did not open another.
    // The desktop was saved while the window still stood, so it can come back.
    ASSERT_EQ(FrontFormWindow(), nullptr);
    ScriptThread::Step([] { RestoreDesktop(); });
    ASSERT_NE(FrontFormWindow(), nullptr);
    EXPECT_STREQ(FrontFormWindow()->title, "Create Statements");
}

TEST_F(Statements, AChargeWithoutAnInvoiceIsNamedAndStandsInNoWindow) {
    CCombinedStmtCharges* charge = nullptr;
    ASSERT_EQ(CCombinedStmtCharges::Create(new TXNConfirm, &charge), kOk);
    CTarget* line = nullptr;
    charge->SetName(Customer("Ann"));
    charge->SetDate(Day(1, 6));
    charge->AddTarget(&line);
    // No price is set, so the charge takes the item's 100, which the print shows below.
    static_cast<CItemTarget*>(line)->SetItem(service);
    EXPECT_EQ(charge->SaveKeepEditing(true), kOk);
    charge->Destroy();

    user.Open("Create Statements");
    user.Click("All open transactions as of Statement Date");
    user.Click("Print");
    const std::string text = PrintedText(PdfOutput::GetLastFile());
    EXPECT_EQ(Count(text, "Statement Charge"), 1u) << text;
    EXPECT_GT(Count(text, "$100.00"), 0u);
    user.Close();
    user.Open("Find");
    user.Type("Name", "Ann");
    user.Click("Find");
    user.Click("Open");
    // There is no window for such a charge, so Find answers with a message instead of opening it.
    Told("register");
}

TEST_F(Statements, PointToRemindersOnlyWhereThoseAreSwitchedOn) {
    constexpr char kLink[] = "Go to payment reminders";
    Customer("Ann");
    user.Open("Create Statements");
    EXPECT_EQ(Count(user.Window(), kLink), 0u);
    user.Close();
    // Written while the window is closed; the next one opened shows the link.
    Settings("[PaymentReminders]\nEnabled=1\n");
    user.Open("Create Statements");
    // Without this variable there is no service to go to, and the link ends in a message with no
    // window left open.
    unsetenv("BRENNICK_REMOTE");
    user.Click(kLink);
    Told("No service for payment reminders");
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

TEST_F(Statements, WhoOwesNothingGetsNoneIfThatIsChosen) {
    // Has an address, so a missing one cannot be the reason that nothing is sent.
    Customer("Ann", "ann@example.com");
    user.Open("Create Statements");
    user.Click("One Customer");
    user.Type("7009", "Ann");
    user.Click("with a zero balance");
    user.Click("E-mail");
    Told("no statement to send");
    EXPECT_TRUE(OutBox::List().empty());
}

TEST_F(Statements, OneIsLookedThroughBeforeItIsSent) {
    Customer("Ann", "ann@example.com");
    Invoice("Ann", "11", Day(1, 6));
    user.Open("Create Statements");
    user.Click("E-mail");
    // No company address is set in this test, so it is asked for first; the answer is stored at
    // once, while the out box is still empty until Send.
    EXPECT_GT(Count(FormWinGetObjHandle(FrontFormWindow(), 2)->title.c_str(), "Your company"), 0u);
    user.Type("1", "office@example.com");
    user.Press(kKeyEnter);
    EXPECT_STREQ(PrefGetPrefHandle()->GetCompanyEmail().c_str(), "office@example.com");
    EXPECT_TRUE(OutBox::List().empty());
    user.Click("Send");
    if (!user.Message().empty()) Told("waits in the out box");  // until that tip is switched off
    ASSERT_EQ(OutBox::List().size(), 1u);
    // This heading is looked for in the message together with its PDF, so finding it shows that
    // the statement came along.
    EXPECT_GT(Count(Read(OutBox::List()[0]), "Over 90 days"), 0u);
}

TEST_F(Statements, CriteriaAreStoredAndRead) {
    CStatementCriteria criteria, read;
    criteria.startDate = Day(1, 5);
    criteria.endDate = criteria.statementDate = Day(31, 5);
    criteria.custJob = Customer("Ann");
    criteria.styleRecNum = 5;
    criteria.account = receivables;
    criteria.printsDueDate = 1;

    // The second version knew no more, and had one receivables account.
    const int32_t dates[] = {20250501, 20250531, 20250531};
    // The customer comes first and the style, 5, last. The cast holds as long as the record number
    // fits in 16 bits, which it does in a new company.
    const int16_t rest[] = {int16_t(criteria.custJob.GetRecNum()), 0, 0, 5};
    std::string blob(reinterpret_cast<const char*>(dates), sizeof dates);
    blob.append(reinterpret_cast<const char*>(rest), sizeof rest);
    EXPECT_EQ(read.LoadFromBlob(blob, 2), kOk);
    // The account and the printed due date are not in these 20 bytes, so for the two to be equal
    // the reader has to fill in receivables and 1 itself.
    EXPECT_TRUE(read == criteria);
    // A version number it does not know is refused.
    EXPECT_EQ(read.LoadFromBlob(blob, 7), kErrFailure);

    criteria.kind = StatementOptions::kOpenTransactions;
    // Does not fit in one byte, so a narrower field would be noticed.
    criteria.daysPastDue = 300;
    criteria.suppressesBelow = criteria.suppressesInactive = 1;
    criteria.threshold = String2Bal("1234.56");
    StatementMessage message;
    criteria.Save(message);
    // Goes into the object that still holds the older values, so each field changed above has to
    // be overwritten for the two to match.
    read.Load(message);
    EXPECT_TRUE(read == criteria);
}

}  // namespace
