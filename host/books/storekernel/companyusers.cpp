#include "host/books/storekernel/companyusers.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <thread>
#include <unordered_map>

#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/networkdrive.h"
#include "host/books/storekernel/sharing.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/text.h"

namespace {

// The locks belong to the open file, not to the process, which would lose them all when a file dialog has had
// a look into the file.
//
// Each thing that can be locked stands for a stretch of the file. A program locks as many bytes of it as its
// own number says and one more: the length of a lock tells its holder.
constexpr int64_t kStretch = 1024;
constexpr int32_t kMostUsers = 1000;

// The content of the file begins with one of these for each user number.
struct Visitor {
    char name[60] = {};
    uint32_t visit = 0;  // counts the programs that have had this number
};

// The system walks all locks of a file for each new one, so that 10,000 take seconds. A program that holds
// many therefore keeps the lock of a further transaction, list record or serial number only while it writes
// a claim into the file, and whoever gets such a lock looks for claims. A claim counts while the visit lasts:
// it too ends with its program.
struct Claim {
    int32_t user = 0;
    uint32_t visit = 0;  // 0: none
};
constexpr size_t kManyLocks = 64;

// Behind the exclusive claim of a list record, each of the first users has a seat for a shared one.
constexpr int32_t kSeats = 15;
using Seats = std::array<Claim, kSeats>;

// The key of a serial number is a hash. Those that differ only above this limit are one thing.
constexpr uint32_t kSerialKeys = 1 << 22;
bool IsSerialNumber(const LockedThing& thing) {
    constexpr uint16_t kOfItems = 3;
    return thing.group == LockGroup::kNumber && thing.kind == kOfItems;
}
uint32_t KeyOf(const LockedThing& thing) {
    return IsSerialNumber(thing) ? thing.key % kSerialKeys : thing.key;
}

off_t ContentOfUser(int32_t user) {
    return off_t(user * sizeof(Visitor));
}
// First come the serial numbers. Behind them transactions and list records take turns, a run of claims each,
// and the lists take turns among themselves: so what is claimed together lies together. 0: never claimed.
off_t ContentOfClaim(const LockedThing& thing) {
    constexpr int64_t kMostLists = 64, kRun = 512;
    const auto slot = [](int64_t number) {
        return ContentOfUser(kMostUsers) + off_t(number * sizeof(Claim));
    };
    const auto inTurn = [](int64_t number, int64_t turn, int64_t turns) {
        return (number / kRun * turns + turn) * kRun + number % kRun;
    };
    if (IsSerialNumber(thing)) return slot(KeyOf(thing));
    if (thing.group == LockGroup::kTransaction) return slot(kSerialKeys + inTurn(thing.key, 0, 2));
    if (thing.group != LockGroup::kListRecord || thing.kind >= kMostLists || int32_t(thing.key) < 0) return 0;
    static_assert(kRun % (1 + kSeats) == 0);
    const int64_t amongLists = inTurn(int64_t(thing.key) * (1 + kSeats), thing.kind, kMostLists);
    return slot(kSerialKeys + inTurn(amongLists, 1, 2));
}
// 0: he has none there.
off_t ContentOfSeat(const LockedThing& thing, int32_t user) {
    const off_t claim = thing.group == LockGroup::kListRecord && user < kSeats ? ContentOfClaim(thing) : 0;
    return claim ? claim + off_t((1 + user) * sizeof(Claim)) : 0;
}

off_t PlaceOf(const LockedThing& thing) {
    int64_t number = int64_t(thing.group) << 48 | int64_t(thing.kind) << 32 | int64_t(KeyOf(thing));
    return off_t(number * kStretch);
}
off_t PlaceOfUser(int32_t user) {
    return PlaceOf({LockGroup::kUser, 0, uint32_t(user)});
}

struct Holders {
    int shared = 0, exclusive = 0;
    off_t claim = 0, seat = 0;  // where the exclusive and the shared claim stand for the lock; 0: none does

    bool Cover(LockMode mode) const {
        return claim || exclusive > 0 || (shared > 0 && mode == LockMode::kShared);
    }
    // What the system must hold for them while none is exclusive.
    short LockWhenShared() const { return shared > 0 && !claim && !seat ? F_RDLCK : F_UNLCK; }
};

struct UsersFile {
    std::string path;
    int descriptor = -1;
    int32_t self = -1;
    uint32_t visit = 0;
    std::unordered_map<off_t, Holders> held;

    bool Lock(short type, off_t place) {
        struct flock lock {};
        lock.l_type = type;
        lock.l_start = place;
        lock.l_len = self + 1;
        return fcntl(descriptor, F_OFD_SETLK, &lock) == 0;
    }
    // The first other program that keeps us from such a lock; -1: nobody does.
    int32_t Blocker(short type, off_t place, off_t length) const {
        struct flock lock {};
        lock.l_type = type;
        lock.l_start = place;
        lock.l_len = length;
        if (fcntl(descriptor, F_OFD_GETLK, &lock) != 0 || lock.l_type == F_UNLCK) return -1;
        return int32_t(lock.l_len) - 1;
    }
    template <class Record>
    Record Read(off_t content) const {  // empty where nothing was written
        Record record;
        return pread(descriptor, &record, sizeof record, content) > 0 ? record : Record();
    }
    template <class Record>
    bool Write(off_t content, const Record& record) {
        return pwrite(descriptor, &record, sizeof record, content) == sizeof record;
    }
    // The other program whose claim it is; -1: it is none, or ours, or has ended.
    int32_t Claimant(const Claim& claim) const {
        if (claim.visit == 0 || claim.user < 0 || claim.user >= kMostUsers) return -1;
        if (Read<Visitor>(ContentOfUser(claim.user)).visit != claim.visit) return -1;
        return Blocker(F_WRLCK, PlaceOfUser(claim.user), 1);
    }
    // The first other program whose claim keeps us from the thing; -1: nobody's does.
    int32_t Claimant(const LockedThing& thing, LockMode mode) const {
        const off_t claim = ContentOfClaim(thing), seats = ContentOfSeat(thing, 0);
        int32_t other = claim ? Claimant(Read<Claim>(claim)) : -1;
        if (!seats || mode == LockMode::kShared) return other;
        for (const Claim& shared : Read<Seats>(seats)) other = other < 0 ? Claimant(shared) : other;
        return other;
    }
    // Refused, it leaves what is `held` as it was.
    bool LockAgainstOthers(const LockedThing& thing, LockMode mode, const Holders& held,
                           LockReturnInfoType& refusal) {
        const off_t place = PlaceOf(thing);
        const short type = mode == LockMode::kExclusive ? F_WRLCK : F_RDLCK;
        while (!Lock(type, place)) {
            if (errno != EAGAIN && errno != EACCES && errno != EINTR) return false;
            refusal.holder = Blocker(type, place, 1);
            if (refusal.holder < 0) continue;  // given back meanwhile
            refusal.state = kLockInUse;
            return false;
        }
        refusal.holder = Claimant(thing, mode);
        if (refusal.holder < 0) return true;
        Lock(held.LockWhenShared(), place);
        refusal.state = kLockInUse;
        return false;
    }
    // The lock stays where no claim can be written, and where a shared one that it holds too would lack one.
    void ClaimInstead(const LockedThing& thing, LockMode mode, Holders& held) {
        const bool isShared = mode == LockMode::kShared;
        const off_t content = isShared ? ContentOfSeat(thing, self) : ContentOfClaim(thing);
        if (!content || held.LockWhenShared() != F_UNLCK || !Write(content, Claim{self, visit})) return;
        (isShared ? held.seat : held.claim) = content;
        Lock(F_UNLCK, PlaceOf(thing));
    }
    bool IsCurrent() const {  // not removed by a program that left while we came
        struct stat opened {};
        struct stat named {};
        return fstat(descriptor, &opened) == 0 && stat(path.c_str(), &named) == 0 &&
               opened.st_ino == named.st_ino && opened.st_dev == named.st_dev;
    }
};

std::shared_ptr<UsersFile> g_users;

std::string SystemUserName() {
    const passwd* user = getpwuid(geteuid());
    if (!user) return "User " + std::to_string(geteuid());
    std::string fullName(user->pw_gecos ? user->pw_gecos : "");
    fullName.resize(std::min(fullName.size(), fullName.find(',')));
    return fullName.empty() ? user->pw_name : fullName;
}

bool Open(const std::string& company, UsersFile& users) {
    struct stat like {};
    if (stat(company.c_str(), &like) != 0) return false;
    constexpr int kHow = O_RDWR | O_CLOEXEC | O_NOFOLLOW;
    users.descriptor = open(users.path.c_str(), kHow);
    if (users.descriptor >= 0) return true;
    users.descriptor = open(users.path.c_str(), kHow | O_CREAT, like.st_mode & 0666);
    if (users.descriptor >= 0) ShareLike(like, users.path);
    return users.descriptor >= 0;
}

bool TakePlace(UsersFile& users) {
    for (users.self = 0; users.self < kMostUsers; ++users.self) {
        if (!users.Lock(F_WRLCK, PlaceOfUser(users.self))) continue;
        Visitor visitor;
        Util::CopyText(visitor.name, SystemUserName().c_str());
        users.visit = visitor.visit = users.Read<Visitor>(ContentOfUser(users.self)).visit + 1;
        return users.Write(ContentOfUser(users.self), visitor);
    }
    return false;
}

}  // namespace

struct CompanyLock::Held {
    std::shared_ptr<UsersFile> users;
    off_t place;
    LockMode mode;

    ~Held() {
        Holders& holders = users->held[place];
        --(mode == LockMode::kExclusive ? holders.exclusive : holders.shared);
        if (holders.exclusive > 0) return;
        const bool isFree = holders.shared == 0;
        if (isFree || holders.seat) Withdraw(holders.claim);
        if (isFree) Withdraw(holders.seat);
        if (isFree || mode == LockMode::kExclusive) users->Lock(holders.LockWhenShared(), place);
        if (isFree) users->held.erase(place);
    }

    void Withdraw(off_t& claim) const {
        if (claim && users == g_users && !users->Write(claim, Claim()))
            KX_LOG(4, 5)("a record stays locked until the company is closed");
        claim = 0;
    }
};

CompanyLock CompanyLock::Take(const LockedThing& thing, LockMode mode, LockReturnInfoType* info) {
    LockReturnInfoType ignored;
    LockReturnInfoType& outcome = info ? *info : ignored;
    outcome = LockReturnInfoType();
    CompanyLock lock;
    if (!g_users) return lock;
    const off_t place = PlaceOf(thing);
    Holders held;
    if (auto found = g_users->held.find(place); found != g_users->held.end()) held = found->second;
    if (!held.Cover(mode)) {
        if (!g_users->LockAgainstOthers(thing, mode, held, outcome)) return lock;
        if (g_users->held.size() >= kManyLocks) g_users->ClaimInstead(thing, mode, held);
    }
    ++(mode == LockMode::kExclusive ? held.exclusive : held.shared);
    g_users->held[place] = held;
    lock.m_held.reset(new Held{g_users, place, mode});
    outcome.state = kLockGranted;
    outcome.holder = g_users->self;
    return lock;
}

CompanyLock::operator bool() const {
    return m_held && m_held->users == g_users;
}

bool CompanyUsers::Join(const std::string& company) {
    Leave();
    auto users = std::make_shared<UsersFile>();
    users->path = company + "-users";
    constexpr int kTries = 100;  // while others leave and take the file with them
    for (int i = 0; i < kTries; ++i) {
        if (!Open(company, *users)) return false;
        if (TakePlace(*users) && users->IsCurrent()) {
            g_users = users;
            return true;
        }
        close(users->descriptor);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

void CompanyUsers::Leave() {
    if (!g_users) return;
    // The last one takes the file away; nobody can come while all of it is locked.
    struct flock all {};
    all.l_type = F_WRLCK;
    if (fcntl(g_users->descriptor, F_OFD_SETLK, &all) == 0) unlink(g_users->path.c_str());
    close(g_users->descriptor);
    g_users->descriptor = -1;
    g_users.reset();
}

void WaitToLeave() {
    constexpr int kTries = 1000;  // a program that was stopped there must not stop all
    const off_t door = PlaceOfUser(kMostUsers);
    for (int i = 0; g_users && !g_users->Lock(F_WRLCK, door) && i < kTries; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

std::string UserOfCompany(const std::string& path) {
    UsersFile users;
    users.descriptor = open((path + "-users").c_str(), O_RDWR | O_CLOEXEC | O_NOFOLLOW);
    if (users.descriptor < 0) return "";
    const int32_t user = users.Blocker(F_WRLCK, PlaceOfUser(0), kMostUsers * kStretch);
    const std::string name = user < 0 ? "" : users.Read<Visitor>(ContentOfUser(user)).name;
    close(users.descriptor);
    return name;
}

bool CompanyUsers::OthersAreHere() {
    return g_users && g_users->Blocker(F_WRLCK, PlaceOfUser(0), kMostUsers * kStretch) >= 0;
}

int32_t CompanyUsers::Count() {
    if (!g_users) return 0;
    if (!OthersAreHere()) return 1;
    int32_t count = 1;
    for (int32_t user = 0; user < kMostUsers; ++user) {
        if (g_users->Read<Visitor>(ContentOfUser(user)).visit == 0) break;  // numbers are taken in order
        count += g_users->Blocker(F_WRLCK, PlaceOfUser(user), 1) >= 0;
    }
    return count;
}

int32_t CompanyUsers::Self() {
    return g_users ? g_users->self : -1;
}

std::string CompanyUsers::Name(int32_t holder) {
    if (!g_users || holder < 0) return "";
    auto visitor = g_users->Read<Visitor>(ContentOfUser(holder));
    visitor.name[sizeof visitor.name - 1] = 0;
    return visitor.name;
}
