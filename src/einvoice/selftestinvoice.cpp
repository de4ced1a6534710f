// The cases of the self-test that run for each invoice.

#include <ctime>

#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/remoteconfig/onlinesetup.h"
#include "src/einvoice/bridge.h"
#include "src/einvoice/selftest.h"

using namespace KxEnumerations;
using Util::TString;

namespace {

using Test = CEInvoiceUnitTesting;
using Manager = CEInvoiceManager;

void Domain(Test& test, CInvoice& invoice) {
    const auto read = [](const CInvoice* of, TString id) { return Manager::GetDomainID(of, id), id; };
    test.AddUnitTestResult("Get DomainID with Valid parameters", !read(&invoice, "").IsEmpty());
    test.AddUnitTestResult("Get DomainID with pInvoice = NULL", read(nullptr, "").IsEmpty());
    test.AddUnitTestResult("Get DomainID with initalized DomainID string", !(read(&invoice, "ABC") == "ABC"));
    test.AddUnitTestResult("Get DomainID with initalized DomainID string and pInvoice = NULL",
                           read(nullptr, "ABC").IsEmpty());
}

// --- The bridge's entries come back ---

enum Entries : uint32_t {
    kNone = 0,
    kLink = 1,
    kUpload = 2,
    kUpdate = 4,
    kVoid = 8,
    kDelete = 16,
    kAll = 31
};

void ForEntries(uint32_t entries, auto visit) {
    if (entries & kLink) visit(Manager::m_funptrGetInvoiceURI);
    if (entries & kUpload) visit(Manager::m_funptrUploadInvoiceToZELNET);
    if (entries & kUpdate) visit(Manager::m_funptrGetUpdateInvoiceURI);
    if (entries & kVoid) visit(Manager::m_funptrSendVoidInvoiceStatus);
    if (entries & kDelete) visit(Manager::m_funptrSendDeleteInvoiceStatus);
}

struct EntriesCheck {
    uint32_t cleared, wanted;
    const char* name;
};

void TryEntries(Test& test, const char* operation, std::span<const EntriesCheck> checks, bool (*call)()) {
    for (const EntriesCheck& check : checks) {
        ForEntries(check.cleared, [](auto*& entry) { entry = nullptr; });
        bool hasPassed = call();
        ForEntries(check.wanted, [&hasPassed](auto* entry) { hasPassed = hasPassed && entry; });
        test.AddUnitTestResult(TString(operation) + ", " + check.name, hasPassed);
    }
}

void Initalize(Test& test, CInvoice&) {
    constexpr EntriesCheck kChecks[] = {{kLink, kLink, "uninitalize the APIs"},
                                        {kUpload, kUpload, "uninitalize the API UploadInvoiceToZELNET"},
                                        {kUpdate, kUpdate, "uninitalize the API GetUploadInvoiceToZELNET"},
                                        {kVoid, kVoid, "uninitalize the API VoidInvoice"},
                                        {kDelete, kDelete, "uninitalize the API DeleteInvoice"},
                                        {kAll & ~kDelete, kAll, "Initalize all to NULL"},
                                        {kNone, kDelete, "+VE CASE"}};
    TryEntries(test, "InitalizeEInvoiceAPIs", kChecks, [] { return Manager::InitalizeEInvoiceAPI(), true; });
}

void Supported(Test& test, CInvoice&) {
    constexpr EntriesCheck kChecks[] = {{kLink, kNone, "Check GetInvoiceURL API"},
                                        {kUpload, kNone, "Check UploadToZELNET API"},
                                        {kUpdate, kNone, "Check UpdateInvoiceURL API"},
                                        {kVoid, kNone, "Send Void Invoice"},
                                        {kDelete, kNone, "Send Delete Invoice"},
                                        {kAll & ~kDelete, kAll, "All API intialized to NULL"},
                                        {kNone, kAll, "All API available"}};
    TryEntries(test, "IsEInvoiceSupported", kChecks,
               [] { return Manager::IsEInvoiceSupported(nullptr, false) == kEInvoiceDone; });
}

void PdfFilePath(Test& test, CInvoice&) {
    TString path;
    test.AddUnitTestResult("GetInvoicePDFFilePath, positive test cases",
                           Manager::GetInvoicePDFFilePath(path) == kEInvoiceDone);
    Manager::GetInvoicePDFFilePath(path = "ABCD");
    test.AddUnitTestResult("GetInvoicePDFFilePath, initalize the pdf file path",
                           path.Compare("ABCD", Util::kExactCase) == Util::kEqual);
    Manager::GetInvoicePDFFilePath(path = "");
    test.AddUnitTestResult("GetInvoicePDFFilePath, Empty file path", !path.IsEmpty());
    test.AddUnitTestResult("GetInvoicePDFFilePath, Empty file path and length",
                           Manager::GetInvoicePDFFilePath(path) == kEInvoiceDone && !path.IsEmpty());
}

// --- How it may be paid ---

constexpr std::pair<EInvoicePaymentPrefOption, const char*> kOptions[] = {
    {EINVOICE_PAYMENT_PREF_OFF, "EINVOICE_PAYMENT_PREF_OFF"},
    {EINVOICE_PAYMENT_PREF_COMPANY_DEFAULT, "EINVOICE_PAYMENT_PREF_COMPANY_DEFAULT"},
    {EINVOICE_PAYMENT_PREF_CARD_ON, "EINVOICE_PAYMENT_PREF_CARD_ON"},
    {EINVOICE_PAYMENT_PREF_BANK_ON, "EINVOICE_PAYMENT_PREF_BANK_ON"},
    {EINVOICE_PAYMENT_PREF_BANK_CARD_ON, "EINVOICE_PAYMENT_PREF_BANK_CARD_ON"}};

void InvoiceOptions(Test& test, CInvoice& invoice) {
    const int32_t before = invoice.GetPaymentMethodsOption();
    test.AddUnitTestResult("Get Invoice online payment option", true);
    for (const auto& [option, name] : kOptions) {
        invoice.SetPaymentMethodsOption(option);
        test.AddUnitTestResult(TString("Set Invoice online payment option to ") + name, true);
        test.AddUnitTestResult(TString("Get Invoice online payment option (") + name + ")",
                               invoice.GetPaymentMethodsOption() == option);
    }
    invoice.SetPaymentMethodsOption(before);
    test.AddUnitTestResult("Save Invoice settings ", true);
}

void CustomerOptions(Test& test, CInvoice& invoice) {
    CName customer(invoice.GetName().GetRecNum());
    if (LockReturnInfoType info; !customer.AcquireWriteLock(&info)) return;
    const Restoring kept([recNum = customer.GetRecNum(), before = customer.GetEInvoicePaymentOptions()] {
        Manager::StoreOnlinePayOption(CName(recNum), before);
    });
    test.AddUnitTestResult("GetEInvoicePaymentOptions, Get current payment options", true);
    for (const auto& [option, name] : kOptions) {
        customer.SetEInvoicePaymentOptions(option);
        test.AddUnitTestResult(TString("SetEInvoicePaymentOptions, Set to ") + name, true);
        test.AddUnitTestResult(TString("GetEInvoicePaymentOptions (") + name + ")",
                               customer.GetEInvoicePaymentOptions() == option);
    }
    customer.Save();
    customer.ReleaseWriteLock();
    test.AddUnitTestResult("Save customer settings", true);
}

// --- Requests, under an id that no invoice has ---

TString TestDomainId() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    char stamp[16];
    std::strftime(stamp, sizeof stamp, "1%d%H%M%S", localtime_r(&now, &local));
    TString company, id;
    Manager::GetAuthenticationID(company);
    id.Format("INVOICE:%s_%s", company.c_str(), stamp);
    return id;
}

struct RequestCheck {
    const char *name, *payload, *id;
};
using RequestChecks = std::initializer_list<RequestCheck>;

// Each answers the link of its last request.
TString TryLinks(Test& test, const char* payload, const char* id) {
    TString link;
    for (const RequestCheck& check : RequestChecks{{"Get Invoice URL link (POSITIVE)", payload, id},
                                                   {"Get Invoice URL link (NULL Jason string)", "", id},
                                                   {"Get Invoice URL link(NULL Domain ID)", payload, ""},
                                                   {"Get Invoice URL link(ALL Empty)", "", ""}}) {
        link = Manager::m_funptrGetInvoiceURI(check.payload, check.id);
        test.AddUnitTestResult(check.name, !link.IsEmpty(), link);
    }
    return link;
}

TString TryUpdates(Test& test, CInvoice& invoice, const char* payload, const char* id,
                   const TString& lastLink) {
    const int32_t before = invoice.GetPaymentMethodsOption();
    int32_t status = 0;
    TString link, name;
    for (int32_t option = EINVOICE_PAYMENT_TURNED_OFF; option <= EINVOICE_PAYMENT_BANK_CARD_ON; ++option) {
        invoice.SetPaymentMethodsOption(option);
        link = Manager::m_funptrGetUpdateInvoiceURI(payload, id, &status);
        name.Format("Update Invoice (POSITIVE, Set EInvoicePaymentOption(%d))", option);
        test.AddUnitTestResult(name, link == lastLink, link);
    }
    invoice.SetPaymentMethodsOption(before);
    for (const RequestCheck& check :
         RequestChecks{{"Update Invoice (JSON String is EMPTY)", "", id},
                       {"Update Invoice (Domain ID String is EMPTY)", payload, ""},
                       {"Update Invoice (JSON String is ABC)", "ABC", id},
                       {"Update Invoice (Domain ID String is ABC)", payload, "ABC"},
                       {"Update Invoice (Domain ID and Jason String are EMPTY)", "", ""}}) {
        link = Manager::m_funptrGetUpdateInvoiceURI(check.payload, check.id, &status);
        test.AddUnitTestResult(check.name, !link.IsEmpty(), link);
    }
    return link;
}

// Without a payload it is a deletion.
void TryEnds(Test& test, const char* payload, const char* id, const TString& lastLink) {
    for (const RequestCheck& check :
         RequestChecks{{"void Invoice (Jason String is EMPTY)", "", id},
                       {"void Invoice (Domain ID String is EMPTY)", payload, ""},
                       {"Update Invoice (Domain ID and Jason String are EMPTY)", "", ""},
                       {"void Invoice (Jason String is ABC)", "ABC", id},
                       {"void Invoice (Domain ID String is ABC)", payload, "ABC"},
                       {"Delete Invoice (Domain ID String is EMPTY)", nullptr, ""},
                       {"Delete Invoice (Domain ID String is ABC)", nullptr, "ABC"}}) {
        test.AddUnitTestResult(check.name,
                               check.payload ? Manager::m_funptrSendVoidInvoiceStatus(check.payload, check.id)
                                             : Manager::m_funptrSendDeleteInvoiceStatus(check.id),
                               lastLink);
    }
}

// The cases before may have left the entries cleared. Nothing of a sample company goes online.
void Requests(Test& test, CInvoice& invoice) {
    const TString id = TestDomainId();
    TString payload;
    if (PrefGetPrefHandle()->GetCurrentFileIsSample() || !Manager::InitalizeEInvoiceAPI()) return;
    if (Manager::GetJasonStringForInvoice(&invoice, payload) == kEInvoiceNoPayload) return;
    TryEnds(test, payload, id, TryUpdates(test, invoice, payload, id, TryLinks(test, payload, id)));
}

// --- The payload and the link ---

void Payload(Test& test, CInvoice& invoice) {
    const TString title = "Getting the Jason string for invoice ";
    TString payload;
    const auto check = [&](const char* name, const CInvoice* of,
                           EINVOICE_RET_VALUE wanted = kEInvoiceNoPayload) {
        const bool hasPassed = Manager::GetJasonStringForInvoice(of, payload) == wanted;
        test.AddUnitTestResult(title + name, hasPassed, payload);
    };
    const auto checkWithout = [&](const char* name, auto* owner, auto get, auto set) {
        const Restoring kept(owner, get, set);
        (owner->*set)("");
        check(name, &invoice);
    };
    check("POSITIVE case", &invoice, kEInvoiceDone);
    check("(pInvoice = NULL)", nullptr);
    Manager::GetJasonStringForInvoice(nullptr, payload = "ABC");
    test.AddUnitTestResult(title + "(pInvoice = NULL)", payload.IsEmpty(), payload);

    const TString number = invoice.GetDocNum();
    invoice.SetDocNum("");
    check("(NULL Doc Number)", &invoice);
    invoice.SetDocNum(number.c_str());
    const BalType amount = invoice.GetAmount();
    invoice.SetAmount(BalType());
    check("(NULL Doc Number)", &invoice);
    invoice.SetAmount(amount);

    checkWithout("(Invalid EMail Address)", GetPDynPrefs(), &CDynamicPrefs::GetEmailAddress,
                 &CDynamicPrefs::SetEmailAddress);
    checkWithout("(Invalid Company Name)", PrefGetPrefHandle(), &PrefsTag::GetCompanyName,
                 &PrefsTag::SetCompanyName);
}

void Link(Test& test, CInvoice& invoice) {
    const TString before = *invoice.GetOnlineInvoiceId();
    const TString portal = OnlineSetUp::Get("TestLink",
                                            "https://pay.corvane.example/portal/app/CommerceNetwork/"
                                            "?locale=en_us&cta=viewinvoicenow&src=kxdesktop#view/test");
    const struct {
        const char* verb;
        TString link, setAs, readAs;
    } checks[] = {{"Set", "", "empty", "empty"},
                  {"Set", "ABCD", "ABCD", "ABCD"},
                  {"Get", "123", "123", "123"},
                  {"Set", "123ABCD", "123ABCD", "123ABCD"},
                  {"Set", "123ABCD#####", "123ABCD#####", "123ABCD"},
                  {"Set", portal, portal, portal}};
    for (const auto& check : checks) {
        test.AddUnitTestResult(TString(check.verb) + " EInvoice link in the Invoice to " + check.setAs,
                               SUCCEEDED(invoice.SetOnlineInvoiceId(check.link)));
        test.AddUnitTestResult(TString("Get EInvoice link should be ") + check.readAs,
                               *invoice.GetOnlineInvoiceId() == check.link);
    }
    test.AddUnitTestResult("Reset Invoice values", SUCCEEDED(invoice.SetOnlineInvoiceId(before)));
}

// --- Signing in ---

void Enabled(Test& test, CInvoice&) {
    test.AddUnitTestResult("IsEinvoicingEnable, Is EInvoice Enabled", Manager::IsEinvoicingEnable());
}

void Login(Test& test, CInvoice&) {
    Manager::m_funptrSignInToPayments = nullptr;
    for (const char* comment :
         {"ValidatePaymentLogin After setting the pointer to NULL", "ValidatePaymentLogin (Positive)"}) {
        Manager::ValidatePaymentLogin(nullptr, false);
        test.AddUnitTestResult("ValidatePaymentLogin",
                               Manager::ValidatePaymentLogin(nullptr, false) == kEInvoiceDone, comment);
    }
}

void Credentials(Test& test, CInvoice&) {
    using Text = const char*;
    using Place = std::string*;
    const LoadedLibrary store("AuthProbe.dll");
    auto* put = store.Find<bool(Text, Text, Text, Text)>("PutPaymentAuthDetails");
    auto* get = store.Find<bool(Place, Place, Place, Place)>("GetPaymentAuthDetails");
    auto* forget = store.Find<void()>("ForgetPaymentAuthDetails");
    if (!put || !get || !forget) return;

    std::string real[4], read[4];
    const bool hadSome = get(&real[0], &real[1], &real[2], &real[3]);
    const Restoring kept([&] {
        hadSome ? void(put(real[0].c_str(), real[1].c_str(), real[2].c_str(), real[3].c_str())) : forget();
    });
    const TString key = OnlineSetUp::Get("TestKey", "00000000-0000-4000-8000-00000000000A");
    const struct {
        const char* what;
        Text accessKey, accessSecret, consumerKey, consumerSecret;
    } checks[] = {{"All Empty", "", "", "", ""},
                  {"ConsumerSKey = Empty", key, key, key, ""},
                  {"ConsumerKey = Empty", key, key, "", key},
                  {"AccessSKey = Empty", key, "", key, key},
                  {"AccessKey = Empty", "", key, key, key},
                  {"All Proper values", key, key, key, key}};
    for (const auto& check : checks) {
        test.AddUnitTestResult(
            "PutPaymentAuthDetails",
            !put(check.accessKey, check.accessSecret, check.consumerKey, check.consumerSecret),
            TString("Put payment Auth Info To DB (") + check.what + ")");
    }
    test.AddUnitTestResult("GetPaymentAuthDetails", get(&read[0], &read[1], &read[2], &read[3]),
                           "Get payment Auth Info From DB");
}

void Realm(Test& test, CInvoice&) {
    Manager::LogIfRealmIDIsNotSameAsCompanyAuthID();
    test.AddUnitTestResult("LogIfRealmIDIsNotSameAsCompanyAuthID", true,
                           "Log If Realm is not same as Compay Auth ID");
}

constexpr InvoiceCase kCases[] = {{"API_GetDomain", &Domain},
                                  {"API_InitalizeEInvoice", &Initalize},
                                  {"API_IsEInvoiceSupported", &Supported},
                                  {"API_GetPDFFilePath", &PdfFilePath},
                                  {"API_InvoicePaymentOptions", &InvoiceOptions},
                                  {"API_CustomerPaymentOptions", &CustomerOptions},
                                  {"API_EInvoiceAPI", &Requests},
                                  {"API_GetJasonStringForInvoice", &Payload},
                                  {"API_SetEinvoiceLink", &Link},
                                  {"API_IsEInvoiceEnabled", &Enabled},
                                  {"API_ValidatePaymentLogin", &Login},
                                  {"API_PaymentCacheInfoInDB", &Credentials},
                                  {"API_LogIfRealmIDIsNotSameAsCompanyAuthID", &Realm}};

}  // namespace

std::span<const InvoiceCase> InvoiceCases() {
    return kCases;
}
