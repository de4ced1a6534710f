#pragma once
// Serial and lot numbers as the checks of lines compare them and as their messages show them.

#include <set>
#include <vector>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

using NumberSet = std::set<Util::TString>;

NumberSet FindUsedTwice(std::vector<Util::TString>& numbers);  // sorts them

// A text, and below it the first ten of the numbers.
Util::TString WithNumbers(Util::TString text, const NumberSet& numbers);

uint64_t UnitsIn(const BalType& quantity);  // whole ones, bought or sold
