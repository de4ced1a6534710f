#pragma once
// Turns sales orders into invoices, and asks on the way which orders, which lines and how much.

#include "host/ground/base/system.h"

class CInvoice;
class CSalesOrder;
struct FormWinTag;

constexpr HRESULT kErrInvoiceCancelled = HRESULT(0x80042607);

// Into the invoice, or a new one that opens in its window. `linked`: the invoice has lines of this order,
// which are chosen anew. `saveDirect`: all that is left goes on a new one, which is saved without a question.
HRESULT SalesOrder2InvoiceCreate(CSalesOrder* order, CInvoice* invoice, bool linked, FormWinTag* parent,
                                 bool saveDirect);

// From open orders or an estimate of its customer, with `linked` from the one that it has. True: it is
// filled.
bool InvoiceFromEstimateOrSalesOrder(CInvoice* invoice, FormWinTag* window, bool linked);
