#pragma once
// Sales that post nothing yet: estimates and sales orders. Their lines also know what they would have come to
// without markup.

#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salestransaction.h"

struct OfferedLine;

class CNonPostingSalesTransaction : public CSalesTransaction {
  public:
    virtual bool GetShowsCost() const { return false; }  // its subtotals sum up costs in place of prices

    // Appends its lines with what is left of them, for links of that type. What `taker` has of them is left
    // too.
    HRESULT OfferLines(std::vector<OfferedLine>& offered, LinkTypeType type, uint32_t taker,
                       LockReturnInfoType* info) const;

  protected:
    using CSalesTransaction::CSalesTransaction;
};

class CNonPostingSalesItemTarget : public CSalesItemTarget {
  public:
    using CSalesItemTarget::CSalesItemTarget;

    void SetNomTotal(const BalType& total, CBFunctor0 = CBFunctor0());
    void SetGrossNomTotal(const BalType& total) { m_grossNominalTotal = total; }

  private:
    BalType m_grossNominalTotal;
};
