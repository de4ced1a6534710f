#pragma once
// Reports by their numbers. Of those that there are not, the user hears that they aren't available.

#include "host/ground/base/system.h"

class CAccnt;
class CName;
struct DateCritTag;
struct TCritEditTag;

namespace KxEnumerations {
enum StandardReportType : int32_t {
    kReportJournalEntries = 28,
    kReportTransactionJournal = 79,
    kReportTransactionJournalWithItems = 107,
    kReportTransactionHistory = 114,
    kReportJournalEntry = 242,
    kReportReconDiscrepancies = 255,
    kReportReconDetail = 256,
    kReportReconSummary = 257,
    kReportAdjustingEntries = 274,
    kReportReorderBySite = 393,
    kReportPurchaseOrders = 405,
    kReportReorderBySiteAndBin = 423,
    kReportProfitabilityByCustomer = 486,
    kReportReorderByItem = 31200,
    kReportTransactionAudit = 31201,
};
}

constexpr int32_t kReportShown = 0, kReportPrinted = 1;  // at once, without a window

// The report is made from copies: dates and criteria are the caller's and may be null. Null: nothing was
// opened.
HWND CreateStdReport(KxEnumerations::StandardReportType report, DateCritTag* dates, TCritEditTag* criteria,
                     int32_t mode = 0, void* a = nullptr, void* b = nullptr, uint8_t c = 0, uint8_t d = 0);
void RptQuick(int32_t report, int32_t listType, const CName& name, const CAccnt& account);  // of the name
// What stands on an account. That transaction is chosen, else the latest.
HWND ShowRegister(const CAccnt& account, uint32_t transaction = 0);

void SayThereIsNoSuchReport();  // activity logs among them
