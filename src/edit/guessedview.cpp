/*
 * Tells the kind of a transaction from its source line: the type of the account picks a row of
 * kGuesses and the sign of the amount a column, unless two lines on suitable accounts make a
 * transfer. TEditGetGuessedViewFromTarget weighs this guess against the kind the transaction
 * claims, which stands if both agree, if the amount is zero or if KeepsView accepts it. The other
 * two functions put the question for an edit record, and TEditGuessView alone writes the answer
 * into it.
 */
#include "src/edit/guessedview.h"

#include <algorithm>
#include <array>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/documents/postingmodel/enums.h"
#include "host/services/banklink/banklink.h"
#include "src/edit/viewtable.h"

namespace {

// By the type of the account, from the bank on.
struct GuessRow {
    TViewType positive, zero, negative;
    bool allowsTransfer;
};
constexpr GuessRow kPlain{TVIEW_GENJRNL, TVIEW_GENJRNL, TVIEW_GENJRNL, false};
constexpr GuessRow kPlainOrTransfer{TVIEW_GENJRNL, TVIEW_GENJRNL, TVIEW_GENJRNL, true};
constexpr std::array<GuessRow, KxEnumerations::kAccntNonPosting + 1> kGuesses{{
    {TVIEW_DEPOSIT, TVIEW_CHECK, TVIEW_CHECK, true},          // bank
    {TVIEW_INVOICE, TVIEW_INVOICE, TVIEW_CREDMEMO, false},    // receivable
    {TVIEW_DEPOSIT, TVIEW_GENJRNL, TVIEW_GENJRNL, true},      // other current asset
    kPlainOrTransfer,                                         // fixed asset
    kPlainOrTransfer,                                         // other asset
    {TVIEW_BILLREFUND, TVIEW_BILL, TVIEW_BILL, false},        // payable
    {TVIEW_AP_CCREFUND, TVIEW_CCARD, TVIEW_CCARD, true},      // credit card
    kPlainOrTransfer,                                         // other current liability
    kPlainOrTransfer,                                         // long-term liability
    kPlainOrTransfer,                                         // equity
    kPlain,                                                   // income
    kPlain,                                                   // cost of goods sold
    kPlain,                                                   // expense
    kPlain,                                                   // other income
    kPlain,                                                   // other expense
    {TVIEW_PURCHORD, TVIEW_PURCHORD, TVIEW_PURCHORD, false},  // non-posting
}};

// These stay what they are, whatever their amount.
constexpr std::array kKeptViews{
    TVIEW_CCARD,        TVIEW_DEPOSIT,     TVIEW_CHECK,       TVIEW_APPPAY,
    TVIEW_GENJRNL,      TVIEW_AP_CCREFUND, TVIEW_AR_CCREFUND, TVIEW_BILLCHECK,
    TVIEW_BILLCCARD,    TVIEW_SALESTAXPMT, TVIEW_PURCHORD,    TVIEW_ITEMADJ,
    TVIEW_ITEMRECEIPT,  TVIEW_PAYCHECK,    TVIEW_LIABCHECK,   TVIEW_BEGINBALCHECK,
    TVIEW_LIABADJUST,   TVIEW_SALESORDER,  TVIEW_CARRYOVER,   TVIEW_BUILDASSEMBLY,
    TVIEW_EFPLIABCHECK, TVIEW_PRIORPMT,    TVIEW_REFUNDCHECK, TVIEW_INVENTORYTRANSFER,
};

// Validity is tested first because the type serves as an index into kGuesses.
bool AllowsTransfer(const CAccnt& account) {
    return account.IsValid() && kGuesses[account.GetType()].allowsTransfer;
}

// A line without a number of its own, that names nobody and waits for no printer, may be a transfer.
bool LooksLikeTransfer(const TargType& line, const TargType& other) {
    // A document text of letters alone does not count as a number, so it does not rule out a
    // transfer, while one like 1024 does.
    const char* document = line.GetDocument();
    bool isNumbered = *document && !IsPureAlpha(document);
    if (line.GetName().IsValid() || other.GetName().IsValid() || line.GetToBePrinted() || isNumbered)
        return false;
    // A line waiting to be sent online needs the bank link's consent to this pair of accounts; in
    // any other state it passes at once.
    return line.GetOnlineState() != OLSTATE_SEND ||
           SUCCEEDED(COnlineTransferHelper::CanBeOnlineTransfer(line.GetAccnt(), other.GetAccnt()));
}

// Whether a claimed kind may stand although the guess differs. A cash sale on a bank account with
// 20.00 stays one, though the guess is a deposit; with -20.00 it becomes a check. A kind that is
// neither listed nor registered gives way to the guess.
bool KeepsView(TViewType view, const BalType& amount) {
    if (view == TVIEW_CASHSALE || view == TVIEW_BILLREFUND) return !amount.IsNegative();
    if (std::find(kKeptViews.begin(), kKeptViews.end(), view) != kKeptViews.end()) return true;
    TransView* registered = GetPTransView(int16_t(view));
    return registered && registered->AcceptsSign(amount);
}

// What a source line tells by itself, whatever its transaction claims to be.
TViewType Guess(const TargType& source, TViewType view, const TransTag* trans) {
    // Without an account there is no row to look up.
    if (!source.GetAccnt().IsValid()) return TVIEW_GENJRNL;
    const TargType* other = trans && trans->GetNumTargets() == 1 ? trans->GetTarget(1) : nullptr;
    // Only a line of no stated kind or a claimed transfer gets this far; one that claims to be a
    // check, say, is never guessed to be a transfer.
    bool mayBeTransfer = (view == TVIEW_ANY || view == TVIEW_TRANSFER) && other && !other->GetLinkedLine() &&
                         AllowsTransfer(source.GetAccnt()) && AllowsTransfer(other->GetAccnt());
    // A claimed transfer skips LooksLikeTransfer, so a name or a number on it does no harm there.
    if (mayBeTransfer && (view == TVIEW_TRANSFER || LooksLikeTransfer(source, *other))) return TVIEW_TRANSFER;
    const GuessRow& row = kGuesses[source.GetAccnt().GetType()];
    if (IsZero(source.GetAmount())) return row.zero;
    return source.GetAmount().IsNegative() ? row.negative : row.positive;
}

}  // namespace

TViewType TEditGetGuessedViewFromTarget(const TargType* line, TViewType view, const TransTag* trans) {
    TransTag stored;  // a line that stands alone brings its transaction along
    TransTag* read = &stored;
    // The local record has to outlive trans and source, which may point into it. If reading fails,
    // the line is judged alone, and without a second line the guess cannot be a transfer.
    if (!trans && TransTag::ReadTrans(line->GetMasterRecNum(), &read)) trans = read;
    // The source line is judged whichever line was asked about, so all lines of a transaction get
    // one answer. When the caller passes trans, the line argument is not read at all.
    const TargType& source = trans ? *trans->GetTarget(0) : *line;
    TViewType guess = Guess(source, view, trans);
    if (view == TVIEW_ANY) return guess;
    // A zero amount has no sign to contradict the claim, so the claimed kind stays.
    return view == guess || KeepsView(view, source.GetAmount()) || IsZero(source.GetAmount()) ? view : guess;
}

TViewType TEditGetGuessedView(const TEditTag* edit) {
    return TEditGetGuessedViewFromTarget(edit->t->GetTarget(0), edit->view, edit->t);
}
void TEditGuessView(TEditTag* edit) {
    edit->view = TEditGetGuessedView(edit);
}
