/*
 * Drives the sample invoice from one user preference, which holds "Yes" while the company may take
 * part. InvoiceCorvaneInit sets it on sign-up and then, if the feature is enabled, opens the
 * window through the bridge library. IsInvoiceCorvaneEnabled combines it with the e-invoicing
 * state and a remote setting, and InvoiceCorvaneDisable turns it to "No". Both of the calls that
 * change it also leave a usage record.
 */
#include "src/einvoice/invoicecorvanemgr.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/session.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/messages.h"
#include "src/einvoice/bridge.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/sales/onlinepaymentoptions.h"

using Util::TString;

namespace {

constexpr char kEligible[] = "INVOICE_CORVANE_ELIGIBLE";

TString Setting(const char* name) {
    TString value;
    FileSystem::SORVEL::GetValue2("InvoiceCorvane", name, value);
    return value;
}

bool IsEligible() {
    TString value;
    DBPreferences::GetUserDBPreference(kEligible, value);
    // Only the exact text "Yes" counts; an empty value or "No" both mean not eligible.
    return value == "Yes";
}

void Record(const char* what) {
    constexpr int32_t kUsageOfPayments = 241;
    TString id, text;
    CEInvoiceManager::GetAuthenticationID(id);
    text.Format("Feature=InvoiceCorvane, payments_auth_id=%s, payments_message=Invoice Corvane %s",
                id.c_str(), what);
    RecordUsageText(kUsageOfPayments, text.c_str());
}

}  // namespace

std::string CInvoiceCorvaneMgr::GetInvoiceCorvaneEmail() {
    const TString address = Setting("Email");
    return address.IsEmpty() ? "invoices@corvane.example" : address.c_str();
}

bool CInvoiceCorvaneMgr::IsInvoiceCorvaneEnabled() {
    if (!CEInvoiceManager::IsEinvoicingEnable()) return false;
    const TString isOn = Setting("EnableFeature");
    // An empty setting or "0" turns the feature off, and other text turns it on, so the company's
    // own preference is read last.
    return !isOn.IsEmpty() && !(isOn == "0") && IsEligible();
}

bool CInvoiceCorvaneMgr::IsCustomerInvoiceCorvane(const CName& customer) {
    // Name and address must both match, so a customer who merely shares the name is not taken for
    // the mailbox.
    return std::string_view(customer.GetName()) == "Corvane" &&
           customer.GetEmail() == GetInvoiceCorvaneEmail();
}

bool CInvoiceCorvaneMgr::InvoiceCorvaneInit(const char* arguments) {
    const TString wish = arguments;
    const bool signsUp = wish == "onboarding=true" || wish == "onboarding_silent=true";
    // This has to come before IsInvoiceCorvaneEnabled below, which reads the same preference;
    // otherwise a first sign-up would end there.
    if (signsUp) DBPreferences::SetUserDBPreference(kEligible, "Yes");
    Record(signsUp ? "invoked from Onboarding" : "invoked from Reminder");
    if (!IsInvoiceCorvaneEnabled() || std::string_view(wish.c_str()) == "onboarding_silent") return false;
    if (IsServerMode(false)) {
        KX_LOG(0, 6)("InvoiceCorvane: Don't show Invoice Corvane pop up in unattended Mode");
        return false;
    }
    const LoadedLibrary bridge;
    auto* show = bridge.Find<void()>("ShowInvoiceCorvaneWindow");
    if (!show) return false;
    show();
    Record("window seen by User");
    return true;
}

void CInvoiceCorvaneMgr::InvoiceCorvaneDisable() {
    constexpr int16_t kTexts = 5100;
    // Makes the message appear once per sign-up: the "No" written below ends later calls here.
    if (!IsEligible()) return;
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconInformation, kButtonsOk, kTexts, "Success",
                        "Your invoice is on its way!\n\nReady for fast, easy payments like this? Start "
                        "sending\n invoices with a pay online option today!");
    DBPreferences::SetUserDBPreference(kEligible, "No");
    Record("is disabled, Merchant has emailed the Invoice");
}
