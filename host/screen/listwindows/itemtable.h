#pragma once
// What the tables of the item window share: they edit rows that are stored together with the item. What
// others store in them meanwhile comes in cell by cell, as it does in the item's fields, and what the user
// has changed stays.

#include <algorithm>
#include <string>
#include <type_traits>
#include <vector>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"

class ItemTable {
  public:
    virtual ~ItemTable() = default;

    virtual void FollowType(FormWinTag* window) = 0;  // at first, and whenever the item may have another
    virtual int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) = 0;
    virtual void TakeUpNews() = 0;  // what is stored now
    // Before that: what others have put into cells that the user has changed as well, a line a cell, each
    // after a line break.
    virtual std::string WhatOthersPut(TevraTableTag* table) = 0;
    virtual bool HaveChanged() const = 0;  // the rows, by the user
    virtual bool Store() = 0;              // in the database transaction that stores the item
};

// "Peg, Price: 4.00", of a row as its table has it.
std::string DescribeCell(TevraTableTag* table, size_t column, void* row);

// All but the columns and a changed cell, of any table that edits a vector.
template <class Row, class Line>
int64_t AnswerRows(std::vector<Line>& rows, TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    switch (message) {
        case kTableNewBuffer:
            return reinterpret_cast<int64_t>(new Row);
        case kTableFreeBuffer:
            delete reinterpret_cast<Row*>(w);
            return 1;
        case kTableCount:
            return int64_t(rows.size());
        case kTableBindRow:
            *reinterpret_cast<Row*>(l) = size_t(w) < rows.size() ? rows[size_t(w)] : Row();
            return 0;
        case kTableIsEditable:
            return !FormWinIsEditable(FormWinGetHandleFromTable(table));
        case kTableAddRow:
        case kTableInsertRows:
            rows.insert(rows.begin() + w, size_t(l), Line());
            return 1;
        case kTableDeleteRows:
            if (!FormWinIsEditable(FormWinGetHandleFromTable(table))) return 0;
            rows.erase(rows.begin() + w, rows.begin() + w + l);
            return 1;
        default:
            return 0;
    }
}

// `Cells` are the members of a row, column by column. The first is the record that the row is about.
template <class Row, auto Record, auto... Cells>
class ItemRows : public ItemTable {
  public:
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) override;
    void TakeUpNews() override {
        const Lines stored = ReadLines();
        m_lines = Merge(m_lines, stored);
        m_stored = stored;
    }
    std::string WhatOthersPut(TevraTableTag* table) override {
        Lines stored = ReadLines();
        std::string others;
        for (Line& line : stored) {
            const Line *before = Find(m_stored, line, stored), *here = Find(m_lines, line, stored);
            if (!before || !here) continue;
            size_t column = 0;
            auto compare = [&](const auto& mine, const auto& was, const auto& theirs) {
                ++column;
                if (!IsSameCell(mine, was) && !IsSameCell(theirs, was) && !IsSameCell(mine, theirs))
                    others += DescribeCell(table, column, static_cast<Row*>(&line));
            };
            (compare(here->*Cells, before->*Cells, line.*Cells), ...);
        }
        return others;
    }
    bool HaveChanged() const override {
        return !std::ranges::equal(WithoutBlanks(m_lines), WithoutBlanks(m_stored), &IsSame);
    }
    bool Store() override {
        if (!HaveChanged()) return true;
        TakeUpNews();
        return Write({m_lines.begin(), m_lines.end()});
    }

  protected:
    // By its number the table finds the line in which the user is when others stand around it.
    struct Line : Row {
        int64_t number = 0;
    };
    using Lines = std::vector<Line>;

    virtual std::vector<Row> Read() const = 0;
    virtual bool Write(const std::vector<Row>& rows) const = 0;
    // The rest of a row follows a cell that the user has changed.
    virtual void Complete(TevraTableTag* table, Row& row, const Row& before) = 0;

    Lines ReadLines() {
        Lines lines;
        for (const Row& row : Read()) lines.push_back({row, ++m_lastNumber});
        return lines;
    }
    Lines Merge(const Lines& mine, const Lines& stored) const;

    Lines m_lines;

  private:
    template <class Cell>
    static bool IsSameCell(const Cell& a, const Cell& b) {
        if constexpr (std::is_same_v<Cell, Util::TString>) {
            return a.Compare(b, Util::kExactCase) == Util::kEqual;
        } else {
            return a == b;
        }
    }
    static bool IsSame(const Row& a, const Row& b) {
        return IsSameCell(a.*Record, b.*Record) && (IsSameCell(a.*Cells, b.*Cells) && ...);
    }
    static Lines WithoutBlanks(Lines lines) {
        std::erase_if(lines, [](const Line& line) { return IsSame(line, Row()); });
        return lines;
    }
    static void CopyCell(int64_t column, const Row& from, Row& to) {
        if (column == 0) to.*Record = from.*Record;
        int64_t each = 0;
        ((++each == column ? void(to.*Cells = from.*Cells) : void()), ...);
    }
    // The line about the same record as one of `lines`; of several the one at the same turn. Null: none.
    static const Line* Find(const Lines& among, const Line& line, const Lines& lines) {
        auto isAbout = [&](const Line& each) { return each.*Record == line.*Record; };
        auto turn = std::count_if(lines.data(), &line, isAbout);
        for (const Line& each : among) {
            if (isAbout(each) && turn-- == 0) return &each;
        }
        return nullptr;
    }

    Lines m_stored;  // as the user's changes began with them
    int64_t m_lastNumber = 0;
};

template <class Row, auto Record, auto... Cells>
auto ItemRows<Row, Record, Cells...>::Merge(const Lines& mine, const Lines& stored) const -> Lines {
    Lines merged;
    for (const Line& line : stored) {
        const Line *before = Find(m_stored, line, stored), *here = Find(mine, line, stored);
        if (before && !here) continue;  // deleted by the user
        merged.push_back(line);
        if (!here) continue;
        Line& both = merged.back();
        both.number = here->number;
        ((before && IsSameCell(here->*Cells, before->*Cells) ? void() : void(both.*Cells = here->*Cells)),
         ...);
    }
    // What he has added stays before the line that follows it, and at the end behind what others have added.
    auto place = merged.end();
    for (auto line = mine.rbegin(); line != mine.rend(); ++line) {
        const auto there = std::ranges::find(merged, line->number, &Line::number);
        const Line* before = Find(m_stored, *line, mine);
        if (there != merged.end()) {
            place = there;
        } else if (!before || !IsSame(*line, *before)) {
            place = merged.insert(place, *line);
        }
    }
    return merged;
}

template <class Row, auto Record, auto... Cells>
int64_t ItemRows<Row, Record, Cells...>::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w,
                                                     int64_t l) {
    switch (message) {
        case kTableLineOfRow:
            return size_t(w) < m_lines.size() ? m_lines[size_t(w)].number : 0;
        case kTableRowOfLine: {
            const auto line = std::ranges::find(m_lines, w, &Line::number);
            return line == m_lines.end() ? -1 : line - m_lines.begin();
        }
        case kTableCellChanged: {
            Row &typed = *static_cast<Row*>(table->rowBuffer), &row = m_lines[size_t(w)];
            const Row before = row;
            CopyCell(l, typed, row);
            Complete(table, row, before);
            typed = row;
            return 0;
        }
        case kTableAddRow:
        case kTableInsertRows:
            for (int64_t i = 0; i < l; ++i) m_lines.insert(m_lines.begin() + w, Line{Row(), ++m_lastNumber});
            return 1;
        default:
            return AnswerRows<Row>(m_lines, table, message, w, l);
    }
}
