#pragma once
// Inventory sites. A site with a parent is a bin.

#include "host/books/recordelements/edlistelement.h"

class CSite : public CAbstractEdListElement {
  public:
    CSite() : CSite(0) {}
    explicit CSite(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    bool GetIsSubSite() const { return HasAParent(); }
    CSite GetParent() const { return CSite(GetParentRecNum()); }

    // The bin that takes what has no bin of its own at the site; not valid: the site has none.
    static CSite FindSpecialRSBForSite(const CSite& site);
    HRESULT SetIsDefaultBin(bool isIt);

    // Goods go from the vendor straight to the customer: nothing of them ever lies there.
    bool GetIsDropShip() const;
};
bool IsSiteDropShipSite(int32_t site);
