#pragma once
// A credit memo: goods that came back, or an allowance. What it gives can pay invoices of the customer.

#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/salestransaction.h"

class CCreditMemo : public KindOf<CCreditMemo, CSalesTransaction, TVIEW_CREDMEMO> {
  public:
    explicit CCreditMemo(TEditTag* edit) : KindOf(edit) {}

  protected:
    int32_t GetLineSign() const override { return 1; }
};
