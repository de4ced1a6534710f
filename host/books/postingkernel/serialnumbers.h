#pragma once
// Serial and lot numbers as the texts of lines hold them, their locks, and what the company knows of each.

#include <map>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/books/storekernel/companyusers.h"
#include "host/ground/base/lockinfo.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;

std::vector<Util::TString> SplitNumbers(const Util::TString& numbers);  // between them commas and blanks

// What a line does to its numbers: a lot holds the whole quantity, a serial number one unit.
struct NumberMove {
    Util::TString number;
    int32_t site, bin;
    BalType quantity;
};
std::vector<NumberMove> NumberMovesOf(const TargType& line);

bool IsNumberThere(int32_t item, const Util::TString& number, int32_t site = 0);  // 0: at any
// It went out, by a sale or otherwise, and hasn't come back. One that nobody has received yet isn't gone.
bool IsNumberGone(int32_t item, const Util::TString& number);

// An expiry date belongs to the number, wherever the lot or piece lies.
DateType32 GetExpirationDateOf(int32_t item, const char* number);  // null date: none
void SetExpirationDateOf(int32_t item, const char* number, DateType32 date);

// Numbers that a transaction is about to store: nobody else takes the same ones meanwhile.
class SerialLockMap {
  public:
    void Clear() { m_locks.clear(); }

  private:
    friend class TargType;
    std::map<uint32_t, CompanyLock> m_locks;  // by item and number
};
