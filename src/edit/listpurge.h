#pragma once
// Before unused records are thrown out of the lists: which ones do stored transactions name?

#include <cstdint>
#include <set>
#include <utility>

class CAbstractEdListElement;
class MasterType;
class TargType;

class UsedListItems {
  public:
    void Mark(const CAbstractEdListElement& element);  // an empty one marks nothing
    bool IsUsed(const CAbstractEdListElement& element) const;

  private:
    std::set<std::pair<int16_t, int32_t>> m_used;  // list and record number
};

// Goes through everything stored, with progress. False: the user cancelled.
bool TEditMarkUsedListItems(UsedListItems* used);
bool TEditMarkTargetPartsUsed(TargType* line, UsedListItems* used);
bool TEditMarkMasterPartsUsed(MasterType* master, UsedListItems* used);
