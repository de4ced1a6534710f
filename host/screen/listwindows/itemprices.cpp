// A price is stored when its row is left. Those that others store meanwhile are shown at once.

#include "host/screen/listwindows/itemprices.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

namespace {

// Lists the items that the level can price, with the item's own price and the level's, of which
// only the latter can be typed. A row number is the index into m_items, whose order stays as it
// was when the window was built. Table messages lead to Store, and notices about the level to a
// redraw that asks RowAt again.
class ItemPricesWindow : SmallWindow<ItemPricesWindow>, CNotify<CNotifyDataEdListElementForUI> {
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
        constexpr int16_t kLayout = 5223, kItem = 1;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kItem, kFieldTextShown, &m_title}, {kTable, FieldEntry::Table(0, &RowsProcedure)}});
    }

  private:
    struct Row {
        Util::TString name;
        BalType own, price;
    };

    static constexpr int16_t kTable = 2;

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        constexpr int64_t kStaysOpen = 1;
        // Notify is given no window, so the handle is kept from creation to destruction; null
        // keeps it away from a form that is gone.
        if (event == kFormCreate) m_window = window;
        if (event == kFormDestroy) m_window = nullptr;
        // The window has no Save: whoever closes it has left the row.
        if (event == kFormObjClick && object == kObjClose && !FormWinValidateCurObj(window))
            return kClickHandled;
        // If the current entry isn't accepted, the window stays, so that what was typed isn't
        // lost.
        if (event == kFormCloseBox && !FormWinValidateCurObj(window)) return kStaysOpen;
        return 0;
    }
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        // While Store runs, a notice about this level comes from the window's own change, and the
        // table is just then leaving the row.
        const bool isNews = m_window && !m_isStoring && data->element && *data->element == m_level;
        if (isNews) TableRefreshInPlace(m_window, kTable);
    }

    static std::vector<TableField> Columns() {
        return {{kFieldTextShown, &CellAt<&Row::name>},
                {kFieldAmountShown, &CellAt<&Row::own>},
                {kFieldUnitPrice, &CellAt<&Row::price>}};
    }
    size_t RowCount() const { return m_items.size(); }
    Row RowAt(size_t row) const {
        const CItem& item = m_items[row];
        // The price is asked from the level each time and not kept, or a redraw would show old
        // figures.
        return {item.GetQualifiedName(), item.GetSalesPrice(), m_level.GetItemPrice(item)};
    }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t w, int64_t l) {
        // The cast turns a negative row into a huge number, so one comparison guards both ends.
        // Only the price is taken from the buffer.
        if (message == kTableStoreRow && size_t(w) < m_items.size())
            Store(m_items[size_t(w)], reinterpret_cast<Row*>(l)->price);
        return 0;  // nothing is added or deleted
    }
    void Store(const CItem& item, const BalType& price) {
        m_isStoring = true;
        const bool isStored = m_level.SetItemPrice(item, price);
        // Lowered before a failure is told, so that notices which come meanwhile redraw the table
        // again.
        m_isStoring = false;
        if (!isStored) EdListTellNotSaved(m_level);
    }

    // A copy: prices are stored through it, not through the caller's object.
    CPriceLevel m_level;
    Util::TString m_title;
    std::vector<CItem> m_items;
    FormWinTag* m_window = nullptr;
    bool m_isStoring = false;
};

void EditLevel(CPriceLevel& level) {
    // Other levels have no price for each item and get the general edit window.
    if (level.GetType() == KxEnumerations::kPriceLevelPerItem) {
        EditItemPrices(level);
    } else {
        EdListDoEdit(GetPriceLevelListPtr(), 0, &level);
    }
}
// The comma makes an initialiser of the call, so the editor is registered along with the program's
// statics, without anyone calling into this code.
const bool kHandedIn = (SetPriceLevelEditor(&EditLevel), true);

}  // namespace

void EditItemPrices(const CPriceLevel& level) {
    ItemPricesWindow(level).Show();
}
