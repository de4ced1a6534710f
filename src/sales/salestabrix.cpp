#include "src/sales/salestabrix.h"

#include "host/screenengine/linetable.h"

CFormStyle* CSalesTxnUI::GetFormStyle() {
    return Sale().GetFormStyle();
}
void CSalesTxnUI::SetCustomStyle(const CCustomStyle& style) {
    Sale().SetCustomStyle(style);
    UpdateDisplay(true);
}
const CCustomStyle& CSalesTxnUI::GetCustomStyle() {
    return Sale().GetCustomStyle();
}

int32_t CSalesTxnUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    CSalesTransaction& sale = Sale();
    return TableInitFooter(table, nullptr, footer,
                           {{kFieldMessage, 2, sale.CustomerMsgBinder()},
                            {kFieldTextShown, 2, sale.CustomerMsgBinder()},
                            {kFieldElement, 2, sale.TxnSalesTaxItemBinder()},
                            {kFieldAmountShown, 3, sale.TxnSalesTaxTotalBinder()},
                            {kFieldAmountShown, 0, nullptr},  // tax 1, shown and to type
                            {kFieldAmount, 0, nullptr},
                            {kFieldAmountShown, 0, nullptr},  // tax 2
                            {kFieldAmount, 0, nullptr},
                            {kFieldAmountShown, 2, sale.AmountBinder()},
                            {kFieldAmountShown, 0, nullptr},  // in home currency
                            {kFieldNumber, 0, nullptr},       // exchange rate
                            {kFieldAmountShown, 0, nullptr},  // payments
                            {kFieldAmountShown, 2, sale.AmountBinder()},
                            {kFieldAmountShown, 0, nullptr}});
}
