#pragma once
// Says which items a refused save would have taken below zero. The report is not built yet: the user hears
// that it isn't there.

#include <vector>

#include "host/hostresources/hosttexts.h"
#include "host/hostservices/appmsg.h"
#include "host/postingmodel/stockshortage.h"
#include "host/screenengine/messages.h"

class NegativeInventoryDelayedMessage : public AppMsg {
  public:
    explicit NegativeInventoryDelayedMessage(const std::vector<NegativeInventoryTarget>&) {}
    void ProcessMsg() override { KXInfoMsgO(0, KX_HERE, kInfoNoReport); }
};
