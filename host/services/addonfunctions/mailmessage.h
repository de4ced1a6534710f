#pragma once
// An e-mail: with the forms of one or several transactions, or one that the program writes itself.

#include <memory>

#include "host/ground/base/functors.h"
#include "host/services/addonfunctions/outgoingmessage.h"
#include "host/services/mailclientlink/extendedmapimsg.h"

class CMailMessage : public COutgoingMessage {
  public:
    enum Occasion : int32_t { kNoOccasion = 0, kOverdue = 10, kAlmostDue = 11 };

    // Each is the caller's. Null: it can't be made, and the user was told why.
    static CMailMessage* Create() { return new CMailMessage; }
    static CMailMessage* Create(CTransaction* transaction);
    static CMailMessage* Create(const std::vector<uint32_t>& transactions, int32_t occasion);
    static CMailMessage* Create(const CStatementMessage& statement);  // without its file

    // Lists of addresses are parted by "," or ";".
    void SetTOAddress(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_mail.to = text; }
    void SetFromAddress(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_mail.from = text; }
    void SetCCAddresses(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_mail.cc = text; }
    void SetBccAddresses(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_mail.bcc = text; }
    void SetSubjectLine(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_mail.subject = text; }
    void SetCoverLetter(const Util::TString& text, CBFunctor0 = CBFunctor0()) { m_mail.body = text; }
    const Util::TString& GetSalutation() const { return m_salutation; }
    void SetEmailFormsWithAttachment(bool on);  // the transactions' own documents go along
    bool IsEmailTextFormatHTML() const;         // it may be more than plain text

    // An invoice that goes out without its window goes online first, if it is to; its message then has the
    // link.
    static void BringOnline(CTransaction& transaction);
    void AddStavnetLinkToCoverLetter(uint32_t recNum);  // the same for a letter that is written already

    HRESULT EditAndSend() override;
    HRESULT Send() override;
    HRESULT SendWithoutPreview(const Util::TString& to, const Util::TString& from,
                               const Util::TString& subject, const Util::TString& content);
    bool WasSent() const { return m_wasSent; }
    const MailFile& GetMail() const { return m_mail; }

    HRESULT FillMapiMessage(CExtendedMapiMsg& message) const;

  private:
    void SetSender();
    void Address(const CName& recipient);

    MailFile m_mail;
    Util::TString m_salutation;
    bool m_wasSent = false;
};
