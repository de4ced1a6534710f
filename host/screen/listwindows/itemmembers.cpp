/*
 * Runs the table of an item's members: which items can be chosen, which columns show, and how rows
 * are read and stored. Merging and most row messages are left to ItemRows; added here are a
 * default quantity and rows kept apart for each item type. FollowType has to run after a change of
 * type, since it swaps the rows and renews the filter.
 */
#include "host/screen/listwindows/itemmembers.h"

#include <algorithm>

#include "host/books/commonkit/filters.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/tablefields.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kItemColumn = 0, kQuantityColumn = 1, kMemberFilter = 43;

bool HasMembers(ItemTypeType type) {
    return type == kItemGroup || type == kItemSalesTaxGroup || type == kItemAssembly;
}

// Goes down through all levels: if A holds B and B holds C, Contains(A, C) is true, and A isn't
// offered as a member of C. The search ends only if no stored item holds itself at some depth.
bool Contains(const CItem& whole, const CItem& part) {
    return whole == part || std::ranges::any_of(whole.GetMembers(), [&](const CItem::Member& member) {
               return Contains(CItem(member.item), part);
           });
}

// Groups don't stand in groups, and no assembly is made of itself.
class PossibleMembers : public CFilter {
  public:
    explicit PossibleMembers(const CItem& whole) : m_whole(whole) {}
    int16_t GetKind() const override { return kMemberFilter; }
    // The comparisons lean on the order of ItemTypeType, so a type inserted there can become
    // selectable.
    bool ElementIn(const CAbstractEdListElement& element) const override {
        const CItem item(element.GetRecNum());
        const ItemTypeType type = item.GetType();
        if (m_whole.GetType() == kItemSalesTaxGroup) return type == kItemSalesTax;
        if (m_whole.GetType() == kItemGroup)
            return type <= kItemDiscount && type != kItemGroup && !(item == m_whole);
        return type <= kItemOtherCharge && type != kItemFixedAsset && !Contains(item, m_whole);
    }

  private:
    // A reference: the item must outlive the filter.
    const CItem& m_whole;
};

}  // namespace

void ItemMembers::FollowType(FormWinTag* window) {
    FormObjTag* object = FormWinGetObjHandle(window, kTable);
    if (m_type != m_item.GetType()) {
        // The rows shown are laid by under the old type, then those of the new type are taken out.
        // From group to assembly the table is empty at first; back to group, the rows return.
        // m_type has to change between the two swaps.
        m_linesOfOthers[m_type].swap(m_lines);
        m_type = m_item.GetType();
        m_linesOfOthers[m_type].swap(m_lines);
    }
    FormWinSetObjShown(window, kTable, HasMembers(m_type));
    const bool isOfTaxes = m_type == kItemSalesTaxGroup;
    (isOfTaxes ? TableHideColumn : TableShowColumn)(object->table, kQuantityColumn, 1);
    TableSetDefaultColumnView(object->table, kItemColumn, (isOfTaxes ? kItemSalesTax : kItemService) + 1);
    FormObjTag* cell = TableGetObjHandle(object->table, kItemColumn);
    // Removed first, so that repeated calls don't pile up filters.
    FOEditRemoveFilter(cell, kMemberFilter);
    FOEditAddFilter(cell, new PossibleMembers(m_item));
}

int64_t ItemMembers::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    if (message != kTableDescribe) return ItemRows::AnswerTable(table, message, w, l);
    return TableSetOffsets(table,
                           {{kFieldElement, &CellAt<&Row::item>}, {kFieldQuantity, &CellAt<&Row::quantity>}});
}

void ItemMembers::Complete(TevraTableTag*, Row& row, const Row&) {
    // Runs after each changed cell, so a quantity that the user clears goes back to one as well.
    if (!row.quantity.HasFigure()) row.quantity = BalType_ONE_QUANTITY;
}

// Who has made something else of the item has its rows with it.
void ItemMembers::TakeUpNews() {
    const Lines stored = ReadLines();
    // Has to come before the base call, which replaces m_stored. Compared with the new state, a
    // quantity that others raised from 2 to 5 would look like the user's own change back to 2.
    for (auto& [type, lines] : m_linesOfOthers) lines = Merge(lines, stored);
    m_type = m_item.GetType();
    ItemRows::TakeUpNews();
}

std::vector<ItemMemberRow> ItemMembers::Read() const {
    std::vector<Row> rows;
    for (const CItem::Member& member : m_item.GetMembers())
        rows.push_back({CItem(member.item), member.quantity});
    return rows;
}

bool ItemMembers::Write(const std::vector<Row>& rows) const {
    std::vector<CItem::Member> members;
    for (const Row& row : rows) {
        // Lines without an item are dropped, whatever their quantity.
        if (row.item.IsValid()) members.push_back({row.item.GetRecNum(), row.quantity});
    }
    return m_item.SetMembers(members);
}
