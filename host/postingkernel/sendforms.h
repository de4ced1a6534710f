#pragma once
// When and how a stored transaction went out to its customer. Sending is no change of the transaction: it is
// stored at once, by whoever has sent it.

#include "host/commonkit/datetype.h"

class MasterType;

enum QUORELMessageType : int32_t { kNeverSent = -1, kSentByMail = 0, kSentByFax = 1, kSentOnPaper = 2 };

class TransactionSendForms {
  public:
    explicit TransactionSendForms(const MasterType& master) : m_master(master) {}

    bool IsSendFormsDataExists() const { return GetLastSentMessageType() != kNeverSent; }
    bool WasSentBefore(QUORELMessageType type) const { return !GetSentDate(type).IsZero(); }
    int32_t GetLastSentMessageType() const;
    DateType32 GetSentDate(QUORELMessageType type) const;  // the last time; zero: never in that way
    uint32_t GetUploadTimeStamp() const { return 0; }      // there is no service to upload it to

    bool NoteSent(QUORELMessageType type);  // now; false: it could not be stored, or nothing is to be sent

  private:
    const MasterType& m_master;
};
