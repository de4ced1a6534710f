/*
 * Opens or prints reports on request. CreateStdReport finds the number in a table, has the
 * function there make a PlainReport from dates and criteria, and passes it to the window or the
 * printer. Quick reports and registers bypass the table and are always shown; a register is also
 * given the means to read itself anew.
 */
#include "host/services/tabulate/reports.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/hostservices/permissions.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/tabulate/linereports.h"
#include "host/services/tabulate/profitability.h"
#include "host/services/tabulate/reconreports.h"

using namespace KxEnumerations;

namespace {

CName NameOf(const TCritEditTag& criteria) {
    // The criteria count in the entries of a choice list, whose last fixed entry gives way to the
    // first record: with 12 from EdListCritHowMany, 12 means record 1 and 15 record 4. Zero
    // remains zero, for no name.
    return CName(criteria.name ? criteria.name - EdListCritHowMany(GetNameListPtr()) + 1 : 0);
}

struct StandardReport {
    StandardReportType number;
    PlainReport (*make)(const DateCritTag& dates, const TCritEditTag& criteria);
};
// A new report needs a line here to be found by CreateStdReport. The lambdas must not capture,
// since they are kept as plain function pointers.
constexpr StandardReport kReports[] = {
    {kReportReconDiscrepancies, [](auto&, auto& of) { return ReconciliationDiscrepancies(of.account); }},
    {kReportReconDetail, [](auto&, auto& of) { return ReconciliationReport(of.statement, true); }},
    {kReportReconSummary, [](auto&, auto& of) { return ReconciliationReport(of.statement, false); }},
    {kReportJournalEntries, [](auto& dates, auto&) { return JournalEntries(dates, false); }},
    {kReportAdjustingEntries, [](auto& dates, auto&) { return JournalEntries(dates, true); }},
    {kReportPurchaseOrders, [](auto& dates, auto&) { return PurchaseOrders(dates); }},
    {kReportTransactionHistory, [](auto&, auto& of) { return HistoryOfTransaction(of.transaction[0]); }},
    {kReportTransactionAudit, [](auto&, auto& of) { return AuditOfTransaction(of.transaction[0]); }},
    {kReportJournalEntry, [](auto&, auto& of) { return JournalOfTransaction(of.transaction[0], false); }},
    {kReportTransactionJournal,
     [](auto&, auto& of) { return JournalOfTransaction(of.transaction[0], false); }},
    {kReportTransactionJournalWithItems,
     [](auto&, auto& of) { return JournalOfTransaction(of.transaction[0], true); }},
    {kReportProfitabilityByCustomer,
     [](auto& dates, auto& of) { return ProfitabilityByCustomer(dates, NameOf(of)); }},
};

}  // namespace

HWND CreateStdReport(StandardReportType number, DateCritTag* dates, TCritEditTag* criteria, int32_t mode,
                     void*, void*, uint8_t, uint8_t) {
    const auto known = std::ranges::find(kReports, number, &StandardReport::number);
    if (known == std::end(kReports)) {
        SayThereIsNoSuchReport();
        return nullptr;
    }
    // Missing dates or criteria are replaced by default ones, so the functions in the table can
    // rely on both.
    PlainReport report = known->make(dates ? *dates : DateCritTag(), criteria ? *criteria : TCritEditTag());
    // Only this mode yields a window. Printing returns null as well, so null alone doesn't tell
    // that a report is unknown.
    if (mode == kReportShown) return ShowReport(std::move(report));
    PrintReport(report);
    return nullptr;
}

void RptQuick(int32_t, int32_t, const CName& name, const CAccnt&) {
    ShowReport(TransactionsOfName(name));
}

HWND ShowRegister(const CAccnt& account, uint32_t transaction) {
    if (!AccountPermissionAvailable(int16_t(account.GetType()), account, kActionOpen, true)) return nullptr;
    PlainReport report = LinesOfAccount(account);
    const auto chosen = std::ranges::find(report.rows, transaction,
                                          [](const PlainReport::Row& row) { return row.transaction.recNum; });
    // Rows without a transaction carry the number 0, so a search for 0 could hit one of them and
    // must not count as found.
    const bool isThere = transaction && chosen != report.rows.end();
    // Falls back to the last row. The signed type matters for an account without rows, where 0 - 1
    // has to give -1, for none.
    report.chosen = int32_t(isThere ? chosen - report.rows.begin() : ptrdiff_t(report.rows.size()) - 1);
    // Captures the account by value, because the window calls this long after the reference has
    // gone.
    report.again = [account] { return LinesOfAccount(account); };
    return ShowReport(std::move(report));
}

void SayThereIsNoSuchReport() {
    KXInfoMsgO(0, KX_HERE, kInfoNoReport);
}
