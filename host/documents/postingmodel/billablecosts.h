#pragma once
// Costs that were entered as billable to a customer or job, and who has billed them. A line of a sale is
// linked to the cost that it was taken from (choosingcosts.h) and holds its lock; the save of the sale marks
// the cost as billed, until that line is deleted or the sale voided.

#include <cstdint>
#include <vector>

#include "host/books/postingkernel/targtype.h"

class CName;
class CSalesTransaction;
class MasterType;
class TransTag;

// That the customer of a sale can be billed for.
struct CostForSale {
    uint32_t line;
    bool isOnSale;  // a line of it bills this one
};
std::vector<CostForSale> CostsFor(const CSalesTransaction& sale);
bool HasBillableCosts(const CSalesTransaction& sale);  // that aren't on it yet
// The same of another customer, or of a job alone.
bool HasBillableCosts(const CSalesTransaction& sale, const CName& other);
BalType UnbilledCosts(const CName& customer);  // with those of his jobs, in the home currency

Util::TString TextOfCost(const TargType& cost);  // its memo, else what was bought
// What it comes to there. In the currency of its purchase that is just what was paid, whatever the rate is.
BalType CostOnSale(const TargType& cost, const MasterType& sale);
// What the cost comes to that a line of a sale passes on: by its quantity, all of it, a part or more. Empty:
// it passes none on.
BalType CostOnLine(const TargType& line);

// What becomes of a purchase's line that gets this name. A customer pays for what was bought for him, unless
// the user says otherwise; he has been asked already when his name was only taken away and typed again.
ReimbType ReimbForName(const TargType& line, const CName& name);
// When the user chooses whether he pays: what is billed to him stays billed, however often that changes.
ReimbType ReimbForChoice(const TargType& line, ReimbType chosen);

// Inside the save, and when that has succeeded. The first refuses it when a cost is no longer what was taken.
bool MarkTargetsAsReimbursed(TransTag* sale);
bool ForgetReimbursedTargets(TransTag* sale);  // false: it has none
