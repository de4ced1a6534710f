#pragma once
// What holds for every transaction of one kind: its name, and what may be done with it.

#include "host/base/ids.h"

class CTransactionView {
  public:
    explicit CTransactionView(TViewType view) : m_view(view) {}

    void GetViewName(char* out, int32_t size) const;  // "Transfer"
    bool HasRegister() const;
    bool HasHistory() const;
    bool CanPrint() const;
    bool CanCreateNew() const;
    bool CanMemorize(int32_t memorizeMode) const;
    bool OffersSaveAndNew() const;

  private:
    TViewType m_view;
};
