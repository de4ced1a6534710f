#pragma once
// A customer who pays for costs sees their prices with the markup in them, not what was added. In the books,
// and in the window, the markup keeps its own line.

#include <vector>

#include "host/ground/baseruntime/baltype.h"

class CTransaction;

// For each row what is added to it on paper. The markup's own row loses all that the costs above it take.
std::vector<BalType> SharesOfMarkup(const CTransaction& sale);
