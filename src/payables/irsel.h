#pragma once
// Enter Bill for Received Items: the user chooses an item receipt, and the bill window opens on it as a bill.
// From that choice until the bill is saved or given up, the receipt is locked.

#include <cstdint>

class CName;
struct TEditTag;

void ReceiveBillForItems(const CName& vendor, int32_t menuCommand);
bool ItemRcptSelect(const CName& vendor, TEditTag* edit);  // true: the record holds the receipt, locked
