// Online purchases: their XML, and that each becomes one charge, whatever happens meanwhile.

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/refusal.h"
#include "host/screen/screenengine/view.h"
#include "host/services/requests/hostrequestmanager.h"
#include "src/purchases/recordedpurchases.h"
#include "src/purchases/vendaro.h"
#include "tests/payroll/payrolltest.h"

namespace {

// Follows online purchases from XML text to a recorded card charge. The plain tests parse requests
// without a company; the others share the OnlinePurchases fixture, whose queue is filled by
// AddRequest or, from files in the folder "Purchases", by CVendaro::TakeInFiles. A charge leaves
// the queue when it is recorded or removed in the window, and the tests upset that step with
// refusals, missing rights, a second program and a kill. The rule behind them is that a purchase
// either still waits or stands in the books, once.
TEST(PurchaseRequest, DatesBecomeMonthDayYearOrNothing) {
    const std::pair<std::string, const char*> cases[] = {{"1/5/2004", "1/5/2004"},
                                                         {"20040105T101500", "01/05/2004"},
                                                         {"01-05-2004", "01/05/2004"},
                                                         {"2004-01-05", "01/05/2004"},
                                                         {"Mon Jan 05 10:15:00 2004", "01/05/2004"},
                                                         {"Tue JUN 05 10:15:00 2001", "06/05/2001"},
                                                         {"Tue May 05 10:15:00 2001", "05/05/2001"},
                                                         {"Mon", ""},
                                                         {"Mon Jan", ""},
                                                         {"01-05", ""},
                                                         {"200401", ""},
                                                         {"", ""},
                                                         {std::string(500, '7'), ""}};
    // Text that already has slashes is kept as it stands, without added zeros; the other forms are
    // rewritten with two digits for month and day. Month names count in any case, and a weekday
    // that doesn't fit its date is ignored. Incomplete or overlong text leaves an empty date.
    for (const auto& [text, date] : cases) {
        CCreditCardTransaction charge;
        charge.SetChargeDate(text);
        EXPECT_EQ(charge.ChargeDate, date) << text;
    }
}

TEST(PurchaseRequest, AmountsAreExactToTheCent) {
    // The number is read from the front: letters after it are ignored, letters before it make the
    // amount zero. "nan" is zero too, and "1.15e1" is 11.50.
    for (const auto& [text, amount] : {std::pair("12.30USD", "12.30"),
                                       {"USD 12.30", "0.00"},
                                       {" +1.15e1", "11.50"},
                                       {"-0.29", "-0.29"},
                                       {"nan", "0.00"},
                                       {"99999999.99", "99,999,999.99"}}) {
        CProcessedRequest request;
        ASSERT_EQ(CPurchaseXMLParser::Parse(RequestXml(ChargeXml("1", text)), request), kOk);
        EXPECT_STREQ(Money2Str(request.FirstCharge()->GetAmount()), amount) << text;
    }
    CProcessedRequest request;
    CPurchaseXMLParser::Parse(RequestXml(ChargeXml("1", "1e999")), request);
    // 1e999 is beyond a double. It must be marked as an error, since a zero would look like a real
    // amount.
    EXPECT_TRUE(request.FirstCharge()->GetAmount().IsError());
}

TEST(PurchaseRequest, TheMessageComesBeforeTheItemAndTheLastVendorCounts) {
    CProcessedRequest request;
    ASSERT_EQ(
        CPurchaseXMLParser::Parse(
            "<All>" + RequestXml(ChargeXml("item", "1")) +
                "<PurchasingMsgsRq version='2'><PurchaseTxRq trnUID='u'><CreditCardCharge>"
                "<Vendor><VendorName>Old</VendorName><Note>old</Note></Vendor><Tax><Amount>2</Amount></Tax>"
                "<Vendor><VendorName>A &amp; B</VendorName><Address><City>Ulm</City><Note>no</Note></Address>"
                "</Vendor></CreditCardCharge></PurchaseTxRq></PurchasingMsgsRq></All>",
            request),
        kOk);
    // Version and id exist in the message alone, so "2u" shows that it was read although the item
    // stands before it in the text.
    EXPECT_EQ(request.version + request.trnUID, "2u");
    ASSERT_EQ(request.charges.size(), 1u);
    const CVendor& vendor = request.charges[0].vendor;
    // The second vendor replaces the first as a whole: its Note is empty, neither kept from the
    // first nor taken from inside the Address.
    EXPECT_EQ(vendor.VendorName + "|" + vendor.City + "|" + vendor.Note, "A & B|Ulm|");
    EXPECT_EQ(request.charges[0].taxes.at(0).Amount, 2);
    EXPECT_STREQ(request.charges[0].CardTypeFromNumber(), "Unknown");
    // Empty text, tags that don't match, a second root element and a message without content are
    // all refused.
    for (const char* broken : {"", "<a></b>", "<PurchaseSyncItem/><more/>", "<PurchasingMsgsRq/>"})
        EXPECT_EQ(CPurchaseXMLParser::Parse(broken, request), kErrFailure) << broken;
}

// Sets up the two accounts that the charges are posted to and a vendor that is already known, so
// that no question about the seller interrupts a recording.
struct OnlinePurchases : PayrollTest {
    HostRequestManager queue{"PurchaseSyncItem"};

    void SetUp() override {
        PayrollTest::SetUp();
        AccountNamed("Supplies");
        AccountNamed("Card", KxEnumerations::kAccntCreditCard);
        VendorNamed("Paper Barn");
    }
    // Leaves the first waiting charge open for OK. The accounts typed here are offered again for
    // the next charge of the run, which then needs just Record and OK.
    void BeginRecording() {
        user.Open("Record Online Purchases");
        user.Click("Record");
        user.Type("Expense Account", "Supplies");
        user.Type("Credit Card Account", "Card");
    }
};

TEST_F(OnlinePurchases, EachChargeOfARequestIsRecordedOrRemovedByItself) {
    queue.AddRequest(
        RequestXml(ChargeXml(std::string(40, 'R'), "1.10") + ChargeXml("B", "20") + ChargeXml("C", "0.05")));
    BeginRecording();
    // The reference of 40 letters is cut to the 20 that the field holds.
    user.Expect("Ref. No.", std::string(20, 'R'));
    user.Click("OK");
    user.Click("Remove");
    EXPECT_THAT(user.Window(), HasSubstr("$.05"));
    user.Click("Record");
    user.Click("OK");
    // The list closes by itself once nothing is left. With the 20 removed, 1.10 and 0.05 make the
    // 1.15 below.
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(Balance("Supplies"), "1.15");
    EXPECT_FALSE(CVendaro::IsAnyWaiting());
}

TEST_F(OnlinePurchases, WhatTheShopPaidBackIsACreditOnTheCard) {
    queue.AddRequest(RequestXml(ChargeXml("A", "-50") + ChargeXml("B", "-20")));
    BeginRecording();
    user.Expect("Amount", "-50.00");
    user.Click("OK");
    EXPECT_THAT(user.Window(), HasSubstr("-$20.00"));
    user.Click("Record");
    user.Type("Amount", "10");  // a refund all the same
    user.Click("OK");
    // The 10 typed over -20 keeps the sign of the refund, so the expense is -50 - 10 = -60 and the
    // card gets 60 back.
    EXPECT_EQ(Balance("Supplies"), "-60.00");
    EXPECT_EQ(Balance("Card"), "60.00");
    user.Open("Enter Credit Card Charges");
    user.Click("Previous");
    EXPECT_THAT(user.Window(), HasSubstr("Credit"));
}

TEST_F(OnlinePurchases, NoTaxComesOnTopOfWhatTheCardWasCharged) {
    // Everything that could add tax is turned on: the switch, the preference, a default item of 8
    // and a taxable seller. A tax on top would make 108 of the 100.
    Switch("[UTM]\nUTM_AllowTaxOnPurchases=1\n");
    ScriptThread::Step([] {
        PrefsTag& prefs = *PrefGetPrefHandle();
        prefs.SetSalesTaxEnabled(true);
        CItem tax;
        tax.SetName("State");
        tax.SetType(KxEnumerations::kItemSalesTax);
        tax.SetSalesPrice(Bal2Percent(String2Qnty("8")));
        ASSERT_TRUE(tax.Save());
        SalesPrefs().SetDefaultSalesTaxItem(tax);
        // The write lock comes before the change, as Save needs it.
        CName seller = VendorNamed("Paper Barn");
        seller.AcquireWriteLock(nullptr);
        seller.SetSalesTaxCode(SalesPrefs().GetDefaultTaxableCode());
        ASSERT_TRUE(seller.Save());
    });
    queue.AddRequest(RequestXml(ChargeXml("A", "100")));
    BeginRecording();
    user.Click("OK");
    EXPECT_EQ(Balance("Supplies"), "100.00");
    EXPECT_EQ(Balance("Card"), "-100.00");
}

TEST_F(OnlinePurchases, AnEmptyFileIsUnreadable) {
    std::filesystem::create_directory(PathOf("Purchases"));
    Write(PathOf("Purchases/a.xml"), "");
    user.Open("Record Online Purchases");
    // An empty file is still listed, so that somebody notices it instead of missing a purchase.
    EXPECT_THAT(user.Window(), HasSubstr("(unreadable)"));
    user.Click("Close");
}

TEST_F(OnlinePurchases, IdsAreReadUpToTheFirstThingThatIsNone) {
    for (const char* reference : {"A", "B"}) queue.AddRequest(RequestXml(ChargeXml(reference, "1")));
    queue.AddRequest("");
    CVendaro source;
    // Spaces after a comma are skipped and an id may come twice. The empty request 3 and the
    // unknown 9 add nothing, and the 1 after the semicolon isn't read, or the result would end in
    // A.
    source.LoadRequests("2, 3,1,2,9;1");
    std::string read;
    for (const CProcessedRequest& request : source.GetRequests())
        read += request.FirstCharge()->TransactionID;
    EXPECT_EQ(read, "BAB");
    // Loading also took the empty request out of the queue, which had three.
    EXPECT_EQ(queue.RequestIdList().size(), 2u);
}

TEST_F(OnlinePurchases, ARefusedChargeLeavesTheRequestAndWhatWasTyped) {
    queue.AddRequest(RequestXml(ChargeXml("A", "5")));
    // CreateDate takes the day first: the books are closed through January 31, 2026. The date
    // typed below is the first one after it.
    ScriptThread::Step([] { SetClosingDate(CreateDate(31, 1, 2026), "secret"); });
    BeginRecording();
    user.Click("OK");
    user.ExpectMessage("closed");
    user.Answer("guess");
    Refused("not the password");
    user.Type("Date", "2/1/2026");
    // Makes the database refuse inserts into host_store, so the save fails after the window has
    // accepted the entries. The charge must not stay behind without its request being taken.
    Sql("CREATE TRIGGER refuse BEFORE INSERT ON host_store BEGIN SELECT raise(ABORT, 'no'); END").Run();
    user.Click("OK");
    user.Answer("OK");
    user.Expect("Expense Account", "Supplies");
    EXPECT_EQ(CountOf(TVIEW_CCARD), 0);
    EXPECT_TRUE(CVendaro::IsAnyWaiting());
    Sql("DROP TRIGGER refuse").Run();
    user.Click("OK");
    EXPECT_EQ(Balance("Supplies"), "5.00");
}

TEST_F(OnlinePurchases, NoCardNumberReachesTheCompanyAndAnyNameMayBeASeller) {
    std::filesystem::create_directory(PathOf("Purchases"));
    Write(PathOf("Purchases/a.XML"), RequestXml(ChargeXml("A", "5", "ProcessedTxns", "4111 2222 3333 4444")));
    // 0xFC is the single-byte ü. The message below expects it converted to UTF-8.
    Write(PathOf("Purchases/b.xml"), RequestXml(ChargeXml("B", "6", "M\xFCller", "4111222233334444")));
    // Cut off after the number, so it can't be parsed; the number must not get into the company by
    // way of the unreadable text either.
    Write(PathOf("Purchases/c.xml"), "<CreditCardNumber>4111222233334444");
    VendorNamed("ProcessedTxns");
    BeginRecording();
    user.Expect("Credit Card Type", "Visa");
    user.Click("OK");
    user.Click("Close");
    // Recording a purchase removes its file, also one whose extension is in capitals.
    EXPECT_FALSE(std::filesystem::exists(PathOf("Purchases/a.XML")));
    EXPECT_TRUE(std::filesystem::exists(PathOf("Purchases/b.xml"))) << "it waits, for other companies too";
    user.Open("Record Online Purchases");
    user.Click("Record");
    user.ExpectMessage("Müller");
    user.Answer("Cancel");
    // Cancelling the question clears the seller. The expense account isn't carried over to this
    // window, but the card account is.
    user.Expect("Purchased From", "");
    user.Expect("Expense Account", "");
    user.Expect("Credit Card Account", "Card");
    user.Click("Cancel");
    user.Click("Close");
    // Searches for the middle digits with or without a space between them, which covers both ways
    // the number is written above.
    for (Sql row("SELECT text FROM request UNION SELECT key FROM host_store"); row.Next();)
        EXPECT_THAT(row.Text(0), Not(testing::ContainsRegex("2222 ?3333")));
}

TEST_F(OnlinePurchases, WhatWasSeenWaitsUntilSomebodyTakesItsFile) {
    // Takes in the files, then joins the texts of the queue, so that a request that was lost or
    // doubled changes the string.
    const auto waiting = [this] {
        EXPECT_TRUE(CVendaro::TakeInFiles());
        std::string all;
        for (const int32_t id : queue.RequestIdList()) all += queue.Read(id).text;
        return all;
    };
    const std::string folder = PathOf("Purchases"), file = folder + "/order.xml";
    const std::string first = RequestXml(ChargeXml("A", "5")), second = RequestXml(ChargeXml("B", "6"));
    std::filesystem::create_directory(folder);
    Write(file, first);
    const std::string seen = waiting();
    EXPECT_THAT(seen, HasSubstr(">A<"));
    Write(file, second);
    const std::string both = waiting();
    EXPECT_THAT(both, testing::AllOf(HasSubstr(">A<"), HasSubstr(">B<"))) << "its name was used again";
    // Without its folder nothing can be said about the files, so what was seen keeps waiting.
    std::filesystem::rename(folder, PathOf("Elsewhere"));
    EXPECT_EQ(waiting(), both) << "the company was moved";
    std::filesystem::create_directory(folder);
    // The folder is back but the file is gone, which means that it was taken. That drops just the
    // second purchase; the first was overwritten, not taken, and still waits.
    EXPECT_EQ(waiting(), seen) << "another company has recorded the second";
}

TEST_F(OnlinePurchases, APurchaseWaitsOnceForAllLogins) {
    std::filesystem::create_directory(PathOf("Purchases"));
    const std::string file = PathOf("Purchases/order.xml");
    Write(file, RequestXml(ChargeXml("A", "5", "Paper Barn", "4111222233334444")));
    ASSERT_TRUE(CVendaro::TakeInFiles());
    // Another login has seen it first, and has another key for card numbers.
    const std::string seen = queue.Read(queue.RequestIdList().at(0)).text;
    // The stored text holds 64 characters after a '#' in place of the card number. They depend on
    // the login's key, so exchanging them makes the text look as another login would have stored
    // it. Taking in the same file again must still find one request, not two.
    const std::string hash = seen.substr(seen.find('#') + 1, 64);
    ASSERT_TRUE(Sql("UPDATE request SET text = replace(text, ?, ?)").With(hash, std::string(64, 'a')).Run());
    EXPECT_TRUE(CVendaro::TakeInFiles());
    ASSERT_EQ(queue.RequestIdList().size(), 1u);
    BeginRecording();
    user.Click("OK");
    EXPECT_FALSE(std::filesystem::exists(file));
    EXPECT_TRUE(CVendaro::TakeInFiles());
    EXPECT_FALSE(CVendaro::IsAnyWaiting());
}

TEST_F(OnlinePurchases, WhoMayNotRemoveItsFileRecordsNothing) {
    constexpr uid_t kNobody = 65534;
    const std::filesystem::path waiting = PathOf("Purchases");
    std::filesystem::create_directory(waiting);
    Write(waiting / "order.xml", RequestXml(ChargeXml("A", "5")));
    CVendaro source;
    ASSERT_TRUE(CVendaro::TakeInFiles());
    source.LoadRequests("");
    // Opens the test's own folder to others; without that the other user couldn't even reach the
    // files below it.
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
    // Root passes over permission bits, so the test changes its effective user for the attempt.
    // Anybody else runs it as himself.
    const bool isRoot = geteuid() == 0;
    struct Rights {
        // The first pair can read the file but not delete it, the second can delete but not read
        // it. Both must end in the same refusal with the purchase still waiting.
        int folder, file;
    };
    // Whether a file that he can't read still holds this purchase he can't know.
    for (const Rights rights : {Rights{0555, 0644}, Rights{0777, 0200}}) {
        std::filesystem::permissions(waiting / "order.xml", std::filesystem::perms(rights.file));
        std::filesystem::permissions(waiting, std::filesystem::perms(rights.folder));
        ASSERT_TRUE(!isRoot || seteuid(kNobody) == 0);
        const bool isTaken = CVendaro::TakeFirstCharge(source.GetRequests().at(0));
        // Gets the rights back before the expectations and the next change of permissions, which
        // need them.
        ASSERT_TRUE(!isRoot || seteuid(0) == 0);
        std::filesystem::permissions(waiting, std::filesystem::perms(0755));
        EXPECT_FALSE(isTaken);
        EXPECT_THAT(CompanyFile::WhyNotStored(), HasSubstr("order.xml can't be removed"));
        EXPECT_TRUE(CVendaro::IsAnyWaiting());
        // Otherwise the second round could pass with the reason left by the first.
        ForgetRefusal();
    }
}

TEST_F(OnlinePurchases, MoreThanAHundredReferencesAreForgottenAfterALookUp) {
    WriteTransaction write;
    for (int n = 1; n <= 100; ++n) MarkPurchaseRecorded("R" + std::to_string(n));
    // Case counts in a reference. This look-up finds exactly 100 entries and forgets none.
    EXPECT_FALSE(IsPurchaseRecorded("r1"));
    MarkPurchaseRecorded("last");
    // With "last" there are 101 references. The look-up still answers from the old list and then
    // clears it, so the same question gets another answer the second time.
    EXPECT_TRUE(IsPurchaseRecorded("R1"));
    EXPECT_FALSE(IsPurchaseRecorded("R1"));
    write.Commit();
}

TEST_F(OnlinePurchases, WithoutTheRightNothingIsListed) {
    const WithheldRight bills(kBills), cards(kCardCharges);
    user.Open("record_purchases");
    Refused("Ask your Brennick Administrator");
}

// The steps of BeginRecording and the OK, as a script for a second program on the same company.
constexpr const char* kRecordsTheFirst =
    "open record_purchases\nclick Record\ntype \"Expense Account\" Supplies\n"
    "type \"Credit Card Account\" Card\nclick OK\n";

TEST_F(OnlinePurchases, OfTwoProgramsTheSecondIsRefused) {
    queue.AddRequest(RequestXml(ChargeXml("A", "5")));
    BeginRecording();
    // The other program records the charge while it is open here, so this OK comes too late and
    // must not add a second one.
    ASSERT_TRUE(EndsWell(StartPlaying(kRecordsTheFirst)));
    user.Click("OK");
    Refused("Someone else has recorded");
    EXPECT_EQ(CountOf(TVIEW_CCARD), 1);
}

TEST_F(OnlinePurchases, AKillLeavesTheChargeOrTheRequest) {
    constexpr int64_t kRequests = 90;
    std::string script = kRecordsTheFirst;
    for (int n = 0; n < kRequests; ++n) {
        queue.AddRequest(RequestXml(ChargeXml(std::to_string(n), "1")));
        // The script already records the first charge, so nothing is added for n = 0; the other 89
        // need two clicks each.
        script += n ? "click Record\nclick OK\n" : "";
    }
    KillWhen(StartPlaying(script), [] { return CountOf(TVIEW_CCARD) >= 5; });
    // The kill can fall at any point. A charge that was saved without taking its request would
    // make the sum 91, a request taken without its charge 89.
    EXPECT_EQ(CountOf(TVIEW_CCARD) + int64_t(queue.RequestIdList().size()), kRequests);
}

}  // namespace
