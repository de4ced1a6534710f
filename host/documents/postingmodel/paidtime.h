#pragma once
// Which recorded time has been paid. The line of a bill or check that was made from it says so, as long as it
// stands there: whoever deletes or voids that transaction still owes the time.

#include "host/books/catalogmodel/timeactivities.h"

class TransTag;

bool ListUnpaidTime(TActList* list, const TActCriteria& criteria);  // false: it can't be read

// When the payee was changed: a line pays for time only if the new one has worked so, or was paid for it
// there already. What the user changes on the line afterwards is still the pay for that time.
void LetGoOfOthersTime(TransTag& purchase, const TransTag& before);

// Inside the save. Another window may have paid the same since these lines were made. `before` is what was
// stored. False: the save is refused.
bool IsTimeStillUnpaid(const TransTag& purchase, const TransTag& before);
