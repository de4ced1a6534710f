// The bridge's entries for online invoices. They lead to the local stand-in (localnetwork.h), which the
// settings can make refuse a request, or take its time with the answer:
//
//   [OnlineInvoicing]
//   RefuseVoid=1       also RefuseSignIn, RefuseLink, RefuseUpdate, RefuseDelete, RefuseUpload
//   RefuseUpdate=401   as not authorised
//   DelayUpload=2      seconds; also DelayLink
//
// A text that an entry answers stays the library's, until the same thread asks again.

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <mutex>
#include <thread>

#include "host/books/settingsstore/dynamicprefs.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/remoteconfig/onlinesetup.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/managedextensions/localnetwork.h"
#include "host/services/managedextensions/onlinetexts.h"

using namespace OnlineTexts;

namespace {

int32_t Setting(const char* key) {
    return std::atoi(OnlineSetUp::Get(key));
}

const char* Kept(std::string text) {
    thread_local std::string kept;
    kept = std::move(text);
    return kept.c_str();
}

// --- Signing in ---

// An upload comes from another thread, which may ask neither the company nor the settings, and goes on when
// the company has closed: it finds all that it needs as the last sign-in left it.
struct Session {
    std::string file;
    bool refusesUpload = false;
    std::chrono::seconds uploadDelay{};
};
std::mutex g_sessionGuard;
Session g_session;

Session CurrentSession() {
    const std::lock_guard lock(g_sessionGuard);
    return g_session;
}

bool SignInToPayments(bool) {
    if (!OnlineSetUp::IsOn() || Setting("RefuseSignIn")) return false;
    const std::lock_guard lock(g_sessionGuard);
    g_session = {LocalNetwork::FileOfCompany(), Setting("RefuseUpload") != 0,
                 std::chrono::seconds(Setting("DelayUpload"))};
    return true;
}

// The stand-in has no tokens, no cache and no second factor.
void Skip() {}
template <class Argument>
void SkipWith(Argument) {}

// --- Invoices ---

const char* GetInvoiceURI(const char* payload, const char* domainId) {
    if (Setting("RefuseLink")) return "";
    const char* link = Kept(LocalNetwork().Publish(domainId, payload));
    std::this_thread::sleep_for(std::chrono::seconds(Setting("DelayLink")));
    return link;
}

const char* GetUpdateInvoiceURI(const char* payload, const char* domainId, int32_t* status) {
    *status = Setting("RefuseUpdate");
    return *status ? "" : Kept(LocalNetwork().Update(domainId, payload));
}

bool SendVoidInvoiceStatus(const char* payload, const char* domainId) {
    return !Setting("RefuseVoid") && LocalNetwork().Void(domainId, payload);
}

bool SendDeleteInvoiceStatus(const char* domainId) {
    return !Setting("RefuseDelete") && LocalNetwork().Delete(domainId);
}

const char* UploadInvoiceToZELNET(const char* domainId, const char* pdfPath) {
    const Session session = CurrentSession();
    std::ifstream file(pdfPath, std::ios::binary);
    const std::string pdf{std::istreambuf_iterator<char>(file), {}};
    std::this_thread::sleep_for(session.uploadDelay);
    const bool isStored = file && !session.refusesUpload && LocalNetwork(session.file).Attach(domainId, pdf);
    return isStored ? "" : "The file was not taken.";
}

// --- The merchant's consent to sending the lines ---

const char* GetConsent(const char* company) {
    return Kept(LocalNetwork().GetConsent(company));
}

bool AskForConsent() {
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoMsgO(GetKXWinInstance(), kList, int32_t(kConsentTitle), int32_t(kConsent));
}

const char* SetConsent(const char* company, const char* answer) {
    return LocalNetwork().SetConsent(company, answer) ? Kept(answer) : "";
}

// --- Others ---

void ShowInvoiceCorvaneWindow() {
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgO(GetKXWinInstance(), kList, int32_t(kTryTitle), int32_t(kTry));
}

const char* GetCompanyEmailID() {
    return Kept(GetPDynPrefs() ? GetPDynPrefs()->GetEmailAddress().c_str() : "");
}

void LogOPSErrorMsg(const char* text) {
    KX_LOG(6, 5)("%s", text ? text : "");
}

constexpr char kLibrary[] = "ManagedExtensions.dll";
const LibraryEntry kEntries[] = {
    {kLibrary, "SignInToPayments", &SignInToPayments},
    {kLibrary, "InitalizePaymentCache", &Skip},
    {kLibrary, "SetPayAuthTokenAvailableForTQ", &SkipWith<bool>},
    {kLibrary, "ShowPreMFAForPayments", &SkipWith<int32_t>},
    {kLibrary, "MigrateEInvoiceOAuth1TokenToOAuth2", &Skip},
    {kLibrary, "UpdatePaymentsCacheOnPreferenceChange", &SkipWith<bool>},
    {kLibrary, "GetInvoiceURI", &GetInvoiceURI},
    {kLibrary, "GetUpdateInvoiceURI", &GetUpdateInvoiceURI},
    {kLibrary, "SendVoidInvoiceStatus", &SendVoidInvoiceStatus},
    {kLibrary, "SendDeleteInvoiceStatus", &SendDeleteInvoiceStatus},
    {kLibrary, "UploadInvoiceToZELNET", &UploadInvoiceToZELNET},
    {kLibrary, "GetEInvoiceL3MerchantConsent", &GetConsent},
    {kLibrary, "ShowEInvoiceL3MerchantConsentMessage", &AskForConsent},
    {kLibrary, "SetEInvoiceL3MerchantConsent", &SetConsent},
    {kLibrary, "ShowInvoiceCorvaneWindow", &ShowInvoiceCorvaneWindow},
    {kLibrary, "GetCompanyEmailID", &GetCompanyEmailID},
    {kLibrary, "LogOPSErrorMsg", &LogOPSErrorMsg},
};

}  // namespace
