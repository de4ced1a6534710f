#pragma once
// The bills of the Pay Bills window. A row keeps what the user has decided about its bill: it is marked, and
// holds the bill's lock, as long as it has a payment, a discount or credits. The payment is negative like the
// bill, and may be more than is due; discount and credits are positive.

#include "host/books/commonkit/locks.h"
#include "host/documents/postingmodel/billtxlitem.h"
#include "host/ground/base/choices.h"
#include "src/paybills/openbillstxlist.h"

class CPayBillsForm;

constexpr HRESULT kErrBillWithPartner = HRESULT(0x80040802);  // and the user knows
constexpr HRESULT kErrBillWaits = HRESULT(0x80040803);        // for an approval

class PayBillsTxlItem : public OpenBillsTxlItem {
  public:
    explicit PayBillsTxlItem(CPayBillsForm* form = nullptr) : m_form(form) {}  // without one: the blank row

    HRESULT Lock(LockReturnInfoType* info) override;  // the form hears of a refusal

    bool GetPaid() const { return m_isPaid; }
    HRESULT ValidatePaid(const bool&) const;  // of the user's click
    // In full, with discount and credits where the company wants them by itself; or not at all.
    HRESULT SetPaid(bool isPaid, CBFunctor0 except = CBFunctor0());
    const BalType& GetPayment() const { return m_payment; }
    HRESULT ValidatePayment(const BalType& payment) const;
    HRESULT SetPayment(const BalType& payment, CBFunctor0 except = CBFunctor0());
    BalType GetLeftToPay() const { return GetAmountDue() + m_discount + m_creditsUsed; }  // negative
    HRESULT PayTheRest();  // that its discount and credits leave, also when the bill is corrected
    void ClearPayment();   // the links of its credits are the form's to drop
    // The bill or the day of payment is another one now. What was proposed follows; what somebody has chosen
    // stays as far as it still fits.
    void TakeUpDue(const BalType& leftBefore);

    const BalType& GetDiscount() const { return m_discount; }
    HRESULT ValidateDiscount(const BalType& discount) const;
    HRESULT SetDiscount(const BalType& discount);
    void ChooseSuggestedDiscount();  // which it has: on another day it is another one
    bool HasChosenSuggestedDiscount() const { return m_chosen.Has("GetSuggestedDiscount"); }
    const BalType& GetCreditsUsed() const { return m_creditsUsed; }
    HRESULT ValidateCreditsUsed(const BalType& credits) const;
    HRESULT SetCreditsUsed(const BalType& credits);
    const CAccnt& GetDiscountAccount() const { return m_discountAccount; }
    HRESULT SetDiscountAccount(const CAccnt& account);  // which is the next one's to begin with
    const CClass& GetDiscountClass() const { return m_discountClass; }
    void SetDiscountClass(const CClass& value) { m_discountClass = value; }

    // While the bill-pay partner gets the bill.
    bool AcquireFeatureLock(int16_t feature, LockReturnInfoType* holder);
    void ReleaseFeatureLock() { m_featureLock.Unlock(); }

  private:
    HRESULT Put(BalType& amount, const BalType& value, HRESULT valid);
    HRESULT TakeForPayment();
    HRESULT Mark();
    HRESULT Unmark();

    CPayBillsForm* m_form;
    Choices m_chosen;
    bool m_isPaid = false;
    BalType m_payment, m_discount, m_creditsUsed;
    CAccnt m_discountAccount;
    CClass m_discountClass;
    CFeatureLock m_featureLock;
};

class PayBillsTxList : public OpenBillsTxList<PayBillsTxlItem> {
  public:
    explicit PayBillsTxList(CPayBillsForm& form) : m_form(form) {}

  private:
    PayBillsTxlItem* OnTxlItemAlloc() override { return new PayBillsTxlItem(&m_form); }
    void OnTxlItemAdd(PayBillsTxlItem&) override;
    void OnTxlItemUpdate(PayBillsTxlItem& bill, TxUpdateTag* update) override;
    void OnTxlItemDelete(uint32_t line) override;

    CPayBillsForm& m_form;
};
