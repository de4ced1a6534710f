#pragma once
// Redraws rows of a line table after the present event, if its window is still there. Made with `new`.

#include "host/books/hostservices/appmsg.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"

class DelayedTableRowRedraw : public SequencedAppMsg {
  public:
    DelayedTableRowRedraw(TevraTableTag* table, int64_t first, int32_t count = 1)
        : m_table(table),
          m_first(first),
          m_count(count),
          m_isGone(table ? FormWinGetHandleFromTable(table)->isGone : nullptr) {}

    void ProcessMsg() override {
        if (!m_isGone || *m_isGone) return;
        for (int32_t n = 0; n < m_count; ++n) TableRedrawRow(m_table, m_first + n);
    }

  private:
    TevraTableTag* m_table;
    int64_t m_first;
    int32_t m_count;
    std::shared_ptr<bool> m_isGone;
};
