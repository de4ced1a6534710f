#pragma once
// Who is working in the open company, and what each of them has locked. Every program that opens the company
// holds its place and its locks as locks of the operating system on a small file beside it ("…-users"), which
// also tells the users' names. So a lock is taken in microseconds and without a write to the company, a
// program that ends in whatever way gives back everything at that moment, and one that lives never loses
// anything.
//
//   CompanyLock lock = CompanyLock::Take({LockGroup::kFeature, 6}, LockMode::kExclusive, &info);
//   if (!lock) tell(WhoHasTheLock(info));

#include <cstdint>
#include <memory>
#include <string>

#include "host/ground/base/lockinfo.h"

enum class LockGroup : uint8_t {
    kUser,         // the place of a program; only the company itself takes these
    kFeature,      // kind: the feature; key: what it works on, 0 the whole company
    kTransaction,  // key: master record number
    kList,         // kind: the list; nobody else adds, renames or removes
    kListRecord,   // kind: the list; key: record number
    kNumber,       // kind and key as their user likes: serial numbers and the like
};

struct LockedThing {
    LockGroup group;
    uint16_t kind = 0;
    uint32_t key = 0;
};

// Locks are between programs: in one program any number of holders share a thing, in either mode. Others are
// kept from sharing while one of them holds it exclusively.
enum class LockMode : uint8_t { kShared, kExclusive };

// A held lock. Copies hold it together; the last one gives it back, or the closing of the company does.
class CompanyLock {
  public:
    CompanyLock() = default;
    // Empty when refused. `info`, if given, tells the outcome: granted, in use with the holder, or failed.
    static CompanyLock Take(const LockedThing& thing, LockMode mode, LockReturnInfoType* info = nullptr);

    explicit operator bool() const;
    void Release() { m_held.reset(); }

  private:
    struct Held;
    std::shared_ptr<Held> m_held;
};

namespace CompanyUsers {

bool OthersAreHere();              // another program has the company open
int32_t Count();                   // programs that have it open, this one included; 0 without a company
int32_t Self();                    // the holder number of this program; -1 without a company
std::string Name(int32_t holder);  // of the user

// For CompanyFile alone. The place is taken before anything of the company is read.
bool Join(const std::string& company);
void Leave();

}  // namespace CompanyUsers
