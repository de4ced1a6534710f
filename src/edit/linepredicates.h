#pragma once
// What a stored line is: sold, bought, billed on to a customer, void; and the sales-tax lines, which are the
// last ones of a transaction.

#include "host/ground/base/system.h"

class CAccnt;
class CItem;
class CName;
class MasterType;
class TargType;
class TransTag;

int16_t GetNumNonTaxTargets(const TransTag* trans);
int16_t GetNumTaxTargets(const TransTag* trans);
TargType* GetTaxTarget(const TransTag* trans, int16_t n);  // n from 0; null: there are not so many

bool TargIsInvoicable(const TargType* line);  // of an order
bool TargIsReceivable(const TargType* line);
constexpr HRESULT kErrNotReimbursable = HRESULT(0x8004151D);
HRESULT TargIsReimb(const CAccnt& account, const CName& name, const CItem& item);

bool SourceTargIsVoid(const TargType* line);
bool TargIsVoid(const TargType* line, const MasterType* master);  // null: reads it

enum TargCostRevType : int32_t {
    kNeitherCostNorRevenue = 0,
    kCost = 1,  // of a customer
    kRevenue = 2,
    kOrderedCost = 3,  // on an order or a receipt
};
TargCostRevType TEditTargIsCostOrRevenue(const TargType* line, CName* pName);  // fills in the customer
