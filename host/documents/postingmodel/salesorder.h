#pragma once
// A sales order: what a customer wants and has not been billed for. It posts nothing. Invoices and purchase
// orders name the lines that they take over, and how far it has come follows from those links
// (host/books/postingkernel/orderprogress.h) and from what stands in its lines now.

#include <optional>

#include "host/books/postingkernel/orderprogress.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/nonpostingsales.h"

constexpr HRESULT kErrLineInvoiced = HRESULT(0x80041FA1), kErrOrderInvoiced = HRESULT(0x80041FA2);

class CSalesOrderItemTarget : public CNonPostingSalesItemTarget {
  public:
    using CNonPostingSalesItemTarget::CNonPostingSalesItemTarget;

    OrderProgress GetProgress() const;
    bool GetInvoiced() const;  // in full
    PROPERTY(bool, GetManuallyClosed, SetManuallyClosed, AdviseManuallyClosed, UnadviseManuallyClosed,
             ManuallyClosedBinder);
    HRESULT ValidateItem(const CItem& item) const override;

    // In the line's unit and with its sign; empty for a line without a quantity.
    BalType GetOpenQty() const;
    SHOWN_PROPERTY(BalType, GetInvoicedQty, AdviseInvoicedQty, UnadviseInvoicedQty, InvoicedQtyBinder);
    // What is open once a part of the order has gone out.
    SHOWN_PROPERTY(BalType, GetBackorderedQty, AdviseBackorderedQty, UnadviseBackorderedQty,
                   BackorderedQtyBinder);

    uint32_t GetItemPORecNum() const;  // the purchase order that was made for it; 0 none
    Util::TString GetItemPONumber() const;

  protected:
    void Stored(const char* getter) override;

  private:
    friend class CSalesOrder;
    mutable std::optional<OrderProgress> m_stored;
};

class CSalesOrder : public KindOf<CSalesOrder, CNonPostingSalesTransaction, TVIEW_SALESORDER> {
  public:
    explicit CSalesOrder(TEditTag* edit) : KindOf(edit) {}

    CSalesOrderItemTarget* GetOrderLine(int32_t row) const;  // null from the count on

    SHOWN_PROPERTY(OrderState, GetClosingState, AdviseInvoiced, UnadviseInvoiced, ClosingStateBinder);
    bool GetInvoiced() const { return GetClosingState() == OrderState::kInFull; }
    bool IsPartlyInvoiced() const;  // at least
    // Nothing more is expected of any line.
    PROPERTY(bool, GetClosed, SetClosed, AdviseClosed, UnadviseClosed, ClosedBinder);

    BalType GetPrepaymentsApplied() const { return GetAppliedPayments(); }
    BalType GetOpenBalance() const { return GetBalanceDue(); }

    HRESULT ValidateName(const CName& name) const override;
    CAccnt GetUsualAccount() const override;
    void LinksChanged() override;  // reads anew how far it has come

  protected:
    CTarget* NewTarget(TargType* line, LineGroup group) override;
    HRESULT ValidateItem(const CItem& item) const override;
    HRESULT MayDelete(const TargType& line) const override;

  private:
    friend class CSalesOrderItemTarget;
    void StateChanged();

    mutable std::optional<bool> m_isPartlyInvoiced;
};
