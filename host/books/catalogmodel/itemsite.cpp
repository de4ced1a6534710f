#include "host/books/catalogmodel/itemsite.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/stock.h"

BalType CItemSite::GetQtyOnHand() const {
    const bool isBin = m_site.GetIsSubSite();
    return QuantityAt(m_item, isBin ? m_site.GetParentRecNum() : m_site.GetRecNum(),
                      isBin ? m_site.GetRecNum() : 0, m_date);
}

BalType CItemSite::GetQtyRequiredByPendingBuildTxns() const {
    const bool isBin = m_site.GetIsSubSite();
    return ReservedForBuilds(m_item, isBin ? 0 : m_site.GetRecNum(), isBin ? m_site.GetRecNum() : 0, m_date);
}

CItemSite* CreateItemSiteFromElements(const CItem& item, const CSite& site, DateType32 date) {
    return item.IsValid() && site.IsValid() ? new CItemSite(item.GetRecNum(), site, date) : nullptr;
}
