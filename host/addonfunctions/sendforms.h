#pragma once
// Forms that wait to be sent. Nothing is sent yet, so none does.

#include <cstdint>

#include "host/base/ids.h"

class SendFormsMessageHelper {
  public:
    static constexpr int32_t kAnyMessage = -1;
    static bool IsMessagePending(uint32_t /*master*/, TViewType, int32_t /*message*/) { return false; }
};
