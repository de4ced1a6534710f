#include "host/books/storekernel/companyfile.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdarg>
#include <filesystem>

#include "host/books/storekernel/companylog.h"
#include "host/books/storekernel/companyusers.h"
#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/filecare.h"
#include "host/books/storekernel/networkdrive.h"

namespace {

// A process loses its locks on a file as soon as it closes that file anywhere, and the file and print dialogs
// look into every file of a folder. The next program to leave the company would then believe itself the last
// and remove the log that we go on saving to. So SQLite gets locks that belong to its own open files.
int ControlWithOwnLocks(int descriptor, int command, ...) {
    va_list arguments;
    va_start(arguments, command);
    void* argument = va_arg(arguments, void*);
    va_end(arguments);
    if (command != F_SETLK && command != F_SETLKW && command != F_GETLK)
        return fcntl(descriptor, command, argument);
    static_cast<struct flock*>(argument)->l_pid = 0;
    const int own = command == F_GETLK ? F_OFD_GETLK : command == F_SETLK ? F_OFD_SETLK : F_OFD_SETLKW;
    return fcntl(descriptor, own, argument);
}

// SQLite gives the log beside a company to those who have the company only when root asks it to. Others can't
// give it away, but share it with their group.
uid_t AskAsRoot() {
    return 0;
}
int ShareWithGroup(int descriptor, uid_t owner, gid_t group) {
    return fchown(descriptor, geteuid() == 0 ? owner : uid_t(-1), group);
}

[[maybe_unused]] const int kOwnCalls = [] {
    sqlite3_vfs* files = sqlite3_vfs_find(nullptr);
    const auto set = [files](const char* name, auto* call) {
        return files->xSetSystemCall(files, name, reinterpret_cast<sqlite3_syscall_ptr>(call));
    };
    return set("fcntl", &ControlWithOwnLocks) + set("geteuid", &AskAsRoot) + set("fchown", &ShareWithGroup);
}();

struct SchemaPart {
    const char* statements;
    std::vector<CompanySchema::Column> columns;
    const char* statementsAfterColumns;
};

std::vector<SchemaPart>& SchemaParts() {
    static auto* parts = new std::vector<SchemaPart>;
    return *parts;
}

std::vector<std::pair<const char*, void (*)()>>& Upgrades() {
    static auto* upgrades = new std::vector<std::pair<const char*, void (*)()>>;
    return *upgrades;
}

const CompanySchema kUpgradesDone("CREATE TABLE IF NOT EXISTS upgrade(name TEXT PRIMARY KEY) WITHOUT ROWID");

bool Upgrade() {
    WriteTransaction write;
    for (const auto& [name, work] : Upgrades()) {
        if (Sql("SELECT 1 FROM upgrade WHERE name = ?").With(name).Next()) continue;
        work();
        Sql("INSERT INTO upgrade VALUES(?)").With(name).Run();
    }
    return write.Commit();
}

CompanyFile* g_current = nullptr;
std::string g_whyBusy;  // of the company that was refused last; empty: nothing more is known
int64_t g_generation = 0;

constexpr char kSettings[] =
    "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON; "
    "PRAGMA temp_store = MEMORY; PRAGMA cache_size = -65536";

bool Connect(const std::string& path, sqlite3*& database) {
    constexpr int kHow = SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX;  // threads that use it take turns
    if (sqlite3_open_v2(path.c_str(), &database, kHow, nullptr) != SQLITE_OK) return false;
    WaitForOthers(database);
    return (!IsOnNetworkDrive(path) || Execute(database, "PRAGMA locking_mode = EXCLUSIVE")) &&
           Execute(database, kSettings);
}

bool HasColumn(sqlite3* database, const CompanySchema::Column& column) {
    return sqlite3_table_column_metadata(database, nullptr, column.table, column.name, nullptr, nullptr,
                                         nullptr, nullptr, nullptr) == SQLITE_OK;
}

// The file was sound a moment ago, so what fails now is the writing.
CompanyOpenResult WhyNotWritten(sqlite3* database) {
    const int code = sqlite3_errcode(database);
    const CompanyOpenResult result =
        code == SQLITE_IOERR ? CompanyOpenResult::kNotWritable : ResultOfCode(code);
    return result == CompanyOpenResult::kOpened ? CompanyOpenResult::kNotWritable : result;
}

// While nobody else can write. Since the company was examined a newer program may have upgraded it, or an
// older one may have opened it, which an upgrade would leave writing in a company that it doesn't know.
CompanyOpenResult ExamineVersion(sqlite3* database) {
    const int32_t version = SchemaVersionOf(database);
    if (version > SchemaVersion()) return CompanyOpenResult::kNewer;
    const bool isInUse = version < SchemaVersion() && CompanyUsers::OthersAreHere();
    return isInUse ? CompanyOpenResult::kBusy : CompanyOpenResult::kOpened;
}

CompanyOpenResult CompleteSchema(sqlite3* database) {
    if (!Execute(database, "BEGIN IMMEDIATE")) return WhyNotWritten(database);
    const CompanyOpenResult examined = ExamineVersion(database);
    if (examined != CompanyOpenResult::kOpened) return examined;
    const int64_t before = QueryNumber(database, "PRAGMA schema_version");
    bool done = true;
    for (const SchemaPart& part : SchemaParts()) {
        done = done && Execute(database, part.statements);
        for (const CompanySchema::Column& column : part.columns) {
            if (!done || HasColumn(database, column)) continue;
            std::string add = std::string("ALTER TABLE ") + column.table + " ADD COLUMN " + column.name +
                              " " + column.declaration;
            done = Execute(database, add.c_str());
        }
        done = done && Execute(database, part.statementsAfterColumns);
    }
    const bool isOlder = SchemaVersionOf(database) < SchemaVersion();
    const std::string raise = "PRAGMA user_version = " + std::to_string(SchemaVersion());
    done = done && (!isOlder || Execute(database, raise.c_str()));
    const bool isChanged = isOlder || QueryNumber(database, "PRAGMA schema_version") != before;
    if (done && isChanged) done = MarkSave(database);
    const bool isStored = Execute(database, done ? "COMMIT" : "ROLLBACK") && done;
    return isStored ? CompanyOpenResult::kOpened : WhyNotWritten(database);
}

// An empty file with the marks by which it is known later.
bool MakeEmptyCompany(const std::string& path) {
    sqlite3* database = nullptr;
    const std::string marks =
        "PRAGMA journal_mode = WAL; PRAGMA application_id = " + std::to_string(kApplicationId);
    int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    bool isMade = sqlite3_open_v2(path.c_str(), &database, flags, nullptr) == SQLITE_OK &&
                  Execute(database, marks.c_str());
    return sqlite3_close(database) == SQLITE_OK && isMade;
}

// One name for a file, by whatever link it is reached: the log beside it is found by it.
std::string RealPath(const char* path) {
    std::error_code error;
    return std::filesystem::canonical(path, error);
}

void RemoveLog(const std::string& path) {
    for (const char* part : {"-wal", "-shm", "-journal"}) unlink((path + part).c_str());
}
void RemoveCompany(const std::string& path) {
    unlink(path.c_str());
    RemoveLog(path);
}

// Nobody may read the copy who may not read the company, not even while it is made.
bool CopyCompany(sqlite3* database, const OpenedFile& file, const std::string& to) {
    RemoveCompany(to);
    close(open(to.c_str(), O_CREAT | O_EXCL | O_CLOEXEC, 0600));
    file.ShareAlike(to);
    sqlite3_stmt* copy = nullptr;
    sqlite3_prepare_v2(database, "VACUUM INTO ?", -1, &copy, nullptr);
    sqlite3_bind_text(copy, 1, to.c_str(), -1, SQLITE_STATIC);
    const bool isCopied = sqlite3_step(copy) == SQLITE_DONE;
    sqlite3_finalize(copy);
    return isCopied;
}

std::string DraftOf(const std::string& path) {
    return path + "-new" + std::to_string(getpid());
}

// Never over another file. The log of a company that was there once would be taken for the new one's.
bool Rename(const std::string& from, const char* to) {
    if (access(to, F_OK) != 0) RemoveLog(to);
    return renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to, RENAME_NOREPLACE) == 0;
}

}  // namespace

const char* OpenResultText(CompanyOpenResult result) {
    switch (result) {
        case CompanyOpenResult::kOpened:
            return "The company is open.";
        case CompanyOpenResult::kMissing:
            return "There is no such company file, or its disk doesn't answer.";
        case CompanyOpenResult::kNoCompany:
            return "This file is not a company file, or its beginning is damaged. Nothing in it was changed.";
        case CompanyOpenResult::kDamaged:
            return "This company file is damaged. Nothing in it was changed. Please open your last backup.";
        case CompanyOpenResult::kNewer:
            return "This company file is of a newer version of Brennick. Please open it with that version.";
        case CompanyOpenResult::kNotWritable:
            return "This company file cannot be written. Is the disk full? Whoever works in it under another "
                   "login "
                   "needs the right to write to the file and to its folder: give it to a group that you both "
                   "belong to.";
        case CompanyOpenResult::kBusy:
            return !g_whyBusy.empty() ? g_whyBusy.c_str()
                                      : "Another program keeps this company file to itself at the moment. "
                                        "Please try again later.";
        case CompanyOpenResult::kExists:
            return "There is a file of this name already.";
        case CompanyOpenResult::kStaysOpen:
            return "The company that is open was not closed, so no other one was opened.";
    }
    return "";
}

CompanySchema::CompanySchema(const char* statements, std::vector<Column> columns,
                             const char* statementsAfterColumns) {
    SchemaParts().push_back({statements, std::move(columns), statementsAfterColumns});
}

CompanyUpgrade::CompanyUpgrade(const char* name, void (*work)()) {
    Upgrades().emplace_back(name, work);
}

int32_t SchemaVersion() {
    return 1 + int32_t(Upgrades().size());
}
int32_t SchemaVersionOf(sqlite3* database) {
    return int32_t(QueryNumber(database, "PRAGMA user_version"));
}

CompanyFile::CompanyFile(const std::string& path, sqlite3* database)
    : m_path(path), m_connection(std::make_shared<SqlConnection>(database, path)) {}

CompanyFile* CompanyFile::Current() {
    return g_current;
}

CompanyOpenResult CompanyFile::Attach(const std::string& path) {
    Close();
    // Others must know of us before we read anything: from then on their saves are noted for us.
    if (!CompanyUsers::Join(path)) return CompanyOpenResult::kNotWritable;
    const bool isAlone = !CompanyUsers::OthersAreHere();
    if (!isAlone && (IsOnNetworkDrive(path) || NeedsUpgrade(path))) {
        CompanyUsers::Leave();
        return CompanyOpenResult::kBusy;
    }
    if (IsForeignLog(path) && !(isAlone && PutLogAside(path))) {
        CompanyUsers::Leave();
        return isAlone ? CompanyOpenResult::kNotWritable : CompanyOpenResult::kBusy;
    }
    const bool hasLog = access((path + "-wal").c_str(), F_OK) == 0;
    sqlite3* database = nullptr;
    const bool isConnected = Connect(path, database), saysItHasLog = isConnected && SaysItHasLog(database);
    const CompanyOpenResult result = isConnected ? CompleteSchema(database) : WhyNotWritten(database);
    if (result != CompanyOpenResult::kOpened) {
        sqlite3_close(database);
        CompanyUsers::Leave();
        return result;
    }
    g_current = new CompanyFile(path, database);
    const bool lacksLog = isAlone && !hasLog && saysItHasLog;
    std::string& lastSave = g_current->m_connection->saveBeforeLost;
    if (lacksLog) lastSave = CurrentMark(database);
    ++g_generation;
    StartReadingChanges();
    if (!IsLookedThrough(path)) g_current->m_connection->damage = std::make_unique<LookingThrough>(path);
    if (!Upgrade()) {
        Close();
        return CompanyOpenResult::kNotWritable;
    }
    if (lacksLog) lastSave = CurrentMark(database);  // an upgrade is nobody's save
    return CompanyOpenResult::kOpened;
}

// Empty: it can be opened beside whoever has it open.
static std::string WhyBusy(const std::string& path) {
    const std::string user = UserOfCompany(path);
    if (user.empty()) return "";
    if (IsOnNetworkDrive(path))
        return user +
               " has this company open. On a network drive only one program can have it open at a time.";
    if (!NeedsUpgrade(path)) return "";
    return user +
           " has this company open with an older version of Brennick, or is just bringing it up to "
           "date. Please try again in a minute. If it is the older version, everybody has to close the "
           "company first.";
}

CompanyOpenResult CompanyFile::Examine(const char* path) {
    struct stat file {};
    if (!path || stat(path, &file) != 0) return CompanyOpenResult::kMissing;
    if (!S_ISREG(file.st_mode) || file.st_size == 0) return CompanyOpenResult::kNoCompany;
    const std::string real = RealPath(path);
    const bool isOpenHere = g_current && g_current->Path() == real;
    if (isOpenHere && IsOnNetworkDrive(real)) return CompanyOpenResult::kOpened;
    g_whyBusy = isOpenHere ? "" : WhyBusy(real);
    return g_whyBusy.empty() ? ExamineCompany(real) : CompanyOpenResult::kBusy;
}

CompanyOpenResult CompanyFile::Open(const char* path) {
    CompanyOpenResult result = Examine(path);
    return result == CompanyOpenResult::kOpened ? Attach(RealPath(path)) : result;
}

CompanyOpenResult CompanyFile::ExamineNew(const char* path) {
    struct stat file {};
    if (stat(path, &file) == 0) return CompanyOpenResult::kExists;
    const std::filesystem::path folder = std::filesystem::path(path).parent_path();
    const bool isWritable = access(folder.empty() ? "." : folder.c_str(), W_OK) == 0;
    return isWritable ? CompanyOpenResult::kOpened : CompanyOpenResult::kNotWritable;
}

CompanyOpenResult CompanyFile::Create(const char* path, const std::function<bool()>& fill) {
    const CompanyOpenResult examined = ExamineNew(path);
    if (examined != CompanyOpenResult::kOpened) return examined;
    // Made under another name, so that a company is there whole or not at all.
    const std::string draft = DraftOf(path);
    RemoveCompany(draft);
    bool isMade = MakeEmptyCompany(draft) && Attach(draft) == CompanyOpenResult::kOpened;
    if (isMade && fill) {
        WriteTransaction content;
        isMade = fill() && content.Commit();
    }
    Close();
    if (isMade && Rename(draft, path)) return Open(path);
    RemoveCompany(draft);
    struct stat file {};
    return stat(path, &file) == 0 ? CompanyOpenResult::kExists : CompanyOpenResult::kNotWritable;
}

void CompanyFile::Close() {
    if (!g_current) return;
    WaitToLeave();
    if (SaysItHasLog(g_current->m_connection->database)) PutBackFile(g_current->m_connection);
    const bool isLast = !CompanyUsers::OthersAreHere();
    SqlConnection& connection = *g_current->m_connection;
    const FilePlace place = connection.file.Find(connection.database);
    // One that lacks its latest saves stays as it is. Written to, it would be the newest, and a program that
    // keeps the folder alike on several computers would put it over the whole one.
    const bool staysAsItIs = place == FilePlace::kHere && CompanyLacksLatestSaves();
    if (place == FilePlace::kOverwritten) {
        sqlite3_db_config(connection.database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    } else if (isLast && !staysAsItIs) {
        SayItHasNone(connection.database);
    }
    connection.file.BringTogether(connection.database, isLast);
    connection.Close();
    delete g_current;
    g_current = nullptr;
    ++g_generation;
    CompanyUsers::Leave();
}

void LookAfterCompanyFile() {
    SqlConnection* connection = SqlConnection::current;
    if (!connection || connection->writeDepth > 0) return;
    connection->file.BringTogether(connection->database, false);
    connection->EmptyLogInTime();
    if (connection->damage && connection->damage->HasFoundDamage()) connection->Stop(SQLITE_CORRUPT);
}

bool CompanyLacksLatestSaves() {
    const SqlConnection* connection = SqlConnection::current;
    return connection && !connection->saveBeforeLost.empty() &&
           connection->saveBeforeLost == CurrentMark(connection->database);
}

void PutBackFile(std::shared_ptr<SqlConnection>& connection) {
    const std::shared_ptr<SqlConnection> before = connection;
    const std::string path = g_current->Path();
    if (before->file.Find(before->database) != FilePlace::kGone) return;
    const bool isBack = before->file.IsBack(before->database);
    const std::string draft = DraftOf(path);
    if (!isBack) {
        const bool isPlaceFree = before->file.IsFolderThere() && access(path.c_str(), F_OK) != 0;
        if (!isPlaceFree || CompanyUsers::OthersAreHere()) return;
        if (!CopyCompany(before->database, before->file, draft)) return RemoveCompany(draft);
    }
    before->Close();  // what still holds a statement of it has an empty one
    if (!isBack) Rename(draft, path.c_str());
    sqlite3* database = nullptr;
    Connect(path, database);
    connection = std::make_shared<SqlConnection>(database, path);
    ++g_generation;
    before->Refuse(
        "The company file " + path +
        (isBack ? " is back in its place. Please save again."
                : " was deleted or moved to another disk while it was open. It has been written anew in "
                  "its old place, with all that was saved. Please save again, and don't use the one "
                  "that was moved."));
}

int64_t CompanyFile::ForeignVersion() {
    return QueryNumber(m_connection->database, "PRAGMA data_version");
}

bool CompanyFile::IsWriting() const {
    return m_connection->writeDepth > 0;
}

int64_t CompanyFile::Generation() {
    return g_generation;
}

void CompanyFile::AfterCommit(std::function<void()> work) {
    if (g_current && g_current->m_connection->writeDepth > 0) {
        g_current->m_connection->afterCommit.push_back(std::move(work));
    } else {
        work();
    }
}
void CompanyFile::AfterRefusal(std::function<void()> work) {
    if (g_current && g_current->IsWriting()) g_current->m_connection->afterRefusal.push_back(std::move(work));
}
