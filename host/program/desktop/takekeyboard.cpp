/*
 * Hands the X11 input focus straight to the next window, once the display itself has said that a
 * top-level window of this program holds it. On other platforms Qt is asked to activate it.
 */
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

// Asked of the display itself: Qt may not have heard yet who has it now.
bool IsOurs() {
    const std::unique_ptr<xcb_get_input_focus_reply_t, decltype(&std::free)> reply(
        xcb_get_input_focus_reply(Connection(), xcb_get_input_focus(Connection()), nullptr), &std::free);
    // Without a reply nothing matches. The handle is tested first because winId() would create a
    // missing native window.
    return std::ranges::any_of(QGuiApplication::topLevelWindows(), [&](const QWindow* window) {
        return reply && window->handle() && window->winId() == reply->focus;
    });
}

}  // namespace

void TakeKeyboard(QWindow& next) {
    if (QGuiApplication::platformName() != "xcb") {
        if (QGuiApplication::focusWindow()) next.requestActivate();
    } else if (IsOurs()) {
        xcb_set_input_focus(Connection(), XCB_INPUT_FOCUS_PARENT, xcb_window_t(next.winId()),
                            XCB_CURRENT_TIME);
    }
}
