#pragma once
// May a form be printed as it is? Asked before every real print: Approve<FormPrintApproval>.

struct FormWinTag;

class FormPrintApproval {
  public:
    explicit FormPrintApproval(FormWinTag* window) : m_window(window) {}
    FormWinTag* GetFormWinHandle() const { return m_window; }

  private:
    FormWinTag* m_window;
};
