#pragma once
// Locks of list records. A write lock lets one user change the record; an internal lock keeps everybody from
// changing or deleting it while a transaction that uses it is being saved. Both are counted: this program
// gets a lock that it holds already.

#include <utility>

#include "host/books/storekernel/companyusers.h"

class CAbstractEdListElement;

// Another owner of a record's write lock, who keeps it after the record object has let go.
class EdListWriteLock {
  public:
    bool IsRecNum(int32_t recNum) const { return m_recNum == recNum; }
    void Release() { delete this; }  // gives the lock back

  private:
    friend class CAbstractEdListElement;
    EdListWriteLock(int32_t recNum, CompanyLock lock) : m_recNum(recNum), m_lock(std::move(lock)) {}
    ~EdListWriteLock() = default;

    int32_t m_recNum;
    CompanyLock m_lock;
};
