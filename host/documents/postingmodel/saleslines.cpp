#include "host/documents/postingmodel/saleslines.h"

#include <algorithm>

#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/salestransaction.h"

// The item's own price is in the home currency, that of a level in the currency of the sale.
BalType CSalesItemTarget::GetProperItemUnitPrice() const {
    BalType price = GetItem().GetSalesPrice();
    if (!m_transaction) return price;
    const CCurrencyHelper& currency = *m_transaction->GetCurrencyHelper();
    price = currency.PriceFromHome(price);
    const CPriceLevel level = m_transaction->GetName().GetPriceLevel();
    if (PrefGetPrefHandle()->GetPriceLevelActive() && level.IsUsableIn(currency.GetCurrency()))
        level.CalcPriceLevel(GetItem(), price);
    return price;
}

void CSalesItemTarget::SetWarnedQtyLT0(bool warned) {
    if (m_line) m_line->SetWarnedQtyLT0(warned);
}

BalType CSalesItemTarget::GetQtyOnHand() const {
    const CItem& item = GetItem();
    if (!m_transaction || !item.IsInventoryOrAssembly()) return refBalEmptyQty();
    const DateType32& date = m_transaction->GetDate();
    const BalType quantity = GetSite().IsValid() ? QuantityAt(item.GetRecNum(), GetSite().GetRecNum(),
                                                              GetRSBSite().GetRecNum(), date)
                                                 : StockOn(item.GetRecNum(), date).quantity;
    return ConvertQtyFromBaseUnitToRelatedUnit(quantity, GetUnit());
}

// Orders and builds take nothing away from it yet.
BalType CSalesItemTarget::GetQtyAvailable() const {
    return GetQtyOnHand();
}

void CSalesItemTarget::Stored(const char* getter) {
    CItemTarget::Stored(getter);
    auto* sale = static_cast<CSalesTransaction*>(m_transaction);
    if (getter == std::string_view("GetItem")) {
        SetSalesTaxCode(sale->GetTaxCodeFor(GetItem()));
        if (GetClass().IsNotValid()) SetClass(sale->GetDefaultClass());
    }
    constexpr std::string_view kTakesStock[] = {"GetItem", "GetUOMQuantity", "GetUnitString", "GetSite",
                                                "GetRSBSite"};
    if (std::ranges::find(kTakesStock, getter) == std::end(kTakesStock)) return;
    Tell("GetQtyOnHand");
    Tell("GetQtyAvailable");
    sale->CheckLineQuantity(this);
}

FOBinderVoidStar* CInvoiceItemTarget::NoFigureBinder() {
    return MakeBinder<BalType>(this, &CInvoiceItemTarget::NoFigure);
}
FOBinderVoidStar* CInvoiceItemTarget::SODateBinder() {
    return MakeBinder<DateType32>(this, &CInvoiceItemTarget::NoDate);
}
FOBinderVoidStar* CInvoiceItemTarget::LinkedTxDocBinder() {
    return MakeBinder<char[21]>(this, &CInvoiceItemTarget::NoText);
}
void CInvoiceItemTarget::SetItemFromSalesOrder(bool isFromOrder) {
    if (isFromOrder || !GetItemFromSalesOrder()) return;
    m_line->SetLinkType(kNoLink);
    m_line->SetLinkedLine(0);
}
