// Making, loading and leaving a transaction, and what it answers about itself. Header: transactionheader.cpp;
// locks, validation and saving: transactionsaving.cpp; voiding, deleting, moving on: transactionactions.cpp.

#include "host/documents/postingmodel/transaction.h"

#include <array>
#include <utility>

#include "host/books/catalogmodel/mtrans.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/numberquestions.h"
#include "host/documents/postingmodel/rowsbeside.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transactionstock.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/documents/postingmodel/transactionwork.h"
#include "host/documents/postingmodel/voidmark.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"

// --- Creating and ending ---

uint32_t CTransaction::GetRecNum() const {
    return GetMaster()->GetRecNum();
}
uint32_t CTransaction::GetSourceTargRecNum() const {
    return Source().GetRecNum();
}
int32_t CTransaction::GetClearedState() const {
    return Source().GetCleared();
}
int32_t CTransaction::GetTimeStamp() const {
    return int32_t(GetMaster()->GetTimestamp());
}
bool CTransaction::GetHasAttachments() const {
    return GetMaster()->GetHasAttachments();
}
BalType CTransaction::GetHomeAmount() const {
    return Source().GetAmount();
}
bool CTransaction::IsNoPost() const {
    return !GetMaster()->Posts();
}
int32_t CTransaction::GetDirectDepositStatus() const {
    return GetMaster()->GetDirectDepositStatus();
}
// The string belongs to the master. The caller gets its address, not a copy, and must not keep it
// longer than the record.
const Util::TString* CTransaction::GetOnlineInvoiceId() const {
    return &GetMaster()->GetEInvoiceLink();
}

MasterType* CTransaction::GetMaster() const {
    return m_edit->t->GetMaster();
}
// Taking the array by reference ties the buffer to kTypeNameSize: one of another size doesn't
// compile.
void CTransaction::GetTypeName(char (&out)[kTypeNameSize]) const {
    GetView()->GetViewName(out, kTypeNameSize);
}
// The record number is asked first, so what was never recorded is not paid, whatever its source
// line says.
bool CTransaction::IsPaid() const {
    return GetRecNum() && GetSourceTarget()->GetPaid();
}
int32_t CTransaction::GetMemorizeMode() const {
    return CTransactionView::MemorizeModeOf(*GetMaster());
}
bool CTransaction::CanShowHistory() const {
    return GetView()->HasHistory();
}
bool CTransaction::HasCommand197Info() const {
    return GetView()->AllowsCommand197();
}

HRESULT CTransaction::Create(TEditTag* edit, TXNConfirm* confirm, CTransaction** out) {
    return CreateAs(edit->view, edit, confirm, out);
}

HRESULT CTransaction::CreateAs(TViewType view, TEditTag* edit, TXNConfirm* confirm, CTransaction** out) {
    *out = nullptr;
    TransactionKind::Maker make = TransactionKind::Find(view);
    // Nothing has been touched yet, so record and confirmation are still the caller's.
    if (!make) return kErrNoSuchKind;
    CTransaction* present = edit->transaction;
    // Makers are compared, not views: if the present object came from the maker that this view
    // asks for, it is kept with all its state.
    if (present && present->m_work->make == make) {
        // After this swap `confirm` holds the old confirmation. If that has a window, the second
        // swap puts it back and the new one is left over. The one left over is deleted, so the
        // caller must not use what was passed in. Passing null drops a confirmation without a
        // window.
        std::swap(present->m_confirm, confirm);
        if (confirm && confirm->GetFormWin()) std::swap(present->m_confirm, confirm);
        delete confirm;
        *out = present;
        return kOk;
    }
    // An object of another kind is replaced. Its line objects must let go first, and its
    // confirmation is deleted with it, even one that has a window.
    if (present) {  // the new object takes the record over, with its locks
        DetachAllClasses(edit, true);
        delete present;
    }
    CTransaction* made = make(edit);
    made->m_work->make = make;
    made->m_confirm = confirm;
    // NewCurrencyHelper is virtual, so it is called here and not in the constructor, where the
    // version of the kind would not be reached yet.
    made->m_currencyHelper = made->NewCurrencyHelper();
    edit->transaction = made;
    // Only a record without a view takes the one asked for. A record that has another view keeps
    // it, although the object is now of the kind given.
    if (edit->view == TVIEW_ANY) edit->SetView(view);
    *out = made;
    return kOk;
}

HRESULT CTransaction::Create(uint32_t recNum, TXNConfirm* confirm, CTransaction** out, FeatureType feature,
                             TViewType view, int32_t) {
    *out = nullptr;
    // Only a stored record can tell its view by its number. A new one keeps the view that was
    // passed.
    if (recNum && view == TVIEW_ANY) view = MasterType::GetViewByMasterId(recNum);
    TEditTag* edit = GetFormsLibrary().AllocTEdit(feature);
    if (!edit) return kErrNoMemory;
    edit->SetView(view);
    CTransaction* made = nullptr;
    HRESULT result = CreateAs(view, edit, confirm, &made);
    if (SUCCEEDED(result)) result = made->Load(recNum);
    if (SUCCEEDED(result)) {
        *out = made;
    } else if (made) {
        // Without this the destructor would delete the confirmation, which after a failure the
        // caller still holds.
        made->SetConfirm(nullptr);  // it stays the caller's
        made->Destroy();
    } else {
        // No object was made, so there is no Destroy to free the record.
        GetFormsLibrary().FreeTEdit(edit);
    }
    return result;
}

CTransaction::CTransaction(TEditTag* edit)
    : TransactionDocument(edit), m_work(std::make_unique<Work>(*this)) {}

CTransaction::~CTransaction() {
    delete m_confirm;
}

void CTransaction::Destroy(int32_t) {
    // Copied because m_edit is gone after `delete this`, while the record still has to be freed.
    TEditTag* edit = m_edit;
    ForgetToldNumbers(edit);
    DetachAllClasses(edit, true);
    // Only the object that the record points to may free it. The pointer is cleared before the
    // delete, so the record never refers to a dead object.
    bool isOwner = edit->transaction == this;
    if (isOwner) edit->transaction = nullptr;
    delete this;
    if (isOwner) GetFormsLibrary().FreeTEdit(edit);
}

void CTransaction::DetachAllClasses(TEditTag* edit, bool) {
    for (int32_t n = 0; TargType* line = edit->t->GetTarget(n); ++n) {
        if (line->GetTarget()) line->GetTarget()->LetGo();
    }
}

std::unique_ptr<CCurrencyHelper> CTransaction::NewCurrencyHelper() {
    return std::make_unique<CCurrencyHelper>(this);
}

// --- Loading ---

HRESULT CTransaction::Load(uint32_t recNum, int32_t) {
    if (m_isRecording) return kOk;
    // Content put in beforehand (a copy, a memorised transaction) stays as it is, with its locks.
    if (m_keepsPreloaded) m_edit->bits.word1 |= TEditBits::kSkipNextFill;
    // The flag lasts for one Load. After SetDataPreloaded(true) both flags are set; the first Load
    // leaves m_isPreloaded true and m_keepsPreloaded false, the second makes both false.
    m_isPreloaded = std::exchange(m_keepsPreloaded, false);
    // Read from the record and not from the flag above, since the bit may have been set there
    // directly.
    bool keepsContent = (m_edit->bits.word1 & TEditBits::kSkipNextFill) != 0;
    if (!keepsContent) m_work->LeaveRecord();
    HRESULT result = m_work->FillRecord(recNum);
    m_work->usedInitValues = m_edit->initValues;
    if (!IsLocked()) m_work->openedClosingDate.SetZero();
    // Begin runs after a failed fill as well, so nothing remembered of the former record survives.
    // The failure is still answered.
    m_work->Begin();
    return result;
}

// The common start after Load and Undo: it forgets what was noted about the former content. Kinds
// get their turn through Begun, when rates, items and dates have already been reset.
void CTransaction::Work::Begin() {
    txn.m_isModified = false;
    if (txn.GetRecNum()) edit->bits.word1 &= ~TEditBits::kAutomaticNumber;  // the books have it now
    ownNumber.clear();
    formerNames.Forget();
    txn.ForgetFormerItems();
    txn.m_stock->expirationDates.clear();
    txn.m_currencyHelper->ForgetTypedRate();
    ForgetToldNumbers(edit);
    txn.LinesHaveChanged();
    if (txn.GetRecNum()) txn.KeepAgreedPrices(txn.m_currencyHelper->GetCurrency());
    // The amount follows the lines only in a new transaction with an item table and no amount yet.
    // Preloaded content that brings an amount keeps it.
    txn.SetIsAutoCalculateAmount(!txn.GetRecNum() && txn.HasItemTable() && !txn.GetAmount().HasFigure());
    txn.Begun();
    BeginHeader();
}

void CTransaction::Work::LeaveRecord() {
    txn.ReleaseLocks();
    GetFormsLibrary().TEditReleaseAllLocks(edit);
    // The memorised transaction belongs to the record. The pointer is cleared because
    // IsMemorizedTxn and FillRecord go by it.
    delete edit->memTrans;
    edit->memTrans = nullptr;
    linksOfSave = {};
    isProposed = false;
}

HRESULT CTransaction::Work::FillRecord(uint32_t recNum) {
    bool isNew = recNum == 0;
    bool isKept = (edit->bits.word1 & TEditBits::kSkipNextFill) != 0;
    choices.Clear();
    // While this object lives, what the setters below put in counts as proposed, not as chosen by
    // the user, so a later name or date may still replace it.
    const Choices::Putting proposals(choices, Choices::kProposals);
    if (!GetFormsLibrary().FillTEditBuffer(recNum, edit, isNew ? kEditNew : kEditStored, isNew, nullptr,
                                           txn.GetTViewType(), 0)) {
        // If the number of a stored transaction no longer leads to a view, it has been deleted.
        // Otherwise reading failed for another reason.
        return isNew || MasterType::GetViewByMasterId(recNum) ? kErrFailure : kErrTransDeleted;
    }
    if (!isNew) return kOk;
    txn.GetMaster()->SetView(txn.GetTViewType());
    // Kept content brings its own currency, header and date; defaults would overwrite them.
    if (!isKept) {
        txn.GetMaster()->SetCurrency(GetHomeCurrency());
        txn.SetDefaults();
        txn.TakeUpDate();
    }
    if (edit->memTrans) txn.TakeUpToday();
    // A blank new transaction and a memorised one get the next number. Other kept content stays
    // with the number that it came with.
    if (txn.TakesAutoNumber() && (!isKept || edit->memTrans)) txn.AssignNextDocNum();
    // Comes last so that the copy for comparison includes the defaults. RefreshNewTransaction
    // takes a date that differs from it for a typed one.
    GetFormsLibrary().TEditResetOldT(edit);
    return kOk;
}

void CTransaction::TakeUpToday() {
    Source().SetStrMemo(WithoutVoidMark(Source().GetStrMemo()));  // the copy of a void isn't one
    KeepAgreedPrices(m_currencyHelper->GetCurrency());            // they outlast another rate
    m_currencyHelper->TakeUpRate();
    BringUpToDate();
    m_work->CompleteCopiedHeader();
}

HRESULT CTransaction::Undo() {
    if (GetEditState() == kEditDeletedElsewhere) return kErrDeletedElsewhere;
    // Must precede CopyFrom, which replaces the lines that these objects stand on.
    DetachAllClasses(m_edit, true);
    m_edit->t->CopyFrom(m_edit->oldT);
    m_edit->savedView = m_edit->view;  // what was converted is of another kind, but this record isn't
    m_edit->bits.word1 &= ~TEditBits::kChanged;
    m_isVoidedPaycheck = false;
    m_work->isProposed = false;
    m_work->Begin();
    return kOk;
}

void CTransaction::Revert() {
    // Content waiting for the next Load is left alone, and so are its locks.
    if (m_edit->bits.word1 & TEditBits::kSkipNextFill) return;
    // Undo refuses only a record deleted elsewhere, and for that HasChanged is false, so its
    // result needs no check here.
    if (HasChanged()) Undo();
    ReleaseLocks();
    GetFormsLibrary().TEditReleaseAllLocks(m_edit);
}

void CTransaction::Reset() {
    // Values handed in since the last Load have another address and stay for the next one.
    if (m_edit->initValues == m_work->usedInitValues) SetInitValues(nullptr);
    m_work->usedInitValues = nullptr;  // new ones may get the same address
}

void CTransaction::SetInitValues(TEditInitValueInfo* values) {
    // Setting the same values again must end here, or they would be freed and then kept as a
    // dangling pointer. The record owns what it is given.
    if (values == m_edit->initValues) return;
    GetFormsLibrary().TEditFreeInitValues(m_edit);
    m_edit->initValues = values;
}

void CTransaction::RefreshNewTransaction() {
    if (GetRecNum() || m_isRecording || GetEditState() != kEditNew) return;
    bool isDateTyped = GetDate() != m_edit->oldT->GetMaster()->GetDate();
    if (!isDateTyped && !HasChanged()) {
        GetMaster()->SetDate(GetDefaultTransactionDate());
        // The old copy moves too. If the default goes from 30 to 31 May, both show the 31st, and
        // the next refresh again finds no typed date.
        m_edit->oldT->MoveToDate(GetDate());
        m_work->Propose(&CTransaction::TakeUpDate);
        // The date was written into the master past its setter, so subscribers have to be told
        // here.
        Tell("GetDate");
    }
    // Independent of the date: even a half-filled transaction takes a fresh number, as long as
    // nobody has typed one.
    if (TakesAutoNumber() && (m_edit->bits.word1 & TEditBits::kAutomaticNumber)) AssignNextDocNum();
}

// --- Identity and state ---

DateType32 CTransaction::GetDefaultTransactionDate() {
    return KXGetNewTransDate();
}

CTransactionView* CTransaction::GetTransactionView(TViewType view) {
    static std::array<std::unique_ptr<CTransactionView>, TVIEW_TOTVIEWS> views;
    // A view out of range is answered with the general one. Views are made on first request,
    // shared by all transactions and never deleted by callers.
    if (view < TVIEW_ANY || view >= TVIEW_TOTVIEWS) view = TVIEW_ANY;
    if (!views[view]) views[view] = std::make_unique<CTransactionView>(view);
    return views[view].get();
}

// An item, an amount or a text on a line. The usual tax stands on each new sale.
static bool HasContent(const TransTag& trans) {
    const int32_t firstTax = FindFirstTaxTarg(&trans);
    for (int32_t n = 0; const TargType* line = n == firstTax ? nullptr : trans.GetTarget(n); ++n) {
        const bool hasText = n > 0 && !line->GetStrMemo().IsEmpty();
        if (hasText || line->GetItem().IsValid() || IsNonZero(line->GetForeignAmount())) return true;
    }
    return false;
}

bool CTransaction::HasChanged(bool* significant) const {
    if (significant) *significant = false;
    if (GetEditState() == kEditDeletedElsewhere) return false;
    const bool isNew = !GetRecNum();
    // Conversions and printing write the record directly.
    const bool differs =
        isNew ? IsMemorizedTxn() || HasContent(Trans()) : GetFormsLibrary().TEditHasChanged(m_edit);
    // A proposed transaction counts as changed although the user did nothing, so that it can be
    // saved.
    if (!m_isModified && !differs && !IsProposed()) return false;
    // Only a stored record whose sole difference is the print flag is insignificant. A change
    // known only from m_isModified counts as significant.
    if (significant) *significant = isNew || !differs || !(m_edit->bits.word2 & TEditBits::kOnlyPrintFlag);
    return true;
}

void CTransaction::MarkAsProposed() {
    m_work->isProposed = true;
    m_isModified = false;
}
bool CTransaction::IsProposed() const {
    // The first change by the user or a record number ends the proposal, without the mark itself
    // being cleared.
    return m_work->isProposed && !m_isModified && !GetRecNum();
}

// --- Sending ---

HRESULT CTransaction::ValidateSend() const {
    if (GetName().IsNotValid()) return kErrNoName;
    const bool hasContent = GetRowCount() > 0 || GetNumAccntOnlyTargets() > 0;
    return hasContent ? kOk : kErrNothingToSend;
}

HRESULT CTransaction::ValidateElectronicSendData() const {
    constexpr int32_t kByMail = 1;
    if (GetToBeSent() != kByMail) return kOk;
    if (HRESULT missing = ValidateSend(); FAILED(missing)) return missing;
    return GetName().GetMailAddress().IsEmpty() ? kErrNoMailAddress : kOk;
}

// --- List changes ---

// A unit has another size: each line comes to the same as before, and so does what is typed next.
static void KeepAmounts(TransTag& trans) {
    for (int32_t n = 1; TargType* line = trans.GetTarget(n); ++n) {
        const BalType quantity = GetUOMTargQty(line), amount = line->GetNetAmount();
        const BalType& price = line->GetEnteredPrice();
        const bool isPriced =
            line->GetItem().IsValid() && price.HasFigure() && !price.IsPercent() && !line->IsSum();
        // A zero quantity can't be divided by, and without an amount there is nothing to keep.
        if (!isPriced || IsZero(quantity) || !amount.HasFigure()) continue;
        // If a quantity of 10 now reads 5 and the line came to 120.00, the price of 12.00 would
        // give 60.00, so it becomes 24.00. A price that still gives the amount is not touched.
        if (BalMultiply(quantity, BalType(0, price.Figure())) != amount)
            line->SetEnteredPrice(Bal2Qnty(amount) / quantity);
    }
}

bool CTransaction::OnListElementChanged(const CNotifyDataEdListElementForUI* data) {
    const bool isNamed =
        data->element && m_edit->t->ReplaceElement(*data->element, data->element->GetRecNum());
    if (isNamed && data->listType == kUnitList) KeepAmounts(*m_edit->t);
    // FollowElement stands first because `||` would skip it for an element that was found.
    return m_work->FollowElement(*data) || isNamed;
}

bool CTransaction::OnListElementDeleted(const CNotifyDataEdListElementForUI* data) {
    LinesHaveChanged();
    // The reference is emptied in the working copy only; the old copy keeps it, unlike after a
    // merge.
    return data->element && m_edit->t->ReplaceElement(*data->element, 0);
}

// Both buffers follow a merge: it is no change of the transaction.
bool CTransaction::OnListElementUpdated(const CNotifyDataEdListElementForUI* data) {
    if (!data->element || !data->replacement) return false;
    LinesHaveChanged();
    m_edit->oldT->ReplaceElement(*data->element, data->replacement->GetRecNum());
    return m_edit->t->ReplaceElement(*data->element, data->replacement->GetRecNum());
}

void CTransaction::OnItemAccountChanged(const CNotifyDataItemAccntChanged& data) {
    const uint8_t ours = SellsItems() ? data.kIncome : data.kExpense;
    // Without a former account there is nothing to compare lines with.
    if (!(data.flags & ours) || data.before->IsNotValid()) return;
    // Both copies are changed alike, so that the new account doesn't look like an edit.
    for (TransTag* trans : {m_edit->t, m_edit->oldT}) {
        for (int32_t n = 1; TargType* line = trans->GetTarget(n); ++n) {
            // All three must hold: a line already recorded, or one whose account was set to
            // something else, keeps its account.
            if (!line->GetRecNum() && line->GetItem() == *data.item && line->GetAccnt() == *data.before)
                line->SetAccnt(*data.account);
        }
    }
}
