/*
 * Checks a message's addresses, turns it into text and puts that into the out box as an .eml file.
 * The check has to come first, because MailFile::Text writes addresses into the headers as they
 * stand.
 */
#include "host/services/mailclientlink/extendedmapimsg.h"

#include <algorithm>

#include "host/documents/postingmodel/codes.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/mailclientlink/outbox.h"

namespace {

bool AreLegal(const std::string& addresses) {
    return std::ranges::all_of(MailAddresses(addresses), IsMailAddress);
}

}  // namespace

HRESULT CExtendedMapiMsg::Send() const {
    const bool isAddressed = !MailAddresses(mail.to).empty() && AreLegal(mail.to) && AreLegal(mail.cc) &&
                             AreLegal(mail.bcc) && (mail.from.empty() || IsMailAddress(mail.from));
    if (!isAddressed) return kErrNoMailAddress;
    return OutBox::Put(mail.subject, ".eml", mail.Text()).empty() ? kErrFailure : kOk;
}

HRESULT CExtendedMapiMsg::OnMapiMessageSendWithoutAttachments() {
    // The attachments are gone for good, so a later Send goes without them too.
    mail.attachments.clear();
    return Send();
}

void TellWhyNotSent(HRESULT code) {
    constexpr int16_t kTextAddress = 20, kTextNotWritten = 21;
    const Util::TString text =
        HostText(kTextsMail, code == kErrNoMailAddress ? kTextAddress : kTextNotWritten);
    KXWarnMsgO(0, KX_HERE, text, false, OutBox::Folder().c_str());
}
