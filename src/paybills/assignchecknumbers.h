#pragma once
// The checks of a payment run that are written by hand, one a vendor, and the window in which they get their
// numbers.

#include <unordered_map>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"

struct FormWinTag;

struct AssignCheckEntry {
    DateType32 date;
    char number[21] = "";  // empty until it has one
    BalType amount = refBalEmptyDollar();
    CName payee;
};

class CAssignCheckList {
  public:
    void Clear() { *this = {}; }
    void AddCheck(const CName& payee, DateType32 date, const BalType& amount);  // to his check, if he has one
    const AssignCheckEntry* FindCheck(const CName& payee) const;                // null: he has none
    void SetPayeeCheckNumber(const CName& payee, const char* number);
    bool UpdateCheck(const CName& payee, DateType32 date, const char* number, const BalType& amount);
    const std::vector<AssignCheckEntry>& GetList() const { return m_checks; }
    bool HasChecks() const { return !m_checks.empty(); }
    int64_t GetHighestCheckNumber() const;  // of those that are digits only; -1: there is none

  private:
    std::vector<AssignCheckEntry> m_checks;
    std::unordered_map<int32_t, size_t> m_byPayee;
};

// False: cancelled, and the list is empty. `areTyped` becomes false when the program is to give the numbers.
bool AssignCheckNumbers(FormWinTag* parent, CAssignCheckList* checks, const CAccnt& account, bool* areTyped);
