/*
 * Runs the sales receipt window on top of CCardSaleUI: most handlers let the base class do the
 * shared work and then refresh what depends on the payment method, the customer, the currency or
 * the preferences. The deposit account, the payment buttons, the toolbar and the ribbon each have
 * one method that works out their state from the sale, and the events call these again instead of
 * patching single controls. The constructor supplies the card object on which the base class
 * relies.
 */
#include "src/sales/cashsale.h"

#include "host/books/catalogmodel/accountfilters.h"
#include "host/books/commonkit/filters.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/initvalues.h"
#include "src/framework/module.h"
#include "src/history/namehistorysubform.h"
#include "src/sales/paymentpopups.h"
#include "src/sales/salesforms.h"
#include "src/styleforms/stylecommands.h"
#include "src/styleforms/styleobjects.h"
#include "src/styleforms/stylewindows.h"

namespace {

constexpr int16_t kDepositLabel = 662, kDepositTo = 663, kProcessLabel = 704, kProcessBox = 781,
                  kProcessedMark = 782, kProcessedText = 783;

// Narrows the deposit list to accounts that CCashSale accepts; each list element is turned into an
// account through its record number.
class AccountsForMoney : public CFilter {
  public:
    bool ElementIn(const CAbstractEdListElement& element) const override {
        return CCashSale::TakesMoney(CAccnt(element.GetRecNum()));
    }
};

}  // namespace

HWND EditCashSale(TEditTag* edit, uint32_t recNum) {
    return ShowStyleForm(NewSalesForm<CCashSaleUI, CCashSale>(edit, recNum), recNum);
}

CCashSaleUI::CCashSaleUI(CCashSale* sale) : CCardSaleUI(sale, kProcessBox) {
    // The base class keeps this object in a unique_ptr and deletes it. It has to be set here,
    // before OnCreate, which uses it at once. kProcessBox goes to both, so that the base class can
    // tie the box to the card object's flag.
    SetOnlinePaymentUI(new CMASCashSalesUI(sale, this, kProcessBox, kProcessedMark, kProcessedText,
                                           kReceiptLink, kProcessLabel, 0, kKindOfCardPanel));
}

FieldEntry CCashSaleUI::GetOwnField(int16_t objId) {
    // The toolbar supplies its own field; other ids go to the base class, which picks out the
    // process box.
    return objId == PaymentToolbarSubForm::kObject ? m_toolbar.GetFieldEntry()
                                                   : CCardSaleUI::GetOwnField(objId);
}

// --- Its life ---

bool CCashSaleUI::OnCreate() {
    SetupExpenseBtn();
    const bool isMade = CCardSaleUI::OnCreate();
    // Follows the base class, which ties the card object to the window; a veto then clears that
    // object's flag and corrects the ribbon.
    RefuseProcessingIfVetoed();
    m_toolbar.OnCreate(GetFormMgr());
    // Needs the handle of the deposit field, so it waits until the base class has made the window.
    FOEditAddFilter(GetFormObjHandle(kDepositTo), new AccountsForMoney);
    return isMade;
}

bool CCashSaleUI::OnGetData() {
    const bool isRead = CCardSaleUI::OnGetData();
    // The buttons depend on the payment method, which may have changed with the data just read.
    ShowPaymentButtons();
    return isRead;
}

void CCashSaleUI::GetNewSourceAccount(CAccnt* pAccnt) {
    // A null pointer is reported and left alone; otherwise the caller's account is overwritten.
    if (KX_VERIFY(pAccnt != NULL)) *pAccnt = Sale().GetUsualAccount();
}

void CCashSaleUI::OnSetInitValues(SetInitValueStateType state) {
    CCardSaleUI::OnSetInitValues(state);
    // The cast gives null for values of another kind or for none at all, and then the sale keeps
    // what it has.
    auto* values = dynamic_cast<const CustomizableTEditInitValueInfo*>(Sale().GetInitValues());
    if (state != kBeforeFieldsRead || !values) return;
    // A value that was not filled in must not wipe out what the sale already holds, so each is
    // tested before it is set.
    if (*values->refNum) Sale().SetRefDoc(values->refNum);
    if (values->paymentEntryType) Sale().SetPaymentEntryType(values->paymentEntryType);
    if (values->payMeth.IsValid()) Sale().SetPaymentMethod(values->payMeth);
    ShowPaymentButtons();
}

void CCashSaleUI::OnRestart(int16_t button) {
    UpdateShippingButtons();
    CCardSaleUI::OnRestart(button);
}
void CCashSaleUI::OnRestarted() {
    if (Sale().IsMemorizedTxn()) Sale().RefreshNewTransaction();
    PopulatePriceLevelUIField();
}

int32_t CCashSaleUI::OnUndo() {
    const int32_t result = CCardSaleUI::OnUndo();
    // Undo can bring back another payment method, so the buttons are worked out again, even after
    // a refused undo.
    ShowPaymentButtons();
    return result;
}

// --- What changes ---

void CCashSaleUI::OnDataChanged(int16_t objId) {
    CCardSaleUI::OnDataChanged(objId);
    // The ribbon shows the same flag as the box and has to follow it.
    if (objId == kProcessBox) TellPaymentState();
    if (objId != StyleObjects::kName) return;
    ShowUnbilledReimbursablesMsg();
    // Approval is asked for again under the new name; without this, a box ticked for the former
    // customer would stay ticked against a veto.
    RefuseProcessingIfVetoed();
    if (NameHistorySubform* history = GetNameHistorySubform()) history->SetTransactionChange();
}

void CCashSaleUI::OnCurrencyChanged() {
    FormObjTag* accounts = GetFormObjHandle(kDepositTo);
    // The filter for the former currency goes first. If it stayed, an account would have to pass
    // both filters, and one in the new currency could be missing from the list.
    FOEditRemoveFilter(accounts, kAccountCurrencyFilter);
    FOEditAddFilter(accounts, new HomeOrForeignCurrencyAccountFilter(
                                  GetHomeCurrency(), Sale().GetCurrencyHelper()->GetCurrency()));
    CCardSaleUI::OnCurrencyChanged();
}

void CCashSaleUI::OnEdlistChanged(const CNotifyDataEdListElementForUI* data) {
    // The card controls are adjusted before the base class handles the notice.
    if (HasCustomerOtherCurrency(*data)) GetCardUI().AdjustOnlineUiGivenCustomerCurrency();
    CCardSaleUI::OnEdlistChanged(data);
}

void CCashSaleUI::OnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after) {
    // On a full change the button is set up without comparing the two sets of preferences.
    // Otherwise it is touched only when job tracking was switched on or off.
    if (full || before->IsCustJobTrackingActive() != after->IsCustJobTrackingActive()) SetupExpenseBtn();
    CCardSaleUI::OnPrefsChanged(full, before, after);
    // Whether the account shows depends on the undeposited funds preference, which may be what has
    // changed.
    ShowDepositAccount();
}

void CCashSaleUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    CCardSaleUI::OnTableActivateRow(table, row);
    // A row without a sales line gives null and has no buttons to show.
    if (CSalesItemTarget* line = GetSalesLine(row)) ShowButtonsOfCells(table, *line);
}

void CCashSaleUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CCardSaleUI::OnTableDataChanged(table, row, column);
    CSalesItemTarget* line = GetSalesLine(row);
    // Only a new item changes which buttons belong in the cells, so edits in other columns stop
    // here.
    if (!line || column != GetItemColumnObjID()) return;
    ShowButtonsOfCells(table, *line);
    HandleItemChangedMsgs(row);
}

// --- What it shows ---

void CCashSaleUI::UpdateDisplay(bool templateChanged) {
    CCardSaleUI::UpdateDisplay(templateChanged);
    ShowDepositAccount();
    UpdatePaymentToolbarDisplay();
    // Must come after the base class, which sets up the card object's form elements; the ribbon is
    // told what that object says.
    TellPaymentState();
    ShowPaymentButtons();
}

void CCashSaleUI::UpdatePaymentToolbarDisplay() {
    m_toolbar.UpdateDisplay(GetCardUI().CanProcessGivenCustomerCurrency());
    // Asked only after the toolbar's own update, so that the visibility matches its state after
    // that update.
    FormWinSetObjShown(GetHFormWin(), PaymentToolbarSubForm::kObject, m_toolbar.IsCreated());
}

// Where all money waits for its deposit there is nothing to choose, but for a receipt that went elsewhere.
void CCashSaleUI::ShowDepositAccount() {
    const bool waits = Sale().GetAccount().GetSpecialType() == KxEnumerations::kSpecialUndepositedFunds;
    // With the preference on and the account set to undeposited funds, both halves are false and
    // the field is hidden. With the preference on and a bank account, or with the preference off,
    // it shows, so a deviating account stays visible.
    const bool isShown = !AccountPrefs().GetUseUndepositedFundsAsDefault() || !waits;
    for (int16_t object : {kDepositLabel, kDepositTo}) FormWinSetObjShown(GetHFormWin(), object, isShown);
}

void CCashSaleUI::SetupTableFooterFields() {
    // Each list ends with -1, so another field has to go before it.
    constexpr int16_t kLabels[] = {0, 17, 3, 14, -1}, kValues[] = {6, -1}, kTaxes[] = {5, -1},
                      kStandout[] = {15, -1};
    SetFontWithColorTableFooterFieldLabels(kLabels);
    SetFontWithColorTableFooterFieldValues(kValues);
    SetFontWithColorTableFooterTaxFields(kTaxes);
    SetFontWithColorTableFooterStandoutFields(kStandout);
}

void CCashSaleUI::Getpreferenceforforms(char* text) {
    // The joined string lives until the end of this statement, so its pointer must not be kept
    // beyond the call.
    PutStripContext(text, ("SALESRECEIPT;" + PaymentsStatusText()).c_str());
}

// While the tip about cards is due, it is the only one.
int64_t CCashSaleUI::OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                  int64_t d1, int64_t d2) {
    CCardSaleUI::OnCanShowFtu(window, event, object, objId, d1, d2);
    // d2 carries the address of the byte that holds the answer, and the base class may have
    // written it already. A due card tip overrides it with 1.
    if (d2 && ShouldShowCardPaymentFtu()) *reinterpret_cast<uint8_t*>(d2) = 1;
    return 0;
}
int64_t CCashSaleUI::OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                  int64_t d1, int64_t d2) {
    // The button ids run on from kFirstOfSale, so the card button is that id plus its place in the
    // row.
    constexpr int16_t kCardButton = PaymentButtons::kFirstOfSale + PaymentButtons::kCard;
    // Four cases: when the card tip is not due, a request for it gets 0 and other tips go to the
    // base class. When it is due, a request for it gets the button's rectangle in screen
    // coordinates, and other tips get nothing.
    if (!ShouldShowCardPaymentFtu())
        return d1 == kTipAboutCards ? 0 : CCardSaleUI::OnGetFTURect(window, event, object, objId, d1, d2);
    if (d1 == kTipAboutCards && d2)
        *reinterpret_cast<RECT*>(d2) = OnScreen(GetFormObjHandle(kCardButton)->rect);
    return 0;
}

// --- Commands and output ---

using CCashSaleVoidCommand = SalesFormCommand<CCardSaleUI, &CCardSaleUI::OnVoid>;
using CCashSaleDeleteCommand = SalesFormCommand<CCardSaleUI, &CCardSaleUI::OnDelete>;
using CCashSaleUISwipeCommand = SalesFormCommand<CCardSaleUI, &CCardSaleUI::OnSwipe>;
using CCashSaleUIOnlinePmtReceiptCommand =
    SalesFormCommand<CCashSaleUI, &CCashSaleUI::OnOnlinePaymentReceipt>;

void CCashSaleUI::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    // Void and delete are bound to the same CCardSaleUI methods that the menu uses, so the card
    // service has its say either way.
    KXCommand* const own[] = {
        new CCashSaleVoidCommand(module, "cashsl_void"),
        new CCashSaleDeleteCommand(module, "cashsl_delete"),
        new StylePrintBatchCommand(module, "cashsl_batchprint"),
        new RExpensesCommand(module, "inv_rexpenses"),
        new CCashSaleUIOnlinePmtReceiptCommand(module, "cashsl_onlinepmtreceipt"),
        new CCashSaleUISwipeCommand(module, "cashsl_swipe"),
        new StylePrintEnvelopeCommand(module, "cashsl_print_envelope"),
        new LaunchShippingCommand(module, "launch_shipping"),
        new LaunchShippingMgrOrlentaCommand(module, "launch_shipping_manager"),
        new PasteShippingCommand(module, "paste_shipping"),
        new KXCommandCloseToolbarCommand(module, "cashsl_closetoolbar"),
    };
    AddCommandsOfSentForm(commands, "cashsl_");
    for (KXCommand* command : own) commands->Add(command);
    CCardSaleUI::OnSetCommandContext(commands);
}

bool CCashSaleUI::OnFillNavBar(CKXNavBar* bar) {
    constexpr int16_t kBar = 2;
    const bool isLoaded = LoadNavBar(bar, kBar);
    // The buttons can only be shown or hidden once the bar has been loaded. This is done even if
    // loading reported failure.
    ShowHideItemsOnNavBar(bar);
    return isLoaded;
}

void CCashSaleUI::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    if (!(command == "kxw:print")) return;
    // Inserted in rising order, so the second entry lands right after the first and does not push
    // it down.
    bar->InsertSubMenuItem("kxw:print_shipping_label", "Print Shipping Label...", 3);
    bar->InsertSubMenuItem("kxw:print_envelope", "Print Envelope...", 4);
}

MenuInfo* CCashSaleUI::OnGetContextMenu(int16_t) {
    constexpr int32_t kMenu = 104;
    return new MenuInfo(kMenu, GetKXWinInstance(), false, true);
}

bool CCashSaleUI::HandlePrintForm(bool preview, TemplatePrintout) {
    return PrintAs(*GetFormStyle(), kPrintReceipt, preview);
}

void CCashSaleUI::ShowErrorMsgForSendRequirements(HRESULT code) {
    constexpr int32_t kNobodyToSendTo = 1625;
    // Only the missing name has its own text here; other codes are explained by the base class.
    code == kErrNoName ? KXWarnMsgO(0, KX_HERE, kNobodyToSendTo)
                       : CCardSaleUI::ShowErrorMsgForSendRequirements(code);
}
