#include "host/books/storekernel/companyusers.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <thread>
#include <unordered_map>

#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/text.h"

namespace {

// Nothing else in the program may open this file: closing it there would drop the locks.
//
// Each thing that can be locked stands for a stretch of the file. A program locks as many bytes of it as its
// own number says and one more: the length of a lock tells its holder.
constexpr int64_t kStretch = 1024;
constexpr int32_t kMostUsers = 1000;
constexpr size_t kNameSize = 64;  // the names of the users are the content of the file

off_t PlaceOf(const LockedThing& thing) {
    int64_t number = int64_t(thing.group) << 48 | int64_t(thing.kind) << 32 | int64_t(thing.key);
    return off_t(number * kStretch);
}
off_t PlaceOfUser(int32_t user) {
    return PlaceOf({LockGroup::kUser, 0, uint32_t(user)});
}

struct Holders {
    int shared = 0, exclusive = 0;
};

struct UsersFile {
    std::string path;
    int descriptor = -1;
    int32_t self = -1;
    std::unordered_map<off_t, Holders> held;

    bool Lock(short type, off_t place) {
        struct flock lock {};
        lock.l_type = type;
        lock.l_start = place;
        lock.l_len = self + 1;
        return fcntl(descriptor, F_SETLK, &lock) == 0;
    }
    // The first other program that keeps us from such a lock; -1: nobody does.
    int32_t Blocker(short type, off_t place, off_t length) const {
        struct flock lock {};
        lock.l_type = type;
        lock.l_start = place;
        lock.l_len = length;
        if (fcntl(descriptor, F_GETLK, &lock) != 0 || lock.l_type == F_UNLCK) return -1;
        return int32_t(lock.l_len) - 1;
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

// Whoever may open the company should be able to open this file too.
void ShareLike(const struct stat& company, int descriptor) {
    bool isShared = fchmod(descriptor, company.st_mode & 0666) == 0;
    if (geteuid() == 0) isShared = fchown(descriptor, company.st_uid, company.st_gid) == 0 && isShared;
    if (!isShared) KX_LOG(4, 5)("other users may not be able to open the company at the same time");
}

bool Open(const std::string& company, UsersFile& users) {
    struct stat like {};
    if (stat(company.c_str(), &like) != 0) return false;
    constexpr int kHow = O_RDWR | O_CLOEXEC | O_NOFOLLOW;
    users.descriptor = open(users.path.c_str(), kHow);
    if (users.descriptor >= 0) return true;
    users.descriptor = open(users.path.c_str(), kHow | O_CREAT, like.st_mode & 0666);
    if (users.descriptor >= 0) ShareLike(like, users.descriptor);
    return users.descriptor >= 0;
}

bool TakePlace(UsersFile& users) {
    for (users.self = 0; users.self < kMostUsers; ++users.self) {
        if (!users.Lock(F_WRLCK, PlaceOfUser(users.self))) continue;
        char name[kNameSize] = {};
        Util::CopyText(name, SystemUserName().c_str());
        return pwrite(users.descriptor, name, sizeof name, off_t(users.self * kNameSize)) == sizeof name;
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
        if (holders.exclusive == 0 && holders.shared == 0) {
            users->held.erase(place);
            users->Lock(F_UNLCK, place);
        } else if (holders.exclusive == 0 && mode == LockMode::kExclusive) {
            users->Lock(F_RDLCK, place);
        }
    }
};

CompanyLock CompanyLock::Take(const LockedThing& thing, LockMode mode, LockReturnInfoType* info) {
    LockReturnInfoType ignored;
    LockReturnInfoType& outcome = info ? *info : ignored;
    outcome = LockReturnInfoType();
    CompanyLock lock;
    if (!g_users) return lock;
    const off_t place = PlaceOf(thing);
    const short type = mode == LockMode::kExclusive ? F_WRLCK : F_RDLCK;
    Holders held;
    if (auto found = g_users->held.find(place); found != g_users->held.end()) held = found->second;
    bool isCovered = held.exclusive > 0 || (held.shared > 0 && mode == LockMode::kShared);
    while (!isCovered && !g_users->Lock(type, place)) {
        if (errno != EAGAIN && errno != EACCES && errno != EINTR) return lock;
        outcome.holder = g_users->Blocker(type, place, 1);
        if (outcome.holder < 0) continue;  // given back meanwhile
        outcome.state = kLockInUse;
        return lock;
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
    if (fcntl(g_users->descriptor, F_SETLK, &all) == 0) unlink(g_users->path.c_str());
    close(g_users->descriptor);
    g_users->descriptor = -1;
    g_users.reset();
}

bool CompanyUsers::OthersAreHere() {
    return g_users && g_users->Blocker(F_WRLCK, PlaceOfUser(0), kMostUsers * kStretch) >= 0;
}

int32_t CompanyUsers::Count() {
    if (!g_users) return 0;
    if (!OthersAreHere()) return 1;
    struct stat file {};
    fstat(g_users->descriptor, &file);
    int32_t count = 1;
    for (int32_t user = 0; user < int32_t(file.st_size / kNameSize); ++user) {
        count += g_users->Blocker(F_WRLCK, PlaceOfUser(user), 1) >= 0;
    }
    return count;
}

int32_t CompanyUsers::Self() {
    return g_users ? g_users->self : -1;
}

std::string CompanyUsers::Name(int32_t holder) {
    char name[kNameSize] = {};
    if (!g_users || holder < 0) return "";
    if (pread(g_users->descriptor, name, sizeof name - 1, off_t(holder * kNameSize)) < 0) return "";
    return name;
}
