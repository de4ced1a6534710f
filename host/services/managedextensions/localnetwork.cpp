#include "host/services/managedextensions/localnetwork.h"

#include <sqlite3.h>

#include <mutex>

#include "host/books/storekernel/companyfile.h"

std::string LocalNetwork::FileOfCompany() {
    return CompanyFile::Current() ? CompanyFile::Current()->Path() + ".online" : "";
}

LocalNetwork::LocalNetwork(const std::string& file) {
    constexpr int kPatience = 5000;  // milliseconds, while another one writes
    if (file.empty() || sqlite3_open(file.c_str(), &m_file) != SQLITE_OK) return;
    sqlite3_busy_timeout(m_file, kPatience);
    Run("CREATE TABLE IF NOT EXISTS invoice(id TEXT NOT NULL UNIQUE, link TEXT, state TEXT, payload TEXT, "
        "pdf BLOB)",
        {});
    Run("CREATE TABLE IF NOT EXISTS consent(company TEXT PRIMARY KEY, answer TEXT)", {});
}

LocalNetwork::~LocalNetwork() {
    sqlite3_close(m_file);
}

// A write is stored only when its statement has come to its end: one that fails answers no rows. An upload
// runs beside the windows, each with a connection of its own. The locks that SQLite takes here belong to one
// of them (companyfile.cpp), though it shares them out among all of a program: so only one works at a time,
// or a write would wait for its own program.
std::vector<LocalNetwork::Row> LocalNetwork::Run(const char* statement,
                                                 std::initializer_list<std::string_view> values) {
    static std::mutex oneAtATime;
    const std::lock_guard alone(oneAtATime);
    sqlite3_stmt* prepared = nullptr;
    if (!m_file || sqlite3_prepare_v2(m_file, statement, -1, &prepared, nullptr) != SQLITE_OK) return {};
    int position = 0;
    for (const std::string_view value : values)
        sqlite3_bind_text(prepared, ++position, value.data(), int(value.size()), SQLITE_STATIC);
    std::vector<Row> rows;
    while (sqlite3_step(prepared) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(prepared); ++column) {
            const auto* bytes = static_cast<const char*>(sqlite3_column_blob(prepared, column));
            row.emplace_back(bytes, bytes + sqlite3_column_bytes(prepared, column));
        }
    }
    if (sqlite3_finalize(prepared) != SQLITE_OK) rows.clear();
    return rows;
}

std::string LocalNetwork::Ask(const char* statement, std::initializer_list<std::string_view> values) {
    const std::vector<Row> rows = Run(statement, values);
    return rows.empty() ? "" : rows[0][0];
}

bool LocalNetwork::IsPayload(const std::string& text) {
    return Ask("SELECT json_type(?)", {text}) == "object";
}

std::string LocalNetwork::Publish(const std::string& id, const std::string& payload) {
    if (id.empty() || !IsPayload(payload)) return "";
    return Ask(
        "INSERT INTO invoice(id, link, state, payload) "
        "VALUES(?1, 'https://pay.corvane.example/' || lower(hex(randomblob(12))), 'open', ?2) "
        "ON CONFLICT(id) DO UPDATE SET state = 'open', payload = ?2 RETURNING link",
        {id, payload});
}

// A void one that has amounts again is open again; a deleted one is gone for good.
std::string LocalNetwork::Update(const std::string& id, const std::string& payload) {
    if (!IsPayload(payload)) return "";
    return Ask(
        "UPDATE invoice SET payload = ?2, "
        "state = CASE json_extract(?2, '$.invoice.isVoid') WHEN 'false' THEN 'open' ELSE state END "
        "WHERE id = ?1 AND state != 'deleted' RETURNING link",
        {id, payload});
}

bool LocalNetwork::Void(const std::string& id, const std::string& payload) {
    return IsPayload(payload) &&
           !Run("UPDATE invoice SET payload = ?2, state = 'void' WHERE id = ?1 AND state != 'deleted' "
                "RETURNING id",
                {id, payload})
                .empty();
}

bool LocalNetwork::Delete(const std::string& id) {
    return !Run("UPDATE invoice SET state = 'deleted' WHERE id = ? RETURNING id", {id}).empty();
}

bool LocalNetwork::Attach(const std::string& id, const std::string& pdf) {
    return !Run("UPDATE invoice SET pdf = CAST(?2 AS BLOB) WHERE id = ?1 RETURNING id", {id, pdf}).empty();
}

std::string LocalNetwork::GetConsent(const std::string& company) {
    return Ask("SELECT coalesce((SELECT answer FROM consent WHERE company = ?), 'None')", {company});
}

bool LocalNetwork::SetConsent(const std::string& company, const std::string& answer) {
    return !Run("REPLACE INTO consent VALUES(?, ?) RETURNING answer", {company, answer}).empty();
}

std::vector<LocalNetwork::Invoice> LocalNetwork::Invoices() {
    std::vector<Invoice> invoices;
    for (const Row& row :
         Run("SELECT id, link, state, payload, pdf, payload ->> '$.invoice.number', "
             "payload ->> '$.invoice.amount.value', payload ->> '$.invoice.balance.value', "
             "trim(iif(payload ->> '$.invoice.allowOnlineCreditCardPayment' = 'true', 'card', '') || "
             "iif(payload ->> '$.invoice.allowOnlineACHPayment' = 'true', ' bank', '')) "
             "FROM invoice ORDER BY rowid",
             {}))
        invoices.push_back({row[0], row[1], row[2], row[3], row[4], row[5], row[6], row[7], row[8]});
    return invoices;
}
