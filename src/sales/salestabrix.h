#pragma once
// What the windows of sales have beyond other template forms: the customer drives prices, currency and tax.

#include "host/postingmodel/salestransaction.h"
#include "src/styleforms/cstyleform.h"

class CSalesTxnUI : public CStyleUI {
  public:
    explicit CSalesTxnUI(CSalesTransaction* transaction) : CStyleUI(transaction) {}

    CSalesTransaction& Sale() const { return static_cast<CSalesTransaction&>(*GetTransaction()); }
    CFormStyle* GetFormStyle() override;
    void SetCustomStyle(const CCustomStyle& style) override;
    const CCustomStyle& GetCustomStyle() override;
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;
};
