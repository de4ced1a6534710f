#include "src/billing/finchrgcds.h"

#include "host/books/settingsstore/billingprefs.h"
#include "src/framework/usageevents.h"

namespace {

constexpr char kKeys[] = "FinanceCharge.*", kHasItem[] = "FinanceCharge.HasFinanceChargeItem";
constexpr int32_t kUsageEvent = 205;

void FinChrgTrackUsage(UsageTracker& tracker) {
    Util::TString text;
    text.Format("ID=\"%lu\" %s=\"%d\"", tracker.GetIdentifier(), kHasItem,
                int(BillingPrefs::HasFinChrgItem()));
    tracker.RecordText(kUsageEvent, text, 0);
}

}  // namespace

FinanceChrgCDS::FinanceChrgCDS() {
    if (auto* manager = ACM::IAppContextManager::Find()) manager->Register(kKeys, this);
}

FinanceChrgCDS::~FinanceChrgCDS() {
    if (auto* manager = ACM::IAppContextManager::Find()) manager->Withdraw(kKeys);
}

Util::Status FinanceChrgCDS::GetValue(const Util::TString& key, Util::Variant& value) {
    constexpr int32_t kUnknownKey = -5100;
    if (key != kHasItem) return Util::Status(kUnknownKey);
    value = uint8_t(BillingPrefs::HasFinChrgItem());
    return Util::Status::GetSucceeded();
}

void FinanceChrgCDS::Notify(const CNotifyTracking* data) {
    constexpr int32_t kAboutCompany = 5;
    UsageTracker* tracker = UsageEventsGetTracker();
    if (tracker && tracker->IsEventEnabled(kUsageEvent) && data->kind == kAboutCompany)
        FinChrgTrackUsage(*tracker);
}
