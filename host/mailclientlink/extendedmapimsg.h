#pragma once
// Hands a finished message to the desktop's mail program. No mail can be sent yet, and the user is told so.

#include "host/base/tstring.h"
#include "host/hostresources/hosttexts.h"
#include "host/screenengine/messages.h"

class CExtendedMapiMsg {
  public:
    Util::TString recipient, subject, body;

    HRESULT OnMapiMessageSendWithoutAttachments() {
        KXInfoMsgO(0, KX_HERE, "E-mail can't be sent from here yet.");
        return kErrFailure;
    }
};
