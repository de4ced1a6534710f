#include "host/books/storekernel/companymark.h"

#include <sqlite3.h>
#include <sys/stat.h>

#include <cstdint>
#include <filesystem>
#include <random>

#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/settings.h"

namespace {

constexpr char kArea[] = "company mark", kMark[] = "mark", kPath[] = "path", kFile[] = "file";

std::string NewMark() {
    std::random_device random;
    return std::to_string(uint64_t(random()) << 32 | random());
}

// A file keeps it under another name; each copy has its own.
std::string NumberOfFile(const std::string& path) {
    struct stat file {};
    return stat(path.c_str(), &file) == 0 ? std::to_string(file.st_ino) : "";
}

// Of a company that isn't the open one. Empty: there is none, or it has no mark.
std::string MarkIn(const std::string& path) {
    sqlite3* company = OpenToLook(path);
    sqlite3_stmt* row = nullptr;
    std::string mark;
    sqlite3_prepare_v2(company, "SELECT value FROM setting WHERE area = ? AND name = ?", -1, &row, nullptr);
    sqlite3_bind_text(row, 1, kArea, -1, SQLITE_STATIC);
    sqlite3_bind_text(row, 2, kMark, -1, SQLITE_STATIC);
    if (sqlite3_step(row) == SQLITE_ROW) mark = reinterpret_cast<const char*>(sqlite3_column_text(row, 0));
    sqlite3_finalize(row);
    sqlite3_close(company);
    return mark;
}

std::string Stored(const char* name) {
    Util::TString value;
    ReadSetting(kArea, name, value);
    return value.c_str();
}

// Its original is still where it was, or has only another name by now. The same file can have other paths on
// other machines.
bool IsCopy(const std::string& path, const std::string& mark) {
    namespace fs = std::filesystem;
    const fs::path original = Stored(kPath);
    std::error_code error;
    if (fs::exists(original, error) && !fs::equivalent(original, path, error) && MarkIn(original) == mark)
        return true;
    return original.parent_path() == fs::path(path).parent_path() && Stored(kFile) != NumberOfFile(path);
}

}  // namespace

std::string CompanyMark() {
    if (!CompanyFile::Current()) return "";
    const std::string &path = CompanyFile::Current()->Path(), file = NumberOfFile(path);
    const bool isInPlace = Stored(kPath) == path;
    std::string mark = Stored(kMark);
    if (isInPlace && Stored(kFile) == file) return mark;
    if (mark.empty() || (!isInPlace && IsCopy(path, mark))) mark = NewMark();
    WriteTransaction write;
    StoreSetting(kArea, kMark, mark.c_str());
    StoreSetting(kArea, kPath, path.c_str());
    StoreSetting(kArea, kFile, file.c_str());
    write.Commit();
    return mark;
}
