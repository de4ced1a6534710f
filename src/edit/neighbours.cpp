/*
 * Finds the transaction before or after the one being edited, for windows that step through
 * records. Each entry point picks the starting line and the views, and where needed an account,
 * builds a PrevNext adapter from them and hands it to Find. Find walks until it meets a record
 * that the user may see or the walk runs out. The functions that return plain numbers wrap those
 * that fill in a TxnRecordIDType and only settle what stands for "none".
 */
#include "src/edit/neighbours.h"

#include <memory>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/dataqueries/prevnext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordaccess/dlpengine.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/confirmprompts/txnconfirm.h"

// --- What the user may see ---

namespace {

bool IsPayroll(TViewType view) {
    return view == TVIEW_PAYCHECK || view == TVIEW_LIABCHECK || view == TVIEW_BEGINBALCHECK;
}

// Needs both PasswordShowPayrollTrans for the view and the right to open the account that the
// entry stands in.
bool MaySeePayroll(const PrevNextEntry& entry) {
    const CAccnt account(entry.accntRecNum);
    return PasswordShowPayrollTrans(entry.view) &&
           AccountPermissionAvailable(int16_t(account.GetType()), account, kActionOpen, false);
}

// Lets a unique_ptr end a transaction through Destroy() instead of delete.
struct Release {
    void operator()(CTransaction* transaction) const { transaction->Destroy(); }
};

// By the rules for the list of its name. One that cannot be read is nobody's to see.
bool MaySeeRecord(const PrevNextEntry& entry, const char* function) {
    constexpr int32_t kRecords = 2, kSee = 1;
    // With no such rules in force the answer is yes at once, and no transaction has to be made.
    if (!DLPEngine::IsDLPApplicable()) return true;
    auto confirm = std::make_unique<TXNConfirm>();
    CTransaction* made = nullptr;
    CTransaction::Create(entry.masterRecNum, confirm.get(), &made, kFeatureLookOnly, entry.view);
    if (!made) {
        KX_LOG(4, 5)
        ("DLPError module=Tabrix error=CTransaction::Create() failed inside %s view=%d", function,
         entry.view);
        return false;
    }
    // From here on this function no longer deletes the TXNConfirm; only when Create fails does the
    // unique_ptr still do so.
    confirm.release();
    const std::unique_ptr<CTransaction, Release> transaction(made);
    const CName& name = transaction->GetName();
    // A list without rules, or a transaction without a name (record number 0 or less), gives no
    // ground for a refusal.
    return !DLPEngine::IsDLPApplicable(name.GetEdListType()) || name.GetRecNum() <= 0 ||
           DLPEngine::IsAccessAllowed(kRecords, name.GetRecNum(), kSee);
}

// --- The walk ---

enum class Direction { kNext, kPrevious };

// Writes *out only when it returns true; TEditPrev and TEditPrevByDate depend on that.
bool Find(const TEditTag& edit, PrevNextAdapter& walk, Direction direction, TxnRecordIDType* out) {
    const bool goesOn = direction == Direction::kNext;
    const char* function = goesOn ? "TEditNextTxnRecordIDNewSchema" : "TEditPrevTxnRecordIDNewSchema";
    PrevNextEntry entry;
    while (goesOn ? walk.GetNext(&entry) : walk.GetPrev(&entry)) {
        // TEditFirstTxnRecordID starts without a place, so its walk can meet the edited record
        // itself. It is passed over, and the one after it counts.
        if (entry.masterRecNum == edit.t->GetMaster()->GetRecNum()) continue;
        if (IsPayroll(entry.view) && !MaySeePayroll(entry)) {
            walk.ExcludePayroll();  // the others too, without asking again
            continue;
        }
        // The costly test comes last: with access rules in force it makes a whole transaction for
        // each entry.
        if (!MaySeeRecord(entry, function)) continue;
        *out = TxnRecordIDType(entry.masterRecNum, entry.view);
        return true;
    }
    return false;
}

TViewBitset Wanted(const TEditTag& edit, const TViewBitset& views) {
    return views.IsEmpty() ? TViewBitset(edit.view) : views;
}

// Where the record stands in the company: its source line as it was loaded. Null: nowhere yet.
const TargType* Place(const TEditTag& edit) {
    const TargType* line = edit.oldT->GetTarget(0);
    return line->GetRecNum() ? line : nullptr;
}

}  // namespace

// Takes the account from t, not oldT: the one now chosen in the record counts, even before it is
// saved.
bool TEditFirstTxnRecordID(TxnRecordIDType* out, TEditTag* edit) {
    PrevNextByAccountAdapter walk(edit->t->GetTarget(0)->GetAccnt().GetRecNum(), nullptr, edit->view,
                                  PrevNextByAccountAdapter::kAccountAlone);
    return Find(*edit, walk, Direction::kNext, out);
}

bool TEditNextTxnRecordID(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views) {
    const TargType* place = Place(*edit);
    if (!place) return false;
    PrevNextByAccountAdapter walk(place->GetAccnt().GetRecNum(), place, Wanted(*edit, views));
    return Find(*edit, walk, Direction::kNext, out);
}

// Unlike Next, this also works from a transaction that was never saved: the adapter then gets a
// null place and the account now chosen in t.
bool TEditPrevTxnRecordID(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views) {
    const TargType* place = Place(*edit);
    const TargType& source = place ? *place : *edit->t->GetTarget(0);
    PrevNextByAccountAdapter walk(source.GetAccnt().GetRecNum(), place, Wanted(*edit, views),
                                  PrevNextByAccountAdapter::kAccountAlone);
    return Find(*edit, walk, Direction::kPrevious, out);
}

bool TEditNextTxnRecordIDByDate(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views,
                                int32_t byDocument) {
    const TargType* place = Place(*edit);
    if (!place) return false;
    PrevNextByDateAdapter walk(place, byDocument != 0, Wanted(*edit, views));
    return Find(*edit, walk, Direction::kNext, out);
}

// A null place is passed on, so a new transaction has a previous one by date, while Next by date
// returns false for it.
bool TEditPrevTxnRecordIDByDate(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views,
                                int32_t byDocument) {
    PrevNextByDateAdapter walk(Place(*edit), byDocument != 0, Wanted(*edit, views));
    return Find(*edit, walk, Direction::kPrevious, out);
}

// --- As numbers ---

uint32_t TEditFirst(TEditTag* edit) {
    TxnRecordIDType found;
    TEditFirstTxnRecordID(&found, edit);
    return found.recNum;
}
uint32_t TEditNext(TEditTag* edit, const TViewBitset& views) {
    TxnRecordIDType found;
    TEditNextTxnRecordID(&found, edit, views);
    return found.recNum;
}
uint32_t TEditPrev(TEditTag* edit, const TViewBitset& views) {
    // Filled in beforehand with the record itself. If that is number 41 and nothing comes before
    // it, Find leaves `found` alone and the answer is 41.
    TxnRecordIDType found(edit->t->GetMaster()->GetRecNum(), edit->view);
    TEditPrevTxnRecordID(&found, edit, views);
    return found.recNum;
}
uint32_t TEditNextByDate(TEditTag* edit, const TViewBitset& views, int32_t byDocument) {
    TxnRecordIDType found;
    TEditNextTxnRecordIDByDate(&found, edit, views, byDocument);
    return found.recNum;
}
uint32_t TEditPrevByDate(TEditTag* edit, const TViewBitset& views, int32_t byDocument) {
    TxnRecordIDType found(edit->t->GetMaster()->GetRecNum(), edit->view);
    TEditPrevTxnRecordIDByDate(&found, edit, views, byDocument);
    return found.recNum;
}
