// What a user does with a transaction as a whole: voiding, deleting, filling it from an earlier one, going on
// to its neighbour.

#include <algorithm>
#include <set>
#include <string_view>
#include <utility>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/paymentrequests.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/bouncedcheck.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/deposit.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/numberquestions.h"
#include "host/documents/postingmodel/paymentstransferred.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "host/documents/postingmodel/receivedpayment.h"
#include "host/documents/postingmodel/relinking.h"
#include "host/documents/postingmodel/rowsbeside.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/documents/postingmodel/transactionstock.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/documents/postingmodel/transactionwork.h"
#include "host/documents/postingmodel/voidmark.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/messages.h"

// --- May it be done? ---

// It has the money by now, or will: without a trace of it the same would be paid again. What it was asked to
// stop may go.
bool CTransaction::Work::IsWithBank() const {
    const TransTag& stored = *edit->oldT;
    const bool isSent = stored.GetTarget(0)->GetOnlineState() == OLSTATE_SENT ||
                        stored.GetMaster()->GetDirectDepositStatus() == kDepositSent;
    return txn.GetRecNum() && isSent && !IsRequested(txn.GetRecNum(), PaymentRequest::kStop);
}

HRESULT CTransaction::CanPerform(int16_t action, bool tell) {
    HRESULT refused = kOk;
    if (GetEditState() == kEditDeletedElsewhere) refused = kErrDeletedElsewhere;
    if (GetMaster()->GetCondensed()) refused = kErrCondensed;
    if (SUCCEEDED(refused) && action == kActionDelete)
        refused = m_work->IsWithBank() ? kErrSent : MayBeRemoved(false);
    if (SUCCEEDED(refused) && ChangesWhatIsDeposited(GetRecNum(), nullptr)) refused = kErrOnDeposit;
    if (SUCCEEDED(refused) && action == kActionDelete && LetsGoOfBouncedCheck(*m_edit->oldT, nullptr))
        refused = kErrDepositBounced;
    if (SUCCEEDED(refused))
        return !tell || (m_work->MayBeChanged() && m_work->IsActionAllowed(action)) ? kOk : kErrTold;
    char text[kErrorTextSize];
    if (tell && GetErrorText(refused, text)) m_confirm->Tell(text);
    return refused;
}

// --- Voiding ---

bool CTransaction::IsVoid(const TargType& source) {
    return source.GetCleared() == kCleared && IsZero(source.GetForeignAmount()) && HasVoidMark(source);
}

HRESULT CTransaction::IsVoidBlocked() const {
    if (!GetRecNum() || !GetView()->CanVoid()) return kErrNotEditable;
    if (HRESULT refused = MayBeRemoved(true); FAILED(refused)) return refused;
    if (LetsGoOfBouncedCheck(*m_edit->oldT, nullptr)) return kErrDepositBounced;
    if (GetCardData()->IsProcessed()) return kErrProcessed;
    return const_cast<CTransaction*>(this)->CanPerform(kActionChange, false);
}

namespace {

// Stands as the number of what waits to be printed.
bool IsWordForNumber(const char* number) {
    constexpr int16_t kNumberWords = 14559;
    constexpr int32_t kToPrint = 1;
    return HostText(kNumberWords, kToPrint) == number;
}

}  // namespace

HRESULT CTransaction::Void() {
    if (IsVoid()) return kNothingVoided;
    if (HRESULT refused = IsVoidBlocked(); FAILED(refused)) return refused;
    if (HRESULT refused = CheckEditable(nullptr); FAILED(refused)) return refused;
    for (int32_t n = 0; TargType* line = m_edit->t->GetTarget(n); ++n) {
        line->SetNetAmount(BalType_ZERO_DOLLAR);
        if (line->GetTaxableAmount().HasFigure()) line->SetTaxableAmount(BalType_ZERO_DOLLAR);
        if (line->GetQuantity().HasFigure()) line->SetQuantity(QntyCreate(kBalPositive, 0, 0, 0));
        line->SetQntySnLotDelta(refBalEmptyQty());
        line->SetOpenBalance(BalType_ZERO_DOLLAR);
        line->SetTargToLink(0, nullptr, TVIEW_ANY);
        line->SetBilledCost(0);
        line->SetCleared(kCleared);  // there is nothing to reconcile
    }
    if (IsWordForNumber(GetDocNum())) ResetDocNum();
    Source().SetToBePrinted(false);
    GetMaster()->SetToBeSent(0);
    GetMaster()->SetToBeMailed(false);
    Source().SetStrMemo(WithVoidMark(Source().GetStrMemo()));
    m_isModified = true;
    if (RowsBeside* rows = RowsBeside::Of(this)) rows->Voided();
    return kOk;
}

// --- Deleting ---

namespace {

constexpr int32_t kLinkedOnes = 8, kFurtherOnes = 9, kReconciledOne = 32, kWithoutIt = 37;

// To that line of it; 0: to any.
std::set<uint32_t> LinkedTransactions(uint32_t recNum, uint32_t line = 0, uint32_t types = kAllLinkTypes) {
    std::set<uint32_t> linked;
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(recNum, &links, 0, types, 0);
    for (int32_t n = 0; links && n < links->count; ++n) {
        const LTransEntry& link = links->entries[n];
        const bool isWanted = types != kAllLinkTypes || !DoesLink(link.linkType, kAreHidden);
        if (isWanted && (!line || link.firstLine == line)) linked.insert(link.transRecNum);
    }
    Util::GetMemoryManager()->Free(links);
    return linked;
}

// That entry of the texts, with the first of them.
Util::TString DescribeLinks(int32_t entry, const std::set<uint32_t>& linked) {
    constexpr int32_t kShown = 5;
    Util::TString names;
    int32_t count = 0;
    for (uint32_t other : linked) {
        if (++count > kShown) continue;
        const DateType32 date = TargType(other, kFeatureLookOnly).GetMasterDate();
        names += Util::TString("\n") + TitleOfTransaction(other) + ", " + DateToString(date);
    }
    if (count > kShown) {
        names += Util::TString("\n") +
                 FilledText(kTextsTransactionQuestions, kFurtherOnes, std::to_string(count - kShown).c_str());
    }
    return FilledText(kTextsTransactionQuestions, entry, names);
}

}  // namespace

namespace {

uint32_t Refunds() {
    return SetLinkTypeCritBits(1, kLinkCreditRefund, kLinkPaymentRefund, kLinkCardRefundPayment,
                               kLinkCardRefundCredit, 0);
}

std::set<uint32_t> EntriesOfBounces(const std::set<uint32_t>& payments) {
    std::set<uint32_t> entries;
    for (uint32_t payment : payments)
        entries.merge(LinkedTransactions(payment, 0, SetLinkTypeCritBits(1, kLinkBounce, 0)));
    return entries;
}

}  // namespace

Util::TString DescribeHindrance(const CTransaction& transaction, HRESULT code) {
    constexpr int32_t kSeeThese = 62;
    const uint32_t deposit = SetLinkTypeCritBits(1, kLinkDeposit, 0),
                   bounce = SetLinkTypeCritBits(1, kLinkBounce, 0),
                   orders = SetLinkTypeCritBits(1, kLinkOrderReceipt, kLinkOrderBill, kLinkReceiptBill,
                                                kLinkOrderInvoice, 0);
    const struct {
        HRESULT code;
        uint32_t types;
    } kHindrances[] = {{kErrLinked, kAllLinkTypes},     {kErrPending, kAllLinkTypes},
                       {kErrKindIsPaid, kAllLinkTypes}, {kErrPrepaymentUsed, kAllLinkTypes},
                       {kErrOnDeposit, deposit},        {kErrDeposited, deposit},
                       {kErrBounced, bounce},           {kErrDepositBounced, deposit},
                       {kErrMatched, orders},           {kErrOrderReceived, orders},
                       {kErrLineReceived, orders},      {kErrLineInvoiced, orders},
                       {kErrOrderInvoiced, orders},     {kErrOverApplied, Refunds()}};
    const auto* found = std::ranges::find(kHindrances, code, [](const auto& each) { return each.code; });
    if (found == std::end(kHindrances)) return "";
    std::set<uint32_t> linked = LinkedTransactions(transaction.GetRecNum(), 0, found->types);
    if (code == kErrDepositBounced) linked = EntriesOfBounces(linked);
    return linked.empty() ? "" : DescribeLinks(kSeeThese, linked);
}

// That of a credit memo which was processed online goes with it.
Util::TString DescribeRefunds(const CTransaction& transaction) {
    constexpr int32_t kGivenBack = 61;
    const std::set<uint32_t> linked = LinkedTransactions(transaction.GetRecNum(), 0, Refunds());
    return linked.empty() ? "" : DescribeLinks(kGivenBack, linked);
}

HRESULT CTransaction::Delete(LockReturnInfoType* info, bool, bool) {
    if (!GetRecNum()) return kOk;
    ForgetRefusal();
    if (HRESULT refused = CanPerform(kActionDelete, false); FAILED(refused)) return refused;
    TransTag nothing;
    nothing.GetMaster()->SetRecNum(GetRecNum());
    nothing.GetMaster()->SetDate(m_edit->oldT->GetMaster()->GetDate());
    if (HRESULT refused = m_stock->Check(nothing); FAILED(refused)) return refused;
    Util::TString question =
        FilledText(kTextsTransactionQuestions, kAskDelete + 1, DescribeTransaction(*m_edit->oldT));
    if (IsReconciled(GetRecNum()))
        question += Util::TString("\n\n") + FilledText(kTextsTransactionQuestions, kReconciledOne, "It");
    if (const std::set<uint32_t> linked = LinkedTransactions(GetRecNum()); !linked.empty())
        question += Util::TString("\n\n") + DescribeLinks(kLinkedOnes, linked);
    if (const Util::TString shortages = m_stock->ListShortages(nothing); !shortages.IsEmpty())
        question += Util::TString("\n\n") + HostText(kTextsTransactionQuestions, kWithoutIt) + shortages;
    if (const Util::TString faults = ListNumberFaults(*this, nullptr); !faults.IsEmpty())
        question += Util::TString("\n\n") + faults;
    if (m_confirm->Ask(kAskDelete, question) != kConfirmYes) return kErrTold;
    const ClosedPeriodVisit visit;
    if (HRESULT refused = CheckEditable(info); FAILED(refused)) return refused;
    if (!m_work->IsActionAllowed(kActionDelete) || !MayOthersFollow(m_edit->oldT, nullptr)) return kErrTold;
    return m_edit->t->Delete(m_edit) ? kOk : kErrNotStored;
}

// --- Changing what was paid ---

namespace {

// Their windows show what they pay, and the user changes it there.
bool IsPayment(TViewType view) {
    return view == TVIEW_APPPAY || view == TVIEW_BILLCHECK || view == TVIEW_BILLCCARD ||
           view == TVIEW_AR_CCREFUND;
}

bool StillCoversItsLinks(const TargType& stored, const TransTag& changed) {
    const BalType settled = stored.GetForeignAmount() - OpenTargetBalance(&stored, 1);
    if (IsZero(settled)) return true;
    for (int32_t index = 0; const TargType* line = changed.GetTarget(index); ++index) {
        if (line->GetRecNum() != stored.GetRecNum()) continue;
        const BalType& amount = line->GetForeignAmount();
        return line->GetAccnt() == stored.GetAccnt() && line->GetName() == stored.GetName() &&
               amount.IsNegative() == settled.IsNegative() && BalAbsCompare(amount, settled) >= 0;
    }
    return false;
}

bool HasNewOwner(const TEditTag& edit) {
    return !(edit.t->GetTarget(0)->GetName() == edit.oldT->GetTarget(0)->GetName());
}

std::set<uint32_t> LinksThatGiveWay(const TEditTag& edit, uint32_t recNum) {
    std::set<uint32_t> linked;
    if (IsPayment(edit.oldT->GetMaster()->GetView()))
        return HasNewOwner(edit) ? LinkedTransactions(recNum, 0, Refunds()) : linked;
    for (int32_t index = 0; const TargType* stored = edit.oldT->GetTarget(index); ++index) {
        const bool isDebt =
            stored->GetAccnt().IsValid() &&
            DoAccntTypesMatch(stored->GetAccnt().GetType(), KxEnumerations::kAccntsReceivableAndPayable);
        if (isDebt && !StillCoversItsLinks(*stored, *edit.t))
            linked.merge(LinkedTransactions(recNum, stored->GetRecNum(), LinksThat(kSettle)));
    }
    return linked;
}

bool IsAsUsed(const TargType& stored, const TransTag& changed) {
    for (int32_t index = 0; const TargType* line = changed.GetTarget(index); ++index) {
        if (line->GetRecNum() == stored.GetRecNum())
            return line->GetForeignAmount() == stored.GetForeignAmount() &&
                   line->GetQuantity() == stored.GetQuantity() && line->GetName() == stored.GetName() &&
                   changed.GetMaster()->Posts() == stored.GetIsPosted();
    }
    return false;
}

std::set<uint32_t> UsersOfChangedLines(const TEditTag& edit) {
    std::set<uint32_t> users;
    const bool isForAnother = edit.oldT->GetMaster()->GetView() == TVIEW_SALESORDER && HasNewOwner(edit);
    for (int32_t index = 0; const TargType* stored = edit.oldT->GetTarget(index); ++index) {
        if (!isForAnother && IsAsUsed(*stored, *edit.t)) continue;
        users.merge(UsersToName(*stored));
    }
    return users;
}

// Its lines stay, but have another item or customer now.
std::set<uint32_t> OrdersThatAreLeft(const TEditTag& edit) {
    std::set<uint32_t> orders;
    for (int32_t index = 1; const TargType* stored = edit.oldT->GetTarget(index); ++index) {
        const TargType* now =
            IsOfOrder(stored->GetLinkType()) ? FindLine(edit.t, stored->GetRecNum()) : nullptr;
        const bool isLeft = now && (now->GetLinkedLine() != stored->GetLinkedLine() ||
                                    IsOfOthersOrder(*now, edit.t->GetTarget(0)->GetName()));
        if (isLeft) orders.insert(TargNumToMasterNum(stored->GetLinkedLine(), TVIEW_ANY));
    }
    orders.erase(0);  // it was deleted
    return orders;
}

// A void lets go of all that a deletion would. Some kinds have a question of their own.
std::set<uint32_t> LinksOfNewVoid(const CTransaction& transaction) {
    const bool isNew =
        transaction.IsVoid() && !CTransaction::IsVoid(*transaction.GetTEditHandle()->oldT->GetTarget(0));
    constexpr uint32_t kOthers = ~(LinksThat(kAreNamed) | LinksThat(kAreHidden));
    return isNew ? LinkedTransactions(transaction.GetRecNum(), 0, kOthers) : std::set<uint32_t>();
}

}  // namespace

YNC_Tag ConfirmRelink(CTransaction* transaction, bool asking, bool* handled) {
    constexpr int32_t kTitle = 13, kLinksGiveWay = 14, kUsersStay = 38, kRecordChanges = 34,
                      kOrdersAreLeft = 41;
    if (!asking) return kAnswerYes;
    const TEditTag& edit = *transaction->GetTEditHandle();
    const std::set<uint32_t> linked = LinksThatGiveWay(edit, transaction->GetRecNum()),
                             users = UsersOfChangedLines(edit), orders = OrdersThatAreLeft(edit);
    std::set<uint32_t> others = LinksOfNewVoid(*transaction);
    for (const auto* named : {&linked, &users, &orders}) {
        for (const uint32_t each : *named) others.erase(each);
    }
    if (linked.empty() && users.empty() && orders.empty() && others.empty()) return kAnswerYes;
    Util::TString question;
    if (!linked.empty()) question += DescribeLinks(kLinksGiveWay, linked) + "\n\n";
    if (!users.empty()) question += DescribeLinks(kUsersStay, users) + "\n\n";
    if (!orders.empty()) question += DescribeLinks(kOrdersAreLeft, orders) + "\n\n";
    if (!others.empty()) question += DescribeLinks(kLinkedOnes, others) + "\n\n";
    if (IsReconciled(transaction->GetRecNum()))
        question += FilledText(kTextsTransactionQuestions, kReconciledOne,
                               BeginSentence(DescribeTransaction(*edit.oldT))) +
                    " ";
    question += HostText(kTextsTransactionQuestions, kRecordChanges);
    *handled = true;
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoCancelMsgO(GetKXWinInstance(), kTextsTransactionQuestions, kTitle, question);
}

// --- The content of an earlier one ---

namespace {

// The last one of the name that was not voided.
bool ReadLastOfName(int32_t name, TViewType view, TransTag& trans) {
    TransTag* read = &trans;
    Sql row(
        "SELECT master FROM line WHERE place = 0 AND name = ? AND view = ? ORDER BY date DESC, master DESC");
    for (row.With(name, view); row.Next();) {
        const bool isRead = TransTag::ReadTrans(uint32_t(row.Int(0)), &read);
        if (isRead && !CTransaction::IsVoid(*trans.GetTarget(0))) return true;
    }
    return false;
}

}  // namespace

HRESULT CTransaction::AutoFill(int16_t, void*) {
    TransTag earlier;
    const bool mayBeFilled = !GetRecNum() && GetName().IsValid();
    if (!mayBeFilled || !ReadLastOfName(GetName().GetRecNum(), GetTViewType(), earlier)) return kOk;
    // What belongs to this one stays.
    const DateType32 date = GetDate();
    const Util::TString number = GetDocNum();
    const CAccnt account = GetAccount();
    DetachAllClasses(m_edit, true);
    m_edit->t->MakeCopyOf(&earlier);
    m_edit->t->MoveToDate(date);
    GetMaster()->SetSourceDoc(number);
    Source().SetDocument(number);
    Source().SetAccnt(account);
    m_work->TakeUpToday();
    m_isModified = true;
    return kFilledFromEarlier;
}

// --- Neighbours ---

bool CTransaction::GetNextTxnRecID(TxnRecordIDType* out) const {
    return GetFormsLibrary().FindNextTransaction(out, m_edit);
}
bool CTransaction::GetPrevTxnRecID(TxnRecordIDType* out) const {
    return GetFormsLibrary().FindPreviousTransaction(out, m_edit);
}

// --- Copying a line ---

// The sales tax is computed, and the end of a group belongs to its first line.
HRESULT CTransaction::CheckLineCopy(CItemTarget* to, const CSite&, const CItem& item, const BalType&) {
    if (FAILED(CheckEditable(nullptr)) || to->GetIsTransTax()) return kErrTold;
    const bool endsGroup = item.GetType() == KxEnumerations::kItemGroupEnd ||
                           to->GetItem().GetType() == KxEnumerations::kItemGroupEnd;
    return endsGroup ? kErrItemNotAllowed : kOk;
}

// --- For whoever looks for a fault ---

void CTransaction::DumpTransaction() const {
    KX_LOG(4, 5)("transaction %u view=%d number=%s", GetRecNum(), GetTViewType(), GetDocNum());
    for (int32_t n = 0; const TargType* line = m_edit->t->GetTarget(n); ++n) {
        const Util::TString amount = Money2Str(line->GetForeignAmount());
        KX_LOG(4, 5)("line %d account=%d amount=%s", n, line->GetAccnt().GetRecNum(), amount.c_str());
    }
}
