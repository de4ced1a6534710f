#pragma once
// "Applied Price Rules": how the price of a line came about. Until the line is saved the user can tick and
// untick its rules; afterwards he sees those that were recorded with it. A button in the rate cell opens it.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/sales/priceruletable.h"

class CSalesItemTarget;

class CApplyPriceRuleDlg : SmallWindow<CApplyPriceRuleDlg> {
    friend class SmallWindow<CApplyPriceRuleDlg>;

  public:
    explicit CApplyPriceRuleDlg(CSalesItemTarget& line);
    // Only shows what the rules give for that customer and item.
    CApplyPriceRuleDlg(int32_t nameRecNum, int32_t itemRecNum, DateType32 date);
    int16_t DoModal();  // the button that closed it

    // Gives the cell its button when the line has rules, and takes it away otherwise.
    static void TurnOnOffPriceRuleBtn(FormObjTag* cell, CSalesItemTarget* line);
    static void ExecuteShowApplyPriceRulesDlgCommand(FormObjTag* cell);

  private:
    enum Mode { kEditable = 0, kRecorded = 1, kOfItemAndCustomer = 3 };
    // By the label that says it.
    enum ConflictingMessageModeType : int16_t {
        kBasePriceHolds = 32315,
        kOwnPriceHolds = 32320,
        kRulesApply = 32316,
        kRulesConflict = 32317,
        kPriceIsZero = 32319,
    };
    using Row = PriceRuleRow;

    void FillListsFromTarget();
    int32_t AppliedRulesCount() const { return PriceRuleExecuterBase::HowManyAppliedPriceRules(m_rules); }
    Util::TString FormatAmountWithCurrencyCode(const BalType& amount) const;
    void ShowPrices(const BalType& base, const BalType& price, bool isEnteredByUser);
    void ShowHideConflictingMessage(ConflictingMessageModeType message);

    void OnCreate();
    void ShowItemAndCustomer();
    void ShowLine();
    void ShowLastPrice();
    void OnRuleTicked();
    void PriceLine();
    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);

    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_rules.size(); }
    Row RowAt(size_t row) const { return Row(m_rules[row]); }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

    CSalesItemTarget* const m_line = nullptr;
    const CItem m_item;
    const CName m_customer;
    const DateType32 m_date;
    Mode m_mode;
    PriceRules m_rules;  // the line gets them with OK
    FormWinTag* m_window = nullptr;
    Util::TString m_itemName, m_description, m_lastPrice, m_basePrice, m_adjustments, m_price;
};
