/*
 * Builds a table of a customer's overdue items from the rows of a CustomerStatement over open
 * transactions. The statement is made as of the given day; rows are then left out by due date and
 * by finance charge, and the rest are listed and summed. The result is a PlainReport, ready to be
 * shown or printed.
 */
#include "host/services/tabulate/collectionsreport.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/receivables.h"
#include "host/screen/hostresources/hosttexts.h"

PlainReport CollectionsReport(const CAccnt& account, const CName& customer, DateType32 day,
                              DateType32 dueUntil, bool withFinanceCharges) {
    StatementOptions options;
    options.account = account;
    options.kind = StatementOptions::kOpenTransactions;
    options.statementDate = day;

    PlainReport report;
    report.title = "Collections";
    report.subtitle = customer.GetQualifiedName() + ", as of " + DateToString(day);
    report.columns = {{"Type", 3},
                      {"Date", 3},
                      {"Number", 2},
                      {"Name", 6},
                      {"Due Date", 3},
                      {"Days Late", 2, true},
                      {"Open Balance", 3, true}};
    BalType total = BalType_ZERO_DOLLAR;
    for (const CustomerStatement::Row& row : CustomerStatement(options, customer).rows) {
        // A row without a due date can't be late. With dueUntil at 20 June, one due on the 20th
        // stays and one due on the 21st goes.
        if (row.dueDate.IsZero() || row.dueDate > dueUntil) continue;
        if (row.isFinanceCharge && !withFinanceCharges) continue;
        // Added after both tests, so the total agrees with the rows listed.
        total = total + row.amount;
        // The cells follow the order of the columns above. The transaction beside them is what
        // opens from the row.
        report.rows.push_back(
            {{HostText(kTextsViewNames, row.view), DateToString(row.date), row.document,
              CName(row.name).GetQualifiedName(), DateToString(row.dueDate),
              std::to_string(DateMinusDate(day, row.dueDate)).c_str(), Money2Str(row.amount)},
             {row.master, row.view}});
    }
    report.rows.push_back({{"Total", "", "", "", "", "", Money2Str(total)}, {}, true});
    return report;
}
