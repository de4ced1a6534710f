/*
 * Hands one application object and its module handle to the forms library during static
 * initialization: the initializer of kHandedIn runs HandIn before anything calls into the library.
 * Idle work starts from the application's OnIdle.
 */
#include "src/framework/module.h"

#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "src/framework/idleprocessing.h"

HINSTANCE GetTabrixInstance() {
    static const HINSTANCE module = NewModule("tabrix", ProgramResourceFolder("forms"));
    return module;
}

BOOL CDllWinApp::InitInstance() {
    TellMeWhenNonModalIdle(this);
    return true;
}

BOOL CDllWinApp::OnIdle(int32_t count) {
    BOOL wantsMore = CWinApp::OnIdle(count);
    // The base class still has idle work of its own while it returns true, so ours waits for its
    // last turn.
    if (!wantsMore) StartIdleWork();
    return wantsMore;
}

namespace {

bool HandIn() {
    static CDllWinApp theApp;
    GetFormsLibrary().application = &theApp;
    GetFormsLibrary().module = GetTabrixInstance();
    return true;
}
const bool kHandedIn = HandIn();

}  // namespace
