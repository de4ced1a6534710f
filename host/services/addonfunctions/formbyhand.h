#pragma once
// Forms that somebody faxes or posts. No service does it from here: the form goes into the out box as a PDF
// file, beside it a note of where it goes.

#include "host/ground/base/tstring.h"
#include "host/services/addonfunctions/outgoingmessage.h"

class CFormByHand : public COutgoingMessage {
  public:
    HRESULT EditAndSend() override;
    HRESULT Send() override;

  protected:
    CFormByHand(QUORELMessageType type, const Util::TString& to) : m_type(type), m_to(to) {}

  private:
    class Window;
    bool IsFax() const { return m_type == kSentByFax; }

    const QUORELMessageType m_type;
    Util::TString m_to, m_note;  // a number or an address; whatever else the sender should know
    bool m_wasSent = false;
};

// Each is the caller's. Null: the form can't be made into a PDF file.
class CFaxMessage : public CFormByHand {
  public:
    static CFaxMessage* Create(CTransaction* transaction);
    static CFaxMessage* Create(const CStatementMessage& statement);   // without its file
    static HRESULT ValidateToFaxNumber(const Util::TString& number);  // negative: nobody can dial it

  private:
    using CFormByHand::CFormByHand;
};

class CPaperMailMessage : public CFormByHand {
  public:
    static CPaperMailMessage* Create(CTransaction* transaction, bool batch);
    // Negative refuses the save of an invoice that is marked to be mailed. Nothing stands against it here.
    static HRESULT Validate(CTransaction*) { return kOk; }

  private:
    using CFormByHand::CFormByHand;
};
