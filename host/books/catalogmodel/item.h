#pragma once
// Items: what is sold, bought, built, added as a charge or counted as tax on the lines of a transaction.

#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/recordelements/edlistelement.h"

class CClass;
class CCurrency;
class CName;
class CPriceLevel;
class CSalesTaxCode;
class CUnit;

class CItem : public CAbstractEdListElement {
  public:
    CItem() : CItem(0) {}
    explicit CItem(int32_t recNum, FeatureType feature = kFeatureOrdinary);
    static CItem GetGroupEnd();  // of the line that ends a group; made when there is none yet

    KxEnumerations::ItemTypeType GetType() const;  // kItemNone for an empty object
    HRESULT SetType(KxEnumerations::ItemTypeType type, CBFunctor0 except = CBFunctor0());
    bool IsEmptyItem() const { return IsNotValid(); }  // no item on the line
    bool GetIsGroup() const;
    bool IsInventoryOrAssembly() const;

    // Each unit or batch has a number of its own, which may have an expiry date.
    bool GetHasSerialOrLotNumbers() const;
    HRESULT SetHasSerialOrLotNumbers(bool has, CBFunctor0 except = CBFunctor0());
    bool GetHasExpirationDates() const;
    HRESULT SetHasExpirationDates(bool has, CBFunctor0 except = CBFunctor0());
    bool IsSerialLotNumberMandatory() const;  // a line without its numbers is not taken
    HRESULT SetIsSerialLotNumberMandatory(bool mandatory, CBFunctor0 except = CBFunctor0());

    // Income or posting, asset, cost of goods sold, purchase account
    CAccnt GetPostAccnt() const;
    CAccnt GetInvAccnt() const;
    CAccnt GetCogsAccnt() const;
    CAccnt GetPurchAccnt() const;
    HRESULT SetPostAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    HRESULT SetInvAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    HRESULT SetCogsAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    HRESULT SetPurchAccnt(const CAccnt& account, CBFunctor0 except = CBFunctor0());
    CAccnt GetAccntForPurchases() const;  // on which the line of a purchase stands

    const char* GetBarcode() const;
    HRESULT SetBarcode(const char* code, CBFunctor0 except = CBFunctor0());
    const char* GetLongDesc() const;  // description on the lines
    HRESULT SetLongDesc(const char* text, CBFunctor0 except = CBFunctor0());
    const char* GetCustFieldData(int32_t field) const;  // that the company defined, 0 to 14
    int32_t GetTimeStamp() const;  // when it was first stored; 0 for those of early versions
    HRESULT SetDataBeforeValidate() override;
    BalType GetSalesPrice() const;  // an amount or a percentage; empty: none
    BalType GetUnitCost() const;
    HRESULT SetSalesPrice(const BalType& price, CBFunctor0 except = CBFunctor0());
    HRESULT SetUnitCost(const BalType& cost, CBFunctor0 except = CBFunctor0());
    // What a purchase at another cost does to it (markup.h); 0: what the company prefers.
    int32_t GetMarkupAction() const;
    HRESULT SetMarkupAction(int32_t action, CBFunctor0 except = CBFunctor0());
    int32_t GetAssemblyPricePref() const;  // its price follows its cost: 1 always, 2 never, 0 as preferred
    HRESULT SetAssemblyPricePref(int32_t rule, CBFunctor0 except = CBFunctor0());
    bool GetShowItemMarkupFields() const { return IsInventoryOrAssembly() || GetIsPassedThru(); }
    bool GetIsPassedThru() const;    // bought for a customer: it has a cost and a price
    DateType32 GetSaleDate() const;  // of a fixed asset; zero: the company still has it
    HRESULT SetSaleDate(DateType32 date, CBFunctor0 except = CBFunctor0());

    // The price levels that have a price for it in that currency.
    bool IsPriceLevelActiveForThisItemType() const;
    int32_t GetTotalActivePriceLevels(const CCurrency& currency) const;
    bool HasPriceLevelPrices() const;                                                    // in any level
    void ClearPriceLevelPrices();                                                        // at once
    CPriceLevel GetNthActivePriceLevel(int32_t index, const CCurrency& currency) const;  // from 0

    KxEnumerations::TaxUseType GetTaxUse() const;  // of a tax item: what it is charged on
    CUnit GetUnitSet() const;                      // not valid: none
    HRESULT SetUnitSet(const CUnit& set, CBFunctor0 except = CBFunctor0());
    bool UsesSalesTaxCodes() const;  // its type has one
    CSalesTaxCode GetSalesTaxCode() const;
    HRESULT SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0 except = CBFunctor0());
    CClass GetClassField() const;  // of its lines, where the company assigns classes by item
    HRESULT SetClassField(const CClass& record, CBFunctor0 except = CBFunctor0());
    bool IsValidManPartNumType() const;
    const char* GetManPartNum() const;  // by which its manufacturer knows it
    HRESULT SetManPartNum(const char* number, CBFunctor0 except = CBFunctor0());
    CName GetPrefVendor() const;  // of a tax item: the agency that gets the tax
    HRESULT SetPrefVendor(const CName& vendor, CBFunctor0 except = CBFunctor0());

    // Which columns a subtotal sums up, and which of them by quantity (subtotalfields.h); 0: only amounts.
    int32_t GetSubTotalFields() const;
    int32_t GetSubTotalFieldsMultiplier() const;
    HRESULT SetSubTotalFields(int32_t fields, int32_t multipliers);

    // Members of a group and components of an assembly. SetMembers stores them at once.
    struct Member {
        int32_t item = 0;
        BalType quantity = BalType_ONE_QUANTITY;
    };
    int32_t GetSubCount() const;
    CItem GetSubItem(int32_t index) const;
    std::vector<Member> GetMembers() const;
    bool SetMembers(const std::vector<Member>& members);

    // Its stock today, and what pending builds will take of it (stock.h).
    BalType GetQtyOnHand() const;
    BalType GetQtyRequiredByPendingBuildTxns() const;
    BalType GetReorderPoint() const;  // with fewer than that, more should be ordered; empty: none
    HRESULT SetReorderPoint(const BalType& quantity, CBFunctor0 except = CBFunctor0());
    BalType GetAssemblyBuildPoint() const;  // with fewer than that, more should be built; empty: none

    BalType GetListBalance() const override;  // what is in stock
    HRESULT CheckData() const override;
};
