#pragma once
// What the windows remember in the company file for the next time, such as the last number given. Which ones
// there are stands in preftable.h.

#include "host/settingsstore/preftable.h"
#include "host/settingsstore/prefvalues.h"

class CDynamicPrefs {
  public:
#define PREF(type, name, ...) \
    type Get##name() const;   \
    void Set##name(const type& value);
    REMEMBERED_PREFERENCES(PREF)
#undef PREF

  private:
    friend struct CompanyPrefs;
    PrefValues m_values;
};

CDynamicPrefs* GetPDynPrefs();  // null without an open company
