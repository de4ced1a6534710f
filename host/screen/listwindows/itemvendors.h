#pragma once
// The table in the item window that says who sells a part, and at what price. The window has it only where
// the company compares vendors.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/vendoritems.h"
#include "host/screen/listwindows/itemtable.h"
#include "host/screen/screenengine/tablefields.h"

class ItemVendors : public ItemRows<VendorItem, &VendorItem::vendor, &VendorItem::partNumber,
                                    &VendorItem::leadTime, &VendorItem::price, &VendorItem::entered> {
  public:
    static constexpr int16_t kTable = 31;

    explicit ItemVendors(const CItem& item) : m_item(item) { TakeUpNews(); }

    static bool AreComparedFor(const CItem& item);
    static std::vector<TableField> Columns();

    void FollowType(FormWinTag* window) override;
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) override;

  private:
    std::vector<VendorItem> Read() const override { return GetVendorItems(m_item.GetRecNum()); }
    bool Write(const std::vector<VendorItem>& rows) const override {
        return SetVendorItems(m_item.GetRecNum(), rows);
    }
    void Complete(TevraTableTag* table, VendorItem& row, const VendorItem& before) override;

    const CItem& m_item;
};
