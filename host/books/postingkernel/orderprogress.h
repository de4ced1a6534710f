#pragma once
// What is left of an order, for purchase orders, sales orders and estimates alike. A line of a receipt, a
// bill or an invoice names the order's line that it takes over (TargType::SetTargToLink, SetLinkType), and
// everything else follows from those links, at once after every save, void and deletion.
//
// With enhanced receiving, goods are received and billed apart: a bill's link to an order (kLinkOrderBill)
// counts as billed, and a link between a receipt and a bill (kLinkReceiptBill, made by the later of the two)
// also counts for the order behind the earlier one.

#include <set>

#include "host/books/postingkernel/links.h"

// In base units of the item, or in money for a line without a quantity; never negative. Subtotals, groups'
// heads and ends, percentages and taxes have nothing to take over: all is zero for them.
struct OrderProgress {
    BalType ordered;
    BalType received;   // for a sales order: invoiced. May exceed what was ordered
    BalType billed;     // of a purchase
    BalType purchased;  // of a sales order: put on purchase orders
    bool isByAmount = false;
    bool isClosed = false;  // by hand, TargType::SetIsClosed

    BalType Left() const { return LeftAfter(received); }  // never below zero, and zero when it is closed
    BalType LeftToBill() const { return LeftAfter(billed); }
    bool IsInFull() const { return received >= ordered; }

  private:
    BalType LeftAfter(const BalType& taken) const;
};
// In base units. A sale whose quantity was emptied has the amount of one; a purchase receives none.
BalType QuantityTakenBy(const TargType& line);

// Of a stored line. `except`: what that transaction has taken does not count, as while it is edited.
OrderProgress ReadOrderProgress(uint32_t line, uint32_t except = 0);

enum class OrderState : int32_t { kOpen = 0, kInFull = 1, kClosed = 2 };
// `lineAt(row)` is null after the last one.
template <class LineAt>
OrderState StateOfOrderLines(LineAt lineAt) {
    bool isAnyOrdered = false, isInFull = true;
    for (int32_t row = 0; const auto* line = lineAt(row); ++row) {
        const OrderProgress progress = line->GetProgress();
        if (IsNonZero(progress.Left())) return OrderState::kOpen;
        isAnyOrdered |= IsNonZero(progress.ordered);
        isInFull &= progress.IsInFull();
    }
    return !isAnyOrdered ? OrderState::kOpen : isInFull ? OrderState::kInFull : OrderState::kClosed;
}
OrderState ReadOrderState(uint32_t master);
bool IsOrderTakenOver(uint32_t master);  // in part at least
bool HasOpenOrdersOf(int32_t item, TViewType view, int32_t name);

// Left on all open orders of that kind; site 0: at all sites.
BalType QuantityOnOrder(TViewType view, int32_t item, int32_t site = 0);
bool HasOpenOrders(TViewType view, int32_t name);
// The cost was bought for an order of the same customer, which bills it, unless that was closed before it
// billed anything.
bool IsBilledByOrder(uint32_t cost);

// --- Inside this library ---
bool IsTakenOverLater(const TargType& line);
// Also that of the order's line behind a receipt or bill, and of the others that share it; answers their
// lines.
std::set<uint32_t> StoreOrderProgress(uint32_t line);
void StoreAllOrderProgress();  // of lines that were put into the company file without a save
