#pragma once
// The forms library as a module: every form loads its layouts, texts and pictures through this instance.

#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/winapp.h"

HINSTANCE GetTabrixInstance();

// The library towards the program, which starts it, lets it work while nobody types, and ends it. There is
// one.
class CDllWinApp : public CWinApp {
  public:
    BOOL InitInstance() override;
    BOOL OnIdle(int32_t count) override;
};
