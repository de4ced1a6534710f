/*
 * Runs the table that holds an item's bin and build point for each site. OfferPlaces limits the
 * bins to those of the row's site, both when a row is entered and after a cell has changed.
 * Merging and storing are left to ItemRows.
 */
#include "host/screen/listwindows/itemsites.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/filters.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/tablefields.h"

namespace {

using Row = ItemSiteSetting;
// The order has to match the columns in AnswerTable and the members given to ItemRows, which
// copies a typed cell by its column number.
enum Column : int16_t { kSiteColumn, kBinColumn, kBuildPointColumn };

void OfferPlaces(TevraTableTag* table, const CSite& site) {
    FormObjTag *sites = TableGetObjHandle(table, kSiteColumn), *bins = TableGetObjHandle(table, kBinColumn);
    FOEditRemoveFilter(sites, kSubLevelFilter);
    FOEditAddFilter(sites, new SubLevelFilter(GetSiteListPtr(), 0));
    FOEditRemoveFilter(bins, kParentFilter);
    FOEditAddFilter(bins, new ParentFilter(GetSiteListPtr(), site.GetRecNum()));
    site.IsValid() ? TableEnableColumn(table, kBinColumn) : TableDisableColumn(table, kBinColumn, 0);
}

}  // namespace

void ItemSites::FollowType(FormWinTag* window) {
    const bool hasBins = StockPrefs().GetRSB() && m_item.IsInventoryOrAssembly();
    const bool isBuilt = m_item.GetType() == KxEnumerations::kItemAssembly;
    // Where only one site is in use the table stays hidden, even if there are bins.
    FormWinSetObjShown(window, kTable, StockPrefs().GetMultiSite() && (hasBins || isBuilt));
    TevraTableTag* table = FormWinGetObjRefHandle(window, kTable);
    (hasBins ? TableShowColumn : TableHideColumn)(table, kBinColumn, 1);
    (isBuilt ? TableShowColumn : TableHideColumn)(table, kBuildPointColumn, 1);
}

int64_t ItemSites::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    if (message == kTableDescribe) {
        return TableSetOffsets(table, {{kFieldElement, &CellAt<&Row::site>},
                                       {kFieldElement, &CellAt<&Row::bin>},
                                       {kFieldQuantity, &CellAt<&Row::buildPoint>}});
    }
    // A row past the end of m_lines gets an empty site, which locks its bin cell.
    if (message == kTableEnterRow)
        OfferPlaces(table, size_t(w) < m_lines.size() ? m_lines[size_t(w)].site : CSite());
    return ItemRows::AnswerTable(table, message, w, l);
}

void ItemSites::Complete(TevraTableTag* table, Row& row, const Row&) {
    // If the site changes from North to South, a bin whose parent is North is cleared; then the
    // bins of South are offered.
    if (!(row.bin.GetParent() == row.site)) row.bin = CSite();
    OfferPlaces(table, row.site);
}
