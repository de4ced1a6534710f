// What the Pay Bills window tells when others hold its bills and credits, and the accounts that it keeps
// from changing while it pays.

#include <algorithm>

#include "src/framework/heldbills.h"
#include "src/framework/lockingelements.h"
#include "src/paybills/paybills.h"
#include "src/paybills/rowlockerrors.h"

// --- Bills and credits ---

void CPayBillsForm::OnLockError(HRESULT code) {
    m_lockErrors.insert(code);
    if (GetAdviseState()) HandleLockErrors();
}

void CPayBillsForm::HandleLockErrors() {
    TellLockErrorsOfRows(m_lockErrors);
    if (m_lockErrors.contains(kErrBillWaits)) TellOfBillsOnHold();
    m_lockErrors.clear();
}

// --- Accounts ---

bool CPayBillsForm::OnLock() {
    m_lockedAccounts = {m_paymentAccount, m_filter.apAccount};
    for (const PayBillsTxlItem* bill : GetMarkedBills()) {
        const CAccnt& account = bill->GetDiscountAccount();
        if (IsNonZero(bill->GetDiscount()) && !std::ranges::count(m_lockedAccounts, account))
            m_lockedAccounts.push_back(account);
    }
    std::vector<CAbstractEdListElement*> accounts;
    for (CAccnt& account : m_lockedAccounts) accounts.push_back(&account);
    return LockForSave(accounts);
}

void CPayBillsForm::OnUnlock() {
    m_lockedAccounts.clear();
}
