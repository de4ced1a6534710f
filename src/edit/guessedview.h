#pragma once
// Which kind of transaction a line is: when it is entered in an account register, and when a stored one is
// loaded, since older ones may carry another kind than their accounts and amounts tell.

#include "host/ground/base/editrecord.h"

class TargType;

// With view 0 the accounts and amounts alone decide.
TViewType TEditGetGuessedViewFromTarget(const TargType* line, TViewType view, const TransTag* trans);
TViewType TEditGetGuessedView(const TEditTag* edit);
void TEditGuessView(TEditTag* edit);  // the record takes the answer
