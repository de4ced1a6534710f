#pragma once
// Reads while one lives are quicker, for the company is locked once for all of them, and see it as it was at
// its beginning. Like a statement it has to end before a save begins.

#include "host/books/storekernel/companyfile.h"

class ReadTogether {
  public:
    ReadTogether() { m_held.Next(); }

  private:
    Sql m_held{"SELECT 1 FROM sqlite_master"};
};
