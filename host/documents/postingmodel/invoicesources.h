#pragma once
// What an invoice was made from: an estimate, billed in full or step by step, or a sales order. Neither can
// be entered yet, so every invoice answers that it has none.

#include "host/ground/base/ids.h"

class CEst2InvHelper {
  public:
    bool ProgressInvoiceLinkedToEstimate() const { return false; }
};

class CSalesOrder2InvHelper {
  public:
    static uint32_t GetLinkedSalesOrder(uint32_t /*invoice*/) { return 0; }
    int32_t IsInvoiceLinkedToSalesOrder() const { return 0; }  // above 0: it is
};
