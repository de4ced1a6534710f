#pragma once
// What the maker's online services do with invoices: the customer pays them online, and they are uploaded to
// be seen there. None of the services is reached from here. What says so is one record, which a test fills to
// plug in its own.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "host/books/hostservices/appmsg.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class CName;
class CTransaction;

// What the payment network is asked; who asks stands in `email`. It goes to another thread.
struct PaymentNetworkQuery {
    std::string installation, email, companyFile, application, serviceAddress;
};

struct OnlineServices {
    bool takesPayments = false;      // invoices can be paid online
    bool takesInvoices = false;      // they are uploaded to the biller
    bool isNewerBilling = false;     // through the newer of the two billing services
    bool mailsInvoices = false;      // which mails them
    int32_t mailTechnique = 1;       // see GetEMailingTechnique
    bool hasPaymentNetwork = false;  // the two questions are asked only then
    // They may take long and run on threads of their own.
    std::function<std::string(const PaymentNetworkQuery&)> accountElsewhere, cardCompliance;
    std::function<bool(const CName& customer)> paysInCurrency;
    std::function<bool(CTransaction* invoice)> needsUpload;
};
OnlineServices& GetOnlineServices();

inline bool IsOnlinePaymentEnabled() {
    return GetOnlineServices().takesPayments;
}
inline bool IsBillerDirectPayEnabled() {
    return GetOnlineServices().takesInvoices;
}
inline bool IsKXOBDeluxeEnabled() {
    return GetOnlineServices().isNewerBilling;
}
inline bool IsKXMailServiceEnabled() {
    return GetOnlineServices().mailsInvoices;
}

// Whether the next new invoice begins with online payment allowed.
void SetLastPayEnabled(bool allow);

// Address of one of the maker's pages about payments, from the settings; empty: there is none.
Util::TString GetInvoicePaymentsPageURL(const char* page, const char* code);

class XSellSTAVNET {
  public:
    static bool IsSTAVNETFeatureEnabled() { return GetOnlineServices().hasPaymentNetwork; }
    // E-mail address of the account that the company has there already; empty: none.
    static std::string IsSTAVNETCrossActivated(const PaymentNetworkQuery& query);
    // "false" withholds payment by card.
    static std::string GetSTAVNETCreditCardComplianceStatus(const PaymentNetworkQuery& query);
};

class CTransMessageDataHelper {
  public:
    static bool NeedToUpload(CTransaction* transaction, bool beforeSave, bool emailed);
};

// Invoices on their way to the biller. They go into the out box, a folder beside the company.
class TransUploadList {
  public:
    explicit TransUploadList(bool) {}
    void AddToUploadList(CTransaction* transaction, bool);
    void CreatePendingSynchMsgs() { DoUpload(0); }  // the out box keeps them
    void DoUpload(int32_t kind);

  private:
    struct Entry {
        std::string name, content;
    };
    std::vector<Entry> m_entries;
};

class PostPrintUploadForm {
  public:
    int16_t DoModal();  // 51: upload the invoice that was printed
};

// Uploads after the present event, and owns the list.
class DelayedUploadTransListMsg : public AppMsg {
  public:
    DelayedUploadTransListMsg(TransUploadList* list, bool) : m_list(list) {}
    void ProcessMsg() override { m_list->DoUpload(kUploadNow); }
    static constexpr int32_t kUploadNow = 4;

  private:
    std::unique_ptr<TransUploadList> m_list;
};

// How e-mail leaves: 1 through the desktop's mail program, 2 one message for each transaction, 3 the message
// itself knows whether it has left.
inline int32_t GetEMailingTechnique(bool /*interactive*/) {
    return GetOnlineServices().mailTechnique;
}
inline void HandleKXBSForMAPIMarketing() {}  // nothing is advertised
