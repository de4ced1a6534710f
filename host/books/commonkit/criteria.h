#pragma once
// Which transactions a list shows. A new record lets every posting transaction in, each field that is set
// narrows it. With an account or an item the list has a row for each line that posts to it or holds it, else
// one for each transaction.

#include <cstdint>

#include "host/books/commonkit/containers.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/ground/baseruntime/baltype.h"

struct TCritType {
    int32_t account = 0;        // 0 any
    int32_t sourceAccount = 0;  // of line 0
    int32_t name = 0;           // 0 any
    OwnedSet names;             // one of several
    int32_t item = 0;
    int32_t currency = 0;
    char document[21] = "";
    OwnedSet records;  // only these transactions; null: all

    BalType amount;
    int16_t amountTest = kAmountNoTest;
    DateType32 fromDate, toDate;  // null: open
    DateType32 dueTo;             // due on or before

    uint8_t openOnly = 0;  // 3 only documents with something left to receive, invoice, bill or pay
    uint8_t receiveFor =
        0;               // what is left is counted for 5 a check or card charge, 1 a bill, 3 an item receipt
    uint8_t status = 0;  // 3 not yet reconciled, 4 reconciled, 6 and 8 receipts not yet billed
    uint8_t side = 0;    // 2 deposits, 4 payments, 0 both
    int16_t printState = 0;  // 2 marked to be printed
    uint32_t flags = kPosting;
    uint32_t linked = 0, linkTypes = 0;  // linked with that transaction by those types
    int16_t sortKind = 0;                // 1 date, 3 and 9 name, 4 and 53 number, 5 due date, 12 amount

    void SetView(const TViewBitset& set) { views = set; }
    void SetPaid(int32_t how) { paid = how; }  // 2 only with an open balance
    void AnyName() {
        name = 0;
        names = nullptr;
    }

    static constexpr int16_t kAmountEqual = 0, kAmountAtMost = 1, kAmountNoTest = 2;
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
};
inline TCritEditTag* TCritEditNew() {
    return new TCritEditTag;
}
inline void TCritEditDelete(TCritEditTag* criteria) {
    delete criteria;
}

TCritType* GetTCrit();  // a new one; the caller deletes it, lists copy what they need
