#pragma once
// Finds the stored lines that criteria let in.

#include <cstdint>
#include <functional>
#include <vector>

class TargType;
struct TCritType;

// By date, then record number. `master`: only among the lines of that transaction. A criterion with a value
// that means nothing here fails a Verify.
std::vector<uint32_t> FindLines(const TCritType& criteria, uint32_t master = 0);

// Reads many lines with one question, in no order: each into the next that is handed over.
void ReadLines(const std::vector<uint32_t>& lines, const std::function<TargType&()>& next);
