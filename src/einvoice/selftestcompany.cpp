// The cases of the self-test that run once, for the company.

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/remoteconfig/onlinesetup.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "src/einvoice/bridge.h"
#include "src/einvoice/selftest.h"

using namespace KxEnumerations;
using Util::TString;

namespace {

using Test = CEInvoiceUnitTesting;
using Manager = CEInvoiceManager;

enum EMAILSendPrefType : int32_t { kOwnService = 1, kOutlook = 2, kWebMail = 3 };

void TryFlag(Test& test, const char* way, bool (SalesPrefs::*get)() const,
             void (SalesPrefs::*set)(const bool&), bool value) {
    (SalesPrefs().*set)(value);
    for (const char* verb : {"Setting", "Getting"}) {
        TString name;
        name.Format("%s the payment company %s settings to %s", verb, way, value ? "TRUE" : "FALSE");
        test.AddUnitTestResult(name, (SalesPrefs().*get)() == value);
    }
}

void CompanyPaymentOption(Test& test) {
    constexpr struct {
        bool card, bank;
        int32_t option;
    } kPhases[] = {{false, false, EINVOICE_PAYMENT_TURNED_OFF},
                   {true, false, EINVOICE_PAYMENT_CARD_ON},
                   {false, true, EINVOICE_PAYMENT_BANK_ON},
                   {true, true, EINVOICE_PAYMENT_BANK_CARD_ON}};
    SalesPrefs sales;
    const Restoring card(&sales, &SalesPrefs::GetEInvoicePaymentCCard, &SalesPrefs::SetEInvoicePaymentCCard);
    const Restoring bank(&sales, &SalesPrefs::GetEInvoicePaymentBank, &SalesPrefs::SetEInvoicePaymentBank);
    for (const auto& phase : kPhases) {
        TryFlag(test, "CARD", &SalesPrefs::GetEInvoicePaymentCCard, &SalesPrefs::SetEInvoicePaymentCCard,
                phase.card);
        TryFlag(test, "BANK", &SalesPrefs::GetEInvoicePaymentBank, &SalesPrefs::SetEInvoicePaymentBank,
                phase.bank);
        test.AddUnitTestResult("Getting the EInvoice settings  (EINVOICE_PAYMENT_TURNED_OFF)",
                               SalesPrefs().GetEInvoiceCompanyPaymentOption() == phase.option);
    }
}

void ApplyToAllCustomers(Test& test) {
    constexpr struct {
        int32_t option;
        const char* name;
        bool isLegal;
    } kOptions[] = {{-1, "-1", false},
                    {123456, "123456", false},
                    {EINVOICE_PAYMENT_TURNED_OFF, "EINVOICE_PAYMENT_TURNED_OFF", true},
                    {EINVOICE_PAYMENT_BANK_ON, "EINVOICE_PAYMENT_BANK_ON", true},
                    {EINVOICE_PAYMENT_CARD_ON, "EINVOICE_PAYMENT_CARD_ON", true},
                    {EINVOICE_PAYMENT_BANK_CARD_ON, "EINVOICE_PAYMENT_BANK_CARD_ON", true}};
    std::map<int32_t, EInvoicePaymentPrefOption> before;
    CName customer;
    EdListViewIter customers(GetNameListPtr(), kNameCustomer + 1, kWithHidden);
    for (bool more = customers.First(customer); more; more = customers.Next(customer))
        before[customer.GetRecNum()] = customer.GetEInvoicePaymentOptions();
    const Restoring options([&before] {
        for (const auto& [recNum, option] : before) Manager::StoreOnlinePayOption(CName(recNum), option);
    });
    for (const auto& each : kOptions) {
        TString name;
        name.Format("Applying payment settings to all customers (%s) should %s", each.name,
                    each.isLegal ? "PASS" : "FAIL");
        test.AddUnitTestResult(name, Manager::ApplyOnlinePayOptionToAllCustomer(each.option) ==
                                         (each.isLegal ? kEInvoiceDone : kEInvoiceBadValue));
    }
}

void Authentication(Test& test) {
    constexpr char kName[] = "Get AuthenticationID should not return ABC";
    TString id = "ABC";
    Manager::GetAuthenticationID(id);
    test.AddUnitTestResult(kName, !(id == "ABC"), id);
    const bool isRead = Manager::GetAuthenticationID(id) == kEInvoiceDone;
    test.AddUnitTestResult(kName, isRead, id);
}

void CompanyEmailAddress(Test& test) {
    const Restoring address(GetPDynPrefs(), &CDynamicPrefs::GetEmailAddress, &CDynamicPrefs::SetEmailAddress);
    const LoadedLibrary bridge;
    auto* read = bridge.Find<const char*()>("GetCompanyEmailID");
    const std::pair<const char*, TString> checks[] = {
        {"Test Case 1:Get the company's email address", OnlineSetUp::Get("TestEmail", "test@example.com")},
        {"Test Case 2: Get the company's email address", ""}};
    for (const auto& [name, wanted] : checks) {
        GetPDynPrefs()->SetEmailAddress(wanted);
        test.AddUnitTestResult(name, wanted == TString(read ? read() : ""), wanted);
    }
}

void MigrationStatus(Test& test) {
    SalesPrefs sales;
    const Restoring kept(&sales, &SalesPrefs::GetpaymentAccountMigrationStatus,
                         &SalesPrefs::SetpaymentAccountMigrationStatus);
    for (const char* status : {"Eligible", "Migrated", "Not Migrated", "Not Eligible", "Nothing"}) {
        SalesPrefs().SetpaymentAccountMigrationStatus(status);
        const TString read = SalesPrefs().GetpaymentAccountMigrationStatus();
        test.AddUnitTestResult("SPA status in DB", read.Compare(status, Util::kExactCase) == Util::kEqual,
                               status);
    }
}

// Each passes when the program is still there.
void LogErrorMessage(Test& test) {
    constexpr std::pair<const char*, const char*> kTexts[] = {
        {nullptr, "With NULL Pointer"},
        {"", "With Empty string"},
        {" ", "Empty string"},
        {"ABCD123abcd!@#$^%", "ALPHA string"},
        {"ABCD123abcd!@#$^)(*&", "ALPHA string without %"},
        {"\"This should display 123 in string %d\", 123", "Format string"},
        {"\"This should display 123 in string\", 123", "Format string"}};
    const LoadedLibrary bridge;
    auto* log = bridge.Find<void(const char*)>("LogOPSErrorMsg");
    if (!log) return;
    for (const auto& [text, kind] : kTexts) {
        log(text);
        test.AddUnitTestResult(
            "LogOPSErrorMsg", true,
            TString("Log the string into brennick.log using OPS_ERROR_MSG (") + kind + ")");
    }
}

void Accessible(Test& test) {
    const Restoring currencies(PrefGetPrefHandle(), &PrefsTag::GetUseMultiCurrency,
                               &PrefsTag::SetUseMultiCurrency);
    SalesPrefs sales;
    const Restoring client(&sales, &SalesPrefs::GeteMailPref, &SalesPrefs::SeteMailPref);
    const auto check = [&test](const char* when, const char* comment) {
        test.AddUnitTestResult(TString("IsEInvoicingAccessible when ") + when,
                               Manager::IsEInvoicingAccessible(nullptr), comment);
    };
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    check("Multicurrency ON ", "Failed due to Multicurrency is ON");
    PrefGetPrefHandle()->SetUseMultiCurrency(false);
    check("Multicurrency OFF", "Successful");
    SalesPrefs().SeteMailPref(kOwnService);
    check("KXEmail set", "Failed due to KXEmail is set");
    SalesPrefs().SeteMailPref(kWebMail);
    check("Webmail set", "Successful");
    SalesPrefs().SeteMailPref(kOutlook);
    check("Outlook set", "Successful");
}

void PlainTextOptions(Test& test) {
    constexpr bool kPlain = false, kHtml = true;
    constexpr struct {
        bool asksForHtml;
        EMAILSendPrefType client;
        bool isPlain;
        const char* name;
    } kChecks[] = {{kPlain, kWebMail, false, "By default Plain text format FALSE for webmail"},
                   {kPlain, kWebMail, true, "Plain text format Set to TRUE for webmail"},
                   {kPlain, kOutlook, false, "By default Plain text format FALSE for Outlook"},
                   {kPlain, kOutlook, true, "Plain text format set TRUE for Outlook"},
                   {kPlain, kOutlook, true, "By default Plain text format TRUE for Mozilla Thunderbird"},
                   {kPlain, kOutlook, false, "Html format won't be applicable for Mozilla Thunderbird"},
                   {kPlain, kOwnService, true, "By default Plain text format TRUE for Brennick Email"},
                   {kPlain, kOwnService, false, "Html format won't be applicable for Brennick Email"},
                   {kHtml, kWebMail, true, "Html format is not set for WebMail"},
                   {kHtml, kWebMail, false, "Html format is set for WebMail"},
                   {kHtml, kOutlook, true, "Html format is not set for Outlook"},
                   {kHtml, kOutlook, false, "Html format is set for Outlook"},
                   {kHtml, kOutlook, true, "Html format won't be applicable for Mozilla ThunderBird"},
                   {kHtml, kOwnService, true, "Html format won't be applicable for Brennick Email"}};
    SalesPrefs sales;
    const Restoring client(&sales, &SalesPrefs::GeteMailPref, &SalesPrefs::SeteMailPref);
    const Restoring format(&sales, &SalesPrefs::GetPlainTextEMailFormat,
                           &SalesPrefs::SetPlainTextEMailFormat);
    const std::unique_ptr<CMailMessage> message(CMailMessage::Create());
    for (const auto& check : kChecks) {
        SalesPrefs().SeteMailPref(check.client);
        SalesPrefs().SetPlainTextEMailFormat(check.isPlain);
        test.AddUnitTestResult(
            check.name,
            check.asksForHtml ? message->IsEmailTextFormatHTML() : SalesPrefs().GetPlainTextEMailFormat(),
            check.asksForHtml != check.isPlain ? "Successful" : "Unsuccessful");
    }
}

constexpr CompanyCase kCases[] = {{"API_EInvoiceCompanyPaymentOption", &CompanyPaymentOption},
                                  {"API_ApplyOnlinePayOptionToAllCustomer", &ApplyToAllCustomers},
                                  {"API_GetAuthentication", &Authentication},
                                  {"API_GetCompanyEmailAddress", &CompanyEmailAddress},
                                  {"API_GetSPAMigrationStatus", &MigrationStatus},
                                  {"API_LogOPSErrorMessage", &LogErrorMessage},
                                  {"API_IsEInvoicingAccessible", &Accessible},
                                  {"API_PlainTextMailClientOptions", &PlainTextOptions}};

}  // namespace

std::span<const CompanyCase> CompanyCases() {
    return kCases;
}
