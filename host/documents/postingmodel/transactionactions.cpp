// What a user does with a transaction as a whole: voiding, deleting, filling it from an earlier one, going on
// to its neighbour.

#include <string_view>
#include <utility>

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/paymentrequests.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/numberquestions.h"
#include "host/documents/postingmodel/relinking.h"
#include "host/documents/postingmodel/rowsbeside.h"
#include "host/documents/postingmodel/transactionstock.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/documents/postingmodel/transactionwork.h"
#include "host/documents/postingmodel/voidmark.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"

// --- May it be done? ---

// It has the money by now, or will: without a trace of it the same would be paid again. What it was asked to
// stop may go.
bool CTransaction::Work::IsWithBank() const {
    // The stored state decides, not the one being edited, so nothing changed in the form can hide
    // that the payment went out.
    const TransTag& stored = *edit->oldT;
    const bool isSent = stored.GetTarget(0)->GetOnlineState() == OLSTATE_SENT ||
                        stored.GetMaster()->GetDirectDepositStatus() == kDepositSent;
    // A transaction without a record number was never stored. The request to stop is looked up
    // last, and only for a payment that was sent.
    return txn.GetRecNum() && isSent && !IsRequested(txn.GetRecNum(), PaymentRequest::kStop);
}

// Collects one refusal, each test running only while none was found, except that the condensed
// test overwrites the code for a transaction deleted elsewhere. With tell off it only answers: no
// message appears, and neither MayBeChanged nor IsActionAllowed is asked. With tell on, a no from
// those two comes back as kErrTold.
HRESULT CTransaction::CanPerform(int16_t action, bool tell) {
    HRESULT refused = kOk;
    if (GetEditState() == kEditDeletedElsewhere) refused = kErrDeletedElsewhere;
    if (GetMaster()->GetCondensed()) refused = kErrCondensed;
    if (SUCCEEDED(refused) && action == kActionDelete)
        refused = m_work->IsWithBank() ? kErrSent : MayBeRemoved(false);
    if (SUCCEEDED(refused)) refused = HeldBackBy(GetRecNum(), GetTViewType());
    if (SUCCEEDED(refused))
        return !tell || (m_work->MayBeChanged() && m_work->IsActionAllowed(action)) ? kOk : kErrTold;
    char text[kErrorTextSize];
    // A code without a text shows nothing, but it is still returned.
    if (tell && GetErrorText(refused, text)) m_confirm->Tell(text);
    return refused;
}

// --- Voiding ---

bool CTransaction::IsVoid(const TargType& source) {
    // All three signs are needed. A zero amount alone can be an ordinary entry, and a mark in the
    // memo alone could have been typed.
    return source.GetCleared() == kCleared && IsZero(source.GetForeignAmount()) && HasVoidMark(source);
}

// CanPerform isn't const, hence the cast. It is asked quietly and about changing, so its own tests
// for deletion are skipped; removal was already asked about above, with true where deleting passes
// false.
HRESULT CTransaction::IsVoidBlocked() const {
    if (!GetRecNum() || !GetView()->CanVoid()) return kErrNotEditable;
    if (HRESULT refused = MayBeRemoved(true); FAILED(refused)) return refused;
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

// Works on the copy being edited and stores nothing; the caller still has to save. The refusals
// come before the first change, so a refused transaction stays as it was. One that is void already
// gives kNothingVoided.
HRESULT CTransaction::Void() {
    if (IsVoid()) return kNothingVoided;
    if (HRESULT refused = IsVoidBlocked(); FAILED(refused)) return refused;
    if (HRESULT refused = CheckEditable(nullptr); FAILED(refused)) return refused;
    for (int32_t n = 0; TargType* line = m_edit->t->GetTarget(n); ++n) {
        line->SetNetAmount(BalType_ZERO_DOLLAR);
        // Only a taxable amount or quantity that was there becomes zero; a blank one stays blank.
        if (line->GetTaxableAmount().HasFigure()) line->SetTaxableAmount(BalType_ZERO_DOLLAR);
        if (line->GetQuantity().HasFigure()) line->SetQuantity(QntyCreate(kBalPositive, 0, 0, 0));
        line->SetQntySnLotDelta(refBalEmptyQty());
        line->SetOpenBalance(BalType_ZERO_DOLLAR);
        line->SetTargToLink(0, nullptr, TVIEW_ANY);
        line->SetBilledCost(0);
        line->SetCleared(kCleared);  // there is nothing to reconcile
    }
    // The words that stand for a number mean waiting to be printed, which ends on the next line,
    // so they can't remain as the number.
    if (IsWordForNumber(GetDocNum())) ResetDocNum();
    Source().SetToBePrinted(false);
    GetMaster()->SetToBeSent(0);
    GetMaster()->SetToBeMailed(false);
    // IsVoid looks for this mark together with the zero amount and the cleared state set above;
    // without any one of them the transaction would not count as void.
    Source().SetStrMemo(WithVoidMark(Source().GetStrMemo()));
    // The setters above were called on the lines and the master directly, not through Put, so the
    // change is noted here by hand.
    m_isModified = true;
    if (RowsBeside* rows = RowsBeside::Of(this)) rows->Voided();
    return kOk;
}

// --- Deleting ---

HRESULT CTransaction::Delete(LockReturnInfoType* info, bool, bool) {
    constexpr int32_t kReconciledOne = 32, kWithoutIt = 37;
    // What was never stored needs no deleting, and that counts as success.
    if (!GetRecNum()) return kOk;
    ForgetRefusal();
    if (HRESULT refused = CanPerform(kActionDelete, false); FAILED(refused)) return refused;
    // An empty transaction with the same record number stands for what is left after deletion, so
    // that the stock can be compared before and after. Its date is the stored one, because the
    // date in the form may have been changed.
    TransTag nothing;
    nothing.GetMaster()->SetRecNum(GetRecNum());
    nothing.GetMaster()->SetDate(m_edit->oldT->GetMaster()->GetDate());
    // A refusal from the stock ends it here; shortages found further down are only put into the
    // question.
    if (HRESULT refused = m_stock->Check(nothing); FAILED(refused)) return refused;
    Util::TString question =
        FilledText(kTextsTransactionQuestions, kAskDelete + 1, DescribeTransaction(*m_edit->oldT));
    if (IsReconciled(GetRecNum()))
        question += Util::TString("\n\n") + FilledText(kTextsTransactionQuestions, kReconciledOne, "It");
    if (const Util::TString linked = DescribeLinksOf(*this); !linked.IsEmpty())
        question += Util::TString("\n\n") + linked;
    if (const Util::TString shortages = m_stock->ListShortages(nothing); !shortages.IsEmpty())
        question += Util::TString("\n\n") + HostText(kTextsTransactionQuestions, kWithoutIt) + shortages;
    if (const Util::TString faults = ListNumberFaults(*this, nullptr); !faults.IsEmpty())
        question += Util::TString("\n\n") + faults;
    // Everything worth a warning was gathered into this one question. Any answer but yes leaves
    // the transaction alone.
    if (m_confirm->Ask(kAskDelete, question) != kConfirmYes) return kErrTold;
    // Lives until the method returns, so it spans the checks below and the deletion itself.
    const ClosedPeriodVisit visit;
    if (HRESULT refused = CheckEditable(info); FAILED(refused)) return refused;
    // CanPerform was asked quietly above and so left out the permission; it is asked here.
    if (!m_work->IsActionAllowed(kActionDelete) || !MayOthersFollow(m_edit->oldT, nullptr)) return kErrTold;
    return m_edit->t->Delete(m_edit) ? kOk : kErrNotStored;
}

// --- The content of an earlier one ---

namespace {

// The last one of the name that was not voided.
bool ReadLastOfName(int32_t name, TViewType view, TransTag& trans) {
    TransTag* read = &trans;
    Sql row(
        "SELECT master FROM line WHERE place = 0 AND name = ? AND view = ? ORDER BY date DESC, master DESC");
    // The newest date comes first, and on the same date the higher record number: of 40 and 42 on
    // one day, 42 is tried first. Place 0 is the source line.
    for (row.With(name, view); row.Next();) {
        const bool isRead = TransTag::ReadTrans(uint32_t(row.Int(0)), &read);
        if (isRead && !CTransaction::IsVoid(*trans.GetTarget(0))) return true;
    }
    // By now trans may hold a voided transaction that was read and passed over, so its content
    // counts only when the result is true.
    return false;
}

}  // namespace

// Fills only a new transaction that has a name. kOk means that nothing was copied,
// kFilledFromEarlier that the content was replaced.
HRESULT CTransaction::AutoFill(int16_t, void*) {
    TransTag earlier;
    const bool mayBeFilled = !GetRecNum() && GetName().IsValid();
    if (!mayBeFilled || !ReadLastOfName(GetName().GetRecNum(), GetTViewType(), earlier)) return kOk;
    // What belongs to this one stays.
    const DateType32 date = GetDate();
    // Has to be a copy: GetDocNum returns a pointer into the content that MakeCopyOf is about to
    // replace.
    const Util::TString number = GetDocNum();
    const CAccnt account = GetAccount();
    DetachAllClasses(m_edit, true);
    m_edit->t->MakeCopyOf(&earlier);
    m_edit->t->MoveToDate(date);
    // The number goes back into both places that hold it. SetDocNum would do that too, but it
    // would also clear the mark of an automatic number.
    GetMaster()->SetSourceDoc(number);
    Source().SetDocument(number);
    Source().SetAccnt(account);
    TakeUpToday();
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
    // Either side is enough: neither may the end of a group be copied, nor may another item be put
    // over it.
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
