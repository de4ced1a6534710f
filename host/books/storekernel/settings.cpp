/*
 * Keeps one text for each pair of area and name; storing again replaces it. When a pair has no
 * row, or no company is open, ReadSetting returns false and leaves value as it was.
 */
#include "host/books/storekernel/settings.h"

#include "host/books/storekernel/companyfile.h"

namespace {

const CompanySchema kSettings(
    "CREATE TABLE IF NOT EXISTS setting(area TEXT NOT NULL, name TEXT NOT NULL, value TEXT NOT NULL, "
    "PRIMARY KEY(area, name)) WITHOUT ROWID");

}  // namespace

bool ReadSetting(const std::string& area, const char* name, Util::TString& value) {
    Sql stored("SELECT value FROM setting WHERE area = ? AND name = ?");
    if (!stored.With(area, name).Next()) return false;
    value = stored.Text(0);
    return true;
}

bool StoreSetting(const std::string& area, const char* name, const char* value) {
    return Sql("INSERT OR REPLACE INTO setting(area, name, value) VALUES(?, ?, ?)")
        .With(area, name, value)
        .Run();
}
