/*
 * Grants and refuses locks on features and stored transactions. A transaction must pass three
 * gates in turn: no other object of this program holds it with unsaved changes, its company lock
 * is free, and its write count is still the one that was read. The first gate searches the list in
 * which the objects in edit enrol themselves. The third asks the function that
 * SetStoredTransactions hands in, so that must be set before counts are compared.
 */
#include "host/books/commonkit/locks.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "host/books/commonkit/lockmoment.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/baseruntime/ops.h"

namespace {

StoredTransactions g_stored;
// A count and not a flag, so that switching off may be nested.
int32_t g_assertionsOff = 0;

std::vector<TransactionInEdit*>& InEdit() {
    // Never freed, so an object that dies while the program ends can still take itself out of the
    // list.
    static auto* objects = new std::vector<TransactionInEdit*>;
    return *objects;
}

// Changed or deleted since it was read?
LockReturnType CompareWithStored(const TransLock::Wish& wish) {
    // Without the function every count is 0: a wish with count 3 is then refused as changed, one
    // with -1 is granted.
    int32_t stored = g_stored.writeCount ? g_stored.writeCount(wish.master, wish.line) : 0;
    if (stored < 0) return kLockDeleted;
    return wish.writeCount >= 0 && stored != wish.writeCount ? kLockChanged : kLockGranted;
}

uint32_t LastNumberOfTransactions() {
    Sql last("SELECT last FROM counter WHERE name = 'transaction'");
    return last.Next() ? uint32_t(last.Int(0)) : 0;
}

// "Ann Lee, Bo Park": of the others who have the company open.
std::string OtherUsers() {
    constexpr uint32_t kMostUsers = 1000;
    std::string names;
    int32_t left = CompanyUsers::Count() - 1;
    // A number whose lock can be had belongs to nobody, so only those refused as in use are named.
    // The search ends once all others are found; the upper bound ends it when somebody has left
    // since the count was taken.
    for (uint32_t user = 0; left > 0 && user < kMostUsers; ++user) {
        LockReturnInfoType info;
        if (int32_t(user) == CompanyUsers::Self() ||
            CompanyLock::Take({LockGroup::kUser, 0, user}, LockMode::kShared, &info) ||
            info.state != kLockInUse)
            continue;
        names += (names.empty() ? "" : ", ") + CompanyUsers::Name(info.holder);
        --left;
    }
    return names;
}

}  // namespace

Util::TString WhoHasTheLock(const LockReturnInfoType& info) {
    if (info.holder == CompanyUsers::Self()) return "Another of your windows";
    return CompanyUsers::Name(info.holder).c_str();
}

bool CFeatureLock::AcquireLock(LockReturnInfoType* info, HINSTANCE, int16_t feature, uint32_t key) {
    m_lock = CompanyLock::Take({LockGroup::kFeature, uint16_t(feature), key}, LockMode::kExclusive, info);
    return bool(m_lock);
}

bool ASingleUserOnlyFeature::OkayToPerformSUFeatureinMU(int16_t) {
    return false;
}
bool ASingleUserOnlyFeature::AcquireLock(int16_t feature) {
    LockReturnInfoType info;
    if (!CompanyUsers::OthersAreHere() && m_lock.AcquireLock(&info, nullptr, feature)) return true;
    const std::string others = OtherUsers();
    const std::string who = others.empty() ? "" : " It is open for: " + others + ".";
    TellUser(("This can only be done while nobody else has the company open." + who).c_str());
    return false;
}

TransactionInEdit::TransactionInEdit() {
    InEdit().push_back(this);
}
TransactionInEdit::~TransactionInEdit() {
    std::erase(InEdit(), this);
}

bool IsInEditElsewhere(uint32_t master, const TEditTag* edit, LockReturnInfoType* info) {
    // Without an edit record every enrolled object counts. Master 0 never matches, since it also
    // stands for an object with nothing unsaved.
    bool isHeld =
        master != 0 && std::any_of(InEdit().begin(), InEdit().end(), [&](TransactionInEdit* object) {
            return (!edit || object->EditRecord() != edit) && object->UnsavedTransaction() == master;
        });
    if (isHeld && info) *info = {kLockInUse, CompanyUsers::Self(), 0};
    return isHeld;
}

std::vector<const TEditTag*> RecordsInEdit() {
    std::vector<const TEditTag*> records;
    for (const TransactionInEdit* object : InEdit()) records.push_back(object->EditRecord());
    return records;
}

void SetStoredTransactions(const StoredTransactions& functions) {
    g_stored = functions;
}

TransLock::TransLock(uint32_t master, TViewType view, CompanyLock lock)
    : m_master(master), m_view(view), m_lock(std::move(lock)) {}

TransLock* TransLock::AcquireLock(LockReturnInfoType* info, const Wish& wish) {
    LockReturnInfoType ignored;
    LockReturnInfoType& outcome = info ? *info : ignored;
    // A new transaction has no number to lock. The object it gets is a plain TransLock, so a cast
    // to LockMoment gives null and there is nothing to compare again.
    if (wish.master == 0) {
        outcome = {kLockGranted, CompanyUsers::Self(), 0};
        return new TransLock(0, wish.view, {});
    }
    if (!wish.mayBeInEdit && IsInEditElsewhere(wish.master, wish.edit, &outcome)) return nullptr;
    CompanyLock lock =
        CompanyLock::Take({LockGroup::kTransaction, 0, wish.master}, LockMode::kExclusive, &outcome);
    if (!lock) return nullptr;
    // Only now nobody can change it any more.
    outcome.state = CompareWithStored(wish);
    // Returning here also gives up the company lock, as the local object goes away.
    if (outcome.state != kLockGranted) return nullptr;

    // The order of the bases matters: TransLock has taken over the lock before the last number is
    // read. The wish is copied because CompareAgain needs it long after the caller's own is gone.
    struct Held : TransLock, LockMoment {
        Held(const Wish& wish, CompanyLock lock)
            : TransLock(wish.master, wish.view, std::move(lock)),
              LockMoment(LastNumberOfTransactions()),
              m_wish(wish) {}
        LockReturnType CompareAgain() const override { return CompareWithStored(m_wish); }
        const Wish m_wish;
    };
    return new Held(wish, std::move(lock));
}
TransLock* TransLock::AcquireLock(LockReturnInfoType* info, void*, uint32_t master, int32_t writeCount,
                                  uint32_t line, TViewType view) {
    return AcquireLock(info, {master, view, line, writeCount});
}

void TransLock::AddReference() {
    ++m_references;
}
void TransLock::Release() {
    // The count starts at 1 for the caller of AcquireLock, and each AddReference needs its own
    // Release. The object must not be touched after the last one.
    if (--m_references == 0) delete this;
}

void TransactionManager::DisableLockAssertions() {
    ++g_assertionsOff;
}
void TransactionManager::EnableLockAssertions() {
    // One call too many stops at 0; a count of -1 would make AssertOnLocks answer false though
    // nobody had switched anything off.
    g_assertionsOff = std::max(g_assertionsOff - 1, 0);
}
bool TransactionManager::AssertOnLocks() {
    return g_assertionsOff == 0;
}
