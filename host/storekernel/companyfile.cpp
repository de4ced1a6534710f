/*
 * Keeps at most one SQLite company file current and carries its statements, writes and counters.
 * Attach opens or creates the file, completes its tables from the parts that CompanySchema objects
 * registered, and only then makes it current. Sql borrows prepared statements from that file and
 * gives them back when it ends. A failed prepare or step marks the write as failed, and the
 * outermost WriteTransaction then rolls back instead of committing. g_generation rises on opening,
 * closing and rollback, so a caller can tell that what it read before may no longer hold.
 */
#include "host/storekernel/companyfile.h"

#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <unordered_map>

#include "host/baseruntime/ops.h"

namespace {

constexpr int32_t kApplicationId = 0x4252434B;  // marks a file as a company
constexpr int32_t kSchemaVersion = 1;           // raised when an older program could no longer write the file

struct SchemaPart {
    const char* statements;
    std::vector<CompanySchema::Column> columns;
    const char* statementsAfterColumns;
};

// Created on first use, so CompanySchema objects built during static initialization can register
// in whatever order their files are initialized.
std::vector<SchemaPart>& SchemaParts() {
    static auto* parts = new std::vector<SchemaPart>;
    return *parts;
}

CompanyFile* g_current = nullptr;
int64_t g_generation = 0;

bool Execute(sqlite3* database, const char* sql) {
    char* message = nullptr;
    if (sqlite3_exec(database, sql, nullptr, nullptr, &message) == SQLITE_OK) return true;
    KX_LOG(6, 5)("%s: %s", message ? message : "failed", sql);
    sqlite3_free(message);
    return false;
}

// Returns the first column of the first row, or 0. On success result holds SQLITE_ROW, not
// SQLITE_OK; a query without rows leaves SQLITE_DONE.
int64_t Pragma(sqlite3* database, const char* sql, int* result = nullptr) {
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

bool HasColumn(sqlite3* database, const CompanySchema::Column& column) {
    return sqlite3_table_column_metadata(database, nullptr, column.table, column.name, nullptr, nullptr,
                                         nullptr, nullptr, nullptr) == SQLITE_OK;
}

// Runs at every opening, so the statements of a part must bear repetition. One transaction covers
// all parts: after the first failure done stays false, the rest is skipped and nothing remains of
// the attempt.
bool CompleteSchema(sqlite3* database) {
    if (!Execute(database, "BEGIN IMMEDIATE")) return false;
    bool done = Execute(database,
                        "CREATE TABLE IF NOT EXISTS counter(name TEXT PRIMARY KEY, last INTEGER NOT NULL) "
                        "WITHOUT ROWID");
    for (const SchemaPart& part : SchemaParts()) {
        done = done && Execute(database, part.statements);
        for (const CompanySchema::Column& column : part.columns) {
            // ADD COLUMN fails on a column that exists, so only missing ones are added.
            if (!done || HasColumn(database, column)) continue;
            std::string add = std::string("ALTER TABLE ") + column.table + " ADD COLUMN " + column.name +
                              " " + column.declaration;
            done = Execute(database, add.c_str());
        }
        done = done && Execute(database, part.statementsAfterColumns);
    }
    // A rollback that succeeds still returns false, because done is false.
    return Execute(database, done ? "COMMIT" : "ROLLBACK") && done;
}

// What the file is, read without changing it.
CompanyOpenResult Examine(sqlite3* database, const char* path) {
    int result = SQLITE_OK;
    // SQLite reads the file only at the first query, so a file that is no database shows itself
    // here and not at opening.
    int64_t application = Pragma(database, "PRAGMA application_id", &result);
    if (result == SQLITE_NOTADB) return CompanyOpenResult::kNoCompany;
    if (result != SQLITE_ROW) return CompanyOpenResult::kDamaged;
    if (application != kApplicationId) return CompanyOpenResult::kNoCompany;
    // With a schema version of 1, a file marked 2 is refused, while 1 or 0 goes on.
    if (Pragma(database, "PRAGMA user_version") > kSchemaVersion) return CompanyOpenResult::kNewer;
    // Reading the table list makes SQLite parse the whole schema, which brings damage there to
    // light.
    Pragma(database, "SELECT count(*) FROM sqlite_master", &result);
    if (result != SQLITE_ROW) return CompanyOpenResult::kDamaged;
    // SQLite falls back to reading only when a file is write-protected, so opening alone doesn't
    // prove that it can be written.
    if (access(path, W_OK) != 0) return CompanyOpenResult::kNotWritable;
    return CompanyOpenResult::kOpened;
}

}  // namespace

CompanySchema::CompanySchema(const char* statements, std::vector<Column> columns,
                             const char* statementsAfterColumns) {
    // The statement texts are kept as pointers and must outlive every opening. A part registered
    // while a file is open takes effect at the next one.
    SchemaParts().push_back({statements, std::move(columns), statementsAfterColumns});
}

// Prepared statements that nobody is using, by their text.
struct CompanyFile::Statements {
    // A multimap, because two Sql objects with the same text can be alive at once and each returns
    // its own statement.
    std::unordered_multimap<std::string, sqlite3_stmt*> idle;
};

CompanyFile::CompanyFile(const char* path, sqlite3* database)
    : m_path(path), m_database(database), m_statements(new Statements) {}

CompanyFile::~CompanyFile() {
    // sqlite3_close refuses while statements remain, so the idle ones go first.
    for (auto& [text, statement] : m_statements->idle) sqlite3_finalize(statement);
    delete m_statements;
    if (sqlite3_close(m_database) != SQLITE_OK) KX_LOG(6, 5)("company closed with statements in use");
}

CompanyFile* CompanyFile::Current() {
    return g_current;
}

// The current file is closed before the new one is tried, so after a failure no company is open.
CompanyOpenResult CompanyFile::Attach(const char* path, bool isNew) {
    Close();
    sqlite3* database = nullptr;
    int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_FULLMUTEX | (isNew ? SQLITE_OPEN_CREATE : 0);
    CompanyOpenResult result = CompanyOpenResult::kNotWritable;
    if (sqlite3_open_v2(path, &database, flags, nullptr) == SQLITE_OK) {
        sqlite3_extended_result_codes(database, 0);
        sqlite3_busy_timeout(database, 10'000);
        result = isNew ? CompanyOpenResult::kOpened : Examine(database, path);
    }
    if (result == CompanyOpenResult::kOpened) {
        // These stand before CompleteSchema because SQLite ignores foreign_keys inside a
        // transaction and can't switch to WAL there. The negative cache size counts KiB: 65536 of
        // them are 64 MiB.
        bool ready = Execute(database,
                             "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; "
                             "PRAGMA foreign_keys = ON; PRAGMA temp_store = MEMORY; "
                             "PRAGMA cache_size = -65536");
        if (isNew) {
            std::string mark = "PRAGMA application_id = " + std::to_string(kApplicationId) +
                               "; PRAGMA user_version = " + std::to_string(kSchemaVersion);
            ready = ready && Execute(database, mark.c_str());
        }
        if (!ready || !CompleteSchema(database)) result = CompanyOpenResult::kNotWritable;
    }
    if (result != CompanyOpenResult::kOpened) {
        // SQLite usually hands out a handle even when opening fails, and it has to be closed as
        // well; null does no harm.
        sqlite3_close(database);
        return result;
    }
    g_current = new CompanyFile(path, database);
    ++g_generation;
    return result;
}

CompanyOpenResult CompanyFile::Open(const char* path) {
    struct stat file {};
    if (!path || stat(path, &file) != 0) return CompanyOpenResult::kMissing;
    if (!S_ISREG(file.st_mode) || file.st_size == 0) return CompanyOpenResult::kNoCompany;
    return Attach(path, false);
}

CompanyOpenResult CompanyFile::Create(const char* path, const std::function<bool()>& fill) {
    struct stat file {};
    if (stat(path, &file) == 0) return CompanyOpenResult::kExists;
    CompanyOpenResult result = Attach(path, true);
    // The new file is already current here, so fill can use Sql and WriteTransaction.
    if (result == CompanyOpenResult::kOpened && fill) fill();
    return result;
}

void CompanyFile::Close() {
    delete g_current;
    g_current = nullptr;
    ++g_generation;
}

int64_t CompanyFile::Generation() { return g_generation; }

// Inside a write the work waits for the outermost commit and is dropped on rollback; otherwise it
// runs at once.
void CompanyFile::AfterCommit(std::function<void()> work) {
    if (g_current && g_current->m_writeDepth > 0) {
        g_current->m_afterCommit.push_back(std::move(work));
    } else {
        work();
    }
}

int64_t CompanyFile::ForeignVersion() {
    // This number changes when another connection commits, not through writes of our own.
    return Pragma(m_database, "PRAGMA data_version");
}

Sql::Sql(const char* text) : m_file(CompanyFile::Current()), m_text(text), m_statement(nullptr) {
    if (!m_file) return;
    auto& idle = m_file->m_statements->idle;
    auto kept = idle.find(m_text);
    if (kept != idle.end()) {
        m_statement = kept->second;
        // Taken out of the idle ones while in use, so a nested Sql with the same text can't
        // disturb its rows.
        idle.erase(kept);
    } else if (sqlite3_prepare_v3(m_file->m_database, text, -1, SQLITE_PREPARE_PERSISTENT, &m_statement,
                                  nullptr) != SQLITE_OK) {
        Fail("prepare");
    }
}

Sql::~Sql() {
    if (!m_statement) return;
    // The reset ends a read that was left halfway, and clearing the bindings keeps old values from
    // the next user.
    sqlite3_reset(m_statement);
    sqlite3_clear_bindings(m_statement);
    // If the file was closed meanwhile, its pool is gone and the statement must be finalized here.
    if (m_file == CompanyFile::Current()) {
        m_file->m_statements->idle.emplace(std::move(m_text), m_statement);
    } else {
        sqlite3_finalize(m_statement);
    }
}

void Sql::Fail(const char* action) {
    KX_LOG(6, 5)("%s: %s: %s", action, sqlite3_errmsg(m_file->m_database), m_text.c_str());
    m_file->m_writeFailed = true;
}

void Sql::Restart() {
    sqlite3_reset(m_statement);
}
void Sql::Bind(int position, std::nullptr_t) {
    sqlite3_bind_null(m_statement, position);
}
void Sql::Bind(int position, const char* text) {
    // SQLITE_TRANSIENT makes SQLite copy the text, so the caller's buffer may go; a null pointer
    // is stored as NULL.
    sqlite3_bind_text(m_statement, position, text, -1, SQLITE_TRANSIENT);
}
void Sql::Bind(int position, const BalType& value) {
    if (value.IsError()) Fail("store an amount that could not be computed");
    // An empty amount becomes NULL and so stays distinct from zero; Balance reads it back marked
    // kBalNone.
    if (value.GetMbits() & kBalEmpty) {
        Bind(position, nullptr);
    } else {
        BindNumber(position, value.Figure());
    }
}
void Sql::BindNumber(int position, int64_t number) {
    sqlite3_bind_int64(m_statement, position, number);
}

// False means either the end or a failure, which is logged and fails the write. The statement is
// reset in both cases, so another call would run it anew.
bool Sql::Next() {
    if (!m_statement) return false;
    int result = sqlite3_step(m_statement);
    if (result == SQLITE_ROW) return true;
    if (result != SQLITE_DONE) Fail("read");
    sqlite3_reset(m_statement);
    return false;
}

bool Sql::Run() {
    if (!m_statement) return false;
    int result = sqlite3_step(m_statement);
    while (result == SQLITE_ROW) result = sqlite3_step(m_statement);
    if (result != SQLITE_DONE) Fail("write");
    sqlite3_reset(m_statement);
    return result == SQLITE_DONE;
}

int64_t Sql::Int(int column) const {
    return sqlite3_column_int64(m_statement, column);
}
const char* Sql::Text(int column) const {
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    // The pointer belongs to SQLite and holds only until the statement moves on or is reset.
    return text ? text : "";
}
bool Sql::IsNull(int column) const {
    return sqlite3_column_type(m_statement, column) == SQLITE_NULL;
}
BalType Sql::Balance(int column, uint8_t kind) const {
    return IsNull(column) ? BalType(uint8_t(kind | kBalNone), 0)
                          : BalType(uint8_t(kind & ~kBalEmpty), Int(column));
}
int Sql::ColumnCount() const {
    return sqlite3_column_count(m_statement);
}

WriteTransaction::WriteTransaction() : m_file(CompanyFile::Current()) {
    if (!m_file) return;
    // Only the outermost one begins a transaction, and IMMEDIATE takes the write lock at once
    // rather than at the first change. Nested ones merely count the depth.
    if (m_file->m_writeDepth == 0) {
        if (!Execute(m_file->m_database, "BEGIN IMMEDIATE")) return;
        m_file->m_writeFailed = false;
    }
    ++m_file->m_writeDepth;
    m_isOpen = true;
}

WriteTransaction::~WriteTransaction() {
    if (!m_isOpen) return;
    // Leaving without Commit counts as failure, and a nested one thereby makes the outer one roll
    // back too.
    m_file->m_writeFailed = true;
    Commit();
}

bool WriteTransaction::Commit() {
    if (!m_isOpen) return false;
    m_isOpen = false;
    // With two nested, the inner Commit goes from 2 to 1 and only reports whether all went well so
    // far; the outer one reaches 0 and writes.
    if (--m_file->m_writeDepth > 0) return !m_file->m_writeFailed;
    // Moved out first, so work that registers more work or starts a write of its own doesn't alter
    // the list being run.
    auto afterCommit = std::move(m_file->m_afterCommit);
    m_file->m_afterCommit.clear();
    if (!m_file->m_writeFailed && Execute(m_file->m_database, "COMMIT")) {
        for (const auto& work : afterCommit) work();
        return true;
    }
    // A failed write may have ended the transaction by itself.
    if (!sqlite3_get_autocommit(m_file->m_database)) Execute(m_file->m_database, "ROLLBACK");
    // Values read during the write may have been undone, so they must count as outdated.
    ++g_generation;
    return false;
}

uint32_t NextCompanyNumber(const char* counter) {
    Sql next(
        "INSERT INTO counter(name, last) VALUES(?, 1) "
        "ON CONFLICT(name) DO UPDATE SET last = last + 1 RETURNING last");
    // The first call for a counter gives 1, the next 2; 0 means failure. The number is read before
    // the loop, which runs the statement to its end.
    uint32_t number = next.With(counter).Next() ? uint32_t(next.Int(0)) : 0;
    while (next.Next()) {
    }
    return number;
}

int32_t DMDatabase::GetNumberOfRowsInTable(const char* table) {
    // A table name can't be bound in FROM, so it is looked up first and then quoted, with inner
    // quotes doubled: a"b becomes "a""b".
    Sql known("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?");
    if (!known.With(table).Next()) return 0;
    std::string name;
    for (const char* c = table; *c; ++c) name += *c == '"' ? "\"\"" : std::string(1, *c);
    Sql count(("SELECT count(*) FROM \"" + name + "\"").c_str());
    return count.Next() ? int32_t(count.Int(0)) : 0;
}
