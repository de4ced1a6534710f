// Taking the item lines of a purchase from open orders, and the buttons and columns that go with such lines.

#include <algorithm>

#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/edittrans.h"
#include "src/edit/initvalues.h"
#include "src/framework/resultreporting.h"
#include "src/purchases/orderselection.h"
#include "src/purchases/purchaseitemform.h"

using namespace KxEnumerations;
using namespace PurchaseObject;
using Form = CPurchaseTransactionItemEditForm;

namespace {

constexpr int32_t kNoOrderBehind = 362, kNoVendor = 385, kNoOrders = 926, kNothingToBill = 2754,
                  kNothingToReceive = 2755, kNotOnCredits = 30201;

bool Exists(SpecialAccountTypeType account) {
    return CAccnt(account, kOnlyLook, 0, kFeatureOrdinary).IsValid();
}

}  // namespace

// --- Choosing them ---

// The accounts are made with the first order, and the first receipt that stands apart.
bool Form::CanSelectPurchase(bool receiptsToo) {
    const CName& payee = GetTransaction()->GetName();
    int32_t refusal = 0;
    // The first reason that applies is the one told. A blank payee passes, since TakeUpSelection
    // puts in the vendor that comes with the chosen orders.
    if (!ReceivesGoods()) {
        refusal = kNotOnCredits;
    } else if (payee.IsValid() && payee.GetType() != kNameVendor) {
        refusal = kNoVendor;
    } else if (!Exists(kSpecialPurchaseOrders) && !(receiptsToo && Exists(kSpecialReceivedPurchases))) {
        refusal = IsEnhanced(TVIEW_BILL)          ? kNothingToBill
                  : IsEnhanced(TVIEW_ITEMRECEIPT) ? kNothingToReceive
                                                  : kNoOrders;
    }
    if (refusal) KXWarnMsgO(0, KX_HERE, refusal);
    return !refusal;
}

HRESULT Form::OnSelectPO() {
    return OnSelectPurchasesFor(GetView());
}

HRESULT Form::OnSelectPurchasesFor(TViewType view) {
    const bool receiptsToo = IsEnhanced(TVIEW_BILL) || IsEnhanced(TVIEW_ITEMRECEIPT);
    // CanSelectPurchase shows a message when it refuses, so it is asked only once the window has
    // proved editable. Either refusal ends in kOk, and the currency fields are set up in each
    // case.
    const bool mayChoose = FormWinIsEditable(GetHFormWin()) && CanSelectPurchase(receiptsToo);
    const HRESULT result = mayChoose ? SelectPurchasesFor(view) : kOk;
    SetupMultiCurrencyFields();
    return result;
}

HRESULT Form::SelectPurchasesFor(TViewType view) {
    constexpr int16_t kFeatureReceive = 24;
    // A refused approval counts like a cancelled choice: the result is kOk and the purchase stays
    // as it is.
    if (ApproveLaunchFeature(kFeatureReceive).ApproveAll().Failed()) return kOk;
    OrderChoice choice(GetTransaction()->GetName(),
                       GetPurchase()->GetPurchaseLinkHelper()->GetLinkedMasters());
    choice.receiver = GetTransaction()->GetRecNum();
    if (const auto* values =
            dynamic_cast<const CustomizableTEditInitValueInfo*>(GetTransaction()->GetInitValues()))
        choice.atHand = uint32_t(values->txnRecNum);
    const bool isChosen = StockPrefs().GetEnhancedInventoryReceiving()
                              ? SelectPurchaseTransactions(choice, view)
                              : SelectOpenPurchaseOrders(choice, view);
    if (!isChosen) return kOk;
    const HRESULT result = TakeUpSelection(choice);
    ShowPOQuantityColumn(choice.isScanning);
    FormWinFilledIn(GetHFormWin());
    return result;
}

// Carries the choice into the purchase: the vendor first, then the links to the chosen masters,
// then the lines filled from them. A refused vendor ends it before links or lines are touched. A
// later failure still refreshes fields, totals and table, so that the window shows what the
// purchase holds by then.
HRESULT Form::TakeUpSelection(OrderChoice& choice) {
    CPurchaseTransaction* purchase = GetPurchase();
    ActivateLinesTab(kItemTab);
    if (choice.vendor != purchase->GetName()) {
        const RaisedFlag selecting(m_bSelectingPurchases);
        purchase->SetLinesFromSelection(true);
        if (HRESULT refused = purchase->SetName(choice.vendor); FAILED(refused)) {
            TxnHandleReturn(refused, purchase, GetHFormWin(), 0);
            return refused;
        }
    }
    HRESULT result = purchase->UpdatePurchaseTargets(choice.masters, nullptr);
    if (SUCCEEDED(result))
        result = purchase->FillFromPOs(choice.vendor, choice.masters, &choice.locks, choice.isScanning);
    if (purchase->GetIsAutoCalculateAmount()) purchase->Recalculate();
    SetPurchaseOrderFields();
    DisplayTotals();
    TableInval(ItemTable(), 0, 0);
    if (FAILED(result)) TxnHandleReturn(result, purchase, GetHFormWin(), 0);
    return result;
}

// --- What such lines bring to the window ---

namespace {

// With 10 open, 10 or 12 entered is whole and 4 is not; an entered 0 isn't whole even when nothing
// is open. A line without an expected quantity is judged by its amount, compared without the sign,
// so -50 against an open -50 is whole too.
bool IsReceivedWhole(const CPurchaseItemTarget& line) {
    if (IsZero(line.GetExpectedQuantity())) return BalAbs(line.GetAmount()) >= BalAbs(line.GetOpenAmount());
    return IsGTZero(line.GetQuantity()) && line.GetQuantity() >= line.GetOpenQty();
}

}  // namespace

void Form::SetPurchaseOrderFields(bool redraw) {
    constexpr int16_t kLabels = 4500, kLinkOfReceipt = 55, kLinkOfBill = 56;
    // The flag has two meanings in turn. Up to the loop it says whether receiving is possible at
    // all, which the buttons and the order column need; after it, whether the lines from orders
    // are whole, which picks the title. With the loop further up, one partly received line would
    // disable the buttons.
    m_bReceiveAllOn = CanReceiveAgainstPOs();
    EnableObjects({kShowOrder, kReceiveAll}, m_bReceiveAllOn);
    TevraTableTag* table = ItemTable();
    if (m_bReceiveAllOn != TableColumnIsVisible(table, ItemColumn::kOrderNumber))
        ApplySavedColumnLayout(table);
    if (IsEnhanced(TVIEW_BILL) || IsEnhanced(TVIEW_ITEMRECEIPT)) {
        TableSetColumnTitle(table, ItemColumn::kOrderNumber,
                            HostText(kLabels, GetView() == TVIEW_BILL ? kLinkOfBill : kLinkOfReceipt),
                            redraw);
    }
    // Stops at the first line that isn't whole. With a typed line, one at 10 of 10 and one at 4 of
    // 10, the third turns the flag off and the button offers to receive all.
    for (int32_t row = 0; m_bReceiveAllOn && ItemLine(row); ++row)
        m_bReceiveAllOn = !ItemLine(row)->GetIsReceipt() || IsReceivedWhole(*ItemLine(row));
    SetReceiveAllButtonText();
}

void Form::SetReceiveAllButtonText() {
    constexpr int16_t kTexts = 3300, kReceiveAllText = 6, kClearQuantities = 7;
    SetObjectTitle(kReceiveAll, HostText(kTexts, m_bReceiveAllOn ? kClearQuantities : kReceiveAllText));
}

// What is received against an order is never less than nothing.
void Form::SetupOrderCells(TevraTableTag* table, const CPurchaseItemTarget* line) {
    const bool isLinked = line && line->GetIsReceipt();
    // The format is set for the column, not for a row, so it has to be taken off again for a line
    // without an order.
    isLinked ? TableAddFieldFormat(table, ItemColumn::kQuantity, kFormatNoSign)
             : TableRemoveFieldFormat(table, ItemColumn::kQuantity, kFormatNoSign);
    EnableObjects({kShowOrder}, isLinked);
    SetShowPOButtonTitle(line);
}

void Form::SetShowPOButtonTitle(const CPurchaseItemTarget* line) {
    constexpr int16_t kButtons = 3325, kShowOrderText = 23, kShowReceipt = 24, kShowBill = 25;
    if (!StockPrefs().GetEnhancedInventoryReceiving()) return;
    // Only a link between receipt and bill changes the title: a bill then offers the receipt, and
    // other views offer the bill. A null line gets the title for orders.
    const bool showsOther = line && line->GetIsReceipt() && line->GetAutoLinkType() == kLinkReceiptBill;
    const int16_t other = GetView() == TVIEW_BILL ? kShowReceipt : kShowBill;
    SetObjectTitle(kShowOrder, HostText(kButtons, showsOther ? other : kShowOrderText));
}

void Form::ShowPOQuantityColumn(bool show) {
    constexpr int16_t kTitles = 9950, kQuantityTitle = 17, kReceivedTitle = 147;
    TevraTableTag* table = ItemTable();
    // The wish alone isn't enough: there must be a first line, and the column must have a place in
    // the table.
    show = show && ItemLine(0) && TableGetColumnPosition(table, ItemColumn::kOrdered) >= 0;
    show ? TableShowColumn(table, ItemColumn::kOrdered, 1) : TableHideColumn(table, ItemColumn::kOrdered, 1);
    ShowObjects({kScanningHint}, show);
    const Util::TString title = HostText(kTitles, kQuantityTitle);
    TableSetColumnTitle(table, ItemColumn::kQuantity,
                        show ? HostText(kTitles, kReceivedTitle) + " " + title : title, 1);
}

// --- Their buttons ---

// Lines that were typed, or made from time, have no order that could bring their quantity back.
HRESULT Form::OnReceiveAll() {
    if (!FormWinIsEditable(GetHFormWin())) return kOk;
    m_bReceiveAllOn = !m_bReceiveAllOn;
    SetReceiveAllButtonText();
    const LinesEdit edit(GetPurchase());
    for (int32_t row = 0; CPurchaseItemTarget* line = ItemLine(row); ++row) {
        if (!line->GetIsReceipt()) continue;
        // A line without an expected quantity moves its amount between open and zero. For the
        // others an open quantity of 10 replaces whatever was entered, and the next press empties
        // it. When nothing is open, receiving leaves the line alone, but clearing still applies.
        if (IsZero(line->GetExpectedQuantity())) {
            line->SetAmount(m_bReceiveAllOn ? line->GetOpenAmount() : BalType_ZERO_DOLLAR);
        } else if (!m_bReceiveAllOn || IsGTZero(line->GetOpenQty())) {
            line->SetQuantity(m_bReceiveAllOn ? line->GetOpenQty() : refBalEmptyQty());
        }
    }
    return kOk;
}

HRESULT Form::OnShowPO() {
    int64_t row = TableGetLastActiveRow(ItemTable());
    // With no active row the first line from an order is taken. If there is none, row ends one
    // past the last line, ItemLine gives null and the warning follows.
    if (row < 0) {
        for (row = 0; ItemLine(row) && !ItemLine(row)->GetIsReceipt();) ++row;
    }
    const CPurchaseItemTarget* line = ItemLine(row);
    if (line && line->GetIsReceipt()) {
        EditTrans(0, line->GetTargetToLink(), TVIEW_ANY);
    } else {
        KXWarnMsgO(0, KX_HERE, kNoOrderBehind);
    }
    return kOk;
}

// The lines read the order's number from there.
void Form::PurchaseOrderUpdate(const CNotifyDataTransChanged* data) {
    // Without enhanced receiving only a change to an order matters. With it the view isn't looked
    // at, for a line can then be linked to a receipt or a bill as well.
    if (data->view != TVIEW_PURCHORD && !StockPrefs().GetEnhancedInventoryReceiving()) return;
    for (const PurchaseLink& link : GetPurchase()->GetPurchaseLinkHelper()->GetLinks()) {
        if (link.master == data->recNum) new DelayedTableRowRedraw(ItemTable(), link.row);
    }
}
