#pragma once

class TransTag;

// Payments wait in Undeposited Funds for their deposit. Money that is transferred from there to the bank
// takes along those that come to its amount: else somebody deposits them once more. Inside a save
// (CTransaction::StoreWithSave).
bool TakePaymentsAlong(const TransTag& transfer);

// The bank has taken a check back, as that transfer had brought it there.
bool LetsGoOfBouncedCheck(const TransTag& transfer, const TransTag& now);
