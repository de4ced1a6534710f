#pragma once
// The window that changes the sales prices of many items at once.

#include "host/books/catalogmodel/item.h"

void ItemUpdInitMod();
void DoAdjustPrices(KxEnumerations::ItemTypeType type);  // of the items that it lists first
