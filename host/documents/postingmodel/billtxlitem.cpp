/*
 * Holds one bill's row in a payment and keeps payment, discount, credits and amount due in step.
 * The setters check the new value first and hand it to Edit, which asks the owner, locks the bill,
 * makes the change and reports it to the payment. PutDiscount and FitDiscount adjust the discount
 * within such a change. When the books change, TakeUpDue merges a fresh reading into an edited
 * row, and GetWantedLink says at the save how much is linked to the bill.
 */
#include "host/documents/postingmodel/billtxlitem.h"

#include <algorithm>

#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/documents/postingmodel/target.h"

HRESULT CBillTxlItem::Lock(LockReturnInfoType* info) {
    const HRESULT result = m_owner ? OpenBillsTxlItem::Lock(info) : kErrNotEditable;
    if (FAILED(result) && m_owner) m_owner->m_lockError.AdviseAll(result);
    return result;
}

// The road that every change takes.
template <class Change>
HRESULT CBillTxlItem::Edit(HRESULT valid, Change change) {
    // The lock comes last, so a change that is refused anyway does not take one. A row that its
    // payment has dropped ends here.
    HRESULT result = m_owner ? m_owner->MayChange() : kErrNotEditable;
    if (SUCCEEDED(result)) result = valid;
    if (SUCCEEDED(result)) result = Lock(nullptr);
    if (FAILED(result)) return result;
    const BalType before = m_payment;
    change();
    // From here on the payment is what the user wants, so SetAmount must not undo its own earlier
    // cuts or additions on it.
    m_lessForAmount = {};
    if (IsNonZero(m_payment)) m_discountWithoutMoney = {};
    m_chosen.Add("GetPayment");
    m_isChanged = true;
    m_isPaidMeanwhile = false;
    m_isPaid = IsSettledHere();
    if (!m_isPaid) Unlock();
    m_owner->BillChanged(*this, before);
    return kOk;
}

// Credits alone tick a bill of which they leave nothing to pay.
bool CBillTxlItem::IsSettledHere() const {
    return IsNonZero(m_payment) || IsNonZero(m_discount) || (IsNonZero(m_credits) && IsZero(m_amountDue));
}

// --- The payment ---

HRESULT CBillTxlItem::SetPaid(bool isPaid, CBFunctor0) {
    if (isPaid == m_isPaid) return kOk;
    if (!isPaid) return Edit(kOk, [this] { Clear(); });
    const HRESULT result = SetPayment(GetWhole());
    // SetPayment has marked the row as typed. Only the tick may remain, so that the payment
    // follows when the bill is corrected.
    if (SUCCEEDED(result)) m_chosen.Remove("GetPayment"), m_chosen.Add("GetPaid");
    return result;
}

HRESULT CBillTxlItem::ValidatePayment(const BalType& payment) const {
    if (IsGTZero(payment)) return kErrNegativePayment;
    // Both are negative: -110 is less than -100 due, and so too large.
    return payment < m_amountDue ? kErrPaymentTooLarge : kOk;
}

HRESULT CBillTxlItem::SetPayment(const BalType& payment, CBFunctor0 except) {
    return SetPayBillPayment(payment, ALLOWOVERPAY_NO, except);
}

HRESULT CBillTxlItem::SetPayBillPayment(const BalType& payment, ALLOWOVERPAY overpay, CBFunctor0) {
    HRESULT valid = ValidatePayment(payment);
    if (valid == kErrPaymentTooLarge && overpay == ALLOWOVERPAY_YES) valid = kOk;
    return Edit(valid, [&] {
        FitDiscount(payment);
        m_payment = payment;
        m_lessForDiscount = {};
    });
}

HRESULT CBillTxlItem::SetCreditsAmt(const BalType& credits) {
    // Credits of 30 on -100 due leave -70. Above zero, they would exceed the bill.
    const BalType due = m_amountDue + credits - m_credits;
    return Edit(credits.IsNegative() ? kErrNegativeDiscount
                : IsGTZero(due)      ? kErrDiscountTooLarge
                                     : kOk,
                [&] {
                    m_credits = credits;
                    m_amountDue = due;
                });
}

// FitDiscount first sets the discount aside, so that it can return with the money. Voided calls
// this without Edit, which is why the marks are set here as well.
void CBillTxlItem::Clear() {
    FitDiscount({});
    PutDiscount({});  // also one that never had money beside it
    m_payment = refBalEmptyDollar();
    m_lessForDiscount = m_lessForAmount = {};
    m_isPaid = IsSettledHere();
    m_chosen.Add("GetPayment");
    m_isChanged = true;
}

void CBillTxlItem::TakeUpDue(const CBillTxlItem& stored) {
    const bool isPaidInFull = !m_chosen.Has("GetPayment") && m_chosen.Has("GetPaid");
    // Must be taken before the bill is read again, while payment and amount due still belong
    // together.
    const bool hasFitted = m_isPaidMeanwhile || m_payment >= m_amountDue;
    if (const TargType line(GetRecNum(), kFeatureLookOnly); line.GetRecNum()) Read(line);
    // The stored amount due already allows for the stored discount and credits, so only the
    // differences count: -100 with a new discount of 10 gives -90.
    m_amountDue = stored.m_amountDue + (m_discount - stored.m_discount) + (m_credits - stored.m_credits);
    m_storedDiscount = stored.m_storedDiscount;
    if (isPaidInFull && m_amountDue.IsNegative()) m_payment = m_amountDue;
    m_isPaidMeanwhile = hasFitted && m_payment < m_amountDue;
}

// What somebody meant to pay above the amount due is the vendor's credit. What others have paid since he
// typed is not: the books refuse it.
BalType CBillTxlItem::GetWantedLink() const {
    return -(m_isPaidMeanwhile ? m_payment : std::max(m_payment, m_amountDue));
}

// --- The discount ---

void CBillTxlItem::PutDiscount(const BalType& discount) {
    // The amount due is kept net of the discount. At -90 with 10 given, a discount of 25 makes it
    // -75.
    m_amountDue = m_amountDue + discount - m_discount;
    m_discount = discount;
}

// With the last of its payment its discount goes, too, and comes back with it.
void CBillTxlItem::FitDiscount(const BalType& payment) {
    // Discount and set-aside discount change places. With 10 given and -90 paid, a payment of zero
    // makes -100 due and puts the 10 aside; -90 brings them back, if GetWhole allows as much.
    const bool isAside = IsGTZero(m_discountWithoutMoney),
               comesBack = payment.IsNegative() && payment >= GetWhole();
    if (isAside ? !comesBack : IsNonZero(payment) || IsZero(m_payment)) return;
    const BalType given = m_discount;
    PutDiscount(m_discountWithoutMoney);
    m_discountWithoutMoney = given;
}

HRESULT CBillTxlItem::ValidateDiscount(const BalType& discount) const {
    if (discount.IsNegative()) return kErrNegativeDiscount;
    // The right side is the amount due before this discount: with 10 given and -90 due, up to 100
    // may be given.
    return discount > m_discount - m_amountDue ? kErrDiscountTooLarge : kOk;
}

HRESULT CBillTxlItem::SetDiscount(const BalType& discount, CBFunctor0) {
    return Edit(ValidateDiscount(discount), [&] {
        PutDiscount(discount);
        m_discountWithoutMoney = {};
        // Starts from the payment before discounts cut it. At -100, a discount of 10 leaves -90;
        // lowering it to 4 gives -96, not -90.
        const BalType wanted = m_payment - m_lessForDiscount;
        m_payment = std::max(wanted, m_amountDue);
        m_lessForDiscount = m_payment - wanted;
    });
}

BalType CBillTxlItem::GetSuggestedDiscount() const {
    if (!m_owner || GetDiscountDate() < m_owner->GetDate()) return BalType_ZERO_DOLLAR;
    // What this payment has stored is in the total as well: 15 taken, 10 of them here, leaves 5 by
    // others.
    const BalType takenByOthers = DiscountTaken(GetMasterRecNum(), kLinkVendorDiscount) - m_storedDiscount;
    return DiscountLeft(GetBillAmount(), GetTerms(), takenByOthers);
}

HRESULT CBillTxlItem::ValidateDiscountAccount(const CAccnt& account) const {
    // No account is fine while there is no discount. One may be given later, so the payment's
    // Validate asks again.
    if (account.IsNotValid()) return IsZero(m_discount) ? kOk : kErrNoDiscountAccount;
    if (account.IsNew()) return kErrElementNotSaved;
    return CanTakeDiscount(account) ? kOk : kErrNotForDiscounts;
}

HRESULT CBillTxlItem::SetDiscountAccount(const CAccnt& account, CBFunctor0) {
    return Edit(ValidateDiscountAccount(account), [&] { m_discountAccount = account; });
}

HRESULT CBillTxlItem::SetDiscountClass(const CClass& value, CBFunctor0) {
    return Edit(ValidateElement(value), [&] { m_discountClass = value; });
}
