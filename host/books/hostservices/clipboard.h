#pragma once
// The application's own clipboard: a transaction that was copied as a whole. It outlives windows, not the
// company file.

#include <cstdint>

#include "host/ground/base/ids.h"

struct IHAScrapType {
    static constexpr int16_t kEmpty = 0, kTransaction = 15;

    int16_t listType = kEmpty;
    TViewType view = TVIEW_ANY;
    int32_t extra = 0;       // index of the copied line
    uint32_t recNum = 0;     // of the master
    int32_t writeCount = 0;  // of the first line when it was copied
    void* elementClass = nullptr;

    int16_t GetListType() const { return listType; }
};
IHAScrapType* GetIHAScrap();  // never null
