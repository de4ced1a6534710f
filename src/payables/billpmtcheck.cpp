/*
 * Shows and edits a check that pays vendor bills, with its header fields, a table of bills and a
 * discount dialog for the selected row. The payment holds the state: binders of fields and table
 * rows write into it, and it calls back through the functors set in WatchTransaction, which
 * refresh the amount in words, the currency fields and the table. Lock errors come back by that
 * same route, apart from the table's own failure messages. Two static objects at the top tie the
 * form to its view and its start-up routine.
 */
#include "src/payables/billpmtcheck.h"

#include "host/books/commonkit/drawing.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"
#include "src/framework/currencies.h"
#include "src/framework/heldbills.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/module.h"
#include "src/framework/rowbinders.h"
#include "src/payables/billdiscountform.h"
#include "src/payables/checkddhlp.h"
#include "src/payables/payableobjects.h"
#include "src/payables/purchasestack.h"
#include "src/paybills/rowlockerrors.h"
#include "src/paybills/tilvoutil.h"

using namespace PayableObjects;
using Form = CBillPmtCheckForm;
using Base = CPurchaseTransactionEditForm;

namespace {

constexpr int16_t kLayout = 471, kBills = 342, kDiscounts = 353;
// ValidateName lets this one verdict pass, and SetName acts on it, so the two must keep using the
// same code.
constexpr HRESULT kErrNotPayableOnline = HRESULT(0x800410B4);

// Being static, it is constructed at load time and gives the window the layout, the view and the
// function that makes this form with its payment and confirmation.
const PurchaseTab kTab(kLayout, TVIEW_BILLCHECK,
                       &MakeTabForm<Form, CBillPmtCheck, CDirectDepositCheckConfirm>,
                       PurchaseTab::kNextOfFirstTab);
const FormsInitialiser kInitialiser(FormsInitialiser::kCheckStack, &Form::InitializeModule);

}  // namespace

// --- Its life ---

HRESULT Form::InitializeModule() {
    AddStyleUpdateCommand("kxw:BillPmtCheckStyleUpdate", TVIEW_BILLCHECK);
    // The result rests on the opening command alone; if that can't be added, start-up hears of a
    // failure.
    return AddOpeningCommand<TVIEW_BILLCHECK, kMenuWriteChecks>("billpmtcheck") ? kOk : kErrFailure;
}

Form::CBillPmtCheckForm(CTransactionForm* stack, CBillPmtCheck* payment) : Base(stack, payment) {
    SetOLBHelper(new CCheckFormDirectDepositHelper(this));
    // Tells the confirmation which payment it belongs to. A missing confirmation or one of another
    // type gives null and is left alone.
    if (auto* confirm = dynamic_cast<CDirectDepositCheckConfirm*>(payment->GetConfirm()))
        confirm->SetTxn(payment);
}

// The cast isn't checked. The constructor accepts only a CBillPmtCheck, and a transaction put in
// its place later has to be one as well.
CBillPmtCheck& Form::Payment() const {
    return static_cast<CBillPmtCheck&>(*GetTransaction());
}

int32_t Form::GetWindowTitleResIndex() {
    constexpr int32_t kBillPaymentByCheck = 38;
    return kBillPaymentByCheck;
}

int64_t Form::OnGetOffsets(SubFormTag* subForm) {
    return BindLayout(subForm, kLayout);
}

FieldEntry Form::BindObject(int16_t id) {
    constexpr int16_t kProcessingDate = 452, kDeliveryDate = 454, kDateShown = 465, kDeliveryShown = 466;
    constexpr int32_t kVendors = KxEnumerations::kNameVendor + 1;
    CTransaction* payment = GetTransaction();
    // clang-format off
    switch (id) {
        // The view limits the choice to the payment's source type; views are numbered one above
        // the type.
        case kAccount:          return {kFieldElement, payment->AccountBinder(), Payment().GetSourceType() + 1};
        case kHomeAmount:       return {kFieldAmountShown, payment->HomeAmountBinder()};
        case kAddress:          return {kFieldAddress, payment->WholeAddressBinder()};
        case kPayOnline:        return {kFieldCheck, payment->OnlineStateBinder()};
        case kDirectDeposit:    return {kFieldCheck, payment->DirectDepositBinder()};
        case kIncludeReference: return {kFieldCheck, payment->TransmitMemoBinder()};
        // Shares the memo's binding, so both objects edit the same text.
        case kOnlineMemo:       return Base::BindObject(kMemo);
        case kProcessingDate:   return {kFieldDate, payment->DeliveryDateBinder()};
        case kDeliveryDate:     return {kFieldDate, payment->DateBinder()};
        // A display twin: it reads the same binder as kProcessingDate, and the next one the same
        // as kDeliveryDate, so each shows what its partner edits.
        case kDateShown:        return {kFieldDateShown, payment->DeliveryDateBinder()};
        case kDeliveryShown:    return {kFieldDateShown, payment->DateBinder()};
        // The payee is bound to this form's own methods below, not straight to the payment, so
        // that ValidateName and SetName can deal with a payee who can't be paid online.
        case kPayee:            break;
        default:                return Base::BindObject(id);
    }
    // clang-format on
    return {kFieldElement,
            MakeBinder<CName>(this, &Form::GetName, &Form::SetName, &Form::ValidateName, &Form::AdviseName,
                              &Form::UnadviseName),
            kVendors};
}

int64_t Form::OnInitSubForm(FormMgrTag* manager) {
    if (const int64_t failed = Base::OnInitSubForm(manager)) return failed;
    // Only the display is turned round: a stored -50 reads as 50, and the value itself stays
    // negative.
    for (int16_t amount : {int16_t(kAmount), kHomeAmount})
        FormWinSetObjFormat(GetHFormWin(), amount, kFormatSignReversed);
    // Counted from 0 in the order of BindersOf: bill amount, amount due and payment. Moving a
    // column there means changing these numbers too.
    constexpr int16_t kAmountColumns[] = {4, 5, 7};
    for (int16_t column : kAmountColumns) TableSetFieldFormat(OwnTable(kBills), column, kFormatSignReversed);
    SetupOrderButton();
    return 0;
}

// One method adds and removes the watches, so each Advise has its matching Unadvise with an equal
// functor. A watch that is left on would let the payment call a form that no longer shows it.
void Form::WatchTransaction(bool on) {
    using P = CBillPmtCheck;
    Base::WatchTransaction(on);
    P* payment = &Payment();
    const CBFunctor0 amount(this, &Form::OnAmountChanged), rate(this, &Form::OnCurrencyChanged);
    on ? payment->AdviseAmount(amount) : payment->UnadviseAmount(amount);
    on ? payment->GetCurrencyHelper()->AdviseChanged(rate)
       : payment->GetCurrencyHelper()->UnadviseChanged(rate);
    (payment->*(on ? &P::AdviseLockError : &P::UnadviseLockError))({this, &Form::OnLockError});
    (payment->*(on ? &P::AdviseBillPmtChanged : &P::UnadviseBillPmtChanged))({this, &Form::OnBillPmtChanged});
    (payment->*(on ? &P::AdviseBillPmtTxListChanged : &P::UnadviseBillPmtTxListChanged))(
        {this, &Form::OnBillPmtTxListChanged});
}

int64_t Form::OnRefresh() {
    Base::OnRefresh();
    SetDocField();
    DisplayAmountInWords();
    SetupMultiCurrencyFields();
    SetAccountObjColor();
    DisplayAccountBalance();
    return 0;
}

void Form::OnRestarted() {
    Base::OnRestarted();
    InitBillPmtStyleTemplateId();
}

int32_t Form::OnUndo() {
    const int32_t result = Base::OnUndo();
    // An undo changes the payment beneath the form, and things worked out from it, such as the
    // amount in words, have to be redone. The base's result is still the answer.
    OnRefresh();
    return result;
}

FormSaveReturnType Form::OnSave(int16_t button) {
    const CTransaction* payment = GetTransaction();
    // Read before the save, because oldT describes the stored state that saving may replace. A
    // payment with record number 0 was never saved, so it counts as no deposit and oldT isn't
    // touched.
    const bool wasDeposit = payment->GetRecNum() &&
                            payment->GetTEditHandle()->oldT->GetMaster()->GetIsDirectDepositPaymentMethod();
    const FormSaveReturnType result = Base::OnSave(button);
    // Only a payment that has just become a direct deposit sets the flag; saving an existing one
    // again doesn't. The flag is never cleared here, so several saves lead to one confirmation on
    // closing.
    if (result == kOk && payment->GetDirectDeposit() && !wasDeposit) m_confirmsDirectDeposit = true;
    return result;
}

FormCloseActionType Form::OnClose() {
    for (TViewType view : {TVIEW_BILLCHECK, TVIEW_BILLCCARD}) SetCurrentBillPmtTransTemplateId(view, 0);
    const FormCloseActionType answer = Base::OnClose();
    // The flag is read and cleared only when the window is really going. A close that is refused
    // keeps it for the next attempt, and a successful one can't confirm twice.
    if (answer == kCloseDestroy && std::exchange(m_confirmsDirectDeposit, false))
        new DelayedDisplayConfirmationAndSendToCorvaneDialog;
    return answer;
}

// --- The payee ---

const CName& Form::GetName() const {
    return Payment().GetName();
}

HRESULT Form::ValidateName(const CName& payee) const {
    const HRESULT result = Payment().ValidateName(payee);
    // A payee who merely can't be paid online isn't refused, since the payment can still go out on
    // paper; SetName settles how.
    return result == kErrNotPayableOnline ? kOk : result;
}

HRESULT Form::SetName(const CName& payee, CBFunctor0) {
    // Validates once more, as ValidateName has hidden this verdict from the field. If
    // MakePayeeValid doesn't succeed, the payment stops being an online one before the new payee
    // goes in; otherwise it stays online.
    if (Payment().ValidateName(payee) == kErrNotPayableOnline && !MakePayeeValid(GetHFormWin(), payee, true))
        Payment().SetOnlineState(OLSTATE_NOTONLINE);
    return Payment().SetName(payee);
}

void Form::AdviseName(CBFunctor0 changed) {
    Payment().AdviseName(changed);
}
void Form::UnadviseName(CBFunctor0 changed) {
    Payment().UnadviseName(changed);
}

// --- Its objects ---

FormClickReturnType Form::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    // A further button of this sort needs only its pair here, as long as its method takes nothing
    // and returns an HRESULT.
    constexpr std::pair<int16_t, HRESULT (Form::*)()> kButtons[] = {
        {kRecalculate, &Form::OnRecalculate},
        {kDiscounts, &Form::OnDiscountInfo},
        {kClearSplits, &Form::OnClearDistribution}};
    for (const auto& [id, act] : kButtons) {
        if (id != objId) continue;
        // The field being edited is validated first, so the action doesn't work on a payment that
        // lacks the last entry. If that fails nothing is done, yet the click still counts as
        // handled.
        if (FormWinValidateCurObj(GetHFormWin())) (this->*act)();
        return kClickHandled;
    }
    if (objId != kOrderChecks && objId != kOrderChecksFromProduct)
        return Base::OnObjClick(objId, d1, d2, button);
    ExecuteCommandInContext(nullptr, "kxw:WENDAXOrderChecksBillPayment");
    return kClickHandled;
}

// The other account is payables, where its bills stand.
bool Form::OnDoMenuCommand(int16_t command) {
    const CTarget* payables = Payment().GetTarget(1);
    // A payment without a second target has no payables account to go to, so the command falls
    // through to the base.
    if (command != kMenuOtherRegister || !payables) return Base::OnDoMenuCommand(command);
    LedgerViewsGoToRegister(payables->GetAccnt(), TargType(payables->GetRecNum(), kFeatureOrdinary), 1, 1, 0,
                            0);
    return true;
}

void Form::DisplayBitmaps() {
    // A void payment doesn't carry the stamp, even if it was cleared.
    ShowObjects({kClearedStamp}, Payment().GetClearedState() == kCleared && !Payment().IsVoid());
}

GlueColorTag Form::GetBkgndBorderColor() const {
    return Payment().GetAccount().GetColor();
}

void Form::OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) {
    if (objId != kAccountFrame) return;
    // SetFG hands back the colour in use before, which is restored after filling so that whatever
    // is drawn next isn't tinted.
    const int16_t before = device->SetFG(GetPenOf(GetBkgndBorderColor()));
    device->FillRect(*place);
    device->SetFG(before);
}

// Called by the payment, not by the field, so it also covers amounts that change without typing.
// The words and the home amount both follow from the amount and are redone together.
void Form::OnAmountChanged() {
    DisplayAmountInWords();
    FormMgrRefreshObj(GetOwnManager(), kHomeAmount);
}

HRESULT Form::OnClearDistribution() {
    if (FormWinIsEditable(GetHFormWin())) Payment().ClearDistribution();
    return kOk;
}

HRESULT Form::OnRecalculate() {
    // A form that can't be edited answers kOk without touching the payment, as OnClearDistribution
    // does; otherwise the payment's own verdict is returned.
    return FormWinIsEditable(GetHFormWin()) ? Payment().Recalculate() : kOk;
}

HRESULT Form::OnDiscountInfo() {
    constexpr int32_t kNoBillSelected = 361, kNotPaid = 858, kNoBill = 332;
    // Kept as a RowReference instead of a plain pointer because the bill is used again after the
    // dialog has closed.
    const RowReference<CBillTxlItem> bill =
        ReferenceTo(Payment().GetBill(int32_t(TableGetLastActiveRow(OwnTable(kBills)))));
    // The test for no bill must come first, as the others read the bill. A row has to be ticked
    // for payment before it can take a discount.
    const int32_t warning = !bill                 ? kNoBillSelected
                            : !bill->GetPaid()    ? kNotPaid
                            : !bill->IsBillView() ? kNoBill
                                                  : 0;
    if (warning) return KXWarnMsgO(0, KX_HERE, warning), kOk;

    CBillDiscountForm dialog(*bill);
    // Editability is tested after the dialog, so on a payment that can't be changed the discount
    // can still be looked at; whatever was entered is dropped.
    if (!dialog.Run(GetWindow()) || !FormWinIsEditable(GetHFormWin())) return kOk;
    // Account and class go in before the discount, so SetDiscount, whose verdict is returned,
    // finds them in place.
    bill->SetDiscountAccount(dialog.GetDiscountAccount());
    bill->SetDiscountClass(dialog.GetDiscountClass());
    return bill->SetDiscount(dialog.GetDiscount());
}

// --- Currencies ---

void Form::OnCurrencyChanged() {
    SetupMultiCurrencyFields();
    GetOLBHelper()->SetOnlineFields();  // other money isn't paid online
}

void Form::SetupMultiCurrencyFields() {
    const bool hasSeveral = HasSeveralCurrencies();
    const CCurrency currency = Payment().GetCurrencyHelper()->GetCurrency();
    // With a single currency nothing counts as foreign, and the rate and home amount are hidden.
    const bool isForeign = hasSeveral && !currency.IsHomeCurrency();
    ShowObjects({kRateLabel, kExchangeRate, kHomeAmount}, isForeign);
    ShowCurrencyAsOnPaper();
    // Must stay below the calls above: even with one currency the fields have to be hidden, but
    // there is no label or currency text to renew.
    if (!hasSeveral) return;
    SetObjectTitle(kRateLabel, ExchangeRateLabel(currency));
    // Checks can be ordered only while the payment is in the home currency.
    EnableObjects({kOrderChecks, kOrderChecksFromProduct}, !isForeign);
    // These objects carry a currency text through OnFieldHasCustomStaticText and must be drawn
    // again to show the new one.
    for (int16_t object :
         std::initializer_list<int16_t>{kAmount, kHomeAmount, kPayee, kExchangeRate, kBalance})
        FormMgrRefreshObj(GetOwnManager(), object);
}

FOEditCustomStaticTextStyleTag Form::OnFieldHasCustomStaticText(int16_t objId) {
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return kNoStaticText;
    // Amounts have their currency in front; the payee, the account and the rate, handled next,
    // have it after the label.
    if (objId == kAmount || objId == kHomeAmount || objId == kBalance) return kBeforeAmount;
    return objId == kPayee || objId == kAccount || objId == kExchangeRate ? kAfterLabel : kNoStaticText;
}

bool Form::OnGetFieldCurrencyInfo(int16_t objId, int32_t& recNum) {
    const bool isAtHome = objId == kHomeAmount || objId == kExchangeRate;
    const bool isOfAccount = objId == kAccount || objId == kBalance;
    const CCurrency own = Payment().GetCurrencyHelper()->GetCurrency();
    // Three currencies can meet on one check. In a dollar company, a payment in euros from a
    // dollar account gives euros for the amount, dollars for the balance because of its account,
    // and dollars for the home amount.
    recNum = (isAtHome      ? GetHomeCurrency()
              : isOfAccount ? Payment().GetAccount().GetCurrency()
                            : own)
                 .GetRecNum();
    return true;
}

// --- The table of bills ---

namespace {

using CBillPmtTableData = RowBinders<CBillTxlItem, 8>;

// The order here is the column order, which the field kinds in OnTableGetOffsets and the column
// numbers in OnInitSubForm follow. Only the paid tick and the payment have a setter; the other
// columns just show.
CBillPmtTableData::Binders BindersOf(CBillTxlItem* bill) {
    using Row = CBillTxlItem;
    return {MakeBinder<bool>(bill, &Row::GetPaid, &Row::SetPaid),
            MakeBinder<DateType32>(bill, &Row::GetDueDate),
            MakeBinder<CName>(bill, &Row::GetVendor),
            MakeBinder<char[21]>(bill, &Row::GetBillNumber),
            MakeBinder<BalType>(bill, &Row::GetBillAmount),
            MakeBinder<BalType>(bill, &Row::GetAmountDue),
            MakeBinder<DateType32>(bill, &Row::GetDiscountDate),
            MakeBinder<BalType>(bill, &Row::GetPayment, &Row::SetPayment, &Row::ValidatePayment)};
}

}  // namespace

bool Form::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    // Needs one kind for each of the eight binders, in the same order. The comparison turns the
    // zero of TableSetOffsets into true.
    return TableSetOffsets(table,
                           CBillPmtTableData::Columns({kFieldCheckColumn, kFieldDateShown, kFieldElementShown,
                                                       kFieldTextShown, kFieldAmountShown, kFieldAmountShown,
                                                       kFieldDateShown, kFieldAmount})) == 0;
}

void* Form::OnTableAllocStringBuffer(TevraTableTag*) {
    return new CBillPmtTableData(&BindersOf);
}
void Form::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    // The table knows the buffer only as void*, so it has to be cast back to the type it was made
    // with, or its destructor wouldn't run.
    delete static_cast<CBillPmtTableData*>(buffer);
}
int32_t Form::OnTableGetStrings(TevraTableTag*, void* buffer, int64_t row) {
    // One buffer serves row after row: Bind points it at the bill of the row asked for, and edits
    // then go to that bill.
    static_cast<CBillPmtTableData*>(buffer)->Bind(Payment().GetBill(int32_t(row)));
    return 0;
}
int64_t Form::OnTableGetItemCount(TevraTableTag*) {
    return Payment().GetBillCount();
}
uint32_t Form::OnTableGetLine(TevraTableTag*, int64_t row) {
    const CBillTxlItem* bill = Payment().GetBill(int32_t(row));
    // The record number identifies a line whatever its row, and OnTableFindLine turns it back into
    // a row. 0 stands for a row without a bill.
    return bill ? bill->GetRecNum() : 0;
}
int64_t Form::OnTableFindLine(TevraTableTag*, uint32_t line) {
    return Payment().IndexOfBill(line);
}

bool Form::OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column) {
    const CBillTxlItem* bill = Payment().GetBill(int32_t(row));
    // Asked first, and only for rows that are bills. The call may tell the user of the lock
    // itself, so nothing more is said here.
    if (bill && bill->IsBillView() && CTilvoUtil::TellsOfLockedBill(bill->GetMasterRecNum())) return false;
    // Only a bill that isn't ticked is stopped for being on hold; one already ticked stays
    // editable, so the user can still take it off.
    if (bill && !bill->GetPaid() && IsOnHold(*bill)) return TellOfBillsOnHold(), false;
    return CTransactionForm::OnTableIsEditable(table, row, column);
}

// OnLockError has told of a bill that can't be locked.
void Form::OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) {
    if (code != kErrBillInUse && code != kErrBillChanged && code != kErrBillDeleted)
        Base::OnTableValidateFieldFailed(table, column, code);
}

void Form::OnBillPmtChanged(int32_t row) {
    // Redraws just the row whose bill changed, and not at once but later. When the list itself
    // changes, OnBillPmtTxListChanged refreshes the whole table, as rows may have come or gone.
    new DelayedTableRowRedraw(OwnTable(kBills), row);
}

void Form::OnBillPmtTxListChanged(int32_t) {
    FormMgrRefreshObj(GetOwnManager(), kBills);
}

void Form::OnLockError(int32_t code) {
    // The payment reports one code at a time, so it goes on as a list of one.
    TellLockErrorsOfRows({code});
}
