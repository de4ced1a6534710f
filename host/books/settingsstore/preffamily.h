#pragma once
// Preferences that only some windows ask for, in families with a header and a table each (preftable.h says
// how a line reads). A new line there builds those who ask for that family.
//
//   if (StockPrefs().GetWarnZeroQOH()) …                  of the open company
//   if (StockPrefs(*changed.before).GetWarnZeroQOH()) …   of a copy

#include <cstdint>

#include "host/ground/base/tstring.h"

class PrefsTag;

class PrefFamily {
  public:
    PrefFamily();
    explicit PrefFamily(PrefsTag& prefs) : m_prefs(prefs) {}

  protected:
    const Util::TString& Read(int32_t preference) const;
    void Store(int32_t preference, const Util::TString& value);

  private:
    PrefsTag& m_prefs;
};

#define DECLARE_PREF(type, name, ...) \
    type Get##name() const;           \
    void Set##name(const type& value);
