#pragma once
// The maker's offer to pay foreign vendors. It is off by design: nothing is advertised here.

#include "host/ground/base/tstring.h"

struct LinkMsgTag;

class XSellForeignPayments {
  public:
    static bool CanXSellForeignPayments() { return false; }
    static bool UpdateLinkInfo(LinkMsgTag*, const Util::TString& /*text*/, const char* /*source*/) {
        return false;
    }
};
