#pragma once
// The estimate that an invoice was made from, billed in full or step by step. TODO: none can be entered, so
// every invoice answers that it has none.

class CEst2InvHelper {
  public:
    bool ProgressInvoiceLinkedToEstimate() const { return false; }
};
