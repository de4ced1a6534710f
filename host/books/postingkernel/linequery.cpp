#include "host/books/postingkernel/linequery.h"

#include <string>

#include "host/books/commonkit/criteria.h"
#include "host/books/storekernel/companyfile.h"

namespace {

using Criteria = const TCritType&;

// What each criterion asks of `line`, a line of the transaction whose first line is `source`. Its ?, if it
// has one, gets the value.
struct Condition {
    bool (*isSet)(Criteria);
    const char* text;
    void (*bind)(Criteria, Sql& lines, int position) = nullptr;
};

// Something of the document was not yet taken over by a later one.
constexpr const char kHasOpenPart[] =
    "EXISTS(SELECT 1 FROM line part WHERE part.master = source.master AND part.place > 0 AND NOT "
    "part.isTransTax "
    "AND abs(coalesce(nullif(part.quantity, 0), part.foreignAmount, 0)) > "
    "(SELECT coalesce(sum(abs(coalesce(nullif(taker.quantity, 0), taker.foreignAmount, 0))), 0) FROM line "
    "taker "
    "WHERE taker.linkedLine = part.id AND taker.linkedLine > 0))";
constexpr const char kHasOpenBalance[] =
    "abs(line.foreignAmount) > (SELECT coalesce(sum(abs(taker.foreignAmount)), 0) FROM line taker "
    "WHERE taker.linkedLine = line.id AND taker.linkedLine > 0)";

constexpr uint8_t kOpenDocuments = 3;
constexpr int32_t kUnpaid = 2;
constexpr int16_t kToBePrinted = 2;

bool AsksForLines(Criteria c) {
    return c.account || c.item;
}

constexpr Condition kConditions[] = {
    {[](Criteria c) { return !AsksForLines(c); }, "line.place = 0"},
    {[](Criteria c) { return (c.flags & TCritType::kPosting) != 0; }, "source.posted"},
    {[](Criteria c) { return (c.flags & TCritType::kNonPosting) != 0; }, "NOT source.posted"},
    {[](Criteria c) { return c.account != 0; }, "line.account = ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.account); }},
    {[](Criteria c) { return c.sourceAccount != 0; }, "source.account = ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.sourceAccount); }},
    {[](Criteria c) { return c.name != 0; }, "source.name = ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.name); }},
    {[](Criteria c) { return c.item != 0; }, "line.item = ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.item); }},
    {[](Criteria c) { return c.document[0] != 0; }, "source.document = ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.document); }},
    {[](Criteria c) { return !c.fromDate.IsZero(); }, "source.date >= ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.fromDate.AsULong()); }},
    {[](Criteria c) { return !c.toDate.IsZero(); }, "source.date <= ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.toDate.AsULong()); }},
    {[](Criteria c) { return !c.dueTo.IsZero(); }, "source.dueDate <= ?",
     [](Criteria c, Sql& lines, int position) { lines.Bind(position, c.dueTo.AsULong()); }},
    {[](Criteria c) { return c.paid == kUnpaid; }, kHasOpenBalance},
    {[](Criteria c) { return c.openOnly == kOpenDocuments; }, kHasOpenPart},
    {[](Criteria c) { return c.printState == kToBePrinted; }, "source.toBePrinted"},
};

void AddNumber(std::string& list, int64_t number) {
    list += (list.empty() ? "" : ",") + std::to_string(number);
}
std::string NumbersOf(const SetTag* set) {
    std::string list;
    for (int32_t n = 0; n < SetGetCount(set); ++n) AddNumber(list, SetGetNth(set, n));
    return list;
}
std::string NumbersOf(const TViewBitset& views) {
    std::string list;
    for (int32_t view = 1; view < TVIEW_TOTVIEWS; ++view) {
        if (views.Contains(TViewType(view))) AddNumber(list, view);
    }
    return list;
}

}  // namespace

std::vector<uint32_t> FindLines(const TCritType& criteria, uint32_t master) {
    if (criteria.flags & TCritType::kNothing) return {};
    std::string text =
        "SELECT line.id FROM line source JOIN line ON line.master = source.master WHERE source.place = 0";
    for (const Condition& condition : kConditions) {
        if (condition.isSet(criteria)) text += std::string(" AND ") + condition.text;
    }
    const bool isAnyView = criteria.views.IsEmpty() || criteria.views.Contains(TVIEW_ANY);
    if (!isAnyView) text += " AND source.view IN (" + NumbersOf(criteria.views) + ")";
    if (criteria.names) text += " AND source.name IN (" + NumbersOf(criteria.names) + ")";
    if (criteria.records) text += " AND source.master IN (" + NumbersOf(criteria.records) + ")";
    if (master) text += " AND source.master = ?";

    Sql lines((text + " ORDER BY source.date, line.id").c_str());
    lines.Restart();
    int position = 0;
    for (const Condition& condition : kConditions) {
        if (condition.bind && condition.isSet(criteria)) condition.bind(criteria, lines, ++position);
    }
    if (master) lines.Bind(++position, master);
    std::vector<uint32_t> found;
    while (lines.Next()) found.push_back(uint32_t(lines.Int(0)));
    return found;
}
