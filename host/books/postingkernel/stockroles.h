#pragma once
// What a line of a transaction does to the stock of its item. Costing, serial numbers and the checks for
// shortages all ask here, for stored lines and for those that are being entered.

#include "host/ground/base/ids.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;
class TransTag;

enum class StockRole {
    kNone,
    kMoved,  // from one place to another, nothing else
    // At the amount of the line
    kBought,    // or sent back to the vendor
    kRevalued,  // by an adjustment of the value
    kBuilt,     // the assembly, on line 0 of its build
    // At the average cost, which the save works out
    kSold,     // or taken back from the customer
    kCounted,  // by an adjustment of the quantity
    kUsed,     // a component of a build
};

// What tells the role of an ordinary line with an item that is kept in stock.
struct StockLineMarks {
    TViewType view;
    bool isSource, isSale, isPurchase, isValueAdjustment;
};
StockRole StockRoleOf(const StockLineMarks& marks);
// Of a line in its transaction. kNone also where that doesn't post, and where nothing moves.
StockRole StockRoleOf(const TargType& line);

inline bool MovesStock(const TargType& line) {
    return StockRoleOf(line) > StockRole::kMoved;
}
// A machine that a customer gives in part payment is a sale below zero, and worth what he is allowed for it,
// unless others cost less.
bool IsTakenInPayment(const TargType& line);
// The cost is not the line's own amount: it stands on two lines that the transaction adds for this one.
bool HasCostLines(StockRole role, const BalType& quantity, const BalType& amount);

// A sale without a quantity stands for one unit, and so does a purchase that has an amount. The lines note it
// before they are checked or stored; one that was stored keeps to what it noted then.
void NoteImpliedQuantities(const TransTag& trans);
BalType MovedQuantity(const TargType& line);  // + into the stock, - out of it
