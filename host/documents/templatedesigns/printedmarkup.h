#pragma once
// What a printed form adds to the prices of costs in place of a markup beside them (markupshares.h).

#include <vector>

#include "host/ground/baseruntime/baltype.h"

class CTransaction;

// For each row what is added to it on paper. The markup's own row loses all that the costs above it take.
std::vector<BalType> SharesOfMarkup(const CTransaction& sale);
