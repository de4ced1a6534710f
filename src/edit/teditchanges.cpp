/*
 * Compares the transaction in an edit record with the old copy kept beside it, and sorts the
 * difference into none, print flag only, or content. TEditHasChanged squeezes blank lines out of
 * both copies, lets Compare choose how closely to look by record type and view, and stores the
 * outcome as marks. The squeezing ends when the function returns, so it must enclose the whole
 * comparison.
 */
#include "src/edit/teditchanges.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "src/edit/linepredicates.h"
#include "src/edit/viewtable.h"

namespace {

// Takes the blank lines out of the middle of a transaction for as long as it lives.
class Squeezed {
  public:
    // Called in the body, not in the initialiser list, because the two counts below must already
    // be zero when CompressTargs receives them.
    explicit Squeezed(TransTag* trans) : m_trans(trans) { m_trans->CompressTargs(&m_expenses, &m_items); }
    Squeezed(const Squeezed&) = delete;
    Squeezed& operator=(const Squeezed&) = delete;
    ~Squeezed() {
        // Adds back what was taken out. If 3 of 10 item lines were squeezed away, the count goes
        // from 7 to 10 again.
        m_trans->SetNumExpenseTargs(uint16_t(m_trans->GetNumExpenseTargs() + m_expenses));
        m_trans->SetNumItemTargs(uint16_t(m_trans->GetNumItemTargs() + m_items));
    }

  private:
    TransTag* m_trans;
    uint16_t m_expenses = 0, m_items = 0;
};

// Index of the last line that counts: without sales tax and the blank lines at the end.
int32_t LastLine(const TransTag& trans) {
    int32_t last = GetNumNonTaxTargets(&trans);
    while (last > 0 && trans.GetTarget(last)->IsBlank()) --last;
    return last;
}

// The forms preset much of a new transaction. What counts there is what its first line says.
bool NewTransactionDiffers(const TEditTag& edit) {
    // The old copy holds the preset values here, so equality means that the user has entered
    // nothing that matters.
    const TargType &now = *edit.t->GetTarget(0), &before = *edit.oldT->GetTarget(0);
    if (edit.view == TVIEW_STMTCHG)
        return !(now.GetItem() == before.GetItem()) ||
               BalPickyCompare(now.GetAmount(), before.GetAmount()) != 0;
    return !(now.GetName() == before.GetName()) ||
           BalPickyCompare(now.GetAmount(), before.GetAmount()) != 0 ||
           GlueCompare(now.GetStrMemo().c_str(), before.GetStrMemo().c_str()) != 0;
}

// Only general journals can qualify, and their registered view may still decline.
bool ComparesAllLines(TViewType view) {
    if (view != TVIEW_GENJRNL) return false;
    TransView* registered = GetPTransView(int16_t(view));
    return !registered || registered->ComparesAllLines();
}

enum class Difference { kNone, kOnlyPrintFlag, kContent };

Difference CompareLines(const TEditTag& edit, int32_t last) {
    Difference difference = Difference::kNone;
    // A print flag on the first line does not end the search, since a later line may still differ
    // in content. On later lines a different print flag counts as content.
    for (int32_t n = 0; n <= last; ++n) {
        const TargType &now = *edit.t->GetTarget(n), &before = *edit.oldT->GetTarget(n);
        if (now == before) continue;
        // The old line with the new print flag: if it equals the present line, the flag was the
        // only difference.
        TargType asPrinted = before;
        asPrinted.SetToBePrinted(now.GetToBePrinted());
        if (n > 0 || !(now == asPrinted)) return Difference::kContent;
        difference = Difference::kOnlyPrintFlag;
    }
    return difference;
}

Difference Compare(const TEditTag& edit) {
    bool isSameHeader = edit.view == edit.savedView && *edit.t->GetMaster() == *edit.oldT->GetMaster();
    // A changed header counts only for a stored transaction; a new one is judged by its lines.
    if (edit.type == kEditStored && !isSameHeader) return Difference::kContent;
    int32_t last = LastLine(*edit.t);
    // Equal line counts are needed before CompareLines, which reads both copies with the same
    // index. They also catch a line added to a new transaction, whose other lines are mostly not
    // compared.
    if (last != LastLine(*edit.oldT)) return Difference::kContent;
    if (edit.type == kEditNew && !ComparesAllLines(edit.view))
        return NewTransactionDiffers(edit) ? Difference::kContent : Difference::kNone;
    return CompareLines(edit, last);
}

}  // namespace

bool TEditHasChanged(TEditTag* edit) {
    if (edit->type == kEditDeletedElsewhere) return false;
    // While locks are asserted, a record without the write lock cannot hold edits of the user. The
    // marks stay as they were.
    if (TransactionManager::AssertOnLocks() && !edit->t->IsWriteLocked()) return false;
    Squeezed now(edit->t), before(edit->oldT);
    Difference difference = Compare(*edit);
    // Both marks are cleared first, so that none survives from an earlier call.
    edit->bits.word1 &= ~TEditBits::kChanged;
    edit->bits.word2 &= ~TEditBits::kOnlyPrintFlag;
    if (difference == Difference::kContent) edit->bits.word1 |= TEditBits::kChanged;
    if (difference == Difference::kOnlyPrintFlag) edit->bits.word2 |= TEditBits::kOnlyPrintFlag;
    return difference != Difference::kNone;
}
