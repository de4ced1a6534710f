// The line table of the template forms: which rows there are, what happened after a cell was changed, which
// columns a kind of line has.

#include "host/screenengine/formwindow.h"
#include "host/screenengine/linetable.h"
#include "host/settingsstore/prefs.h"
#include "src/framework/eventtable.h"
#include "src/framework/resultreporting.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styletabledata.h"

namespace {

struct TableMessage {
    CStyleUI& form;
    TevraTableTag* table;
    int64_t w, l;
    int64_t row;  // the current one
};
using T = TableMessage&;

StyleTableData* Buffer(int64_t word) {
    return static_cast<StyleTableData*>(To<CTransactionTableData>(word));
}
int64_t NewBuffer(CStyleUI& form) {
    StyleTableData* buffer = form.AllocTableBuffer();
    buffer->AllocateBinders(nullptr, 0);
    return reinterpret_cast<int64_t>(static_cast<CTransactionTableData*>(buffer));
}
void BindRow(const TableMessage& m) {
    Buffer(m.l)->AllocateBinders(m.form.GetTransaction(), m.w);
    Buffer(m.l)->isChanged = false;
}
int64_t FreeBuffer(const TableMessage& m) {
    m.form.FreeUnitComboBoxes();
    m.form.FreeSerialOrLotNumberComboBox();
    delete Buffer(m.w);
    return 1;
}

// clang-format off
constexpr EventRow<TableMessage> kTableMessages[] = {
    {kTableCount,        [](T m) { return m.form.OnTableGetItemCount(m.table); }},
    {kTableDescribe,     [](T m) { return !m.form.OnTableGetOffsets(m.table, int16_t(m.w)); }},
    {kTableNewBuffer,    [](T m) { return NewBuffer(m.form); }},
    {kTableBindRow,      [](T m) { BindRow(m); }},
    {kTableClearBuffer,  [](T)   { return 1; }},
    {kTableFreeBuffer,   [](T m) { return FreeBuffer(m); }},
    {kTableIsRowEmpty,   [](T m) { return !Buffer(m.l)->isChanged; }},
    {kTableIsRowDirty,   [](T m) { return Buffer(m.l)->isChanged; }},

    {kTableDrawCell,     [](T m) { m.form.OnTableDrawSpecial(m.table, m.w, To<TableDrawInfoTag>(m.l)); }},
    {kTableCellFormat,   [](T m) { return m.form.OnTableGetFormattingInfo(m.table, m.w, int16_t(m.l)); }},
    {kTableGuideStyle,   [](T m) { return m.form.OnTableGetDrawGuidelineStyle(m.table); }},
    {kTableGuideColour,  [](T m) { return m.form.OnTableGetDrawGuidelineColor(m.table, To<int16_t>(m.w)); }},
    {kTableIsMatch,      [](T m) { return m.form.OnTableGetHighlightLineFlag(m.table, int32_t(m.w), int32_t(m.l)); }},
    {kTableHasStaticText,[](T m) { return m.form.OnTableFieldHasCustomStaticText(m.table, CStyleUI::kTableBody,
                                                                                 int16_t(m.w)); }},
    {kTableStaticText,   [](T m) { return m.form.OnTableGetFieldCustomStaticText(
                                       m.table, CStyleUI::kTableBody, int16_t(m.w), *To<Util::TString>(m.l)); }},
    {kTableCellCurrency, [](T m) { return m.form.OnTableGetFieldCurrencyInfo(
                                       m.table, CStyleUI::kTableBody, int16_t(m.w), *To<int32_t>(m.l)); }},

    {kTableIsEditable,   [](T m) { return !m.form.OnIsEditable(To<uint8_t>(m.w)); }},
    {kTableAddRow,       [](T m) { return m.form.OnTableInsertRow(m.table, m.w, int32_t(m.l)); }},
    {kTableInsertRows,   [](T m) { return m.form.OnTableInsertRow(m.table, m.w, int32_t(m.l)); }},
    {kTableDeleteRows,   [](T m) { return m.form.OnTableDeleteRow(m.table, m.w, int32_t(m.l)); }},
    {kTableDeleteTogether,[](T m) { return m.form.OnTableGetNumToDel(m.table, m.w); }},
    {kTableEnterRow,     [](T m) { m.form.OnTableActivateRow(m.table, m.w); }},
    {kTableEnterCell,    [](T m) { m.form.OnEnterTableField(m.table, m.row, int16_t(m.w)); }},
    {kTableLeaveCell,    [](T m) { m.form.OnExitTableField(m.table, m.row, int16_t(m.w)); }},
    {kTableCellChanged,  [](T m) { m.form.OnTableDataChanged(m.table, m.row, int16_t(m.l)); }},
    {kTableCellRefused,  [](T m) { m.form.OnTableValidateFieldFailed(m.table, int16_t(m.l), HRESULT(m.w)); }},
    {kTableKey,          [](T m) { m.form.OnTableBeforeKey(m.table, int16_t(m.w), To<KeyEvenInfoTag>(m.l)); }},
    {kTableMarginClick,  [](T m) { m.form.OnTableClickInMargin(m.table, m.w, int16_t(m.l)); }},
    {kTableDropWidth,    [](T m) { return m.form.OnTableGetSelectionListWidth(m.table, m.row, int16_t(m.w)); }},
};
// clang-format on
constexpr EventTable kTable(kTableMessages);

}  // namespace

int64_t StyleUITableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = dynamic_cast<CStyleUI*>(
        static_cast<CTransactionForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table))));
    return form ? kTable.Serve(message, {*form, table, w, l, table->currentRow}) : 0;
}

// --- Columns ---

namespace {

constexpr int16_t kColumnKinds[kStyleColumns] = {
    kFieldDate,          kFieldElement,     kFieldCellText,      kFieldCellText,      kFieldDate,
    kFieldCustom,        kFieldCustom,      kFieldCustom,        kFieldCustom,        kFieldCustom,
    kFieldCustom,        kFieldCustom,      kFieldCustom,        kFieldCustom,        kFieldCustom,
    kFieldCustom,        kFieldCustom,      kFieldCustom,        kFieldCustom,        kFieldCustom,
    kFieldElement,       kFieldString,      kFieldQuantity,      kFieldQuantityShown, kFieldUnitPrice,
    kFieldString,        kFieldAmountShown, kFieldString,        kFieldUnitPrice,     kFieldUnitPrice,
    kFieldAmount,        kFieldCheckColumn, kFieldAmountShown,   kFieldQuantity,      kFieldQuantityShown,
    kFieldAmountShown,   kFieldAmountShown, kFieldQuantityShown, kFieldAmountShown,   kFieldAmountShown,
    kFieldQuantityShown, kFieldQuantity,    kFieldElement,       kFieldElement,       kFieldQuantityShown,
    kFieldQuantityShown, kFieldLink,        kFieldLongText,      kFieldLongText,      kFieldTextShown,
    kFieldCellText,      kFieldElement,     kFieldElementAdd,
};

template <int32_t... column>
std::vector<TableField> DescribeColumns(std::integer_sequence<int32_t, column...>) {
    constexpr int16_t kBinder = 8, kValue = 0;
    return {TableField(kColumnKinds[column], column == kColLink ? kValue : kBinder,
                       &StyleTableData::CellOf<column>)...};
}

}  // namespace

bool CStyleUI::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    return TableSetOffsets(table, DescribeColumns(std::make_integer_sequence<int32_t, kStyleColumns>())) == 0;
}

// --- Rows ---

int64_t CStyleUI::OnTableGetItemCount(TevraTableTag*) {
    return GetTransaction()->GetItemTargetCount();
}
int32_t CStyleUI::OnTableGetNumToDel(TevraTableTag*, int64_t row) {
    return GetTransaction()->GetNumTargetsToDelete(int32_t(row));
}
void CStyleUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    if (!GetTransaction()->GetItemTarget(int32_t(row))) return;
    EnableDisableColumns(table, row);
    SetupTaxFields(false);
}
bool CStyleUI::OnTableInsertRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!OnIsEditable()) return false;
    while (count-- > 0) {
        if (FAILED(GetTransaction()->InsertTargetAt(int32_t(row)))) return false;
    }
    return true;
}
bool CStyleUI::OnTableDeleteRow(TevraTableTag*, int64_t row, int32_t) {
    if (std::exchange(m_skipsNextDeletion, false)) return true;
    if (!GetTransaction()->GetItemTarget(int32_t(row))) return true;
    return OnIsEditable() && SUCCEEDED(GetTransaction()->DeleteTargetsAt(int32_t(row), 1));
}
void CStyleUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    static_cast<StyleTableData*>(static_cast<CTransactionTableData*>(table->rowBuffer))->isChanged = true;
    if (column == GetItemColumnObjID()) {
        const int64_t rows = OnTableGetItemCount(table);
        if (rows != TableGetTotRows(table)) TableSetTotRows(table, rows);
        RefreshTableInPlace();
    }
    OnTableActivateRow(table, row);
}
void CStyleUI::OnTableValidateFieldFailed(TevraTableTag*, int16_t, HRESULT code) {
    TxnHandleReturn(code, GetTransaction(), GetHFormWin(), 0);
}
int16_t CStyleUI::OnTableGetSelectionListWidth(TevraTableTag*, int64_t, int16_t) {
    return 0;
}
bool CStyleUI::OnTableBeforeKey(TevraTableTag*, int16_t, KeyEvenInfoTag*) {
    return true;
}
int32_t CStyleUI::OnTableGetFormattingInfo(TevraTableTag*, int64_t, int16_t column) {
    const bool isTurned = column == GetAmountColumnObjID() || column == GetQuantityColumnObjID();
    return isTurned && InvertAmountAndQuantity() ? kFormatSignReversed : 0;
}
void CStyleUI::EnableDisableColumns(TevraTableTag*, int64_t) {}
void CStyleUI::SetTransTarget(CTarget*) {}

void CStyleUI::TargetFieldChanged(CTarget* line) {
    TevraTableTag* table = GetLineTable();
    if (!table) return;
    const int64_t current = TableGetLastActiveRow(table);
    if (current < 0 || GetTransaction()->GetItemTarget(int32_t(current)) != line) TableInval(table, 0, 1);
}
void CStyleUI::HandleBlankMiddleTargetsRemoved(int32_t count) {
    TevraTableTag* hTable = GetLineTable();
    if (!KX_VERIFY(hTable && TableGetTotRows(hTable) >= count)) return;
    m_skipsNextDeletion = true;
    TableDeleteRows(hTable, TableGetTotRows(hTable) - count, count, 0);
}
void CStyleUI::SetRSBDropDown(TevraTableTag*, int64_t, bool) {}
int32_t CStyleUI::GetAutoFillRSB(int32_t, int32_t, std::unordered_map<int32_t, BalType>&) {
    return 0;
}
void CStyleUI::ShowSiteListDropDownUI() {}
void CStyleUI::HideSiteListDropDownUI() {}
void CStyleUI::OnManPartNumChanged(int64_t) {}

CItemTarget* CStyleUI::GetDummyTarget() {
    if (!m_dummyLine) m_dummyLine = AllocDummyTarget(nullptr);
    return m_dummyLine;
}
UOMTxnComboBox* CStyleUI::GetUnitComboBox() {
    return nullptr;
}
UOMQtyComboBox* CStyleUI::GetUnitQtyComboBox() {
    return nullptr;
}
SerialOrLotNumberComboBox* CStyleUI::GetSerialOrLotNumberComboBox() {
    return nullptr;
}
void CStyleUI::FreeUnitComboBoxes() {}
void CStyleUI::FreeSerialOrLotNumberComboBox() {}
void CStyleUI::TellSearchFound() {
    TellRibbon("SearchFound=%d", GetTransaction()->GetSearchMatchCount());
}
