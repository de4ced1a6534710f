#pragma once
// The row buffer of a line table: one binder a column, each bound to the line of the row that the table needs
// at the moment. A form derives its own, makes it in OnTableAllocStringBuffer, and describes each column by
// the member that holds its binder.

#include <cstdint>

class CTransaction;

class CTransactionTableData {
  public:
    virtual ~CTransactionTableData() = default;
    virtual void AllocateDefaultBinders() {}  // once, after it was made: binds it to no line
    virtual void AllocateRowBinders(int64_t /*row*/) {}
    // Binds it to that line of the transaction; without one to a line that keeps nothing.
    virtual void AllocateBinders(const CTransaction*, int64_t /*row*/) {}
    virtual void DeleteCurrentBinders() {}
};
