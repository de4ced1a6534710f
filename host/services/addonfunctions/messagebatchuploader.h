#pragma once
// Messages that are sent together. What was not sent is dropped with the batch.

#include <functional>
#include <memory>
#include <vector>

#include "host/services/addonfunctions/mailmessage.h"

// While many transactions are saved or sent in one go, nobody is asked about a single one.
class BatchTxnMode {
  public:
    BatchTxnMode() { ++s_depth; }
    BatchTxnMode(const BatchTxnMode&) = delete;
    BatchTxnMode& operator=(const BatchTxnMode&) = delete;
    ~BatchTxnMode() { --s_depth; }
    friend bool IsBatchTxnMode();

  private:
    static inline int32_t s_depth = 0;
};
inline bool IsBatchTxnMode() {
    return BatchTxnMode::s_depth > 0;
}

class CMessageBatchUploader {
  public:
    void AddToSendMessage(std::unique_ptr<CMailMessage> message, std::function<void()> whenSent = {}) {
        m_messages.push_back({std::move(message), std::move(whenSent)});
    }
    HRESULT BatchSend();  // all that can be; negative: the first failure, and the user was told

  private:
    struct Message {
        std::unique_ptr<CMailMessage> message;
        std::function<void()> whenSent;
    };
    std::vector<Message> m_messages;
};
