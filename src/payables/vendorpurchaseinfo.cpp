/*
 * Answers yes-or-no questions about what is open with one vendor. Most of them become a single
 * existence query, which ties the vendor to a few column values and loads no transactions.
 * Purchase orders are asked for in one of two ways, depending on the preference for enhanced
 * receiving; both check that preference themselves, so the way that does not apply answers no. The
 * object keeps just the vendor's record number, so the name it was made from need not live on.
 */
#include "src/payables/vendorpurchaseinfo.h"

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/dqewrapper.h"
#include "host/books/dataqueries/cannedqueries.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/ops.h"

namespace {

bool IsEnhanced() {
    return StockPrefs().GetEnhancedInventoryReceiving();
}

using Equalities = std::initializer_list<std::pair<DQEColumn, uint32_t>>;

// All conditions are joined with "and", starting from the vendor. The answer is set in every case
// and is false when the query fails; the status lets a caller tell a failure from a real no.
Util::Status Find(TViewType view, uint32_t vendor, Equalities others, bool& isThere) {
    DQEWrapper query;
    query.SetTrans(view);
    query.SetSelect(kDqeAny);
    DQECondition all = query.SetStatement(kDqeName, kDqeEqual, vendor);
    for (const auto& [column, value] : others)
        all = query.SetStatement(all, kDqeAnd, query.SetStatement(column, kDqeEqual, value));
    query.SetExists(true);
    const Util::Status status = query.DoQuery();
    isThere = status.Succeeded() && query.ResultExists();
    return status;
}

// Looks for a transaction whose "done" column is still false. The name type is asked for as well,
// so the record number is matched as a vendor's. The status is dropped, so a failure counts as
// nothing open.
bool HasOpen(TViewType view, uint32_t vendor, DQEColumn isDone) {
    bool isThere = false;
    Find(view, vendor, {{kDqeNameType, kDqeVendor}, {isDone, false}}, isThere);
    return isThere;
}

// Null for a kind of transaction that has no such query; the caller then answers no.
const char* OpenOrdersQueryFor(TViewType view) {
    if (view == TVIEW_CHECK || view == TVIEW_CCARD) return "FindOpenPOsForChecksAndCreditCardCharges";
    if (view == TVIEW_BILL) return "FindOpenPOsForBills";
    return view == TVIEW_ITEMRECEIPT ? "FindOpenPOsForItemReceipts" : nullptr;
}

}  // namespace

CVendorPurchaseInfoUseDQE::CVendorPurchaseInfoUseDQE(const CName& vendor)
    : m_vendor(uint32_t(vendor.GetRecNum())) {}

bool CVendorPurchaseInfoUseDQE::HasOpenTransOfView(TViewType view) const {
    return HasOpen(view, m_vendor, kDqeIsMatched);
}

bool CVendorPurchaseInfoUseDQE::HasUnpaidBills() const {
    bool isThere = false;
    if (Find(TVIEW_BILL, m_vendor, {{kDqeIsPaid, false}, {kDqeIsPending, false}, {kDqeIsPosted, true}},
             isThere)
            .Failed()) {
        KX_LOG(5, 5)("CVendorPurchaseInfoUseDQE::HasBills can't query for open bills");
    }
    return isThere;
}

bool CVendorPurchaseInfoUseDQE::HasPOs(TViewType view) const {
    return IsEnhanced() ? HasPOsUsingCannedQuery(view) : HasPOsUsingQuery();
}

bool CVendorPurchaseInfoUseDQE::HasPOsUsingQuery() const {
    return !IsEnhanced() && HasOpen(TVIEW_PURCHORD, m_vendor, kDqeIsReceived);
}

bool CVendorPurchaseInfoUseDQE::HasPOsUsingCannedQuery(TViewType view) const {
    constexpr size_t kIsOpen = 2;
    const char* name = OpenOrdersQueryFor(view);
    if (!IsEnhanced() || !name || !m_vendor) return false;
    const auto pDQE = DQE::DQEFactory::GetDQECannedObject(name);
    if (!KX_VERIFY(pDQE)) return false;
    pDQE->SetParameter("paramVendorID", std::to_string(m_vendor).c_str());
    // The query must have run before its rows are read, which the order of the two operands
    // ensures. One row with a nonzero value in the third column is enough for a yes.
    return KX_VERIFY(pDQE->ExecuteQuery().Succeeded()) &&
           std::ranges::any_of(pDQE->GetResultSet(), [](const auto& row) { return row[kIsOpen] != 0; });
}
