#pragma once
// Printing a form first records what was changed in it; when that is refused or fails, nothing is printed.
// The forms that print through a template make one for themselves.

#include "host/documents/templatedesigns/formprintapproval.h"
#include "host/ground/base/notify.h"

class CTransactionForm;

class TabrixPrintApprovalHandler : public Approve<FormPrintApproval> {
  public:
    explicit TabrixPrintApprovalHandler(CTransactionForm* form) : m_form(form) {}
    Util::Status ApproveRequest(const FormPrintApproval* request) override;

  private:
    CTransactionForm* m_form;
};
