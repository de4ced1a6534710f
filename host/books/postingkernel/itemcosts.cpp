#include "host/books/postingkernel/itemcosts.h"

#include <algorithm>
#include <utility>

void ItemCosts::Add(StockMove& move) {
    if (move.comesBack) {
        m_out = &move;
        move.value = move.amount;
        return;
    }
    if (const StockMove* out = std::exchange(m_out, nullptr)) return TakeBack(move, *out);
    const bool isAtAverage = move.role >= StockRole::kSold;
    if (isAtAverage && move.allowed.HasFigure()) return TakeInPayment(move);
    if (isAtAverage) return move.quantity.IsNegative() ? Sell(move) : ReceiveAtAverage(move);
    if (!move.keepsAmount && move.role == StockRole::kRevalued) return Revalue(move);
    if (!move.keepsAmount && move.role == StockRole::kBought && !IsGTZero(move.quantity))
        return SendBack(move);
    if (!move.keepsAmount && move.role == StockRole::kBought && move.amount.IsNegative())
        return ReceivePaid(move);
    if (IsGTZero(move.quantity)) NotePrice(move);
    move.value = move.amount;
    Receive(move);
}

const BalType& ItemCosts::CostOf(StockMove& move) const {
    if (m_stock.cost.HasFigure()) return m_stock.cost;
    if (!move.guess.HasFigure() || move.guess.IsNegative())
        move.guess = m_usualCost.HasFigure() ? m_usualCost : BalType(kBalQuantity, 0);
    return move.guess;
}

BalType ItemCosts::AtAverage(StockMove& move) const {
    return IsGTZero(m_stock.quantity) ? BalScale(m_stock.value, move.quantity, m_stock.quantity)
                                      : Qnty2Bal(BalMultiplyQnty(move.quantity, CostOf(move)));
}

void ItemCosts::ReceiveAtAverage(StockMove& move) {
    const bool isKnown = m_stock.cost.HasFigure();
    move.value = AtAverage(move);
    Receive(move);
    if (!isKnown && IsZero(move.value)) m_stock.cost = refBalEmptyQty();
}

// An old machine is worth less than a new one, and faulty goods that are swapped earn nothing.
void ItemCosts::TakeInPayment(StockMove& move) {
    const BalType cost = AtAverage(move);
    move.value = IsGTZero(cost) ? std::min(cost, move.allowed) : move.allowed;
    m_stock.cost = Bal2Qnty(move.value) / move.quantity;
    Receive(move);
}

// Whoever pays for being rid of goods says nothing about what they cost.
void ItemCosts::NotePrice(const StockMove& move) {
    const BalType price = Bal2Qnty(move.amount) / move.quantity;
    if (!price.IsNegative()) m_stock.cost = price;
}

// Goods for which the vendor gives money take from the value of the others what there is.
void ItemCosts::ReceivePaid(StockMove& move) {
    move.value = std::max(move.amount, std::min(-m_stock.value, BalType_ZERO_DOLLAR));
    Receive(move);
}

void ItemCosts::Receive(StockMove& move) {
    BalType quantity = move.quantity, value = move.value;
    Serve(quantity, value);
    Hold(quantity, value);
}

// What was short is served first, and takes its share along.
void ItemCosts::Serve(BalType& quantity, BalType& value) {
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
}

void ItemCosts::Hold(const BalType& quantity, const BalType& value) {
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

// The vendor gives what he gives. The last ones take all that the stock is worth; of a stock that is worth
// less than that they go at its average.
void ItemCosts::SendBack(StockMove& move) {
    const bool takesAll = !IsGTZero(m_stock.quantity + move.quantity);
    if (takesAll && move.quantity.IsNegative()) NotePrice(move);
    if (takesAll || (m_stock.value + move.amount).IsNegative()) return Sell(move);
    move.value = move.amount;
    Hold(move.quantity, move.value);
}

void ItemCosts::Revalue(StockMove& change) {
    const BalType left = m_stock.quantity - GetShort() + change.quantity;
    if (IsGTZero(change.quantity) && !m_shortages.empty()) return CountOverShortage(change, left);
    if (!IsGTZero(left)) return Sell(change);
    change.value = ValueAfter(change, left) - m_stock.value;
    Hold(change.quantity, change.value);
}

// All that changes is the value of the goods that it is about.
void ItemCosts::TakeBack(StockMove& goods, const StockMove& out) {
    const BalType more = goods.amount + out.amount;
    StockMove change{StockRole::kRevalued, BalType(kBalQuantity, 0), more, {}, goods.quantity, more};
    Revalue(change);
    goods.value = change.value - out.value;
}

// When some of the goods turn out to have gone before, the rest keeps its share of what was said of all.
BalType ItemCosts::ValueAfter(const StockMove& change, const BalType& left) const {
    const BalType& valued = change.valuedQuantity;
    const BalType before = valued - change.quantity;
    BalType value = m_stock.value + change.amount;
    if (!IsGTZero(change.quantity) && left < valued && IsGTZero(before)) {
        const BalType atAverage = BalScale(change.valuedAmount - change.amount, valued, before);
        value = BalScale(m_stock.value, left, m_stock.quantity) +
                BalScale(change.valuedAmount - atAverage, left, valued);
    }
    return std::max(value, BalType_ZERO_DOLLAR);
}

// A count that finds goods where some were sold too early: it says what those that it found are worth.
void ItemCosts::CountOverShortage(StockMove& count, const BalType& left) {
    BalType quantity = count.quantity, value = count.value = std::max(count.amount, BalType_ZERO_DOLLAR);
    BalType kept = BalType_ZERO_DOLLAR;
    if (IsGTZero(left)) {
        kept = IsGTZero(count.valuedQuantity) ? BalScale(count.valuedAmount, left, count.valuedQuantity)
                                              : BalScale(value, left, quantity);
        kept = std::clamp(kept, BalType_ZERO_DOLLAR, value);
        quantity = quantity - left;
    }
    value = value - kept;
    Serve(quantity, value);
    if (IsGTZero(left)) Hold(left, kept);
}

BalType ItemCosts::GetShort() const {
    BalType all(kBalQuantity, 0);
    for (const Shortage& shortage : m_shortages) all = all + shortage.quantity;
    return all;
}

void ItemCosts::Finish() {
    for (const Shortage& shortage : m_shortages) {
        shortage.sale->value =
            shortage.sale->value - Qnty2Bal(BalMultiplyQnty(shortage.quantity, CostOf(*shortage.sale)));
    }
    m_shortages.clear();
}
