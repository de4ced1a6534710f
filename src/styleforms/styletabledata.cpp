/*
 * Ties a row buffer of the table to one line of a transaction. AllocateBinders lets go of the
 * former line, holds the new one by a reference and has each column's bind function make a binder
 * to it; without a line the form's dummy line takes its place. SlotOf gives the table a function
 * for a column, which finds that column's cell in whatever buffer it is handed.
 */
#include "src/styleforms/styletabledata.h"

#include <utility>

#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "src/styleforms/cstyleform.h"

// Named with its class because a virtual call in a destructor doesn't reach a derived class
// anyway.
StyleTableData::~StyleTableData() {
    StyleTableData::DeleteCurrentBinders();
}

CItemTarget& StyleTableData::GetLine() const {
    return m_line ? *m_line : *m_form->GetDummyTarget();
}

void StyleTableData::Bind(LineColumnId column, FOBinderVoidStar* binder) {
    delete std::exchange(m_cells[column], binder);
}

void StyleTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    DeleteCurrentBinders();
    m_line = transaction ? transaction->GetItemTarget(int32_t(row)) : nullptr;
    // Balanced by the Release in DeleteCurrentBinders.
    if (m_line) m_line->AddRef();
    for (int16_t id = 0; id < kLineColumnIds; ++id) {
        const LineColumn* column = FindLineColumn(id);
        if (column && column->bind) m_cells[size_t(id)] = column->bind(GetLine());
    }
}

void StyleTableData::DeleteCurrentBinders() {
    // The binders go before the line is released, as they refer to it.
    for (FOBinderVoidStar*& cell : m_cells) delete std::exchange(cell, nullptr);
    if (CItemTarget* line = std::exchange(m_line, nullptr)) line->Release();
}

template <int16_t column>
auto StyleTableData::CellOf(void* buffer) {
    auto* row = static_cast<StyleTableData*>(static_cast<CTransactionTableData*>(buffer));
    if constexpr (column == kColOrderNumber) {
        return FieldEntry::Place(&row->m_link);
    } else {
        return row->m_cells[column];
    }
}

CellSlot StyleTableData::SlotOf(int16_t column) {
    // A slot is a plain function without room for a column number, so one is made for each number
    // at compile time. A number outside the range makes at() throw.
    static constexpr auto kSlots = []<int16_t... id>(std::integer_sequence<int16_t, id...>) {
        return std::array<CellSlot, kLineColumnIds>{&CellOf<id>...};
    }
    (std::make_integer_sequence<int16_t, kLineColumnIds>());
    return kSlots.at(size_t(column));
}
