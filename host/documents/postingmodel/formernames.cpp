#include "host/documents/postingmodel/formernames.h"

#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/transaction.h"

void FormerNames::Keep(const CTransaction& transaction) {
    const CCurrencyHelper& currency = *transaction.GetCurrencyHelper();
    Header& header = m_headers[transaction.GetName().GetRecNum()];
    header = {transaction.GetAddress(),         transaction.GetShipTo(),
              transaction.GetShipToAddressId(), currency.GetCurrency().GetRecNum(),
              transaction.GetTerms(),           transaction.GetDate(),
              transaction.GetDueDate(),         transaction.GetSalesRep(),
              transaction.GetClass(),           transaction.GetSalesTaxCode(),
              transaction.GetTxnSalesTaxItem(), {},
              currency.GetExchangeRate(),       currency.IsRateTyped()};
    for (int32_t i = 0; i < kCustomNameFields; ++i)
        header.customTexts[size_t(i)] = transaction.GetNameCustFldDataAt(i);
}

bool FormerNames::BringBack(CTransaction& transaction) const {
    const auto former = m_headers.find(transaction.GetName().GetRecNum());
    if (former == m_headers.end()) return false;
    const Header header = former->second;
    transaction.SetAddress(header.address);
    transaction.SetShipTo(header.shipTo);
    transaction.SetShipToAddressId(header.shipToId);
    transaction.SetTerms(header.terms);
    if (header.date == transaction.GetDate()) transaction.SetDueDate(header.dueDate);
    transaction.SetSalesRep(header.rep);
    transaction.SetClass(header.ofClass);
    transaction.SetSalesTaxCode(header.taxCode);
    if (!(header.tax == transaction.GetTxnSalesTaxItem())) transaction.SetTxnSalesTaxItem(header.tax);
    for (int32_t i = 0; i < kCustomNameFields; ++i)
        transaction.SetNameCustFldDataAt(i, header.customTexts[size_t(i)].c_str());
    CCurrencyHelper& currency = *transaction.GetCurrencyHelper();
    const bool isSameRate = header.rate == currency.GetExchangeRate() || header.date != transaction.GetDate();
    if (header.currency != currency.GetCurrency().GetRecNum() || isSameRate) return true;
    currency.SetExchangeRate(header.rate);
    if (header.isRateTyped) currency.Update();
    return true;
}
