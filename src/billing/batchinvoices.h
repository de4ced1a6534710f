#pragma once
// The invoices of a batch: copies of one pattern, each with what belongs to its customer. They are saved one
// by one, each whole or not at all, and take their numbers then.

#include <vector>

#include "src/billing/newinvoice.h"

// What the review shows of an invoice.
struct BatchInvoiceReviewRow {
    BatchInvoiceReviewRow() = default;
    explicit BatchInvoiceReviewRow(const CInvoice& invoice);

    uint8_t isSelected = 0;
    bool isToBeMailed = false, isToBePrinted = false;
    Util::TString customer, terms, sendMethod, taxCode, taxRate, status;
    BalType amount = refBalEmptyDollar(), tax = refBalEmptyDollar(), total = refBalEmptyDollar();
};

// It waits as an edit record: an invoice object would hear of the save of every other one.
struct BatchInvoiceRow {
    BatchInvoiceReviewRow figures;
    std::shared_ptr<TEditTag> content;
    bool hasFailed = false;  // its status says why
};

class BatchInvoiceItemPage {
  public:
    // False: no invoice could be saved with these lines, and the user was told why.
    static bool ValidatePattern(CInvoice& pattern, const CName& anyCustomer);
    bool CreateTransactions(CInvoice& pattern, const std::vector<CName>& batch);  // in place of those before
    bool HasSelected() const;
    // What they take together may be more than there is; each by itself is saved without a question.
    bool IsStockShortAccepted(FormWinTag* window) const;
    void SaveSelected();

    std::vector<BatchInvoiceRow> rows;
};

// Online invoicing asks: it signs in once for a batch, at its end.
bool IsBatchInvoiceCreationDone();
void SetBatchInvoiceCreationDone(bool isDone);
