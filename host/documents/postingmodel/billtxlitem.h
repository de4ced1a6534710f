#pragma once
// One bill of a bill payment: what the payment pays of it, and which discount and credits it takes. The
// payment is negative like the bill; discount and credits are positive. Whoever changes one of them locks the
// bill, and the payment's amount follows. A row that belongs to no payment is empty and takes nothing.

#include "host/books/catalogmodel/classrecord.h"
#include "host/documents/postingmodel/openbills.h"
#include "host/ground/base/choices.h"
#include "host/ground/base/functors.h"

class CBillPmtCheck;

enum ALLOWOVERPAY : int32_t { ALLOWOVERPAY_NO = 0, ALLOWOVERPAY_YES = 1 };

constexpr HRESULT kErrNegativePayment = HRESULT(0x800421B4), kErrPaymentTooLarge = HRESULT(0x800421B5),
                  kErrNegativeDiscount = HRESULT(0x800421B6), kErrDiscountTooLarge = HRESULT(0x800421B7),
                  kErrNoDiscountAccount = HRESULT(0x800421B8), kErrNotForDiscounts = HRESULT(0x800421BB),
                  kErrNothingDue = HRESULT(0x800421C6);

class CBillTxlItem : public OpenBillsTxlItem {
  public:
    explicit CBillTxlItem(CBillPmtCheck* payment = nullptr) : m_owner(payment) {}

    CBillPmtCheck* GetTransaction() const { return m_owner; }
    HRESULT Lock(LockReturnInfoType* info) override;  // the payment's subscribers hear of a refusal

    // GetAmountDue is what is open without this payment, less the row's discount and credits.
    bool GetPaid() const { return m_isPaid; }
    HRESULT SetPaid(bool isPaid, CBFunctor0 except = CBFunctor0());  // in full; or no payment and no discount
    const BalType& GetPayment() const { return m_payment; }
    HRESULT ValidatePayment(const BalType& payment) const;
    HRESULT SetPayment(const BalType& payment, CBFunctor0 except = CBFunctor0());
    // What is paid above the amount due becomes the vendor's credit.
    HRESULT SetPayBillPayment(const BalType& payment, ALLOWOVERPAY overpay, CBFunctor0 except = CBFunctor0());
    HRESULT SetCreditsAmt(const BalType& credits);  // which, the payment is told by SetAppliedCredits

    // A payment that the discount leaves no room for gives way.
    const BalType& GetDiscount() const { return m_discount; }
    HRESULT ValidateDiscount(const BalType& discount) const;
    HRESULT SetDiscount(const BalType& discount, CBFunctor0 except = CBFunctor0());
    BalType GetSuggestedDiscount() const;
    const CAccnt& GetDiscountAccount() const { return m_discountAccount; }
    HRESULT ValidateDiscountAccount(const CAccnt& account) const;
    HRESULT SetDiscountAccount(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    const CClass& GetDiscountClass() const { return m_discountClass; }
    HRESULT SetDiscountClass(const CClass& value, CBFunctor0 except = CBFunctor0());

  private:
    friend class CBillPmtCheck;
    template <class Change>
    HRESULT Edit(HRESULT valid, Change change);
    bool IsSettledHere() const;
    void PutDiscount(const BalType& discount);
    void FitDiscount(const BalType& payment);                                  // that it is to get
    BalType GetWhole() const { return m_amountDue + m_discountWithoutMoney; }  // with the discount it had
    void Clear();                                                              // payment and discount
    void TakeUpDue(const CBillTxlItem& stored);  // others have paid meanwhile; what was typed stays
    BalType GetWantedLink() const;

    CBillPmtCheck* m_owner;
    bool m_isPaid = false, m_isChanged = false;
    bool m_isPaidMeanwhile = false;  // less is due than when the payment was typed
    BalType m_payment = refBalEmptyDollar(), m_discount, m_credits;
    BalType m_storedDiscount;                    // that this payment has taken already
    BalType m_discountWithoutMoney;              // gone with the last of its payment, until that is back
    BalType m_lessForDiscount, m_lessForAmount;  // of the payment, which has it back when these allow it
    Choices m_chosen;                            // what somebody pays of it: all, or an amount
    CAccnt m_discountAccount;
    CClass m_discountClass;
};
