#pragma once
// What a save would make of serial numbers that cannot be: a piece is in stock once, and is sold once. A line
// is checked when it is typed; here the books say it again when it is stored, for whoever has bought, sold or
// brought back the same piece meanwhile, and for what nobody has typed. Of a lot no more is taken than it
// holds.

#include <vector>

#include "host/ground/base/ids.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class TransTag;

struct NumberFault {
    enum Kind { kEnteredTwice, kInStockAlready, kNotInStock };
    Kind kind;
    int32_t item;
    Util::TString number;
    bool isOnLine;  // else it comes back, or is missing, because the transaction no longer has it
    BalType held = refBalEmptyQty();  // of a lot that has too few: what was there
};

// `stored` is the transaction as it was, null for a new one; `saved` is null when it is deleted.
std::vector<NumberFault> FindNumberFaults(const TransTag* stored, const TransTag* saved);

// The company doesn't take it, whatever the user says. The save itself refuses these.
bool IsRefused(const NumberFault& fault, TViewType view);
// "Serial number P1 (Phone) is in stock already: Credit Memo 3 has brought it in."
Util::TString DescribeNumberFault(const NumberFault& fault, uint32_t master);  // that of the save

bool RequiresNumbers(TViewType view);  // for the items that must have them
