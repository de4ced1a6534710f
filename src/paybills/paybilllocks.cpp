// What the Pay Bills window tells when others hold its bills and credits, and the accounts that it keeps
// from changing while it pays.

#include <algorithm>

#include "host/books/commonkit/internallock.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "src/framework/heldbills.h"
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

namespace {

// Whoever is saving an account is soon done.
bool LockAccount(CAccnt& account) {
    LockReturnInfoType info;
    for (int tried = 1; !account.AcquireInternalLock(&info); ++tried) {
        if (info.state != kLockInUse) {
            new DelayedEdListErrorMsg(account.GetEdListType());
            return false;
        }
        if (tried == CInternalLock::GetInternalLockRetryCount()) {
            new DelayedEdListInUseMsg(WhoHasTheLock(info), account.GetEdListType(), 0);
            return false;
        }
        CInternalLock::Pause();
    }
    return true;
}

}  // namespace

bool CPayBillsForm::OnLock() {
    m_lockedAccounts = {m_paymentAccount, m_filter.apAccount};
    for (const PayBillsTxlItem* bill : GetMarkedBills()) {
        const CAccnt& account = bill->GetDiscountAccount();
        if (IsNonZero(bill->GetDiscount()) && !std::ranges::count(m_lockedAccounts, account))
            m_lockedAccounts.push_back(account);
    }
    return std::ranges::all_of(m_lockedAccounts, &LockAccount);
}

void CPayBillsForm::OnUnlock() {
    m_lockedAccounts.clear();
}
