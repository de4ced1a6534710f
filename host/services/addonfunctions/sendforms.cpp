#include "host/services/addonfunctions/sendforms.h"

#include "host/books/postingkernel/mastertype.h"

bool SendFormsMessageHelper::IsMessagePending(uint32_t recNum, TViewType view, int32_t type) {
    const MasterType master(recNum, kFeatureLookOnly, view);
    const bool isMail = master.GetToBeSent() == 1, isPaper = master.GetToBeMailed();
    return (isMail && (type == kAnyMessage || type == kSentByMail)) ||
           (isPaper && (type == kAnyMessage || type == kSentOnPaper));
}
