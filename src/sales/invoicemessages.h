#pragma once
// What the invoice window does after the present event.

#include "host/books/hostservices/appmsg.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/sales/invoice.h"

// A form that is used later. Its window may have closed by then, and the form with it.
class LaterInvoiceForm {
  public:
    explicit LaterInvoiceForm(CInvoiceUI* form) : m_form(form), m_window(form->GetWindow()) {}
    CInvoiceUI* Get() const;  // null: the window has gone

  private:
    CInvoiceUI* m_form;
    HWND m_window;
};

// The command behind a link of the window.
class DelayedExecuteCustomCommandForInvoice : public SequencedAppMsg {
  public:
    DelayedExecuteCustomCommandForInvoice(CInvoiceUI* form, const Util::TString& command, int32_t objId)
        : m_form(form), m_command(command), m_objId(objId) {}
    void ProcessMsg() override;

  private:
    LaterInvoiceForm m_form;
    Util::TString m_command;
    int32_t m_objId;
};

// Lines that came from an estimate or a sales order have no amount.
class ZeroItemMsg : public AppMsg {
    void ProcessMsg() override;
};
class ZeroSO2InvItemMsg : public AppMsg {
    void ProcessMsg() override;
};
