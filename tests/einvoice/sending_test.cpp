// An invoice goes online with its e-mail and stays in step there; what is refused, and what else gets
// between.

#include <list>

#include "host/books/catalogmodel/currency.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/services/jobqueue/taskqueue.h"
#include "src/billing/batchinvoices.h"
#include "tests/einvoice/onlinetest.h"

using namespace KxEnumerations;

namespace {

// Its absence shows that a mail has no web link at all. Where one particular link is meant, the
// tests compare with LinkOf.
constexpr char kAnyLink[] = "https://";

TEST_F(OnlineTest, TheMessageHasLinkAndPdfAndTheNetworkTheSame) {
    struct : CNotify<CNotifyPaymentsIdentitySetup> {
        // Sources are appended and not replaced, so a second notice for the same mail would make
        // the string longer and fail the comparison.
        std::string source;
        void Notify(const CNotifyPaymentsIdentitySetup* data) override { source += data->source; }
    } told;
    const uint32_t invoice = NewFor("Ann:Porch");
    Open(invoice);
    user.Click("E-mail Invoice");
    user.Click("Cancel");
    EXPECT_EQ(told.source, "");
    user.Click("E-mail Invoice");
    user.Click("Send");
    EXPECT_EQ(told.source, "EINVOICE_SEND");
    user.Close();

    // Each online invoice reads as number, state, amount and what is still due. The payment of 30
    // further down turns only the last 100.00 into 70.00.
    EXPECT_EQ(Online(), "1 open 100.00 100.00");
    const std::vector<std::string> mail = TakeMail();
    // One mailed invoice gives two entries, the text and then its PDF.
    ASSERT_EQ(mail.size(), 2u);
    EXPECT_THAT(mail[0], HasSubstr("View and pay Invoice 1 online:\r\n" + LinkOf(0) + "\r\n"));
    // Comparing inside EXPECT_TRUE keeps the bytes of the PDF out of the message when this fails.
    EXPECT_TRUE(mail[1].starts_with("%PDF") && UploadedPdf() == mail[1]);

    Pay("Ann:Porch", "30", Day(5, 3), LoadTransaction(invoice)->GetSourceTargRecNum());
    // The payment alone has changed what is due online; the invoice has not been sent again yet.
    EXPECT_EQ(Online(), "1 open 100.00 70.00");
    Send(invoice);
    EXPECT_THAT(TakeMail().at(0), AllOf(HasSubstr("70.00"), Not(HasSubstr("100.00")))) << "what is still due";
}

TEST_F(OnlineTest, SomeGoWithoutALink) {
    // Makes and sends a new invoice each time. The mail must still go out with its PDF, and Online
    // has to be empty, so no invoice of an earlier case may have gone online either.
    const auto goesWithout = [this](const char* customer) {
        Send(NewFor(customer));
        const std::vector<std::string> mail = TakeMail();
        return mail.size() == 2 && mail[0].find(kAnyLink) == std::string::npos && Online().empty();
    };
    Manager::StoreOnlinePayOption(Customer("Off", "off@example.com"), EINVOICE_PAYMENT_PREF_OFF);
    EXPECT_TRUE(goesWithout("Off"));
    // No option is stored for the job here, and it goes without a link as its customer does.
    EXPECT_TRUE(goesWithout("Off:Job"));
    for (const char* setting :
         {"RefuseSignIn=1", "RefuseLink=1", "Enabled=0", "PaymentsAccount=0", "CompanyID="}) {
        settings.Set(setting);
        EXPECT_TRUE(goesWithout("Ann")) << setting;
    }
    // Ends the last refusal, so that the sample company alone accounts for the next missing link.
    settings.Set("");
    PrefGetPrefHandle()->SetCurrentFileIsSample(true);
    EXPECT_TRUE(goesWithout("Ann"));
    // Put back at once, or it could be the reason why the customer abroad gets no link.
    PrefGetPrefHandle()->SetCurrentFileIsSample(false);

    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro(GetCurrencyListPtr()->FindByName("Euro"));
    // The list may have the euro already, and then that entry is used as it is.
    if (euro.IsNotValid()) {
        euro.SetName("Euro");
        euro.SetCode("EUR");
        ASSERT_TRUE(euro.Save());
    }
    CName abroad = Customer("Abroad", "far@example.com");
    abroad.SetCurrency(euro);
    ASSERT_TRUE(abroad.Save());
    EXPECT_TRUE(goesWithout("Abroad"));
    // Shows that the foreign currency of the customer is what counts, not the setting for several
    // currencies. It has to come last: Ann's invoice is online from here on, so goesWithout could
    // not hold again.
    EXPECT_FALSE(goesWithout("Ann"));
}

TEST_F(OnlineTest, ACompanyWithoutAnAddressIsAskedForIt) {
    PrefGetPrefHandle()->SetCompanyEmail("");
    Open(NewFor("Ann"));
    user.Click("E-mail Invoice");
    // This field belongs to the question that comes ahead of the message. The message itself is
    // sent only after OK.
    user.Type("E-mail", "office@hill.example");
    user.Click("OK");
    user.Click("Send");
    EXPECT_EQ(Online(), "1 open 100.00 100.00");
}

TEST_F(OnlineTest, AnOutsideProgramChangesTheOnlineCopyOnlyWhereItMay) {
    const uint32_t invoice = NewFor("Ann");
    Send(invoice);
    // Loaded after the sending, so this copy is of an invoice that is already online.
    const StoredTransaction sent = LoadTransaction(invoice);
    int32_t status = 0;
    EXPECT_EQ(Manager::ProcessUpdateInvoiceRequest(Of(sent), status, true), kEInvoiceFailed);
    // The same call with the same invoice was refused just before; this setting is the only
    // difference.
    settings.Set("[EINVOICE]\nForceUpdateBalanceFromSDK=1");
    EXPECT_EQ(Manager::ProcessUpdateInvoiceRequest(Of(sent), status, true), kEInvoiceDone);
}

TEST_F(OnlineTest, ARefusedUpdateOffersToRetryUnlessItIsNotAuthorised) {
    const uint32_t invoice = NewFor("Ann");
    Send(invoice);
    TakeMail();
    settings.Set("RefuseUpdate=1");
    Open(invoice);
    // The update is tried while the message is being prepared, so both questions come before Send.
    // The refusal still stands at the first "Try Again", which is why the question returns.
    user.Click("E-mail Invoice");
    Told("could not be brought up to date", "Try Again");
    Told("could not be brought up to date", "Go On Without");
    user.Click("Send");
    EXPECT_THAT(TakeMail().at(0), Not(HasSubstr(kAnyLink)));
    // Going on without the link concerns this one mail; the invoice keeps the link it has stored.
    EXPECT_EQ(LoadTransaction(invoice)->GetOnlineInvoiceId()->c_str(), LinkOf(0));

    user.Click("E-mail Invoice");
    // The refusal is lifted while the question is still open, so this time the retry gets through
    // and the mail has the old link.
    settings.Set("");
    user.Answer("Try Again");
    user.Click("Send");
    user.Close();
    EXPECT_THAT(TakeMail().at(0), HasSubstr(LinkOf(0)));

    // With this refusal no question is answered on the way: the mail simply goes out without a
    // link.
    settings.Set("RefuseUpdate=401");
    Send(invoice);
    EXPECT_THAT(TakeMail().at(0), Not(HasSubstr(kAnyLink)));
}

TEST_F(OnlineTest, ARefusedVoidOrDeletionNamesTheInvoiceAndHoldsInTheBooks) {
    const uint32_t first = NewFor("Ann"), second = NewFor("Ann", "40"), third = NewFor("Ann", "7");
    for (uint32_t invoice : {first, second, third}) Send(invoice);
    // Several settings can hold at once, one on each line.
    settings.Set("RefuseVoid=1\nRefuseDelete=1\nRefuseUpdate=1");
    Open(first);
    user.Click("Void Invoice");
    // The void reaches the network with the saving, so the refusal is told here and not at the
    // click before.
    user.Click("Save & Close");
    Told("Invoice 1 to Ann is void in your books");
    Open(second);
    user.Click("Delete Invoice");
    user.Answer("Yes");
    Told("Invoice 2 to Ann is deleted from your books");
    user.Close();
    // A void invoice stays in the books with 0.00, while a deleted one is gone from them.
    EXPECT_EQ(Invoices(), "1 Ann 0.00, 3 Ann 7.00");

    settings.Set("");
    Open(third);
    user.Click("Delete Invoice");
    user.Answer("Yes");
    // The refused void and deletion have left the first two open online at their full amounts. The
    // third deletion was let through; the network keeps that invoice, marked as deleted, with its
    // amounts.
    EXPECT_EQ(Online(), "1 open 100.00 100.00, 2 open 40.00 40.00, 3 deleted 7.00 7.00");
}

TEST_F(OnlineTest, ACopyIsAnInvoiceOfItsOwn) {
    const uint32_t invoice = NewFor("Ann");
    Send(invoice);
    Open(invoice);
    user.Click("Copy Invoice");
    user.Close();
    user.Open("invoice");
    user.Click("Paste Invoice");
    // An amount of its own tells the copy from its original in the online list.
    user.Cell(1, "Amount", "55");
    user.Click("E-mail Invoice");
    user.Click("Send");
    EXPECT_EQ(Online(), "1 open 100.00 100.00, 2 open 55.00 55.00");
    EXPECT_NE(LinkOf(0), LinkOf(1));
}

TEST_F(OnlineTest, ABatchAsksNoPasswordOfClosedBooksForALink) {
    NewFor("Ann");
    // The password makes changes in the closed period a matter for a question, yet the link has to
    // get into the invoice while the batch runs without one.
    SetClosingDate(Day(31, 12), "secret");
    // Marks every invoice for sending directly in the database, without going through its window.
    Sql("UPDATE master SET toBeSent = 1").Run();
    user.Open("Out Box");
    user.Click("Send All Forms");
    Told("1");
    EXPECT_THAT(TakeMail().at(0), HasSubstr(LinkOf(0)));
}

TEST_F(OnlineTest, AnInvoiceThatIsBeingChangedTakesItsLinkUp) {
    const uint32_t invoice = NewFor("Ann");
    {
        Open(invoice);
        user.Type("Memo", "Being changed");
        // This copy lives only inside the block, so it is gone before the window saves its own.
        const StoredTransaction sent = LoadTransaction(invoice);
        Manager::RefreshOnlineInvoice(sent.get());
        // The loaded copy gets the link although the window has unsaved changes to the same
        // invoice.
        EXPECT_EQ(sent->GetOnlineInvoiceId()->c_str(), LinkOf(0));
        EXPECT_EQ(Manager::ProcessEInvoiceTokenRequest(Of(sent)), kEInvoiceFailed);
    }
    user.Click("Save & Close");
    EXPECT_STREQ(LoadTransaction(invoice)->GetMemo(), "Being changed");
    // No new link can be had from here on, so the one in the next mail must have been stored with
    // the invoice and must have survived the window's saving.
    settings.Set("RefuseLink=1");
    Send(invoice);
    EXPECT_THAT(TakeMail().at(0), HasSubstr(LinkOf(0)));

    settings.Set("");
    // This invoice was never sent: asking for its link is enough to put it online, as the second
    // one.
    const Util::TString made = Manager::GetPortalLink(Of(LoadTransaction(NewFor("Ann"))), true);
    EXPECT_EQ(made.c_str(), LinkOf(1));
}

// --- Several at once ---

std::string g_secondFactors;

TEST_F(OnlineTest, ThoseThatWaitGetTheirLinksAndNobodyIsAsked) {
    const LibraryEntry spy(
        "ManagedExtensions.dll", "ShowPreMFAForPayments",
        +[](int32_t mode) { g_secondFactors += std::to_string(mode); });
    Manager::StoreOnlinePayOption(Customer("Bob", "bob@example.com"), EINVOICE_PAYMENT_PREF_CARD_ON);
    const uint32_t invoices[] = {NewFor("Ann"), NewFor("Bob", "20"), NewFor("Ann", "30")};
    // The last invoice goes online first and so has LinkOf(0); the two that wait get LinkOf(1) and
    // LinkOf(2) in the batch.
    Send(invoices[2]);
    TakeMail();
    Sql("UPDATE master SET toBeSent = 1").Run();
    SetBatchInvoiceCreationDone(true);
    // Set only after the third invoice is online. In the batch a refused update brings up no
    // question, and that invoice's mail still has its link.
    settings.Set("RefuseUpdate=1");
    user.Open("Out Box");
    user.Click("Send All Forms");
    Told("3");
    const std::vector<std::string> mail = TakeMail();
    // Three invoices with a text and a PDF each, so the texts are at 0, 2 and 4.
    ASSERT_EQ(mail.size(), 6u);
    EXPECT_THAT(mail[0], HasSubstr(LinkOf(1)));
    EXPECT_THAT(mail[2], HasSubstr(LinkOf(2)));
    EXPECT_THAT(mail[4], HasSubstr(LinkOf(0)));
    // The network lists invoices in the order they went online: Ann's third, Ann's first, then
    // Bob's, whose own option shows here.
    EXPECT_EQ(LocalNetwork().Invoices()[2].means, "card");
    // The modes are strung together in the order of the calls, so an additional call would show as
    // well.
    EXPECT_EQ(g_secondFactors, "23");
}

TEST_F(OnlineTest, LettersAboutInvoicesHaveTheirLinks) {
    const std::string first = std::to_string(NewFor("Ann")), second = std::to_string(NewFor("Ann"));
    // A list builds each entry in place and never moves it afterwards, so the entries stay where
    // they were made until the test ends.
    std::list<LibraryEntry> texts;
    texts.emplace_back(
        "ManagedExtensions.dll", "GetFromEmail", +[] { return strdup("office@hill.example"); });
    for (const char* entry : {"GetCCEmail", "GetBCCEmail", "GetOverdueSub", "GetOverdueText",
                              "GetAlmostDueSub", "GetAlmostDueText"})
        texts.emplace_back(
            "ManagedExtensions.dll", entry, +[] { return strdup(""); });
    const auto run = [](const std::string& command) {
        ScriptThread::Step([command] { ExecuteCommand(command.c_str()); });
    };
    // The customer's record number is the name of the argument, and the invoices are its value,
    // separated by semicolons.
    const std::string remind =
        "kxw:sendemail_toall_payme?type=O&" + std::to_string(Customer("Ann").GetRecNum()) + "=";
    run(remind + first + ";" + second);
    // A reminder about two invoices has no link; the same reminder about one of them has.
    EXPECT_THAT(TakeMail().at(0), Not(HasSubstr(kAnyLink)));
    run(remind + first);
    EXPECT_THAT(TakeMail().at(0), HasSubstr(LinkOf(0)));
    // Here the invoices are separated by an encoded space. This letter is shown first and needs a
    // click to go, and it has a link for each invoice.
    run("kxw:batch_send_forms_payme?recnum=" + first + "%20" + second);
    user.Click("Send");
    EXPECT_THAT(TakeMail().at(0), testing::AllOf(HasSubstr(LinkOf(0)), HasSubstr(LinkOf(1))));
}

// --- The PDF ---

TEST_F(OnlineTest, AnUploadGoesOnWhenTheCompanyCloses) {
    settings.Set("DelayUpload=1");
    // Noted now, because once the other company is open the network's file is a different one.
    const std::string network = LocalNetwork::FileOfCompany();
    Send(NewFor("Ann"));
    const std::string pdf = TakeMail().at(1);
    // Closes the first company while its upload is still held back. The upload has to be finished
    // by then, not dropped.
    ScriptThread::Step([this] { CreateCompany(PathOf("other.brn").c_str()); });
    EXPECT_EQ(Manager::m_funptrUploadInvoiceToZELNET, nullptr);
    EXPECT_TRUE(UploadedPdf(network) == pdf);
    // The company that is open now has nothing online, which is why the PDF was looked up through
    // the noted file.
    EXPECT_EQ(Online(), "");
}

TEST_F(OnlineTest, APdfGoesAtOnceOrIntoTheQueue) {
    using Queue = DBTaskQueue::DBTaskQueueManagement;
    const StoredTransaction invoice = LoadTransaction(NewFor("Ann"));
    const std::string file = PathOf("a.pdf");
    // The last argument decides between sending at once and handing the file to the queue.
    const auto upload = [&](bool inThread) {
        return Manager::ProcessSendPDFToZELNETRequest(Of(invoice), file.c_str(), inThread);
    };
    Write(file, "first");
    EXPECT_EQ(upload(false), kEInvoiceNoPdf);  // it is not online
    // The file is used up even when the upload fails, so each further attempt has to write it
    // again.
    EXPECT_FALSE(std::filesystem::exists(file));
    Manager::RefreshOnlineInvoice(invoice.get());
    settings.Set("RefuseSignIn=1");
    Write(file, "refused");
    GetFormsLibrary().UploadInvoicePDF(invoice.get(), file.c_str());
    EXPECT_FALSE(std::filesystem::exists(file));
    settings.Set("");

    std::vector<DBTaskQueue::Task> tasks;
    // Stands in for the queue and only records what it is given, so nothing recorded here is ever
    // carried out.
    Queue::queue = [&](const DBTaskQueue::Task& task) { return tasks.push_back(task), Util::Status(); };
    // There is no file at this point: the request fails and leaves no task, as the count of one
    // further down confirms.
    EXPECT_EQ(upload(true), kEInvoiceNoPdf);
    Write(file, "second");
    EXPECT_EQ(upload(true), kEInvoiceDone);
    // A queue that throws must not lose the PDF: the request then sends it at once and still
    // reports success.
    Queue::queue = [](const auto&) -> Util::Status { throw DBTaskQueue::CTaskQueueException("full"); };
    EXPECT_EQ(upload(true), kEInvoiceDone);
    Queue::queue = nullptr;
    // The recorded task was never run, so this text came by way of the request whose queue threw.
    EXPECT_EQ(UploadedPdf(), "second");

    ASSERT_EQ(tasks.size(), 1u);
    // The task data is JSON with its slashes escaped, and the raw string keeps those backslashes
    // as they are.
    EXPECT_THAT(tasks[0].data.c_str(), HasSubstr(R"(","domainid":")" + LocalNetwork().Invoices()[0].domainId +
                                                 R"(","pdfpath":"\/tmp\/)"));
    Sql days("SELECT unixepoch(?) - unixepoch(?)");
    ASSERT_TRUE(days.With(tasks[0].expiry, tasks[0].time).Next());
    // The expiry is 45 days after the task's time: 45 times 86,400 is 3,888,000 seconds.
    EXPECT_EQ(days.Int(0), 45 * 86'400);
}

// --- Other programs ---

struct Player {
    // Writes the script beside the company file and starts the program on both, without waiting
    // for it. Every user has to call Wait at some point, which also clears the ended process away.
    Player(const std::string& company, const std::string& lines) {
        const std::string script = company + ".play";
        CompanyTest::Write(script, lines);
        const char* arguments[] = {kBrennickProgram, "play", script.c_str(), company.c_str(), nullptr};
        posix_spawn(&process, kBrennickProgram, nullptr, nullptr, const_cast<char**>(arguments), environ);
    }
    // Gives the raw status of waitpid and not an exit code: 0 means a normal end with code 0, a
    // killed process gives something else, and -1 remains if there was nothing to wait for.
    int Wait() const {
        int status = -1;
        waitpid(process, &status, 0);
        return status;
    }
    pid_t process = 0;
};

TEST_F(OnlineTest, AKillBeforeTheLinkIsStoredLeavesOneOnlineInvoice) {
    const uint32_t invoice = NewFor("Ann");
    // The delay holds the link back long enough for the kill to fall between the network's having
    // the invoice and the books' storing its link.
    const Player other(PathOf("books.brn"),
                       "setting OnlineInvoicing DelayLink 100\nopen invoice 1\nclick \"E-mail Invoice\"\n");
    while (Online().empty()) {
        // Gives 0 as long as the other program runs. If it ended early the loop would never
        // finish, so the test stops here instead.
        ASSERT_EQ(waitpid(other.process, nullptr, WNOHANG), 0);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    // This signal can't be caught, so the other program has no chance to store anything on its way
    // out.
    kill(other.process, SIGKILL);
    other.Wait();
    const std::string link = LinkOf(0);
    EXPECT_TRUE(LoadTransaction(invoice)->GetOnlineInvoiceId()->IsEmpty());
    Send(invoice);
    // Sending again takes up the online invoice that the killed program left behind, with the same
    // link, and makes no second one.
    EXPECT_EQ(Online(), "1 open 100.00 100.00");
    EXPECT_THAT(TakeMail().at(0), HasSubstr(link));
}

// The other one's own update is refused, so it is this one that tells the network.
TEST_F(OnlineTest, ASecondProgramUpdatesTheSameOnlineInvoice) {
    Send(NewFor("Ann"));
    const std::string link = LinkOf(0);
    // Wait holds the test until the other program has ended, so the amount of 130 is in the books
    // before the changes are read.
    EXPECT_EQ(Player(PathOf("books.brn"),
                     "setting OnlineInvoicing RefuseUpdate 1\nopen invoice 1\ncell 1 Amount 130\n"
                     "click \"Save & Close\"\nanswer \"Don't Send\"\n")
                  .Wait(),
              0);
    // Reading the changes is what makes this program pass the new amount on; until then the
    // network still had 100.00.
    ScriptThread::Step([] { ReadForeignChanges(); });
    EXPECT_EQ(Online(), "1 open 130.00 130.00");
    EXPECT_EQ(LinkOf(0), link);
}

TEST_F(OnlineTest, AProgramThatEndsFinishesItsUpload) {
    NewFor("Ann");
    EXPECT_EQ(Player(PathOf("books.brn"),
                     "setting OnlineInvoicing DelayUpload 1\nopen invoice 1\nclick \"E-mail Invoice\"\nclick "
                     "Send\nanswer OK\n")
                  .Wait(),
              0);
    // The upload was delayed when the script came to its end, so the matching PDF shows that the
    // program stayed until it was done.
    EXPECT_TRUE(LocalNetwork().Invoices().at(0).pdf == TakeMail().at(1));
}

// --- The payments account ---

TEST_F(OnlineTest, ACustomerWhomAnotherUserIsChangingKeepsHisOptionAndTheOthersGetTheNewOne) {
    CName bob = Customer("Bob");
    Customer("Carl");
    // Held by this program all the while the other one runs. The other program can't change Bob,
    // yet it still has to end normally and change the rest.
    ASSERT_TRUE(bob.AcquireWriteLock(nullptr));
    EXPECT_EQ(Player(PathOf("books.brn"),
                     "open preferences\nclick Payments\nclick \"Bank transfer\"\n"
                     "click \"Apply these ways to all customers\"\nclick Save\n")
                  .Wait(),
              0);
    // The options are compared only after this program has taken in what the other one wrote.
    ScriptThread::Step([] { ReadForeignChanges(); });
    EXPECT_EQ(Customer("Bob").GetEInvoicePaymentOptions(), EINVOICE_PAYMENT_PREF_COMPANY_DEFAULT);
    for (const char* other : {"Ann", "Carl"})
        EXPECT_EQ(Customer(other).GetEInvoicePaymentOptions(), EINVOICE_PAYMENT_PREF_CARD_ON) << other;
}

TEST_F(OnlineTest, TheBridgeHearsWhenTheAutomaticLogonIsSwitched) {
    // Static, so that the lambda can use it without a capture and still become a plain function
    // pointer.
    static std::string heard;
    const LibraryEntry spy(
        "ManagedExtensions.dll", "UpdatePaymentsCacheOnPreferenceChange",
        +[](bool isOn) { heard += isOn ? "on " : "off "; });
    SalesPrefs().SetAutoLogonToServices(true);
    // A change of another preference in between, which the bridge must not be told of.
    PrefGetPrefHandle()->SetWarnOnEdit(true);
    SalesPrefs().SetAutoLogonToServices(false);
    EXPECT_EQ(heard, "on off ");
}

TEST_F(OnlineTest, WithoutASingleAccountTheUserHearsHowItStands) {
    settings.Set("PaymentsAccount=0");
    EXPECT_FALSE(Manager::IsSubscribedToPayments());
    SalesPrefs().SetStavnetEmail("pay@hill.example");
    // The status is stored before the click, because the click decides by it what the user is
    // told.
    const auto tick = [this](const char* status) {
        SalesPrefs().SetpaymentAccountMigrationStatus(status);
        user.Click("Credit Card");
    };
    Open(NewFor("Ann"));
    user.Click("Turn on");
    tick("Not Migrated");
    Told("has to be moved");
    tick("");
    Told("not ready");
    tick("Not Eligible");
    user.Click("Cancel");
    // The case of the status makes no difference: both spellings lead to the same question, which
    // is left once with Cancel and once with "Apply Now".
    tick("not eligible");
    user.Click("Apply Now");
    Told("can't sign up from here");
}

}  // namespace
