#pragma once
// The discounts and write-offs that payments give. They are no money: a charge that is lowered, voided,
// deleted or gets another name can't leave them to the payer as a credit, so they shrink with it, or go; and
// they are worth what that part of their charge is worth. Used inside this library.

#include <cstdint>
#include <set>

class TargType;

bool IsSameCharge(const TargType& before, const TargType& now);  // to whatever is given on it

// Their lines on receivables or payables, which are linked to the charge.
std::set<uint32_t> DiscountsOn(uint32_t charge);

// Inside the save that has changed their links or charges. False: nothing may be stored.
bool FitDiscounts(const std::set<uint32_t>& discounts, uint32_t savedMaster);
