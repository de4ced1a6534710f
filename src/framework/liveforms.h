#pragma once
// A window's reference value may be anything, and a form may have a window procedure of its own.

bool IsTransactionForm(const void* referenceValue);  // a CTransactionForm that exists
