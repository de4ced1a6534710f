#pragma once
// Who works in the company with this program. Every user may do everything, unless a right is withheld
// (permissions.h).

#include "host/books/settingsstore/uservalues.h"
#include "host/ground/base/tstring.h"

class CUser {
  public:
    const Util::TString& GetName() const { return m_name; }
    bool IsOwner() const;
    bool IsAccountant() const { return false; }
    UserValues* GetUsersAVM() { return &m_values; }

  private:
    friend struct OpenPreferences;
    Util::TString m_name;
    UserValues m_values;
};

CUser* GetCurrentUser();  // null without an open company
bool CurrentUserIsAdminUser();
