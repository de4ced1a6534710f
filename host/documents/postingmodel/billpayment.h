#pragma once
// A payment of one vendor's bills, by check or by card. Its rows are the vendor's open bills and those that
// it pays already; its lines and links follow from them when it is saved:
//
//   line 0   the bank or card account, credited with the amount
//   line 1   payables, debited with it, and linked to each bill with what is paid of that
//   then     two for each discount: its account, credited; payables, debited and linked to the bill
//
// Credits are only linked to their bills, and stay so when the payment is voided or deleted. What the amount
// has beyond the rows' payments is the vendor's credit.

#include <unordered_map>
#include <vector>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/billtxlitem.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/rowsbeside.h"

constexpr HRESULT kErrPaymentBelowZero = HRESULT(0x80041004), kErrNoPayables = HRESULT(0x80041026),
                  kErrNoPaymentAccount = HRESULT(0x800421C5), kErrPaymentCurrency = HRESULT(0x800421C7),
                  kErrNothingPaid = HRESULT(0x800421B9);

using CCreditTxlItem = OpenBillsTxlItem;  // a payment only locks the credits that it applies

class CBillPmtCheck : public KindOf<CBillPmtCheck, CTransaction, TVIEW_BILLCHECK>,
                      public RowsBeside,
                      private CNotify<CNotifyDataTransChanged> {
  public:
    explicit CBillPmtCheck(TEditTag* edit) : KindOf(edit) {}

    // --- Header. A vendor brings his address, his currency and his open bills. ---
    HRESULT SetName(const CName& vendor, CBFunctor0 except = CBFunctor0()) override;
    virtual KxEnumerations::AccntTypeType GetSourceType() const { return KxEnumerations::kAccntBank; }
    HRESULT ValidateAccount(const CAccnt& account) const override;
    HRESULT SetAccount(const CAccnt& account, CBFunctor0 except = CBFunctor0()) override;
    HRESULT SetAPAccount(const CAccnt& account, bool takesCurrency = true);
    HRESULT SetToPrintFlag(bool toPrint, CBFunctor0 except = CBFunctor0()) override;
    bool TakesAutoNumber() const override { return !GetToPrintFlag(); }
    // Negative. What it lacks to pay the rows is taken off the last of them, until it is raised again. What
    // it has more pays the marked ones further, then the others, but for those that somebody has taken off.
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;

    // --- Its bills, by due date ---
    int32_t GetBillCount() const { return int32_t(m_bills.size()); }
    CBillTxlItem* GetBill(int32_t row) const;  // null: there is none
    int32_t IndexOfBill(uint32_t line) const;  // by its line on payables; -1: it has no row
    CBillTxlItem* GetBillLine(uint32_t line) const { return GetBill(IndexOfBill(line)); }
    void ClearDistribution();  // the amount stays, and pays no bill
    HRESULT Recalculate();     // spreads what pays no bill: over the marked ones first, then in their order

    // --- Credits ---
    // Of these links the save stores those to its bills, on top of what joins the same lines already.
    HRESULT SetAppliedCredits(const CAppliedCreditsList& credits);

    HRESULT ValidatePayment() const;  // the rows are paid, and their credits are there

    // --- Who hears of the rows ---
    using RowSite = AdvisorSite<int32_t>;
    LINE_EVENT(AdviseLockError, UnadviseLockError, RowSite, m_lockError)
    LINE_EVENT(AdviseBillPmtChanged, UnadviseBillPmtChanged, RowSite, m_billChanged)
    LINE_EVENT(AdviseBillPmtTxListChanged, UnadviseBillPmtTxListChanged, RowSite, m_billsChanged)

  protected:
    ~CBillPmtCheck() override { DropBills(); }

  private:
    friend class CBillTxlItem;
    void SetDefaults() override;
    void TakeUpName() override;
    void Begun() override { ReadAnew(); }
    void Voided() override;
    MoneyLeft GetMoneyLeft() const override;
    void CompleteEntries() override;
    HRESULT Validate() const override;
    HRESULT AskBeforeSave() override;
    void PutOwnLines() override;
    bool StoreWithSave() override;
    void Notify(const CNotifyDataTransChanged* data) override;

    void ReadAnew();
    void ReadBills();  // those that the user has changed stay as they are
    void ReadStoredLinks(std::unordered_map<uint32_t, RowReference<CBillTxlItem>>& bills);
    void PayAgain();
    void TakeUpDiscount(CBillTxlItem& bill, const AppliedAmount& given) const;
    void DropBills();
    void BillChanged(const CBillTxlItem& bill, const BalType& paymentBefore);
    void PayLess(CBillTxlItem& bill, const BalType& less);
    BalType SumOfPayments() const;
    std::vector<const CBillTxlItem*> DiscountedBills() const;  // in the order of their lines
    void AddLinksOfCredits(std::vector<AppliedAmount>& links) const;
    std::vector<AppliedAmount> CreditsOfOthers() const;

    CAccnt m_payables;
    std::vector<RowReference<CBillTxlItem>> m_bills;
    std::unordered_map<uint32_t, int32_t> m_rowOfLine;
    std::unordered_map<uint32_t, RowReference<CCreditTxlItem>> m_credits;
    std::vector<AppliedCreditLink> m_newCredits;
    BalType m_paid;  // the sum of the rows' payments
};

class CBillPmtCreditCard : public KindOf<CBillPmtCreditCard, CBillPmtCheck, TVIEW_BILLCCARD> {
  public:
    explicit CBillPmtCreditCard(TEditTag* edit) : KindOf(edit) {}
    bool TakesAutoNumber() const override { return false; }

  private:
    KxEnumerations::AccntTypeType GetSourceType() const override { return KxEnumerations::kAccntCreditCard; }
};
