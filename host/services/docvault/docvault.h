#pragma once
// What the forms call about the documents of a transaction.

#include "host/services/docvault/documents.h"

class CTransaction;
using AttachmentRecord = Document;

class AttachDialogForm {
  public:
    // Modal, for a stored transaction. Tells whether it has documents when the user has finished.
    static void Display(CTransaction* txn, uint8_t& hasAttachments);
};

class TxnAttachmentContext {
  public:
    explicit TxnAttachmentContext(const CTransaction& txn);
    bool GetListFromLocalStorage(std::vector<AttachmentRecord*>& records);  // they stay this object's

  private:
    std::vector<AttachmentRecord> m_records;
};

class DocManUtil {
  public:
    // Hints before a new transaction window and after attaching; there is nothing to hint at.
    static void ShowOneTimeMessage() {}
    static void ShowBeforeAfterMessage() {}
};
