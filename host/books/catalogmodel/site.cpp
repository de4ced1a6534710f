/*
 * Keeps sites and their bins in one list, where having a parent makes the difference, and finds
 * the default bin of a site. A global observer watches the list and, once the first site is there,
 * has PlaceStockAtFirstSite give it the stock that lay nowhere.
 */
#include "host/books/catalogmodel/site.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"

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

struct FirstSite : CNotify<CNotifyDataEdListElementForUI> {
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        const bool isNew = data->listType == kSiteList && data->kind == kEdListChanged && data->oldView == -1;
        if (!isNew || !StockPrefs().GetMultiSite()) return;
        // OFFSET 1 asks for a second top-level site that isn't for drop shipping. With one such
        // site there is no row and the stock is placed; with two there is a row and nothing
        // happens.
        Sql second("SELECT 1 FROM site WHERE NOT deleted AND parent = 0 AND NOT drop_ship LIMIT 1 OFFSET 1");
        if (!second.Next()) PlaceStockAtFirstSite();
    }
} g_firstSite;

}  // namespace

EdListTag* GetSiteListPtr() {
    return &g_list;
}

CSite::CSite(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

CSite CSite::FindSpecialRSBForSite(const CSite& site) {
    // The test for a parent keeps the site itself from being returned. The first visible bin with
    // the flag wins.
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
