/*
 * Lets an e-payment to one named agency go ahead only if the company's legal information
 * validates, and records in usage events how the user fared. With the feature switch off, the
 * button is not tracked and HasLegalAddressFor answers true for any agency. With it on, a missing
 * address leads to a notice, then perhaps to the preferences, and the address is validated again
 * afterwards.
 */
#include "src/accounting/legaladdress.h"

#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/session.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/addonfunctions/preferenceswindow.h"
#include "host/services/wagetools/epayment.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"

namespace {

constexpr const char* kAgencyThatWantsIt = "IL Unemployment Insurance";
constexpr int16_t kOfferToUpdate = 4880, kUpdateWhenAlone = 4885, kUpdateNow = 4537;

bool IsChecked() {
    return KillSwitchHelper::IsFeatureEnabled("LiabilityEPayment", "LegalInformationCheck");
}

// Passing false for namesCompany sends an empty string in place of the PSID.
void Track(const char* action, const char* where, bool namesCompany = true) {
    constexpr int32_t kUsageOfPayroll = 238;
    const Util::TString company = Util::TString("PSID=") + CPayrollServiceHelper::GetPsid();
    TrackUsageEvent(kUsageOfPayroll, "E_PAY", action, where, namesCompany ? company.c_str() : "");
}

struct Notice : CFormIF {
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        return id == kUpdateNow ? kClickRecordAndClose : kClickDefault;
    }
};

int16_t Show(int16_t layout) {
    Notice notice;
    // Starts as cancel, so a window that reports no button counts as a refusal to update.
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), layout, &CFormIF::Proc, nullptr, nullptr,
                  static_cast<CFormIF*>(&notice), 1, &button, {});
    return button;
}

}  // namespace

void TrackEPayButton() {
    if (!IsChecked()) return;
    const bool isThere = CPayrollServiceHelper::ValidateLegalInformation();
    Track(isThere ? "LEGAL_ADDRESS_PRESENT" : "LEGAL_ADDRESS_NOT_PRESENT", "CF_LIAB_EPAY_BUTTON");
}

bool HasLegalAddressFor(const Util::TString& agency) {
    constexpr const char* kMessage = "UPDATE_LEGAL_ADDRESS_MESSAGE";
    // The switch and the agency are tested first, so the legal information is validated only for
    // the one agency that wants it.
    if (!IsChecked() || agency != kAgencyThatWantsIt || CPayrollServiceHelper::ValidateLegalInformation())
        return true;
    // In multi-user mode the preferences are not opened from here; the user is told and the
    // payment is held back.
    if (MultiUserMode()) return Show(kUpdateWhenAlone), false;
    if (Show(kOfferToUpdate) != kUpdateNow) return Track("CLOSED_ALERT_MESSAGE", kMessage, false), false;
    EditPreferences("Company");
    // Asked again because the preferences may be closed without an address having been entered.
    const bool isThere = CPayrollServiceHelper::ValidateLegalInformation();
    Track(isThere ? "UPDATED_LEGAL_ADDRESS" : "DID_NOT_UPDATE_LEGAL_ADDRESS", kMessage);
    return isThere;
}
