/*
 * Runs the window of a sales order on top of what the windows of sales share. Most overrides let
 * the base class act first and then add what an order has besides: closing, invoiced and
 * backordered quantities, picking, prepayments and links to purchase orders. UpdateDisplay is the
 * centre of what is shown, and calls the helpers for stamps, prepayments and columns. The order
 * reports changes of its invoiced state by a callback, which is registered on creation and must be
 * taken back on destruction. The strip of commands is kept in step through short texts of keys and
 * values.
 */
#include "src/sales/salesorder.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/viewtable.h"
#include "src/framework/notifications.h"
#include "src/sales/salesforms.h"
#include "src/sales/salestable.h"

// Good for one use: the next UpdateDisplay of a sales order window takes it and clears it.
bool g_bSalesOrderFromEstimate = false;

namespace {

// The first and last pick stamps bound the range that is hidden before a new stamp is shown. A
// stamp added to kPickStamps has to lie within it, or it would stay on screen once shown.
constexpr int16_t kClosedBox = 30077, kInFullStamp = 30078, kClosedStamp = 30079, kFirstPickStamp = 30094,
                  kLastPickStamp = 30107;
constexpr int16_t kClosedColumn = 15, kPickedColumns[] = {32, 33}, kOtherColumns[] = {8, 10};

// By the status of the warehouse.
constexpr std::pair<int32_t, int16_t> kPickStamps[] = {
    {1, 30094}, {2, 30094},  {3, 30098},  {4, 30098},  {5, 30097},  {6, 30099},  {7, 30100},  {8, 30100},
    {9, 30095}, {40, 30102}, {44, 30104}, {45, 30105}, {46, 30103}, {50, 30107}, {65, 30106},
};

// Goods that can be shipped, whether or not their stock is counted. Other items do not matter for
// backorders.
bool IsPhysicalItem(const CItem& item) {
    return item.IsInventoryOrAssembly() || item.GetType() == KxEnumerations::kItemNonInventory;
}

// Adds to the usual cells of a sales line those that exist only in an order, and the link to the
// line's purchase order.
class SalesOrderTableData : public SalesTableData {
  public:
    using SalesTableData::SalesTableData;

    void AllocateBinders(const CTransaction* transaction, int64_t row) override {
        SalesTableData::AllocateBinders(transaction, row);
        auto& line = static_cast<CSalesOrderItemTarget&>(GetLine());
        Bind(kColClosed, line.ManuallyClosedBinder());
        Bind(kColInvoiced, line.InvoicedQtyBinder());
        Bind(kColBackordered, line.BackorderedQtyBinder());
        // Assigned in both cases, so that no link of an earlier row remains if the buffer is
        // filled again.
        m_link = SalesPrefs().IsSOPOLinkFeatureEnabled() ? LinkOf(line) : RowLinkBlock();
    }

  private:
    static RowLinkBlock LinkOf(const CSalesOrderItemTarget& line) {
        RowLinkBlock link;
        const uint32_t purchaseOrder = line.GetItemPORecNum();
        // Record number 0 means that no purchase order belongs to the line, and the cell gets no
        // link.
        if (!purchaseOrder) return link;
        link.text = line.GetItemPONumber();
        // A purchase order without a number still needs some text to carry the link.
        if (link.text.IsEmpty()) link.text = "-";
        link.type = "SO2POTYPE";
        // For record 42 this gives "kxw:purchord?MasterRecordNumber=42".
        link.command.Format("kxw:purchord?MasterRecordNumber=%u", purchaseOrder);
        return link;
    }
};

}  // namespace

HWND EditSalesOrder(TEditTag* edit, uint32_t recNum) {
    return ShowStyleForm(NewSalesForm<CSalesOrderUI, CSalesOrder>(edit, recNum), recNum);
}

// The closed box is tied to the order's own flag; the base class knows all other fields.
FieldEntry CSalesOrderUI::GetOwnField(int16_t objId) {
    return objId == kClosedBox ? FieldEntry(kFieldCheck, Order().ClosedBinder())
                               : CSalesTxnUI::GetOwnField(objId);
}

// --- Its life ---

bool CSalesOrderUI::OnCreate() {
    const bool isMade = CSalesTxnUI::OnCreate();
    // The callback points to this window, so OnDestroy has to take back exactly the same one.
    Order().AdviseInvoiced(CBFunctor0(this, &CSalesOrderUI::OnInvoicedStatusChanged));
    FormWinAcceptBarcodes(GetHFormWin());
    ShowStrip();
    return isMade;
}

void CSalesOrderUI::OnDestroy() {
    // Taken back before the base class clears up, so that the order can't call a window that is
    // being destroyed.
    Order().UnadviseInvoiced(CBFunctor0(this, &CSalesOrderUI::OnInvoicedStatusChanged));
    CSalesTxnUI::OnDestroy();
}

FormCloseActionType CSalesOrderUI::OnClose() {
    CNotifyNudgeHighlighter(nullptr, "SalesOrderClose").NotifyAll();
    return CTransactionForm::OnClose();
}

void CSalesOrderUI::OnWinActivate(bool active) {
    if (active) PrepaymentsDBManager::InitiateDelayedRollback(TVIEW_SALESORDER);
}

bool CSalesOrderUI::OnGetData() {
    if (!CSalesTxnUI::OnGetData()) return false;
    UpdateAttachmentButton();
    const CSalesOrder& order = Order();
    Util::TString state;
    // "Disabled" is 1 for an order that is not recorded yet, with record number 0, and for one
    // already invoiced.
    state.Format("email=%d;print=%d;closed=%d;Disabled=%d;AmntInclTax=%d", GetToBeSent(),
                 order.GetToPrintFlag(), order.GetClosed(), !order.GetRecNum() || order.GetInvoiced(),
                 CanUseAmountsIncludeTax() && order.GetAmountsIncludeTax());
    TellRibbon(state);
    if (SalesPrefs().IsPrePaymentFeatureEnabled("RECV_PMT_ENABLE_UI"))
        CNotifyNudgeHighlighter(GetWindow(), "SOEstPrePayments").NotifyAll();
    if (SalesPrefs().IsSOPOLinkFeatureEnabled())
        CNotifyNudgeHighlighter(GetWindow(), "OpenPurchaseOrderFromSO").NotifyAll();
    return true;
}

// --- Changing it ---

bool CSalesOrderUI::IsInOpenWindow(TViewType view, LinkTypeType link) const {
    uint16_t layout = 0;
    HINSTANCE module = nullptr;
    TViewToForm(view, &layout, &module);
    const HWND window = FindOurWindow(kFormWindow, layout, module);
    const TEditTag* edit =
        window && IsWindowVisible(window) ? StyleGetTEdit(FormWinHandleFromWindow(window)) : nullptr;
    return edit && Order().GetRecNum() && FindLinkedTransaction(*edit->t, link, Order().GetRecNum());
}

// What is open in another window shows its lines as they were. Who may not change it anyway hears that.
bool CSalesOrderUI::OnIsEditable(uint8_t* unused) {
    constexpr int32_t kInvoiceIsOpen = 1350, kPurchaseOrderIsOpen = 3092;
    const bool isShown = SalesPrefs().IsSOPOLinkFeatureEnabled();  // which purchase order belongs to a line
    // The invoice is looked for first, so if both windows are open the message names the invoice.
    // Purchase orders matter only while links are shown in the lines.
    const int32_t refusal = IsInOpenWindow(TVIEW_INVOICE, kLinkOrderInvoice) ? kInvoiceIsOpen
                            : isShown && IsInOpenWindow(TVIEW_PURCHORD, kLinkOrderOrder)
                                ? kPurchaseOrderIsOpen
                                : 0;
    if (!refusal) return CSalesTxnUI::OnIsEditable(unused);
    if (SUCCEEDED(Order().CanPerform(kActionChange, true))) KXWarnMsgO(0, KX_HERE, refusal);
    return false;
}

void CSalesOrderUI::OnDataChanged(int16_t objId) {
    CSalesTxnUI::OnDataChanged(objId);
    // A new customer can change the address for e-mail and much of what is shown. The base class
    // has to take over the change before either is renewed.
    if (objId == GetNameFieldObjID()) {
        PrefillToBeEmailed();
        UpdateDisplay(false);
    }
}

// What the user is entering stays, and is shown with what has become of the order meanwhile.
void CSalesOrderUI::OnTransChanged(const CNotifyDataTransChanged* data) {
    // All of it must hold for the gentle way: the order was merely touched, it is the one in this
    // window, and it has unsaved entries. Without such entries the base class handles the notice
    // like any other.
    const bool isTouched = data->kind == kTransTouched && data->recNum == Order().GetRecNum();
    isTouched&& Order().HasChanged() ? Order().LinksChanged() : CSalesTxnUI::OnTransChanged(data);
}

int32_t CSalesOrderUI::OnUndo() {
    const int32_t result = CSalesTxnUI::OnUndo();
    // Undoing may bring back another closed state, so the stamps, the ticks in the lines and the
    // strip are all renewed.
    DisplaySOStatus(true);
    TellRibbon("closed=%d;", Order().GetClosed());
    return result;
}

// --- What it shows ---

void CSalesOrderUI::UpdateDisplay(bool templateChanged) {
    CSalesTxnUI::UpdateDisplay(templateChanged);
    // Once prepayments are applied, the customer can't be changed, since that money was received
    // from this one.
    const bool isPrepaid = HasPrepayments() && IsGTZero(Order().GetPrepaymentsApplied());
    FormWinSetObjEnabled(GetHFormWin(), GetNameFieldObjID(), !isPrepaid);
    DisplaySOStatus(false);
    ShowPrepaymentFields();
    PopulatePriceLevelUIField();
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), &Order());
    HideUnusedColumns();
    // Reads the flag and clears it in one step. UpdateDisplay runs often, for example after each
    // change of customer, and would otherwise pull the window to the front every time.
    if (!std::exchange(g_bSalesOrderFromEstimate, false)) return;
    BringWindowToTop(GetWindow());
    CheckAllQuantities();
}

// At most one kind of stamp is visible: in full, closed, or a pick stamp while the order is open
// and picking is in use. Pick stamps are hidden first because the lookup only ever shows one. The
// closed box needs a recorded order, and is locked once everything is invoiced.
void CSalesOrderUI::DisplaySOStatus(bool refreshTable) {
    FormWinTag* window = GetHFormWin();
    const OrderState state = Order().GetClosingState();
    HideSOLevelPickedStatus();
    if (state == OrderState::kOpen && StockPrefs().IsPickWorkflowEnabled()) GetSOLevelPickedStatus();
    FormWinSetObjShown(window, kInFullStamp, state == OrderState::kInFull);
    FormWinSetObjShown(window, kClosedStamp, state == OrderState::kClosed);
    FormWinSetObjShown(window, kClosedBox, Order().GetRecNum() != 0);
    FormWinSetObjEnabled(window, kClosedBox, state != OrderState::kInFull);
    if (refreshTable) TableInval(GetLineTable(), 0, 0);
}

void CSalesOrderUI::GetSOLevelPickedStatus() {
    const int32_t status = CSalesOrderStatus::GetOrderFulfillmentStatus(&Order());
    // Status 4 shows stamp 30098. A status missing from the table, such as 10, shows none.
    const auto* found = std::ranges::find(kPickStamps, status, &std::pair<int32_t, int16_t>::first);
    if (found != std::end(kPickStamps)) FormWinShowObj(GetHFormWin(), found->second);
}

void CSalesOrderUI::HideSOLevelPickedStatus() {
    // Goes over the whole range, both ends included, and so also over 30096 and 30101, which no
    // status uses.
    for (int16_t stamp = kFirstPickStamp; stamp <= kLastPickStamp; ++stamp)
        FormWinHideObj(GetHFormWin(), stamp);
}

// With titleField 0, or a field the form style doesn't know, the column keeps its title. Otherwise
// it takes the title from the style, even while it is hidden.
void CSalesOrderUI::ShowColumn(int16_t column, bool isShown, int32_t titleField) {
    const FormField* field =
        titleField ? GetFormStyle()->GetFieldManager()->GetFieldByID(titleField) : nullptr;
    if (field) TableSetColumnTitle(GetLineTable(), column, field->GetTitle(), 0);
    isShown ? TableShowColumn(GetLineTable(), column, 1) : TableHideColumn(GetLineTable(), column, 1);
}

void CSalesOrderUI::HideUnusedColumns() {
    CSalesTxnUI::HideUnusedColumns();
    // Closing, invoicing and backorders have no meaning before the order is recorded, so their
    // columns wait for a record number.
    const bool isRecorded = Order().GetRecNum() != 0;
    ShowColumn(kClosedColumn, isRecorded);
    ShowColumn(GetInvoicedQtyColumnObjID(), isRecorded, STYLE_INVOICED);
    ShowColumn(GetBackorderColumnObjID(), isRecorded && CanShowBackorderColumn(), STYLE_BACKORDERED);
    ShowColumn(GetItemPONumberColumnObjID(), SalesPrefs().IsSOPOLinkFeatureEnabled());
    for (int16_t column : kPickedColumns) ShowColumn(column, StockPrefs().IsPickWorkflowEnabled());
}

// Some goods have not gone out in full.
bool CSalesOrderUI::CanShowBackorderColumn() const {
    // The two marks may come from different lines: one line invoiced in full sets the first,
    // another not yet invoiced sets the second, and together they show the column.
    bool hasMoved = false, hasRest = false;
    // The loop has no count; it ends when GetOrderLine gives null for a row past the last line.
    for (int32_t row = 0; const CSalesOrderItemTarget* line = Order().GetOrderLine(row); ++row) {
        if (!IsPhysicalItem(line->GetItem())) continue;
        hasMoved |= line->GetInvoiced() || line->GetManuallyClosed() || IsNonZero(line->GetOpenQty());
        hasRest |= !line->GetInvoiced();
        if (hasMoved && hasRest) return true;
    }
    return false;
}

void CSalesOrderUI::AddObjectFormats() {
    constexpr int32_t kTick = 1;
    CSalesTxnUI::AddObjectFormats();
    TableSetFieldFormat(GetLineTable(), kClosedColumn, kTick);
    // Both quantities are shown with their sign turned, so a value of -5 in the line appears as 5.
    for (int16_t column : {GetInvoicedQtyColumnObjID(), GetBackorderColumnObjID()})
        TableSetFieldFormat(GetLineTable(), column, kFormatQuantity | kFormatSignReversed);
}

// With inventory on and the other two off, the order's part reads
// "SalesOrder;purchaseorder=1;sortedpicklist=0;recvpayments=0". The buffer has to be as large as
// PutStripContext expects.
void CSalesOrderUI::Getpreferenceforforms(char* text) {
    Util::TString context;
    context.Format("SalesOrder;purchaseorder=%d;sortedpicklist=%d;recvpayments=%d",
                   StockPrefs().GetInventory(), StockPrefs().GetRSB(),
                   SalesPrefs().IsPrePaymentFeatureEnabled("RECV_PMT_ENABLE_UI"));
    PutStripContext(text, context);
}

// --- Its line table ---

StyleTableData* CSalesOrderUI::AllocTableBuffer() {
    return new SalesOrderTableData(this);
}
CItemTarget* CSalesOrderUI::AllocDummyTarget(TargType* line) {
    return new CSalesOrderItemTarget(nullptr, line);
}

void CSalesOrderUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    CSalesTxnUI::OnTableActivateRow(table, row);
    // A row may have no line behind it, such as an empty one; then there are no buttons to show.
    if (CSalesItemTarget* line = GetSalesLine(row)) ShowButtonsOfCells(table, *line);
}
void CSalesOrderUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CSalesTxnUI::OnTableDataChanged(table, row, column);
    CSalesItemTarget* line = GetSalesLine(row);
    // Only another item changes which buttons fit. The base class runs first, so the line already
    // holds the new item.
    if (line && column == GetItemColumnObjID()) ShowButtonsOfCells(table, *line);
}

// Runs after the base class and corrects its choice for the row. The picked columns are closed to
// typing in every row, even in one without a line.
void CSalesOrderUI::EnableDisableColumns(TevraTableTag* table, int64_t row) {
    CSalesTxnUI::EnableDisableColumns(table, row);
    for (int16_t column : kPickedColumns) TableDisableColumn(table, column, 1);
    const CSalesItemTarget* line = GetSalesLine(row);
    if (!line) return;
    const CItem& item = line->GetItem();
    // A line that has a memo but neither item nor account, where accounts are required, counts as
    // mere text and gets no entries in the other columns.
    const bool isOnlyText = PrefGetPrefHandle()->GetRequireAccnts() && line->GetAccnt().IsNotValid() &&
                            item.IsNotValid() && !line->GetMemo().IsEmpty();
    const bool hasOthers =
        !isOnlyText && (item.IsNotValid() || item.GetType() <= KxEnumerations::kItemOtherCharge);
    for (int16_t column : kOtherColumns)
        hasOthers ? TableEnableColumn(table, column) : TableDisableColumn(table, column, 0);
    if (item.GetType() != KxEnumerations::kItemGroupEnd) TableEnableColumn(table, GetItemColumnObjID());
}

int32_t CSalesOrderUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    CSalesOrder& order = Order();
    return InitFooter(
        table, footer,
        {order.ExternalPaymentsBinder(), order.RemainingBalanceBinder(), order.RemainingHomeBalanceBinder()});
}

void CSalesOrderUI::SetupTableFooterFields() {
    // Each list ends with -1, because it is passed without a length.
    constexpr int16_t kLabels[] = {0, 16, 2, 13, 18, 20, -1}, kValues[] = {5, 15, 19, 21, -1},
                      kTaxes[] = {4, -1};
    const bool hasPrepayments = HasPrepayments();
    // The amount that stands out is what remains to be paid if there are prepayments, and the
    // total if not.
    const int16_t standout[] = {hasPrepayments ? GetOpenBalanceFieldID() : GetTotalFieldID(), -1};
    SetFontWithColorTableFooterFieldLabels(kLabels);
    SetFontWithColorTableFooterFieldValues(kValues);
    SetFontWithColorTableFooterTaxFields(kTaxes);
    SetFontWithColorTableFooterStandoutFields(standout);
}

void CSalesOrderUI::ShowPrepaymentFields() {
    const bool hasPrepayments = HasPrepayments();
    for (const int32_t id : {STYLE_PREPAYMENTS, STYLE_BALANCEDUE}) {
        const FormField& field = *GetFormStyle()->GetFieldManager()->GetFieldByID(id);
        // Both conditions are needed: the order has prepayments and the form style puts the field
        // on screen. Label and value are shown or hidden together, so neither is left standing
        // alone.
        const bool isShown = hasPrepayments && field.IsOnScreen();
        for (const int16_t object : {field.GetScreenFieldID(), field.GetValueFieldID()})
            isShown ? TableFtrShow(GetLineTable(), object) : TableFtrHide(GetLineTable(), object);
    }
}
