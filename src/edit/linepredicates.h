#pragma once
// What a stored line is: sold, bought, billed on to a customer; and the sales-tax lines, which are the
// last ones of a transaction.

#include "host/ground/base/system.h"

class CAccnt;
class CItem;
class CName;
class TargType;
class TransTag;

int16_t GetNumNonTaxTargets(const TransTag* trans);
TargType* GetTaxTarget(const TransTag* trans, int16_t n);  // n from 0; null: there are not so many

bool TargIsReceivable(const TargType* line);
constexpr HRESULT kErrNotReimbursable = HRESULT(0x8004151D);
HRESULT TargIsReimb(const CAccnt& account, const CName& name, const CItem& item);
