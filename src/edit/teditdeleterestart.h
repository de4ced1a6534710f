#pragma once
// What a window tells and does when its transaction was changed or deleted elsewhere. Whoever learns of it is
// in the midst of an event of that window; these messages do the rest afterwards. Each finds out by itself
// whether the window still exists.

#include "host/books/hostservices/appmsg.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/base/tstring.h"

struct FormWinTag;

// A window as it was when the message was made.
class KnownWindow {
  public:
    explicit KnownWindow(FormWinTag* window);
    bool HadOne() const { return m_handle != nullptr; }
    FormWinTag* Get() const;  // null when it has gone, or the handle belongs to another one now

  private:
    FormWinTag* m_window;
    HWND m_handle;
};

// Its transaction is gone. After the present event the window moves on to the next one, as its user would; a
// window without a button or command for that closes. When somebody else has deleted it, whoever is at work
// in the window is told first: what he types next would go into another document.
void TEditHearDeleted(FormWinTag* window, TEditTag* edit);

// Changed: the window was restarted already, and the user hears why.
class TEditChangedRestartAppMsg : public AppMsg {
  public:
    TEditChangedRestartAppMsg(FormWinTag*, TViewType view, const Util::TString& what)
        : m_view(view), m_what(what) {}
    void ProcessMsg() override;

  private:
    TViewType m_view;
    Util::TString m_what;  // the message names it
};

// Changed, and the window is to be restarted yet.
class TEditChangedRestartGeneralAppMsg : public AppMsg {
  public:
    explicit TEditChangedRestartGeneralAppMsg(FormWinTag* window) : m_window(window) {}
    void ProcessMsg() override;

  private:
    KnownWindow m_window;
};

// Deleted: the window moves on to the next transaction, or closes. View 0: that of the record.
class TEditDeletedAppMsg : public SequencedAppMsg {
  public:
    TEditDeletedAppMsg(FormWinTag* window, TEditTag* edit, TViewType view);
    ~TEditDeletedAppMsg() override;
    void ProcessMsg() override;
    static bool IsTelling(FormWinTag* window);  // one for that window waits, or is being read

  private:
    bool StillShowsIt() const;

    KnownWindow m_window;
    TEditTag* m_edit;  // lives as long as the window
    uint32_t m_recNum = 0;
    TViewType m_view;
    Util::TString m_what, m_who;
};

// Moves the window on as its user would.
class TEditDeleteRestart : public AppMsg {
  public:
    explicit TEditDeleteRestart(FormWinTag* window);
    void ProcessMsg() override;

  private:
    KnownWindow m_window;
};
