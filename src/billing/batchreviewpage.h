#pragma once
// The last pane of the batch invoicing wizard, where invoices can be unticked, and the summary that follows
// it.

#include "host/screen/screenengine/fieldentry.h"
#include "src/billing/batchinvoices.h"

class BatchInvoiceReviewPage {
  public:
    explicit BatchInvoiceReviewPage(std::vector<BatchInvoiceRow>& rows) : m_rows(rows) {}

    static void OnPaneEntered(FormWinTag* window, DateType32 invoiceDate);
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

  private:
    void FillRow(size_t row, BatchInvoiceReviewRow& buffer) const;

    std::vector<BatchInvoiceRow>& m_rows;
};

// It stays open beside the out box that it leads to.
void ShowBatchInvoiceSummary(const std::vector<BatchInvoiceRow>& rows);

void StoreTimeStampOfBatchInvoicesUsed();
