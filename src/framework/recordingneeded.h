#pragma once
// While it lives, the question about unsaved changes offers to record them or to cancel, not to drop them:
// what the user wants to do next needs the transaction recorded.

#include "src/framework/transactionform.h"

class RecordingNeeded {
  public:
    explicit RecordingNeeded(CTransactionForm& form)
        : m_form(form), m_allowedBefore(form.GetAllowRevertDuringSave()) {
        form.SetAllowRevertDuringSave(false);
    }
    RecordingNeeded(const RecordingNeeded&) = delete;
    RecordingNeeded& operator=(const RecordingNeeded&) = delete;
    ~RecordingNeeded() { m_form.SetAllowRevertDuringSave(m_allowedBefore); }

  private:
    CTransactionForm& m_form;
    const bool m_allowedBefore;
};
