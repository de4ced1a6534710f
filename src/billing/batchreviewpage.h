#pragma once
// The last pane of the batch invoicing wizard, where invoices can be unticked, and the summary that follows
// it.

#include "host/screen/screenengine/fieldentry.h"
#include "src/billing/batchinvoices.h"

int64_t AnswerReviewTable(std::vector<BatchInvoiceRow>& rows, TevraTableTag* table, PopMsgTag message,
                          int64_t w, int64_t l);
void ShowReviewPane(FormWinTag* window, DateType32 invoiceDate);

// It stays open beside the out box that it leads to.
void ShowBatchInvoiceSummary(const std::vector<BatchInvoiceRow>& rows);

void StoreTimeStampOfBatchInvoicesUsed();
