#pragma once
// Preferences of payroll. Where no account is chosen, its windows take the ordinary bank account.

#include "host/books/catalogmodel/accnt.h"

class CPayrollDynPrefs {
  public:
    CAccnt GetPayrollAccnt() const;                          // for new paychecks
    CAccnt GetPayLiabilityAccnt() const;                     // for new liability checks
    CAccnt GetServiceLiabAccnt() const { return CAccnt(); }  // on which direct deposits are drawn: none is
    bool IsServiceLiabAccnt(const CAccnt& account) const {
        return account.IsValid() && account == GetServiceLiabAccnt();
    }

    // Take that account without looking at the front window: so it is while one is chosen.
    bool GetUseDefaultPayCheckAccnt() const { return GetPayrollAccnt().IsValid(); }
    void SetUseDefaultPayCheckAccnt(bool use);
    bool GetUseDefaultPayLiabAccnt() const { return GetPayLiabilityAccnt().IsValid(); }
    void SetUseDefaultPayLiabAccnt(bool use);

    // An e-payment was saved since the user was last told of those that did not get through.
    bool GetEFPPendingTxns() const;
    void SetEFPPendingTxns(bool pending);
};

CPayrollDynPrefs* GetPPayrollDynPrefs();  // never null
