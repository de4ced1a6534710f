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

class CCurrency;
class DateType32;

class PrefsTag {
  public:
#define PREF(type, name, ...) \
    type Get##name() const;   \
    void Set##name(const type& value);
    COMPANY_PREFERENCES(PREF)
#undef PREF

    bool IsCustJobTrackingActive() const {
        return GetCustJobTracking();
    }

    // Named texts of the company, written at once and told to nobody. One that was never written answers a
    // failed status and an empty text.
    Util::Status ReadDBPreferences(const char* name, Util::TString& value) const;
    Util::Status WriteDBPreferences(const char* name, const char* value);

  private:
    friend struct OpenPreferences;
    friend class PrefFamily;
    const Util::TString& Read(int32_t preference) const {
        return m_values[size_t(preference)];
    }
    void Store(int32_t preference, const Util::TString& value);

    std::vector<Util::TString> m_values;
};

PrefsTag* PrefGetPrefHandle();   // always the same object; null without an open company
bool CanUseAmountsIncludeTax();  // amounts may be entered with their tax

// For the session alone: the preferences are there before anybody hears of the company.
void ReadCompanyPreferences();
void ForgetCompanyPreferences();
