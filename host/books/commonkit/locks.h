#pragma once
// Locks of the company file as the windows take them: features, stored transactions, and writes that belong
// together. They rest on CompanyLock, so one program gets a lock again as often as it likes, and other
// programs see who holds it.

#include <cstdint>
#include <vector>

#include "host/books/storekernel/companyusers.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/lockinfo.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

struct TEditTag;

Util::TString WhoHasTheLock(const LockReturnInfoType& info);  // the user's name

class CLockBase {
  public:
    bool IsNotLocked() const { return !m_lock; }
    void Unlock() { m_lock.Release(); }

  protected:
    CompanyLock m_lock;
};

// One user at a time works with the feature, for each key.
class CFeatureLock : public CLockBase {
  public:
    bool AcquireLock(LockReturnInfoType* info, HINSTANCE host, int16_t feature, uint32_t key = 0);
};

// A feature that needs the company for itself.
class ASingleUserOnlyFeature {
  public:
    static bool OkayToPerformSUFeatureinMU(int16_t feature);
    bool AcquireLock(int16_t feature);  // tells a refusal itself
    void Release() { m_lock.Unlock(); }

  private:
    CFeatureLock m_lock;
};

// A transaction object that may hold unsaved changes. It enrols for as long as it lives: what it holds
// unsaved cannot be locked for somebody else's save, because its window would reload afterwards and lose
// them.
class TransactionInEdit {
  public:
    TransactionInEdit();
    TransactionInEdit(const TransactionInEdit&) = delete;
    TransactionInEdit& operator=(const TransactionInEdit&) = delete;
    virtual ~TransactionInEdit();

    virtual const TEditTag* EditRecord() const = 0;
    // Master number of the stored transaction that it holds with unsaved changes, 0 none.
    virtual uint32_t UnsavedTransaction() const = 0;
};

// Another object than that of `edit` holds the transaction with unsaved changes. `info`, if given, then says
// "in use" by this user.
bool IsInEditElsewhere(uint32_t master, const TEditTag* edit, LockReturnInfoType* info = nullptr);

// Of all objects that are enrolled.
std::vector<const TEditTag*> RecordsInEdit();

// The lock of one stored transaction, counted; null stands for none.
class TransLock {
  public:
    struct Wish {
        uint32_t master = 0;  // 0: a new transaction, always granted
        TViewType view = TVIEW_ANY;
        uint32_t line = 0;               // whose write count is compared; 0: line 0
        int32_t writeCount = -1;         // as it was read; -1 does not compare
        const TEditTag* edit = nullptr;  // for whom; null: for the save of another transaction
        bool mayBeInEdit = false;        // unsaved changes elsewhere in this program do not matter
    };
    // With one reference. Null: refused, and `info` says why.
    static TransLock* AcquireLock(LockReturnInfoType* info, const Wish& wish);
    static TransLock* AcquireLock(LockReturnInfoType* info, void* none, uint32_t master, int32_t writeCount,
                                  uint32_t line, TViewType view);

    virtual void AddReference();
    virtual void Release();  // the last one unlocks and deletes

    uint32_t GetRecNum() const { return m_master; }
    TViewType GetView() const { return m_view; }

  protected:
    virtual ~TransLock() = default;

  private:
    TransLock(uint32_t master, TViewType view, CompanyLock lock);

    uint32_t m_master;
    TViewType m_view;
    int32_t m_references = 1;
    CompanyLock m_lock;
};

// What the locks must know of stored transactions. The library that stores them hands it in once.
struct StoredTransactions {
    // Of the line, or of the master's line 0; -1: there is no such transaction any more.
    int32_t (*writeCount)(uint32_t master, uint32_t line);
    uint32_t (*master)(const TEditTag* edit);  // its stored transaction, 0 for a new one
};
void SetStoredTransactions(const StoredTransactions& functions);

class TransactionManager {
  public:
    // While they are on, a stored transaction that is not write-locked counts as unchanged.
    static void DisableLockAssertions();
    static void EnableLockAssertions();
    static bool AssertOnLocks();
};
