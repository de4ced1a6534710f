#pragma once
// Forms that wait to be sent: they are marked to be e-mailed or mailed later.

#include "host/books/postingkernel/sendforms.h"
#include "host/ground/base/ids.h"

class SendFormsMessageHelper {
  public:
    static constexpr int32_t kAnyMessage = -1;
    static bool IsMessagePending(uint32_t recNum, TViewType view, int32_t type);
};
