#include "host/program/desktop/takekeyboard.h"

#include <xcb/xcb.h>

#include <QGuiApplication>
#include <QWindow>
#include <algorithm>
#include <cstdlib>
#include <memory>

namespace {

// Asked of the display itself: Qt may not have heard yet that the user has gone elsewhere.
bool HasKeyboard(xcb_connection_t* display) {
    const std::unique_ptr<xcb_get_input_focus_reply_t, decltype(&std::free)> reply(
        xcb_get_input_focus_reply(display, xcb_get_input_focus(display), nullptr), &std::free);
    return reply && std::ranges::any_of(QGuiApplication::topLevelWindows(), [&](const QWindow* window) {
               return window->handle() && window->winId() == reply->focus;
           });
}

}  // namespace

void TakeKeyboard(QWindow& next) {
    if (QGuiApplication::platformName() != "xcb") {
        if (QGuiApplication::focusWindow()) next.requestActivate();
        return;
    }
    xcb_connection_t* display = qApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
    if (HasKeyboard(display))
        xcb_set_input_focus(display, XCB_INPUT_FOCUS_PARENT, xcb_window_t(next.winId()), XCB_CURRENT_TIME);
}
