/*
 * Gathers the registered checks and asks them until one refuses.
 */
#include "host/documents/postingmodel/checksofchange.h"

#include <vector>

namespace {

std::vector<CheckOfChange::Check>& Checks() {
    // Built on first use, so static objects of other files can register during startup in whatever
    // order.
    static std::vector<CheckOfChange::Check> all;
    return all;
}

}  // namespace

CheckOfChange::CheckOfChange(Check check) {
    Checks().push_back(check);
}

HRESULT MayBeChangedTo(const TransTag& stored, const TransTag& changed) {
    for (CheckOfChange::Check check : Checks()) {
        if (HRESULT refused = check(stored, changed); FAILED(refused)) return refused;
    }
    return kOk;
}
