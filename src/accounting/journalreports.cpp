/*
 * Turns a request for one journal entry, on screen or on paper, or for a numbered choice of
 * entries into criteria for CreateStdReport, in which every path here ends.
 */
#include "src/accounting/journalreports.h"

#include "host/books/commonkit/criteria.h"
#include "host/screen/commandshell/arguments.h"
#include "host/services/tabulate/reports.h"

using namespace KxEnumerations;

namespace {

void ReportEntry(uint32_t entry, int32_t mode) {
    TCritEditTag criteria;
    criteria.views = TViewBitset(TVIEW_GENJRNL);
    // A range from the entry to itself selects that one entry.
    criteria.transaction[0] = criteria.transaction[1] = entry;
    CreateStdReport(kReportJournalEntry, nullptr, &criteria, mode);
}

}  // namespace

void ShowJournalEntryReport(uint32_t entry) {
    ReportEntry(entry, kReportShown);
}
void PrintJournalEntry(uint32_t entry) {
    ReportEntry(entry, kReportPrinted);
}

int32_t GeneralJournalReportsKXCommand(const CArguments& arguments, const KXCommandMap*) {
    constexpr DateMacro kPeriods[] = {kLastMonth, kLastQuarter, kThisFiscalYearToDate, kAllDates};
    constexpr int32_t kFirstPeriod = 2, kOfAllDates = 5;
    int32_t number = kOfAllDates;
    arguments.GetInt("ReportNum", number);
    const bool isOfPeriod = number >= kFirstPeriod && number <= kOfAllDates;
    DateCritTag dates;
    // Numbers from 2 index the table from 0: 3 gives kPeriods[1], the last quarter. Outside 2 to 5
    // the table is not touched.
    if (isOfPeriod) dates.macro = kPeriods[number - kFirstPeriod];
    CreateStdReport(isOfPeriod ? kReportJournalEntries : kReportAdjustingEntries, &dates, nullptr);
    return kOk;
}
