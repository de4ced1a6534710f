#pragma once
// The record index of companies that were kept in a file of their own kind. This host has none of them: there
// is no index to walk, only what its callers hand to one.

#include <cstdint>

// Applied to the bytes of each record on its way out of the index, and back.
struct DBCallback {
    virtual ~DBCallback() = default;
    virtual bool Transform(void* bytes, int32_t length) = 0;
    virtual bool TransformBack(void* bytes, int32_t length) = 0;
};
