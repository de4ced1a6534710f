/*
 * Turns a price rule into the texts of one table row, and opens a rule for editing by running the
 * general edit command with its record number.
 */
#include "src/sales/priceruletable.h"

#include "host/screen/commandshell/commandmap.h"

PriceRuleRow::PriceRuleRow(const PriceRuleItem& rule)
    : isApplied(rule.GetRuleApplied()),
      name(rule.GetName()),
      description(rule.GetDescription()),
      adjustment(rule.GetRuleStr()),
      from(DateToString(rule.GetPriceRuleFromDate())) {
    // HighDate stands for no end, so such a rule leaves its last cell empty.
    if (rule.GetPriceRuleToDate() != HighDate()) to = DateToString(rule.GetPriceRuleToDate());
}

void EditPriceRule(int32_t id) {
    CArguments arguments;
    arguments.PutString("ListType", "PriceRule");
    arguments.PutEdListElem("RecordNumber", CPriceRule(id));
    arguments.PutBool("Modal", true);
    ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:edit_list_element", arguments));
}
