#pragma once
// Whether there is enough in stock for a line of a sale. Who sells more than there is hears it once for each
// line, and goes on.

#include "host/ground/base/editrecord.h"

// Lines count from 1 in the edit record; the quantity is signed like the line's, so that a sale is negative.
// False: the line is short, and the user has been told now or before.
unsigned char InvoiceCheckInventory(TEditTag* edit, int line, BalType quantity);

// A register has no place for the serial or lot numbers of an item.
void WarnAboutSerialOrlotNumbers(TEditTag* edit, int line);

// While it lives no line warns: many are added at once.
class WithoutStockWarnings {
  public:
    WithoutStockWarnings();
    WithoutStockWarnings(const WithoutStockWarnings&) = delete;
    WithoutStockWarnings& operator=(const WithoutStockWarnings&) = delete;
    ~WithoutStockWarnings();
};
