// Statements and writes of the open company.
#include <sqlite3.h>

#include <thread>
#include <utility>

#include "host/books/storekernel/companylog.h"
#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/filecare.h"
#include "host/books/storekernel/refusal.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/ops.h"

namespace {

const CompanySchema kCounters(
    "CREATE TABLE IF NOT EXISTS counter(name TEXT PRIMARY KEY, last INTEGER NOT NULL) WITHOUT ROWID");

// Set by OnDamage and called by Stop; null as long as nobody wants to be told.
void (*g_tellDamage)() = nullptr;

struct Reason {
    int code;
    const char* text;
};
// Most codes here are primary ones. SQLITE_IOERR_READ is an extended one, and is found because
// NoteFailure puts it in when the disk has failed.
constexpr Reason kReasons[] = {
    {SQLITE_FULL, "The disk is full."},
    {SQLITE_BUSY, kOthersAreWriting},
    {SQLITE_READONLY, "The company file may no longer be written."},
    {SQLITE_IOERR, "The disk did not take the company file."},
    {SQLITE_IOERR_READ, "The disk with the company file doesn't answer."},
    {SQLITE_CORRUPT, "The company file is damaged."},
    {SQLITE_NOTADB, "The company file is damaged."},
};

constexpr const char* kNoReason = "Please try again.";

const char* TextOf(int code) {
    for (const Reason& reason : kReasons) {
        if (reason.code == code) return reason.text;
    }
    return "The company file refused the change.";
}

std::string g_whyNotStored = kNoReason;  // the last write that failed

}  // namespace

// SQLite by itself looks ten times a second, and so misses the moments between the saves of somebody's batch.
void WaitForOthers(sqlite3* database) {
    // looks counts the earlier calls for the same lock, from 0. Returning 0 ends the waiting, and
    // the statement then fails with SQLITE_BUSY.
    const auto wait = [](void*, int looks) -> int {
        std::this_thread::sleep_for(kLookAgain);
        return looks * kLookAgain < kWaitForOthers;
    };
    sqlite3_busy_handler(database, wait, nullptr);
}

bool Execute(sqlite3* database, const char* sql) {
    if (sqlite3_exec(database, sql, nullptr, nullptr, nullptr) == SQLITE_OK) return true;
    // The low byte is the primary code: SQLITE_IOERR_WRITE, 778, becomes 10, which is
    // SQLITE_IOERR.
    g_whyNotStored = TextOf(sqlite3_errcode(database) & 0xFF);
    KX_LOG(6, 5)("%s: %s", sqlite3_errmsg(database), sql);
    return false;
}

// A failure and a stored zero both give 0. Who has to tell them apart passes result, which is
// SQLITE_ROW when a number was read.
int64_t QueryNumber(sqlite3* database, const char* sql, int* result) {
    sqlite3_stmt* statement = nullptr;
    int64_t value = 0;
    int code = sqlite3_prepare_v2(database, sql, -1, &statement, nullptr);
    if (code == SQLITE_OK) {
        code = sqlite3_step(statement);
        if (code == SQLITE_ROW) value = sqlite3_column_int64(statement, 0);
    }
    sqlite3_finalize(statement);
    if (result) *result = code;
    return value;
}

// sqlite3_close refuses while statements are left, so all are finalized first, those of living Sql
// objects too. These notice by the null database and don't touch their statement again.
void SqlConnection::Close() {
    if (!database) return;
    damage.reset();
    if (current == this) current = nullptr;
    while (sqlite3_stmt* statement = sqlite3_next_stmt(database, nullptr)) sqlite3_finalize(statement);
    idle.clear();
    sqlite3_close(database);
    database = nullptr;
}

void SqlConnection::Refuse(std::string why) {
    // Within a transaction the first reason stays, for later failures are mostly its consequences.
    // Outside of one the latest reason counts.
    if (writeDepth == 0 || !writeFailed) g_whyNotStored = std::move(why);
    writeFailed = true;
}

void SqlConnection::NoteFailure(const char* action, const char* sql) {
    int code = sqlite3_errcode(database) & 0xFF;
    const bool isUnreadable = code == SQLITE_CORRUPT || code == SQLITE_NOTADB ||
                              sqlite3_extended_errcode(database) == SQLITE_IOERR_READ;
    // A disk that was pulled can look like damage. With this code the user reads of the disk, and
    // DoesDiskAnswer returns false.
    if (isUnreadable && HasDiskFailed(database)) code = SQLITE_IOERR_READ;
    KX_LOG(6, 5)("%s: %s: %s", action, sqlite3_errmsg(database), sql);
    Refuse(TextOf(code));
    if (isUnreadable) Stop(code);
}

void SqlConnection::Stop(int code) {
    // The first code stays, and damage is told once, however many statements fail after it.
    if (stoppedBy) return;
    stoppedBy = code;
    if (g_tellDamage) g_tellDamage();
}

bool DoesDiskAnswer() {
    return !SqlConnection::current || SqlConnection::current->stoppedBy != SQLITE_IOERR_READ;
}

bool HasDiskFailed(sqlite3* database) {
    const int code = sqlite3_extended_errcode(database);
    if (code == SQLITE_IOERR_READ || code == SQLITE_IOERR_CORRUPTFS) return true;
    int error = 0, errorOfLog = 0;
    sqlite3_file* log = nullptr;
    sqlite3_file_control(database, "main", SQLITE_FCNTL_LAST_ERRNO, &error);
    sqlite3_file_control(database, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
    // pMethods is null while the log is not open; then there is nothing to ask.
    if (log && log->pMethods) log->pMethods->xFileControl(log, SQLITE_FCNTL_LAST_ERRNO, &errorOfLog);
    return error != 0 || errorOfLog != 0;
}

bool SqlConnection::IsFileInPlace() {
    const FilePlace place = file.Find(database);
    if (place == FilePlace::kHere) return true;
    Refuse(file.WhyNotHere(place));
    return false;
}

// BEGIN IMMEDIATE takes the write lock at once, so others are waited for here and not in the
// middle of a save. The file's place is asked under that lock. If it is wrong, the transaction
// stays open until EndWrite rolls it back.
bool SqlConnection::BeginWrite() {
    writeFailed = false;
    if (stoppedBy) {
        Refuse(TextOf(stoppedBy));
    } else if (!Execute(database, "BEGIN IMMEDIATE")) {
        writeFailed = true;
    } else {
        IsFileInPlace();
    }
    changesBefore = sqlite3_total_changes64(database);
    return !writeFailed;
}

bool SqlConnection::EndWrite() {
    // A transaction that changed no row gets no mark: with 40 changes before and 40 now it is just
    // committed, with 43 it is marked first.
    const bool isChanged = !writeFailed && sqlite3_total_changes64(database) != changesBefore;
    if (isChanged && !MarkSave(database)) writeFailed = true;
    if (writeFailed || !Execute(database, "COMMIT")) {
        // A failed write may have ended the transaction by itself.
        if (!sqlite3_get_autocommit(database)) Execute(database, "ROLLBACK");
        return false;
    }
    // Now the file itself has to say that it has a log.
    if (isChanged && !std::exchange(hasSaved, true)) EmptyLog(database);
    return true;
}

// It costs nothing when nothing was saved. A slow disk takes its time, so it waits until nobody types.
void SqlConnection::EmptyLogInTime() {
    constexpr std::chrono::minutes kEvery(1);
    const auto now = std::chrono::steady_clock::now();
    if (now - logEmptied < kEvery || IsUserAtWork()) return;
    // Noted before the file is looked for, so a file that is not in its place is asked about once
    // a minute, not at each call.
    logEmptied = now;
    if (file.Find(database) != FilePlace::kHere) return;  // another file has the name
    // A passive checkpoint waits for nobody: it copies what it can, and leaves the rest for a
    // later one.
    sqlite3_wal_checkpoint_v2(database, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

const char* CompanyFile::WhyNotStored() {
    return g_whyNotStored.c_str();
}
void CompanyFile::OnDamage(void (*tell)()) {
    g_tellDamage = tell;
}

// A statement is taken out of idle while it is used, so two living Sql objects with the same text
// don't disturb each other's rows. With no company open there is no connection, and Next and Run
// return false.
Sql::Sql(const char* text) : m_text(text) {
    if (!CompanyFile::Current()) return;
    m_connection = CompanyFile::Current()->m_connection;
    auto& idle = m_connection->idle;
    if (auto kept = idle.find(m_text); kept != idle.end()) {
        m_statement = kept->second;
        idle.erase(kept);
    } else if (sqlite3_prepare_v3(m_connection->database, text, -1, SQLITE_PREPARE_PERSISTENT, &m_statement,
                                  nullptr) != SQLITE_OK) {
        Fail("prepare");
    }
}

Sql::~Sql() {
    if (!Statement()) return;
    // The reset ends a read that was left halfway, which would otherwise hold its lock. Clearing
    // the bindings drops pointers to contents that may be gone before the statement is used again.
    sqlite3_reset(m_statement);
    sqlite3_clear_bindings(m_statement);
    m_connection->idle.emplace(std::move(m_text), m_statement);
}

// After Close m_statement points to a finalized statement. Whoever needs it has to ask here, where
// a closed connection gives null.
sqlite3_stmt* Sql::Statement() const {
    return m_connection && m_connection->database ? m_statement : nullptr;
}

void Sql::Fail(const char* action) {
    m_connection->NoteFailure(action, m_text.c_str());
}

void Sql::Restart() {
    sqlite3_reset(Statement());
}
void Sql::Bind(int position, std::nullptr_t) {
    sqlite3_bind_null(Statement(), position);
}
void Sql::Bind(int position, const char* text) {
    // SQLite copies the text, so the caller's may go at once. A null pointer is stored as NULL.
    sqlite3_bind_text(Statement(), position, text, -1, SQLITE_TRANSIENT);
}
void Sql::Bind(int position, std::span<const char> content) {
    // A null pointer would store NULL, not an empty content.
    const char* start = content.empty() ? "" : content.data();
    // The content is not copied: it has to live until the statement has run.
    sqlite3_bind_blob64(Statement(), position, start, content.size(), SQLITE_STATIC);
}
void Sql::Bind(int position, const BalType& value) {
    // Inside a WriteTransaction this marks the whole save as failed, so Run refuses the statement
    // although a value is still bound below.
    if (value.IsError()) Fail("store an amount that could not be computed");
    if (value.GetMbits() & kBalEmpty) {
        Bind(position, nullptr);
    } else {
        BindNumber(position, value.Figure());
    }
}
void Sql::BindNumber(int position, int64_t number) {
    sqlite3_bind_int64(Statement(), position, number);
}

// After a failed write the database may have ended the transaction: a further one would be stored alone.
bool Sql::IsRefused() const {
    if (!Statement()) return true;
    if (sqlite3_stmt_readonly(Statement())) return false;
    if (m_connection->stoppedBy) return true;
    if (m_connection->writeDepth > 0) return m_connection->writeFailed;
    return !m_connection->IsFileInPlace();
}

bool Sql::Next() {
    if (IsRefused()) return false;
    int result = sqlite3_step(Statement());
    if (result == SQLITE_ROW) return true;
    if (result != SQLITE_DONE) Fail("read");
    // Ends the read, so that it doesn't stand in the way of a save. Another call would begin again
    // at the first row.
    sqlite3_reset(Statement());
    return false;
}

// A write alone is a save like any other: the file and its log know it by its mark.
bool Sql::Run() {
    if (Statement() && m_connection->writeDepth == 0 && !sqlite3_stmt_readonly(Statement())) {
        // This raises writeDepth to 1, so the inner Run goes on below. If it fails, alone is
        // dropped without a commit, and that rolls back.
        WriteTransaction alone;
        return Run() && alone.Commit();
    }
    if (IsRefused()) return false;
    // Rows that a write returns are passed over, for the statement is complete only at
    // SQLITE_DONE.
    int result = sqlite3_step(Statement());
    while (result == SQLITE_ROW) result = sqlite3_step(Statement());
    if (result != SQLITE_DONE) Fail("write");
    sqlite3_reset(Statement());
    return result == SQLITE_DONE;
}

int64_t Sql::Int(int column) const {
    return sqlite3_column_int64(Statement(), column);
}
// NULL reads as an empty text; IsNull tells the two apart. The pointer holds until the statement
// moves on or is reset.
const char* Sql::Text(int column) const {
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(Statement(), column));
    return text ? text : "";
}
std::span<const char> Sql::Content(int column) const {
    auto* start = static_cast<const char*>(sqlite3_column_blob(Statement(), column));
    return {start, size_t(sqlite3_column_bytes(Statement(), column))};
}
bool Sql::IsNull(int column) const {
    return sqlite3_column_type(Statement(), column) == SQLITE_NULL;
}
// The counterpart of Bind for amounts: NULL comes back as an amount marked kBalNone, a number as
// one without the kBalEmpty bits.
BalType Sql::Balance(int column, uint8_t kind) const {
    return IsNull(column) ? BalType(uint8_t(kind | kBalNone), 0)
                          : BalType(uint8_t(kind & ~kBalEmpty), Int(column));
}
int Sql::ColumnCount() const {
    return sqlite3_column_count(Statement());
}

WriteTransaction::WriteTransaction() {
    if (!CompanyFile::Current()) return;
    m_connection = CompanyFile::Current()->m_connection;
    // Transactions nest by counting: only the outermost one begins in the database, and the inner
    // ones join it.
    if (m_connection->writeDepth++ > 0) return;
    // Refused: the writes that follow fail too, or each would be stored alone.
    m_connection->BeginWrite();
}

WriteTransaction::~WriteTransaction() {
    if (!m_connection) return;
    // After Commit the connection is gone from here, so this point is reached only by a dropped
    // transaction. A reason given earlier is kept.
    m_connection->Refuse(kNoReason);
    Commit();
}

// An inner write that is dropped drops the outer ones.
bool RefuseSave(std::string why) {
    bool isFirst = true;
    // The temporary tells whether the save was still good, and by being dropped uncommitted makes
    // it fail. That leaves kNoReason as the reason, which the next line replaces. If the save had
    // failed before, its first reason stays.
    if (CompanyFile::Current() && CompanyFile::Current()->IsWriting()) isFirst = WriteTransaction().IsOpen();
    if (isFirst) g_whyNotStored = std::move(why);
    return false;
}

void ForgetRefusal() {
    g_whyNotStored = kNoReason;
}

bool WriteTransaction::IsOpen() const {
    return m_connection && !m_connection->writeFailed;
}

bool WriteTransaction::Commit() {
    if (!m_connection) return false;
    // Moved out, so that the destructor does nothing more, and the connection lives until the work
    // below is done.
    auto held = std::move(m_connection);
    SqlConnection& connection = *held;
    // From depth 2 to 1 nothing is stored yet: true means only that the save hasn't failed so far.
    if (--connection.writeDepth > 0 || !connection.database) return !connection.writeFailed;
    // Both lists are emptied before their work runs, so a save begun by that work doesn't run them
    // again.
    auto afterCommit = std::exchange(connection.afterCommit, {});
    auto afterRefusal = std::exchange(connection.afterRefusal, {});
    if (connection.EndWrite()) {
        for (const auto& work : afterCommit) work();
        return true;
    }
    // Last in, first out: what was done later is undone before what it was built on.
    for (; !afterRefusal.empty(); afterRefusal.pop_back()) afterRefusal.back()();
    PutBackFile(CompanyFile::Current()->m_connection);
    return false;
}

// Reserves count numbers in a row and returns the first: with last at 7 and a count of 3, last
// becomes 10 and the answer is 8. A new counter starts at 1. 0 means that none were reserved.
// Inside an outer transaction that is dropped, the numbers become free again.
uint32_t NextCompanyNumber(const char* counter, uint32_t count) {
    WriteTransaction counting;
    Sql next(
        "INSERT INTO counter(name, last) VALUES(?1, ?2) "
        "ON CONFLICT(name) DO UPDATE SET last = last + ?2 RETURNING last");
    uint32_t last = next.With(counter, count).Next() ? uint32_t(next.Int(0)) : 0;
    // The statement has to run to its end, for SQLite doesn't commit while a write is unfinished.
    while (next.Next()) {
    }
    return counting.Commit() && last ? last - count + 1 : 0;
}

int32_t DMDatabase::GetNumberOfRowsInTable(const char* table) {
    Sql known("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?");
    // Preparing a count on an unknown table would fail, and make a running save fail with it.
    if (!known.With(table).Next()) return 0;
    std::string name;
    // A table's name can't be bound, so it is quoted, with quotation marks inside it doubled: a"b
    // becomes a""b.
    for (const char* c = table; *c; ++c) name += *c == '"' ? "\"\"" : std::string(1, *c);
    Sql count(("SELECT count(*) FROM \"" + name + "\"").c_str());
    return count.Next() ? int32_t(count.Int(0)) : 0;
}
