#include "src/sales/invoicetable.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/messages.h"
#include "src/sales/invoice.h"

using namespace KxEnumerations;

// --- The row buffer ---

namespace {

// What a line tells of the estimate or sales order that it came from.
constexpr std::pair<LineColumnId, FOBinderVoidStar* (*)(CInvoiceItemTarget&)> kOfInvoiceLines[] = {
    {kColCurrentPercent, [](CInvoiceItemTarget& line) { return line.CurPercentBinder(); }},
    {kColEstimateQuantity, [](CInvoiceItemTarget& line) { return line.EstQuantityBinder(); }},
    {kColEstimateRate, [](CInvoiceItemTarget& line) { return line.EstRateBinder(); }},
    {kColEstimateAmount, [](CInvoiceItemTarget& line) { return line.EstAmountBinder(); }},
    {kColPriorQuantity, [](CInvoiceItemTarget& line) { return line.PrevBilledQuantityBinder(); }},
    {kColPriorRate, [](CInvoiceItemTarget& line) { return line.PrevBilledRateBinder(); }},
    {kColPriorAmount, [](CInvoiceItemTarget& line) { return line.PrevBilledAmountBinder(); }},
    {kColPriorPercent, [](CInvoiceItemTarget& line) { return line.PrevPercentBinder(); }},
    {kColTotalPercent, [](CInvoiceItemTarget& line) { return line.TotalPercentBinder(); }},
    {kColOrdered, [](CInvoiceItemTarget& line) { return line.SalesOrderQuantityBinder(); }},
    {kColInvoiced, [](CInvoiceItemTarget& line) { return line.PrevInvoicedQuantityBinder(); }},
    {kColBackordered, [](CInvoiceItemTarget& line) { return line.BackorderedQtyBinder(); }},
};

}  // namespace

void InvoiceTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    SalesTableData::AllocateBinders(transaction, row);
    auto& line = static_cast<CInvoiceItemTarget&>(GetLine());
    for (const auto& [column, bind] : kOfInvoiceLines) Bind(column, bind(line));
    ShowRowLink();
}

const RowLinkBlock& InvoiceTableData::GetRowLinkBlock() {
    const auto& line = static_cast<CInvoiceItemTarget&>(GetLine());
    m_orderLink = {};
    if (!HasLine() || !line.GetItemFromSalesOrder() || line.GetItem().GetType() == kItemGroupEnd)
        return m_orderLink;
    m_orderLink.text = line.GetLinkedTxDoc();
    m_orderLink.type = "SO2INVTYPE";
    m_orderLink.command.Format("kxw:salesorder?RecordNumber=%u", line.GetLinkedTargRecNum());
    return m_orderLink;
}

CInvoiceUI::Procedures CInvoiceUI::GetProcedures() const {
    Procedures procedures = CSalesTxnUI::GetProcedures();
    procedures.links = &PastDueLinkCallback;
    return procedures;
}
StyleTableData* CInvoiceUI::AllocTableBuffer() {
    return new InvoiceTableData(this);
}
CItemTarget* CInvoiceUI::AllocDummyTarget(TargType* line) {
    return new CInvoiceItemTarget(nullptr, line);
}

CInvoiceItemTarget* CInvoiceUI::GetLineAt(int64_t row) const {
    CTransaction* invoice = GetTransaction();
    return invoice ? static_cast<CInvoiceItemTarget*>(invoice->GetItemTarget(int32_t(row))) : nullptr;
}

// --- Entering a row or a cell ---

void CInvoiceUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    constexpr int16_t kPercentNow = 16, kPercentInAll = 24;
    CInvoiceItemTarget* line = GetLineAt(row);
    if (!line) return;
    CSalesTxnUI::OnTableActivateRow(table, row);
    const ItemTypeType type = line->GetItem().GetType();
    const bool isSold = type <= kItemNonInventory || type == kItemOtherCharge;
    const bool isFixedDiscount = type == kItemDiscount && !line->GetUnitPrice().IsPercent();
    for (int16_t column : {kPercentNow, kPercentInAll}) {
        TableDisableColumn(table, column, false);
        if (line->GetItemFromEst() && (isSold || isFixedDiscount)) TableEnableColumn(table, column);
    }
    ShowButtonsOfCells(table, *line);
}

// Whoever comes back to the line hears again that it bills more than was estimated.
void CInvoiceUI::OnEnterTableField(TevraTableTag* table, int64_t row, int16_t column) {
    if (row < 0) {
        KX_LOG(4, 5)("InvoiceTableCrash: table row index is -1");
        return;
    }
    CSalesTxnUI::OnEnterTableField(table, row, column);
    CInvoiceItemTarget* line = GetLineAt(row);
    if (line && line->GetItemFromEst()) line->SetWarnedQtyAmtGTEst(false);
}

// --- After a cell was changed ---

void CInvoiceUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    constexpr int32_t kEstimateChanged = 763;
    CInvoiceItemTarget* line = GetLineAt(row);
    if (!line) return;
    CSalesTxnUI::OnTableDataChanged(table, row, column);
    line = GetLineAt(row);
    if (!line) return;  // the change has dropped it
    if (line->EstOutOfDate()) KXWarnMsgO(0, KX_HERE, kEstimateChanged);
    if (column == GetQuantityColumnObjID() || column == GetAmountColumnObjID()) {
        CheckWhatIsBilled(*line, column == GetQuantityColumnObjID());
    } else if (column == GetItemColumnObjID()) {
        ItemChanged(table, row, *line);
    }
}

void CInvoiceUI::CheckWhatIsBilled(CInvoiceItemTarget& line, bool isQuantity) {
    constexpr int32_t kAboveEstimate = 832, kBelowNegativeEstimate = 728, kNotAsOrdered = 1304;
    const BalType estimated = line.GetEstAmount();
    if (line.GetItemFromEst() && IsNonZero(estimated) && !line.GetWarnedQtyAmtGTEst()) {
        const bool isNegative = IsGTZero(BalNegate(estimated));
        const BalType more = line.GetAmount() + line.GetPrevBilledAmount() - estimated;
        if (!IsGTZero(isNegative ? BalNegate(more) : more)) return;
        line.SetWarnedQtyAmtGTEst(true);
        KXWarnMsgO(0, KX_HERE, isNegative ? kBelowNegativeEstimate : kAboveEstimate);
    } else if (isQuantity && line.GetItemFromSalesOrder() &&
               IsGTZero(line.GetQuantity())) {  // shown negative
        KXWarnMsgO(0, KX_HERE, kNotAsOrdered);
    }
}

// Another item is no longer the one that was ordered.
void CInvoiceUI::ItemChanged(TevraTableTag* table, int64_t row, CInvoiceItemTarget& line) {
    constexpr int16_t kOrderNumber = 29;
    constexpr uint64_t kAllColumns = ~uint64_t{0};
    TurnOnOffPricingBtn(table, &line);
    HandleItemChangedMsgs(row);
    if (!TableColumnIsVisible(table, kOrderNumber) || GetLineAt(row) != &line) return;
    static_cast<InvoiceTableData*>(static_cast<CTransactionTableData*>(table->rowBuffer))->ShowRowLink();
    TableRedrawFields(table, kAllColumns, row, true);
}

// --- Before a changed row is left ---

static constexpr uint8_t kTells = 1;

bool CInvoiceUI::OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo*, int32_t) {
    constexpr int32_t kNoAmount = 2619;
    CInvoiceItemTarget* line = GetLineAt(table->currentRow);
    if (!line || Sale().IsVoid() || !line->GetItem().IsInventoryOrAssembly()) return true;
    if (!line->GetAmount().HasFigure() && !std::exchange(m_isWarnedOfZeroAmount, true))
        OneTimeMessage(nullptr, kNoAmount, nullptr, nullptr, nullptr);
    const bool isHeld = NumberPrefs().GetSerialNumberBlankWarn() ||
                        IsSerialLotMandatoryCheckApplicable(line->GetItem(), GetTransaction());
    return (AreNumbersValid(*line) || !isHeld) && IsExpirationDateValid(*line);
}

bool CInvoiceUI::IsExpirationDateValid(CInvoiceItemTarget& line) {
    const bool isChecked = NumberPrefs().IsExpirationDateFeatureEnabled() &&
                           !line.GetExpirationDate().IsZero() && line.IsExpDateFieldsDirty();
    return !isChecked || GeneralExpDateValidation(&line, kTells, nullptr);
}

// --- Footer and tax ---

int32_t CInvoiceUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    CSalesTransaction& sale = Sale();
    return InitFooter(
        table, footer,
        {sale.ExternalPaymentsBinder(), sale.RemainingBalanceBinder(), sale.RemainingHomeBalanceBinder()});
}
bool CInvoiceUI::ShouldShowTax() {
    if (Sale().ShouldShowTax()) return true;
    return PrefGetPrefHandle()->GetSalesTaxEnabled() && !Sale().SuppressesTax() &&
           !Sale().GetIsOpeningBalance();
}
