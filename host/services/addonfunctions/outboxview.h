#pragma once
// The window of what waits to go out: forms that are marked to be sent later, and messages in the out box.

#include "host/ground/base/ids.h"

class CMessageOutBoxView {
  public:
    // It offers to send the forms of these kinds only. The open one comes to the front.
    static void Show(TViewBitset kinds);
};
