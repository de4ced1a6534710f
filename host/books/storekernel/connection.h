#pragma once
// The database connection behind the open company; for this folder alone. Whoever still holds a statement
// when the company closes has an empty one from then on.

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/lookingthrough.h"
#include "host/books/storekernel/openedfile.h"

constexpr int32_t kApplicationId = 0x4252434B;  // marks a file as a company
// Each CompanyUpgrade raises it. Programs that are older than a file don't open it.
int32_t SchemaVersion();
int32_t SchemaVersionOf(sqlite3* database);

// Long statements of one table begin alike, so that their ends tell them apart.
struct HashOfEnd {
    size_t operator()(const std::string& text) const {
        constexpr size_t kEnd = 64;
        return std::hash<std::string_view>()(
            std::string_view(text).substr(text.size() - std::min(text.size(), kEnd)));
    }
};

constexpr std::chrono::milliseconds kWaitForOthers(10'000);  // while they write
constexpr std::chrono::milliseconds kLookAgain(2);
constexpr char kOthersAreWriting[] =
    "Another program was writing to the company at the same time. Please try again.";

struct SqlConnection {
    SqlConnection(sqlite3* opened, const std::string& path) : database(opened), file(path) { current = this; }
    SqlConnection(const SqlConnection&) = delete;
    SqlConnection& operator=(const SqlConnection&) = delete;
    ~SqlConnection() { Close(); }
    void Close();

    // Nothing of the running write is stored; the first reason is the one that the user hears.
    void Refuse(std::string why);
    // The same because of what the database says, which is logged.
    void NoteFailure(const char* action, const char* sql);
    // Damage that was met while reading, or a disk that doesn't answer: nothing more is written.
    void Stop(int code);
    // Once a minute what was saved goes from the log into the file, for whoever copies that alone.
    void EmptyLogInTime();

    bool BeginWrite();
    bool EndWrite();       // false: nothing is stored
    bool IsFileInPlace();  // false: the user hears why nothing can be stored

    static inline SqlConnection* current = nullptr;  // the open one

    sqlite3* database;  // null: closed
    OpenedFile file;
    std::unique_ptr<LookingThrough> damage;
    // Prepared statements that nobody is using
    std::unordered_multimap<std::string, sqlite3_stmt*, HashOfEnd> idle;
    int writeDepth = 0;
    bool writeFailed = false;
    int stoppedBy = 0;          // the code; 0: by nothing
    int64_t changesBefore = 0;  // the running write
    bool hasSaved = false;
    std::chrono::steady_clock::time_point logEmptied = std::chrono::steady_clock::now();
    std::string saveBeforeLost;  // the last one in a file that lacks later ones; empty: it was whole
    std::vector<std::function<void()>> afterCommit, afterRefusal;
};

void WaitForOthers(sqlite3* database);  // from now on, as long as that
bool Execute(sqlite3* database, const char* sql);
// The first value that a statement answers; `result` tells how it went, SQLITE_ROW when there was one.
int64_t QueryNumber(sqlite3* database, const char* sql, int* result = nullptr);

// The disk didn't answer. SQLite calls a page damaged that it couldn't read.
bool HasDiskFailed(sqlite3* database);

// What a file is. Looks at it without changing it or leaving anything beside it.
CompanyOpenResult ExamineCompany(const std::string& path);
bool NeedsUpgrade(const std::string& path);
bool IsLookedThrough(const std::string& path);  // by that; a larger company is not
CompanyOpenResult ResultOfCode(int sqliteCode);
sqlite3* OpenToLook(const std::string& path, bool withLog);
sqlite3* OpenToLook(const std::string& path);  // as it is, with its log if it has one

// After a refused save, when the file was deleted: it is written anew, or used again when it was copied back,
// and the user hears that he can save now.
void PutBackFile(std::shared_ptr<SqlConnection>& connection);
// One program leaves after the other, so that the last one knows that it is. Ends with CompanyUsers::Leave.
void WaitToLeave();

// From now on: what others store is read by ReadForeignChanges.
void StartReadingChanges();
