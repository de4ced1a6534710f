/*
 * Finds the purchase lines that a customer can be billed for, works out what they come to on a
 * sale, and keeps their billed state in step with the sales. The state stands on the cost's own
 * line, while billedCost on a sale's line tells which cost it bills. Inside a save,
 * MarkTargetsAsReimbursed checks every linked cost, marks it as billed and cuts the stored link;
 * ForgetReimbursedTargets clears the links in memory once the save has succeeded. FollowSale
 * compares a sale before and after recording, and frees or marks costs accordingly.
 */
#include "host/documents/postingmodel/billablecosts.h"

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/changedlines.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/documents/postingmodel/salestransaction.h"

using namespace KxEnumerations;

namespace {

// The oldest first. A check also names the customer whom it refunds or gives a deposit back, and a journal
// entry whoever owes or pays something: that is no cost. Goods that are received apart from their bill count
// once, with the bill.
std::vector<uint32_t> FindCosts(int32_t customer) {
    // A line with an item may stand on an account of any type, but one without must stand on one
    // of the four types bound last. The two special accounts are left out in either case.
    Sql row(
        "SELECT id FROM line WHERE name = ? AND billable = 0 AND posted AND foreignAmount <> 0 AND NOT "
        "lineKind AND "
        "view IN (?, ?, ?, ?, ?, ?, ?, ?) AND NOT EXISTS(SELECT 1 FROM account WHERE id = line.account AND "
        "(special IN (?, ?) OR (line.item IS NULL AND type NOT IN (?, ?, ?, ?)))) ORDER BY date, id");
    // The values follow the placeholders: the customer, eight views, two special accounts, four
    // account types. With enhanced receiving TVIEW_BILL is bound twice, which keeps the count at
    // eight and leaves item receipts out.
    row.With(customer, TVIEW_CHECK, TVIEW_LIABCHECK, TVIEW_CCARD, TVIEW_AP_CCREFUND, TVIEW_BILL,
             TVIEW_BILLREFUND, EnhancedReceiving::IsOn() ? TVIEW_BILL : TVIEW_ITEMRECEIPT, TVIEW_GENJRNL,
             kSpecialCustomerPrepayments, kSpecialUndepositedFunds, kAccntOtherCurrentAsset,
             kAccntCostOfGoodsSold, kAccntExpense, kAccntOtherExpense);
    std::vector<uint32_t> lines;
    while (row.Next()) lines.push_back(uint32_t(row.Int(0)));
    std::erase_if(lines, &IsBilledByOrder);
    return lines;
}

std::set<uint32_t> CostsBilledBy(const TransTag* sale) {
    std::set<uint32_t> costs;
    // No sale and a void one bill nothing, so callers may pass a previous or stored state without
    // checking it. The lines are read from 1, as target 0 is looked at only for the void.
    if (!sale || CTransaction::IsVoid(*sale->GetTarget(0))) return costs;
    for (int32_t index = 1; const TargType* line = sale->GetTarget(index); ++index) {
        if (line->GetBilledCost()) costs.insert(line->GetBilledCost());
    }
    return costs;
}

}  // namespace

std::vector<CostForSale> CostsFor(const CSalesTransaction& sale) {
    // If the stored sale bills costs 7 and 8 and the line for 8 has been taken out, 7 is passed
    // over below and 8 is offered again as not on the sale.
    const std::set<uint32_t> onSale = CostsBilledBy(sale.GetTEditHandle()->t);
    std::vector<CostForSale> costs;
    for (const uint32_t cost : FindCosts(sale.GetName().GetRecNum()))
        costs.push_back({cost, onSale.contains(cost)});
    // Its line may have been taken out since the sale was stored.
    for (const uint32_t cost : CostsBilledBy(sale.GetTEditHandle()->oldT)) {
        // After the sale has got another name, the costs of the former customer are not offered to
        // the new one.
        const bool isHis = TargType(cost, kFeatureLookOnly).GetName() == sale.GetName();
        if (isHis && !onSale.contains(cost)) costs.push_back({cost, false});
    }
    return costs;
}

bool HasBillableCosts(const CSalesTransaction& sale) {
    // Without any costs all_of is true, so the answer is false.
    return !std::ranges::all_of(CostsFor(sale), &CostForSale::isOnSale);
}

bool HasBillableCosts(const CSalesTransaction& sale, const CName& other) {
    const std::set<uint32_t> onSale = CostsBilledBy(sale.GetTEditHandle()->t);
    // Takes the costs under exactly this name; those of its jobs have to be asked for separately.
    const std::vector<uint32_t> costs = FindCosts(other.GetRecNum());
    return !std::ranges::all_of(costs, [&](uint32_t cost) { return onSale.contains(cost); });
}

BalType UnbilledCosts(const CName& customer) {
    BalType sum(0, 0);
    // FindCosts matches one name only, so the jobs are gone through one by one. Amounts are added
    // with their signs, and a vendor credit offsets what bills have added.
    for (const int32_t each : GetNameListPtr()->WithDescendants(customer.GetRecNum())) {
        for (const uint32_t cost : FindCosts(each)) sum = sum + TargType(cost, kFeatureLookOnly).GetAmount();
    }
    return sum;
}

Util::TString TextOfCost(const TargType& cost) {
    if (!cost.GetStrMemo().IsEmpty()) return cost.GetStrMemo();
    return cost.GetItem().IsValid() ? cost.GetItem().GetName() : cost.GetAccnt().GetName();
}

BalType CostOnSale(const TargType& cost, const MasterType& sale) {
    // In another currency the home amount is the starting point, so that only the sale's rate is
    // applied here.
    return cost.GetMaster().GetCurrency() == sale.GetCurrency()
               ? cost.GetForeignAmount()
               : BalByRate(cost.GetAmount(), sale.GetExchangeRate());
}

// In base units; without a quantity it's that one.
static BalType CountOf(const TargType& line, const BalType& one) {
    const BalType& quantity = line.GetQuantity();
    // The caller gives the sign with `one`. A line by the dozen that has no quantity counts as 12
    // base units.
    return quantity.HasFigure() ? quantity : ConvertQtyFromRelatedUnitToBaseUnit(one, line.GetUnit());
}

BalType CostOnLine(const TargType& line) {
    const TargType cost(line.GetBilledCost(), kFeatureLookOnly);
    if (!cost.GetRecNum()) return refBalEmptyDollar();
    // Turned to the sign of a sale. Of 10 bought for 100, a line that sells 4 gets -100 scaled by
    // -4 to -10, which is -40.
    const BalType whole = BalNegate(CostOnSale(cost, line.GetMaster()));
    const BalType bought = BalNegate(CountOf(cost, BalType_ONE_QUANTITY)),
                  sold = CountOf(line, BalNegate(BalType_ONE_QUANTITY));
    // Equal quantities need no scaling, and a bought quantity of zero must not become the divisor.
    return sold == bought || IsZero(bought) ? whole : BalScale(whole, sold, bought);
}

// --- Who has billed one ---

namespace {

// The sale that bills the cost to that customer or a job of his, 0 none. One that was somebody else's when it
// was billed stays on his invoice.
uint32_t FindBiller(uint32_t cost, const CName& customer, uint32_t butFor = 0) {
    Sql sale("SELECT master FROM line WHERE billedCost = ? AND billedCost > 0 AND master <> ?");
    for (sale.With(cost, butFor); sale.Next();) {
        const TargType source(uint32_t(sale.Int(0)), kFeatureLookOnly);
        // Compares the topmost customers, so a sale to any job of the same customer counts. Sales
        // to others are passed over and the search goes on.
        if (source.GetName().GetParentRoot() == customer.GetParentRoot()) return source.GetMasterRecNum();
    }
    return 0;
}

bool IsBilledTo(const TargType& cost, const CName& customer) {
    if (!cost.GetRecNum()) return false;
    // Read afresh from the store, as the line at hand may already have another name or state in
    // its window. The mark counts only for exactly the stored name, but a sale that bills the cost
    // counts for the whole family of jobs.
    const TargType stored(cost.GetRecNum(), kFeatureLookOnly);
    return (stored.GetIsReimb() == kReimbBilled && stored.GetName() == customer) ||
           FindBiller(cost.GetRecNum(), customer);
}

}  // namespace

ReimbType ReimbForName(const TargType& line, const CName& name) {
    // The order decides: without a customer there is no state at all, and a line set as not
    // billable stays so whoever is named, before anybody looks for a sale.
    if (name.IsNotValid() || name.GetType() != kNameCustomer) return kReimbNone;
    if (line.GetIsReimb() == kReimbNotBillable) return kReimbNotBillable;
    return IsBilledTo(line, name) ? kReimbBilled : kReimbBillable;
}

ReimbType ReimbForChoice(const TargType& line, ReimbType chosen) {
    // Only the choice of billable can turn into billed; any other choice is returned as it is.
    return chosen == kReimbBillable && IsBilledTo(line, line.GetName()) ? kReimbBilled : chosen;
}

// --- The save of a sale ---

namespace {

// Links to orders and estimates have a type.
std::vector<TargType*> LinesFromCosts(const TransTag& sale) {
    std::vector<TargType*> lines;
    for (int32_t index = 1; TargType* line = sale.GetTarget(index); ++index) {
        if (line->GetLinkedLine() && line->GetLinkType() == kNoLink) lines.push_back(line);
    }
    return lines;
}

// In words, with what has become of it.
bool RefuseCost(const TargType& cost, uint32_t sale) {
    // A cost without a record number is gone, so no biller is looked for. After that a biller is
    // named before a change is, since it explains more.
    const uint32_t line = cost.GetRecNum(), biller = line ? FindBiller(line, cost.GetName(), sale) : 0;
    const Util::TString source = TitleOfTransaction(cost.GetMasterRecNum());
    Util::TString why;
    if (!line) {
        why = "One of the costs on it was deleted meanwhile.";
    } else if (biller) {
        why.FormatParams("%1 has billed the cost \"%2\" of %3 meanwhile.", TitleOfTransaction(biller),
                         TextOfCost(cost), Money2Str(cost.GetForeignAmount()));
    } else {
        const char* const text = cost.GetName().IsValid()
                                     ? "%1 was changed meanwhile: its cost \"%2\" is now %3 for %4."
                                     : "%1 was changed meanwhile: its cost \"%2\" is no customer's now.";
        // The second text has no %4, so the missing customer's name is passed but not shown.
        why.FormatParams(text, source, TextOfCost(cost), Money2Str(cost.GetForeignAmount()),
                         cost.GetName().GetQualifiedName());
    }
    why += " Take that line out, and add what is still to be billed.";
    return RefuseSave(why.c_str());
}

bool IsStillToBeBilled(const TargType& line) {
    const TargType cost(line.GetLinkedLine(), kFeatureLookOnly);
    const uint32_t sale = line.GetMasterRecNum();
    // The lock must still be granted as it was when the cost was taken. The mark as billed does
    // not refuse by itself: another sale that bills the cost has to be found, too.
    const bool isAsTaken = MomentOfLink(line).state == kLockGranted,
               isBilled =
                   cost.GetIsReimb() == kReimbBilled && FindBiller(cost.GetRecNum(), cost.GetName(), sale);
    return (isAsTaken && cost.GetRecNum() && !isBilled) || RefuseCost(cost, sale);
}

// A cost whose line is gone, or whose sale was voided or deleted, is still to be billed. One that was found
// to be somebody else's is billed to him once he has the sale, too.
bool FollowSale(const TransTag* previous, const TransTag* saved) {
    const std::set<uint32_t> before = CostsBilledBy(previous), kept = CostsBilledBy(saved);
    // Only costs of the previous state are followed up. Those that a sale bills for the first time
    // are marked by MarkTargetsAsReimbursed.
    if (before.empty()) return true;
    ChangedLines changed;
    for (const uint32_t cost : before) {
        const TargType stored(cost, kFeatureLookOnly);
        // Looked up under the name that the cost has now, which may differ from the one it had
        // when it was billed.
        const bool isBilled = FindBiller(cost, stored.GetName());
        // If the sale billed 7 and 8 before and only 7 now, 8 becomes billable again, unless
        // another sale to the same customer or his jobs bills it.
        if (!kept.contains(cost) && stored.GetIsReimb() == kReimbBilled && !isBilled)
            changed.SetIsReimb(cost, kReimbBillable);
        if (kept.contains(cost) && stored.GetIsReimb() == kReimbBillable && isBilled)
            changed.SetIsReimb(cost, kReimbBilled);
    }
    // Told only after the commit, so that nobody hears of changes that are rolled back. The list
    // is copied into the function because it outlives this call.
    CompanyFile::AfterCommit([changed] { changed.Tell(); });
    return true;
}
const FollowUpOfRecording kFollowUp(&FollowSale);

}  // namespace

bool MarkTargetsAsReimbursed(TransTag* sale) {
    const std::vector<TargType*> lines = LinesFromCosts(*sale);
    // All lines are checked before the first is changed, and the check stops at the first refusal,
    // so the user gets one message.
    if (!std::ranges::all_of(lines, [](const TargType* line) { return IsStillToBeBilled(*line); }))
        return false;
    for (const TargType* line : lines) {
        ChangedLines().SetIsReimb(line->GetLinkedLine(), kReimbBilled);
        // Only the stored row loses its link. The line in memory keeps it, because
        // ForgetReimbursedTargets finds the purchases by it later.
        Sql("UPDATE line SET linkedLine = 0, linkedView = 0 WHERE id = ?").With(line->GetRecNum()).Run();
        // The link has settled nothing, whatever account the cost stands on.
        for (uint32_t end : {line->GetLinkedLine(), line->GetRecNum()}) StoreOpenAmount(end);
    }
    return true;
}

bool ForgetReimbursedTargets(TransTag* sale) {
    // A set, so that a purchase with several costs on the sale is told once.
    std::set<uint32_t> purchases;
    for (TargType* line : LinesFromCosts(*sale)) {
        // The purchase has to be looked up before the next statement clears the link that leads to
        // it.
        purchases.insert(TargNumToMasterNum(line->GetLinkedLine(), TVIEW_ANY));
        line->SetTargToLink(0, nullptr, TVIEW_ANY);
    }
    // Told after all links are cleared, so that whoever reacts finds none of them on the sale.
    for (uint32_t purchase : purchases) TellChangedFromOutside(purchase);
    return !purchases.empty();
}
