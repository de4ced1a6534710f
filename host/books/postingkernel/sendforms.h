#pragma once
// When and how a stored transaction went out to its customer. Sending is no change of the transaction: it is
// stored at once, by whoever has sent it.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"

class MasterType;

enum QUORELMessageType : int32_t { kNeverSent = -1, kSentByMail = 0, kSentByFax = 1, kSentOnPaper = 2 };

class TransactionSendForms {
  public:
    explicit TransactionSendForms(const MasterType& master) : m_master(master) {}

    bool WasSentBefore(QUORELMessageType type) const { return !GetSentDate(type).IsZero(); }
    int32_t GetLastSentMessageType() const;
    DateType32 GetSentDate(QUORELMessageType type) const;  // the last time; zero: never in that way
    uint32_t GetUploadTimeStamp() const { return 0; }      // by design no service takes uploads

    // Now, and the stored transaction no longer waits to go out in that way. False: it could not be stored,
    // or nothing was sent.
    bool NoteSent(QUORELMessageType type);

  private:
    const MasterType& m_master;
};

// One that is marked to be sent later.
struct FormToSend {
    uint32_t recNum = 0;
    TViewType view = TVIEW_ANY;
    QUORELMessageType type = kNeverSent;
    Util::TString document;  // its number
    int32_t name = 0;        // of the customer or vendor
};
std::vector<FormToSend> FormsToSend();  // by date
bool DontSendLater(const FormToSend& form);
