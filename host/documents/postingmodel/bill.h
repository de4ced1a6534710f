#pragma once
// Bills. Their window is not built yet, and so there are none.

#include "host/documents/postingmodel/transaction.h"

class CBill : public CTransaction {
  protected:
    using CTransaction::CTransaction;
};
