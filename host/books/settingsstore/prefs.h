#pragma once
// The preferences of the open company. Ask for one where it is needed and keep none: it may change at any
// time, here or in another program. A change is stored at once, then CNotifyDataPrefsChanged tells the values
// before and after. Which ones there are stands in preftable.h and in the families (preffamily.h).
//
//   if (PrefGetPrefHandle()->GetUseClasses()) …

#include <cstdint>
#include <vector>

#include "host/books/settingsstore/preftable.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/status.h"
#include "host/ground/base/tstring.h"

class CAccnt;
class CCurrency;
class CCustomStyle;
class CItem;
class CPayMeth;
class CSalesTaxCode;
class DateType32;

class PrefsTag {
  public:
#define PREF(type, name, ...) \
    type Get##name() const;   \
    void Set##name(const type& value);
    COMPANY_PREFERENCES(PREF)
#undef PREF

    // "Use this account by default": 0x2000 checks, 0x10000 bill payments by check, 0x20000 sales-tax
    // payments, 0x40000 deposits.
    bool GetUseDefaultAccnt(uint32_t use) const;
    void SetUseDefaultAccnt(uint32_t use, bool on);

    Util::TString GetSerialOrLotNumberStr() const;  // what their column is called, in every window

    // Serial numbers, lots and expiry dates of one item: what the company asks for, if the item has them
    // (itemprefs.cpp).
    bool GetSerialNumberTracking(const CItem& item) const;
    bool ShowSerialNumberBlankWarn(const CItem& item) const;
    bool ShowSerialNumberDuplicateWarn(const CItem& item) const;
    bool ShowSerialNumberNotExistWarn(const CItem& item) const;
    bool DontAllowDuplicatesForSerialNumber(const CItem& item) const;
    bool GetExpirationDateTracking(const CItem& item) const;
    bool IsExpirationDateMandatory(const CItem& item) const;
    bool ShowExpirationDateBlankWarn(const CItem& item) const;
    bool IsExpirationDateFeatureEnabled() const;  // they belong to serial or lot numbers

    int32_t GetEInvoiceCompanyPaymentOption() const;  // 0 none, 1 bank transfer, 2 card, 3 both
    bool IsCustJobTrackingActive() const {
        return GetCustJobTracking();
    }
    bool IsInvoiceProfitabilityEnabled() const {
        return GetInvoiceProfitabilityEnabled();
    }
    bool IsWarehouseReceiveWorkflowEnabled() const;  // purchase orders tell how far they are received
    bool CanShowAlternateVendorsUI() const {
        return GetAlternateVendors();
    }
    bool IsBarcodeStyleEnabled() const {
        return GetBarcodeStyleEnabled();
    }
    // Lines of sales orders are linked to purchase orders when it is both offered and wanted.
    bool IsSOPOLinkFeatureEnabledSorvel() const;
    bool IsSOPOLinkFeatureEnabledPref() const {
        return GetSOPOLink();
    }
    bool IsSOPOLinkFeatureEnabled() const {
        return GetSOPOLink() && IsSOPOLinkFeatureEnabledSorvel();
    }
    bool IsPickWorkflowEnabled() const;  // sales orders tell how far they are picked and packed
    bool GetWasRSBOn() const;            // bins are used, or were once
    bool IsTxnVendorFieldEnableForTabrixs(TViewType view) const;  // of invoices and sales orders

    // Prepayments, by the name of what shows them (prepaymentprefs.cpp): offered at all, and switched on.
    bool IsPrePaymentFeatureEnabled(const char* name) const;
    bool GetPrePaymentEnabled(const char* name) const;

    // Named texts of the company, written at once and told to nobody. One that was never written answers a
    // failed status and an empty text.
    Util::Status ReadDBPreferences(const char* name, Util::TString& value) const;
    Util::Status WriteDBPreferences(const char* name, const char* value);

  private:
    friend struct OpenPreferences;
    friend class PrefFamily;
    const Util::TString& Read(int32_t preference) const { return m_values[size_t(preference)]; }
    void Store(int32_t preference, const Util::TString& value);

    std::vector<Util::TString> m_values;
};

PrefsTag* PrefGetPrefHandle();   // always the same object; null without an open company
bool CanUseAmountsIncludeTax();  // amounts may be entered with their tax

// For the session alone: the preferences are there before anybody hears of the company.
void ReadCompanyPreferences();
void ForgetCompanyPreferences();
