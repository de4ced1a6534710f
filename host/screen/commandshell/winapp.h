#pragma once
// The forms library as the program starts, idles and ends it, and what it may ask to be told of.

#include "host/ground/base/system.h"

class CMainFrame;
class CWnd;

struct AFX_MODULE_STATE {
    HINSTANCE m_hCurrentInstanceHandle = nullptr;
};
AFX_MODULE_STATE* AfxGetModuleState();  // of the forms library

struct CWinThread {
    CWnd* m_pMainWnd = nullptr;
};

class CWinApp : public CWinThread {
  public:
    virtual ~CWinApp() = default;
    virtual BOOL InitInstance() { return true; }
    virtual BOOL OnIdle(int32_t) { return false; }  // true: wants more idle time
    virtual int32_t ExitInstance() { return 0; }
};

// Once, when the main frame exists; at once when it does already.
void TellMeWhenTheMainFrameIsCreated(void (*callback)(CMainFrame* frame));
// Calls app->OnIdle whenever the message loop is idle and nothing modal is open.
void TellMeWhenNonModalIdle(CWinApp* app);

// By the program's start and end.
void TellThatMainFrameIsCreated();
void StopTellingOfIdle();
