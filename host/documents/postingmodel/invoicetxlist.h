#pragma once
// The open charges of a customer, as a payment or a credit memo is spread over them: a row for each, with
// what is to pay it, its discount, and the other credits that it gets. Nothing is stored here. A row is
// locked against other users for as long as it is given something, and the list follows what they store.
//
// A row knows whether somebody has chosen its payment: with a tick, a tick taken off, an amount, or by
// recording it. What was only proposed makes way for that.

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/advisorsite.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/ground/base/choices.h"
#include "host/ground/base/lockinfo.h"

constexpr HRESULT kErrPaymentNegative = HRESULT(0x80041600);  // or more is applied than there is
constexpr HRESULT kErrNothingToApply = HRESULT(0x80041601), kErrMoreThanDue = HRESULT(0x80041602);
constexpr HRESULT kErrReductionNegative = HRESULT(0x80041603), kErrReductionTooLarge = HRESULT(0x80041604);
constexpr HRESULT kErrTakesNoDiscount = HRESULT(0x8004160A), kErrNothingDue = HRESULT(0x8004161C);
constexpr HRESULT kErrCreditNegative = HRESULT(0x80041619), kErrCreditTooSmall = HRESULT(0x8004161A),
                  kErrCreditTooLarge = HRESULT(0x8004161B), kErrNoSuchCredit = HRESULT(0x8004052C);
// Of locks; these are told to AdviseLockError as well.
constexpr HRESULT kErrCreditDeleted = HRESULT(0x8004160E), kErrCreditChanged = HRESULT(0x8004160F),
                  kErrCreditInUse = HRESULT(0x80041610);
constexpr HRESULT kErrChargeDeleted = HRESULT(0x80041612), kErrChargeChanged = HRESULT(0x80041613),
                  kErrChargeInUse = HRESULT(0x80041614), kErrChargeNotLocked = HRESULT(0x80041615),
                  kErrOrderInUse = HRESULT(0x80041621), kErrEstimateInUse = HRESULT(0x80041622);

class CInvoiceTxList;

// The transaction that is spread.
class ChargePayer {
  public:
    virtual HRESULT MayChangeRows() const = 0;
    virtual BalType GetAmountToApply() const = 0;  // all of it, positive
    virtual DateType32 GetDayOfDiscounts() const { return {}; }
    virtual bool AmountFollowsRows() const { return false; }
    virtual bool SpreadsByItself() const { return false; }  // what the chosen rows leave goes to the others
    virtual void SetAmountOfRows(const BalType&) {}
    virtual uint32_t GetOwnCharge() const { return 0; }    // the transaction that it was made for
    virtual uint32_t GetFirstCharge() const { return 0; }  // before older ones: it was begun from there
    virtual void RowsHaveChanged(bool byUser) = 0;         // the totals are new

  protected:
    ~ChargePayer() = default;
};

class CInvoiceTxItem {
  public:
    explicit CInvoiceTxItem(CInvoiceTxList* list = nullptr) : m_list(list) {}  // without one: the blank row
    CInvoiceTxItem(const CInvoiceTxItem&) = delete;
    CInvoiceTxItem& operator=(const CInvoiceTxItem&) = delete;
    ~CInvoiceTxItem() { UnlockRow(); }

    uint32_t lineRecNum = 0, recNum = 0;  // its receivables line, and that one's transaction
    TViewType txnType = TVIEW_ANY;
    uint8_t applied = 0;
    DateType32 date, dueDate, discountDate;
    CName job;
    char docNum[21] = "";
    BalType originalAmount = refBalEmptyDollar();
    BalType amountDue = refBalEmptyDollar();  // after the discount, before payment and credits
    BalType payment = refBalEmptyDollar(), discount = refBalEmptyDollar(),
            creditsApplied = refBalEmptyDollar();
    CTerm terms;
    CAccnt discountAccount;
    CClass discountClass;
    float exchangeRate = 1.0f;
    Util::TString memo;
    TransLock* lock = nullptr;

    bool IsOrder() const { return txnType == TVIEW_SALESORDER || txnType == TVIEW_ESTIMATE; }
    bool IsOfAnother() const;  // the job went to another customer after it was paid for
    bool TakesDiscount() const { return txnType == TVIEW_INVOICE || txnType == TVIEW_STMTCHG; }
    BalType GetDueBeforeDiscount() const { return amountDue + discount; }
    BalType GetLeftToPay() const { return amountDue - creditsApplied; }
    BalType GetDiscountTaken() const;    // by stored payments
    DateType32 GetDiscountDate() const;  // the day on which it is given here, else the last one for it
    const Util::TString& GetDescription() const { return memo; }

    bool IsTouched() const { return m_isTouched; }  // it differs from what is stored, or did
    // It was the program's: another amount is spread anew.
    void ForgetChoice() { m_chosen.Remove("GetPayment"), m_chosen.Remove("IsSelected"); }

    // --- For cells. Each tells the list's subscribers; one that fails changes nothing. ---
    HRESULT SetSelected(const uint8_t& selected, CBFunctor0 except = CBFunctor0());
    HRESULT ValidateSelected(const uint8_t& selected) const;
    const BalType& GetPayment() const { return payment; }
    HRESULT SetPayment(const BalType& amount, CBFunctor0 except = CBFunctor0());
    HRESULT ValidatePayment(const BalType& amount) const;
    // It may lower the payment.
    HRESULT SetLineDiscount(const BalType& amount, CBFunctor0 except = CBFunctor0());
    HRESULT ValidateLineDiscount(const BalType& amount) const;
    BalType GetSuggestedDiscount(const DateType32& paidOn) const;
    void ChooseSuggestedDiscount() { m_chosen.Add("GetSuggestedDiscount"); }  // another day, another one

    // --- Other credits: the list's links say which, and the row follows them ---
    // So much more of the credit on that line. 1: another user has changed one of the charges meanwhile.
    HRESULT ApplyCredit(uint32_t creditLine, const BalType& amount);
    HRESULT ValidateCreditAmount(const ARCreditItem& credit, const BalType& amount) const;
    HRESULT TakeUpCredits();  // after the links were changed elsewhere; may lower the payment
    HRESULT ValidateCreditsApplied(const BalType& amount) const;
    BalType GetDueWithoutCredits() const;  // were none of the links of the credits list there

    HRESULT LockRow();

  private:
    friend class CInvoiceTxList;
    HRESULT MayChange() const;
    template <class Change>
    HRESULT Edit(Change change);
    HRESULT Pay(const BalType& amount);
    HRESULT TakeDiscount(const BalType& amount, bool isSuggested);
    void FitInto(BalType& left);
    void FitDiscount(const BalType& left);
    BalType GetFree() const;  // of the payer's money: what nobody has chosen for another row
    void UnlockRow();
    void Compute();
    void Changed();
    void RegainPayment();
    bool IsChosen() const { return m_chosen.Has("GetPayment") || m_chosen.Has("IsSelected"); }
    BalType CreditsOfLinks() const;
    bool HasChangedElsewhere() const;

    CInvoiceTxList* m_list;
    BalType m_open;                       // as stored
    BalType m_settledHere, m_ownCredits;  // stored too: by the payer's own lines, by credits that it applied
    BalType m_gaveWay;  // of the payment, to discount and credits, or as there was less money
    BalType m_added;    // to the payment, as a recorded one was raised
    BalType m_discountWithoutMoney;
    Choices m_chosen;  // a tick means all of it, whatever that comes to; a typed amount stays
    int32_t m_writeCount = 0;
    bool m_isTouched = false, m_isFixed = false;
    mutable std::optional<BalType> m_discountTaken;
};

class CInvoiceTxList : private CNotify<CNotifyDataTransChanged> {
  public:
    explicit CInvoiceTxList(ChargePayer& payer) : m_payer(payer) {}
    ~CInvoiceTxList() { Clear(); }

    struct Source {
        CName customer;
        CAccnt account;  // receivables; that of sales orders for a prepayment
        bool withJobs = false;
        uint32_t payer = 0;         // stored transaction
        bool showsItsLinks = true;  // what it pays already is in the rows; else they have what is open now
        bool paysAgain = false;     // also what it has let go of, as far as both are still there
    };
    void Fill(const Source& source);  // drops what was entered
    void Refresh();                   // takes up what others have stored, and keeps what was entered
    void Clear();
    // Between them the rows stay as they are whatever others store, and nobody is told of the totals, nor
    // twice of the same lock error.
    void BeginChange() { ++m_holds; }
    void EndChange();

    int32_t GetRowCount() const { return int32_t(m_rows.size()); }
    CInvoiceTxItem* GetRow(int32_t index) const;                   // null: there is none
    std::shared_ptr<CInvoiceTxItem> HoldRow(int32_t index) const;  // lives on when it leaves the list
    int32_t IndexOfRow(const CInvoiceTxItem* row) const;           // -1: it is not in the list
    CInvoiceTxItem* FindRow(uint32_t transaction) const;
    const std::vector<std::shared_ptr<CInvoiceTxItem>>& Rows() const { return m_rows; }
    ARCreditsList& GetCreditsList() { return m_credits; }
    const ARCreditsList& GetCreditsList() const { return m_credits; }

    using Order = std::function<bool(const CInvoiceTxItem&, const CInvoiceTxItem&)>;
    void SetSortBy(Order isBefore, bool resortNow);  // empty: by date

    struct Totals {
        BalType original, due, discount, credits, payment;  // due before discounts
        BalType dueOfSelected, reductionsOfSelected;        // their discounts and credits
    };
    const Totals& GetTotals() const;
    BalType GetUnapplied() const { return m_payer.GetAmountToApply() - GetTotals().payment; }

    // Anew, whatever was chosen. It goes to the payer's own charge, to one of exactly what is left, then on
    // in the order of the rows; all are paid if the amount follows. Rows whose locks are refused are passed
    // over.
    void AutoApply();
    void ChooseAsTheyAre();
    void ClearPayments();  // and none comes back by itself
    // There is another amount. Chosen rows come first, and give way only where that is less than they are to
    // get.
    void FollowAmount();
    // The same for a payment that was recorded with that amount. It isn't spread anew; only where its ticked
    // rows had all of it, they get more of a larger one.
    void FollowCorrection(const BalType& recorded);
    void FollowDate(const DateType32& paidOn);  // suggested discounts that somebody has chosen
    bool CheckForChanges();  // true: somebody has changed a charge, which is told as a lock error

    // For a payer whose rows don't show its links: their payments are added to those of its credit line.
    bool StorePaymentsOf(uint32_t creditLine, LinkTypeType type);

    void AdviseLockError(CBFunctor1<int32_t> told) { m_lockErrors.Advise(told); }
    void UnadviseLockError(CBFunctor1<int32_t> told) { m_lockErrors.Unadvise(told); }
    HRESULT ReportLockError(HRESULT code);
    void AdviseInvoiceTxItemChanged(CBFunctor1<int32_t> row) { m_rowChanged.Advise(row); }  // its index
    void UnadviseInvoiceTxItemChanged(CBFunctor1<int32_t> row) { m_rowChanged.Unadvise(row); }
    // Some of the rows have had money of the stored payer, or would get it again.
    bool ArePaidAlready() const { return m_arePaidAlready; }
    // Any row may have come, gone or changed.
    void AdviseRefilled(CBFunctor0 changed) { m_refilled.Advise(changed); }
    void UnadviseRefilled(CBFunctor0 changed) { m_refilled.Unadvise(changed); }

  private:
    friend class CInvoiceTxItem;
    struct Stored;
    void Notify(const CNotifyDataTransChanged* data) override;
    bool Concerns(const CNotifyDataTransChanged& data) const;
    void RefreshSoon();
    void Read();
    std::map<uint32_t, Stored> FindCharges() const;
    void FindOrders(std::map<uint32_t, Stored>& found) const;
    void FindSettled(std::map<uint32_t, Stored>& found) const;
    bool IsOfSource(uint32_t charge, bool isPayersOwn) const;
    bool IsAnyPaid(const std::map<uint32_t, Stored>& charges) const;
    void PayAgain();
    void TakeUp(CInvoiceTxItem& row, uint32_t line, const Stored& stored);
    void Sort();
    void RowHasChanged(const CInvoiceTxItem& row);
    bool IsOfOrders() const;
    void TakeOff();
    void SpreadRest();
    void Propose();

    ChargePayer& m_payer;
    Source m_source;
    std::vector<int32_t> m_names;
    std::vector<std::shared_ptr<CInvoiceTxItem>> m_rows;
    ARCreditsList m_credits;
    Order m_order;
    mutable std::optional<Totals> m_totals;
    LockReturnInfoType m_lastLock;
    int32_t m_holds = 0;
    bool m_isStale = false, m_arePaidAlready = false;
    std::set<const CInvoiceTxItem*> m_untoldRows;
    std::set<HRESULT> m_untoldErrors;
    std::shared_ptr<CInvoiceTxList*> m_self = std::make_shared<CInvoiceTxList*>(this);  // for posted work
    AdvisorSite<int32_t> m_lockErrors, m_rowChanged;
    CSimpleAdvisorSite m_refilled;
};
