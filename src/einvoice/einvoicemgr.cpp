/*
 * Loads the bridge library, keeps pointers to its entries, and decides whether an invoice may go
 * online. ValidatePaymentLogin goes through IsEInvoiceSupported, which checks switches, currency
 * and account, loads the bridge and migrates the tokens; only then is the sign-in entry called.
 * The library handle, the entries and the map of links are shared static state and are dropped
 * together by UnInitalizeEInvoiceAPI.
 */
#include "src/einvoice/einvoicemgr.h"

#include <optional>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storebroker/dbmanager.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/remoteconfig/onlinesetup.h"
#include "src/einvoice/bridge.h"

namespace {

using Manager = CEInvoiceManager;

std::optional<bool> g_isEnabled;

// The single list behind loading, checking and clearing, so a new entry is added here once. The
// texts must match the library's exported names letter for letter, including the spelling of
// InitalizePaymentCache.
void ForEachKeptEntry(auto visit) {
    visit("GetInvoiceURI", Manager::m_funptrGetInvoiceURI);
    visit("UploadInvoiceToZELNET", Manager::m_funptrUploadInvoiceToZELNET);
    visit("GetUpdateInvoiceURI", Manager::m_funptrGetUpdateInvoiceURI);
    visit("SendVoidInvoiceStatus", Manager::m_funptrSendVoidInvoiceStatus);
    visit("SendDeleteInvoiceStatus", Manager::m_funptrSendDeleteInvoiceStatus);
    visit("SignInToPayments", Manager::m_funptrSignInToPayments);
    visit("InitalizePaymentCache", Manager::m_funptrInitalizePaymentCache);
    visit("SetPayAuthTokenAvailableForTQ", Manager::m_funcPtrSetPayAuthTokenAvailableForTQ);
    visit("ShowPreMFAForPayments", Manager::m_funcPtrShowPreMFAScreenForPayments);
}

bool HasKeptEntries() {
    bool hasAll = true;
    ForEachKeptEntry([&hasAll](const char*, auto* entry) { hasAll = hasAll && entry; });
    return hasAll;
}

// A feature is there unless the installation says that it is not.
bool HasFeature(const char* name) {
    // An empty or unknown answer therefore counts as switched on.
    return !(GetFeatureValue(name, "Information") == "FALSE");
}

}  // namespace

// --- The bridge ---

bool CEInvoiceManager::InitalizeEInvoiceAPI() {
    if (HasKeptEntries()) return true;
    // Clears what an incomplete load left behind; otherwise the old handle would be overwritten
    // and its reference to the library lost.
    UnInitalizeEInvoiceAPI();
    m_hmodManagedExtension = LoadLibraryA(kBridgeLibrary);
    if (m_hmodManagedExtension) {
        ForEachKeptEntry([]<class Function>(const char* name, Function*& entry) {
            entry = reinterpret_cast<Function*>(GetProcAddress(m_hmodManagedExtension, name));
        });
    }
    LogIfRealmIDIsNotSameAsCompanyAuthID();
    // One missing entry makes this false, though those found stay set. The next call then starts
    // over.
    return HasKeptEntries();
}

void CEInvoiceManager::UnInitalizeEInvoiceAPI() {
    // The handle is nulled as it is freed, so a second call does nothing. The entries point into
    // the library and must be cleared with it.
    if (m_hmodManagedExtension) FreeLibrary(std::exchange(m_hmodManagedExtension, nullptr));
    m_EInvoicePortalLinkMap.clear();
    ForEachKeptEntry([](const char*, auto*& entry) { entry = nullptr; });
}

void CEInvoiceManager::MigrateTokens() {
    // Has its own reference to the library. Windows counts these, so releasing it on return does
    // not unload the one kept by the manager.
    const LoadedLibrary bridge;
    if (auto* migrate = bridge.Find<void()>("MigrateEInvoiceOAuth1TokenToOAuth2")) migrate();
}

void CEInvoiceManager::LogIfRealmIDIsNotSameAsCompanyAuthID() {
    TString id, realm;
    GetAuthenticationID(id);
    const DBMgr::IDBFileMgr* company = DBMgr::DBManager::GetActiveFileMgr();
    if (company && company->GetRealmId(realm).Succeeded() && !(id == realm))
        KX_LOG(4, 5)("Payments: Company Auth ID and RealmID are not matching");
}

// --- What is switched on ---

bool CEInvoiceManager::IsEinvoicingEnable() {
    // The value is kept until ForgetEnabledState, so a change in between is not seen.
    if (!g_isEnabled) g_isEnabled = HasFeature("IsEInvoiceFeatureEnabled");
    return *g_isEnabled;
}

void CEInvoiceManager::ForgetEnabledState() {
    g_isEnabled.reset();
}

bool CEInvoiceManager::ReadPartialPaymentFeatureValueFromOCD() {
    return HasFeature("IsPartialPaymentFeatureEnable");
}

bool CEInvoiceManager::IsEInvoiceL3FeatureEnabled() {
    TString value;
    FileSystem::SORVEL::GetValue2("EInvoiceL3", "EnableFeature", value);
    return value.IsEmpty() || value == "1";
}

bool CEInvoiceManager::IsEInvoiceUpdateFromSDKFeatureEnabled() {
    return KillSwitchHelper::IsFeatureEnabled("EINVOICE", "ForceUpdateBalanceFromSDK");
}

bool CEInvoiceManager::AllowZELNETUpdatesFromSDK(bool fromSDK) {
    // A call from the program itself ignores the switch; one from outside depends on nothing else.
    if (!fromSDK) return !IsServerMode(true) && !IsSDKClient();
    const bool isAllowed = IsEInvoiceUpdateFromSDKFeatureEnabled();
    KX_LOG(1, 5)
    ("CEInvoiceManager::AllowZELNETUpdatesFromSDK  ForceUpdateBalanceFromSDK feature enabled=%s",
     isAllowed ? "true" : "false");
    return isAllowed;
}

// --- Who takes part ---

bool CEInvoiceManager::IsCustomerUsingUSDCurrency(const CName* customer) {
    return customer && customer->IsValid() && TString("USD") == customer->GetCurrency().GetCode();
}

bool CEInvoiceManager::IsEInvoicingAccessible(const CName* customer) {
    // With a single currency the customer is not looked at and may be null; with several, null is
    // a refusal.
    return IsEinvoicingEnable() &&
           (!PrefGetPrefHandle()->GetUseMultiCurrency() || IsCustomerUsingUSDCurrency(customer));
}

EINVOICE_RET_VALUE CEInvoiceManager::IsEInvoiceSupported(const CInvoice* invoice, bool fromSDK) {
    // The tests stop at the first no, so the bridge is not loaded when a switch, the currency or
    // the payments account already rules the invoice out.
    const bool isSupported = IsEInvoicingAccessible(invoice ? &invoice->GetName() : nullptr) &&
                             IsSinglePaymentAccount() && AllowZELNETUpdatesFromSDK(fromSDK) &&
                             InitalizeEInvoiceAPI() && !PrefGetPrefHandle()->GetCurrentFileIsSample();
    if (!isSupported) return kEInvoiceNotSupported;
    MigrateTokens();
    KX_LOG(0, 6)("IsEInvoiceSupported: Migration check for oAuth1 to oAuth2 tokens successfull");
    return kEInvoiceDone;
}

EINVOICE_RET_VALUE CEInvoiceManager::ValidatePaymentLogin(const CInvoice* invoice, bool fromSDK) {
    if (IsEInvoiceSupported(invoice, fromSDK) != kEInvoiceDone) return kEInvoiceNoLogin;
    // The pointer is known to be set only because the check above has loaded all entries; this
    // order must stay.
    if (m_funptrSignInToPayments(true)) return kEInvoiceDone;
    KX_LOG(4, 5)("Payments: Payment login (e-Invoice) failed");
    return kEInvoiceNoLogin;
}
