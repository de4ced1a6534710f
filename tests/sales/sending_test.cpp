// Messages that carry forms: what stands in their files, and that nothing counts as sent that isn't there.

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/services/addonfunctions/formbyhand.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/mailclientlink/outbox.h"
#include "src/sales/invoice.h"
#include "src/styleforms/batchsending.h"
#include "tests/support/printedtext.h"
#include "tests/support/salestest.h"

using namespace testing;

namespace {

// The headers of a file, folded lines joined.
std::string Headers(const std::string& file) {
    // The first blank line ends the headers. The two characters added keep the line end of the
    // last header, so a search for a whole line with its ends finds that one as well.
    std::string headers = file.substr(0, file.find("\r\n\r\n") + 2);
    // Only the line break is erased and the blank after it stays, so "a", a fold and "b" become "a
    // b". The search starts over until no fold is left.
    for (size_t fold; (fold = headers.find("\r\n ")) != std::string::npos;) headers.erase(fold, 2);
    return headers;
}

TEST(MailFileTest, NoTextGetsIntoTheHeadersThatCouldEndThem) {
    MailFile mail;
    // Quotes, a line break and a letter beyond ASCII in one name: the quotes vanish, the break
    // must not start a header, and the rest has to be coded.
    mail.fromName = "Müller \"Lamps\"\r\nBcc: spy@evil.example";
    mail.from = "office@lamps.example";
    mail.to = "a@b.example; c@d.example";
    mail.subject = "Invoice 7\r\nBcc: spy@evil.example";
    mail.attachments.push_back({"Rechnung für\nX: \"1\".pdf", "%PDF"});
    const std::string file = mail.Text(), headers = Headers(file);
    EXPECT_THAT(headers, HasSubstr("\r\nTo: a@b.example, c@d.example\r\n"));
    // Both characters of the line break become blanks, hence the two before "Bcc". The words stay
    // in the subject but can't begin a line.
    EXPECT_THAT(headers, HasSubstr("\r\nSubject: Invoice 7  Bcc: spy@evil.example\r\n"));
    EXPECT_THAT(headers, HasSubstr("\r\nFrom: =?utf-8?B?TcO8bGxlciBMYW1wc"));  // "Müller Lamps"
    // Looked for in the whole file and not only in its headers, because an attachment has headers
    // of its own further down that carry its name.
    EXPECT_THAT(file, Not(HasSubstr("\nBcc:")));
    EXPECT_THAT(file, Not(HasSubstr("\nX:")));
    EXPECT_THAT(file, HasSubstr("\r\nJVBERg==\r\n"));  // "%PDF"
}

TEST(MailFileTest, ASenderIsOneAddressAndNoLineIsTooLong) {
    // The limit for header lines with coded words in the mail standard; the test holds every line
    // of the file to it.
    constexpr size_t kLongestWithCodedWords = 76;
    MailFile mail;
    mail.fromName = "Miller,\tSmith";
    mail.from = std::string(60, 'a') + "@b.example";
    mail.subject = "Rechnung 7 von Jørgen Ærø, Søn og Datters Lampefabrik i Ærøskøbing, mit vielen Grüßen";
    const std::string file = mail.Text();
    // The comma would part two addresses, so the name is quoted, and its tab becomes a blank. The
    // address has 70 characters: with the name the line would reach 94, so it is folded before the
    // bracket and has 73.
    EXPECT_THAT(file, HasSubstr("\r\nFrom: \"Miller, Smith\"\r\n <" + mail.from + ">\r\n"));
    std::istringstream lines(file);
    // getline cuts at the line feed and leaves the carriage return, which is taken off the count.
    // A blank line still holds that one character, so the difference doesn't fall below zero.
    for (std::string line; std::getline(lines, line);) EXPECT_LE(line.size() - 1, kLongestWithCodedWords);
}

TEST(MailFileTest, AddressesAreLegalOrRefused) {
    for (const char* legal : {"anna@example.com", "info@müller.example", "a.b+c@x.example"})
        EXPECT_TRUE(IsMailAddress(legal)) << legal;
    // Apart from missing parts these are characters that would mean something else in a header:
    // line ends, brackets, a blank, a second @ and a control character.
    for (const char* refused :
         {"", "anna", "@example.com", "anna@", "a@b@c", "a b@c.example", "a@c.example\n",
          "a@c.example\r\nBcc: x@y.example", "<a@c.example>", "a@c.\x7F"})
        EXPECT_FALSE(IsMailAddress(refused)) << refused;
    // Comma and semicolon both part addresses, blanks around them are dropped, and the empty piece
    // between the two signs or after the last one doesn't count.
    EXPECT_THAT(MailAddresses(" a@b.example ,; c@d.example;"), ElementsAre("a@b.example", "c@d.example"));
}

// Messages end as files in the Out Box folder, so these tests compare three things: the result of
// a send or command, the files that lie there, and how the invoice says it was sent. The helpers
// read the last two afresh at each call. A refused or failed send has to leave both as they were.
struct SendingTest : SalesTest {
    static uint32_t FindInvoice(const char* number) {
        // Place 0 alone is asked for, so that an invoice isn't found once for each of its lines. A
        // number that isn't there gives 0.
        Sql row("SELECT master FROM line WHERE place = 0 AND document = ? AND view = ?");
        return row.With(number, TVIEW_INVOICE).Next() ? uint32_t(row.Int(0)) : 0;
    }
    static int32_t SentType(uint32_t recNum) {
        // Opened for looking only, from the record number, so the answer is what is stored and not
        // what a message object remembers.
        const MasterType master(recNum, kFeatureLookOnly, TVIEW_INVOICE);
        return TransactionSendForms(master).GetLastSentMessageType();
    }
    static std::vector<std::string> OutBoxNames() {
        std::vector<std::string> names;
        for (const auto& file : OutBox::List()) names.push_back(file.filename());
        return names;
    }
    static int32_t Run(const char* command) {
        return ScriptThread::StepFor([&] { return ExecuteCommand(command); }, kOk);
    }
    std::string Mail(const char* name) { return Headers(Bytes(OutBox::Folder() / name)); }
};

TEST_F(SendingTest, WhatCannotBeWrittenIsNotSent) {
    const uint32_t invoice = FindInvoice("1104");
    // A file takes the name that the folder should have, so the folder can't be made and both
    // kinds of message fail to write.
    Write(PathOf("no folder"), "a file");
    SalesPrefs().SetOutBoxFolder("no folder");
    ScriptThread::Step([&] {
        const StoredTransaction transaction = LoadTransaction(invoice);
        const std::unique_ptr<CMailMessage> mail(CMailMessage::Create(transaction.get()));
        EXPECT_EQ(mail->Send(), kErrFailure);
        const std::unique_ptr<CFaxMessage> fax(CFaxMessage::Create(transaction.get()));
        EXPECT_EQ(fax->Send(), kErrFailure);
        EXPECT_EQ(SentType(invoice), kNeverSent);

        SalesPrefs().SetOutBoxFolder("elsewhere");
        // The folder is good by now, so only the line break in the address can stop this message.
        // The same object sends once the address is right.
        mail->SetTOAddress("a@b.example\nBcc: x@y.example");
        EXPECT_EQ(mail->Send(), kErrNoMailAddress);
        EXPECT_EQ(SentType(invoice), kNeverSent);
        mail->SetTOAddress("a@b.example");
        EXPECT_EQ(mail->Send(), kOk);
        EXPECT_EQ(SentType(invoice), kSentByMail);
        EXPECT_EQ(fax->Send(), kOk);
        // The fax went after the mail, so it is the latest way although the mail was sent as well.
        EXPECT_EQ(SentType(invoice), kSentByFax);
    });
    EXPECT_TRUE(std::filesystem::exists(PathOf("elsewhere/Fax Invoice 1104 from Larkfield Lamps.txt")));
    // A fax leaves two files, the form and a note with its number, while a mail carries its form
    // inside one file.
    EXPECT_THAT(OutBoxNames(), ElementsAre("Fax Invoice 1104 from Larkfield Lamps.pdf",
                                           "Fax Invoice 1104 from Larkfield Lamps.txt",
                                           "Invoice 1104 from Larkfield Lamps.eml"));
}

TEST_F(SendingTest, AFormDoesntGoWhereAnEarlierOneWent) {
    ScriptThread::Step([] {
        const StoredTransaction transaction = LoadTransaction(FindInvoice("1104"));
        const std::unique_ptr<CPaperMailMessage> mail(CPaperMailMessage::Create(transaction.get(), false));
        EXPECT_EQ(mail->Send(), kOk);
        // The form is gone but a note with the same name and another address remains. If the
        // second send kept that note, the new form would go to somebody else.
        std::filesystem::remove(OutBox::Folder() / "Mail Invoice 1104 from Larkfield Lamps.pdf");
        Write(OutBox::Folder() / "Mail Invoice 1104 from Larkfield Lamps.txt", "Mail to:\nsomebody else");
        EXPECT_EQ(mail->Send(), kOk);
    });
    EXPECT_THAT(OutBoxNames(), ElementsAre("Mail Invoice 1104 from Larkfield Lamps.pdf",
                                           "Mail Invoice 1104 from Larkfield Lamps.txt"));
    EXPECT_THAT(Bytes(OutBox::Folder() / "Mail Invoice 1104 from Larkfield Lamps.txt"),
                HasSubstr("Lakeside Hotel"));
}

TEST_F(SendingTest, ANumberIsNoPathAndNothingIsWrittenOver) {
    // Dots and slashes of the path are dropped, so the file lands in the folder itself.
    EXPECT_EQ(OutBox::Put("../../Invoice a/b", ".eml", "1").filename(), "Invoice ab.eml");
    EXPECT_EQ(OutBox::Put("Invoice ab", ".eml", "2").filename(), "Invoice ab (2).eml");
    // The second message took a number into its name, and the first still has its own content.
    EXPECT_EQ(Bytes(OutBox::Folder() / "Invoice ab.eml"), "1");
    EXPECT_EQ(OutBox::Folder(), PathOf("Out Box"));
}

TEST_F(SendingTest, TheOutBoxIsForThoseWhoMayOpenTheCompany) {
    // The message takes the permissions of the company file. Its folder needs the execute bits
    // too, as nobody could enter it without them, hence 0770 beside 0660.
    constexpr auto kGroup = std::filesystem::perms(0660), kGroupOfFolder = std::filesystem::perms(0770);
    // Changed before the first message is put, because the folder is made along with it.
    std::filesystem::permissions(CompanyFile::Current()->Path(), kGroup);
    const std::filesystem::path message = OutBox::Put("Hello", ".eml", "1");
    EXPECT_EQ(std::filesystem::status(message).permissions(), kGroup);
    EXPECT_EQ(std::filesystem::status(OutBox::Folder()).permissions(), kGroupOfFolder);
}

TEST_F(SendingTest, AFormOpensWithItsNoteAndWhatSomebodyElseHasTakenIsMissed) {
    // Static, so that the lambda below can reach it without a capture. It therefore keeps its
    // content between runs of the test in one process and is cleared first.
    static std::vector<std::string> opened;
    opened.clear();
    GetUserContact().openFile = [](const char* path) {
        opened.push_back(std::filesystem::path(path).filename());
        return true;
    };
    const std::filesystem::path form = OutBox::Put("Invoice 7", ".pdf", "1");
    const std::filesystem::path note = OutBox::Put("Invoice 7", ".txt", "Fax to:\n555 0100\n\n\n");
    ScriptThread::Step([] { ExecuteCommand("kxw:batch_send_forms"); });
    // Form and note share a name and make one row. The addressee is the line after the heading of
    // the note.
    user.ExpectCell(1, "Customer or Vendor", "555 0100");
    user.Click("Open");
    EXPECT_THAT(opened, ElementsAre("Invoice 7.pdf", "Invoice 7.txt"));
    GetUserContact().openFile = nullptr;
    // Removed behind the back of the open window, which still lists the row until the user tries
    // to open it.
    std::filesystem::remove(form);
    std::filesystem::remove(note);
    user.Click("Open");
    user.ExpectMessage("This file is no longer there");
    user.Answer("OK");
    EXPECT_THAT(user.Window(), Not(HasSubstr("Invoice 7")));
}

TEST_F(SendingTest, TheBatchOfBillPaymentsLeavesWaitingInvoicesAlone) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Fitting");
    user.Click("To be e-mailed");
    user.Click("Save & Close");
    ScriptThread::Step([] { ExecuteCommand("kxw:batch_send_forms?batchSendViewType=3"); });
    // The batch is limited by its view type and leaves the invoice out. Opened by name, the window
    // lists it, so it was waiting all along.
    EXPECT_THAT(user.Window(), AllOf(HasSubstr("Out Box"), Not(HasSubstr("Invoice 1105"))));
    user.Open("Out Box");
    user.ExpectCell(1, "Message", "Invoice 1105");
}

TEST_F(SendingTest, ANewFormIsMarkedAsItsCustomerPrefers) {
    SalesPrefs().SetTobeEmailedAutoCheck(true);
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Expect("To be e-mailed", "No");  // samples are sent to nobody
    // The mark is worked out when a customer is chosen, so the change shows with the next one
    // typed and not on the customer already there.
    PrefGetPrefHandle()->SetCurrentFileIsSample(false);
    user.Type("Customer:Job", "Lakeside Hotel:Lobby");
    user.Expect("To be e-mailed", "Yes");
    ScriptThread::Step([] {
        CName customer(GetNameListPtr()->FindByName("Maple Design"));
        // The lock is taken before the change and given back after the save, so that the customer
        // is free when the form reads him.
        ASSERT_TRUE(customer.AcquireWriteLock(nullptr));
        customer.SetPreferredSendMethod(CName::kSendOnPaper);
        EXPECT_TRUE(customer.Save());
        customer.ReleaseWriteLock();
    });
    user.Type("Customer:Job", "Maple Design");
    user.Expect("To be e-mailed", "No");
}

// Whatever the company prefers for its new forms, and whether there are costs or not.
TEST_F(SendingTest, WhoAddsCostsSendsThemAsTheCustomerPrefers) {
    // Switched off, so that choosing a customer leaves the mark at No. A Yes further down can then
    // come only from adding costs.
    SalesPrefs().SetTobeEmailedAutoCheck(false);
    OpenInvoice();
    for (const auto& [customer, isMailed] : {std::pair{"Cooper Interiors", "Yes"}, {"Maple Design", "No"}}) {
        // Names from a structured binding are handed over as captures with their own names, since
        // C++17 doesn't let a lambda capture them directly. The first letter of the expected "No"
        // tells that the customer prefers paper.
        ScriptThread::Step([name = customer, prefersPaper = *isMailed == 'N'] {
            CName changed(GetNameListPtr()->FindByName(name));
            ASSERT_TRUE(changed.AcquireWriteLock(nullptr));
            changed.SetPreferredSendMethod(prefersPaper ? CName::kSendOnPaper : CName::kSendByMail);
            EXPECT_TRUE(changed.Save());
            changed.ReleaseWriteLock();
        });
        user.Type("Customer:Job", customer);
        user.Expect("To be e-mailed", "No");
        user.Click("Add Time/Costs...");
        user.Answer("OK");
        user.Expect("To be e-mailed", isMailed);
        // Brings the form back to its start, so that the mark of the first customer doesn't carry
        // over to the second.
        user.Click("Revert");
    }
}

TEST_F(SendingTest, APendingInvoiceGoesOutInNoWay) {
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Fitting");
    user.Click("To be e-mailed");
    // Made pending after the box was clicked: the wish to mail it is already there and still must
    // not send anything.
    ScriptThread::Step([form] { EXPECT_EQ(form->Invoice().SetPending(true), kOk); });
    for (const char* command : {"email_form_now", "fax_form_now", "paper_mail_form_now", "send_form_now"}) {
        ScriptThread::Step([command] { ExecuteCommandInCurrentContext(command); });
        user.ExpectMessage("This transaction is pending");
        user.Answer("OK");
    }
    EXPECT_THAT(OutBoxNames(), IsEmpty());
}

TEST_F(SendingTest, WhoMayNotSendSendsInNoWay) {
    OpenInvoice(FindInvoice("1104"));
    // The right is withheld as long as this object lives. The invoice is opened before, so that
    // only the sending can be refused.
    const WithheldRight sending(kInvoices, kActionPrint);
    for (const char* command : {"email_form_now", "fax_form_now", "paper_mail_form_now"}) {
        ScriptThread::Step([command] { ExecuteCommandInCurrentContext(command); });
        user.ExpectMessage("permission");
        user.Answer("OK");
    }
    EXPECT_THAT(OutBoxNames(), IsEmpty());
}

// --- Batches, with texts that the bridge library would have ---

struct Refusal : CNotify<CNotifyDataSendBatch> {
    // While an object of this type is in scope a batch is called off: the command still ends with
    // kOk, but nothing reaches the Out Box.
    void Notify(const CNotifyDataSendBatch*) override { BatchSending::Refuse(); }
};

// A fresh copy from malloc for each call. The test keeps no pointer to it, so releasing it is up
// to whoever asked for the text.
char* Text(const char* text) {
    return strdup(text);
}

TEST_F(SendingTest, RemindersGoOutTogetherOrNotAtAll) {
    const int32_t customer = GetNameListPtr()->FindByName("Cooper Interiors");
    // The command names customers by number, each with the records of his invoices behind the
    // equals sign, parted by semicolons.
    std::string command = "kxw:sendemail_toall_payme?type=O&" + std::to_string(customer) + "=";
    {
        Sql row("SELECT master FROM line WHERE place = 0 AND view = ? AND name = ? LIMIT 2");
        for (row.With(TVIEW_INVOICE, customer); row.Next();) command += std::string(row.Text(0)) + ";";
    }
    const char* library = "ManagedExtensions.dll";
    // The plus turns a lambda into a plain function pointer. The text for what is almost due is
    // left out on purpose, so the first run fails before any message is written.
    const LibraryEntry entries[] = {
        {library, "GetFromEmail", +[] { return Text("office@lamps.example"); }},
        {library, "GetCCEmail", +[]() -> char* { return nullptr; }},
        {library, "GetBCCEmail", +[] { return Text(""); }},
        {library, "GetOverdueSub", +[] { return Text("Please pay"); }},
        {library, "GetOverdueText", +[] { return Text("It is late."); }},
        {library, "GetAlmostDueSub", +[] { return Text("Soon due"); }},
    };
    EXPECT_EQ(Run(command.c_str()), kErrFailure);  // one text can't be had
    EXPECT_THAT(OutBoxNames(), IsEmpty());

    // With the last text there the batch runs. An empty text is one that can be had, and so is the
    // missing copy address.
    const LibraryEntry last(
        library, "GetAlmostDueText", +[] { return Text(""); });
    {
        const Refusal refusal;
        EXPECT_EQ(Run(command.c_str()), kOk);
        EXPECT_THAT(OutBoxNames(), IsEmpty());
    }
    // A name that is no number spoils the whole command, even though the customer before it is
    // fine.
    EXPECT_EQ(Run((command + "&somebody=1").c_str()), kErrBadArgument);
    EXPECT_THAT(OutBoxNames(), IsEmpty());
    EXPECT_EQ(Run((command + "&1=").c_str()), kOk);  // nothing is due from that one
    EXPECT_THAT(OutBoxNames(), ElementsAre("Please pay.eml"));
    // Both invoices go as attachments of one message as long as there is one for each customer.
    EXPECT_EQ(Count(Bytes(OutBox::Folder() / "Please pay.eml"), "application/pdf"), 2u);
    EXPECT_THAT(CName(customer).GetNotes(), HasSubstr("A reminder was e-mailed."));

    GetOnlineServices().mailTechnique = 2;  // one for each transaction
    EXPECT_EQ(Run(command.c_str()), kOk);
    GetOnlineServices().mailTechnique = 1;
    // The one from before and one for each of the two invoices now. The technique is set back
    // first, since it isn't part of this test's own objects.
    EXPECT_EQ(OutBoxNames().size(), 3u);

    Write(PathOf("no folder"), "a file");
    SalesPrefs().SetOutBoxFolder("no folder");
    ScriptThread::Step([&] { ExecuteCommand(command.c_str()); });
    user.ExpectMessage("These messages were not sent.");
    user.Answer("OK");
}

// Global, because the library function returns its address and the messages are read through it
// after that call has ended.
struct Tracked {
    std::vector<CMailMessage*> messages;
} g_tracked;

TEST_F(SendingTest, OnePersonWithoutADocumentKeepsTheWholeBatchBack) {
    const char* library = "ManagedExtensions.dll";
    const LibraryEntry entries[] = {
        {library, "GetMoneyBarEmailCSelectedTransactionDetails",
         +[](int32_t customer) {
             // Customer 1 has two entries, the second without an address, and an element nobody
             // knows. Any other customer gets an empty collection, which means no document.
             return customer == 1 ? "<KXEmailInfoCollection><KXEmailInfo><KXEmailToAddress>a@b.example"
                                    "</KXEmailToAddress><KXEmailSubject>Open &amp; due</KXEmailSubject>"
                                    "<Other>x</Other></KXEmailInfo><KXEmailInfo><KXEmailSubject>Second"
                                    "</KXEmailSubject></KXEmailInfo></KXEmailInfoCollection>"
                                  : "<KXEmailInfoCollection/>";
         }},
        {library, "GetMailMessage",
         +[](int32_t) {
             g_tracked.messages = {CMailMessage::Create(), CMailMessage::Create()};
             return &g_tracked;
         }},
        {library, "RemoveMailMessage", +[](int32_t) {}},
    };
    // Customer 1 alone could be served, but customer 2 has nothing, and so neither gets a message.
    EXPECT_EQ(Run("kxw:moneybar_sendconsolidatedemail?type=x&1=&2="), kErrFailure);
    EXPECT_EQ(Run("kxw:moneybar_sendconsolidatedemail?1=&one="), kErrBadArgument);
    // The number is greater than 2147483647, the largest int32_t, and is refused instead of being
    // cut down to some other customer.
    EXPECT_EQ(Run("kxw:moneybar_sendconsolidatedemail?1=&99999999999="), kErrBadArgument);
    {
        const Refusal refusal;
        EXPECT_EQ(Run("kxw:moneybar_sendconsolidatedemail?type=x&1="), kOk);
    }
    EXPECT_THAT(OutBoxNames(), IsEmpty());
    EXPECT_EQ(Run("kxw:moneybar_sendconsolidatedemail?type=x&1="), kOk);
    // Two entries and two messages make one mail, with the subject and address of the first entry.
    // The coded ampersand is a plain one again in the name of the file.
    EXPECT_THAT(OutBoxNames(), ElementsAre("Open & due.eml"));
    EXPECT_THAT(Mail("Open & due.eml"), HasSubstr("\r\nTo: a@b.example\r\n"));
}

}  // namespace
