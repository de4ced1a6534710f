#pragma once
// The table in the item window that says, site by site, in which bin the item belongs and when more of an
// assembly should be built there. The window has it only where one of the two can be said.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/itemsite.h"
#include "host/screen/listwindows/itemtable.h"

class ItemSites : public ItemRows<ItemSiteSetting, &ItemSiteSetting::site, &ItemSiteSetting::bin,
                                  &ItemSiteSetting::buildPoint> {
  public:
    static constexpr int16_t kTable = 31120;

    explicit ItemSites(const CItem& item) : m_item(item) { TakeUpNews(); }

    void FollowType(FormWinTag* window) override;  // after the other tables: it stands below them
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) override;

  private:
    std::vector<ItemSiteSetting> Read() const override { return GetItemSiteSettings(m_item.GetRecNum()); }
    bool Write(const std::vector<ItemSiteSetting>& rows) const override {
        return SetItemSiteSettings(m_item.GetRecNum(), rows);
    }
    void Complete(TevraTableTag* table, ItemSiteSetting& row, const ItemSiteSetting& before) override;

    const CItem& m_item;
};
