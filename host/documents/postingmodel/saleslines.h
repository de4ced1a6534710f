#pragma once
// Lines of sales.

#include "host/documents/postingmodel/itemtarget.h"

class CSalesItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    // What the customer pays for one base unit of the item, in the transaction's currency; empty: no price.
    BalType GetProperItemUnitPrice() const;
    // The user knows that the stock does not suffice.
    bool GetWarnedQtyLT0() const { return Line().GetWarnedQtyLT0(); }
    void SetWarnedQtyLT0(bool warned);
    int32_t GetPriceRuleNoteId() const { return 0; }  // below 1: no rule made the price

    // What there is of the item at the line's place on the date of the transaction, in the line's unit; empty
    // for items that are not kept in stock.
    SHOWN_PROPERTY(BalType, GetQtyOnHand, AdviseQtyOnHand, UnadviseQtyOnHand, QtyOnHandBinder);
    SHOWN_PROPERTY(BalType, GetQtyAvailable, AdviseQtyAvailable, UnadviseQtyAvailable, QtyAvailableBinder);

  protected:
    void Stored(const char* getter) override;
    BalType GetProposedPrice() const override { return GetProperItemUnitPrice(); }
};

// A line of an invoice. It may come from an estimate, which can be billed step by step, or from a sales
// order. Neither can be entered yet, so what the line would tell of them is empty.
class CInvoiceItemTarget : public CSalesItemTarget {
  public:
    using CSalesItemTarget::CSalesItemTarget;

    bool GetItemFromEst() const { return Line().GetLinkType() == kLinkEstimateInvoice; }
    bool EstOutOfDate() const { return false; }
    bool GetItemFromSalesOrder() const { return Line().GetLinkType() == kLinkOrderInvoice; }
    void SetItemFromSalesOrder(bool isFromOrder);                            // false: the line leaves it
    uint32_t GetLinkedTargRecNum() const { return Line().GetLinkedLine(); }  // 0 none
    void GetLinkedTxDoc(char (&out)[21]) const { *out = 0; }
    BalType GetEstAmount() const { return refBalEmptyDollar(); }
    BalType GetPrevBilledAmount() const { return refBalEmptyDollar(); }
    bool GetWarnedQtyAmtGTEst() const { return m_isWarnedOfEstimate; }  // it bills more than was estimated
    void SetWarnedQtyAmtGTEst(bool warned) { m_isWarnedOfEstimate = warned; }

    // --- Billed now, before and in all, in percent of the estimate ---
    FOBinderVoidStar* CurPercentBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* PrevPercentBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* TotalPercentBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* EstQuantityBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* EstRateBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* EstAmountBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* PrevBilledQuantityBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* PrevBilledRateBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* PrevBilledAmountBinder() { return NoFigureBinder(); }

    // --- The sales order ---
    FOBinderVoidStar* SalesOrderQuantityBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* PrevInvoicedQuantityBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* BackorderedQtyBinder() { return NoFigureBinder(); }
    FOBinderVoidStar* SODateBinder();
    FOBinderVoidStar* LinkedTxDocBinder();

  private:
    FOBinderVoidStar* NoFigureBinder();
    BalType NoFigure() const { return refBalEmptyQty(); }
    DateType32 NoDate() const { return {}; }
    const char* NoText() const { return ""; }

    bool m_isWarnedOfEstimate = false;
};
