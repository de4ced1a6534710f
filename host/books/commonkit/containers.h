#pragma once
// Small containers that pass between the libraries: a set of record numbers, and a list of plain items of any
// size.

#include <cstddef>
#include <cstdint>
#include <vector>

struct SetTag;
SetTag* SetCreate(int32_t size, int32_t growth);
SetTag* SetCopy(const SetTag* set);  // null of null
void SetDestroy(SetTag* set);
void SetClear(SetTag* set);
bool SetAddElem(SetTag* set, uint32_t element);
void SetRemoveElem(SetTag* set, uint32_t element);
bool SetContains(const SetTag* set, uint32_t element);
int32_t SetGetCount(const SetTag* set);
uint32_t SetGetNth(const SetTag* set, int32_t index);  // in ascending order

// A set that belongs to a record and is copied with it.
class OwnedSet {
  public:
    OwnedSet() = default;
    OwnedSet(const OwnedSet& other) : m_set(SetCopy(other.m_set)) {}
    OwnedSet& operator=(const OwnedSet& other) {
        return this == &other ? *this : *this = SetCopy(other.m_set);
    }
    OwnedSet& operator=(SetTag* set) {  // takes it over
        if (set != m_set) SetDestroy(m_set);
        m_set = set;
        return *this;
    }
    ~OwnedSet() { SetDestroy(m_set); }
    operator SetTag*() const { return m_set; }

  private:
    SetTag* m_set = nullptr;
};

// Items of one size, zeroed when they are added.
class UListType {
  public:
    explicit UListType(int32_t itemSize, int32_t growth = 0);
    int32_t AddItem();             // its index
    void* GetItem(int32_t index);  // valid until the next item is added; null when there is none
    int32_t GetCount() const { return m_count; }
    void Clear();

  private:
    size_t m_itemSize;
    int32_t m_count = 0;
    std::vector<unsigned char> m_bytes;
};

// Goes through a list in the order of adding.
class UListIteratorType {
  public:
    explicit UListIteratorType(UListType& list) : m_list(list) {}
    void* Next() { return m_list.GetItem(m_next++); }  // null at the end

  private:
    UListType& m_list;
    int32_t m_next = 0;
};
