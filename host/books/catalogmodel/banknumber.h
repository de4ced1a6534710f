#pragma once
// The number that an account has at its bank, or at a merchant service. It is typed in the account's window.

#include "host/books/catalogmodel/accnt.h"

Util::TString GetBankNum(const CAccnt& account);
