/*
 * Reads one text by transaction, owner and name; that key is the table's primary key, so a
 * transaction holds at most one value for each pair of owner and name.
 */
#include "host/books/postingkernel/attributes.h"

#include "host/books/storekernel/companyfile.h"

namespace {

const CompanySchema kAttributes(
    "CREATE TABLE IF NOT EXISTS attribute(master INTEGER NOT NULL, owner TEXT NOT NULL, name TEXT NOT NULL, "
    "value TEXT NOT NULL, PRIMARY KEY(master, owner, name)) WITHOUT ROWID");

}  // namespace

// Without a matching row, value keeps what the caller had put in it.
bool GetTransactionAttribute(uint32_t master, const char* owner, const char* name, Util::TString& value) {
    Sql row("SELECT value FROM attribute WHERE master = ? AND owner = ? AND name = ?");
    if (!row.With(master, owner, name).Next()) return false;
    value = row.Text(0);
    return true;
}
