#include "host/books/catalogmodel/site.h"

#include "host/books/catalogmodel/lists.h"

namespace {

struct SiteFields : EdListFields {
    Flag isDropShip{this, "drop_ship"};
    Flag isDefaultBin{this, "default_bin"};
};
const SiteFields kFields;

EdListTag g_list({
    .number = kSiteList,
    .table = "site",
    .title = "Inventory Sites",
    .single = "site",
    .fields = kFields,
    .make = &MakeEdListElement<CSite>,
});

}  // namespace

EdListTag* GetSiteListPtr() {
    return &g_list;
}

CSite::CSite(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

CSite CSite::FindSpecialRSBForSite(const CSite& site) {
    for (int32_t recNum : g_list.WithDescendants(site.GetRecNum())) {
        const CSite bin(recNum);
        if (bin.GetIsSubSite() && bin.Get(kFields.isDefaultBin) && !bin.GetIsHidden()) return bin;
    }
    return CSite();
}
HRESULT CSite::SetIsDefaultBin(bool isIt) {
    return Set(kFields.isDefaultBin, isIt);
}

bool CSite::GetIsDropShip() const {
    return Get(kFields.isDropShip);
}
bool IsSiteDropShipSite(int32_t site) {
    return CSite(site).GetIsDropShip();
}
