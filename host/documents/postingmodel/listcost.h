#pragma once
// What a purchase does to the list of items: a new cost may become its item's, and the price follow it.

#include <cstdint>
#include <functional>

#include "host/ground/baseruntime/baltype.h"

class CItem;

// The item is locked for no longer than this. Where somebody else has it, the user hears of that.
void ChangeListedItem(int32_t recNum, const std::function<void(CItem&)>& change);
void PutCostInList(int32_t item, const BalType& cost, bool movesPrice);
