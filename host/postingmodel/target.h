#pragma once
// One line of a transaction as the windows see it. The line lives in the edit record; this object reads and
// writes it there, so both always agree. Table rows and forms keep lines with AddRef and give them back with
// Release: a line may outlive its place in the record, and then reads as blank and refuses changes.
//
// A line without owner is a dummy for the blank rows of a table: it takes every value and keeps none.

#include "host/catalogmodel/accnt.h"
#include "host/catalogmodel/classrecord.h"
#include "host/catalogmodel/item.h"
#include "host/catalogmodel/name.h"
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
    TargType* GetLine() const { return m_line; }  // null once it was let go
    uint32_t GetRecNum() const;                   // 0: not stored
    TViewType GetView() const;
    bool IsBlank() const;
    bool IsNotBlank() const { return !IsBlank(); }
    const CItem& GetItem() const;

    CHECKED_PROPERTY(CAccnt, GetAccnt, SetAccnt, ValidateAccnt, AdviseAccnt, UnadviseAccnt, AccntBinder);
    CHECKED_PROPERTY(BalType, GetAmount, SetAmount, ValidateAmount, AdviseAmount, UnadviseAmount,
                     AmountBinder);
    PROPERTY(CName, GetName, SetName, AdviseName, UnadviseName, NameBinder);
    PROPERTY(CClass, GetClass, SetClass, AdviseClass, UnadviseClass, ClassBinder);
    PROPERTY(Util::TString, GetMemo, SetMemo, AdviseMemo, UnadviseMemo, MemoBinder);

    // The line's own records, to lock them.
    CAccnt* GetWritableCAccnt();
    CName* GetWritableCName();

  protected:
    ~CTarget() override;
    // The road of every setter: refused, nothing to do, or stored and told.
    template <class T, class Store>
    HRESULT Put(const char* getter, CBFunctor0 except, const T& old, const T& value, Store store);

  private:
    HRESULT MayChange() const;
    void Changed(const char* getter, CBFunctor0 except);

    CTransaction* m_transaction;
    TargType* m_line;
    int32_t m_references = 1;
};
