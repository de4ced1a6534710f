/*
 * Applies landed cost to an open bill and takes it off again. CalculateLandedCost hands a bill of
 * a closed period to CalculateLCForClosedPeriod; otherwise FillLandedcostData raises the item
 * lines, and AddLandedCostInExpenseTab takes the same sum off on account lines, so that the bill's
 * total stays. A raised line carries its landed cost and its former figures, and UnApplyLandedCost
 * finds its way back by them. Both ways lock the bill before they change a line.
 */
#include "src/inventorytools/landedcostutil.h"

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "src/inventorytools/landedcostdescription.h"

using Description = LandedCostDescription;

bool CLandedCostUtil::IsLandedCostCalculated(CBill* bill) const {
    return bill && bill->IsLandedCostCalculated();
}

bool CLandedCostUtil::IsLandedCostCalculatedForCAP(CBill* bill) const {
    return bill && bill->IsLandedCostCalculatedForCAP();
}

// A bill dated on the closing date itself counts as closed. Today must be past that date, because
// the adjustment is dated today and would otherwise fall into the closed period too.
bool CLandedCostUtil::IsBillInClosedPeriod(CBill* bill) const {
    const DateType32 closed = PrefGetPrefHandle()->GetCurrentClosingDate();
    return bill && bill->GetDate() <= closed && GetSystemDate() > closed;
}

bool CLandedCostUtil::HasBillPermissions(bool show) const {
    return FeaturePermissionAvailable(kBills, kActionCreate, show);
}

// Tells the user when the bill was changed, is in use or was deleted. Whatever the cause, callers
// get the same error code and needn't explain those cases again.
HRESULT CLandedCostUtil::LockBillTxn(CBill* bill) {
    constexpr HRESULT kErrDenied = HRESULT(0x80070005);
    LockReturnInfoType lock;
    const HRESULT result = bill->CheckEditable(&lock);
    if (SUCCEEDED(result)) return kOk;
    if (lock.state == kLockChanged) MU_TransChangedMsg(TVIEW_BILL).ShowMessage();
    if (lock.state == kLockInUse) MU_TransInUseMsg(WhoHasTheLock(lock), TVIEW_BILL).ShowMessage();
    if (lock.state == kLockDeleted || result == kErrDeletedElsewhere)
        MU_TransDeletedMsg(TVIEW_BILL, kDeletedWindowMovesOn).ShowMessage();
    return kErrDenied;
}

// --- Applying ---

namespace {

// A discount of 10 % is of what the vendor asks, not of the freight: it becomes the amount that it is now.
void FixPercentages(CBill& bill) {
    for (int32_t row = 0; CItemTarget* line = bill.GetItemTarget(row); ++row) {
        if (!line->GetUOMProperUnitPrice().IsPercent()) continue;
        // Read before the price is replaced and put back after it, so that the line keeps its
        // amount whatever the new price makes of it.
        const BalType amount = line->GetAmount();
        line->SetUOMProperUnitPrice(Bal2Qnty(amount));
        line->SetAmount(amount);
    }
}

void ClearOriginals(CItemTarget& line) {
    line.SetTargetOriginalAmount(BalType_ZERO_DOLLAR);
    line.SetTargetOriginalCost(BalType_ZERO_DOLLAR);
}

// The amount is negative, while the landed cost on the line is the positive expense. That second
// figure marks the line as one of landed cost, by which UnApplyLandedCost finds and deletes it.
// Without a preferred account nothing is added.
HRESULT AddOffsettingLine(CBill& bill, const Util::TString& memo, const BalType& expense,
                          const CSalesTaxCode& taxCode = {}) {
    const CAccnt account = CLandedCostLauncher::GetPreferredAccount();
    if (account.IsNotValid()) return kErrFailure;
    CPurchaseAccntTarget* line = nullptr;
    if (HRESULT refused = bill.AddPurchaseAccntOnlyTarget(&line); FAILED(refused)) return refused;
    line->SetMemo(memo);
    line->SetAccnt(account);
    line->SetSalesTaxCode(taxCode);
    line->SetAmount(-expense);
    return line->SetLandedCostExpenses(expense);
}

}  // namespace

// Tests the whole description before a line is touched, so that a bill is never raised in part.
// Each share needs an existing row that is no group, subtotal or end of a group, and an amount
// that doesn't overflow with the share added. A bill that is itself such an adjustment is refused.
bool CLandedCostUtil::Fits(CBill& bill, const Description& description) {
    const auto hasLine = [&](const Description::Share& share) {
        const CItemTarget* line = share.row >= 0 ? bill.GetItemTarget(share.row) : nullptr;
        return line && !line->GetItem().GetIsGroup() &&
               line->GetItem().GetType() != KxEnumerations::kItemSubtotal &&
               line->GetItem().GetType() != KxEnumerations::kItemGroupEnd &&
               !(line->GetAmount() + share.expense).IsError();
    };
    return !bill.IsLandedCostCalculatedForCAP() && std::ranges::all_of(description.shares, hasLine);
}

// The former cost and amount are kept the first time only. A line of 100.00 raised by 20.00 and
// later by 5.00 stands at 125.00 with landed cost of 25.00, and its original amount is still
// 100.00.
void CLandedCostUtil::RaiseLine(CItemTarget& line, const BalType& expense) {
    if (IsZero(line.GetLandedCostExpenses())) {
        line.SetTargetOriginalCost(line.GetUOMProperUnitPrice());
        line.SetTargetOriginalAmount(line.GetAmount());
    }
    line.SetLandedCostExpenses(line.GetLandedCostExpenses() + expense);
    line.SetAmount(line.GetAmount() + expense);
}

// Raises the lines and lowers the caller's total by the sum of the shares: from zero, shares of
// 20.00 and 5.00 make it -25.00. The caller has to take that sum off again, or the bill has grown.
bool CLandedCostUtil::FillLandedcostData(CBill* bill, const Util::TString& json, BalType& total) {
    const std::optional<Description> description = Description::Read(json);
    // The lock comes last, so a description that doesn't fit neither takes it nor shows its
    // messages.
    if (!KX_VERIFY(bill) || !description || !Fits(*bill, *description) || FAILED(LockBillTxn(bill)))
        return false;
    m_isCalculating = true;
    const LinesEdit edit(bill);
    // Must come before the raising: a discount of 10 % on 100.00 is fixed at -10.00, but after a
    // raise to 120.00 it would be -12.00.
    FixPercentages(*bill);
    for (const Description::ShippingBill& shipping : description->shippingBills)
        bill->AddLinkedShippingBill(shipping.recNum, shipping.amount);
    for (const Description::Share& share : description->shares) {
        RaiseLine(*bill->GetItemTarget(share.row), share.expense);
        bill->GetMaster()->SetPurchaseTxnType(kWithLandedCost);
    }
    for (int32_t row = 0; CItemTarget* line = bill->GetItemTarget(row); ++row) {
        // Filled lines without landed cost get zero as their original figures, the state in which
        // LowerLine leaves a line too.
        if (IsZero(line->GetLandedCostExpenses()) && line->IsNotBlank()) ClearOriginals(*line);
    }
    total = total - description->Total();
    m_isCalculating = false;
    return true;
}

// Expects the total with a minus, as FillLandedcostData leaves it. With tax targets there is a
// line for each share and the total isn't used; an adjustment for a closed period gets a single
// line, since its copies carry no tax code.
HRESULT CLandedCostUtil::AddLandedCostInExpenseTab(CBill* bill, const Util::TString& json,
                                                   const BalType& total) {
    const std::optional<Description> description = Description::Read(json);
    if (!bill || !description) return kErrFailure;
    if (bill->UsesTaxTargets() && !bill->IsLandedCostCalculatedForCAP())
        return AddLandedCostInExpenseTabWithTaxCode(bill, *description);
    return AddOffsettingLine(*bill, description->MemoForLandedCost(), -total);
}

// Each share is taken off with the tax code of its item, so that the tax stays too.
HRESULT CLandedCostUtil::AddLandedCostInExpenseTabWithTaxCode(CBill* bill, const Description& description) {
    HRESULT result = kOk;
    for (const Description::Share& share : description.shares) {
        const CItemTarget* line = bill->GetItemTarget(share.row);
        // After a failure the remaining shares are passed over and the first error is returned.
        if (FAILED(result) || !line || IsZero(share.expense)) continue;
        const Util::TString memo = Util::TString("Item Name :") + share.itemName + ";" +
                                   description.MemoForLandedCost() +
                                   "  has been used to calculate landed cost. ";
        result = AddOffsettingLine(*bill, memo, share.expense, line->GetSalesTaxCode());
    }
    return result;
}

// Returns true once the bill in the window is changed; here it isn't saved. A null bill isn't in a
// closed period, so it gets as far as the check below and is refused there.
bool CLandedCostUtil::CalculateLandedCost(CBill* bill, const Util::TString& json) {
    constexpr int32_t kIsApplied = 2640;
    if (IsBillInClosedPeriod(bill)) return CalculateLCForClosedPeriod(bill, json);
    const std::optional<Description> description = Description::Read(json);
    if (!KX_VERIFY(bill) || !description || description->Total().IsNegative()) return false;
    // Asked before the lines are raised, because the offsetting line can't be made without the
    // account. Shares of 10.00 and -10.00 need none.
    if (IsNonZero(description->Total()) && CLandedCostLauncher::GetPreferredAccount().IsNotValid())
        return false;
    BalType total = BalType_ZERO_DOLLAR;
    {
        // The edit spans both the raising and the offsetting, and ends with this block, before the
        // message appears.
        const LinesEdit edit(bill);
        if (!FillLandedcostData(bill, json, total)) return false;
        if (IsNonZero(total) && FAILED(AddLandedCostInExpenseTab(bill, json, total))) return false;
    }
    OneTimeMessage(nullptr, kIsApplied, nullptr, nullptr, nullptr);
    return true;
}

// --- Removing ---

namespace {

bool WantsItRemoved() {
    constexpr int32_t kYes = 0;
    return MessageContextContainer(__FILE__, __LINE__, __func__)
               .KXMSG_MessageOHTML(GetKXWinInstance(), nullptr, kIconQuestion, kButtonsYesNo, 0,
                                   "Remove landed cost",
                                   "Landed cost will be removed and bill form will show the original item "
                                   "cost.<br><br>Do you want to remove landed cost?") == kYes;
}

// Starts from the present amount and not from the kept one, so a later change to the line isn't
// lost: 125.00 with landed cost of 25.00 becomes 100.00. The amount is worked out before the price
// is set and put in after it.
void LowerLine(CItemTarget& line) {
    const BalType amount = line.GetAmount() - line.GetLandedCostExpenses();
    line.SetUOMProperUnitPrice(BalType(line.GetTargetOriginalCost()));
    line.SetCalculatedAmount(amount);
    line.SetLandedCostExpenses(BalType_ZERO_DOLLAR);
    ClearOriginals(line);
}

}  // namespace

// A No also returns kOk, with the bill untouched, so success doesn't prove that anything was
// removed. A bill without landed cost is an error.
HRESULT CLandedCostUtil::UnApplyLandedCost(CBill* bill) {
    if (!WantsItRemoved()) return kOk;
    if (!bill) return kErrBadArgument;
    if (!bill->IsLandedCostCalculated()) return kErrFailure;
    if (HRESULT refused = LockBillTxn(bill); FAILED(refused)) return refused;
    bill->ClearUnsavedLCData();
    bill->SetLandedCostRemoved(true);
    const LinesEdit edit(bill);
    for (int32_t row = 0; CItemTarget* line = bill->GetItemTarget(row); ++row) {
        if (IsNonZero(line->GetLandedCostExpenses())) LowerLine(*line);
    }
    // From the last row down, since a deletion moves up the rows behind it. This finds the single
    // offsetting line as well as those made for each share.
    for (int32_t row = bill->GetNumAccntOnlyTargets() - 1; row >= 0; --row) {
        if (IsNonZero(bill->GetAccntOnlyTarget(row)->GetLandedCostExpenses()))
            bill->DeleteAccntOnlyTarget(row, 1);
    }
    bill->GetMaster()->SetPurchaseTxnType(kPlainPurchase);
    CLandedCostLauncher::TrackLandedCostRelatedActivities("EVENT = LandedCostRemove Action = Complete");
    return kOk;
}
