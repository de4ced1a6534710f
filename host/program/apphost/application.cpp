/*
 * Brings the commands, the forms library and the main frame up in a fixed order and takes them
 * down again. `g_frame` tells both functions whether the program runs, so a repeated start or end
 * does nothing. The end closes the company before anything else, because a refusal there has to
 * leave the rest standing.
 */
#include "host/program/apphost/application.h"

#include <memory>

#include "host/books/hostservices/frame.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/ground/baseruntime/initialisers.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/program/apphost/globalcommands.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/winapp.h"
#include "host/screen/screenengine/waitcursor.h"

namespace {

std::unique_ptr<CMainFrame> g_frame;  // there is one while the program runs

void StartFormsLibrary() {
    FormsLibrary& library = GetFormsLibrary();
    AfxGetModuleState()->m_hCurrentInstanceHandle = library.module;
    if (library.application) library.application->InitInstance();
    // A module that fails is logged and the others still start.
    for (const FormsModule& module : FormsModulesInOrder()) {
        HRESULT result = module.initialise();
        if (FAILED(result))
            KX_LOG(6, 5)("Initialiser %d failed: 0x%08X", int(module.order), uint32_t(result));
    }
}

void EndFormsLibrary() {
    const std::vector<FormsModule>& modules = FormsModulesInOrder();
    // Backwards, so that a module ends before those that were started ahead of it.
    for (auto module = modules.rbegin(); module != modules.rend(); ++module) {
        if (module->terminate) module->terminate();
    }
    StopTellingOfIdle();
    if (CWinApp* application = GetFormsLibrary().application) application->ExitInstance();
}

}  // namespace

void StartApplication() {
    if (g_frame) return;
    AddHostCommands();
    StartFormsLibrary();
    CNotifyInitMod initialised;
    CNotify<CNotifyInitMod>::NotifyAll(&initialised);
    g_frame = std::make_unique<CMainFrame>(GetKXClientWind());
    TellThatMainFrameIsCreated();
}

bool EndApplication() {
    if (!g_frame) return true;
    const WaitCursor wait;
    if (SystemIsOpen() && !CloseCompany()) return false;
    EndFormsLibrary();
    // StartApplication adds the host's commands again, so the map is emptied here.
    KXCommands.Clear();
    g_frame.reset();
    return true;
}
