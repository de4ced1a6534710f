// What a window does with the card of its transaction: noting it, having it charged, and taking that back.

#include "host/books/commonkit/moneytext.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/carddesk/localprocessor.h"
#include "host/services/carddesk/onlinepayment.h"

namespace {

constexpr int16_t kCardLayout = 30500, kECheckLayout = 30501, kSwipeLayout = 30502;
constexpr int16_t kVoidTitle = 10, kAskVoid = 11, kAskDeleteCard = 12, kVoidMemo = 13, kReceiptTitle = 14,
                  kReceipt = 15, kNoReceipt = 16, kCannotUndo = 17, kCannotProcess = 18;
constexpr int kModal = 1;

void Warn(int16_t entry) {
    KXWarnMsgO(0, KX_HERE, HostText(kTextsCardService, entry));
}
bool Ask(int16_t question) {
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoMsgO(GetKXWinInstance(), kTextsCardService, HostText(kTextsCardService, kVoidTitle),
                   HostText(kTextsCardService, question), 0);
}

// One request, with the window in which the user completes it. That stays open while it is refused.
struct Sending {
    LocalProcessor::Request request;
    Util::TString reference;

    bool Try() {
        LocalProcessor::Request sent = request;
        std::string digits = request.number.c_str();
        std::erase_if(digits, [](char c) { return c == ' ' || c == '-'; });
        sent.number = digits.c_str();
        const LocalProcessor::Outcome refusal = LocalProcessor::Process(sent, reference);
        if (refusal) Warn(refusal);
        return !refusal;
    }
    bool AskAndTry(HWND owner, bool isECheck) {
        BalType amount = BalAbs(request.amount);
        std::vector<FieldEntry> fields{{kFieldAmountShown, 0, &amount}, {kFieldLongText, 0, &request.number}};
        if (isECheck) fields.push_back({kFieldLongText, 0, &request.routing});
        if (!isECheck)
            fields.insert(fields.end(),
                          {{kFieldLongText, 0, &request.month}, {kFieldLongText, 0, &request.year}});
        FormWinCreate(GetKXWinInstance(), isECheck ? kECheckLayout : kCardLayout, &Procedure, this, owner,
                      this, kModal, nullptr, fields);
        return !reference.IsEmpty();
    }
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t,
                             int64_t) {
        const bool isSent = event == kFormObjClick && objId == kObjOk;
        return isSent && !static_cast<Sending*>(FormWinGetRefCon(window))->Try() ? kClickHandled
                                                                                 : kClickDefault;
    }
};

}  // namespace

COnlinePaymentParentFormUI::COnlinePaymentParentFormUI(CTransaction* transaction, CTransactionForm*,
                                                       int16_t processBox, int16_t processedMark,
                                                       int16_t processedText, int16_t receiptLink,
                                                       int16_t /*accountField*/, int32_t /*kind*/)
    : m_transaction(transaction),
      m_processBox(processBox),
      m_whenProcessed{processedMark, processedText, receiptLink} {}

FormWinTag* COnlinePaymentParentFormUI::Window() const {
    const TXNConfirm* confirm = m_transaction->GetConfirm();
    return m_window || !confirm ? m_window : confirm->GetFormWin();
}

// --- The card panel ---

void COnlinePaymentParentFormUI::Advise() {
    m_transaction->AdvisePaymentMethod(CBFunctor0(this, &COnlinePaymentParentFormUI::OnMethodChanged));
}
void COnlinePaymentParentFormUI::Unadvise() {
    m_transaction->UnadvisePaymentMethod(CBFunctor0(this, &COnlinePaymentParentFormUI::OnMethodChanged));
}

void COnlinePaymentParentFormUI::OnMethodChanged() {
    if (!m_transaction->GetRecNum())
        SetProcessReceivePmtState(CanBeProcessed() ? kToBeProcessed : kNotProcessed);
    InitFormElements();
}

void COnlinePaymentParentFormUI::InitFormElements() {
    const bool isProcessed = GetProcessReceivePmtState() == kProcessedOnline;
    if (m_processBox) FormWinSetObjShown(Window(), m_processBox, !isProcessed && CanBeProcessed());
    for (int16_t objId : m_whenProcessed) {
        if (objId != 0) FormWinSetObjShown(Window(), objId, isProcessed);
    }
}

bool COnlinePaymentParentFormUI::CanProcessGivenCustomerCurrency() const {
    return !IsMASEnabled() || m_transaction->GetCurrencyHelper()->GetCurrency().IsHomeCurrency();
}

bool COnlinePaymentParentFormUI::CanBeProcessed() const {
    const CPayMeth& method = m_transaction->GetPaymentMethod();
    const bool isServed = IsCardMethod(method)
                              ? CreditCardPayment::UserHasMAS()
                              : IsECheckMethod(method) && CreditCardPayment::UserHasKeyEnterCheckService();
    return isServed && !m_transaction->IsVoid() && !m_transaction->IsNoPost() &&
           CanProcessGivenCustomerCurrency();
}

// --- How it stands ---

int32_t COnlinePaymentParentFormUI::GetProcessReceivePmtStateS(CTransaction* transaction) {
    return transaction && transaction->GetCardData()->IsProcessed() ? kProcessedOnline : kNotProcessed;
}
int32_t COnlinePaymentParentFormUI::GetProcessReceivePmtState() const {
    const int32_t stored = GetProcessReceivePmtStateS(m_transaction);
    return stored == kNotProcessed && GetIsOnlinePayment() ? kToBeProcessed : stored;
}
void COnlinePaymentParentFormUI::SetProcessReceivePmtState(int32_t state, CBFunctor0 except) {
    m_isWanted = state == kToBeProcessed;
    m_wantedFor = m_transaction->GetRecNum();
    m_switched.AdviseAllExcept(except);
}

uint8_t COnlinePaymentParentFormUI::GetIsOnlinePayment() const {
    return m_isWanted && m_wantedFor == m_transaction->GetRecNum() && CanBeProcessed();
}
HRESULT COnlinePaymentParentFormUI::SetIsOnlinePayment(const uint8_t& on, CBFunctor0 except) {
    SetProcessReceivePmtState(on ? kToBeProcessed : kNotProcessed, except);
    if (SendRequired() && m_transaction->IsLocked()) m_transaction->SetUserHasModified(true);
    return kOk;
}
FOBinderVoidStar* COnlinePaymentParentFormUI::IsOnlinePaymentBinder() {
    using Self = COnlinePaymentParentFormUI;
    return MakeBinder<uint8_t>(this, &Self::GetIsOnlinePayment, &Self::SetIsOnlinePayment, nullptr,
                               &Self::AdviseIsOnlinePayment, &Self::UnadviseIsOnlinePayment);
}

bool COnlinePaymentParentFormUI::GetHasUnsavedVoid() const {
    return m_transaction->GetCardData()->IsUnsaved();
}

bool CCheckParentFormUI::IsProcessedECheck(CTransaction* transaction) {
    return transaction && *transaction->GetECheckText();
}

// --- Processing ---

HRESULT COnlinePaymentParentFormUI::Send(HWND window) {
    if (GetProcessReceivePmtState() == kProcessedOnline) return kOk;
    if (m_isSending) return kErrFailure;
    if (!CanBeProcessed() || FAILED(m_transaction->CheckEditable(nullptr)))
        return Warn(kCannotProcess), kErrFailure;
    m_isSending = true;
    const HRESULT result = Process(window);
    m_isSending = false;
    if (SUCCEEDED(result)) SetProcessReceivePmtState(kNotProcessed);
    InitFormElements();
    return result;
}

HRESULT COnlinePaymentParentFormUI::Process(HWND window) {
    CARCreditCardPmtData& card = *m_transaction->GetCardData();
    const bool isECheck = IsECheckMethod(m_transaction->GetPaymentMethod());
    const BalType amount = BalAbs(m_transaction->GetAmount());
    Sending sending;
    LocalProcessor::Request& request = sending.request;
    request = {};
    request.amount = GivesMoneyBack() ? -amount : amount;
    if (!isECheck)
        request = {request.amount,
                   card.GetWholeNumber(),
                   card.GetExpirationMon(),
                   card.GetExpirationYear(),
                   "",
                   card.GetRefundedReference()};
    const bool isKnown = !request.earlier.IsEmpty() || (!request.number.IsEmpty() && !request.year.IsEmpty());
    if (!(isKnown || IsZero(amount) ? sending.Try() : sending.AskAndTry(window, isECheck)))
        return kErrFailure;
    if (!isECheck && request.earlier.IsEmpty()) {
        card.SetCreditCardNumber(request.number);
        card.SetExpirationMon(request.month);
        card.SetExpirationYear(request.year);
    }
    card.SetProcessed(sending.reference.c_str(), isECheck ? request.number.c_str() : "");
    return kOk;
}

// The processor's void and that of the books are stored together.
// The refund of a credit memo goes first: with that the memo is read anew, and would forget its void.
static HRESULT VoidInBoth(CTransaction& transaction, const Util::TString& reference) {
    WriteTransaction both;
    if (!LocalProcessor::Void(reference) || !DeleteCardRefundOf(transaction)) return kErrNotStored;
    transaction.GetCardData()->SetProcessed("");
    if (const HRESULT refused = transaction.Void(); FAILED(refused)) return refused;
    transaction.SetMemo(transaction.GetMemo() + " " + HostText(kTextsCardService, kVoidMemo));
    if (const HRESULT refused = transaction.SaveKeepEditing(true); FAILED(refused)) return refused;
    return both.Commit() ? kOk : kErrNotStored;
}

HRESULT COnlinePaymentParentFormUI::Void(HWND, bool ask) {
    CTransaction& transaction = *m_transaction;
    CARCreditCardPmtData& card = *transaction.GetCardData();
    const Util::TString reference = card.GetReference(), account = card.GetECheckText();
    if (reference.IsEmpty() || (ask && !Ask(kAskVoid)) || !FormWinIsEditable(Window())) return kErrFailure;
    const HRESULT result = VoidInBoth(transaction, reference);
    char text[CTransaction::kErrorTextSize];
    if (FAILED(result) && transaction.GetErrorText(result, text)) KXWarnMsgO(0, KX_HERE, text);
    if (FAILED(result) && !transaction.GetRecNum()) card.SetProcessed(reference.c_str(), account.c_str());
    if (transaction.GetRecNum()) FormWinRestart(Window());
    return result;
}

bool COnlinePaymentParentFormUI::IsMemoForOnlineVoid(const Util::TString& memo) {
    return std::string_view(memo.c_str()).ends_with(HostText(kTextsCardService, kVoidMemo).c_str());
}

// Deleting gives nothing back to the card, which the user has to know.
HRESULT COnlinePaymentParentFormUI::Delete(CTransaction* transaction) {
    return GetProcessReceivePmtStateS(transaction) != kProcessedOnline || Ask(kAskDeleteCard) ? kOk
                                                                                              : kErrTold;
}

void COnlinePaymentParentFormUI::OnOnlinePaymentReceipt() {
    const Util::TString reference = m_transaction->GetCardData()->GetReference();
    const std::optional<LocalProcessor::Receipt> receipt = LocalProcessor::FindReceipt(reference);
    if (!receipt) return Warn(kNoReceipt);
    Util::TString text;
    text.FormatParams(HostText(kTextsCardService, kReceipt), Money2Str(receipt->amount).c_str(),
                      DateToString(receipt->date).c_str(), receipt->number.c_str(), reference.c_str());
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgO(GetKXWinInstance(), kTextsCardService, HostText(kTextsCardService, kReceiptTitle), text);
}

// --- The card reader ---

void COnlinePaymentParentFormUI::TakeCard(const SwipedCard& swiped) {
    if (FAILED(m_transaction->CheckEditable(nullptr))) return;
    CARCreditCardPmtData& card = *m_transaction->GetCardData();
    m_hasSwiped = SUCCEEDED(card.SetCreditCardNumber(swiped.number));
    if (!m_hasSwiped) return;
    card.SetExpirationMon(swiped.month);
    card.SetExpirationYear(swiped.year);
    if (!IsCardMethod(m_transaction->GetPaymentMethod()))
        m_transaction->SetPaymentMethod(
            CreditCardPayment::GetFirstPaymentMethodOfType(KxEnumerations::kPayVisa));
}

void COnlinePaymentParentFormUI::ShowSwipeWindow(HWND window) {
    m_hasSwiped = false;
    Util::TString track;
    int16_t button = kObjCancel;
    auto procedure = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
        return int64_t(0);
    };
    FormWinCreate(GetKXWinInstance(), kSwipeLayout, procedure, this, window, this, kModal, &button,
                  {{kFieldLongText, 0, &track}});
    if (button != kObjOk) return;
    CCreditCardReader reader;
    for (char c : std::string_view(track.c_str())) {
        if (reader.OnCharacter(c) == CCreditCardReader::kComplete) return TakeCard(reader.GetCard());
    }
    CCreditCardReaderForm::Show(CCreditCardReaderForm::kForNew);
}

int32_t COnlinePaymentParentFormUI::OnBeforeKey(KeyEvenInfoTag* key, int16_t) {
    constexpr int16_t kLastCharacter = 126;
    if (*key->key > kLastCharacter) return m_reader.Start(), 0;
    const CCreditCardReader::Answer answer = m_reader.OnCharacter(char(*key->key));
    if (answer == CCreditCardReader::kComplete) TakeCard(m_reader.GetCard());
    if (answer == CCreditCardReader::kUnreadable) CCreditCardReaderForm::Show(CCreditCardReaderForm::kForNew);
    return answer != CCreditCardReader::kNoCardData;
}

// --- Window events ---

FormQueryCloseActionType COnlinePaymentParentFormUI::OnQueryClose(int16_t, bool,
                                                                  FormQueryCloseActionType action) {
    return action == kLeaveWithoutRecording && GetHasUnsavedVoid() ? kGoAhead : action;
}
FormQueryCloseActionType COnlinePaymentParentFormUI::OnQueryCloseEx(int16_t, uint8_t,
                                                                    FormQueryCloseActionType action,
                                                                    int32_t* handled) {
    *handled = GetHasUnsavedVoid();
    return *handled ? kGoAhead : action;
}
FormQueryCloseActionType COnlinePaymentParentFormUI::ConfirmOkToEdit(bool, bool force,
                                                                     FormQueryCloseActionType action) {
    return OnQueryClose(0, force, action);
}

FOBinderVoidStar* CMASParentFormUI::CreditCardNumberBinder() {
    return Transaction().GetCardData()->CreditCardNumberBinder();
}
FOBinderVoidStar* CMASParentFormUI::ExpirationMonBinder() {
    return Transaction().GetCardData()->ExpirationMonBinder();
}
FOBinderVoidStar* CMASParentFormUI::ExpirationYearBinder() {
    return Transaction().GetCardData()->ExpirationYearBinder();
}

// --- Credit memos and refunds ---

// What is applied or refunded already can't go back to a card as well.
bool CMASCreditMemoUI::CanBeProcessed() const {
    const TargType& credit = *Transaction().GetTEditHandle()->t->GetTarget(0);
    const bool isUntouched =
        !credit.GetRecNum() || OpenTargetBalance(&credit, 1) == credit.GetForeignAmount();
    return IsMASEnabled() && !Transaction().IsNoPost() && CanProcessGivenCustomerCurrency() && isUntouched;
}
void CMASCreditMemoUI::CreateCreditCardJournalEntry() {
    Transaction().SetLinksOfSave([&memo = Transaction()] { return RecordCardRefundOf(memo); });
}

CMASRefundUI::CMASRefundUI(CTransaction* refund, FormWinTag* window, const RefundFormObjIDsTag& ids,
                           int32_t kind)
    : CMASParentFormUI(refund, nullptr, ids.processBox, ids.processedMark, ids.processedText, ids.receiptLink,
                       0, kind),
      m_whyNotLink(ids.whyNotLink) {
    SetFormWin(window);
    if (!refund->GetRecNum()) SetProcessReceivePmtState(kToBeProcessed);
}

void CMASRefundUI::InitSubFormElements() {
    InitFormElements();
    FormWinSetObjShown(Window(), m_whyNotLink, !CanProcessGivenCustomerCurrency());
}

void CMASRefundUI::PopulateEMVFields(const Util::TString& maskedNumber, const Util::TString& expiry,
                                     const Util::TString&, const Util::TString&, const Util::TString&,
                                     const Util::TString&) {
    TakeCard({maskedNumber, expiry.Mid(2, 2), expiry.Mid(0, 2)});
}

// --- Received payments ---

bool CMASReceivePaymentsUI::CanProcessGivenCustomer(const CName& name) const {
    return GetProcessReceivePmtState() != kProcessedOnline || name == Transaction().GetName();
}

void CMASReceivePaymentsUI::SaveCreditCardNumberToCustomer() {
    CName customer = Transaction().GetName();
    if (customer.IsNotValid() || customer.GetPayMeth().IsValid()) return;
    LockReturnInfoType info;
    if (customer.AcquireWriteLock(&info) && SUCCEEDED(customer.SetPayMeth(Transaction().GetPaymentMethod())))
        customer.Save();
}

bool CMASReceivePaymentsUI::MayUndo() const {
    if (GetHasUnsavedVoid()) Warn(kCannotUndo);
    return !GetHasUnsavedVoid();
}

bool CMASReceivePaymentsUI::ToggleEnableCaptureState() {
    if (!IsAuthorization() || !FormWinIsEditable(Window())) return false;
    Transaction().GetCardData()->SetIsOpenAuthorization(false);
    Transaction().SetUserHasModified(true);
    return true;
}

bool CMASReceivePaymentsUI::ShouldClearPaymentMethod(const CPayMeth& method) const {
    return IsMASEnabled() && (IsCardMethod(method) || IsECheckMethod(method));
}
