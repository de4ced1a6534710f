/*
 * Keeps a purchase window in step with the online state of its transaction, which is not online,
 * waiting to be sent, or sent. Initialize subscribes to changes of state, account, number and
 * payee; the handlers may move the state and then call EnableOnline and SetOnlineFields, which
 * work out afresh what is shown and enabled. The state itself lives in the transaction, so little
 * is remembered here. Before a change or a close the form asks Recalculate, LockTransaction and
 * CloseTransaction, which refuse with a message where the bank already has the payment. Destroy
 * has to undo the subscriptions before the helper goes.
 */
#include "src/purchases/purchaseolb.h"

#include <algorithm>
#include <cstring>

#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/enums.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/services/banklink/banklink.h"
#include "src/framework/approvals.h"
#include "src/purchases/purchaseeditform.h"
#include "src/purchases/purchasetexts.h"

using namespace PurchaseObject;
using Helper = CPurchaseTransactionEditFormOLB;

namespace {

// These numbers belong to the layout of online payment and add to those of PurchaseObject. They
// must agree with the layout, because objects are found by number alone.
enum OnlineObject : int16_t {
    kDateLabel = 326,
    kSendAsLabel = 391,
    kSendAs = 392,
    kAccountNumberLabel = 393,
    kAccountNumber = 394,
    kBankLogo = 395,
    kAddressLabel = 396,
    kOnlineIcon = 400,
    kSendMark = 401,
    kPromotion = 405,
    kTransmitMemo = 444,
    kDeliveryLabel = 445,
    kOnlineMemo = 446,
    kCancelled = 448,
    kProcessingLabel = 451,
    kProcessingDate = 452,
    kNotProvided = 453,
    kDeliveryDate = 454,
    kFurtherDate = 455,
    kProcessingShown = 465,
    kDeliveryShown = 466,
};

constexpr int32_t kFormatMaySend = 2;  // of the number: the word for sending may be typed there
constexpr int32_t kSentAlready = 724, kMemoTooLong = 880, kMemoNotCarried = 881, kPendingAtBank = 882;

// Target 0 is the transaction's own side, and its lines start at 1. The result refers to the
// target itself, not to a copy, so it must not be kept beyond the transaction, which has to have
// its edit handle and target 0.
const TargType& SourceOf(const CTransaction* transaction) {
    return *transaction->GetTEditHandle()->t->GetTarget(0);
}

// Only this one bit changes: a format of 5 becomes 7 when allowed, and 7 becomes 5 again when not.
// A layout without a number field passes null and is skipped.
void AllowSendWord(FormObjTag* number, bool allow) {
    if (number) number->format = allow ? number->format | kFormatMaySend : number->format & ~kFormatMaySend;
}

// A short one is moved down by a line.
Util::TString ComposeAddress(const OnlinePayeeInfo& payee) {
    // The five stand for the comma, the two blanks and a state of two letters. A city of 13
    // letters with a code of 10 gives 28 and stays on one line; a city of 14 gives 29 and sends
    // the code to a line of its own. The code is measured before BeautifyZip formats it.
    constexpr int32_t kLongestLine = 28, kStateAndGaps = 5;
    const bool isCodeBelow =
        payee.city.GetLength() + payee.postalCode.GetLength() + kStateAndGaps > kLongestLine;
    // Name, street and city make three lines, and the empty first line brings them to four. A
    // second address line or a code below makes four without it, and both together make five.
    Util::TString text = payee.address2.IsEmpty() && !isCodeBelow ? "\n" : "";
    text += payee.name + "\n" + payee.address1 + "\n";
    if (!payee.address2.IsEmpty()) text += payee.address2 + "\n";
    text += payee.state.IsEmpty() ? payee.city : payee.city + ", " + payee.state;
    return text + (isCodeBelow ? "\n" : " ") + BeautifyZip(payee.postalCode);
}

}  // namespace

// A lock taken in Recalculate must not outlive the helper, so it is released here even if
// UnlockTransaction was not called.
Helper::~CPurchaseTransactionEditFormOLB() {
    OLBLockMgr::UnlockContext(KxEnumerations::kOnlinePurchases);
}

FormWinTag* Helper::GetHFormWin() const {
    return m_form->GetHFormWin();
}
CTransaction* Helper::GetTransaction() const {
    return m_form->GetTransaction();
}
// Both a waiting and a sent payment count as online; code that must tell them apart compares the
// state itself.
bool Helper::IsOnline() const {
    return GetTransaction()->GetOnlineState() != OLSTATE_NOTONLINE;
}
// The answer is read off the window, not asked of the payment, so it is only as fresh as the last
// SetOnlineBitmap. A layout without the stamp gives false.
bool Helper::IsOnlineObjChecked() const {
    const FormObjTag* stamp = m_form->OwnObject(kCancelled);
    return stamp && stamp->IsShown();
}

// The transaction now holds the address of this helper. The destructor does not withdraw it, so
// Destroy must run while both still exist.
void Helper::Initialize() {
    GetTransaction()->AdviseOnlineState({this, &Helper::OnOnlineStateChanged});
    GetTransaction()->AdviseAccount({this, &Helper::OnAccountChanged});
    GetTransaction()->AdviseDocNum({this, &Helper::OnDocNumChanged});
    GetTransaction()->AdviseName({this, &Helper::OnNameChanged});
}

// Each pair must be the same as in Initialize; a subscription added there needs its counterpart
// here.
void Helper::Destroy() {
    GetTransaction()->UnadviseOnlineState({this, &Helper::OnOnlineStateChanged});
    GetTransaction()->UnadviseAccount({this, &Helper::OnAccountChanged});
    GetTransaction()->UnadviseDocNum({this, &Helper::OnDocNumChanged});
    GetTransaction()->UnadviseName({this, &Helper::OnNameChanged});
}

// --- What the window shows ---

void Helper::EnableOnline() {
    const CTransaction* transaction = GetTransaction();
    const bool maySend = IsAccntPOL(transaction->GetAccount());
    // A sent payment keeps its box even if its account can no longer pay online, so that the
    // window still shows how it was paid.
    const bool hasBox = maySend || transaction->GetOnlineState() == OLSTATE_SENT;
    AllowSendWord(m_form->OwnObject(kNumber), maySend);
    m_form->ShowObjects({kPayOnline}, hasBox);
    // The promotion takes the place of the box, and only on a new transaction of a company that
    // has no account for online bill payment yet.
    m_form->ShowObjects({kPromotion}, !hasBox && transaction->GetEditState() == kEditNew &&
                                          GetNumOnlineAccts(kOnlineBillPayment) < 1);
}

// The two groups exclude each other. Online, this shows every date object at once, so
// SetOnlineDateFields has to follow and pick the ones that fit the bank.
void Helper::ShowOnlineObjects(bool online) {
    m_form->ShowObjects({kTransmitMemo, kOnlineMemo, kSendAsLabel, kSendAs, kAccountNumberLabel,
                         kAccountNumber, kDeliveryLabel, kDeliveryDate, kProcessingDate, kOnlineIcon,
                         kProcessingLabel, kProcessingShown, kNotProvided, kDeliveryShown, kFurtherDate},
                        online);
    constexpr int16_t kAddress = 312;  // five lines
    m_form->ShowObjects({kMemo, kAddressLabel, kAddress, kAddress + 1, kAddress + 2, kAddress + 3,
                         kAddress + 4, kDate, kDateLabel},
                        !online);
}

void Helper::EnableUntilSent(bool enable) {
    m_form->EnableObjects({kAccount, kNumber, kAmount, kPayOnline, kPayee}, enable);
}

// This narrows what SetOnlineFields has just enabled and so must run after it. The memo is locked
// if it went to the bank with the payment, and the date stays open only where good funds are in
// use.
void Helper::ShowSentPayment() {
    const CTransaction* transaction = GetTransaction();
    if (!OnlinePayment::GoodFundsInUse()) m_form->EnableObjects({kDate}, false);
    m_form->EnableObjects({kMemo}, !transaction->GetTransmitMemo());
    m_form->EnableObjects({kTransmitMemo}, false);
    m_form->EnableObjects({kProcessingDate},
                          !OnlinePayment(SourceOf(transaction)).CanStopPayeePayment(transaction->GetName()));
}

bool Helper::IsWayToPayApproved() const {
    constexpr auto kWayToPay = ApproveUITransChangedFields(20);
    return ApproveUITransChanged(kWayToPay, m_form).ApproveAll().Succeeded();
}

void Helper::SetOnlineFields() {
    // This comes before the state is read, because a payee that fails the check turns a waiting
    // payment into an ordinary check.
    ValidateOnlinePayee();
    const CTransaction* transaction = GetTransaction();
    const OnlineStateType state = transaction->GetOnlineState();
    ShowOnlineObjects(IsOnline());
    EnableUntilSent(state != OLSTATE_SENT);
    // Printing later and paying online exclude each other: an online payment locks the one box,
    // and a check marked for printing locks the other further down.
    m_form->EnableObjects({kPrintLater}, !IsOnline());
    // All three are opened first, since an earlier state may have locked them. ShowSentPayment
    // then locks again what a sent payment must keep.
    m_form->EnableObjects({kDate, kMemo, kProcessingDate});
    if (IsOnline()) {
        m_form->EnableObjects({kTransmitMemo}, KXBHasExtendedPayment(transaction->GetAccount()));
        m_form->HideObjects({kPromotion});
        SetOnlineDateFields();
    } else if (transaction->GetToPrintFlag()) {
        m_form->EnableObjects({kPayOnline}, false);
    }
    if (state == OLSTATE_SENT) ShowSentPayment();
    m_form->SetDocField();
    m_form->DisplayPayToTheOrderOfName();
    SetOnlineBitmap();
    // This stands after EnableUntilSent, which would otherwise open the box again in spite of a
    // veto.
    if (!IsWayToPayApproved()) m_form->EnableObjects({kPayOnline, kPromotion}, false);
    m_form->GetStackForm()->RefreshRibbon();
}

// A bank wants the day of delivery, the day on which it is to begin, or both.
void Helper::SetOnlineDateFields() {
    const CTransaction* transaction = GetTransaction();
    // All are hidden first, so that nothing stays from another bank or an earlier state.
    m_form->HideObjects({kDate, kNotProvided, kDeliveryDate, kProcessingLabel, kProcessingDate,
                         kProcessingShown, kDeliveryShown, kFurtherDate});
    m_form->ShowObjects({kDeliveryLabel});
    // Without a delivery date there is nothing to split by the bank's model, and the ordinary
    // date, hidden a moment ago, comes back.
    if (transaction->GetMaster()->GetDeliveryDate().IsZero()) return m_form->ShowObjects({kDate});
    const PmtDateModel model =
        OnlinePayment::GetPaymentDateModel(transaction->GetAccount().GetOnlineBankID());
    const bool isSent = transaction->GetOnlineState() == OLSTATE_SENT;
    m_form->EnableObjects({kProcessingShown, kDeliveryShown}, false);
    if (model != kOneDate)
        m_form->ShowObjects({kProcessingLabel, isSent ? kProcessingShown : kProcessingDate});
    // A waiting payment with a one-date bank shows only the delivery date to edit. With a bank
    // that takes both it shows both dates to edit, and once sent the two disabled copies. A bank
    // with a processing date only gets the words in place of a delivery date.
    m_form->ShowObjects({model == kProcessDateOnly ? kNotProvided : isSent ? kDeliveryShown : kDeliveryDate});
}

// The picture of the layout stands for a bank that has no logo.
void Helper::SetOnlineBitmap() {
    // The payment is asked only once it was sent; one that still waits is never stamped as
    // cancelled here.
    const bool isCancelled = GetTransaction()->GetOnlineState() == OLSTATE_SENT &&
                             OnlinePayment(SourceOf(GetTransaction())).IsCanceledPayment();
    m_form->ShowObjects({kCancelled}, isCancelled);
    m_form->ShowObjects({kBankLogo}, IsOnline() && !isCancelled);
    if (!IsOnline() || isCancelled) return;
    constexpr int32_t kOnChecks = 13;
    const HBITMAP logo = GetBankBitmap(GetTransaction()->GetAccount().GetOnlineBankID(), kOnChecks);
    // Assigning in both cases matters: after a change of bank, null removes the logo of the one
    // before.
    if (FormObjTag* place = m_form->OwnObject(kBankLogo))
        place->picture = logo ? std::make_unique<HostBitmap>(*logo) : nullptr;
}

// Only a waiting payment falls back to an ordinary check. A sent one gives false too but keeps its
// state, since the bank already has it.
bool Helper::ValidateOnlinePayee() {
    CTransaction* transaction = GetTransaction();
    if (!IsOnline()) return true;
    if (MakePayeeValid(GetHFormWin(), transaction->GetName(), true)) {
        RefreshOnlinePayeeInfo();
        return true;
    }
    if (transaction->GetOnlineState() == OLSTATE_SEND) transaction->SetOnlineState(OLSTATE_NOTONLINE);
    return false;
}

void Helper::RefreshOnlinePayeeInfo() {
    if (!IsOnline()) return;
    const CName& payee = GetTransaction()->GetName();
    OnlinePayeeInfo info;
    auto read = [&] { return ReadOFXPayeeInfo(payee, GetTransaction()->GetAccount(), &info); };
    // The stored details are tried first, and the payee is put right only if that fails, followed
    // by one more try. If that fails too, both texts are emptied so that those of the previous
    // payee do not stay.
    const bool isRead = payee.IsValid() && (read() || (MakePayeeValid(GetHFormWin(), payee, true) && read()));
    m_form->SetObjectTitle(kAccountNumber, isRead ? AsLabelText(info.accountNumber).c_str() : "");
    m_form->SetObjectTitle(kSendAs, isRead ? AsLabelText(ComposeAddress(info)).c_str() : "");
}

// Only a waiting payment has the mark in place of its number; a sent one shows its number like any
// check.
bool Helper::SetDocField() {
    const bool waits = GetTransaction()->GetOnlineState() == OLSTATE_SEND;
    m_form->ShowObjects({kSendMark}, waits);
    if (waits) m_form->HideObjects({kNumber, kToPrint});
    return waits;
}

bool Helper::SetPrintAsField() {
    if (IsOnline()) m_form->HideObjects({kPrintAsLabel, kPrintAs});
    return IsOnline();
}

// Account, number, amount and payee are locked once a payment is sent, so the usual first object
// could not be edited.
int16_t Helper::GetFirstObj(int16_t usual) {
    return GetTransaction()->GetOnlineState() == OLSTATE_SENT ? int16_t(kOnlineMemo) : usual;
}

// --- What the window may do ---

bool Helper::LockTransaction() {
    const bool isPending = GetTransaction()->GetOnlineState() == OLSTATE_SEND &&
                           OnlinePayment(SourceOf(GetTransaction())).IsTransPending();
    if (isPending) KXWarnMsgO(0, KX_HERE, kPendingAtBank);
    return !isPending;
}

void Helper::UnlockTransaction() {
    OLBLockMgr::UnlockContext(KxEnumerations::kOnlinePurchases);
}

bool Helper::CloseTransaction(int16_t, bool force) {
    constexpr int16_t kOnlinePayments = 68;
    const CTransaction* transaction = GetTransaction();
    // Closing without a change needs neither check, unless it is forced.
    if (!transaction->HasChanged() && !force) return true;
    // Force does not get past this: a sent payment whose own data was changed is refused either
    // way.
    if (transaction->GetOnlineState() == OLSTATE_SENT && transaction->IsSentPaymentChanged()) {
        KXWarnMsgO(0, KX_HERE, kSentAlready);
        return false;
    }
    return !IsOnline() || FeaturePermissionAvailable(kOnlinePayments, 0, true);
}

// What waits to be sent is changed while nobody sends it.
bool Helper::Recalculate() {
    const OnlineStateType state = GetTransaction()->GetOnlineState();
    if (state == OLSTATE_SENT) {
        KXWarnMsgO(0, KX_HERE, kSentAlready);
        return false;
    }
    if (!LockTransaction()) return false;
    // Only a waiting payment needs the lock. An ordinary check passes without it, a lock that is
    // already held is not taken twice, and a lock that cannot be had refuses the change.
    return state != OLSTATE_SEND || OLBLockMgr::IsLocked() ||
           OLBLockMgr::LockForContext(KxEnumerations::kOnlinePurchases, true);
}

FormSaveReturnType Helper::OnSave(int16_t) {
    const CTransaction* transaction = GetTransaction();
    if (!IsOnline() || !EBCache::IsBankOFX(transaction->GetAccount().GetOnlineBankName())) return 0;
    const int32_t longest = KXBGetExtendedPaymentMemoLength(SourceOf(transaction));
    // The user is only warned and the save goes on, as 0 is returned either way. With a limit of
    // 80, a memo of 80 characters passes in silence and one of 81 brings the message.
    if (transaction->GetMemo().GetLength() > longest)
        KXWarnMsgO(0, KX_HERE, kMemoTooLong, false, std::to_string(longest).c_str());
    return 0;
}

// --- What the transaction tells ---

void Helper::OnDocNumChanged() {
    CTransaction* transaction = GetTransaction();
    // The word is compared as a whole with the program's own text for it, so it follows the
    // language of the texts.
    const bool saysSend =
        std::strcmp(transaction->GetDocNum(), HostText(kTextsNumberWords, kNumberToSend)) == 0;
    if (saysSend && IsAccntPOL(transaction->GetAccount())) {
        // The word counts only if the account can pay online. A real number such as 1042 typed
        // over a waiting payment makes it an ordinary check again. An empty number changes
        // nothing, because OnOnlineStateChanged resets the number itself while the payment waits.
        transaction->SetOnlineState(OLSTATE_SEND);
    } else if (transaction->GetOnlineState() == OLSTATE_SEND && *transaction->GetDocNum()) {
        transaction->SetOnlineState(OLSTATE_NOTONLINE);
    }
}

// The bank numbers what it sends: no check of the company is used up for it.
void Helper::OnOnlineStateChanged() {
    CTransaction* transaction = GetTransaction();
    if (transaction->GetOnlineState() == OLSTATE_SEND) {
        transaction->ResetDocNum();
    } else if (!IsOnline() && !*transaction->GetDocNum() && transaction->TakesAutoNumber()) {
        // A check that is no longer online gets a number only if it has none, so one that the user
        // typed is kept.
        transaction->NumberAgain();
    }
    // SetOnlineFields comes second because it hides the promotion and locks the box that
    // EnableOnline may just have shown.
    EnableOnline();
    SetOnlineFields();
}

void Helper::OnAccountChanged() {
    // This is settled first, so that the memo is checked only for a payment that is still online
    // with the new account.
    if (!IsAccntPOL(GetTransaction()->GetAccount())) GetTransaction()->SetOnlineState(OLSTATE_NOTONLINE);
    EnableOnline();
    if (IsOnline()) CheckOnlineExtendedPayment();
    SetOnlineFields();
}

// The user is told that the memo will not go along, but the flag on the transaction stays as it
// is.
void Helper::CheckOnlineExtendedPayment() {
    if (GetTransaction()->GetTransmitMemo() && !KXBHasExtendedPayment(GetTransaction()->GetAccount()))
        KXWarnMsgO(0, KX_HERE, kMemoNotCarried);
}

void Helper::OnNameChanged() {
    // The new payee's own setting replaces whatever was chosen for the payee before.
    GetTransaction()->SetTransmitMemo(GetTransaction()->GetName().GetTransmitMemo());
    EnableOnline();
    SetOnlineFields();
}

// --- Checks that are never sent online ---

void CPurchaseTransactionEditFormOLB_NotEnabled::EnableOnline() {
    m_form->HideObjects({kPayOnline});
    AllowSendWord(m_form->OwnObject(kNumber), false);
}

// The full helper shows number and name as part of a longer job. Here they are all that is left to
// do, and the empty version of the parent would leave them out.
void CPurchaseTransactionEditFormOLB_NotEnabled::SetOnlineFields() {
    m_form->SetDocField();
    m_form->DisplayPayToTheOrderOfName();
}
