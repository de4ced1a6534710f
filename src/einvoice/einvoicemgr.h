#pragma once
// Online invoicing. It is not built yet: no invoice takes part, so there is nobody to tell.

class CTransaction;

class CEInvoiceManager {
  public:
    static void ProcessVoidInvoiceRequest(CTransaction* /*invoice*/) {}  // after a voided one was saved
    static void ProcessDeleteInvoiceRequest(CTransaction* /*invoice*/) {}
};
