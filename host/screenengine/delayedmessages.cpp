#include "host/screenengine/delayedmessages.h"

#include "host/screenengine/formwindow.h"

void DelayedWarnMsg::ProcessMsg() {
    KXWarnMsgO(0, KX_HERE, m_text, m_isHtml);
}

DelayedFormWinRestartAppMsg::DelayedFormWinRestartAppMsg(FormWinTag* window)
    : m_window(FormWinGetWindow(window)) {
    if (window) window->delayedRestart = 1;
}
void DelayedFormWinRestartAppMsg::ProcessMsg() {
    FormWinTag* window = FormWinHandleFromWindow(m_window);
    if (!window || !window->delayedRestart) return;
    window->delayedRestart = 0;
    FormWinRestart(window);
}
