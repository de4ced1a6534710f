#include "host/documents/postingmodel/receivedpayment.h"

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/paymeth.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/usedaccounts.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/bouncedcheck.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/confirmprompts/txnconfirm.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kReceivedPayment = TransactionKind::Of<CReceivedPayment>({TVIEW_APPPAY});

CAccnt Special(SpecialAccountTypeType special, const CCurrency* currency = nullptr) {
    CAccnt account;
    account.FindSpecial(special, kMakeMissing, 0, currency);
    return account;
}

// The currency counts only when the preference for undeposited funds is off. With it on, payments
// in different currencies start on the same account.
CAccnt UsualDepositAccount(const CCurrency& currency) {
    return AccountPrefs().GetUseUndepositedFundsAsDefault() ? Special(kSpecialUndepositedFunds)
                                                            : AccountThatTakes(currency, TVIEW_APPPAY);
}

// Nobody has said yet whose money it is.
CAccnt DefaultDepositAccount() {
    const CAccnt used = AccountUsedLast(TVIEW_APPPAY);
    return UsualDepositAccount(used.IsForeignCurrency() ? used.GetCurrency() : GetHomeCurrency());
}

}  // namespace

HRESULT ValidateMoneyAccount(const CAccnt& account) {
    // An empty account passes, so that the field may be blank during entry. Validate refuses it
    // later with kErrNoDepositAccount.
    if (account.IsNotValid()) return kOk;
    if (HRESULT refused = ValidateElement(account); FAILED(refused)) return refused;
    return account.GetType() == kAccntBank || account.GetType() == kAccntOtherCurrentAsset ? kOk
                                                                                           : kErrNotForMoney;
}

// --- Header ---

const CAccnt& CReceivedPayment::GetAccount() const {
    return CustomerLine().GetAccnt();
}
uint32_t CReceivedPayment::GetCreditLine() const {
    return CustomerLine().GetRecNum();
}
bool CReceivedPayment::GetBounced() const {
    return GetMaster()->GetIsBounced();
}

TargType& CReceivedPayment::CustomerLine() const {
    TransTag* trans = GetTEditHandle()->t;
    if (!trans->GetTarget(1)) SetTotTargets(&trans, 1);
    return *trans->GetTarget(1);
}

// A new record comes with the company's receivables account on line 0.
void CReceivedPayment::SetDefaults() {
    const CAccnt preset = Source().GetAccnt();
    CustomerLine().SetAccnt(
        preset.IsValid() && preset.GetType() == kAccntReceivable ? preset : Special(kSpecialReceivables));
    Source().SetAccnt(DefaultDepositAccount());
}

const CAccnt& CReceivedPayment::GetDepositAccount() const {
    return Source().GetAccnt();
}
HRESULT CReceivedPayment::ValidateDepositAccount(const CAccnt& account) const {
    // The account it already has passes the deposit check, so entering it again on a deposited
    // payment is no error.
    return account != GetDepositAccount() && IsDeposited() ? kErrOnDeposit : ValidateMoneyAccount(account);
}
HRESULT CReceivedPayment::SetDepositAccount(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetDepositAccount", except, GetDepositAccount(), account, [&] { Source().SetAccnt(account); },
        ValidateDepositAccount(account));
}

HRESULT CReceivedPayment::ValidateAccount(const CAccnt& account) const {
    if (HRESULT refused = ValidateElement(account); FAILED(refused)) return refused;
    return account.IsValid() && account.GetType() == kAccntReceivable ? kOk : kErrNotReceivables;
}
HRESULT CReceivedPayment::SetAccount(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetAccount", except, GetAccount(), account, [&] { CustomerLine().SetAccnt(account); },
        ValidateAccount(account));
}
CAccnt CReceivedPayment::GetReceivables() const {
    const CCurrency currency = GetCurrencyHelper()->GetCurrency();
    return GetIsNonInvPayment() ? Special(kSpecialReceivables, &currency) : GetAccount();
}

HRESULT CReceivedPayment::ValidateName(const CName& name) const {
    if (HRESULT refused = ValidateElement(name); FAILED(refused)) return refused;
    return name.IsNotValid() || name.GetType() == kNameCustomer ? kOk : kErrNotCustomer;
}

HRESULT CReceivedPayment::ValidatePaymentAmount(const BalType& amount) const {
    // The order decides which error is told. The locks apply only to a different amount: with 100
    // in a deposit, 100 again goes on to ValidateAmount, while 120 gives kErrOnDeposit.
    if (amount.IsNegative()) return kErrAmountNegative;
    if (amount != GetAmount() && IsDeposited()) return kErrOnDeposit;
    if (amount != GetAmount() && IsTakenBack(GetSourceTargRecNum())) return kErrBounced;
    return amount != GetAmount() && GetCardData()->IsProcessed() ? kErrProcessed : ValidateAmount(amount);
}
HRESULT CReceivedPayment::SetAmount(const BalType& amount, CBFunctor0 except) {
    const HRESULT refused = ValidatePaymentAmount(amount);
    return FAILED(refused) ? refused : KindOf::SetAmount(amount, except);
}

bool CReceivedPayment::IsDeposited() const {
    // An unsaved payment has record number 0 and is answered without a search.
    return GetRecNum() && FindDepositOf(GetSourceTargRecNum());
}

// Only the same check: one may be entered in parts, and transfers say the same each time. A check that has
// bounced may come once more.
uint32_t CReceivedPayment::FindHolderOf(const char* number) const {
    const CPayMeth& method = GetPaymentMethod();
    if (method.IsNotValid() || method.GetType() != kPayCheck || IsZero(GetAmount())) return 0;
    // A number needs at least one digit to be compared, so a word may repeat. The payment itself
    // is left out by its record number, and a missing bounced mark counts as not bounced. Check
    // 1001 for 100 clashes with another 100 from this customer by the same method, not with one
    // for 50.
    Sql same(
        "SELECT master FROM line INDEXED BY line_document CROSS JOIN master ON master.id = line.master "
        "WHERE line.document = ?1 AND ?1 GLOB '*[0-9]*' AND place = 0 AND line.view = ?2 AND master <> ?3 "
        "AND name = ?4 AND foreignAmount = ?5 AND payMeth = ?6 AND NOT coalesce(bounced, 0)");
    same.With(number, TVIEW_APPPAY, GetRecNum(), GetName().GetRecNum(), GetAmount(), method.GetRecNum());
    return same.Next() ? uint32_t(same.Int(0)) : 0;
}

HRESULT CReceivedPayment::SetBounced(bool bounced) {
    return Put("GetBounced", {}, GetBounced(), bounced, [&] { GetMaster()->SetIsBounced(bounced); });
}

void CReceivedPayment::Stored(const char* getter) {
    KindOf::Stored(getter);
    const std::string_view stored = getter;
    // Has to come before FillRows: it can change the receivables account, and the rows are read by
    // that account.
    if (stored == "GetName") TakeUpCustomer();
    if (stored == "GetIsNonInvPayment") Tell("GetAccount");
    // The record number serves as paysAgain: a recorded payment passes true, a new one with 0
    // passes false.
    if (stored == "GetName" || stored == "GetAccount" || stored == "GetIsNonInvPayment")
        FillRows(GetRecNum());
    if (stored == "GetDate" && !GetRecNum()) m_rows.FollowDate(GetDate());
    if (stored == "GetAmount") {
        m_rows.FollowAmount();
        if (GetRecNum() && !SpreadsByItself())
            m_rows.FollowCorrection(m_edit->oldT->GetTarget(0)->GetForeignAmount());
        TellTotals();
    }
}

// What he owes stands on the receivables account of his currency, and his money goes to one that takes it.
void CReceivedPayment::TakeUpCustomer() {
    CustomerLine().SetName(GetName());
    const CCurrency currency = GetName().IsValid() ? GetName().GetCurrency() : CCurrency();
    if (currency.IsNotValid()) return;
    if (currency != GetCurrencyHelper()->GetCurrency()) GetCurrencyHelper()->ChooseCurrency(currency);
    if (!GetRecNum()) {
        // A deposit account chosen earlier is forgotten only when it fits neither the home
        // currency nor the customer's. The next one is then put in as a proposal, not as the
        // user's choice.
        if (!IsInHomeOr(GetDepositAccount(), currency)) GetChoices().Remove("GetDepositAccount");
        const Choices::Putting proposals(GetChoices(), Choices::kProposals);
        SetDepositAccount(UsualDepositAccount(currency));
    }
    if (GetIsNonInvPayment() || GetAccount().GetCurrency() == currency) return;
    CustomerLine().SetAccnt(Special(kSpecialReceivables, &currency));
    Tell("GetAccount");
}

// --- The rows ---

void CReceivedPayment::Begun() {
    // SetInvoice has to be called after this, or its invoice is lost.
    m_invoice = 0;
    FillRows();
}

// An order is paid by one payment of its customer.
void CReceivedPayment::FillRows(bool paysAgain) {
    const TargType* stored = m_edit->oldT->GetTarget(1);
    // This matters only for a prepayment: moved to another customer or account, it passes false as
    // the fifth value, where an ordinary payment still passes true. A voided one passes false for
    // both the fifth and the last.
    const bool isSame =
        stored && m_edit->oldT->GetTarget(0)->GetName() == GetName() && stored->GetAccnt() == GetAccount();
    const bool isPrepayment = GetIsNonInvPayment();
    m_rows.Fill({GetName(), isPrepayment ? Special(kSpecialSalesOrders) : GetAccount(), !isPrepayment,
                 GetRecNum(), (isSame || !isPrepayment) && !IsVoid(),
                 paysAgain && !isPrepayment && !IsVoid()});
}

HRESULT CReceivedPayment::MayChangeRows() const {
    return MayChange();
}

bool CReceivedPayment::HasNewCustomer() const {
    return GetRecNum() && !(m_edit->oldT->GetTarget(0)->GetName() == GetName());
}

// A recorded one stays as it was spread. Only one that pays nothing any more, as it is somebody else's now,
// is like a new one. What only a card has promised pays nothing yet.
bool CReceivedPayment::SpreadsByItself() const {
    const bool isLikeNew = !GetRecNum() || (HasNewCustomer() && !m_rows.ArePaidAlready());
    return isLikeNew && !GetPending() && !GetIsNonInvPayment() && SalesPrefs().GetAutoApply();
}

void CReceivedPayment::RowsHaveChanged(bool byUser) {
    if (byUser) SetUserHasModified(true);
    TellTotals();
}

void CReceivedPayment::TellTotals() {
    // A new total has to be listed here, or its subscribers miss changes. GetTotals is only the
    // key of AdviseTotals and comes last, after the single totals.
    for (const char* getter :
         {"GetAppliedPayment", "GetUnappliedPayment", "GetUnusedCredits", "GetOutstandingBalance",
          "GetTotalOriginalAmounts", "GetTotalDiscount", "GetTotalCreditsUsed", "GetTotals"})
        Tell(getter);
}

// Who has to ask for it has chosen what he gets.
HRESULT CReceivedPayment::ApplyAmount() {
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    m_rows.AutoApply();
    if (!SpreadsByItself()) m_rows.ChooseAsTheyAre();
    return kOk;
}

HRESULT CReceivedPayment::ApplyAllToggle() {
    // ApplyAmount asks MayChange itself, so the check below serves only the clearing.
    if (IsZero(GetAppliedPayment())) return ApplyAmount();
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    // Once cleared, the invoice it was begun from no longer comes first when the money is applied
    // again.
    m_invoice = 0;
    m_rows.ClearPayments();
    return kOk;
}

BalType CReceivedPayment::GetAppliedPayment() const {
    return BalType_ZERO_DOLLAR + m_rows.GetTotals().payment;
}
BalType CReceivedPayment::GetUnappliedPayment() const {
    return m_rows.GetUnapplied();
}
RowsBeside::MoneyLeft CReceivedPayment::GetMoneyLeft() const {
    if (GetIsNonInvPayment()) return {};
    MoneyLeft left{GetUnappliedPayment()};
    for (const auto& row : m_rows.Rows()) {
        // With 100 left to pay and 60 paid here, 40 is open. A row paid in full is left out.
        const BalType lacking = row->GetLeftToPay() - row->payment;
        if (IsGTZero(lacking)) left.open[row->recNum] = lacking;
        if (IsGTZero(row->discount)) left.discounts[row->recNum] = row->discount;
    }
    return left;
}
// For what is ticked; else for any of the rows.
BalType CReceivedPayment::GetUnusedCredits() const {
    // With rows for jobs 5 and 7 and only 7 ticked, the credits of 7 count; with nothing ticked,
    // those of both.
    std::set<int32_t> ticked, all;
    for (const auto& row : m_rows.Rows()) {
        all.insert(row->job.GetRecNum());
        if (row->applied) ticked.insert(row->job.GetRecNum());
    }
    return m_rows.GetCreditsList().GetAvailableFor(ticked.empty() ? all : ticked);
}
BalType CReceivedPayment::GetOutstandingBalance() const {
    return m_rows.GetTotals().due;
}
BalType CReceivedPayment::GetTotalOriginalAmounts() const {
    return m_rows.GetTotals().original;
}
BalType CReceivedPayment::GetTotalDiscount() const {
    return m_rows.GetTotals().discount;
}
BalType CReceivedPayment::GetTotalCreditsUsed() const {
    return m_rows.GetTotals().credits;
}

bool CReceivedPayment::ChangeStored(uint32_t recNum,
                                    const std::function<HRESULT(CReceivedPayment&)>& change) {
    CReceivedPayment* payment = nullptr;
    if (FAILED(Create(recNum, new TXNConfirm, &payment))) return false;
    // From here to PasswordEnable there is no early return, so a refused change also turns the
    // passwords on again and destroys the payment.
    PasswordDisable();
    HRESULT result = payment->CheckEditable(nullptr);
    // Otherwise the amount received would follow the rows that the change touches.
    payment->SetIsAutoCalculateAmount(false);
    if (SUCCEEDED(result)) result = change(*payment);
    if (SUCCEEDED(result)) result = payment->SaveKeepEditing(true);
    PasswordEnable();
    payment->Destroy();
    return SUCCEEDED(result);
}

// --- Prepayments ---

bool CReceivedPayment::GetIsNonInvPayment() const {
    return GetAccount().IsValid() && GetAccount().IsSpecial(kSpecialCustomerPrepayments);
}
HRESULT CReceivedPayment::SetIsNonInvPayment(bool isPrepayment, CBFunctor0 except) {
    auto store = [&] {
        CustomerLine().SetAccnt(isPrepayment ? Special(kSpecialCustomerPrepayments) : GetReceivables());
    };
    return Put("GetIsNonInvPayment", except, GetIsNonInvPayment(), isPrepayment, store,
               IsPrepaymentLocked() ? kErrPrepaymentUsed : kOk);
}

bool CReceivedPayment::IsPrepaymentLocked() const {
    return GetRecNum() && PrepaymentsDBManager::IsTxnAssociatedWithPrepayment(GetRecNum(), TVIEW_APPPAY);
}

BalType CReceivedPayment::GetCutBackAmount() const {
    // A payment of 500 on a selected order with 300 due gives 300; one of 200 stays 200.
    return std::min(GetAmount(), m_rows.GetTotals().dueOfSelected);
}

HRESULT CReceivedPayment::DeletePRPAYGJEs(const std::vector<uint32_t>& entries) {
    // Stops at the first entry that cannot be read or deleted, and does not itself bring back
    // those deleted before it.
    for (uint32_t recNum : entries) {
        TransTag entry;
        TransTag* read = &entry;
        if (!TransTag::ReadTrans(recNum, &read) || !entry.Delete(nullptr)) return kErrNotStored;
    }
    return kOk;
}

// --- What is refused ---

HRESULT CReceivedPayment::Validate() const {
    if (GetName().IsNotValid()) return kErrNoName;
    if (GetDepositAccount().IsNotValid()) return kErrNoDepositAccount;
    const CCurrency& currency = GetCurrencyHelper()->GetCurrency();
    // A deposit account in the home currency takes a payment in any currency, a foreign one only
    // its own.
    if (GetDepositAccount().IsForeignCurrency() && GetDepositAccount().GetCurrency() != currency)
        return kErrNotForMoney;
    // Both sides equal means a mismatch: a foreign account with home money, or a home account with
    // foreign money. A prepayment skips this, but not the comparison of currencies below.
    if (!GetIsNonInvPayment() && GetAccount().IsForeignCurrency() == currency.IsHomeCurrency())
        return kErrNotReceivables;
    if (GetAccount().IsForeignCurrency() && GetAccount().GetCurrency() != currency) return kErrNotReceivables;
    HRESULT refused = GetCurrencyHelper()->ValidateExchangeRate(GetCurrencyHelper()->GetExchangeRate());
    if (SUCCEEDED(refused)) refused = ValidateRows();
    return FAILED(refused) ? refused : ValidateAgainstStored();
}

HRESULT CReceivedPayment::ValidateRows() const {
    // 100 received and 120 applied leaves -20, which is refused.
    if (GetUnappliedPayment().IsNegative()) return kErrOverApplied;
    if (m_rows.GetCreditsList().HasChangedElsewhere()) return kErrCreditChanged;
    // Zero received is still a payment if it gives a discount or changes credits. A recorded one
    // may also be emptied entirely.
    const bool isEmpty =
        IsZero(GetAmount()) && IsZero(GetTotalDiscount()) && !m_rows.GetCreditsList().HasChanges();
    if (isEmpty && !GetRecNum()) return kErrEmptyPayment;
    for (const auto& row : m_rows.Rows()) {
        if (IsNonZero(row->discount) &&
            !(row->discountAccount.IsValid() && CanTakeDiscount(row->discountAccount)))
            return kErrNoDiscountAccount;
    }
    // A prepayment must be applied to its order in full, unless the check bounced or the order was
    // already gone when it was stored.
    const bool lacksOrder = GetIsNonInvPayment() && !GetBounced() && IsNonZero(GetUnappliedPayment());
    return lacksOrder && !HasLostOrder() ? kErrNoOrder : kOk;
}

bool CReceivedPayment::HasLostOrder() const {
    // Looks at the stored line, so unticking an order now does not count as having lost it.
    const TargType* stored = m_edit->oldT->GetTarget(1);
    return GetRecNum() && stored && stored->GetAccnt() == GetAccount() && !stored->GetLinkedLine();
}

// Its deposit and its bounce count on the money as it is, and an invoice on the prepayment that it has used.
HRESULT CReceivedPayment::ValidateAgainstStored() const {
    const TargType& stored = *m_edit->oldT->GetTarget(0);
    // The exchange rate counts as part of the money: the same amount at another rate is a change.
    const bool isSameMoney = stored.GetForeignAmount() == GetAmount() &&
                             stored.GetMaster().GetExchangeRate() == GetMaster()->GetExchangeRate();
    // Each lock guards different things: a deposit the money and its account, a bounce also the
    // customer, a used prepayment the money and customer but not the account. So a new customer
    // alone passes the deposit check and can still be refused by the other two.
    if (!(isSameMoney && stored.GetAccnt() == GetDepositAccount()) && IsDeposited()) return kErrOnDeposit;
    const bool isSameCheck =
        isSameMoney && stored.GetAccnt() == GetDepositAccount() && stored.GetName() == GetName();
    if (!isSameCheck && IsTakenBack(GetSourceTargRecNum())) return kErrBounced;
    return !(isSameMoney && stored.GetName() == GetName()) && IsPrepaymentLocked() ? kErrPrepaymentUsed : kOk;
}
