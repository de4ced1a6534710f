/*
 * Runs the part of a form that sales windows have in common, between the style form it derives
 * from and the CSalesTransaction that holds the data. Changes of fields, table cells and lists
 * arrive as events; the base class mostly handles them first, and then this class updates price
 * levels, tax and currency or redraws. Creation and destruction subscribe to the sale and
 * unsubscribe again, and leaving without recording reverts it. Further methods look after the
 * pending mark, the classes required before a save, the ship-to name and the first-use tips.
 */
#include "src/sales/salestabrix.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salestaxlines.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/wageengine/wageengine.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/resultreporting.h"
#include "src/sales/reimbursables.h"
#include "src/styleforms/stylecommands.h"
#include "src/styleforms/styleobjects.h"

using namespace KxEnumerations;
using namespace StyleObjects;

namespace {

// The menu item that marks as pending or final.
constexpr int32_t kPendingItem = 507, kPendingInserted = 222, kPendingNamed = 223, kHistoryItem = 143,
                  kEditMenu = 2;

}  // namespace

CSalesTxnUI::CSalesTxnUI(CSalesTransaction* transaction) : CStyleUI(transaction) {}
CSalesTxnUI::~CSalesTxnUI() = default;

// --- Creation and end ---

void CSalesTxnUI::SubscribeToSale(bool on) {
    // Built anew on each call from the same object and methods, so what is taken off when leaving
    // matches what was put on at creation. A further subscription has to be added to both
    // branches.
    const CBFunctor0 customer(this, &CSalesTxnUI::OnCustomerNameChanged);
    const CBFunctor0 currency(this, &CSalesTxnUI::OnCurrencyChanged);
    if (on) {
        Sale().AdviseName(customer);
        Sale().GetCurrencyHelper()->AdviseChanged(currency);
    } else {
        Sale().UnadviseName(customer);
        Sale().GetCurrencyHelper()->UnadviseChanged(currency);
    }
}

bool CSalesTxnUI::OnCreate() {
    // Subscribes before the base class creates the window, so changes of customer or currency
    // during creation are already heard.
    SubscribeToSale(true);
    const bool isMade = CStyleUI::OnCreate();
    // The filters are added whatever the base class answered; its answer is still the one
    // returned.
    if (ACECachedValues::UsingExtendedTaxModel()) AddTaxFilters();
    return isMade;
}
void CSalesTxnUI::OnDestroy() {
    // Ends the subscriptions while the form is still whole, so that no callback reaches it during
    // the teardown of the base class.
    SubscribeToSale(false);
    CStyleUI::OnDestroy();
}

void CSalesTxnUI::OnAddNotification() {
    CStyleUI::OnAddNotification();
    // Held only where the window needs it. Another call replaces the old subscriber, and
    // OnRemoveNotification or the end of the form releases it.
    m_reimbAccntSubscriber = NeedsReimbAccntNotificationHandler()
                                 ? std::make_unique<SalesTxnUIReimbAccntChanged>(GetHFormWin())
                                 : nullptr;
}
void CSalesTxnUI::OnRemoveNotification() {
    CStyleUI::OnRemoveNotification();
    m_reimbAccntSubscriber.reset();
}

// --- Leaving it: the transaction gives back its locks ---

FormQueryCloseActionType CSalesTxnUI::OnQueryClose(int16_t button, bool force) {
    const FormQueryCloseActionType answer = CTransactionForm::OnQueryClose(button, force);
    // Only leaving without recording gives the changes up. With any other answer the sale keeps
    // its edits, since the window may stay open or the sale may have been recorded.
    if (answer == kLeaveWithoutRecording) Sale().Revert();
    return answer;
}
int32_t CSalesTxnUI::OnUndo() {
    // Reverts first, so the base class goes on with the restored sale.
    Sale().Revert();
    return CStyleUI::OnUndo();
}
void CSalesTxnUI::OnCancel() {
    Sale().Revert();
    CTransactionForm::OnCancel();
}

// --- Fields and lines that were changed ---

void CSalesTxnUI::OnDataChanged(int16_t objId) {
    constexpr int32_t kNoTaxInTaxItem = 2174;
    // The base class goes first, so the branches below work with what it has already taken in.
    CStyleUI::OnDataChanged(objId);
    if (objId == GetTaxItemFieldID()) {
        DrawTaxPercentString();
        // A rate of zero is allowed; it just brings up a one-time message.
        if (IsZero(GetTaxRate())) OneTimeMessage(nullptr, kNoTaxInTaxItem, nullptr, nullptr, nullptr);
        TellTaxedTwice();
    } else if (objId == OwnFooterField(kExchangeRate)) {
        // The exchange rate has an effect only with multiple currencies switched on.
        if (PrefGetPrefHandle()->GetUseMultiCurrency()) Sale().GetCurrencyHelper()->Update(true);
    } else if (objId == GetNameFieldObjID()) {
        // A new customer can bring another price level and another tax, so both are shown anew
        // before the prices of the lines are reapplied and double taxation is checked.
        PopulatePriceLevelUIField();
        DrawTaxPercentString();
        CustChangedRepplyPriceLevel();
        TellTaxedTwice();
    } else if (objId == OwnObject(kSalesRep)) {
        const CName person = Sale().GetSalesRep().GetNameRecord();
        // Validity is tested before the type, so a sale without a sales rep ends here quietly.
        const bool isEmployee = person.IsValid() && person.GetType() == kNameEmployee;
        if (isEmployee && KXPEmpHasBeenReleased(person)) KXPReleasedMessage(person);
    }
}

CSalesItemTarget* CSalesTxnUI::GetSalesLine(int64_t row) const {
    // Gives null for a line that is no sales line, and callers that loop over rows stop at the
    // first null.
    return dynamic_cast<CSalesItemTarget*>(GetTransaction()->GetItemTarget(int32_t(row)));
}

void CSalesTxnUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CStyleUI::OnTableDataChanged(table, row, column);
    // The order of these branches matters. The amount is handled before the tax code is asked
    // about, and TellOtherTaxCode is then called for every other column; if it returns true,
    // nothing further is done for the cell.
    if (column == GetAmountColumnObjID()) {
        OnAmountChanged(row);
    } else if (TellOtherTaxCode(row, column)) {
        return;
    } else if (column == GetColumnObjIDUsedForPriceLevel()) {
        OnItemPriceChanged(row);
    } else if (column == GetItemColumnObjID()) {
        // Reached only if the item column is not also the one that the price level works on.
        OnItemChanged(row);
    } else if (column == GetSiteColumnObjID() || column == GetRSBColumnObjID()) {
        // A change of site or bin can alter what other cells show, so the table is redrawn and not
        // just the one cell.
        RefreshTableInPlace();
    }
}

// What is shown in the customer's currency names it anew.
void CSalesTxnUI::OnCustomerNameChanged() {
    // The fields are only marked for redrawing; no amount is calculated here. Those below the
    // lines belong to the table footer and go through OwnFooterField, the others to the window.
    constexpr int16_t kBelowLines[] = {15, 16, 22, 23}, kAbove[] = {kCurrency, kHomeCurrency};
    for (int16_t field : kBelowLines) TableFtrInvalField(GetLineTable(), OwnFooterField(field), 1, 1);
    for (int16_t objId : kAbove) FormWinInvalObj(GetHFormWin(), objId, 1, 1);
}

bool CSalesTxnUI::OnDatePickDateClicked(int16_t objId, DateType32* date) {
    // False means that nothing was changed, either because another field was meant or because the
    // date is already the one picked.
    if (objId != OwnObject(kDate) || *date == Sale().GetDate()) return false;
    Sale().SetDate(*date);
    return true;
}

bool CSalesTxnUI::IsAccountChangedOrGone(const CNotifyDataEdListElementForUI& data) {
    return data.listType == kAccntList && (data.kind == kEdListChanged || data.kind == kEdListDeleted);
}
bool CSalesTxnUI::HasCustomerOtherCurrency(const CNotifyDataEdListElementForUI& data) const {
    // The element is tested here, so the line below may follow the pointer.
    const bool isOfName = data.listType == kNameList && data.kind == kEdListChanged && data.element;
    return isOfName && data.currencyChanged && data.element->GetRecNum() == Sale().GetName().GetRecNum();
}

void CSalesTxnUI::OnEdlistChanged(const CNotifyDataEdListElementForUI* data) {
    CStyleUI::OnEdlistChanged(data);
    const CAbstractEdListElement* element = data->element;
    // Only the price level of this sale's customer counts, and the notice may come without an
    // element.
    const bool isLevel =
        data->listType == kPriceLevelList && element && *element == Sale().GetName().GetPriceLevel();
    // Any change in the list of names refills the field, since it may concern the level of the
    // customer.
    if (isLevel || data->listType == kNameList) PopulatePriceLevelUIField();

    // A changed tax item is taken over only by a new sale that is not being recorded. A sale that
    // already exists keeps the tax it was made with.
    const bool isNew = !Sale().RecordingTransaction() && Sale().GetEditState() == kEditNew;
    if (!isNew || data->kind != kEdListChanged || data->listType != kItemList || !element) return;
    const CItem tax = Sale().GetTxnSalesTaxItem();
    const std::vector<CItem::Member> taxes = tax.GetMembers();
    // The tax of the sale may be made up of several items. If it has members 7 and 9, a change of
    // 9 renews the tax lines just as a change of the tax item itself does.
    const bool isPart = std::ranges::find(taxes, element->GetRecNum(), &CItem::Member::item) != taxes.end();
    if (!isPart && !(*element == tax)) return;
    // The lines are renewed before the percentage is drawn, so that the new rate is shown.
    SalesTaxLines(Sale()).Renew();
    DrawTaxPercentString();
}

// --- What it shows ---

CFormStyle* CSalesTxnUI::GetFormStyle() {
    return Sale().GetFormStyle();
}
void CSalesTxnUI::SetCustomStyle(const CCustomStyle& style) {
    Sale().SetCustomStyle(style);
    // The sale must have the new style before this, because the display is rebuilt from it.
    UpdateDisplay(true);
}
const CCustomStyle& CSalesTxnUI::GetCustomStyle() {
    return Sale().GetCustomStyle();
}

void CSalesTxnUI::UpdateDisplay(bool templateChanged) {
    // The base class lays out the window first; the stamp, the tax fields and the table are then
    // set on top of that.
    CStyleUI::UpdateDisplay(templateChanged);
    UpdateStatusBitmap();
    SetupTaxFields(true);
    RefreshTableInPlace();
    FormWinRefreshObj(GetHFormWin(), OwnObject(kClass));
}

void CSalesTxnUI::SetupArAccntFields() {
    constexpr int16_t kTitles = 1550;
    FormWinTag* window = GetHFormWin();
    Util::TString title = HostText(kTitles, GetFormTitleID());
    // The account is worth showing only if there is more than one to choose from. Otherwise its
    // label and field are hidden and the title stays plain.
    const bool hasMany = AccntTypeHasMult(kAccntReceivable, kSpecialReceivables);
    for (int16_t object : {kAccountLabel, kAccount}) FormWinSetObjShown(window, object, hasMany);
    if (hasMany) {
        FormWinRefreshObj(window, kAccount);
        // Format writes into the title that it also reads, so it is given a copy. Title "A" and
        // account "B" give "A - B".
        title.Format("%s - %s", Util::TString(title).c_str(), Sale().GetAccount().GetName());
    }
    FormWinSetTitle(window, title.c_str());
}

bool CSalesTxnUI::PrintAs(CFormStyle& style, PrintKind kind, bool preview) {
    style.SetPrintKind(kind);
    const bool isPrinted = style.PrintForm(GetHFormWin(), nullptr, preview) == 1;
    // The style outlives this call, so it is set back to the plain form whether or not printing
    // worked. It does not return to an earlier kind.
    style.SetPrintKind(kPrintForm);
    return isPrinted;
}

// --- Pending ---

void CSalesTxnUI::UpdateStatusBitmap() {
    // Read once, so that the stamp in the window and the ribbon, which gets "pending=1;" or
    // "pending=0;", tell the same.
    const bool isPending = Sale().GetPending();
    FormWinSetObjShown(GetHFormWin(), kPendingStamp, isPending);
    TellRibbon("pending=%d;", isPending);
    FormMgrInval(GetFormMgr());
}

void CSalesTxnUI::ShowPendingInMenu(HMENU menu) {
    constexpr int16_t kMenuWords = 400, kMarkPending = 162, kMarkFinal = 163;
    char kind[CTransaction::kTypeNameSize];
    Sale().GetTypeName(kind);
    // The item names what a click would do, not the present state: a pending sale offers to be
    // marked final.
    const Util::TString text = HostText(kMenuWords, Sale().GetPending() ? kMarkFinal : kMarkPending);
    MenuReplaceItem(GetKXWinInstance(), kPendingItem, kPendingNamed, menu, true, kind, text.c_str());
}

void CSalesTxnUI::OnMarkPending() {
    constexpr int16_t kFeature = 1019;
    constexpr int32_t kStaysFinal = 611;
    // Approval is asked for before the sale is tested for being editable, and either one can end
    // the command without a change.
    if (ApproveLaunchFeature(kFeature, 0, true).ApproveAll().Failed() || !OnIsEditable()) return;
    const HRESULT result = Sale().SetPending(!Sale().GetPending());
    // This result has a message of its own, so it is caught before the general handling of
    // failures.
    if (result == kErrNotEditable) return KXWarnMsgO(0, KX_HERE, kStaysFinal);
    if (FAILED(result)) return void(TxnHandleReturn(result, &Sale(), GetHFormWin(), 0));
    // The menu and the stamp follow only after the sale has accepted the change, so a refusal
    // leaves them as they were.
    ShowPendingInMenu(nullptr);
    UpdateStatusBitmap();
}

void CSalesTxnUI::OnSetMenuState(SetMenuStateTag* state) {
    CStyleUI::OnSetMenuState(state);
    CTransactionForm::OnSetMenuState(state);
    // The item has to be in the menu before ShowPendingInMenu can replace its text.
    MenuInsertItem(GetKXWinInstance(), kPendingInserted, kHistoryItem, kEditMenu);
    ShowPendingInMenu(state->menu);
    // Disabled last, after the item has been inserted and given its text.
    if (state->skip) GlueDisableMenuItem(state->menu, kPendingItem);
}

void CSalesTxnUI::OnSetCommandContext(KXCommandMap* commands) {
    // Added ahead of the commands of the transaction form.
    commands->Add(new SalesTabrixEditItemCommand(this));
    CTransactionForm::OnSetCommandContext(commands);
}

// --- Before a save: a class for every line that earns something ---

bool CSalesTxnUI::HandlePromptForClasses() {
    constexpr int32_t kTime = 2;
    const CSalesTransaction& sale = Sale();
    for (int32_t i = 0; i < sale.GetItemTargetCount(); ++i) {
        const CItemTarget* line = sale.GetItemTarget(i);
        if (!line || line->IsBlank()) continue;
        const CItem& item = line->GetItem();
        // Billed time on an invoice can come without an item, so it needs a class where other
        // lines without an item name are skipped.
        const bool isBilledTime =
            sale.GetTViewType() == TVIEW_INVOICE && int32_t(line->GetIsReimbursable()) == kTime;
        if (!*item.GetName() && !isBilledTime) continue;
        const ItemTypeType type = item.GetType();
        // Groups, their end lines, subtotals and sales tax earn nothing by themselves. An invoice
        // with a subtotal and a service, both without a class, prompts for the service alone.
        const bool needsNone =
            item.GetIsGroup() || type == kItemGroupEnd || type == kItemSubtotal || type == kItemSalesTax;
        if (!needsNone && !*line->GetClass().GetName()) {
            return TxnDisplayClassMissingPrompt(kClassMissingOnLines);
        }
    }
    return true;
}

// --- Where it is shipped to ---

void CSalesTxnUI::AdviseComboBoxString(CBFunctor0 changed) {
    CStyleUI::AdviseComboBoxString(changed);
    // The sale calls NameChanged of the style and not the callback passed in. The functor is made
    // through a CStyleUI pointer here and when unsubscribing, so that the two match.
    Sale().AdviseName(CBFunctor0(static_cast<CStyleUI*>(this), &CStyleUI::NameChanged));
}
void CSalesTxnUI::UnadviseComboBoxString(CBFunctor0 changed) {
    CStyleUI::UnadviseComboBoxString(changed);
    Sale().UnadviseName(CBFunctor0(static_cast<CStyleUI*>(this), &CStyleUI::NameChanged));
}

const CName* CSalesTxnUI::GetShipToName() {
    // Points into the sale, so it is good only as long as the sale is.
    if (auto* sale = dynamic_cast<CSalesTransaction*>(GetTransaction())) return &sale->GetName();
    KX_LOG(5, 5)
    ("CSalesTxnUI::GetShipToName can't get the CSalesTransaction from GetTransaction.");
    return nullptr;
}
CName* CSalesTxnUI::GetShipToWritableName() {
    if (auto* sale = dynamic_cast<CSalesTransaction*>(GetTransaction())) {
        // The name is taken from the first target of the transaction being edited. Writing to it
        // changes the sale, and without such a target the result is null.
        TargType* source = sale->GetTEditHandle()->t->GetTarget(0);
        return source ? source->GetWritableCName() : nullptr;
    }
    KX_LOG(5, 5)
    ("CSalesTxnUI::GetShipToWritableName can't get the CSalesTransaction from GetTransaction.");
    return nullptr;
}

// --- First-use tips of the lines ---

int64_t CSalesTxnUI::OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                  int64_t d1, int64_t d2) {
    // Answers yes if at least one offered tip is not in this list: 1111 and 1112 together give no,
    // 1111 with 1057 gives yes, and an empty list gives no. This replaces whatever the base class
    // had put into d2.
    constexpr int32_t kNeverHere[] = {1111, 1112};
    CTransactionForm::OnCanShowFtu(window, event, object, objId, d1, d2);
    const auto* tips = reinterpret_cast<const std::vector<int32_t>*>(d1);
    // Without a list of tips the answer in d2 is left as the base class set it.
    if (!tips) return 0;
    *reinterpret_cast<uint8_t*>(d2) = std::ranges::any_of(
        *tips, [&](int32_t tip) { return std::ranges::find(kNeverHere, tip) == std::end(kNeverHere); });
    return 0;
}

RECT CSalesTxnUI::OnScreen(const RECT& inside) const {
    POINT corner;
    ClientToScreen(GetWindow(), &corner);
    return {inside.left + corner.x, inside.top + corner.y, inside.right + corner.x, inside.bottom + corner.y};
}

int64_t CSalesTxnUI::OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                  int64_t d1, int64_t d2) {
    constexpr int64_t kPriceRules = 1057, kLines = 1080;
    CTransactionForm::OnGetFTURect(window, event, object, objId, d1, d2);
    auto* place = reinterpret_cast<RECT*>(d2);
    TevraTableTag* table = FormWinGetObjRefHandle(window, GetTableObjID());
    // Both the rectangle to fill and the table are needed; without either one the place stays as
    // the base class left it.
    if (!place || !table) return 0;
    if (d1 == kLines) *place = Shrunk(OnScreen(table->object->rect), -2);
    if (d1 == kPriceRules && SalesPrefs().GetEnhancedPricing()) {
        // Marks a small strip at the right edge of the price column. In table coordinates, a
        // column with its right edge at 300 and its top at 100 gives 275 to 300 across, starting
        // at 120.
        constexpr int32_t kWidth = 25, kBelowTop = 20, kBelowHeader = 2;
        RECT column;
        // If the price column has no rectangle to give, the place is not touched.
        if (!TableColumnGetRect(table, GetPriceColumnObjID(), &column)) return 0;
        *place = OnScreen({column.right - kWidth, column.top + kBelowTop, column.right,
                           column.top + kTableHeaderHeight + kBelowHeader});
    }
    return 0;
}
