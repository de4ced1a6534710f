#pragma once
// Asks the bank not to carry out a payment that was made online.

class CTransaction;
struct TEditTag;

// Both always answer true: the user has heard what became of it.
bool TEditStopPayment(TEditTag* edit);
bool TEditStopPayment(CTransaction* transaction);
