#pragma once
// What the transaction windows tell everybody.

#include <string>

#include "host/ground/base/ids.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/system.h"

class DateType32;
struct TEditTag;

// A transaction window is being created; its form hears and sees the window already.
class NotifyLaunchTabrix {
  public:
    explicit NotifyLaunchTabrix(TViewType view) : m_view(view) {}
    void NotifyAll() const { CNotify<NotifyLaunchTabrix>::NotifyAll(this); }
    TViewType GetTViewType() const { return m_view; }

  private:
    TViewType m_view;
};

// A transaction window was created.
class CNotifyTabrixCreated {
  public:
    CNotifyTabrixCreated(TViewType view, uint8_t isNew) : m_view(view), m_isNew(isNew) {}
    virtual ~CNotifyTabrixCreated() = default;

    void NotifyAll() const { CNotify<CNotifyTabrixCreated>::NotifyAll(this); }
    TViewType GetTViewType() const { return m_view; }
    uint8_t GetIsNewTxn() const { return m_isNew; }

  private:
    TViewType m_view;
    uint8_t m_isNew;
};

// What the user does in a window, as far as others may want to know.
enum FormInfo : int32_t { kFormInfoView = 0, kFormInfoDate = 1, kFormInfoEdit = 2 };

class NotifyTabrixUIActivity {
  public:
    NotifyTabrixUIActivity(FormInfo kind, TViewType view) : m_kind(kind), m_view(view) {}
    NotifyTabrixUIActivity(FormInfo kind, DateType32* date) : m_kind(kind), m_date(date) {}
    NotifyTabrixUIActivity(FormInfo kind, TEditTag* edit) : m_kind(kind), m_edit(edit) {}
    void NotifyAll() const { CNotify<NotifyTabrixUIActivity>::NotifyAll(this); }

    FormInfo GetKind() const { return m_kind; }
    TViewType GetView() const { return m_view; }
    DateType32* GetDate() const { return m_date; }
    TEditTag* GetTEdit() const { return m_edit; }

  private:
    FormInfo m_kind;
    TViewType m_view = TVIEW_ANY;
    DateType32* m_date = nullptr;
    TEditTag* m_edit = nullptr;
};

// An invoice was cleaned up by whoever condenses the company file.
struct CNotifyDataInvoiceCleanup {
    uint32_t recNum = 0;
};

// The state of a payment that was made online has changed.
struct CNotifyDataEPmt {
    int32_t kind = 0;
    uint32_t line = 0;  // number of its source line
};

// Something happened at which a hint may be shown: "InvoiceFormOpen", "CheckSaved", "MemorizeInvoice".
struct CNotifyNudgeHighlighter {
    CNotifyNudgeHighlighter(HWND concernedWindow, std::string&& eventName)
        : window(concernedWindow), event(std::move(eventName)) {}
    void NotifyAll() const { CNotify<CNotifyNudgeHighlighter>::NotifyAll(this); }
    HWND window;  // null: none
    std::string event;
};
