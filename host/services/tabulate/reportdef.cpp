/*
 * Builds the reorder report as a flat list of nodes with a table of figures beside it.
 * ReorderReport lays out the lines once, under the top node or under each site, and makes room for
 * their cells; RptReGen then fills in the figures and can be called again later to renew them.
 * PutFigures works out one line for both that and ReorderFigures, so a single line agrees with the
 * report.
 */
#include "host/services/tabulate/reportdef.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/recordelements/edlistiter.h"

namespace {

// Walks the list without its hidden records and returns the numbers of those that pass the test.
template <class Record>
std::vector<int32_t> ActiveRecords(EdListTag* list, bool (*isWanted)(const Record&)) {
    std::vector<int32_t> wanted;
    Record record;
    EdListViewIter records(list, 0, kLeaveHiddenOut);
    for (bool more = records.First(record); more; more = records.Next(record)) {
        if (isWanted(record)) wanted.push_back(record.GetRecNum());
    }
    return wanted;
}

bool IsReordered(const CItem& item) {
    return item.IsInventoryOrAssembly() && item.GetReorderPoint().HasFigure();
}
bool KeepsStock(const CSite& site) {
    return !site.GetIsSubSite() && !site.GetIsDropShip();
}

// What was received with a later date is no longer on order, so it counts as on hand.
void PutFigures(BalType* cells, const CItem& item, int32_t site) {
    using enum ReportDefTag::Cell;
    const int32_t recNum = item.GetRecNum();
    // The item's record number, stored as a quantity because the cells hold nothing else.
    cells[kItem] = QntyCreate(kBalPositive, uint64_t(recNum), 0, 0);
    cells[kReorderPoint] = item.GetReorderPoint();
    cells[kOnHand] = site ? QuantityAt(recNum, site, 0, HighDate()) : StockOn(recNum, HighDate()).quantity;
    cells[kAvailable] = cells[kOnHand] - QuantityOnOrder(TVIEW_SALESORDER, recNum, site);
    cells[kOnOrder] = QuantityOnOrder(TVIEW_PURCHORD, recNum, site);
    // With a point of 10, 4 on hand and 3 on order, 3 are to be ordered. Sales orders lower what
    // is available but not this figure. A surplus leaves the cell empty rather than negative.
    const BalType lacking = cells[kReorderPoint] - cells[kOnHand] - cells[kOnOrder];
    cells[kToOrder] = IsGTZero(lacking) ? lacking : refBalEmptyQty();
}

}  // namespace

std::vector<BalType> ReorderFigures(const CItem& item, int32_t site) {
    std::vector<BalType> cells(ReportDefTag::kCellsOfRow, refBalEmptyQty());
    PutFigures(cells.data(), item, site);
    return cells;
}

ReportDefTag ReorderReport(bool bySite) {
    using namespace KxEnumerations;
    ReportDefTag report{bySite ? kReportReorderBySite : kReportReorderByItem, 0, {ReportNode()}, {}};
    const std::vector<int32_t> items = ActiveRecords(GetItemListPtr(), &IsReordered);
    // By item there is a single round with site 0, which adds no group and hangs the lines on node
    // 0.
    for (int32_t site : bySite ? ActiveRecords(GetSiteListPtr(), &KeepsStock) : std::vector{0}) {
        // The position that the site's node is about to take, so it must be read before the node
        // is added.
        const uint32_t parent = site ? uint32_t(report.nodes.size()) : 0;
        if (site) report.nodes.push_back({ReportNode::kSiteGroup, 0, site, parent});
        // Each node's row of cells has the same number as the node; groups have a row too, which
        // stays empty.
        for (int32_t item : items)
            report.nodes.push_back({ReportNode::kItemLine, parent, item, uint32_t(report.nodes.size())});
    }
    // Must come before RptReGen, which writes into these cells and doesn't enlarge them.
    report.cells.assign(report.nodes.size() * ReportDefTag::kCellsOfRow, refBalEmptyQty());
    RptReGen(&report);
    return report;
}

void RptReGen(ReportDefTag* report) {
    for (const ReportNode& node : report->nodes) {
        if (node.kind != ReportNode::kItemLine) continue;
        // The site is taken from the parent node; the top has recNum 0, which stands for all
        // sites.
        PutFigures(&report->cells[node.dataRow * ReportDefTag::kCellsOfRow], CItem(node.recNum),
                   report->nodes[node.parent].recNum);
    }
}
