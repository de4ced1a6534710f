#pragma once
// Which transactions a list shows. A new record lets every posting transaction in, each field that is set
// narrows it. With an account or an item the list has a row for each line that posts to it or holds it, and
// with SetPaid for each line that is open; else one for each transaction.

#include <cstdint>

#include "host/books/commonkit/containers.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/ground/baseruntime/baltype.h"

struct TCritType {
    int32_t account = 0;        // 0 any
    int32_t sourceAccount = 0;  // of line 0
    int32_t name = 0;           // 0 any; with an account or SetPaid the line's own, else that of line 0
    bool withJobs = false;      // also the names below it
    OwnedSet names;             // one of several
    int32_t item = 0;
    int32_t currency = 0;
    OwnedSet records;  // only these transactions; null: all

    DateType32 fromDate, toDate;  // null: open
    DateType32 dueTo;             // due on or before

    uint8_t openOnly = 0;    // kOpenDocuments: only those with something left to receive, invoice or bill
    uint8_t receiveFor = 0;  // for which of them that is counted
    uint8_t status = 0;
    uint8_t side = 0;
    int16_t printState = 0;
    uint32_t flags = kPosting;
    // Linked with that transaction, by one of those types (0: any). Beside SetPaid or openOnly it lets in
    // more: what is open, and what the transaction has settled.
    uint32_t linked = 0, linkTypes = 0;
    int16_t sortKind = 0;

    void SetView(const TViewBitset& set) { views = set; }
    void SetPaid(int32_t how) { paid = how; }  // kUnpaid, see postingkernel/openamounts.h

    static constexpr int32_t kUnpaid = 2;
    static constexpr uint8_t kOpenDocuments = 3;
    static constexpr uint8_t kForBill = 1, kForReceipt = 3, kForCheck = 5;
    static constexpr uint8_t kUnreconciled = 3, kReconciled = 4, kReceiptsToBill = 6,
                             kReceiptsToBillApart = 8;  // with enhanced receiving
    // Debits are deposits, invoices and vendors' credits; credits are checks, bills and customers' credits.
    static constexpr uint8_t kDebits = 2, kCredits = 4;
    static constexpr int16_t kToBePrinted = 2;
    static constexpr int16_t kByDate = 1, kByName = 3, kByNumber = 4, kByDueDate = 5, kByNameToo = 9,
                             kByAmount = 12, kByPayMeth = 16, kByDiscountDate = 24, kByNumberToo = 53,
                             kByCustomer = 0x2002;
    static constexpr uint32_t kNothing = 0x40, kNonPosting = 0x80, kPosting = 0x100,
                              kNoFinanceCharges = 0x8000, kOnlyFinanceCharges = 0x10000;

    TViewBitset views;  // empty, or with view 0: all
    int32_t paid = 0;
};
// What a report is about, as its window lets it be edited.
struct TCritEditTag {
    TViewBitset views;
    uint32_t transaction[2] = {};  // the first and the last; of one transaction twice its number
    uint8_t history = 0;           // with what became of it
    int32_t name = 0;              // place among the choices of the name list, 0 any
    int32_t account = 0;
    int64_t statement = 0;  // a reconciled one
};
inline TCritEditTag* TCritEditNew() {
    return new TCritEditTag;
}
inline void TCritEditDelete(TCritEditTag* criteria) {
    delete criteria;
}

TCritType* GetTCrit();  // a new one; the caller deletes it, lists copy what they need
