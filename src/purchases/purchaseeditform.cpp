// A purchase form from its making to its end, and what the program tells it meanwhile.

#include "src/purchases/purchaseeditform.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistfields.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/subforms.h"
#include "src/edit/initvalues.h"
#include "src/framework/module.h"

using namespace PurchaseObject;
using Form = CPurchaseTransactionEditForm;

Form::CPurchaseTransactionEditForm(CTransactionForm* stack, CTransaction* transaction)
    : CTransactionSubForm(stack, transaction),
      m_stack(stack),
      m_online(std::make_unique<CPurchaseTransactionEditFormOLB_NotEnabled>(this)) {}

// The transaction lives a little longer than this part of the form, and must tell it nothing any more.
Form::~CPurchaseTransactionEditForm() {
    if (m_isWatching) Form::WatchTransaction(false);
}

// --- Its objects ---

FormObjTag* Form::OwnObject(int16_t id) const {
    return FormMgrGetObjHandle(GetOwnManager(), id);
}
TevraTableTag* Form::OwnTable(int16_t id) const {
    const FormObjTag* object = OwnObject(id);
    return object ? object->table : nullptr;
}
void Form::ShowObjects(std::initializer_list<int16_t> ids, bool show) const {
    for (int16_t id : ids) show ? FormMgrShowObj(GetOwnManager(), id) : FormMgrHideObj(GetOwnManager(), id);
}
void Form::EnableObjects(std::initializer_list<int16_t> ids, bool enable) const {
    for (int16_t id : ids)
        enable ? FormMgrEnableObj(GetOwnManager(), id) : FormMgrDisableObj(GetOwnManager(), id);
}
void Form::SetObjectTitle(int16_t id, const char* title) const {
    FormMgrSetObjTitle(GetOwnManager(), id, title);
}

int64_t Form::BindLayout(SubFormTag* subForm, int16_t layout) {
    m_manager = subForm->manager.get();
    auto bind = [this](const FormObjTag& object) {
        if (object.type == ObjectType::kTabs) return FieldEntry::Tabs(nullptr);
        if (object.type == ObjectType::kTable) return FieldEntry::Table(0, &CTransactionSubForm::TableProc);
        return BindObject(object.id);
    };
    return SubFormSetOffsets(subForm, GetTabrixInstance(), layout, 0,
                             FieldsOfLayout(GetTabrixInstance(), layout, bind));
}

FieldEntry Form::BindObject(int16_t id) {
    CTransaction* transaction = GetTransaction();
    switch (id) {
        case kAccount:
            return {kFieldElement, transaction->AccountBinder()};
        case kPrintLater:
            return {kFieldCheck, transaction->ToPrintBinder()};
        case kNumber:
            return {kFieldDocNum, transaction->DocNumBinder()};
        case kDate:
            return {kFieldDate, transaction->DateBinder()};
        case kPayee:
            return {kFieldElement, transaction->NameBinder()};
        case kAmount:
            return {kFieldAmount, transaction->AmountBinder()};
        case kMemo:
            return {kFieldString, transaction->MemoBinder()};
        case kBalance:
            return {kFieldAmountShown, transaction->SourceAccountBalanceBinder()};
        case kExchangeRate:
            return {kFieldNumber, transaction->GetCurrencyHelper()->ExchangeRateBinder()};
        case kClass:
            return {kFieldElement, transaction->ClassBinder()};
        case kStampStatus:
            return {kFieldTextShown, TextFieldBinder()};
        default:
            KX_VERIFY(!"an object that the form doesn't bind");
            return {kFieldTextShown, TextFieldBinder()};
    }
}

// --- Its life ---

int64_t Form::OnInitSubForm(FormMgrTag* manager) {
    constexpr int64_t kNoWindow = 1;
    if (!GetHFormWin()) return kNoWindow;
    m_manager = manager;
    WatchTransaction(true);
    m_online->Initialize();
    for (TableKind kind : {kExpenseTable, kItemTable}) ApplySavedColumnLayout(TableOf(kind));
    UpdateDisplay();
    return 0;
}

void Form::OnDestroy() {
    if (!m_isWatching) return;
    WatchTransaction(false);
    m_online->Destroy();
}

void Form::WatchTransaction(bool on) {
    using T = CTransaction;
    T* transaction = GetTransaction();
    m_isWatching = on;
    (transaction->*(on ? &T::AdviseAccount : &T::UnadviseAccount))({this, &Form::OnAccountChanged});
    (transaction->*(on ? &T::AdviseToPrintFlag : &T::UnadviseToPrintFlag))({this, &Form::OnToPrintChanged});
    (transaction->*(on ? &T::AdviseDocNum : &T::UnadviseDocNum))({this, &Form::OnDocNumChanged});
    WatchLines(on);
}

void Form::InitForm() {
    DisplayTotals();
    SetColorForBalance(GetHFormWin(), kBalance, GetTransaction()->GetAccount().GetTotalEndingBal());
    m_online->EnableOnline();
    m_online->SetOnlineFields();
    DisplayBitmaps();
}

int64_t Form::OnRefresh() {
    DisplayPayToTheOrderOfName();
    DisplayTotals();
    return 0;
}

void Form::OnRestarted() {
    TXNConfirm* confirm = GetTransaction()->GetConfirm();
    if (confirm && !confirm->GetFormWin()) confirm->SetFormWin(GetHFormWin());
    InitForm();
    if (!std::exchange(m_skipsMultiEntityReset, false) && TakesEntityLines()) ResetMultiEntityOnOpened();
}

int32_t Form::OnUndo() {
    const int32_t result = CTransactionSubForm::OnUndo();
    SetAccountObjColor();
    m_stack->SetWindowTitle();  // it names the account
    m_online->EnableOnline();
    m_online->SetOnlineFields();
    return result;
}

// --- What it begins with ---

void Form::OnSetInitValues(SetInitValueStateType state) {
    constexpr int16_t kWithTextSelected = 2;
    CTransaction* transaction = GetTransaction();
    const TEditInitValueInfo* values = transaction->GetInitValues();
    if (!values) return;
    if (state == kBeforeFieldsRead) {
        if (values->account.IsValid()) transaction->SetAccount(values->account);
        return;
    }
    // As if it had been typed, so that all follows from it that would then.
    const bool hasName = values->name.IsValid();
    if (!hasName && values->account.IsNotValid()) return;
    m_holdsProposedName = hasName;
    SetObjectTitle(hasName ? kPayee : kAccount,
                   hasName ? values->name.GetQualifiedName() : values->account.GetQualifiedName());
    FormWinSelectObj(GetHFormWin(), hasName ? kPayee : kAccount, kWithTextSelected);
}

bool Form::StartsAtPayee() const {
    return BankingPrefs().GetStartPayee();
}

int16_t Form::OnGetFirstObj() {
    const TEditInitValueInfo* values = GetTransaction()->GetInitValues();
    bool startsAtPayee = StartsAtPayee();
    if (values && (values->name.IsValid() || values->account.IsValid()))
        startsAtPayee = values->name.IsValid();
    const FormObjTag* account = OwnObject(kAccount);
    return m_online->GetFirstObj(startsAtPayee || !account || !account->IsShown() ? kPayee : kAccount);
}

// --- Changing, locking, leaving ---

void Form::OnDataChanged(int16_t objId) {
    constexpr int32_t kMovesToOtherAccount = 2060;
    CTransaction* transaction = GetTransaction();
    if (objId == kAccount && transaction->GetEditState() == kEditStored &&
        OneTimeMessage(nullptr, kMovesToOtherAccount, nullptr, nullptr, nullptr) == kOneTimeNo)
        transaction->SetAccount(transaction->GetTEditHandle()->oldT->GetTarget(0)->GetAccnt());
    // A day, an account or the name that it was opened with alone are no new transaction yet.
    const bool isProposed = std::exchange(m_holdsProposedName, false) && objId == kPayee &&
                            transaction->GetInitValues() &&
                            transaction->GetName() == transaction->GetInitValues()->name;
    if (isProposed) {
        transaction->SetUserHasModified(false);
    } else if (transaction->GetEditState() != kEditNew || (objId != kDate && objId != kAccount)) {
        transaction->SetUserHasModified(true);
    }
    SetupMultiCurrencyFields();
    if (objId == kPrintLater) m_online->SetOnlineFields();
    CTransactionSubForm::OnDataChanged(objId);
}

FormQueryCloseActionType Form::OnQueryClose(int16_t button, bool force) {
    return m_online->CloseTransaction(button, force) ? CTransactionSubForm::OnQueryClose(button, force)
                                                     : kStay;
}

bool Form::OnLock() {
    return m_online->LockTransaction() && CTransactionSubForm::OnLock();
}

void Form::OnUnlock() {
    m_online->UnlockTransaction();
    CTransactionSubForm::OnUnlock();
}

bool Form::OnDoMenuCommand(int16_t command) {
    const TViewType view = GetView();
    const bool hasLines = view != TVIEW_BILLCHECK && view != TVIEW_PAYCHECK && view != TVIEW_BILLCCARD;
    return (hasLines && DoTableCommand(command)) || CTransactionSubForm::OnDoMenuCommand(command);
}

// --- What the program tells ---

namespace {

bool IsAbout(const CNotifyDataEdListElementForUI& data, const CAbstractEdListElement& shown) {
    return data.element && shown.GetRecNum() && data.listType == shown.GetEdListType() &&
           data.element->GetRecNum() == shown.GetRecNum();
}

}  // namespace

void Form::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    if (!data) {
        KX_LOG(4, 5)("Invalid edlist notification ptr");
        return;
    }
    if (data->kind == kEdListChanged && EdListElementChanged(data)) return;
    if (data->kind == kEdListDeleted && EdListElementDeleted(data)) return;
    CTransactionSubForm::OnNotifyEdListChanged(data);
}

bool Form::EdListElementChanged(const CNotifyDataEdListElementForUI* data) {
    CTransaction* transaction = GetTransaction();
    if (transaction->RecordingTransaction()) return false;
    const bool isNamed = transaction->OnListElementChanged(data);
    if (IsAbout(*data, transaction->GetAccount())) {
        OnAccountChanged();
        m_online->EnableOnline();
        m_online->SetOnlineBitmap();
        m_online->RefreshOnlinePayeeInfo();
        FormMgrRefreshObj(GetOwnManager(), kAccount);
    }
    if (IsAbout(*data, transaction->GetName())) {
        m_online->RefreshOnlinePayeeInfo();
        FormMgrRefreshObj(GetOwnManager(), kPayee);
    }
    if (IsAbout(*data, transaction->GetClass())) FormMgrRefreshObj(GetOwnManager(), kClass);
    return isNamed;
}

bool Form::EdListElementDeleted(const CNotifyDataEdListElementForUI* data) {
    CTransaction* transaction = GetTransaction();
    if (!IsAbout(*data, transaction->GetName())) return false;
    transaction->SetName(CName());
    m_online->RefreshOnlinePayeeInfo();
    transaction->OnListElementDeleted(data);
    return true;
}

void Form::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) {
    SetTableColumns(data->after, data->before, true);
    SetClassField(data->after, data->before);
}

void Form::OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) {
    if (data->account && *data->account == GetTransaction()->GetAccount()) DisplayAccountBalance();
}

void Form::OnNotifyAccountColorChanged(const CNotifyDataAccntColorChanged* data) {
    if (data->account && *data->account == GetTransaction()->GetAccount()) SetAccountObjColor();
}

void Form::OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange*) {
    DisplayAccountBalance();
}
