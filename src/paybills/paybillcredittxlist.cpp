/*
 * Keeps the credit rows and the form's use of them in step. A row's balance is its open amount
 * less what the form's applied credits take from it. After an update or a deletion, bills that can
 * no longer rely on the credit are unchecked first; then the form recalculates, and the advised
 * listeners hear of it last.
 */
#include "src/paybills/paybillcredittxlist.h"

#include "src/paybills/paybills.h"

HRESULT CPayBillCreditTxlItem::Lock(LockReturnInfoType* info) {
    const HRESULT result = OpenBillsTxlItem::Lock(info);
    if (FAILED(result)) m_form.OnLockError(result);
    return result;
}

BalType CPayBillCreditTxlItem::GetCreditBalance() const {
    return GetCreditAmount() - m_form.GetAppliedCredits().TotalCreditUsed(GetRecNum());
}

std::vector<CPayBillCreditTxlItem*> CPayBillCreditTxList::CreditsOf(const CName& vendor) const {
    std::vector<CPayBillCreditTxlItem*> credits;
    for (CPayBillCreditTxlItem& credit : *this) {
        if (credit.GetVendor().GetRecNum() == vendor.GetRecNum()) credits.push_back(&credit);
    }
    return credits;
}

void CPayBillCreditTxList::OnTxlItemUpdate(CPayBillCreditTxlItem& credit, TxUpdateTag* update) {
    // Copied before UpdateItem replaces the row's data. A credit of 100 with 80 used that drops to
    // 60 has a balance of -20, so its bills are unchecked.
    const CName vendor = credit.GetVendor();
    credit.UpdateItem(update);
    if (credit.GetCreditBalance().IsNegative() || !(credit.GetVendor() == vendor))
        m_form.UncheckBills(credit.GetRecNum());
    Changed();
}

void CPayBillCreditTxList::OnTxlItemDelete(uint32_t line) {
    m_form.UncheckBills(line);
    Changed();
}

void CPayBillCreditTxList::Changed() {
    m_form.OnPayBillChanged();
    m_changed.AdviseAll();
}
