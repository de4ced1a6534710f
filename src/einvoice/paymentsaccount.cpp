// What the company has of the payments services, and how its customers may pay online.

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/outgoingmessage.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/module.h"

using namespace KxEnumerations;

namespace {

// The constant exists so that the assignment runs during static initialisation. It hands the forms
// library a function through which it can reach the manager; the lambda drops the result code.
const bool kIsHandedIn = (GetFormsLibrary().ApplyOnlinePayOptionToAllCustomer = [](int32_t option) {
    CEInvoiceManager::ApplyOnlinePayOptionToAllCustomer(option);
});

void OfferNewAccount() {
    constexpr int16_t kLayout = 24471;
    // Starts as Cancel, so the command below runs only if the window has put OK here.
    int16_t answer = kObjCancel;
    const auto procedure = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) -> int64_t {
        return 0;
    };
    FormWinCreate(GetTabrixInstance(), kLayout, +procedure, nullptr, nullptr, nullptr, 1, &answer, {});
    if (answer == kObjOk) ExecuteCommand("kxw:Launch_SPAWindow?Einvoiceaccesscode=EinvoiceMgr");
}

}  // namespace

bool CEInvoiceManager::IsSubscribedToPayments() {
    // Any one of the four services is enough. The payload code relies on this before it considers
    // sending line details.
    return CreditCardPayment::UserHasMAS() || CreditCardPayment::UserHasCheckScanService() ||
           CreditCardPayment::UserHasKeyEnterCheckService() || IsSTAVNETEnabled();
}

bool CEInvoiceManager::IsSinglePaymentAccount() {
    return CreditCardPayment::UserHasSPA();
}

bool CEInvoiceManager::IsSTAVNETEnabled() {
    // A stored address is the only sign of this service, so clearing it in the preferences turns
    // the service off.
    return !SalesPrefs().GetStavnetEmail().IsEmpty();
}

bool CEInvoiceManager::IsEmailTextFormatPlainTextForInvoice(const COutgoingMessage* message) {
    return message && message->GetTransactionType() == TVIEW_INVOICE && IsEinvoicingEnable() &&
           SalesPrefs().GetPlainTextEMailFormat();
}

void CEInvoiceManager::CheckandShowPAUStatus() {
    constexpr int16_t kTexts = 5100;
    constexpr int32_t kTitle = 213, kNotReady = 214, kNotMigrated = 215;
    if (IsSinglePaymentAccount()) return;
    const TString status = SalesPrefs().GetpaymentAccountMigrationStatus();
    if (status == "not eligible") return OfferNewAccount();
    // "not migrated" has its own text; another status, even an empty one, is reported as not
    // ready.
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgO(GetKXWinInstance(), kTexts, kTitle, status == "not migrated" ? kNotMigrated : kNotReady);
}

// A customer whom somebody else is changing stays as he is.
EINVOICE_RET_VALUE CEInvoiceManager::ApplyOnlinePayOptionToAllCustomer(int32_t option) {
    // Indexed directly by the option, so the order must follow the option values, beginning with
    // turned off at zero. The range check below keeps the index inside the table.
    constexpr EInvoicePaymentPrefOption kOfCustomer[] = {
        EINVOICE_PAYMENT_PREF_OFF, EINVOICE_PAYMENT_PREF_BANK_ON, EINVOICE_PAYMENT_PREF_CARD_ON,
        EINVOICE_PAYMENT_PREF_BANK_CARD_ON};
    if (option < EINVOICE_PAYMENT_TURNED_OFF || option > EINVOICE_PAYMENT_BANK_CARD_ON)
        return kEInvoiceBadValue;
    // Begin and end enclose the whole run. Nothing in the loop returns early, and it must stay so,
    // or the list would be left with its changes open.
    EdListBeginChanges(GetNameListPtr());
    CName customer;
    // Hidden customers are included, so they have the right option if they are shown again.
    EdListViewIter customers(GetNameListPtr(), kNameCustomer + 1, kWithHidden);
    for (bool more = customers.First(customer); more; more = customers.Next(customer))
        StoreOnlinePayOption(customer, kOfCustomer[option]);
    EdListEndChanges(GetNameListPtr());
    return kEInvoiceDone;
}

// The copy takes its lock and an unsaved change away with it.
bool CEInvoiceManager::StoreOnlinePayOption(CName customer, EInvoicePaymentPrefOption option) {
    LockReturnInfoType info;
    // Compared before locking, so a customer who already has the option is neither locked nor
    // saved, and counts as a success even while someone else is editing him.
    if (customer.GetEInvoicePaymentOptions() == option) return true;
    if (!customer.AcquireWriteLock(&info)) return false;
    customer.SetEInvoicePaymentOptions(option);
    const bool isStored = customer.Save();
    if (!isStored) KX_LOG(4, 5)("Failed to set customer payment preferences");
    return isStored;
}
