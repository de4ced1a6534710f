/*
 * Puts a button into an order's rate cell when the item's vendors are to be compared, and opens a
 * read-only table of their prices behind it. The button's procedure is handed just the cell, so
 * the item and unit travel through g_asked, which is set when the button is turned on. Show reads
 * the vendors' rows for that item, converts their prices to the unit of the order and then runs
 * the window on them.
 */
#include "host/screen/listwindows/comparevendors.h"

#include "host/books/catalogmodel/vendoritems.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/listwindows/itemvendors.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/smallwindow.h"

namespace {

// Of the order's current row; there is one order window.
struct {
    int32_t item = 0, unit = 0;
} g_asked;

class OffersWindow : public SmallWindow<OffersWindow> {
  public:
    using Row = VendorItem;

    static void Show(FormObjTag*) {
        constexpr int16_t kLayout = 31031, kTable = 2;
        OffersWindow window;
        // The rows are complete before the window is created, because its table draws on them
        // through RowCount and RowAt.
        window.m_rows = GetVendorItems(g_asked.item);
        for (Row& row : window.m_rows) {
            // A row without a figure has nothing to convert and is shown as it is.
            if (row.price.HasFigure())
                row.price = ConvertRateFromBaseUnitToRelatedUnit(row.price, CUnit(g_asked.unit));
        }
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, &window, 1, nullptr,
                      {{kTable, FieldEntry::Table(0, &RowsProcedure)}});
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t) {
        constexpr int16_t kItemName = 1;
        if (event == kFormCreate) FormWinSetObjTitle(window, kItemName, CItem(g_asked.item).GetName());
        return 0;
    }
    static std::vector<TableField> Columns() { return ItemVendors::Columns(); }
    size_t RowCount() const { return m_rows.size(); }
    Row RowAt(size_t row) const { return m_rows[row]; }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t, int64_t) {
        return message == kTableIsEditable;  // nothing is typed here
    }

  private:
    std::vector<Row> m_rows;
};

}  // namespace

void CompareVendors::TurnOnOffRateBtn(FormObjTag* rateCell, const CItem& item, const CUnit& unit, DateType32,
                                      const CSite&, TViewType) {
    if (!rateCell) return;
    // Set before the button exists, so that a click finds the item and unit of the latest call.
    // They are replaced even when the button is then taken away.
    g_asked = {item.GetRecNum(), unit.GetRecNum()};
    if (ItemVendors::AreComparedFor(item)) {
        CreateFieldButton(rateCell, &OffersWindow::Show, 0, nullptr);
    } else {
        DestroyFieldButton(rateCell, 1);
    }
}
