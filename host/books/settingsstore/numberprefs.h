#pragma once
// Preferences about serial numbers, lots and expiry dates (preffamily.h).

#include "host/books/settingsstore/preffamily.h"

class CItem;

// clang-format off
#define NUMBER_PREFERENCES(PREF) \
    PREF(bool, SerialNumberTracking) \
    PREF(bool, LotNumberTracking) \
    PREF(bool, SerialNumberSales) \
    PREF(bool, SerialNumberPurchases) \
    PREF(bool, SerialNumberInvAdjust) \
    PREF(bool, SerialNumberAssembly) \
    PREF(bool, SerialLotNumbersMandatory) \
    PREF(bool, SerialNumberBlankWarn) \
    PREF(bool, SerialNumberDuplicateWarn) \
    PREF(bool, SerialNumberNotExistWarn) \
    PREF(bool, SerialNumberNoDuplicates) \
    PREF(bool, ExpirationDateTracking) \
    PREF(bool, ExpirationDateSales) \
    PREF(bool, ExpirationDatePurchases) \
    PREF(bool, ExpirationDateInvAdjust) \
    PREF(bool, ExpirationDateAssembly) \
    PREF(bool, ExpirationDatesMandatory) \
    PREF(bool, ExpirationDateBlankWarn)
// clang-format on

class NumberPrefs : public PrefFamily {
  public:
    using PrefFamily::PrefFamily;
    NUMBER_PREFERENCES(DECLARE_PREF)

    Util::TString GetSerialOrLotNumberStr() const;  // what their column is called, in every window
    bool IsExpirationDateFeatureEnabled() const;    // they belong to serial or lot numbers

    // Of one item: what the company asks for, if the item has them.
    bool GetSerialNumberTracking(const CItem& item) const;
    bool ShowSerialNumberBlankWarn(const CItem& item) const;
    bool ShowSerialNumberDuplicateWarn(const CItem& item) const;
    bool ShowSerialNumberNotExistWarn(const CItem& item) const;
    bool DontAllowDuplicatesForSerialNumber(const CItem& item) const;
    bool GetExpirationDateTracking(const CItem& item) const;
    bool IsExpirationDateMandatory(const CItem& item) const;
    bool ShowExpirationDateBlankWarn(const CItem& item) const;
};
