#pragma once
// What memorised transactions hold. They are kept like transactions but apart from the books: nothing of them
// is posted, counted or listed there.

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"

class TransTag;

// The content as that of a new transaction, in place of what the memorised one held. Inside a
// WriteTransaction.
bool StoreMemorised(int32_t memorised, const TransTag& trans);
bool EraseMemorised(int32_t memorised);
DateType32 DateOfMemorised(int32_t memorised);           // that it was memorised with
bool ReadMemorised(int32_t memorised, TransTag& trans);  // false: it holds nothing
