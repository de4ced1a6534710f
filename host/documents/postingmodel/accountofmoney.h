#pragma once
// Cash goes into a till, checks go to the bank, and cards to where their processor pays: a new transaction
// that brings money proposes the account to which such money went last.

#include "host/books/catalogmodel/accnt.h"

class CCurrency;
class CTransaction;

// By the payment methods on its lines, among the latest of its kind in its currency. The first foreign money
// goes to a bank account of its currency. Not valid: the present account is as good as another.
CAccnt AccountOfSuchMoney(const CTransaction& money);
// False: its account was proposed before somebody else's currency was known.
bool IsForMoneyOfItsCurrency(const CTransaction& money);

// The till: the bank account to which cash went last, in whatever way. What is paid out in cash comes from
// there. Not valid: none ever went to one by itself.
CAccnt AccountOfCash(const CCurrency& currency);

// Of those in the home currency that pay, the one with the most money: nobody writes the company's checks from
// a till.
CAccnt UsualBank();
