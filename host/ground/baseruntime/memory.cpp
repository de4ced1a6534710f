#include "host/ground/baseruntime/memory.h"

#include <cstdlib>
#include <new>

struct HostBlock {
    void* data;
};

namespace Util {

void* IMemoryManager::Allocate(size_t size, bool zeroed) {
    return zeroed ? std::calloc(1, size ? size : 1) : std::malloc(size ? size : 1);
}
void IMemoryManager::Free(void* block) {
    std::free(block);
}
bool IMemoryManager::Reallocate(void** block, size_t size) {
    void* moved = std::realloc(*block, size ? size : 1);
    if (!moved) return false;
    *block = moved;
    return true;
}

HGLOBAL IMemoryManager::AllocateHandle(size_t size) {
    void* data = Allocate(size, true);
    return data ? new HostBlock{data} : nullptr;
}
void* IMemoryManager::LockHandle(HGLOBAL block) {
    return block ? block->data : nullptr;
}
void IMemoryManager::UnlockHandle(HGLOBAL) {}
void IMemoryManager::FreeHandle(HGLOBAL block) {
    if (!block) return;
    Free(block->data);
    delete block;
}

IMemoryManager* GetMemoryManager() {
    static IMemoryManager manager;
    return &manager;
}

void* TStringAllocatorMemAllocate(size_t& size) {
    void* block = GetMemoryManager()->Allocate(size);
    if (!block) throw std::bad_alloc();
    return block;
}
void TStringAllocatorMemRelease(void* block, size_t) {
    GetMemoryManager()->Free(block);
}

}  // namespace Util
