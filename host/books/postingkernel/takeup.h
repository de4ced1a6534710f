#pragma once
// Others store more about a transaction that a user is changing: it was paid, received or billed.

class TransTag;

// `edited` takes that up, except where it was changed too, and can be saved as if it had been read now.
// `asRead` is the transaction as it was before the changes. False: it has other lines now, and both stay.
bool TakeUpStored(TransTag& edited, TransTag& asRead, const TransTag& stored);
