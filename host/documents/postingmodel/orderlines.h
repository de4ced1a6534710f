#pragma once
// The lines of orders, as invoices and purchase orders take them over.

#include <vector>

#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"

class CItemTarget;
class CName;
class CTransaction;

// While the user chooses.
struct OfferedLine {
    TargType line;  // a copy, linked to the order's own line, whose lock it holds
    OrderProgress progress;
    BalType quantity = refBalEmptyQty();  // to be taken, in base units
    bool isSelected = false;

    bool IsCounted() const { return IsNonZero(progress.ordered) && !progress.isByAmount; }
    BalType InItsUnit(const BalType& baseUnits) const;
    void SetInItsUnit(const BalType& units);
};

// A subtotal, a percentage, the first or last line of a group: it is worked out wherever it stands.
bool FollowsOtherLines(const TargType& line);

// Of the group that the line begins, something was received, billed or invoiced: it stays that group.
bool IsGroupTakenOver(const CTransaction& order, const CItemTarget& first);

// A part of what was ordered, in the unit of the line and with its sign; empty where nothing is counted.
BalType QuantityOfOrder(const TargType& line, const OrderProgress& progress, const BalType& baseUnits);

// Of the line's item at its place and in its unit; empty for what is not kept in stock.
BalType QuantityOnHandFor(const TargType& line, DateType32 date);
BalType QuantityAvailableFor(const TargType& line,
                             DateType32 date);  // less what the company counts as promised
BalType QuantityHeld(int32_t item, int32_t site, DateType32 date);  // that is what it does; site 0: at all

void CopyLink(const TargType& from, TargType& to);                      // with its lock
std::vector<uint32_t> LinesLinkedTo(uint32_t line, LinkTypeType type);  // stored ones, the oldest first

// The first transaction to which one of its lines is linked that way, with `wanted` only that one; 0 none.
uint32_t FindLinkedTransaction(const TransTag& trans, LinkTypeType type, uint32_t wanted = 0);

// Lines that come from somebody else's orders stay on a sale, but no longer for those.
bool IsOfOthersOrder(const TargType& line, const CName& customer);

// Lines that have left their order with another name stay on the document, and belong to it again when that
// name returns. For each ordered line the one that is most like it; null: none has its item.
std::vector<TargType*> FindReturned(const std::vector<const TargType*>& ordered, const TransTag& document);
