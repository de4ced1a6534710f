#include "src/edit/teditutl.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/books/recordaccess/dlpengine.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/services/carddesk/cardpayments.h"
#include "src/edit/initvalues.h"
#include "src/edit/postedithandler.h"
#include "src/edit/tedit.h"
#include "src/edit/viewpredicates.h"
#include "src/edit/viewtable.h"
#include "src/framework/resultreporting.h"

// --- Locks ---

void TEditReleaseInternalLocks(TEditTag* edit) {
    if (!edit) return;
    // The transaction object may be missing, but both buffers are used untested and must exist.
    if (edit->transaction) edit->transaction->ReleaseLocks();
    edit->t->ReleaseInternalLocks();
    edit->oldT->ReleaseInternalLocks();
    PostEditHandler::ReleaseInternalLockAll(edit);
}

void TEditReleaseAllLocks(TEditTag* edit) {
    if (!edit) return;
    // The locks of a save go first, then those of the buffers, then the write locks of the
    // handlers; the epilogue of the handlers runs last, when the record no longer counts as
    // locked.
    TEditReleaseInternalLocks(edit);
    for (TransTag* trans : {edit->t, edit->oldT}) {
        trans->ReleaseAllLocks();
        trans->ReleaseTargToLinkLocks();
    }
    // The mask clears these two bits and leaves the rest of the word as it was.
    edit->bits.word3 &= ~(TEditBits::kLockedForEditing | TEditBits::kNoNewPostEditHandlers);
    PostEditHandler::ReleaseWriteLockAll(edit);
    PostEditHandler::Epilogue(edit);
}

bool TEditIsLocked(const TEditTag* edit) {
    return (edit->bits.word3 & TEditBits::kLockedForEditing) != 0;
}

namespace {

// The kind of confirm object decides how much the user sees. Any value besides the first two, such
// as kAsksNobody, gets the plain base class.
std::unique_ptr<TXNConfirm> ConfirmFor(int32_t asking) {
    if (asking == kAsksUser) return std::make_unique<TXNConfirmUI>();
    if (asking == kTellsRefusals) return std::make_unique<TXNConfirmTransInternalUI>();
    return std::make_unique<TXNConfirm>();
}

}  // namespace

bool TEditGetInternalLocks(TEditTag* edit, int32_t asking) {
    CTransaction* transaction = TEditGetTransaction(edit, ConfirmFor(asking));
    if (!transaction) return false;  // nobody has locked anything
    LockReturnInfoType info;
    HRESULT result = transaction->Lock(&info);
    if (SUCCEEDED(result)) return true;
    // The info that Lock filled in goes along, so the refusal can be handled with its details.
    TxnHandleLockReturn(result, transaction, nullptr, 0, &info, true);
    return false;
}

// --- Rights ---

namespace {

bool IsOrder(TViewType view) {
    return view == TVIEW_PURCHORD || view == TVIEW_ESTIMATE || view == TVIEW_SALESORDER;
}

bool IsOpenToUser(const TEditTag* edit, UserAction action) {
    const CName& name = edit->t->GetTarget(0)->GetName();
    // Names of lists without access rules are open, and so is a line without a stored name, whose
    // record number is 0 or less.
    if (!DLPEngine::IsDLPApplicable(name.GetEdListType()) || name.GetRecNum() <= 0) return true;
    return DataPermissionAvailable(name.GetEdListType(), name.GetRecNum(), TViewToFeature(edit->view),
                                   action);
}

}  // namespace

HRESULT TEditTransAvailable(TEditTag* edit, UserAction action) {
    if (!IsOpenToUser(edit, action)) return kErrRecordClosed;
    uint32_t recNum = edit->t->GetMaster()->GetRecNum();
    const DateType32 edited = edit->t->GetMaster()->GetDate();
    // A new one was nowhere before, whatever date it was offered.
    const DateType32 loaded = recNum ? edit->oldT->GetMaster()->GetDate() : NullDate();
    bool isOrder = IsOrder(edit->view);
    // Each action is asked once in full; after that only the dates can close the transaction.
    uint32_t actionBit = 1u << action;
    // The bit is the action's own number, so action 3 uses the value 8, and numbers must stay
    // below 32. A remembered action still has its dates checked, as the user may have moved the
    // date since.
    if (edit->checkedActions & actionBit)
        return PasswordDateTransAvailable(recNum, loaded, edited, true, isOrder);
    HRESULT result = PasswordAvailable(TViewToFeature(edit->view), action, recNum, loaded, edited, true,
                                       nullptr, 0, 1, isOrder);
    // Only a success is remembered; after a refusal the next call asks in full again.
    if (SUCCEEDED(result)) edit->checkedActions |= actionBit;
    return result;
}

// --- Buffers ---

void TEditResetOldT(TEditTag* edit) {
    // The locks go before the copy, while the buffer still holds the contents they were taken for.
    edit->oldT->ReleaseAllLocks();
    edit->oldT->CopyFrom(edit->t);
    edit->savedView = edit->view;
}

void TEditTransCopy(TransTag* to, const TransTag* from) {
    to->CopyFrom(from);
}
void TEditResetTargs(TransTag* trans) {
    trans->ResetTargs();
}
void TEditSetTargetCounts(TEditTag* edit) {
    uint16_t expenses = 0, items = 0;
    // Counting ends at the first line that is missing, is a tax line or is not ordinary; lines
    // behind it are not counted.
    const auto isEntered = [](const TargType* line) {
        return line && !line->GetIsTransTax() && line->GetLineKind() == kLineOrdinary;
    };
    // The first line with an item opens the item group, and every later line belongs to it even
    // without an item. Lines with no item, an item and no item give 1 expense and 2 items.
    for (int32_t n = 1; isEntered(edit->t->GetTarget(n)); ++n)
        ++(edit->t->GetTarget(n)->GetItem().IsValid() || items > 0 ? items : expenses);
    edit->t->SetNumExpenseTargs(expenses);
    edit->t->SetNumItemTargs(items);
    edit->t->SetNumMETargs(0);
}

void TEditFlipSign(TransTag* trans) {
    for (int32_t n = 0; TargType* line = trans->GetTarget(n); ++n) {
        line->SetQuantity(-line->GetQuantity());
        line->SetAllAmounts(-line->GetForeignAmount());
        line->SetOpenBalance(-line->GetOpenBalance());
    }
}

void TEditStripTargs(TransTag* trans) {
    int32_t last = trans->GetNumTargets();
    for (; last > 0 && trans->GetTarget(last)->IsBlank(); --last) {
        if (CTarget* object = trans->GetTarget(last)->GetTarget()) object->LetGo();
    }
    SetTotTargets(&trans, last);
    // The groups hold no more lines than there are.
    int32_t expenses = std::min<int32_t>(trans->GetNumExpenseTargs(), last);
    trans->SetNumExpenseTargs(uint16_t(expenses));
    // Expenses keep their count first and items get what remains: with 5 lines left, 3 expenses
    // and 4 items become 3 and 2.
    trans->SetNumItemTargs(uint16_t(std::min<int32_t>(trans->GetNumItemTargs(), last - expenses)));
}

void TEditFreeInitValues(TEditTag* edit) {
    // The pointer is emptied before the delete, so a second call does no harm.
    delete std::exchange(edit->initValues, nullptr);
}

void TEditInitTargAccntWarning(TEditTag* edit) {
    if (edit->type != kEditStored) return;
    int32_t first = TEditViewIsPurchase(edit->view) ? 1 + edit->t->GetNumExpenseTargs() : 1;
    for (int32_t n = first; TargType* line = edit->t->GetTarget(n); ++n) line->SetWarnedAccntType(1);
}

// --- Questions ---

bool TEditHasPayrollItems(const TEditTag* edit) {
    if (!edit) return false;
    switch (edit->view) {
        case TVIEW_PAYCHECK:
        case TVIEW_LIABCHECK:
        case TVIEW_BEGINBALCHECK:
        case TVIEW_LIABADJUST:
        case TVIEW_CARRYOVER:
        case TVIEW_PRIORPMT:
        case TVIEW_REFUNDCHECK:
            return true;
        default:
            return false;
    }
}

bool TEditTransContainsItems(const TransTag* trans) {
    for (int32_t n = 1; const TargType* line = trans->GetTarget(n); ++n) {
        if (line->GetItem().IsValid()) return true;
    }
    return false;
}

namespace {

// The list and entry that name the type of a line; entry 0: it stays without a text.
struct TypeText {
    HINSTANCE module;
    int16_t list;
    int32_t entry;
};

// The discount test comes first, so a discount never gets the card text. A discount asked for with
// an unknown kind of name gets entry 0 and thus no text.
TypeText FindTypeText(const TargType& line, int32_t which) {
    constexpr int16_t kDiscountTexts = 14559, kShortDiscount = 3, kDiscount = 4;
    constexpr int16_t kCardTexts = 123, kPaidByCard = 76;
    HINSTANCE host = GetKXWinInstance();
    if (line.GetIsDiscount()) {
        int32_t entry = which == kShortTypeName ? kShortDiscount : which == kTypeName ? kDiscount : 0;
        return {host, kDiscountTexts, entry};
    }
    if (which == kTypeName && line.GetView() == TVIEW_APPPAY && line.GetIsCardPayment())
        return {GetMASInstance(), kCardTexts, kPaidByCard};
    // The view number itself is the entry in either list.
    return {host, which == kShortTypeName ? kTextsShortNames : kTextsViewNames, line.GetView()};
}

}  // namespace

void TEditGetTxTypeString(char* text256, const TargType* line, int32_t which) {
    // A registered view supplies its title alone; the lists below serve the other views.
    if (TransView* registered = GetPTransView(int16_t(line->GetView())))
        return registered->GetViewTitle(text256, line, which);
    TypeText text = FindTypeText(*line, which);
    *text256 = 0;
    if (text.entry) GetIndStringC(text256, text.module, text.list, int16_t(text.entry));
}
