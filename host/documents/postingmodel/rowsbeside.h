#pragma once
// Some kinds of transactions keep rows beside their lines: the invoices and bills that a payment pays, the
// shares of a shipping bill. These follow the transaction's steps.
//
// A rule that only some kinds have is an interface like this one. Such a kind derives from it, and the step
// asks the transaction for it, so that it builds nobody else.

class RowsBeside {
  public:
    virtual void CompleteLines() {}  // before a save: the lines that follow from the rows
    virtual void Voided() = 0;

    // Null: the transaction has none.
    template <class Transaction>
    static RowsBeside* Of(Transaction* transaction) {
        return dynamic_cast<RowsBeside*>(transaction);
    }

  protected:
    ~RowsBeside() = default;
};
