#pragma once
// The window in which the taxes of a transaction are edited one by one. It is not built yet: none opens.

class CTransaction;
class CTransactionForm;

struct CEditSalesTaxForm {
    static void Create(CTransaction*, CTransactionForm*) {}
};
