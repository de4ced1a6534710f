#pragma once
// The pointer says "please wait" while one of these lives, except while the user is asked something.

#include "host/screen/screenengine/view.h"

class WaitCursor {
  public:
    WaitCursor() { GetEngineView().BusyChanged(true); }
    WaitCursor(const WaitCursor&) = delete;
    WaitCursor& operator=(const WaitCursor&) = delete;
    ~WaitCursor() { GetEngineView().BusyChanged(false); }
};
