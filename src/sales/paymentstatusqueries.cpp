#include "src/sales/paymentstatusqueries.h"

#include <cstdlib>
#include <string>
#include <thread>

#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storebroker/dbmanager.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/program/apphost/installation.h"
#include "host/screen/commandshell/notifications.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "src/sales/onlinepaymentoptions.h"

namespace {

constexpr char kPollDate[] = "STAVNET.CROSSACT.POLLDATE", kActivated[] = "STAVNETCROSSACTIVATE",
               kRemindersLeft[] = "STAVNET.CROSSACT.MSGBOXFREQUENCY",
               kCardCompliance[] = "STAVNET.CREDITCARD.COMPLIANCE.STATUS";

std::string CompanyText(const char* name) {
    Util::TString value;
    PrefGetPrefHandle()->ReadDBPreferences(name, value);
    return value.c_str();
}
void StoreCompanyText(const char* name, const char* value) {
    PrefGetPrefHandle()->WriteDBPreferences(name, value);
}

std::string CompanyId() {
    Util::TString id;
    if (const DBMgr::IDBFileMgr* file = DBMgr::DBManager::GetActiveFileMgr()) file->GetClientCompanyID(id);
    return id.c_str();
}

// --- The answers ---

// An answer may arrive when another company is open. It belongs to the one that asked, and to no other.
class PaymentStatusMsg : public AppMsg {
  public:
    PaymentStatusMsg(const std::string& company, const std::string& answer)
        : m_company(company), m_answer(answer) {}

  protected:
    bool IsForOpenCompany() const { return SystemIsOpen() && CompanyId() == m_company; }
    const std::string m_company, m_answer;
};

class CreditCardComplianceIPMsg : public PaymentStatusMsg {
    using PaymentStatusMsg::PaymentStatusMsg;
    void ProcessMsg() override {
        if (!IsForOpenCompany()) {
            KX_LOG(4, 5)("Failed to Process STAVNET Credit Card compliance Message");
            return;
        }
        StoreCompanyText(kCardCompliance, m_answer.c_str());
    }
};

class CrossActivateStavnetIPMsg : public PaymentStatusMsg {
    using PaymentStatusMsg::PaymentStatusMsg;
    void ProcessMsg() override {
        if (!IsForOpenCompany()) {
            KX_LOG(4, 5)("Failed to Process STAVNET cross Activate Message");
            return;
        }
        if (m_answer.empty()) return;
        SalesPrefs prefs;
        prefs.SetStavnetPaymentInfoGlobal(kPayByBank);
        prefs.SetIncludeStavnetLinkOnEmailedInvoices(true);
        StoreCompanyText(kActivated, "true");
        prefs.SetStavnetEmail(m_answer.c_str());
        StoreCompanyText(kRemindersLeft, "1");
    }
};

// --- The questions ---

constexpr int16_t kNetworkTexts = 14580;
constexpr int32_t kProgram = 2, kAccountAddress = 34, kComplianceAddress = 35;

PaymentNetworkQuery NewQuery(const Util::TString& email, int32_t addressEnd) {
    const Util::TString address =
        ACE::ACEAccess::GetURLAddress("STAVNET.BaseURL") + HostText(kNetworkTexts, addressEnd);
    return {GetInstallationID().c_str(),
            Util::EncodeURIComponent(email.c_str()).c_str(),
            {},
            HostText(kNetworkTexts, kProgram).c_str(),
            address.c_str()};
}

using Question = std::string (*)(const PaymentNetworkQuery& query);

// The thread touches nothing but its question, and shares no text with this one. Nobody waits for it.
template <class Answer>
void Ask(Question question, PaymentNetworkQuery query, bool isEmptyAnswer) {
    std::thread([question, query = std::move(query), company = CompanyId(), isEmptyAnswer] {
        const std::string answer = question(query);
        if (isEmptyAnswer || !answer.empty()) MessageLoop::Post([=] { new Answer(company, answer); });
    }).detach();
}

void AskForAccount() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const int16_t signUp = prefs->GetNuvekStatus();
    const bool isKnown = (signUp >= 1 && signUp <= 3) || CompanyText(kActivated) == "true" ||
                         SalesPrefs().GetStavnetPaymentInfoGlobal() != kPayOnlineOff;
    if (isKnown) return;
    PaymentNetworkQuery query = NewQuery(GetPDynPrefs()->GetEmailAddress(), kAccountAddress);
    query.companyFile = Util::EncodeURIComponent(CompanyId().c_str()).c_str();
    Ask<CrossActivateStavnetIPMsg>(&XSellSTAVNET::IsSTAVNETCrossActivated, std::move(query), false);
}

void AskForCompliance() {
    Util::TString email = SalesPrefs().GetStavnetEmail();
    if (IsSigningUpForPayments()) DBPreferences::GetUserDBPreference("QUOREL_USER_IDENTITY", email);
    if (email.IsEmpty()) email = GetPDynPrefs()->GetEmailAddress();
    Ask<CreditCardComplianceIPMsg>(&XSellSTAVNET::GetSTAVNETCreditCardComplianceStatus,
                                   NewQuery(email, kComplianceAddress), true);
}

}  // namespace

void QueryPaymentStatus() {
    DateType32 asked;
    const std::string stored = CompanyText(kPollDate);
    if (!stored.empty() && StringToDate(stored.c_str(), &asked) && asked == GetSystemDate()) return;
    if (XSellSTAVNET::IsSTAVNETFeatureEnabled()) {
        AskForAccount();
        AskForCompliance();
    }
    StoreCompanyText(kPollDate, DateToString(GetSystemDate()).c_str());
}

void RemindOfPaymentNetwork(FormMgrTag* manager) {
    const int32_t left = std::atoi(CompanyText(kRemindersLeft).c_str());
    if (CompanyText(kActivated) != "true" || left == 0) return;
    const CNotifyRemindSTAVNETCrossActivation reminder{manager};
    CNotify<CNotifyRemindSTAVNETCrossActivation>::NotifyAll(&reminder);
    StoreCompanyText(kRemindersLeft, std::to_string(left - 1).c_str());
}
