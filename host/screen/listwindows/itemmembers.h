#pragma once
// The table in the item window that says what a group, a group of taxes or an assembly is made of. The window
// has it only while the item is of such a type, and is that much higher then.

#include <map>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/screen/listwindows/itemtable.h"

class ItemMembers : public ItemTable {
  public:
    static constexpr int16_t kTable = 30;

    explicit ItemMembers(CItem& item);

    void FollowType(FormWinTag* window) override;
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) override;
    bool Store() override;

  private:
    struct Row {
        CItem item;
        BalType quantity = refBalEmptyQty();
    };
    void TakeRow(size_t index, Row& typed);

    CItem& m_item;
    KxEnumerations::ItemTypeType m_type;  // for which the rows were chosen
    std::vector<Row> m_rows;
    std::map<KxEnumerations::ItemTypeType, std::vector<Row>>
        m_rowsOfOthers;  // for a choice that is taken back
};
