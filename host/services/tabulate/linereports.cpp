/*
 * Turns ledger queries into PlainReport tables. The two journals share ListLines, which prints the
 * posted lines with debit and credit totals; the reports for a name and for linked transactions
 * share ListTransactions, with one row for each transaction. The others build their own rows.
 * Negative amounts are credits throughout, and the reports differ in whether they split, turn or
 * strip that sign. Cells are matched to columns by position, so both must change together.
 */
#include "host/services/tabulate/linereports.h"

#include <set>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/ledger.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/namestory.h"
#include "host/ground/baseruntime/memory.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

constexpr int16_t kTexts = 31000;
enum Text : int32_t {
    kEntries = 1,
    kAdjustingEntries,
    kJournalOfOne,
    kAllDatesText,
    kTotal,
    // The title of a Column is found at kFirstTitle plus its value: kDate at 10, kCredit at 17. A
    // new column therefore needs its text at the matching place.
    kFirstTitle = 10,
    kAmount = 23,
    kKind,
    kPurchaseOrders = 30,
    kQuickReport,
    kHistory,
    kRegister,
    kBalance,
    kEarlier,
    kAudit,
    kSaved,
    kBy,
};

// In the order of their titles among the texts.
enum Column { kDate, kNumber, kAccount, kName, kItem, kMemo, kDebit, kCredit, kColumns };
// Indexed by Column. The widths are shares of the room, not fixed sizes, so a report may borrow
// one column's width for another.
constexpr int32_t kWidths[kColumns] = {105, 75, 190, 150, 130, 180, 115, 115};

// What both queries answer; those lines that links have added stand last.
#define LINES_WHERE(condition)                                                                        \
    "SELECT master.id, master.view, line.date, source.document, line.account, line.name, line.item, " \
    "line.memo, line.amount FROM master CROSS JOIN line source ON source.master = master.id AND "     \
    "source.place = 0 CROSS JOIN line ON line.master = master.id WHERE line.account IS NOT NULL "     \
    "AND " condition " ORDER BY master.date, master.id, line.place < 0, abs(line.place)"

// Date and number stand in the first row of each transaction; what it posts on another day has that before
// it.
PlainReport ListLines(Sql& line, bool withItems) {
    PlainReport report;
    BalType debits(0, 0), credits(0, 0);
    // shown holds the date of the line before, taken over just before the next line is fetched.
    for (int64_t shown = 0; line.Next(); shown = line.Int(2)) {
        PlainReport::Row row{std::vector<Util::TString>(kColumns),
                             {uint32_t(line.Int(0)), TViewType(line.Int(1))}};
        // Comparing with the last row is enough, because the query sorts by the transaction's date
        // and id and so keeps its lines together.
        const bool isFirst =
            report.rows.empty() || report.rows.back().transaction.recNum != row.transaction.recNum;
        if (isFirst) row.cells[kNumber] = line.Text(3);
        // Lines dated the 5th, 5th and 8th in one transaction show a date in the first and the
        // third row.
        if (isFirst || line.Int(2) != shown) {
            DateType32 date;
            date.Set(uint32_t(line.Int(2)));
            row.cells[kDate] = DateToString(date);
        }
        row.cells[kAccount] = CAccnt(int32_t(line.Int(4))).GetQualifiedName();
        row.cells[kName] = CName(int32_t(line.Int(5))).GetQualifiedName();
        row.cells[kItem] = CItem(int32_t(line.Int(6))).GetQualifiedName();
        row.cells[kMemo] = line.Text(7);
        const BalType amount = line.Balance(8);
        // An amount of -40 stands as 40 under credit. Zero isn't negative and stands under debit.
        row.cells[amount.IsNegative() ? kCredit : kDebit] = Money2Str(BalAbs(amount));
        BalType& total = amount.IsNegative() ? credits : debits;
        total = total + BalAbs(amount);
        report.rows.push_back(std::move(row));
    }
    // It has one cell for each of the eight columns, the item among them, and must be added before
    // the item column is taken out below.
    report.rows.push_back(
        {{HostText(kTexts, kTotal), "", "", "", "", "", Money2Str(debits), Money2Str(credits)}, {}, true});
    for (int32_t column = 0; column < kColumns; ++column)
        report.columns.push_back({HostText(kTexts, kFirstTitle + column), kWidths[column], column >= kDebit});
    if (withItems) return report;
    // The item goes from the columns and from each row, the total included; otherwise the cells
    // after it would stand under the wrong titles.
    report.columns.erase(report.columns.begin() + kItem);
    for (PlainReport::Row& row : report.rows) row.cells.erase(row.cells.begin() + kItem);
    return report;
}

// What is owed, owned or earned counts as it grows.
bool GrowsByCredits(const CAccnt& account) {
    using namespace KxEnumerations;
    const int32_t type = account.GetType();
    // The range rests on the order of the account types in KxEnumerations. Other income lies apart
    // from it and is asked for by itself.
    return (type >= kAccntPayable && type <= kAccntIncome) || type == kAccntOtherIncome;
}

// Place 0 is the line that stands for the whole transaction, so a query gives one row for each.
// The order of the columns here is what ListTransactions reads by number.
#define SOURCES_WHERE(condition) \
    "SELECT master, view, date, document, account, memo, amount FROM line WHERE place = 0 AND " condition

// Amounts are as their account reads: a bill raises what is owed, its payment lowers what is in the bank.
// Those of different kinds have no sum.
void ListTransactions(Sql& source, PlainReport& report) {
    auto column = [](Column which) {
        return PlainReport::Column{HostText(kTexts, kFirstTitle + int32_t(which)), kWidths[which]};
    };
    // Assigned, not appended, so that HistoryOfTransaction may call this again for the same report
    // and only rows are added.
    report.columns = {column(kDate),   {HostText(kTexts, kKind), kWidths[kName]},
                      column(kNumber), column(kAccount),
                      column(kMemo),   {HostText(kTexts, kAmount), kWidths[kDebit], true}};
    while (source.Next()) {
        const TViewType view = TViewType(source.Int(1));
        const CAccnt account(int32_t(source.Int(4)));
        // A bill of -80 on the payable account reads 80, while a payment of -80 from the bank
        // stays -80. Purchase orders are turned whatever their account.
        const bool isTurned = GrowsByCredits(account) || view == TVIEW_PURCHORD;
        DateType32 date;
        date.Set(uint32_t(source.Int(2)));
        report.rows.push_back(
            {{DateToString(date), HostText(kTextsViewNames, view), source.Text(3), account.GetQualifiedName(),
              source.Text(5), Money2Str(source.Balance(6), isTurned ? kMoneySignTurned : 0)},
             {uint32_t(source.Int(0)), view}});
    }
}

}  // namespace

PlainReport JournalOfTransaction(uint32_t master, bool withItems) {
    // The condition is pasted into the SQL as a literal; values are bound by With, in the order of
    // the question marks.
    Sql lines(LINES_WHERE("master.id = ?"));
    PlainReport report = ListLines(lines.With(master), withItems);
    report.title = HostText(kTexts, kJournalOfOne);
    report.subtitle = HostText(kTextsViewNames, MasterType::GetViewByMasterId(master));
    return report;
}

PlainReport JournalEntries(DateCritTag dates, bool onlyAdjusting) {
    ExpandDateCrit(&dates);
    // For all dates the query runs from LowDate to HighDate instead of using the bounds in the
    // tag, and the subtitle says so in words.
    const bool isAll = dates.macro == kAllDates;
    // The last condition is a switch: with 0 bound, NOT 0 is true and each entry passes; with 1,
    // those marked as adjusting remain.
    Sql lines(LINES_WHERE("master.view = ? AND master.date BETWEEN ? AND ? AND (master.adjusting OR NOT ?)"));
    lines.With(TVIEW_GENJRNL, (isAll ? LowDate() : dates.from).AsULong(),
               (isAll ? HighDate() : dates.to).AsULong(), onlyAdjusting);
    PlainReport report = ListLines(lines, false);
    report.title = HostText(kTexts, onlyAdjusting ? kAdjustingEntries : kEntries);
    report.subtitle = isAll ? HostText(kTexts, kAllDatesText) : DateRangeToString(dates.from, dates.to);
    return report;
}

PlainReport PurchaseOrders(DateCritTag dates) {
    ExpandDateCrit(&dates);
    PlainReport report{HostText(kTexts, kPurchaseOrders), DateRangeToString(dates.from, dates.to), {}, {}};
    for (Column column : {kDate, kNumber, kName, kMemo})
        report.columns.push_back({HostText(kTexts, kFirstTitle + int32_t(column)), kWidths[column]});
    report.columns.push_back({HostText(kTexts, kAmount), kWidths[kDebit], true});
    BalType total(0, 0);
    // The amount is negated in the query, so a stored -120 is both shown and summed as 120.
    Sql order(
        "SELECT master, date, document, name, memo, -amount FROM line WHERE place = 0 AND view = ? "
        "AND date BETWEEN ? AND ? ORDER BY date, master");
    for (order.With(TVIEW_PURCHORD, dates.from.AsULong(), dates.to.AsULong()); order.Next();) {
        DateType32 date;
        date.Set(uint32_t(order.Int(1)));
        report.rows.push_back(
            {{DateToString(date), order.Text(2), CName(int32_t(order.Int(3))).GetQualifiedName(),
              order.Text(4), Money2Str(order.Balance(5))},
             {uint32_t(order.Int(0)), TVIEW_PURCHORD}});
        total = total + order.Balance(5);
    }
    // Five cells, as there are five columns: the four of the loop above and the amount.
    report.rows.push_back({{HostText(kTexts, kTotal), "", "", "", Money2Str(total)}, {}, true});
    return report;
}

PlainReport TransactionsOfName(const CName& name) {
    PlainReport report{HostText(kTexts, kQuickReport), name.GetQualifiedName(), {}, {}};
    // MastersThatName supplies the text between the parentheses of IN, so this statement is put
    // together at run time and binds no value here.
    Sql sources((SOURCES_WHERE("master IN (") + MastersThatName(name) + ") ORDER BY date, master").c_str());
    ListTransactions(sources, report);
    return report;
}

PlainReport HistoryOfTransaction(uint32_t master) {
    const Util::TString kind = HostText(kTextsViewNames, MasterType::GetViewByMasterId(master));
    PlainReport report{HostText(kTexts, kHistory), kind, {}, {}};
    std::set<uint32_t> listed;
    // The set lets a transaction in once, even if several links lead to it or one leads back to
    // the start.
    auto list = [&](uint32_t recNum) {
        Sql source(SOURCES_WHERE("master = ?"));
        if (listed.insert(recNum).second) ListTransactions(source.With(recNum), report);
    };
    // Listed first, so the transaction itself heads the report and the linked ones follow in the
    // order of their links, not by date.
    list(master);
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(master, &links, 0, kAllLinkTypes, 0);
    // links may still be null after the call, hence the test here and before Free.
    for (int32_t n = 0; links && n < links->count; ++n) list(links->entries[n].transRecNum);
    // The list was allocated for this function, which must give it back through the same memory
    // manager.
    if (links) Util::GetMemoryManager()->Free(links);
    return report;
}

PlainReport AuditOfTransaction(uint32_t master) {
    const Util::TString kind = HostText(kTextsViewNames, MasterType::GetViewByMasterId(master));
    PlainReport report{HostText(kTexts, kAudit), kind, {}, {}};
    // The widths of the item and date columns are borrowed for the moment of saving and the user.
    report.columns = {{HostText(kTexts, kSaved), kWidths[kItem]}, {HostText(kTexts, kBy), kWidths[kDate]}};
    for (Column column : {kDate, kNumber, kName, kMemo})
        report.columns.push_back({HostText(kTexts, kFirstTitle + int32_t(column)), kWidths[column]});
    report.columns.push_back({HostText(kTexts, kAmount), kWidths[kDebit], true});
    for (const TransactionVersion& version : ReadVersions(master)) {
        // Each row carries the id of the transaction itself, so opening an old version's row leads
        // to the transaction, not to that version.
        report.rows.push_back(
            {{MomentToString(version.saved), version.user, DateToString(version.date), version.document,
              version.name, version.memo, Money2Str(BalAbs(version.amount))},
             {master, MasterType::GetViewByMasterId(master)}});
    }
    return report;
}

PlainReport LinesOfAccount(const CAccnt& account) {
    constexpr int32_t kMostLines = 1000;
    PlainReport report{HostText(kTexts, kRegister), account.GetQualifiedName(), {}, {}};
    auto add = [&](const Util::TString& title, Column width, bool isRight = false) {
        report.columns.push_back({title, kWidths[width], isRight});
    };
    add(HostText(kTexts, kFirstTitle), kDate);
    add(HostText(kTexts, kKind), kName);
    // This report has no account column, so the name takes the wider room of that one: 190 instead
    // of 150.
    for (Column column : {kNumber, kName, kMemo, kDebit, kCredit})
        add(HostText(kTexts, kFirstTitle + int32_t(column)), column == kName ? kAccount : column,
            column >= kDebit);
    add(HostText(kTexts, kBalance), kDebit, true);

    const bool isCredit = GrowsByCredits(account);
    // Turns the running balance alone. A payable balance of -500 reads 500, while the debit and
    // credit columns keep their sides.
    auto shown = [isCredit](const BalType& balance) {
        return Money2Str(isCredit ? BalNegate(balance) : balance);
    };
    const std::vector<LedgerLine> lines = GetAccountLines(account, kMostLines);
    // A full batch means that older lines may have been cut off, so a row with the balance brought
    // forward comes first.
    if (lines.size() == size_t(kMostLines)) {
        // The balance includes its own line: with 250 after a first line of 50, 200 came before.
        const BalType before = lines.front().balance - lines.front().amount;
        report.rows.push_back({{"", HostText(kTexts, kEarlier), "", "", "", "", "", shown(before)}, {}});
    }
    for (const LedgerLine& line : lines) {
        const Util::TString amount = Money2Str(BalAbs(line.amount));
        const bool isCreditLine = line.amount.IsNegative();
        // One of the two amount cells stays blank, so that the eight cells keep their places under
        // debit and credit.
        report.rows.push_back(
            {{DateToString(line.date), HostText(kTextsViewNames, line.view), line.document, line.name,
              line.memo, isCreditLine ? "" : amount, isCreditLine ? amount : "", shown(line.balance)},
             {line.masterRecNum, line.view}});
    }
    return report;
}
