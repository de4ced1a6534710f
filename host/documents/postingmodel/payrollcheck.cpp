/*
 * Adds the payroll rules to a posted purchase: home currency only, a pay period kept in the master
 * record, automatic numbers and the hold of the payroll service. Whether the service is on is
 * written to a check during its first save, and removal later goes by that mark, not by the
 * current setting.
 */
#include "host/documents/postingmodel/payrollcheck.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

bool IsPayrollServiceOn() {
    return KillSwitchHelper::IsFeatureEnabled("PayrollService", "Enabled");
}

// An unsaved check is not on the service yet, whatever its master says.
bool CPayrollCheck::IsOnService() const {
    return GetRecNum() && GetMaster()->GetOnService();
}

const DateType32& CPayrollCheck::GetPeriodBegin() const {
    return GetMaster()->GetPeriodBegin();
}
HRESULT CPayrollCheck::SetPeriodBegin(const DateType32& date, CBFunctor0 except) {
    return Put("GetPeriodBegin", except, GetPeriodBegin(), date, [&] { GetMaster()->SetPeriodBegin(date); });
}
const DateType32& CPayrollCheck::GetPeriodEnd() const {
    return GetMaster()->GetPeriodEnd();
}
HRESULT CPayrollCheck::SetPeriodEnd(const DateType32& date, CBFunctor0 except) {
    return Put("GetPeriodEnd", except, GetPeriodEnd(), date, [&] { GetMaster()->SetPeriodEnd(date); });
}

HRESULT CPayrollCheck::ValidateAccount(const CAccnt& account) const {
    return account.IsForeignCurrency() ? kErrPayrollBank : CPostedPurchase::ValidateAccount(account);
}

// A payee without a currency passes as one in the home currency.
HRESULT CPayrollCheck::ValidateName(const CName& payee) const {
    const CCurrency currency = payee.GetCurrency();
    return currency.IsValid() && !currency.IsHomeCurrency() ? kErrPayrollPayee
                                                            : CPostedPurchase::ValidateName(payee);
}

void CPayrollCheck::SetDefaults() {
    CPostedPurchase::SetDefaults();
    GetMaster()->SetPeriodEnd(GetDate());
}

// The next number follows the choice of account, and only for a new check that still numbers
// itself and isn't marked for printing.
void CPayrollCheck::Stored(const char* getter) {
    CPostedPurchase::Stored(getter);
    const bool isAutomatic = !GetRecNum() && (m_edit->bits.word1 & TEditBits::kAutomaticNumber);
    if (getter == std::string_view("GetAccount") && isAutomatic && TakesAutoNumber()) AssignNextDocNum();
}

void CPayrollCheck::PutOwnLines() {
    CPostedPurchase::PutOwnLines();
    if (!GetRecNum()) GetMaster()->SetOnService(IsPayrollServiceOn());
}

bool CPayrollCheck::HasOtherAmountThanStored() const {
    return GetRecNum() && GetAmount() != m_edit->oldT->GetTarget(0)->GetForeignAmount();
}

// The service would go on reckoning with a check that nobody can see any more.
HRESULT CPayrollCheck::MayBeRemoved(bool byVoiding) const {
    return IsOnService() && !byVoiding ? kErrCheckHeld : CPostedPurchase::MayBeRemoved(byVoiding);
}
