#pragma once
// The database connection behind the open company; for this folder alone. Whoever still holds a statement
// when the company closes has an empty one from then on.

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "host/books/storekernel/companyfile.h"

constexpr int32_t kApplicationId = 0x4252434B;  // marks a file as a company
constexpr int32_t kSchemaVersion = 1;           // raised when an older program could no longer write the file

// Long statements of one table begin alike, so that their ends tell them apart.
struct HashOfEnd {
    size_t operator()(const std::string& text) const {
        constexpr size_t kEnd = 64;
        return std::hash<std::string_view>()(
            std::string_view(text).substr(text.size() - std::min(text.size(), kEnd)));
    }
};

struct SqlConnection {
    explicit SqlConnection(sqlite3* opened) : database(opened) {}
    SqlConnection(const SqlConnection&) = delete;
    SqlConnection& operator=(const SqlConnection&) = delete;
    ~SqlConnection() { Close(); }
    void Close();

    // Nothing of the running write is stored; the first reason is the one that the user hears.
    void Refuse(std::string why);
    // The same because of what the database says, which is logged.
    void NoteFailure(const char* action, const char* sql);

    sqlite3* database;  // null: closed
    // Prepared statements that nobody is using
    std::unordered_multimap<std::string, sqlite3_stmt*, HashOfEnd> idle;
    int writeDepth = 0;
    bool writeFailed = false;
    bool isDamaged = false;  // found while reading: nothing more is written
    std::vector<std::function<void()>> afterCommit;
};

bool Execute(sqlite3* database, const char* sql);
// The first value that a statement answers; `result` tells how it went, SQLITE_ROW when there was one.
int64_t QueryNumber(sqlite3* database, const char* sql, int* result = nullptr);

// What a file is. Looks at it without changing it or leaving anything beside it.
CompanyOpenResult ExamineCompany(const std::string& path);
CompanyOpenResult ResultOfCode(int sqliteCode);

// From now on: what others store is read by ReadForeignChanges.
void StartReadingChanges();
