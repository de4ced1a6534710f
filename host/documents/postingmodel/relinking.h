#pragma once
// What was paid is open again when a bill, an invoice or a credit falls below it, or gets another name or
// account. The user hears of that before he records such a change.

#include "host/ground/base/answers.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class CTransaction;

// kAnswerYes: go on. With `asking` its question takes the place of "record your changes?", which `handled`
// tells.
YNC_Tag ConfirmRelink(CTransaction* transaction, bool asking, bool* handled);

// What there is to say about its refunds before its money goes back to the card; empty: it has none.
Util::TString DescribeRefunds(const CTransaction& transaction);

// What a deletion lets go of; empty: nothing.
Util::TString DescribeLinksOf(const CTransaction& transaction);

// Why the stored one can't be voided or deleted while others stand that have used it; kOk: none does.
HRESULT HeldBackBy(uint32_t recNum, TViewType view);
// Which ones stand in the way of what was refused with that code; empty: the code says it all.
Util::TString DescribeHindrance(const CTransaction& transaction, HRESULT code);
