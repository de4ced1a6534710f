#pragma once
// An item gets another account: what was recorded of it stays on the former one, and its window says so, with
// what a journal entry would have to move.

#include "host/books/catalogmodel/item.h"

class FormerAccounts {
  public:
    // Before the record is saved; of another list it has nothing to tell.
    explicit FormerAccounts(const CAbstractEdListElement& record);

    void Tell() const;  // once it is saved

  private:
    CItem m_item;  // as it was
};
