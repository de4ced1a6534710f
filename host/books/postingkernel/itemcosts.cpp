#include "host/books/postingkernel/itemcosts.h"

#include <algorithm>

void ItemCosts::Add(StockMove& move) {
    if (move.isSale && move.quantity.IsNegative()) return Sell(move);
    if (move.isSale) move.value = Qnty2Bal(BalMultiplyQnty(move.quantity, m_stock.cost));  // it came back
    if (!move.isSale && IsGTZero(move.quantity)) m_stock.cost = Bal2Qnty(move.value) / move.quantity;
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
