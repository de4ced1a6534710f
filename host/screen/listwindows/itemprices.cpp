// A price is stored when its row is left.

#include "host/screen/listwindows/itemprices.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

namespace {

class ItemPricesWindow : SmallWindow<ItemPricesWindow> {
    friend class SmallWindow<ItemPricesWindow>;

  public:
    explicit ItemPricesWindow(const CPriceLevel& level) : m_level(level), m_title(level.GetName()) {
        CItem item;
        EdListViewIter items(GetItemListPtr(), 0, kLeaveHiddenOut);
        for (bool more = items.First(item); more; more = items.Next(item)) {
            if (item.IsPriceLevelActiveForThisItemType()) m_items.push_back(item);
        }
    }
    void Show() {
        constexpr int16_t kLayout = 5223, kItem = 1, kTable = 2;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kItem, kFieldTextShown, &m_title}, {kTable, FieldEntry::Table(0, &RowsProcedure)}});
    }

  private:
    struct Row {
        Util::TString name;
        BalType own, price;
    };

    int64_t Answer(FormWinTag*, FormEventType, int16_t) { return 0; }

    static std::vector<TableField> Columns() {
        return {{kFieldTextShown, &CellAt<&Row::name>},
                {kFieldAmountShown, &CellAt<&Row::own>},
                {kFieldUnitPrice, &CellAt<&Row::price>}};
    }
    size_t RowCount() const { return m_items.size(); }
    Row RowAt(size_t row) const {
        const CItem& item = m_items[row];
        return {item.GetQualifiedName(), item.GetSalesPrice(), m_level.GetItemPrice(item)};
    }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t w, int64_t l) {
        if (message == kTableStoreRow && size_t(w) < m_items.size())
            m_level.SetItemPrice(m_items[size_t(w)], reinterpret_cast<Row*>(l)->price);
        return 0;  // nothing is added or deleted
    }

    CPriceLevel m_level;
    Util::TString m_title;
    std::vector<CItem> m_items;
};

void EditLevel(CPriceLevel& level) {
    if (level.GetType() == KxEnumerations::kPriceLevelPerItem) {
        EditItemPrices(level);
    } else {
        EdListDoEdit(GetPriceLevelListPtr(), 0, &level);
    }
}
const bool kHandedIn = (SetPriceLevelEditor(&EditLevel), true);

}  // namespace

void EditItemPrices(const CPriceLevel& level) {
    ItemPricesWindow(level).Show();
}
