#include "host/books/hostservices/frame.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "host/ground/base/window.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/codes.h"

struct FormWinTag;

namespace {

constexpr int32_t kDelete = 135, kTransfer = 563, kStopPayment = 703;

// What a window does with its menus; the tests set it.
struct FakeForm {
    FormWinTag* none = nullptr;  // as with every window that is no form
    std::function<void(SetMenuStateTag*)> setMenuState;
    int32_t handles = 0, lastCommand = 0;
    int32_t layout = 0;
};

LRESULT FormProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* form = static_cast<FakeForm*>(GetWindowLongPtrA(window, 0));
    if (message == kWmDescribe) {
        *reinterpret_cast<WindowDescription*>(lParam) = {kFormWindow, form->layout, nullptr};
        return 1;
    }
    if (message != kWmFormEvent) return 0;
    if (wParam == kFormMenuState && form->setMenuState) {
        form->setMenuState(reinterpret_cast<SetMenuStateTag*>(lParam));
    }
    if (wParam != kFormMenuCommand) return 0;
    form->lastCommand = int32_t(lParam);
    return form->lastCommand == form->handles;
}

int g_opened = 0;
int32_t OpenTransfer(const CArguments&, const KXCommandMap*) {
    ++g_opened;
    return kOk;
}

class Frame : public testing::Test {
  protected:
    HWND Open(FakeForm& form) {
        return m_windows.emplace_back(NewHostWindow(GetKXClientWind(), &FormProcedure, &form));
    }
    void TearDown() override {
        for (HWND window : m_windows) FreeHostWindow(window);
        KXCommands.Clear();
    }
    const MenuLine* Line(HMENU menu, int32_t item) {
        for (const MenuLine& line : menu->lines) {
            if (line.item == item) return &line;
        }
        return nullptr;
    }
    HMENU Menu(int16_t offset) {
        for (HMENU menu : GetMenuBar()) {
            if (menu->offset == offset) return menu;
        }
        return nullptr;
    }

    CMainFrame frame{GetKXClientWind()};
    std::vector<HWND> m_windows;
};

TEST_F(Frame, FindsHiddenWindowsButListsOnlyOpenOnes) {
    FakeForm invoice, transfer;
    invoice.layout = 600;
    transfer.layout = 22600;
    HWND first = Open(invoice), second = Open(transfer);
    EXPECT_EQ(WMFrontWindow(), second);
    EXPECT_EQ(WMNextWindow(second), first);
    EXPECT_EQ(GetOpenWindowList()->GetNumItems(), 2);

    CKXOpenWinDlg* bar = frame.GetBarWithID(kOpenWindowsBar);
    ShowWindow(second, kShowHide);
    bar->PerfAddHiddenTabrix(second);
    EXPECT_EQ(WMFrontWindow(), first);
    EXPECT_EQ(FindOurWindow(kFormWindow, 22600, nullptr), second);
    EXPECT_EQ(FindOurWindow(kFormWindow, 700, nullptr), nullptr);
    EXPECT_EQ(GetOpenWindowList()->GetNumItems(), 1);
    EXPECT_EQ(bar->PerfGetHiddenTabrixList(), std::list<HWND>{second});

    bar->PerfRemoveHiddenTabrix(second);
    ChooseWindow(second);
    EXPECT_EQ(WMFrontWindow(), second);
    EXPECT_EQ(GetOpenWindowList()->GetItem(0), second);
}

TEST_F(Frame, HasNoFrontWindowOnceAllAreClosed) {
    EXPECT_EQ(WMFrontWindow(), nullptr);
    FakeForm form;
    HWND window = Open(form);
    FreeHostWindow(window);
    EXPECT_EQ(WMFrontWindow(), nullptr);
    EXPECT_EQ(WMNextWindow(window), nullptr);
}

TEST_F(Frame, FrontWindowNamesAndEnablesItsMenuItems) {
    FakeForm form;
    form.setMenuState = [](SetMenuStateTag* state) {
        if (state->menuOffset != MenuGetEditOffset()) return;
        GlueEnableMenuItem(state->menu, kDelete);
        MenuReplaceItem(nullptr, kDelete, 209, state->menu, true, "Transfer");
        MenuInsertItem(nullptr, 219, 137, 2);
        MenuInsertItem(nullptr, 219, 137, 2);
    };
    Open(form);
    HMENU edit = Menu(MenuGetEditOffset());
    ASSERT_NE(edit, nullptr);
    PrepareMenu(edit);
    EXPECT_STREQ(Line(edit, kDelete)->text, "&Delete Transfer");
    EXPECT_TRUE(Line(edit, kDelete)->isEnabled);
    EXPECT_FALSE(Line(edit, 393)->isEnabled);
    EXPECT_EQ(std::ranges::count(edit->lines, kStopPayment, &MenuLine::item), 1);
    EXPECT_EQ(std::ranges::find(edit->lines, kStopPayment, &MenuLine::item)[1].item, 137);

    form.setMenuState = nullptr;  // another window in front
    PrepareMenu(edit);
    EXPECT_STREQ(Line(edit, kDelete)->text, "&Delete Transaction");
    EXPECT_FALSE(Line(edit, kDelete)->isEnabled);
    EXPECT_EQ(Line(edit, kStopPayment), nullptr);
}

TEST_F(Frame, ItemsOfWindowsThatDoNotExistYetAreNotOffered) {
    EXPECT_EQ(Line(Menu(kMenuBanking), kTransfer), nullptr);

    KXCommands.Add(new KXGenericCommand(nullptr, "transfer", &OpenTransfer));
    HMENU banking = Menu(kMenuBanking);
    PrepareMenu(banking);
    ASSERT_NE(Line(banking, kTransfer), nullptr);
    EXPECT_FALSE(Line(banking, kTransfer)->isEnabled) << "no company is open";

    WindowDoCommand(nullptr, kTransfer, 1);
    EXPECT_EQ(g_opened, 1);
    FakeForm form;
    form.handles = kTransfer;
    WindowDoCommand(Open(form), kTransfer, 1);
    EXPECT_EQ(form.lastCommand, kTransfer);
    EXPECT_EQ(g_opened, 1) << "the window has dealt with it";
}

}  // namespace
