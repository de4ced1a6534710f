#pragma once
// One line of a transaction as the windows see it. The line lives in the edit record; this object reads and
// writes it there, so both always agree. Table rows and forms keep lines with AddRef and give them back with
// Release: a line may outlive its place in the record, and then reads as blank and refuses changes.
//
// A line without owner is a dummy for the blank rows of a table: it takes every value and keeps none.

#include <functional>
#include <vector>

#include "host/books/postingkernel/linestates.h"
#include "host/documents/postingmodel/property.h"
#include "host/ground/base/ids.h"

class CAbstractEdListElement;
class CAccnt;
class CClass;
class CItem;
class CName;
class CSalesRep;
class CSalesTaxCode;
class CTarget;
class CTransaction;
class TargType;
class TransLock;

// Whether the search that is on in the line's transaction finds it.
class CTargetTextSearchResult {
  public:
    explicit CTargetTextSearchResult(const CTarget& line) : m_line(line) {}
    bool HasMatch() const;

  private:
    const CTarget& m_line;
};

class CTarget : public PropertyOwner {
  public:
    CTarget(CTransaction* owner, TargType* line, TargType* second = nullptr);

    void AddRef() { ++m_references; }
    void Release();  // the last one deletes the object
    void LetGo();    // of the record's line, which is about to change or go

    CTransaction* GetTransaction() const { return m_transaction; }
    TViewType GetView() const;
    uint32_t GetRecNum() const;  // 0: not stored
    bool IsBlank() const;
    bool IsNotBlank() const { return !IsBlank(); }
    bool GetPaid() const;  // of a source line: nothing of it is open any more
    bool GetIsDiscount() const;
    bool GetTaxable() const;
    bool GetIsTransTax() const;  // computed by the transaction
    const CItem& GetItem() const;
    BalType GetQuantityHeuristic() const;  // nothing entered counts as one unit, with the amount's sign

    CHECKED_PROPERTY(CAccnt, GetAccnt, SetAccnt, ValidateAccnt, AdviseAccnt, UnadviseAccnt, AccntBinder);
    CHECKED_PROPERTY(BalType, GetAmount, SetAmount, ValidateAmount, AdviseAmount, UnadviseAmount,
                     AmountBinder);
    CHECKED_PROPERTY(CName, GetName, SetName, ValidateName, AdviseName, UnadviseName, NameBinder);
    PROPERTY(CClass, GetClass, SetClass, AdviseClass, UnadviseClass, ClassBinder);
    PROPERTY(CSalesTaxCode, GetSalesTaxCode, SetSalesTaxCode, AdviseSalesTaxCode, UnadviseSalesTaxCode,
             SalesTaxCodeBinder);
    PROPERTY(Util::TString, GetMemo, SetMemo, AdviseMemo, UnadviseMemo, MemoBinder);
    // Whether the line's customer or job pays for it.
    PROPERTY(ReimbType, GetIsReimbursable, SetIsReimbursable, AdviseIsReimbursable, UnadviseIsReimbursable,
             IsReimbursableBinder);
    bool GetIsReimManual() const;  // somebody chose that
    void SetIsReimManual(bool byHand);
    PROPERTY(CSalesRep, GetSalesRep, SetSalesRep, AdviseSalesRep, UnadviseSalesRep, SalesRepBinder);
    // The line that it is, or will be, linked to; 0 none. The lock comes with a reference.
    uint32_t GetTargetToLink(TransLock** lock = nullptr) const;

    // The share of freight and duties that its amount includes, and what it cost without.
    PROPERTY(BalType, GetLandedCostExpenses, SetLandedCostExpenses, AdviseLandedCostExpenses,
             UnadviseLandedCostExpenses, LandedCostExpensesBinder);
    PROPERTY(BalType, GetTargetOriginalCost, SetTargetOriginalCost, AdviseTargetOriginalCost,
             UnadviseTargetOriginalCost, TargetOriginalCostBinder);
    PROPERTY(BalType, GetTargetOriginalAmount, SetTargetOriginalAmount, AdviseTargetOriginalAmount,
             UnadviseTargetOriginalAmount, TargetOriginalAmountBinder);

    // What the recalculation of the lines puts there; nobody is asked and nothing else follows from it.
    const BalType& GetTaxAmount() const;
    void SetTaxAmount(const BalType& tax);
    const BalType& GetGrossAmount() const;  // with its tax
    void SetCombinedAmount(
        const BalType& amount);  // what is posted: the amount and its tax nobody gives back

    // Fields 0 to 14 that the company defined for its items, up to 30 characters: what stands there, and what
    // was entered. Entering sets both; what is computed from it then takes the place of the first.
    const char* GetCustFldDataAt(int32_t i) const;
    HRESULT SetCustFldDataAt(int32_t i, const char* text, CBFunctor0 except = CBFunctor0());
    const char* GetCustFldDataOriginalAt(int32_t i) const;
    HRESULT SetCustFldDataOriginalAt(int32_t i, const char* text, CBFunctor0 except = CBFunctor0());
    HRESULT ValidateRequiredCustFld() const;  // refused: the company wants one that is empty
    void AdviseCustFldData(CBFunctor0 changed) { Subscribe("GetCustFldDataAt", changed); }
    void UnadviseCustFldData(CBFunctor0 changed) { Unsubscribe("GetCustFldDataAt", changed); }
    FOIndexedBinder<char[31]>* CustFldDataAtBinder(int32_t i);

    // Marks of the forms: changed since it was last checked, and being changed by the form itself.
    bool IsSerialOrLotNumberFieldsDirty() const { return m_hasNewNumbers; }
    void SetSerialOrLotNumberFieldsDirty(bool dirty) { m_hasNewNumbers = dirty; }
    bool IsExpDateFieldsDirty() const { return m_hasNewExpirationDate; }
    void SetExpDateFieldsDirty(bool dirty) { m_hasNewExpirationDate = dirty; }
    bool GetInternalUpdate() const { return m_isChangedByForm; }
    void SetInternalUpdate(bool byForm) { m_isChangedByForm = byForm; }

    CTargetTextSearchResult* GetTextSearchResult() const { return &m_searchResult; }
    virtual std::vector<Util::TString> GetTexts() const;  // that one may look for: what its row can show

    // All that a user entered there; links stay where they are.
    HRESULT CopyDataFrom(const CTarget* from, int32_t linkLockMode = 2);

  protected:
    ~CTarget() override = default;
    HRESULT MayChange() const override;
    void Stored(const char* getter) override;
    const TargType& Line() const;

    CTransaction* m_transaction;
    TargType* m_line;  // null once it was let go

  private:
    friend class TransactionLines;
    HRESULT PutCustomText(int32_t i, const char* getter, CBFunctor0 except, const char* old, const char* text,
                          const std::function<void()>& store);

    int32_t m_references = 1;
    bool m_hasNewNumbers = false, m_hasNewExpirationDate = false, m_isChangedByForm = false;
    bool m_isOwnExpense = false;  // no customer pays for it, said the user before he emptied the name
    mutable CTargetTextSearchResult m_searchResult{*this};
};

// A list element may be named by a transaction: empty, or stored already.
HRESULT ValidateElement(const CAbstractEdListElement& element);
