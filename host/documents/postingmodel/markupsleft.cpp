/*
 * Keeps markups in step with the costs they were put on. FollowCost passes a changed cost on to
 * the markup below it. MarkupsLeft notes each markup with its costs and their shares while all
 * lines are there, and Settle compares this with what remains. Lines are kept by pointer, since
 * rows move when others are deleted.
 */
#include "host/documents/postingmodel/markupsleft.h"

#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/markupshares.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salestransaction.h"

static CSalesItemTarget* LineAt(const CSalesTransaction& sale, int32_t row) {
    return static_cast<CSalesItemTarget*>(sale.GetItemTarget(row));
}

void FollowCost(CSalesTransaction& sale, const CSalesItemTarget& cost) {
    const TransTag& lines = *sale.GetTEditHandle()->t;
    const int32_t changed = sale.GetTargetRow(&cost);
    MarkupShares markups;
    for (int32_t row = 0; row < sale.GetItemTargetCount(); ++row) {
        const TargType& line = *lines.GetTarget(1 + row);
        // Copied before Add, which empties its costs at a subtotal or a markup, the very lines
        // where they are needed.
        const std::vector<MarkupShares::Share> costs = markups.GetCosts();
        markups.Add(row, line);
        // The rows down to the changed one are still passed to Add, for the sum needs the costs
        // above it, too.
        if (row <= changed || !(line.IsSum() || IsMarkup(line))) continue;
        BalType sum = BalType_ZERO_DOLLAR;
        for (const MarkupShares::Share& each : costs) sum = sum + each.amount;
        // A subtotal that comes first ends the search: no markup further down was put on this
        // cost.
        if (!line.IsSum()) LineAt(sale, row)->FollowCosts(sum);
        return;
    }
}

MarkupsLeft::MarkupsLeft(CSalesTransaction& sale) : m_sale(sale) {
    const auto lineAt = [&](int32_t row) { return LineAt(sale, row); };
    const TransTag& lines = *sale.GetTEditHandle()->t;
    MarkupShares markups;
    for (int32_t row = 0; row < sale.GetItemTargetCount(); ++row) {
        const std::vector<MarkupShares::Share> costs = markups.GetCosts();
        const std::vector<MarkupShares::Share> shares = markups.Add(row, *lines.GetTarget(1 + row));
        // Shares are missing where the costs add up to zero; each cost is then noted below with a
        // share of zero.
        if (costs.empty() || !IsMarkupOnCosts(*lineAt(row))) continue;
        Markup& markup = m_markups.emplace_back(Markup{lineAt(row), {}});
        for (size_t n = 0; n < costs.size(); ++n)
            markup.costs.push_back(
                {lineAt(costs[n].row), n < shares.size() ? shares[n].amount : BalType_ZERO_DOLLAR});
    }
}

bool MarkupsLeft::IsThere(const CSalesItemTarget* line) const {
    return m_sale.GetTargetRow(line) >= 0;
}

void MarkupsLeft::Settle() {
    for (const Markup& markup : m_markups) Settle(markup);
}

void MarkupsLeft::Settle(const Markup& markup) {
    std::vector<CSalesItemTarget*> left;
    BalType share = BalType_ZERO_DOLLAR, costs = BalType_ZERO_DOLLAR;
    for (const Cost& cost : markup.costs) {
        // Has to come before any use of the line, which may be gone.
        if (!IsThere(cost.line)) continue;
        left.push_back(cost.line);
        share = share + cost.share;
        costs = costs + cost.line->GetAmount();
    }
    if (left.size() == markup.costs.size() && IsThere(markup.line)) return;
    if (!IsThere(markup.line)) {
        for (CSalesItemTarget* cost : left) cost->SetAtCost(true);  // the next markup isn't put on them
    } else if (left.empty()) {
        m_sale.DeleteTargetsAt(m_sale.GetTargetRow(markup.line), 1);
    } else if (!markup.line->HasOwnPrice()) {
        // If 10.00 stood on costs of 60 and 40 and the first is gone, the share is now 4.00 and
        // the costs 40.
        markup.line->SetShareOfCosts(share);
        markup.line->FollowCosts(costs);
    }
}
