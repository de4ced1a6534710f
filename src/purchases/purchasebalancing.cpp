// Keeping the amount in the header and the lines in step: the amount follows the lines, or the last expense
// line takes what a typed amount leaves.

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/switches.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/screenengine/messages.h"
#include "src/inventorytools/landedcostutil.h"
#include "src/purchases/expenseaccounts.h"
#include "src/purchases/purchaseitemform.h"

using namespace PurchaseObject;
using Form = CPurchaseTransactionItemEditForm;

namespace {

// Meanwhile the amount in the header stays as it is.
class AmountHeld {
  public:
    explicit AmountHeld(CTransaction* transaction)
        : m_transaction(transaction), m_followed(transaction->GetIsAutoCalculateAmount()) {
        transaction->SetIsAutoCalculateAmount(false);
    }
    AmountHeld(const AmountHeld&) = delete;
    AmountHeld& operator=(const AmountHeld&) = delete;
    ~AmountHeld() { m_transaction->SetIsAutoCalculateAmount(m_followed); }

  private:
    CTransaction* m_transaction;
    const bool m_followed;
};

CTarget* LastExpense(const CTransaction* transaction) {
    return transaction->GetAccntOnlyTarget(transaction->GetNumAccntOnlyTargets() - 1);
}

BalType RateOnTopOf(const CTransaction& transaction, const CTarget& line) {
    BalType rate = BalType_ZERO_PCT;
    if (!transaction.GetAmountsIncludeTax() && line.GetSalesTaxCode().GetIsTaxable())
        transaction.GetSalesTaxRate(rate);
    return rate;
}

}  // namespace

HRESULT Form::OnRecalculate() {
    if (!FormWinIsEditable(GetHFormWin()) || !GetOLBHelper()->Recalculate()) return kOk;
    GetTransaction()->SetIsAutoCalculateAmount(true);
    const HRESULT result = GetTransaction()->Recalculate();
    if (SUCCEEDED(result)) SetupTotalTaxFields();
    return result;
}

BalType CPurchaseTransactionEditForm::CalculateBalanceAmount(const CTarget* last) const {
    return BalancingAmount(*GetTransaction()->GetTEditHandle()->t, last ? last->GetAmount() : BalType());
}

bool CPurchaseTransactionEditForm::CanBalance(bool evenSingle) const {
    const CTransaction* transaction = GetTransaction();
    const CTarget* last = LastExpense(transaction);
    const bool isFree = last && SaysNothing(*last) && IsNonZero(transaction->GetAmount());
    return isFree || (evenSingle && transaction->GetNumAccntOnlyTargets() == 1);
}

// Where nothing is left no line is made: looking at a stored transaction must not lock it.
HRESULT CPurchaseTransactionEditForm::Balance(bool evenSingle) {
    CTransaction* transaction = GetTransaction();
    if (m_isRecalculating || GetActiveTabID() != GetExpenseTabID() || !TableOf(kExpenseTable)) return kOk;
    const RaisedFlag recalculating(m_isRecalculating);
    if (!LastExpense(transaction)) {
        if (IsZero(transaction->GetAmount()) || IsZero(CalculateBalanceAmount(nullptr))) return kOk;
        if (HRESULT refused = transaction->InsertAccntOnlyTarget(0); FAILED(refused)) return refused;
    }
    if (CanBalance(evenSingle)) TakeRest(*LastExpense(transaction));
    return kOk;
}

// Not every gross amount has a net one that leads to it: the odd cent is tax.
void CPurchaseTransactionEditForm::TakeRest(CTarget& line) {
    CTransaction* transaction = GetTransaction();
    auto unassigned = [&] { return BalancingAmount(*transaction->GetTEditHandle()->t, BalType()); };
    if (IsNonZero(unassigned())) {
        const AmountHeld held(transaction);
        const BalType rate = RateOnTopOf(*transaction, line);
        const BalType gross = unassigned() + line.GetAmount() + line.GetAmount() * rate;
        const BalType net = gross - BalScale(gross, rate, BalType_HUNDRED_PCT + rate);
        line.SetAmount(IsZero(net) ? refBalEmptyDollar() : net);
        if (IsNonZero(rate) && IsNonZero(unassigned()))
            transaction->SetTax1Total(transaction->GetTax1Total() + unassigned());
        TableRedrawFields(TableOf(kExpenseTable), 0, transaction->GetNumAccntOnlyTargets() - 1, 0);
    }
    m_offeredRest = line.GetAmount();
}

void CPurchaseTransactionEditForm::KeepRest(const CTarget* changed) {
    const CTransaction* transaction = GetTransaction();
    CTarget* last = LastExpense(transaction);
    if (!ACECachedValues::AllowTaxOnPurchases() || transaction->GetIsAutoCalculateAmount()) return;
    const bool isOffered = last && IsNonZero(m_offeredRest) && last->GetAmount() == m_offeredRest;
    if (isOffered && (!changed || changed == last)) TakeRest(*last);
}

// The line that the payee's account has made takes an amount that was typed while it was out of sight. What
// was only offered there is taken back while items are entered.
HRESULT Form::OnActivateTab(int64_t tab) {
    CTarget* last = LastExpense(GetTransaction());
    if (tab == GetExpenseTabID()) return Balance(last && IsZero(last->GetAmount()));
    if (tab != GetItemTabID() || !last || !SaysNothing(*last)) return kOk;
    last->SetAmount(refBalEmptyDollar());
    return kOk;
}

void Form::OnAutoFill() {
    if (ItemLine(0) && !LastExpense(GetTransaction())) ActivateLinesTab(kItemTab);
    if (ACECachedValues::AllowTaxOnPurchases()) SetupTotalTaxFields();
}

// --- Clear Splits ---

bool Form::MayClearLandedCost() {
    CBill* bill = BillWithLandedCost();
    if (!bill) return true;
    const bool isApplied = bill->IsLandedCostCalculated() == 1;
    if (!isApplied && bill->IsLandedCostCalculatedForCAP() != 1) {
        if (FAILED(CLandedCostUtil().CheckAndDisplayMessage(CLandedCostUtil::kEdit, bill))) return false;
        bill->SetLandedCostRemoved(true);
        return true;
    }
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageOHTML(
            GetKXWinInstance(), nullptr, kIconStop, kButtonsOk, 0,
            isApplied ? "Clear Splits" : "Landed cost adjustments",
            isApplied ? "Some or all items in this transaction includes landed cost. To clear splits, "
                        "select <b>Remove Landed Cost</b> and try again."
                      : "You can't perform this action as this bill has landed cost adjustments.");
    return false;
}

HRESULT Form::OnClearDistribution() {
    CTransaction* transaction = GetTransaction();
    if (!MayClearLandedCost()) return kOk;
    if (GetMultiEntityEnabled()) return TellNotForMultiEntity(), kOk;
    if (!FormWinIsEditable(GetHFormWin())) return kOk;
    ActivateLinesTab(kExpenseTab);
    if (transaction->GetTargetCount() <= 1) return kOk;
    const AmountHeld held(transaction);
    if (const int32_t count = transaction->GetNumAccntOnlyTargets())
        transaction->DeleteAccntOnlyTarget(0, count);
    transaction->DeleteAllItemTargets();
    Balance(true);
    DisplayTotals();
    SetPurchaseOrderFields();
    TableSelectRow(TableOf(kExpenseTable), 0, 0, 0, 0);
    return kOk;
}
