#pragma once
// Landed cost belongs to the one bill that it was spread over.

class TransTag;

// Leaves what the vendor has billed: the items at their own amounts, and no line that offsets the rest.
void TakeOutLandedCost(TransTag& copy);
