#pragma once
// Statement charges: what a customer is to pay without an invoice. Each is a transaction of one line; several
// can be entered as one and saved apart.

#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/salestransaction.h"

class CCombinedStmtCharges : public KindOf<CCombinedStmtCharges, CSalesTransaction, TVIEW_STMTCHG> {
  public:
    explicit CCombinedStmtCharges(TEditTag* edit) : KindOf(edit) {}

    HRESULT SaveCharges();  // one for each line, on its service date; all of them or none
    bool SuppressesTax() const override { return true; }

  protected:
    bool TakesAutoNumber() const override { return false; }

  private:
    HRESULT SaveCharge(const TargType& line) const;
};
