// What a window does with the card of its transaction: noting it, having it charged, and taking that back.

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/documents/postingmodel/relinking.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/voidmark.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/localprocessor.h"
#include "host/services/carddesk/onlinepayment.h"

namespace {

constexpr int16_t kCardLayout = 30500, kECheckLayout = 30501, kSwipeLayout = 30502;
// These entries share their list with the refusals of the processor, which take 1 to 7, and with
// the two texts about unreadable cards, 20 and 21. A new entry must avoid all of them.
constexpr int16_t kVoidTitle = 10, kAskVoid = 11, kAskDeleteCard = 12, kReceiptTitle = 14, kReceipt = 15,
                  kNoReceipt = 16, kCannotUndo = 17, kCannotProcess = 18, kReservation = 19;
constexpr int kModal = 1;

void Warn(int16_t entry) {
    KXWarnMsgO(0, KX_HERE, HostText(kTextsCardService, entry));
}
bool Ask(int16_t question, const CTransaction& about, const Util::TString& more = "") {
    // The question names the transaction; further text, such as a list of refunds, follows after
    // an empty line.
    const Util::TString text = FilledText(kTextsCardService, question,
                                          BeginSentence(DescribeTransaction(*about.GetTEditHandle()->t)));
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoMsgO(GetKXWinInstance(), kTextsCardService, HostText(kTextsCardService, kVoidTitle),
                   more.IsEmpty() ? text : text + "\n\n" + more, 0);
}

// A card's first digit tells who has issued it.
CPayMeth MethodOfCard(const Util::TString& number) {
    using namespace KxEnumerations;
    // A number that begins with 4 leads to the company's first visible method of type Visa. An
    // empty number matches no entry and ends in a method that is not valid.
    constexpr std::pair<char, PayMethTypeType> kIssuers[] = {{'2', kPayMasterCard},
                                                             {'3', kPayAmericanExpress},
                                                             {'4', kPayVisa},
                                                             {'5', kPayMasterCard},
                                                             {'6', kPayDiscover}};
    for (const auto& [digit, type] : kIssuers) {
        if (digit == *number.c_str()) return CreditCardPayment::GetFirstPaymentMethodOfType(type);
    }
    return {};
}

// One request, with the window in which the user completes it. That stays open while it is refused.
struct Sending {
    // The fields of the window write straight into this, so after it has closed the caller finds
    // here what the user has typed.
    LocalProcessor::Request request;
    // Stays empty until a request is accepted, which is how AskAndTry tells success from a
    // cancelled window.
    Util::TString reference;
    bool isECheck = false;

    bool Try() {
        // Only the copy that is sent loses its spaces and hyphens. After a refusal the user still
        // sees "4111 1111 1111 1111" as typed.
        LocalProcessor::Request sent = request;
        std::string digits = request.number.c_str();
        std::erase_if(digits, [](char c) { return c == ' ' || c == '-'; });
        sent.number = digits.c_str();
        // Without a routing number Process would take the e-check for a card and check it as one.
        // An amount of zero goes on to Process all the same, which has a refusal of its own for
        // that.
        const bool lacksRouting = isECheck && request.routing.IsEmpty() && IsNonZero(request.amount);
        const LocalProcessor::Outcome refusal =
            lacksRouting ? LocalProcessor::kNoSuchAccount : LocalProcessor::Process(sent, reference);
        if (refusal) Warn(refusal);
        return !refusal;
    }
    bool AskAndTry(HWND owner) {
        // The window gets a copy without the sign; a refund keeps its negative amount in the
        // request.
        BalType amount = BalAbs(request.amount);
        // Month and routing number may both be 3, because cards and e-checks have separate layouts
        // and only one of them is opened.
        constexpr int16_t kAmount = 1, kNumber = 2, kMonth = 3, kYear = 4, kRouting = 3;
        std::vector<FieldEntry> fields{{kAmount, kFieldAmountShown, &amount},
                                       {kNumber, kFieldLongText, &request.number}};
        if (isECheck) fields.push_back({kRouting, kFieldLongText, &request.routing});
        if (!isECheck)
            fields.insert(fields.end(),
                          {{kMonth, kFieldLongText, &request.month}, {kYear, kFieldLongText, &request.year}});
        // The window has to be modal: the fields point to locals of this call, and the result is
        // read as soon as it returns.
        FormWinCreate(GetKXWinInstance(), isECheck ? kECheckLayout : kCardLayout, &Procedure, this, owner,
                      this, kModal, nullptr, fields);
        return !reference.IsEmpty();
    }
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t,
                             int64_t) {
        const bool isSent = event == kFormObjClick && objId == kObjOk;
        // Reporting the click as handled keeps the window open after a refusal, so the user can
        // correct the entry. Other clicks never reach Try.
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
    // A window that was set explicitly wins over that of the confirmation. With neither the result
    // is null.
    return m_window || !confirm ? m_window : confirm->GetFormWin();
}

// --- The card panel ---

void COnlinePaymentParentFormUI::Advise() {
    // The destructor does not undo this, so the form has to call Unadvise before it ends this
    // object.
    m_transaction->AdvisePaymentMethod(CBFunctor0(this, &COnlinePaymentParentFormUI::OnMethodChanged));
}
void COnlinePaymentParentFormUI::Unadvise() {
    m_transaction->UnadvisePaymentMethod(CBFunctor0(this, &COnlinePaymentParentFormUI::OnMethodChanged));
}

void COnlinePaymentParentFormUI::OnMethodChanged() {
    // Only a transaction without a record number follows its method. Choosing a card on a recorded
    // one must not have it charged by the next save.
    if (!m_transaction->GetRecNum())
        SetProcessReceivePmtState(CanBeProcessed() ? kToBeProcessed : kNotProcessed);
    InitFormElements();
}

void COnlinePaymentParentFormUI::InitFormElements() {
    const bool isProcessed = GetProcessReceivePmtState() == kProcessedOnline;
    // The box and the marks of a processed payment exclude each other: once the payment is
    // processed, there is nothing left to tick.
    if (m_processBox) FormWinSetObjShown(Window(), m_processBox, !isProcessed && CanBeProcessed());
    for (int16_t objId : m_whenProcessed) {
        if (objId != 0) FormWinSetObjShown(Window(), objId, isProcessed);
    }
}

bool COnlinePaymentParentFormUI::CanProcessGivenCustomerCurrency() const {
    // Without a service every currency passes, as nothing will be charged.
    return !IsMASEnabled() || m_transaction->GetCurrencyHelper()->GetCurrency().IsHomeCurrency();
}

bool COnlinePaymentParentFormUI::CanBeProcessed() const {
    return IsServed() && !m_transaction->IsNoPost();
}

bool COnlinePaymentParentFormUI::IsServed() const {
    const CPayMeth& method = m_transaction->GetPaymentMethod();
    // Each kind needs its own service: having only cards does not let e-checks through. Any method
    // that is neither is not served.
    const bool isServed = IsCardMethod(method)
                              ? CreditCardPayment::UserHasMAS()
                              : IsECheckMethod(method) && CreditCardPayment::UserHasKeyEnterCheckService();
    // Of the sign-up states only the boarded one blocks processing; a company that has no sign-up
    // at all passes.
    return isServed && !m_transaction->IsVoid() && GetSignUpStatus() != kSignUpBoarded &&
           CanProcessGivenCustomerCurrency();
}

// --- How it stands ---

int32_t COnlinePaymentParentFormUI::GetProcessReceivePmtStateS(CTransaction* transaction) {
    return transaction && transaction->GetCardData()->IsProcessed() ? kProcessedOnline : kNotProcessed;
}
int32_t COnlinePaymentParentFormUI::GetProcessReceivePmtState() const {
    const int32_t stored = GetProcessReceivePmtStateS(m_transaction);
    // What is stored wins. The wish of the user lives in this object only, and turns state 0 into
    // 1 as long as the payment can be processed.
    return stored == kNotProcessed && GetIsOnlinePayment() ? kToBeProcessed : stored;
}
void COnlinePaymentParentFormUI::SetProcessReceivePmtState(int32_t state, CBFunctor0 except) {
    // Only the wish is kept. Passing the processed state here would not make a payment processed,
    // since that is read from its card data.
    m_isWanted = state == kToBeProcessed;
    // The wish holds for this record alone. Ticked at record 12, it no longer counts when the
    // window shows 13, nor when a new transaction, whose number is 0, has got one by being saved.
    m_wantedFor = m_transaction->GetRecNum();
    // The one who made the change is left out, so that it isn't called back about its own change.
    m_switched.AdviseAllExcept(except);
}

bool COnlinePaymentParentFormUI::IsWithProcessor() const {
    return !m_transaction->GetCardData()->GetReference().IsEmpty();
}

// A capture can't be saved without it.
uint8_t COnlinePaymentParentFormUI::GetIsOnlinePayment() const {
    if (m_transaction->GetCardData()->IsBeingCaptured()) return true;
    return m_isWanted && m_wantedFor == m_transaction->GetRecNum() && CanBeProcessed();
}
HRESULT COnlinePaymentParentFormUI::SetIsOnlinePayment(const uint8_t& on, CBFunctor0 except) {
    SetProcessReceivePmtState(on ? kToBeProcessed : kNotProcessed, except);
    // The state is asked again instead of relying on the argument: a tick has no effect where the
    // payment can't be processed, and then the transaction must not count as changed.
    if (SendRequired() && m_transaction->IsLocked()) m_transaction->SetUserHasModified(true);
    return kOk;
}
FOBinderVoidStar* COnlinePaymentParentFormUI::IsOnlinePaymentBinder() {
    using Self = COnlinePaymentParentFormUI;
    // The last two arguments let the bound box follow changes that come from elsewhere, such as a
    // new payment method.
    return MakeBinder<uint8_t>(this, &Self::GetIsOnlinePayment, &Self::SetIsOnlinePayment, nullptr,
                               &Self::AdviseIsOnlinePayment, &Self::UnadviseIsOnlinePayment);
}

bool COnlinePaymentParentFormUI::GetHasUnsavedVoid() const {
    return m_transaction->GetCardData()->IsUnsaved();
}

bool CCheckParentFormUI::IsProcessedECheck(CTransaction* transaction) {
    // Process hands over an account number for e-checks only, and an empty text for cards, so a
    // text here means a processed e-check.
    return transaction && *transaction->GetECheckText();
}

// --- Processing ---

HRESULT COnlinePaymentParentFormUI::Send(HWND window) {
    // A second save of a processed payment succeeds without charging again.
    if (GetProcessReceivePmtState() == kProcessedOnline) return kOk;
    // Process may open a window, and while that is open a second call could arrive here; it must
    // not send the same payment twice.
    if (m_isSending) return kErrFailure;
    // This is asked before anything is sent, because a charge on a transaction that can't be
    // changed could not be noted in it.
    if (!CanBeProcessed() || FAILED(m_transaction->CheckEditable(nullptr)))
        return Warn(kCannotProcess), kErrFailure;
    m_isSending = true;
    const HRESULT result = Process(window);
    m_isSending = false;
    // After success the card data tell the state, and the wish has done its work. After a failure
    // it stays, so that the next save tries again.
    if (SUCCEEDED(result)) SetProcessReceivePmtState(kNotProcessed);
    InitFormElements();
    return result;
}

HRESULT COnlinePaymentParentFormUI::Process(HWND window) {
    CARCreditCardPmtData& card = *m_transaction->GetCardData();
    const bool isECheck = IsECheckMethod(m_transaction->GetPaymentMethod());
    const BalType amount = BalAbs(m_transaction->GetAmount());
    Sending sending;
    sending.isECheck = isECheck;
    LocalProcessor::Request& request = sending.request;
    // The direction comes from the kind of window and not from the sign of its amount: a refund of
    // 50 is sent as -50.
    request.amount = GivesMoneyBack() ? -amount : amount;
    request.onlyReserves = CreditCardPayment::IsAuthorization(m_transaction);
    if (!isECheck) {
        request.number = card.GetWholeNumber();
        request.month = card.GetExpirationMon();
        request.year = card.GetExpirationYear();
        request.earlier = card.GetRefundedReference();
        // For a capture this is the reference of the reservation. Process at the processor looks
        // at it before anything else, so the card is not asked for again.
        request.authorization = card.GetReference();
        // The sealed data go along only while the card they came from is still the one noted. If
        // the user has entered another number since, they are left out.
        if (request.number.IsEmpty() && !m_sealed.IsEmpty() && m_sealedNumber == card.GetCreditCardNumber()) {
            request.sealed = m_sealed;
            request.number = m_sealedNumber;
        }
    }
    const bool isOnFile = !request.earlier.IsEmpty() || !request.authorization.IsEmpty();
    // For an e-check nothing is filled in beforehand, so its window comes up each time there is an
    // amount.
    const bool isKnown = isOnFile || (!request.number.IsEmpty() && !request.year.IsEmpty());
    // An amount of zero goes straight to Try: the user gets the refusal without first having to
    // enter a card.
    if (!(isKnown || IsZero(amount) ? sending.Try() : sending.AskAndTry(window))) return kErrFailure;
    // The user may have typed the card only now, or changed it, so the transaction takes over what
    // was really charged. With a reference on file no card was entered, and the one noted stays.
    if (!isECheck && !isOnFile) {
        TakeMethodOf(request.number);
        card.SetCreditCardNumber(request.number);
        card.SetExpirationMon(request.month);
        card.SetExpirationYear(request.year);
    }
    // This comes last, with the reference that receipts, voids and refunds need later.
    card.SetProcessed(sending.reference.c_str(), isECheck ? request.number.c_str() : "");
    return kOk;
}

// The processor's void and that of the books are stored together.
// The refund of a credit memo goes first: with that the memo is read anew, and would forget its void.
static HRESULT VoidInBoth(CTransaction& transaction, const Util::TString& reference) {
    WriteTransaction both;
    if (!LocalProcessor::Void(reference) || !DeleteCardRefundOf(transaction)) return kErrNotStored;
    // This changes the card data in memory, which giving up the transaction of the file does not
    // bring back. The caller has to see to that after a failure.
    transaction.GetCardData()->SetProcessed("");
    if (const HRESULT refused = transaction.Void(); FAILED(refused)) return refused;
    transaction.SetMemo(WithOnlineMark(transaction.GetMemo()));
    if (const HRESULT refused = transaction.SaveKeepEditing(true); FAILED(refused)) return refused;
    // Each earlier return leaves without this commit, so that neither the processor nor the books
    // are left voided alone.
    return both.Commit() ? kOk : kErrNotStored;
}

HRESULT COnlinePaymentParentFormUI::Void(HWND, bool ask) {
    CTransaction& transaction = *m_transaction;
    CARCreditCardPmtData& card = *transaction.GetCardData();
    // Both are copied now because VoidInBoth clears them, and a failure may need them again.
    const Util::TString reference = card.GetReference(), account = card.GetECheckText();
    // The order matters: without a reference there is nothing to void and the user isn't asked.
    // The refunds that hang on the transaction are named in the question.
    if (reference.IsEmpty() || (ask && !Ask(kAskVoid, transaction, DescribeRefunds(transaction))) ||
        !FormWinIsEditable(Window()))
        return kErrFailure;
    const HRESULT result = VoidInBoth(transaction, reference);
    char text[CTransaction::kErrorTextSize];
    if (FAILED(result) && transaction.GetErrorText(result, text)) KXWarnMsgO(0, KX_HERE, text);
    // A new transaction has no record to be read again, so its reference and account are put back
    // by hand. A recorded one is shown anew below, whether the void succeeded or not.
    if (FAILED(result) && !transaction.GetRecNum()) card.SetProcessed(reference.c_str(), account.c_str());
    if (transaction.GetRecNum()) FormWinRestart(Window());
    return result;
}

// Deleting gives nothing back to the card, which the user has to know.
HRESULT COnlinePaymentParentFormUI::Delete(CTransaction* transaction) {
    const bool isOnline = transaction && !transaction->GetCardData()->GetReference().IsEmpty();
    // Without a reference the processor knows nothing of the transaction, and it may be deleted
    // without a question. Otherwise a no stops the deletion.
    return !isOnline || Ask(kAskDeleteCard, *transaction) ? kOk : kErrTold;
}

void COnlinePaymentParentFormUI::OnOnlinePaymentReceipt() {
    const Util::TString reference = m_transaction->GetCardData()->GetReference();
    const std::optional<LocalProcessor::Receipt> receipt = LocalProcessor::FindReceipt(reference);
    // A charge that has been voided has no receipt any more and ends here too.
    if (!receipt) return Warn(kNoReceipt);
    Util::TString text;
    // Both texts take the same four values in this order: amount, date, last digits of the card,
    // reference.
    text.FormatParams(HostText(kTextsCardService, receipt->isReservation ? kReservation : kReceipt),
                      Money2Str(receipt->amount).c_str(), DateToString(receipt->date).c_str(),
                      receipt->number.c_str(), reference.c_str());
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgO(GetKXWinInstance(), kTextsCardService, HostText(kTextsCardService, kReceiptTitle), text);
}

// --- The card reader ---

void COnlinePaymentParentFormUI::TakeCard(const SwipedCard& swiped) {
    if (FAILED(m_transaction->CheckEditable(nullptr))) return;
    CARCreditCardPmtData& card = *m_transaction->GetCardData();
    // If the number is refused, expiry and method stay as they were, so the data of two cards
    // never mix.
    if (FAILED(card.SetCreditCardNumber(swiped.number))) return;
    card.SetExpirationMon(swiped.month);
    card.SetExpirationYear(swiped.year);
    TakeMethodOf(swiped.number);
}

// A method of the company's own stays: the user has chosen it.
void COnlinePaymentParentFormUI::TakeMethodOf(const Util::TString& number) {
    const CPayMeth issued = MethodOfCard(number), chosen = m_transaction->GetPaymentMethod();
    // Besides the company's own methods this keeps debit and gift cards. A standard "Visa" does
    // change to MasterCard when the number begins with 5.
    const bool isOwnKind = IsCardMethod(chosen) && !(IsDefiniteCreditCardPaymentMethod(chosen) &&
                                                     IsStandardPaymentMethod(chosen.GetName()));
    if (issued.IsValid() && !isOwnKind) {
        m_transaction->SetPaymentMethod(issued);
    } else if (!IsCardMethod(chosen)) {
        // The issuer is unknown or the company has no method for it. A choice such as cash can't
        // stand beside a card, so the first credit card method takes its place.
        m_transaction->SetPaymentMethod(CreditCardPayment::GetFirstPaymentMethodOfCreditCardType());
    }
}

// The sign with which a card begins has gone into the field that has the keyboard.
void COnlinePaymentParentFormUI::TakeBackTypedSign() const {
    FormObjTag* field = Window() ? Window()->manager->current : nullptr;
    // When the keyboard is with a table as a whole, the typed text is in its current field.
    if (field && field->table && !IsCell(*field))
        field = TableGetObjHandle(field->table, field->table->currentField);
    // Nothing is taken away unless the field is being typed in and really ends with the sign; it
    // may have refused it.
    if (!field || !field->isTyping || !std::string_view(field->typed.c_str()).ends_with('%')) return;
    field->typed = field->typed.Mid(0, field->typed.GetLength() - 1);
    // The sign was all that had been typed, so the field goes back to what it held before instead
    // of standing there emptied.
    if (field->typed.IsEmpty()) field->procedure(field, kObjMsgRevert, 0, 0);
}

void COnlinePaymentParentFormUI::ShowSwipeWindow(HWND window) {
    constexpr int16_t kTrack = 1;
    Util::TString track;
    int16_t button = kObjCancel;
    auto procedure = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
        return int64_t(0);
    };
    FormWinCreate(GetKXWinInstance(), kSwipeLayout, procedure, this, window, this, kModal, &button,
                  {{kTrack, kFieldLongText, &track}});
    if (button != kObjOk) return;
    // A reader of its own, so that a card half read by the window's reader is not disturbed.
    CCreditCardReader reader;
    for (char c : std::string_view(track.c_str())) {
        // The first complete card counts. Characters before it are passed over, as they would be
        // at the keyboard.
        if (reader.OnCharacter(c) == CCreditCardReader::kComplete) return TakeCard(reader.GetCard());
    }
    CCreditCardReaderForm::Show(CCreditCardReaderForm::kForNew);
}

int32_t COnlinePaymentParentFormUI::OnBeforeKey(KeyEvenInfoTag* key, int16_t) {
    constexpr int16_t kLastCharacter = 126;
    // An Enter that belongs to the reader is swallowed; passed on, it would act on the window as
    // if the user had pressed it. One that comes later goes through.
    if (*key->key == kKeyEnter) return m_reader.EndsWithEnter();
    // Keys beyond the characters, such as those that move about, end a card that has been begun
    // and go on to the window.
    if (*key->key > kLastCharacter) return m_reader.Start(), 0;
    const CCreditCardReader::Answer answer = m_reader.OnCharacter(char(*key->key));
    // A recorded refund keeps its card. The swipe is still swallowed, or its characters would end
    // up in the fields.
    const bool isRecordedRefund = GivesMoneyBack() && m_transaction->GetRecNum();
    // The percent sign was let through as typing, since only the B after it shows that a card is
    // coming. Now it is taken out of the field again.
    if (m_reader.HasJustBegun()) TakeBackTypedSign();
    if (answer == CCreditCardReader::kComplete && !isRecordedRefund) TakeCard(m_reader.GetCard());
    if (answer == CCreditCardReader::kUnreadable)
        CCreditCardReaderForm::Show(isRecordedRefund ? CCreditCardReaderForm::kForRecorded
                                                     : CCreditCardReaderForm::kForNew);
    return answer != CCreditCardReader::kNoCardData;
}

// --- Window events ---

FormQueryCloseActionType COnlinePaymentParentFormUI::OnQueryClose(int16_t, bool,
                                                                  FormQueryCloseActionType action) {
    // Leaving without recording would lose what the processor has done, so that one answer is
    // turned into going ahead; the others pass unchanged.
    return action == kLeaveWithoutRecording && GetHasUnsavedVoid() ? kGoAhead : action;
}
FormQueryCloseActionType COnlinePaymentParentFormUI::OnQueryCloseEx(int16_t, uint8_t,
                                                                    FormQueryCloseActionType action,
                                                                    int32_t* handled) {
    *handled = GetHasUnsavedVoid();
    // Unlike OnQueryClose this overrides whatever was answered, and tells the caller so through
    // handled.
    return *handled ? kGoAhead : action;
}
FormQueryCloseActionType COnlinePaymentParentFormUI::ConfirmOkToEdit(bool, bool force,
                                                                     FormQueryCloseActionType action) {
    return OnQueryClose(0, force, action);
}

FOBinderVoidStar* CMASParentFormUI::CreditCardNumberBinder() {
    // The fields are bound to the card data of the transaction itself; this object keeps no copy
    // that could differ.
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
    // A memo that is not recorded yet can't have been used. Of a recorded one the whole amount
    // must still be open: with 30 of 100 applied, 70 is left and the box goes away.
    const bool isUntouched =
        !credit.GetRecNum() || OpenTargetBalance(&credit, 1) == credit.GetForeignAmount();
    // The base is not asked, because it would demand a card or e-check method, which a memo can do
    // without here.
    return IsMASEnabled() && !Transaction().IsNoPost() && CanProcessGivenCustomerCurrency() && isUntouched;
}
void CMASCreditMemoUI::CreateCreditCardJournalEntry() {
    // The function runs later, during the save, and holds the memo by reference, so the
    // transaction has to live until then.
    Transaction().SetLinksOfSave([&memo = Transaction()] { return RecordCardRefundOf(memo); });
}

CMASRefundUI::CMASRefundUI(CTransaction* refund, FormWinTag* window, const RefundFormObjIDsTag& ids,
                           int32_t kind)
    : CMASParentFormUI(refund, nullptr, ids.processBox, ids.processedMark, ids.processedText, ids.receiptLink,
                       0, kind),
      m_whyNotLink(ids.whyNotLink) {
    // No form is passed on, so the window has to be named here before the panel is first set up.
    SetFormWin(window);
    // A new refund is meant for the processor from the start. This takes effect only once its
    // method and currency allow it.
    if (!refund->GetRecNum()) SetProcessReceivePmtState(kToBeProcessed);
}

void CMASRefundUI::InitSubFormElements() {
    InitFormElements();
    // The link is for refunds in a foreign currency while there is a service; without one it stays
    // hidden.
    FormWinSetObjShown(Window(), m_whyNotLink, !CanProcessGivenCustomerCurrency());
}

void CMASRefundUI::PopulateEMVFields(const Util::TString& maskedNumber, const Util::TString& expiry,
                                     const Util::TString& iccData, const Util::TString& ksn,
                                     const Util::TString& track, const Util::TString&) {
    m_sealed = iccData + ksn + track;
    // Kept beside the sealed data so that Process can tell whether they still belong to the card
    // that is noted.
    m_sealedNumber = maskedNumber;
    // "3012" becomes month "12" and year "30". Two digits are enough for the year, as the
    // processor's check adds the century.
    TakeCard({maskedNumber, expiry.Mid(2, 2), expiry.Mid(0, 2)});
}

// --- Received payments ---

bool CMASReceivePaymentsUI::CanProcessGivenCustomer(const CName& name) const {
    // A payment that the processor doesn't know yet may go to any customer.
    return !IsWithProcessor() || name == Transaction().GetName();
}

void CMASReceivePaymentsUI::SaveCreditCardNumberToCustomer() {
    CName customer = Transaction().GetName();
    // A method that the customer already has is never replaced.
    if (customer.IsNotValid() || customer.GetPayMeth().IsValid()) return;
    LockReturnInfoType info;
    // Only the method is stored with the customer, not the number of the card. If the record can't
    // be locked, nothing is remembered and the payment goes on.
    if (customer.AcquireWriteLock(&info) && SUCCEEDED(customer.SetPayMeth(Transaction().GetPaymentMethod())))
        customer.Save();
}

bool CMASReceivePaymentsUI::MayUndo() const {
    if (GetHasUnsavedVoid()) Warn(kCannotUndo);
    // Undoing would bring back the state before the processor was asked, while what it has done
    // would remain.
    return !GetHasUnsavedVoid();
}

// --- Authorising a card, and capturing that ---

bool CMASReceivePaymentsUI::IsBeingCaptured() const {
    return Transaction().GetCardData()->IsBeingCaptured();
}

int32_t CMASReceivePaymentsUI::GetProcessPaymentDisplayType() const {
    return IsAuthorization()   ? kDisplayAuthorization
           : IsBeingCaptured() ? kDisplayProcessOnSave
                               : kDisplayOrdinary;
}

bool CMASReceivePaymentsUI::CanBeProcessed() const {
    if (IsPaymentNetworkMethod(Transaction().GetPaymentMethod())) return false;
    // An authorisation skips the base's test for transactions that don't post, since it is pending
    // by nature. Only cards can reserve money, so an e-check is turned down.
    return IsAuthorization() ? IsServed() && IsCardMethod(Transaction().GetPaymentMethod())
                             : CMASParentFormUI::CanBeProcessed();
}

void CMASReceivePaymentsUI::BeginAuthorization() {
    CTransaction& payment = Transaction();
    // Setting up the authorisation is not the user's doing. The mark is put back at the end, so
    // that a window opened and left alone does not ask to be saved.
    const bool wasModified = payment.GetUserHasModified();
    payment.GetCardData()->SetIsOpenAuthorization(true);
    payment.GetMaster()->SetIsPending(true);
    // A method that can't reserve money is emptied rather than replaced, which leaves the choice
    // of the card to the user.
    if (!IsCardMethod(payment.GetPaymentMethod())) payment.SetPaymentMethod(CPayMeth());
    payment.SetUserHasModified(wasModified);
}

BalType CMASReceivePaymentsUI::GetAuthorizationAmount() const {
    const auto receipt = IsWithProcessor()
                             ? LocalProcessor::FindReceipt(Transaction().GetCardData()->GetReference())
                             : std::nullopt;
    // Once captured, the payment refers to a charge and no longer to a reservation, and the amount
    // is empty again.
    return receipt && receipt->isReservation ? receipt->amount : refBalEmptyDollar();
}

bool CMASReceivePaymentsUI::ProvidingViewName(char* name) const {
    if (IsAuthorization()) Util::CopyText(name, CTransaction::kTypeNameSize, "Authorization");
    return IsAuthorization();
}

// One that was saved without being sent has reserved nothing, and is an ordinary payment from here on.
bool CMASReceivePaymentsUI::ToggleEnableCaptureState() {
    CTransaction& payment = Transaction();
    // All of this is tested before anything changes, so a false answer leaves the payment as it
    // was.
    if (!IsAuthorization() || !payment.GetRecNum() || !FormWinIsEditable(Window())) return false;
    IsWithProcessor() ? payment.GetCardData()->BeginCapture()
                      : payment.GetCardData()->SetIsOpenAuthorization(false);
    // No longer pending, the payment can reach the books with its next save.
    payment.GetMaster()->SetIsPending(false);
    // An earlier date moves up to today, while a date in the future stays.
    if (payment.GetDate() < GetSystemDate()) payment.SetDate(GetSystemDate());
    // The charge comes with the save, so the payment has to count as changed even if the user
    // edits nothing else.
    payment.SetUserHasModified(true);
    return true;
}

bool CMASReceivePaymentsUI::ShouldClearPaymentMethod(const CPayMeth& method) const {
    // Without a service the method may stay, since choosing it charges nothing.
    return IsMASEnabled() && (IsCardMethod(method) || IsECheckMethod(method));
}
