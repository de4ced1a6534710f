#include "host/documents/templatedesigns/printedmarkup.h"

#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formcolumns.h"

namespace {

// Costs that are printed as one line have their markup in it already.
const CSalesItemTarget* CostAt(const CTransaction& sale, int32_t row) {
    auto* line = dynamic_cast<const CSalesItemTarget*>(sale.GetItemTarget(row));
    return line && line->IsBilledCost() && !line->IsPrintedTogether() ? line : nullptr;
}

bool IsMarkup(const CTransaction& sale, int32_t row) {
    auto* line = dynamic_cast<const CSalesItemTarget*>(sale.GetItemTarget(row));
    return line && !line->IsPrintedTogether() && IsMarkupOnCosts(*line);
}

// A subtotal stays the sum of what stands above it.
bool EndsCosts(const CTransaction& sale, int32_t row) {
    return IsMarkup(sale, row) || PrintedLine{*sale.GetItemTarget(row), true, nullptr, {}}.IsSum();
}

}  // namespace

std::vector<BalType> SharesOfMarkup(const CTransaction& sale) {
    std::vector<BalType> shares(size_t(sale.GetItemTargetCount()), BalType_ZERO_DOLLAR);
    for (int32_t markup = 0; markup < sale.GetItemTargetCount(); ++markup) {
        if (!IsMarkup(sale, markup)) continue;
        int32_t first = markup;
        BalType costs = BalType_ZERO_DOLLAR;
        while (first > 0 && !EndsCosts(sale, first - 1)) {
            if (const auto* cost = CostAt(sale, --first)) costs = costs + cost->GetAmount();
        }
        if (IsZero(costs)) continue;
        BalType left = sale.GetItemTarget(markup)->GetAmount();
        shares[size_t(markup)] = -left;
        for (int32_t row = first; row < markup; ++row) {
            const auto* cost = CostAt(sale, row);
            if (!cost || IsZero(costs)) continue;
            const BalType share =
                BalScale(left, cost->GetAmount(), costs);  // the last one takes what is left
            shares[size_t(row)] = share;
            left = left - share;
            costs = costs - cost->GetAmount();
        }
    }
    return shares;
}
