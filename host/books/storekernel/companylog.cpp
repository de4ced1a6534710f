/*
 * Tells by marks whether a write-ahead log was written for the company file beside it. MarkSave
 * shifts a new mark into the one row of company_log, so the page that the save puts into the log
 * carries it too. IsForeignLog collects the marks from the log's raw frames and looks among them
 * for the one that the file alone gives. The same row holds has_log, which a save sets and
 * SayItHasNone clears.
 */
#include "host/books/storekernel/companylog.h"

#include <sqlite3.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cstring>
#include <fstream>
#include <set>
#include <string_view>

#include "host/books/storekernel/connection.h"

namespace {

// `marks` is the opening, the mark before the last save, and that of the last save.
constexpr std::string_view kOpening = "Brennick save ";
constexpr size_t kMark = 16;
// Equals both marks of the schema's first row. So a file that still lacks the table matches a log
// that begins with its creation, where the first save has these zeros as the mark before.
constexpr char kUnmarked[] = "0000000000000000";

// The fixed id with OR IGNORE keeps this at one row and leaves existing marks alone. MarksOfLog
// passes over pages with any other number of rows.
const CompanySchema kLogs(
    "CREATE TABLE IF NOT EXISTS company_log(id INTEGER PRIMARY KEY, marks TEXT NOT NULL, "
    "has_log INTEGER NOT NULL);"
    "INSERT OR IGNORE INTO company_log VALUES(1, 'Brennick save 00000000000000000000000000000000', 0)");

// What the file says without its log. Empty when it cannot be read: half of the log may be in it already.
std::string MarkOfFile(const std::string& company) {
    sqlite3* database = OpenToLook(company, false);
    int result = SQLITE_OK;
    const bool isMarked =
        QueryNumber(database, "SELECT count(*) FROM sqlite_master WHERE name = 'company_log'", &result) > 0;
    std::string mark = result != SQLITE_ROW ? "" : isMarked ? CurrentMark(database) : kUnmarked;
    sqlite3_close(database);
    return mark;
}

uint32_t Number(const char* bytes) {
    uint32_t number = 0;
    for (int i = 0; i < 4; ++i) number = number << 8 | uint8_t(bytes[i]);
    return number;
}

// The log is a header and frames, each a small header and a page. What is left of an earlier round has other
// salts.
std::set<std::string> MarksOfLog(const std::string& path) {
    constexpr size_t kHeader = 32, kFrame = 24, kSalts = 8, kSaltsOfHeader = 16, kPageSize = 8;
    constexpr uint32_t kLargestPage = 65536;
    std::set<std::string> marks;
    std::ifstream log(path, std::ios::binary);
    std::array<char, kHeader> header{};
    if (!log.read(header.data(), kHeader)) return marks;
    const uint32_t page = Number(&header[kPageSize]);
    if (page == 0 || page > kLargestPage) return marks;
    std::string frame(kFrame + page, '\0');
    while (log.read(frame.data(), std::streamsize(frame.size()))) {
        // SQLite starts each round at the head of the log, so the first frame with other salts
        // ends the current one.
        if (std::memcmp(&frame[kSalts], &header[kSaltsOfHeader], kSalts) != 0) break;
        // A leaf of a table, with one row
        if (frame[kFrame] != '\x0d' || frame[kFrame + 3] != 0 || frame[kFrame + 4] != 1) continue;
        const size_t found = frame.find(kOpening, kFrame);
        if (found == std::string::npos || found + kOpening.size() + 2 * kMark > frame.size()) continue;
        // Both are needed: frames with A B and B C yield A, B and C, and a file that has taken in
        // nothing of this log still says A.
        marks.insert(frame.substr(found + kOpening.size(), kMark));
        marks.insert(frame.substr(found + kOpening.size() + kMark, kMark));
    }
    return marks;
}

// Changes with every write to the two files.
std::array<int64_t, 6> StateOfFiles(const std::string& company, const std::string& log) {
    struct stat one {};
    struct stat other {};
    stat(company.c_str(), &one);
    stat(log.c_str(), &other);
    return {one.st_size,   one.st_mtim.tv_sec,   one.st_mtim.tv_nsec,
            other.st_size, other.st_mtim.tv_sec, other.st_mtim.tv_nsec};
}

}  // namespace

bool IsForeignLog(const std::string& company) {
    return IsForeignLog(company, company + "-wal", "");
}

bool IsForeignLog(const std::string& company, const std::string& log, const std::string& current) {
    for (;;) {
        // Taken before both reads and compared after them: a mismatch counts only if neither file
        // changed meanwhile, otherwise everything is read again.
        const auto state = StateOfFiles(company, log);
        std::set<std::string> known = MarksOfLog(log);
        if (known.empty() && !current.empty()) known.insert(current);
        if (known.empty()) return false;
        const std::string mark = MarkOfFile(company);
        if (mark.empty() || known.contains(mark)) return false;
        if (state == StateOfFiles(company, log)) return true;  // else another program was writing
    }
}

bool PutLogAside(const std::string& company) {
    unlink((company + "-shm").c_str());
    for (int n = 1;; ++n) {
        const std::string aside = company + "-former-log" + std::to_string(n);
        if (access(aside.c_str(), F_OK) == 0) continue;
        return rename((company + "-wal").c_str(), aside.c_str()) == 0;
    }
}

std::string CurrentMark(sqlite3* database) {
    sqlite3_stmt* statement = nullptr;
    std::string mark;
    if (sqlite3_prepare_v2(database, "SELECT substr(marks, -16) FROM company_log", -1, &statement, nullptr) ==
            SQLITE_OK &&
        sqlite3_step(statement) == SQLITE_ROW)
        mark = reinterpret_cast<const char*>(sqlite3_column_text(statement, 0));
    sqlite3_finalize(statement);
    return mark;
}

// Both halves come from the old row: X Y becomes Y Z, where Z is 8 random bytes as 16 hex digits.
bool MarkSave(sqlite3* database) {
    return Execute(database,
                   "UPDATE company_log SET has_log = 1, "
                   "marks = 'Brennick save ' || substr(marks, -16) || lower(hex(randomblob(8)))");
}

void EmptyLog(sqlite3* database) {
    // With no wait the checkpoint gives up at once when others are in the way, and the log stays.
    // The usual wait is set again afterwards.
    sqlite3_busy_timeout(database, 0);
    sqlite3_wal_checkpoint_v2(database, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    WaitForOthers(database);
}

bool SaysItHasLog(sqlite3* database) {
    return QueryNumber(database, "SELECT has_log FROM company_log") != 0;
}
void SayItHasNone(sqlite3* database) {
    // Asks first, so that a file that already says so isn't written.
    if (SaysItHasLog(database)) Execute(database, "UPDATE company_log SET has_log = 0");
}
