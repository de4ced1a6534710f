#pragma once
// Preferences of payroll. There is none here, so no account is chosen, and its windows take the ordinary bank
// account.

#include "host/books/catalogmodel/accnt.h"

class CPayrollDynPrefs {
  public:
    CAccnt GetPayrollAccnt() const { return CAccnt(); }       // for new paychecks
    CAccnt GetPayLiabilityAccnt() const { return CAccnt(); }  // for new liability checks
    CAccnt GetServiceLiabAccnt() const { return CAccnt(); }   // on which direct deposits are drawn
    bool IsServiceLiabAccnt(const CAccnt& account) const {
        return account.IsValid() && account == GetServiceLiabAccnt();
    }

    // Take that account without looking at the front window.
    bool GetUseDefaultPayCheckAccnt() const { return false; }
    void SetUseDefaultPayCheckAccnt(bool) {}
    bool GetUseDefaultPayLiabAccnt() const { return false; }
    void SetUseDefaultPayLiabAccnt(bool) {}
};

CPayrollDynPrefs* GetPPayrollDynPrefs();  // never null
