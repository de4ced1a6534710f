#pragma once
// Items: what is sold, bought, built, added as a charge or counted as tax on the lines of a transaction.

#include "host/catalogmodel/accnt.h"
#include "host/catalogmodel/enums.h"
#include "host/recordelements/edlistelement.h"

class CClass;
class CName;
class CSalesTaxCode;
class CUnit;

class CItem : public CAbstractEdListElement {
  public:
    CItem() : CItem(0) {}
    explicit CItem(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    KxEnumerations::ItemTypeType GetType() const;  // kItemNone for an empty object
    HRESULT SetType(KxEnumerations::ItemTypeType type, CBFunctor0 except = CBFunctor0());
    bool IsEmptyItem() const { return IsNotValid(); }  // no item on the line
    bool GetIsGroup() const;
    bool IsInventoryOrAssembly() const;
    bool IsSerialLotNumberMandatory() const;

    // Income or posting, asset, cost of goods sold, purchase account
    CAccnt GetPostAccnt() const;
    CAccnt GetInvAccnt() const;
    CAccnt GetCogsAccnt() const;
    CAccnt GetPurchAccnt() const;
    HRESULT SetPostAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    HRESULT SetInvAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    HRESULT SetCogsAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    HRESULT SetPurchAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());

    BalType GetSalesPrice() const;  // an amount or a percentage; empty: none
    BalType GetUnitCost() const;
    HRESULT SetSalesPrice(const BalType& price, CBFunctor0 except = CBFunctor0());
    HRESULT SetUnitCost(const BalType& cost, CBFunctor0 except = CBFunctor0());
    CUnit GetUnitSet() const;  // not valid: none
};
