#pragma once
// An invoice: what was sold to a customer or job and is still to be paid.

#include "host/postingmodel/kinds.h"
#include "host/postingmodel/salestransaction.h"

class CInvoice : public KindOf<CInvoice, CSalesTransaction, TVIEW_INVOICE> {
  public:
    explicit CInvoice(TEditTag* edit) : KindOf(edit) {}

  protected:
    CTarget* NewTarget(TargType* line, LineGroup group) override;
};
