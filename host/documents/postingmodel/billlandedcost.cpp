// What a bill knows of landed cost: the shares that it takes of shipping bills, which are stored with it.

#include "host/books/datapostings/landedcostmap.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/documents/postingmodel/homeamounts.h"
#include "host/documents/postingmodel/purchaselines.h"

namespace Map = DMInventoryLandedcostMap;

bool CBill::IsShippingBill() const {
    return GetRecNum() && IsNonZero(Map::SpreadFrom(int32_t(GetRecNum())));
}

HRESULT CBill::AddLinkedShippingBill(int32_t recNum, const BalType& amount) {
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    if (!IsLandedCostCalculated()) m_rateOfLandedCost = GetMaster()->GetExchangeRate();
    if (recNum && IsNonZero(amount)) m_unsavedShares[recNum] = m_unsavedShares[recNum] + amount;
    return kOk;
}

BalType CBill::LeftOfShippingBill(int32_t recNum) const {
    const auto unsaved = m_unsavedShares.find(recNum);
    const BalType left = Map::LeftToSpread(recNum, m_isLandedCostRemoved ? int32_t(GetRecNum()) : 0);
    return unsaved == m_unsavedShares.end() ? left : left - unsaved->second;
}

bool CBill::HasLostShippingBill() const {
    return IsLandedCostCalculated() && !m_isLandedCostRemoved &&
           Map::HasLostShippingBill(int32_t(GetRecNum()));
}

void CBill::ClearUnsavedLCData() {
    m_unsavedShares.clear();
    m_afterLandedCost.clear();
    m_isLandedCostRemoved = false;
    m_rateOfLandedCost = GetMaster()->GetExchangeRate();
}

// --- In the home currency ---

BalType CBill::TakenOfShippingBills() const {
    BalType taken = BalType_ZERO_DOLLAR;
    const int32_t bill = int32_t(GetRecNum());
    if (bill && !m_isLandedCostRemoved) {
        for (const auto& row : Map::BatchLoad(bill, Map::kAnyBill)) taken = taken + row.AllocatedAmount;
    }
    for (const auto& [shipping, amount] : m_unsavedShares) taken = taken + amount;
    return taken;
}

namespace {

// What of a line is landed cost, or takes it off its account.
struct LandedPart {
    TargType* line;
    BalType amount;  // in the bill's currency
};

BalType SumOf(const std::vector<LandedPart>& parts) {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const LandedPart& part : parts) sum = sum + part.amount;
    return sum;
}

// Each is rounded, and the last one gets what is left.
void PutAtHome(const std::vector<LandedPart>& parts, BalType home) {
    BalType rest = SumOf(parts);
    for (const auto& [line, amount] : parts) {
        const BalType share = BalScale(home, amount, rest);
        const float rate = line->GetMaster().GetExchangeRate();
        line->SetAmount(BalTimesRate(line->GetForeignAmount() - amount, rate) + share);
        home = home - share;
        rest = rest - amount;
    }
}

}  // namespace

// What the shipping bills gave is known at home to the cent. The goods get just that, whatever it comes to in
// the bill's currency, and neither the landed-cost account nor payables keep a rest of it.
void CBill::RecomputeHomeAmounts() {
    KindOf::RecomputeHomeAmounts();
    const bool isAdjustment = IsLandedCostCalculatedForCAP();
    if (GetMaster()->GetExchangeRate() == 1 || (!isAdjustment && !IsLandedCostCalculated())) return;
    std::vector<LandedPart> givers, takers;
    for (int32_t n = 1; TargType* line = Trans().GetTarget(n); ++n) {
        const bool isExpense = n <= GetNumAccntOnlyTargets(),
                   isMarked = IsNonZero(line->GetLandedCostExpenses());
        if (isExpense && isMarked) givers.push_back({line, line->GetForeignAmount()});
        if (isExpense && !isMarked && isAdjustment) takers.push_back({line, line->GetForeignAmount()});
        if (!isExpense && isMarked) takers.push_back({line, line->GetLandedCostExpenses()});
    }
    const BalType taken = TakenOfShippingBills(), landed = SumOf(takers);
    const BalType roundings = BalCreate(kBalPositive, 0, uint32_t(givers.size()));
    if (IsNonZero(SumOf(givers) + landed) ||
        BalAbs(GetCurrencyHelper()->FromHome(taken) - landed) > roundings)
        return;
    PutAtHome(givers, -taken);
    PutAtHome(takers, taken);
    EvenOutHomeAmounts(Trans());
}

// --- With a save ---

bool CBill::AreSharesLeft() const {
    return std::ranges::none_of(m_unsavedShares,
                                [this](auto& share) { return LeftOfShippingBill(share.first).IsNegative(); });
}

// The items hold what the offsetting lines take off the account.
bool CBill::IsLandedCostWhole() const {
    BalType rest = BalType_ZERO_DOLLAR;
    for (int32_t row = 0; const CTarget* line = GetItemTarget(row); ++row)
        rest = rest + line->GetLandedCostExpenses();
    for (int32_t row = 0; const CTarget* line = GetAccntOnlyTarget(row); ++row) {
        if (IsNonZero(line->GetLandedCostExpenses())) rest = rest + line->GetAmount();
    }
    return IsZero(rest) && GetMaster()->GetExchangeRate() == m_rateOfLandedCost;
}

// Whoever was warned of it may lower a shipping bill all the same.
bool CBill::TakesBackWhatIsSpread() const {
    if (m_isLandedCostPromptDone || !IsShippingBill()) return false;
    const BalType cost = Map::ShippingCostOf(Trans());
    return cost < Map::ShippingCostOf(*m_edit->oldT) && cost < Map::SpreadFrom(int32_t(GetRecNum()));
}

HRESULT CBill::ValidateLandedCost() const {
    if (!AreSharesLeft()) return kErrShippingBillSpent;
    if (!CLandedCostLauncher::IsLandedCostFeatureEnabled()) return kOk;
    if (IsLandedCostCalculated() && !IsLandedCostWhole()) return kErrLandedCostChanged;
    return TakesBackWhatIsSpread() ? kErrShippingBillSpread : kOk;
}

// No other program writes now, so what is left stays left.
bool CBill::StoreWithSave() {
    const int32_t bill = int32_t(GetRecNum());
    if (!AreSharesLeft() || (m_isLandedCostRemoved && !Map::Delete(bill))) return false;
    for (const auto& [shipping, amount] : m_unsavedShares) {
        if (!Map::Add({bill, shipping, amount, GetKXRealSystemTime()})) return false;
    }
    return KindOf::StoreWithSave();
}

void CBill::Saved() {
    KindOf::Saved();
    for (const auto& follow : m_afterLandedCost) follow();
}

void CBill::Voided() {
    ClearUnsavedLCData();
    GetMaster()->SetPurchaseTxnType(kPlainPurchase);
    for (int32_t index = 1; TargType* line = Trans().GetTarget(index); ++index)
        line->SetLandedCostExpenses(refBalEmptyDollar());
}

// It goes out and comes in again at the amounts of its lines, whatever the average cost is by now.
void CBill::PostAsAdjustment() {
    for (int32_t row = 0; row < GetItemTargetCount(); ++row)
        Trans().GetTarget(1 + GetNumAccntOnlyTargets() + row)->SetIsValAdj(true);
    EnhancedReceiving::PostPlainly(Trans());
}
