#include "src/sales/applypricerule.h"

#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salestransaction.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"

namespace {

constexpr int16_t kLayout = 32300, kTable = 32305, kLastPriceLabel = 32308, kLastPrice = 32309,
                  kBasePrice = 32310, kAdjustments = 32311, kPriceLabel = 32312, kOwnPriceLabel = 32313,
                  kPrice = 32314, kLearnMore = 32318, kAppliedColumn = 32325, kItemName = 32306,
                  kDescription = 32307;

// The current one of the table whose cell it is.
CSalesItemTarget* LineOfCell(FormObjTag* cell) {
    CTransactionForm* form = FormOfWindow(FormWinGetHandleFromTable(cell->table));
    const auto row = int32_t(cell->table->currentRow);
    return form ? dynamic_cast<CSalesItemTarget*>(form->GetTransaction()->GetItemTarget(row)) : nullptr;
}

}  // namespace

// --- The button ---

void CApplyPriceRuleDlg::TurnOnOffPriceRuleBtn(FormObjTag* hButtonFormObj, CSalesItemTarget* pSalesTarget) {
    const bool hasRules = SalesPrefs().GetEnhancedPricing() && KX_VERIFY(hButtonFormObj) &&
                          KX_VERIFY(pSalesTarget) && pSalesTarget->GetItem().IsValid() &&
                          !pSalesTarget->GetPriceRules().empty();
    if (!hasRules) return DestroyFieldButton(hButtonFormObj, 1);
    constexpr int32_t kRulesInUse = 5253, kNoRules = 5254;
    static const HBITMAP rulesInUse = LoadImageA(GetTabrixInstance(), kRulesInUse),
                         noRules = LoadImageA(GetTabrixInstance(), kNoRules);
    const bool usesRules = !pSalesTarget->MayChoosePriceRules() ||
                           PriceRuleExecuterBase::HowManyAppliedPriceRules(pSalesTarget->GetPriceRules()) > 0;
    CreateFieldButton(hButtonFormObj, &ExecuteShowApplyPriceRulesDlgCommand, 0,
                      usesRules ? rulesInUse : noRules);
}

// What is being typed in the cell counts as the user's own price.
void CApplyPriceRuleDlg::ExecuteShowApplyPriceRulesDlgCommand(FormObjTag* hButtonFormObj) {
    if (!KX_VERIFY(hButtonFormObj) || hButtonFormObj->procedure(hButtonFormObj, kObjMsgStore, 1, 0) != 0)
        return;
    CSalesItemTarget* pSalesItemTarg = LineOfCell(hButtonFormObj);
    if (!KX_VERIFY(pSalesItemTarg)) return;
    pSalesItemTarg->AddRef();  // another program's change may empty the window meanwhile
    if (CApplyPriceRuleDlg(*pSalesItemTarg).DoModal() == kObjOk)
        TurnOnOffPriceRuleBtn(hButtonFormObj, pSalesItemTarg);
    pSalesItemTarg->Release();
}

// --- The window ---

CApplyPriceRuleDlg::CApplyPriceRuleDlg(CSalesItemTarget& line)
    : m_line(&line), m_item(line.GetItem()), m_mode(line.MayChoosePriceRules() ? kEditable : kRecorded) {}

CApplyPriceRuleDlg::CApplyPriceRuleDlg(int32_t nameRecNum, int32_t itemRecNum, DateType32 date)
    : m_item(itemRecNum), m_customer(nameRecNum), m_date(date), m_mode(kOfItemAndCustomer) {}

int16_t CApplyPriceRuleDlg::DoModal() {
    FillListsFromTarget();
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                  {{kItemName, kFieldTextShown, &m_itemName},
                   {kDescription, kFieldTextShown, &m_description},
                   {kLastPrice, kFieldTextShown, &m_lastPrice},
                   {kTable, FieldEntry::Table(0, &RowsProcedure)},
                   {kBasePrice, kFieldTextShown, &m_basePrice},
                   {kAdjustments, kFieldTextShown, &m_adjustments},
                   {kPrice, kFieldTextShown, &m_price}});
    if (button == kObjOk) PriceLine();
    return button;
}

// Recorded rules did not make a price that was typed, or one that is the item's own.
void CApplyPriceRuleDlg::FillListsFromTarget() {
    if (!m_line) {
        PriceRuleExecuterBase::GetPriceRuleResultsForItemAndCustomer(m_rules, m_item, m_customer, m_date);
        return;
    }
    m_rules = m_line->GetPriceRules();
    const bool areUnused =
        m_line->HasOwnPrice() || m_line->GetUOMProperUnitPrice() == m_line->GetPriceByRules({});
    if (m_mode != kRecorded || !areUnused) return;
    for (PriceRuleItem& rule : m_rules) rule.SetRuleApplied(false);
}

Util::TString CApplyPriceRuleDlg::FormatAmountWithCurrencyCode(const BalType& amount) const {
    const Util::TString text = Money2Str(amount, kMoneyRate);
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return text;
    const CCurrency currency =
        m_line ? m_line->GetTransaction()->GetCurrencyHelper()->GetCurrency() : GetHomeCurrency();
    return text + " " + currency.GetCode();
}

void CApplyPriceRuleDlg::ShowPrices(const BalType& base, const BalType& price, bool isEnteredByUser) {
    m_basePrice = FormatAmountWithCurrencyCode(base);
    m_adjustments = FormatAmountWithCurrencyCode(Bal2Qnty(price) - Bal2Qnty(base));
    m_price = FormatAmountWithCurrencyCode(price);
    FormWinSetObjShown(m_window, kPriceLabel, !isEnteredByUser);
    FormWinSetObjShown(m_window, kOwnPriceLabel, isEnteredByUser);
}

void CApplyPriceRuleDlg::ShowHideConflictingMessage(ConflictingMessageModeType message) {
    for (int16_t label : {kBasePriceHolds, kOwnPriceHolds, kRulesApply, kRulesConflict, kPriceIsZero})
        FormWinSetObjShown(m_window, label, label == message);
    FormWinSetObjShown(m_window, kLearnMore, message == kRulesConflict);
}

void CApplyPriceRuleDlg::OnCreate() {
    const bool isEditable = m_mode == kEditable;
    if (!isEditable) TableDisableColumn(FormWinGetObjRefHandle(m_window, kTable), kAppliedColumn, 0);
    for (int16_t button : {kObjOk, kObjCancel}) FormWinSetObjShown(m_window, button, isEditable);
    FormWinSetObjShown(m_window, kObjClose, !isEditable);
    m_itemName = m_item.GetName();
    m_line ? ShowLine() : ShowItemAndCustomer();
}

void CApplyPriceRuleDlg::ShowItemAndCustomer() {
    constexpr int16_t kPriceRuleTexts = 14750, kNoneApplied = 1;
    m_description = m_item.GetLongDesc();
    const BalType base = m_item.GetSalesPrice();
    ShowPrices(base, PriceRuleExecuterBase::ApplyDiscountRules(base, m_rules), false);
    if (m_rules.empty() || AppliedRulesCount() > 0) return;
    FormWinSetObjTitle(m_window, kRulesConflict, HostText(kPriceRuleTexts, kNoneApplied));
    ShowHideConflictingMessage(kRulesConflict);
}

void CApplyPriceRuleDlg::ShowLine() {
    const BalType base = m_line->GetPriceByRules({}), price = m_line->GetUOMProperUnitPrice();
    const bool isOwn = m_line->HasOwnPrice(), usesRules = AppliedRulesCount() > 0;
    m_description = m_line->GetMemo();
    ShowPrices(base, price, m_mode == kEditable ? isOwn : !usesRules && price != base);
    ShowLastPrice();
    if (m_mode != kEditable) return;
    if (usesRules) return ShowHideConflictingMessage(IsNonZero(price) ? kRulesApply : kPriceIsZero);
    ShowHideConflictingMessage(isOwn ? kOwnPriceHolds : kBasePriceHolds);
}

void CApplyPriceRuleDlg::ShowLastPrice() {
    const BalType last = CSalesTransaction::GetLastPriceSoldForItemCustomer(m_item, CName());
    if (!last.HasFigure()) return;
    const CCurrencyHelper& currency = *m_line->GetTransaction()->GetCurrencyHelper();
    m_lastPrice = FormatAmountWithCurrencyCode(
        currency.PriceFromHome(ConvertRateFromBaseUnitToRelatedUnit(last, m_line->GetUnit())));
    for (int16_t object : {kLastPriceLabel, kLastPrice}) FormWinShowObj(m_window, object);
}

void CApplyPriceRuleDlg::OnRuleTicked() {
    const BalType price = m_line->GetPriceByRules(m_rules);
    const bool haveConflict = PriceRuleExecuterBase::PriceRulesHaveConflict(m_rules);
    const bool keepsOwn = AppliedRulesCount() == 0 && m_line->HasOwnPrice();
    ShowPrices(m_line->GetPriceByRules({}), keepsOwn ? m_line->GetUOMProperUnitPrice() : price, keepsOwn);
    if (haveConflict) m_adjustments = m_price = "---";
    for (int16_t field : {kBasePrice, kAdjustments, kPrice}) FormWinRefreshObj(m_window, field);
    FormWinSetObjEnabled(m_window, kObjOk, !haveConflict);
    if (haveConflict) return ShowHideConflictingMessage(kRulesConflict);
    if (AppliedRulesCount() == 0)
        return ShowHideConflictingMessage(keepsOwn ? kOwnPriceHolds : kBasePriceHolds);
    ShowHideConflictingMessage(IsNonZero(price) ? kRulesApply : kPriceIsZero);
}

void CApplyPriceRuleDlg::PriceLine() {
    m_line->SetPriceRules(m_rules);
    if (AppliedRulesCount() > 0 || !m_line->HasOwnPrice()) m_line->ReApplyPriceRulesToTarget();
}

int64_t CApplyPriceRuleDlg::Answer(FormWinTag* window, FormEventType event, int16_t object) {
    m_window = window;
    if (event == kFormCreate) OnCreate();
    if (event == kFormObjClick && object == kLearnMore)
        ExecuteCommand(
            "kxw:kxhelp?action=show&hapid=HAP_ADV_PRICING_RULE_CONFLICTS&scope=topic&mode=default");
    return event == kFormFirstObj ? kTable : 0;
}

// --- Its table ---

std::vector<TableField> CApplyPriceRuleDlg::Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isApplied>},
            {kFieldTextShown, &CellAt<&Row::name>},
            {kFieldTextShown, &CellAt<&Row::description>},
            {kFieldTextShown, &CellAt<&Row::adjustment>}};
}

int64_t CApplyPriceRuleDlg::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    if (message == kTableIsEditable) return m_mode != kEditable || size_t(w) >= m_rules.size();
    if (size_t(w) >= m_rules.size()) return 0;
    if (message == kTableCellChanged && l == kAppliedColumn) {
        m_rules[size_t(w)].SetRuleApplied(static_cast<const Row*>(table->rowBuffer)->isApplied != 0);
        OnRuleTicked();
    }
    if (message != kTableOpenRow || m_mode == kRecorded) return 0;
    EditPriceRule(m_rules[size_t(w)].GetPriceRuleId());
    if (m_mode == kOfItemAndCustomer) {
        FillListsFromTarget();
        TableReinit(table, 1);
        ShowItemAndCustomer();
        for (int16_t field : {kBasePrice, kAdjustments, kPrice}) FormWinRefreshObj(m_window, field);
    }
    return 1;
}
