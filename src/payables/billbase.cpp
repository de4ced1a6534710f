/*
 * Keeps the fields, split button and ribbon of a bill window in step with the transaction's view,
 * its vendor and the stock preferences. Loading and a change of vendor both end in the same small
 * refreshers, which read the preferences afresh and then show, hide or enable objects. For ordered
 * goods, the row being set up decides whether the split button is live, and a split takes the
 * quantity that LeftToSplitOff works out from the order's progress and the rows on screen.
 * m_comparesToOrder is what a click leaves behind for the row painter to read.
 */
#include "src/payables/billbase.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/foreignpayments.h"
#include "host/services/signoff/approvals.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/history/namehistorysubform.h"
#include "src/inventorytools/pickstocklist.h"
#include "src/payables/billstack.h"
#include "src/paybills/tilvoutil.h"

using namespace PayableObjects;

CBillBaseForm::CBillBaseForm(CTransactionForm* stack, CPurchaseTransaction* purchase)
    : CPayableForm(stack, purchase) {
    SetOLBHelper(new CPurchaseTransactionEditFormOLB_NULL(this));
}

// The cast isn't checked at run time, so this form must be made with a CBillStack as its stack.
CBillStack& CBillBaseForm::BillStack() const {
    return static_cast<CBillStack&>(Stack());
}

// The received box is bound with true in each view but the item receipt; the other objects keep
// the binding of the base.
FieldEntry CBillBaseForm::BindObject(int16_t id) {
    return id == kBillReceived ? BindKindChoice(kFieldCheck, GetView() != TVIEW_ITEMRECEIPT)
                               : CPayableForm::BindObject(id);
}

// The received box works as a toggle: from an item receipt it leads to a bill, from another view
// to an item receipt. The credit and charge objects name a fixed kind whatever the view is, and
// TVIEW_ANY answers for an object that chooses none.
TViewType CBillBaseForm::KindChosenBy(int16_t objId) const {
    if (objId == kBillReceived) return GetView() == TVIEW_ITEMRECEIPT ? TVIEW_BILL : TVIEW_ITEMRECEIPT;
    return objId == kAsCredit ? TVIEW_BILLREFUND : objId == kAsCharge ? TVIEW_BILL : TVIEW_ANY;
}

int32_t CBillBaseForm::GetHapID(Util::TString& topic) {
    topic = StockPrefs().GetInventory() ? "HAP_BILL_ENTER" : "HAP_BILL_EDIT";
    return 1;
}

int32_t CBillBaseForm::GetWindowTitleResIndex() {
    constexpr int32_t kEnterBills = 15;
    return kEnterBills;
}

// --- Loading ---

int64_t CBillBaseForm::OnInitSubForm(FormMgrTag* manager) {
    // A nonzero answer of the base ends the set-up here, so the account fields are touched only on
    // a form that was initialised.
    if (const int64_t failed = CPayableForm::OnInitSubForm(manager)) return failed;
    ShowAPAccountFields();
    return 0;
}

void CBillBaseForm::InitForm() {
    CPayableForm::InitForm();
    // A comparison asked for on the transaction shown before must not colour the rows of this one.
    m_comparesToOrder = false;
    const bool beginsOnItems =
        GetView() == TVIEW_ITEMRECEIPT || (GetTransaction()->GetTEditHandle()->bits.word1 & kBeginsOnItems);
    // Only a new transaction is moved to the items, and not when the stack's switch is marked as
    // clicked; then the tab stays where it is.
    if (IsNew() && beginsOnItems && !Stack().GetSwitch().clicked) ActivateLinesTab(kItemTab);
    ShowAPAccountFields();
    UpdateSplitLineButton(TableGetLastActiveRow(ItemTable()));
    TellStrip();
}

// Sends the ribbon its whole state as one text of name=number pairs. For a transaction that isn't
// a CBill the cast gives null, and then only print and, in the item receipt view, stocklist can be
// 1.
void CBillBaseForm::TellStrip() {
    auto* bill = dynamic_cast<CBill*>(GetTransaction());
    const bool isEnhanced = StockPrefs().GetEnhancedInventoryReceiving();
    // With enhanced receiving a bill doesn't count as bringing stock, so only the item receipt
    // view can offer the stock list.
    const bool bringsStock = GetView() == TVIEW_ITEMRECEIPT || (bill && !isEnhanced);
    const bool hasLandedCost = bill && CLandedCostLauncher::IsLandedCostFeatureEnabled();
    const bool isLanded = hasLandedCost && bill->IsLandedCostCalculated();
    const bool hasPartner = bill && CTilvoUtil::IsFeatureEnabled();
    // hasPartner already includes the test for a bill, so the call gets no null. As both pairs at
    // the end depend on this value, schedulePayments and paymentStatus are never 1 together.
    const bool isPaidByPartner = hasPartner && CTilvoUtil::IsBillPaidByTilvo(bill);
    Util::TString state;
    // The values are matched to the pairs by position, so a new pair needs its argument at the
    // same place. isLanded stands there twice because two pairs follow it.
    state.Format(
        "payBill=%d;print=%d;recvItems=%d;stocklist=%d;landedCost=%d;UnApplyLandedCost=%d;"
        "PrintWithoutLandedCost=%d;ImportBill=%d;schedulePayments=%d;paymentStatus=%d;approvalListVisible=%"
        "d;",
        bill != nullptr, 1, bill && isEnhanced, bringsStock && StockPrefs().GetRSB(), hasLandedCost, isLanded,
        isLanded, bill && KillSwitchHelper::IsFeatureEnabled("UPLOAD_BILLS", "ENABLED"),
        hasPartner && !isPaidByPartner, isPaidByPartner, bill && Approvals::IsApprovalApplicable());
    TellRibbon(state.c_str());
}

// Whether the label and the field show depends on the accounts that exist, so this runs again when
// a list element changes or is deleted, and not just on loading.
void CBillBaseForm::ShowAPAccountFields() {
    ShowObjects({kAccountLabel, kAccount},
                AccntTypeHasMult(KxEnumerations::kAccntPayable, KxEnumerations::kSpecialPayables));
}

bool CBillBaseForm::EdListElementChanged(const CNotifyDataEdListElementForUI* data) {
    const bool isDealtWith = CPayableForm::EdListElementChanged(data);
    // A change that is notified while this transaction is being recorded leaves the fields as they
    // are.
    if (!GetTransaction()->RecordingTransaction()) ShowAPAccountFields();
    return isDealtWith;
}

bool CBillBaseForm::EdListElementDeleted(const CNotifyDataEdListElementForUI* data) {
    const bool isDealtWith = CPayableForm::EdListElementDeleted(data);
    if (!GetTransaction()->RecordingTransaction()) ShowAPAccountFields();
    return isDealtWith;
}

// --- The vendor ---

// One that a program has put in is asked nothing about.
void CBillBaseForm::OnNameChanged() {
    // Read before ResetQuickAdded below; once the mark is cleared, a vendor added on the fly would
    // look like a known one and be offered open purchases.
    const bool isKnown = GetName().IsValid() && !IsElementQuickAdded(GetName().GetRecNum());
    // A credit only takes over the accounts associated with the name. Other kinds go through the
    // base, and only while the payee is being set; the refreshers below run in either case.
    if (GetCredit()) {
        NameAccountAssociations::OnNameChanged(GetTransaction());
    } else if (IsSettingPayee()) {
        CPayableForm::OnNameChanged();
        // The offer follows the base call, so it meets a form that has already taken in the
        // vendor. It is left out while purchases are being selected, so that a name set by that
        // selection doesn't raise the question again.
        if (isKnown && StockPrefs().GetInventory() && !IsSelectingPurchases()) OfferWhatIsOpen();
    }
    ResetQuickAdded();
    SetPurchaseOrderFields(true);
    UpdateKindChoice();
    ShowAPAccountFields();  // his currency may have made another one
    Stack().SetWindowTitle();
    // -1 names no row. Where ItemLine finds no line, IsOrderedStock is false and the button stays
    // disabled until a row is set up.
    UpdateSplitLineButton(-1);
    if (NameHistorySubform* history = Stack().GetNameHistorySubform()) history->SetTransactionChange();
}

void CBillBaseForm::OfferOpenPurchases(bool areThere, int32_t title, int32_t question) {
    constexpr int16_t kReceivingOrders = 1011;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    // The order of the tests keeps the user from needless prompts: approval is sought only when
    // there is something to offer, and the question comes only after approval.
    if (areThere && ApproveLaunchFeature(kReceivingOrders).ApproveAll().Succeeded() &&
        message.YesNoMsgO(GetKXWinInstance(), kTextsQuestions, title,
                          FilledText(kTextsQuestions, question, GetName().GetName()))) {
        // The selection has to be made first, since SetLinesFromSelection builds the lines from
        // it.
        OnSelectPurchasesFor(GetView());
        GetPurchase()->SetLinesFromSelection(true);
    }
    // Time is looked at whatever became of the question above, so one vendor can bring both open
    // purchases and time into the same transaction, one after the other.
    if (CPurchaseTransactionItemEditForm::CheckTime()) {
        OnTime();
        GetPurchase()->SetLinesFromSelection(true);
    }
}

void CBillBaseForm::SetupMultiCurrencyFields() {
    CPayableForm::SetupMultiCurrencyFields();
    ShowObjects({kForeignPaymentsLink},
                UseMultiCurrency() && XSellForeignPayments::CanXSellForeignPayments());
}

bool CBillBaseForm::OnGetLinkInfo(int16_t objId, int64_t link) {
    // link carries a pointer as an integer. The id is tested first, so the cast is reached only
    // for the one object whose message is wanted here.
    return objId == kForeignPaymentsLink &&
           XSellForeignPayments::UpdateLinkInfo(reinterpret_cast<LinkMsgTag*>(link),
                                                "Learn about making foreign payments", "kx_bill");
}

// --- Commands ---

namespace {

int32_t PrintStockList(CTransactionForm& form) {
    // A negative answer of SaveBeforePrint means that nothing is printed; the command reports kOk
    // either way.
    if (form.SaveBeforePrint() >= 0) PrintPickStockList(form.GetTransaction(), form.GetWindow());
    return kOk;
}
using CBillStackPrintStockListCommand = TransactionFormCommand<&PrintStockList>;

// The next bill, on the items.
class ReceiveItemsHere : public DoCommandForContextName {
  public:
    explicit ReceiveItemsHere(CBillBaseForm* form)
        : DoCommandForContextName("kxw:bill_items_tab", form), m_form(form) {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override {
        // Has to run first, because the test below must look at the transaction that the command
        // has left in the form.
        const int32_t result = DoCommandForContextName::Execute(arguments, map);
        if (m_form->GetTransaction()->GetNumAccntOnlyTargets() == 0)  // else the user has kept what was here
            m_form->ActivateLinesTab(PurchaseObject::kItemTab);
        return result;
    }

  private:
    // Not owned. The form adds this command to the map itself and has to live as long as the
    // command can be run.
    CBillBaseForm* m_form;
};

}  // namespace

void CBillBaseForm::OnSetCommandContext(KXCommandMap* commands) {
    commands->Add(new DoCommandForContextName("kxw:bill", this));
    commands->Add(new ReceiveItemsHere(this));
    commands->Add(new DoCommandForContextName("kxw:itemreceipt", this));
    commands->Add(new CBillStackPrintStockListCommand(GetTabrixInstance(), "itemreceipt_printstocklist"));
    CPayableForm::OnSetCommandContext(commands);
}

// --- Goods that were ordered ---

FormClickReturnType CBillBaseForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    // Each click rewrites the mark before it is handled: Compare To PO sets it, and a click on
    // another object ends the comparison.
    m_comparesToOrder = objId == kCompareToOrder;
    if (objId != kSplitLine && objId != kCompareToOrder)
        return CPayableForm::OnObjClick(objId, d1, d2, button);
    // The conversion to void gives both branches the same type, as the conditional operator needs,
    // because SplitLine returns an HRESULT and CompareToPO nothing.
    objId == kSplitLine ? void(SplitLine()) : CompareToPO();
    return kClickHandled;
}

void CBillBaseForm::SetupItemTableRow(TevraTableTag* table, int64_t row) {
    CPayableForm::SetupItemTableRow(table, row);
    // Makes the button follow the row being set up, so moving through the table switches it on and
    // off.
    UpdateSplitLineButton(row);
}

namespace {

// Null answers false, so callers may pass what ItemLine gives for a row without a line. Only stock
// or assemblies linked to an order's receipt count.
bool IsOrderedStock(const CPurchaseItemTarget* line) {
    return line && line->GetItem().IsInventoryOrAssembly() && line->GetAutoLinkType() == kLinkOrderReceipt;
}

}  // namespace

// One line of an order may come in several lots, and each needs a line of its own.
void CBillBaseForm::UpdateSplitLineButton(int64_t row) {
    // Visibility hangs on the preferences and the kind of transaction, while the enabling below
    // hangs on the row; a visible button may therefore be disabled.
    ShowObjects({kSplitLine},
                NumberPrefs().GetLotNumberTracking() && !GetCredit() && !IsEnhanced(TVIEW_BILL));
    // LeftToSplitOff uses the row's line without testing it, so IsOrderedStock must stay in front.
    // Only enhanced receiving asks that something be left; without it, an ordered stock line is
    // enough.
    EnableObjects({kSplitLine},
                  IsOrderedStock(ItemLine(row)) &&
                      (!StockPrefs().GetEnhancedInventoryReceiving() || LeftToSplitOff(row).HasFigure()));
}

// What neither other transactions nor the lines here take of the row's order line; empty: nothing.
BalType CBillBaseForm::LeftToSplitOff(int64_t row) const {
    const uint32_t ordered = ItemLine(row)->GetTargetToLink();
    // The transaction's own record number goes along so that its saved quantities aren't taken off
    // twice, since the loop takes off the rows as they now stand. With 10 ordered, 3 received
    // elsewhere and rows of 4 and 1 here, 7 is left at first and 2 in the end.
    BalType left = ReadOrderProgress(ordered, GetTransaction()->GetRecNum()).Left();
    // Runs until ItemLine finds no line, and takes off the asked-for row too. Rows of other order
    // lines don't count.
    for (int64_t other = 0; const CPurchaseItemTarget* line = ItemLine(other); ++other) {
        if (line->GetTargetToLink() == ordered) left = left - line->GetQuantity();
    }
    // Nothing left and too much taken both give the empty quantity: with 7 left and rows of 4 and
    // 5, the -2 doesn't get out.
    return IsGTZero(left) ? left : refBalEmptyQty();
}

HRESULT CBillBaseForm::SplitLine() {
    const int64_t row = TableGetLastActiveRow(ItemTable());
    // Tested before anything is changed. The line test also guards LeftToSplitOff, which needs a
    // line in that row.
    if (!IsOrderedStock(ItemLine(row)) || !FormWinIsEditable(GetHFormWin())) return kErrNotEditable;
    if (HRESULT refused = Posted().SplitItemLine(int32_t(row), LeftToSplitOff(row)); FAILED(refused))
        return refused;
    TableRefreshInPlace(GetHFormWin(), kItems);
    // The table is refreshed first so that it knows the added line before row + 1 is selected.
    TableSelectRow(ItemTable(), row + 1, 1, 0, 1);
    return kOk;
}

void CBillBaseForm::CompareToPO() {
    // A redraw is enough: OnObjClick has already set m_comparesToOrder, and OnTableGetRowStyle
    // reads it for each row it is asked about.
    TableRefreshInPlace(GetHFormWin(), kItems);
}

int32_t CBillBaseForm::OnTableAcceptsBarcodes(TevraTableTag*) {
    // An accountant's copy takes no scans, whatever the barcode preference says.
    return !PrefGetPrefHandle()->GetIsAccntntCopy() &&
           BarcodeReader::GetInstance()->GetBarcodesAreOnPreference();
}

// While they are compared, the rows of which more or less was scanned than ordered stand out.
bool CBillBaseForm::OnTableGetRowStyle(TevraTableTag* table, TableRowStyleTag* row) {
    // The base goes first, so the colour set below wins over its own.
    CPayableForm::OnTableGetRowStyle(table, row);
    const CPurchaseItemTarget* line = KindOfTable(table) == kItemTable ? ItemLine(row->row) : nullptr;
    // The colour needs the ordered column on show, as the user couldn't otherwise see what the row
    // differs from. With 10 ordered, both 8 and 12 stand out, and 10 doesn't.
    if (m_comparesToOrder && line && line->GetIsReceipt() &&
        TableColumnIsVisible(table, ItemColumn::kOrdered) &&
        line->GetUOMQuantity() != line->GetPOQuantity()) {
        row->textColour = kColourError;
    }
    return true;
}
