#pragma once
// Giving a customer his credit back. A refund debits receivables and is linked to the credit memo or payment
// whose credit it uses up; line 0 is the account that the money leaves. By check it is an ordinary CCheck.

#include "host/documents/postingmodel/kinds.h"

constexpr HRESULT kErrNothingToRefund = HRESULT(0x80041F5C), kErrNoRefundAccount = HRESULT(0x80041F5D),
                  kErrNoRefundAmount = HRESULT(0x80041F5F);

// Where the company knows no rate for its day, what follows from a transaction goes at that one's.
void TakeRateIfUnknown(CTransaction& following, const CTransaction& from);

// Makes a new transaction the refund of all that is left of a stored credit memo or payment.
HRESULT FillRefund(CTransaction& refund, const CTransaction& refunded);

class CARCreditCardRefund : public KindOf<CARCreditCardRefund, CTransaction, TVIEW_AR_CCREFUND> {
  public:
    explicit CARCreditCardRefund(TEditTag* edit) : KindOf(edit) {}
    // Of a credit memo or a received payment, whose card it has.
    static HRESULT CreateFrom(const CTransaction& refunded, TXNConfirm* confirm, CARCreditCardRefund** out);

    CHECKED_PROPERTY(CAccnt, GetARAccount, SetARAccount, ValidateARAccount, AdviseARAccount,
                     UnadviseARAccount, ARAccountBinder);
    HRESULT ValidateAccount(const CAccnt& account) const override;
    HRESULT ValidateName(const CName& name) const override;
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;  // kept negative

    enum RefundKind : int32_t { kSameCard = 1, kCardRead = 2, kOtherCard = 3 };
    void SetRefundKind(RefundKind kind);

  protected:
    void SetDefaults() override;
    void Stored(const char* getter) override;
    HRESULT Validate() const override;

  private:
    TargType& CustomerLine() const;
};

// A credit memo that went back to a card has a refund of its own, written inside its save and deleted with
// its void. For every other transaction there is nothing to delete.
bool RecordCardRefundOf(const CTransaction& memo);
bool DeleteCardRefundOf(const CTransaction& transaction);
