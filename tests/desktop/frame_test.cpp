// The frame around a window follows the engine: whoever maximises or restores the window.

#include "host/base/window.h"
#include "tests/desktop/desktoptest.h"

namespace {

class Frame : public DesktopTest {};

TEST_F(Frame, FillsTheDesktopAndGoesBackToItsPlace) {
    const FormMgrTag* manager = form.window->manager;
    const int32_t width = manager->width;
    auto show = [this](int32_t how) {
        ScriptThread::Step([=, this] { ShowWindow(form.window->handle, how); });
    };
    for (int32_t leaving : {kShowRestore, kShowHide}) {
        show(kShowMaximise);
        EXPECT_GT(manager->width, width);
        show(leaving);
        show(kShow);
        EXPECT_EQ(manager->width, width);
    }
}

}  // namespace
