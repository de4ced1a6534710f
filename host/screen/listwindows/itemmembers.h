#pragma once
// The table in the item window that says what a group, a group of taxes or an assembly is made of. The window
// has it only while the item is of such a type, and is that much higher then.

#include <map>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/screen/listwindows/itemtable.h"

struct ItemMemberRow {
    CItem item;
    BalType quantity = refBalEmptyQty();
};

class ItemMembers : public ItemRows<ItemMemberRow, &ItemMemberRow::item, &ItemMemberRow::quantity> {
  public:
    static constexpr int16_t kTable = 30;

    explicit ItemMembers(CItem& item) : m_item(item), m_type(item.GetType()) { TakeUpNews(); }

    void FollowType(FormWinTag* window) override;
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) override;
    void TakeUpNews() override;

  private:
    using Row = ItemMemberRow;
    std::vector<Row> Read() const override;
    bool Write(const std::vector<Row>& rows) const override;
    void Complete(TevraTableTag* table, Row& row, const Row& before) override;

    CItem& m_item;
    KxEnumerations::ItemTypeType m_type;                            // for which the rows were chosen
    std::map<KxEnumerations::ItemTypeType, Lines> m_linesOfOthers;  // for a choice that is taken back
};
