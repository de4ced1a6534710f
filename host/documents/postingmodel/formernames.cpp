/*
 * Keeps the header fields of a transaction under the number of its name and puts them back when
 * that name returns. Keep stores all values along with the set of choices; BringBack consults that
 * set, so that most fields return only if they were chosen. Both read the name from the
 * transaction: Keep has to run before the name changes, BringBack after.
 */
#include "host/documents/postingmodel/formernames.h"

#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/transaction.h"

void FormerNames::Keep(const CTransaction& transaction, const Choices& chosen) {
    const CCurrencyHelper& currency = *transaction.GetCurrencyHelper();
    Header& header = m_headers[transaction.GetName().GetRecNum()];
    // The values follow the order of the fields in Header. Address and ship-to text have the same
    // type, so swapping them would still compile. The empty braces stand for the custom texts,
    // which the loop fills.
    header = {chosen,
              transaction.GetAddress(),
              transaction.GetShipTo(),
              transaction.GetShipToAddressId(),
              currency.GetCurrency().GetRecNum(),
              transaction.GetTerms(),
              transaction.GetDueDate(),
              transaction.GetSalesRep(),
              transaction.GetClass(),
              transaction.GetSalesTaxCode(),
              transaction.GetTxnSalesTaxItem(),
              {},
              currency.GetExchangeRate(),
              currency.IsRateTyped()};
    for (int32_t i = 0; i < kCustomNameFields; ++i)
        header.customTexts[size_t(i)] = transaction.GetNameCustFldDataAt(i);
}

bool FormerNames::BringBack(CTransaction& transaction) const {
    const auto former = m_headers.find(transaction.GetName().GetRecNum());
    if (former == m_headers.end()) return false;
    // A copy, which stays whole even if a setter below leads to a change of m_headers.
    const Header header = former->second;
    const Choices& chosen = header.chosen;
    if (chosen.Has("GetAddress")) transaction.SetAddress(header.address);
    if (chosen.Has("GetShipTo")) transaction.SetShipTo(header.shipTo);
    // This returns whether or not the ship-to address was chosen.
    transaction.SetShipToAddressId(header.shipToId);
    if (chosen.Has("GetTerms")) transaction.SetTerms(header.terms);
    if (chosen.Has("GetDueDate")) transaction.SetDueDate(header.dueDate);
    if (chosen.Has("GetSalesRep")) transaction.SetSalesRep(header.rep);
    if (chosen.Has("GetClass")) transaction.SetClass(header.ofClass);
    if (chosen.Has("GetSalesTaxCode")) transaction.SetSalesTaxCode(header.taxCode);
    if (chosen.Has("GetTxnSalesTaxItem")) transaction.SetTxnSalesTaxItem(header.tax);
    for (int32_t i = 0; i < kCustomNameFields && chosen.Has("GetNameCustFldDataAt"); ++i)
        transaction.SetNameCustFldDataAt(i, header.customTexts[size_t(i)].c_str());
    CCurrencyHelper& currency = *transaction.GetCurrencyHelper();
    // A rate belongs to its currency: one kept for euros isn't put on a name that now has dollars.
    // The result is still true, because the name was found.
    if (!chosen.Has("GetExchangeRate") || header.currency != currency.GetCurrency().GetRecNum()) return true;
    currency.SetExchangeRate(header.rate);
    if (header.isRateTyped) currency.Update();
    return true;
}
