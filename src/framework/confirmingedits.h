#pragma once
// The questions between a changed transaction and the next step.

#include "host/screen/screenengine/formanswers.h"

class CTransaction;
class CTransactionForm;

// May the transaction be left, and are its changes to be recorded? The transaction's own questions come
// first, then the general one, when the user wants to be asked or `alwaysAsk` says so. Of the two other
// flags the first is for a stored transaction that is left for another one, the second for one never
// recorded. The form may be null.
FormQueryCloseActionType TxnOkToEdit(CTransaction* transaction, bool movingOn, bool alwaysAsk,
                                     bool movingOnFromNew, CTransactionForm* form);

// Every successful save of a window calls it: services outside learn of a transaction that was voided only
// once that is stored.
void TxnTellServicesOfVoid(CTransaction* transaction);

// Which text tells that there are lines without a class.
enum EClassMissingMsg : int32_t {
    kClassMissingOnLines = 0,
    kClassMissingOnItems = 1,
    kClassMissingOnAccounts = 2,
    kClassMissingOnTransaction = 3,
    kClassMissingOnPayments = 4,
};
bool TxnDisplayClassMissingPrompt(EClassMissingMsg kind);  // true: record without
