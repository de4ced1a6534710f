/*
 * Compares, line by line, what a vendor last charged for the items of an order with what his price
 * list says, and adds up the order on the chosen basis. Show either opens the window or hands new
 * lines to the open one. Fill turns the stored lines into rows through RowOf, on creation and
 * after each change of a field, and writes the totals. The table then reads the finished rows, and
 * SortBy rearranges only those, so the stored lines stay as they came and can be priced again.
 */
#include "src/inventorytools/reviewpurchaseorder.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/catalogmodel/vendoritems.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/vendorprice.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/helplink.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"

using namespace ReviewPurchaseOrder;

namespace {

constexpr int16_t kLayout = 32405, kList = 32413, kTotal = 32420, kCounted = 32419, kAvailable = 32422,
                  kBases = 32418, kLastPrice = 32416, kUnitColumn = 4, kVendor = 32410, kBasis = 32412;

// His line for the item that was saved last, on a bill or receipt of the past twelve months. 0: none.
uint32_t LastPurchaseLine(const CName& vendor, int32_t item) {
    constexpr int32_t kMonths = 12;
    const DateType32 today = GetSystemDate();
    // The vendor is found on the line at place 0 of the same master, hence the join of the line
    // table with itself. IS NOT 1 also keeps lines where isValAdj is null, which <> 1 would drop.
    // A tie in the time of saving goes to the higher id.
    Sql line(
        "SELECT line.id FROM line CROSS JOIN line source ON source.master = line.master AND source.place = 0 "
        "CROSS JOIN master ON master.id = line.master WHERE line.item = ? AND line.item IS NOT NULL "
        "AND line.date BETWEEN ? AND ? AND line.view IN (?, ?) AND source.name = ? AND line.amount <> 0 "
        "AND line.isValAdj IS NOT 1 AND line.lineKind = 0 "
        "ORDER BY master.modified DESC, line.id DESC LIMIT 1");
    // The span runs from the same day twelve months back up to today: on 15 March, from 15 March
    // of the year before. Lines dated after today are left out.
    line.With(item, MonthToDate(DateToMonth(today) - kMonths, today.GetDay()).AsULong(), today.AsULong(),
              TVIEW_BILL, TVIEW_ITEMRECEIPT, vendor.GetRecNum());
    return line.Next() ? uint32_t(line.Int(0)) : 0;
}

// Lives on the heap because Show returns while the window is still open. The window's procedure
// owns the end of its life, so no one else may delete it or keep a pointer to it.
class PriceWindow : public SmallWindow<PriceWindow> {
  public:
    struct Row {
        Util::TString item, description, partNumber, unit, leadTime;
        // The prices start without a figure rather than at zero, so that "nothing found" can be
        // told from a price; Fill counts by that difference.
        BalType quantity = refBalEmptyQty(), lastPrice = refBalEmptyQty(), vendorPrice = refBalEmptyQty(),
                amount = refBalEmptyQty();
        DateType32 lastOrdered, imported;
        bool isListed = false;  // by the vendor, if only without a price
    };

    static void Show(const CName& vendor, std::map<int32_t, ItemRowDataType> lines) {
        if (HWND open = FindOurWindow(kFormWindow, kLayout, GetTabrixInstance())) {
            FormWinTag* window = FormWinHandleFromWindow(open);
            auto* self = static_cast<PriceWindow*>(FormWinGetRefCon(window));
            self->m_lines = std::move(lines);
            self->Fill(window);
            ChooseWindow(open);
            return;
        }
        TrackUsageEvent(kUsageOfWindows, "View Vendor price window opened", "", "", "");
        auto* self = new PriceWindow;  // its window deletes it
        self->m_vendor = vendor;
        self->m_lines = std::move(lines);
        FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, self, 0, nullptr,
                      {{kVendor, kFieldElement, &self->m_vendor, KxEnumerations::kNameVendor + 1},
                       {kList, FieldEntry::Table(0, &RowsProcedure)},
                       {kBasis, kFieldPickList, &self->m_basis, self->m_bases.get()}});
    }

    // The order here gives the column numbers. kUnitColumn and the table of orders in SortBy rely
    // on it, so a column added or moved here must be changed there too.
    static std::vector<TableField> Columns() {
        return {
            {kFieldTextShown, &CellAt<&Row::item>},        {kFieldTextShown, &CellAt<&Row::description>},
            {kFieldTextShown, &CellAt<&Row::partNumber>},  {kFieldQuantityShown, &CellAt<&Row::quantity>},
            {kFieldTextShown, &CellAt<&Row::unit>},        {kFieldTextShown, &CellAt<&Row::leadTime>},
            {kFieldAmountShown, &CellAt<&Row::lastPrice>}, {kFieldAmountShown, &CellAt<&Row::vendorPrice>},
            {kFieldDateShown, &CellAt<&Row::lastOrdered>}, {kFieldDateShown, &CellAt<&Row::imported>},
            {kFieldAmountShown, &CellAt<&Row::amount>}};
    }
    size_t RowCount() const { return m_rows.size(); }
    Row RowAt(size_t row) const { return m_rows[row]; }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag, int64_t, int64_t) { return 0; }

  private:
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                             int64_t d2) {
        auto* self = static_cast<PriceWindow*>(FormWinGetRefCon(window));
        if (event == kFormCreate && StockPrefs().GetUoMFeature())
            TableShowColumn(FormWinGetObjRefHandle(window, kList), kUnitColumn, 0);
        // Choosing another basis arrives as a data change. The amounts depend on it, so all rows
        // are built anew, with the lookups for each line.
        if (event == kFormCreate || event == kFormDataChanged) self->Fill(window);
        if (event == kFormHeaderClick) self->SortBy(window, size_t(d1));
        if (event == kFormLinkTexts) return LinkToHelp(d1, "Order goods");
        if (event == kFormSizeLimits)
            return LimitSize(*reinterpret_cast<POINT*>(d1), *reinterpret_cast<POINT*>(d2));
        // This must stay the last use of the object; the return below reads only the event.
        if (event == kFormDestroy) delete self;
        return event == kFormHeaderClick;
    }

    // It grows only in width.
    static bool LimitSize(POINT& least, POINT& most) {
        constexpr int32_t kWidth = 1140, kHeight = 430, kAny = 0;
        // The least and the most height are the same, which fixes it; only the width has room
        // above its minimum.
        least = {kWidth, kHeight};
        most = {kAny, kHeight};
        return true;
    }

    Row RowOf(const ItemRowDataType& line) const {
        Row row;
        row.item = line.itemName;
        row.unit = line.unitName;
        row.quantity = String2Qnty(line.quantity.c_str());
        const CUnit unit(line.unit);
        if (const std::optional<VendorItem> listed = FindVendorItem(m_vendor.GetRecNum(), line.item)) {
            row.description = CItem(line.item).GetLongDesc();
            row.partNumber = listed->partNumber;
            row.leadTime = listed->leadTime;
            row.isListed = true;
            // A listed price of zero leaves the cell empty, yet the item still counts as listed.
            if (IsNonZero(listed->price))
                row.vendorPrice = ConvertRateFromBaseUnitToRelatedUnit(listed->price, unit);
            row.imported = listed->entered;
        }
        if (const uint32_t recNum = LastPurchaseLine(m_vendor, line.item)) {
            const TargType last(recNum, kFeatureLookOnly);
            const BalType price = ChargedPriceOf(last);
            // The last purchase may have been in another unit, so its price goes through the base
            // unit. A box of 12 bought at 24 is 2 for each, and 12 for an order in boxes of 6.
            // Equal units skip both conversions.
            row.lastPrice = last.GetUnit() == unit
                                ? price
                                : ConvertRateFromBaseUnitToRelatedUnit(
                                      ConvertRateFromRelatedUnitToBaseUnit(price, last.GetUnit()), unit);
            row.lastOrdered = last.GetDate();
        }
        const BalType& price = m_basis == kLastPrice ? row.lastPrice : row.vendorPrice;
        // Without a quantity the price counts once: 3 at 2.50 make 7.50, no quantity makes 2.50. A
        // percentage is no sum of money and leaves the amount empty.
        if (IsNonZero(price) && !price.IsPercent())
            row.amount = Qnty2Bal(row.quantity.HasFigure() ? row.quantity * price : price);
        return row;
    }

    void Fill(FormWinTag* window) {
        m_rows.clear();
        BalType total = BalType_ZERO_DOLLAR;
        size_t priced = 0;
        for (const auto& [place, line] : m_lines) {
            m_rows.push_back(RowOf(line));
            total = total + m_rows.back().amount;
            // The two bases count differently: by last price a row needs a price, by price list it
            // is enough to be listed. With five lines, three of them listed and one of those
            // unpriced, the text still says 3 out of 5.
            priced += m_basis == kLastPrice ? m_rows.back().lastPrice.HasFigure() : m_rows.back().isListed;
        }
        Util::TString available, counted, sum;
        sum.Format("%.5f", Bal2Double(total));
        available.Format("%zu (out of %zu)", priced, m_rows.size());
        counted.Format("for %zu out of %zu items:", priced, m_rows.size());
        FormWinSetObjTitle(window, kAvailable, available.c_str());
        FormWinSetObjTitle(window, kCounted, counted.c_str());
        FormWinSetObjTitle(window, kTotal, sum.c_str());
        FormWinRefreshObj(window, kList);
    }

    static bool IsLess(const Util::TString& a, const Util::TString& b) {
        return Util::CompareStrings(a, b) == Util::kLess;
    }
    static bool IsLess(const BalType& a, const BalType& b) { return a.Figure() < b.Figure(); }
    static bool IsLess(DateType32 a, DateType32 b) { return a < b; }
    template <auto cell>
    static bool By(const Row& a, const Row& b) {
        // The type of the cell picks the IsLess overload, so a column of a new type needs one of
        // its own.
        return IsLess(a.*cell, b.*cell);
    }

    // It is typed as a text, but 9 days are less than 10.
    static bool ByLeadTime(const Row& a, const Row& b) {
        // atof reads the leading number and ignores what follows, so "10 days" counts as 10. An
        // empty text or one that starts with a word counts as 0 and comes first.
        return std::atof(a.leadTime.c_str()) < std::atof(b.leadTime.c_str());
    }

    // A second click on the same title turns the order round.
    void SortBy(FormWinTag* window, size_t column) {
        constexpr bool (*kOrders[])(const Row&, const Row&) = {
            &By<&Row::item>,      &By<&Row::description>, &By<&Row::partNumber>,
            &By<&Row::quantity>,  &By<&Row::unit>,        &ByLeadTime,
            &By<&Row::lastPrice>, &By<&Row::vendorPrice>, &By<&Row::lastOrdered>,
            &By<&Row::imported>,  &By<&Row::amount>};
        if (column >= std::size(kOrders)) return;
        // Being stable, the sort keeps equal rows in their previous order, so sorting by item and
        // then by unit leaves the items in order within each unit. The reversal on a second click
        // turns equal rows round as well.
        std::ranges::stable_sort(m_rows, kOrders[column]);
        if (m_ascendingColumn == column) std::ranges::reverse(m_rows);
        // Remembers a column only while it is ascending. The second click clears it, so a third
        // sorts upwards again.
        m_ascendingColumn = m_ascendingColumn == column ? std::nullopt : std::optional(column);
        FormWinRefreshObj(window, kList);
    }

    CName m_vendor;
    // The basis field holds a raw pointer to this list, so it has to live as long as the window
    // does.
    const std::unique_ptr<PickListTag> m_bases{PickListIDLoadResource(GetTabrixInstance(), kBases)};
    int32_t m_basis = kLastPrice;
    std::map<int32_t, ItemRowDataType> m_lines;
    std::vector<Row> m_rows;
    std::optional<size_t> m_ascendingColumn;
};

}  // namespace

void ReviewPODialog::ShowReviewPODialog(const CName& vendor, std::map<int32_t, ItemRowDataType> rows) {
    PriceWindow::Show(vendor, std::move(rows));
}
