#pragma once
// The application's own clipboard: a transaction that was copied as a whole, with its content as it was then.
// It outlives windows and the transaction itself, not the company file.

#include <cstdint>
#include <memory>

#include "host/ground/base/ids.h"

class TransTag;

struct IHAScrapType {
    static constexpr int16_t kEmpty = 0, kTransaction = 15;

    int16_t listType = kEmpty;
    TViewType view = TVIEW_ANY;
    int32_t extra = 0;       // index of the copied line
    uint32_t recNum = 0;     // of the master
    int32_t writeCount = 0;  // of the first line when it was copied
    void* elementClass = nullptr;
    std::shared_ptr<TransTag> content;  // null: a list record that it names was deleted

    int16_t GetListType() const { return listType; }
};
IHAScrapType* GetIHAScrap();  // never null
