#pragma once
// The row buffer of a table whose rows are counted objects: a binder a column, and a reference to the row to
// which they are bound.

#include <array>

#include "host/documents/postingmodel/openbills.h"
#include "host/ground/base/fobinder.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/transactiontabledata.h"

template <class Row, size_t kColumns>
class RowBinders : public CTransactionTableData {
  public:
    using Binders = std::array<FOBinderVoidStar*, kColumns>;

    explicit RowBinders(Binders (*bindersOf)(Row* row)) : m_bindersOf(bindersOf) { Bind(nullptr); }
    ~RowBinders() override { RowBinders::DeleteCurrentBinders(); }

    void Bind(Row* row) {  // null: an empty row of its own
        if (!row) row = m_empty.get();
        if (row == m_row.get()) return;
        DeleteCurrentBinders();
        m_row = ReferenceTo(row);
        m_binders = m_bindersOf(row);
    }
    void DeleteCurrentBinders() override {
        for (FOBinderVoidStar*& binder : m_binders) delete std::exchange(binder, nullptr);
        m_row.reset();
    }

    // For TableSetOffsets, in the order of the binders.
    static std::vector<TableField> Columns(const std::array<FieldKind, kColumns>& kinds) {
        return [&]<size_t... column>(std::index_sequence<column...>) {
            return std::vector<TableField>{{kinds[column], &Cell<column>}...};
        }
        (std::make_index_sequence<kColumns>());
    }

  private:
    template <size_t column>
    static FOBinderVoidStar* Cell(void* buffer) {
        return static_cast<RowBinders*>(buffer)->m_binders[column];
    }

    Binders (*m_bindersOf)(Row* row);
    Binders m_binders{};
    RowReference<Row> m_empty{new Row}, m_row;
};
