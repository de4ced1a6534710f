// The self-test on a company with two invoices: what it finds, and that it leaves the company as it was.

#include <boost/property_tree/xml_parser.hpp>

#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/libraries.h"
#include "tests/einvoice/onlinetest.h"

using namespace KxEnumerations;

namespace {

using Tree = boost::property_tree::ptree;

// Runs the self-test from inside the test folder, where Outcomes looks for the result file, and
// compares the company before and after through State. The member before is set ahead of the
// constructor body, so it still holds the old directory. The destructor body runs ahead of
// OnlineTest's, so the process has left the folder by the time the base class is taken down.
struct SelfTest : OnlineTest {
    const std::filesystem::path before = std::filesystem::current_path();
    SelfTest() { std::filesystem::current_path(folder); }
    ~SelfTest() override { std::filesystem::current_path(before); }

    // A line for each case, with + for a record that passed and - for one that failed.
    std::string Outcomes() const {
        Tree results;
        read_xml(PathOf("eInvoiceUnitTestResults.xml"), results);
        std::string text;
        int id = 0;
        // An attribute that is not there reads as "", so the company is headed by its bare kind,
        // while an invoice gets a heading such as Invoice1Ann100.00.
        for (const auto& [kind, cases] : results.get_child("EInvoiceUnitTestCases")) {
            text += kind + cases.get("<xmlattr>.DocNumber", "") + cases.get("<xmlattr>.CustomerName", "") +
                    cases.get("<xmlattr>.Amount", "") + "\n";
            for (const auto& [name, records] : cases) {
                // The tree keeps the attributes as a child of their own, which would otherwise be
                // counted as a case.
                if (name == "<xmlattr>") continue;
                text += name + " ";
                for (const auto& [unit, record] : records) {
                    // The numbers start at 0 and run on through all cases and kinds. A record
                    // without an ID reads as -1 and fails here.
                    EXPECT_EQ(record.get("ID", -1), id++);
                    text += record.get("Result", "") == "SUCCESS" ? '+' : '-';
                }
                text += "\n";
            }
        }
        return text;
    }

    // Puts the settings, both customers' options, the invoices and the key file into one string,
    // so that one comparison shows whether the self-test left anything changed.
    static std::string State() {
        const PrefsTag& prefs = *PrefGetPrefHandle();
        Util::TString text;
        text.Format("%s %s %s %d %d %d %d %d %d %s", prefs.GetCompanyName().c_str(),
                    prefs.GetCompanyEmail().c_str(), SalesPrefs().GetpaymentAccountMigrationStatus().c_str(),
                    SalesPrefs().GetEInvoiceCompanyPaymentOption(), prefs.GetUseMultiCurrency(),
                    SalesPrefs().GeteMailPref(), SalesPrefs().GetPlainTextEMailFormat(),
                    Customer("Ann").GetEInvoicePaymentOptions(),
                    Customer("B & B").GetEInvoicePaymentOptions(), Invoices().c_str());
        return text.c_str() + Bytes(UserSettingsFolder() + "payments.keys");
    }
};

// The minus signs are expected as well: a record that turns from - to + fails the test just as the
// reverse does.
constexpr char kOfCompany[] = R"(Company
API_EInvoiceCompanyPaymentOption ++++++++++++++++++++
API_ApplyOnlinePayOptionToAllCustomer ++++++
API_GetAuthentication ++
API_GetCompanyEmailAddress ++
API_GetSPAMigrationStatus +++++
API_LogOPSErrorMessage +++++++
API_IsEInvoicingAccessible -++++
API_PlainTextMailClientOptions -+-++-+--+-+--
)";
// Begins with a line break, because the test puts the invoice's own heading straight in front of
// it.
constexpr char kOfInvoice[] = R"(
API_GetDomain ++++
API_InitalizeEInvoice +++++++
API_IsEInvoiceSupported +++++++
API_GetPDFFilePath +-++
API_InvoicePaymentOptions ++++++++++++
API_CustomerPaymentOptions ++++++++++++
API_EInvoiceAPI +-------------------
API_GetJasonStringForInvoice +++--++
API_SetEinvoiceLink +++++++++++++
API_IsEInvoiceEnabled +
API_ValidatePaymentLogin ++
API_PaymentCacheInfoInDB +++++-+
API_LogIfRealmIDIsNotSameAsCompanyAuthID +
)";

TEST_F(SelfTest, FindsWhatItShouldAndLeavesTheCompanyAsItWas) {
    using Text = const char*;
    // The second customer and the company get settings of their own before State is taken, so a
    // self-test that only put defaults back would be noticed.
    Manager::StoreOnlinePayOption(Customer("B & B", "b@example.com"), EINVOICE_PAYMENT_PREF_BANK_ON);
    SalesPrefs().SetEInvoicePaymentBank(false);
    Send(NewFor("Ann"));
    const uint32_t second = NewFor("B & B", "7.50");
    std::string state = State();
    ScriptThread::Step([] { ExecuteCommand("kxw:RuneInvoicingUnitTestCases?ExecutingBoostTests=true"); });
    EXPECT_EQ(FrontFormWindow(), nullptr);
    const std::string withFirst = std::string(kOfCompany) + "Invoice1Ann100.00" + kOfInvoice;
    EXPECT_EQ(Outcomes(), withFirst + "Invoice2B & B7.50" + kOfInvoice);
    EXPECT_EQ(State(), state);

    // Once more, with somebody watching, stored keys, and an invoice that is being changed.
    ASSERT_TRUE(reinterpret_cast<bool (*)(Text, Text, Text, Text)>(
        GetProcAddress(LoadLibraryA("AuthProbe.dll"), "PutPaymentAuthDetails"))("a", "b", "c", "d"));
    // Taken anew, because keys have been stored since the first state.
    state = State();
    Open(second);
    user.Type("Memo", "Not saved yet");
    user.Open("RuneInvoicingUnitTestCases");
    Told("Hold ur breath");
    while (user.Message().find("U Rock") == std::string::npos) user.Answer("Cancel");
    user.Answer("OK");
    EXPECT_NE(FrontFormWindow(), nullptr);
    // The second invoice is open with an unsaved memo, so it has its heading but no cases below
    // it.
    EXPECT_EQ(Outcomes(), withFirst + "Invoice2B & B7.50\n");
    EXPECT_EQ(State(), state);
}

}  // namespace
