/*
 * Reads a transaction's documents once, on construction, and lends out pointers into that list,
 * which end with the object.
 */
#include "host/services/docvault/docvault.h"

#include "host/documents/postingmodel/transaction.h"

TxnAttachmentContext::TxnAttachmentContext(const CTransaction& txn)
    : m_records(Documents::Of(txn.GetRecNum())) {}

bool TxnAttachmentContext::GetListFromLocalStorage(std::vector<AttachmentRecord*>& records) {
    records.clear();
    for (AttachmentRecord& record : m_records) records.push_back(&record);
    return true;
}
