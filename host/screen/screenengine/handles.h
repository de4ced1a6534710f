#pragma once
// Whoever kept a handle of the form engine over an event asks here before touching it.

#include <cstddef>
#include <cstdint>

#include "host/screen/screenengine/records.h"

constexpr int32_t kFormManagerHandle = 1, kFormWindowHandle = 2;

inline bool GlueValidHandle(const void* handle, int32_t kind, size_t /*recordSize*/) {
    return handle != nullptr && IsLiveHandle(handle, kind);
}
