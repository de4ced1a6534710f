// Is this file a company that can be opened? The answer must cost nothing to a file that is none, that is
// damaged or that belongs to a newer version: not a byte of it changes, and no log appears beside it.

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "host/books/storekernel/companylog.h"
#include "host/books/storekernel/connection.h"
#include "host/ground/baseruntime/text.h"

namespace {

// Small companies are read through before they are opened. Larger ones would make the user wait: they are
// looked through beside the work, and when damage is found or met, the program stops (CompanyFile::OnDamage).
struct Check {
    int64_t bytes;  // up to this size
    const char* sql;
};
constexpr Check kChecks[] = {
    {8'000'000, "PRAGMA integrity_check(1)"},
    {50'000'000, "PRAGMA quick_check(1)"},
};

int64_t SizeOf(const std::string& path) {
    struct stat file {};
    return stat(path.c_str(), &file) == 0 ? int64_t(file.st_size) : -1;
}

// With a log beside it the company is in use, or its program was killed: then the log belongs to its content.
bool HasLog(const std::string& path) {
    return SizeOf(path + "-wal") > 0;
}

bool IsWritable(const std::string& path) {
    auto allows = [](const char* name, int how) { return faccessat(AT_FDCWD, name, how, AT_EACCESS) == 0; };
    std::string folder = std::filesystem::path(path).parent_path();
    return allows(path.c_str(), R_OK | W_OK) && allows(folder.c_str(), W_OK | X_OK);
}

bool IsSound(sqlite3* database, int64_t bytes) {
    for (const Check& check : kChecks) {
        if (bytes > check.bytes) continue;
        sqlite3_stmt* statement = nullptr;
        bool isSound = sqlite3_prepare_v2(database, check.sql, -1, &statement, nullptr) == SQLITE_OK &&
                       sqlite3_step(statement) == SQLITE_ROW &&
                       Util::CompareStrings(reinterpret_cast<const char*>(sqlite3_column_text(statement, 0)),
                                            "ok") == Util::kEqual;
        sqlite3_finalize(statement);
        return isSound;
    }
    return true;
}

CompanyOpenResult Look(sqlite3* database, int64_t bytes) {
    int result = SQLITE_OK;
    int64_t application = QueryNumber(database, "PRAGMA application_id", &result);
    if (result != SQLITE_ROW) return ResultOfCode(result);
    if (application != kApplicationId) return CompanyOpenResult::kNoCompany;
    if (SchemaVersionOf(database) > SchemaVersion()) return CompanyOpenResult::kNewer;
    QueryNumber(database, "SELECT count(*) FROM sqlite_master", &result);
    if (result != SQLITE_ROW) return ResultOfCode(result);
    return IsSound(database, bytes) ? CompanyOpenResult::kOpened : CompanyOpenResult::kDamaged;
}

CompanyOpenResult LookAt(const std::string& path, bool withLog) {
    if (withLog && !IsWritable(path)) return CompanyOpenResult::kNotWritable;
    sqlite3* database = OpenToLook(path, withLog);
    CompanyOpenResult result = Look(database, SizeOf(path));
    if (result != CompanyOpenResult::kOpened && HasDiskFailed(database)) result = CompanyOpenResult::kMissing;
    sqlite3_close(database);
    return result == CompanyOpenResult::kOpened && !IsWritable(path) ? CompanyOpenResult::kNotWritable
                                                                     : result;
}

}  // namespace

sqlite3* OpenToLook(const std::string& path, bool withLog) {
    sqlite3* database = nullptr;
    std::string uri = std::string("file:") + Util::EncodeURIComponent(path.c_str()).c_str();
    // Without a log the file is complete in itself and is read as if nobody could change it.
    int access = withLog ? SQLITE_OPEN_READWRITE : SQLITE_OPEN_READONLY;
    if (!withLog) uri += "?immutable=1";
    if (sqlite3_open_v2(uri.c_str(), &database, access | SQLITE_OPEN_URI, nullptr) != SQLITE_OK)
        return database;
    sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    // Alone with the log: its index is then kept in memory, not in a file. Whoever comes meanwhile may stay,
    // so he is not waited for.
    const bool isAlone = withLog && SizeOf(path + "-shm") < 0;
    if (isAlone) Execute(database, "PRAGMA locking_mode = EXCLUSIVE");
    if (!isAlone) WaitForOthers(database);
    return database;
}

sqlite3* OpenToLook(const std::string& path) {
    return OpenToLook(path, HasLog(path) && !IsForeignLog(path));
}

CompanyOpenResult ResultOfCode(int sqliteCode) {
    switch (sqliteCode) {
        case SQLITE_OK:
        case SQLITE_ROW:
        case SQLITE_DONE:
            return CompanyOpenResult::kOpened;
        case SQLITE_NOTADB:
            return CompanyOpenResult::kNoCompany;
        case SQLITE_CORRUPT:
        case SQLITE_IOERR:
            return CompanyOpenResult::kDamaged;
        case SQLITE_BUSY:
        case SQLITE_LOCKED:
            return CompanyOpenResult::kBusy;
        default:
            return CompanyOpenResult::kNotWritable;
    }
}

bool IsLookedThrough(const std::string& path) {
    return SizeOf(path) <= std::end(kChecks)[-1].bytes;
}

bool NeedsUpgrade(const std::string& path) {
    sqlite3* database = OpenToLook(path);
    const bool isCompany = QueryNumber(database, "PRAGMA application_id") == kApplicationId;
    const bool isOlder = isCompany && SchemaVersionOf(database) < SchemaVersion();
    sqlite3_close(database);
    return isOlder;
}

// Programs that come and leave meanwhile are waited for. Without its log the file is read as if nobody could
// change it, and half a change looks like damage: that counts when the file has rested before and while we
// looked.
CompanyOpenResult ExamineCompany(const std::string& path) {
    constexpr std::chrono::milliseconds kRest(10);  // the time of a change is no more exact
    const auto end = std::chrono::steady_clock::now() + kWaitForOthers;
    std::error_code none;
    for (bool hasPaused = false;; hasPaused = true) {
        const auto written = std::filesystem::last_write_time(path, none);
        if (hasPaused) std::this_thread::sleep_for(kRest);
        const bool withLog = HasLog(path) && !IsForeignLog(path);
        const CompanyOpenResult result = LookAt(path, withLog);
        const bool hasRested = hasPaused && std::filesystem::last_write_time(path, none) == written;
        const bool isUncertain =
            (result == CompanyOpenResult::kDamaged && !withLog && !hasRested) ||
            (result == CompanyOpenResult::kBusy && std::chrono::steady_clock::now() < end);
        if (!isUncertain) return result;
    }
}
