/*
 * Keeps each bill row's payment, discount and credits in step with its mark and its lock. The
 * setters validate a value and hand it to Put, which takes the lock for a nonzero amount and gives
 * it up once all three are zero. Mark and TakeUpDue work out proposals together with the form,
 * which keeps the links of the credits, while m_chosen remembers which amounts somebody has picked
 * himself. The list below passes on what happens to the bills elsewhere.
 */
#include "src/paybills/paybilltxlitem.h"

#include <algorithm>

#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/heldbills.h"
#include "src/paybills/paybills.h"
#include "src/paybills/tilvoutil.h"

HRESULT PayBillsTxlItem::Lock(LockReturnInfoType* info) {
    if (!m_form) return kErrFailure;
    const HRESULT result = OpenBillsTxlItem::Lock(info);
    if (FAILED(result)) m_form->OnLockError(result);
    return result;
}

// Once the row has its lock, the partner and approval checks are skipped. TellsOfLockedBill has
// already shown its own message, so the form hears only of the hold here.
HRESULT PayBillsTxlItem::TakeForPayment() {
    if (!GetTransLock() && IsBillView()) {
        if (CTilvoUtil::TellsOfLockedBill(GetMasterRecNum())) return kErrBillWithPartner;
        if (IsOnHold(*this)) {
            m_form->OnLockError(kErrBillWaits);
            return kErrBillWaits;
        }
    }
    return Lock(nullptr);
}

// Mark and lock follow the three amounts.
HRESULT PayBillsTxlItem::Put(BalType& amount, const BalType& value, HRESULT valid) {
    // Validation and locking both come before the assignment, so a refused value leaves the old
    // amount and mark in place. Zero needs no lock, as it only takes something away.
    if (FAILED(valid)) return valid;
    if (IsNonZero(value)) {
        if (HRESULT refused = TakeForPayment(); FAILED(refused)) return refused;
    }
    amount = IsZero(value) ? BalType() : value;
    m_isPaid = IsNonZero(m_payment) || IsNonZero(m_discount) || IsNonZero(m_creditsUsed);
    // With a payment of -68 and a discount of 2, clearing the discount keeps the lock; clearing
    // the payment as well releases it.
    if (!m_isPaid) Unlock();
    if (m_form) m_form->GetTransaction()->SetUserHasModified(true);
    return kOk;
}

// --- The mark ---

HRESULT PayBillsTxlItem::ValidatePaid(const bool&) const {
    return m_form && m_form->GetListsAreNew() ? kErrFailure : kOk;
}

HRESULT PayBillsTxlItem::SetPaid(bool isPaid, CBFunctor0) {
    if (!m_form) return kErrFailure;
    if (isPaid == m_isPaid) return kOk;
    return isPaid ? Mark() : Unmark();
}

HRESULT PayBillsTxlItem::Mark() {
    constexpr int32_t kNothingLeftToPay = 2158;
    m_chosen.Clear();
    // As long as this guard lives, the setters put down proposals, which TakeUpDue may work out
    // anew later.
    const Choices::Putting proposals(m_chosen, Choices::kProposals);
    // The full amount comes first: it takes the lock.
    if (HRESULT refused = Put(m_payment, GetAmountDue(), ValidatePayment(GetAmountDue())); FAILED(refused))
        return refused;
    // A failure here undoes the whole mark: first the credit links in the form, then the amounts
    // and the lock.
    if (HRESULT refused = m_form->AutoApplyDiscountCredits(*this); FAILED(refused)) {
        m_form->UnapplyCredits(GetRecNum());
        ClearPayment();
        return refused;
    }
    // The full amount gives way to the rest: -100 due with a discount of 2 and credits of 30
    // leaves -68 to pay. If they cover everything, the payment becomes zero and the bill stays
    // marked through them.
    const HRESULT result = SetPayment(GetLeftToPay());
    if (m_isPaid && IsZero(m_payment) && m_form->GetAdviseState())
        OneTimeMessage(nullptr, kNothingLeftToPay, nullptr, nullptr, nullptr);
    return result;
}

HRESULT PayBillsTxlItem::Unmark() {
    const bool hasMore = IsNonZero(m_discount) || IsNonZero(m_creditsUsed);
    // A user who declines gets kOk too, and the bill stays marked with its amounts.
    if (hasMore && !CPayBillsForm::AgreesToClearDiscountsAndCredits()) return kOk;
    m_form->UnapplyCredits(GetRecNum());
    ClearPayment();
    m_form->OnPayBillChanged();
    return kOk;
}

// Writes the amounts directly instead of through Put, so nothing is validated and the form is not
// told; Unmark does that itself.
void PayBillsTxlItem::ClearPayment() {
    m_payment = m_discount = m_creditsUsed = BalType();
    m_chosen.Clear();
    m_isPaid = false;
    Unlock();
}

void PayBillsTxlItem::TakeUpDue(const BalType& leftBefore) {
    if (!m_isPaid) return;
    const Choices::Putting proposals(m_chosen, Choices::kProposals);
    // Payments are negative, so "less" means paying more than was left: -120 against -100 is an
    // advance, and a chosen one is left alone below.
    const bool paysInAdvance = m_payment < leftBefore;
    const bool followsCredits = !m_chosen.Has("GetCreditsUsed") && !m_chosen.Has("GetPayment");
    if (followsCredits) {
        // Zeroing credits and discount one by one could leave the row without any amount, and Put
        // would then unlock the bill halfway.
        SetPayment(GetAmountDue());  // holds the lock meanwhile
        m_form->UnapplyCredits(GetRecNum());
        SetCreditsUsed(BalType_ZERO_DOLLAR);
    }
    if (!m_chosen.Has("GetDiscount")) {
        SetDiscount(BalType_ZERO_DOLLAR);
        // The discount comes before the credits, because ValidateCreditsUsed allows them only what
        // the discount leaves.
        m_form->AutoApplyDiscount(*this);
    }
    if (followsCredits) m_form->AutoApplyCredits(*this);
    if (!m_chosen.Has("GetPayment")) {
        SetPayment(GetLeftToPay());
    } else if (!paysInAdvance) {
        // A chosen payment shrinks but does not grow: -80 becomes -50 when only -50 is left, and
        // stays -80 when -150 is left.
        SetPayment(std::max(m_payment, GetLeftToPay()));
    }
}

// --- Its amounts ---

HRESULT PayBillsTxlItem::ValidatePayment(const BalType& payment) const {
    if (IsZero(payment)) return kOk;
    if (IsGTZero(GetAmountDue())) return kErrNothingDue;
    return IsGTZero(payment) ? kErrNegativePayment : kOk;
}
HRESULT PayBillsTxlItem::SetPayment(const BalType& payment, CBFunctor0) {
    const HRESULT result = Put(m_payment, Qnty2Bal(payment), ValidatePayment(payment));
    if (FAILED(result)) return result;
    m_chosen.HasPut("GetPayment");
    if (m_form) m_form->OnPayBillChanged();
    return result;
}
HRESULT PayBillsTxlItem::PayTheRest() {
    const Choices::Putting proposals(m_chosen, Choices::kProposals);
    // Forgetting the earlier choice lets TakeUpDue adjust the payment again when the bill changes.
    m_chosen.Remove("GetPayment");
    return SetPayment(GetLeftToPay());
}

HRESULT PayBillsTxlItem::ValidateDiscount(const BalType& discount) const {
    if (discount.IsNegative()) return kErrNegativeDiscount;
    return discount > BalAbs(GetAmountDue()) ? kErrDiscountTooLarge : kOk;
}
HRESULT PayBillsTxlItem::SetDiscount(const BalType& discount) {
    const HRESULT result = Put(m_discount, discount, ValidateDiscount(discount));
    if (SUCCEEDED(result)) m_chosen.HasPut("GetDiscount");
    return result;
}
void PayBillsTxlItem::ChooseSuggestedDiscount() {
    m_chosen.Remove("GetDiscount");
    m_chosen.Add("GetSuggestedDiscount");
}

HRESULT PayBillsTxlItem::ValidateCreditsUsed(const BalType& credits) const {
    if (credits.IsNegative()) return kErrNegativeDiscount;
    // With -100 due and a discount of 2, credits may reach 98.
    return credits + m_discount > BalAbs(GetAmountDue()) ? kErrDiscountTooLarge : kOk;
}
HRESULT PayBillsTxlItem::SetCreditsUsed(const BalType& credits) {
    const HRESULT result = Put(m_creditsUsed, credits, ValidateCreditsUsed(credits));
    if (SUCCEEDED(result)) m_chosen.HasPut("GetCreditsUsed");
    return result;
}

HRESULT PayBillsTxlItem::SetDiscountAccount(const CAccnt& account) {
    if (account.IsValid() && !CanTakeDiscount(account)) return kErrNotForDiscounts;
    // The account can be emptied only while there is no discount to post to it.
    if (account.IsNotValid() && IsNonZero(m_discount)) return kErrNoDiscountAccount;
    m_discountAccount = account;
    PurchasePrefs prefs;
    if (account.IsValid() && !(account == prefs.GetAPdiscountAccnt())) prefs.SetAPdiscountAccnt(account);
    return kOk;
}

bool PayBillsTxlItem::AcquireFeatureLock(int16_t feature, LockReturnInfoType* holder) {
    if (m_featureLock.AcquireLock(holder, GetKXWinInstance(), feature, GetMasterRecNum())) return true;
    KX_LOG(0, 6)("Unable to acquire Featurelock for Bill(%u) in Feature(%d)", GetMasterRecNum(), feature);
    return false;
}

// --- What others do to the bills ---

void PayBillsTxList::OnTxlItemAdd(PayBillsTxlItem&) {
    m_form.OnBillsTxListChanged();
}

void PayBillsTxList::OnTxlItemUpdate(PayBillsTxlItem& bill, TxUpdateTag* update) {
    const CName vendor = bill.GetVendor();
    // Must be read before UpdateItem, for TakeUpDue compares the payment with what was left under
    // the old amount.
    const BalType leftBefore = bill.GetLeftToPay();
    bill.UpdateItem(update);
    bill.TakeUpDue(leftBefore);
    // A positive rest means that the chosen deductions exceed the corrected bill: -50 due with a
    // discount of 60 leaves 10.
    if (IsGTZero(bill.GetLeftToPay()) || !(bill.GetVendor() == vendor)) m_form.Uncheck(bill);
    m_form.OnBillsTxListChanged();
}

void PayBillsTxList::OnTxlItemDelete(uint32_t line) {
    m_form.UnapplyCredits(line);
    m_form.OnBillsTxListChanged();
}
