#pragma once
// Spreads freight and duties over the items of a bill, and takes them off again: the item lines rise, one
// expense line takes as much off the landed-cost account, and the bill's amount stays. A description
// (landedcostdescription.h) is applied as a whole or not at all; the bill's window saves it as usual.

#include <map>
#include <vector>

#include "host/ground/base/status.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class CBill;
class CItemTarget;
class CTransaction;
struct LandedCostDescription;

constexpr HRESULT kErrLandedCostStops = HRESULT(0x8004104B);  // the user knows why

class CLandedCostUtil {
  public:
    // --- Applying and removing ---
    bool CalculateLandedCost(CBill* bill, const Util::TString& description);
    // The two halves of that: the items, whose shares are taken off `total`, and the line that offsets them.
    bool FillLandedcostData(CBill* bill, const Util::TString& description, BalType& total);
    HRESULT AddLandedCostInExpenseTab(CBill* bill, const Util::TString& description, const BalType& total);
    HRESULT UnApplyLandedCost(CBill* bill);  // asks first

    bool IsLandedCostCalculated(CBill* bill) const;
    bool IsLandedCostCalculatedForCAP(CBill* bill) const;
    bool IsBillInClosedPeriod(CBill* bill) const;
    bool HasBillPermissions(bool show) const;

    // --- A bill of a closed period stays as it is, and a new one adjusts it (landedcostadjustment.cpp) ---
    bool CalculateLCForClosedPeriod(CBill* bill, const Util::TString& description);
    BalType GetAvailableQtyForTarget(CItemTarget* line) const;
    int32_t SaveBillAndGetRecnum(CBill* bill);  // -1: refused, and the user knows why
    HRESULT LockBillTxn(CBill* bill);
    int32_t OpenBillTransaction(uint32_t recNum);    // in its window
    CTransaction* OpenTransaction(uint32_t recNum);  // without one; null: there is no such bill
    bool CloseTransaction(CTransaction* transaction);

    // --- May the bill be changed? (landedcostwarnings.cpp) ---
    enum ActionType : int32_t { kDelete = 0, kVoid = 1, kEdit = 2 };
    HRESULT CheckAndDisplayMessage(int32_t action, CBill* bill);
    HRESULT CheckAndDisplayMessageforCAP(int32_t action);

    // --- The items follow when the bill is saved (landedcostprices.cpp); one that somebody else is changing
    // then is left out ---
    using LandedCosts = std::map<int32_t, BalType>;  // by row of the bill
    void OfferNewCosts(CBill* bill, const LandedCosts& costs);
    void BatchUpdateItemsCostAndPrice(CBill* bill, const LandedCosts& costs, bool updatesPrice);
    void NeverUpdateCostAndPrice(CBill* bill, const LandedCosts& costs);

  private:
    static bool Fits(CBill& bill, const LandedCostDescription& description);
    static void RaiseLine(CItemTarget& line, const BalType& expense);
    HRESULT AddLandedCostInExpenseTabWithTaxCode(CBill* bill, const LandedCostDescription& description);
    bool validatebeforeLC(CBill* bill) const;
    HRESULT FillAdjustment(CBill& adjustment, CBill& bill, const LandedCostDescription& description);
    HRESULT AdjustLine(CBill& adjustment, CItemTarget& line, const BalType& expense, BalType& available);
    HRESULT AddCogsAdjustmentForTarget(CBill* adjustment, CItemTarget* line, const BalType& amount);
    HRESULT AskAboutShippingBill(int32_t action, CBill& bill);
    Util::TString ListItemBills(const std::vector<int32_t>& bills);

    bool m_isCalculating = false;  // its own changes need no warning
};
