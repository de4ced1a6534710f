#pragma once
// Says which items a refused save would have taken below zero. The report is not built yet: the user hears
// that it isn't there.

#include <vector>

#include "host/books/hostservices/appmsg.h"
#include "host/documents/postingmodel/stockshortage.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

class NegativeInventoryDelayedMessage : public AppMsg {
  public:
    explicit NegativeInventoryDelayedMessage(const std::vector<NegativeInventoryTarget>&) {}
    void ProcessMsg() override { KXInfoMsgO(0, KX_HERE, kInfoNoReport); }
};
