#pragma once
// What is owed for each payroll item: what paychecks have credited, less what liability checks have paid.
// Every save and deletion keeps the sums, so the answer takes as long after years of paychecks as after one.
// A payment counts from the end of the period that it pays for, also when the check is dated later.
//
// What else stands on the liability account names no item. Owed from before, or come back from the agency, it
// is what was paid for an item beyond its paychecks. Paid by an ordinary check, it is taken off what is owed.

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

class CCPayItem;
class TargType;

bool IsPayrollLiabilityLine(const TargType& line);  // it stands on the liability account of its item

BalType GetPayrollDue(const CCPayItem& item, DateType32 through);
// Of its first paycheck since it was last paid; zero: there is none.
DateType32 GetPayrollDueSince(const CCPayItem& item);
// On which paychecks held something back; zero: there is none.
DateType32 GetLastPayday(const CCPayItem& item, DateType32 through);
DateType32 GetNextPayday(DateType32 after);
