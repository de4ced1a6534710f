#pragma once
// Pay Sales Tax: shows what is owed to each agency up to a day, and writes a check to each one whose rows the
// user marks. Every check is stored by itself.

#include "host/books/commonkit/datetype.h"

void DoPayTax(DateType32 dueThrough);  // returns when the window has closed; the null date: the last period

void SalesTaxInitMod();
