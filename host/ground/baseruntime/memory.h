#pragma once
// Memory that passes between libraries: whoever is told to frees a block here, not with delete.

#include <cstddef>

#include "host/ground/base/system.h"

namespace Util {

class IMemoryManager {
  public:
    void* Allocate(size_t size, bool zeroed = false);  // null when memory is short
    void Free(void* block);
    bool Reallocate(void** block, size_t size);  // keeps the content, may move the block

    // Movable blocks: the handle stays the same when the block grows.
    HGLOBAL AllocateHandle(size_t size);
    void* LockHandle(HGLOBAL block);
    void UnlockHandle(HGLOBAL block);
    void FreeHandle(HGLOBAL block);
};

IMemoryManager* GetMemoryManager();

// Blocks of strings; they come from the same heap, so that a string can grow in place.
void* TStringAllocatorMemAllocate(size_t& size);  // may raise size to what it granted; throws std::bad_alloc
void TStringAllocatorMemRelease(void* block, size_t size);

}  // namespace Util
