// One open charge, and the rules for what it may be given.

#include <algorithm>

#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/documents/postingmodel/invoicetxlist.h"

namespace {

BalType OrEmpty(const BalType& amount) {
    return IsGTZero(amount) ? amount : refBalEmptyDollar();
}

}  // namespace

HRESULT CInvoiceTxItem::MayChange() const {
    return m_list && !m_isFixed ? m_list->m_payer.MayChangeRows() : kErrNotEditable;
}

// What the links give the charge beyond those that others had made. Below zero: some of these are taken off.
BalType CInvoiceTxItem::CreditsOfLinks() const {
    const CAppliedCreditsList& links = m_list->m_credits.GetAppliedCreditsList();
    return links.CreditsAppliedFor(lineRecNum) - links.TotalBeginningCredits(lineRecNum) + m_ownCredits;
}

BalType CInvoiceTxItem::GetDueWithoutCredits() const {
    return m_open + m_settledHere +
           m_list->m_credits.GetAppliedCreditsList().TotalBeginningCredits(lineRecNum);
}

// No row ever gets more than is due: its payment gives way first, then its discount.
void CInvoiceTxItem::Compute() {
    const BalType credits = CreditsOfLinks();
    const BalType due = m_open + m_settledHere + m_ownCredits - std::min(credits, BalType_ZERO_DOLLAR);
    creditsApplied = OrEmpty(credits);
    discount = OrEmpty(std::min(discount, due - creditsApplied));
    amountDue = due - discount;
    const BalType wanted = payment;
    payment = OrEmpty(std::min(wanted, GetLeftToPay()));
    m_gaveWay = m_gaveWay + wanted - payment;
    applied = IsNonZero(payment) || (IsOrder() && applied);
}

// A discount or credit that is taken off again leaves the payment as it was, as far as the money is still
// there.
void CInvoiceTxItem::RegainPayment() {
    if (!IsGTZero(m_gaveWay)) return;  // what is left is a sum of all rows
    const bool takesAll = m_list->m_payer.AmountFollowsRows(),
               wasTooLate = m_chosen.Has("GetSuggestedDiscount") && IsZero(discount);
    if (takesAll && wasTooLate) return;  // a check doesn't grow with its date
    const BalType free = IsChosen() ? GetFree() - payment : m_list->GetUnapplied(),
                  back = takesAll ? m_gaveWay : std::min(m_gaveWay, free);
    if (!IsGTZero(back)) return;
    payment = payment + back;
    m_gaveWay = m_gaveWay - back;
}

void CInvoiceTxItem::Changed() {
    m_isTouched = true;
    RegainPayment();
    Compute();
    if (!applied && IsZero(discount) && CreditsOfLinks() == m_ownCredits) UnlockRow();
    m_list->RowHasChanged(*this);
}

bool CInvoiceTxItem::IsOfAnother() const {
    return m_list && !std::ranges::count(m_list->m_names, job.GetRecNum());
}

BalType CInvoiceTxItem::GetDiscountTaken() const {
    if (!m_discountTaken) m_discountTaken = DiscountTaken(recNum, kLinkCustomerDiscount);
    return *m_discountTaken;
}

DateType32 CInvoiceTxItem::GetDiscountDate() const {
    return IsGTZero(discount) ? m_list->m_payer.GetDayOfDiscounts() : discountDate;
}

// --- Its lock ---

// A payment by somebody else changes what is open, and not the charge itself.
bool CInvoiceTxItem::HasChangedElsewhere() const {
    const TargType line(lineRecNum, kFeatureLookOnly);
    return !line.GetRecNum() || line.GetWriteCount() != m_writeCount ||
           std::max(OpenTargetBalance(&line, 1), BalType_ZERO_DOLLAR) != m_open;
}

HRESULT CInvoiceTxItem::LockRow() {
    if (lock) return kOk;
    LockReturnInfoType& result = m_list->m_lastLock;
    lock = TransLock::AcquireLock(&result, {recNum, txnType, lineRecNum, m_writeCount});
    if (lock && MultiUserMode() && HasChangedElsewhere()) {
        UnlockRow();
        result.state = kLockChanged;
    }
    if (lock) return kOk;
    if (result.state == kLockChanged || result.state == kLockDeleted) m_list->RefreshSoon();
    const HRESULT inUse = txnType == TVIEW_SALESORDER ? kErrOrderInUse
                          : txnType == TVIEW_ESTIMATE ? kErrEstimateInUse
                                                      : kErrChargeInUse;
    return m_list->ReportLockError(result.state == kLockChanged   ? kErrChargeChanged
                                   : result.state == kLockDeleted ? kErrChargeDeleted
                                   : result.state == kLockInUse   ? inUse
                                                                  : kErrChargeNotLocked);
}

void CInvoiceTxItem::UnlockRow() {
    if (lock) std::exchange(lock, nullptr)->Release();
}

// --- Its payment ---

HRESULT CInvoiceTxItem::ValidatePayment(const BalType& amount) const {
    if (amount.IsNegative()) return kErrPaymentNegative;
    return IsNonZero(amount) && amount > GetLeftToPay() ? kErrMoreThanDue : kOk;
}

HRESULT CInvoiceTxItem::Pay(const BalType& amount) {
    HRESULT refused = MayChange();
    if (SUCCEEDED(refused)) refused = ValidatePayment(amount);
    if (SUCCEEDED(refused) && IsGTZero(amount)) refused = LockRow();
    if (FAILED(refused)) return refused;
    if (amount <= GetLeftToPay() - m_discountWithoutMoney) FitDiscount(amount);
    payment = amount;
    m_gaveWay = m_added = {};
    applied = IsGTZero(amount);
    Changed();
    return kOk;
}

// What it doesn't get now it has back when there is more again.
void CInvoiceTxItem::FitInto(BalType& left) {
    FitDiscount(left);
    const BalType wanted = payment + m_gaveWay,
                  share = std::min({wanted, GetLeftToPay(), std::max(left, BalType_ZERO_DOLLAR)});
    if (share != payment && SUCCEEDED(Pay(share))) m_gaveWay = wanted - share;
    left = left - payment;
}

// With the last of its money its discount goes, too, and comes back with it. One that never had money beside
// it stays.
void CInvoiceTxItem::FitDiscount(const BalType& left) {
    const bool isTaken = IsGTZero(m_discountWithoutMoney), takes = !IsGTZero(left) && IsGTZero(payment);
    if (isTaken ? !IsGTZero(left) : !takes) return;
    std::swap(discount, m_discountWithoutMoney);
    Compute();
}

BalType CInvoiceTxItem::GetFree() const {
    BalType free = m_list->m_payer.GetAmountToApply();
    for (const auto& row : m_list->m_rows) {
        if (row.get() != this && !row->m_isFixed && row->IsChosen()) free = free - row->payment;
    }
    return free;
}

// What somebody does to a row may leave more to the others, or less.
template <class Change>
HRESULT CInvoiceTxItem::Edit(Change change) {
    HRESULT refused = MayChange();
    if (FAILED(refused)) return refused;
    CInvoiceTxList& list = *m_list;
    list.BeginChange();
    refused = change();
    if (SUCCEEDED(refused)) list.SpreadRest();
    list.EndChange();
    return refused;
}

// Who types where something stands means that row, also when his amount is refused.
HRESULT CInvoiceTxItem::SetPayment(const BalType& typed, CBFunctor0) {
    return Edit([&] {
        const HRESULT refused = Pay(Qnty2Bal(typed));
        if (SUCCEEDED(refused) && applied) m_discountWithoutMoney = {};
        if (SUCCEEDED(refused) || applied) m_chosen.Add("GetPayment");
        return refused;
    });
}

HRESULT CInvoiceTxItem::ValidateSelected(const uint8_t& selected) const {
    if (!m_list || !selected || applied || IsOrder()) return kOk;
    if (!m_list->m_payer.AmountFollowsRows()) {
        const BalType free = GetFree();
        if (!IsGTZero(free)) return free.IsNegative() ? kErrPaymentNegative : kErrNothingToApply;
    }
    return IsZero(GetLeftToPay()) ? kErrNothingDue : kOk;
}

// A prepayment is on one order, which may be chosen before its amount. What was proposed for other charges
// makes way, as far as this one needs it; what an unticked one frees goes only to those that are ticked,
// until another amount is typed.
HRESULT CInvoiceTxItem::SetSelected(const uint8_t& selected, CBFunctor0) {
    if (bool(selected) == bool(applied)) return MayChange();
    if (!selected) {
        for (const auto& row : m_list->m_rows) {
            if (!row->applied) row->m_chosen.Add("IsSelected");
        }
        return SetPayment(BalType_ZERO_DOLLAR);
    }
    return Edit([this, &selected] {
        HRESULT refused = ValidateSelected(selected);
        if (SUCCEEDED(refused)) refused = LockRow();
        if (FAILED(refused)) return refused;
        const bool takesAll = m_list->m_payer.AmountFollowsRows();
        if (IsOrder()) m_list->TakeOff();
        FitDiscount(takesAll ? GetLeftToPay() : GetFree());
        payment = takesAll ? GetLeftToPay() : std::min(GetLeftToPay(), GetFree());
        m_gaveWay = m_list->m_payer.SpreadsByItself() ? GetLeftToPay() - payment : BalType();
        applied = true;
        m_chosen.Remove("GetPayment");
        m_chosen.Add("IsSelected");
        Changed();
        return kOk;
    });
}

// --- Its discount ---

HRESULT CInvoiceTxItem::ValidateLineDiscount(const BalType& amount) const {
    if (!TakesDiscount()) return kErrTakesNoDiscount;
    if (amount.IsNegative()) return kErrReductionNegative;
    return amount > GetDueBeforeDiscount() - creditsApplied ? kErrReductionTooLarge : kOk;
}

HRESULT CInvoiceTxItem::SetLineDiscount(const BalType& typed, CBFunctor0) {
    return TakeDiscount(Qnty2Bal(typed), false);
}

HRESULT CInvoiceTxItem::TakeDiscount(const BalType& amount, bool isSuggested) {
    return Edit([&] {
        HRESULT refused = ValidateLineDiscount(amount);
        if (SUCCEEDED(refused) && IsGTZero(amount)) refused = LockRow();
        if (FAILED(refused)) return refused;
        if (amount != discount && !isSuggested) m_chosen.Remove("GetSuggestedDiscount");
        discount = amount;
        m_discountWithoutMoney = {};
        Changed();
        return kOk;
    });
}

BalType CInvoiceTxItem::GetSuggestedDiscount(const DateType32& paidOn) const {
    if (discountDate < paidOn) return BalType_ZERO_DOLLAR;
    return std::min(DiscountLeft(originalAmount, terms, GetDiscountTaken()),
                    GetDueBeforeDiscount() - creditsApplied);
}

// --- Its credits ---

HRESULT CInvoiceTxItem::ValidateCreditsApplied(const BalType& amount) const {
    if (amount.IsNegative()) return kErrReductionNegative;
    return amount > GetDueBeforeDiscount() ? kErrReductionTooLarge : kOk;
}

HRESULT CInvoiceTxItem::TakeUpCredits() {
    return Edit([this] {
        HRESULT refused = ValidateCreditsApplied(std::max(CreditsOfLinks(), BalType_ZERO_DOLLAR));
        if (SUCCEEDED(refused)) refused = LockRow();
        if (FAILED(refused)) return refused;
        m_list->m_credits.Recount();
        Changed();
        return kOk;
    });
}

HRESULT CInvoiceTxItem::ValidateCreditAmount(const ARCreditItem& credit, const BalType& amount) const {
    if (amount.IsNegative()) return kErrCreditNegative;
    if (amount > credit.available) return kErrCreditTooSmall;
    return amount > GetLeftToPay() ? kErrCreditTooLarge : kOk;
}

HRESULT CInvoiceTxItem::ApplyCredit(uint32_t creditLine, const BalType& typed) {
    const BalType amount = Qnty2Bal(typed);
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    ARCreditsList& credits = m_list->m_credits;
    credits.AddDocument(lineRecNum);
    ARCreditItem* credit = credits.FindCreditByRecNum(creditLine);
    HRESULT refused = credit ? ValidateCreditAmount(*credit, amount) : kErrNoSuchCredit;
    if (SUCCEEDED(refused)) refused = LockRow();
    if (FAILED(refused)) return refused;
    if (!credits.LockCredit(*credit, &m_list->m_lastLock))
        return m_list->ReportLockError(m_list->m_lastLock.state == kLockDeleted ? kErrCreditDeleted
                                                                                : kErrCreditInUse);
    CAppliedCreditsList& links = credits.GetAppliedCreditsList();
    const AppliedCreditLink* before = links.FindLink(lineRecNum, creditLine);
    if (!links.UpdateLink(lineRecNum, creditLine, before ? before->amount + amount : amount))
        return kErrLinkRefused;
    credit->changed = true;
    refused = TakeUpCredits();
    return FAILED(refused) ? refused : m_list->CheckForChanges();
}
