#pragma once
// Makes the stored lines unreadable to whoever opens the index with another program.

#include "host/books/commonkit/dbindex.h"

class CTxnCallback : public DBCallback {
  public:
    // Each byte changes by its place alone, so that doing it again restores the record. Always true.
    bool Transform(void* bytes, int32_t length) override;
    bool TransformBack(void* bytes, int32_t length) override { return Transform(bytes, length); }
};
