#pragma once
// What a form says of the columns of its line table, and of the fields below: the kind of each, and where its
// value is.

#include <vector>

#include "host/screen/screenengine/fieldentry.h"

// What a column has in a row buffer: values, which are changed there and copied back when the row is left, or
// binders.
//
//   TableSetOffsets(table, {{kFieldDate, &CellAt<&Row::date>}, {kFieldComboText, &CellAt<&Row::unit>,
//   units}});
class CellSlot {
  public:
    using ValueOf = FieldEntry::Place (*)(void* rowBuffer);
    using BinderOf = FOBinderVoidStar* (*)(void* rowBuffer);
    CellSlot() = default;
    constexpr CellSlot(ValueOf valueOf) : m_valueOf(valueOf) {}
    constexpr CellSlot(BinderOf binderOf) : m_binderOf(binderOf) {}

    bool HoldsValue() const { return m_valueOf != nullptr; }
    FieldEntry::Place In(void* rowBuffer) const {
        if (!rowBuffer) return nullptr;
        if (m_valueOf) return m_valueOf(rowBuffer);
        return m_binderOf ? FieldEntry::Place(m_binderOf(rowBuffer)) : nullptr;
    }

  private:
    ValueOf m_valueOf = nullptr;
    BinderOf m_binderOf = nullptr;
};

template <class Row, class Value>
auto CellIn(void* rowBuffer, Value Row::*member) {
    Value& cell = static_cast<Row*>(rowBuffer)->*member;
    if constexpr (std::is_convertible_v<Value, FOBinderVoidStar*>) {
        return static_cast<FOBinderVoidStar*>(cell);
    } else {
        return FieldEntry::Place(&cell);
    }
}
template <auto Member>
auto CellAt(void* rowBuffer) {
    return CellIn(rowBuffer, Member);
}

struct TableField {
    int16_t kind;
    CellSlot slot;
    FieldEntry::Extra extra;
    TableField(int16_t fieldKind, CellSlot cellSlot, FieldEntry::Extra kindExtra = {})
        : kind(fieldKind), slot(cellSlot), extra(kindExtra) {}
};

int16_t TableSetOffsets(TevraTableTag* table, const std::vector<TableField>& columns);  // 0 accepted
int16_t TableInitFooter(TevraTableTag* table, void* data, int16_t resource,
                        const std::vector<FieldEntry>& fields);
