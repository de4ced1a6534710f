/*
 * Changes single columns of stored lines and has Count raise the write counts, by which a copy
 * read earlier can be told from what is stored now. Count also notes the change in the company's
 * log and collects the transaction. The setters and Count belong inside one write transaction;
 * Tell follows its commit and tells each transaction once, however many of its lines changed.
 */
#include "host/books/postingkernel/changedlines.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/links.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"

void ChangedLines::SetIsReimb(uint32_t line, ReimbType state) {
    Sql("UPDATE line SET billable = ? WHERE id = ?").With(state, line).Run();
    Count(line);
}

// A record number of 0 is stored as NULL. IS NOT compares NULL like a value, so a line that has
// the name already returns no row and isn't counted as changed.
void ChangedLines::SetName(uint32_t line, const CName& name) {
    Sql store(
        "UPDATE line SET name = nullif(?1, 0) WHERE id = ?2 AND name IS NOT nullif(?1, 0) RETURNING id");
    if (store.With(name.GetRecNum(), line).Next()) Count(line);
}

void ChangedLines::Unlink(uint32_t line) {
    Sql("UPDATE line SET linkedLine = 0, linkedView = 0, linkType = 0 WHERE id = ?").With(line).Run();
    Count(line);
}

void ChangedLines::SetOnlineLink(uint32_t master, const Util::TString& link, bool isCurrent) {
    Sql("UPDATE master SET eInvoiceLink = ?, onlineInvoice = ? WHERE id = ?")
        .With(link, isCurrent, master)
        .Run();
    // The link belongs to the whole transaction, so its line at place 0 stands for it in Count.
    Sql source("SELECT id FROM line WHERE master = ? AND place = 0");
    if (source.With(master).Next()) Count(uint32_t(source.Int(0)));
}

void ChangedLines::Count(uint32_t line) {
    Sql row("SELECT master, view FROM line WHERE id = ?");
    if (!row.With(line).Next()) return;
    const auto master = uint32_t(row.Int(0));
    NoteChange({ChangeOf::kTransaction, kTransChanged, int32_t(row.Int(1)), master});
    // Place 0 is raised along with the changed line, so a change to any line also shows on the
    // transaction's first one. If the changed line is itself at place 0, it still rises by one
    // only.
    Sql("UPDATE line SET writeCount = writeCount + 1 WHERE master = ? AND (place = 0 OR id = ?)")
        .With(master, line)
        .Run();
    m_masters.insert(master);
}

void ChangedLines::Tell() const {
    for (uint32_t master : m_masters) TellChangedFromOutside(master);
}
