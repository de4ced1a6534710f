#pragma once
// Some kinds of transactions keep rows beside their lines: the invoices and bills that a payment pays, the
// shares of a shipping bill. These follow the transaction's steps.
//
// A rule that only some kinds have is an interface like this one. Such a kind derives from it, and the step
// asks the transaction for it, so that it builds nobody else.

#include <cstdint>
#include <map>

#include "host/ground/baseruntime/baltype.h"

class RowsBeside {
  public:
    virtual void CompleteLines() {}  // before a save: the lines that follow from the rows
    virtual void Voided() = 0;

    // Money that pays none of the rows, and what the transactions of these still lack, or needn't be paid.
    struct MoneyLeft {
        BalType amount = BalType_ZERO_DOLLAR;
        std::map<uint32_t, BalType> open{}, discounts{};
        bool followsTicks = false;  // a tick adds to the amount instead of using it
    };
    virtual MoneyLeft GetMoneyLeft() const { return {}; }

    // Null: the transaction has none.
    template <class Transaction>
    static RowsBeside* Of(Transaction* transaction) {
        return dynamic_cast<RowsBeside*>(transaction);
    }

  protected:
    ~RowsBeside() = default;
};
