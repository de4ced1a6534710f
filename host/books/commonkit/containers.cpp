/*
 * Keeps a set as an ascending vector without duplicates, so that a lookup is a binary search, and
 * keeps the items of a list as one run of raw bytes, addressed by index times item size.
 */
#include "host/books/commonkit/containers.h"

#include <algorithm>

struct SetTag {
    std::vector<uint32_t> elements;  // ascending
};

SetTag* SetCreate(int32_t, int32_t) {
    return new SetTag;
}
SetTag* SetCopy(const SetTag* set) {
    return set ? new SetTag(*set) : nullptr;
}
void SetDestroy(SetTag* set) {
    delete set;
}
void SetClear(SetTag* set) {
    set->elements.clear();
}

bool SetAddElem(SetTag* set, uint32_t element) {
    // The first element not below the new one: either its equal, and nothing changes, or the place
    // that keeps the order SetContains relies on.
    auto place = std::lower_bound(set->elements.begin(), set->elements.end(), element);
    if (place == set->elements.end() || *place != element) set->elements.insert(place, element);
    return true;
}
void SetRemoveElem(SetTag* set, uint32_t element) {
    std::erase(set->elements, element);
}
bool SetContains(const SetTag* set, uint32_t element) {
    return std::binary_search(set->elements.begin(), set->elements.end(), element);
}

int32_t SetGetCount(const SetTag* set) {
    return int32_t(set->elements.size());
}
uint32_t SetGetNth(const SetTag* set, int32_t index) {
    return index >= 0 && index < SetGetCount(set) ? set->elements[size_t(index)] : 0;
}

UListType::UListType(int32_t itemSize, int32_t growth) : m_itemSize(size_t(itemSize)) {
    if (growth > 0) m_bytes.reserve(m_itemSize * size_t(growth));
}

int32_t UListType::AddItem() {
    m_bytes.resize(m_bytes.size() + m_itemSize);
    // The count before the increase is the new item's index.
    return m_count++;
}

void* UListType::GetItem(int32_t index) {
    // With items of 8 bytes, index 3 begins at byte 24.
    return index >= 0 && index < m_count ? m_bytes.data() + size_t(index) * m_itemSize : nullptr;
}

void UListType::Clear() {
    m_bytes.clear();
    m_count = 0;
}
