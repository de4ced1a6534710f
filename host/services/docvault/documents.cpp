/*
 * Keeps whole files as rows of the company database, each tied to its transaction by the master
 * column. Attach reads the file into memory before it opens the write transaction; Attach and
 * Remove then change a row, let MarkTransaction work out the transaction's flag anew from the rows
 * that are left, and commit both together. Copy changes nothing in the database and reaches its
 * target by way of a draft.
 */
#include "host/services/docvault/documents.h"

#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/files.h"

namespace {

// The content stands last, so that lists are read without it.
const CompanySchema kDocuments(
    "CREATE TABLE IF NOT EXISTS document(id INTEGER PRIMARY KEY, "
    "master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, "
    "name TEXT NOT NULL, size INTEGER NOT NULL, attached INTEGER NOT NULL, content BLOB NOT NULL);"
    "CREATE INDEX IF NOT EXISTS document_master ON document(master)");

// The size is checked before memory is taken: 50,000,000 bytes still pass, 50,000,001 are too
// large. Folders and missing files fail the first test.
DocumentResult ReadFile(const std::filesystem::path& path, std::vector<char>& content) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return DocumentResult::kUnreadable;
    const auto size = std::filesystem::file_size(path, error);
    if (error) return DocumentResult::kUnreadable;
    if (size > uintmax_t(Documents::kLargest)) return DocumentResult::kTooLarge;
    content.resize(size);
    std::ifstream file(path, std::ios::binary);
    file.read(content.data(), std::streamsize(size));
    // A file that shrank since it was measured gives fewer bytes and counts as unreadable; one
    // that grew is cut at the measured size.
    return file && file.gcount() == std::streamsize(size) ? DocumentResult::kDone
                                                          : DocumentResult::kUnreadable;
}

bool WriteFile(const std::filesystem::path& path, std::span<const char> content) {
    std::ofstream file(path, std::ios::binary | std::ios::trunc);
    file.write(content.data(), std::streamsize(content.size()));
    file.close();
    // Closing writes out what is still buffered, so a full disk may show only now. The fail state
    // stays set, so this one test covers opening, writing and closing.
    return !file.fail();
}

// The transaction says whether it has documents. Stored together with them, it is always right.
bool MarkTransaction(uint32_t transaction) {
    Sql any("SELECT 1 FROM document WHERE master = ? LIMIT 1");
    const bool hasSome = any.With(transaction).Next();
    MasterType master(transaction, kFeatureLookOnly, TVIEW_ANY);
    return SUCCEEDED(master.SetAndPersistHasAttachmentsFlag(hasSome));
}

}  // namespace

std::vector<Document> Documents::Of(uint32_t transaction) {
    std::vector<Document> documents;
    Sql row("SELECT id, name, size, attached FROM document WHERE master = ? ORDER BY id");
    for (row.With(transaction); row.Next();) {
        Document& document = documents.emplace_back();
        document.id = int32_t(row.Int(0));
        document.name = row.Text(1);
        document.size = row.Int(2);
        document.attached.Set(uint32_t(row.Int(3)));
    }
    return documents;
}

DocumentResult Documents::Attach(uint32_t transaction, const std::string& file) {
    const std::filesystem::path path = PlainPath(file.c_str());
    std::vector<char> content;
    if (DocumentResult result = ReadFile(path, content); result != DocumentResult::kDone) return result;
    WriteTransaction write;
    Sql("INSERT INTO document(master, name, size, attached, content) VALUES(?, ?, ?, ?, ?)")
        .With(transaction, path.filename().string(), content.size(), GetSystemDate().AsULong(),
              std::span<const char>(content))
        .Run();
    // When the flag can't be stored, Commit is never reached.
    return MarkTransaction(transaction) && write.Commit() ? DocumentResult::kDone
                                                          : DocumentResult::kNotStored;
}

DocumentResult Documents::Remove(const Document& document) {
    WriteTransaction write;
    // Document doesn't carry its transaction, so the deleted row itself has to name it. No row
    // means that the document had gone before.
    Sql remove("DELETE FROM document WHERE id = ? RETURNING master");
    if (!remove.With(document.id).Next()) return DocumentResult::kGone;
    const uint32_t transaction = uint32_t(remove.Int(0));
    // The statement has stopped at its first row, and SQLite refuses to commit while a writing
    // statement is in progress. The number is read before this, while the row is still there.
    remove.Restart();
    return MarkTransaction(transaction) && write.Commit() ? DocumentResult::kDone
                                                          : DocumentResult::kNotStored;
}

DocumentResult Documents::Copy(const Document& document, const std::string& file) {
    Sql row("SELECT content FROM document WHERE id = ?");
    if (!row.With(document.id).Next()) return DocumentResult::kGone;
    const std::string path = PlainPath(file.c_str());
    // In the same folder as the target, so that the rename stays within one file system and
    // replaces in one step. The process number keeps two programs from writing the same draft.
    const std::string draft = path + "-new" + std::to_string(getpid());
    // Starts as a failure, so that a failed write, which skips the rename, counts as one; a rename
    // that succeeds clears it. The removal reports into `none` and can't overwrite it.
    std::error_code error = std::make_error_code(std::errc::io_error), none;
    if (WriteFile(draft, row.Content(0))) std::filesystem::rename(draft, path, error);
    if (error) std::filesystem::remove(draft, none);
    return error ? DocumentResult::kNotWritten : DocumentResult::kDone;
}
