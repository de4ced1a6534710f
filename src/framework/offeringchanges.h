#pragma once
// Buttons and commands that would change a void do nothing more; whoever types in one of its fields is told.

class CTransactionForm;

void OfferChanges(CTransactionForm& form);  // when it shows another record, or its own was voided
