#pragma once
// The lines of bills, checks and card charges: what was bought for an account, items, and what goes to
// another company of the group.

#include "host/books/postingkernel/orderprogress.h"
#include "host/documents/postingmodel/itemtarget.h"

// What the purchase `taker`, of that kind, can take of a line of an order, a receipt or a bill.
BalType LeftFor(TViewType view, uint32_t line, uint32_t taker);

class CPurchaseAccntTarget : public CTarget {
  public:
    using CTarget::CTarget;

    const BalType& GetAmount() const override;  // with its tax where the transaction's amounts include tax

  protected:
    void Stored(const char* getter) override;

  private:
    mutable BalType m_shown;
};

// It may have been received or billed against a line of a purchase order; with enhanced receiving also
// against one of an item receipt or a bill.
class CPurchaseItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    bool GetIsReceipt() const { return GetAutoLinkType() != kNoLink; }
    LinkTypeType GetAutoLinkType() const;
    BalType GetExpectedQuantity() const;          // of the linked line, in base units; empty without one
    virtual BalType GetReceivedQuantity() const;  // what other transactions have taken of that
    BalType GetOpenQty() const;                   // the rest, never below zero
    BalType GetOpenAmount() const;                // of a linked line that has no quantity
    BalType GetPOQuantity() const override;       // open, in the unit of this line
    void ConvertEmptyQuantity(BalType& quantity) const override;  // against an order nothing is none

    // The number of the linked transaction. It is read from there: whoever knows of another one has it shown.
    SHOWN_PROPERTY(Util::TString, GetLinkedTxDoc, AdviseLinkedTxDoc, UnadviseLinkedTxDoc, LinkedTxDocBinder);

    // In the unit of the line.
    SHOWN_PROPERTY(BalType, GetUOMReceivedQty, AdviseReceivedQty, UnadviseReceivedQty, ReceivedQtyBinder);
    SHOWN_PROPERTY(Util::TString, GetBarcode, AdviseBarcode, UnadviseBarcode, BarcodeBinder);

    void Unlink();
    bool IsOfItsOrder() const;  // the linked line is of the same item and the same vendor
    void LinkAgain();           // to what it was unlinked from, once that is so again

    // Without a question the item's cost in the list, and its price, follow the one that was typed here: with
    // the save, if it still stands here then.
    void NoteCostForList();
    void TakeNoteOfCost(const CPurchaseItemTarget& from);  // its purchase becomes another kind
    void StoreCostInList();

  protected:
    void Stored(const char* getter) override;
    void TakeUpFormer(const TargType& former) override;

  private:
    TargType ReadLinkedLine() const;
    OrderProgress ReadLinkedProgress() const;  // without what this transaction has taken
    BalType LeftOfLinkedLine() const;

    LineLink m_formerLink;
    int32_t m_itemOfCost = 0;  // 0: none was typed since the save
    BalType m_costForList;
};

// It debits its account here; nothing is sent to the other company.
class CPurchaseMETarget : public CTarget {
  public:
    using CTarget::CTarget;

    PROPERTY(Util::TString, GetEntity, SetEntity, AdviseEntity, UnadviseEntity, EntityBinder);
    const Util::TString& GetEntityId() const;
    HRESULT SetEntityId(const Util::TString& id);
};
