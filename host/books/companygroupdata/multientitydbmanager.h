#pragma once
// What became of the transactions that a company shares with the others of its group.

#include <vector>

#include "host/ground/base/status.h"

namespace DMMultiEntityTransaction {
enum Status : int16_t { kNotSent = 0, kWaiting = 1, kNotDelivered = 2, kAgreed = 3, kDeclined = 4 };
struct DBMultiEntityTransaction {
    uint32_t transactionId = 0;
    int32_t relationId = 0;  // to which other company
    int16_t status = kNotSent;
};
}  // namespace DMMultiEntityTransaction

namespace DMMultiEntityRelation {
constexpr int16_t kOfferedOnLines = 3;
struct DBMultiEntityRelation {
    int32_t id = 0;
    Util::TString entityId, name;  // of the other company
    int16_t kind = kOfferedOnLines;
    int32_t accountRecNum = 0, otherAccountRecNum = 0;  // what it owes stands on the first here
};
}  // namespace DMMultiEntityRelation

namespace MultiEntityDBManager {
struct MultiEntityDBManager {
    static Util::Status GetAllRelations(std::vector<DMMultiEntityRelation::DBMultiEntityRelation>& out);

    // A record for each company that it reaches; none: it reaches no other.
    static Util::Status GetTransactionWithTargets(
        uint32_t recNum, std::vector<DMMultiEntityTransaction::DBMultiEntityTransaction>& out);
};
}  // namespace MultiEntityDBManager
