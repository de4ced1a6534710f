#include <gtest/gtest.h>

#include <deque>
#include <filesystem>

#include "host/books/hostservices/frame.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/codes.h"

struct FormWinTag;

namespace {

struct Window {
    FormWinTag* none;  // as with every window that is no form
    int32_t view;
};
std::deque<Window> g_windows;
std::vector<int32_t> g_opened;

LRESULT SaveItself(HWND window, UINT message, WPARAM event, LPARAM);

struct OpenView : BatchCommand {
    explicit OpenView(int32_t which) : BatchCommand(kBatchNewTransaction), view(which) {}
    void Execute() override {
        g_opened.push_back(view);
        NewHostWindow(GetKXClientWind(), &SaveItself, &g_windows.emplace_back(Window{nullptr, view}));
    }
    void GetReadWriteInfo(void*& data, int32_t& size) override {
        data = &view;
        size = sizeof view;
    }
    BatchCommand* NewAndCopy() const override { return new OpenView(*this); }
    int32_t view;
};

struct Handler : BatchHandler {
    Handler() : BatchHandler(kBatchNewTransaction) {}
    BatchCommand* CreateCommand(int16_t detail) override { return new OpenView(detail); }
};

LRESULT SaveItself(HWND window, UINT message, WPARAM event, LPARAM) {
    if (message == kWmFormEvent && event == kFormSaveDesktop) {
        OpenView reopen(static_cast<Window*>(GetWindowLongPtrA(window, 0))->view);
        SaveWindowRestoreInfo(window, kBatchNewTransaction, &reopen);
    }
    return 0;
}

void CloseWindows() {
    CNotifyKXCloseAllWindows closing;
    CNotify<CNotifyKXCloseAllWindows>::NotifyAll(&closing);
    for (HWND window : WindowsFrontToBack(GetKXClientWind())) FreeHostWindow(window);
}

struct Desktop : testing::Test {
    std::string path =
        std::filesystem::temp_directory_path() / ("desktop" + std::to_string(getpid()) + ".company");
    CMainFrame frame{GetKXClientWind()};
    Handler handler;

    void SetUp() override { ASSERT_EQ(CompanyFile::Create(path.c_str()), CompanyOpenResult::kOpened); }
    void TearDown() override {
        CloseWindows();
        CompanyFile::Close();
        std::filesystem::remove(path);
    }
    static std::vector<int32_t> OpenedNextTime() {
        CloseWindows();
        g_opened.clear();
        RestoreDesktop();
        return g_opened;
    }
};

TEST_F(Desktop, OpensTheWindowsOfLastTimeInTheirOrder) {
    RestoreDesktop();
    EXPECT_TRUE(g_opened.empty());
    OpenView(4).Execute();
    OpenView(26).Execute();
    ShowWindow(WMFrontWindow(), kShowMaximise);
    OpenView(7).Execute();
    ShowWindow(WMFrontWindow(), kShowHide);  // kept by its form after closing

    EXPECT_EQ(OpenedNextTime(), (std::vector<int32_t>{4, 26}));
    EXPECT_EQ(GetShowState(WMFrontWindow()), kShowMaximise);
    EXPECT_FALSE(InRestoreDesktop());
}

// Who only looks at such a company changes nothing in it.
TEST_F(Desktop, IsNotKeptInACompanyThatLacksItsLatestSavesUntilSomethingIsSaved) {
    RestoreDesktop();
    OpenView(4).Execute();
    EXPECT_EQ(OpenedNextTime(), std::vector<int32_t>{4});
    const std::string copy = path + "-copy";
    std::filesystem::copy_file(path, copy);  // without its log
    CompanyFile::Close();
    std::filesystem::rename(copy, path);
    ASSERT_EQ(CompanyFile::Open(path.c_str()), CompanyOpenResult::kOpened);
    OpenView(26).Execute();
    EXPECT_EQ(OpenedNextTime(), std::vector<int32_t>{4});
    OpenView(26).Execute();
    ASSERT_NE(NextCompanyNumber("saved"), 0u);
    EXPECT_EQ(OpenedNextTime(), (std::vector<int32_t>{4, 26}));
}

}  // namespace
