#pragma once
// What the fields that have to do with sales tax offer.

#include "host/books/commonkit/filters.h"

class CName;

// --- Sales, where purchases are taxed too: no taxes and tax codes that are for purchases only ---

struct ExcludePurchaseTaxItemsCustomFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& item) const override;
};
struct TaxCodeForSalesCustomFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& code) const override;
};

// --- Purchases: none that are for sales only ---

struct ExcludeSalesTaxItemsCustomFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& item) const override;
};
struct TaxCodeForPurchasesCustomFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& code) const override;
};

// --- Paying sales tax ---

struct TaxAgencyCustomFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& name) const override;
};

constexpr int16_t kTaxItemFilter = 26;

// The single taxes that are owed to the agency; without one, all.
class TaxItemsByAgencyCustomFilter : public CFilter {
  public:
    explicit TaxItemsByAgencyCustomFilter(const CName& agency);
    bool ElementIn(const CAbstractEdListElement& item) const override;
    int16_t GetKind() const override { return kTaxItemFilter; }

  private:
    int32_t m_agency;
};

struct ExcludeForeignAccounts : CFilter {
    static constexpr int32_t kWarning = 2029;
    bool ElementIn(const CAbstractEdListElement& account) const override;
    int32_t GetRefusal() const override { return kWarning; }
};
