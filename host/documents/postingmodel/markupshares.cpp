/*
 * Gathers costs line by line until a markup comes, shares it out among them by their amounts, and
 * starts afresh. The costs are carried from call to call, so one object serves one pass through
 * the lines.
 */
#include "host/documents/postingmodel/markupshares.h"

#include <utility>

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/targtype.h"
#include "host/screen/hostresources/hosttexts.h"

Util::TString TextOfMarkup() {
    constexpr int16_t kMemos = 600, kMarkup = 160;
    return HostText(kMemos, kMarkup);
}

bool IsMarkup(const TargType& line) {
    return line.GetItem().IsEmptyItem() && TextOfMarkup() == line.GetStrMemo();
}

std::vector<MarkupShares::Share> MarkupShares::Add(int32_t row, const TargType& line) {
    if (line.IsSum()) m_costs.clear();  // a subtotal stays the sum of what stands above it
    if (line.IsCostOnSale() && !line.GetIsAtCost()) m_costs.push_back({row, line.GetNetAmount()});
    if (m_costs.empty() || !IsMarkup(line)) return {};
    // Emptied even if nothing can be shared out, so that the next markup doesn't reach these
    // costs.
    std::vector<Share> shares = std::exchange(m_costs, {});
    BalType costs = BalType_ZERO_DOLLAR, left = line.GetNetAmount();
    for (const Share& cost : shares) costs = costs + cost.amount;
    if (IsZero(costs)) return {};
    for (Share& share : shares) {
        const BalType cost = share.amount;
        // Of costs of 10, 5 and -5, the first takes the whole markup; the rest add up to zero, and
        // get nothing instead of a division by zero.
        share.amount = IsZero(costs) ? BalType_ZERO_DOLLAR : BalScale(left, cost, costs);
        left = left - share.amount;  // the last one takes what is left
        costs = costs - cost;
    }
    return shares;
}
