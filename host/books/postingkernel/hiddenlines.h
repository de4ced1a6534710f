#pragma once
// Lines that stand before line 0 of their transaction, where no window reads or saves them: what links gain
// or lose (exchangedifferences.h) or had when they ended (endeddifferences.h), the tax of discounts
// (discountedtaxes.h), and what takes a revaluation back (revaluations.h). Used inside this library.

#include <cstdint>

class BalanceChanges;
class TargType;

void AddHiddenLine(const TargType& line, uint32_t recNum, uint32_t master, BalanceChanges& balances);
void RemoveHiddenLine(uint32_t recNum, BalanceChanges& balances);
void RemoveHiddenLines(uint32_t master, BalanceChanges& balances);  // all of them
