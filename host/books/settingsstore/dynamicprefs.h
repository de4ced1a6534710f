#pragma once
// What the windows remember in the company file for the next time, such as the last number given: stored, but
// told to nobody. A line of the table reads as in preftable.h.

#include <cstdint>
#include <vector>

#include "host/ground/base/tstring.h"

// clang-format off
#define REMEMBERED_PREFERENCES(PREF) \
    PREF(bool, CopyShipToAddressToPO) /* the last purchase order for a sale went straight to its customer */ \
    PREF(int32_t, RefundActionFromCredit) /* what was done last with the credit of a credit memo */ \
    PREF(Util::TString, LastBuildAssemblyDocNo) \
    PREF(Util::TString, LastCashSaleDocNo) \
    PREF(int16_t, BillPaymentType) /* how bills were paid last */ \
    PREF(bool, EFPPendingTxns) /* an e-payment of payroll liabilities may not have got through */ \
    PREF(bool, DontIncludeRefNo) /* online payments go without the numbers of their bills */ \
    PREF(bool, LastPayEnabled) /* the invoice saved last allows online payment */
// clang-format on

class CDynamicPrefs {
  public:
#define PREF(type, name, ...) \
    type Get##name() const;   \
    void Set##name(const type& value);
    REMEMBERED_PREFERENCES(PREF)
#undef PREF

    // Of the company: the one that is typed in Preferences.
    Util::TString GetEmailAddress() const;
    void SetEmailAddress(const Util::TString& address);

  private:
    friend struct OpenPreferences;
    void Store(int32_t preference, const Util::TString& value);

    const Util::TString& Read(int32_t preference) const {
        return m_values[size_t(preference)];
    }

    std::vector<Util::TString> m_values;
};

CDynamicPrefs* GetPDynPrefs();  // null without an open company
