#pragma once
// The line table of the invoice window: its rows show besides what a line took from an estimate or a sales
// order, with a link to that order. What CInvoiceUI does when a row is entered, changed or left stands here
// too.

#include "src/sales/salestable.h"

class InvoiceTableData : public SalesTableData {
  public:
    using SalesTableData::SalesTableData;
    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
    // Of the sales order that the row's line came from; without one its texts are empty.
    virtual const RowLinkBlock& GetRowLinkBlock();
    void ShowRowLink() { m_link = GetRowLinkBlock(); }

  private:
    RowLinkBlock m_orderLink;
};
