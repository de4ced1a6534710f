#pragma once
// The invoice window.

#include "host/postingmodel/invoice.h"
#include "src/edit/tedit.h"
#include "src/sales/invoicetable.h"
#include "src/sales/salestabrix.h"

HWND EditInvoice(TEditTag* edit, uint32_t recNum);  // null: no window, and the record is gone

class CInvoiceUI : public CSalesTxnUI {
  public:
    explicit CInvoiceUI(CInvoice* invoice) : CSalesTxnUI(invoice) {}

    int32_t GetRectResID(bool) override { return 600; }
    bool InvertAmountAndQuantity() override { return true; }
    int16_t GetStyleID() override { return 696; }
    int16_t GetSerialOrLotColumnObjID() override { return 45; }
    int16_t GetShipToComboBoxId() override { return 706; }
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;

    // --- Its line table (invoicetable.cpp) ---
    Procedures GetProcedures() const override;
    StyleTableData* AllocTableBuffer() override;
    CItemTarget* AllocDummyTarget(TargType* line) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t unused) override;
    void OnEnterTableField(TevraTableTag* table, int64_t row, int16_t column) override;
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;
    bool ShouldShowTax() override;

    virtual void OnOnlinePay() {}  // the user chooses how the customer may pay online
    void ShowSeeHistoryLink() {}

  private:
    bool m_isWarnedOfZeroAmount = false;  // of stock that is given away
};
