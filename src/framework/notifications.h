#pragma once
// What the transaction windows tell everybody.

#include <cstdint>

#include "host/base/ids.h"
#include "host/base/notify.h"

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
