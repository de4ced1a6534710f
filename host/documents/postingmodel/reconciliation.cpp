/*
 * Keeps the bank statements of an account in the company file, finishes the one in progress and
 * takes back the latest. A finished statement is a row with a copy of its lines, so that what was
 * reconciled can be compared with what the books say now. Work in progress stays in the draft
 * tables until DoReconcile clears the marked lines, posts the entries of the draft and keeps the
 * result. Marking and finishing need the feature lock of the account, and undoing takes the same
 * lock for its duration. Changes that belong together share one WriteTransaction, which an early
 * return leaves uncommitted.
 */
#include "host/documents/postingmodel/reconciliation.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/storedfields.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"

using namespace KxEnumerations;

namespace {

// SQLite gives a new statement the highest id plus one, so a larger id means a later statement,
// and the queries rely on it. UndoReconcile deletes only the row in `statement`; its lines and
// reports go by the cascades, which work only while foreign keys are enforced. The drafts have the
// account as their key, so an account has one at most.
const CompanySchema kStatements(
    "CREATE TABLE IF NOT EXISTS statement(id INTEGER PRIMARY KEY, account INTEGER NOT NULL, "
    "date INTEGER NOT NULL, beginning INTEGER NOT NULL, ending INTEGER NOT NULL);"
    "CREATE INDEX IF NOT EXISTS statement_account ON statement(account);"
    "CREATE TABLE IF NOT EXISTS statement_line(statement INTEGER NOT NULL REFERENCES statement ON DELETE "
    "CASCADE, "
    "line INTEGER NOT NULL, master INTEGER NOT NULL, view INTEGER NOT NULL, date INTEGER NOT NULL, "
    "document TEXT NOT NULL, name TEXT NOT NULL, amount INTEGER NOT NULL, PRIMARY KEY(statement, line)) "
    "WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS statement_report(statement INTEGER NOT NULL REFERENCES statement ON DELETE "
    "CASCADE, type INTEGER NOT NULL, pdf BLOB NOT NULL, PRIMARY KEY(statement, type));"
    "CREATE TABLE IF NOT EXISTS statement_draft(account INTEGER PRIMARY KEY, date INTEGER, ending INTEGER);"
    "CREATE TABLE IF NOT EXISTS statement_entry(account INTEGER NOT NULL, kind INTEGER NOT NULL, amount "
    "INTEGER, "
    "date INTEGER, other INTEGER, class INTEGER, rate TEXT, PRIMARY KEY(account, kind)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS card_payment(account INTEGER PRIMARY KEY, paidFrom INTEGER, payee INTEGER, "
    "memo TEXT)");

// The entries that are kept with a draft, by their kind in the company file.
constexpr ReconEntry ReconDraft::*kKeptEntries[] = {&ReconDraft::serviceCharge, &ReconDraft::interest};

constexpr int16_t kTexts = 7050;
constexpr int32_t kServiceChargeMemo = 30, kInterestMemo = 31, kAdjustmentMemo = 32, kFinanceChargeMemo = 33;

// Null until somebody calls SetPrinter; statements are then finished without reports.
StaticReconReports::Printer g_print = nullptr;

DateType32 DateAt(const Sql& row, int column) {
    DateType32 date;
    date.Set(uint32_t(row.Int(column)));
    return date;
}

Util::Status StatusOf(bool isDone) {
    return isDone ? Util::Status::GetSucceeded() : Util::Status::GetFailed();
}

// `which` becomes part of the SQL text, so it must be a constant of the code with exactly one
// placeholder, the one for `key`. The columns stand in the order of the fields of ReconStatement.
std::vector<ReconStatement> ReadStatements(const char* which, int64_t key) {
    std::vector<ReconStatement> statements;
    Sql row(
        ("SELECT id, account, date, beginning, ending FROM statement WHERE " + std::string(which)).c_str());
    for (row.With(key); row.Next();) {
        statements.push_back(
            {row.Int(0), int32_t(row.Int(1)), DateAt(row, 2), row.Balance(3), row.Balance(4)});
    }
    return statements;
}

// Reads the line from the books at this moment, so both amounts are the same. Only ReconGetLines
// can tell them apart, as it has the kept amount beside the present one.
ReconciledLine AsItIs(uint32_t recNum) {
    const TargType line(recNum, kFeatureLookOnly);
    return {recNum,
            line.GetMasterRecNum(),
            line.GetView(),
            line.GetDate(),
            line.GetNonEmptyDocument(),
            line.GetNonEmptyName().GetQualifiedName(),
            line.GetAccntAmount(),
            line.GetAccntAmount()};
}

}  // namespace

// --- Accounts and their finished statements ---

bool AccountTypeIsReconcilable(const CAccnt& account) {
    // A sales tax account passes under the ordinary tax model and is refused under the extended
    // one.
    return account.IsValid() && DoAccntTypesMatch(account.GetType(), kAccntsTransferable) &&
           !account.IsSpecial(kSpecialUndepositedFunds) && !account.IsSpecial(kSpecialSystem) &&
           !(account.IsSalesTaxAccount() && ACECachedValues::UsingExtendedTaxModel());
}

// The order is that of finishing, not of dates: a statement finished last comes first even with an
// earlier date. Callers take front() as the latest.
std::vector<ReconStatement> ReconGetStatements(const CAccnt& account) {
    return ReadStatements("account = ? ORDER BY id DESC", account.GetRecNum());
}

ReconStatement ReconGetStatement(int64_t id) {
    const std::vector<ReconStatement> found = ReadStatements("id = ?", id);
    return found.empty() ? ReconStatement() : found.front();
}

DateType32 ReconGetLastStatementDate(const CAccnt& account) {
    const std::vector<ReconStatement> statements = ReconGetStatements(account);
    return statements.empty() ? DateType32() : statements.front().date;
}

// A line that has left the account and come back is not reconciled any more, or by a later statement.
std::vector<ReconciledLine> ReconGetLines(const ReconStatement& statement) {
    // The inner SELECT finds the present amount only while the line is in this account, posted and
    // cleared, and no later statement holds it; otherwise it gives NULL, for an amountNow of zero.
    // A line held by statements 4 and 6 thus has its present amount in 6 only. The CROSS JOIN
    // makes SQLite go through the later statements first and look the line up in each by its key.
    Sql row(
        "SELECT line, master, view, date, document, name, amount, (SELECT accountAmount FROM line WHERE id = "
        "kept.line AND account = ?2 AND posted AND cleared = ?3 AND NOT EXISTS(SELECT 1 FROM statement later "
        "CROSS JOIN statement_line again ON again.statement = later.id AND again.line = kept.line WHERE "
        "later.account = ?2 AND later.id > ?1)) FROM statement_line kept WHERE statement = ?1 ORDER BY date, "
        "line");
    std::vector<ReconciledLine> lines;
    for (row.With(statement.id, statement.account, kCleared); row.Next();) {
        lines.push_back({uint32_t(row.Int(0)), uint32_t(row.Int(1)), TViewType(row.Int(2)), DateAt(row, 3),
                         row.Text(4), row.Text(5), row.Balance(6), row.Balance(7)});
    }
    return lines;
}

// What only changes the worth of foreign money at home stands on no statement.
std::vector<ReconciledLine> ReconGetUnclearedLines(const ReconStatement& statement) {
    // Marked lines count as uncleared too, and so do those that a later statement has cleared. A
    // line with 0 in the account's currency but 12 at home is left out; one with 0 in both stays
    // in.
    Sql row(
        "SELECT id FROM line WHERE account = ?2 AND posted AND (coalesce(accountAmount, 0) <> 0 OR "
        "coalesce(amount, 0) = 0) AND (cleared <> ?3 OR id IN (SELECT line FROM statement_line WHERE "
        "statement IN (SELECT id FROM statement WHERE account = ?2 AND id > ?1))) ORDER BY date, id");
    std::vector<ReconciledLine> lines;
    for (row.With(statement.id, statement.account, kCleared); row.Next();)
        lines.push_back(AsItIs(uint32_t(row.Int(0))));
    return lines;
}

BalType ReconGetBalance(const ReconStatement& statement) {
    // Takes nothing but the account from the statement: posted lines count whatever their date and
    // cleared state.
    Sql sum("SELECT sum(accountAmount) FROM line WHERE account = ? AND posted");
    return sum.With(statement.account).Next() ? BalType_ZERO_DOLLAR + sum.Balance(0) : BalType_ZERO_DOLLAR;
}

bool StaticReconReports::IsReportStoredForDate(const ReconStatement& statement) {
    // Looks for the id of the statement, not its date, and one of the two reports is enough.
    return Sql("SELECT 1 FROM statement_report WHERE statement = ?").With(statement.id).Next();
}

std::string StaticReconReports::Read(const ReconStatement& statement, ReportType type) {
    Sql row("SELECT pdf FROM statement_report WHERE statement = ? AND type = ?");
    if (!row.With(statement.id, type).Next()) return {};
    // Copies the bytes, so the result outlives the row they were read from.
    return {row.Content(0).begin(), row.Content(0).end()};
}

void StaticReconReports::SetPrinter(Printer print) {
    // There is one printer for all statements. A later call replaces it, and null ends the keeping
    // of reports.
    g_print = print;
}

// --- The statement in progress ---

void ProcessTransLockFailure(int32_t lockState, TransLockErrorFlags& flags) {
    (lockState == kLockDeleted   ? flags.deleted
     : lockState == kLockChanged ? flags.changed
                                 : flags.inUse) = true;
}

bool ReconciliationController::AcquireReconcileFeatureLock(const CAccnt& account, LockReturnInfoType& info) {
    auto lock = std::make_unique<CFeatureLock>();
    if (!lock->AcquireLock(&info, GetKXWinInstance(), kReconciliation, uint32_t(account.GetRecNum())))
        return false;
    // Only now does a lock that was held before go away. Lock and account change together, so the
    // account is that of the last lock obtained, even after its release.
    m_lock = std::move(lock);
    m_account = account;
    return true;
}

ReconDraft ReconciliationController::LoadAccountData() const {
    ReconDraft draft;
    Sql head("SELECT date, ending FROM statement_draft WHERE account = ?");
    if (!head.With(m_account.GetRecNum()).Next()) return draft;
    draft.date = DateAt(head, 0);
    // An ending balance that was never entered must stay empty and not turn into zero, because
    // UndoReconcile tells by it whether a statement is in progress.
    draft.endingBalance = head.Balance(1, kBalEmpty);
    Sql row(
        "SELECT kind, amount, date, other, class, rate FROM statement_entry WHERE account = ? AND kind < ?");
    // The limit on `kind` keeps the index into kKeptEntries within the array.
    for (row.With(m_account.GetRecNum(), std::size(kKeptEntries)); row.Next();) {
        RateField rate;
        rate.Read(row, 5);
        // The stored kind is the position in kKeptEntries, 0 for the service charge and 1 for
        // interest. Reordering that array would swap the entries of drafts that are already
        // stored.
        draft.*kKeptEntries[row.Int(0)] = {row.Balance(1, kBalEmpty), DateAt(row, 2),
                                           CAccnt(int32_t(row.Int(3))), CClass(int32_t(row.Int(4))),
                                           rate.Get()};
    }
    return draft;
}

Util::Status ReconciliationController::SaveAccountData(const ReconDraft& draft) const {
    if (m_account.IsNotValid()) return StatusOf(false);
    // DoReconcile and UndoReconcile call this within their own transaction, so this one is nested
    // there and the outer commit has the last word.
    WriteTransaction write;
    // Written even when the draft is empty, since LoadAccountData reads no entries without this
    // row.
    Sql("REPLACE INTO statement_draft VALUES(?, ?, ?)")
        .With(m_account.GetRecNum(), draft.date.AsULong(), draft.endingBalance)
        .Run();
    for (size_t kind = 0; kind < std::size(kKeptEntries); ++kind) {
        const ReconEntry& entry = draft.*kKeptEntries[kind];
        Sql store("REPLACE INTO statement_entry VALUES(?, ?, ?, ?, ?, ?, ?)");
        store.With(m_account.GetRecNum(), kind, entry.amount, entry.date.AsULong(), entry.account.GetRecNum(),
                   entry.entryClass.GetRecNum());
        // Parameters count from 1 and columns from 0: the rate is parameter 7 here, but column 5
        // in LoadAccountData, whose SELECT leaves out the account.
        RateField rate;
        rate.Set(entry.rate);
        rate.Write(store, 7);
        store.Run();
    }
    return StatusOf(write.Commit());
}

Util::Status ReconciliationController::SetTargetReconcileState(const std::set<uint32_t>& lines,
                                                               bool isMarked) const {
    // Without the lock nothing is written. A mark is a state of its own; kCleared comes only with
    // DoReconcile.
    return StatusOf(m_lock && StoreClearedState(lines, isMarked ? kClearedMarked : kNotCleared));
}

// --- Finishing it ---

namespace {

// Refers to its entry without owning it, so it must not outlive the draft or the local adjustment
// in PostEntries.
struct Posting {
    const ReconEntry& entry;
    TViewType view;
    SpecialAccountTypeType otherwise;  // when the entry names no account
    int32_t memo;
};

// Adds its line on the reconciled account. False: the company file has refused.
bool Post(const CAccnt& account, const Posting& posting, std::set<uint32_t>& lines) {
    const ReconEntry& entry = posting.entry;
    // A zero amount is no failure: there is just nothing to post.
    if (IsZero(entry.amount)) return true;
    TransTag trans;
    trans.InsertTargs(1, 1);
    MasterType& master = *trans.GetMaster();
    master.SetView(posting.view);
    master.SetDate(entry.date);
    master.SetCurrency(account.GetCurrency());
    // The rate of the entry counts only on an account in foreign money; on any other it is 1,
    // whatever the draft holds.
    master.SetExchangeRate(account.IsForeignCurrency() ? entry.rate : 1);
    if (posting.view != TVIEW_GENJRNL) master.SetNumExpenseTargs(1);
    TargType &own = *trans.GetTarget(0), &other = *trans.GetTarget(1);
    own.SetAccnt(account);
    // The amount already has the sign of the reconciled account and the other line gets the
    // opposite: a charge of -5 takes 5 from the bank and puts 5 on the expense.
    own.SetAllAmounts(entry.amount);
    // Cleared from the start, so that DoReconcile finds it in the balance it compares.
    own.SetCleared(kCleared);
    other.SetAccnt(entry.account.IsValid() ? entry.account
                                           : CAccnt(posting.otherwise, kMakeMissing, 0, kFeatureOrdinary));
    other.SetAllAmounts(-entry.amount);
    other.SetClass(entry.entryClass);
    for (TargType* line : {&own, &other}) line->SetStrMemo(HostText(kTexts, posting.memo));
    // The number of the line is read only after Record has succeeded, and it joins the lines that
    // the statement keeps.
    return trans.Record(nullptr) && lines.insert(own.GetRecNum()).second;
}

bool PostEntries(const CAccnt& account, const ReconDraft& draft, std::set<uint32_t>& lines) {
    const bool isBank = account.GetType() == kAccntBank, isCard = account.GetType() == kAccntCreditCard;
    // The adjustment gets the date of the statement and no account, so that Post falls back to
    // kSpecialReconciliation.
    ReconEntry adjustment;
    adjustment.amount = draft.adjustment.amount;
    adjustment.rate = draft.adjustment.rate;
    adjustment.date = draft.date;
    // The type of the account decides the form. On a card the service charge is a card charge with
    // the memo for finance charges, and interest is a journal entry; on a bank account they are a
    // check and a deposit.
    const Posting postings[] = {
        {draft.serviceCharge,
         isBank   ? TVIEW_CHECK
         : isCard ? TVIEW_CCARD
                  : TVIEW_GENJRNL,
         kSpecialUncategorisedExpenses, isCard ? kFinanceChargeMemo : kServiceChargeMemo},
        {draft.interest, isBank ? TVIEW_DEPOSIT : TVIEW_GENJRNL, kSpecialUncategorisedIncome, kInterestMemo},
        {adjustment, TVIEW_GENJRNL, kSpecialReconciliation, kAdjustmentMemo},
    };
    // Stops at the first refusal. What was posted before it is left to the transaction of the
    // caller, which must not commit then.
    return std::ranges::all_of(postings,
                               [&](const Posting& posting) { return Post(account, posting, lines); });
}

ReconStatement Keep(ReconStatement statement, const std::set<uint32_t>& lines) {
    {
        // The block ends this INSERT before the lines are written: with RETURNING it stays open
        // after its first row until it is finished or destroyed.
        Sql add("INSERT INTO statement(account, date, beginning, ending) VALUES(?, ?, ?, ?) RETURNING id");
        add.With(statement.account, statement.date.AsULong(), statement.beginning.Figure(),
                 statement.ending.Figure());
        if (add.Next()) statement.id = add.Int(0);
    }
    for (uint32_t recNum : lines) {
        // Read after clearing and posting, so the copy shows the lines as they are at the finish,
        // with the new entries among them.
        const ReconciledLine line = AsItIs(recNum);
        Sql("INSERT INTO statement_line VALUES(?, ?, ?, ?, ?, ?, ?, ?)")
            .With(statement.id, recNum, line.master, line.view, line.date.AsULong(), line.document, line.name,
                  line.amount.Figure())
            .Run();
    }
    return statement;
}

void KeepReports(const ReconStatement& statement) {
    for (auto type : {StaticReconReports::kDetail, StaticReconReports::kSummary}) {
        // The statement has its id and its lines by now, so the printer can read them with
        // ReconGetLines. An empty result is skipped and does not stop the finish.
        const std::string pdf = g_print ? g_print(statement, type) : "";
        if (pdf.empty()) continue;
        Sql("INSERT INTO statement_report VALUES(?, ?, ?)")
            .With(statement.id, type, std::span<const char>(pdf))
            .Run();
    }
}

// Dates, accounts and classes remain as a proposal for the next statement. The empty ending
// balance says that none is in progress.
ReconDraft WithoutAmounts(ReconDraft draft) {
    draft.endingBalance = refBalEmptyDollar();
    for (auto entry : kKeptEntries) {
        (draft.*entry).amount = refBalEmptyDollar();
        (draft.*entry).rate = 1;
    }
    return draft;
}

}  // namespace

Util::Status ReconciliationController::DoReconcile(const std::set<uint32_t>& marked,
                                                   const ReconDraft& draft) const {
    WriteTransaction write;
    // Must be read before the lines are cleared, or it would contain them already.
    const BalType beginning = ClearedBalance(m_account);
    std::set<uint32_t> lines = marked;
    // The order matters: clear, post, then compare. With 1000 at the beginning, marked lines of
    // 200 and -50 and a charge of -5, the draft must say 1145; with any other figure nothing is
    // committed.
    if (!m_lock || !StoreClearedState(lines, kCleared) || !PostEntries(m_account, draft, lines) ||
        ClearedBalance(m_account) != draft.endingBalance) {
        return StatusOf(false);
    }
    KeepReports(Keep({0, m_account.GetRecNum(), draft.date, beginning, draft.endingBalance}, lines));
    SaveAccountData(WithoutAmounts(draft));
    return StatusOf(write.Commit());
}

// --- Taking it back ---

UndoReconciliationController::UndoReconciliationController(const CAccnt& account) : m_account(account) {
    // The statement to undo is chosen here once. Without one its id stays 0, and UndoReconcile
    // refuses.
    const std::vector<ReconStatement> statements = ReconGetStatements(account);
    if (!statements.empty()) m_statement = statements.front();
}

BalType UndoReconciliationController::GetCurrentEndingBalance() const {
    return ClearedBalance(m_account);
}

BalType UndoReconciliationController::GetPreviousEndingBalance() const {
    BalType balance = GetCurrentEndingBalance();
    // Works back from the present balance, not from the stored beginning: 1145 less 200, -50 and
    // -5 gives 1000. A line that was voided or has left the account counts zero, as it is no
    // longer in the balance either.
    for (const ReconciledLine& line : ReconGetLines(m_statement)) balance = balance - line.amountNow;
    return balance;
}

// Goes on after a failure, so that the flags gather every kind of obstacle. Locks obtained by then
// are kept until ReleaseTransLocks or the destructor, even when the result is a failure.
Util::Status UndoReconciliationController::AcquireTransLocks(TransLockErrorFlags& flags) {
    for (const ReconciledLine& line : ReconGetLines(m_statement)) {
        if (IsZero(line.amountNow)) continue;
        LockReturnInfoType info;
        TransLock* lock = TransLock::AcquireLock(&info, nullptr, line.master, -1, line.line, line.view);
        lock ? m_locks.push_back(lock) : ProcessTransLockFailure(info.state, flags);
    }
    return StatusOf(!flags.IsAny());
}

// What was voided stays cleared. Unless a statement is in progress, the next one begins with the date of
// this.
Util::Status UndoReconciliationController::UndoReconcile() {
    std::set<uint32_t> lines;
    // Declared before the transaction and so destroyed after it: the feature lock is held until
    // the write is over.
    ReconciliationController drafts;
    LockReturnInfoType info;
    if (!m_statement.id || !drafts.AcquireReconcileFeatureLock(m_account, info)) return StatusOf(false);
    WriteTransaction write;
    for (const ReconciledLine& line : ReconGetLines(m_statement)) {
        // A present amount of zero has two meanings. A line kept with 80 and now zero was voided,
        // deleted or moved and is left alone; one kept with zero that still exists is uncleared
        // like the others.
        if (IsNonZero(line.amountNow) ||
            (IsZero(line.amount) && TargType(line.line, kFeatureLookOnly).GetRecNum())) {
            lines.insert(line.line);
        }
    }
    if (!StoreClearedState(lines, kNotCleared)) return StatusOf(false);
    // Only after the lines have been collected, because their rows go with the statement.
    Sql("DELETE FROM statement WHERE id = ?").With(m_statement.id).Run();
    ReconDraft draft = drafts.LoadAccountData();
    if (!draft.endingBalance.HasFigure()) {
        draft.date = m_statement.date;
        drafts.SaveAccountData(draft);
    }
    return StatusOf(write.Commit());
}

void UndoReconciliationController::ReleaseTransLocks() {
    // The list is emptied first, so a second call, such as that of the destructor, releases
    // nothing twice.
    for (TransLock* lock : std::exchange(m_locks, {})) lock->Release();
}

// --- How a card's balance was paid last ---

ReconCcPaymentInfo ReconCcPaymentInfo::Of(const CAccnt& card) {
    Sql row("SELECT paidFrom, payee, memo FROM card_payment WHERE account = ?");
    // A card without a stored payment comes back with only itself filled in.
    if (!row.With(card.GetRecNum()).Next()) return {card, {}, {}, {}};
    return {card, CAccnt(int32_t(row.Int(0))), CName(int32_t(row.Int(1))), row.Text(2)};
}

void ReconCcPaymentInfo::Store() const {
    // Replaces what was stored for this card, so only the latest way of paying is known.
    Sql("REPLACE INTO card_payment VALUES(?, ?, ?, ?)")
        .With(cardAccount.GetRecNum(), payFromAccount.GetRecNum(), payee.GetRecNum(), memo)
        .Run();
}
