#include "src/sales/onlinepaymentoptions.h"

#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "src/framework/usageevents.h"
#include "src/sales/creditcardlicenseagreement.h"

int32_t AgreedOption(int32_t wanted) {
    if (wanted != kPayByBankOrCard) return wanted;
    CCreditCardLicenseAgreement agreement;
    if (!agreement.GetIsAccepted()) agreement.DoModal();
    return agreement.GetIsAccepted() ? kPayByBankOrCard : kPayByBank;
}

bool IsCardWithheld() {
    Util::TString status;
    PrefGetPrefHandle()->ReadDBPreferences("STAVNET.CREDITCARD.COMPLIANCE.STATUS", status);
    return Util::CompareStrings(status.c_str(), "false") == Util::kEqual;
}

bool IsSigningUpForPayments() {
    const int16_t status = PrefGetPrefHandle()->GetNuvekStatus();
    return status >= 1 && status <= 3 && !MultiUserMode();
}

std::string ModifiedDateOf(const CInvoice& invoice) {
    const uint32_t modified = invoice.GetMaster()->GetModTime();
    return modified ? DateToString(DateAndTimeToDate(modified)).c_str() : "";
}

void RecordUsageText(int32_t event, const std::string& text) {
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(event, text.c_str(), 0);
    });
}

// The address is one value of the browser's command, so it is encoded as a whole. Not set up, it is empty,
// and the command says so.
std::string PaymentNetworkLink(const char* text, const std::string& page) {
    const Util::TString network = ACE::ACEAccess::GetURLAddress("STAVNET.PagesURL");
    const std::string address = network.IsEmpty() ? "" : network.c_str() + page;
    return std::string(
               "<a href=\"kxks2://kxw:browser?HideURL=y&amp;unique=y&amp;Showtoolbar=n&amp;"
               "relativeUrl=y&amp;url=") +
           Util::EncodeURIComponent(address.c_str()).c_str() +
           "&amp;external=false&amp;modal=yes\" InternetBolt=\"no\">" + text + "</a>";
}
