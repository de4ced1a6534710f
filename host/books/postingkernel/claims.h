#pragma once
// A line that comes from an order was offered what was left of it at that moment. Another window may have
// taken the same since, for the lock of the order keeps out other programs alone. So the save asks once more.
// Used inside this library.

class TransTag;

// False: the save is refused, in words for the user. `previous` is what was stored before, null for a new
// one.
bool AreOrdersStillLeft(const TransTag* previous, const TransTag& saved);
