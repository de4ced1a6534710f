#pragma once
// The row buffer of a template form's line table: for each column a binder to what the row's line has there.
// A form derives its own and replaces the binders that its kind of line has besides; what nobody binds shows
// nothing and takes nothing.

#include <array>
#include <memory>

#include "host/documents/templatedesigns/linecolumns.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/transactiontabledata.h"

class CItemTarget;
class CStyleUI;

constexpr int16_t kNoColumn = -1;  // in place of its number: this kind of form hasn't got it

// What a link cell shows and runs.
struct RowLinkBlock {
    Util::TString text, type, command, spare[3];
    int32_t numbers[3] = {-1, -1, -1};
};

class StyleTableData : public CTransactionTableData {
  public:
    explicit StyleTableData(CStyleUI* form) : m_form(form) {}
    ~StyleTableData() override;

    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
    void DeleteCurrentBinders() override;

    static CellSlot SlotOf(int16_t column);

    bool isChanged = false;  // a cell of the row changed since it was bound

  protected:
    // The row's line, else the form's dummy line.
    CItemTarget& GetLine() const;
    bool HasLine() const { return m_line != nullptr; }
    void Bind(LineColumnId column, FOBinderVoidStar* binder);  // takes it over, in place of the present one

    RowLinkBlock m_link;

  private:
    template <int16_t column>
    static auto CellOf(void* buffer);

    CStyleUI* m_form;
    CItemTarget* m_line = nullptr;  // null: a blank row
    std::array<FOBinderVoidStar*, kLineColumnIds> m_cells{};
};
