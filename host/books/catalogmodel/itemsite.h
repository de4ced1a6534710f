#pragma once
// An item at a site or in a bin: what there is of it on a day, and how it is kept there.

#include <vector>

#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/datetype.h"

class CItem;

class CItemSite {
  public:
    CItemSite(int32_t item, const CSite& site, DateType32 date) : m_item(item), m_site(site), m_date(date) {}

    BalType GetQtyOnHand() const;
    BalType GetQtyRequiredByPendingBuildTxns() const;

    int32_t GetBinRecNum() const;           // where it belongs at the site; 0: nowhere in particular
    BalType GetAssemblyBuildPoint() const;  // zero at a site of which the item says nothing

  private:
    int32_t m_item;
    CSite m_site;
    DateType32 m_date;
};

CItemSite* CreateItemSiteFromElements(const CItem& item, const CSite& site,
                                      DateType32 date);  // the caller deletes it; null: one of them is empty

bool LiesOnShelf(const CItem& item);  // work and charges don't, and nobody is sent to fetch them

// What an item says of one site.
struct ItemSiteSetting {
    CSite site, bin;
    BalType buildPoint = refBalEmptyQty();
};
std::vector<ItemSiteSetting> GetItemSiteSettings(int32_t item);
// Those with a site; of several for one site the last.
bool SetItemSiteSettings(int32_t item, const std::vector<ItemSiteSetting>& settings);
