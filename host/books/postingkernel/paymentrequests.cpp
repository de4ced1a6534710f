/*
 * Remembers which requests were noted for a transaction: a row in the table means yes, none means
 * no, and the rows are declared to go with their master.
 */
#include "host/books/postingkernel/paymentrequests.h"

#include "host/books/storekernel/companyfile.h"

static const CompanySchema kRequests(
    "CREATE TABLE IF NOT EXISTS payment_request(master INTEGER REFERENCES master(id) ON DELETE CASCADE, "
    "kind INTEGER NOT NULL, PRIMARY KEY(master, kind))");

bool IsRequested(uint32_t master, PaymentRequest request) {
    Sql asked("SELECT 1 FROM payment_request WHERE master = ? AND kind = ?");
    return asked.With(master, int32_t(request)).Next();
}

// Noting the same request again changes nothing, as the primary key leaves it one row.
void NoteRequest(uint32_t master, PaymentRequest request) {
    WriteTransaction write;
    Sql("INSERT OR IGNORE INTO payment_request (master, kind) VALUES (?, ?)")
        .With(master, int32_t(request))
        .Run();
    write.Commit();
}
