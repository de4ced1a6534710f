#pragma once
// What stands on a printed check and on its voucher.

#include "host/books/postingkernel/transtag.h"
#include "host/documents/pageoutput/slips.h"
#include "host/documents/postingmodel/paidbills.h"

class CTransaction;

// With its window, which may show other bills than were paid before, or null.
PaperCheck PageOfCheck(const TransTag& check, ToldCredits& told, const CTransaction* inWindow = nullptr);
Util::TString CheckAmountPrintValue(const TargType& source);  // in the currency of its account
