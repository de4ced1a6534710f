/*
 * Sends the queued messages in order and carries on past failures. The first failure becomes the
 * result, and one warning at the end names what stayed behind.
 */
#include "host/services/addonfunctions/messagebatchuploader.h"

#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

HRESULT CMessageBatchUploader::BatchSend() {
    constexpr int16_t kTextNotSent = 51;
    HRESULT result = kOk;
    std::string notSent;
    for (const Message& each : m_messages) {
        const HRESULT sent = each.message->Send();
        if (SUCCEEDED(sent)) {
            if (each.whenSent) each.whenSent();
            continue;
        }
        if (SUCCEEDED(result)) result = sent;
        // A message without files is named by its subject, others by their first file.
        const auto& forms = each.message->GetFiles();
        notSent += "\n" + (forms.empty() ? each.message->GetMail().subject : forms.front().name);
    }
    m_messages.clear();
    if (FAILED(result)) KXWarnMsgO(0, KX_HERE, HostText(kTextsMail, kTextNotSent), false, notSent.c_str());
    return result;
}
