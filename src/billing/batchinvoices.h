#pragma once
// The invoices of a batch: copies of one pattern, each with what belongs to its customer. They are saved one
// by one, each whole or not at all, and take their numbers then.

#include <vector>

#include "src/billing/newinvoice.h"

struct BatchInvoiceRow {
    OwnedInvoice invoice;
    bool isSelected = true;
    HRESULT status = kOk;  // of its save

    Util::TString GetStatusText() const;
};

class BatchInvoiceItemPage {
  public:
    // False: no invoice could be saved with these lines, and the user was told why.
    static bool ValidatePattern(CInvoice& pattern, const CName& anyCustomer);
    bool CreateTransactions(CInvoice& pattern, const std::vector<CName>& batch);  // in place of those before
    void SaveSelected();

    std::vector<BatchInvoiceRow> rows;
};

// Online invoicing asks: it signs in once for a batch, at its end.
bool IsBatchInvoiceCreationDone();
void SetBatchInvoiceCreationDone(bool isDone);
bool InBatchTxnMode();  // while a batch is saved
