// The footer of a template form's line table: totals and sales tax.

#include "host/screenengine/formwindow.h"
#include "host/screenengine/linetable.h"
#include "src/framework/eventtable.h"
#include "src/styleforms/cstyleform.h"

namespace {

struct FooterMessage {
    CStyleUI& form;
    TevraTableTag* table;
    int64_t w, l;
};
using F = FooterMessage&;

int64_t Describe(const FooterMessage& m) {
    const int32_t answer = m.form.OnInitFooterTable(m.table, int16_t(m.w));
    m.form.SetupFooterFields(m.table);
    return answer;
}

// clang-format off
constexpr EventRow<FooterMessage> kFooterMessages[] = {
    {kTableDescribe,      [](F m) { return Describe(m); }},
    {kTableIsEditable,    [](F m) { return !m.form.OnIsEditable(To<uint8_t>(m.w)); }},
    {kTableCellChanged,   [](F m) { m.form.OnDataChanged(int16_t(m.l)); }},
    {kTableCellRefused,   [](F m) { m.form.OnTableValidateFieldFailed(m.table, int16_t(m.l), HRESULT(m.w)); }},
    {kTableHasStaticText, [](F m) { return m.form.OnTableFieldHasCustomStaticText(m.table, CStyleUI::kTableFooter,
                                                                                  int16_t(m.w)); }},
    {kTableStaticText,    [](F m) { return m.form.OnTableGetFieldCustomStaticText(
                                        m.table, CStyleUI::kTableFooter, int16_t(m.w), *To<Util::TString>(m.l)); }},
    {kTableCellCurrency,  [](F m) { return m.form.OnTableGetFieldCurrencyInfo(
                                        m.table, CStyleUI::kTableFooter, int16_t(m.w), *To<int32_t>(m.l)); }},
};
// clang-format on
constexpr EventTable kFooter(kFooterMessages);

}  // namespace

int64_t StyleUITblFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = dynamic_cast<CStyleUI*>(
        static_cast<CTransactionForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table))));
    return form ? kFooter.Serve(message, {*form, table, w, l}) : 0;
}

void CStyleUI::SetupFooterFields(TevraTableTag*) {}
void CStyleUI::SetupTaxFields(bool flag) {
    CTransactionForm::SetupTaxFields(flag);
}
FormMgrTag* CStyleUI::GetTotalTaxFormMgrHandle() {
    TevraTableTag* table = GetLineTable();
    return table ? table->footer : nullptr;
}
void CStyleUI::SetupTax1TotalField(FormMgrTag*, int32_t, int32_t, bool) {}
void CStyleUI::SetupTax2TotalField(FormMgrTag*, int32_t, int32_t, bool) {}
void CStyleUI::UpdateSalesTaxCodes() {}
int32_t CStyleUI::SetFontWithColorTableFooterFieldLabels(const int16_t*) {
    return 0;
}
int32_t CStyleUI::SetFontWithColorTableFooterFieldValues(const int16_t*) {
    return 0;
}
int32_t CStyleUI::SetFontWithColorTableFooterStandoutFields(const int16_t*) {
    return 0;
}
int32_t CStyleUI::SetFontWithColorTableFooterTaxFields(const int16_t*) {
    return 0;
}
