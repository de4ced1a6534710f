#include "host/services/tabulate/profitability.h"

#include <algorithm>

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/linestates.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

constexpr int16_t kTexts = 31000;
enum Text : int32_t { kAllDatesText = 4, kTotal, kDate = 10, kNumber, kName = 13, kTitle = 40, kRevenue };

struct Earned {
    BalType revenue = BalType_ZERO_DOLLAR, cost = BalType_ZERO_DOLLAR;

    BalType Profit() const { return revenue - cost; }
    Util::TString Margin() const {  // of the revenue
        constexpr BalType kHundred(kBalQuantity, 100'00000);
        if (!IsGTZero(revenue)) return "";
        const BalType share = BalScale(kHundred, Bal2Qnty(Profit()), Bal2Qnty(revenue));
        return Money2Str(Bal2Percent(BalRound(share, 0, 1)));
    }
};

void AddRow(PlainReport& report, std::vector<Util::TString> cells, const Earned& earned,
            TxnRecordIDType transaction = {}, bool isTotal = false) {
    for (const BalType& amount : {earned.revenue, earned.cost, earned.Profit()})
        cells.push_back(Money2Str(amount));
    cells.push_back(earned.Margin());
    report.rows.push_back({std::move(cells), transaction, isTotal});
}

// Only lines on income and expense accounts: neither what is owed nor tax and stock.
#define EARNED_BY(which, groups)                                                                          \
    "SELECT source.master, source.date, source.document, source.name, "                                   \
    "-sum(iif(line.lineKind IS ?1, 0, line.amount)), sum(iif(line.lineKind IS ?1, line.amount, 0)) "      \
    "FROM line source CROSS JOIN line ON line.master = source.master JOIN account ON account.id = "       \
    "line.account WHERE source.place = 0 AND source.posted AND source.view = ?2 AND source.date BETWEEN " \
    "?3 AND ?4 AND account.type BETWEEN ?5 AND ?6 AND " which " GROUP BY " groups

}  // namespace

PlainReport ProfitabilityByCustomer(DateCritTag dates, const CName& customer) {
    ExpandDateCrit(&dates);
    const bool isOfOne = customer.IsValid();
    auto text = [](int32_t entry) { return HostText(kTexts, entry); };
    PlainReport report;
    report.title = text(kTitle);
    report.subtitle = dates.from == LowDate() ? text(kAllDatesText) : DateRangeToString(dates.from, dates.to);
    if (isOfOne) {
        report.subtitle = customer.GetQualifiedName() + ", " + report.subtitle;
        report.columns = {{text(kDate), 105}, {text(kNumber), 75}};
    }
    report.columns.push_back({text(kName), 220});
    for (int32_t column = kRevenue; column < kRevenue + 4; ++column)
        report.columns.push_back({text(column), 115, true});

    std::string names = "[";
    for (int32_t name : GetNameListPtr()->WithDescendants(customer.GetRecNum()))
        names += (names.size() > 1 ? "," : "") + std::to_string(name);
    Sql invoices(isOfOne ? EARNED_BY("source.name IN (SELECT value FROM json_each(?7))",
                                     "source.master ORDER BY source.date, source.master")
                         : EARNED_BY("?7 <> ''", "source.name"));
    invoices.With(kLineCost, TVIEW_INVOICE, dates.from.AsULong(), dates.to.AsULong(),
                  KxEnumerations::kAccntIncome, KxEnumerations::kAccntOtherExpense, names + "]");
    Earned total;
    while (invoices.Next()) {
        const Earned earned{invoices.Balance(4), invoices.Balance(5)};
        const Util::TString name = CName(int32_t(invoices.Int(3))).GetQualifiedName();
        if (isOfOne) {
            DateType32 date;
            date.Set(uint32_t(invoices.Int(1)));
            AddRow(report, {DateToString(date), invoices.Text(2), name}, earned,
                   {uint32_t(invoices.Int(0)), TVIEW_INVOICE});
        } else {
            AddRow(report, {name}, earned);
        }
        total.revenue = total.revenue + earned.revenue;
        total.cost = total.cost + earned.cost;
    }
    if (!isOfOne)
        std::ranges::sort(report.rows, {},
                          [](const PlainReport::Row& row) { return Util::FoldCase(row.cells[0].c_str()); });
    std::vector<Util::TString> label{text(kTotal)};
    if (isOfOne) label.resize(3);
    AddRow(report, std::move(label), total, {}, true);
    return report;
}
