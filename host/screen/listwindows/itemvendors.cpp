/*
 * Fills the vendors table in an item's window, with one column for each stored member of a row. It
 * is shown for inventory and non-inventory parts while the preference allows it. Table messages
 * other than the description go on to ItemRows.
 */
#include "host/screen/listwindows/itemvendors.h"

#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/screenengine/codes.h"

using namespace KxEnumerations;

bool ItemVendors::AreComparedFor(const CItem& item) {
    const bool isPart = item.GetType() == kItemInventory || item.GetType() == kItemNonInventory;
    return isPart && StockPrefs().CanShowAlternateVendorsUI();
}

std::vector<TableField> ItemVendors::Columns() {
    return {{kFieldElement, &CellAt<&VendorItem::vendor>},
            {kFieldString, &CellAt<&VendorItem::partNumber>},
            {kFieldString, &CellAt<&VendorItem::leadTime>},
            {kFieldAmount, &CellAt<&VendorItem::price>},
            {kFieldDateShown, &CellAt<&VendorItem::entered>}};
}

void ItemVendors::FollowType(FormWinTag* window) {
    constexpr int16_t kVendorColumn = 0;
    FormWinSetObjShown(window, kTable, AreComparedFor(m_item));
    // A view is a type plus one, as in the list windows.
    TableSetDefaultColumnView(FormWinGetObjRefHandle(window, kTable), kVendorColumn, kNameVendor + 1);
}

int64_t ItemVendors::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    return message == kTableDescribe ? TableSetOffsets(table, Columns())
                                     : ItemRows::AnswerTable(table, message, w, l);
}

void ItemVendors::Complete(TevraTableTag*, VendorItem& row, const VendorItem& before) {
    // The date follows the price alone: 4.00 changed to 4.50 takes today's date, a new lead time
    // leaves the old one.
    if (row.price != before.price) row.entered = GetSystemDate();
}
