#pragma once
// A filter that only shortens the drop-down of a field: the records that it leaves out may still be typed.

#include "host/books/commonkit/filters.h"

class ProposalFilter : public SelectionFilter {
  public:
    static constexpr int16_t kKind = 30300;
    ProposalFilter() { SetFilterType(kOnlyListed); }
    int16_t GetKind() const override { return kKind; }
};
