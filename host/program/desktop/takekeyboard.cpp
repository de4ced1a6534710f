#include "host/program/desktop/takekeyboard.h"

#include <xcb/xcb.h>

#include <QGuiApplication>
#include <QWindow>
#include <algorithm>
#include <cstdlib>
#include <memory>

namespace {

xcb_connection_t* Connection() {
    return qApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
}

}  // namespace

QWindow* WindowWithKeyboard() {
    if (QGuiApplication::platformName() != "xcb") return QGuiApplication::focusWindow();
    const std::unique_ptr<xcb_get_input_focus_reply_t, decltype(&std::free)> reply(
        xcb_get_input_focus_reply(Connection(), xcb_get_input_focus(Connection()), nullptr), &std::free);
    const QWindowList windows = QGuiApplication::topLevelWindows();
    const auto found = std::ranges::find_if(windows, [&](const QWindow* window) {
        return reply && window->handle() && window->winId() == reply->focus;
    });
    return found == windows.end() ? nullptr : *found;
}

void TakeKeyboard(QWindow& next) {
    if (!WindowWithKeyboard()) return;
    if (QGuiApplication::platformName() != "xcb") return next.requestActivate();
    xcb_set_input_focus(Connection(), XCB_INPUT_FOCUS_PARENT, xcb_window_t(next.winId()), XCB_CURRENT_TIME);
}
