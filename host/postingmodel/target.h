#pragma once
// One line of a transaction as the windows see it. The line lives in the edit record; this object reads and
// writes it there, so both always agree. Table rows and forms keep lines with AddRef and give them back with
// Release: a line may outlive its place in the record, and then reads as blank and refuses changes.
//
// A line without owner is a dummy for the blank rows of a table: it takes every value and keeps none.

#include "host/catalogmodel/accnt.h"
#include "host/catalogmodel/classrecord.h"
#include "host/postingkernel/targtype.h"
#include "host/postingmodel/property.h"

class CTransaction;

class CTarget : public PropertyOwner {
  public:
    CTarget(CTransaction* owner, TargType* line, TargType* second = nullptr);

    void AddRef() { ++m_references; }
    void Release();  // the last one deletes the object
    void LetGo();    // of the record's line, which is about to change or go

    CTransaction* GetTransaction() const { return m_transaction; }
    uint32_t GetRecNum() const { return Line().GetRecNum(); }  // 0: not stored
    bool IsBlank() const { return Line().IsBlank(); }
    bool GetIsDiscount() const { return Line().GetIsDiscount(); }

    CHECKED_PROPERTY(CAccnt, GetAccnt, SetAccnt, ValidateAccnt, AdviseAccnt, UnadviseAccnt, AccntBinder);
    CHECKED_PROPERTY(BalType, GetAmount, SetAmount, ValidateAmount, AdviseAmount, UnadviseAmount,
                     AmountBinder);
    PROPERTY(CClass, GetClass, SetClass, AdviseClass, UnadviseClass, ClassBinder);

  protected:
    ~CTarget() override = default;
    HRESULT MayChange() const override;
    void Stored(const char* getter) override;

  private:
    const TargType& Line() const;

    CTransaction* m_transaction;
    TargType* m_line;  // null once it was let go
    int32_t m_references = 1;
};

// A list element may be named by a transaction: empty, or stored already.
HRESULT ValidateElement(const CAbstractEdListElement& element);
