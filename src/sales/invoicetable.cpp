#include "src/sales/invoicetable.h"

#include "host/screenengine/formwindow.h"
#include "host/screenengine/linetable.h"
#include "src/framework/eventtable.h"
#include "src/sales/invoice.h"

namespace {

struct InvoiceTableMessage {
    CInvoiceUI& form;
    TevraTableTag* table;
    int64_t w, l;
    int64_t row;  // the current one
};
using T = InvoiceTableMessage&;

// clang-format off
constexpr EventRow<InvoiceTableMessage> kMessages[] = {
    {kTableValidateRow, [](T m) { return !m.form.OnTableValidateRow(m.table, To<PopValidateRowInfo>(m.w), 0); }},
    {kTableDropWidth,   [](T m) { return m.form.OnTableGetSelectionListWidth(m.table, m.row, int16_t(m.w)); }},
    {kTableDropTabs,    [](T m) { m.form.OnTableGetSelectionListTabStops(m.table, m.row, int16_t(m.l), To<int16_t>(m.w)); }},
    {kTableEntryCount,  [](T m) { return m.form.OnTableGetUserFieldCount(m.table, m.row, int16_t(m.w)); }},
    {kTableEntryText,   [](T m) { m.form.OnTableGetUserFieldLabel(m.table, m.row, int16_t(m.w), To<char>(m.l)); }},
    {kTableEntryValue,  [](T m) { m.form.OnTableGetUserFieldValue(m.table, m.row, int16_t(m.w), To<char>(m.l)); }},
    {kTableEntryJustify,[](T m) { return m.form.OnTableGetSelectionFieldJustification(
                                      m.table, m.row, int16_t(m.w), int16_t(m.l >> 16), int16_t(m.l)); }},
};
// clang-format on
constexpr EventTable kTable(kMessages);

}  // namespace

int64_t InvoiceUITableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    if (!kTable.Serves(message)) return StyleUITableProc(table, message, w, l);
    auto* form = dynamic_cast<CInvoiceUI*>(
        static_cast<CTransactionForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table))));
    return form ? kTable.Serve(message, {*form, table, w, l, table->currentRow}) : 0;
}

// --- The row buffer ---

void InvoiceTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    StyleTableData::AllocateBinders(transaction, row);
    Bind(kColSalesTaxCode, GetLine().SalesTaxCodeBinder());
    ShowRowLink();
}

const RowLinkBlock& InvoiceTableData::GetRowLinkBlock() {
    return m_orderLink;
}

CInvoiceUI::Procedures CInvoiceUI::GetProcedures() const {
    Procedures procedures = CSalesTxnUI::GetProcedures();
    procedures.lines = &InvoiceUITableProc;
    return procedures;
}
StyleTableData* CInvoiceUI::AllocTableBuffer() {
    return new InvoiceTableData(this);
}
CItemTarget* CInvoiceUI::AllocDummyTarget(TargType* line) {
    return new CInvoiceItemTarget(nullptr, line);
}

// --- Rows ---

void CInvoiceUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    CSalesTxnUI::OnTableActivateRow(table, row);
}
void CInvoiceUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CSalesTxnUI::OnTableDataChanged(table, row, column);
}
bool CInvoiceUI::OnTableValidateRow(TevraTableTag*, PopValidateRowInfo*, int32_t) {
    return true;
}
void CInvoiceUI::OnEnterTableField(TevraTableTag* table, int64_t row, int16_t column) {
    CSalesTxnUI::OnEnterTableField(table, row, column);
}

// --- Footer and tax ---

int32_t CInvoiceUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    return CSalesTxnUI::OnInitFooterTable(table, footer);
}
bool CInvoiceUI::ShouldShowTax() {
    return CSalesTxnUI::ShouldShowTax();
}
