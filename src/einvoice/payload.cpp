// The JSON document that describes an invoice to the commerce network, and the ids by which company and
// invoice are known there. Every value in it is a string.

#include <ctime>

#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/product.h"
#include "host/ground/remoteconfig/onlinesetup.h"
#include "host/services/mailclientlink/mailfile.h"
#include "src/einvoice/bridge.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/einvoice/payloadvalues.h"

using namespace KxEnumerations;
using Util::TString;

namespace {

using Manager = CEInvoiceManager;

const char* Truth(bool value) {
    return value ? "true" : "false";
}

void AddUnlessEmpty(JsonMembers& members, const char* key, const TString& value) {
    // An empty value drops the whole member, so the receiver sees it as absent and not as an empty
    // string.
    if (!value.IsEmpty()) members.push_back(MakeJsonPair(key, value));
}

// --- From whom, and to whom ---

TString GetProductVersionText() {
    TString text;
    // Version 30 with release 4 gives "30.0 R4".
    text.Format("%d.0 R%d", kProductVersion, kProductRelease);
    return text;
}

TString TimeZoneName() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    // Gives the zone's short name, such as "PST". If the local time can't be had, the result is
    // empty and Sender leaves the member out.
    return localtime_r(&now, &local) ? local.tm_zone : "";
}

TString GetFirstEmailAddressFromMany(const TString& many) {
    const std::vector<std::string> addresses = MailAddresses(many.c_str());
    // An empty result makes Parties incomplete, and then no payload is built.
    return addresses.empty() ? "" : addresses[0].c_str();
}

// Without any of these the network takes no invoice. A job that has no address has its customer's.
struct Parties {
    // Collects what both sides need before any JSON is written. For a job the receiver's name is
    // that of the customer at the top, while the address is the first one in the job's own mail
    // address.
    explicit Parties(const CName& customer)
        : senderName(PrefGetPrefHandle()->GetCompanyName()),
          senderAddress(GetPDynPrefs()->GetEmailAddress()),
          receiverName(customer.GetParentRoot().GetName()),
          receiverAddress(GetFirstEmailAddressFromMany(customer.GetMailAddress())) {
        Manager::GetAuthenticationID(senderId);
        // Trimmed so that an address of blanks counts as missing in AreComplete.
        senderAddress.Trim();
    }
    bool AreComplete() const {
        return !senderId.IsEmpty() && !senderName.IsEmpty() && !senderAddress.IsEmpty() &&
               !receiverName.IsEmpty() && !receiverAddress.IsEmpty();
    }

    TString senderId, senderName, senderAddress, receiverName, receiverAddress;
};

TString Application() {
    return MakeJsonObject(
        "\"application\"",
        {MakeJsonPair("sourceOffering", OnlineSetUp::Get("EInvoiceApplicationID", "Brennick")),
         MakeJsonPair("version", GetProductVersionText())});
}

TString Sender(const Parties& parties) {
    // This is the company's home currency; the amounts in Summary carry the invoice's own, which
    // may differ.
    JsonMembers members{MakeJsonPair("id", parties.senderId),
                        MakeJsonPair("name", parties.senderName),
                        MakeJsonPair("emailAddress", parties.senderAddress),
                        MakeJsonPair("currency", CodeOf(PrefGetPrefHandle()->GetHomeCurrency())),
                        MakeJsonPair("language", "en"),
                        MakeJsonPair("region", "US")};
    AddUnlessEmpty(members, "timeZone", TimeZoneName());
    return MakeJsonObject("\"invoiceSender\"", members);
}

TString Receiver(const Parties& parties) {
    return MakeJsonObject("\"invoiceReceiver\"", {MakeJsonPair("emailAddress", parties.receiverAddress),
                                                  MakeJsonPair("name", parties.receiverName)});
}

// --- The invoice without its lines ---

TString DueDate(const CInvoice& invoice) {
    // Ten characters for a date such as 2024-03-09 and one for the closing null. A zero date
    // leaves the text empty, and Summary then omits the member.
    char text[11] = "";
    if (!invoice.GetDueDate().IsZero()) FormatDate(text, invoice.GetDueDate(), kDateFormatIso, '-');
    return text;
}

// Builds the members of the invoice object apart from its line details, which AddLinesWithConsent
// may append to the same list. The company id serves only the log entry here.
JsonMembers Summary(const CInvoice& invoice, const BalType& paidOnline, const TString& companyId) {
    const int32_t option = invoice.GetPaymentMethodsOption();
    // One option covers both ways to pay: with bank and card on, both questions are answered true;
    // with only the bank on, the card is answered false.
    const auto allows = [option](int32_t way) {
        return option == way || option == EINVOICE_PAYMENT_BANK_CARD_ON;
    };
    const bool takesParts = Manager::ReadPartialPaymentFeatureValueFromOCD();
    // With partial payments on, the sum paid online is added back to the balance. An invoice with
    // 60.00 open and 40.00 paid online is sent with 100.00; with partial payments off it is sent
    // with 60.00.
    const TString amount = FormatSigned(invoice.GetAmount()),
                  balance = FormatSigned(invoice.GetBalanceDue() + (takesParts ? paidOnline : BalType())),
                  currency = MakeJsonPair("currency", CodeOf(invoice.GetCurrencyHelper()->GetCurrency()));
    KX_LOG(0, 6)
    ("Partial payment status for AuthId:%s in KX version:%s is:%s and the invoice amount is:%s with balance "
     "at:%s",
     companyId.c_str(), GetProductVersionText().c_str(), Truth(takesParts), amount.c_str(), balance.c_str());
    TString domainId;
    // The return value isn't needed: on failure the id is empty and its member is left out below.
    Manager::GetDomainID(&invoice, domainId);

    JsonMembers members;
    AddUnlessEmpty(members, "number", invoice.GetDocNum());
    members.push_back(MakeJsonPair("allowOnlineCreditCardPayment", Truth(allows(EINVOICE_PAYMENT_CARD_ON))));
    members.push_back(MakeJsonPair("allowOnlineACHPayment", Truth(allows(EINVOICE_PAYMENT_BANK_ON))));
    AddUnlessEmpty(members, "domainId", domainId);
    AddUnlessEmpty(members, "dueDate", DueDate(invoice));
    members.insert(members.end(),
                   {MakeJsonPair("allowPartialPayment", Truth(takesParts)),
                    MakeJsonPair("isVoid", Truth(invoice.IsVoid())),
                    MakeJsonObject("\"amount\"", {MakeJsonPair("value", amount), currency}),
                    MakeJsonObject("\"balance\"", {MakeJsonPair("value", balance), currency}),
                    MakeJsonPair("refId", std::to_string(invoice.GetRecNum()).c_str()),
                    MakeJsonObject("\"customerJob\"",
                                   {MakeJsonPair("id", std::to_string(invoice.GetName().GetRecNum()).c_str()),
                                    MakeJsonPair("name", invoice.GetName().GetQualifiedName())})});
    return members;
}

// --- The merchant's consent to its lines ---

constexpr char kAccepted[] = "Accepted", kDeclined[] = "Declined";

// It is asked for each time and never kept, so no company gets another one's.
TString ReadConsent(const LoadedLibrary& bridge, const char* companyId) {
    if (auto* read = bridge.Find<const char*(const char*)>("GetEInvoiceL3MerchantConsent"))
        return read(companyId);
    KX_LOG(4, 5)("Failed to get function pointer for getL3ConsentMessage");
    // An empty text means that no answer is known, which AddLinesWithConsent treats like "None".
    return {};
}

TString AskForConsent(const LoadedLibrary& bridge, const char* companyId) {
    auto* ask = bridge.Find<bool()>("ShowEInvoiceL3MerchantConsentMessage");
    auto* record = bridge.Find<const char*(const char*, const char*)>("SetEInvoiceL3MerchantConsent");
    if (!ask) {
        KX_LOG(4, 5)("Failed in getting the function pointer for Showing L3 Merchant Consent");
        return {};
    }
    const char* answer = ask() ? kAccepted : kDeclined;
    // An answer that can't be handed on for recording counts as none, so even after a yes the
    // invoice goes without its details.
    if (!record) return {};
    KX_LOG(0, 6)("Update of the merchant's consent: %s", TString(record(companyId, answer)).c_str());
    return answer;
}

// False: the sign-in that it takes was refused.
bool AddLinesWithConsent(const CInvoice& invoice, const char* companyId, bool fromSDK, JsonMembers& members) {
    if (!Manager::IsEInvoiceL3FeatureEnabled() || !Manager::IsSubscribedToPayments()) return true;
    const LoadedLibrary bridge;
    TString consent = ReadConsent(bridge, companyId);
    // A call from the SDK never leads to a sign-in or a question. If no consent is known there,
    // the invoice simply goes without details.
    if (!fromSDK && (consent.IsEmpty() || consent == "None")) {
        if (Manager::ValidatePaymentLogin(&invoice, false) != kEInvoiceDone) return false;
        // Read again because the answer may be available only after the sign-in. The merchant is
        // asked only if it is still neither of the two known answers.
        consent = ReadConsent(bridge, companyId);
        if (!(consent == kAccepted || consent == kDeclined)) consent = AskForConsent(bridge, companyId);
    }
    if (consent == kDeclined) KX_LOG(0, 6)("User has not given Consent for EInvoice L3 payments");
    if (consent == kAccepted) Manager::GetLineItems(&invoice, members);
    return true;
}

}  // namespace

EINVOICE_RET_VALUE CEInvoiceManager::GetJasonStringForInvoice(const CInvoice* invoice, TString& payload,
                                                              const BalType& paidOnline, bool fromSDK) {
    // Emptied first, so each failure below leaves the caller with an empty payload and not with an
    // older one.
    payload.Empty();
    if (!invoice) return kEInvoiceNoPayload;
    const Parties parties(invoice->GetName());
    // Checked before the consent step, so nobody has to sign in or answer a question for an
    // invoice that can't be sent.
    if (!parties.AreComplete()) return kEInvoiceNoPayload;
    JsonMembers members = Summary(*invoice, paidOnline, parties.senderId);
    if (!AddLinesWithConsent(*invoice, parties.senderId, fromSDK, members)) return kEInvoiceNoPayload;
    payload = MakeJsonObject(
        "", {Application(), MakeJsonObject("\"invoice\"", members), Sender(parties), Receiver(parties)});
    return kEInvoiceDone;
}

EINVOICE_RET_VALUE CEInvoiceManager::GetAuthenticationID(TString& id) {
    // The result is done even when the company has no id, so callers must test the text itself, as
    // AreComplete and GetDomainID do.
    id = GetCompanyAuthenticationID();
    return kEInvoiceDone;
}

EINVOICE_RET_VALUE CEInvoiceManager::GetDomainID(const CInvoice* invoice, TString& id) {
    TString company;
    GetAuthenticationID(company);
    id.Empty();
    if (!invoice || company.IsEmpty()) return kEInvoiceNoDomainId;
    // The record number is in hexadecimal and the time stamp in decimal: company 42, record 255
    // and stamp 7 give "INVOICE:42_FF-7". A new time stamp therefore gives the same invoice a new
    // id.
    id.Format("INVOICE:%s_%lX-%ld", company.c_str(), invoice->GetRecNum(), invoice->GetTimeStamp());
    return kEInvoiceDone;
}
