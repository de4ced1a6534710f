#pragma once
// Invoices to the one customer who takes them online only. TODO: no company takes part yet.

class CName;

class CInvoiceCorvaneMgr {
  public:
    static bool IsInvoiceCorvaneEnabled() { return false; }
    static bool IsCustomerInvoiceCorvane(const CName& /*customer*/) { return false; }
    static void InvoiceCorvaneInit(const char* /*arguments*/) {}  // its set-up
};
