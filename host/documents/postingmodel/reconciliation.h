#pragma once
// Reconciling an account with the statements of its bank: the one in progress, and those that are done. A
// finished statement keeps the amount that each of its lines had then, and its two reports as PDF files.
//
// Amounts are in the account's currency and have the sign of its lines: a card's debt is negative.

#include <set>
#include <string>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/linestates.h"
#include "host/ground/base/status.h"

// --- Accounts and their finished statements ---

bool AccountTypeIsReconcilable(const CAccnt& account);

struct ReconStatement {
    int64_t id = 0;  // 0: none. A later one has a higher number
    int32_t account = 0;
    DateType32 date;
    BalType beginning, ending;
};
std::vector<ReconStatement> ReconGetStatements(const CAccnt& account);  // the last one first
ReconStatement ReconGetStatement(int64_t id);
DateType32 ReconGetLastStatementDate(const CAccnt& account);  // null: never reconciled

// A line as it was reconciled, and as it is.
struct ReconciledLine {
    uint32_t line, master;
    TViewType view;
    DateType32 date;
    Util::TString document, name;
    BalType amount, amountNow;  // now zero: it was deleted or voided, or has left the account
};
std::vector<ReconciledLine> ReconGetLines(const ReconStatement& statement);  // by date
// Those of its account that neither it nor an earlier statement has cleared, and the sum of all.
std::vector<ReconciledLine> ReconGetUnclearedLines(const ReconStatement& statement);
BalType ReconGetBalance(const ReconStatement& statement);

class StaticReconReports {
  public:
    enum ReportType : int32_t { kDetail = 256, kSummary = 257 };
    static bool IsReportStoredForDate(const ReconStatement& statement);
    static std::string Read(const ReconStatement& statement, ReportType type);  // empty: none was kept

    // Whoever can print hands in what makes the PDF file of a statement that is being finished.
    using Printer = std::string (*)(const ReconStatement& statement, ReportType type);
    static void SetPrinter(Printer print);
};

// --- The statement in progress ---

// What the bank has charged or paid by itself; it is posted when the statement is finished.
struct ReconEntry {
    BalType amount = refBalEmptyDollar();
    DateType32 date;
    CAccnt account;
    CClass entryClass;
    float rate = 1;
};
struct ReconDraft {
    DateType32 date;
    BalType endingBalance = refBalEmptyDollar();  // empty: none is in progress, the next begins from the rest
    ReconEntry serviceCharge, interest;
    ReconEntry adjustment;  // the difference; only its amount and rate count, and it is not kept
};

struct TransLockErrorFlags {
    bool deleted = false, changed = false, inUse = false;
    bool IsAny() const { return deleted || changed || inUse; }
};
void ProcessTransLockFailure(int32_t lockState, TransLockErrorFlags& flags);

class ReconciliationController {
  public:
    // One program at a time reconciles an account; from then on it is this object's. False: refused, `info`
    // says by whom, and the object is as it was.
    bool AcquireReconcileFeatureLock(const CAccnt& account, LockReturnInfoType& info);
    void ReleaseReconcileFeatureLock() { m_lock.reset(); }
    const CAccnt& GetAccount() const { return m_account; }

    ReconDraft LoadAccountData() const;
    Util::Status SaveAccountData(const ReconDraft& draft) const;

    Util::Status SetTargetReconcileState(const std::set<uint32_t>& lines, bool isMarked) const;
    // Clears the lines, posts charge, interest and adjustment, and keeps the statement: all of it or nothing.
    // Refused too when they do not come to its ending balance.
    Util::Status DoReconcile(const std::set<uint32_t>& lines, const ReconDraft& draft) const;

  private:
    CAccnt m_account;
    std::unique_ptr<CFeatureLock> m_lock;
};

// Takes back the last statement. What it has posted stays in the books, uncleared.
class UndoReconciliationController {
  public:
    explicit UndoReconciliationController(const CAccnt& account);
    UndoReconciliationController(const UndoReconciliationController&) = delete;
    ~UndoReconciliationController() { ReleaseTransLocks(); }

    const CAccnt& GetAccount() const { return m_account; }
    DateType32 GetStatementDate() const { return m_statement.date; }  // null: there is nothing to undo
    BalType GetCurrentEndingBalance() const;
    BalType GetPreviousEndingBalance() const;

    Util::Status AcquireTransLocks(TransLockErrorFlags& flags);
    Util::Status UndoReconcile();
    void ReleaseTransLocks();

  private:
    CAccnt m_account;
    ReconStatement m_statement;
    std::vector<TransLock*> m_locks;
};

// --- How a card's balance was paid last ---

struct ReconCcPaymentInfo {
    CAccnt cardAccount, payFromAccount;
    CName payee;
    Util::TString memo;

    static ReconCcPaymentInfo Of(const CAccnt& card);
    void Store() const;
};
