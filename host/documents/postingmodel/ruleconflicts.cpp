/*
 * Gathers the names of conflicting price rules and of the items or customers concerned, line by
 * line, then tells them in one text.
 */
#include "host/documents/postingmodel/ruleconflicts.h"

#include "host/documents/postingmodel/saleslines.h"
#include "host/screen/hostresources/filledtext.h"

void RuleConflicts::Add(CSalesItemTarget& line, const char* whose) {
    if (!line.TakeRuleConflict()) return;
    m_those.insert(whose);
    // Sets keep a rule that conflicts on several lines from being named twice.
    for (const PriceRuleItem& rule : line.GetPriceRules()) m_rules.insert(rule.GetName().c_str());
}

Util::TString RuleConflicts::Tell(Text text) const {
    constexpr int16_t kPriceRuleTexts = 14750;
    Util::TString those, rules;
    for (const std::string& name : m_those) AddName(those, name.c_str());
    for (const std::string& name : m_rules) AddName(rules, name.c_str());
    return FilledText(kPriceRuleTexts, text, those, rules);
}
