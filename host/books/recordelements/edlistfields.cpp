/*
 * Gives each field of a record type its place in storage and builds rows to match. Fields enrol
 * themselves while their table is being constructed, so the order of declaration fixes both the
 * order of All() and the slots, and a row takes its sizes from the finished table.
 */
#include "host/books/recordelements/edlistfields.h"

#include <cstring>

EdListField::EdListField(EdListFields* table, const char* columnName, EdListValue valueKind,
                         int16_t listNumber, EdListFieldUse fieldUse)
    : column(columnName), kind(valueKind), list(listNumber), use(fieldUse) {
    // Texts and numbers are counted apart: name gets text slot 0, while parent, hidden and deleted
    // get number slots 0, 1 and 2.
    slot = kind == EdListValue::kText ? table->m_texts++ : table->m_numbers++;
    table->m_fields.push_back(this);
}

const EdListField* EdListFields::Find(const char* column) const {
    for (const EdListField* field : m_fields) {
        if (std::strcmp(field->column, column) == 0) return field;
    }
    return nullptr;
}

namespace {

bool IsFigure(EdListValue kind) {
    return kind == EdListValue::kMoney || kind == EdListValue::kQuantity || kind == EdListValue::kPercent;
}

uint8_t BalKind(EdListValue kind) {
    switch (kind) {
        case EdListValue::kQuantity:
            return kBalQuantity;
        case EdListValue::kPercent:
            return kBalPercent;
        default:
            return 0;
    }
}

}  // namespace

EdListRow::EdListRow(const EdListFields& fields) : texts(fields.TextCount()), numbers(fields.NumberCount()) {
    for (const EdListField* field : fields.All()) {
        // Zero is a real amount, so an amount that was never entered needs its own mark; the other
        // numbers start at 0.
        if (IsFigure(field->kind)) numbers[field->slot] = kNoFigure;
    }
}

BalType EdListRow::Balance(const EdListField& field) const {
    int64_t figure = Number(field);
    uint8_t kind = BalKind(field.kind);
    return figure == kNoFigure ? BalType(uint8_t(kind | kBalEmpty), 0) : BalType(kind, figure);
}
