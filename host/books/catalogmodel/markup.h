#pragma once
// How far an item's price lies above its cost, and what a purchase at another cost does to both.

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class CItem;

namespace MarkupHelper {

enum MarkupType : int32_t { kMarkupPercent = 1, kMarkupAmount = 2, kMarkupOfCompany = 3 };
enum ChangeRule : int32_t { kChangeAlways = 1, kChangeNever = 2, kChangeAsk = 3, kChangeOfCompany = 4 };

// An item's markup action has three decimal digits; 0 leaves all of them to the company.
struct MarkupAction {
    int32_t price = kChangeOfCompany, cost = kChangeOfCompany, type = kMarkupOfCompany;

    static MarkupAction FromNumber(int32_t action);
    int32_t AsNumber() const { return price * 100 + cost * 10 + type; }
    MarkupAction WithPreferences() const;  // the company's in the places that leave it to them
};

// (price - cost) / cost as a percentage; empty without a price or a cost.
BalType PercentOver(const BalType& cost, const BalType& price);

// Cost, price, markup and margin, which always agree: a new cost keeps the markup and moves the price, a new
// price moves the markup, a new markup or margin moves the price. Where a cost is missing or zero there is no
// percentage, and the price stays.
class MarkupCalc {
  public:
    virtual ~MarkupCalc() = default;

    virtual void Set_MarkupCalc_MarkupType(int32_t type) { m_type = type; }
    virtual int32_t Get_MarkupCalc_MarkupType() const { return m_type; }
    virtual void Set_MarkupCalc_ItemCost(BalType cost);
    virtual BalType Get_MarkupCalc_ItemCost() const { return m_cost; }
    virtual void Set_MarkupCalc_ItemPrice(BalType price) { m_price = price; }
    virtual BalType Get_MarkupCalc_ItemPrice() const { return m_price; }
    virtual void Set_MarkupCalc_ItemMarkup(BalType markup);  // a percentage of the cost, or an amount
    virtual BalType Get_MarkupCalc_ItemMarkup() const;
    virtual void Set_MarkupCalc_ItemMargin(BalType margin);  // a percentage of the price
    virtual BalType Get_MarkupCalc_ItemMargin() const;

  private:
    int32_t m_type = kMarkupPercent;
    BalType m_cost = refBalEmptyQty(), m_price = refBalEmptyQty();
};

// The price that has over the new cost the markup that the item's price has over the old one.
BalType PriceAtCost(const CItem& item, const BalType& oldCost, const BalType& newCost);
void NeverFollowPurchases(CItem& item);  // with neither its cost nor its price
BalType InShortestForm(BalType value);   // as the list keeps costs and prices

// A price that is worked out has whole cents. What costs less than one is sold by the hundred, and keeps its
// fractions of a cent.
bool IsCheap(const BalType& price);
BalType AsItemPrice(const BalType& price);

}  // namespace MarkupHelper

// The calculator of one item, with its name and its rules.
class PriceMarkupHelper : public MarkupHelper::MarkupCalc {
  public:
    const Util::TString& GetItemName() const { return m_itemName; }
    void SetItemName(const Util::TString& name) { m_itemName = name; }
    int32_t GetMarkupAction() const { return m_action.AsNumber(); }
    void SetMarkupAction(int32_t action) { m_action = MarkupHelper::MarkupAction::FromNumber(action); }
    int32_t GetAssemblyPricePref() const { return m_assemblyPriceRule; }  // as of CItem
    void SetAssemblyPricePref(int32_t rule) { m_assemblyPriceRule = rule; }

  protected:
    void UpdateMarkupType() { Set_MarkupCalc_MarkupType(m_action.WithPreferences().type); }

    MarkupHelper::MarkupAction m_action;
    int32_t m_assemblyPriceRule = 0;

  private:
    Util::TString m_itemName;
};
