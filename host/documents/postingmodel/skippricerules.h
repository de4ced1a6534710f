#pragma once
// While one of these lives, the lines of its transaction are priced without the price rules. The pattern of a
// batch of invoices is so: the rules are applied to each customer's copy. One transaction at a time.

class CTransaction;

class SkipOnlyPriceRules {
  public:
    explicit SkipOnlyPriceRules(const CTransaction& transaction);
    SkipOnlyPriceRules(const SkipOnlyPriceRules&) = delete;
    ~SkipOnlyPriceRules();
};
