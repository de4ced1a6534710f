#pragma once

class TransTag;

// Payments wait in Undeposited Funds for their deposit. A transfer or journal entry that takes money out of
// there takes them along, else somebody deposits them once more: those that come to its amount, or the oldest
// ones and a part of the last, the rest of which goes on waiting. No more than what waits can go to a bank.
// Inside a save (CTransaction::StoreWithSave); `previous` is what was stored before, or a blank one.
bool TakePaymentsAlong(const TransTag& previous, const TransTag& saved);
