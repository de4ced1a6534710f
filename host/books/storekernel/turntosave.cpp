#include "host/books/storekernel/turntosave.h"

#include <chrono>
#include <thread>

#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/refusal.h"

CompanyLock WaitForTurnToSave() {
    constexpr LockedThing kSaving{LockGroup::kNumber, 0xFFFF};
    const auto end = std::chrono::steady_clock::now() + kWaitForOthers;
    CompanyLock turn = CompanyLock::Take(kSaving, LockMode::kExclusive);
    while (!turn && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(kLookAgain);
        turn = CompanyLock::Take(kSaving, LockMode::kExclusive);
    }
    if (!turn) RefuseSave(kOthersAreWriting);
    return turn;
}
