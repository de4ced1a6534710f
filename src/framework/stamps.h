#pragma once
// The stamps on sales forms: PAID with the date of the last payment, and the one of invoices that are past
// due. Each window decides when it shows them; what the stamps say is found here.

#include "host/books/commonkit/drawing.h"
#include "host/ground/base/tstring.h"

class CTransaction;

bool IsPastDueStampFeatureEnabled();  // the maker can switch it off from outside
bool TxnUtilIsPastDue(CTransaction* transaction);

void TxnUtilGetLatestPaymentDateString(CTransaction* transaction, Util::TString& date);  // of none: empty

// All stamps share one font: whoever asked first decides how large it is. Each window gives it back when it
// closes.
HFONT TxnUtilGetPaidDateFont(bool large);
void TxnUtilDestroyPaidDateFont();

// Copies the stamp and writes the date into the copy. False: there is no date on it.
bool TxnUtilWriteDateInPAIDBitmap(HBITMAP stamp, HBITMAP copy, HFONT font, Util::TString& date, bool large);
