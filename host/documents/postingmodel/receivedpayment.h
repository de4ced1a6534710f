#pragma once
// What a customer has paid, and how it is spread over what he owes (invoicetxlist.h).
//
// Line 0 is the account that the money goes to, line 1 the customer's receivables: `Account` is that one's.
// The save adds a receivables line for each job whose charges are paid and two lines for each discount, and
// stores their links with them. What is not applied stays open on line 1, as his credit. A prepayment has the
// prepayments account there, and names its sales order.

#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/invoicetxlist.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/rowsbeside.h"

constexpr HRESULT kErrAmountNegative = HRESULT(0x80041003), kErrOverApplied = HRESULT(0x80041616);
constexpr HRESULT kErrEmptyPayment = HRESULT(0x80041F55), kErrNoDepositAccount = HRESULT(0x80041F56),
                  kErrNotForMoney = HRESULT(0x80041F57), kErrNotReceivables = HRESULT(0x80041F58),
                  kErrNotCustomer = HRESULT(0x80041F59), kErrNoDiscountAccount = HRESULT(0x80041F5A),
                  kErrPrepaymentUsed = HRESULT(0x80041F5B), kErrNoOrder = HRESULT(0x80041F5E);

// An account that payments go to and refunds come from.
HRESULT ValidateMoneyAccount(const CAccnt& account);

class CReceivedPayment : public KindOf<CReceivedPayment, CTransaction, TVIEW_APPPAY>,
                         public RowsBeside,
                         private ChargePayer {
  public:
    explicit CReceivedPayment(TEditTag* edit) : KindOf(edit) {}

    // --- Header ---
    CHECKED_PROPERTY(CAccnt, GetDepositAccount, SetDepositAccount, ValidateDepositAccount,
                     AdviseDepositAccount, UnadviseDepositAccount, DepositAccountBinder);
    const CAccnt& GetAccount() const override;
    HRESULT SetAccount(const CAccnt& account, CBFunctor0 except = CBFunctor0()) override;
    HRESULT ValidateAccount(const CAccnt& account) const override;
    FOBinderVoidStar* ARAccountBinder() { return AccountBinder(); }
    CAccnt GetReceivables() const;  // also of a prepayment
    HRESULT ValidateName(const CName& name) const override;
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;
    HRESULT ValidatePaymentAmount(const BalType& amount) const;
    uint32_t GetCreditLine() const;  // on which what is left over stands

    bool IsDeposited() const;
    bool GetBounced() const;
    HRESULT SetBounced(bool bounced);

    // --- The rows ---
    CInvoiceTxList* GetInvoiceList() const { return &m_rows; }
    ARCreditsList* GetCreditsList() const { return &m_rows.GetCreditsList(); }
    void RefreshLists() { m_rows.Refresh(); }
    void DropWhatIsApplied() { FillRows(); }  // of what was entered, discounts and credits too
    // A stored one pays again what it has let go of, when that was put right.
    void PayAgain() { FillRows(true); }
    // For the save of another transaction. Whoever saves that was asked. False: somebody is changing it.
    static bool ChangeStored(uint32_t recNum, const std::function<HRESULT(CReceivedPayment&)>& change);
    HRESULT ApplyAmount();                                    // anew, in the order of the rows
    HRESULT ApplyAllToggle();                                 // clears what is applied; else applies
    void SetInvoice(uint32_t recNum) { m_invoice = recNum; }  // from which it was begun: it comes first

    SHOWN_PROPERTY(BalType, GetAppliedPayment, AdviseAppliedPayment, UnadviseAppliedPayment,
                   AppliedPaymentBinder);
    // Negative: more is applied than was paid.
    SHOWN_PROPERTY(BalType, GetUnappliedPayment, AdviseUnappliedPayment, UnadviseUnappliedPayment,
                   UnappliedPaymentBinder);
    SHOWN_PROPERTY(BalType, GetUnusedCredits, AdviseUnusedCredits, UnadviseUnusedCredits,
                   UnusedCreditsBinder);
    SHOWN_PROPERTY(BalType, GetOutstandingBalance, AdviseOutstandingBalance, UnadviseOutstandingBalance,
                   OutstandingBalanceBinder);
    SHOWN_PROPERTY(BalType, GetTotalOriginalAmounts, AdviseTotalOriginalAmounts, UnadviseTotalOriginalAmounts,
                   TotalOriginalAmountsBinder);
    SHOWN_PROPERTY(BalType, GetTotalDiscount, AdviseTotalDiscount, UnadviseTotalDiscount,
                   TotalDiscountBinder);
    SHOWN_PROPERTY(BalType, GetTotalCreditsUsed, AdviseTotalCreditsUsed, UnadviseTotalCreditsUsed,
                   TotalCreditsUsedBinder);
    // Once after any of these has changed.
    void AdviseTotals(CBFunctor0 changed) { Subscribe("GetTotals", changed); }
    void UnadviseTotals(CBFunctor0 changed) { Unsubscribe("GetTotals", changed); }

    // Others have stored something about it, as a write-off follows its invoice. What was entered here stays.
    void TakeUp(const TransTag& stored);

    // --- Prepayments: the rows are the customer's open sales orders then ---
    PROPERTY(bool, GetIsNonInvPayment, SetIsNonInvPayment, AdviseIsNonInvPayment, UnadviseIsNonInvPayment,
             IsNonInvPaymentBinder);
    bool HasLostOrder() const;         // that was voided or deleted: it may stay without one
    bool IsPrepaymentLocked() const;   // an invoice has used some of it
    BalType GetCutBackAmount() const;  // what its order can take
    static HRESULT DeletePRPAYGJEs(const std::vector<uint32_t>& entries);  // that have used it

  protected:
    void SetDefaults() override;
    bool NumbersByKind() const override { return true; }  // wherever its money goes
    bool HasNumberOfPayee() const override { return true; }
    uint32_t FindHolderOf(const char* number) const override;
    void Stored(const char* getter) override;
    HRESULT Validate() const override;
    HRESULT AskBeforeSave() override;
    void CompleteLines() override;
    bool StoreWithSave() override;
    void Begun() override;
    void Voided() override { FillRows(); }
    MoneyLeft GetMoneyLeft() const override;

  private:
    HRESULT MayChangeRows() const override;
    BalType GetAmountToApply() const override { return GetAmount(); }
    DateType32 GetDayOfDiscounts() const override { return GetDate(); }
    bool AmountFollowsRows() const override { return GetIsAutoCalculateAmount(); }
    bool SpreadsByItself() const override;
    uint32_t GetFirstCharge() const override { return m_invoice; }
    void SetAmountOfRows(const BalType& amount) override {
        SetAmount(IsGTZero(amount) ? amount : refBalEmptyDollar());
    }
    void RowsHaveChanged(bool byUser) override;

    TargType& CustomerLine() const;
    bool HasNewCustomer() const;
    void TakeUpCustomer();
    void FillRows(bool paysAgain = false);
    void TellTotals();
    HRESULT ValidateRows() const;
    HRESULT ValidateAgainstStored() const;

    // --- The lines of the save (receivedpaymentlines.cpp) ---
    struct Settling {  // which line pays which charge
        const TargType* line;
        AppliedAmount link;
    };
    TargType& PlaceLine(int32_t index, const CAccnt& account, const CName& name, bool isDiscount);
    int32_t PutPaymentLines();
    int32_t PutDiscountLines(int32_t index);
    void LinkToOrder();
    std::vector<AppliedAmount> CreditsOfOthers() const;

    mutable CInvoiceTxList m_rows{*this};
    std::vector<Settling> m_settlings;
    uint32_t m_invoice = 0;
};
