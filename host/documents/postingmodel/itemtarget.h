#pragma once
// A line with an item. Choosing the item fills in what is known of it; quantity and price make the amount,
// and a typed amount makes the price. The quantity is stored in base units of the item, positive into stock
// and negative out of it; fields show and take it in the unit of the line.

#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/datetype.h"
#include "host/documents/postingmodel/formeritems.h"
#include "host/documents/postingmodel/lineprice.h"
#include "host/documents/postingmodel/target.h"

constexpr HRESULT kErrLineNeedsSite = HRESULT(0x80041D09);

class CItem;

class CItemTarget : public CTarget {
  public:
    using CTarget::CTarget;

    HRESULT SetItem(const CItem& item, CBFunctor0 except = CBFunctor0());
    virtual HRESULT ValidateItem(const CItem& item) const;
    WATCHED_AND_BOUND(CItem, GetItem, &Self::SetItem, &Self::ValidateItem, AdviseItem, UnadviseItem,
                      ItemBinder);
    void TakeUpAccount();  // on which the item is posted today

    // --- How much, and at what price ---
    const BalType& GetQuantity() const;
    HRESULT SetQuantity(const BalType& quantity, CBFunctor0 except = CBFunctor0());
    // In the unit of the line.
    COMPUTED_PROPERTY(BalType, GetUOMQuantity, SetUOMQuantity, ValidateUOMQuantity, AdviseQuantity,
                      UnadviseQuantity, QuantityBinder);
    // For one base unit, or a percentage of the line above.
    BalType GetUnitPrice() const;
    HRESULT SetUnitPrice(const BalType& price, CBFunctor0 except = CBFunctor0());
    // For one unit of the line.
    CHECKED_PROPERTY(BalType, GetUOMProperUnitPrice, SetUOMProperUnitPrice, ValidateUOMProperUnitPrice,
                     AdviseUnitPrice, UnadviseUnitPrice, UnitPriceBinder);
    bool HasOwnPrice() const;  // a user gave it, not the item
    LinePrice FindPrice() const;
    // Nothing entered: one unit, with the line's sign.
    virtual void ConvertEmptyQuantity(BalType& quantity) const;
    bool GetBasedOnTact() const;  // made from recorded time
    SHOWN_PROPERTY(BalType, GetPOQuantity, AdvisePOQuantity, UnadvisePOQuantity,
                   POQuantityBinder);  // of the purchase-order line that it came from

    // --- Unit: another one, or another item, keeps the number that stands there. Its field shows its name.
    const CUnit& GetUnit() const;
    HRESULT SetUnit(const CUnit& unit, CBFunctor0 except = CBFunctor0());
    COMPUTED_PROPERTY(Util::TString, GetUnitString, SetUnitString, ValidateUnitString, AdviseUnit,
                      UnadviseUnit, UnitBinder);

    // --- Where it is, and which ones ---
    CHECKED_PROPERTY(CSite, GetSite, SetSite, ValidateSite, AdviseSite, UnadviseSite, SiteBinder);
    CHECKED_PROPERTY(CSite, GetRSBSite, SetRSBSite, ValidateRSBSite, AdviseRSBSite, UnadviseRSBSite,
                     RSBSiteBinder);  // bin below the site
    void CompletePlace();             // of a line that nobody types: site and bin
    // Before a save: goods that are bought or sold come to a site, or leave one.
    HRESULT PlaceGoods();
    static constexpr int32_t kLongestNumbers = 4095;
    // Serial or lot numbers, joined with ", ".
    CHECKED_PROPERTY(Util::TString, GetSerialNumber, SetSerialNumber, ValidateSerialNumber,
                     AdviseSerialNumber, UnadviseSerialNumber, SerialNumberBinder);
    Util::TString GetOldSerialNumber() const;                                     // as stored
    const Util::TString& GetTmpSerialNumber() const { return m_refusedNumbers; }  // typed last, and refused
    PROPERTY(DateType32, GetExpirationDate, SetExpirationDate, AdviseExpirationDate, UnadviseExpirationDate,
             ExpirationDateBinder);
    DateType32 GetOldExpDateFromMemory() const { return m_previousExpirationDate; }  // before the last change

    // --- What a sale tells besides ---
    PROPERTY(DateType32, GetServiceDate, SetServiceDate, AdviseServiceDate, UnadviseServiceDate,
             ServiceDateBinder);
    PROPERTY(Util::TString, GetManPartNum, SetManPartNum, AdviseManPartNum, UnadviseManPartNum,
             ManPartNumBinder);
    PROPERTY(Util::TString, GetOther2, SetOther2, AdviseOther2, UnadviseOther2, Other2Binder);
    PROPERTY(Util::TString, GetOther3, SetOther3, AdviseOther3, UnadviseOther3, Other3Binder);
    PROPERTY(BalType, GetCostPrice, SetCostPrice, AdviseCostPrice, UnadviseCostPrice, CostPriceBinder);
    // The item's own price when the line was priced: of a base unit at home, and as the line counts.
    BalType GetHomeBasePrice() const;
    SHOWN_PROPERTY(BalType, GetBaseUnitPrice, AdviseBaseUnitPrice, UnadviseBaseUnitPrice,
                   BaseUnitPriceBinder);
    SHOWN_PROPERTY(Util::TString, GetTxnItemVendorName, AdviseTxnItemVendorName, UnadviseTxnItemVendorName,
                   TxnItemVendorNameBinder);  // who supplies it

    const BalType& GetCostPriceOriginal() const;

    // As shown: with its tax where the transaction's amounts include tax. Subtotals and the ends of groups
    // show what they sum up, and have no amount of their own.
    const BalType& GetAmount() const override;
    void SetCalculatedAmount(const BalType& amount);
    void SetCalculatedGrossAmount(const BalType& amount);
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;
    // What is passed on comes to `amount`, and at another rate to what `homeWorth` is there, until somebody
    // types an amount.
    HRESULT SetAmountByWorth(const BalType& amount, const BalType& homeWorth);

    HRESULT SetEditedTaxAmount(const BalType& tax);  // of a line of sales tax: in place of the computed one

    std::vector<Util::TString> GetTexts() const override;

  protected:
    void Stored(const char* getter) override;
    void Confirmed(std::string_view getter) override;
    virtual BalType GetProposedPrice() const;  // of a chosen item, for one unit of the line; empty: none
    virtual void TakeUpFormer(const TargType& former);  // its item is chosen again

  private:
    friend class TransactionLines;
    void TakeUpItem();
    void KeepMembers();
    void TakeUpFormerMembers();
    void ForgetFormerItems();
    void MarkUnchecked(std::string_view stored);
    bool HasPlace() const;
    bool IsSiteOfFormerItem() const;
    void ProposePlace();
    void ProposeBin();
    LinePrice GetExactPrice() const;  // of what stands there
    LinePrice GetPriceOfItem() const;
    LinePrice GetAgreedPrice() const;  // without money: none that holds
    BalType GetCostPassedOn() const;   // empty: it passes on none
    void PutPrice(const LinePrice& price);
    void PutQuantity(const BalType& quantity);
    void FollowPrice();  // there is another customer, currency or exchange rate
    BalType GetCountedQuantity() const;  // in base units; nothing entered may be one
    bool HasNoAmount() const;
    void ComputeAmount();
    void ComputePrice();
    CUnit FindUnit(const char* name) const;

    mutable BalType m_shown;
    FormerItems m_formerItems;  // until it is saved
    LinePrice m_price;          // that was put there last
    Util::TString m_refusedNumbers;
    DateType32 m_previousExpirationDate;
    CSite m_proposedSite;  // nobody has chosen it
};
