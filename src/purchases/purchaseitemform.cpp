// A form with item lines from its loading to its saving, its buttons, and what the program tells it.

#include "src/purchases/purchaseitemform.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistfields.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/subforms.h"
#include "src/accounting/editsalestaxform.h"

using namespace PurchaseObject;
using Base = CPurchaseTransactionEditForm;
using Form = CPurchaseTransactionItemEditForm;

// The form owns both unit lists for its whole life. GetComboBox hands out plain pointers to them,
// which must not outlive the form.
Form::CPurchaseTransactionItemEditForm(CTransactionForm* stack, CPurchaseTransaction* purchase)
    : CPurchaseTransactionEditForm(stack, purchase),
      m_units(std::make_unique<UOMTxnComboBox>()),
      m_quantityUnits(std::make_unique<UOMQtyComboBox>()) {}

// The transaction holds callbacks into this form, and they must be withdrawn before the form is
// gone. The destructor also has to stand where the two unit list classes are fully declared,
// because the header only names them.
Form::~CPurchaseTransactionItemEditForm() {
    Form::WatchTransaction(false);
}

bool Form::IsEnhanced(TViewType view) const {
    return GetView() == view && StockPrefs().GetEnhancedInventoryReceiving();
}

// Callers test one pointer for two conditions: the feature is on, and the transaction really is a
// bill. The cast gives null for every other kind.
CBill* Form::BillWithLandedCost() const {
    return CLandedCostLauncher::IsLandedCostFeatureEnabled() ? dynamic_cast<CBill*>(GetTransaction())
                                                             : nullptr;
}

// The first part of each entry says how the field treats its value, the second where the value
// lives. Ids that are not listed belong to Base.
FieldEntry Form::BindObject(int16_t id) {
    CTransaction* transaction = GetTransaction();
    switch (id) {
        case kTaxCode:
            return {kFieldElement, transaction->SalesTaxCodeBinder()};
        case kAmountsIncludeTax:
            return {kFieldCheck, transaction->AmntInclTaxBinder()};
        case kTaxAmount:
            return {kFieldAmountShown, transaction->TxnSalesTaxTotalBinder()};
        case kTax1:
            return {kFieldAmount, transaction->Tax1TotalBinder()};
        case kTax2:
            return {kFieldAmount, transaction->Tax2TotalBinder()};
        default:
            return Base::BindObject(id);
    }
}

// One list serves both directions, so whatever is registered here is also withdrawn. A new
// callback belongs in this list with both of its functions; otherwise the destructor would leave
// it behind.
void Form::WatchTransaction(bool on) {
    using T = CPurchaseTransaction;
    T* purchase = GetPurchase();
    (purchase->*(on ? &T::AdviseName : &T::UnadviseName))({this, &Form::OnNameChanged});
    (purchase->*(on ? &T::AdviseSalesTaxCode : &T::UnadviseSalesTaxCode))(
        {this, &Form::OnSalesTaxCodeChanged});
    (purchase->*(on ? &T::AdviseTxnSalesTaxItem : &T::UnadviseTxnSalesTaxItem))(
        {this, &Form::SetupTotalTaxFields});
    (purchase->*(on ? &T::AdviseAutoFill : &T::UnadviseAutoFill))({this, &Form::OnAutoFill});
    Base::WatchTransaction(on);
}

// --- After a load ---

void Form::InitForm() {
    Base::InitForm();
    CPurchaseTransaction* purchase = GetPurchase();
    // The form is used again for the next transaction, and after an undo, so what was kept about
    // the last one is emptied here.
    m_timeRangeStart = m_timeRangeEnd = {};
    m_offeredRest = {};
    SetTableColumns();
    ShowPOQuantityColumn(false);  // the last one may have been scanned
    SetPurchaseOrderFields();
    ShowLineButtons();
    ShowFirstTab();
    // One that whoever opened the window has put in stays.
    if (IsNonZero(CalculateBalanceAmount(nullptr))) purchase->SetIsAutoCalculateAmount(false);
    // Only a new transaction has the setting put in; a stored one keeps its own. This must come
    // before the next line, which reads the setting for the ribbon.
    if (purchase->GetEditState() == kEditNew) SetAmntInclTaxOnTxn();
    TellRibbon("AmntInclTax=%d", CanUseAmountsIncludeTax() && purchase->GetAmountsIncludeTax());
    SetupTaxFields(true);
    ShowMultiEntityOffered();
}

void Form::ShowLineButtons() {
    ShowObjects({kTime}, GetPurchase()->TimeActivitiesApply());
    // The ribbon is told nothing about these two buttons on a receipt under enhanced receiving.
    // The time object above is shown or hidden in any case.
    if (IsEnhanced(TVIEW_ITEMRECEIPT)) return;
    Util::TString state;
    // The flags go out as 0 or 1. A bill that offers time and has no intercompany lines sends
    // "timeBtn=1;selectPO=1;", while a credit always sends selectPO=0.
    state.Format("timeBtn=%d;selectPO=%d;", OffersTime(), ReceivesGoods() && !GetMultiEntityEnabled());
    TellRibbon(state.c_str());
}

void Form::ShowFirstTab() {
    const CPurchaseTransaction* purchase = GetPurchase();
    // Item lines win: with one item line and five expense lines the item tab opens. When there are
    // no lines at all, a tab other than the item tab stays as it is.
    if (purchase->GetItemTargetCount() > 0) {
        ActivateLinesTab(kItemTab);
    } else if (purchase->GetNumAccntOnlyTargets() > 0 || GetActiveTabID() == kItemTab) {
        ActivateLinesTab(kExpenseTab);  // not on the tab of the transaction before
    }
}

void Form::ShowMultiEntityOffered() {
    const bool isOffered = TakesEntityLines();
    if (!isOffered) {
        TellRibbon("multiEntityIsChecked=%d;", 0);
        // The entity lines are put away while their tab can still be used; the tab is disabled
        // after that.
        if (GetActiveTabID() == kEntityTab) ShowEntityLines(false);
        FOTabDisableTab(OwnObject(kTabs), kEntityTab);
        ShowOrHideMultiEntityStamp(false);
    }
    TellRibbon("multiEntityVisible=%d;", isOffered);
}

int64_t Form::OnRefresh() {
    Base::OnRefresh();
    SetupTaxFields(true);
    return 0;
}

// --- Saving, undoing, leaving ---

FormSaveReturnType Form::OnSave(int16_t button) {
    GetOLBHelper()->OnSave(button);
    NameAccountAssociations::OnFormSave(GetTransaction());
    const FormSaveReturnType result = Base::OnSave(button);
    // The choice becomes the preference only after a successful save. The steps before Base and
    // the last one run whatever the result is.
    if (result == kOk) SetAmntInclTaxOnPrefs();
    GetPurchase()->GetPurchaseLinkHelper()->PostSave();
    return result;
}

int32_t Form::OnUndo() {
    const int32_t result = Base::OnUndo();
    CBill* bill = BillWithLandedCost();
    if (bill) bill->ClearUnsavedLCData();
    // A bill whose landed cost was calculated has its whole window restarted; for the others it is
    // enough to set up the form again. The unsaved cost data is dropped before either.
    bill && bill->IsLandedCostCalculated() ? FormWinRestart(GetHFormWin()) : InitForm();
    return result;
}

FormQueryCloseActionType Form::OnQueryClose(int16_t button, bool force) {
    // While the window is handed over, neither the question nor the clearing below takes place.
    if (m_bCloseWithoutPrompt) return kStay;
    const FormQueryCloseActionType answer = Base::OnQueryClose(button, force);
    CBill* bill = BillWithLandedCost();
    // Only leaving without recording drops the data. Any other answer keeps it, as the user may go
    // on with the bill.
    if (bill && answer == kLeaveWithoutRecording) bill->ClearUnsavedLCData();
    return answer;
}

// --- Fields and buttons ---

// A typed amount stays as it is; an emptied one follows the lines again.
void Form::OnDataChanged(int16_t objId) {
    CTransaction* transaction = GetTransaction();
    if (objId == kAmount) {
        transaction->SetIsAutoCalculateAmount(!transaction->GetAmount().HasFigure());
        DisplayTotals();
    }
    // The amount is missing from this list because its own branch above has redrawn the totals
    // already.
    if (objId == kAmountsIncludeTax || objId == kTax1 || objId == kTax2) DisplayTotals();
    if (objId == kExchangeRate && PrefGetPrefHandle()->GetUseMultiCurrency())
        transaction->GetCurrencyHelper()->Update(true);
    Base::OnDataChanged(objId);
}

FormClickReturnType Form::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    constexpr const char* kOrderChecksCommand = "kxw:WENDAXOrderChecksWriteCheck";
    // Calling through these pointers still reaches the overrides of a derived form where the
    // method is virtual, as OnTime and OnSelectPO are.
    constexpr std::pair<int16_t, HRESULT (Form::*)()> kButtons[] = {
        {kRecalculate, &Form::OnRecalculate},
        {kReceiveAll, &Form::OnReceiveAll},
        {kShowOrder, &Form::OnShowPO},
        {kSelectOrder, &Form::OnSelectPO},
        {kTime, &Form::OnTime},
        {kClearSplits, &Form::OnClearDistribution},
    };
    for (const auto& [id, act] : kButtons) {
        if (id != objId) continue;
        // The field being edited must be valid before a button acts on the transaction. If it
        // isn't, the action is dropped, but the click still counts as handled and does not go on
        // to Base.
        if (FormWinValidateCurObj(GetHFormWin())) (this->*act)();
        return kClickHandled;
    }
    switch (objId) {
        case kTabs:
            OnActivateTab(d2);
            return kClickHandled;
        case kOrderChecks:
        case kOrderChecksFromProduct: {
            // Only the first of the two buttons can have a command of the form's own; the other
            // one always runs the usual command.
            const bool hasOwn = objId == kOrderChecks && !m_orderChecksCommand.IsEmpty();
            ExecuteCommand(hasOwn ? m_orderChecksCommand.c_str() : kOrderChecksCommand);
            return kClickHandled;
        }
        case kStampIcon:
            ShowMultiEntityHelpDialog();
            return kClickHandled;
        case kEditTax:
            CEditSalesTaxForm::Create(GetTransaction(), this);
            return kClickHandled;
        case kPayOnline:
            return kClickHandled;
        case kObjCancel:
            // The lock on the payee's name is given back before Base carries out the cancel.
            GetTransaction()->GetTEditHandle()->t->GetTarget(0)->GetWritableCName()->ReleaseWriteLock();
            break;
        case kObjRevert:
            ShowPOQuantityColumn(false);
            break;
        case kPrintLater:
            TellRibbon("payOnlineStateEnable=%d", !GetTransaction()->GetToPrintFlag());
            break;
    }
    // The cases that end in a break did only their own part, and Base still has to handle the
    // click.
    return Base::OnObjClick(objId, d1, d2, button);
}

int64_t Form::OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                           int64_t d1, int64_t d2) {
    constexpr int64_t kTipAboutItems = 1080;
    constexpr int32_t kMargin = 2;
    Base::OnGetFTURect(window, event, object, objId, d1, d2);
    const FormObjTag* items = OwnObject(kItems);
    // The second value is the address of the rectangle to fill, so a zero must not get past this
    // line. The rectangle is left alone unless the item tab is in front.
    if (d1 != kTipAboutItems || !d2 || !items || GetActiveTabID() != kItemTab) return 0;
    POINT at = OriginOf(items->manager);
    ClientToScreen(GetWindow(), &at);
    // The place is relative to the window and is moved to screen coordinates with a margin around
    // it. With the origin at (100, 200) and a place of {10, 20, 310, 120} the answer is {108, 218,
    // 412, 322}.
    const RECT& place = items->rect;
    *reinterpret_cast<RECT*>(d2) = {at.x + place.left - kMargin, at.y + place.top - kMargin,
                                    at.x + place.right + kMargin, at.y + place.bottom + kMargin};
    return 0;
}

// --- What the program tells ---

void Form::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    CTransaction* transaction = GetTransaction();
    // News of a stored transaction ends here and does not reach Base. It matters only when it
    // concerns the same vendor, which takes a transaction in the data.
    if (data->kind == kTransStored) {
        const bool isOfSameVendor =
            data->trans && data->trans->GetTarget(0)->GetName() == transaction->GetName();
        if (isOfSameVendor && !transaction->IsTransactionData(data->edit) &&
            transaction->GetOnlineState() == OLSTATE_NOTONLINE)
            transaction->RefreshNewTransaction();
        return;
    }
    // Order links are brought up to date before Base reacts to the same news.
    if (data->kind == kTransChangedToo) PurchaseOrderUpdate(data);
    Base::OnNotifyTransChanged(data);
}

void Form::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    // Data without an element is no news about an item, but Base still gets it at the end.
    const bool isAboutItem = data && data->element && data->listType == kItemList;
    // Base is not called in this case; removing the lines is the whole answer.
    if (isAboutItem && data->kind == kEdListItemOutOfUse) return RemoveLinesOf(*data->element);
    if (isAboutItem && data->kind == kEdListChanged && ACECachedValues::UsingExtendedTaxModel())
        SetupTotalTaxFields();
    Base::OnNotifyEdListChanged(data);
}

// A line that can't be deleted stays.
void Form::RemoveLinesOf(const CAbstractEdListElement& item) {
    // After a deletion the next line moves into the same row, so the row advances only when
    // nothing was deleted. With items A, A, B and A removed, row 0 is deleted twice, B is kept at
    // row 0, and row 1 ends the loop. A refused deletion is stepped over, which keeps the loop
    // from hanging.
    for (int32_t row = 0; const CItemTarget* line = ItemLine(row);) {
        const bool isGone = line->GetItem().GetRecNum() == item.GetRecNum() &&
                            SUCCEEDED(GetTransaction()->DeleteTargetsAt(row, 1));
        if (!isGone) ++row;
    }
}

void Form::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) {
    Base::OnNotifyPrefsChanged(data);
    // Which tax fields are shown can depend on preferences, so they are set up again once Base has
    // taken in the change.
    SetupTaxFields(true);
}
