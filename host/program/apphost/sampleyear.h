#pragma once
// A year of business in the sample company: stock that came in, invoices, and what customers have paid.

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

// On which the books of the sample company begin.
DateType32 SampleBeginning();

class CItemTarget;
void PutInSampleBin(CItemTarget& line);  // the place that its item was delivered to

bool MakeSampleYear();

BalType SampleBankBalance();
bool DrawSampleProfit(const BalType& kept);  // what the bank account has beyond that is the owners'
