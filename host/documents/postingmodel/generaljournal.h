#pragma once
// A journal entry: any lines whose debits (positive) equal their credits (negative), each posted as it was
// typed. The source line is a row like the others, so row r is line r, and a new entry has this one.
//
//   CGeneralJournal::Create(new TXNConfirm, &journal);
//   journal->SetDate(date);
//   journal->AddLine(checking, amount);
//   journal->AddLine(receivables, -amount, customer);
//   HRESULT result = journal->SaveKeepEditing(true);
//   journal->Destroy();
//
// Its currency is that of its first account in a foreign one, with the rate of its date. Amounts are in that
// currency unless IsHomeCurrencyJE is on. The cent that rounding leaves goes on a hidden last line.

#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/target.h"

constexpr HRESULT kErrJournalNoCustomer = HRESULT(0x80043520), kErrJournalNoVendor = HRESULT(0x80043521),
                  kErrJournalNoAgency = HRESULT(0x80043522), kErrJournalNonPosting = HRESULT(0x80043523),
                  kErrJournalNoAccount = HRESULT(0x80043524);
constexpr HRESULT kErrHomeCurrencyDebt = HRESULT(0x80043507);  // on an entry in a foreign currency
constexpr HRESULT kErrThirdCurrency = HRESULT(0x8004350F), kErrNameCurrency = HRESULT(0x80043510);
constexpr HRESULT kErrNoTaxItem = HRESULT(0x8004151F), kErrTaxGroup = HRESULT(0x80041521),
                  kErrTaxItemNoAgency = HRESULT(0x80041522);

class CGeneralJournal;

HRESULT ValidateSingleTaxItem(const CItem& item);  // none, or one tax that is owed to somebody
// Customers and vendors go with accounts of their own currency, other names with those of the home currency.
HRESULT ValidateNameCurrency(const CName& name, const CAccnt& account);

class CJournalTarget : public CTarget {
  public:
    using CTarget::CTarget;

    // The tax that a line of Sales Tax Payable is about. It lends the line its agency, and nothing else.
    HRESULT SetItem(const CItem& item, CBFunctor0 except = CBFunctor0());
    HRESULT ValidateItem(const CItem& item) const { return ValidateSingleTaxItem(item); }
    WATCHED_AND_BOUND(CItem, GetItem, &Self::SetItem, &Self::ValidateItem, AdviseItem, UnadviseItem,
                      ItemBinder);

    const BalType& GetAmount() const override;
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;
    HRESULT ValidateAccnt(const CAccnt& account) const override;
    bool ValidateTargetCurrency(const CAccnt& account) const;  // true: it is in a third currency
    bool IsEmpty() const;                                      // of anything that a user enters in a row

  protected:
    HRESULT MayPut(std::string_view getter) const override;  // an entry has no memo but those of its lines
    void Stored(const char* getter) override;

  private:
    CGeneralJournal* Journal() const;  // null: a dummy
};

class CGeneralJournal : public KindOf<CGeneralJournal, CTransaction, TVIEW_GENJRNL> {
  public:
    explicit CGeneralJournal(TEditTag* edit) : KindOf(edit) {}

    // Fills the last row when that is empty, else a new one.
    HRESULT AddLine(const CAccnt& account, const BalType& amount, const CName& name = CName(),
                    CJournalTarget** out = nullptr);

    // --- Rows: all lines but the hidden ones ---
    CJournalTarget* GetLine(int32_t row) const;  // null past the end
    int32_t GetRowCount() const override { return GetTargetCount() - GetHiddenCount(); }
    CTarget* GetTargetAt(int32_t row) const override { return GetLine(row); }
    HRESULT AddTarget(CTarget** out) override;
    HRESULT InsertTargetAt(int32_t row, RowsFunctor except = RowsFunctor()) override;
    // The only row stays, empty.
    HRESULT DeleteTargetsAt(int32_t row, int32_t count, RowsFunctor except = RowsFunctor()) override;
    int32_t GetHiddenCount() const;
    bool IsEmpty() const;

    struct Totals {
        BalType debit = BalType_ZERO_DOLLAR, credit = BalType_ZERO_DOLLAR;  // both positive
    };
    Totals GetTotals() const;           // with the hidden lines
    BalType GetProposedAmount() const;  // that would balance the rows; empty: they do

    // The header's account, name and amount are those of the first row.
    const BalType& GetAmount() const override { return GetLine(0)->GetAmount(); }
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;
    HRESULT SetAccount(const CAccnt& account, CBFunctor0 except = CBFunctor0()) override;

    PROPERTY(bool, GetIsAdjustJE, SetIsAdjustJE, AdviseIsAdjustJE, UnadviseIsAdjustJE, IsAdjustJEBinder);
    bool UsesSalesTax() const;  // a line names a tax
    bool TakesAutoNumber() const override;

    // --- Currencies ---
    // Amounts are shown and typed in the home currency; always so where that is the entry's own.
    bool GetIsHomeCurrencyJE() const;
    HRESULT SetIsHomeCurrencyJE(bool isHome);
    // It changes what foreign balances are worth at home, and leaves them as they are. Set before any amount.
    bool GetHomeCurrencyAdjustment() const;
    HRESULT SetHomeCurrencyAdjustment(bool isAdjustment, CBFunctor0 except = CBFunctor0());
    CCurrency GetCurrencyOfLines(const CTarget* except = nullptr) const;  // not valid: no foreign account

    // --- Reversing a recorded entry ---
    HRESULT Reverse();        // a new entry stands here now, with the signs swapped, the same date and rate
    HRESULT FinishReverse();  // it gets the next number and the first of the next month

  protected:
    void SetDefaults() override;
    bool NumbersByKind() const override { return true; }
    HRESULT Validate() const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;
    void RecomputeHomeAmounts() override;
    void CompleteAmounts() override;
    void DropBlankLines() override;
    bool StoreWithSave() override;

  private:
    friend class CJournalTarget;
    const BalType& TypedAmountOf(const TargType& line) const;
    void PutAmount(TargType& line, BalType typed) const;
    void FollowCurrencyOfLines();
    HRESULT ValidateLine(const CJournalTarget& line) const;
    void RemoveLine(int32_t index);
    void DropHiddenLines();
};
