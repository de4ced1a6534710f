#pragma once
// Walking the records of a view in list order.
//
//   CAccnt account;
//   EdListViewIter banks(GetAccntListPtr(), KxEnumerations::kAccntBank + 1, kLeaveHiddenOut);
//   for (bool more = banks.First(account); more; more = banks.Next(account)) …

#include "host/books/recordelements/edlist.h"

constexpr int16_t kWithHidden = 0, kLeaveHiddenOut = 1;

class EdListViewIter {
  public:
    EdListViewIter(EdListTag* list, int16_t view, int16_t hideMode);
    EdListViewIter(EdListTag* list, const std::vector<int16_t>& views, int16_t hideMode);
    bool First(CAbstractEdListElement& out);
    bool Next(CAbstractEdListElement& out);  // false at the end; `out` is then empty
    int32_t GetTotal() const { return int32_t(m_records.size()); }

  private:
    std::vector<int32_t> m_records;
    size_t m_next = 0;
};
