#pragma once
// Asks for a period, and puts the time that the payee has recorded in it on the purchase as item lines.

#include "host/books/commonkit/datetype.h"

class CPurchaseTransaction;

// The lines come from that row on. Answers kObjOk, and then the period, only when they were put there: its
// end is what the payee counts as paid until.
int16_t RunSelectTimeForm(CPurchaseTransaction* purchase, DateType32* start, DateType32* end, uint32_t row);
