#include "host/books/postingkernel/itemcosts.h"

#include <algorithm>

void ItemCosts::Add(StockMove& move) {
    const bool isAtAverage = move.role >= StockRole::kSold;
    if (isAtAverage && move.quantity.IsNegative()) return Sell(move);
    // Sending the last ones back takes all that the stock is worth, whatever the vendor gives for them.
    const bool takesAll = move.role == StockRole::kBought && !IsGTZero(move.quantity) &&
                          !IsGTZero(m_stock.quantity + move.quantity);
    if (!isAtAverage && (IsGTZero(move.quantity) || (takesAll && move.quantity.IsNegative())))
        m_stock.cost = Bal2Qnty(move.amount) / move.quantity;
    if (takesAll) return Sell(move);
    move.value = isAtAverage ? Qnty2Bal(BalMultiplyQnty(move.quantity, m_stock.cost)) : move.amount;
    Receive(move);
}

// What was short is served first.
void ItemCosts::Receive(StockMove& move) {
    BalType quantity = move.quantity, value = move.value;
    while (IsGTZero(quantity) && !m_shortages.empty()) {
        Shortage& shortage = m_shortages.front();
        const BalType taken = std::min(quantity, shortage.quantity);
        const BalType share = BalScale(value, taken, quantity);
        shortage.sale->value = shortage.sale->value - share;
        shortage.quantity = shortage.quantity - taken;
        value = value - share;
        quantity = quantity - taken;
        if (IsZero(shortage.quantity)) m_shortages.pop_front();
    }
    m_stock.quantity = m_stock.quantity + quantity;
    m_stock.value = m_stock.value + value;
    if (IsGTZero(m_stock.quantity)) m_stock.cost = Bal2Qnty(m_stock.value) / m_stock.quantity;
}

void ItemCosts::Sell(StockMove& sale) {
    const BalType wanted = -sale.quantity, there = std::max(m_stock.quantity, BalType(kBalQuantity, 0)),
                  taken = std::min(wanted, there);
    sale.value = IsZero(taken) ? BalType() : -BalScale(m_stock.value, taken, there);
    m_stock.quantity = m_stock.quantity - taken;
    m_stock.value = m_stock.value + sale.value;
    if (taken < wanted) m_shortages.push_back({&sale, wanted - taken});
}

void ItemCosts::Finish() {
    for (const Shortage& shortage : m_shortages) {
        shortage.sale->value =
            shortage.sale->value - Qnty2Bal(BalMultiplyQnty(shortage.quantity, m_stock.cost));
    }
    m_shortages.clear();
}
