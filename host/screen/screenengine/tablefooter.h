#pragma once
// Totals below a table whose columns come and go.

struct TevraTableTag;

// The footer says under which column each total stands (`under` and its id). The total of a hidden column is
// hidden.
void TableAlignFooter(TevraTableTag* table);
