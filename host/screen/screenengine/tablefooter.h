#pragma once
// Totals below a table whose columns come and go.

#include <cstdint>
#include <initializer_list>

struct TevraTableTag;

// Puts the footer's fields, from the one with id 1 on, below these columns, which lie to the right of the one
// that stretches. The field of a hidden column is hidden.
void TableAlignFooter(TevraTableTag* table, std::initializer_list<int16_t> columns);
