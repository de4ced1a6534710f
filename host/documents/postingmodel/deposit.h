#pragma once
// Money taken to the bank. Line 0 debits the account that it goes to. Each row credits its own account: a
// payment that waited on Undeposited Funds, taken whole, or any other amount. Behind the rows stand the cash
// back, whose place card fees can take, and what payments in a foreign currency have gained or lost since
// they were received.

#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/target.h"

struct TCritType;

// The header
constexpr HRESULT kErrDepositAccount = HRESULT(0x80043320), kErrDepositAccountCurrency = HRESULT(0x80043502),
                  kErrDepositNegative = HRESULT(0x8004178E), kErrDepositEmpty = HRESULT(0x80041795);
constexpr HRESULT kErrCashBackNegative = HRESULT(0x8004178C), kErrCashBackAccount = HRESULT(0x80041791),
                  kErrCashBackCurrency = HRESULT(0x80043505), kErrNoCashBackAccount = HRESULT(0x80041796);
// A row
constexpr HRESULT kErrTypedUndeposited = HRESULT(0x80041780), kErrPaymentAccount = HRESULT(0x80041781),
                  kErrPaymentAmount = HRESULT(0x80041782), kErrPaymentName = HRESULT(0x80041794),
                  kErrPaymentTaken = HRESULT(0x80041797), kErrDepositBounced = HRESULT(0x80041F73);
constexpr HRESULT kErrDepositLineCurrency = HRESULT(0x8004350B),
                  kErrDepositNameCurrency = HRESULT(0x8004350C), kErrDepositHomeDebt = HRESULT(0x8004350D);

bool IsCreditCard(const CPayMeth& method);

class CDepositTarget : public CTarget {
  public:
    using CTarget::CTarget;

    // From now on it deposits that line of a payment, whose lock it keeps. False: that is not waiting.
    bool Initialize(uint32_t paymentLine, TransLock* lock);
    bool IsPaymentLine() const;
    uint32_t GetMasterToLink() const;
    bool IsEmpty() const;  // of anything that a user enters in a row

    PROPERTY(char[21], GetDocument, SetDocument, AdviseDocument, UnadviseDocument, DocumentBinder);
    PROPERTY(CPayMeth, GetPaymentMethod, SetPaymentMethod, AdvisePaymentMethod, UnadvisePaymentMethod,
             PaymentMethodBinder);

    HRESULT ValidateAccnt(const CAccnt& account) const override;
    HRESULT ValidateAmount(const BalType& amount) const override;
    HRESULT ValidateName(const CName& name) const override;

  protected:
    void Stored(const char* getter) override;

  private:
    void Propose(const TargType& payment);
};

class CDeposit : public KindOf<CDeposit, CTransaction, TVIEW_DEPOSIT> {
  public:
    explicit CDeposit(TEditTag* edit) : KindOf(edit) {}

    // --- Rows ---
    int32_t GetRowCount() const override;
    CDepositTarget* GetLine(int32_t row) const;  // null past the end
    CTarget* GetTargetAt(int32_t row) const override { return GetLine(row); }
    HRESULT AddTarget(CTarget** out) override;
    HRESULT InsertTargetAt(int32_t row, RowsFunctor except = RowsFunctor()) override;
    HRESULT DeleteTargetsAt(int32_t row, int32_t count, RowsFunctor except = RowsFunctor()) override;
    // Of a payment, with what this deposit has taken of it: a transfer may have taken a part to the bank.
    BalType LeftToDeposit(const TargType& payment, int32_t foreign) const;
    HRESULT InsertPayment(int32_t row, uint32_t paymentLine, TransLock* lock);
    void DropBlankLines() override;
    bool HasContent() const;  // which fixes its currency
    // What happens to other transactions may alter its rows: it is new, or being edited.
    bool LinesChangeable() const { return SUCCEEDED(MayChange()); }
    // The payments that wait, and those that are on it already. The caller owns them.
    TCritType* GetPaymentsToDepositTCrit(int16_t sortKind) const;

    // --- Totals, all positive as a rule; the amount is the subtotal less the cash back ---
    SHOWN_PROPERTY(BalType, GetSubtotal, AdviseSubtotal, UnadviseSubtotal, SubtotalBinder);
    void Retotal();
    struct CashAndChecks {
        BalType cash = BalType_ZERO_DOLLAR, checks = BalType_ZERO_DOLLAR;
        int32_t checkCount = 0;
    };
    CashAndChecks ComputeCashAndCheckTotal() const;

    // --- Cash back, or card fees in its place ---
    CHECKED_PROPERTY(CAccnt, GetCashBackAccount, SetCashBackAccount, ValidateCashBackAccount,
                     AdviseCashBackAccount, UnadviseCashBackAccount, CashBackAccountBinder);
    PROPERTY(Util::TString, GetCashBackMemo, SetCashBackMemo, AdviseCashBackMemo, UnadviseCashBackMemo,
             CashBackMemoBinder);
    CHECKED_PROPERTY(BalType, GetCashBackAmount, SetCashBackAmount, ValidateCashBackAmount,
                     AdviseCashBackAmount, UnadviseCashBackAmount, CashBackAmountBinder);
    // What the bank says it has received. It is not stored: of a recorded one it follows from the fees.
    CHECKED_PROPERTY(BalType, GetBankDepositAmount, SetBankDepositAmount, ValidateBankDepositAmount,
                     AdviseBankDepositAmount, UnadviseBankDepositAmount, BankDepositAmountBinder);
    HRESULT SetCalculatedFees(const BalType& fees);  // negative when the bank gave more
    HRESULT ClearCashBack();

    // --- How it was paid; false without any row ---
    bool AllPaymentMethodsCreditCard() const;
    bool SomePaymentMethodCreditCard() const;
    bool IsAllBankCardDeposit() const;
    bool VerifyPaymentMethod() const;  // a slip takes only cash and checks

    HRESULT ValidateAccount(const CAccnt& account) const override;
    void ResetOriginalAccount();
    // That of the payments to come. A chosen account stays if it takes it, else the usual one does.
    void TakeUpCurrency(const CCurrency& currency, const CAccnt& usual);

  protected:
    bool AlwaysFollowsLines() const override { return true; }
    CTarget* NewTarget(TargType* line, LineGroup) override { return new CDepositTarget(this, line); }
    void SetDefaults() override;
    void Begun() override;
    void Stored(const char* getter) override;
    void CompleteEntries() override;
    HRESULT Validate() const override;
    bool StoreWithSave() override;
    void RecomputeHomeAmounts() override;
    void CompleteAmounts() override;

  private:
    friend class CDepositTarget;
    using MethodTest = bool (*)(const CPayMeth& method);

    const TargType& GetCashBackTarget() const;  // blank while there is none
    TargType& WritableCashBack();
    void RemoveLine(int32_t index);
    void LinesCameOrWent();
    void FollowAccountCurrency();
    bool Takes(const CAccnt& account) const;  // by its currency
    bool AreAllPaidBy(MethodTest is) const;
    HRESULT ValidateLine(const CDepositTarget& line) const;
    HRESULT ValidatePayments() const;
    HRESULT ValidateBounced() const;

    BalType m_bankAmount = refBalEmptyDollar();
};
