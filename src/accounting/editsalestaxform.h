#pragma once
// Edit Tax Totals: the taxes of a transaction one by one, whose amounts the user may type in place of the
// computed ones. The transaction gets them with OK; saving it stays the business of its window.

#include "host/ground/base/system.h"

class CTransaction;
class CTransactionForm;

struct CEditSalesTaxForm {
    // 0: closed with OK; 1: cancelled; negative: it was not opened.
    static HRESULT Create(CTransaction* transaction, CTransactionForm* caller);
};
