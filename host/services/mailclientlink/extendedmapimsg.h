#pragma once
// Hands a finished message over to the desktop's mail program, through the out box.

#include "host/ground/base/system.h"
#include "host/services/mailclientlink/mailfile.h"

class CExtendedMapiMsg {
  public:
    MailFile mail;

    HRESULT Send() const;  // kErrNoMailAddress: one is missing or can't be right; kErrFailure: not written
    HRESULT OnMapiMessageSendWithoutAttachments();
};

void TellWhyNotSent(HRESULT code);
