#pragma once
// What holds for every transaction of one kind.

#include "host/base/ids.h"

class CTransactionView {
  public:
    explicit CTransactionView(TViewType view) : m_view(view) {}

    void GetViewName(char* out, int32_t size) const;  // "Transfer"
    bool OffersSaveAndNew() const;

  private:
    TViewType m_view;
};
