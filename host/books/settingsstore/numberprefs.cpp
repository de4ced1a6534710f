/*
 * Combines the company's switches for serial numbers, lots and expiry dates with what a single
 * item has. The getters without an argument speak for the whole company; the overloads with an
 * item narrow them. Warnings and duties build on those overloads, so a warning that is switched on
 * stays silent for an item without numbers or dates.
 */
#include "host/books/settingsstore/numberprefs.h"

#include "host/books/catalogmodel/item.h"
#include "host/ground/baseruntime/resources.h"

Util::TString NumberPrefs::GetSerialOrLotNumberStr() const {
    constexpr int16_t kKindsOfNumbers = 14582, kSerials = 1, kLots = 2;
    // With both kinds switched on, the text for lots wins.
    return {GetKXWinInstance(), kKindsOfNumbers, GetLotNumberTracking() ? kLots : kSerials};
}

bool NumberPrefs::GetSerialNumberTracking(const CItem& item) const {
    // Lots count here too, despite the name: either switch is enough.
    return (GetSerialNumberTracking() || GetLotNumberTracking()) && item.GetHasSerialOrLotNumbers();
}
bool NumberPrefs::ShowSerialNumberBlankWarn(const CItem& item) const {
    return GetSerialNumberBlankWarn() && GetSerialNumberTracking(item);
}
bool NumberPrefs::ShowSerialNumberDuplicateWarn(const CItem& item) const {
    return GetSerialNumberDuplicateWarn() && GetSerialNumberTracking(item);
}
bool NumberPrefs::ShowSerialNumberNotExistWarn(const CItem& item) const {
    return GetSerialNumberNotExistWarn() && GetSerialNumberTracking(item);
}
bool NumberPrefs::DontAllowDuplicatesForSerialNumber(const CItem& item) const {
    return GetSerialNumberNoDuplicates() && GetSerialNumberTracking(item);
}

bool NumberPrefs::IsExpirationDateFeatureEnabled() const {
    // With both kinds of numbers off this is false, and so are the three item checks below.
    return GetExpirationDateTracking() && (GetSerialNumberTracking() || GetLotNumberTracking());
}
bool NumberPrefs::GetExpirationDateTracking(const CItem& item) const {
    return IsExpirationDateFeatureEnabled() && item.GetHasExpirationDates();
}
bool NumberPrefs::IsExpirationDateMandatory(const CItem& item) const {
    return GetExpirationDatesMandatory() && GetExpirationDateTracking(item);
}
bool NumberPrefs::ShowExpirationDateBlankWarn(const CItem& item) const {
    return GetExpirationDateBlankWarn() && GetExpirationDateTracking(item);
}
