#include "host/books/catalogmodel/itemsite.h"

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/storekernel/companyfile.h"

namespace {

const CompanySchema kItemSites(
    "CREATE TABLE IF NOT EXISTS item_site(item INTEGER NOT NULL, site INTEGER NOT NULL, bin INTEGER NOT "
    "NULL, "
    "buildPoint INTEGER, PRIMARY KEY(item, site)) WITHOUT ROWID");

const EdListUser kKeptThere([](const CAbstractEdListElement& element) {
    Sql row(
        "SELECT 1 FROM item_site JOIN item ON item.id = item WHERE ? IN (site, bin) AND NOT item.deleted");
    return element.GetEdListType() == kSiteList && row.With(element.GetRecNum()).Next();
});

}  // namespace

BalType CItemSite::GetQtyOnHand() const {
    const bool isBin = m_site.GetIsSubSite();
    return QuantityAt(m_item, isBin ? m_site.GetParentRecNum() : m_site.GetRecNum(),
                      isBin ? m_site.GetRecNum() : 0, m_date);
}

BalType CItemSite::GetQtyRequiredByPendingBuildTxns() const {
    const bool isBin = m_site.GetIsSubSite();
    return ReservedForBuilds(m_item, isBin ? 0 : m_site.GetRecNum(), isBin ? m_site.GetRecNum() : 0, m_date);
}

int32_t CItemSite::GetBinRecNum() const {
    Sql row("SELECT bin FROM item_site WHERE item = ? AND site = ?");
    const CSite bin(row.With(m_item, m_site.GetRecNum()).Next() ? int32_t(row.Int(0)) : 0);
    return bin.GetParent() == m_site && !bin.GetIsHidden() ? bin.GetRecNum() : 0;
}

BalType CItemSite::GetAssemblyBuildPoint() const {
    Sql row("SELECT buildPoint FROM item_site WHERE item = ? AND site = ?");
    return row.With(m_item, m_site.GetRecNum()).Next() ? row.Balance(0, kBalQuantity)
                                                       : BalType(kBalQuantity, 0);
}

CItemSite* CreateItemSiteFromElements(const CItem& item, const CSite& site, DateType32 date) {
    return item.IsValid() && site.IsValid() ? new CItemSite(item.GetRecNum(), site, date) : nullptr;
}

std::vector<ItemSiteSetting> GetItemSiteSettings(int32_t item) {
    Sql row("SELECT site, bin, buildPoint FROM item_site WHERE item = ?");
    std::vector<ItemSiteSetting> settings;
    for (row.With(item); row.Next();)
        settings.push_back(
            {CSite(int32_t(row.Int(0))), CSite(int32_t(row.Int(1))), row.Balance(2, kBalQuantity)});
    return settings;
}

bool SetItemSiteSettings(int32_t item, const std::vector<ItemSiteSetting>& settings) {
    WriteTransaction save;
    Sql("DELETE FROM item_site WHERE item = ?").With(item).Run();
    Sql store("INSERT OR REPLACE INTO item_site VALUES(?, ?, ?, ?)");
    for (const auto& [site, bin, buildPoint] : settings) {
        if (site.IsValid()) store.With(item, site.GetRecNum(), bin.GetRecNum(), buildPoint).Run();
    }
    return save.Commit();
}

bool LiesOnShelf(const CItem& item) {
    return item.GetType() != KxEnumerations::kItemService &&
           item.GetType() != KxEnumerations::kItemOtherCharge;
}
