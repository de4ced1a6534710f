/*
 * Merges what others have stored about a transaction into a copy that is being edited. Ordinary
 * lines are matched by record number, wherever they stand, in three states: as edited, as read and
 * as stored now. The sets of lines are compared first, so a refusal leaves everything untouched.
 */
#include "host/books/postingkernel/takeup.h"

#include <algorithm>
#include <map>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

namespace {

// The program adds and drops the others by itself.
std::map<uint32_t, TargType*> OrdinaryLines(const TransTag& trans) {
    std::map<uint32_t, TargType*> lines;
    for (int32_t n = 0; TargType* line = trans.GetTarget(n); ++n) {
        if (line->GetRecNum() && line->GetLineKind() == kLineOrdinary) lines[line->GetRecNum()] = line;
    }
    return lines;
}

}  // namespace

bool TakeUpStored(TransTag& edited, TransTag& asRead, const TransTag& stored) {
    const std::map<uint32_t, TargType*> own = OrdinaryLines(edited), before = OrdinaryLines(asRead),
                                        now = OrdinaryLines(stored);
    auto isSameLine = [](const auto& a, const auto& b) { return a.first == b.first; };
    if (!std::ranges::equal(before, now, isSameLine)) return false;
    MasterTable().TakeUp(*edited.GetMaster(), *asRead.GetMaster(), *stored.GetMaster());
    for (const auto& [recNum, line] : before) {
        const auto found = own.find(recNum);  // else it was deleted here
        // A line deleted in the edit has nothing to merge into, so the line as read is passed in
        // its place.
        LineTable().TakeUp(found == own.end() ? *line : *found->second, *line, *now.at(recNum));
    }
    return true;
}
