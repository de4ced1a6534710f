#pragma once
// Of forms that put something on a line before anybody has typed there: freerow.h.

#include <cstdint>

struct TevraTableTag;

class HasFreeRows {
  public:
    virtual bool IsRowFree(const TevraTableTag* table, int64_t row) const = 0;

  protected:
    ~HasFreeRows() = default;
};
