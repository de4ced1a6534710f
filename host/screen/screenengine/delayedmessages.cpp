#include "host/screen/screenengine/delayedmessages.h"

#include "host/books/recordelements/edlist.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"

void DelayedWarnMsg::ProcessMsg() {
    WhenNoMessageBox([text = m_text, isHtml = m_isHtml] { KXWarnMsgO(0, KX_HERE, text, isHtml); });
}
void DelayedEdListInUseMsg::ProcessMsg() {
    WhenNoMessageBox([message = m_message] { message.ShowMessage(); });
}
void DelayedMultiUserMsg::ProcessMsg() {
    WhenNoMessageBox([message = m_message] { message->ShowMessage(); });
}

DelayedEdListErrorMsg::DelayedEdListErrorMsg(int16_t list)
    : DelayedWarnMsg([list] {
          Util::TString text;
          text.FormatParams(HostText(kTextsMultiUser, kMuElementNotLocked),
                            EdListGetListName(EdListTypeToList(list)));
          return text;
      }()) {}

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
