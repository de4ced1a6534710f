#pragma once
// Forms that are marked to be printed later, by the numbers of their transactions.

#include <vector>

#include "host/ground/base/ids.h"

// In one job, each by its own template. Answers those that are on paper now.
std::vector<uint32_t> PrintStoredForms(const std::vector<uint32_t>& masters, TViewType view);
// One that somebody is changing keeps its mark.
void TakeBackPrintMarks(const std::vector<uint32_t>& masters, TViewType view);
