#pragma once
// Lines of sales.

#include "host/postingmodel/itemtarget.h"

class CSalesItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    // The item's price for this line: for one base unit, in the home currency.
    BalType GetProperItemUnitPrice() const;
    // The user knows that the stock does not suffice.
    bool GetWarnedQtyLT0() const { return m_isWarnedOfStock; }
    void SetWarnedQtyLT0(bool warned) { m_isWarnedOfStock = warned; }

  private:
    bool m_isWarnedOfStock = false;
};

// A line of an invoice; it may come from an estimate or a sales order, which it then names.
class CInvoiceItemTarget : public CSalesItemTarget {
  public:
    using CSalesItemTarget::CSalesItemTarget;
};
