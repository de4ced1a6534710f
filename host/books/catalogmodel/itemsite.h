#pragma once
// An item at a site or in a bin: what there is of it on a day.

#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/datetype.h"

class CItem;

class CItemSite {
  public:
    CItemSite(int32_t item, const CSite& site, DateType32 date) : m_item(item), m_site(site), m_date(date) {}

    BalType GetQtyOnHand() const;
    BalType GetQtyRequiredByPendingBuildTxns() const;
    // Orders don't hold stock back yet.
    BalType GetQtyOnSalesOrder() const { return BalType(kBalQuantity, 0); }

  private:
    int32_t m_item;
    CSite m_site;
    DateType32 m_date;
};

CItemSite* CreateItemSiteFromElements(const CItem& item, const CSite& site,
                                      DateType32 date);  // the caller deletes it; null: one of them is empty
