/*
 * Sums what was earned and spent for each customer, or for each transaction of one customer and
 * his jobs, and lays it out as a PlainReport. One query does the arithmetic: EARNED_BY gathers the
 * posted lines within the dates, and ProfitabilityByCustomer completes it with a set of names and
 * a grouping. Each result becomes an Earned, which AddRow turns into four cells behind the labels,
 * while a running total makes the last row. Columns, labels and the positions read from the query
 * depend on each other and have to be changed together.
 */
#include "host/services/tabulate/profitability.h"

#include <algorithm>

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kTexts = 31000;
// Entries of the text group kTexts. The titles of cost, profit and margin follow kRevenue at 42 to
// 44 without names of their own, because the columns are made by counting on from it.
enum Text : int32_t {
    kAllDatesText = 4,
    kTotal,
    kDate = 10,
    kNumber,
    kName = 13,
    kKind = 24,
    kTitle = 40,
    kRevenue
};

struct Earned {
    // The query turns the sign of income, so both are positive in the usual case and the profit is
    // a plain difference.
    BalType revenue = BalType_ZERO_DOLLAR, cost = BalType_ZERO_DOLLAR;

    BalType Profit() const { return revenue - cost; }
    Util::TString Margin() const {  // of the revenue; none where a cost is paid back
        constexpr BalType kHundred(kBalQuantity, 100'00000);
        // Zero revenue can't be divided by, and a share of negative revenue would mislead.
        if (!IsGTZero(revenue) || cost.IsNegative()) return "";
        // Revenue 200 and cost 150 leave a profit of 50: 100 * 50 / 200 gives 25 percent.
        const BalType share = BalScale(kHundred, Bal2Qnty(Profit()), Bal2Qnty(revenue));
        return Money2Str(Bal2Percent(BalRound(share, 0, 1)));
    }
};

// The cells passed in must fill the columns before the revenue, one for each, or the amounts land
// under the wrong titles.
void AddRow(PlainReport& report, std::vector<Util::TString> cells, const Earned& earned,
            TxnRecordIDType transaction = {}, bool isTotal = false) {
    for (const BalType& amount : {earned.revenue, earned.cost, earned.Profit()})
        cells.push_back(Money2Str(amount));
    cells.push_back(earned.Margin());
    report.rows.push_back({std::move(cells), transaction, isTotal});
}

// Their lines belong to whom the sale names; those of other transactions to whom they name themselves.
#define IS_SALE(line) line ".view IN (4, 5, 6, 25)"
// The macro holds these numbers as text within the SQL, where the compiler can't compare them;
// this stops the build if the enumeration moves.
static_assert(TVIEW_INVOICE == 4 && TVIEW_CASHSALE == 5 && TVIEW_CREDMEMO == 6 && TVIEW_STMTCHG == 25);

// Only lines on income and expense accounts: neither what is owed nor tax and stock. What an exchange rate
// does is nobody's doing.
#define EARNED_BY(which, groups)                                                                             \
    "WITH part AS (SELECT line.master, source.name, line.account, line.amount FROM line source CROSS JOIN "  \
    "line ON line.master = source.master WHERE source.place = 0 AND source.posted AND " IS_SALE(             \
        "source") " AND source.date BETWEEN ?1 AND ?2 AND NOT line.isGainLoss AND source.name IN " which     \
                  " UNION ALL "                                                                              \
                  "SELECT master, name, account, amount FROM line WHERE posted AND NOT " IS_SALE(            \
                      "line") " AND date BETWEEN ?1 AND ?2 AND NOT isGainLoss AND name IN " which            \
                              ") "                                                                           \
                              "SELECT source.master, source.date, source.document, part.name, source.view, " \
                              "-sum(iif(account.type IN (?3, ?4), part.amount, 0)), "                        \
                              "sum(iif(account.type IN (?3, ?4), 0, part.amount)) FROM part JOIN account "   \
                              "ON account.id = part.account "                                                \
                              "JOIN line source ON source.master = part.master AND source.place = 0 "        \
                              "WHERE account.type BETWEEN ?3 AND ?5 GROUP BY " groups

}  // namespace

PlainReport ProfitabilityByCustomer(DateCritTag dates, const CName& customer) {
    // Works on this function's own copy, and before the subtitle and the query read from and to.
    ExpandDateCrit(&dates);
    const bool isOfOne = customer.IsValid();
    auto text = [](int32_t entry) { return HostText(kTexts, entry); };
    PlainReport report;
    report.title = text(kTitle);
    report.subtitle = dates.from == LowDate() ? text(kAllDatesText) : DateRangeToString(dates.from, dates.to);
    if (isOfOne) {
        report.subtitle = customer.GetQualifiedName() + ", " + report.subtitle;
        report.columns = {{text(kDate), 105}, {text(kKind), 105}, {text(kNumber), 75}};
    }
    report.columns.push_back({text(kName), 220});
    // In the order in which AddRow appends its amounts.
    for (int32_t column = kRevenue; column < kRevenue + 4; ++column)
        report.columns.push_back({text(column), 115, true});

    // A JSON array such as [12,15], so that one parameter carries a list of any length to
    // json_each. The bracket alone has size 1, which keeps the comma away from the first name.
    std::string names = "[";
    for (int32_t name : GetNameListPtr()->WithDescendants(customer.GetRecNum()))
        names += (names.size() > 1 ? "," : "") + std::to_string(name);
    // Grouped by name alone, a result covers many transactions and its date, document and view
    // come from an arbitrary one. That is why the branch for all customers reads just the name and
    // the sums.
    Sql earnings(isOfOne ? EARNED_BY("(SELECT value FROM json_each(?6))",
                                     "source.master, part.name ORDER BY source.date, source.master")
                         : EARNED_BY("(SELECT id FROM name WHERE type = ?6)", "part.name"));
    // BETWEEN ?3 AND ?5 relies on the order of the account types in their enumeration; whatever
    // lies in that range and is neither kind of income counts as cost.
    earnings.With(dates.from.AsULong(), dates.to.AsULong(), kAccntIncome, kAccntOtherIncome,
                  kAccntOtherExpense);
    isOfOne ? earnings.Bind(6, names + "]") : earnings.Bind(6, kNameCustomer);
    Earned total;
    while (earnings.Next()) {
        const Earned earned{earnings.Balance(5), earnings.Balance(6)};
        const Util::TString name = CName(int32_t(earnings.Int(3))).GetQualifiedName();
        if (isOfOne) {
            DateType32 date;
            date.Set(uint32_t(earnings.Int(1)));
            const auto view = TViewType(earnings.Int(4));
            AddRow(report, {DateToString(date), HostText(kTextsShortNames, view), earnings.Text(2), name},
                   earned, {uint32_t(earnings.Int(0)), view});
        } else {
            AddRow(report, {name}, earned);
        }
        total.revenue = total.revenue + earned.revenue;
        total.cost = total.cost + earned.cost;
    }
    // Has to happen before the total is added, which would otherwise be sorted in among the names.
    // The rows of one customer come from the query by date.
    if (!isOfOne)
        std::ranges::sort(report.rows, {},
                          [](const PlainReport::Row& row) { return Util::FoldCase(row.cells[0].c_str()); });
    std::vector<Util::TString> label{text(kTotal)};
    // Empty cells for kind, number and name, so that the amounts begin in the fifth column as in
    // the rows above.
    if (isOfOne) label.resize(4);
    // The margin here comes from the summed amounts, not from the margins of the rows.
    AddRow(report, std::move(label), total, {}, true);
    return report;
}
