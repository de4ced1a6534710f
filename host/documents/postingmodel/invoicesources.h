#pragma once
// The estimate that an invoice was made from, billed in full or step by step. The product has no estimates,
// so every invoice answers that it has none.

class CEst2InvHelper {
  public:
    bool ProgressInvoiceLinkedToEstimate() const { return false; }
};
