/*
 * Sends the collected messages in their order. A failure does not stop the batch: it is logged,
 * the first one becomes the result, and the list is emptied either way.
 */
#include "host/addonfunctions/messagebatchuploader.h"

#include "host/baseruntime/ops.h"

HRESULT CMessageBatchUploader::BatchSend() {
    HRESULT result = kOk;
    for (const Message& each : m_messages) {
        const HRESULT sent = each.message->Send();
        if (SUCCEEDED(sent)) {
            if (each.whenSent) each.whenSent();
            continue;
        }
        KX_LOG(4, 5)("A message of a batch was not sent: 0x%08X", uint32_t(sent));
        if (SUCCEEDED(result)) result = sent;
    }
    m_messages.clear();
    return result;
}
