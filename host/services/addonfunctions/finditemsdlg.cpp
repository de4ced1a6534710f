#include "host/services/addonfunctions/finditemsdlg.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/stock.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/linetable.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kLayout = 5211, kSearch = 1, kTable = 2, kFind = 102;

// Only the program ends a group; a purchase has no subtotals or payments among its items; only stock is
// counted and moved.
bool MayStandOn(TViewType view, const CItem& item) {
    const ItemTypeType type = item.GetType();
    if (item.GetIsHidden() || type == kItemGroupEnd) return false;
    if (view == TVIEW_ITEMADJ || view == TVIEW_INVENTORYTRANSFER) return item.IsInventoryOrAssembly();
    return view != TVIEW_PURCHORD || (type != kItemSubtotal && type != kItemPayment);
}

bool Mentions(const CItem& item, const Util::TString& text) {
    const std::string wanted = Util::UpperCase(text).c_str();
    const Util::TString texts[] = {item.GetQualifiedName(), item.GetLongDesc(), item.GetManPartNum()};
    return std::ranges::any_of(texts, [&](const Util::TString& each) {
        return std::string_view(Util::UpperCase(each).c_str()).find(wanted) != std::string_view::npos;
    });
}

}  // namespace

struct CFindItemsDlg::Row {
    int32_t item = 0;
    uint8_t isTicked = 0;
    Util::TString name, description;
    BalType onHand = refBalEmptyQty(), price = refBalEmptyQty();
};

int16_t CFindItemsDlg::DoModal(TViewType view) {
    m_view = view;
    if (m_date.IsZero()) m_date = GetSystemDate();
    int16_t button = kObjCancel;
    FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                  {{kSearch, kFieldString, &m_searched}, {kTable, FieldEntry::Table(0, &RowsProcedure)}});
    m_window = nullptr;
    return button;
}

// --- What was picked ---

std::vector<int32_t> CFindItemsDlg::GetSelectedItemsList() const {
    std::vector<int32_t> picked;
    for (int32_t item : GetItemListPtr()->Order()) {
        if (m_ticked.contains(item)) picked.push_back(item);
    }
    return picked;
}
bool CFindItemsDlg::IsPaymentItem() const {
    return std::ranges::any_of(m_ticked, [](int32_t item) { return CItem(item).GetType() == kItemPayment; });
}
Util::TString CFindItemsDlg::SearchQOHInSelectedItems() const {
    Util::TString names;
    for (int32_t recNum : m_ticked) {
        const CItem item(recNum);
        if (item.IsInventoryOrAssembly() && !IsGTZero(StockOn(recNum, m_date).quantity))
            AddName(names, item.GetName());
    }
    return names;
}

// --- The window ---

void CFindItemsDlg::Search() {
    m_found.clear();
    for (int32_t recNum : GetItemListPtr()->Order()) {
        const CItem item(recNum);
        if (MayStandOn(m_view, item) && (m_searched.IsEmpty() || Mentions(item, m_searched)))
            m_found.push_back(recNum);
    }
    if (m_window) TableReinit(FormWinGetObjRefHandle(m_window, kTable), 1);
}

int64_t CFindItemsDlg::Answer(FormWinTag* window, FormEventType event, int16_t object) {
    switch (event) {
        case kFormGetData:
            Search();
            m_window = window;
            return 0;
        case kFormDataChanged:
            Search();
            return 0;
        case kFormObjFocus:  // Enter searches there, and elsewhere ends the choice
            FormWinSetDefButton(window, object == kSearch ? kFind : int16_t(kObjOk));
            return 0;
        case kFormObjClick:
            return object == kFind ? kClickHandled : kClickDefault;
        default:
            return 0;
    }
}

CFindItemsDlg::Row CFindItemsDlg::RowAt(size_t index) const {
    const CItem item(m_found[index]);
    Row row;
    row.item = item.GetRecNum();
    row.isTicked = m_ticked.contains(row.item);
    row.name = item.GetQualifiedName();
    row.description = item.GetLongDesc();
    row.price = item.GetSalesPrice();
    if (item.IsInventoryOrAssembly()) row.onHand = QuantityAt(row.item, m_site, 0, m_date);
    return row;
}

void CFindItemsDlg::Tick(const Row& row) {
    row.isTicked ? void(m_ticked.insert(row.item)) : void(m_ticked.erase(row.item));
}

std::vector<TableField> CFindItemsDlg::Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isTicked>},
            {kFieldTextShown, &CellAt<&Row::name>},
            {kFieldTextShown, &CellAt<&Row::description>},
            {kFieldQuantityShown, &CellAt<&Row::onHand>},
            {kFieldQuantityShown, &CellAt<&Row::price>}};
}

int64_t CFindItemsDlg::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t) {
    switch (message) {
        case kTableIsEditable:
            return w >= int64_t(m_found.size());
        case kTableCheckClicked:
            Tick(*static_cast<Row*>(table->rowBuffer));
            return 0;
        default:
            return 0;
    }
}
