/*
 * Notes what a form window shows and later holds it against the reopened document or the stock.
 * The constructor walks the fields and tables in sight and keeps their texts, leaving out what may
 * rightly change after the save. Contradicted builds a second Said from the window opened later
 * and compares the two by the ids of fields and columns, while ContradictedByStock reads the
 * stored document and asks for the quantities on hand. Both answer text for people to read, which
 * is empty if nothing differs.
 */
#include "tests/wholebooks/said.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/screentext.h"

namespace {

// True for an empty text and for zeros in any form, such as "0.00" or "-"; "0.05" is something.
bool IsNothing(const std::string& text) {
    return text.find_first_not_of("0.-") == std::string::npos;
}

// What an account, a customer or the stock has is something else once the document counts, and what others
// have taken of an order isn't the order's own. Which entries the journal lists, all clerks choose together.
bool IsOfThatMoment(const std::string& label) {
    // These must be the whole label, while the words below may stand anywhere in it, in capitals
    // or not: "Quantity on Hand" is left out by the second test.
    if (std::ranges::count(std::array{"Received", "Rcv'd", "Billed", "Invoiced", "Backordered"}, label))
        return true;
    return std::ranges::any_of(
        std::array{"balance", "on hand", "available", "new quantity", "new count", "list of selected"},
        [&](const char* word) { return Util::FindString(label.c_str(), word, 0, Util::kIgnoreCase); });
}

// What goods are worth is reckoned again by the save, with all that moved that day: each row may be rounded
// otherwise.
bool IsSameWorth(const std::string& label, const std::string& said, const std::string& stored) {
    // Every other label must have the very same text.
    if (label != "Total Value of Adjustment") return said == stored;
    constexpr double kFewCents = 0.04;
    const auto amount = [](std::string text) {
        // atof stops at a comma and would read 1,234.50 as 1. With the commas gone 100.00 and
        // 100.03 pass as the same, and 100.05 doesn't.
        std::erase(text, ',');
        return std::atof(text.c_str());
    };
    return std::abs(amount(said) - amount(stored)) < kFewCents;
}

}  // namespace

Said::Said(FormWinTag* window) : m_layout(window->layout) {
    for (const FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        const std::string label = ScreenText::LabelOf(object);
        const bool isNameOfAnother = object->kind == kFieldComboText;  // as that of an address
        if (object->IsField() && !isNameOfAnother && !IsOfThatMoment(label))
            m_fields[object->id] = {label, ScreenText::ValueOf(object)};
        for (int64_t n = 0; object->table && n < TableGetTotRows(object->table); ++n) {
            Row row;
            std::string item;
            bool counts = false;  // else the row isn't stored
            for (const TevraTableFieldType& column : object->table->fields) {
                if (!column.visible) continue;
                // The count below is filed under the item seen so far in this row, so the Item
                // column has to come before New Quantity.
                if (column.title == "Item") item = ScreenText::CellOf(object->table, n, column.id);
                if (column.title == "New Quantity")
                    m_counted.emplace(item, ScreenText::CellOf(object->table, n, column.id));
                // "New Quantity" is itself one of the labels left out here, so its count had to be
                // taken above this line.
                if (IsOfThatMoment(column.title.c_str())) continue;
                const bool isMoney = column.kind == kFieldAmount;
                const Cell& cell =
                    row[column.id] = {ScreenText::CellOf(object->table, n, column.id), isMoney};
                // One amount or quantity other than zero makes the row count. A row with nothing
                // but an item or a description doesn't.
                counts |= (isMoney || column.kind == kFieldQuantity || column.kind == kFieldQuantityUnit) &&
                          !IsNothing(cell.text);
            }
            if (counts) m_tables[object->id].push_back(row);
        }
    }
}

// Blank cells wait to be filled, but for money. A column that is blank in all stored rows is there only for
// who enters them.
bool Said::IsSame(const std::vector<Row>& stored, const Row& row, const Row& said) {
    // Decides for one cell that was entered. A column the stored row lacks, or the same text, is
    // fine. A blank description may have been filled in since, but a blank amount must still be
    // blank or zero.
    const auto isSaid = [&](int16_t column, const Cell& entered) {
        const auto same = row.find(column);
        if (same == row.end() || same->second.text == entered.text) return true;
        if (IsNothing(entered.text)) return !entered.isMoney || IsNothing(same->second.text);
        // Rows of one table share the same visible columns, so at() finds the column in each of
        // them.
        return std::ranges::all_of(stored, [&](const Row& any) { return any.at(column).text.empty(); });
    };
    return std::ranges::all_of(said, [&](const auto& cell) { return isSaid(cell.first, cell.second); });
}

// Answers nothing if the window had no counts or the document can't be read.
std::string Said::ContradictedByStock(uint32_t master) const {
    TransTag trans, *read = &trans;
    std::string otherwise;
    if (m_counted.empty() || !TransTag::ReadTrans(master, &read)) return otherwise;
    // Place 0 is the document itself, so its lines start at 1; the first place without one ends
    // the loop.
    for (int32_t place = 1; const TargType* line = trans.GetTarget(place); ++place) {
        const std::string item = line->GetItem().GetQualifiedName().c_str();
        // Several rows count different bins or numbers.
        if (m_counted.count(item) != 1 || IsZero(line->GetQuantity())) continue;
        const std::string counted = m_counted.find(item)->second,
                          there = Money2Str(QuantityOnHandFor(*line, line->GetDate())).c_str();
        // Joined, the two are nothing only if both are, so a blank count agrees with a stock of 0.
        if (!IsNothing(counted + there) && counted != there)
            otherwise += item + " was counted: " + counted + ", and there are " + there + "\n";
    }
    return otherwise;
}

std::string Said::TextOf(const Row& row) {
    std::string text;
    for (const auto& cell : row) text += " | " + cell.second.text;
    return text + "\n";
}

std::string Said::Contradicted(FormWinTag* opened) const {
    const Said now(opened);
    std::string otherwise;
    // The ids belong to a layout, so under another one they can't be compared.
    if (now.m_layout != m_layout) return otherwise;
    for (const auto& [id, said] : m_fields) {
        const auto field = now.m_fields.find(id);
        // What was blank at the save may have been filled since, and a field that isn't in sight
        // now can't be asked.
        if (!said.second.empty() && field != now.m_fields.end() &&
            !IsSameWorth(said.first, said.second, field->second.second))
            otherwise += (said.first.empty() ? std::to_string(id) : said.first) + ": " + said.second +
                         ", and then " + field->second.second + "\n";
    }
    for (const auto& [id, rows] : m_tables) {
        const auto table = now.m_tables.find(id);
        if (table == now.m_tables.end()) continue;  // behind another tab
        const std::vector<Row>& stored = table->second;
        std::string missing;
        for (const Row& said : rows) {
            const auto isThis = [&](const Row& row) { return IsSame(stored, row, said); };
            // Each row that was said needs a match somewhere among the stored ones, whatever their
            // order. Stored rows beyond those raise no complaint.
            if (std::ranges::none_of(stored, isThis)) missing += "row" + TextOf(said);
        }
        if (!missing.empty()) otherwise += missing + "and then\n";
        // The stored rows are listed only if one was missing, to be read beside it.
        for (const Row& row : stored) otherwise += missing.empty() ? "" : "row" + TextOf(row);
    }
    return otherwise;
}
