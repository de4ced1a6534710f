#pragma once
// When and how a stored transaction was sent to its customer. Nothing is sent yet, and this says so.

#include "host/commonkit/datetype.h"

enum QUORELMessageType : int32_t { kNeverSent = -1, kSentByMail = 0, kSentByFax = 1, kSentOnPaper = 2 };

class TransactionSendForms {
  public:
    int32_t GetLastSentMessageType() const { return kNeverSent; }
    DateType32 GetSentDate(QUORELMessageType) const { return {}; }
    uint32_t GetUploadTimeStamp() const { return 0; }  // 0: never uploaded
};
