#pragma once
// Lines of sales.

#include <utility>

#include "host/books/catalogmodel/pricerule.h"
#include "host/documents/postingmodel/itemtarget.h"

class CPriceLevel;
struct OrderProgress;

class CSalesItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    // What the customer pays for one unit of the line, in the transaction's currency; empty: no price.
    BalType GetProperItemUnitPrice() const;
    // `price` comes as the item's own and leaves as the level's. False: the level has none, and `price`
    // stays.
    bool TakePriceOfLevel(const CPriceLevel& level, BalType& price) const;
    // The user knows that the stock does not suffice.
    bool GetWarnedQtyLT0() const;
    void SetWarnedQtyLT0(bool warned);

    // --- Price rules: those that fitted are kept with the line ---
    PriceRules GetPriceRules() const;
    void SetPriceRules(const PriceRules& rules);
    void FindPriceRules();  // for its item, customer and date; of the same rules the choice stays
    // Those that it found exclude each other, and it has the full price until one is chosen. Told once.
    bool TakeRuleConflict() { return std::exchange(m_isConflictUntold, false); }
    bool MayChoosePriceRules() const { return !GetRecNum() || m_isPricedAnew; }
    BalType GetPriceByRules(const PriceRules& rules) const;  // as GetProperItemUnitPrice
    void ReApplyPriceRulesToTarget();                        // in place of a price that was typed

    // --- A line that comes from another transaction ---
    void TakeOver(const TargType& line);  // all of it, with its link
    void LinkLike(const TargType& line);
    void PassOn(const TargType& cost);  // which counts as billed as long as this line is stored
    void SetAtCost(bool isAtCost);      // no markup was put on it
    // With its neighbours of the same mark, as one line.
    bool IsPrintedTogether() const;
    void SetPrintedTogether(bool together);

    // What there is of the item at the line's place on the date of the transaction, in the line's unit; empty
    // for items that are not kept in stock.
    SHOWN_PROPERTY(BalType, GetQtyOnHand, AdviseQtyOnHand, UnadviseQtyOnHand, QtyOnHandBinder);
    SHOWN_PROPERTY(BalType, GetQtyAvailable, AdviseQtyAvailable, UnadviseQtyAvailable, QtyAvailableBinder);

  protected:
    void Stored(const char* getter) override;
    BalType GetProposedPrice() const override { return GetProperItemUnitPrice(); }

  private:
    bool m_isPricedAnew = false, m_isConflictUntold = false;
};

bool IsMarkupOnCosts(const CItemTarget& line);  // that stand above it

// A line of an invoice. It may come from an estimate, which can be billed step by step, or from a sales
// order. The product has no estimates, so what the line would tell of them is empty.
class CInvoiceItemTarget : public CSalesItemTarget {
  public:
    using CSalesItemTarget::CSalesItemTarget;

    bool GetItemFromEst() const;
    bool EstOutOfDate() const { return false; }
    bool GetItemFromSalesOrder() const;
    uint32_t GetLinkedTargRecNum() const;  // 0 none
    Util::TString GetLinkedTxDoc() const;  // the number of that order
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

    // --- The line of the sales order, in the unit of this one and with its sign ---
    SHOWN_PROPERTY(BalType, GetSalesOrderQuantity, AdviseSalesOrderQuantity, UnadviseSalesOrderQuantity,
                   SalesOrderQuantityBinder);
    SHOWN_PROPERTY(BalType, GetPrevInvoicedQuantity, AdvisePrevInvoicedQuantity, UnadvisePrevInvoicedQuantity,
                   PrevInvoicedQuantityBinder);  // by earlier invoices
    SHOWN_PROPERTY(BalType, GetBackorderedQty, AdviseBackorderedQty, UnadviseBackorderedQty,
                   BackorderedQtyBinder);

  protected:
    void Stored(const char* getter) override;

  private:
    FOBinderVoidStar* NoFigureBinder();
    BalType NoFigure() const { return refBalEmptyQty(); }
    OrderProgress GetOrderProgress() const;

    bool m_isWarnedOfEstimate = false;
};
