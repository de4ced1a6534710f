#pragma once
// An adjustment of a quantity keeps its difference, not what was counted. Whoever enters, changes or deletes
// something of before it therefore changes how much there was after it, and only he knows whether that had
// been counted: he is told once, with the way to set it right.

#include <vector>

#include "host/ground/base/tstring.h"

class TransTag;

// Asked before anything is stored. Empty: nothing that it moves was adjusted later. `stored` null: it is new.
Util::TString TellLaterAdjustments(const TransTag* stored, const TransTag& saved);
// So for new ones of one day, which are stored already.
Util::TString TellLaterAdjustments(const std::vector<const TransTag*>& created);
