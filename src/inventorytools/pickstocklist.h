#pragma once
// The list with which one walks the shelves: what a sales order or a build takes from them, or what a bill
// brings, sorted by site and bin.

#include "host/screen/commandshell/printlists.h"

class CTransaction;

void PrintPickStockList(CTransaction* transaction, HWND window);

// Answers PListResPrint for a CTransaction. The rows are gathered when the titles are asked for.
char* PrintPickStockListProc(void* transaction, PListMsgTag message, int32_t row, int64_t parameter);
