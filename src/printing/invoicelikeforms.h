#pragma once
// Printing the forms of a kind that wait for it, in one job and each by its own template. Those that came out
// well lose their mark.

#include "host/ground/base/ids.h"

class CAccnt;

// Invoices and credit memos: those of the account; null or not valid: of the usual one.
void PrintInvoiceLikeForms(const CAccnt* account, TViewType view);
