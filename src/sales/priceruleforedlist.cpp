/*
 * Answers a command on the lists of items and names with the price rules that concern the chosen
 * element. The command handler builds a dialog on the stack and runs it; DoModal loads the rules
 * first and opens a window only when there are some. The table then reads its cells from m_rules,
 * and opening a row edits that rule and loads the list again.
 */
#include "src/sales/priceruleforedlist.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/sales/applypricerule.h"

namespace {

constexpr int16_t kLayout = 32330, kTable = 32331;

int32_t ShowRulesFor(const CArguments& arguments, const KXCommandMap*) {
    CItem item;
    CName name;
    // Both are asked for at once, since the pair leads to another dialog, dated today, while one
    // alone gets the list. With neither, nothing opens and the command still returns kOk.
    const bool hasItem = arguments.GetEdListElem("Item", item),
               hasName = arguments.GetEdListElem("Name", name);
    if (hasItem && hasName) {
        CApplyPriceRuleDlg(name.GetRecNum(), item.GetRecNum(), GetSystemDate()).DoModal();
    } else if (hasItem) {
        // The dialog keeps only a reference to its element, so item and name must outlive the
        // modal call, as these locals do.
        CPriceRuleForEdlistDlg(item).DoModal();
    } else if (hasName) {
        CPriceRuleForEdlistDlg(name).DoModal();
    }
    return kOk;
}

const FormsInitialiser kCommand(FormsInitialiser::kPriceRuleButton, [] {
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "price_rules_for", &ShowRulesFor));
});

}  // namespace

void CPriceRuleForEdlistDlg::FillList() {
    const int32_t recNum = m_element.GetRecNum();
    // Needed because the list is loaded again after each edit. An element that is neither item nor
    // name leaves it empty.
    m_rules.clear();
    if (m_element.GetEdListType() == kItemList)
        PriceRuleExecuterBase::GetPriceRuleResultsForItem(m_rules, CItem(recNum));
    if (m_element.GetEdListType() == kNameList)
        PriceRuleExecuterBase::GetPriceRuleResultsForCustomer(m_rules, CName(recNum));
}

int16_t CPriceRuleForEdlistDlg::DoModal() {
    constexpr int32_t kNoRulesFor = 2893;
    // Stays the answer when there are no rules and no window opens.
    int16_t button = kObjCancel;
    FillList();
    if (m_rules.empty()) {
        KXWarnMsgO(0, KX_HERE, kNoRulesFor, false, m_element.GetName());
    } else {
        FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                      {{kTable, FieldEntry::Table(0, &RowsProcedure)}});
    }
    return button;
}

int64_t CPriceRuleForEdlistDlg::Answer(FormWinTag* window, FormEventType event, int16_t) {
    Util::TString title;
    if (event == kFormCreate && FormWinGetTitle(window, title))
        FormWinSetTitle(window, title + m_element.GetName());
    return event == kFormFirstObj ? kTable : 0;
}

std::vector<TableField> CPriceRuleForEdlistDlg::Columns() {
    return {{kFieldTextShown, &CellAt<&Row::name>},
            {kFieldTextShown, &CellAt<&Row::description>},
            {kFieldTextShown, &CellAt<&Row::adjustment>},
            {kFieldTextShown, &CellAt<&Row::from>},
            {kFieldTextShown, &CellAt<&Row::to>}};
}

int64_t CPriceRuleForEdlistDlg::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t) {
    // The cast turns a negative row into a huge number, so one comparison refuses both ends: with
    // 3 rules, -1 and 3 open nothing. The answer 1 to kTableIsEditable keeps cells from being
    // typed in.
    if (message != kTableOpenRow || size_t(w) >= m_rules.size()) return message == kTableIsEditable;
    EditPriceRule(m_rules[size_t(w)].GetPriceRuleId());
    FillList();
    TableReinit(table, 1);
    return 1;
}
