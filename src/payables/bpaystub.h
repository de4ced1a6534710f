#pragma once
// Printing the stubs of bill payments: a page for the vendor that says which bills were paid.

class CAccnt;

// The window in which the user chooses among the payments from a bank or card account.
void OpenPrintBillPmtStubs(const CAccnt& account);
