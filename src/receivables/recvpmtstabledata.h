#pragma once
// The row buffer of the table of open charges in Receive Payments. Its binders stay, and read and write the
// row that it is bound to; that row lives on while it is, also when it leaves its list.

#include "host/documents/postingmodel/invoicetxlist.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/transactiontabledata.h"

class CReceivePaymentsTableData : public CTransactionTableData {
  public:
    explicit CReceivePaymentsTableData(CInvoiceTxList& list);
    void AllocateBinders(const CTransaction*, int64_t row) override;

    enum Column : int16_t {
        kPaid,
        kDate,
        kJob,
        kNumber,
        kOriginal,
        kDiscountDate,
        kDue,
        kDiscount,
        kCredits,
        kPayment,
        kType,
        kMemo,
        kColumns
    };
    static std::vector<TableField> Describe(const std::vector<Column>& columns);  // for TableSetOffsets
    static CInvoiceTxList::Order OrderBy(Column column, bool isAscending);

  private:
    template <Column column>
    static FOBinderVoidStar* SlotOf(void* buffer) {
        return static_cast<CReceivePaymentsTableData*>(buffer)->m_slots[column];
    }
    template <auto member>
    auto Get() const {
        return std::invoke(member, *m_row);
    }
    template <class T, auto member>
    FOBinderVoidStar* Shown() {
        return MakeBinder<T>(this, &CReceivePaymentsTableData::Get<member>);
    }
    HRESULT SetSelected(const uint8_t& selected, CBFunctor0) { return m_row->SetSelected(selected); }
    HRESULT ValidateSelected(const uint8_t& selected) const { return m_row->ValidateSelected(selected); }
    HRESULT SetPayment(const BalType& amount, CBFunctor0) { return m_row->SetPayment(amount); }
    HRESULT ValidatePayment(const BalType& amount) const { return m_row->ValidatePayment(amount); }

    CInvoiceTxList& m_list;
    std::shared_ptr<CInvoiceTxItem> m_row = std::make_shared<CInvoiceTxItem>();
    FOBinderVoidStar* m_slots[kColumns];
    std::vector<std::unique_ptr<FOBinderVoidStar>> m_binders;
};
