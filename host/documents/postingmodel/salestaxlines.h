#pragma once
// The sales tax of a transaction: lines of their own behind all others, which follow the tax item and what is
// taxable. Windows show it by the properties of the transaction (transactionlines.h); this is for whoever
// puts another tax there.
//
//   SalesTaxLines(invoice).Renew();

#include "host/documents/postingmodel/transactionlines.h"

class SalesTaxLines {
  public:
    explicit SalesTaxLines(TransactionLines& lines) : m_lines(lines) {}

    // --- Which one ---
    void Put(const CItem& item);  // in place of the lines that are there; their amounts are still to come
    void TakeUp();                // that of the customer, or the company's
    void Renew();                 // as it is charged today: that of the name, unless somebody chose another
    void TakeBack(const TransactionLines& charged);  // at its rates, whatever they are by now
    // When sales tax was switched on: a new sale without tax gets that of its customer, or the company's.
    bool CanTakeUpLate() const;
    void TakeUpLate();

    // --- How much ---
    void Recompute(const BalType& taxable);
    // Typed in place of the computed tax.
    HRESULT PutAmount(const char* getter, int32_t i, const BalType& tax, CBFunctor0 except);

  private:
    void AddLine(const CItem& tax);
    void TakeOutIncluded();
    TransTag& Trans() const { return m_lines.Trans(); }

    TransactionLines& m_lines;
};
