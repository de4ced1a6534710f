// The window in which a price level gets its price for each item. A price is stored when its row is left.

#include "host/apphost/application.h"
#include "host/catalogmodel/item.h"
#include "host/catalogmodel/lists.h"
#include "host/catalogmodel/pricelevel.h"
#include "host/recordelements/edlistiter.h"
#include "host/screenengine/linetable.h"
#include "host/screenengine/smallwindow.h"

namespace {

struct ItemPrice {
    Util::TString name;
    BalType own, price;
};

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
        constexpr int16_t kLayout = 5223;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kFieldTextShown, 0, &m_title}, FieldEntry::Table(0, &TableProcedure)});
    }

  private:
    int64_t Answer(FormWinTag*, FormEventType, int16_t) { return 0; }

    void Read(size_t row, ItemPrice& shown) const {
        shown = {};
        if (row >= m_items.size()) return;
        shown = {m_items[row].GetQualifiedName(), m_items[row].GetSalesPrice(),
                 m_level.GetItemPrice(m_items[row])};
    }

    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        switch (message) {
            case kTableDescribe:
                TableSetOffsets(table, {{kFieldTextShown, 0, &CellAt<&ItemPrice::name>},
                                        {kFieldQuantityShown, 0, &CellAt<&ItemPrice::own>},
                                        {kFieldQuantity, 0, &CellAt<&ItemPrice::price>}});
                return 0;
            case kTableNewBuffer:
                return reinterpret_cast<int64_t>(new ItemPrice);
            case kTableFreeBuffer:
                delete reinterpret_cast<ItemPrice*>(w);
                return 1;
            case kTableCount:
                return int64_t(m_items.size());
            case kTableBindRow:
                Read(size_t(w), *reinterpret_cast<ItemPrice*>(l));
                return 0;
            case kTableStoreRow:
                if (size_t(w) < m_items.size())
                    m_level.SetItemPrice(m_items[size_t(w)], reinterpret_cast<ItemPrice*>(l)->price);
                return 0;
            default:
                return 0;  // nothing is added or deleted
        }
    }

    CPriceLevel m_level;
    Util::TString m_title;
    std::vector<CItem> m_items;
};

}  // namespace

void EditItemPrices(const CPriceLevel& level) {
    ItemPricesWindow(level).Show();
}
