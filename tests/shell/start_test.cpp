#include <gtest/gtest.h>

#include "host/books/hostservices/notifications.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/winapp.h"

namespace {

std::string g_order;

struct Library : CWinApp {
    BOOL InitInstance() override {
        g_order += AfxGetModuleState()->m_hCurrentInstanceHandle ? "library " : "library without resources ";
        TellMeWhenTheMainFrameIsCreated([](CMainFrame* frame) { g_order += frame ? "frame " : "no frame "; });
        TellMeWhenNonModalIdle(this);
        return true;
    }
    BOOL OnIdle(int32_t) override { return ++idleCalls, false; }
    int32_t ExitInstance() override { return g_order += "gone ", 0; }
    int idleCalls = 0;
};

// Handed in the wrong way round.
const FormsInitialiser kLater(
    FormsInitialiser::kTransferForm, [] { g_order += "transfer "; }, [] { g_order += "transfer ends "; });
const FormsInitialiser kFirst(
    FormsInitialiser::kTEdit, [] { g_order += "edit "; }, [] { g_order += "edit ends "; });

struct Initialised : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override { g_order += "told "; }
};

TEST(Application, StartsAndEndsInOrder) {
    Library library;
    CWinApp* own = std::exchange(GetFormsLibrary().application, &library);
    Initialised initialised;

    StartApplication();
    StartApplication();
    EXPECT_EQ(g_order, "library edit transfer told frame ");
    EXPECT_NE(UIGetMainFrame(), nullptr);
    EXPECT_TRUE(KXCommands.Exists("kxw:manage_accb"));

    for (int turn = 0; turn < 2; ++turn) ScriptThread::Step([] {});
    EXPECT_GT(library.idleCalls, 0);

    g_order.clear();
    ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    EXPECT_EQ(g_order, "transfer ends edit ends gone ");
    EXPECT_EQ(UIGetMainFrame(), nullptr);
    EXPECT_FALSE(KXCommands.Exists("kxw:manage_accb"));
    GetFormsLibrary().application = own;
}

}  // namespace
