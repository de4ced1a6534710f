#pragma once
// The invoice window.

#include "host/postingmodel/invoice.h"
#include "src/edit/tedit.h"
#include "src/sales/salestabrix.h"
#include "src/styleforms/styletabledata.h"

HWND EditInvoice(TEditTag* edit, uint32_t recNum);  // null: no window, and the record is gone

class InvoiceTableData : public StyleTableData {
  public:
    using StyleTableData::StyleTableData;
    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
};

class CInvoiceUI : public CSalesTxnUI {
  public:
    explicit CInvoiceUI(CInvoice* invoice) : CSalesTxnUI(invoice) {}

    int32_t GetRectResID(bool) override { return 600; }
    bool InvertAmountAndQuantity() override { return true; }
    StyleTableData* AllocTableBuffer() override { return new InvoiceTableData(this); }
    CItemTarget* AllocDummyTarget(TargType* line) override { return new CInvoiceItemTarget(nullptr, line); }
    int16_t GetStyleID() override { return 696; }
    int16_t GetSerialOrLotColumnObjID() override { return 45; }
    int16_t GetShipToComboBoxId() override { return 706; }
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;

    virtual void OnOnlinePay() {}  // the user chooses how the customer may pay online
    void ShowSeeHistoryLink() {}
};
