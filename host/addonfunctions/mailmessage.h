/*
 * Collects recipient, subject and body as text and copies them into an extended MAPI message on
 * request. The setters only store, so they have to run before FillMapiMessage, which overwrites
 * those three members and leaves the rest alone.
 */
#pragma once
// An e-mail that the program writes.

#include <memory>

#include "host/base/functors.h"
#include "host/mailclientlink/extendedmapimsg.h"

class CMailMessage {
  public:
    static CMailMessage* Create() { return new CMailMessage; }  // empty; the caller's

    void SetTOAddress(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_recipient = text; }
    void SetSubjectLine(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_subject = text; }
    void SetCoverLetter(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_body = text; }

    HRESULT FillMapiMessage(CExtendedMapiMsg& message) const {
        message.recipient = m_recipient;
        message.subject = m_subject;
        message.body = m_body;
        return kOk;
    }

  private:
    Util::TString m_recipient, m_subject, m_body;
};
