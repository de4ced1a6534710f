#pragma once
// The row buffer of a template form's line table: for each column a binder to what the row's line has there.
// A form derives its own and replaces the binders that its kind of line has besides; what nobody binds shows
// nothing and takes nothing.

#include <array>
#include <memory>

#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/screenengine/fieldentry.h"
#include "src/framework/transactiontabledata.h"

class CStyleUI;

// The columns, in the order in which they are described to the table; each has its number in the template
// (res/columns/641-lines-of-forms.info). A window with columns of its own has those that its resource names.
enum StyleColumn : int32_t {
    kColServiceDate,
    kColItem,
    kColDescription,
    kColNumbers,  // serial or lot numbers
    kColExpirationDate,
    kColFirstCustomField,
    kColClass = kColFirstCustomField + 15,
    kColOther2,
    kColQuantity,
    kColValueK,
    kColCostPrice,
    kColOther3,
    kColValueA,
    kColFixedText,
    kColBasePrice,
    kColUnitPrice,
    kColAmount,
    kColFlag,
    kColValueB,
    kColMoneyA,
    kColValueC,
    kColValueD,
    kColValueE,
    kColValueF,
    kColValueG,
    kColValueH,
    kColMoneyB,
    kColMoneyC,
    kColName,
    kColSalesTaxCode,
    kColValueI,
    kColValueJ,
    kColLink,
    kColManPartNum,
    kColText,
    kColVendor,
    kColUnit,
    kColSite,
    kColBin,
    kStyleColumns,
};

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

    // Of one column, for the table.
    template <int32_t column>
    static auto CellOf(void* buffer) {
        auto* row = static_cast<StyleTableData*>(static_cast<CTransactionTableData*>(buffer));
        if constexpr (column == kColLink) {
            return FieldEntry::Place(&row->m_link);
        } else {
            return row->m_cells[column];
        }
    }

    bool isChanged = false;  // a cell of the row changed since it was bound

  protected:
    // The row's line, else the form's dummy line.
    CItemTarget& GetLine() const;
    bool HasLine() const { return m_line != nullptr; }
    void Bind(StyleColumn column, FOBinderVoidStar* binder);  // takes it over, in place of the present one

    RowLinkBlock m_link;

  private:
    CStyleUI* m_form;
    CItemTarget* m_line = nullptr;  // null: a blank row
    std::array<FOBinderVoidStar*, kStyleColumns> m_cells{};
};
