/*
 * Answers questions that need several preferences at once, or a preference together with an item,
 * the sites or a feature switch. The answers for an item build on each other: a warning applies
 * only if its own preference is on and the item is tracked, and tracking needs both the company's
 * preference and the item's own flag.
 */
#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/resources.h"

Util::TString PrefsTag::GetSerialOrLotNumberStr() const {
    constexpr int16_t kKindsOfNumbers = 14582, kSerials = 1, kLots = 2;
    // Lots take precedence: with lot tracking on, text 2 is taken, otherwise text 1, even if
    // neither kind is tracked.
    return {GetKXWinInstance(), kKindsOfNumbers, GetLotNumberTracking() ? kLots : kSerials};
}

bool PrefsTag::GetSerialNumberTracking(const CItem& item) const {
    // The item has one flag for both kinds of number, so either of the company's settings is
    // enough.
    return (GetSerialNumberTracking() || GetLotNumberTracking()) && item.GetHasSerialOrLotNumbers();
}
bool PrefsTag::ShowSerialNumberBlankWarn(const CItem& item) const {
    return GetSerialNumberBlankWarn() && GetSerialNumberTracking(item);
}
bool PrefsTag::ShowSerialNumberDuplicateWarn(const CItem& item) const {
    return GetSerialNumberDuplicateWarn() && GetSerialNumberTracking(item);
}
bool PrefsTag::ShowSerialNumberNotExistWarn(const CItem& item) const {
    return GetSerialNumberNotExistWarn() && GetSerialNumberTracking(item);
}
bool PrefsTag::DontAllowDuplicatesForSerialNumber(const CItem& item) const {
    return GetSerialNumberNoDuplicates() && GetSerialNumberTracking(item);
}

bool PrefsTag::IsExpirationDateFeatureEnabled() const {
    // Expiration dates depend on serial or lot numbers: with both of those off, the preference for
    // dates has no effect.
    return GetExpirationDateTracking() && (GetSerialNumberTracking() || GetLotNumberTracking());
}
bool PrefsTag::GetExpirationDateTracking(const CItem& item) const {
    return IsExpirationDateFeatureEnabled() && item.GetHasExpirationDates();
}
bool PrefsTag::IsExpirationDateMandatory(const CItem& item) const {
    // Needs the whole chain: dates mandatory, dates tracked, serial or lot numbers tracked, and
    // the item's flag for dates.
    return GetExpirationDatesMandatory() && GetExpirationDateTracking(item);
}
bool PrefsTag::ShowExpirationDateBlankWarn(const CItem& item) const {
    return GetExpirationDateBlankWarn() && GetExpirationDateTracking(item);
}

bool PrefsTag::GetWasRSBOn() const {
    const std::vector<int32_t>& sites = GetSiteListPtr()->Order();
    // The sites are searched only if GetRSB is off; then one sub-site is enough for true.
    return GetRSB() || std::ranges::any_of(sites, [](int32_t site) { return CSite(site).GetIsSubSite(); });
}

bool PrefsTag::IsTxnVendorFieldEnableForTabrixs(TViewType view) const {
    return (view == TVIEW_INVOICE || view == TVIEW_SALESORDER) && GetTxnVendorFieldEnable();
}

bool PrefsTag::IsSOPOLinkFeatureEnabledSorvel() const {
    return KillSwitchHelper::IsFeatureEnabled("SOPOLink", "Offered");
}
bool PrefsTag::IsWarehouseReceiveWorkflowEnabled() const {
    // Preference or switch, either turns it on; the two neighbouring workflows depend on their
    // switch alone.
    return GetWarehouseReceiveWorkflowEnabled() ||
           KillSwitchHelper::IsFeatureEnabled("ReceiveWorkflow", "Offered");
}
bool PrefsTag::IsPickWorkflowEnabled() const {
    return KillSwitchHelper::IsFeatureEnabled("PickWorkflow", "Offered");
}
