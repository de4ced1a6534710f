/*
 * Keeps waiting requests as rows of one table, told apart by the kind given to the constructor. A
 * caller lists the ids, reads a text and reports its parts through TakePart, counting from zero.
 * Each change runs in a WriteTransaction of its own.
 */
#include "host/services/requests/hostrequestmanager.h"

#include "host/books/storekernel/companyfile.h"

namespace {

// AUTOINCREMENT keeps SQLite from reusing the id of a deleted row, so a stale id can't hit a newer
// request.
const CompanySchema kRequests(
    "CREATE TABLE IF NOT EXISTS request(id INTEGER PRIMARY KEY AUTOINCREMENT, kind TEXT NOT NULL, "
    "taken INTEGER NOT NULL DEFAULT 0, text TEXT NOT NULL)",
    {{"request", "file", "TEXT"}});

}  // namespace

std::vector<int32_t> HostRequestManager::RequestIdList() const {
    std::vector<int32_t> ids;
    Sql row("SELECT id FROM request WHERE kind = ? ORDER BY id");
    for (row.With(m_kind); row.Next();) ids.push_back(int32_t(row.Int(0)));
    return ids;
}

HostRequestManager::Request HostRequestManager::Read(int32_t id) const {
    Sql row("SELECT text, taken, file FROM request WHERE id = ? AND kind = ?");
    return row.With(id, m_kind).Next() ? Request{row.Text(0), int32_t(row.Int(1)), row.Text(2)} : Request();
}

bool HostRequestManager::AddRequest(const std::string& text, const std::string& file) {
    WriteTransaction write;
    Sql("INSERT INTO request(kind, text, file) VALUES(?, ?, ?)").With(m_kind, text, file).Run();
    return write.Commit();
}

bool HostRequestManager::DeleteRequest(int32_t id) {
    WriteTransaction write;
    Sql("DELETE FROM request WHERE id = ? AND kind = ?").With(id, m_kind).Run();
    return write.Commit();
}

bool HostRequestManager::TakePart(int32_t id, int32_t part, bool isLast) {
    WriteTransaction write;
    // Read within the transaction, so that the count checked is the one changed. With two parts
    // taken, part 2 passes, while 1 and 3 are refused.
    const Request request = Read(id);
    if (request.text.empty() || request.partsTaken != part) return false;
    // Read has matched the kind already, so the id is enough here.
    Sql(isLast ? "DELETE FROM request WHERE id = ?" : "UPDATE request SET taken = taken + 1 WHERE id = ?")
        .With(id)
        .Run();
    return write.Commit();
}
