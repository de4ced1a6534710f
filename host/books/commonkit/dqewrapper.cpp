/*
 * Builds one SELECT from conditions on numbered columns, runs it and keeps the rows in memory for
 * reading by row and column. SetStatement stores each condition as a list of comparisons and hands
 * back its index; joining two appends a combined list, and DoQuery takes the last list stored.
 * DoQuery goes through that list three times, to choose the tables, to write the placeholders and
 * to bind the values, so the order must stay the same.
 */
#include "host/books/commonkit/dqewrapper.h"

#include <algorithm>
#include <string>

#include "host/books/storekernel/companyfile.h"

namespace {

// `line` is the source line of a transaction. What is open has tables of its own: a question for it begins
// there, and so never looks at what is settled.
struct Source {
    const char *tables, *name;
};
constexpr Source kAll{"line", "line.name"};
constexpr Source kOpenLines{"open_line open CROSS JOIN line ON line.id = open.line", "open.name"};
constexpr Source kOpenParts{"open_part open CROSS JOIN line ON line.master = open.master", "open.name"};

struct Column {
    int32_t number;
    const char* value;  // null: the name, as the source has it
    // The tables to start from when the column is asked to equal 0.
    const Source* whereFalse = nullptr;
};

// clang-format off
constexpr Column kColumns[] = {
    {kDqeAny,        "line.master"},
    {kDqeRecNum,     "line.master"},
    {kDqeDate,       "line.date"},
    {kDqeName,       nullptr},
    {kDqeNameType,   "(SELECT 100 + type FROM name WHERE id = line.name)"},
    {kDqeIsMatched,  "NOT EXISTS(SELECT 1 FROM open_part WHERE master = line.master)", &kOpenParts},
    {kDqeIsReceived, "NOT EXISTS(SELECT 1 FROM open_part WHERE master = line.master AND toReceive > 0)", &kOpenParts},
    {kDqeIsPaid,     "NOT EXISTS(SELECT 1 FROM open_line paid WHERE paid.line = line.id)", &kOpenLines},
    {kDqeIsPending,  "(SELECT pending FROM master WHERE id = line.master)"},
    {kDqeIsPosted,   "line.posted"},
};
// clang-format on

const Column* FindColumn(int32_t number) {
    const auto found = std::ranges::find(kColumns, number, &Column::number);
    return found == std::end(kColumns) ? nullptr : found;
}

std::string ValueOf(const Column& column, const Source& source) {
    // The brackets keep a value together: without them the NOT of NOT EXISTS would take in the
    // comparison written after it.
    return std::string("(") + (column.value ? column.value : source.name) + ")";
}

}  // namespace

DQECondition DQEWrapper::SetStatement(int32_t column, int32_t op, uint32_t value) {
    m_conditions.push_back({{column, op, value}});
    return {int32_t(m_conditions.size()) - 1};
}

DQECondition DQEWrapper::SetStatement(DQECondition first, int32_t op, DQECondition second) {
    if (op != kDqeAnd) return SetStatement(kDqeAny, op, 0);  // which fails the query
    // A copy, so that both conditions keep their index and can be joined again. An index of -1,
    // from a condition never set, makes at() throw.
    AllOf both = m_conditions.at(size_t(first.index));
    for (const Comparison& each : m_conditions.at(size_t(second.index))) both.push_back(each);
    m_conditions.push_back(both);
    return {int32_t(m_conditions.size()) - 1};
}

Util::Status DQEWrapper::DoQuery() {
    m_rows.clear();
    const AllOf wanted = m_conditions.empty() ? AllOf() : m_conditions.back();
    const Source* source = &kAll;
    for (const Comparison& each : wanted) {
        const Column* column = FindColumn(each.column);
        if (!column || (each.op != kDqeEqual && each.op != kDqeAtLeast)) return Util::Status::GetFailed();
        // When several columns ask for this, the last one chooses the tables. Every comparison
        // still goes into the WHERE clause below, so the others are tested all the same.
        if (column->whereFalse && each.op == kDqeEqual && !each.value) source = column->whereFalse;
    }

    // The transaction's number comes first as column 0, so the selected columns begin at 1 when
    // the rows are read.
    std::string text = "SELECT DISTINCT line.master";
    for (int32_t number : m_selected) {
        if (!FindColumn(number)) return Util::Status::GetFailed();
        text += ", " + ValueOf(*FindColumn(number), *source);
    }
    text += std::string(" FROM ") + source->tables + " WHERE line.place = 0 AND line.view = ?";
    for (const Comparison& each : wanted)
        text +=
            " AND " + ValueOf(*FindColumn(each.column), *source) + (each.op == kDqeEqual ? " = ?" : " >= ?");
    if (m_asksOnlyWhether) text += " LIMIT 1";

    Sql row(text.c_str());
    int position = 1;
    row.With(m_view);
    // The view takes the first placeholder, so the comparisons are bound from 2 on.
    for (const Comparison& each : wanted) row.Bind(++position, each.value);
    while (row.Next()) {
        std::vector<uint32_t>& values = m_rows.emplace_back();
        for (size_t n = 1; n <= m_selected.size(); ++n) values.push_back(uint32_t(row.Int(int(n))));
    }
    return Util::Status::GetSucceeded();
}

uint32_t DQEWrapper::GetTransPtrType(int32_t row, int32_t column) const {
    const size_t place = size_t(std::ranges::find(m_selected, column) - m_selected.begin());
    // A negative row turns into a huge size_t and fails the bounds test, giving 0 like a column
    // that was not selected.
    return size_t(row) < m_rows.size() && place < m_selected.size() ? m_rows[size_t(row)][place] : 0;
}
