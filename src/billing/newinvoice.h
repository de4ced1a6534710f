#pragma once
// Invoices that are written without a window: those of a batch, and finance charges.

#include <memory>

#include "host/documents/postingmodel/invoice.h"

struct DestroyInvoice {
    void operator()(CInvoice* invoice) const { invoice->Destroy(); }
};
using OwnedInvoice = std::unique_ptr<CInvoice, DestroyInvoice>;

OwnedInvoice NewInvoice();  // it asks nobody; null: it can't be made

// It takes its number now, whatever was saved since it was made.
HRESULT SaveWithNextNumber(CInvoice& invoice);

Util::TString GetBatchInvoiceStatusText(const CInvoice* invoice, HRESULT code);  // "OK", or what is wrong
