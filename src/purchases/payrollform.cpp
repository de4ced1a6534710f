/*
 * Gives the payroll check forms their common header and refuses changes to it that the payroll
 * service or an e-payment rules out. BindObject wraps the binders of all its own fields but the
 * account in a GuardedBinder. When a value is validated or set, that binder looks through kRules
 * for its view and field and returns the refusal of the first rule that applies.
 * OnValidateFieldFailed turns the code into a message and decides whether the former value comes
 * back. The other methods keep balance, amount in words and payee line in step with the
 * transaction.
 */
#include "src/purchases/payrollform.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/liabilitycheck.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/services/wageengine/wageengine.h"
#include "host/services/wageonline/wageonline.h"
#include "host/services/wagestrings/wagestrings.h"
#include "src/edit/initvalues.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"

using namespace PayrollObject;
using namespace PurchaseObject;

// --- Commands ---

bool PayrollCommand::Add(const char* name, Handler handler) {
    return KXCommands.Add(new PayrollCommand(GetTabrixInstance(), name, handler));
}

bool PayrollCommand::IsOffered() const {
    return PayrollIsIntegrated();
}

int32_t PayrollCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    // Tested again here, because a command can be started without having been offered. With
    // payroll off the user gets a message, and kOk keeps the caller from reporting a failure as
    // well.
    if (IsOffered()) return KXGenericCommand::Execute(arguments, map);
    KXInfoMsgO(0, KX_HERE, PayrollText(kTextPayrollIsOff));
    return kOk;
}

// --- Which changes of the header are refused ---

namespace {

// What a rule gets to judge: the check as it is and the value that is wanted. The value has lost
// its type, so As must be called with the type that the rule's Differs uses.
struct Change {
    const CPayrollCheck& check;
    const void* value;

    template <class T>
    const T& As() const {
        return *static_cast<const T*>(value);
    }
    bool IsEPayment() const { return check.GetMaster()->GetIsEfePayment(); }
};

template <class T>
bool Differs(const void* a, const void* b) {
    if constexpr (std::is_same_v<T, Util::TString>) {
        // Texts are compared by IsSameValue, not by ==. The other types need no more than an ==
        // operator.
        return !IsSameValue(*static_cast<const T*>(a), *static_cast<const T*>(b));
    } else {
        return !(*static_cast<const T*>(a) == *static_cast<const T*>(b));
    }
}

bool Always(const Change&) {
    return true;
}
bool PaycheckIsHeld(const Change& change) {
    return PSRestrictPaycheck(change.check.GetTEditHandle());
}
bool IsHeld(const Change& change) {
    return change.check.IsOnService();
}
bool IsEPayment(const Change& change) {
    return change.IsEPayment();
}
bool IsSent(const Change& change) {
    // The cast is right only for a liability check. The rule that uses it names TVIEW_LIABCHECK,
    // and the view is compared before the rule is asked.
    return static_cast<const CLiabilityCheck&>(change.check).IsSentEfePayment();
}
bool EndsTooEarly(const Change& change) {
    // Equal dates pass, so a period of one day is allowed. With a begin of July 1, an end of June
    // 30 is refused and July 1 is not.
    return change.IsEPayment() && change.As<DateType32>() < change.check.GetPeriodBegin();
}
bool BeginsTooLate(const Change& change) {
    return change.IsEPayment() && change.As<DateType32>() > change.check.GetPeriodEnd();
}

// One line of the table: for this view and field, a value that differs is refused if `applies`
// says so. Order matters where a field has several rules: a new amount on a liability check that
// is both sent and held gives kErrAmountSent, as that rule stands first.
struct HeaderRule {
    TViewType view;
    int16_t object;
    bool (*differs)(const void* present, const void* wanted);
    bool (*applies)(const Change& change);
    HRESULT refusal;  // kErrFailure: the service has told the user
};

// Of two that apply, the first is told.
// clang-format off
constexpr HeaderRule kRules[] = {
    {TVIEW_PAYCHECK,  kAmount,         &Differs<BalType>,       &Always,         kErrAmountHeld},
    {TVIEW_PAYCHECK,  kDate,           &Differs<DateType32>,    &PaycheckIsHeld, kErrFailure},
    {TVIEW_PAYCHECK,  kEmployee,       &Differs<CName>,         &PaycheckIsHeld, kErrFailure},
    {TVIEW_PAYCHECK,  kAddress,        &Differs<Util::TString>, &PaycheckIsHeld, kErrFailure},
    {TVIEW_LIABCHECK, kAmount,         &Differs<BalType>,       &IsSent,         kErrAmountSent},
    {TVIEW_LIABCHECK, kAmount,         &Differs<BalType>,       &IsHeld,         kErrAmountHeld},
    {TVIEW_LIABCHECK, kDate,           &Differs<DateType32>,    &IsHeld,         kErrDateHeld},
    {TVIEW_LIABCHECK, kPeriodThrough,  &Differs<DateType32>,    &EndsTooEarly,   kErrPeriodReversed},
    {TVIEW_LIABCHECK, kPeriodThrough,  &Differs<DateType32>,    &IsHeld,         kErrPeriodHeld},
    {TVIEW_LIABCHECK, kPeriodBegin,    &Differs<DateType32>,    &BeginsTooLate,  kErrPeriodReversed},
    {TVIEW_LIABCHECK, kSettlementDate, &Differs<DateType32>,    &IsEPayment,     kErrSettlementSent},
    {TVIEW_LIABCHECK, kAgency,         &Differs<CName>,         &IsEPayment,     kErrPayeeSent},
};
// clang-format on

class GuardedBinder : public FOBinderVoidStar {
  public:
    // Takes ownership of the binder it wraps, but only refers to the check, which must outlive it.
    GuardedBinder(const CPayrollCheck& check, int16_t object, FOBinderVoidStar* binder)
        : m_check(check), m_object(object), m_binder(binder) {}

    HRESULT ValidateVoidStar(const void* value) override {
        // The field's own validation comes first, so the rules see only values that it accepts.
        if (HRESULT refused = m_binder->ValidateVoidStar(value); FAILED(refused)) return refused;
        for (const HeaderRule& rule : kRules) {
            if (rule.view != m_check.GetTViewType() || rule.object != m_object) continue;
            bool differs = false;
            // The present value is lent to the callback, so the comparison is made inside it and
            // just the answer is kept.
            GetVoidStar([&](const void* present) { differs = rule.differs(present, value); });
            // `applies` is asked only about a real change. That matters for the paycheck rules,
            // whose test may itself tell the user something; leaving a field unchanged must stay
            // silent.
            if (differs && rule.applies({m_check, value})) return rule.refusal;
        }
        return kOk;
    }
    HRESULT SetVoidStar(const void* value, CBFunctor0 except) override {
        // Checks once more, so that a value set without validation meets the same rules. After a
        // refusal nothing is written.
        const HRESULT refused = ValidateVoidStar(value);
        return FAILED(refused) ? refused : m_binder->SetVoidStar(value, except);
    }

    void GetVoidStar(const std::function<void(const void*)>& use) const override {
        m_binder->GetVoidStar(use);
    }
    int32_t GetValueSize() const override { return m_binder->GetValueSize(); }
    BoundType GetValueType() const override { return m_binder->GetValueType(); }
    void Advise(CBFunctor0 changed) override { m_binder->Advise(changed); }
    void Unadvise(CBFunctor0 changed) override { m_binder->Unadvise(changed); }
    // The field stays open to typing even when a rule will refuse the change, so the user learns
    // the reason.
    bool IsReadOnly() const override { return false; }

  private:
    const CPayrollCheck& m_check;
    const int16_t m_object;
    const std::unique_ptr<FOBinderVoidStar> m_binder;
};

}  // namespace

FOBinderVoidStar* CPayrollCheckForm::Guard(int16_t id, FOBinderVoidStar* binder) const {
    return new GuardedBinder(PayrollCheck(), id, binder);
}

// A period that is the wrong way round may be mended at either end, so what was typed stays.
void CPayrollCheckForm::OnValidateFieldFailed(int16_t objId, FormObjTag*, HRESULT code) {
    // With kErrFailure the service has already spoken, and a second message would repeat it.
    if (code != kErrFailure) TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), 0);
    // Puts the former value back, except for a reversed period and for an address. An address
    // refused by the service is put back all the same.
    if (code != kErrPeriodReversed && (objId != kAddress || code == kErrFailure))
        FormMgrRefreshObj(GetOwnManager(), objId);
}

// --- The header ---

FieldEntry CPayrollCheckForm::BindObject(int16_t id) {
    using namespace KxEnumerations;
    CPayrollCheck& check = PayrollCheck();
    switch (id) {
        case kAccount:
            // No rule in kRules names the account, so its binder goes in without a guard.
            return {kFieldElementAdd, check.AccountBinder(), kAccntBank + 1};
        case kDate:
            return {kFieldDate, Guard(id, check.DateBinder())};
        case kEmployee:
            return {kFieldElementAdd, Guard(id, check.NameBinder()), kNameEmployee + 1};
        // Employee and agency share the name binder of the check; they differ in the kind of name
        // offered and in the rules that their id selects.
        case kAgency:
            return {kFieldElementAdd, Guard(id, check.NameBinder()), kNameVendor + 1};
        case kAmount:
            return {kFieldAmount, Guard(id, check.AmountBinder())};
        case kAddress:
            return {kFieldAddress, Guard(id, check.WholeAddressBinder())};
        default:
            return CPurchaseTransactionEditForm::BindObject(id);
    }
}

int64_t CPayrollCheckForm::OnInitSubForm(FormMgrTag* manager) {
    // A result other than 0 is a failure and is passed on before any object of the form is
    // touched.
    if (const int64_t failed = CPurchaseTransactionEditForm::OnInitSubForm(manager)) return failed;
    OwnObject(kAmount)->procedure(OwnObject(kAmount), kObjMsgSetFormat, kFormatSignReversed, 0);
    ShowCurrencyAsOnPaper();
    AddCurrencyAccountFilter(kAccount);
    return 0;
}

void CPayrollCheckForm::WatchTransaction(bool on) {
    CPurchaseTransactionEditForm::WatchTransaction(on);
    // Built the same way for both directions, so that what is taken off matches what was put on.
    const CBFunctor0 amount(this, &CPayrollCheckForm::DisplayAmountInWords);
    on ? GetTransaction()->AdviseAmount(amount) : GetTransaction()->UnadviseAmount(amount);
}

int64_t CPayrollCheckForm::OnRefresh() {
    CPurchaseTransactionEditForm::OnRefresh();
    SetDocField();
    DisplayAccountBalance();
    DisplayAmountInWords();
    SetAccountObjColor();
    // The mark depends on the first target of the transaction, whether the service has ever
    // acknowledged it.
    ShowObjects({kOnService}, PayServTargEverAcked(*GetTransaction()->GetTEditHandle()->t->GetTarget(0)));
    return 0;
}

void CPayrollCheckForm::OnRestarted() {
    CPurchaseTransactionEditForm::OnRestarted();
    SetupOrderButton();
}

void CPayrollCheckForm::OnSetInitValues(SetInitValueStateType state) {
    const TEditInitValueInfo* values = GetTransaction()->GetInitValues();
    if (state == kBeforeFieldsRead) CPurchaseTransactionEditForm::OnSetInitValues(state);
    // The name comes after the fields were read, so that reading them can't replace it. Without
    // initial values, or without a valid name among them, the transaction keeps its own.
    if (state == kAfterFieldsRead && values && values->name.IsValid())
        GetTransaction()->SetName(values->name);
}

int16_t CPayrollCheckForm::OnGetFirstObj() {
    const int16_t first = CPurchaseTransactionEditForm::OnGetFirstObj();
    // These forms have the employee or agency field where the base expects kPayee, so m_payee
    // takes its place.
    return first == kPayee ? m_payee : first;
}

void CPayrollCheckForm::OnDataChanged(int16_t objId) {
    CPurchaseTransactionEditForm::OnDataChanged(objId);
    if (objId == m_payee) DisplayPayToTheOrderOfName();
}

FormClickReturnType CPayrollCheckForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    if (objId == kOrderChecks || objId == kOrderChecksFromProduct) {
        ExecuteCommand(GetOrderChecksCommand());
        return kClickHandled;
    }
    // Must be asked before the click is handled, since a form that has been saved no longer counts
    // as changed.
    const bool savesChanges = (objId == kObjOk || objId == kObjSaveNew) && OnIsFormDirty();
    CNotifyDataTransChanged saved;
    saved.kind = kTransPrinted;
    saved.view = GetView();
    // Calls CTransactionSubForm directly and passes over CPurchaseTransactionEditForm, unlike the
    // other overrides here.
    const FormClickReturnType answer = CTransactionSubForm::OnObjClick(objId, d1, d2, button);
    if (savesChanges) CNotify<CNotifyDataTransChanged>::NotifyAll(&saved);
    return answer;
}

// Another check may have taken the number that this one was going to get.
void CPayrollCheckForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    // Done before the base handles the notice, and only for a recorded transaction; other kinds of
    // notice go straight on.
    if (data->kind == kTransRecorded) GetTransaction()->RefreshNewTransaction();
    CPurchaseTransactionEditForm::OnNotifyTransChanged(data);
}
