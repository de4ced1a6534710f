#pragma once
// The row buffers of the tables of a purchase. Each is bound to one line at a time and has a binder for
// each cell of it, made when the table first asks for that cell; a row without a line reads a dummy.

#include <array>
#include <memory>

#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/transactiontabledata.h"

class CPurchaseTableData : public CTransactionTableData {
  public:
    ~CPurchaseTableData() override;

    struct Column {
        int16_t id;
        FieldKind kind;
        FOBinderVoidStar* (*bind)(CPurchaseTableData& row);
    };
    virtual Column Describe(int16_t column) const = 0;
    static CellSlot SlotOf(int16_t column);

    CTarget& Line() const { return *m_line; }
    uint8_t GetBillable() const;
    HRESULT SetBillable(const uint8_t& on, CBFunctor0 except);  // asks first when it was billed already

  protected:
    explicit CPurchaseTableData(CTarget* dummy);  // takes it over
    void Bind(CTarget* line);                     // null: the dummy

  private:
    static constexpr size_t kColumnIds = 49;
    template <size_t column>
    static FOBinderVoidStar* CellOf(void* buffer);
    void DeleteCurrentBinders() override;

    CTarget* const m_dummy;
    CTarget* m_line;  // holds a reference
    std::array<FOBinderVoidStar*, kColumnIds> m_cells{};
};

class CPurchaseExpenseTableData : public CPurchaseTableData {
  public:
    CPurchaseExpenseTableData() : CPurchaseTableData(new CPurchaseAccntTarget(nullptr, nullptr)) {}
    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
    Column Describe(int16_t column) const override;
};

class CPurchaseItemTableData : public CPurchaseTableData {
  public:
    CPurchaseItemTableData() : CPurchaseTableData(new CPurchaseItemTarget(nullptr, nullptr)) {}
    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
    Column Describe(int16_t column) const override;
};

class CPurchaseMultiEntityTableData : public CPurchaseTableData {
  public:
    CPurchaseMultiEntityTableData() : CPurchaseTableData(new CPurchaseMETarget(nullptr, nullptr)) {}
    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
    Column Describe(int16_t column) const override;

    const CAccnt& GetAccount() const;
    HRESULT SetAccount(const CAccnt& account, CBFunctor0 except);  // refuses what no other company can take
    const Util::TString& GetEntity() const;
    HRESULT SetEntity(const Util::TString& text, CBFunctor0 except);  // the company brings its account

  private:
    CPurchaseMETarget& EntityLine() const { return static_cast<CPurchaseMETarget&>(Line()); }
};

class CPayrollLiabilityTableData : public CPurchaseTableData {
  public:
    CPayrollLiabilityTableData();
    void AllocateBinders(const CTransaction* check, int64_t row) override;
    Column Describe(int16_t column) const override;
};
