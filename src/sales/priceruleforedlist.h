#pragma once
// The window that lists the price rules of one item or customer. The lists of items and names open it with
// the command "kxw:price_rules_for".

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/sales/priceruletable.h"

class CPriceRuleForEdlistDlg : SmallWindow<CPriceRuleForEdlistDlg> {
    friend class SmallWindow<CPriceRuleForEdlistDlg>;

  public:
    explicit CPriceRuleForEdlistDlg(const CAbstractEdListElement& element) : m_element(element) {}
    int16_t DoModal();  // the button that closed it; without rules it only says so

  private:
    using Row = PriceRuleRow;
    void FillList();
    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);
    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_rules.size(); }
    Row RowAt(size_t row) const { return Row(m_rules[row]); }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

    const CAbstractEdListElement& m_element;
    PriceRules m_rules;
};
