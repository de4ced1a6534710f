/*
 * Decides whether an inactive record disappears, by asking rules that lists register through
 * StaysThoughInactive; a single rule that wants the record is enough to keep it.
 */
#include "host/books/recordelements/leftout.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "host/books/recordelements/edlist.h"

namespace {

using Stays = bool (*)(const CAbstractEdListElement& element);

std::vector<Stays>& Rules() {
    static auto* rules = new std::vector<Stays>;
    return *rules;
}

}  // namespace

StaysThoughInactive::StaysThoughInactive(bool (*stays)(const CAbstractEdListElement& element)) {
    Rules().push_back(stays);
}

bool IsLeftOut(const CAbstractEdListElement& element) {
    // For an active record the rules are not asked at all.
    return element.GetIsHidden() &&
           std::ranges::none_of(Rules(), [&](Stays stays) { return stays(element); });
}

bool IsLeftOut(EdListTag* list, int32_t recNum) {
    return IsLeftOut(*std::unique_ptr<CAbstractEdListElement>(EdListInstantiateClass(list, recNum)));
}
