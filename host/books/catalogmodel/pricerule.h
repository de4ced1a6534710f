#pragma once
// Price rules: a percentage or an amount off the price of an item, or of all items, for one customer or all,
// between two dates. Each rule is taken on the item's own price, and what they take off is added up. An
// exclusive rule conflicts with any other one.
//
//   PriceRules rules;
//   PriceRuleExecuterBase::GetPriceRuleResultsForItemAndCustomer(rules, item, customer, date);
//   const BalType price = PriceRuleExecuterBase::ApplyDiscountRules(item.GetSalesPrice(), rules);

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/books/recordelements/edlistelement.h"

class CItem;
class CName;

// A rule as it stood when a price was worked out, and whether that price uses it.
class PriceRuleItem {
  public:
    int32_t GetPriceRuleId() const { return m_id; }
    const Util::TString& GetName() const { return m_name; }
    const Util::TString& GetDescription() const { return m_description; }
    Util::TString GetRuleStr() const;  // "10% off"
    bool GetRuleApplied() const { return m_isApplied; }
    void SetRuleApplied(bool applied) { m_isApplied = applied; }
    DateType32 GetPriceRuleFromDate() const { return m_from; }
    DateType32 GetPriceRuleToDate() const { return m_to.IsZero() ? HighDate() : m_to; }
    BalType GetReduction(const BalType& basePrice) const;  // of one unit that is sold

  private:
    friend class CPriceRule;
    friend class PriceRuleExecuterBase;

    int32_t m_id = 0;
    Util::TString m_name, m_description;
    BalType m_percentage, m_amount;  // off; the amount in the home currency
    DateType32 m_from, m_to;
    bool m_isExclusive = false, m_isApplied = false;
};
using PriceRules = std::vector<PriceRuleItem>;

class CPriceRule : public CAbstractEdListElement {
  public:
    CPriceRule() : CPriceRule(0) {}
    explicit CPriceRule(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    // A rule for an item or a customer also holds for those below it.
    bool IsForItem(const CItem& item) const;
    bool IsForCustomer(const CName& customer) const;
    bool HoldsOn(DateType32 date) const;
    PriceRuleItem AsItem() const;

    HRESULT CheckData() const override;
};

class PriceRuleExecuterBase {
  public:
    // Those that fit, all of them in use unless they conflict. kErrFailure: there is none.
    static HRESULT GetPriceRuleResultsForItemAndCustomer(PriceRules& out, const CItem& item,
                                                         const CName& customer, DateType32 date);
    // Whatever their dates are.
    static HRESULT GetPriceRuleResultsForItem(PriceRules& out, const CItem& item);
    static HRESULT GetPriceRuleResultsForCustomer(PriceRules& out, const CName& customer);

    // These look at the rules that are in use.
    static int32_t HowManyAppliedPriceRules(const PriceRules& rules);
    static bool PriceRulesHaveConflict(const PriceRules& rules);
    // For one unit that is sold; never below zero.
    static BalType ApplyDiscountRules(const BalType& basePrice, const PriceRules& rules);

    // As the line of a sale keeps them.
    static Util::TString WriteNote(const PriceRules& rules);
    static PriceRules ReadNote(const Util::TString& note);
};
