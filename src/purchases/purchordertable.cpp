// The lines of the purchase order window, with how far each has come, and the totals below them.

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/comparevendors.h"
#include "host/screen/listwindows/itemavailability.h"
#include "host/screen/listwindows/itemvendors.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/currencies.h"
#include "src/purchases/purchasehelper.h"
#include "src/purchases/purchorder.h"
#include "src/sales/finditems.h"
#include "src/styleforms/styletabledata.h"

using namespace KxEnumerations;

namespace {

// Row buffer of the order's table: it joins columns that belong to purchase orders to the values
// of the current line, on top of those the style forms bind for themselves.
class POTableData : public StyleTableData {
  public:
    using StyleTableData::StyleTableData;

    // The base runs first, and only then is the line fetched and bound. The cast expects a
    // CPOItemTarget, which is what AllocDummyTarget makes for this window.
    void AllocateBinders(const CTransaction* transaction, int64_t row) override {
        StyleTableData::AllocateBinders(transaction, row);
        auto& line = static_cast<CPOItemTarget&>(GetLine());
        Bind(kColReceived, line.ReceivedQtyBinder());
        Bind(kColStatus, line.ReceivedStatusBinder());
        Bind(kColBilled, line.BilledQtyBinder());
        Bind(kColClosed, line.ManuallyClosedBinder());
        Bind(kColName, line.NameBinder());
        Bind(kColBackordered, line.BackorderedQtyBinder());
        Bind(kColSalesTaxCode, line.SalesTaxCodeBinder());
        Bind(kColBarcode, line.BarcodeBinder());
    }
};

// Goods that can arrive and be counted in. HasBackorders asks only about these, so a service that
// is still open does not make an order backordered.
bool IsPhysical(const CItem& item) {
    return item.IsInventoryOrAssembly() || item.GetType() == kItemNonInventory;
}
// Wider than IsPhysical by services and other charges. Groups, discounts and subtotals fall
// outside, so callers that want them name them separately.
bool IsBought(const CItem& item) {
    return IsPhysical(item) || item.GetType() == kItemService || item.GetType() == kItemOtherCharge;
}

}  // namespace

StyleTableData* CPurchOrderUI::AllocTableBuffer() {
    return new POTableData(this);
}

// --- Columns ---

void CPurchOrderUI::AddObjectFormats() {
    constexpr int32_t kTick = 1;
    constexpr int16_t kPurchasedItems = 15, kWithStock = 2;
    CStyleUI::AddObjectFormats();
    TevraTableTag* table = GetLineTable();
    TableSetFieldFormat(table, kClosed, kTick, 0);
    TableSetFieldFormat(table, GetPriceColumnObjID(), kFormatPrice | kFormatAmountOrPercent, 0);
    // With enhanced receiving the no-sign flag is left out of the column's format;
    // OnTableGetFormattingInfo still adds it for single cells of bought items and groups.
    TableSetFieldFormat(table, GetQuantityColumnObjID(),
                        kFormatQuantity | (StockPrefs().GetEnhancedInventoryReceiving() ? 0 : kFormatNoSign),
                        0);
    for (int16_t column : {kReceived, kBilled, kBackordered})
        TableSetFieldFormat(table, column, kFormatQuantity, 0);
    TableChangeColumnView(table, GetItemColumnObjID(), kPurchasedItems);
    // The view with stock becomes the default only where stock is kept and may fall below zero;
    // otherwise the default stays as the base left it.
    if (StockPrefs().GetInventory() && !StockPrefs().GetPreventNegativeQOH())
        TableSetDefaultColumnView(table, GetItemColumnObjID(), kWithStock);
    TableSetFtrFieldFormat(table, kHomeTotal, kFormatSignReversed, 0);
}

// Some goods have not come in full.
bool CPurchOrderUI::HasBackorders() const {
    // One line that is short is enough, so the search stops there. With 5 of 5 bolts in and 3 of 4
    // nuts, the nuts give true; an order without lines gives false.
    for (int32_t row = 0; const CPOItemTarget* line = Order().GetOrderLine(row); ++row) {
        if (IsPhysical(line->GetItem()) && !line->GetProgress().IsInFull()) return true;
    }
    return false;
}

// They stand behind those of the template.
void CPurchOrderUI::ShowProgressColumns() {
    const bool isRecorded = Order().GetEditState() != kEditNew;
    const bool hasWarehouse = StockPrefs().IsWarehouseReceiveWorkflowEnabled();
    // The order of this array counts, because the loop puts each column last in turn: the barcode
    // ends up first of the six and the closed tick last. The received quantity also shows on a new
    // order when the warehouse workflow is on.
    const struct {
        int16_t id;
        int32_t titleField;
        bool isShown;
    } columns[] = {
        {kBarcode, 0, StockPrefs().IsBarcodeStyleEnabled()},
        {kBackordered, STYLE_BACKORDERED, isRecorded && HasBackorders()},
        {kReceived, STYLE_RECEIVED, isRecorded || hasWarehouse},
        {kReceivedStatus, STYLE_RECEIVEDSTATUS, hasWarehouse},
        {kBilled, STYLE_BILLED, isRecorded && StockPrefs().GetEnhancedInventoryReceiving()},
        {kClosed, 0, isRecorded},
    };
    TevraTableTag* table = GetLineTable();
    for (const auto& column : columns) {
        // Where the template has no such field, the title is left alone and isShown decides by
        // itself. Where it has one, the field must be on screen too, so a template can hide a
        // column but cannot force one to show.
        const FormField* field = GetFormStyle()->GetFieldManager()->GetFieldByID(column.titleField);
        if (field) TableSetColumnTitle(table, column.id, field->GetTitle(), 0);
        TableSetColumnPosition(table, column.id, int16_t(table->totFields - 1), 0);
        // Both branches act on the column, so one shown earlier is hidden again when its condition
        // no longer holds, for instance once the last goods are in.
        column.isShown && (!field || field->IsOnScreen()) ? TableShowColumn(table, column.id, 1)
                                                          : TableHideColumn(table, column.id, 1);
    }
}

// Flags are only added to what the base returns, never taken away. A row without a line keeps the
// base format as it is.
int32_t CPurchOrderUI::OnTableGetFormattingInfo(TevraTableTag* table, int64_t row, int16_t column) {
    const int32_t format = CStyleUI::OnTableGetFormattingInfo(table, row, column);
    const CItemTarget* line = Order().GetItemTarget(int32_t(row));
    if (!line) return format;
    const bool isBought = IsBought(line->GetItem());
    if (column == GetQuantityColumnObjID() && (isBought || line->GetItem().GetIsGroup()))
        return format | kFormatNoSign;
    return (column == kReceived || column == kBilled) && isBought ? format | kFormatQuantity : format;
}

// --- Rows ---

void CPurchOrderUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    const CItemTarget* line = Order().GetItemTarget(int32_t(row));
    // Leaves before the base is called, so on a row that has no line yet neither the base nor the
    // buttons below react.
    if (!line) return;
    CStyleUI::OnTableActivateRow(table, row);
    const CItem item = line->GetItem();
    // An item decides by its kind: bought items and discounts take a job. Without an item, a
    // wholly blank line still takes one, but a line with only a memo is plain text and does not.
    const bool takesJob =
        item.IsValid() ? IsBought(item) || item.GetType() == kItemDiscount : line->GetMemo().IsEmpty();
    takesJob ? TableEnableColumn(table, kJob) : TableDisableColumn(table, kJob, 0);
    ItemAvailability::TurnOnOffQtyWAvlBtn(TableGetObjHandle(table, GetQuantityColumnObjID()), item,
                                          line->GetUnit(), Order().GetDate(), line->GetSite());
    FormWinSetObjShown(GetHFormWin(), kCompareHint, ItemVendors::AreComparedFor(item));
    CompareVendors::TurnOnOffRateBtn(TableGetObjHandle(table, GetPriceColumnObjID()), item, line->GetUnit(),
                                     Order().GetDate(), line->GetSite(), TVIEW_PURCHORD);
}

void CPurchOrderUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    // The base goes first, and the line is fetched after it, so the checks below see the line as
    // the base left it.
    CStyleUI::OnTableDataChanged(table, row, column);
    const CItemTarget* line = Order().GetItemTarget(int32_t(row));
    if (!line) return;
    // Each follow-up hangs on its own column: a typed price is passed on as a change of the item's
    // cost, a new bin is checked for sharing. Changes in other columns end with the base.
    if (column == GetPriceColumnObjID()) PurchaseHelper().HandleItemCostChanging(int32_t(row), &Order());
    if (column == GetRSBColumnObjID()) WarnOfSharedBin(*line);
}

// Picks the bin by the rule for purchases. ProposeBins calls it too, so a derived window that
// overrides it changes both ways of filling.
int32_t CPurchOrderUI::GetAutoFillRSB(int32_t item, int32_t site,
                                      std::unordered_map<int32_t, BalType>& bins) {
    return SerialNumberQueries::GetAutoFillRecNumForPurchase(item, site, bins);
}

// Sets the bin of every inventory or assembly line anew from the order's site, replacing one that
// was already chosen. Other lines keep what they have.
void CPurchOrderUI::ProposeBins() {
    const CSite site = Order().GetSite();
    for (int32_t row = 0; CItemTarget* line = Order().GetItemTarget(row); ++row) {
        if (!line->GetItem().IsInventoryOrAssembly()) continue;
        // Made afresh for each line, so that the bins of one item are not offered for the next.
        std::unordered_map<int32_t, BalType> bins;
        SerialNumberQueries::GetRSBList(line->GetItem(), site, line->GetSerialNumber(), bins);
        line->SetRSBSite(CSite(GetAutoFillRSB(line->GetItem().GetRecNum(), site.GetRecNum(), bins)));
    }
}

bool CPurchOrderUI::MaybeAddExistingMultipleItems() {
    return FindAndAddItemsToTxn<CPurchOrderUI, CPurchaseOrder, CPOItemTarget>(this, TVIEW_PURCHORD);
}

bool CPurchOrderUI::HasItemBeenUsed(const CItem& item) {
    for (int32_t row = 0; const CItemTarget* line = Order().GetItemTarget(row); ++row) {
        // The validity test keeps an empty item from matching blank lines: asked about no item,
        // the method says false even when the order has rows without one.
        if (item.IsValid() && line->GetItem() == item) return true;
    }
    return false;
}

// --- Below the lines ---

bool CPurchOrderUI::ShouldShowTax() {
    // Suppressed tax still shows when the order itself asks for it. The second call is the order's
    // method, not this one again.
    return !Order().SuppressesTax() || Order().ShouldShowTax();
}

int32_t CPurchOrderUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    constexpr int16_t kMessage = 1, kTaxItem = 4, kTax = 6, kTax1 = 8, kTypedTax1 = 9, kTax2 = 11,
                      kTypedTax2 = 12;
    CPurchaseOrder& order = Order();
    // Each tax total appears twice, once as a shown amount and once as a typed one, but both
    // fields use the same binder. Whichever is on screen, the order holds a single value.
    return TableInitFooter(table, nullptr, footer,
                           {{kMessage, kFieldLongText, order.VendorMsgBinder()},
                            {kTaxItem, kFieldElement, order.TxnSalesTaxItemBinder()},
                            {kTax, kFieldAmountShown, order.TxnSalesTaxTotalBinder()},
                            {kTax1, kFieldAmountShown, order.Tax1TotalBinder()},
                            {kTypedTax1, kFieldAmount, order.Tax1TotalBinder()},
                            {kTax2, kFieldAmountShown, order.Tax2TotalBinder()},
                            {kTypedTax2, kFieldAmount, order.Tax2TotalBinder()},
                            {kTotal, kFieldAmountShown, order.AmountBinder()},
                            {kHomeTotal, kFieldAmountShown, order.HomeAmountBinder()},
                            {kRate, kFieldNumber, order.GetCurrencyHelper()->ExchangeRateBinder()}});
}

void CPurchOrderUI::SetupTableFooterFields() {
    // Each list closes with -1, which has to stay last when a field is added.
    constexpr int16_t kLabels[] = {0, kRateLabel, 14, -1}, kStandout[] = {kTotal, -1};
    SetFontWithColorTableFooterFieldLabels(kLabels);
    SetFontWithColorTableFooterStandoutFields(kStandout);
}

void CPurchOrderUI::RefreshHomeTotal() {
    TableFtrInvalField(GetLineTable(), kHomeTotal, 1, 1);
}

// --- In the vendor's currency ---

CCurrency CPurchOrderUI::CurrencyOfField(int16_t field) const {
    // The home total and the rate are always in home currency. For an order in euros with a dollar
    // home, field 15 gives euros while 16 and 18 give dollars.
    const CCurrency ofOrder = Order().GetCurrencyHelper()->GetCurrency();
    return field == kHomeTotal || field == kRate || ofOrder.IsNotValid()
               ? PrefGetPrefHandle()->GetHomeCurrency()
               : ofOrder;
}

void CPurchOrderUI::SetupMultiCurrencyFields() {
    // Can be called before the line table exists, and then does nothing.
    if (GetLineTable()) ShowRateFields();
}

void CPurchOrderUI::OnExchangeRateChanged() {
    SetupMultiCurrencyFields();
    // The fields are set up either way; only the message about prices is held back while
    // m_isWorkingItself is set.
    if (!m_isWorkingItself) TellThatPricesStay();
}

FOEditCustomStaticTextStyleTag CPurchOrderUI::OnFieldHasCustomStaticText(int16_t objId) {
    return objId == kVendor && HasSeveralCurrencies() ? kAfterLabel : kNoStaticText;
}
bool CPurchOrderUI::OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) {
    // The record number comes from CurrencyOfField, so a currency is filled in for any field asked
    // about and the answer is true.
    currency = CurrencyOfField(objId).GetRecNum();
    return true;
}
