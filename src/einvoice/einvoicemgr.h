#pragma once
// Online invoicing: an invoice that is e-mailed also goes onto the commerce network, where the customer sees
// and pays it by its link. The online copy follows every change and ends with a void or a deletion. Nothing
// is posted here, and no refusal keeps an invoice from being saved or sent.
//
// All of it runs on the thread of the windows, but for the upload of a PDF.

#include <map>

#include "host/books/catalogmodel/enums.h"
#include "host/ground/base/tstring.h"
#include "src/billing/newinvoice.h"
#include "src/einvoice/jsontext.h"

class COutgoingMessage;

enum EINVOICE_RET_VALUE : int32_t {
    kEInvoiceDone = 0,
    kEInvoiceBadValue = 1,
    kEInvoiceNotSupported = 2,
    kEInvoiceNoDomainId = 3,
    kEInvoiceNoPayload = 4,
    kEInvoiceNoPdf = 5,
    kEInvoiceFailed = 6,  // or there was nothing to do
    kEInvoiceNotLoaded = 8,
    kEInvoiceNoLogin = 9,
};

// `fromSDK`: an outside program has caused the call.
class CEInvoiceManager {
  public:
    using TString = Util::TString;

    // --- The bridge, and who takes part (einvoicemgr.cpp) ---
    static bool InitalizeEInvoiceAPI();  // all kept entries are there
    static void UnInitalizeEInvoiceAPI();
    static bool IsEinvoicingEnable();  // read once for each company that is opened
    static void ForgetEnabledState();
    static bool IsEInvoicingAccessible(const CName* customer);
    static bool IsCustomerUsingUSDCurrency(const CName* customer);
    // Without an invoice they ask about the company, which then must have only one currency.
    static EINVOICE_RET_VALUE IsEInvoiceSupported(const CInvoice* invoice, bool fromSDK);
    static EINVOICE_RET_VALUE ValidatePaymentLogin(const CInvoice* invoice, bool fromSDK);
    static bool IsEInvoiceUpdateFromSDKFeatureEnabled();
    static bool IsEInvoiceL3FeatureEnabled();  // invoices may go with their lines
    static bool ReadPartialPaymentFeatureValueFromOCD();
    static void MigrateTokens();
    static void LogIfRealmIDIsNotSameAsCompanyAuthID();

    // --- One invoice (requests.cpp) ---
    // Before it is e-mailed: an invoice goes online or is updated there, and is stored with its link.
    static void RefreshOnlineInvoice(CTransaction* transaction);
    static bool ProcessZELNETCall(CInvoice* invoice, bool fromSDK);  // it is online and current
    static EINVOICE_RET_VALUE ProcessEInvoiceTokenRequest(CInvoice* invoice);
    static EINVOICE_RET_VALUE ProcessUpdateInvoiceRequest(CInvoice* invoice, int32_t& status, bool fromSDK);
    static EINVOICE_RET_VALUE ProcessUpdateInvoiceRequest(uint32_t recNum);  // done, even if it was refused
    // Where they fail for an invoice that is online, the user is warned.
    static EINVOICE_RET_VALUE ProcessVoidInvoiceRequest(CInvoice* invoice);
    static EINVOICE_RET_VALUE ProcessDeleteInvoiceRequest(CInvoice* invoice);
    // An object of its own, which still tells what the invoice was once that is deleted. Null: not online.
    static OwnedInvoice LoadIfOnline(const CTransaction& transaction);
    // What was paid online, and so is known there already.
    static bool ProcessReconBalanceForZELNETCall(const CInvoice* invoice, BalType& balance);
    // An empty link keeps the stored one, as out of date.
    static void SetUpdatedZELNETLink(TString link, CInvoice* invoice);

    // Links that the network has answered, by record number, until their invoices have them.
    static void AddPortalLinkToMap(uint32_t recNum, TString link);
    static void RemovePortalLinkToMap(uint32_t recNum);
    static TString GetPortalLinkFromMap(uint32_t recNum);
    static TString GetPortalLink(CInvoice* invoice, bool create);

    // --- Its PDF (pdfupload.cpp): a file that was taken is deleted in the end, uploaded or not ---
    static EINVOICE_RET_VALUE ProcessSendPDFToZELNETRequest(CInvoice* invoice, TString path, bool inThread);
    static EINVOICE_RET_VALUE ProcessSendPDFToZELNETRequestInThread(CInvoice* invoice, TString path);
    static EINVOICE_RET_VALUE GetInvoicePDFFilePath(TString& path);  // of the one that was written last

    // --- What the network is told (payload.cpp, lineitems.cpp) ---
    // `paidOnline` goes back onto the balance, where parts may be paid.
    static EINVOICE_RET_VALUE GetJasonStringForInvoice(const CInvoice* invoice, TString& payload,
                                                       const BalType& paidOnline = {}, bool fromSDK = false);
    static void GetLineItems(const CInvoice* invoice, JsonMembers& members);
    static EINVOICE_RET_VALUE GetAuthenticationID(TString& id);  // of the company; may be empty
    static EINVOICE_RET_VALUE GetDomainID(const CInvoice* invoice, TString& id);  // never changes

    // --- The payments account and the customers (paymentsaccount.cpp) ---
    static bool IsSubscribedToPayments();
    static bool IsSinglePaymentAccount();  // all payments go to it; without it no way of paying is offered
    static bool IsSTAVNETEnabled();
    static bool IsEmailTextFormatPlainTextForInvoice(const COutgoingMessage* message);
    static void CheckandShowPAUStatus();  // tells how far the account is, and may open its set-up
    static EINVOICE_RET_VALUE ApplyOnlinePayOptionToAllCustomer(int32_t option);  // an EInvoicePaymentOption
    static bool StoreOnlinePayOption(CName customer, KxEnumerations::EInvoicePaymentPrefOption option);

    // --- The bridge's entries that are kept while a company is open ---
    using Upload = const char*(const char* domainId, const char* path);  // empty: it is there
    static inline HMODULE m_hmodManagedExtension = nullptr;
    static inline const char* (*m_funptrGetInvoiceURI)(const char* payload, const char* domainId) = nullptr;
    static inline Upload* m_funptrUploadInvoiceToZELNET = nullptr;
    static inline const char* (*m_funptrGetUpdateInvoiceURI)(const char* payload, const char* domainId,
                                                             int32_t* status) = nullptr;
    static inline bool (*m_funptrSendVoidInvoiceStatus)(const char* payload, const char* domainId) = nullptr;
    static inline bool (*m_funptrSendDeleteInvoiceStatus)(const char* domainId) = nullptr;
    static inline bool (*m_funptrSignInToPayments)(bool) = nullptr;
    static inline void (*m_funptrInitalizePaymentCache)() = nullptr;
    static inline void (*m_funcPtrSetPayAuthTokenAvailableForTQ)(bool) = nullptr;
    static inline void (*m_funcPtrShowPreMFAScreenForPayments)(int32_t mode) = nullptr;

  private:
    static bool AllowZELNETUpdatesFromSDK(bool fromSDK);

    static inline std::map<uint32_t, TString> m_EInvoicePortalLinkMap;
};
