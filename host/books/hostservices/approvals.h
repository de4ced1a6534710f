#pragma once
// May a part of the program start? Whoever can say no subscribes with Approve<ApproveLaunchFeature>.

#include <cstdint>

#include "host/ground/base/notify.h"

class ApproveLaunchFeature {
  public:
    ApproveLaunchFeature(int16_t whichFeature, int16_t whichAction = 0, bool mayTellUser = true)
        : feature(whichFeature), action(whichAction), tellUser(mayTellUser) {}
    // Failed: do not start; the approver has told the user.
    Util::Status ApproveAll() const { return Approve<ApproveLaunchFeature>::ApproveAll(this); }

    const int16_t feature, action;
    const bool tellUser;
};
