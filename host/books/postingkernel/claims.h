#pragma once
// A line that uses up a part of another transaction (an order, a cost) was offered what was left of it at
// that moment. Another window may have taken the same since, for the lock that the line holds keeps out other
// programs alone. So the save asks once more.

#include <cstdint>

#include "host/books/postingkernel/links.h"
#include "host/ground/base/lockinfo.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;
class TransTag;

// What the lock of a line's link tells. Without one, the line was stored or copied with its link.
struct LinkMoment {
    bool isHeld = false;
    uint32_t master = 0;                  // of the linked line
    uint32_t lastNumber = UINT32_MAX;     // what was stored since has higher ones
    LockReturnType state = kLockGranted;  // or the linked line was changed or deleted since
};
LinkMoment MomentOfLink(const TargType& line);
// The number of the moment when the line took what it has: when it was new, or took more.
uint32_t NumberOfClaim(uint32_t line);
// Of a line that is counted by quantity, or by amount.
BalType TakenBy(const TargType& line, bool isByAmount);

// --- Inside this library ---
// False: the save is refused, in words for the user. `previous` is what was stored before, null for a new
// one. Lines whose order was deleted meanwhile let go of it.
bool AreOrdersStillLeft(const TransTag* previous, TransTag& saved);
