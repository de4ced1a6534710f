/*
 * Passes word of saves between programs through a table in the company file. A writer adds a row
 * for its change; a reader compares the file's version, fetches the rows above the last number it
 * has seen and calls the function registered for their kind. StartReadingChanges sets both marks
 * and has to run before ReadForeignChanges.
 */
#include "host/books/storekernel/changelog.h"

#include <vector>

#include "host/books/storekernel/companyusers.h"
#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/filecare.h"

namespace {

const CompanySchema kNotes(
    "CREATE TABLE IF NOT EXISTS change_note(id INTEGER PRIMARY KEY, user INTEGER NOT NULL, "
    "what INTEGER NOT NULL, kind INTEGER NOT NULL, place INTEGER NOT NULL, record INTEGER NOT NULL)");

using Reader = void (*)(const CompanyChange& change);
Reader g_readers[size_t(ChangeOf::kReaders)];

int64_t g_fileVersion = 0;  // up to where this program has read
int64_t g_lastNote = 0;

}  // namespace

ForeignChangeReader::ForeignChangeReader(ChangeOf what, Reader read) {
    g_readers[size_t(what)] = read;
}

void StartReadingChanges() {
    // Alone, nobody needs the old notes. The newest stays, so that the numbers go on. A file that lacks its
    // latest saves isn't written to until somebody saves.
    if (!CompanyUsers::OthersAreHere() && !CompanyLacksLatestSaves()) {
        Sql("DELETE FROM change_note WHERE id < (SELECT max(id) FROM change_note)").Run();
    }
    // The version comes first: a save between the two steps then makes the next reading look
    // again, instead of leaving its note unread until a later save.
    g_fileVersion = CompanyFile::Current()->ForeignVersion();
    Sql last("SELECT coalesce(max(id), 0) FROM change_note");
    g_lastNote = last.Next() ? last.Int(0) : 0;
}

void NoteChange(const CompanyChange& change) {
    if (!CompanyUsers::OthersAreHere()) return;
    Sql("INSERT INTO change_note(user, what, kind, place, record) VALUES(?, ?, ?, ?, ?)")
        .With(CompanyUsers::Self(), change.what, change.kind, change.group, change.recNum)
        .Run();
}

std::string WhoElseNoted(const CompanyChange& change) {
    Sql last(
        "SELECT user FROM change_note WHERE what = ? AND kind = ? AND place = ? AND record = ? "
        "ORDER BY id DESC LIMIT 1");
    const bool isNoted = last.With(change.what, change.kind, change.group, change.recNum).Next();
    // Only the newest note counts: if it is ours, an earlier one by somebody else still gives an
    // empty text.
    return isNoted && last.Int(0) != CompanyUsers::Self() ? CompanyUsers::Name(int32_t(last.Int(0))) : "";
}

bool ReadForeignChanges() {
    CompanyFile* company = CompanyFile::Current();
    // The version mark stays as it was, so what is put off during a write is found afterwards.
    if (!company || company->IsWriting()) return false;
    int64_t version = company->ForeignVersion();
    if (version == g_fileVersion) return false;
    g_fileVersion = version;

    // Collected first, so that the query has ended before a reader runs, which may query or save.
    std::vector<CompanyChange> changes;
    Sql notes("SELECT id, user, what, kind, place, record FROM change_note WHERE id > ? ORDER BY id");
    for (notes.With(g_lastNote); notes.Next();) {
        // Our own notes move the mark too: from 10, ours as 11 and another's as 12 take it to 12,
        // with one change to hand over.
        g_lastNote = notes.Int(0);
        if (notes.Int(1) == CompanyUsers::Self()) continue;
        changes.push_back(
            {ChangeOf(notes.Int(2)), int32_t(notes.Int(3)), int32_t(notes.Int(4)), uint32_t(notes.Int(5))});
    }
    for (const CompanyChange& change : changes) {
        if (change.what < ChangeOf::kReaders && g_readers[size_t(change.what)]) {
            g_readers[size_t(change.what)](change);
        }
    }
    return !changes.empty();
}
