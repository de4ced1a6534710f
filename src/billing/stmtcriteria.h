#pragma once
// All that makes one statement what it is, and the two forms in which that is kept with a waiting message.

#include <span>

#include "host/books/catalogmodel/custtype.h"
#include "host/books/postingkernel/receivables.h"

struct StatementMessage {
    uint32_t startDate, endDate, statementDate;
    int32_t custJob;
    uint8_t isPerJob;
    int32_t style, account;
    uint8_t suppressesZero;
    int16_t kind;
    uint8_t onlyPastDue;
    int16_t daysPastDue;
    uint8_t showsInvoiceDetail, isInZipOrder, suppressesBelow;
    char threshold[22];
    uint8_t suppressesNoActivity, suppressesInactive, printsDueDate;
    int32_t custType;
};
static_assert(sizeof(StatementMessage) == 68);

struct CStatementCriteria : StatementOptions {
    void Save(StatementMessage& message) const;
    void Load(const StatementMessage& message);
    // Numbers one after the other, the low byte first. One that ends too early fails and changes nothing.
    HRESULT LoadFromBlob(std::span<const char> blob, int32_t version);

    const CName& GetCustJob() const { return custJob; }

    bool operator==(const CStatementCriteria&) const = default;

    CName custJob;
    CCustType custType;
    int32_t styleRecNum = 0;
};
