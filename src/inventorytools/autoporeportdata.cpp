/*
 * Turns chosen lines of an inventory report into rows that can be edited and ticked, and the
 * ticked rows into purchase orders. RefreshData reads the lines and gives the rows their classes;
 * the window then edits the rows in place. Saving groups the ticked, complete rows by vendor, and
 * by site where that applies, and stores one order per group until one fails. A row also keeps the
 * amount that was lacking and the site it was figured for, so that a save can compare it with the
 * present figures.
 */
#include "src/inventorytools/autoporeportdata.h"

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/commonkit/progress.h"
#include "host/books/postingkernel/proposals.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/purchaseorder.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/inventory/stockwindows.h"

using namespace KxEnumerations;
using Data = CAutoPOReportData;
using Row = Data::TableDataTag;

Util::TString AutoPOString(AutoPOText text) {
    return MsgText(text).Get(GetTabrixInstance(), kAutoPOTexts);
}

// --- From the report ---

namespace {

bool IsGroupedBySite(StandardReportType type) {
    return type == kReportReorderBySite || type == kReportReorderBySiteAndBin;
}

// Climbs until a node's parent is 0, so a line below a bin still finds its site: from a line under
// node 7, with 7 under 3 and 3 under 0, it stops at 3. A top that is no site group gives site 0.
CSite SiteAbove(const ReportDefTag& report, const ReportNode& line) {
    const ReportNode* top = &report.nodes[line.parent];
    while (top->parent) top = &report.nodes[top->parent];
    return CSite(top->kind == ReportNode::kSiteGroup ? top->recNum : 0);
}

}  // namespace

Data::CAutoPOReportData(const ReportDefTag* report, const std::vector<uint32_t>& nodes)
    : m_date(CTransaction::GetDefaultTransactionDate()) {
    RefreshData(report, nodes);
}

// Leaves the date alone, so the user's choice outlasts a refresh. The type and the kind of
// quantity have to be set before the rows are read, and the classes come last because they need
// the rows. Without a report the list is left empty.
void Data::RefreshData(const ReportDefTag* hReport, const std::vector<uint32_t>& nodes) {
    m_rows.clear();
    m_savedOrders = 0;
    if (!KX_VERIFY(hReport != nullptr)) return;
    m_type = hReport->type;
    m_showsAvailable = hReport->showsAvailable;
    GenerateReportDataList(*hReport, nodes);
    FillClassField();
}

static BalType QuantityLacking(const CItem& item, int32_t site) {
    return BalType(kBalQuantity, ReorderFigures(item, site)[ReportDefTag::kToOrder].Figure());
}

// An assembly is built, unless somebody is known to sell it.
void Data::GenerateReportDataList(const ReportDefTag& report, const std::vector<uint32_t>& nodes) {
    using enum ReportDefTag::Cell;
    for (uint32_t index : nodes) {
        if (index >= report.nodes.size()) continue;
        const ReportNode& node = report.nodes[index];
        const auto cell = [&](ReportDefTag::Cell which) { return Bal2Qnty(report.CellOf(node, which)); };
        const CItem item(int32_t(Bal2Double(cell(kItem))));
        const bool isBuilt = item.GetType() == kItemAssembly && item.GetPrefVendor().IsNotValid();
        if (isBuilt || IsZero(cell(kToOrder))) continue;
        const int32_t site = IsGroupedBySite(m_type) ? SiteAbove(report, node).GetRecNum() : 0;
        // The site goes in twice: the first may be edited by the user, while proposedSite stays
        // the one that the lacking amount was figured for.
        m_rows.push_back({0, item, item.GetQualifiedName(), item.GetLongDesc(), CSite(site), CClass(),
                          item.GetPrefVendor(), cell(kReorderPoint),
                          cell(m_showsAvailable ? kAvailable : kOnHand), cell(kOnOrder), cell(kToOrder), site,
                          QuantityLacking(item, site)});
    }
}

void Data::FillClassField() {
    for (Row& row : m_rows) {
        if (GetClassSource() == ClassSource::kName && row.vendor.IsValid())
            row.itemClass = row.vendor.GetClassField();
        if (GetClassSource() == ClassSource::kItem) row.itemClass = row.item.GetClassField();
    }
}

// The rows take their site from the report type alone, so they may carry one while this is false;
// it then neither splits the orders nor is set on them.
bool Data::IsBySite() const {
    const PrefsTag* prefs = PrefGetPrefHandle();
    return StockPrefs().GetMultiSite() && !prefs->GetIsAccntntCopy() && IsGroupedBySite(m_type);
}

HRESULT Data::ValidateSite(const CSite& site) {
    constexpr int32_t kCannotBeUsed = 2847;
    if (!site.GetIsSubSite()) return kOk;
    KXWarnMsgO3(0, KX_HERE, kCannotBeUsed);
    return kErrSiteNotUsable;
}

void Data::FollowVendor(Row& row) {
    if (GetClassSource() != ClassSource::kName || row.vendor.IsNotValid()) return;
    row.itemClass = DealWithInactiveElements(row.vendor.GetClassField());
}

HRESULT Data::DealWithClassInactiveElements() {
    for (Row& row : m_rows) {
        FollowVendor(row);
        if (GetClassSource() == ClassSource::kItem && row.item.IsValid())
            row.itemClass = DealWithInactiveElements(row.item.GetClassField());
    }
    return kOk;
}

// --- What is ticked ---

bool Data::IsAllSelected() const {
    return std::ranges::all_of(m_rows, &Row::isChecked);
}

bool Data::IsAnySelected() const {
    return std::ranges::any_of(m_rows, &Row::isChecked);
}

// Mixed ticks become all ticked: with one of three set, the first call sets all and returns false,
// the next clears all and returns true.
bool Data::ToggleChecks() {
    const bool wereAll = IsAllSelected();
    for (Row& row : m_rows) row.isChecked = !wereAll;
    return wereAll;
}

bool Data::IsAllRequiredDataFilled() const {
    return std::ranges::all_of(m_rows, [](const Row& row) { return !row.isChecked || row.IsComplete(); });
}

bool Data::IsClassFilled() const {
    return std::ranges::all_of(m_rows,
                               [](const Row& row) { return !row.isChecked || row.itemClass.IsValid(); });
}

// --- The orders ---

Data::Orders Data::GetReadyToBeSaved(bool bySite) const {
    Orders orders;
    std::map<std::pair<int32_t, int32_t>, size_t> firstRows;  // by vendor and site
    for (size_t place = 0; place < m_rows.size(); ++place) {
        const Row& row = m_rows[place];
        if (!row.isChecked || !row.IsComplete()) continue;
        const int32_t vendor = row.vendor.GetRecNum(), site = bySite ? row.site.GetRecNum() : 0;
        // The key's second part is the place of the group's first row, which try_emplace keeps. By
        // site, three rows of vendor 5 at sites 1, 2 and 1 give {5, 0} with places 0 and 2, and
        // {5, 1} with place 1. A group has at least one row, which SaveOrder's front() relies on.
        orders[{vendor, firstRows.try_emplace({vendor, site}, place).first->second}].push_back(place);
    }
    return orders;
}

// Somebody else may have ordered the same.
Proposal Data::ProposalOf(const std::vector<size_t>& places) const {
    std::vector<ProposedAmount> amounts;
    for (size_t place : places)
        amounts.push_back({m_rows[place].itemName.c_str(), m_rows[place].toOrder, m_rows[place].lacking});
    // The function reads the rows when it is called, not now, so the proposal is good only while
    // this object lives and its rows keep their places.
    return {amounts, [this, places] {
                std::vector<BalType> left;
                for (size_t place : places)
                    left.push_back(QuantityLacking(m_rows[place].item, m_rows[place].proposedSite));
                return left;
            }};
}

Proposal Data::ProposalOfSelected() const {
    std::vector<size_t> selected;
    for (size_t place = 0; place < m_rows.size(); ++place) {
        if (m_rows[place].isChecked) selected.push_back(place);
    }
    return ProposalOf(selected);
}

// A quantity that somebody typed stays.
void Data::TakeUpWhatIsLeft() {
    for (Row& row : m_rows) {
        const std::vector<BalType> now = ReorderFigures(row.item, row.proposedSite);
        row.onOrder = now[ReportDefTag::kOnOrder];
        row.quantityUsed = now[m_showsAvailable ? ReportDefTag::kAvailable : ReportDefTag::kOnHand];
        // The exchange stores the new lack and hands back the old. An amount equal to the old one
        // counts as untouched: 10 proposed with 4 lacking now becomes 4, and with 0 lacking the
        // row is unticked, but a typed 12 stays 12.
        const BalType lacked = std::exchange(row.lacking, QuantityLacking(row.item, row.proposedSite));
        if (row.toOrder != lacked) continue;
        row.toOrder = row.lacking;
        if (IsZero(row.toOrder)) row.isChecked = 0;
    }
}

HRESULT Data::SavePOs(bool bySite) {
    const Orders orders = GetReadyToBeSaved(bySite);
    m_savedOrders = 0;
    HRESULT result = kOk;
    DoWorking(GetTabrixInstance(), int32_t(orders.size()), kAutoPOTexts, kTextSavingOrders, 1);
    for (const auto& [key, rows] : orders) {
        result = SaveOrder(rows, bySite);
        if (FAILED(result)) break;
        // Unticked as soon as the order is stored, so saving again after a failure does not order
        // these rows twice.
        for (size_t place : rows) m_rows[place].isChecked = 0;
        ++m_savedOrders;
        Percent(1);
    }
    EndWorking();
    return result;
}

HRESULT Data::SaveOrder(const std::vector<size_t>& rows, bool bySite) {
    const Row& first = m_rows[rows.front()];
    auto confirm = std::make_unique<TXNConfirmUI>();
    CPurchaseOrder* order = nullptr;
    HRESULT result = CPurchaseOrder::Create(confirm.get(), &order);
    // Tested on order, not on result: without an order the unique_ptr keeps confirm and deletes
    // it.
    if (order) confirm.release();  // the order's from now on
    const OwnedTransaction owned(order);
    if (SUCCEEDED(result)) result = SetPOData(*order, first.vendor);
    for (size_t place : rows) {
        if (SUCCEEDED(result)) result = AddItemTargetToPO(*order, m_rows[place]);
    }
    if (SUCCEEDED(result) && bySite) result = order->SetSite(first.site);
    const Proposal proposal = ProposalOf(rows);
    // Lives until the function returns and so spans the save; proposal is declared before it and
    // therefore outlives it.
    const ProposalOfSave proposed(proposal);
    if (SUCCEEDED(result)) result = order->SaveKeepEditing(true);
    if (SUCCEEDED(result)) return result;
    char reason[CTransaction::kErrorTextSize] = "";
    // If Create gave no order, reason stays empty. The count in the message is of the orders
    // stored before this one.
    if (order) order->GetErrorText(result, reason);
    m_failure.FormatParams(AutoPOString(kTextOrderFailed), first.vendor.GetName(), reason,
                           std::to_string(m_savedOrders).c_str());
    return result;
}

HRESULT Data::SetPOData(CPurchaseOrder& order, const CName& vendor) const {
    HRESULT result = order.SetDate(m_date);
    if (SUCCEEDED(result)) result = order.SetName(vendor);
    return FAILED(result) ? result : order.SetMemo("Auto created");
}

HRESULT Data::AddItemTargetToPO(CPurchaseOrder& order, const Row& row) {
    // Inserting at the present count appends the line, and the same number then fetches it. The
    // line is used only if the insertion succeeded.
    const int32_t place = order.GetItemTargetCount();
    HRESULT result = order.InsertTargetAt(place);
    CItemTarget* line = order.GetItemTarget(place);
    if (SUCCEEDED(result)) result = line->SetItem(CItem(row.item.GetRecNum()));
    if (SUCCEEDED(result)) result = line->SetQuantity(row.toOrder);
    return FAILED(result) ? result : line->SetClass(row.itemClass);
}
