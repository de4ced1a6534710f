/*
 * Runs a payable form from its set-up to the work after a save. OnInitSubForm does what is needed
 * once, while InitForm and OnRefresh put buttons, tabs, colours and currency fields right for the
 * transaction at hand, which holds the data. A click on another kind goes to the stack, whose
 * record of the switch gives InitForm the lines tab and OnGetFirstObj the clicked object. The end
 * of the paid time is kept in the form, not the transaction, so OnSave carries it over to
 * FormSaved.
 */
#include "src/payables/payableform.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/taxfilters.h"
#include "host/books/catalogmodel/timeactivities.h"
#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/commandshell/contextlines.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/subforms.h"
#include "src/framework/approvals.h"
#include "src/framework/confirmingedits.h"
#include "src/history/namehistorysubform.h"

using namespace KxEnumerations;
using namespace PayableObjects;

// --- Its objects ---

namespace {

constexpr int32_t kAllNames = 0, kVendors = 2;  // views of the list

// It only shows which kind this form is for: a click on it makes the window show another form.
class KindBinder : public FOBinder<bool, bool> {
  public:
    explicit KindBinder(bool isSet)
        : FOBinder({this, &KindBinder::Accept}, {this, &KindBinder::IsSet}, {}, {}, {}), m_isSet(isSet) {}

  private:
    // Reports success but keeps nothing. OnObjClick makes the switch, and IsSet goes on telling
    // the kind of this form even if the switch is refused.
    HRESULT Accept(const bool&, CBFunctor0) { return kOk; }
    bool IsSet() const { return m_isSet; }
    const bool m_isSet;
};

}  // namespace

FieldEntry CPayableForm::BindKindChoice(int16_t kind, bool isSet) {
    return {kind, static_cast<FOBinderVoidStar*>(new KindBinder(isSet))};
}

FieldEntry CPayableForm::BindObject(int16_t id) {
    using Self = CPayableForm;
    CTransaction* purchase = GetTransaction();
    switch (id) {
        case kAsCharge:
        case kAsCredit:
            return BindKindChoice(kFieldRadio, GetCredit());
        case kAccount:
            // The view is the source type plus one, so a source type of 2 asks for view 3.
            return {kFieldElementAdd, purchase->AccountBinder(), int32_t(Posted().GetSourceType()) + 1};
        case kPayee:
            // Bound to the form's own methods and not straight to the transaction, so that a payee
            // typed here passes through SetName, which raises the flag behind IsSettingPayee.
            return {kFieldElementAdd,
                    MakeBinder<CName>(this, &Self::GetName, &Self::SetName, &Self::ValidateName,
                                      &Self::AdviseName, &Self::UnadviseName),
                    Posted().GetSourceType() == kAccntPayable ? kVendors : kAllNames};
        case kHomeAmount:
            return {kFieldAmountShown, purchase->HomeAmountBinder()};
        case kAddress:
            return {kFieldAddress, purchase->WholeAddressBinder()};
        default:
            return CPurchaseTransactionItemEditForm::BindObject(id);
    }
}

int64_t CPayableForm::OnInitSubForm(FormMgrTag* manager) {
    if (const int64_t failed = CPurchaseTransactionItemEditForm::OnInitSubForm(manager)) return failed;
    FOEditSetDefaultView(OwnObject(kPayee), kVendors);
    if (!TakesEntityLines()) FOTabRemoveTab(OwnObject(kTabs), kEntityTab, 0);
    SetFormats();
    SetClassField();
    if (ACECachedValues::UsingExtendedTaxModel()) AddTaxFilters();
    FormWinAcceptBarcodes(GetHFormWin());
    return 0;
}

// In a charge the transaction's own amount is negative and its lines positive; in a credit it is
// the other way round. A bill of 100 is kept as -100 with a line of 100, so only the header
// amounts are turned. A credit for 3 pieces at 100 is kept as 100 with a line of -100 and a
// quantity of -3, so the lines and taxes are turned instead.
void CPayableForm::SetFormats() {
    if (!GetCredit()) {
        for (int16_t amount : {int16_t(kAmount), kHomeAmount})
            FormWinSetObjFormat(GetHFormWin(), amount, kFormatSignReversed);
        return;
    }
    for (int16_t tax : {kTaxAmount, kTax1, kTax2})
        FormWinSetObjFormat(GetHFormWin(), tax, kFormatSignReversed);
    TableSetFieldFormat(OwnTable(kExpenses), ExpenseColumn::kAmount, kFormatSignReversed);
    TableSetFieldFormat(ItemTable(), ItemColumn::kAmount, kFormatSignReversed);
    TableSetFieldFormat(ItemTable(), ItemColumn::kQuantity, kFormatQuantity | kFormatSignReversed);
}

void CPayableForm::AddTaxFilters() {
    FOEditAddFilter(TableGetObjHandle(ItemTable(), ItemColumn::kItem), new ExcludeSalesTaxItemsCustomFilter);
    // Tax codes can be chosen on item lines, on expense lines and for the whole transaction; each
    // place gets a filter object of its own.
    for (FormObjTag* code :
         {TableGetObjHandle(ItemTable(), ItemColumn::kTax),
          TableGetObjHandle(OwnTable(kExpenses), ExpenseColumn::kTax), OwnObject(kTaxCode)})
        FOEditAddFilter(code, new TaxCodeForPurchasesCustomFilter);
}

void CPayableForm::WatchTransaction(bool on) {
    CPurchaseTransactionItemEditForm::WatchTransaction(on);
    CTransaction* purchase = GetTransaction();
    CCurrencyHelper* currency = purchase->GetCurrencyHelper();
    // The same functors serve both directions, so that what is unadvised matches what was advised.
    // Each call with true needs one with false before the form goes, or the transaction would call
    // into a form that is no longer there.
    const CBFunctor0 amount(this, &CPayableForm::OnAmountChanged),
        rate(this, &CPayableForm::OnCurrencyChanged);
    on ? purchase->AdviseAmount(amount) : purchase->UnadviseAmount(amount);
    on ? currency->AdviseChanged(rate) : currency->UnadviseChanged(rate);
}

// --- After a load ---

void CPayableForm::InitForm() {
    CPurchaseTransactionItemEditForm::InitForm();
    ShowObjects({kSelectOrder, kReceiveAll, kShowOrder}, StockPrefs().GetInventory());
    // Zero means that no tab was noted, and the active one stays.
    if (const int16_t lines = Stack().GetSwitch().lines) ActivateLinesTab(lines);
    UpdateKindChoice();
}

int64_t CPayableForm::OnRefresh() {
    CPurchaseTransactionItemEditForm::OnRefresh();
    SetAccountObjColor();
    DisplayAccountBalance();
    SetupMultiCurrencyFields();
    return 0;
}

int16_t CPayableForm::OnGetFirstObj() {
    if (const int16_t clicked = Stack().GetSwitch().clicked) return clicked;
    const int16_t first = CPurchaseTransactionItemEditForm::OnGetFirstObj();
    // The base may name a field that this form has hidden, where the user couldn't type; the payee
    // takes its place.
    return FormWinObjIsVisible(GetHFormWin(), first) ? first : int16_t(kPayee);
}

int32_t CPayableForm::OnUndo() {
    constexpr int32_t kDone = 1;
    // A switch of kind is taken back first, and the undo ends there, leaving the base undo for the
    // next time.
    if (Stack().UndoSwitch()) return kDone;
    const int32_t result = CPurchaseTransactionItemEditForm::OnUndo();
    if (NameHistorySubform* history = Stack().GetNameHistorySubform()) history->SetTransactionChange();
    return result;
}

// --- The header ---

HRESULT CPayableForm::SetName(const CName& payee, CBFunctor0 except) {
    // Raised while the transaction sets the name, so that callbacks running inside that call can
    // tell the user's choice from a payee that came in another way. Code that sets the name on the
    // transaction directly leaves it down.
    const RaisedFlag byUser(m_isSettingPayee);
    return GetTransaction()->SetName(payee, except);
}

// An only expense line follows an amount that was typed.
void CPayableForm::OnDataChanged(int16_t objId) {
    if (KindChosenBy(objId) == TVIEW_ANY) CPurchaseTransactionItemEditForm::OnDataChanged(objId);
    // An amount that is calculated from the lines must not be balanced back onto them.
    if (objId == kAmount && !GetTransaction()->GetIsAutoCalculateAmount()) Balance(true);
}

// The field shows again what the transaction has kept.
void CPayableForm::OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) {
    CPurchaseTransactionItemEditForm::OnValidateFieldFailed(objId, object, code);
    if (objId == kPayee || objId == kAccount) FormWinRefreshObj(GetHFormWin(), objId);
}

FormClickReturnType CPayableForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    const TViewType chosen = KindChosenBy(objId);
    if (chosen == TVIEW_ANY) return CPurchaseTransactionItemEditForm::OnObjClick(objId, d1, d2, button);
    // The kind is compared first, because MayBecome may tell the user of a refusal, which a click
    // on the present kind must not bring. Refused or not, the click counts as handled, so the base
    // doesn't act on it too.
    if (chosen != GetView() && MayBecome(chosen)) Stack().SwitchKind(chosen);
    return kClickHandled;
}

bool CPayableForm::IsChangeApproved(int32_t field) const {
    return ApproveUITransChanged(ApproveUITransChangedFields(field), this).ApproveAll().Succeeded();
}

// A band in the account's colour tells at a glance where the money comes from.
void CPayableForm::OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) {
    if (objId != kAccountFrame) return;
    // The colour comes through a virtual method, which lets an item receipt put its own in place
    // of the account's. The old pen is set back for whatever is drawn next.
    const int16_t before = device->SetFG(GetPenOf(GetBkgndBorderColor()));
    device->FillRect(*place);
    device->SetFG(before);
}

void CPayableForm::OnSetMenuState(SetMenuStateTag* state) {
    CPurchaseTransactionItemEditForm::OnSetMenuState(state);
    for (int32_t item : {kMenuRecalculate, kMenuClearSplits}) GlueEnableMenuItem(state->menu, item);
    // Three cases: the item goes if time isn't tracked, is enabled if this form offers time, and
    // is otherwise left as the base set it.
    if (!IsTimeTracked()) {
        RemoveContextLine(*state, kMenuTime);
    } else if (OffersTime()) {
        GlueEnableMenuItem(state->menu, kMenuTime);
    }
}

// --- The lines ---

HRESULT CPayableForm::OnSelectPO() {
    constexpr int32_t kNotOnCredit = 331;
    if (GetCredit()) {
        KXWarnMsgO(0, KX_HERE, kNotOnCredit);
        // The user has already been told, so the refusal is not passed on as a failure.
        return kOk;
    }
    const HRESULT result = CPurchaseTransactionItemEditForm::OnSelectPO();
    if (SUCCEEDED(result)) UpdateKindChoice();
    return result;
}

bool CPayableForm::OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) {
    // Asked before and after, because only the loss of the last linked line matters. With two
    // linked lines, deleting one changes nothing here; deleting the second clears the order fields
    // and opens the kind choice anew.
    const bool wasLinked = CanReceiveAgainstPOs();
    const bool isDeleted = CPurchaseTransactionItemEditForm::OnTableDeleteRow(table, row, count);
    if (wasLinked && !CanReceiveAgainstPOs()) {
        SetPurchaseOrderFields(false);
        UpdateKindChoice();
    }
    return isDeleted;
}

// --- Saving ---

bool CPayableForm::OnPreLockValidate() {
    // The order spares the user needless questions: lines without a name are confirmed only when
    // nothing else stops the save.
    return CPurchaseTransactionItemEditForm::OnPreLockValidate() && HasRequiredNumbers() &&
           ConfirmLinesWithoutName();
}

bool CPayableForm::HandlePromptForClasses() {
    return AreTransactionClassesDefined(kClassesBelowFirstLine) ||
           TxnDisplayClassMissingPrompt(kClassMissingOnLines);
}

// A save that stays on the transaction loads it anew, and with it the form.
FormSaveReturnType CPayableForm::OnSave(int16_t button) {
    // Kept aside because the reload may clear the member, and put back whatever the result, since
    // StorePayPeriodEnd still needs it.
    const DateType32 paidUntil = m_timeRangeEnd;
    const FormSaveReturnType result = CPurchaseTransactionItemEditForm::OnSave(button);
    m_timeRangeEnd = paidUntil;
    return result;
}

void CPayableForm::FormSaved() {
    StorePayPeriodEnd();
}

// The time that was paid for is not offered again.
void CPayableForm::StorePayPeriodEnd() {
    // Taken and cleared in one step, so that the next transaction can't inherit the date, even
    // when a return below ends the work early.
    const DateType32 end = std::exchange(m_timeRangeEnd, {});
    bool paysTime = false;  // its lines may have been cleared again
    for (int32_t row = 0; ItemLine(row); ++row) paysTime |= ItemLine(row)->GetBasedOnTact();
    CName payee = GetName();
    // The payee may have been changed after the time was chosen, and the date must not go to
    // someone else.
    if (!paysTime || payee.GetRecNum() != m_payeeOfTime) return;
    LockReturnInfoType info;
    // The lock is tried last, so that no early return leaves it held. If it can't be had, the pay
    // period's end simply isn't stored.
    if (!LegalDate(end, 0, 1) || payee.IsNotValid() || !payee.AcquireWriteLock(&info)) return;
    payee.SetNonEmployeePayPeriodEndDate(end);
    payee.Save();
    payee.ReleaseWriteLock();
}
