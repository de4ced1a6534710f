/*
 * Answers which other companies can be chosen and what became of a shared transaction. A connected
 * group answers for its transactions through its own function; without one, only the members named
 * in the settings count. Both methods empty the caller's list first, so nothing of an earlier
 * answer remains.
 */
#include "host/books/companygroupdata/multientitydbmanager.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/companygroupdriver/multientitydriver.h"

Util::Status MultiEntityDBManager::MultiEntityDBManager::GetTransactionWithTargets(
    uint32_t recNum, std::vector<DMMultiEntityTransaction::DBMultiEntityTransaction>& out) {
    out.clear();
    auto* ask = GetCompanyGroup().getTransaction;
    if (ask) return ask(recNum, out);
    return LocalGroupMembers().empty() ? Util::Status::GetFailed()
                                       : Util::Status::GetSucceeded();  // not sent
}

Util::Status MultiEntityDBManager::MultiEntityDBManager::GetAllRelations(
    std::vector<DMMultiEntityRelation::DBMultiEntityRelation>& out) {
    out.clear();
    for (const LocalGroupMember& member : LocalGroupMembers()) {
        const int32_t account = GetAccntListPtr()->FindByName(member.account);
        // The id is the member's position counted from 1: the second gets 2, so reordering the
        // settings renumbers the relations. Both sides get the same account.
        out.push_back({int32_t(out.size()) + 1, member.name, member.name,
                       DMMultiEntityRelation::kOfferedOnLines, account, account});
    }
    return Util::Status::GetSucceeded();
}
