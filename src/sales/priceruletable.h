#pragma once
// What the two windows that list price rules share: a row for each rule, and a double click that edits it.

#include "host/books/catalogmodel/pricerule.h"

struct PriceRuleRow {
    PriceRuleRow() = default;
    explicit PriceRuleRow(const PriceRuleItem& rule);

    uint8_t isApplied = 0;
    Util::TString name, description, adjustment, from, to;
};

void EditPriceRule(int32_t id);  // in the window of its list
