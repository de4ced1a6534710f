#pragma once
// Locks of list records. A write lock lets one user change the record; an internal lock keeps everybody from
// changing or deleting it while a transaction that uses it is being saved; a list lock keeps others from
// adding, renaming and removing. All are counted: this program gets a lock that it holds already.

#include <cstdint>
#include <memory>

class CAbstractEdListElement;
class EdListTag;
struct HeldEdListLock;
struct LockReturnInfoType;

// Another owner of a record's write lock, who keeps it after the record object has let go.
class EdListWriteLock {
  public:
    bool IsRecNum(int32_t recNum) const;
    void Release();  // gives the lock back and deletes this object

  private:
    friend class CAbstractEdListElement;
    explicit EdListWriteLock(std::shared_ptr<HeldEdListLock> lock) : m_lock(std::move(lock)) {}
    ~EdListWriteLock() = default;
    std::shared_ptr<HeldEdListLock> m_lock;
};

class CInternalLock {
  public:
    // Callers try again only when the record is in use.
    static int32_t GetInternalLockRetryCount() { return 5; }
    static int32_t GetInternalLockDelayMs() { return 200; }
};

class EdListLock {
  public:
    bool IsFailed() const { return !m_lock; }  // the list is read-only

  private:
    friend EdListLock* EdListLockList(EdListTag* list, LockReturnInfoType* info);
    std::shared_ptr<HeldEdListLock> m_lock;
};

EdListLock* EdListLockList(EdListTag* list, LockReturnInfoType* info = nullptr);  // null: refused
void EdListReleaseLockList(EdListLock* lock);
bool EdListElementAcquireLock(CAbstractEdListElement& element, LockReturnInfoType* info);
