#pragma once
// An inventory report with its figures, as the command "auto_po" reads it.

#include <vector>

#include "host/ground/baseruntime/baltype.h"
#include "host/services/tabulate/reports.h"

class CItem;

struct ReportNode {
    enum Kind : int32_t { kTop = 0, kItemLine = 1, kSiteGroup = 580 };
    int32_t kind = kTop;
    uint32_t parent = 0;  // node 0 is the top of all
    int32_t recNum = 0;   // of its item or site
    uint32_t dataRow = 0;
};

struct ReportDefTag {
    enum Cell { kItem = 0, kOnHand = 1, kOnOrder = 2, kReorderPoint = 3, kAvailable = 15, kToOrder = 19 };
    static constexpr size_t kCellsOfRow = 22;

    KxEnumerations::StandardReportType type{};
    uint8_t showsAvailable = 0;  // in place of what is on hand
    std::vector<ReportNode> nodes;
    std::vector<BalType> cells;
    TCritEditTag* criteria = nullptr;  // of a report that is made from some

    const BalType& CellOf(const ReportNode& node, Cell cell) const {
        return cells[node.dataRow * kCellsOfRow + cell];
    }
};

// The active items that have a reorder point, once or under each site. To order is what is neither on hand
// nor on purchase orders of that point.
ReportDefTag ReorderReport(bool bySite);
// The cells of one item's line as of now; site 0: wherever it is.
std::vector<BalType> ReorderFigures(const CItem& item, int32_t site);
void RptReGen(ReportDefTag* report);  // the same lines, with the figures of now
