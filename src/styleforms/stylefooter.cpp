// The footer of a template form's line table: totals and sales tax.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salestransaction.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/accounting/editsalestaxform.h"
#include "src/framework/eventtable.h"
#include "src/framework/formcommands.h"
#include "src/styleforms/cstyleform.h"

namespace {

struct FooterMessage {
    CStyleUI& form;
    TevraTableTag* table;
    int64_t w, l;
};
using F = FooterMessage&;

int64_t PressButton(const FooterMessage& m) {
    if (m.w == m.form.GetEditTaxButtonObjID()) CEditSalesTaxForm::Create(m.form.GetTransaction(), &m.form);
    return 0;
}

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
    {kTableFooterButton,  [](F m) { return PressButton(m); }},
    {kTableCellRefused,   [](F m) { m.form.OnTableValidateFieldFailed(m.table, int16_t(m.l), HRESULT(m.w)); }},
    {kTableHasStaticText, [](F m) { return m.form.OnTableFooterFieldHasCustomStaticText(m.table, int16_t(m.w)); }},
    {kTableStaticText,    [](F m) { return m.form.OnTableFooterGetFieldCustomStaticText(m.table, int16_t(m.w),
                                                                                        *To<Util::TString>(m.l)); }},
};
// clang-format on
constexpr EventTable kFooter(kFooterMessages);

}  // namespace

int64_t StyleUITblFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = dynamic_cast<CStyleUI*>(FormOfWindow(FormWinGetHandleFromTable(table)));
    return form ? kFooter.Serve(message, {*form, table, w, l}) : 0;
}

// Lines are stored negative where the form shows them positive; the totals of tax are signed like the lines.
void CStyleUI::SetupFooterFields(TevraTableTag* table) {
    if (!InvertAmountAndQuantity()) {
        TableSetFtrFieldFormat(table, GetTotalFieldID(), kFormatSignReversed, false);
        return;
    }
    for (int16_t field : {GetTaxAmountID(), GetTax1NonEditFieldID(), GetTax1EditableFieldID(),
                          GetTax2NonEditFieldID(), GetTax2EditableFieldID()})
        TableSetFtrFieldFormat(table, field, kFormatSignReversed, false);
}

// --- Which tax fields show ---

namespace {
void Show(TevraTableTag* table, int16_t field, bool isShown) {
    isShown ? TableFtrShow(table, field) : TableFtrHide(table, field);
}
}  // namespace

void CStyleUI::SetupTaxFields(bool flag) {
    TevraTableTag* table = GetLineTable();
    const bool isShown = ShouldShowTax();
    for (int16_t field : {GetTaxItemLabelID(), GetTaxItemFieldID(), GetTaxItemPercentageID()})
        Show(table, field, isShown && !ACECachedValues::UsingExtendedTaxModel());
    Show(table, GetTaxAmountID(), isShown);
    const int16_t codes = GetSalesTaxCodeColumnObjID();
    isShown || ShouldShowTaxColumnTable() ? TableShowColumn(table, codes, true)
                                          : TableHideColumn(table, codes, true);
    CTransactionForm::SetupTaxFields(flag);
}

FormMgrTag* CStyleUI::GetTotalTaxFormMgrHandle() {
    TevraTableTag* table = GetLineTable();
    return table ? table->footer : nullptr;
}

namespace {

struct TotalFields {
    int16_t shown, editable;  // the same total, to read and to type
};

void HideBoth(FormMgrTag* manager, const TotalFields& fields) {
    FormMgrHideObj(manager, fields.shown);
    FormMgrHideObj(manager, fields.editable);
}
void ShowAnew(FormMgrTag* manager, int16_t field) {
    FormMgrShowObj(manager, field);
    FormMgrRefreshObj(manager, field);
}
void ShowOne(FormMgrTag* manager, const TotalFields& fields, bool readOnly, bool isEnabled) {
    FormMgrHideObj(manager, readOnly ? fields.editable : fields.shown);
    ShowAnew(manager, readOnly ? fields.shown : fields.editable);
    if (readOnly) return;
    isEnabled ? FormMgrEnableObj(manager, fields.editable) : FormMgrDisableObj(manager, fields.editable);
}

}  // namespace

void CStyleUI::SetupTax1TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxes, bool readOnly) {
    const TotalFields fields{GetTax1NonEditFieldID(), GetTax1EditableFieldID()};
    if (!ACECachedValues::UsingExtendedTaxModel() || taxes > maxFields) {
        HideBoth(manager, fields);
        ShowAnew(manager, GetTaxAmountID());
        return;
    }
    FormMgrHideObj(manager, GetTaxAmountID());
    ShowOne(manager, fields, readOnly, taxes != 0);
}

void CStyleUI::SetupTax2TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxes, bool readOnly) {
    constexpr int32_t kSecond = 2;
    const TotalFields fields{GetTax2NonEditFieldID(), GetTax2EditableFieldID()};
    if (maxFields < kSecond || taxes > maxFields) {
        HideBoth(manager, fields);
    } else {
        ShowOne(manager, fields, readOnly, taxes >= kSecond);
    }
}

// --- The lines follow the tax code of the customer ---

namespace {

// A billed cost without an item is taxed or not as somebody has chosen, and has no code when it isn't.
CSalesTaxCode CodeForLine(const CSalesTaxCode& ofCustomer, const CItemTarget& line) {
    if (ACECachedValues::UsingExtendedTaxModel()) return ofCustomer;
    if (line.GetItem().IsNotValid()) {
        if (line.GetSalesTaxCode().IsNotValid()) return {};
        return ofCustomer.IsValid() ? ofCustomer : SalesPrefs().GetDefaultTaxableCode();
    }
    const CSalesTaxCode ofItem = line.GetItem().GetSalesTaxCode();
    const bool staysUntaxed = ofItem.IsValid() && !ofItem.GetIsTaxable() && ofCustomer.GetIsTaxable();
    return ofCustomer.IsValid() && !staysUntaxed ? ofCustomer : ofItem;
}

}  // namespace

void CStyleUI::UpdateSalesTaxCodes() {
    constexpr int32_t kCodesChange = 2162;
    CTransaction& transaction = *GetTransaction();
    const CSalesTaxCode ofCustomer = transaction.GetSalesTaxCode();
    if (!ShouldShowTax() || (ACECachedValues::UsingExtendedTaxModel() && ofCustomer.IsNotValid())) return;
    bool isAnyChanged = false;
    CSalesTaxCode above = ofCustomer;  // which the markup on costs keeps to
    {
        const LinesEdit edit(&transaction);
        for (int32_t row = 0; row < transaction.GetItemTargetCount(); ++row) {
            CItemTarget* line = transaction.GetItemTarget(row);
            const CItem& item = line->GetItem();
            if (item.IsValid() ? !item.UsesSalesTaxCodes() : line->GetAccnt().IsNotValid()) continue;
            const CSalesTaxCode code = IsMarkupOnCosts(*line) ? above : CodeForLine(ofCustomer, *line);
            above = code;
            if (line->GetSalesTaxCode() == code) continue;
            line->SetSalesTaxCode(code);
            isAnyChanged = true;
        }
    }
    if (!isAnyChanged) return;
    FormWinRefreshObj(GetHFormWin(), GetTableObjID());
    OneTimeMessage(nullptr, kCodesChange, GetWindow(), nullptr, nullptr);
}

// --- Fonts and colours of its fields, shared by all windows ---

namespace {

struct FooterFace {
    int32_t height, weight;
    int16_t colour;
    HFONT font = nullptr;
};
FooterFace g_labels{-7, 0, 81}, g_values{-10, 400, 82}, g_standouts{-12, 700, 68}, g_taxes{-9, 400, 83};

constexpr int16_t kEndOfFields = -1;

int32_t SetFace(CStyleUI& form, FooterFace& face, const int16_t* fields) {
    if (!face.font) {
        LOGFONTA look{};
        look.lfHeight = face.height;
        look.lfWeight = face.weight;
        Util::CopyText(look.lfFaceName, sizeof look.lfFaceName, "Arial");
        face.font = GDrawCreateFont(&look);
    }
    if (!face.font) return 0;
    int32_t count = 0;
    for (; fields[count] != kEndOfFields; ++count)
        form.TxnTableFooterObjSetFontWithColor(form.GetTableObjID(), fields[count], face.font, face.colour);
    return count;
}

}  // namespace

int32_t CStyleUI::SetFontWithColorTableFooterFieldLabels(const int16_t* fields) {
    return SetFace(*this, g_labels, fields);
}
int32_t CStyleUI::SetFontWithColorTableFooterFieldValues(const int16_t* fields) {
    return SetFace(*this, g_values, fields);
}
int32_t CStyleUI::SetFontWithColorTableFooterStandoutFields(const int16_t* fields) {
    return SetFace(*this, g_standouts, fields);
}
int32_t CStyleUI::SetFontWithColorTableFooterTaxFields(const int16_t* fields) {
    return SetFace(*this, g_taxes, fields);
}

char* GetTaxPercentString(char* text, TEditTag* edit) {
    constexpr int16_t kTexts = 1000, kRate = 181;
    BalType rate = BalType_ZERO_PCT;
    if (auto* sale = dynamic_cast<CSalesTransaction*>(edit ? edit->transaction : nullptr))
        sale->GetSalesTaxRate(rate);
    Util::TString label = HostText(kTexts, kRate);
    ParamString(label, Money2Str(rate, kMoneySignOff));
    Util::CopyText(text, kTaxPercentSize, label);
    return text;
}
