#pragma once
// What the windows remember in the company file for the next time, such as the last number given. Which ones
// there are stands in preftable.h.

#include <cstdint>
#include <vector>

#include "host/books/settingsstore/preftable.h"
#include "host/ground/base/tstring.h"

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

    std::vector<Util::TString> m_values;
};

CDynamicPrefs* GetPDynPrefs();  // null without an open company
