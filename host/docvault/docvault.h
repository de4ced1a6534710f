#pragma once
// Documents attached to transactions. None can be attached yet: the dialog says so and the list is empty.

#include <cstdint>
#include <vector>

class CTransaction;
class AttachmentRecord;  // one document

class AttachDialogForm {
  public:
    // Modal. Tells whether documents are attached; leaves the answer alone when nothing was changed.
    static void Display(CTransaction* txn, uint8_t& hasAttachments);
};

class TxnAttachmentContext {
  public:
    explicit TxnAttachmentContext(const CTransaction&) {}
    bool GetListFromLocalStorage(std::vector<AttachmentRecord*>& records);  // they stay this object's
};

class DocManUtil {
  public:
    // Hints before a new transaction window and after attaching; there is nothing to hint at.
    static void ShowOneTimeMessage() {}
    static void ShowBeforeAfterMessage() {}
};
