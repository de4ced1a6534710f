#pragma once
// Messages that are shown after the present event. Each is made with `new`, which queues it; its texts are
// copied.

#include <memory>

#include "host/books/hostservices/appmsg.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"

struct FormWinTag;

class DelayedWarnMsg : public AppMsg {
  public:
    explicit DelayedWarnMsg(MsgText text) : m_text(text) {}
    DelayedWarnMsg(HINSTANCE module, int16_t list, int16_t entry)
        : m_text(MsgText(entry).Get(module, list)) {}
    void ProcessMsg() override;

  protected:
    DelayedWarnMsg(MsgText text, bool html) : m_text(text), m_isHtml(html) {}

  private:
    MsgText m_text;
    bool m_isHtml = false;
};

class DelayedWarnMsgHTML : public DelayedWarnMsg {
  public:
    explicit DelayedWarnMsgHTML(const char* text) : DelayedWarnMsg(text, true) {}
};

class DelayedEdListInUseMsg : public AppMsg {
  public:
    DelayedEdListInUseMsg(const char* user, int16_t list, int) : m_message(user, list) {}
    void ProcessMsg() override;

  private:
    MU_EdListInUseMsg m_message;
};

// The list, or a record of it, could not be read or locked.
class DelayedEdListErrorMsg : public DelayedWarnMsg {
  public:
    explicit DelayedEdListErrorMsg(int16_t list);
};

class DelayedMultiUserMsg : public AppMsg {
  public:
    explicit DelayedMultiUserMsg(MU_Message* message) : m_message(message) {}  // takes it over
    void ProcessMsg() override;

  private:
    std::shared_ptr<MU_Message> m_message;
};
class DelayedTransInUseMsg : public DelayedMultiUserMsg {
  public:
    DelayedTransInUseMsg(const char* user, TViewType view, const Util::TString& what = "")
        : DelayedMultiUserMsg(new MU_TransInUseMsg(user, view, what)) {}
};

// Restarts the window once, though queued twice.
class DelayedFormWinRestartAppMsg : public AppMsg {
  public:
    explicit DelayedFormWinRestartAppMsg(FormWinTag* window);
    void ProcessMsg() override;

  private:
    HWND m_window;
};
