/*
 * Answers questions about online payment and keeps invoices for upload in the out box. The
 * questions go to the functions in one shared OnlineServices record; one that isn't set counts as
 * an empty answer or as no upload needed. TransUploadList gathers invoices as text, and DoUpload
 * writes each to a file of its own.
 */
#include "host/services/addonfunctions/onlinebilling.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/mailclientlink/outbox.h"

namespace {

constexpr int32_t kWarnNotUploaded = 9020, kConfirmUploadPrinted = 9020;

std::string Described(const CTransaction& transaction) {
    char kind[CTransaction::kTypeNameSize];
    transaction.GetTypeName(kind);
    return std::string(kind) + " " + transaction.GetDocNum() + "\n" + transaction.GetName().GetName() + "\n" +
           DateToString(transaction.GetDate()).c_str() + "\n" + Money2Str(transaction.GetAmount()).c_str() +
           "\n";
}

}  // namespace

OnlineServices& GetOnlineServices() {
    // Made at the first call and shared from then on, so what is plugged in holds for the rest of
    // the run.
    static OnlineServices services;
    return services;
}

void SetLastPayEnabled(bool allow) {
    // Without these preferences the choice is simply not remembered.
    if (CDynamicPrefs* remembered = GetPDynPrefs()) remembered->SetLastPayEnabled(allow);
}

Util::TString GetInvoicePaymentsPageURL(const char* page, const char* code) {
    const Util::TString address = ACE::ACEAccess::GetURLAddress("Payments.BaseURL");
    // An empty address goes back as it is, or the caller would take "/page?code=..." for a usable
    // one.
    if (address.IsEmpty()) return address;
    return address + "/" + page + "?code=" + code;
}

std::string XSellSTAVNET::IsSTAVNETCrossActivated(const PaymentNetworkQuery& query) {
    const auto& ask = GetOnlineServices().accountElsewhere;
    return ask ? ask(query) : std::string();
}
std::string XSellSTAVNET::GetSTAVNETCreditCardComplianceStatus(const PaymentNetworkQuery& query) {
    const auto& ask = GetOnlineServices().cardCompliance;
    return ask ? ask(query) : std::string();
}

bool CTransMessageDataHelper::NeedToUpload(CTransaction* transaction, bool, bool) {
    const auto& ask = GetOnlineServices().needsUpload;
    return ask && ask(transaction);
}

void TransUploadList::AddToUploadList(CTransaction* transaction, bool) {
    // The text is made now and the pointer isn't kept, so the transaction may change or go away
    // before DoUpload.
    m_entries.push_back({transaction->GetDocNum(), Described(*transaction)});
}

void TransUploadList::DoUpload(int32_t) {
    for (const Entry& entry : m_entries) {
        // An empty result means that nothing was written. The user is warned and the others still
        // go; the list is emptied either way.
        if (OutBox::Put(entry.name, ".txt", entry.content).empty())
            KXWarnMsgO(0, KX_HERE, kWarnNotUploaded, false, entry.name.c_str());
    }
    m_entries.clear();
}

int16_t PostPrintUploadForm::DoModal() {
    constexpr int16_t kButtonUpload = 51, kButtonCancel = 52;
    return KXConfirmMsgO(0, KX_HERE, kConfirmUploadPrinted) ? kButtonUpload : kButtonCancel;
}
