#pragma once
// The second pane of the batch invoicing wizard: the invoice form without its header, on an invoice that is
// never saved. Those of the batch are copies of it.

#include "src/framework/formsubscribers.h"
#include "src/sales/invoice.h"

class CBatchInvoiceUI : public CInvoiceUI {
  public:
    explicit CBatchInvoiceUI(CInvoice* pattern);

    std::vector<FieldEntry> Fields();
    void OnPaneEntered();
    void OnDataChanged(int16_t objId) override;
    int32_t CountItemLines() const;
    bool DoesWithoutNumbers() const;  // its user hears of an item that has to have them

    bool OnIsEditable(uint8_t*) override { return true; }  // a closed period is asked about at the end
    bool ShouldShowTax() override { return false; }        // each customer has his own
    bool ShouldShowTaxColumnTable() override { return CInvoiceUI::ShouldShowTax(); }
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;

  private:
    void ShowTemplate(FormEventType event);

    bool m_isLaidOut = false;
    CTransactionFormNewDay m_newDaySubscriber{this};  // it has no window of its own that would tell it
};
