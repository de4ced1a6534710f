// What an invoice says about paying online, and how it stands. The services are plugged in here: nothing
// reaches them otherwise.

#include <filesystem>
#include <fstream>

#include "host/books/catalogmodel/lists.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storebroker/dbmanager.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/files.h"
#include "host/program/apphost/samplecompany.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "src/sales/invoicemessages.h"
#include "src/sales/invoiceobjects.h"
#include "src/sales/onlinepaymentoptions.h"
#include "src/sales/paymentstatusqueries.h"
#include "tests/support/onlinesettings.h"
#include "tests/support/salestest.h"

using namespace InvoiceObjects;

namespace {

// The services are shared by the whole program, and functions plugged into them may refer to local
// variables of a test. They are cleared after each test so that none is called once those
// variables are gone.
struct InvoiceOnlineTest : SalesTest {
    void TearDown() override {
        GetOnlineServices() = {};
        GetMerchantServices() = {};
        SalesTest::TearDown();
    }

    // Asks the window in front, so an open dialog has to be closed before the invoice can be
    // looked at.
    static bool IsShown(int16_t object) { return FormWinObjIsVisible(FrontFormWindow(), object); }
    static std::string TitleOf(int16_t object) {
        return FormWinGetObjHandle(FrontFormWindow(), object)->title.c_str();
    }
    // Reads from the company that is open at the moment, which may be another one than at the
    // start of the test.
    static std::string CompanyText(const char* name) {
        Util::TString value;
        PrefGetPrefHandle()->ReadDBPreferences(name, value);
        return value.c_str();
    }
    // The answers come from threads of their own; one that never comes ends the test program by its time
    // limit.
    static void WaitFor(const std::function<bool()>& done) {
        // The condition is checked inside a step, and the pause between checks leaves the program
        // time to take in the answer.
        for (bool isDone = false; !isDone; std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            ScriptThread::Step([&] { isDone = done(); });
    }
};

TEST_F(InvoiceOnlineTest, TheWindowOffersOnlyWhatIsSetUp) {
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    user.Cell(1, "Item", "Fitting");
    user.Click("Save");
    // With no service plugged in, none of these may show, even for a saved invoice.
    for (int16_t object : {kOnlineLabel, kOnlineChoice, kOnlineForOthers, kOnlineStatus, kAllowOnline,
                           kOnlineOffered, kOnlineNotOffered, kLearnPayments, kLearnInvoicing, kLearnBoth,
                           kMethodsTitle, kMethodsOn, kMethodsOff, kTurnMethodsOn, kSeeHistory})
        EXPECT_FALSE(IsShown(object)) << object;

    GetOnlineServices().hasPaymentNetwork = true;
    // Plugging in a service doesn't touch a window that is already open, so the form is told to
    // look again.
    ScriptThread::Step([form] { form->RefreshStavnetOption(); });
    user.Choose("722", "On (bank account)");
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 1);
    EXPECT_TRUE(form->Invoice().GetPaymentNetworkAllowed());
    user.Click("For others...");
    user.Click("Do not allow online payment");
    user.Click("OK");
    // The option chosen before was 1. Forbidding online payment in the dialog has to withdraw the
    // permission that came with it.
    EXPECT_FALSE(form->Invoice().GetPaymentNetworkAllowed());

    GetOnlineServices().takesPayments = GetOnlineServices().isNewerBilling = true;
    ScriptThread::Step([form] { form->RefreshStavnetOption(); });
    // With the newer billing the single check box replaces the list of choices. The two must not
    // show together, though the payment network is still plugged in.
    EXPECT_FALSE(IsShown(kOnlineChoice));
    EXPECT_TRUE(IsShown(kAllowOnline));
}

TEST_F(InvoiceOnlineTest, WhatSomebodyElseEditsStaysAsItIs) {
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    user.Cell(1, "Item", "Fitting");
    user.Type("Due date", "01/01/2020");
    // Only a saved invoice has a record that the other program can lock.
    user.Click("Save");
    GetOnlineServices().hasPaymentNetwork = true;
    OtherProgram other(PathOf("sample.brn"));
    other.Ask("lock 2 0 " + std::to_string(form->Invoice().GetRecNum()));

    // With false the popup turns the past due stamp off. The other program holds the invoice, so
    // the setting must stay at 1 and the stamp information visible.
    ScriptThread::Step([form] { form->ShowPastDueInvoicePopup(false); });
    user.ExpectMessage("is working with invoice");
    user.Answer("OK");
    EXPECT_TRUE(IsShown(kPastDueVisible));
    EXPECT_EQ(form->Invoice().GetPastDueSetting(), 1);

    // The second way to change the stored invoice meets the same lock, and the option must stay at
    // 0 although the dialog was confirmed.
    ScriptThread::Step([form] { form->ShowEnableOnlinePaymentsDialog(); });
    user.Click("Bank account only");
    user.Click("OK");
    user.ExpectMessage("is working with invoice");
    user.Answer("OK");
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 0);
}

TEST_F(InvoiceOnlineTest, TheChoiceCanHoldForTheNewInvoicesOfACustomer) {
    constexpr const char *kKern = "Kern Lighting:Showroom", *kCooper = "Cooper Interiors";
    GetOnlineServices().hasPaymentNetwork = true;
    // Goes through the whole dialog and makes the choice hold for all new invoices of the customer
    // who is in the window at that moment.
    const auto choose = [this](const char* option) {
        user.Click("For others...");
        user.Choose("14320", "All new invoices for this customer");
        user.Click(option);
        user.Click("OK");
    };
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", kKern);
    choose("Bank account only");
    user.Type("Customer:Job", kCooper);
    // Changing to another customer drops the choice and coming back restores 1, so it is kept with
    // the customer and not with the window.
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 0);
    user.Type("Customer:Job", kKern);
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 1);

    // What all others do is no longer his.
    SalesPrefs().SetStavnetPaymentInfoGlobal(1);
    choose("Do not allow online payment");
    user.Type("Customer:Job", kCooper);
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 1);
    user.Type("Customer:Job", kKern);
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 0);

    // Somebody else is working with his record.
    OtherProgram other(PathOf("sample.brn"));
    const CName kern(GetNameListPtr()->FindByName(kKern));
    // The other program holds the customer's record, so the choice can't be stored there. That is
    // told, but the open invoice takes it all the same.
    ASSERT_EQ(other.Ask("lock 4 2 " + std::to_string(kern.GetRecNum())), "granted");
    user.Click("For others...");
    user.Click("Bank account only");
    user.Click("OK");
    user.ExpectMessage("customer");
    user.Answer("OK");
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 1) << "for this invoice it holds";
}

TEST_F(InvoiceOnlineTest, OnlyInvoicesInACurrencyOfTheServiceArePaidThere) {
    GetOnlineServices().takesPayments = GetOnlineServices().isNewerBilling = true;
    // Before a customer is chosen there is no currency to judge by, so an invalid one counts as
    // payable.
    GetOnlineServices().paysInCurrency = [](const CName& customer) {
        return customer.IsNotValid() || customer.GetCurrency().IsHomeCurrency();
    };
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    EXPECT_TRUE(IsShown(kOnlineOffered) && FormWinObjIsEnabled(FrontFormWindow(), kAllowOnline));
    // Set directly, so that the change to a customer with a foreign currency has a permission to
    // take away. Disabling the check box alone would leave it in the invoice.
    form->Invoice().SetAllowOnlinePayment(true);
    user.Type("Customer:Job", "Maple Design");
    EXPECT_TRUE(IsShown(kOnlineNotOffered) && !IsShown(kOnlineOffered));
    EXPECT_FALSE(FormWinObjIsEnabled(FrontFormWindow(), kAllowOnline));
    EXPECT_FALSE(form->Invoice().GetAllowOnlinePayment());
}

TEST_F(InvoiceOnlineTest, APrintedInvoiceIsUploadedIfWanted) {
    GetOnlineServices().takesInvoices = true;
    // Says yes for every transaction, so whether an upload is offered depends only on what the
    // window does after printing.
    GetOnlineServices().needsUpload = [](CTransaction*) { return true; };
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Fitting");
    // A number of its own makes the message recognisable in the Out Box.
    user.Type("Invoice #", "77");
    user.Click("Save");
    user.Click("Print");
    user.Answer("OK");  // a hint about labels
    user.ExpectMessage("upload");
    user.Answer("Yes");
    user.Open("Out Box");
    EXPECT_THAT(user.Window(), testing::HasSubstr("77"));
}

TEST_F(InvoiceOnlineTest, WhoHearsTheWindowHearsHowTheInvoiceStands) {
    const std::string settings = UserSettingsFolder() + "brennick.ini";
    // The temporary stream is closed at the end of this statement, so the setting is on the disk
    // before the invoice window opens.
    std::ofstream(settings) << "[ACCESSIBILITY]\nKXACCESSIBILITY=1\n";
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Fitting");
    EXPECT_FALSE(IsShown(kStatusForReaders));
    user.Type("Due date", "01/01/2020");
    user.Click("Save");
    EXPECT_TRUE(IsShown(kStatusForReaders));
    EXPECT_THAT(TitleOf(kStatusForReaders), testing::HasSubstr("PAST DUE"));
    ScriptThread::Step([form] { form->OnMarkPending(); });
    // The first letter is left out so that either way of writing it matches.
    EXPECT_THAT(TitleOf(kStatusForReaders), testing::HasSubstr("ending"));
    // The file lies in the user's settings folder and would otherwise keep the setting switched on
    // after this test.
    std::filesystem::remove(settings);
}

TEST_F(InvoiceOnlineTest, CardsNeedTheCompanysConsent) {
    GetOnlineServices().hasPaymentNetwork = true;
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    EXPECT_EQ(TitleOf(kOnlineStatus), "Accept Online Pay: OFF");

    ScriptThread::Step([form] { form->ShowEnableOnlinePaymentsDialog(); });
    user.Click("Bank account or credit card");
    user.Click("OK");
    // Agreeing without the tick gives no consent to cards, but the part of the choice that needs
    // none is kept: the option becomes 1, bank account only.
    user.Click("Agree and Continue");  // with the box unticked
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 1);
    EXPECT_EQ(TitleOf(kOnlineStatus), "Accept Online Pay: ON with bank account only");

    ScriptThread::Step([form] { form->ShowEnableOnlinePaymentsDialog(); });
    user.Click("Bank account or credit card");
    user.Click("OK");
    user.Click("14310");
    user.Click("Agree and Continue");
    // With the box ticked the whole choice holds, and 3 stands for bank account and card together.
    EXPECT_EQ(form->Invoice().GetPaymentNetworkOption(), 3);
    EXPECT_EQ(SalesPrefs().GetStavnetPaymentInfoGlobal(), 3);  // the scope that stands there at first
}

TEST_F(InvoiceOnlineTest, CardsAreWithheldWhereTheNetworkSaysSo) {
    // The stored answer of the network is enough to withhold cards. Both ways to choose them are
    // tried, the list in the window and the dialog, and in each the entry can't be chosen.
    PrefGetPrefHandle()->WriteDBPreferences("STAVNET.CREDITCARD.COMPLIANCE.STATUS", "False");
    GetOnlineServices().hasPaymentNetwork = true;
    OpenInvoice();
    EXPECT_THROW(user.Choose("722", "On (bank or credit card)"), User::Error);
    user.Click("For others...");
    EXPECT_THROW(user.Click("Bank account or credit card"), User::Error);
    user.Click("Cancel");
}

TEST_F(InvoiceOnlineTest, TheNetworkIsAskedOnceADayAndAnswersOnlyTheCompanyThatAsked) {
    int asked = 0;
    // Set by the test and read in the thread that answers, hence atomic. It holds the answer about
    // cards back until another company is open.
    std::atomic<bool> mayAnswer = false;
    GetOnlineServices().hasPaymentNetwork = true;
    GetOnlineServices().accountElsewhere = [](const PaymentNetworkQuery&) { return "shop@example.com"; };
    GetOnlineServices().cardCompliance = [&](const PaymentNetworkQuery&) {
        ++asked;
        while (!mayAnswer) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return "false";
    };
    // Two queries directly after each other must lead to one question, which the count at the end
    // shows.
    ScriptThread::Step([] {
        QueryPaymentStatus();
        QueryPaymentStatus();
    });
    // The answer about the account isn't held back, so it arrives while the company that asked is
    // still open, and is stored there.
    WaitFor([] { return CompanyText("STAVNETCROSSACTIVATE") == "true"; });
    EXPECT_EQ(SalesPrefs().GetStavnetPaymentInfoGlobal(), 1);
    EXPECT_EQ(SalesPrefs().GetStavnetEmail(), "shop@example.com");

    // Meanwhile another company is open.
    ScriptThread::Step([this] { MakeSampleCompany(PathOf("other.brn").c_str()); });
    bool isRefused = false;
    // A dropped answer leaves no trace in the books. The line in the log is the sign to wait for;
    // without it the last check could run before the answer came and would prove nothing.
    Util::GetOps()->SetSink([&](const std::string& line) {
        isRefused |= line.find("Failed to Process STAVNET Credit Card compliance") != std::string::npos;
    });
    mayAnswer = true;
    WaitFor([&] { return isRefused; });
    // The sink refers to a local variable, so it has to be taken out before the test ends.
    Util::GetOps()->SetSink(nullptr);
    EXPECT_EQ(asked, 1);
    // The late answer belonged to the first company, so nothing may be written into the one that
    // is open now.
    EXPECT_EQ(CompanyText("STAVNET.CREDITCARD.COMPLIANCE.STATUS"), "");
}

TEST_F(InvoiceOnlineTest, ThePanelSaysHowTheOnlineCopyIsPaid) {
    // The name keeps these settings alive to the end of the test. A temporary would be gone before
    // the window opens.
    const OnlineSettings online;
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    struct Case {
        int32_t option;
        const char* title;
        std::vector<int16_t> shown;
    };
    // 1 is one method and 3 both, 0 is none. For -1, which is no choice at all, the whole panel
    // stays hidden, its title included.
    const Case cases[] = {
        {0, "Your customer can't pay this invoice online", {kMethodsTitle, kMethodsOff, kTurnMethodsOn}},
        {1, "Your customer can pay online using:", {kMethodsTitle, kOneMethod, kMethodsOn, kChangeOne}},
        {3, "Your customer can pay online using:", {kMethodsTitle, kBothMethods, kMethodsOn, kChangeBoth}},
        {-1, "Your customer can pay online using:", {}},
    };
    for (const Case& each : cases) {
        ScriptThread::Step([&] { form->ShowPaymentMethods(each.option); });
        EXPECT_EQ(TitleOf(kMethodsTitle), each.title);
        // All objects are checked, not just the expected ones, because the cases share one window
        // and something left from the case before would otherwise go unnoticed.
        for (int16_t object : {kMethodsTitle, kBothMethods, kOneMethod, kMethodsOn, kMethodsOff, kChangeBoth,
                               kTurnMethodsOn, kChangeOne}) {
            const bool isWanted = std::ranges::find(each.shown, object) != each.shown.end();
            EXPECT_EQ(IsShown(object), isWanted) << each.option << ": " << object;
        }
    }
    ScriptThread::Step([form] { form->ShowInvoiceOptionsPopup(); });
    user.Click("Credit Card");
    user.Click("Save");
    // Card alone is 2, which with the bank account's 1 makes the 3 of both methods.
    EXPECT_EQ(form->Invoice().GetPaymentMethodsOption(), 2);
    EXPECT_EQ(TitleOf(kOneMethod), "Credit Card");
}

TEST_F(InvoiceOnlineTest, WhatWaitsForAWindowFindsItGone) {
    CInvoiceUI* form = OpenInvoice();
    const LaterInvoiceForm later(form);
    EXPECT_EQ(later.Get(), form);
    // The command is queued and the window closed within one step, so the command's turn comes
    // when its window no longer exists. It must then do nothing, not even show a message.
    ScriptThread::Step([form] {
        new DelayedExecuteCustomCommandForInvoice(form, "OPENPASTDUEINVOICEPOPUPTURNON", 0);
        SendMessageA(form->GetWindow(), kWmCloseNow, 0, 0);
    });
    EXPECT_EQ(later.Get(), nullptr);
    EXPECT_EQ(user.Message(), "");
}

TEST_F(InvoiceOnlineTest, WhatIsTypedAddsNoArgumentToALink) {
    std::ofstream(PathOf("remote.ini")) << "[URL]\nSTAVNET.PagesURL=https://pay.example\n";
    setenv("BRENNICK_REMOTE", PathOf("remote.ini").c_str(), 1);
    // The typed text tries to end the value of u and to add an argument of its own.
    const std::string link = PaymentNetworkLink("More", "/p?u=a\"&external=true");
    unsetenv("BRENNICK_REMOTE");
    // The signs =, \" and & of the text come out as %3D, %22 and %26 and so remain part of the
    // value. The &amp; after them is the link's own separator.
    EXPECT_NE(link.find("u%3Da%22%26external%3Dtrue&amp;"), std::string::npos) << link;
}

TEST_F(InvoiceOnlineTest, WorkUnderWarrantyIsNeverLate) {
    OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    user.Cell(1, "Item", "Fitting");
    // The due date is long past, but with an amount of 0 nothing is owed, and the stamp depends on
    // that too.
    user.Cell(1, "Amount", "0");
    user.Type("Due date", "01/01/2020");
    user.Click("Save");
    user.Expect("Balance due", "0.00");
    EXPECT_FALSE(IsShown(kPastDueStamp));
}

TEST_F(InvoiceOnlineTest, OneStampTellsHowAnInvoiceStands) {
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    user.Cell(1, "Item", "Fitting");
    user.Type("Due date", "01/01/2020");
    EXPECT_FALSE(IsShown(kPastDueStamp));  // not recorded yet
    user.Click("Save");
    EXPECT_TRUE(IsShown(kPastDueStamp));
    EXPECT_TRUE(IsShown(kPastDueVisible));

    // The stamp is turned off by the link in its own text, the way a user gets there.
    ScriptThread::Step([] {
        Input::ClickLink(FormWinGetObjHandle(FrontFormWindow(), kPastDueTurnOff),
                         "callback://OPENPASTDUEINVOICEPOPUPTURNOFF");
    });
    user.ExpectMessage("turned off the Past Due information stamp");
    user.Answer("OK");
    EXPECT_TRUE(IsShown(kPastDueNotVisible));
    EXPECT_EQ(form->Invoice().GetPastDueSetting(), 0);

    // Without a customer the invoice can't be saved, and turning the stamp on needs a save. No
    // declines it, and Yes runs into the missing name; the setting must stay at 0 both times.
    user.Type("Customer:Job", "");  // nothing can be recorded
    ScriptThread::Step([form] { form->ShowPastDueInvoicePopup(true); });
    user.Answer("No");
    EXPECT_EQ(form->Invoice().GetPastDueSetting(), 0);
    ScriptThread::Step([form] { form->ShowPastDueInvoicePopup(true); });
    user.Answer("Yes");
    user.ExpectMessage("Choose the name");
    user.Answer("OK");
    EXPECT_EQ(form->Invoice().GetPastDueSetting(), 0);
    user.Type("Customer:Job", "Kern Lighting:Showroom");

    ScriptThread::Step([form] { form->OnMarkPending(); });
    // Of the two stamps, the pending one is the one that may show, though the due date is still
    // past.
    EXPECT_TRUE(IsShown(kPendingStamp));
    EXPECT_FALSE(IsShown(kPastDueStamp));
}

}  // namespace
